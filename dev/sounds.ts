// A page for people who can listen: every piece of music, film, engine and menu sound, looped as in
// the game. Open /dev/sounds.html of the development server.
import { LEAD_IN } from '../src/sound/recordings';
import { geluid } from '../src/sound/sound';

/**
 * One text split at spaces and line breaks. Each name serves both as a button's label and as the
 * kind given to geluid.ui, so it has to match there.
 */
const SOUNDS =
  `hover klik tab koop nee toepassen inhalen perfect laatste winnaar kies kassa munten motorbrul
  boost bots it-rad it-raket it-drop it-boem it-schild it-ster it-stekels it-krijg`.split(/\s+/);

/** The files as the server sees them; only their names are used. */
const FILES = Object.keys(import.meta.glob('../public/geluid/**/*.{mp3,wav}')).map((path) =>
  path.replace('../public', ''),
);
/**
 * The last group takes what carries none of the first three names, so a new folder shows up there
 * without a change.
 */
const GROUPS: [string, (path: string) => boolean][] = [
  ['Music', (p) => p.includes('/muziek/')],
  ['Films', (p) => p.includes('/films/')],
  ['Engines', (p) => p.includes('/motor/')],
  ['Recordings', (p) => !/muziek|films|motor\//.test(p)],
];
/** Pieces that run once. */
const ONCE = /films|intro|trailer|klap/;

const byId = <T extends HTMLElement>(id: string): T => {
  const found = document.getElementById(id);
  if (!found) throw new Error(`no ${id}`);
  return found as T;
};
const place = byId<HTMLInputElement>('place');
const ctx = new AudioContext();
let playing: { source: AudioBufferSourceNode; buffer: AudioBuffer; from: number } | null = null;

/**
 * A source node can be started just once, so a jump within the same piece stops the old node and
 * makes a new one. `from` is the clock time at which second 0 would have sounded: started at 12 s
 * when the clock says 100, it is 88.
 */
function play(buffer: AudioBuffer, at: number, loop: boolean): void {
  playing?.source.stop();
  const source = ctx.createBufferSource();
  source.buffer = buffer;
  source.loop = loop;
  source.loopStart = LEAD_IN;
  source.loopEnd = buffer.duration - LEAD_IN;
  source.connect(ctx.destination);
  source.start(0, at);
  playing = { source, buffer, from: ctx.currentTime - at };
}

/**
 * Browsers hold a page's sound until a user acts, so the click that leads here also resumes the
 * context. The old piece plays on until the new one is decoded.
 */
async function open(path: string, button: HTMLButtonElement): Promise<void> {
  void ctx.resume();
  const answer = await fetch(path);
  const buffer = await ctx.decodeAudioData(await answer.arrayBuffer());
  for (const b of document.querySelectorAll('.on')) b.classList.remove('on');
  button.classList.add('on');
  byId('name').textContent = `${path} · ${buffer.duration.toFixed(1)} s`;
  play(buffer, ONCE.test(path) ? 0 : LEAD_IN, !ONCE.test(path));
}

function group(
  title: string,
  names: string[],
  press: (name: string, b: HTMLButtonElement) => void,
) {
  const head = document.createElement('h2');
  head.textContent = title;
  const buttons = names.map((name) => {
    const b = document.createElement('button');
    // Drops the folders and the extension: "/geluid/motor/a.mp3" becomes "a", while "it-raket" has
    // neither and stays.
    b.textContent = name.replace(/.*\/|\.\w+$/g, '');
    b.onclick = () => press(name, b);
    return b;
  });
  byId('all').append(head, ...buttons);
}

for (const [title, fits] of GROUPS) group(title, FILES.filter(fits), (p, b) => void open(p, b));
group('Menus and moments', SOUNDS, (kind) => {
  geluid.init();
  geluid.ui(kind, 12);
});

byId('stop').onclick = () => playing?.source.stop();
// The loop ends LEAD_IN before the end of the buffer, so this starts five seconds before the jump
// back.
byId('seam').onclick = () => {
  if (playing) play(playing.buffer, playing.buffer.duration - LEAD_IN - 5, playing.source.loop);
};
place.oninput = () => {
  if (playing)
    play(playing.buffer, Number(place.value) * playing.buffer.duration, playing.source.loop);
};
// Leaves the slider alone while it has the focus, or it would be pulled from the listener's hand.
// The remainder brings a looping piece back to 0..1.
setInterval(() => {
  if (!playing || document.activeElement === place) return;
  const long = playing.buffer.duration;
  place.value = String(((ctx.currentTime - playing.from) % long) / long);
}, 200);
