/** The time of a film whose picture follows its music. */

/** Where no music leads, nothing is skipped: a slow picture takes the film no further than this (s). */
const LONGEST_STEP = 0.05;
/** Picture and music this far apart meet at once, otherwise bit by bit (s, share per picture). */
const APART = 0.3;
const PULL = 0.06;
/** Music that stands still for this long never began: the film goes on without it (s). */
const PATIENCE = 1;

export class OpeningClock {
  /** film seconds */
  t = 0;
  /** the music never played, and what is heard from now on would come too late */
  alone = false;
  private heard = Number.NEGATIVE_INFINITY;
  private silent = 0;

  /**
   * Goes on by the time since the last picture (s), toward the time of the music, which is null where
   * none leads. Answers by how much the film went on; it never runs backward.
   */
  step(dt: number, music: number | null): number {
    const before = this.t;
    if (music === null || this.alone) {
      this.t += Math.min(LONGEST_STEP, dt);
      return this.t - before;
    }
    this.t += dt;
    this.silent = music > this.heard ? 0 : this.silent + dt;
    this.heard = music;
    this.alone = this.silent > PATIENCE;
    if (this.alone) return this.t - before;
    const off = music - this.t;
    this.t = Math.max(before, Math.abs(off) > APART ? music : this.t + PULL * off);
    return this.t - before;
  }
}
