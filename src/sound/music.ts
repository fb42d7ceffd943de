/** Plays the recorded music and fades from one piece to the next. */
import { reportFault } from '../core/base/guard';
import { startMuziek, stopMuziek } from './livemusic';
import { gainNode, glideTo, mixer } from './mixer';
import { fetchSound, LEAD_IN, repeatSource } from './recordings';
import { isRaceSlot, loopOf } from './slots';

/** The rate at which the pieces are stored (Hz). */
const MUSIC_RATE = 32000;

const TRACK_VOLUMES: Record<string, number> = { menu: 0.9, garage: 0.85 };
const RACE_VOLUME = 0.95;
/** A new track swells for this long, the old one fades with this time constant (s). */
const FADE_IN = 1.6;
const FADE_OUT = 0.5;

/** The one track that plays or loads. */
export interface TrackPlayer {
  slot: string | null;
  bron?: AudioBufferSourceNode;
  g?: GainNode;
  buf?: AudioBuffer;
  /** audio time at which the loop stood at its beginning */
  start: number;
  /** the live music took over */
  fallback: boolean;
}

export let player: TrackPlayer = { slot: null, start: 0, fallback: false };

const failed = new Set<string>();
/** Where the menu's music was left (s). */
const positions = new Map<string, number>();
const buffers = new Map<string, AudioBuffer>();
const loadings = new Map<string, Promise<AudioBuffer>>();

/** The track exists and hasn't failed. */
export const canPlay = (slot: string): boolean => loopOf(slot) !== undefined && !failed.has(slot);

/** Loads and decodes a track once; decoded ones are large, so few are kept. */
export function laadNummer(slot: string): Promise<AudioBuffer> {
  const buf = buffers.get(slot);
  if (buf) return Promise.resolve(buf);
  let work = loadings.get(slot);
  if (!work) {
    work = fetchSound(`muziek/${slot}.mp3`, MUSIC_RATE).then((fresh) => {
      buffers.set(slot, fresh);
      for (const s of buffers.keys())
        if (s !== slot && s !== 'menu' && s !== 'garage' && s !== player.slot) buffers.delete(s);
      loadings.delete(slot);
      return fresh;
    });
    // A failed load stays, so that it isn't asked for again during this visit.
    loadings.set(slot, work);
  }
  return work;
}

/** Without its track a race gets the live music; a menu stays silent. */
function valTerug(s: TrackPlayer): void {
  const theme = /^circuit-(.+)/.exec(s.slot ?? '')?.[1];
  if (!theme) return;
  startMuziek(theme);
  s.fallback = true;
}

function beginTrack(s: TrackPlayer, slot: string, buf: AudioBuffer): void {
  if (!mixer) return;
  const { ctx, muziekBus } = mixer;
  const duration = loopOf(slot) ?? buf.duration;
  const place = isRaceSlot(slot) ? 0 : (positions.get(slot) ?? 0) % duration;
  const t = ctx.currentTime + 0.02;
  s.buf = buf;
  s.g = gainNode(mixer, 0);
  s.g.gain.setValueAtTime(0, t);
  s.g.gain.linearRampToValueAtTime(TRACK_VOLUMES[slot] ?? RACE_VOLUME, t + FADE_IN);
  s.bron = ctx.createBufferSource();
  s.bron.buffer = buf;
  repeatSource(s.bron, duration);
  s.bron.connect(s.g).connect(muziekBus);
  s.bron.start(t, LEAD_IN + place);
  s.start = t - place;
}

function leaveTrack(s: TrackPlayer): void {
  if (!mixer) return;
  const now = mixer.ctx.currentTime;
  if (s.slot && s.bron && !isRaceSlot(s.slot))
    positions.set(s.slot, Math.max(0, now - s.start) % (loopOf(s.slot) ?? 1));
  if (s.g && s.bron) {
    const { g, bron } = s;
    if (g.gain.cancelAndHoldAtTime) g.gain.cancelAndHoldAtTime(now);
    else g.gain.cancelScheduledValues(now);
    glideTo(g.gain, 0, FADE_OUT);
    bron.stop(now + 2.5);
    bron.onended = () => g.disconnect();
  }
  if (s.fallback) stopMuziek();
}

/** Goes over to a track, or to silence. */
export function speelSlot(slot: string | null): void {
  if (!mixer || slot === player.slot) return;
  leaveTrack(player);
  const s: TrackPlayer = { slot, start: 0, fallback: false };
  player = s;
  if (!slot) return;
  if (!canPlay(slot)) {
    valTerug(s);
    return;
  }
  laadNummer(slot).then(
    (buf) => {
      if (s === player) beginTrack(s, slot, buf);
    },
    (error) => {
      reportFault(`muziek: ${slot}`, error);
      failed.add(slot);
      if (s === player) valTerug(s);
    },
  );
}
