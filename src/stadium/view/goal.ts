/** What the player drives for: the medal of the best lap so far, and the next one with its time. */
import { medailleTijden } from '../../career/medals';
import { bold, COLOUR, centredBaseline, drawTime, panel } from '../../race/display/look';
import { drawMedal, fastestLap, PLACE_BOX } from '../../race/display/position';
import { type DisplayFrame, perRace } from '../../race/display/view';

/** Below the place, the times and the coins; messages reach to their right. */
const BOX = { x: PLACE_BOX.x, y: PLACE_BOX.y + PLACE_BOX.h + 46, w: 114, h: 32 };
/** The best lap's medal stands between its word and its time. */
const WON = { x: PLACE_BOX.x + 157, y: PLACE_BOX.y + 69 };

const timesOf = perRace(({ race }) => medailleTijden(race.circuitDef));

export function drawGoal(b: DisplayFrame): void {
  const { ctx, race } = b;
  const times = timesOf(b);
  const best = fastestLap(race.cars[0]);
  let won = 0;
  while (won < times.length && best <= times[won]) won++;
  if (won > 0) drawMedal(ctx, won - 1, WON.x, WON.y);
  if (won === times.length) return;
  panel(ctx, BOX.x, BOX.y, BOX.w, BOX.h);
  const middle = BOX.y + BOX.h / 2;
  drawMedal(ctx, won, BOX.x + 18, middle);
  const right = BOX.x + BOX.w - 12;
  drawTime(ctx, times[won], right, centredBaseline(middle, 17), bold(17), COLOUR.wit);
}
