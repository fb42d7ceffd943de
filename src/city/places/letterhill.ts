/** The dry hills of Los Angeles, with the game's name in white letters: ahead of the first straight. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { canvasTex } from '../../core/shapes/canvas';
import { HEAVY } from '../../core/shapes/lettering';
import { LETTER_HILL, letterHillSpot } from '../base/farsights';
import { Stad2Mesh } from '../base/mesh';
import type { CityWorld } from '../base/site';
import { hillShape } from './hillshape';

/** The name of the hill that bears the letters. */
export const LETTERED = 'letter hill';

/** As one sees them through the haze of the evening, their slopes in the shade. */
const SHRUB: Vec3 = [0.065, 0.042, 0.042];
const DRY: Vec3 = [0.31, 0.15, 0.09];
const EARTH: Vec3 = [0.17, 0.08, 0.065];
/** How much darker they are at night. */
const DARK = 0.15;

/** Valleys that rain has cut into the slopes: how many around a hill. */
const VALLEYS = 70;
/** What the picture of the slopes takes of their light, on average. */
const SHADED = 0.76;

/** The letters, at night and until then. */
const NIGHT: Vec3 = [0.6, 0.6, 0.66];
const WHITE: Vec3 = [1.12, 1.08, 1.02];

/** One above the other, each so far before the crest (m). */
const ROWS = [
  { text: 'GRIMMOX', before: 258 },
  { text: 'KORVEL', before: 286 },
] as const;
const TITLE = ROWS.map(({ text }) => text).join('');
/** Width and height of a letter, and their distance (m). */
const LETTER = { wide: 28, high: 36, apart: 28.5 };

const letters = (): THREE.Texture =>
  canvasTex(1024, 100, (ctx) => {
    ctx.fillStyle = '#fff';
    ctx.font = `92px ${HEAVY}`;
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    // They never stood quite in a row.
    [...TITLE].forEach((letter, k) => {
      const x = (1024 * (k + 0.5)) / TITLE.length;
      ctx.fillText(letter, x, 52 + 5 * Math.sin(1.7 * k), 70);
    });
  });

/**
 * Valleys down the slopes, and scrub between which the dry ground shows. The low sun stands on the right of
 * who looks at them; the picture goes once around a hill.
 */
const slopes = (): THREE.Texture => {
  const tex = canvasTex(1024, 256, (ctx, w, h) => {
    const r = rng(77);
    ctx.fillStyle = '#d6d2cf';
    ctx.fillRect(0, 0, w, h);
    ctx.lineCap = ctx.lineJoin = 'round';
    for (let k = 0; k < VALLEYS; k++) {
      let x = ((k + 0.7 * r()) * w) / VALLEYS;
      const way: [number, number][] = [];
      for (let y = 30 + 90 * r() ** 2; y < h + 12; y += 12) way.push([(x += 13 * (r() - 0.5)), y]);
      const wide = 4 + 5 * r();
      // Each side in two strokes, so that it has no edge.
      for (const [aside, width, colour] of [
        [-1, 2.4, 'rgba(255,240,224,0.13)'],
        [-0.8, 1.2, 'rgba(255,240,224,0.13)'],
        [1, 2.4, 'rgba(60,36,52,0.12)'],
        [0.8, 1.2, 'rgba(60,36,52,0.12)'],
        [0.2, 0.4, 'rgba(46,42,34,0.2)'],
      ] as const) {
        ctx.strokeStyle = colour;
        ctx.lineWidth = wide * width;
        // What leaves the picture on one side comes back on the other.
        for (const round of [-w, 0, w]) {
          ctx.beginPath();
          for (const [px, py] of way) ctx.lineTo(px + round + aside * wide, py);
          ctx.stroke();
        }
      }
    }
    for (let k = 0; k < 2600; k++) {
      ctx.fillStyle = `rgba(46,44,34,${0.1 + 0.3 * r()})`;
      const size = 0.8 + r();
      ctx.fillRect(w * r(), h * r(), size, size);
    }
  });
  tex.wrapS = THREE.RepeatWrapping;
  return tex;
};

export function letterHill({ site, groep }: CityWorld): void {
  const [x, z] = letterHillSpot(site);
  const y = site.ground(x, z) - 6;
  const { deep, wide, high } = LETTER_HILL;
  const light = new THREE.Color().setScalar((site.night ? DARK : 1) / SHADED);
  const mat = new THREE.MeshBasicMaterial({
    vertexColors: true,
    fog: false,
    color: light,
    map: slopes(),
  });
  const hills = [
    [31, 0, 1],
    [37, 620, 0.8],
    [41, -640, 0.85],
  ].map(([seed, along, size]) => {
    const hill = new THREE.Mesh(hillShape(100, 1, seed, [SHRUB, DRY, EARTH]), mat);
    hill.scale.set(deep / 100, high / 100, wide / 100).multiplyScalar(size);
    hill.position.set(x + 60 * (1 - size), y, z + along);
    hill.updateMatrixWorld();
    return hill;
  });
  hills[0].name = LETTERED;
  groep.add(...hills);

  // Each letter has its foot on the slope; they look back along the road.
  const down = new THREE.Raycaster();
  const sign = new Stad2Mesh();
  const n = TITLE.length;
  let nr = 0;
  for (const { text, before } of ROWS) {
    const px = x - before;
    for (let k = 0; k < text.length; k++, nr++) {
      const pz = z + (k - (text.length - 1) / 2) * LETTER.apart;
      down.set(new THREE.Vector3(px, 999, pz), new THREE.Vector3(0, -1, 0));
      const foot = (down.intersectObjects(hills)[0]?.point.y ?? y + high) - 1;
      const [z0, z1] = [pz - LETTER.wide / 2, pz + LETTER.wide / 2];
      const [u0, u1] = [nr / n, (nr + 1) / n];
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
  }
  groep.add(
    new THREE.Mesh(
      sign.geo(),
      new THREE.MeshBasicMaterial({
        map: letters(),
        color: new THREE.Color(...(site.night ? NIGHT : WHITE)),
        alphaTest: 0.5,
        fog: false,
      }),
    ),
  );
}
