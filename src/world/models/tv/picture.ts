/** What boards and screens show and change during a race, in the forms that the card takes quickly. */
import * as THREE from 'three';
import type { Pixels } from './painter';
import { dropPixels } from './studio';

export type BoardImage = HTMLCanvasElement | ImageBitmap | Pixels;

const isPixels = (shown: BoardImage | null | undefined): shown is Pixels =>
  !!shown && 'data' in shown;

/** Frees a picture that nobody shows any more. */
export function releaseImage(shown: BoardImage | null | undefined): void {
  if (isPixels(shown)) dropPixels(shown);
  else if (shown && 'close' in shown) shown.close();
}

/** The picture stands on its head: turning it over on its way to the card would take long. */
export class BoardPicture extends THREE.CanvasTexture<BoardImage | undefined> {
  constructor(shown?: BoardImage) {
    super(shown);
    this.colorSpace = THREE.SRGBColorSpace;
    this.anisotropy = 4;
    this.flipY = false;
  }

  /** The renderer asks for this to know how it is handed over. */
  get isDataTexture(): boolean {
    return isPixels(this.image);
  }

  /** Shows another picture. The last one goes: the card asks for none but this. */
  show(next: BoardImage): void {
    const last = this.image;
    this.image = next;
    this.needsUpdate = true;
    if (last !== next) releaseImage(last);
  }
}
