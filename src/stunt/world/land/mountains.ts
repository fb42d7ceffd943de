/** The mountains around the land of a stunt track: a ring of ridges that stands out of the haze. */
import * as THREE from 'three';
import { clamp } from '../../../core/base/math';
import { fbm } from '../../../core/base/noise';
import { kwaliteit } from '../../../core/base/quality';
import { withPieces, withWorldPlace } from '../../../track/land/groundshader';
import type { StuntTrack } from '../../types';
import { foto } from '../surfaces/photos';
import { CLIFF } from './landmesh';
import { type Land, ruis, s3Pow } from './lands';
import type { StuntTerrain } from './terrain';

/** How far the ring lies within the land's edge, beyond the outermost road, and its width (m). */
const RING = { inside: 40, beyond: 90, width: 1300 };
/** Size of the rock's picture (m). */
const TILE = 60;
/** Most that the haze takes of a mountain; its foot is lost in it. */
const HAZE = 0.62;

/** On the clearest day so much air lies before those that stand farthest off, from near to far (m). */
const AIR = { share: 0.65, near: 200, far: 1400 };

/** Height of the mountains at a place (m). */
function ridge(land: Land, x: number, z: number): [height: number, detail: number] {
  const q1 = 1 - Math.abs(ruis(0.35 * x, 0.35 * z));
  const q2 = 1 - Math.abs(ruis(0.9 * x + 50, 0.9 * z));
  const steps = land.photo === 'zand';
  const broken = 46 * (fbm(x / 130, z / 130, 7, 3) - 0.5);
  const high = steps
    ? (Math.round(3 * q1) / 3) * 110 + 20 * q2
    : s3Pow(q1, 2.2) * 200 + 45 * q2 + broken;
  return [high, q2];
}

/** The round land within the mountains: its middle, and how far it reaches (m). */
export function withinMountains(
  { pts }: StuntTrack,
  t: StuntTerrain,
): { cx: number; cz: number; from: number } {
  const cx = t.x0 + ((t.nx - 1) * t.cel) / 2;
  const cz = t.z0 + ((t.nz - 1) * t.cel) / 2;
  const road = pts.reduce((far, { p }) => Math.max(far, Math.hypot(p[0] - cx, p[2] - cz)), 0);
  const from = Math.max((Math.max(t.nx, t.nz) * t.cel) / 2 - RING.inside, road + RING.beyond);
  return { cx, cz, from };
}

export function mountainRing(land: Land, track: StuntTrack, t: StuntTerrain): THREE.Mesh {
  const fine = kwaliteit() !== 'laag';
  const rings = fine ? 34 : 17;
  const around = fine ? 200 : 100;
  const { cx, cz, from } = withinMountains(track, t);
  const places: number[] = [];
  const colours: number[] = [];
  const index: number[] = [];
  for (let k = 0; k <= rings; k++)
    for (let j = 0; j <= around; j++) {
      const a = (2 * Math.PI * j) / around;
      const radius = from + RING.width * (k / rings) ** 1.3;
      const x = cx + radius * Math.cos(a);
      const z = cz + radius * Math.sin(a);
      const [high, detail] = ridge(land, x, z);
      const edge = Math.min(1, (k * 34) / rings / 6);
      const y = high * edge * (0.775 + 0.225 * Math.sin(3 * a + (0.2 * k * 34) / rings)) + 6;
      // The first ring lies in the ground.
      places.push(x, k ? y - 2 : -8, z);
      const snow = land.snow ? clamp((y - land.snow) / 40, 0, 1) : 0;
      const light = 0.8 + 0.25 * detail;
      const white = [1.8, 1.85, 1.95];
      colours.push(...land.mountain.map((c, n) => (c * (1 - snow) + white[n] * snow) * light));
      if (!k || !j) continue;
      const d = k * (around + 1) + j;
      const c = d - around - 1;
      index.push(c - 1, c, d, c - 1, d, d - 1);
    }
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  g.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  g.setIndex(index);
  g.computeVertexNormals();
  const m = new THREE.MeshLambertMaterial({
    map: foto(land.photo === 'zand' ? 'zand' : 'rots'),
    vertexColors: true,
    side: THREE.DoubleSide,
  });
  m.onBeforeCompile = (shader) => {
    shader.vertexShader = withWorldPlace(shader.vertexShader);
    shader.fragmentShader = withPieces(shader.fragmentShader, { common: CLIFF })
      .replace('#include <map_fragment>', `diffuseColor.rgb *= klip(map, ${TILE.toFixed(1)});`)
      .replace(
        '#include <fog_fragment>',
        /* glsl */ `
        float nevel = smoothstep(fogNear, fogFar, vFogDepth);
        nevel = max(nevel, ${AIR.share.toFixed(2)} *
          smoothstep(${AIR.near.toFixed(1)}, ${AIR.far.toFixed(1)}, vFogDepth));
        nevel *= mix(1.0, ${HAZE.toFixed(2)}, smoothstep(15.0, 130.0, vPlek.y));
        gl_FragColor.rgb = mix(gl_FragColor.rgb, fogColor, nevel);`,
      );
  };
  m.customProgramCacheKey = () => 'stunt mountains';
  return new THREE.Mesh(g, m);
}
