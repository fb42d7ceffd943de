/** Films the game's own film on the player's machine: its 3D picture becomes an MP4 file in memory. */
import { reportFault } from '../../core/base/guard';
import { engine } from '../../core/picture/engine';
import { el, make, makeButton } from '../../ui/base/dom';
import { letEverythingRun, type PageClock } from './clock';
import type { FilmRecorder } from './recorder';

const FPS = 60;
export const ENCODED = [1920, 1080] as const;
const [width, height] = ENCODED;
const FRAME_MS = 1000 / FPS;
const FRAME_US = 1e6 / FPS;
/** So many pictures at most, and one in so many can be jumped to. */
const MOST = 4000;
const KEY_EVERY = 30;
/** So many may wait for the encoder. */
const QUEUE = 6;
/** How often the board tells how far it is (pictures). */
const TELL_EVERY = 15;
/** The film hasn't begun after so long (s). */
const PATIENCE = 120;

/** Codecs that MP4 takes, in order of preference. */
const CODECS: readonly (readonly [string, HardwareAcceleration])[] = [
  ['avc1.640033', 'prefer-hardware'],
  ['avc1.640033', 'no-preference'],
  ['avc1.4d0033', 'no-preference'],
  ['vp09.00.41.08', 'no-preference'],
];

declare global {
  interface Window {
    /** the most pictures that are filmed */
    __opnMax?: number;
    /** the finished film */
    __opnBlob?: Blob;
  }
}

const message = (fault: unknown): string =>
  fault instanceof Error ? fault.message : String(fault);

async function chooseCodec(): Promise<VideoEncoderConfig> {
  if (typeof VideoEncoder === 'undefined') throw new Error('deze browser heeft geen video-encoder');
  for (const [codec, hardwareAcceleration] of CODECS) {
    const config: VideoEncoderConfig = {
      ...{ codec, hardwareAcceleration, width, height },
      ...{ bitrate: 40e6, framerate: FPS, latencyMode: 'quality' },
      ...(codec.startsWith('avc') && { avc: { format: 'avc' } }),
    };
    const answer = await VideoEncoder.isConfigSupported(config).catch(() => null);
    if (answer?.supported) return config;
  }
  throw new Error('video opnemen kan niet in deze browser');
}

interface Film {
  add: (picture: HTMLCanvasElement, nr: number) => Promise<void>;
  finish: () => Promise<Blob>;
}

export async function openFilm(
  config: VideoEncoderConfig,
  clock: Pick<PageClock, 'wait'>,
): Promise<Film> {
  const m = await import('mediabunny').catch(() => {
    throw new Error('mediabunny niet gevonden');
  });
  const target = new m.BufferTarget();
  const format = new m.Mp4OutputFormat({ fastStart: 'in-memory' });
  const output = new m.Output({ format, target });
  const source = new m.EncodedVideoPacketSource(config.codec.startsWith('vp09') ? 'vp9' : 'avc');
  output.addVideoTrack(source, { frameRate: FPS });
  await output.start();
  let fault: unknown;
  const fail = (error: unknown): void => {
    fault ??= error;
  };
  let written = Promise.resolve();
  const encoder = new VideoEncoder({
    output(chunk, meta) {
      const packet = m.EncodedPacket.fromEncodedChunk(chunk);
      written = written.then(() => source.add(packet, meta)).catch(fail);
    },
    error: fail,
  });
  encoder.configure(config);
  const check = (): void => {
    if (fault) throw fault;
  };
  return {
    async add(picture, nr) {
      const frame = new VideoFrame(picture, {
        timestamp: Math.round(nr * FRAME_US),
        duration: Math.round(FRAME_US),
      });
      encoder.encode(frame, { keyFrame: nr % KEY_EVERY === 0 });
      frame.close();
      check();
      while (encoder.encodeQueueSize > QUEUE) {
        await clock.wait(2);
        check();
      }
    },
    async finish() {
      await encoder.flush();
      await written;
      check();
      await output.finalize();
      if (!target.buffer) throw new Error('geen bestand');
      return new Blob([target.buffer], { type: 'video/mp4' });
    },
  };
}

const SAVE =
  'display:block;margin:8px 0;padding:8px 16px;border-radius:8px;background:#ef4444;color:#fff';

/** Tells in a corner of the page how far it is. */
function makeBoard(): (...parts: (string | Node)[]) => void {
  const board = make('div', {
    id: 'gk-opn',
    attr: {
      style:
        'position:fixed;left:12px;top:12px;z-index:2147483647;max-width:420px;padding:12px 16px;' +
        'border:2px solid #ef4444;border-radius:10px;background:rgb(0 0 0 / .85);color:#fff;' +
        'font:700 15px/1.4 sans-serif',
    },
  });
  document.body.append(board);
  return (...parts) => {
    const title = make('div', { tekst: 'FILMOPNAME', attr: { style: 'color:#ef4444' } });
    board.replaceChildren(title, ...parts);
  };
}

/** Through the page around the game, where it keeps files; false when the player doesn't want it. */
async function saveWithHost(
  film: Blob,
  name: string,
  tell: (text: string) => void,
): Promise<boolean> {
  const downloads = await window.gameHost?.service('downloads');
  if (!downloads) return true;
  try {
    await downloads.save(film, name);
    tell(`opgeslagen in Downloads als ${name}`);
    return false;
  } catch (fault) {
    const code = (fault as { code?: string }).code ?? message(fault);
    tell(`opslaan: ${code}`);
    return code !== 'declined';
  }
}

async function save(film: Blob, name: string, status: HTMLElement): Promise<void> {
  const tell = (text: string): void => {
    status.textContent = text;
  };
  try {
    if (!(await saveWithHost(film, name, tell))) return;
    const link = make('a', { attr: { href: URL.createObjectURL(film), download: name } });
    document.body.append(link);
    link.click();
    link.remove();
    tell([status.textContent, `download gestart: ${name}`].filter(Boolean).join(' · '));
  } catch (fault) {
    tell(`opslaan lukt niet: ${message(fault)}`);
  }
}

/** Begins the film from the start screen, as a player would. */
async function startFilm(
  r: FilmRecorder,
  clock: PageClock,
  tell: (s: string) => void,
): Promise<void> {
  while (!el('opening-start')) await clock.wait(200);
  await clock.wait(2500);
  el('opening-start')?.click();
  for (let tenth = 0; !r.aan; tenth++) {
    if (tenth % 10 === 0) tell(`film laden... ${tenth / 10} s`);
    if (tenth > 10 * PATIENCE) throw new Error('film start niet');
    await clock.wait(100);
  }
}

async function shoot(r: FilmRecorder, clock: PageClock, tell: (s: string) => void): Promise<Blob> {
  const config = await chooseCodec();
  const film = await openFilm(config, clock);
  tell(`film laden... (${config.codec}, ${config.hardwareAcceleration})`);
  await startFilm(r, clock, tell);
  const begun = Date.now();
  const most = Math.min(MOST, Number(window.__opnMax) > 0 ? Number(window.__opnMax) : MOST);
  let nr = 0;
  let t = 0;
  for (; nr < most; nr++) {
    const step = r.stap(FRAME_MS);
    const picture = engine?.renderer.domElement;
    if (step.klaar || !picture) break;
    t = step.t;
    await film.add(picture, nr);
    if (nr % TELL_EVERY === 0) {
      const busy = ((Date.now() - begun) / 1000).toFixed(0);
      tell(`beeld ${nr} · ${t.toFixed(1)} s film · ${busy} s bezig`);
    }
    // Whatever waited for this picture goes on before the next.
    await letEverythingRun();
  }
  Object.assign(r, { eindT: t, beelden: nr });
  return film.finish();
}

/** Films from the start screen to the end, and offers the file. */
export async function encodeFilm(r: FilmRecorder, clock: PageClock): Promise<void> {
  const tell = makeBoard();
  tell('voorbereiden...');
  try {
    const film = await shoot(r, clock, tell);
    window.__opnBlob = film;
    const { beelden = 0, eindT = 0 } = r;
    const name = `devavi-film-${beelden}b-${Math.round(1000 * eindT)}ms.mp4`;
    const status = make('div', { id: 'gk-opn-st' });
    const keep = (): void => void save(film, name, status);
    const size = (film.size / 2 ** 20).toFixed(1);
    tell(
      `klaar: ${beelden} beelden, ${eindT.toFixed(2)} s, ${size} MB`,
      makeButton({
        ...{ id: 'gk-opn-save', tekst: 'Film opslaan', onClick: keep },
        attr: { style: SAVE },
      }),
      status,
    );
    keep();
  } catch (fault) {
    reportFault('filmopname', fault);
    tell(make('span', { tekst: `mislukt: ${message(fault)}`, attr: { style: 'color:#fca5a5' } }));
  }
}
