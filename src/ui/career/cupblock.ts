/** The one-make cup of a circuit, in the picker. */

import { vrijeRit } from '../../career/career';
import { type Cup, cupWon, enterCup, gkMerkVoor, ownsCupCar } from '../../career/cups';
import { tnAutoNaam } from '../../career/texts';
import { changeSettings } from '../../core/base/settings';
import { gkT } from '../../core/base/text';
import { bootRace } from '../../race/boot';
import type { CircuitDef } from '../../track/model/types';
import { el, make, makeButton } from '../base/dom';
import { showCar } from '../garage/showroom';

/**
 * Ownership is not tested here: enterCup answers whether the cup can be started. On a refusal the
 * player is taken to the car of the cup, and neither the circuit setting nor the race is touched.
 */
function gkStartMerk(cup: Cup): void {
  if (!enterCup(cup)) {
    showCar(cup.auto);
    return;
  }
  // The setting is changed before the race boots, so that both name the circuit of the cup.
  changeSettings({ circuit: cup.circuit });
  void bootRace(cup.circuit);
}

export function drawCup({ id }: CircuitDef): void {
  // The old block goes first, before the checks below. If the newly picked circuit has no cup, or
  // vrijeRit says no, the block of the previous circuit would otherwise stay.
  el('gk-merk')?.remove();
  const cup = gkMerkVoor(id);
  if (!cup || !vrijeRit()) return;
  const car = tnAutoNaam(cup.auto);
  const won = cupWon(cup);
  const owned = ownsCupCar(cup);
  // The prize is announced until the cup has been won. The amounts are written out in these four
  // strings and not read from the cup, so a change of the prize means changing them as well.
  const first = won
    ? ''
    : ` ${gkT('Eerste winst: +1.000 🪙 en +5 💎.', 'First win: +1,000 🪙 and +5 💎.', 'Erster Sieg: +1.000 🪙 und +5 💎.', 'Primera victoria: +1.000 🪙 y +5 💎.')}`;
  const done = won ? ` ✓ ${gkT('gewonnen', 'won', 'gewonnen', 'ganada')}` : '';
  // Without the container of the picker in the page, nothing is added and no error follows.
  document.querySelector('.gk-c3-inhoud')?.append(
    make(
      'section',
      { id: 'gk-merk' },
      make('h3', {
        tekst: `🏆 ${gkT('Merkrace', 'One-make race', 'Markenrennen', 'Copa monomarca')}${done}`,
      }),
      make('b', { tekst: cup.naam }),
      make('p', {
        tekst:
          gkT(
            `Iedereen rijdt de ${car}, met dezelfde PP en pk. Upgrades tellen niet: wie het beste rijdt wint.`,
            `Everyone drives the ${car}, with the same PP and hp. Upgrades don’t count: the best driver wins.`,
            `Alle fahren den ${car}, gleiche PP und PS. Upgrades zählen nicht.`,
            `Todos conducen el ${car}, mismos PP y CV. Las mejoras no cuentan.`,
          ) + first,
      }),
      makeButton({
        klasse: owned ? 'btn plaat' : 'btn ghost',
        tekst: owned
          ? `🏁 ${gkT('Start merkrace', 'Start one-make race', 'Markenrennen starten', 'Empezar copa')}`
          : `🔒 ${gkT(`Eerst de ${car} kopen`, `Buy the ${car} first`, `Zuerst den ${car} kaufen`, `Compra primero el ${car}`)}`,
        // The label shows ownership as it was when the block was drawn. The click runs the same
        // function in both cases, which asks enterCup again, so it acts on the state of that
        // moment.
        onClick: () => gkStartMerk(cup),
      }),
    ),
  );
}
