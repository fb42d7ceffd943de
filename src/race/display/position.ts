/** Place, lap and times. */
import { C } from '../../career/career';
import { medailleTijden, STUNT_MED } from '../../career/medals';
import { clamp } from '../../core/base/math';
import { __t } from '../../core/base/text';
import type { CarState, RaceState } from '../model/types';
import { spelerPositie } from '../rules/events';
import { Figures } from './figures';
import { bold, COLOUR, drawTime, fittingSize, italic, panel, textWidth, write } from './look';
import { Stamp } from './stamp';
import { countText, type DisplayFrame, once, perRace } from './view';

/** Also what other parts of the display keep clear of. */
export const PLACE_BOX = { x: 12, y: 12, w: 250, h: 92 };
const COLUMN = 104;
/**
 * Figures end here: 12 + 250 - 14 = 248, which leaves 14 units to the edge of the panel.
 */
const RIGHT = PLACE_BOX.x + PLACE_BOX.w - 14;

const layout = once(({ ctx }) => {
  // The gradient lies in display coordinates, not relative to the text: 26 to 64 spans the large
  // place figure, whose baseline is at 62. Moving that figure means moving these two values too.
  const vlam = ctx.createLinearGradient(0, 26, 0, 64);
  vlam.addColorStop(0, '#ffc247');
  vlam.addColorStop(0.5, '#ff7a14');
  vlam.addColorStop(1, '#ff4d1c');
  return { vlam, ronde: __t('ronde'), best: __t('beste') };
});
const placeText = countText((position) => `P${position}`);
const count = countText((autos) => `${__t('van')} ${autos}`);
const lapCount = countText((ronde, all) => `${__t('Ronde')} ${ronde}/${all}`);
const plainLaps = countText((ronde, all) => `${ronde}/${all}`);
/** Size of the lap counter; 0 where a long race leaves no room for its word beside the clock. */
const lapTextSize = perRace(({ ctx, race }) => {
  const { laps } = race.path;
  const text = `${__t('Ronde')} ${laps}/${laps}`;
  // With more than seven laps the counter gets 10 units less room.
  const room = laps > 7 ? 62 : 72;
  const px = fittingSize(ctx, text, bold, room, 15, 12);
  // Measured again at the size found, since the smallest letters may still be too wide. A 0 makes
  // drawPlace choose the tally without its word.
  return textWidth(ctx, text, bold(px)) <= room ? px : 0;
});

/** A run for a medal: the best one so far (s), the medals' times, and the next one to win. */
const run = perRace(({ race }) => {
  const { id } = race.circuitDef;
  // Either record may be missing. Without a time the best is infinite, which drawBest shows as
  // dashes; without a medal the first one is next. The cap on `next` keeps it a valid index when
  // the stored number reaches the length of STUNT_MED.
  const { medaille, stuntTijd } = C();
  return {
    best: stuntTijd?.[id] ?? Number.POSITIVE_INFINITY,
    times: medailleTijden(race.circuitDef),
    names: STUNT_MED.map(({ naam }) => naam),
    next: Math.min(medaille?.[id] ?? 0, STUNT_MED.length - 1),
  };
});
const checkpointCount = countText((passed, all) => `CP ${passed}/${all}`);

/**
 * Indexed by the same medal number as the times and names of a run.
 */
const MEDAL_COLOURS = ['#d98a4b', '#dbe2ea', '#ffc93c', '#ff3b30'];

/**
 * A disc with a thin ring inside, centred on x and y. `medal` must be an index of MEDAL_COLOURS,
 * so callers leave out -1. The fill, stroke and line width of the context stay changed afterwards.
 */
export function drawMedal(
  ctx: CanvasRenderingContext2D,
  medal: number,
  x: number,
  y: number,
): void {
  ctx.beginPath();
  ctx.arc(x, y, 6, 0, 2 * Math.PI);
  ctx.fillStyle = MEDAL_COLOURS[medal];
  ctx.fill();
  ctx.beginPath();
  ctx.arc(x, y, 3.6, 0, 2 * Math.PI);
  ctx.strokeStyle = 'rgba(30, 8, 8, 0.45)';
  ctx.lineWidth = 1.2;
  ctx.stroke();
}

/**
 * The clock stands still at the finish time once the player is in, although race time may run on.
 */
const timeNow = ({ raceTime, cars: [player] }: RaceState): number =>
  player.finished ? player.finishTime : raceTime;
const lapTimeNow = ({ raceTime, cars: [player] }: RaceState): number =>
  player.finished ? player.lastLap : raceTime - player.lapStart;

/** The best medal that can still be won; -1 when it's too late for each. */
function medalAhead(b: DisplayFrame): number {
  const { times, next } = run(b);
  let medal = next;
  // Walks down from the next medal to easier ones while their time has passed. With times 60, 50
  // and 45, `next` 2 and the clock at 52, it drops 45 and 50 and stops at index 0. A time exactly
  // equal to the clock still counts.
  while (medal >= 0 && times[medal] < timeNow(b.race)) medal--;
  return medal;
}

/** Checkpoints, the medal that can still be won, and the player's best time. */
function drawRun(b: DisplayFrame, { passed, all }: { passed: number; all: number }): void {
  const { ctx, race } = b;
  const { best, times, names } = run(b);
  write(ctx, checkpointCount(b, passed, all), COLUMN, 36, bold(15), COLOUR.wit);
  const medal = medalAhead(b);
  if (medal >= 0) {
    drawMedal(ctx, medal, COLUMN + 6, 58);
    write(ctx, names[medal], COLUMN + 17, 63, bold(12), COLOUR.as);
    drawTime(ctx, times[medal], RIGHT, 63, bold(15), COLOUR.bot);
  }
  write(ctx, layout(b).best, COLUMN, 86, bold(12), COLOUR.as);
  // After the finish the run just driven counts too, so a new record shows at once; an infinite
  // best gives way to it.
  drawBest(ctx, race.cars[0].finished ? Math.min(best, timeNow(race)) : best);
}

/**
 * Infinity stands for no time yet and must not reach drawTime.
 */
function drawBest(ctx: CanvasRenderingContext2D, best: number): void {
  if (best < Number.POSITIVE_INFINITY) drawTime(ctx, best, RIGHT, 86, bold(15), COLOUR.groen);
  else write(ctx, '--:--.--', RIGHT, 86, bold(15), COLOUR.groen, 'right');
}

/**
 * Infinity while no lap is complete, as drawBest expects.
 */
export function fastestLap(car: CarState): number {
  let best = Number.POSITIVE_INFINITY;
  for (const t of car.lapTimes) if (t < best) best = t;
  return best;
}

/**
 * Counts from 1. On a lap of 1000, distance 2500 gives lap 3. A negative distance counts as lap 1,
 * and passing the end of the last lap doesn't go beyond `path.laps`.
 */
const lapNow = ({ path, cars: [player] }: RaceState): number =>
  clamp(Math.floor(Math.max(0, player.distance) / path.totalLength) + 1, 1, path.laps);

/** The panel with all but the running clocks. */
function drawPlace(b: DisplayFrame): void {
  const { ctx, race } = b;
  panel(ctx, PLACE_BOX.x, PLACE_BOX.y, PLACE_BOX.w, PLACE_BOX.h);
  write(ctx, placeText(b, spelerPositie(race)), 26, 62, italic(40), layout(b).vlam);
  write(ctx, count(b, race.cars.length), 28, 84, bold(12), COLOUR.as);
  // A race with checkpoints fills the right side with drawRun instead of laps.
  const checkpoints = race.kind.checkpoints?.(race);
  if (checkpoints) {
    drawRun(b, checkpoints);
    return;
  }
  const { ronde, best } = layout(b);
  const px = lapTextSize(b);
  const tally = px > 0 ? lapCount : plainLaps;
  // A size of 0 means the short tally, which then takes 15.
  write(ctx, tally(b, lapNow(race), race.path.laps), COLUMN, 36, bold(px || 15), COLOUR.wit);
  write(ctx, ronde, COLUMN, 63, bold(12), COLOUR.as);
  write(ctx, best, COLUMN, 86, bold(12), COLOUR.as);
  drawBest(ctx, fastestLap(race.cars[0]));
}

const placeStamp = new Stamp();

/** Another number whenever the panel shows something else. */
function stage(b: DisplayFrame): number {
  const { race } = b;
  const { finished, lapTimes } = race.cars[0];
  const checkpoints = race.kind.checkpoints?.(race);
  // Checkpoints and medal share one number: 5 passed with medal 2 ahead gives 40 + 2 + 1 = 43. The
  // 1 added turns -1 into 0, and steps of 8 keep the two apart.
  const way = checkpoints ? 8 * checkpoints.passed + medalAhead(b) + 1 : lapNow(race);
  // Another lap may bring another best one.
  return spelerPositie(race) + 100 * (2 * lapTimes.length + (finished ? 1 : 0) + 100 * way);
}

/**
 * The running clocks stay out of the stamp, which would otherwise need a new picture at every
 * tick.
 */
const raceClock = new Figures(15, COLOUR.amber);
const lapClock = new Figures(15, COLOUR.bot);

/** Top left: place, lap and times. */
export function drawPosition(b: DisplayFrame): void {
  const { race } = b;
  // The panel goes first, as the clocks are drawn on top of it.
  placeStamp.show(b, PLACE_BOX, stage(b), drawPlace);
  raceClock.time(b, timeNow(race), RIGHT, 36);
  // In a run with checkpoints the medal's time takes this line.
  if (!race.kind.checkpoints) lapClock.time(b, lapTimeNow(race), RIGHT, 63);
}
