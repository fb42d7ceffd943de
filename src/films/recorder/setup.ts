/** Makes a page one that films the game's own film, from the load on. */
import { addressValue } from '../../core/base/address';
import { borrowSettings, type QualityLevel } from '../../core/base/settings';
import { filmPicture } from '../../core/picture/fit';
import { make } from '../../ui/base/dom';
import { stopPainter } from '../../world/models/tv/studio';
import type { Recording } from './asked';
import { PageClock } from './clock';
import { ENCODED, encodeFilm } from './encoder';
import { makeRecorder } from './recorder';

const LEVELS: readonly QualityLevel[] = ['laag', 'middel', 'hoog', 'ultra'];

/** What a recorded picture leaves out, by what the address wants of the film's texts. */
const HIDDEN: Readonly<Record<string, string>> = {
  // The picture alone: texts come in the player's language, over it.
  '': '.zb-tekst, .zb-logo, .zb-sla, .zb-kaart, #gk-kans, #gk-duivel-intro .t, #gk-duivel-intro .s, #gk-meet',
  // The texts alone, over nothing.
  '1': '.zb-sla, .zb-kaart, #gk-meet, #opening, .screen, #topbar, canvas',
  // Everything that a player sees.
  alles: '.zb-sla, #gk-meet',
};

function hideParts(): void {
  const texts = addressValue('mettekst') ?? '';
  const clear = texts === '1' ? 'html, body { background: transparent !important }' : '';
  const hidden = HIDDEN[texts] ?? HIDDEN[''];
  document.head.append(
    make('style', { tekst: `${hidden} { visibility: hidden !important } ${clear}` }),
  );
}

/** Makes the page one that films. */
export function setUpRecorder(recording: Recording): void {
  const level = addressValue('q') ?? 'ultra';
  const kwaliteit = LEVELS.find((l) => l === level);
  // The film is silent here: its sounds stand in the timeline.
  borrowSettings({ geluid: false, ...(kwaliteit && { kwaliteit }) });
  const clock = new PageClock();
  clock.takeFilms();
  clock.flow(true);
  filmPicture.size = recording === 'encoder' ? ENCODED : [innerWidth, innerHeight];
  hideParts();
  // Sounds come when they are decoded, and would draw from the film's random numbers.
  Reflect.deleteProperty(window, 'AudioContext');
  // Another thread doesn't know this page's clock.
  stopPainter();
  const recorder = makeRecorder(clock, recording === 'encoder');
  window.__opname = recorder;
  if (recording === 'encoder') void encodeFilm(recorder, clock);
}
