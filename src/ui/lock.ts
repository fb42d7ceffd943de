/*
 * Explains to the player why a circuit or a level is still closed, and offers a way forward. The
 * two exported explainers read the career's state, turn each demand into a step and each useful
 * action into a button, and hand both to one function that draws them as a modal dialog. Steps are
 * worked out once, on opening, so an open window doesn't follow later progress. What a button does
 * comes from outside, as a callback from the caller or through the shared list of upgrade buttons,
 * and runs after the dialog has been closed.
 */
import { C } from '../career/career';
import { pk } from '../career/tuning';
import {
  CARR_GP_STER,
  CARR_ORDE,
  circuitBeschikbaar,
  circuitSlot,
  GK_VOOR_EIS,
  NIV_EIS,
  NIV_ORDE,
  niveauSlot,
  pkEis,
  sterrenTotaal,
} from '../career/unlock';
import { bewaak } from '../core/guard';
import { keuze, type NiveauId } from '../core/settings';
import { eigen } from '../core/storage';
import { __t, gkT } from '../core/text';
import { NIVEAUS } from '../data/levels';
import { circuitById } from '../track/circuits';
import { icoon, knop, maak } from './dom';

/** One thing that is asked. */
export interface LockStep {
  /**
   * Gives the line its tick and its class; a step that has been met stays in the list.
   */
  ok: boolean;
  tekst: string;
  /**
   * Progress as numbers and as a bar. With `nu` 7, `doel` 12 and a star as unit the line ends in
   * "7 / 12 ⭐". The text shows `nu` as it is, while the bar stops at `doel`.
   */
  bar?: { nu: number; doel: number; eenh: string };
}
/** Something that helps. */
export interface LockButton {
  /**
   * The order of the buttons counts: the first one is styled as the main choice, the others as
   * lesser ones.
   */
  tekst: string;
  doe: () => void;
}

/** Ways to a faster car; the workshop and the showroom enter theirs. */
export const UPGRADE_KNOPPEN: (() => LockButton | null)[] = [];
/**
 * Asks each maker anew on every call, in the order in which they were entered. A maker that has
 * nothing to offer at that moment answers null and is left out.
 */
const upgrades = (): LockButton[] =>
  UPGRADE_KNOPPEN.map((maakKnop) => maakKnop()).filter((k) => k !== null);

/** Tells why something is locked: what is asked, how far one is, and what helps. */
export function gkSlotVenster(
  titel: string,
  stappen: readonly LockStep[],
  knoppen: readonly LockButton[],
): void {
  // A window that still stands there goes first, so that the id stays unique.
  document.getElementById('gk-slot')?.remove();
  const venster = maak(
    'dialog',
    { id: 'gk-slot', klasse: 'kaart', attr: { 'aria-labelledby': 'gk-slot-kop' } },
    maak('h2', { id: 'gk-slot-kop' }, icoon('slot'), maak('span', { tekst: titel })),
    maak(
      'ul',
      { klasse: 'stappen' },
      ...stappen.map(({ ok, tekst, bar }) =>
        maak(
          'li',
          { klasse: ok ? 'ok' : '' },
          maak('span', {
            tekst: `${ok ? '✓ ' : ''}${tekst}${bar ? ` · ${bar.nu} / ${bar.doel} ${bar.eenh}` : ''}`,
          }),
          bar &&
            maak('progress', {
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
  const dicht = (): void => venster.close();
  venster.append(
    maak(
      'div',
      { klasse: 'dlg-knoppen' },
      ...knoppen.map(({ tekst, doe }, nr) =>
        knop({
          klasse: nr ? 'btn ghost' : 'btn plaat',
          tekst,
          klik: () => {
            // Closing comes before the work, so that whatever `doe` shows isn't held behind this
            // modal dialog.
            dicht();
            bewaak('lock', doe);
          },
        }),
      ),
      knop({
        klasse: 'btn ghost',
        tekst: gkT('Sluiten', 'Close', 'Schließen', 'Cerrar'),
        klik: dicht,
      }),
    ),
  );
  // Removes this very element and doesn't look it up by id. The close event comes a little later,
  // and by then a button's work may have opened a new window with the same id, which has to stay.
  venster.addEventListener('close', () => venster.remove());
  // A click on the backdrop has the dialog itself as its target; a click on something inside has
  // that element.
  venster.addEventListener('click', (e) => {
    if (e.target === venster) dicht();
  });
  // It must be in the document first: `showModal` throws on a dialog that isn't.
  document.body.append(venster);
  venster.showModal();
}

const opSlot = (naam: string): string =>
  naam + gkT(' zit nog op slot', ' is still locked', ' ist noch gesperrt', ' sigue bloqueado');

/** Why a circuit is closed; `naar` shows another circuit in the picker. */
export function gkCircuitSlotUitleg(id: string, naar: (id: string) => void): void {
  const stappen: LockStep[] = [];
  const knoppen: LockButton[] = [];
  const plaats = CARR_ORDE.indexOf(id);
  // A demand of its own goes before the order of the career. Otherwise it is the circuit just
  // before: place 3 asks for the one at place 2. The first circuit (0) and one outside the order
  // (-1) ask for none.
  const eerst = eigen(GK_VOOR_EIS, id) ?? (plaats > 0 ? CARR_ORDE[plaats - 1] : undefined);
  if (eerst) {
    const naam = __t(circuitById(eerst).naam);
    const ok = eigen(C().podium, eerst) === true;
    stappen.push({
      ok,
      tekst:
        gkT(
          'Podium (top 3) op ',
          'Podium (top 3) on ',
          'Podium (Top 3) auf ',
          'Podio (top 3) en ',
        ) + naam,
    });
    // Only offered when that earlier circuit is open itself, or the button would lead to another
    // lock.
    if (!ok && circuitBeschikbaar(eerst)) {
      knoppen.push({
        tekst: gkT('Race op ', 'Race on ', 'Rennen auf ', 'Corre en ') + naam,
        doe: () => naar(eerst),
      });
    }
  }
  const sterren = eigen(CARR_GP_STER, id);
  if (sterren) {
    const nu = sterrenTotaal();
    stappen.push({
      ok: nu >= sterren,
      tekst: gkT(
        `Verzamel ${sterren} sterren (3 per circuit voor een snelle tijd)`,
        `Collect ${sterren} stars (3 per track for a fast time)`,
        `Sammle ${sterren} Sterne (3 pro Strecke für eine schnelle Zeit)`,
        `Consigue ${sterren} estrellas (3 por circuito con un buen tiempo)`,
      ),
      bar: nu >= sterren ? undefined : { nu, doel: sterren, eenh: '⭐' },
    });
  }
  const eis = pkEis(id);
  if (eis) {
    // Rounded before comparing, so the number on show and the tick agree: 299.6 counts as 300 and
    // meets a demand of 300.
    const nu = Math.round(pk(keuze.type));
    stappen.push({
      ok: nu >= eis,
      tekst: gkT(
        `Een auto met ${eis} pk`,
        `A car with ${eis} hp`,
        `Ein Auto mit ${eis} PS`,
        `Un coche con ${eis} CV`,
      ),
      bar: nu >= eis ? undefined : { nu, doel: eis, eenh: __t('pk') },
    });
    if (nu < eis) knoppen.push(...upgrades());
  }
  // None of the three demands applies to this circuit, so the general reason fills the list, and
  // failing that a fixed line. The window never opens without a step.
  if (stappen.length === 0) {
    const reden = circuitSlot(id);
    stappen.push({
      ok: false,
      tekst: reden ?? gkT('Nog op slot', 'Still locked', 'Noch gesperrt', 'Aún bloqueado'),
    });
  }
  gkSlotVenster(opSlot(__t(circuitById(id).naam)), stappen, knoppen);
}

/** Why a level is closed; `kies` chooses another. */
export function gkNiveauSlotUitleg(id: NiveauId, kies: (id: NiveauId) => void): void {
  // The first level gives index -1 here, and so undefined: nothing comes before it, and no window
  // opens.
  const vorige = NIV_ORDE[NIV_ORDE.indexOf(id) - 1];
  if (!vorige) return;
  const naam = NIVEAUS[vorige].naam;
  // Wins are counted on the level before, while the number needed belongs to the closed level. No
  // entry yet counts as 0.
  const nu = eigen(C().wins, vorige) ?? 0;
  const doel = NIV_EIS[id];
  const ok = nu >= doel;
  gkSlotVenster(
    opSlot(NIVEAUS[id].naam),
    [
      {
        ok,
        tekst: gkT(
          `Win ${doel}x op ${naam}`,
          `Win ${doel}x on ${naam}`,
          `Gewinne ${doel}x auf ${naam}`,
          `Gana ${doel}x en ${naam}`,
        ),
        bar: ok ? undefined : { nu, doel, eenh: '' },
      },
    ],
    niveauSlot(vorige)
      ? []
      : [
          {
            tekst: gkT('Race op ', 'Race on ', 'Rennen auf ', 'Corre en ') + naam,
            // Left out when the level before is locked too, since choosing it wouldn't help.
            doe: () => kies(vorige),
          },
        ],
  );
}
