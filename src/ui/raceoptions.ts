import { vrijeRit } from '../career/career';
import { circuitBeschikbaar, NIV_ORDE, niveauSlot } from '../career/unlock';
import { bewaak } from '../core/guard';
import { changeSettings, keuze, type NiveauId } from '../core/settings';
import { __t, gkT } from '../core/text';
import { NIVEAUS } from '../data/levels';
import {
  account,
  attemptsLeft,
  RONDE_OPTIES,
  raceNiveau,
  raceRondes,
  raceWeer,
} from '../race/setup/settings';
import { circuitById } from '../track/circuits';
import type { CircuitDef } from '../track/types';
import { markeer, tekenKeuze } from './choice';
import { el, maak, moet, zetTekst } from './dom';
import { gkNiveauSlotUitleg } from './lock';
import { editie, speldeel, speldelenToepassen } from './parts';
import { circMenu, pogingenOp, prijs } from './pickerstate';
import { NA_START } from './racestart';

const HINTS: Readonly<Record<NiveauId, string>> = {
  easy: 'rustig',
  medium: 'normaal',
  hard: 'pittig',
  prof: 'scherp',
  extreme: 'genadeloos',
};

/** What other features add to the options, in this order; layers/ui.ts fills the list. */
export interface RaceOptie {
  naam: string;
  teken: (def: CircuitDef) => void;
}
export const RACE_OPTIES: RaceOptie[] = [];

/** How the picker follows a choice: the circuit's facts anew, or the whole list. */
const picker = { circuit: (): void => {}, alles: (): void => {} };

/** Draws what can be chosen for a race on a circuit. */
export function tekenRaceOpties(def: CircuitDef = circuitById(circMenu.gekozen)): void {
  const vrij = vrijeRit();
  const stunt = def.soort === 'stunt';
  const kies =
    <K extends 'rondes' | 'niveau' | 'weer'>(veld: K) =>
    (waarde: NonNullable<(typeof keuze)[K]>): void => {
      changeSettings({ [veld]: waarde });
      picker.circuit();
    };
  toon('.c3-vrij', vrij && !stunt);
  toon('.c3-klasse', !vrij);

  tekenKeuze(
    el('c3-rondes'),
    RONDE_OPTIES.map((n) => ({ waarde: n, tekst: String(n), data: { n: String(n) } })),
    raceRondes(),
    kies('rondes'),
  );
  tekenKeuze(
    el('c3-niveau'),
    NIV_ORDE.map((id) => {
      const slot = niveauSlot(id);
      return {
        waarde: id,
        tekst: NIVEAUS[id].naam,
        klein: slot ?? __t(HINTS[id]),
        slot: slot ? () => gkNiveauSlotUitleg(id, kies('niveau')) : undefined,
        data: { k: id },
      };
    }),
    raceNiveau(),
    kies('niveau'),
  );
  const ijs = def.id === 'ijsland';
  tekenKeuze(
    el('c3-weer'),
    [
      { waarde: 'droog' as const, tekst: __t('Droog'), klein: __t('volle grip') },
      {
        waarde: 'regen' as const,
        tekst: __t('Regen'),
        klein: __t(ijs ? 'hier sneeuwt het' : 'glad en nat'),
        uit: ijs,
      },
    ],
    raceWeer(def.id),
    kies('weer'),
  );
  el('c3-weer')?.closest('section')?.toggleAttribute('hidden', !speldeel('regen'));
  tekenStart(def);
  for (const { naam, teken } of RACE_OPTIES) bewaak(`race options: ${naam}`, () => teken(def));
}

const toon = (vraag: string, aan: boolean): void =>
  void document.querySelector(vraag)?.toggleAttribute('hidden', !aan);

/** What the start button says, and whether it can be pressed. */
function tekenStart(def: CircuitDef): void {
  const k = moet('c3-start') as HTMLButtonElement;
  k.disabled = pogingenOp() || !circuitBeschikbaar(def.id);
  if (!k.classList.contains('gk-laden')) zetTekst(el('c3-start-tekst'), startTekst(def));
}

export function startTekst(def: CircuitDef): string {
  if (!vrijeRit()) return __t('Start officiële race');
  if (def.soort === 'stunt')
    return `Start · ${gkT('Divez-race', 'Divez race', 'Divez-Rennen', 'Carrera Divez')}`;
  const regen = raceWeer(def.id) === 'regen' ? __t(' · regen') : '';
  return `${__t('Start: ')}${raceRondes()}${__t(' rondes')} · ${NIVEAUS[raceNiveau()].naam}${regen}`;
}

/** Draws the choice between a free and an official race, and what each means. */
export function tekenModus(): void {
  speldelenToepassen();
  const { modus, klasse } = keuze;
  markeer(moet('modus-oefen').parentElement ?? document.body, (k) => k.id === `modus-${modus}`);
  markeer(moet('klasse-prijs').parentElement ?? document.body, (k) => k.id === `klasse-${klasse}`);
  moet('modus-uitleg').replaceChildren(...modusUitleg());
  const op = pogingenOp();
  const bord = moet('circ-attempts-warning');
  bord.hidden = !op;
  bord.replaceChildren(
    ...(op
      ? [
          __t('Je hebt je '),
          maak('b', { tekst: `${account.pogingenPerMaand}${__t(' pogingen')}` }),
          __t(' voor deze maand al gebruikt. Kom volgende maand terug voor meer.'),
        ]
      : []),
  );
}

function modusUitleg(): (string | Node)[] {
  const vet = (tekst: string): Node => maak('b', { tekst });
  if (vrijeRit())
    return [__t('Onbeperkt rijden om de banen te leren. Telt niet mee en kost geen kans.')];
  if (!account.ingelogd) {
    return [
      __t(
        editie.website
          ? 'Log in via Mijn Garage om officieel mee te doen. Zonder inlog telt je tijd niet.'
          : 'Losse versie: officiële races met prijzen zijn er alleen online. Hier telt je rit als oefenrit.',
      ),
    ];
  }
  const geesten = __t(
    " Andere auto's rijden als geest mee, je kunt er niet tegen botsen, zodat geluk nooit je tijd bepaalt.",
  );
  if (keuze.klasse === 'open') {
    return [
      vet(__t('Open klasse:')),
      __t(
        ' eigen scorebord per circuit, zonder prijzen en zonder limiet. Iedereen rijdt met dezelfde prestaties.',
      ),
      geesten,
    ];
  }
  const uit: (string | Node)[] = [];
  if (prijs.circuit) {
    uit.push(
      vet(`${__t('🏆 Prijs van de maand')}: ${__t(circuitById(prijs.circuit).naam)}.`),
      __t(' Alleen op dit circuit rijd je deze maand voor de prijs. '),
    );
  }
  uit.push(
    vet(__t('Prijzenklasse:')),
    __t(' iedereen rijdt met dezelfde prestaties, alleen het uiterlijk is van jou.'),
    prijs.circuit ? '' : __t(' Elk circuit heeft een eigen scorebord.'),
    __t(' Je hebt nog '),
    vet(`${attemptsLeft()}${__t(' van de ')}${account.pogingenPerMaand}`),
    prijs.circuit
      ? __t(' kansen deze maand.')
      : __t(' kansen deze maand, voor alle circuits samen.'),
    geesten,
  );
  return uit;
}

/** Wires the choices that change the whole picker. */
export function startRaceOpties(volg: typeof picker): void {
  Object.assign(picker, volg);
  const bij = (id: string, werk: () => void): void =>
    moet(id).addEventListener('click', () => {
      werk();
      picker.alles();
    });
  bij('modus-oefen', () => {
    keuze.modus = 'oefen';
  });
  bij('modus-officieel', () => {
    keuze.modus = 'officieel';
  });
  for (const klasse of ['prijs', 'open'] as const)
    bij(`klasse-${klasse}`, () => {
      changeSettings({ klasse });
    });
  NA_START.push(() => tekenRaceOpties());
}
