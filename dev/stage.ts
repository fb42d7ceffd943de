import * as THREE from 'three';
import { type Engine, maakEngine } from '../src/core/engine';
import type { Vec3 } from '../src/core/math';
import { neemPagina } from '../src/core/page';
import { keuze, type QualityLevel } from '../src/core/settings';
import { legTrackLagen } from '../src/layers/track';
import { buildSkyMesh } from '../src/track/sky';
import { themeFor } from '../src/track/themes';

export interface Podium {
  engine: Engine;
  /** put things here */
  groep: THREE.Group;
  /** draws a picture from a point toward another; `fov` is the vertical field of view (degrees) */
  foto(oog: Vec3, doel: Vec3, fov?: number): void;
}

let lagen = false;

/**
 * The game's own Engine with a light theme and an empty race group, at the quality of the query
 * ("kwaliteit", default "hoog") and the theme of the query ("theme", default "dag").
 */
export function podium(vraag: URLSearchParams, thema?: string): Podium {
  if (!lagen) legTrackLagen();
  lagen = true;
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
