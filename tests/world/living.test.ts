/*
 * Drives the moving parts of the world by hand, with chosen times in place of a clock. A builder
 * puts its move functions into the shared list `decorAnim`, `animate` runs that list for a time in
 * seconds, and `race` hands out the player's position, so a test sets the player down and then
 * animates. The hooks empty the list before each test and clear the race state and stubbed globals
 * after it. Other tests try screens, films and roadside boards, partly with fake browser objects.
 */
import * as THREE from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { decorAnim, sights } from '../../src/core/picture/engine';
import { setState } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { circuitById, STEP } from '../../src/track/model/circuits';
import { buildPath, sampleAt } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { buildWorld } from '../../src/world/build';
import { countryBoards, standPlaces } from '../../src/world/levelshow/show';
import { gk218Flitsen } from '../../src/world/living/flashes';
import { gk218Momenten } from '../../src/world/living/moments';
import { gk218Props } from '../../src/world/living/props';
import { AdFaces } from '../../src/world/screens/ads';
import { takeTurns } from '../../src/world/screens/audience';
import { GK222_FILMS, gk222VideoTex } from '../../src/world/screens/films';
import { surveyCircuit } from '../../src/world/survey';
import { street } from '../../src/world/town/street';
import { bareEngine, planned } from './fixture';

const animate = (t: number): void => {
  for (const move of decorAnim) move(t);
};

/** A race in which only the player drives. */
function race(path: RaceState['path'] | null = null): THREE.Vector3 {
  const group = new THREE.Group();
  setState({ path, introT: 0, raceDone: false, cars: [{ group, isPlayer: true }] } as never);
  // This is the vector of the car's own group, not a copy: `player.set` moves the car that the
  // race state holds.
  return group.position;
}

beforeEach(() => {
  // Emptied in place, because the modules that add to it hold this same array.
  decorAnim.length = 0;
  bareEngine();
});
afterEach(() => {
  setState(null);
  vi.unstubAllGlobals();
});

test('a moment comes again after 20 s, and not for who passes on the road above it', () => {
  const group = new THREE.Group();
  gk218Momenten(group, [{ x: 0, y: 5, z: 0, r: 40 }]);
  const [paper] = group.children;
  const player = race();
  const burst = (t: number, x: number, y: number): boolean => {
    player.set(x, y, 0);
    // Hidden first, so that true means this very call of `animate` brought it out.
    paper.visible = false;
    animate(t);
    return paper.visible;
  };
  // The spot lies at y 5 with radius 40: x = 41 is outside it, y = 16 is 11 above it, and the
  // third place sets it off at t = 3.
  expect([burst(1, 41, 5), burst(2, 20, 16), burst(3, 20, 5)]).toEqual([false, false, true]);
  // Counted from t = 3, these are 19.9 s and 20.1 s.
  expect([burst(22.9, 20, 5), burst(23.1, 20, 5)]).toEqual([false, true]);
});

test('cameras flash over the heads of who stands near the player, and nowhere else', () => {
  const groep = new THREE.Group();
  const people = { cheering: [{ x: 5, y: 2, z: -3 }], standing: [{ x: 300, y: 0, z: 0 }] };
  gk218Flitsen({ groep, common: { people } } as never);
  const [flashes] = groep.children as THREE.Points[];
  const player = race();
  const chance = vi.spyOn(Math, 'random').mockReturnValue(0);
  animate(1);
  const { position } = flashes.geometry.attributes;
  expect(flashes.visible).toBe(true);
  expect([position.getX(0), position.getZ(0)]).toEqual([5, -3]);
  expect(position.getY(0)).toBeGreaterThan(3.5);
  player.set(150, 0, 0);
  animate(2);
  chance.mockRestore();
  expect(flashes.visible).toBe(false);
});

test('a cone that is hit flies away, and stands in its place again after 14 s', () => {
  const w = planned('kust');
  gk218Props(w)?.();
  const heap = w.groep.children[w.groep.children.length - 1] as THREE.Mesh;
  const corners = heap.geometry.attributes.position;
  // A copy, since the animation writes into `corners.array` itself, which would otherwise be
  // compared with itself.
  const rest = Float32Array.from(corners.array);
  const player = race(w.path);
  player.set(0, -1000, 0);
  animate(100);
  expect(corners.array).toEqual(rest);
  // One metre beside the first corner is a hit at 100.02, so the cone is due back at 114.02: the
  // loop stops before 114, and the last look is at 114.1.
  player.set(corners.getX(0) + 1, corners.getY(0), corners.getZ(0));
  const chance = vi.spyOn(Math, 'random').mockReturnValue(0.5);
  animate(100.02);
  chance.mockRestore();
  player.set(0, -1000, 0);
  let highest = 0;
  for (let t = 100.04; t < 114; t += 0.02) {
    animate(t);
    highest = Math.max(highest, corners.getY(0) - rest[1]);
  }
  expect(highest).toBeGreaterThan(1);
  expect(corners.array).not.toEqual(rest);
  animate(114.1);
  expect(corners.array).toEqual(rest);
});

test.each([
  ['duin', 4],
  ['gp-spa', 7],
])('%s has its stands, and no two screens stand close together', (id, most) => {
  const w = planned(id);
  expect(standPlaces(w)).toHaveLength(most);
  const { screens } = w.common;
  expect(screens.length).toBeGreaterThan(8);
  for (const [k, a] of screens.entries())
    for (const b of screens.slice(k + 1))
      expect(Math.hypot(a.x - b.x, a.z - b.z)).toBeGreaterThanOrEqual(60);
});

test('one missing film is passed over for ever; when all are missing, none is asked for any more', async () => {
  keuze.kwaliteit = 'middel';
  const asked: string[] = [];
  // Handlers by event name, so that the test can play the browser and fire them.
  const heard: Record<string, () => void> = {};
  const video = {
    paused: true,
    canPlayType: () => 'probably',
    addEventListener: (name: string, work: () => void) => (heard[name] = work),
    play: () => Promise.resolve(),
    set src(file: string) {
      asked.push(file);
    },
  };
  const make = document.createElement;
  vi.stubGlobal('document', {
    createElement: (name: string) => (name === 'video' ? video : make(name as 'div')),
  });
  let arrive = (_: object) => {};
  vi.stubGlobal('createImageBitmap', () => new Promise((take) => (arrive = take)));
  race();
  const films = gk222VideoTex();
  animate(1);
  expect(asked).toEqual(['geluid/video/gk_showroom_a.webm']);
  for (let turn = 0; turn < 12 * GK222_FILMS.length; turn++) {
    if (asked[asked.length - 1].includes('heli_spa')) heard.error();
    else {
      heard.playing();
      heard.ended();
    }
  }
  // The first request and one more for each turn, whether the film failed or ended.
  expect(asked).toHaveLength(12 * GK222_FILMS.length + 1);
  films.watched = true;
  animate(2);
  // The first error that brings no new request ends the loop; 30 is a bound in case they go on.
  // From 12n + 1 to 13n requests makes n - 1 more for n films.
  for (let turn = 0; turn < 30; turn++) {
    const before = asked.length;
    heard.error();
    if (asked.length === before) break;
  }
  expect(asked).toHaveLength(13 * GK222_FILMS.length);
  // The last picture comes too late.
  const board = films.picture.map;
  const close = vi.fn();
  arrive({ close });
  // The promise is handled after this code yields, hence the wait. A bitmap holds memory until it
  // is closed, so one that comes too late must be closed.
  await vi.waitFor(() => expect(close).toHaveBeenCalled());
  expect(films.picture.map).toBe(board);
});

test('houses hide no part of a board from who drives up to it', () => {
  const boards: { x: number; y: number; z: number; rot?: number; wide: number }[] = [];
  // Boards are noted down and not made; those wider than 10 m are left out.
  const add = vi.spyOn(AdFaces.prototype, 'add').mockImplementation((_, spot, wide) => {
    if (wide <= 10) boards.push({ ...spot, wide });
  });
  const def = circuitById('gp-monaco');
  const groep = new THREE.Group();
  const path = buildPath(def);
  const ask = { engine: bareEngine(), groep, path, def, theme: themeFor(def.theme) };
  buildWorld(
    surveyCircuit,
    [
      { name: 'boards', plan: (w) => void countryBoards(w) },
      { name: 'street', plan: street },
    ],
    ask,
  );
  add.mockRestore();
  expect(boards.length).toBeGreaterThan(5);
  const ray = new THREE.Raycaster();
  const hidden = boards.filter(({ x, y, z, rot = 0, wide }) => {
    const far = path.samples.map((s) => Math.hypot(s.x - x, s.z - z));
    const eye = sampleAt(path, STEP * (far.indexOf(Math.min(...far)) - 8));
    ray.ray.origin.set(eye.x, eye.y + 2.5, eye.z);
    // Near both ends and in the middle: a board 10 m wide is tried at -4.8, 0 and 4.8 m along its
    // face.
    return [-0.48, 0, 0.48].some((part) => {
      const along = part * wide;
      const to = new THREE.Vector3(x + Math.cos(rot) * along, y, z - Math.sin(rot) * along);
      // Without this limit, a house behind the board would count as hiding it.
      ray.far = to.distanceTo(ray.ray.origin);
      ray.ray.lookAt(to);
      return ray.intersectObjects(groep.children).length > 0;
    });
  });
  expect(hidden).toEqual([]);
});

// The screen faces +z, and a camera with turn 0 looks toward -z. From (140, 30) a turn of 1.36,
// about atan(140 / 30), points straight at the screen, so it is the slant that makes it rest.
test.each([
  ['before it', [0, 100], 0, 'moves'],
  ['far before it', [0, 300], 0, 'rests'],
  ['before it, but aslant', [140, 30], 1.36, 'rests'],
  ['behind it', [0, -100], Math.PI, 'hidden'],
  ['with the back to it', [0, 100], Math.PI, 'hidden'],
])('a screen is drawn as somebody sees it who stands %s', (_, [x, z], turn, seen) => {
  const [moving, resting] = [new THREE.Object3D(), new THREE.Object3D()];
  sights.length = 0;
  takeTurns(moving, resting, [{ x: 0, y: 0, z: 0, wide: 14 }]);
  const camera = new THREE.PerspectiveCamera(60, 1.8);
  camera.position.set(x, 0, z);
  camera.rotation.y = turn;
  // No renderer runs here to bring the camera's matrices up to date.
  camera.updateMatrixWorld();
  for (const choose of sights) choose(camera);
  sights.length = 0;
  expect([moving.visible, resting.visible]).toEqual([seen === 'moves', seen === 'rests']);
});
