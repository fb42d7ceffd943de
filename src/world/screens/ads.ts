/** Advertisements for boards and for the backs of screens: all of a level in one picture and one draw. */
import * as THREE from 'three';
import { canvasTex } from '../../core/shapes/canvas';
import { fitText } from '../../core/shapes/lettering';
import type { MeshInstance } from '../../core/shapes/mesh';
import { Faces } from '../base/faces';

export interface Ad {
  text: string;
  /** of the bars and the glow, then of the letters */
  colour: string;
  letters: string;
  ground?: string;
}

/** Size of one advertisement (px). */
const WIDE = 512;
const HIGH = 160;
const BAR = 10;

function paint(c: CanvasRenderingContext2D, { text, colour, letters, ground = '#0b0d12' }: Ad) {
  const shade = c.createLinearGradient(0, 0, WIDE, HIGH);
  shade.addColorStop(0, ground);
  shade.addColorStop(1, '#1b2030');
  c.fillStyle = shade;
  c.fillRect(0, 0, WIDE, HIGH);
  c.fillStyle = colour;
  c.fillRect(0, 0, WIDE, BAR);
  c.fillRect(0, HIGH - BAR, WIDE, BAR);
  fitText(c, text, 76, 0.92 * WIDE);
  c.fillStyle = letters;
  c.shadowColor = colour;
  c.shadowBlur = 12;
  c.fillText(text, WIDE / 2, 0.53 * HIGH);
  c.shadowBlur = 0;
}

/** Advertisements below each other in one picture. */
const gk222Reclame = (ads: readonly Ad[]): THREE.CanvasTexture =>
  canvasTex(WIDE, HIGH * ads.length, (c) => {
    for (const ad of ads) {
      paint(c, ad);
      c.translate(0, HIGH);
    }
  });

/** Collects the places of a level's advertisements, and draws them all at once. */
export class AdFaces {
  private readonly faces = new Faces();

  constructor(private readonly ads: readonly Ad[]) {}

  /** Advertisement `nr`, round the list, on a face that looks along its spot's +z. */
  add(nr: number, spot: MeshInstance, wide: number, high: number, out = 0): void {
    const n = this.ads.length;
    const row = nr % n;
    this.faces.one(spot, wide, high, out, [0, 1 - (row + 1) / n, 1, 1 - row / n]);
  }

  place(group: THREE.Object3D): void {
    if (this.faces.isEmpty()) return;
    const o = new THREE.Mesh(
      this.faces.shape(),
      new THREE.MeshBasicMaterial({ map: gk222Reclame(this.ads), toneMapped: false }),
    );
    o.userData.brok = true;
    group.add(o);
  }
}
