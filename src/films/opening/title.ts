/** The words that slam into the sky of the opening film, on a board that sways a little. */
import * as THREE from 'three';
import { __t } from '../../core/base/text';
import { filmTekst3D, type Lettering } from '../lettering';
import { mirrored } from './glows';

const FAMILY = '"Plus Jakarta Sans", Arial, sans-serif';
const BOARD = new THREE.Vector3(0, 6.2, -26);
/** From the middle to the outer edges of the letters (m). */
const HALF_WIDTH = 9.6;
/** How far the camera is from the board when it is closest (m). */
const CLOSEST = 17;

interface Word {
  text: () => string;
  font: string;
  size: readonly [width: number, height: number];
  front: readonly string[];
  side: string;
  layers: number;
  place: readonly [x: number, y: number, z: number];
  /** when it slams in (film seconds), and how many times too large it is then */
  at: number;
  from: number;
}

/** From the first to the last. */
const WORDS: readonly Word[] = [
  {
    text: () => __t('MADE BY'),
    font: `800 92px ${FAMILY}`,
    size: [8, 2],
    front: ['#ffffff', '#cbd5e1'],
    side: '#8090b0',
    layers: 8,
    place: [0, 3.1, 0],
    at: 5.8,
    from: 0.6,
  },
  {
    text: () => 'Mervald',
    font: `900 186px ${FAMILY}`,
    size: [16, 4],
    front: ['#ffffff', '#ffd2a8', '#ff7a1a', '#c84a00'],
    side: '#ff6a10',
    layers: 22,
    place: [-1.6, 0.7, 0],
    at: 6.1,
    from: 1.8,
  },
  {
    text: () => 'GT',
    font: `italic 900 216px ${FAMILY}`,
    size: [12, 3],
    front: ['#ffffff', '#f1f5f9', '#9aa6b8', '#e2e8f0', '#64748b'],
    side: '#2a3550',
    layers: 26,
    place: [7.4, 0.75, 0.25],
    at: 7,
    from: 3.2,
  },
  {
    text: () => 'RACE  ·  TUNE  ·  WIN',
    font: `800 76px ${FAMILY}`,
    size: [10, 2.5],
    front: ['#ffd2a8', '#ff7a1a'],
    side: '#7a2a00',
    layers: 6,
    place: [0, -2.1, 0],
    at: 10.4,
    from: 1.6,
  },
];

export interface OpeningTitle {
  step: (t: number) => void;
  /** lets all of it fit into what a camera sees */
  fit: (eye: THREE.PerspectiveCamera) => void;
  /** a place on the board in the world */
  onBoard: (x: number, y: number, into: THREE.Vector3) => THREE.Vector3;
}

/** Rushes in, swells once more and stands; a light runs over it. */
function slam({ group, setAlpha, sweep, glow }: Lettering, since: number, from: number): void {
  setAlpha(since < 0 ? 0 : 1);
  if (since < 0) return;
  const rest = 1 - Math.min(1, since / 0.35);
  const swell = Math.max(0, 0.06 * Math.sin(18 * since) * Math.exp(-6 * since));
  group.scale.setScalar((1 + (from - 1) * rest ** 3) * (1 + swell));
  sweep(-0.3 + 1.1 * (since - 0.15));
  glow(Math.min(0.6, 1.5 * since));
}

export function makeTitle(scene: THREE.Scene): OpeningTitle {
  const board = new THREE.Group();
  board.position.copy(BOARD);
  const look = { solid: true, halo: true, fine: 2 };
  const words = WORDS.map(({ text, font, size: [w, h], front, side, layers, place, at, from }) => {
    const lettering = filmTekst3D(text(), font, w, h, front, side, layers, look);
    lettering.group.position.set(...place);
    board.add(lettering.group);
    return { lettering, at, from };
  });
  scene.add(mirrored(board));
  return {
    step: (t) => {
      for (const { lettering, at, from } of words) slam(lettering, t - at, from);
      board.rotation.y = -0.18 + 0.06 * Math.sin(0.5 * t);
    },
    fit: (eye) => {
      const seen = CLOSEST * Math.tan((eye.fov * Math.PI) / 360) * eye.aspect;
      board.scale.setScalar(Math.min(1, seen / HALF_WIDTH));
      board.updateMatrixWorld();
    },
    onBoard: (x, y, into) => board.localToWorld(into.set(x, y, 0.3)),
  };
}
