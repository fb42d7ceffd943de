/** Plays the recorded music and fades from one piece to the next. */
import { LONGEST_WAIT, Shelf } from '../core/base/files';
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

/** What this race does without, and whether the connection keeps one waiting. */
const missing = new Set<string>();
let slow = false;
/** Where the menu's music was left (s). */
const positions = new Map<string, number>();

const tracks = new Shelf('music', (slot) => fetchSound(`muziek/${slot}.mp3`, MUSIC_RATE));

/** The track exists and isn't missing. */
export const canPlay = (slot: string): boolean => loopOf(slot) !== undefined && !missing.has(slot);

/** A new race tries everything again. */
export function expectMusic(): void {
  missing.clear();
  slow = false;
}

/** Loads a track; null when it can't be had in time. Decoded ones are large, so few are kept. */
export async function laadNummer(slot: string): Promise<AudioBuffer | null> {
  // A menu's music may come late. A race isn't to stay silent: after a wait in vain the next one is short.
  const race = isRaceSlot(slot);
  const wait = slow ? 0 : LONGEST_WAIT;
  const buf = (await tracks.want([slot], race ? wait : Infinity)).get(slot);
  if (!buf) {
    if (race) missing.add(slot);
    slow ||= tracks.awaits(slot);
    return null;
  }
  tracks.clear((s) => s === slot || s === 'menu' || s === 'garage' || s === player.slot);
  return buf;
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
  void laadNummer(slot).then((buf) => {
    if (s !== player) return;
    if (buf) beginTrack(s, slot, buf);
    else valTerug(s);
  });
}
