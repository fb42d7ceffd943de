/**
 * The films that the big screens show, one after another: all screens of the page share one picture.
 * On "laag" it is a still that changes; where no film can be fetched, a board of lamps with texts. A
 * film is fetched when its turn comes, and rests while no race shows it.
 */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { shareMaterial } from '../../core/shapes/release';
import { inRace } from '../../race/model/phase';
import { state } from '../../race/model/state';
import { gk222Led } from '../gates/pictures';
import { type BoardImage, BoardPicture, releaseImage } from '../models/tv/picture';
import { orderPicture, worksBeside } from '../models/tv/studio';

/** The files' names, and what stands under the picture meanwhile. */
export const GK222_FILMS = [
  ['showroom_a', 'SHOWROOM'],
  ['stunt_looping', 'MEGALOOP'],
  ['heli_monaco', 'LIVE · MONACO GP'],
  ['stunt_schroef', 'LANGE SCHROEF'],
  ['showroom_b', 'NIEUW IN DE GARAGE'],
  ['heli_tokio', 'LIVE · TOKIO'],
  ['stunt_hoepel', 'HOEPELRIJ'],
  ['heli_spa', 'LIVE · ARDENNEN GP'],
  ['stunt_lanceer', 'IJSPALEIS'],
] as const;

const WORDS = [
  ['GRIMMOX KORVEL', '868'],
  ['P3lmora', 'PRESENTS'],
  ['STUNT TV', 'LIVE'],
  ['DUIVELSRIT', 'WIE DURFT?'],
] as const;

/** How long a still and a text stay, and a picture of a film (s). */
const STILL = 6;
const WORD = 3;
const PICTURE = 0.05;
/** A film rests once no frame of a race has run it for so long (ms). */
const UNSEEN = 400;

/** Size of the picture, and of the line under it (px). */
const SIZE = [512, 288] as const;
export const CAPTION = [512, 48] as const;

/** Browsers may know a film's frames and yet make no pictures of them, or not beside the page. */
let takesFrames = true;

/** A still, or what a film shows now, as the card takes it. */
async function pictureOf(film: HTMLVideoElement | HTMLImageElement): Promise<BoardImage> {
  // Only of what moves: a frame that is made of a still ends the whole page in some browsers.
  if ('play' in film && takesFrames && typeof VideoFrame === 'function' && worksBeside()) {
    takesFrames = false;
    const frame = new VideoFrame(film, { timestamp: 0 });
    const picture = await orderPicture({ film: frame }, [frame]);
    takesFrames = picture !== null;
    if (picture) return picture;
  }
  return createImageBitmap(film, { imageOrientation: 'flipY' });
}

class FilmShow {
  private readonly board = gk222Led(...SIZE, '#ff6a1a', 1);
  private readonly caption = gk222Led(...CAPTION, '#ffd23a', 1);
  /** what every screen wears, and the line under it */
  readonly picture = shareMaterial(
    new THREE.MeshBasicMaterial({ map: this.board.tex, toneMapped: false }),
  );
  readonly line = shareMaterial(
    new THREE.MeshBasicMaterial({ map: this.caption.tex, toneMapped: false }),
  );
  private film: HTMLVideoElement | null = null;
  /** the film's picture as the card takes it, which costs less than painting it on the board */
  private readonly reel = new BoardPicture();
  private busy = false;
  /** the next film or still */
  private next = 0;
  /** films in a row that couldn't be played; after a whole round none is asked for any more */
  private failed = 0;
  /** the picture is one of a film or a still, not a text */
  private filmed = false;
  private word = -1;
  /** when the next still or picture is due (s), and when a frame last ran (ms) */
  private due = 0;
  private ran = 0;

  /** Whether a screen was drawn since the last picture; nobody paints for empty seats. */
  watched = false;

  /** Announces the next film or still, and returns its file without an ending. */
  private turn(): string {
    const [file, title] = GK222_FILMS[this.next++ % GK222_FILMS.length];
    this.caption.teken(title);
    return `geluid/video/gk_${file}`;
  }

  /** Shows a still, or what the film shows now, as soon as the browser has it ready. */
  private async takePicture(film: HTMLVideoElement | HTMLImageElement): Promise<void> {
    this.busy = true;
    try {
      const { reel, picture } = this;
      const next = await pictureOf(film);
      if (!this.canPlay()) {
        releaseImage(next);
        return;
      }
      reel.show(next);
      picture.map = reel;
      this.filmed = true;
    } catch {
      // It has just ended or stopped; the next picture is asked for again.
    } finally {
      this.busy = false;
    }
  }

  private play(film: HTMLVideoElement): void {
    // One that is refused starts again with the next frame.
    void film.play().catch(() => {});
  }

  private playNext(film: HTMLVideoElement): void {
    const kind = film.canPlayType('video/webm; codecs="vp9"') ? 'webm' : 'mp4';
    film.src = `${this.turn()}.${kind}`;
    this.play(film);
  }

  private makeFilm(): HTMLVideoElement {
    const film = document.createElement('video');
    film.muted = film.playsInline = true;
    film.crossOrigin = 'anonymous';
    film.preload = 'auto';
    film.addEventListener('playing', () => {
      this.failed = 0;
    });
    film.addEventListener('ended', () => this.playNext(film));
    film.addEventListener('error', () => {
      this.failed++;
      if (this.canPlay()) this.playNext(film);
      else {
        this.filmed = false;
        this.picture.map = this.board.tex;
        this.caption.teken('');
      }
    });
    film.addEventListener('timeupdate', () => {
      if (performance.now() - this.ran > UNSEEN) film.pause();
    });
    return film;
  }

  private canPlay(): boolean {
    return this.failed < GK222_FILMS.length;
  }

  private showStill(): void {
    const image = new Image();
    image.addEventListener('load', () => void this.takePicture(image));
    image.src = `${this.turn()}.jpg`;
  }

  private showFilm(t: number): void {
    if (!this.canPlay()) return;
    const { film } = this;
    if (!film) {
      this.playNext((this.film = this.makeFilm()));
      return;
    }
    if (film.paused && !film.ended && !film.error) this.play(film);
    if (!this.watched || this.busy || t < this.due) return;
    if (film.readyState < film.HAVE_CURRENT_DATA) return;
    this.due = t + PICTURE;
    this.watched = false;
    void this.takePicture(film);
  }

  /** Keeps the picture going in a frame of a race; t is the page's time (s). */
  run(t: number): void {
    const word = Math.floor(t / WORD) % WORDS.length;
    if (!this.filmed && word !== this.word) {
      this.word = word;
      const [first, second] = WORDS[word];
      this.board.teken(first, second);
    }
    if (!inRace(state)) return;
    this.ran = performance.now();
    if (kwaliteit() !== 'laag') this.showFilm(t);
    else if (t >= this.due) {
      this.due = t + STILL;
      this.showStill();
    }
  }
}

let show: FilmShow | null = null;

/** The films for a race's screens, running from here on until the race is cleared. */
export function gk222VideoTex(): FilmShow {
  const films = (show ??= new FilmShow());
  decorAnim.push(function filmsOnScreens(t) {
    films.run(t);
  });
  return films;
}
