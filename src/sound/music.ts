import { meldFout } from '../core/guard';
import { startMuziek, stopMuziek } from './livemusic';
import { mixer, naar, versterker } from './mixer';
import { AANLOOP, haalGeluid, herhaal } from './recordings';
import { isRaceSlot, lusVan } from './slots';

const VOL: Record<string, number> = { menu: 0.9, garage: 0.85 };
const RACE_VOL = 0.95;
/** A new track swells for this long, the old one fades with this time constant (s). */
const OP = 1.6;
const AF = 0.5;

/** The one track that plays or loads. */
export interface Speler {
  slot: string | null;
  bron?: AudioBufferSourceNode;
  g?: GainNode;
  buf?: AudioBuffer;
  /** audio time at which the loop stood at its beginning */
  start: number;
  /** the live music took over */
  fallback: boolean;
}

export let speler: Speler = { slot: null, start: 0, fallback: false };

const mislukt = new Set<string>();
/** Where the menu's music was left (s). */
const posities = new Map<string, number>();
const buffers = new Map<string, AudioBuffer>();
const laden = new Map<string, Promise<AudioBuffer>>();

/** The track exists and hasn't failed. */
export const kanSpelen = (slot: string): boolean =>
  lusVan(slot) !== undefined && !mislukt.has(slot);

/** Loads and decodes a track once; decoded ones are large, so few are kept. */
export function laadNummer(slot: string): Promise<AudioBuffer> {
  const buf = buffers.get(slot);
  if (buf) return Promise.resolve(buf);
  let werk = laden.get(slot);
  if (!werk) {
    werk = haalGeluid(`muziek/${slot}.mp3`).then((nieuw) => {
      buffers.set(slot, nieuw);
      for (const s of buffers.keys())
        if (s !== slot && s !== 'menu' && s !== 'garage' && s !== speler.slot) buffers.delete(s);
      laden.delete(slot);
      return nieuw;
    });
    // A failed load stays, so that it isn't asked for again during this visit.
    laden.set(slot, werk);
  }
  return werk;
}

/** Without its track a race gets the live music; a menu stays silent. */
function valTerug(s: Speler): void {
  const thema = /^circuit-(.+)/.exec(s.slot ?? '')?.[1];
  if (!thema) return;
  startMuziek(thema);
  s.fallback = true;
}

function begin(s: Speler, slot: string, buf: AudioBuffer): void {
  if (!mixer) return;
  const { ctx, muziekBus } = mixer;
  const duur = lusVan(slot) ?? buf.duration;
  const plek = isRaceSlot(slot) ? 0 : (posities.get(slot) ?? 0) % duur;
  const t = ctx.currentTime + 0.02;
  s.buf = buf;
  s.g = versterker(mixer, 0);
  s.g.gain.setValueAtTime(0, t);
  s.g.gain.linearRampToValueAtTime(VOL[slot] ?? RACE_VOL, t + OP);
  s.bron = ctx.createBufferSource();
  s.bron.buffer = buf;
  herhaal(s.bron, duur);
  s.bron.connect(s.g).connect(muziekBus);
  s.bron.start(t, AANLOOP + plek);
  s.start = t - plek;
}

function verlaat(s: Speler): void {
  if (!mixer) return;
  const nu = mixer.ctx.currentTime;
  if (s.slot && s.bron && !isRaceSlot(s.slot))
    posities.set(s.slot, Math.max(0, nu - s.start) % (lusVan(s.slot) ?? 1));
  if (s.g && s.bron) {
    const { g, bron } = s;
    if (g.gain.cancelAndHoldAtTime) g.gain.cancelAndHoldAtTime(nu);
    else g.gain.cancelScheduledValues(nu);
    naar(g.gain, 0, AF);
    bron.stop(nu + 2.5);
    bron.onended = () => g.disconnect();
  }
  if (s.fallback) stopMuziek();
}

/** Goes over to a track, or to silence. */
export function speelSlot(slot: string | null): void {
  if (!mixer || slot === speler.slot) return;
  verlaat(speler);
  const s: Speler = { slot, start: 0, fallback: false };
  speler = s;
  if (!slot) return;
  if (!kanSpelen(slot)) {
    valTerug(s);
    return;
  }
  laadNummer(slot).then(
    (buf) => {
      if (s === speler) begin(s, slot, buf);
    },
    (fout) => {
      meldFout(`muziek: ${slot}`, fout);
      mislukt.add(slot);
      if (s === speler) valTerug(s);
    },
  );
}
