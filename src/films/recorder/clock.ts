/**
 * A clock of one's own for a page that is filmed: time, timers, pictures and the animations of the
 * page's style go on only when it is told to, however long the machine takes for each picture.
 */
import { reportFault } from '../../core/base/guard';
import { drawing } from '../../core/picture/renderer';

type Work = (...given: never[]) => unknown;

interface Timer {
  id: number;
  /** ms of this clock */
  due: number;
  work: Work;
  given: never[];
  /** comes again after so many ms */
  every?: number;
}

/** Timers that were set before keep the browser's ids, which are far below these. */
const FIRST_ID = 1e9;
/** A step runs no more timers than this. */
const MOST = 20000;
/** While time passes by itself, a picture comes this often (ms). */
const PICTURE = 1000 / 60;

/** A film in the page that can't be brought to a moment in this time is left where it is (ms). */
const SEEKS = 500;

/** What of a page tells the time or waits for it. */
interface TimedPage {
  performance: { now: () => number };
  setTimeout: unknown;
  setInterval: unknown;
  clearTimeout: unknown;
  clearInterval: unknown;
  requestAnimationFrame: unknown;
  cancelAnimationFrame: unknown;
}

const NO_ANIMATIONS: Animation[] = [];

/** How long it takes (ms). */
const endOf = (a: Animation): number => Number(a.effect?.getComputedTiming().endTime ?? 0);

export class PageClock {
  /** ms */
  now: number;
  private timers: Timer[] = [];
  private pictures: { id: number; work: (now: number) => unknown }[] = [];
  private id = FIRST_ID;
  private readonly begun = new WeakMap<Animation, number>();
  private readonly films = new Map<HTMLMediaElement, number>();
  private flowing: ReturnType<typeof setInterval> | undefined;
  /** the browser's own timers */
  private readonly real;

  /** Takes the page's clock over, for good. */
  constructor(page: TimedPage = window) {
    this.now = page.performance.now();
    const own = page as Window;
    this.real = {
      setInterval: own.setInterval.bind(page) as typeof setInterval,
      clearInterval: own.clearInterval.bind(page) as typeof clearInterval,
      clearTimeout: own.clearTimeout.bind(page) as typeof clearTimeout,
    };
    const set = (work: Work, wait: unknown, given: never[], again: boolean): number => {
      const ms = Math.max(again ? 1 : 0, Number(wait) || 0);
      const every = again ? ms : undefined;
      this.timers.push({ id: ++this.id, due: this.now + ms, work, given, every });
      return this.id;
    };
    const clear = (id?: number): void => {
      const nr = this.timers.findIndex((t) => t.id === id);
      if (nr >= 0) this.timers.splice(nr, 1);
      // One from before, or none.
      else if (id !== undefined && !(id >= FIRST_ID)) this.real.clearTimeout(id);
    };
    page.performance.now = () => this.now;
    Object.assign(page, {
      setTimeout: (work: Work, wait?: unknown, ...given: never[]) => set(work, wait, given, false),
      setInterval: (work: Work, wait?: unknown, ...given: never[]) => set(work, wait, given, true),
      clearTimeout: clear,
      clearInterval: clear,
      requestAnimationFrame: (work: (now: number) => unknown) => {
        this.pictures.push({ id: ++this.id, work });
        return this.id;
      },
      cancelAnimationFrame: (id: number) => {
        this.pictures = this.pictures.filter((p) => p.id !== id);
      },
    });
  }

  private runTimers(until: number): void {
    for (let count = 0; count < MOST; count++) {
      let next: Timer | undefined;
      for (const t of this.timers) if (t.due <= until && (!next || t.due < next.due)) next = t;
      if (!next) return;
      this.now = Math.max(this.now, next.due);
      if (next.every) next.due += next.every;
      else this.timers.splice(this.timers.indexOf(next), 1);
      try {
        if (typeof next.work === 'function') next.work(...next.given);
      } catch (fault) {
        reportFault('opname timer', fault);
      }
    }
  }

  /** Goes on by one picture of so many ms: first the timers that fall due, then whatever draws. */
  step(ms: number): void {
    const until = this.now + ms;
    this.runTimers(until);
    this.now = until;
    for (const { work } of this.pictures.splice(0)) {
      try {
        work(until);
      } catch (fault) {
        reportFault('opname raf', fault);
      }
    }
    this.moveStyles(until - ms);
  }

  /** Puts the style's animations on this clock; new ones have begun at `since`. */
  private moveStyles(since: number): void {
    const all = globalThis.document?.getAnimations?.() ?? NO_ANIMATIONS;
    for (const a of all) {
      if (a.playState === 'finished') continue;
      const begun = this.begun.get(a) ?? since;
      this.begun.set(a, begun);
      if (this.now - begun >= endOf(a)) a.finish();
      else {
        a.pause();
        a.currentTime = this.now - begun;
      }
    }
  }

  /**
   * Lets promises and what comes from the network go on, and holds what they have begun: the page
   * then stands as this moment shows it.
   */
  async settle(): Promise<void> {
    await letEverythingRun();
    this.moveStyles(this.now);
  }

  /** Takes so many steps that nobody sees: nothing is drawn, and all else goes on. */
  async skip(count: number, step: () => void): Promise<void> {
    const before = drawing.rests;
    drawing.rests = true;
    for (let k = 0; k < count; k++) {
      step();
      await this.settle();
    }
    drawing.rests = before;
  }

  /** Lets seconds pass, of which only the last picture is drawn. */
  async pass(seconds: number, fps = 30): Promise<void> {
    const ms = 1000 / fps;
    await this.skip(Math.round(seconds * fps) - 1, () => this.step(ms));
    this.step(ms);
    await this.settle();
  }

  /** Films in the page go by this clock too, from one picture that is kept to the next. */
  takeFilms(): void {
    const { films } = this;
    const clock = this;
    HTMLMediaElement.prototype.play = function play() {
      if (!films.has(this)) films.set(this, clock.now);
      return Promise.resolve();
    };
  }

  /** Brings those films to this moment. */
  async showFilms(): Promise<void> {
    const moves: Promise<unknown>[] = [];
    for (const [film, last] of [...this.films]) {
      if (film.readyState < film.HAVE_CURRENT_DATA) continue;
      this.films.set(film, this.now);
      const to = film.currentTime + (this.now - last) / 1000;
      if (to < film.duration) {
        moves.push(new Promise((go) => film.addEventListener('seeked', go, { once: true })));
        film.currentTime = to;
      } else {
        this.films.delete(film);
        film.dispatchEvent(new Event('ended'));
      }
    }
    if (moves.length > 0) await Promise.race([Promise.all(moves), this.wait(SEEKS)]);
  }

  /** ms of the world outside */
  wait(ms: number): Promise<void> {
    return new Promise((go) => {
      const id = this.real.setInterval(() => {
        this.real.clearInterval(id);
        go();
      }, ms);
    });
  }

  /** Lets time pass by itself, as loading needs it, or stand still again. */
  flow(on: boolean): void {
    this.real.clearInterval(this.flowing);
    if (on) this.flowing = this.real.setInterval(() => this.step(PICTURE), PICTURE);
  }

  /**
   * Sets the clock. Nothing falls due by it: whatever waits goes on waiting as long as before, and what
   * comes again and again begins anew.
   */
  set(now: number): void {
    const by = now - this.now;
    for (const t of this.timers) t.due = t.every ? now + t.every : t.due + by;
    for (const a of globalThis.document?.getAnimations?.() ?? NO_ANIMATIONS) {
      const begun = this.begun.get(a);
      if (begun !== undefined) this.begun.set(a, endOf(a) < Infinity ? begun + by : now);
    }
    this.now = now;
  }
}

/** Lets everything go on that has nothing to wait for any more. */
export function letEverythingRun(): Promise<void> {
  return new Promise((go) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      go();
    };
    port2.postMessage(0);
  });
}
