/**
 * A screen in an interior. Painting it anew for each picture and sending that to the card takes long. So
 * all that it can show is painted once, side by side on a sheet, and then only laid in its place.
 */
import * as THREE from 'three';
import { insertShader } from '../paint/paintshader';

type Ctx = CanvasRenderingContext2D;
type Paint = (ctx: Ctx) => void;

/** Pixels around a piece that are shown with it, so that it ends softly. */
const RIM = 6;
/** Pixels between pieces: small pictures of the sheet mix what lies closer together. */
const GAP = 16;
/** A sheet's size can be halved four times without a rest, or its small pictures would be blurred. */
const sheetSize = (px: number): number => 16 * Math.ceil(px / 16);
/** Pieces that a screen can show at once, its letters among them. */
const ROOM = 40;
/** Room for a letter from its middle up and down, as a share of its size. */
const LETTER = 0.55;

/** Half covered looks more than half as bright, so what lies under it shows less: else edges would shine. */
const COVER = { map_fragment: 'diffuseColor.a = sqrt(diffuseColor.a);' };

/** A part of the sheet (px). */
interface Piece {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** The figures and letters that a text can consist of, in white. */
type Letters = ReadonlyMap<string, { piece: Piece; width: number }>;

const tints = new Map<string, THREE.Color>();

function tintOf(colour: string): THREE.Color {
  let tint = tints.get(colour);
  if (!tint) tints.set(colour, (tint = new THREE.Color(colour)));
  return tint;
}

const cut: Piece = { x: 0, y: 0, w: 0, h: 0 };

export class LiveScreen {
  readonly mesh: THREE.Mesh<THREE.BufferGeometry, THREE.MeshBasicMaterial>;
  private readonly ctx: Ctx | null;
  /** place (m), colour, and place on the sheet (0..1) of each corner */
  private readonly corners = new THREE.InterleavedBuffer(new Float32Array(ROOM * 4 * 8), 8);
  private readonly back: Piece;
  private readonly painters: { piece: Piece; paint: Paint }[] = [];
  /** where the next piece goes, and the height of its row */
  private readonly next = { x: GAP, y: 0, row: 0 };
  private shown = 0;

  /** Its size on the dashboard (m), and that of its picture (px). */
  constructor(
    private readonly size: readonly [number, number],
    readonly w: number,
    readonly h: number,
  ) {
    const canvas = document.createElement('canvas');
    canvas.width = sheetSize(w + 2 * GAP);
    // A sheet that the card keeps would come back blank after a reset, and nobody paints it again.
    this.ctx = canvas.getContext('2d', { willReadFrequently: true });
    this.back = { x: GAP, y: GAP, w, h };
    this.next.y = h + 3 * GAP;
    const map = new THREE.CanvasTexture(canvas);
    map.colorSpace = THREE.SRGBColorSpace;
    map.anisotropy = 4;
    // Soft edges are dark already, so that small letters keep their light.
    map.premultiplyAlpha = true;
    const look = new THREE.MeshBasicMaterial({
      map,
      vertexColors: true,
      toneMapped: false,
      fog: false,
      transparent: true,
      depthWrite: false,
      blending: THREE.CustomBlending,
      blendSrc: THREE.OneFactor,
      blendDst: THREE.OneMinusSrcAlphaFactor,
    });
    look.onBeforeCompile = (shader) => {
      shader.fragmentShader = insertShader(shader.fragmentShader, COVER);
    };
    this.mesh = new THREE.Mesh(this.shape(), look);
  }

  private shape(): THREE.BufferGeometry {
    const geo = new THREE.BufferGeometry();
    this.corners.setUsage(THREE.DynamicDrawUsage);
    const part = (size: number, at: number) =>
      new THREE.InterleavedBufferAttribute(this.corners, size, at);
    geo.setAttribute('position', part(3, 0));
    geo.setAttribute('color', part(3, 3));
    geo.setAttribute('uv', part(2, 6));
    const faces = Array.from({ length: ROOM }, (_, k) => [0, 2, 1, 2, 3, 1].map((c) => 4 * k + c));
    geo.setIndex(faces.flat());
    return geo;
  }

  /** What lies under everything else and never changes. */
  paintBack(paint: Paint): void {
    const { w, h } = this;
    // Around it the colours of its edge go on.
    const all = { x: 0, y: 0, w: w + 2 * GAP, h: h + 2 * GAP };
    const stretched = (ctx: Ctx): void => {
      ctx.scale(all.w / w, all.h / h);
      ctx.translate(-w / 2, -h / 2);
      paint(ctx);
    };
    this.painters.push({ piece: all, paint: stretched });
    this.painters.push({
      piece: this.back,
      paint(ctx) {
        ctx.translate(-w / 2, -h / 2);
        paint(ctx);
      },
    });
  }

  /** Something of so many pixels, painted around its middle. */
  piece(width: number, height: number, paint: Paint): Piece {
    const { next } = this;
    const w = Math.ceil(width) + 2 * RIM;
    const h = Math.ceil(height) + 2 * RIM;
    if (next.x + w > this.w + GAP) {
      next.y += next.row;
      next.x = GAP;
      next.row = 0;
    }
    const piece = { x: next.x, y: next.y, w, h };
    next.x += w + GAP;
    next.row = Math.max(next.row, h + GAP);
    this.painters.push({ piece, paint });
    return piece;
  }

  /** Letters of one cut and size (px), for texts that consist of these signs. */
  letters(font: string, px: number, signs: string): Letters {
    const letters = new Map<string, { piece: Piece; width: number }>();
    if (!this.ctx) return letters;
    this.ctx.font = font;
    for (const sign of new Set(signs)) {
      const { width } = this.ctx.measureText(sign);
      const piece = this.piece(width, 2 * LETTER * px, (ctx) => {
        ctx.font = font;
        ctx.fillStyle = '#fff';
        ctx.textAlign = 'center';
        ctx.textBaseline = 'middle';
        ctx.fillText(sign, 0, 0);
      });
      letters.set(sign, { piece, width });
    }
    return letters;
  }

  /** Paints the sheet, once all pieces are known. */
  finish(): void {
    const { ctx, next, painters } = this;
    if (!ctx) return;
    ctx.canvas.height = sheetSize(next.y + next.row);
    for (const { piece, paint } of painters) {
      const { x, y, w, h } = piece;
      ctx.save();
      ctx.beginPath();
      ctx.rect(x, y, w, h);
      ctx.clip();
      ctx.translate(x + w / 2, y + h / 2);
      paint(ctx);
      ctx.restore();
    }
    this.shown = 0;
    this.lay(this.back, this.w / 2, this.h / 2);
    this.send();
  }

  /** Shows what `layOut` lays on the screen for this moment. */
  show<D>(layOut: (d: D) => void, d: D): void {
    this.shown = 1;
    layOut(d);
    this.send();
  }

  private send(): void {
    this.mesh.geometry.setDrawRange(0, 6 * this.shown);
    this.corners.needsUpdate = true;
  }

  /** Shows a piece with its middle at a place (px), turned clockwise (rad). White takes on the colour. */
  lay({ x, y, w, h }: Piece, middleX: number, middleY: number, colour = '#fff', angle = 0): void {
    if (this.shown === ROOM || !this.ctx) return;
    const { width, height } = this.ctx.canvas;
    const [wide, high] = this.size;
    const array = this.corners.array as Float32Array;
    const { r, g, b } = tintOf(colour);
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    let i = 32 * this.shown++;
    for (let corner = 0; corner < 4; corner++) {
      const right = corner & 1;
      const down = corner >> 1;
      const dx = (right - 0.5) * w;
      const dy = (down - 0.5) * h;
      array[i++] = ((middleX + dx * cos - dy * sin) / this.w - 0.5) * wide;
      array[i++] = (0.5 - (middleY + dx * sin + dy * cos) / this.h) * high;
      array[i++] = 0;
      array[i++] = r;
      array[i++] = g;
      array[i++] = b;
      array[i++] = (x + right * w) / width;
      array[i++] = 1 - (y + down * h) / height;
    }
  }

  /** Shows only so many pixels of a piece, from where it begins on; that comes to stand at `left`. */
  layLeft(piece: Piece, wide: number, left: number, y: number): void {
    Object.assign(cut, piece).w = RIM + wide;
    this.lay(cut, left + (wide - RIM) / 2, y);
  }

  /** Writes a text whose middle stands at this height. */
  write(
    letters: Letters,
    text: string | number,
    x: number,
    y: number,
    colour: string,
    align: 'left' | 'center' | 'right' = 'center',
  ): void {
    const signs = String(text);
    let wide = 0;
    for (const sign of signs) wide += letters.get(sign)?.width ?? 0;
    let left = align === 'left' ? x : align === 'right' ? x - wide : x - wide / 2;
    for (const sign of signs) {
      const letter = letters.get(sign);
      if (!letter) continue;
      if (sign !== ' ') this.lay(letter.piece, left + letter.width / 2, y, colour);
      left += letter.width;
    }
  }
}
