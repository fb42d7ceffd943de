/**
 * Judges whether a device draws races quickly enough. It takes the times of every frame, looks at them
 * now and then, and answers with another render scale, or that the quality level is too high. It knows
 * nothing of the page, so that whole visits can be played through it.
 *
 * A race has two pictures, the full one and a small one:
 * - Where frames are slow although the processor could do more, the small one is tried.
 * - If they are no quicker then, it was in vain, and the full one comes back.
 * - Where the graphics have long kept up with the small one, the full one is tried.
 * - What was tried in vain has to wait before it is tried again.
 * - Where frames stay unbearable and the small picture doesn't mend that, the level is too high.
 */
import type { QualityLevel } from '../core/base/quality';

/** The render scale of the small picture. */
const SMALL: Record<QualityLevel, number> = { laag: 0.62, middel: 0.62, hoog: 0.72, ultra: 0.72 };

const RULES = {
  /** One look takes in the frames of so much time (ms), and at least so many. */
  look: 1500,
  frames: 8,
  /** The longest of them are hitches, which no picture is to blame for (share). */
  hitches: 0.05,

  /** Frames of this length are short enough for everybody, however fast the display is (ms). */
  smooth: 1000 / 60,
  /** Frames are calm up to so many times the display's time, and slow or unbearable from there on. */
  calm: 1.05,
  slow: 1.14,
  unbearable: 1.44,

  /** A frame keeps the processor busy for so many times as long as its script: the browser works too. */
  browser: 1.6,
  /**
   * Some devices hold the script up where it draws while the graphics have too much to do. By itself the
   * drawing takes at most so many times as long as the rest of the script.
   */
  drawing: 1.5,

  /** So many slow looks in a row lead to the small picture, and so many calm ones back to the full one. */
  slowLooks: 3,
  calmLooks: 20,
  /** Looks after which the small picture has helped or not; the first holds the stall of the change. */
  trial: 3,
  /** It has helped if frames take less than this share of the time. */
  helped: 0.9,
  /** Looks that something waits for after it was tried in vain. */
  wait: 400,
  /** Unbearable looks, less the calm ones, at a level that is too high. Another helps only the next race. */
  heavyLooks: 48,

  /** The display's time is that of a loading screen's quick frames (share), if it had so many. */
  quick: 0.2,
  loading: 15,
};

/** What the picture is drawn with now. */
export interface PictureNow {
  scale: number;
  level: QualityLevel;
  phone: boolean;
}

/** One frame (ms): the time until the next, that of its script, and of the part that draws the world. */
export interface FrameTimes {
  lasts: number;
  script: number;
  drawing: number;
}

export type Verdict = number | 'too heavy' | null;

export interface FrameJudge {
  /** the frames since the last look: how long each lasted, and sums of all (ms) */
  frames: { times: Float32Array; count: number; lasted: number; script: number; drawing: number };
  /** time between two pictures where nothing but the display holds them up (ms); 0 until it is known */
  display: number;
  /** the picture as it was judged last, and the level of its race */
  scale: number;
  level: QualityLevel | null;
  /** looks since it changed */
  looks: number;
  /** looks in a row with which the graphics kept up, and slow ones that the small picture may mend */
  calm: number;
  slow: number;
  /** how long frames took before the small picture (ms), until that has helped; otherwise 0 */
  before: number;
  /** the small picture was in vain; the full one has been tried again */
  smallFailed: boolean;
  fullTried: boolean;
  /** unbearable looks less calm ones */
  heavy: number;
}

/** What is known of a picture that hasn't been judged yet. */
const FRESH = {
  looks: 0,
  calm: 0,
  slow: 0,
  before: 0,
  smallFailed: false,
  fullTried: false,
  heavy: 0,
};

export const newJudge = (): FrameJudge => ({
  ...FRESH,
  frames: { times: new Float32Array(1024), count: 0, lasted: 0, script: 0, drawing: 0 },
  display: 0,
  scale: 1,
  level: null,
});

function take({ frames }: FrameJudge, lasts: number, script = 0, drawing = 0): void {
  if (lasts <= 0 || frames.count === frames.times.length) return;
  frames.times[frames.count++] = lasts;
  frames.lasted += lasts;
  frames.script += script;
  frames.drawing += drawing;
}

function dropFrames({ frames }: FrameJudge): void {
  frames.count = frames.lasted = frames.script = frames.drawing = 0;
}

const sorted = ({ frames }: FrameJudge): Float32Array =>
  frames.times.subarray(0, frames.count).sort();

/** How long a frame usually lasted since the last look (ms). */
function usualTime(j: FrameJudge): number {
  const times = sorted(j);
  const count = times.length - Math.ceil(RULES.hitches * times.length);
  let sum = 0;
  for (let k = 0; k < count; k++) sum += times[k];
  return sum / count;
}

/** How long one of them kept the processor busy (ms). */
function processorTime({ frames: { count, script, drawing } }: FrameJudge): number {
  const rest = script - drawing;
  return (RULES.browser * (rest + Math.min(drawing, RULES.drawing * rest))) / count;
}

function show(j: FrameJudge, scale: number): number {
  j.looks = j.calm = j.slow = j.before = 0;
  j.scale = scale;
  return scale;
}

function trySmall(j: FrameJudge, level: QualityLevel, pace: number): number {
  show(j, SMALL[level]);
  j.before = pace;
  return j.scale;
}

function tryFull(j: FrameJudge): number {
  j.fullTried = true;
  return show(j, 1);
}

const mayBeFull = (j: FrameJudge): boolean =>
  j.scale < 1 && j.calm >= RULES.calmLooks && (!j.fullTried || j.looks >= RULES.wait);

/** Somebody else chose the scale, as in the settings: what was learned doesn't hold there. */
function takeOver(j: FrameJudge, { scale }: PictureNow): void {
  if (scale !== j.scale) Object.assign(j, FRESH, { scale });
}

/** Forgets slow frames, as after a pause. */
export function rest(j: FrameJudge): void {
  dropFrames(j);
  j.slow = 0;
}

/** A frame while a race is loaded: little is drawn there, so the display shows its own time. */
export const seeDisplay = (j: FrameJudge, lasts: number): void => take(j, lasts);

/** A race stands ready behind its loading screen, where nobody sees a change. Answers its first scale. */
export function beginRace(j: FrameJudge, now: PictureNow): number {
  const times = sorted(j);
  if (times.length >= RULES.loading) j.display = times[Math.floor(RULES.quick * times.length)];
  rest(j);
  takeOver(j, now);
  if (j.heavy >= RULES.heavyLooks) j.heavy = 0;
  if (now.level !== j.level) Object.assign(j, FRESH, { scale: 1, level: now.level });
  if (j.before > 0) return show(j, 1);
  return now.phone && mayBeFull(j) ? tryFull(j) : j.scale;
}

/** The small picture has had its time: it stays if it has helped. */
function endTrial(j: FrameJudge, pace: number, phone: boolean): Verdict {
  j.smallFailed = pace > RULES.helped * j.before;
  if (!j.smallFailed) {
    j.before = 0;
    return null;
  }
  // For all that this race can tell the display itself has become slow, as with a battery saver.
  j.display = pace;
  // Each change stalls a phone, so there the full one comes back with the next race.
  return phone ? null : show(j, 1);
}

/** Whether the level has just turned out too high, which a race tells once. */
function isTooHeavy(j: FrameJudge, share: number): boolean {
  if (j.heavy >= RULES.heavyLooks) return false;
  if (share > RULES.unbearable) j.heavy++;
  else if (share < RULES.calm && j.heavy > 0) j.heavy--;
  return j.heavy === RULES.heavyLooks;
}

/** Takes a frame and what it was drawn with. */
export function judgeFrame(j: FrameJudge, frame: FrameTimes, now: PictureNow): Verdict {
  take(j, frame.lasts, frame.script, frame.drawing);
  const { times, count, lasted } = j.frames;
  if (count < times.length && (lasted < RULES.look || count < RULES.frames)) return null;
  const pace = usualTime(j);
  const processor = processorTime(j);
  dropFrames(j);
  takeOver(j, now);
  j.looks++;
  // The display may have become faster since the race was loaded.
  if (pace < j.display) j.display = pace;
  if (j.before > 0 && j.looks < RULES.trial) return null;
  if (j.before > 0 && j.looks === RULES.trial) return endTrial(j, pace, now.phone);

  const share = pace / Math.max(RULES.smooth, j.display);
  // The processor alone takes about as long.
  const byProcessor = pace < RULES.slow * processor;
  const smallMayHelp =
    j.scale === 1 &&
    share > RULES.slow &&
    !byProcessor &&
    (!j.smallFailed || j.looks >= RULES.wait);
  j.slow = smallMayHelp ? j.slow + 1 : 0;
  if (j.slow === RULES.slowLooks) return trySmall(j, now.level, pace);

  j.calm = share < RULES.calm || byProcessor ? j.calm + 1 : 0;
  if (!now.phone && mayBeFull(j)) return tryFull(j);
  // Where the full picture has been calm for so long, it was slow for a reason that has gone.
  if (j.scale === 1 && j.calm >= 2 * RULES.calmLooks) j.fullTried = false;
  return !smallMayHelp && isTooHeavy(j, share) ? 'too heavy' : null;
}
