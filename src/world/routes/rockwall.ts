/** The rock that a coast road was cut into: a wall on its landward side, wherever the sea lies far below. */
import * as THREE from 'three';
import { mulc, smooth01, type Vec3 } from '../../core/base/math';
import { hash2, vnoise } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { leegMesh, type MeshData, push3, vlakNrm } from '../../core/shapes/mesh';
import { PBR_TEX, pbrKaarten } from '../../track/land/groundmaps';
import { natuurMat } from '../../track/land/groundmaterials';
import { WORLD_PLACE, withPieces, withWorldPlace } from '../../track/land/groundshader';
import { STEP } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import { beside } from '../base/beside';
import { screenColour } from '../base/shapes';
import type { Build, World } from '../base/types';

/** Where water this far from the middle of the road makes a coast, and how far below the road it lies (m). */
const OUT = 70;
const ABOVE_SEA = 8;
/** Bends are left to the spectators (rad per sample). */
const BEND = 0.045;
/** It rises over so many samples at its ends: who comes toward a steeper one sees a lone spire. */
const RISE = 13;
/** Lowest and highest crest above the road (m). */
const CREST = [4, 13] as const;

/** Its outline from the foot over the crest to its back: from the middle of the road (m), share of the height. */
const OUTLINE = [
  [17.2, 0],
  [17.6, 0.2],
  [18.6, 0.27],
  [18.9, 0.5],
  [20, 0.58],
  [20.4, 0.84],
  [21.8, 0.95],
  [25, 1],
  [30, 0],
] as const;
/** Buttresses stand out by up to so much, corners by so much more or less (m). */
const BUTTRESS = 2.6;
const ROUGH = 0.9;
/** Its corners are so far apart along the road (m). */
const PIECE = 2;
/** The ground it takes: a circle around its crest (m). */
const ROOM = { off: 23, radius: 6.5 };

/** From the foot up; grass grows on the ledges and on the crest. */
const ROCK = [
  '#8b7d70',
  '#9d8f7f',
  '#7d7065',
  '#a3937f',
  '#84776b',
  '#9a8b7a',
  '#75823f',
  '#80705f',
].map(screenColour);

/** How dark the clefts are, how far apart they lie, and how far the ledges between them (m). */
const CLEFTS = { dark: 0.5, apart: 4, high: 2.2 } as const;

/**
 * Worn rock in place of facets: colours run into each other where those meet, their edges are rounded,
 * and clefts and ledges lie in the shade.
 */
function weather(m: MeshData): void {
  const corners = new Map<string, number[]>();
  for (let k = 0; k < m.p.length; k += 3) {
    const key = m.p
      .slice(k, k + 3)
      .map((v) => v.toFixed(2))
      .join();
    const same = corners.get(key);
    if (same) same.push(k);
    else corners.set(key, [k]);
  }
  for (const same of corners.values()) {
    const [x, y, z] = m.p.slice(same[0], same[0] + 3);
    const cleft = vnoise((x + z) / CLEFTS.apart, (x - z) / CLEFTS.apart, 21);
    const ledge = vnoise((x + z) / 15, y / CLEFTS.high, 22);
    const light = CLEFTS.dark + (1.6 - CLEFTS.dark) * (0.5 * cleft + 0.5 * ledge);
    for (const axis of [0, 1, 2]) {
      const mean = (values: number[]): number =>
        same.reduce((sum, k) => sum + values[k + axis], 0) / same.length;
      const [colour, normal] = [mean(m.c), mean(m.n)];
      for (const k of same) {
        m.c[k + axis] = colour * light;
        m.n[k + axis] = (m.n[k + axis] + normal) / 2;
      }
    }
  }
}

const STONE = /* glsl */ `
{
  vec3 w = pow(abs(normalize(vWNormaal)), vec3(4.0));
  vec3 p = vPlek / 7.0;
  vec3 stone = texture2D(uStone, p.zy).rgb * w.x + texture2D(uStone, p.xy).rgb * w.z +
    texture2D(uStone, p.xz).rgb * w.y;
  stone /= (w.x + w.y + w.z) * uMean;
  diffuseColor.rgb *= stone * stone;
}
`;

/** The picture of rock alone, for the level whose ground has none. */
function plainRock(): THREE.Material {
  const mat = new THREE.MeshLambertMaterial({ vertexColors: true });
  const uniforms = {
    uStone: { value: pbrKaarten().rotsk },
    uMean: { value: new THREE.Vector3(...PBR_TEX.rots.gem) },
  };
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = withWorldPlace(s.vertexShader);
    s.fragmentShader = withPieces(s.fragmentShader, {
      common: `${WORLD_PLACE}\nuniform sampler2D uStone;\nuniform vec3 uMean;`,
      color_fragment: STONE,
    });
  };
  mat.customProgramCacheKey = () => 'plain rock';
  return mat;
}

/** On "laag" the colours of its corners are all there is. */
const rockMaterial = (): THREE.Material | undefined =>
  natuurMat('rots') ?? (kwaliteit() === 'laag' ? undefined : plainRock());

export function rockWall(w: World): Build | undefined {
  const { path, L, room, floor, engine, groep } = w;
  const { samples } = path;
  const sea = L.zeeNiveau;
  if (sea === null) return undefined;
  const builds: Build[] = [];
  for (const side of [1, -1] as const) {
    const stands = samples.map(({ y, turn }, i) => {
      const coast = beside(w, STEP * i, side === 1 ? -1 : 1, OUT, '+z');
      return (
        y - sea > ABOVE_SEA &&
        Math.abs(turn) < BEND &&
        L.hoogte(coast.x, coast.z).y < sea &&
        room.isFree(beside(w, STEP * i, side, ROOM.off, '+z'), ROOM.radius)
      );
    });
    /** Height above the road at sample i; 0 where there is none. */
    const heights = stands.map((_, i) => {
      let run = 0;
      const at = (k: number) => stands[(k + samples.length) % samples.length];
      while (run < RISE && at(i - run) && at(i + run)) run++;
      const crest = CREST[0] + (CREST[1] - CREST[0]) * vnoise(i / 7, side, 5);
      return crest * smooth01(0, RISE, run);
    });
    heights.forEach((h, i) => {
      if (h > 0) room.claim(beside(w, STEP * i, side, ROOM.off, '+z'), ROOM.radius);
    });
    builds.push(() => {
      const m = leegMesh();
      const heightAt = (nr: number): number => {
        const along = (nr * PIECE) / STEP;
        const i = Math.floor(along) % samples.length;
        return heights[i] + (heights[(i + 1) % samples.length] - heights[i]) * (along % 1);
      };
      const buttress = (nr: number): number => vnoise(nr / 5, side, 8);
      const corner = (nr: number, k: number): Vec3 => {
        const d = nr * PIECE;
        const height = heightAt(nr);
        const [off, share] = OUTLINE[k];
        const out = k < OUTLINE.length - 1 ? BUTTRESS * buttress(nr) : 0;
        const { x, z } = beside(w, d, side, off + out + ROUGH * (hash2(nr, k, 11) - 0.5), '+z');
        const road = sampleAt(path, d).y;
        const ground = Math.min(floor(x, z), road) - 1.2;
        if (height === 0) return [x, ground, z];
        const jagged = 0.75 + 0.3 * vnoise(nr / 2.2, k / 3, 4) + 0.12 * hash2(nr, k, 12);
        return [x, ground + (road + height * jagged - ground) * share, z];
      };
      for (let nr = 0; nr < (STEP * samples.length) / PIECE; nr++) {
        if (heightAt(nr) + heightAt(nr + 1) === 0) continue;
        // Clefts lie in the shade.
        const light = 1.12 - 0.4 * buttress(nr);
        for (let k = 0; k < OUTLINE.length - 1; k++) {
          const [a, b] = [corner(nr, k), corner(nr + 1, k)];
          const [c, d] = [corner(nr + 1, k + 1), corner(nr, k + 1)];
          const shade = (row: number) => mulc(ROCK[k], light * (0.84 + 0.3 * hash2(nr, row, 3)));
          // All faces turn the same way, also where a ledge hangs over.
          push3(m, a, b, c, mulc(vlakNrm(a, b, c), side), shade(k));
          push3(m, a, c, d, mulc(vlakNrm(a, c, d), side), shade(k + 9));
        }
      }
      weather(m);
      if (m.i.length > 0) groep.add(engine.mesh(m, rockMaterial()));
    });
  }
  return () => {
    for (const build of builds) build();
  };
}
