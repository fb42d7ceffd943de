import * as THREE from 'three';
import { surveyCity } from '../../src/city/parts';
import { keuze, type QualityLevel } from '../../src/core/base/settings';
import { decorAnim, Engine } from '../../src/core/picture/engine';
import { bouwWereld, CITY_PARTS, WORLD_PARTS } from '../../src/layers/world';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import type { Landscape, TrackPath } from '../../src/track/model/types';
import type { World } from '../../src/world/base/types';
import { buildWorld, type WorldPart } from '../../src/world/build';
import { surveyCircuit } from '../../src/world/survey';

/** A drawing surface that swallows everything: textures aren't looked at here. */
function fakeCanvas(): object {
  const ctx: object = new Proxy(() => ctx, {
    get: (_, name) => {
      if (name === 'getImageData') {
        return (_x: number, _y: number, w: number, h: number) => ({
          data: new Uint8ClampedArray(w * h * 4),
        });
      }
      return name === 'width' || name === 'height' ? 1 : ctx;
    },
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
  Object.assign(globalThis, {
    Image,
    fetch: async () => new Response(),
    document: { createElement: fakeCanvas, createElementNS: fakeCanvas },
  });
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

export interface BuiltWorld {
  engine: Engine;
  groep: THREE.Group;
  path: TrackPath;
  L: Landscape;
}

export function bouw(id: string, kwaliteit: QualityLevel = 'laag'): BuiltWorld {
  keuze.kwaliteit = kwaliteit;
  decorAnim.length = 0;
  const engine = bareEngine();
  const groep = new THREE.Group();
  const def = circuitById(id);
  const path = buildPath(def);
  return { engine, groep, path, L: bouwWereld(engine, groep, path, def, themeFor(def.theme)) };
}

/** The parts of a world that only plan; `found` takes that world. */
const plansOf = <W extends World>(
  parts: readonly WorldPart<W>[],
  found: (w: W) => void,
): WorldPart<W>[] =>
  parts.map((part) => ({
    ...part,
    place: undefined,
    plan: (w) => {
      part.plan?.(w);
      found(w);
      return undefined;
    },
  }));

/** A circuit or a city on which everything is planned and nothing drawn. */
export function planned(id: string, kwaliteit: QualityLevel = 'middel'): World {
  keuze.kwaliteit = kwaliteit;
  const def = circuitById(id);
  const ask = {
    engine: bareEngine(),
    groep: new THREE.Group(),
    path: buildPath(def),
    def,
    theme: themeFor(def.theme),
  };
  let found: World | undefined;
  const keep = (w: World): void => void (found = w);
  if (ask.path.soort === 'stad') buildWorld(surveyCity, plansOf(CITY_PARTS, keep), ask);
  else buildWorld(surveyCircuit, plansOf(WORLD_PARTS, keep), ask);
  if (!found) throw new Error('nothing was planned');
  return found;
}
