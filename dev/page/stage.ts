import * as THREE from 'three';
import type { Vec3 } from '../../src/core/base/math';
import { takePage } from '../../src/core/base/page';
import { keuze, type QualityLevel } from '../../src/core/base/settings';
import { type Engine, makeEngine } from '../../src/core/picture/engine';
import { setUpChains } from '../../src/layers/chains';
import { sampleAt } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import type { TrackPath } from '../../src/track/model/types';
import { fetchSky } from '../../src/track/sky/photosky';
import { buildSkyMesh } from '../../src/track/sky/sky';
import { fetchTreePicture } from '../../src/world/nature/treeatlas';

export interface Podium {
  engine: Engine;
  /** put things here */
  groep: THREE.Group;
  /** draws a picture from a point toward another; `fov` is the vertical field of view (degrees) */
  foto(eye: Vec3, target: Vec3, fov?: number): void;
}

/** Fetches the pictures that a race would have: of the sky, and of the woods. */
export async function prepare(query: URLSearchParams, theme = 'dag'): Promise<void> {
  keuze.kwaliteit = (query.get('kwaliteit') ?? 'hoog') as QualityLevel;
  await Promise.all([fetchSky(query.get('theme') ?? theme, true), fetchTreePicture()]);
}

let setUp = false;

/**
 * The game's own Engine with a light theme and an empty race group, at the quality of the query
 * ("kwaliteit", default "hoog") and the theme of the query ("theme", default "dag").
 */
export function podium(query: URLSearchParams, theme?: string): Podium {
  if (!setUp) setUpChains();
  setUp = true;
  keuze.kwaliteit = (query.get('kwaliteit') ?? 'hoog') as QualityLevel;
  const { gl } = takePage();
  const engine = makeEngine(gl, buildSkyMesh);
  engine.setTheme(themeFor(query.get('theme') ?? theme ?? 'dag'));
  const groep = engine.clearRace();
  return {
    engine,
    groep,
    foto(eye, target, fov = 62) {
      engine.resize(gl.clientWidth, gl.clientHeight, devicePixelRatio);
      engine.camera.fov = fov;
      engine.camera.position.set(...eye);
      engine.camera.lookAt(...target);
      engine.camera.updateProjectionMatrix();
      engine.followShadow(target);
      engine.render();
    },
  };
}

/** A plain floor for things that stand alone. */
export function layFloor(
  p: Podium,
  colour: THREE.ColorRepresentation = '#8d9299',
  size = 200,
): void {
  const m = new THREE.Mesh(
    new THREE.PlaneGeometry(size, size),
    new THREE.MeshStandardMaterial({ color: colour, roughness: 0.95 }),
  );
  m.rotation.x = -Math.PI / 2;
  m.receiveShadow = true;
  p.groep.add(m);
}

/**
 * A picture along a track. Query: at (m from the start line), hoogte (m above the road), naast (m to
 * the left), draai (degrees to the right), neer (degrees down), fov.
 */
export function aim(p: Podium, path: TrackPath, query: URLSearchParams): void {
  const figure = (name: string, fallback: number) => Number(query.get(name) ?? fallback);
  const s = sampleAt(path, figure('at', 0));
  const beside = figure('naast', 0);
  const a = s.heading + (figure('draai', 0) * Math.PI) / 180;
  const down = (figure('neer', 2) * Math.PI) / 180;
  const eye: Vec3 = [
    s.x + s.right[0] * beside,
    s.y + figure('hoogte', 1.4),
    s.z + s.right[2] * beside,
  ];
  const far = 20 * Math.cos(down);
  p.foto(
    eye,
    [eye[0] + far * Math.cos(a), eye[1] - 20 * Math.sin(down), eye[2] + far * Math.sin(a)],
    figure('fov', 62),
  );
}
