/** The pads and the ice that lie on the road of the stadium. */
import * as THREE from 'three';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import type { RaceState } from '../../race/model/types';
import { ROAD_HALF } from '../../track/model/circuits';
import type { TrackPath } from '../../track/model/types';
import { runOf } from '../race/run';
import type { PadKind } from '../shapes/elements';
import { roadPlace } from '../world/survey';

type Ctx = CanvasRenderingContext2D;

interface PadLook {
  colours: readonly [string, string];
  text: string;
  sign: (ctx: Ctx) => void;
  /** its arrows run on so many pictures a second */
  runs?: number;
}

/**
 * Takes x and y in turn. On an empty path the first lineTo only sets the starting point, so no
 * moveTo is needed.
 */
const line = (ctx: Ctx, ...p: number[]): void => {
  ctx.beginPath();
  for (let k = 0; k < p.length; k += 2) ctx.lineTo(p[k], p[k + 1]);
  ctx.stroke();
};
/**
 * Around the middle of the 128 by 256 picture. The default end of 7 rad is more than a full turn,
 * so without angles it draws a whole circle.
 */
const arc = (ctx: Ctx, r: number, from = 0, to = 7): void => {
  ctx.beginPath();
  ctx.arc(64, 128, r, from, to);
  ctx.stroke();
};
/**
 * Gives back a drawing function for the given rows. Each `y` is the tip and the arms end 40 px
 * lower, so the arrows point to the top of the picture, which lies ahead on the road.
 */
const chevrons =
  (...rows: number[]) =>
  (ctx: Ctx): void => {
    for (const y of rows) line(ctx, 24, y + 40, 64, y, 104, y + 40);
  };

/**
 * The record type asks for an entry for every kind of pad. A look without `runs` stands still and
 * gets a border.
 */
export const STUNT_VAK: Readonly<Record<PadKind, PadLook>> = {
  turbo: {
    colours: ['#facc15', '#f59e0b'],
    text: 'TURBO',
    sign: chevrons(40, 100, 160),
    runs: 1,
  },
  super: {
    colours: ['#ef4444', '#b91c1c'],
    text: 'SUPER',
    sign: chevrons(30, 70, 110, 150, 190),
    runs: 1.6,
  },
  slowmo: {
    colours: ['#a855f7', '#6d28d9'],
    text: 'SLOW',
    sign(ctx) {
      arc(ctx, 42);
      line(ctx, 64, 98, 64, 128, 86, 140);
    },
  },
  geenstuur: {
    colours: ['#fb923c', '#c2410c'],
    text: 'NO STEER',
    sign(ctx) {
      arc(ctx, 40);
      line(ctx, 30, 94, 98, 162);
    },
  },
  motoruit: {
    colours: ['#9ca3af', '#4b5563'],
    text: 'NO ENGINE',
    // Canvas angles run clockwise from the right, so this arc leaves a gap around the top, from
    // about -2.03 to -1.1 rad, and the upright line stands in it.
    sign(ctx) {
      arc(ctx, 38, -1.1, 4.25);
      line(ctx, 64, 84, 64, 128);
    },
  },
  reset: {
    colours: ['#22c55e', '#15803d'],
    text: 'RESET',
    // The arc is open on the right; the bent line at its upper end makes it an arrow that goes
    // round.
    sign(ctx) {
      arc(ctx, 38, 0.6, 5.6);
      line(ctx, 98, 84, 100, 112, 74, 108);
    },
  },
  springplank: {
    colours: ['#84cc16', '#3f6212'],
    text: 'BOUNCE',
    sign(ctx) {
      line(ctx, 34, 70, 94, 92, 34, 114, 94, 136, 34, 158, 94, 180);
      chevrons(40)(ctx);
    },
    runs: 1,
  },
};

/** What a pad shows; its top points in the driving direction. */
function vakTextuur(kind: PadKind): THREE.CanvasTexture {
  const { colours, text, sign, runs } = STUNT_VAK[kind];
  const tex = canvasTex(128, 256, (ctx) => {
    const g = ctx.createLinearGradient(0, 0, 0, 256);
    g.addColorStop(0, colours[0]);
    g.addColorStop(1, colours[1]);
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 128, 256);
    ctx.strokeStyle = 'rgba(255,255,255,.9)';
    ctx.lineWidth = 6;
    // Only pictures that stand still have a border. On one that runs, its upper and lower edges
    // would travel along the pad.
    if (!runs) ctx.strokeRect(5, 5, 118, 246);
    ctx.strokeStyle = '#fff';
    ctx.lineWidth = 10;
    ctx.lineCap = ctx.lineJoin = 'round';
    sign(ctx);
    ctx.fillStyle = '#fff';
    ctx.font = '900 18px Arial, sans-serif';
    ctx.textAlign = 'center';
    ctx.fillText(text, 64, 236);
  });
  // Needed because padArrows shifts the picture: what leaves at one end has to come in at the
  // other.
  tex.wrapT = THREE.RepeatWrapping;
  return tex;
}

/** A strip that lies on the road: its picture's top lies ahead, so many of them after each other. */
function mat(
  path: TrackPath,
  [from, to]: readonly [number, number],
  half: number,
  up: number,
  pictures = 1,
): THREE.BufferGeometry {
  // No piece is longer than 2 m, so the strip follows bends and slopes: a pad of 7 m gets 4 pieces
  // of 1.75 m.
  const pieces = Math.max(2, Math.ceil((to - from) / 2));
  const p: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  for (let k = 0; k <= pieces; k++) {
    const q = roadPlace(path, from + ((to - from) * k) / pieces);
    for (const side of [1, -1]) {
      // The driver's left comes first, then his right. Only the flat part of the sideways axis is
      // used, so both edges lie at the same height.
      p.push(q.p[0] + side * half * q.r[0], q.p[1] + up, q.p[2] + side * half * q.r[2]);
      // u runs from left to right and v from 0 at the near end to `pictures` at the far end, so
      // the texture has to repeat when there is more than one.
      uv.push(side > 0 ? 0 : 1, (pictures * k) / pieces);
    }
    const a = 2 * k;
    // Two triangles join this pair of corners to the previous pair, wound to face up. The first
    // pair has nothing behind it.
    if (k > 0) index.push(a - 2, a - 1, a, a - 1, a + 1, a);
  }
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex(index);
  g.computeVertexNormals();
  g.computeBoundingSphere();
  return g;
}

/**
 * The strips lie only centimetres over the road. This draws them nearer in depth, so they don't
 * flicker through it from afar.
 */
const ON_ROAD = { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -4 } as const;

/**
 * Pads of one kind share a material and its picture, so one shift per kind moves the arrows of
 * them all.
 */
export function showPads(race: RaceState, groep: THREE.Object3D): void {
  const looks = new Map<PadKind, THREE.MeshBasicMaterial>();
  for (const { soort, d } of runOf(race).vakken) {
    let look = looks.get(soort);
    if (!look) {
      look = new THREE.MeshBasicMaterial({ map: vakTextuur(soort), ...ON_ROAD });
      looks.set(soort, look);
    }
    groep.add(new THREE.Mesh(mat(race.path, [d - 3.5, d + 3.5], ROAD_HALF - 0.3, 0.05), look));
  }
  decorAnim.push(function padArrows(t) {
    for (const [kind, { map }] of looks) {
      const { runs } = STUNT_VAK[kind];
      // A smaller offset moves the picture ahead. With `runs` 1.6 it has gone 1.6 pictures after
      // one second, which is shown as 0.6; the jump back at a whole picture can't be seen because
      // the picture repeats.
      if (runs && map) map.offset.y = -((t * runs) % 1);
    }
  });
}

/** px: of the picture of ice, and metres of road that it covers. */
const ICE = { wide: 256, high: 512, long: 26 };

/** Cracked ice with snow along its edges; its picture repeats along the road. */
function icePicture(): THREE.CanvasTexture {
  const { wide, high } = ICE;
  const r = rng(41);
  const tex = canvasTex(wide, high, (ctx) => {
    ctx.fillStyle = 'rgba(150,208,240,.9)';
    ctx.fillRect(0, 0, wide, high);
    // What reaches over one end goes on at the other.
    const twice = (draw: () => void): void => {
      // Draws the same thing one picture higher and lower as well. The random numbers must be
      // drawn before this is called: if `draw` took its own, the three copies would differ and the
      // seam would show.
      for (const dy of [-high, 0, high]) {
        ctx.save();
        ctx.translate(0, dy);
        draw();
        ctx.restore();
      }
    };
    for (let k = 0; k < 46; k++) {
      const [x, y, size, edge] = [r() * wide, r() * high, 18 + 46 * r(), k % 2 === 0];
      // The even spots are snow and lie in turn on the left and the right edge; the odd ones are
      // faint patches anywhere.
      const at = edge ? (k % 4 ? wide : 0) : x;
      twice(() => {
        const g = ctx.createRadialGradient(at, y, 0, at, y, size);
        g.addColorStop(0, edge ? 'rgba(255,255,255,.75)' : 'rgba(235,248,255,.35)');
        g.addColorStop(1, 'rgba(255,255,255,0)');
        ctx.fillStyle = g;
        ctx.fillRect(at - size, y - size, 2 * size, 2 * size);
      });
    }
    for (let k = 0; k < 22; k++) {
      const crack = [r() * wide, r() * high];
      let way = 6.28 * r();
      // A crack has 4 to 9 pieces, and each bends at most 0.55 rad from the one before, so it
      // wanders without folding back sharply.
      for (let n = 4 + Math.floor(6 * r()); n > 0; n--) {
        way += 1.1 * (r() - 0.5);
        const long = 10 + 26 * r();
        // The list is flat, x and y in turn, so the last point is at -2 and -1. Both new values
        // are worked out before either is added.
        crack.push(
          (crack.at(-2) ?? 0) + long * Math.cos(way),
          (crack.at(-1) ?? 0) + long * Math.sin(way),
        );
      }
      twice(() => {
        // A broad faint line goes under the thin white one, which gives the crack depth.
        ctx.lineWidth = 4;
        ctx.strokeStyle = 'rgba(40,110,160,.22)';
        line(ctx, ...crack);
        ctx.lineWidth = 1.4;
        ctx.strokeStyle = 'rgba(255,255,255,.95)';
        line(ctx, ...crack);
      });
    }
  });
  tex.wrapT = THREE.RepeatWrapping;
  return tex;
}

export function showIce(race: RaceState, groep: THREE.Object3D): void {
  const strips = runOf(race).ijs;
  if (strips.length === 0) return;
  const map = icePicture();
  // Some light of its own: it is seen in time, also in the dark.
  const shine = { emissive: '#ffffff', emissiveMap: map, emissiveIntensity: 0.22 };
  const look = { map, transparent: true, ...shine, ...ON_ROAD };
  // The low quality does without the smooth surface that catches highlights.
  const material =
    kwaliteit() === 'laag'
      ? new THREE.MeshLambertMaterial(look)
      : new THREE.MeshStandardMaterial({ ...look, roughness: 0.12 });
  for (const { d, len } of strips) {
    // The count of pictures is whole: 60 m of ice gets round(60 / 26) = 2, each stretched to 30 m.
    // The ice lies at 0.035 m, below the 0.05 of the pads, so a pad on ice stays on top.
    const shape = mat(race.path, [d, d + len], ROAD_HALF + 0.2, 0.035, Math.round(len / ICE.long));
    const o = new THREE.Mesh(shape, material);
    o.receiveShadow = true;
    groep.add(o);
  }
}
