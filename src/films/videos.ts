/** The game's recorded films: which there are, and which file of one suits this device. */
import NAMES from '../data/videos.json';

/** A screen with more pixels along its longer side gets the large picture. */
const LARGE = 1500;

const KINDS = [
  ['mp4', 'video/mp4; codecs="avc1.640028"'],
  ['webm', 'video/webm; codecs="vp9"'],
] as const;

/** Where a film lies, in a form that this browser plays; null where there is none. */
export function videoUrl(name: string, list: readonly string[] = NAMES): string | null {
  const player = document.createElement('video');
  const kind = KINDS.find(([, codec]) => player.canPlayType(codec))?.[0];
  const pixels = Math.max(screen.width, screen.height) * (devicePixelRatio || 1);
  const large = pixels > LARGE && !document.documentElement.classList.contains('gk-app');
  const small = `${name}_720`;
  // The other size is better than none; another form wouldn't play.
  const file = (large ? [name, small] : [small, name]).find((size) => list.includes(size));
  return kind && file ? `geluid/video/${file}.${kind}` : null;
}
