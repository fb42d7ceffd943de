/** What the player drives for: the medal of the best lap so far, and the next one with its time. */
import { medailleTijden } from '../../career/medals';
import type { Zone } from '../../race/controls/touchzones';
import { bold, COLOUR, centredBaseline, drawTime, panel } from '../../race/display/look';
import { drawMedal, fastestLap, PLACE_BOX } from '../../race/display/position';
import { Stamp } from '../../race/display/stamp';
import { type DisplayFrame, perRace } from '../../race/display/view';

/** Below the place, the times and the coins; messages reach to their right. */
const BOX = { x: PLACE_BOX.x, y: PLACE_BOX.y + PLACE_BOX.h + 46, w: 114, h: 32 };
/** The best lap's medal stands between its word and its time. */
const WON = { x: PLACE_BOX.x + 157, y: PLACE_BOX.y + 69 };

const timesOf = perRace(({ race }) => medailleTijden(race.circuitDef));

/** The medals that the best lap has won, counted. */
function medalsWon(b: DisplayFrame): number {
  const times = timesOf(b);
  const best = fastestLap(b.race.cars[0]);
  let won = 0;
  while (won < times.length && best <= times[won]) won++;
  return won;
}

const stamp = new Stamp();

export function drawGoal(b: DisplayFrame): void {
  const won = medalsWon(b);
  if (won > 0) drawMedal(b.ctx, won - 1, WON.x, WON.y);
  if (won < timesOf(b).length) stamp.show(b, BOX, won, drawNext);
}

/** The medal that is still to be won, with its time. */
function drawNext(b: DisplayFrame, { x, y, w, h }: Zone, medal: number): void {
  const { ctx } = b;
  const middle = y + h / 2;
  panel(ctx, x, y, w, h);
  drawMedal(ctx, medal, x + 18, middle);
  const line = centredBaseline(middle, 17);
  drawTime(ctx, timesOf(b)[medal], x + w - 12, line, bold(17), COLOUR.wit);
}
