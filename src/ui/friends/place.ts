/** The player's place among everybody, below the reward of a race. */
import { __t, gkT } from '../../core/base/text';
import {
  gkOnlineInsturen,
  gkOnlineTop,
  type OnlineLap,
  sendWaiting,
  takeLap,
} from '../../online/laps';
import type { RaceResult } from '../../race/rules/finish';
import { circuitById } from '../../track/model/circuits';
import { make, makeButton } from '../base/dom';
import { fitResult } from '../base/resultfit';
import { showsAfter } from '../base/resulttime';
import { gkTijden } from './times';

/** The reward has begun by then (ms). */
const AFTER_REWARD = 450;

/** Sends the lap and tells the place; without a server, or when it's slow, there is nothing to see. */
async function gkEindOnline(lap: OnlineLap, place: HTMLElement): Promise<void> {
  const sent = await gkOnlineInsturen(lap).catch(() => null);
  // Where one arrived, those whose calls failed earlier may too.
  if (sent) void sendWaiting();
  const rows = await gkOnlineTop(lap.circuit, 3).catch(() => null);
  if (!rows || !(await showsAfter(0, place))) return;
  const own = rows.find(({ ik }) => ik);
  const circuit = __t(circuitById(lap.circuit).naam);
  const news = sent?.nieuw
    ? gkT(
        'Nieuwe online tijd! ',
        'New online time! ',
        'Neue Online-Zeit! ',
        '¡Nuevo tiempo online! ',
      )
    : '';
  const text = own
    ? `${news}${gkT(
        `Plek ${own.plek} van ${own.totaal}`,
        `Place ${own.plek} of ${own.totaal}`,
        `Platz ${own.plek} von ${own.totaal}`,
        `Puesto ${own.plek} de ${own.totaal}`,
      )} · ${circuit}`
    : gkT('Online top op ', 'Online top on ', 'Online-Top auf ', 'Top online en ') + circuit;
  place.replaceChildren(
    make('span', { tekst: `🌍 ${text}` }),
    makeButton({
      klasse: 'btn ghost',
      tekst: gkT('Bekijk', 'View', 'Ansehen', 'Ver'),
      onClick: () => gkTijden(lap.circuit),
    }),
  );
  place.hidden = false;
  fitResult();
}

/** Keeps the line's place in the result, and fills it when the reward has been seen. */
export function tellPlace(_: RaceResult, result: HTMLElement): void {
  const lap = takeLap();
  if (!lap) return;
  const place = make('p', { id: 'gk-res-online', attr: { hidden: '' } });
  result.append(place);
  setTimeout(() => void gkEindOnline(lap, place), AFTER_REWARD);
}
