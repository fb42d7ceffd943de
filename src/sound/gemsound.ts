/** The chime of a gem. */
import { guarded } from '../core/base/guard';
import { effectFactor, gainNode, mixer } from './mixer';
import { maySound } from './sound';

const NOTES = [88, 91, 96, 100];
const MORE_NOTES = [84, 88, 91, 96, 100, 103];

export function gkEdelKlank(big: boolean): void {
  const m = mixer;
  const v = effectFactor();
  if (!m || v <= 0 || !maySound()) return;
  guarded('gem chime', () => {
    (big ? MORE_NOTES : NOTES).forEach((note, i) => {
      const t = m.ctx.currentTime + 0.055 * i;
      const hz = 440 * 2 ** ((note - 69) / 12);
      for (const [factor, level] of [
        [1, 0.09],
        [2.01, 0.035],
      ]) {
        const o = m.ctx.createOscillator();
        o.frequency.value = hz * factor;
        const g = gainNode(m, 0);
        g.gain.setValueAtTime(0, t);
        g.gain.linearRampToValueAtTime(level * v, t + 0.01);
        g.gain.exponentialRampToValueAtTime(0.0004, t + 0.7 + 0.05 * i);
        o.connect(g).connect(m.master);
        o.onended = () => g.disconnect();
        o.start(t);
        o.stop(t + 0.9);
      }
    });
  });
}
