/** The four medals of a stunt track in the picker, with their times and what the player has. */
import { C } from '../../career/career';
import { medailleTijden, STUNT_MED } from '../../career/medals';
import { wonOn } from '../../career/stuntreward';
import { __t, formatTime } from '../../core/base/text';
import type { CircuitDef } from '../../track/model/types';
import { el, make } from '../base/dom';

export function drawMedals(def: CircuitDef): void {
  // Goes before the test below, so that a track without medal times doesn't keep the row of the
  // track shown before.
  el('c3-medailles')?.remove();
  if (def.refRonde === undefined) return;
  // won works as a count: with 2, the first two medals of STUNT_MED light up. That list and the
  // times must therefore keep the same order.
  const { medal: won, tijd: best } = wonOn(C(), def);
  const times = medailleTijden(def);
  el('c3-stats')?.after(
    make(
      'div',
      { id: 'c3-medailles' },
      ...STUNT_MED.map(({ naam, icoon }, nr) =>
        make(
          'span',
          { klasse: nr < won ? 'aan' : '', attr: { title: naam } },
          make('i', { tekst: icoon }),
          formatTime(times[nr]),
        ),
      ),
      ...(best
        ? [make('small', { tekst: `${__t('Jouw beste ronde: ')}${formatTime(best)}` })]
        : []),
    ),
  );
}
