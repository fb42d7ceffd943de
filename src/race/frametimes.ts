/**
 * Judges by the time between its pictures how sharp a race can be drawn. It takes every frame, and
 * answers now and then: with another render scale, or that the device is too weak for its quality
 * level. It knows nothing of the page, so that whole sessions can be played through it.
 */
import type { QualityLevel } from '../core/base/quality';

/** What the picture is drawn with now. */
export interface PictureNow {
  scale: number;
  level: QualityLevel;
  phone: boolean;
}
export type Verdict = number | 'too heavy' | null;

/** Time between two frames that is short enough for everybody, however fast the display is (ms). */
const SMOOTH = 1000 / 60;
/** Frame times as shares of what the display asks for: slow, too slow to bear, and calm. */
const SLOW = 1.14;
const HEAVY = 1.44;
const CALM = 1.05;
/** One look at the frames takes so long (ms), and at least so many of them. */
const LOOK = 1500;
const LOOK_LEAST = 8;
/** Slow looks in a row before the picture becomes smaller. Each change stalls a phone. */
const SLOW_LOOKS = { phone: 3, other: 2 };
/** The smallest scales, and what a rise adds. */
const SMALLEST: Record<QualityLevel, number> = {
  laag: 0.62,
  middel: 0.62,
  hoog: 0.72,
  ultra: 0.72,
};
const STEP = 0.1;
/** Calm time before the picture grows again (ms). */
const CALM_TIME = 15000;
/** It waits so many times longer after each time in vain; less where it has kept up at full scale. */
const LONGER = { able: 3, other: 20 };
/** Calm time at full scale after which earlier slowness is forgotten (ms). */
const FORGIVES = 60000;
/**
 * Looks by which heavy ones must outweigh calm ones. The first race may still be warming up, and a lower
 * level helps no sooner than the next one. So many calm ones are remembered.
 */
const TOO_HEAVY = { first: 10, again: 4 };
const CALM_KEPT = 40;
/** Frames that differ by less are steady (ms), and two paces that differ by less are the same (share). */
const EVEN = 2.5;
const SAME = 0.04;
/** Where a smaller picture was in vain, it also is for frames that take so many times as long. */
const BOUND = 1.25;
/** Looks after which a smaller picture must have helped. The first holds the stall of the change. */
const TRIAL = 2;
/**
 * An uneven pace changes along the road, so it takes so many looks to see whether the smallest picture has
 * helped: frames must take less than this share of the time. Otherwise the full one is shown for as long,
 * and if frames then take so many times as long, the smallest one has helped all the same.
 */
const COMPARE = { looks: 24, faster: 0.8, slower: 1.1 };
/** Where a smaller picture was in vain at an uneven pace, it is up to so many times the usual one. */
const ALONG = 1.6;
/** The display's pace is that of the quick frames, up to so many times as long as one in five. */
const QUICK = { share: 0.2, reach: 1.5 };
/** Frames of a loading screen that tell it. */
const DISPLAY_LEAST = 15;
/** A frame counts at most for so many usual ones: no smaller picture helps against hitches. */
const LONGEST = 2.5;

export interface FrameJudge {
  /** the frames of this look and their sum (ms) */
  times: Float32Array;
  count: number;
  sum: number;
  /** time between two pictures of the display (ms); 0 until it is known */
  display: number;
  /** the picture as it judged it last */
  scale: number;
  level: QualityLevel | null;
  /** slow looks in a row */
  slow: number;
  /** calm time since the last slow look or the last change (ms) */
  calm: number;
  /** how often the picture had to become smaller; whether it has grown since, and in this race */
  drops: number;
  grew: boolean;
  raised: boolean;
  /** it has kept up at full scale */
  able: boolean;
  /** frames came at a steady pace that may be the display's own: a smaller picture shows it */
  trial: { from: number; pace: number; looks: number } | null;
  /** the pace that a smaller picture didn't change (ms) */
  bound: number;
  /** usual pace with the full picture, when it was too slow, and with the smallest one (ms) */
  full: number;
  small: number;
  /** looks at the one that has its turn */
  compared: number;
  /** the smallest one seems in vain, so the full one has its turn */
  doubts: boolean;
  /** the full one was slower then: nobody asks again */
  helps: boolean;
  /** heavy looks of this race less the calm ones; whether it has answered that */
  weight: number;
  told: boolean;
  /** this race had heavy looks; so had the last one, and then the display showed a faster pace */
  wasHeavy: boolean;
  again: boolean;
}

/** What is learned from one scale to the next. */
const FRESH = {
  slow: 0,
  calm: 0,
  drops: 0,
  grew: false,
  able: false,
  trial: null,
  full: 0,
  small: 0,
  compared: 0,
  doubts: false,
  helps: false,
};

export const newJudge = (): FrameJudge => ({
  ...FRESH,
  times: new Float32Array(1024),
  count: 0,
  sum: 0,
  display: 0,
  scale: 1,
  level: null,
  raised: false,
  bound: 0,
  weight: 0,
  told: false,
  wasHeavy: false,
  again: false,
});

/** Forgets the frames since the last look, as after a pause. */
export function rest(j: FrameJudge): void {
  j.count = j.sum = j.slow = 0;
}

function take(j: FrameJudge, ms: number): void {
  if (ms <= 0 || j.count === j.times.length) return;
  j.times[j.count++] = ms;
  j.sum += ms;
}

/** The frames from short to long, without the longest: one hitch says nothing about the others. */
const sorted = ({ times, count }: FrameJudge): Float32Array =>
  times.subarray(0, count).sort().subarray(0, -1);
const at = (times: Float32Array, share: number): number => times[Math.floor(share * times.length)];

/** The pace at which a display shows pictures that are ready (ms). */
function quickPace(times: Float32Array): number {
  const most = QUICK.reach * at(times, QUICK.share);
  let count = 0;
  let sum = 0;
  while (times[count] <= most) sum += times[count++];
  return sum / count;
}

/** Somebody else chose the scale, as with a level picked by hand: what was learned doesn't hold there. */
function takeOver(j: FrameJudge, { scale, level }: PictureNow): void {
  if (scale !== j.scale) Object.assign(j, FRESH, { scale });
  if (level !== j.level) Object.assign(j, { level, able: false });
}

/** The calm time after which the picture may grow (ms). */
const calmNeeded = ({ grew, able, drops }: FrameJudge): number =>
  CALM_TIME * (grew ? 1 : (able ? LONGER.able : LONGER.other) ** Math.max(0, drops - 1));

function changeTo(j: FrameJudge, scale: number): number {
  const grows = scale > j.scale;
  j.scale = Math.round(100 * scale) / 100;
  j.grew = grows;
  j.raised ||= grows;
  j.calm = j.compared = 0;
  if (grows) j.slow = 0;
  return j.scale;
}

/** A frame while a race is loaded: little is drawn there, so the display shows its own pace. */
export const seeDisplay = take;

/** A race stands ready behind its loading screen. Answers the scale to begin with. */
export function beginRace(j: FrameJudge, now: PictureNow): number {
  const measured = j.count >= DISPLAY_LEAST;
  if (measured) j.display = quickPace(sorted(j));
  rest(j);
  takeOver(j, now);
  Object.assign(j, { weight: 0, told: false, raised: false, trial: null });
  if (!j.wasHeavy) j.bound = 0;
  j.again = j.wasHeavy && measured;
  j.wasHeavy = false;
  // The smallest picture is asked about once a race.
  if (j.compared >= COMPARE.looks) j.compared = 0;
  // Nobody sees a phone stall here.
  const grows = now.phone && j.scale < 1 && (j.doubts || j.calm >= calmNeeded(j));
  return grows ? changeTo(j, 1) : j.scale;
}

/** One look at the frames: their usual time, and whether all take the same. */
function look(j: FrameJudge): { pace: number; steady: boolean } {
  const times = sorted(j);
  const most = LONGEST * at(times, 0.5);
  let sum = 0;
  for (const ms of times) sum += Math.min(ms, most);
  // The display may have become faster since the race was loaded, as without the battery saver.
  const quick = quickPace(times);
  if (quick < j.display / SLOW) j.display = quick;
  j.count = j.sum = 0;
  return { pace: sum / times.length, steady: at(times, 0.9) - at(times, 0.1) < EVEN };
}

/** The smaller picture has had its time: at the same steady pace it was in vain, and is taken back. */
function endTrial(j: FrameJudge, pace: number, steady: boolean, phone: boolean): Verdict {
  if (!j.trial || ++j.trial.looks < TRIAL) return null;
  const { from, pace: before } = j.trial;
  j.trial = null;
  if (!steady || Math.abs(pace - before) > SAME * before) return null;
  j.bound = pace;
  if (j.display === 0) j.display = pace;
  if (!phone || !j.raised) return changeTo(j, from);
  // It grows once a race at most.
  j.calm = Number.POSITIVE_INFINITY;
  return null;
}

/** Sees at an uneven pace whether the smallest picture has helped, and takes it back if it hasn't. */
function compare(j: FrameJudge, pace: number, phone: boolean): Verdict {
  j.compared++;
  if (!j.doubts) {
    j.small += (pace - j.small) / j.compared;
    if (j.compared !== COMPARE.looks || j.small < COMPARE.faster * j.full) return null;
    j.doubts = true;
    // A phone waits for the next race.
    return phone ? null : changeTo(j, 1);
  }
  j.full += (pace - j.full) / j.compared;
  if (j.compared < COMPARE.looks) return null;
  j.doubts = false;
  j.helps = j.full > COMPARE.slower * j.small;
  if (j.helps) return changeTo(j, SMALLEST[j.level ?? 'laag']);
  j.bound = ALONG * j.full;
  return null;
}

/** The scale that slow frames ask for. */
function smaller(j: FrameJudge, share: number, steady: boolean, phone: boolean): number {
  const smallest = SMALLEST[j.level ?? 'laag'];
  if (j.grew && !phone) return Math.max(smallest, j.scale - STEP);
  // How much is needed can't be seen at a steady pace.
  if (phone || steady) return smallest;
  return Math.max(smallest, Math.floor((10 * j.scale) / Math.sqrt(share)) / 10);
}

/**
 * Weighs the looks at which nothing but another level helps. Frames at a steady pace may have the
 * display's own, and a device that has kept up may be hot: they count only when it happens again.
 */
function isTooHeavy(j: FrameJudge, share: number, steady: boolean, helpless: boolean): boolean {
  const heavy = helpless && share > HEAVY;
  j.wasHeavy ||= heavy;
  if (heavy && (j.again || !(steady || j.able))) j.weight++;
  else if (heavy || share < CALM) j.weight = Math.max(-CALM_KEPT, j.weight - 1);
  if (j.told || j.weight < (j.again ? TOO_HEAVY.again : TOO_HEAVY.first)) return false;
  j.told = true;
  return true;
}

/** Takes the time since the last frame (ms). */
export function judgeFrame(j: FrameJudge, ms: number, now: PictureNow): Verdict {
  take(j, ms);
  if (j.count < j.times.length && (j.sum < LOOK || j.count < LOOK_LEAST)) return null;
  takeOver(j, now);
  const { pace, steady } = look(j);
  if (j.trial) return endTrial(j, pace, steady, now.phone);

  const share = pace / Math.max(SMOOTH, j.display);
  const isSmallest = j.scale <= SMALLEST[now.level];
  const isBound = pace < BOUND * j.bound;
  if (isTooHeavy(j, share, steady, isSmallest || isBound)) return 'too heavy';

  const asks = j.full > 0 && !j.helps && (j.doubts ? j.scale === 1 : isSmallest);
  const answer = asks ? compare(j, pace, now.phone) : null;
  if (answer !== null || (j.doubts && j.scale === 1)) return answer;

  if (share > SLOW && !isBound) {
    j.slow++;
    if (j.scale === 1) j.full += (pace - j.full) / j.slow;
    j.calm = 0;
    if (isSmallest || j.slow < (now.phone ? SLOW_LOOKS.phone : SLOW_LOOKS.other)) return null;
    if (steady && !j.grew) j.trial = { from: j.scale, pace, looks: 0 };
    // Several steps down in a row are one.
    if (j.grew || j.drops === 0) j.drops++;
    return changeTo(j, smaller(j, share, steady, now.phone));
  }
  j.slow = 0;
  if (share < CALM) j.calm += LOOK;
  if (j.scale === 1) {
    j.able ||= j.calm >= CALM_TIME;
    if (j.calm >= FORGIVES) j.drops = 0;
    return null;
  }
  return now.phone || j.calm < calmNeeded(j) ? null : changeTo(j, Math.min(1, j.scale + STEP));
}
