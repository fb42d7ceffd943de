/**
 * The fronts of city houses, painted when first needed: a picture of some floors and bays that
 * repeats over the walls, and a second, black one with only the windows that are lit.
 */
import type * as THREE from 'three';
import { RepeatWrapping } from 'three';
import { gfx2Aan } from '../../core/picture/photolayer';
import { canvasTex } from '../../core/shapes/canvas';
import { loadPicture } from '../../track/land/groundmaps';
import { stad2Rng } from '../base/chance';
import { fill, gradient } from '../base/painting';

/**
 * Gives each kind of house front a pair of textures that share one layout, from files where they
 * are listed and switched on, else painted on canvas. A painter draws walls and windows on the
 * colour canvas and the lit windows on the black one at the same coordinates, so both pictures
 * must be mapped alike. Chance comes from one seeded generator per front, so the order of draws is
 * part of the result. Finished pairs are kept in one shared map, painted ones under their kind and
 * those from files under a prefixed key.
 */
export type FacadeKind =
  'baksteen' | 'gracht' | 'steen' | 'glas' | 'tokio' | 'stucco' | 'zandsteen';

export interface FacadeTextures {
  kleur: THREE.Texture;
  licht: THREE.Texture;
  /** what one repeat covers on a wall: width and height (m) */
  tegel: readonly [number, number];
  /** a picture from a file */
  foto?: true;
}

/** Everything drawn here, kept as long as the page. */
const STAD2_GEVEL = new Map<string, FacadeTextures>();

/**
 * Four floors of 128 pixels fill the height. Several painters write 4 and 128 out, so these two
 * sizes can't change alone.
 */
const SIZE = 512;
const FLOOR = 128;

type Ctx = CanvasRenderingContext2D;

/** The two pictures of a front while it is painted. */
export interface PaintedFront {
  k: Ctx;
  l: Ctx;
  /**
   * Shared by walls and windows: one extra draw shifts every later one, and so which windows are
   * lit.
   */
  rnd: () => number;
}

function specks({ k, rnd }: PaintedFront, colour: string, count: number, strength: number): void {
  k.fillStyle = colour;
  for (let i = 0; i < count; i++) {
    // The strength is a maximum; a speck gets half of it on average.
    k.globalAlpha = strength * rnd();
    k.fillRect(rnd() * SIZE, rnd() * SIZE, 1 + rnd() * 3, 1 + rnd() * 2);
  }
  k.globalAlpha = 1;
}

function glass({ k }: PaintedFront, x: number, y: number, w: number, h: number): void {
  const g = k.createLinearGradient(x, y, x + 0.4 * w, y + h);
  g.addColorStop(0, '#5d7288');
  g.addColorStop(0.45, '#26313d');
  g.addColorStop(1, '#141b23');
  k.fillStyle = g;
  k.fillRect(x, y, w, h);
  // A slanted reflection over the upper left of the pane; fill closes the path along the left
  // edge.
  k.fillStyle = 'rgba(255,255,255,.12)';
  k.beginPath();
  k.moveTo(x, y + 0.15 * h);
  k.lineTo(x + 0.5 * w, y);
  k.lineTo(x + 0.65 * w, y);
  k.lineTo(x, y + 0.5 * h);
  k.fill();
}

/** Lights a window by chance; sometimes somebody stands in it. */
function windowLight(
  { l, rnd }: PaintedFront,
  x: number,
  y: number,
  w: number,
  h: number,
  chance: number,
): void {
  // A dark window uses one draw, a lit one four or five.
  if (rnd() > chance) return;
  const t = rnd();
  // Six in ten lit windows are warm, a quarter nearly white and the rest bluish.
  const colours =
    t < 0.6 ? ['#ffd58a', '#ff9f3d'] : t < 0.85 ? ['#fff2d6', '#d9e6ff'] : ['#cfe4ff', '#d9e6ff'];
  l.globalAlpha = 0.55 + rnd() * 0.45;
  l.fillStyle = gradient(l, [0, y, 0, y + h], ...colours);
  l.fillRect(x, y, w, h);
  // Full opacity must be back before the figure is drawn, or it would fade along with the light.
  l.globalAlpha = 1;
  // The figure starts at 0.2 to 0.7 of the width and is 0.12 wide, so it ends by 0.82 and stays
  // within the window.
  if (rnd() < 0.35)
    fill(l, 'rgba(0,0,0,.55)', x + w * (0.2 + rnd() * 0.5), y + 0.3 * h, 0.12 * w, 0.7 * h);
}

function paintBrick(f: PaintedFront, canal: boolean): void {
  const { k } = f;
  fill(k, canal ? '#7a4634' : '#9a5a44', 0, 0, SIZE, SIZE);
  // Courses are 6 pixels high and bricks 14 long; every other row shifts by 7, half a brick.
  for (let y = 0, row = 0; y < SIZE; y += 6, row++) {
    fill(k, 'rgba(0,0,0,.18)', 0, y, SIZE, 1);
    for (let x = row % 2 ? 0 : 7; x < SIZE; x += 14) fill(k, 'rgba(0,0,0,.18)', x, y, 1, 6);
  }
  specks(f, '#000', 2500, 0.18);
  specks(f, '#fff', 900, 0.08);
  // Must agree with the repeat width in `painted`: 3 bays of 2.6 m make 7.8, and 4 of 3.2 m make
  // 12.8. `windowWalls` counts on this to end walls between windows.
  const bays = canal ? 3 : 4;
  const cw = SIZE / bays;
  for (let floor = 0; floor < 4; floor++) {
    for (let b = 0; b < bays; b++) {
      // Offset and width centre the window in its bay: 0.22 + 0.56 + 0.22 = 1 for a canal house,
      // 0.26 + 0.48 + 0.26 = 1 otherwise.
      const x = (b + (canal ? 0.22 : 0.26)) * cw;
      const y = (floor + 0.18) * FLOOR;
      const w = (canal ? 0.56 : 0.48) * cw;
      const h = (canal ? 0.66 : 0.6) * FLOOR;
      // Frame first, then glass, then bars: the glass covers all but a rim of 5 pixels, and would
      // hide bars drawn earlier.
      fill(k, '#d9d4c7', x - 5, y - 5, w + 10, h + 10);
      fill(k, 'rgba(0,0,0,.25)', x - 8, y + h + 5, w + 16, 5);
      glass(f, x, y, w, h);
      fill(k, '#e8e3d6', x + w / 2 - 2, y, 4, h);
      fill(k, '#e8e3d6', x, y + 0.42 * h, w, 4);
      windowLight(f, x, y, w, h, 0.32);
    }
    if (!canal) fill(k, 'rgba(0,0,0,.2)', 0, floor * FLOOR, SIZE, 4);
  }
}

function paintStone(f: PaintedFront): void {
  const { k } = f;
  fill(k, '#c8c0b2', 0, 0, SIZE, SIZE);
  specks(f, '#000', 2000, 0.1);
  specks(f, '#fff', 800, 0.1);
  for (let b = 0; b < 4; b++) {
    fill(k, 'rgba(255,255,255,.18)', b * 128, 0, 10, SIZE);
    fill(k, 'rgba(0,0,0,.14)', b * 128 + 10, 0, 4, SIZE);
  }
  for (let y = 0; y < SIZE; y += FLOOR) {
    fill(k, 'rgba(0,0,0,.18)', 0, y + FLOOR - 8, SIZE, 8);
    for (let b = 0; b < 4; b++) {
      // Two windows of 36 pixels per bay, at 22 to 58 and 72 to 108, clear of the pilaster in the
      // first 14.
      for (const off of [22, 72]) {
        const x = b * 128 + off;
        glass(f, x, y + 16, 36, 88);
        fill(k, 'rgba(0,0,0,.3)', x, y + 60, 36, 3);
        windowLight(f, x, y + 16, 36, 88, 0.36);
      }
    }
  }
}

function paintGlass(f: PaintedFront): void {
  const { k } = f;
  k.fillStyle = gradient(k, [0, 0, SIZE, SIZE], '#5a7896', '#2b3e52', '#3d5a74');
  k.fillRect(0, 0, SIZE, SIZE);
  k.fillStyle = 'rgba(255,255,255,.07)';
  // Streaks lean 307.2 pixels to the right on their way up, so they must start left of the picture
  // to reach its upper left corner.
  for (let d = -SIZE; d < SIZE; d += 90) {
    k.beginPath();
    k.moveTo(d, SIZE);
    k.lineTo(d + 40, SIZE);
    k.lineTo(d + 347.2, 0);
    k.lineTo(d + 307.2, 0);
    k.fill();
  }
  for (let y = 0; y < SIZE; y += FLOOR) {
    fill(k, '#1a2430', 0, y + FLOOR - 22, SIZE, 22);
    // Each light fills 3 to 61 of a 64 pixel pane and ends at 102, above the dark band that starts
    // at 106.
    for (let c = 0; c < 8; c++) windowLight(f, 64 * c + 3, y + 4, 58, 98, 0.4);
  }
  for (let x = 0; x < SIZE; x += 64) fill(k, '#9fb0c0', x, 0, 3, SIZE);
}

function paintTiles(f: PaintedFront): void {
  const { k, rnd } = f;
  fill(k, '#c4c2ba', 0, 0, SIZE, SIZE);
  // The picture is square, so one loop draws both directions; 16 divides 512, so the grid runs on
  // across repeats.
  for (let v = 0; v < SIZE; v += 16) {
    fill(k, 'rgba(0,0,0,.07)', 0, v, SIZE, 1);
    fill(k, 'rgba(0,0,0,.05)', v, 0, 1, SIZE);
  }
  for (let floor = 0; floor < 4; floor++) {
    const y = floor * FLOOR + 26;
    glass(f, 8, y, 496, 58);
    for (let x = 8; x < 504; x += 42) fill(k, '#8b8f94', x, y, 3, 58);
    fill(k, '#9da3a8', 0, y + 64, SIZE, 8);
    for (let u = 0; u < 3; u++) {
      // At most 462, so a box of 34 ends by 496 and is never cut at the edge of the picture.
      const x = 30 + rnd() * 432;
      fill(k, '#e6e6e0', x, y + 74, 34, 22);
      k.fillStyle = '#777';
      k.beginPath();
      // 7 radians is more than a full turn, so the circle closes.
      k.arc(x + 12, y + 85, 7, 0, 7);
      k.fill();
    }
    for (let s = 0; s < 12; s++) windowLight(f, 8 + 41.5 * s, y, 40, 58, 0.45);
  }
}

function paintPlaster(f: PaintedFront): void {
  const { k } = f;
  fill(k, '#e8dcc8', 0, 0, SIZE, SIZE);
  specks(f, '#000', 1800, 0.07);
  specks(f, '#fff', 1200, 0.12);
  for (let floor = 0; floor < 4; floor++) {
    fill(k, 'rgba(0,0,0,.08)', 0, (floor + 1) * FLOOR - 6, SIZE, 6);
    for (let b = 0; b < 4; b++) {
      const x = b * 128 + 38;
      const y = floor * FLOOR + 22;
      glass(f, x, y, 52, 74);
      fill(k, '#f5efe4', x - 4, y - 4, 60, 4);
      for (const sx of [x - 18, x + 55]) {
        fill(k, '#4b6b63', sx, y, 15, 74);
        for (let s = 0; s < 74; s += 7) fill(k, 'rgba(0,0,0,.25)', sx, y + s, 15, 2);
      }
      // Balconies alternate like a chessboard; with four floors and four bays the pattern
      // continues across repeats.
      if ((floor + b) % 2 === 0) {
        fill(k, '#3a3a3a', x - 8, y + 76, 68, 4);
        for (let q = 0; q < 9; q++) fill(k, '#3a3a3a', x - 8 + 8.5 * q, y + 60, 2, 18);
        fill(k, '#3a3a3a', x - 8, y + 60, 68, 2);
      }
      windowLight(f, x, y, 52, 74, 0.38);
    }
  }
}

function paintSandstone(f: PaintedFront): void {
  const { k } = f;
  fill(k, '#d8c09a', 0, 0, SIZE, SIZE);
  specks(f, '#5a3a10', 2200, 0.08);
  specks(f, '#fff', 900, 0.1);
  // Only lays the path, `out` pixels outside the opening; the caller clips or strokes it. The foot
  // stays open, so a stroke leaves no line there.
  const arch = (x: number, y: number, out: number): void => {
    k.beginPath();
    k.moveTo(x - out, y + 70);
    k.lineTo(x - out, y + 20);
    k.arc(x + 24, y + 20, 24 + out, Math.PI, 0);
    k.lineTo(x + 48 + out, y + 70);
  };
  for (let floor = 0; floor < 4; floor++) {
    fill(k, 'rgba(90,60,20,.18)', 0, (floor + 1) * FLOOR - 10, SIZE, 10);
    for (let b = 0; b < 4; b++) {
      const x = b * 128 + 40;
      const y = floor * FLOOR + 30;
      // A clip can only shrink, so without save and restore all later drawing would stay inside
      // this first arch.
      k.save();
      arch(x, y, 0);
      k.clip();
      glass(f, x, y - 6, 48, 76);
      k.restore();
      k.strokeStyle = 'rgba(255,240,210,.7)';
      k.lineWidth = 3;
      arch(x, y, 3);
      k.stroke();
      windowLight(f, x, y + 4, 48, 66, 0.35);
    }
  }
}

const PAINT: Readonly<Record<FacadeKind, (f: PaintedFront) => void>> = {
  baksteen: (f) => paintBrick(f, false),
  gracht: (f) => paintBrick(f, true),
  steen: paintStone,
  glas: paintGlass,
  tokio: paintTiles,
  stucco: paintPlaster,
  zandsteen: paintSandstone,
};

/** Two pictures of one size, painted together; kept under their key. */
export function paintFront(
  key: string,
  [w, h]: readonly [number, number],
  tegel: readonly [number, number],
  seed: number,
  paint: (f: PaintedFront) => void,
): FacadeTextures {
  // On a known key the size, repeat, seed and painter are ignored, so a different front needs a
  // different key.
  const done = STAD2_GEVEL.get(key);
  if (done) return done;
  let light: Ctx | undefined;
  // Made before the colour picture, whose painter needs this context; without it that picture
  // would stay unpainted.
  const licht = canvasTex(w, h, (ctx) => {
    fill(ctx, '#000', 0, 0, w, h);
    light = ctx;
  });
  const kleur = canvasTex(w, h, (k) => {
    if (light) paint({ k, l: light, rnd: stad2Rng(seed) });
  });
  for (const tex of [kleur, licht]) {
    // Walls run past one repeat: a canal wall of 5 bays starting at window 2 spans u from 2/3 to
    // 7/3.
    tex.wrapS = tex.wrapT = RepeatWrapping;
    tex.anisotropy = 8;
  }
  const front = { kleur, licht, tegel };
  STAD2_GEVEL.set(key, front);
  return front;
}

/** Which fronts there are pictures of; assets/ makes them, and without them all are painted. */
const PICTURES = Object.values(
  import.meta.glob<Record<string, { tegel: number[] }>>('../../data/facades.json', {
    eager: true,
    import: 'default',
  }),
)[0];

/**
 * A repeat is 14 m high, four floors of 3.5 m. The seed mixes length and first letter, so `glas`
 * (7101) and `gracht` (9055) differ.
 */
const painted = (soort: FacadeKind): FacadeTextures =>
  paintFront(
    soort,
    [SIZE, SIZE],
    [soort === 'gracht' ? 7.8 : 12.8, 14],
    soort.length * 977 + soort.charCodeAt(0) * 31,
    PAINT[soort],
  );

/** The picture of a front from its files; null where there is none or pictures are switched off. */
function photoFront(kind: FacadeKind): FacadeTextures | null {
  const entry = PICTURES?.[kind];
  // Asked before the map, so switching pictures off also works for fronts already kept there.
  if (!entry || !gfx2Aan()) return null;
  const key = `foto-${kind}`;
  const done = STAD2_GEVEL.get(key);
  if (done) return done;
  const file = (name: string) => `${import.meta.env.BASE_URL}facades/${name}.webp`;
  // The fallback is a function, so nothing is painted unless it is called; both fallbacks then
  // share one painted pair through the map.
  const kleur = loadPicture(file(kind), [0.5, 0.46, 0.42], () => painted(kind).kleur);
  const licht = loadPicture(file(`${kind}-lit`), [0.04, 0.03, 0.02], () => painted(kind).licht);
  for (const tex of [kleur, licht]) {
    tex.colorSpace = 'srgb';
    tex.userData.fewRaces = true;
  }
  const front: FacadeTextures = {
    kleur,
    licht,
    tegel: [entry.tegel[0], entry.tegel[1]],
    foto: true,
  };
  STAD2_GEVEL.set(key, front);
  return front;
}

/** The front of a kind of house: its picture, or else the painted one. */
export const stad2Gevel = (soort: FacadeKind): FacadeTextures =>
  photoFront(soort) ?? painted(soort);
