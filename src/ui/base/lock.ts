/** The window that tells why something is closed and what opens it. */
import { C } from '../../career/career';
import { raceType } from '../../career/garagecar';
import { gkPPInfo } from '../../career/guide';
import { sterrenTotaal } from '../../career/stars';
import { pk } from '../../career/tuning';
import {
  CARR_GP_STER,
  circuitBeschikbaar,
  circuitSlot,
  NIV_EIS,
  NIV_ORDE,
  niveauSlot,
  podiumBefore,
  requiredPower,
} from '../../career/unlock';
import { guarded } from '../../core/base/guard';
import type { LevelId } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import { circuitById } from '../../track/model/circuits';
import { make, makeButton, makeIcon } from './dom';

/** One thing that is asked. */
export interface LockStep {
  ok: boolean;
  tekst: string;
  /** `told`: the text names the numbers itself */
  bar?: { nu: number; doel: number; eenh: string; told?: true };
}
/** Something that helps. */
export interface LockButton {
  tekst: string;
  doe: () => void;
}

/** A way to a faster car, `power` where only horsepower helps; null when it leads nowhere now. */
type Upgrade = (power: boolean) => LockButton | null;
let upgradeWays: readonly Upgrade[] = [];

/** Hands in every way to a faster car, in the order of their buttons. */
export function setUpgrades(list: readonly Upgrade[]): void {
  upgradeWays = list;
}

const upgrades = (power: boolean): LockButton[] =>
  upgradeWays.map((makeButton) => makeButton(power)).filter((k) => k !== null);

/**
 * Tells why something is locked: what is asked, how far one is, and what helps. `otherwise` is what
 * closing it without a choice is called and does, whichever way it is closed.
 */
export function gkSlotVenster(
  title: string,
  steps: readonly LockStep[],
  buttons: readonly LockButton[],
  otherwise?: LockButton,
): void {
  document.getElementById('gk-slot')?.remove();
  let done = false;
  const opening = make(
    'dialog',
    { id: 'gk-slot', klasse: 'kaart', attr: { 'aria-labelledby': 'gk-slot-kop' } },
    make('h2', { id: 'gk-slot-kop' }, makeIcon('slot'), make('span', { tekst: title })),
    make(
      'ul',
      { klasse: 'stappen' },
      ...steps.map(({ ok, tekst, bar }) =>
        make(
          'li',
          { klasse: ok ? 'ok' : '' },
          make('span', {
            tekst: `${ok ? '✓ ' : ''}${tekst}${bar && !bar.told ? ` · ${bar.nu} / ${bar.doel} ${bar.eenh}` : ''}`,
          }),
          bar &&
            make('progress', {
              attr: {
                max: String(bar.doel),
                value: String(Math.min(bar.nu, bar.doel)),
                'aria-hidden': 'true',
              },
            }),
        ),
      ),
    ),
  );
  const closeWindow = (): void => opening.close();
  opening.append(
    make(
      'div',
      { klasse: 'dlg-knoppen' },
      ...buttons.map(({ tekst, doe }, nr) =>
        makeButton({
          klasse: nr ? 'btn ghost' : 'btn plaat',
          tekst,
          onClick: () => {
            done = true;
            closeWindow();
            guarded('lock', doe);
          },
        }),
      ),
      makeButton({
        klasse: 'btn ghost',
        tekst: otherwise?.tekst ?? gkT('Sluiten', 'Close', 'Schließen', 'Cerrar'),
        onClick: closeWindow,
      }),
    ),
  );
  opening.addEventListener('close', () => {
    opening.remove();
    if (!done && otherwise) guarded('lock', otherwise.doe);
  });
  opening.addEventListener('click', (e) => {
    if (e.target === opening) closeWindow();
  });
  document.body.append(opening);
  opening.showModal();
}

const missing = (n: number): string =>
  gkT(`je mist er nog ${n}`, `you need ${n} more`, `dir fehlen ${n}`, `te faltan ${n}`);

const lockedText = (name: string): string =>
  name + gkT(' zit nog op slot', ' is still locked', ' ist noch gesperrt', ' sigue bloqueado');

/** Why a circuit is closed; `to` shows another circuit in the picker. */
export function gkCircuitSlotUitleg(id: string, to: (id: string) => void): void {
  const steps: LockStep[] = [];
  const buttons: LockButton[] = [];
  const firstTime = podiumBefore(id);
  if (firstTime) {
    const name = __t(circuitById(firstTime).naam);
    const ok = ownValue(C().podium, firstTime) === true;
    steps.push({
      ok,
      tekst:
        gkT(
          'Podium (top 3) op ',
          'Podium (top 3) on ',
          'Podium (Top 3) auf ',
          'Podio (top 3) en ',
        ) + name,
    });
    if (!ok && circuitBeschikbaar(firstTime)) {
      buttons.push({
        tekst: `🏁 ${gkT('Race op ', 'Race on ', 'Rennen auf ', 'Corre en ')}${name}`,
        doe: () => to(firstTime),
      });
    }
  }
  const stars = ownValue(CARR_GP_STER, id);
  if (stars) {
    const nu = sterrenTotaal();
    steps.push({
      ok: nu >= stars,
      tekst: gkT(
        `Verzamel ${stars} sterren (3 voor winst, op elk circuit en level)`,
        `Collect ${stars} stars (3 for a win, on each track and level)`,
        `Sammle ${stars} Sterne (3 pro Sieg, auf jeder Strecke und jedem Level)`,
        `Consigue ${stars} estrellas (3 por victoria, en cada circuito y nivel)`,
      ),
      bar: nu >= stars ? undefined : { nu, doel: stars, eenh: '⭐' },
    });
  }
  const requirement = requiredPower(id);
  if (requirement) {
    const nu = Math.round(pk(raceType()));
    steps.push({
      ok: nu >= requirement,
      tekst:
        gkT(
          `Een auto met ${requirement} pk`,
          `A car with ${requirement} hp`,
          `Ein Auto mit ${requirement} PS`,
          `Un coche con ${requirement} CV`,
        ) + (nu < requirement ? ` · ${missing(requirement - nu)}` : ''),
      bar: nu >= requirement ? undefined : { nu, doel: requirement, eenh: __t('pk'), told: true },
    });
    if (nu < requirement) buttons.push(...upgrades(true));
  }
  if (steps.length === 0) {
    const reason = circuitSlot(id);
    steps.push({
      ok: false,
      tekst: reason ?? gkT('Nog op slot', 'Still locked', 'Noch gesperrt', 'Aún bloqueado'),
    });
  }
  gkSlotVenster(lockedText(__t(circuitById(id).naam)), steps, buttons);
}

/** Why a level is closed; `choose` chooses another. */
export function gkNiveauSlotUitleg(id: LevelId, choose: (id: LevelId) => void): void {
  const previous = NIV_ORDE[NIV_ORDE.indexOf(id) - 1];
  if (!previous) return;
  const name = NIVEAUS[previous].naam;
  const nu = ownValue(C().wins, previous) ?? 0;
  const doel = NIV_EIS[id];
  const ok = nu >= doel;
  const steps: LockStep[] = [
    {
      ok,
      tekst: gkT(
        `Win ${doel}x op ${name} (je hebt er ${nu})`,
        `Win ${doel}x on ${name} (you have ${nu})`,
        `Gewinne ${doel}x auf ${name} (du hast ${nu})`,
        `Gana ${doel}x en ${name} (tienes ${nu})`,
      ),
      bar: ok ? undefined : { nu, doel, eenh: '', told: true },
    },
  ];
  const car = gkPPInfo(id);
  if (car)
    steps.push({
      ok: !car.laag,
      tekst: gkT(
        `Een auto met ongeveer ${car.doel} PP (de tegenstanders zijn daar veel sneller)`,
        `A car with about ${car.doel} PP (opponents are much faster there)`,
        `Ein Auto mit etwa ${car.doel} PP (die Gegner sind dort viel schneller)`,
        `Un coche con unos ${car.doel} PP (allí los rivales son mucho más rápidos)`,
      ),
      bar: car.laag ? { nu: car.pp, doel: car.doel, eenh: 'PP' } : undefined,
    });
  gkSlotVenster(lockedText(NIVEAUS[id].naam), steps, [
    ...(niveauSlot(previous)
      ? []
      : [
          {
            tekst: `🏁 ${gkT('Race op ', 'Race on ', 'Rennen auf ', 'Corre en ')}${name}`,
            doe: () => choose(previous),
          },
        ]),
    ...(car?.laag ? upgrades(false) : []),
  ]);
}
