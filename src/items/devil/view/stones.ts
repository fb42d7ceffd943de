/** The red stones over the road, each under a beam of light that is seen from afar, and the devil's box. */
import * as THREE from 'three';
import type { Engine } from '../../../core/picture/engine';
import { shareMaterial } from '../../../core/shapes/release';
import type { DevilStone, RaceState, TrackPlace, TrackSpot } from '../../../race/model/types';
import { itWp } from '../../along';
import { pictureNr } from '../../view/atlas';
import { Copies } from '../../view/copies';
import { itVonken } from '../../view/effects';
import { addGlint, gkEdelGeo } from '../../view/gem';
import { lightMaterial } from '../../view/shaders';
import { mergeColoured, placedAt } from '../../view/shapes';
import { addSprite } from '../../view/sprites';
import type { ItemStage } from '../../view/stage';

/** Over the road (m), and how far the stone itself and its beam are seen (m). */
const UP = 1.3;
const SIGHT = { stone: 320, beam: 900 };
const BEAM = { high: 46, top: 0.35, foot: 0.9 };
/** A taken stone bursts out in so many seconds. */
const POP = 0.6;
/** Closer than this a bursting one would fill the picture of whoever follows the car (m). */
const CLEAR = 4.5;
/** Sparkles that run around it, and their circle (m). */
const RING = { n: 18, r: 1.4 };
const BOX_SIZE = 1.35;

const GLOW = pictureNr('gloed');

const RED = new THREE.Color(0xff2030);
const PINK = new THREE.Color(0xffb0b0);
const WHITE = new THREE.Color(0xffffff);
const BOX = { glass: new THREE.Color(0xff3b2a), inner: new THREE.Color(0xff1c10) };

const beamMaterial = (): THREE.ShaderMaterial =>
  lightMaterial({
    draw: /* glsl */ `
float v = vKaart.y;
c.rgb = mix(vec3(1.0, 0.2, 0.1), vec3(1.0, 0.02, 0.03), smoothstep(0.0, 0.25, v));
c.a = vLeven * pow(kijk, 1.4) * pow(max(1.0 - v, 0.0), 1.5) * (0.85 + 0.15 * sin(60.0 * v - 7.0 * tijd));`,
  });

/** Two horns that bend outward, for a box of 1.3 m. */
const horns = (): THREE.BufferGeometry =>
  mergeColoured(
    [-1, 1].flatMap((side) => [
      {
        geo: new THREE.CylinderGeometry(0.1, 0.17, 0.36, 10),
        colour: 0x7f1010,
        at: placedAt(side * 0.44, 0.78, 0, 0, 0, -side * 0.5),
      },
      {
        geo: new THREE.ConeGeometry(0.1, 0.46, 10),
        colour: 0xff6a4a,
        at: placedAt(side * 0.58, 1.12, 0, 0, 0, -side * 0.12),
      },
    ]),
  );

function makeStage() {
  const gem = shareMaterial(
    new THREE.MeshStandardMaterial({
      color: 0xff1838,
      emissive: 0xb00018,
      emissiveIntensity: 0.9,
      metalness: 0.3,
      roughness: 0.04,
      envMapIntensity: 3.4,
    }),
  );
  const horn = shareMaterial(
    new THREE.MeshStandardMaterial({
      vertexColors: true,
      emissive: 0x7f1d1d,
      emissiveIntensity: 0.5,
      roughness: 0.35,
    }),
  );
  const { top, foot, high } = BEAM;
  const column = new THREE.CylinderGeometry(top, foot, high, 12, 1, true).translate(0, high / 2, 0);
  const copies = {
    gem: new Copies(gkEdelGeo().clone(), gem, 8),
    beam: new Copies(column, beamMaterial(), 8, 4),
    horns: new Copies(horns(), horn, 1),
  };
  const group = new THREE.Group();
  group.name = 'devil stones';
  for (const c of Object.values(copies)) group.add(c.mesh);
  return { group, copies, shiny: [gem, horn] };
}

let stage: ReturnType<typeof makeStage> | undefined;

/** Puts what the stones are drawn with into the scene of a new race. */
export function buildStones(e: Engine): void {
  stage ??= makeStage();
  for (const m of stage.shiny) m.envMap = e.envRT?.texture ?? null;
  e.raceGroup.add(stage.group);
}

const spots = new WeakMap<TrackPlace, TrackSpot>();

/** Where a stone or the box stands, so high over the road. */
export function spotOver(race: RaceState, place: TrackPlace): TrackSpot {
  let spot = spots.get(place);
  if (!spot) spots.set(place, (spot = itWp(race, place.d, place.lat, UP)));
  return spot;
}

const matrix = new THREE.Matrix4();
const pose = new THREE.Quaternion();
const angles = new THREE.Euler();
const point = new THREE.Vector3();
const size = new THREE.Vector3();

function drawStone(
  race: RaceState,
  { sprites }: ItemStage,
  stone: DevilStone,
  nr: number,
  eye: THREE.Vector3,
  t: number,
): void {
  if (!stage) return;
  const gone = stone.genomen < 0 ? 0 : (race.raceTime - stone.genomen) / POP;
  if (gone >= 1) return;
  const { p } = spotOver(race, stone);
  const far = Math.hypot(p[0] - eye.x, p[2] - eye.z);
  if (far > SIGHT.beam || (gone > 0 && far < CLEAR)) return;
  const [x, , z] = p;
  const { copies } = stage;
  if (gone === 0) {
    matrix.makeTranslation(x, p[1] - UP, z);
    // It rises with the start of the race, and doesn't blind who is near.
    const strength = Math.min(1, race.raceTime) * Math.min(1, 0.25 + far / 90);
    copies.beam.add(matrix, WHITE, 1, strength * (0.5 + 0.12 * Math.sin(3 * t)));
  }
  if (far > SIGHT.stone) return;
  const y = p[1] + 0.2 * Math.sin(2 * t + nr);
  const grown = 1 + 2 * gone;
  pose.setFromEuler(angles.set(0, 2.2 * t + nr, 0));
  size.set(1.4 * grown, 1.8 * grown, 1.4 * grown);
  copies.gem.add(matrix.compose(point.set(x, y, z), pose, size));
  const glow = gone > 0 ? 1 - gone : 0.5 + 0.25 * Math.sin(4 * t + nr);
  addSprite(sprites, GLOW, x, y, z, 4.5 * grown, 4.5 * grown, 0, RED, glow, 1);
  if (gone > 0) return;
  const f = (0.8 * t + 0.37 * nr) % 1.6;
  if (f < 0.25) {
    const flash = Math.sin((Math.PI * f) / 0.25);
    addGlint(sprites, point.set(x, y + 0.5, z), eye, 4.2, 0.5 * t, flash);
  }
  for (let k = 0; k < RING.n; k++) {
    const a = (2 * Math.PI * k) / RING.n - 1.1 * t;
    const blink = 0.35 + 0.65 * Math.abs(Math.sin(3 * t + 1.9 * k + nr));
    addSprite(
      sprites,
      GLOW,
      x + RING.r * Math.cos(a),
      y + ((k % 5) - 2) * 0.3,
      z + RING.r * Math.sin(a),
      0.3,
      0.3,
      0,
      PINK,
      blink,
      1,
    );
  }
}

let nextSparks = 0;

/** A red item box with horns. */
function drawBox(
  race: RaceState,
  items: ItemStage,
  box: TrackPlace,
  eye: THREE.Vector3,
  t: number,
): void {
  if (!stage) return;
  const { p } = spotOver(race, box);
  if (Math.hypot(p[0] - eye.x, p[2] - eye.z) > SIGHT.stone) return;
  const y = p[1] + 0.25 * Math.sin(3 * t);
  pose.setFromEuler(angles.set(0, 2.2 * t, 0));
  matrix.compose(point.set(p[0], y, p[2]), pose, size.setScalar(BOX_SIZE));
  items.copies.glas.add(matrix, BOX.glass);
  items.copies.randen.add(matrix, BOX.glass, 1.2);
  stage.copies.horns.add(matrix);
  pose.setFromEuler(angles.set(2.1 * t, 2.2 * t, 1.3 * t));
  items.copies.binnen.add(matrix.compose(point, pose, size), BOX.inner);
  addSprite(items.sprites, GLOW, p[0], y, p[2], 6, 6, 0, RED, 0.7, 1);
  if (t < nextSparks && t > nextSparks - 1) return;
  nextSparks = t + 0.12;
  itVonken([p[0], y - 0.8, p[2]], 0xff3b1f, 2);
}

/** Draws them, once per frame. */
export function drawStones(race: RaceState, items: ItemStage, eye: THREE.Vector3): void {
  if (!stage) return;
  const t = race.raceTime;
  const { material } = stage.copies.beam.mesh;
  if (material instanceof THREE.ShaderMaterial) material.uniforms.tijd.value = t;
  if (!race.duivel)
    race._rood?.lijst.forEach((stone, nr) => {
      drawStone(race, items, stone, nr, eye, t);
    });
  if (race.items?.duivelBox) drawBox(race, items, race.items.duivelBox, eye, t);
  for (const c of Object.values(stage.copies)) c.show();
}
