/**
 * Everything that the items are drawn with: one set for the page, which each race takes into its
 * scene. What isn't there in a frame isn't drawn, but stays in the scene, so that the race prepares
 * its shaders with all others.
 */
import * as THREE from 'three';
import type { Engine } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { shareMaterial } from '../../core/shapes/release';
import type { RaceState } from '../../race/model/types';
import { isDusk, isNight } from '../../world/base/light';
import { muntGeoMat } from './coin';
import { Copies, fadeByLife } from './copies';
import { boxPicture, oilPicture, padPicture, scorchPicture } from './pictures';
import { auraMaterial, fireballMaterial, flameMaterial, shieldMaterial } from './shaders';
import { cubeEdges, rocketShape, softRing, spikedHub, spikeMatShape } from './shapes';
import { makeSprites } from './sprites';

/** How bright smoke is by day, at dusk and at night. */
const DAYLIGHT = { day: 1, dusk: 0.62, night: 0.34 };

/** Lies on the road, and is drawn over it. */
const onRoad = { transparent: true, depthWrite: false, polygonOffset: true } as const;

function flat(): THREE.BufferGeometry {
  return new THREE.PlaneGeometry(1, 1).rotateX(-Math.PI / 2);
}

const light = (more: THREE.MeshBasicMaterialParameters = {}): THREE.MeshBasicMaterial =>
  shareMaterial(
    new THREE.MeshBasicMaterial({
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
      side: THREE.DoubleSide,
      forceSinglePass: true,
      ...more,
    }),
  );

/** Embers: what glows is the colour of each copy, the piece itself is dark. */
function emberMaterial(): THREE.MeshStandardMaterial {
  const m = new THREE.MeshStandardMaterial({
    color: 0x3a3530,
    roughness: 0.95,
    emissive: 0xffffff,
  });
  m.onBeforeCompile = (shader) => {
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <color_fragment>', '')
      .replace('#include <emissivemap_fragment>', 'totalEmissiveRadiance *= vColor.rgb;');
  };
  m.customProgramCacheKey = () => 'item-gloed';
  return shareMaterial(m);
}

/** An exhaust flame along -z: 1 m long, its open end at the origin. */
const flameCone = (): THREE.BufferGeometry =>
  new THREE.CylinderGeometry(1, 0.03, 1, 18, 8, true).translate(0, -0.5, 0).rotateX(Math.PI / 2);

function makeStage() {
  const metals: THREE.MeshStandardMaterial[] = [];
  const metal = (roughness: number, metalness: number): THREE.MeshStandardMaterial => {
    const m = shareMaterial(
      new THREE.MeshStandardMaterial({ vertexColors: true, roughness, metalness }),
    );
    metals.push(m);
    return m;
  };
  const glass = shareMaterial(
    new THREE.MeshPhysicalMaterial({
      transparent: true,
      opacity: 0.36,
      roughness: 0.05,
      clearcoat: 1,
      iridescence: 1,
      iridescenceIOR: 1.8,
      depthWrite: false,
      envMapIntensity: 0.7,
    }),
  );
  const boxTex = canvasTex(128, 128, boxPicture);
  const inner = shareMaterial(
    new THREE.MeshStandardMaterial({
      map: boxTex,
      emissiveMap: boxTex,
      emissive: 0xffffff,
      emissiveIntensity: 0.7,
      roughness: 0.35,
    }),
  );
  const oilTex = canvasTex(256, 256, oilPicture);
  // From a car one looks along it: it would show nothing but pale sky if it mirrored more.
  const oil = fadeByLife(
    shareMaterial(
      new THREE.MeshStandardMaterial({
        map: oilTex,
        emissiveMap: oilTex,
        emissive: 0xffffff,
        emissiveIntensity: 0.2,
        roughness: 0.3,
        envMapIntensity: 0.04,
        polygonOffsetFactor: -4,
        ...onRoad,
      }),
    ),
  );
  metals.push(glass, oil);
  const scorch = fadeByLife(
    shareMaterial(
      new THREE.MeshBasicMaterial({
        map: canvasTex(128, 128, scorchPicture),
        polygonOffsetFactor: -3,
        ...onRoad,
      }),
    ),
  );
  const padTex = canvasTex(128, 256, padPicture);
  padTex.wrapT = THREE.RepeatWrapping;
  const pad = shareMaterial(
    new THREE.MeshBasicMaterial({
      map: padTex,
      opacity: 0.95,
      polygonOffsetFactor: -4,
      toneMapped: false,
      ...onRoad,
    }),
  );
  const hub = spikedHub();
  const ball = new THREE.SphereGeometry(1, 24, 16);
  const coin = muntGeoMat(0.85);
  metals.push(...coin.mats);
  const glow = shareMaterial(
    new THREE.MeshBasicMaterial({ vertexColors: true, toneMapped: false }),
  );

  const copies = {
    glas: new Copies(new THREE.BoxGeometry(1.3, 1.3, 1.3), glass, 40, 4),
    randen: new Copies(
      cubeEdges(1.3, 0.07),
      shareMaterial(new THREE.MeshBasicMaterial({ toneMapped: false })),
      40,
    ),
    binnen: new Copies(new THREE.BoxGeometry(0.78, 0.78, 0.78), inner, 40),
    raket: new Copies(rocketShape(false), metal(0.28, 0.35), 12),
    raketBlauw: new Copies(rocketShape(true), metal(0.28, 0.35), 12),
    mat: new Copies(spikeMatShape(), metal(0.35, 0.5), 16),
    olie: new Copies(flat(), oil, 24, 1),
    brand: new Copies(flat(), scorch, 24, 1),
    naaf: new Copies(hub.metal, metal(0.2, 0.9), 24),
    naafGloed: new Copies(hub.glow, glow, 24),
    schild: new Copies(ball.clone(), shieldMaterial(), 8, 5),
    aura: new Copies(ball.clone(), auraMaterial(), 8, 5),
    vuurbal: new Copies(ball.clone(), fireballMaterial(), 32, 8),
    vlam: new Copies(flameCone(), flameMaterial(), 64, 6),
    ring: new Copies(softRing(), light({ vertexColors: true }), 32, 5),
    scherf: new Copies(
      new THREE.TetrahedronGeometry(0.22),
      fadeByLife(light({ blending: THREE.NormalBlending, toneMapped: false })),
      160,
      5,
    ),
    brok: new Copies(new THREE.DodecahedronGeometry(0.22), emberMaterial(), 160),
    munt: new Copies(coin.geo, coin.mats, 220),
    pad: new Copies(flat(), pad, 40, 1),
    box: new Copies(
      new THREE.BoxGeometry(1.6, 1.6, 1.6),
      shareMaterial(new THREE.MeshBasicMaterial({ map: boxTex, toneMapped: false })),
      12,
    ),
  };
  const sprites = makeSprites();
  const group = new THREE.Group();
  group.name = 'items';
  for (const c of Object.values(copies)) group.add(c.mesh);
  group.add(sprites.mesh);
  return { group, copies, sprites, metals, padTex };
}

export type ItemStage = ReturnType<typeof makeStage>;

export let stage: ItemStage | null = null;

/** Puts the items' shapes into the scene of a new race. */
export function setItemStage(race: RaceState, e: Engine): ItemStage {
  stage ??= makeStage();
  const { theme } = race;
  const reflection = e.envRT?.texture ?? null;
  for (const m of stage.metals) m.envMap = reflection;
  stage.sprites.mesh.material.uniforms.daglicht.value = isNight(theme)
    ? DAYLIGHT.night
    : isDusk(theme)
      ? DAYLIGHT.dusk
      : DAYLIGHT.day;
  e.raceGroup.add(stage.group);
  return stage;
}
