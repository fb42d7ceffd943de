/** The colours of each circuit's gates, and what stands on top of them. */
import { ownValue } from '../../core/base/storage';
import type { WithCities } from '../../data/cities';

export interface GateStyle {
  /** lamps, chevrons and letters; and the second colour, of neon bars and one flag */
  k1: string;
  k2: string;
  paal: string;
  top?: 'lampen' | 'neon' | 'vlaggen';
}

const style = (
  k1: string,
  k2: string,
  paal: string,
  top: GateStyle['top'],
): Readonly<GateStyle> => ({ k1, k2, paal, top });

const GK222_STIJL = {
  gp: style('#ff2a2a', '#ffffff', '#1c1f26', 'lampen'),
  'stad-ny': style('#facc15', '#111827', '#20242c', 'neon'),
  'stad-tokio': style('#ff3cac', '#22d3ee', '#15121e', 'neon'),
  'stad-amsterdam': style('#ff7a00', '#ffffff', '#2a1f18', 'neon'),
  'stad-la': style('#c084fc', '#fb923c', '#1d1a26', 'neon'),
  'stad-dubai': style('#facc15', '#fff7d6', '#2b2418', 'neon'),
  'stad-rio': style('#22c55e', '#facc15', '#16261b', 'vlaggen'),
  kust: style('#38bdf8', '#ffffff', '#3b2f25', 'vlaggen'),
  duin: style('#fb923c', '#fde68a', '#4a3826', 'vlaggen'),
  berg: style('#22c55e', '#ffffff', '#3a3f46', 'vlaggen'),
  nurburgring: style('#16a34a', '#facc15', '#23272e', 'lampen'),
  nacht: style('#a855f7', '#22d3ee', '#14121c', 'neon'),
  ijsland: style('#7dd3fc', '#ffffff', '#2c3742', 'vlaggen'),
} satisfies WithCities<GateStyle>;

/** The second colour of the arches on stunt tracks, by the track's land. */
const STUNT: Readonly<Record<string, string>> = {
  dag: '#ffffff',
  avond: '#fde68a',
  nacht: '#22d3ee',
  ijs: '#e0f2fe',
  zand: '#fff7d6',
  hel: '#ffb020',
};

export const gateStyle = (id: string): Readonly<GateStyle> =>
  ownValue<Readonly<GateStyle>>(GK222_STIJL, id) ??
  (id.startsWith('gp-') ? GK222_STIJL.gp : GK222_STIJL.kust);

export const stuntGateStyle = (accent: string, thema = 'dag'): Readonly<GateStyle> => ({
  k1: accent,
  k2: ownValue(STUNT, thema) ?? STUNT.dag,
  paal: thema === 'hel' ? '#2a0d0d' : '#14171d',
});
