/*
 * Builds worlds for the tests without a browser or a renderer. Canvas, images and fetch are
 * replaced by objects that accept everything and give nothing, after which the real parts of a
 * circuit or city run on a bare engine. Worlds come whole or only planned, and both ways go
 * through the same function, which first resets the state that worlds share.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as THREE from 'three';
import type { CityWorld } from '../../src/city/base/site';
import { surveyCity } from '../../src/city/parts';
import { keuze, type QualityLevel } from '../../src/core/base/settings';
import { decorAnim, Engine, sights } from '../../src/core/picture/engine';
import { CITY_PARTS, WORLD_PARTS } from '../../src/layers/world';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import type { World } from '../../src/world/base/types';
import { buildWorld, type WorldPart } from '../../src/world/build';
import { addModels } from '../../src/world/models/library';
import { surveyCircuit } from '../../src/world/survey';

/** A drawing surface that swallows everything: textures aren't looked at here. */
function fakeCanvas(): object {
  // A function as target makes the proxy callable too, so any chain of calls and properties ends
  // in the same object again.
  const ctx: object = new Proxy(() => ctx, {
    get: (_, name) => {
      if (name === 'getImageData') {
        return (_x: number, _y: number, w: number, h: number) => ({
          data: new Uint8ClampedArray(w * h * 4),
        });
      }
      // Measured sizes must be numbers, or sums with them would fail.
      return name === 'width' || name === 'height' ? 1 : ctx;
    },
    // Without true, setting a property would throw in strict code.
    set: () => true,
    apply: () => ctx,
  });
  return { width: 1, height: 1, getContext: () => ctx };
}

/** An Engine without a renderer. */
export function bareEngine(): Engine {
  const Image = class {
    decode = () => Promise.resolve();
  };
  // These replace the globals for the rest of the test file and aren't put back.
  Object.assign(globalThis, {
    Image,
    fetch: async () => new Response(),
    document: { createElement: fakeCanvas, createElementNS: fakeCanvas },
  });
  // Gets the methods of Engine without running its constructor; only the fields below are filled
  // in.
  const e: Engine = Object.create(Engine.prototype);
  const mat = { vertexColors: true, side: THREE.DoubleSide };
  return Object.assign(e, {
    camera: new THREE.PerspectiveCamera(),
    scene: new THREE.Scene(),
    raceGroup: new THREE.Group(),
    material: new THREE.MeshLambertMaterial(mat),
    zelfLicht: new THREE.MeshBasicMaterial(mat),
    renderer: { capabilities: { getMaxAnisotropy: () => 8 } },
    _brokken: [],
    casters: { add: () => new THREE.Mesh(), join: () => {} },
    envRT: null,
  });
}

const MODELS = join(import.meta.dirname, '../../public/models');

/** Takes in every file of models, as if all had been fetched. */
export function addAllModels(): void {
  // Files of other kinds in the folder are passed over.
  for (const file of readdirSync(MODELS))
    if (file.endsWith('.json')) addModels(JSON.parse(readFileSync(join(MODELS, file), 'utf8')));
}

/** Every set of copies of a shape. */
export function copies(group: THREE.Object3D): THREE.InstancedMesh[] {
  const list: THREE.InstancedMesh[] = [];
  group.traverse((o) => o instanceof THREE.InstancedMesh && list.push(o));
  return list;
}

/** Makes a circuit or a city of its parts, after a change to each. */
function make(
  id: string,
  kwaliteit: QualityLevel,
  change: <W extends World>(part: WorldPart<W>) => WorldPart<W>,
): World {
  // The level and both lists are shared by the whole program. The lists are emptied in place,
  // since other modules hold the same arrays; otherwise things of an earlier world would still
  // move or count in this one.
  keuze.kwaliteit = kwaliteit;
  decorAnim.length = 0;
  sights.length = 0;
  const def = circuitById(id);
  const path = buildPath(def);
  const groep = new THREE.Group();
  const ask = { engine: bareEngine(), groep, path, def, theme: themeFor(def.theme) };
  let made: World | undefined;
  // An extra part at the end of the list, whose only work is to catch the world that is handed to
  // it.
  const last = { name: 'look', place: (w: World) => void (made = w) };
  if (path.soort === 'stad')
    buildWorld(surveyCity, [...CITY_PARTS.map(change<CityWorld>), last], ask);
  else buildWorld(surveyCircuit, [...WORLD_PARTS.map(change<World>), last], ask);
  // Reached when that last part was never placed.
  if (!made) throw new Error(`no world of ${id}`);
  return made;
}

/** A whole world. It takes seconds: a check that changes nothing belongs in `built/`. */
export const bouw = (id: string, kwaliteit: QualityLevel = 'laag'): World =>
  make(id, kwaliteit, (part) => part);

/** A world in which everything is planned and nothing drawn. */
export const planned = (id: string, kwaliteit: QualityLevel = 'middel'): World =>
  make(id, kwaliteit, (part) => ({
    ...part,
    place: undefined,
    // The part still plans into the world, but whatever its plan returns is dropped, and without a
    // place it draws nothing.
    plan: (w) => {
      part.plan?.(w);
      return undefined;
    },
  }));
