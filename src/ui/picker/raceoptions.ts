/** The options beside the circuit picker: mode, level, laps, weather. */
import { vrijeRit } from '../../career/career';
import { acceptLevel, chooseLevel } from '../../career/level';
import { stuntRaceName } from '../../career/medals';
import { circuitBeschikbaar, NIV_ORDE, niveauSlot } from '../../career/unlock';
import { PartList } from '../../core/base/parts';
import { changeSettings, keuze, type LevelId } from '../../core/base/settings';
import { __t, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import {
  account,
  attemptsLeft,
  RONDE_OPTIES,
  raceNiveau,
  raceRondes,
  raceWeer,
} from '../../race/setup/settings';
import { circuitById } from '../../track/model/circuits';
import type { CircuitDef } from '../../track/model/types';
import { drawChoice, markeer } from '../base/choice';
import { el, make, mustFind, setText } from '../base/dom';
import { gkNiveauSlotUitleg } from '../base/lock';
import { edition, speldeel, speldelenToepassen } from '../base/parts';
import { attemptsUsedUp, circMenu, prijs } from './pickerstate';

const HINTS: Readonly<Record<LevelId, string>> = {
  easy: 'rustig',
  medium: 'normaal',
  hard: 'pittig',
  prof: 'scherp',
  extreme: 'genadeloos',
};

/** What other features show below the options. */
export const RACE_OPTIONS = new PartList<CircuitDef>();

/** How the picker follows a choice: the circuit's facts anew, or the whole list. */
const picker = { circuit: (): void => {}, alles: (): void => {} };

/** Draws what can be chosen for a race on a circuit. */
export function tekenRaceOpties(def: CircuitDef = circuitById(circMenu.gekozen)): void {
  const free = vrijeRit();
  const stunt = def.soort === 'stunt';
  const choose =
    <K extends 'rondes' | 'weer'>(field: K) =>
    (value: NonNullable<(typeof keuze)[K]>): void => {
      changeSettings({ [field]: value });
      picker.circuit();
    };
  const level =
    (take: (id: LevelId) => void) =>
    (id: LevelId): void => {
      take(id);
      picker.circuit();
    };
  showIf('.c3-vrij', free && !stunt);
  showIf('.c3-klasse', !free);
  // On the first stunt tracks it's always dry, and the level is the one chosen last.
  el('c3-niveau')
    ?.closest('section')
    ?.toggleAttribute('hidden', def.soort === 'stadion');

  drawChoice(
    el('c3-rondes'),
    RONDE_OPTIES.map((n) => ({ value: n, tekst: String(n), data: { n: String(n) } })),
    raceRondes(),
    choose('rondes'),
  );
  drawChoice(
    el('c3-niveau'),
    NIV_ORDE.map((id) => {
      const slot = niveauSlot(id);
      return {
        value: id,
        tekst: NIVEAUS[id].naam,
        klein: slot ?? __t(HINTS[id]),
        slot: slot ? () => gkNiveauSlotUitleg(id, level(acceptLevel)) : undefined,
        data: { k: id },
      };
    }),
    raceNiveau(),
    level(chooseLevel),
  );
  const ice = def.id === 'ijsland';
  drawChoice(
    el('c3-weer'),
    [
      { value: 'droog' as const, tekst: __t('Droog'), klein: __t('volle grip') },
      {
        value: 'regen' as const,
        tekst: __t('Regen'),
        klein: __t(ice ? 'hier sneeuwt het' : 'glad en nat'),
        uit: ice,
      },
    ],
    raceWeer(def.id),
    choose('weer'),
  );
  el('c3-weer')
    ?.closest('section')
    ?.toggleAttribute('hidden', !speldeel('regen') || def.soort === 'stadion');
  drawStart(def);
  RACE_OPTIONS.run(def);
}

const showIf = (query: string, on: boolean): void =>
  void document.querySelector(query)?.toggleAttribute('hidden', !on);

/** What the start button says, and whether it can be pressed. */
function drawStart(def: CircuitDef): void {
  const k = mustFind('c3-start') as HTMLButtonElement;
  k.disabled = attemptsUsedUp() || !circuitBeschikbaar(def.id);
  if (!k.classList.contains('gk-laden')) setText(el('c3-start-tekst'), startText(def));
}

function startText(def: CircuitDef): string {
  if (!vrijeRit()) return __t('Start officiële race');
  if (def.soort === 'stunt') return `Start · ${stuntRaceName()}`;
  const laps = `${__t('Start: ')}${raceRondes()}${__t(' rondes')}`;
  if (def.soort === 'stadion')
    return `${laps} · ${gkT('tijdrit', 'time trial', 'Zeitfahren', 'contrarreloj')}`;
  const rain = raceWeer(def.id) === 'regen' ? __t(' · regen') : '';
  return `${laps} · ${NIVEAUS[raceNiveau()].naam}${rain}`;
}

/** Draws the choice between a free and an official race, and what each means. */
export function tekenModus(): void {
  speldelenToepassen();
  const { modus, klasse } = keuze;
  markeer(mustFind('modus-oefen').parentElement ?? document.body, (k) => k.id === `modus-${modus}`);
  markeer(
    mustFind('klasse-prijs').parentElement ?? document.body,
    (k) => k.id === `klasse-${klasse}`,
  );
  mustFind('modus-uitleg').replaceChildren(...modeHelp());
  const usedUp = attemptsUsedUp();
  const board = mustFind('circ-attempts-warning');
  board.hidden = !usedUp;
  board.replaceChildren(
    ...(usedUp
      ? [
          __t('Je hebt je '),
          make('b', { tekst: `${account.attemptsPerMonth}${__t(' pogingen')}` }),
          __t(' voor deze maand al gebruikt. Kom volgende maand terug voor meer.'),
        ]
      : []),
  );
}

function modeHelp(): (string | Node)[] {
  const bold = (tekst: string): Node => make('b', { tekst });
  if (vrijeRit())
    return [__t('Onbeperkt rijden om de banen te leren. Telt niet mee en kost geen kans.')];
  if (!account.ingelogd) {
    return [
      __t(
        edition.website
          ? 'Log in via Mijn Garage om officieel mee te doen. Zonder inlog telt je tijd niet.'
          : 'Losse versie: officiële races met prijzen zijn er alleen online. Hier telt je rit als oefenrit.',
      ),
    ];
  }
  const ghosts = __t(
    " Andere auto's rijden als geest mee, je kunt er niet tegen botsen, zodat geluk nooit je tijd bepaalt.",
  );
  if (keuze.klasse === 'open') {
    return [
      bold(__t('Open klasse:')),
      __t(
        ' eigen scorebord per circuit, zonder prijzen en zonder limiet. Iedereen rijdt met dezelfde prestaties.',
      ),
      ghosts,
    ];
  }
  const out: (string | Node)[] = [];
  if (prijs.circuit) {
    out.push(
      bold(`${__t('🏆 Prijs van de maand')}: ${__t(circuitById(prijs.circuit).naam)}.`),
      __t(' Alleen op dit circuit rijd je deze maand voor de prijs. '),
    );
  }
  out.push(
    bold(__t('Prijzenklasse:')),
    __t(' iedereen rijdt met dezelfde prestaties, alleen het uiterlijk is van jou.'),
    prijs.circuit ? '' : __t(' Elk circuit heeft een eigen scorebord.'),
    __t(' Je hebt nog '),
    bold(`${attemptsLeft()}${__t(' van de ')}${account.attemptsPerMonth}`),
    prijs.circuit
      ? __t(' kansen deze maand.')
      : __t(' kansen deze maand, voor alle circuits samen.'),
    ghosts,
  );
  return out;
}

/** Wires the choices that change the whole picker. */
export function startRaceOptions(follow: typeof picker): void {
  Object.assign(picker, follow);
  const near = (id: string, work: () => void): void =>
    mustFind(id).addEventListener('click', () => {
      work();
      picker.alles();
    });
  near('modus-oefen', () => {
    keuze.modus = 'oefen';
  });
  near('modus-officieel', () => {
    keuze.modus = 'officieel';
  });
  for (const klasse of ['prijs', 'open'] as const)
    near(`klasse-${klasse}`, () => {
      changeSettings({ klasse });
    });
}
