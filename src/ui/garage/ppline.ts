/** The line in the race options that tells whether the player's car suits the level. */
import { B, vrijeRit } from '../../career/career';
import { raceType } from '../../career/garagecar';
import { tnT } from '../../career/texts';
import { tnPP } from '../../career/tuning';
import { ownValue } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import { TN_AANBEVOLEN } from '../../data/tuning';
import { raceNiveau } from '../../race/setup/settings';
import type { CircuitDef } from '../../track/model/types';
import { el, make, redraw, setText } from '../base/dom';
import { gkPPKnoppen } from '../career/aftermath';

/** Writes the line below the levels, where there are any to choose. */
export function drawRating(def: CircuitDef): void {
  // The line is made once, directly after the levels, and found again by its id on later calls, so
  // redrawing never stacks up a second one. It is made even when it has nothing to tell, and then
  // stays hidden.
  const levels = el('c3-niveau');
  if (!levels) return;
  let line = el('c3-pp');
  if (!line) levels.after((line = make('p', { id: 'c3-pp' })));
  const level = raceNiveau();
  const goal = ownValue(TN_AANBEVOLEN, level);
  line.hidden = !goal || !B().upgrades || !vrijeRit() || def.soort === 'stunt';
  if (!goal) return;
  const pp = tnPP(raceType());
  line.classList.toggle('ok', pp >= goal);
  line.classList.toggle('laag', pp < goal);
  if (pp < goal) {
    const name = NIVEAUS[level].naam;
    redraw(
      line,
      make('span', {
        tekst: `⚠ ${gkT(`Auto te langzaam voor ${name}`, `Car too slow for ${name}`, `Auto zu langsam für ${name}`, `Coche lento para ${name}`)}: ${pp} / ${goal} PP`,
      }),
      gkPPKnoppen(true),
    );
    // The warning has just filled the line with a span and the PP buttons; going on would let the
    // plain text below overwrite them.
    return;
  }
  // A car exactly on the goal ends up here: with a goal of 500, 500 PP counts as enough and 499 PP
  // gets the warning.
  setText(
    line,
    `${tnT('Jouw auto')}: ${pp} PP · ${tnT('Aanbevolen voor ')}${NIVEAUS[level].naam}: ${goal} PP`,
  );
}
