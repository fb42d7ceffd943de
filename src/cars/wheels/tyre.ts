/** The tyre: its outline, its tread and what stands on its side. */
import * as THREE from 'three';
import { merkId } from '../../core/base/brand';
import { type LathePoint, lathe } from '../base/lathe';
import { velgTextuur, type WheelOptions } from './rimstyles';

type TyreKind = 'straat' | 'rally' | 'divez' | 'slick';

const TYRE_KIND: Readonly<Record<string, TyreKind>> = {
  rally: 'rally',
  divez: 'divez',
  brute: 'divez',
  formule: 'slick',
};
const tyreKindOf = (type: string): TyreKind =>
  Object.hasOwn(TYRE_KIND, type) ? TYRE_KIND[type] : 'straat';

const TYRE_NAMES: Record<TyreKind, string> = {
  straat: 'VALD GT-S',
  rally: 'VALD GRAVEL R',
  divez: 'VALD MUD BEAST',
  slick: 'VALD RACING SLICK',
};

/** What stands on a tyre, under the name by which the game presents itself. */
const tyreName = (kind: TyreKind): string =>
  merkId() === 'devavi'
    ? TYRE_NAMES[kind].replace('VALD ', 'GRIMMOX ').replace('GT-S', '868')
    : TYRE_NAMES[kind];

/** The tyre's outline, and where its parts lie along it (0..1, from the inner bead to the outer). */
export interface TyreProfile {
  punten: LathePoint[];
  tread: readonly [begin: number, eind: number];
  outerWall: number;
}

const WALL_POINTS = 16;
const SHOULDER_POINTS = 7;
const TREAD_POINTS = 16;
const LAST_POINT = 2 * (WALL_POINTS + SHOULDER_POINTS) + TREAD_POINTS - 1;

function bandProfiel(R: number, hw: number, r0: number, ball: number): TyreProfile {
  const sh = Math.min(0.045, (R - r0) * 0.32);
  const sidewall = (s: number): LathePoint[] =>
    Array.from({ length: WALL_POINTS }, (_, i) => {
      const t = i / (WALL_POINTS - 1);
      const r = r0 + (R - sh - r0) * t;
      if (i === 0) return [r, s * (hw - 0.022)];
      const foot = 0.012 * (1 - Math.min(1, 4 * t));
      return [r, s * (hw - 0.012 + ball * Math.sin(Math.PI * Math.min(1, 1.15 * t)) + foot)];
    });
  const shoulder = (s: number): LathePoint[] =>
    Array.from({ length: SHOULDER_POINTS }, (_, i) => {
      const a = (((i + 1) / SHOULDER_POINTS) * Math.PI) / 2;
      return [R - sh + sh * Math.sin(a), s * (hw - sh + sh * Math.cos(a))];
    });
  const tread = Array.from({ length: TREAD_POINTS }, (_, i): LathePoint => {
    const y = -(hw - sh) + (2 * (hw - sh) * (i + 1)) / (TREAD_POINTS + 1);
    return [R - 0.005 * (y / hw) ** 2, y];
  });
  return {
    punten: [
      ...sidewall(-1),
      ...shoulder(-1),
      ...tread,
      ...shoulder(1).reverse(),
      ...sidewall(1).reverse(),
    ],
    tread: [
      (WALL_POINTS + SHOULDER_POINTS - 1) / LAST_POINT,
      (WALL_POINTS + SHOULDER_POINTS + TREAD_POINTS) / LAST_POINT,
    ],
    outerWall: (LAST_POINT + 1 - WALL_POINTS) / LAST_POINT,
  };
}

/** The points of the outline that the plain build keeps: edges, bulges and both ends of the tread. */
const COARSE_POINTS = [0, 7, 18, 22, 30, 39, 43, 48, 54, 61];
const PLAIN_POINTS = [0, 18, 22, 39, 43, 54, 61];

const WIDTH = 2048;
const HEIGHT = 512;
const TYPEFACE = '"Plus Jakarta Sans", Arial, sans-serif';
/** Rubber of the sidewall, of the tread and deep in its grooves; reliefOf tells them apart. */
const WALL_COLOUR = '#1c1c1e';
const TREAD_COLOUR = '#242427';
const GROOVE = '#0a0a0b';

/** The tyre with its drawn tread and lettering, axle along x, lettering toward +x. */
export function maakBand(
  o: WheelOptions,
): THREE.Mesh<THREE.BufferGeometry, THREE.MeshStandardMaterial> {
  const kind = tyreKindOf(o.type);
  const profile = bandProfiel(o.R, o.hw, o.rimR - 0.004, kind === 'divez' ? 0.02 : 0.012);
  const brand = tyreName(kind);
  const size = kind === 'divez' ? '66 x 43.00 R25' : `275/30 ZR${o.coarse ? 20 : o.maat}  98Y`;
  const key = `band ${kind} ${o.tekstKleur ?? ''} ${brand} ${size}`;
  const colour = velgTextuur(key, WIDTH, HEIGHT, (ctx) => {
    ctx.fillStyle = WALL_COLOUR;
    ctx.fillRect(0, 0, WIDTH, HEIGHT);
    drawTread(ctx, kind, profile);
    drawSidewall(ctx, (1 - profile.outerWall) * HEIGHT, brand, size, o.tekstKleur);
  });
  colour.wrapS = THREE.RepeatWrapping;
  const material = new THREE.MeshStandardMaterial({
    map: colour,
    // Heights are only felt from close by.
    bumpMap: o.coarse ? null : reliefOf(key, colour),
    bumpScale: 1.6,
    roughness: 0.88,
    metalness: 0,
    envMap: o.env,
    envMapIntensity: 0.25,
    side: THREE.DoubleSide,
  });
  const keep = o.plain ? PLAIN_POINTS : o.coarse ? COARSE_POINTS : undefined;
  return new THREE.Mesh(lathe(profile.punten, o.seg, keep), material);
}

function drawTread(
  ctx: CanvasRenderingContext2D,
  kind: TyreKind,
  { tread: [begin, end] }: TyreProfile,
): void {
  const top = (1 - end) * HEIGHT;
  const h = (end - begin) * HEIGHT;
  ctx.fillStyle = TREAD_COLOUR;
  ctx.fillRect(0, top, WIDTH, h);
  ctx.fillStyle = GROOVE;
  const blocks = { straat: 96, rally: 48, divez: 26, slick: 0 }[kind];
  const p = WIDTH / blocks;
  if (kind === 'straat') {
    for (const t of [0.22, 0.5, 0.78]) ctx.fillRect(0, top + t * h - 3, WIDTH, 6);
  }
  for (let i = 0; i < blocks; i++) {
    const x = i * p;
    const evenly = i % 2 === 0;
    const cut = (dx: number, dy: number, b: number, hh: number) =>
      ctx.fillRect(x + dx, top + dy * h, b, hh * h);
    if (kind === 'straat') {
      cut(0, 0.04, 4, 0.16);
      cut(10, 0.84, 4, 0.14);
      cut(evenly ? -6 : 0, 0.3, 3, 0.14);
      cut(evenly ? -6 : 0, 0.58, 3, 0.14);
    } else if (kind === 'rally') {
      cut(0, 0, 0.28 * p, 1);
      cut(0.5 * p, evenly ? 0.45 : 0.1, 0.3 * p, 0.18);
    } else {
      const turn = evenly ? -0.5 : 0.5;
      for (const [angle, dy] of [
        [turn, 0],
        [-turn, 0.5],
      ]) {
        ctx.save();
        ctx.translate(x, top);
        ctx.rotate(angle);
        ctx.fillRect(-0.25 * p, dy * h, 0.32 * p, 0.55 * h);
        ctx.restore();
      }
    }
  }
}

/** Brand and size, twice around, and a thin ring; `h` is the height of the sidewall on the canvas. */
function drawSidewall(
  ctx: CanvasRenderingContext2D,
  h: number,
  brand: string,
  size: string,
  colour: string | undefined,
): void {
  const fs = Math.max(18, 0.36 * h);
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  const write = (text: string, x: number, y: number) => {
    ctx.save();
    ctx.translate(x, y);
    // The top of the canvas lies at the rim.
    ctx.rotate(Math.PI);
    ctx.fillText(text, 0, 0);
    ctx.restore();
  };
  ctx.fillStyle = colour ?? '#5c5d63';
  ctx.font = `900 ${fs}px ${TYPEFACE}`;
  for (const t of [0.25, 0.75]) write(brand, t * WIDTH, 0.42 * h);
  ctx.fillStyle = colour ?? '#505157';
  ctx.font = `700 ${0.45 * fs}px ${TYPEFACE}`;
  // The one on the seam shows half at either end.
  for (const t of [0, 0.5, 1]) write(size, t * WIDTH, 0.45 * h);
  ctx.globalAlpha = colour ? 0.9 : 0.6;
  ctx.fillStyle = colour ?? '#3a3b40';
  ctx.fillRect(0, 0.78 * h, WIDTH, Math.max(2, 0.04 * h));
  ctx.globalAlpha = 1;
}

/** Heights from the drawing: grooves sink, letters rise, everything between is level. */
function reliefOf(key: string, colour: THREE.CanvasTexture): THREE.Texture {
  const relief = velgTextuur(`${key} relief`, WIDTH / 2, HEIGHT / 2, (ctx, w, h) => {
    ctx.drawImage(colour.image, 0, 0, w, h);
    const picture = ctx.getImageData(0, 0, w, h);
    const d = picture.data;
    for (let i = 0; i < d.length; i += 4) {
      const height = d[i] < 14 ? 0 : d[i] > 40 ? 255 : 150;
      d[i] = d[i + 1] = d[i + 2] = height;
    }
    ctx.putImageData(picture, 0, 0);
  });
  relief.wrapS = THREE.RepeatWrapping;
  relief.colorSpace = THREE.NoColorSpace;
  return relief;
}
