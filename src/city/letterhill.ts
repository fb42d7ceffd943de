/** The dry hills of Los Angeles, with the game's name in white letters: ahead of the first straight. */
import * as THREE from 'three';
import { canvasTex } from '../core/canvas';
import { mixc, type Vec3 } from '../core/math';
import { hillShape } from './hillshape';
import { Stad2Mesh } from './mesh';
import { LETTER_HILL, letterHillSpot } from './sights';
import type { CityWorld } from './site';

const SHRUB: Vec3 = [0.04, 0.045, 0.02];
const DRY: Vec3 = [0.11, 0.075, 0.035];
const EARTH: Vec3 = [0.08, 0.05, 0.03];
/** How much of the haze lies over the hills. */
const HAZE = 0.08;

const TITLE = 'GRIMMOX KORVEL';
/** Width and height of a letter, their distance, and how far before the crest they stand (m). */
const LETTER = { wide: 30, high: 46, apart: 31, before: 120 };

const letters = (): THREE.Texture =>
  canvasTex(1024, 100, (ctx) => {
    ctx.fillStyle = '#fff';
    ctx.font = "900 88px 'Arial Black', Arial, sans-serif";
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    // They never stood quite in a row.
    [...TITLE].forEach((letter, k) => {
      const x = (1024 * (k + 0.5)) / TITLE.length;
      ctx.fillText(letter, x, 52 + 5 * Math.sin(1.7 * k), 70);
    });
  });

export function letterHill({ site, groep, theme }: CityWorld): void {
  const [x, z] = letterHillSpot(site);
  const y = site.ground(x, z) - 6;
  const hazy = (c: Vec3): Vec3 => mixc(c, theme.fogCol, HAZE);
  const { deep, wide, high } = LETTER_HILL;
  const mat = new THREE.MeshLambertMaterial({ vertexColors: true, fog: false });
  const hills = [
    [31, 0, 1],
    [37, 620, 0.8],
    [41, -640, 0.85],
  ].map(([seed, along, size]) => {
    const hill = new THREE.Mesh(
      hillShape(100, 1, seed, [hazy(SHRUB), hazy(DRY), hazy(EARTH)]),
      mat,
    );
    hill.scale.set(deep / 100, high / 100, wide / 100).multiplyScalar(size);
    hill.position.set(x + 60 * (1 - size), y, z + along);
    hill.updateMatrixWorld();
    return hill;
  });
  groep.add(...hills);

  // Each letter has its foot on the slope; they look back along the road.
  const down = new THREE.Raycaster();
  const sign = new Stad2Mesh();
  const n = TITLE.length;
  const px = x - LETTER.before;
  for (let k = 0; k < n; k++) {
    if (TITLE[k] === ' ') continue;
    const pz = z + (k - (n - 1) / 2) * LETTER.apart;
    down.set(new THREE.Vector3(px, 999, pz), new THREE.Vector3(0, -1, 0));
    const foot = (down.intersectObjects(hills)[0]?.point.y ?? y + high) - 1;
    const [z0, z1] = [pz - LETTER.wide / 2, pz + LETTER.wide / 2];
    const [u0, u1] = [k / n, (k + 1) / n];
    sign.quad(
      [px, foot, z0],
      [px, foot, z1],
      [px, foot + LETTER.high, z1],
      [px, foot + LETTER.high, z0],
      [-1, 0, 0],
      [
        [u0, 0],
        [u1, 0],
        [u1, 1],
        [u0, 1],
      ],
      [1, 1, 1],
    );
  }
  groep.add(
    new THREE.Mesh(
      sign.geo(),
      new THREE.MeshBasicMaterial({
        map: letters(),
        color: new THREE.Color(...hazy(site.night ? [0.6, 0.6, 0.66] : [1.15, 1.1, 1.05])),
        alphaTest: 0.5,
        fog: false,
      }),
    ),
  );
}
