import * as THREE from 'three';
import { type Engine, maakEngine } from '../src/core/engine';
import type { Vec3 } from '../src/core/math';
import { neemPagina } from '../src/core/page';
import { keuze, type QualityLevel } from '../src/core/settings';
import { setUpChains } from '../src/layers/chains';
import { sampleAt } from '../src/track/path';
import { buildSkyMesh } from '../src/track/sky';
import { themeFor } from '../src/track/themes';
import type { TrackPath } from '../src/track/types';

export interface Podium {
  engine: Engine;
  /** put things here */
  groep: THREE.Group;
  /** draws a picture from a point toward another; `fov` is the vertical field of view (degrees) */
  foto(oog: Vec3, doel: Vec3, fov?: number): void;
}

let setUp = false;

/**
 * The game's own Engine with a light theme and an empty race group, at the quality of the query
 * ("kwaliteit", default "hoog") and the theme of the query ("theme", default "dag").
 */
export function podium(vraag: URLSearchParams, thema?: string): Podium {
  if (!setUp) setUpChains();
  setUp = true;
  keuze.kwaliteit = (vraag.get('kwaliteit') ?? 'hoog') as QualityLevel;
  const { gl } = neemPagina();
  const engine = maakEngine(gl, buildSkyMesh);
  engine.setTheme(themeFor(vraag.get('theme') ?? thema ?? 'dag'));
  const groep = engine.clearRace();
  return {
    engine,
    groep,
    foto(oog, doel, fov = 62) {
      engine.resize(gl.clientWidth, gl.clientHeight, devicePixelRatio);
      engine.camera.fov = fov;
      engine.camera.position.set(...oog);
      engine.camera.lookAt(...doel);
      engine.camera.updateProjectionMatrix();
      engine.followShadow(doel);
      engine.render();
    },
  };
}

/** A plain floor for things that stand alone. */
export function vloer(p: Podium, kleur: THREE.ColorRepresentation = '#8d9299', maat = 200): void {
  const m = new THREE.Mesh(
    new THREE.PlaneGeometry(maat, maat),
    new THREE.MeshStandardMaterial({ color: kleur, roughness: 0.95 }),
  );
  m.rotation.x = -Math.PI / 2;
  m.receiveShadow = true;
  p.groep.add(m);
}

/**
 * A picture along a track. Query: at (m from the start line), hoogte (m above the road), naast (m to
 * the left), draai (degrees to the right), neer (degrees down), fov.
 */
export function richt(p: Podium, path: TrackPath, vraag: URLSearchParams): void {
  const getal = (naam: string, anders: number) => Number(vraag.get(naam) ?? anders);
  const s = sampleAt(path, getal('at', 0));
  const naast = getal('naast', 0);
  const a = s.heading + (getal('draai', 0) * Math.PI) / 180;
  const neer = (getal('neer', 2) * Math.PI) / 180;
  const oog: Vec3 = [
    s.x + s.right[0] * naast,
    s.y + getal('hoogte', 1.4),
    s.z + s.right[2] * naast,
  ];
  const ver = 20 * Math.cos(neer);
  p.foto(
    oog,
    [oog[0] + ver * Math.cos(a), oog[1] - 20 * Math.sin(neer), oog[2] + ver * Math.sin(a)],
    getal('fov', 62),
  );
}
