/**
 * How the speed cameras and drift zones of a country road look. Everything stands behind the
 * guardrail, where no car comes.
 */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim, type Engine } from '../../core/picture/engine';
import { addRoundRect, canvasTex, zachteGloed } from '../../core/shapes/canvas';
import { doos, leegMesh, type MeshData, push4 } from '../../core/shapes/mesh';
import { sampleAt } from '../../track/model/path';
import type { RaceState, WorldRouteEvents } from '../model/types';

/** From the middle of the road to the middle of a post (m). */
const POST = 12;
const CAMERA_BOARD = [5, 1.25] as const;
const BANNER_HIGH = 1.7;
const RED = '#ef4444';
const ORANGE = '#ff6600';
/** A flash lasts so long (s). */
const FLASH = 0.22;
/** A drift zone is drawn from so far away (m). */
const ZONE_SIGHT = 600;
/** Arrows along the outside of a drift zone, this far apart (m). */
const ARROWS = 12;

type Painter = (c: CanvasRenderingContext2D, w: number, h: number) => void;

/** A dark board with a coloured bar along its top and bottom; `wide`: its width over its height. */
function wereldBord(text: string, colour: string, wide = 4, extra?: Painter): THREE.Texture {
  return canvasTex(Math.round(128 * wide), 128, (c, w, h) => {
    c.fillStyle = '#0b1020';
    c.fillRect(0, 0, w, h);
    c.fillStyle = colour;
    c.fillRect(0, 0, w, 14);
    c.fillRect(0, h - 14, w, 14);
    extra?.(c, w, h);
    c.fillStyle = '#ffffff';
    c.font = "italic 800 64px 'Plus Jakarta Sans', Arial, sans-serif";
    c.textAlign = 'center';
    c.textBaseline = 'middle';
    c.fillText(text, w / 2 + (extra === cameraIcon ? 52 : 0), 68);
  });
}

/** A camera with its flash, left of the text. */
const cameraIcon: Painter = (c) => {
  c.fillStyle = '#ffffff';
  c.beginPath();
  addRoundRect(c, 34, 44, 84, 54, 9);
  addRoundRect(c, 56, 33, 30, 16, 5);
  c.fill();
  c.fillStyle = '#0b1020';
  c.beginPath();
  c.arc(76, 71, 20, 0, 2 * Math.PI);
  c.fill();
  c.fillStyle = '#38bdf8';
  c.beginPath();
  c.arc(76, 71, 12, 0, 2 * Math.PI);
  c.fill();
  c.fillStyle = '#facc15';
  c.fillRect(100, 50, 11, 8);
};

/** Arrows that point to the text from both sides. */
const arrows: Painter = (c, w) => {
  c.fillStyle = ORANGE;
  for (const side of [0, 1]) {
    for (let k = 0; k < 6; k++) {
      const x = side ? w - 40 - 74 * k : 40 + 74 * k;
      const to = side ? -1 : 1;
      c.beginPath();
      c.moveTo(x, 30);
      c.lineTo(x + 30 * to, 30);
      c.lineTo(x + 62 * to, 64);
      c.lineTo(x + 30 * to, 98);
      c.lineTo(x, 98);
      c.lineTo(x + 32 * to, 64);
      c.fill();
    }
  }
};

/** Places an object on the road: its x axis to the driver's left, its z axis forward. */
function onRoad(race: RaceState, o: THREE.Object3D, d: number): void {
  const { x, y, z, heading } = sampleAt(race.path, d);
  o.position.set(x, y, z);
  o.rotation.y = Math.PI / 2 - heading;
}

/** Leaves a shape that stands in the world out of what is drawn from farther away (m). */
function hideBeyond(e: Engine, o: THREE.Mesh, sight: number): void {
  o.geometry.computeBoundingSphere();
  Object.assign(o.userData, { brok: true, zicht: sight });
  e._brokken.push(o);
}

/** A board that can be read from both sides. */
function board(map: THREE.Texture, wide: number, high: number): THREE.Mesh {
  const front = new THREE.PlaneGeometry(wide, high).rotateY(Math.PI);
  const back = new THREE.PlaneGeometry(wide, high).translate(0, 0, 0.12);
  const o = new THREE.Mesh(
    bothOf(front, back),
    new THREE.MeshLambertMaterial({
      map,
      emissive: '#ffffff',
      emissiveMap: map,
      emissiveIntensity: 0.3,
    }),
  );
  return o;
}

/** Two planes as one shape. */
function bothOf(a: THREE.BufferGeometry, b: THREE.BufferGeometry): THREE.BufferGeometry {
  const all = new THREE.BufferGeometry();
  for (const [name, size] of [
    ['position', 3],
    ['normal', 3],
    ['uv', 2],
  ] as const) {
    const values = [...a.attributes[name].array, ...b.attributes[name].array];
    all.setAttribute(name, new THREE.Float32BufferAttribute(values, size));
  }
  const first = a.attributes.position.count;
  all.setIndex([...(a.index?.array ?? []), ...[...(b.index?.array ?? [])].map((k) => k + first)]);
  return all;
}

type Camera = WorldRouteEvents['flitsers'][number];

function cameraShape(): MeshData {
  const m = leegMesh();
  const steel: Vec3 = [0.1, 0.12, 0.15];
  const white: Vec3 = [0.85, 0.86, 0.88];
  const red: Vec3 = [0.8, 0.06, 0.05];
  doos(m, POST - 0.125, -3, -0.125, POST + 0.125, 7.1, 0.125, steel);
  // The arm that carries the board.
  doos(m, POST - 5.6, 7, -0.06, POST, 7.12, 0.06, steel);
  doos(m, POST - 0.9, 4.6, -0.6, POST, 5.3, 0.6, white, white);
  doos(m, POST - 0.92, 4.72, -0.62, POST + 0.02, 4.82, 0.62, red);
  doos(m, POST - 0.7, 4.88, -0.66, POST - 0.2, 5.2, -0.6, [0.02, 0.02, 0.03]);
  return m;
}

function buildCamera(race: RaceState, e: Engine, group: THREE.Object3D, camera: Camera): void {
  const o = new THREE.Group();
  onRoad(race, o, camera.d);
  const post = e.mesh(cameraShape());
  const sign = board(wereldBord('FLITSER', RED, 4, cameraIcon), ...CAMERA_BOARD);
  sign.position.set(POST - 3, 6.38, -0.08);
  const glow = new THREE.Sprite(
    new THREE.SpriteMaterial({
      map: zachteGloed(),
      color: new THREE.Color(4, 4, 4.4),
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
    }),
  );
  glow.position.set(POST - 0.45, 5.05, -0.8);
  glow.scale.setScalar(9);
  glow.visible = false;
  o.add(post, sign, glow);
  group.add(o);
  // Small, so it's hidden from afar.
  Object.assign(o.userData, { klein: true, kc: o.position.clone() });
  e._brokken.push(o);
  decorAnim.push(function flashCamera() {
    const since = race.raceTime - camera.flits;
    glow.visible = camera.flits >= 0 && since < FLASH;
    glow.material.opacity = 1 - since / FLASH;
  });
}

type Zone = WorldRouteEvents['drift'][number];

/** Both gates of a zone, and arrows along the outside of its bend. */
function buildZone(race: RaceState, e: Engine, group: THREE.Object3D, zone: Zone): void {
  const m = leegMesh();
  const orange: Vec3 = [1, 0.13, 0];
  const white: Vec3 = [0.9, 0.9, 0.88];
  const point = (d: number, left: number, up: number, along = 0): Vec3 => {
    const { x, y, z, heading, right } = sampleAt(race.path, d);
    return [
      x + right[0] * left + Math.cos(heading) * along,
      y + up,
      z + right[2] * left + Math.sin(heading) * along,
    ];
  };
  for (const [d, text] of [
    [zone.a, 'DRIFTZONE'],
    [zone.b, 'FINISH DRIFT'],
  ] as const) {
    for (const side of [-POST, POST]) {
      const [x, y, z] = point(d, side, 0);
      doos(m, x - 0.3, y - 3, z - 0.3, x + 0.3, y + 8, z + 0.3, orange);
    }
    const wide = 2 * POST;
    const banner = board(wereldBord(text, ORANGE, wide / BANNER_HIGH, arrows), wide, BANNER_HIGH);
    onRoad(race, banner, d);
    banner.position.y += 7;
    banner.updateMatrix();
    banner.geometry.applyMatrix4(banner.matrix);
    banner.position.set(0, 0, 0);
    banner.rotation.set(0, 0, 0);
    hideBeyond(e, banner, ZONE_SIGHT);
    group.add(banner);
  }
  for (let d = zone.a + ARROWS; d < zone.b - 4; d += ARROWS) {
    const { turn, right } = sampleAt(race.path, d);
    const outside = turn > 0 ? POST : -POST;
    const inward: Vec3 = mulc(right, -Math.sign(outside));
    const at = (along: number, up: number, out = 0): Vec3 =>
      point(d, outside - Math.sign(outside) * out, up, along);
    const back = (along: number, up: number): Vec3 => at(along, up, -0.06);
    // A white board with an arrow the way the road goes.
    push4(m, at(-1.3, 1), at(1.3, 1), at(1.3, 2.3), at(-1.3, 2.3), inward, white);
    push4(m, back(-1.3, 1), back(1.3, 1), back(1.3, 2.3), back(-1.3, 2.3), mulc(inward, -1), white);
    for (const up of [1.1, 2.2])
      push4(
        m,
        at(-0.7, up, 0.04),
        at(0.1, up, 0.04),
        at(0.9, 1.65, 0.04),
        at(0.1, 1.65, 0.04),
        inward,
        orange,
      );
    for (const along of [-1, 1]) {
      const [x, y, z] = back(along, 0);
      doos(m, x - 0.05, y - 2.5, z - 0.05, x + 0.05, y + 1, z + 0.05, [0.2, 0.2, 0.22]);
    }
  }
  const posts = new THREE.Mesh(
    e.geometry(m),
    new THREE.MeshLambertMaterial({
      vertexColors: true,
      emissive: ORANGE,
      emissiveIntensity: 0.12,
    }),
  );
  posts.castShadow = kwaliteit() !== 'laag';
  hideBeyond(e, posts, ZONE_SIGHT);
  group.add(posts);
}

export function placeRouteEvents(race: RaceState, e: Engine): void {
  if (!race.wereld) return;
  for (const camera of race.wereld.flitsers) buildCamera(race, e, e.raceGroup, camera);
  for (const zone of race.wereld.drift) buildZone(race, e, e.raceGroup, zone);
}
