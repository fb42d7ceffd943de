/** Arches with advertising over the straights of the stadium, and the gantry over its start line. */
import * as THREE from 'three';
import { mergeGeometries } from '../../cars/base/merge';
import { merkVol } from '../../core/base/brand';
import type { Vec3 } from '../../core/base/math';
import { canvasTex } from '../../core/shapes/canvas';
import { type Along, Skin, type Tone } from '../../stunt/world/surfaces/skin';
import { STEP } from '../../track/model/circuits';
import { RAIL } from '../../track/model/roadtables';
import { placeGantry } from '../../world/trackside/startline';
import { checkpoints } from '../race/run';
import { STUNT_RAND } from '../shapes/elements';
import { roadMaterials, WHITE_SPOT } from './paint';
import { bracket } from './signs';
import { isOpen, nearLoop, roadPlace, type Stadium, type StadiumWorld } from './survey';

/** One on every straight that lies so many metres along the lap, past a checkpoint's gate, and none near its end. */
const PLACES = { first: 160, every: 320, last: 80, aside: 40 };
/** Free road before and behind an arch (m), and the sharpest bend it stands in (rad per sample). */
const CLEAR = { gap: 60, loop: 70, turn: 0.03 };
/** Middle of a post beside the road, and its height (m). */
const POST = { aside: STUNT_RAND + 1.2, high: 9 };
const PANEL = { wide: 17.6, high: 2.6, deep: 0.6, up: 9.2 };
/** Gates and other arches are so far away (m). */
const APART = 25;

function archPlaces(w: Pick<Stadium, 'path' | 'shapes'>): Along[] {
  const { path, shapes } = w;
  const gates = checkpoints(path, shapes);
  const places: Along[] = [];
  for (let goal = PLACES.first; goal < path.totalLength - PLACES.last; goal += PLACES.every) {
    const d = gates.some((gate) => Math.abs(gate - goal) < APART) ? goal + PLACES.aside : goal;
    if (isOpen(w, d, CLEAR.gap) || nearLoop(w, d, CLEAR.loop, CLEAR.loop)) continue;
    if (Math.abs(path.samples[Math.round(d / STEP)].turn) <= CLEAR.turn)
      places.push(roadPlace(path, d));
  }
  return places;
}

/** Whether an arch with advertising stands so close to a place of the lap that another has no room. */
export const nearAdvertising = (w: Stadium, d: number): boolean =>
  archPlaces(w).some(({ s }) => Math.abs(s - d) < APART);

/** Four texts below each other. */
function panelPicture(accent: string): THREE.Texture {
  const texts = [
    [merkVol(), '#ff6600'],
    ['P3lmora', accent],
    ['STUNT!', '#facc15'],
    ['FULL SPEED', '#ef4444'],
  ] as const;
  return canvasTex(512, 256, (ctx) => {
    ctx.font = 'italic 900 40px Arial, sans-serif';
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    texts.forEach(([text, colour], row) => {
      const y = 64 * row;
      ctx.fillStyle = '#0b1020';
      ctx.fillRect(0, y, 512, 64);
      ctx.fillStyle = colour;
      ctx.fillRect(0, y, 512, 6);
      ctx.fillRect(0, y + 58, 512, 6);
      ctx.fillStyle = '#fff';
      ctx.fillText(text, 256, y + 34, 480);
    });
  });
}

/** One face of a panel with the text of a row, toward who drives up to it (`way` -1) or away from him. */
function panelFace({ p, r, u, t }: Along, row: number, way: 1 | -1): THREE.BufferGeometry {
  const face = new THREE.PlaneGeometry(PANEL.wide, PANEL.high);
  const { uv } = face.attributes;
  for (let k = 0; k < uv.count; k++) uv.setY(k, (3 - row + uv.getY(k)) / 4);
  const axis = (v: Readonly<Vec3>, by: number) => new THREE.Vector3(...v).multiplyScalar(by);
  const out = way * (PANEL.deep / 2 + 0.02);
  return face.applyMatrix4(
    new THREE.Matrix4()
      .makeBasis(axis(r, way), axis(u, 1), axis(t, way))
      .setPosition(p[0] + out * t[0], p[1] + PANEL.up, p[2] + out * t[2]),
  );
}

/** The posts stand on arms of the deck. */
export function placeAdvertising(w: StadiumWorld): void {
  const { groep, accent, colour, night, dusk, low } = w;
  const places = archPlaces(w);
  if (places.length === 0) return;
  const frame: Tone = { colour, glow: night ? 0.8 : 0.25 };
  const skin = new Skin();
  const faces: THREE.BufferGeometry[] = [];
  places.forEach((q, nr) => {
    for (const side of [1, -1]) {
      skin.box(
        q,
        [side * POST.aside, POST.high / 2, 0],
        [0.45, POST.high / 2, 0.45],
        frame,
        WHITE_SPOT,
      );
      bracket(skin, q, side * POST.aside, 0.8);
    }
    const half: Vec3 = [PANEL.wide / 2, PANEL.high / 2, PANEL.deep / 2];
    skin.box(q, [0, PANEL.up, 0], half, frame, WHITE_SPOT);
    faces.push(panelFace(q, (nr + 1) % 4, -1), panelFace(q, nr % 4, 1));
  });
  const map = panelPicture(accent);
  const lit = { emissive: '#fff', emissiveMap: map, emissiveIntensity: dusk ? 0.9 : 0.3 };
  const posts = new THREE.Mesh(skin.geometry(), roadMaterials(low).paint);
  posts.castShadow = !low;
  groep.add(
    posts,
    new THREE.Mesh(mergeGeometries(faces), new THREE.MeshLambertMaterial({ map, ...lit })),
  );
}

export function placeStartGantry(w: StadiumWorld): void {
  placeGantry(w);
  const arms = new Skin();
  for (const side of [1, -1]) bracket(arms, roadPlace(w.path, 0), side * RAIL, 0.8);
  w.groep.add(new THREE.Mesh(arms.geometry(), roadMaterials(w.low).paint));
}
