/** The two sector gates of a lap, in the style of their circuit. */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { __t } from '../../core/base/text';
import { sampleAt } from '../../track/model/path';
import { RAIL } from '../../track/model/roadtables';
import { sectorGates } from '../../track/road/sectorgates';
import { screenColour } from '../base/shapes';
import type { Build, World } from '../base/types';
import { FOOT, standGate } from './gate';
import { gateStyle } from './styles';

/** The posts stand behind the guardrail with their whole feet; the bridge is so high (m). */
const HALF = RAIL + 1.3;
const HIGH = 7.2;
/** Radius of the ground that a post takes (m). */
const ROOM = 1.9;
/** Letters of a circuit's name that fit on the board. */
const NAME = 18;

/** What a wet road mirrors: lights across the gate, as shares of its half width and height. */
const MIRRORED = [
  [-1, 0.5],
  [-0.6, 1.25],
  [-0.2, 1.25],
  [0.2, 1.25],
  [0.6, 1.25],
  [1, 0.5],
] as const;
/** Half a streak of light (m), and its share of the gate's colour. */
const STREAK = 1.1;
const SHARE = 0.25;

export function gk222Sectoren({ groep, path, def, floor, room, L }: World): Build {
  const gates = sectorGates(path, def).map(({ sector, d }) => {
    const s = sampleAt(path, d);
    const [x, , z] = s.right;
    const posts = [-1, 1].map((k) => ({ x: s.x + x * k * HALF, z: s.z + z * k * HALF }));
    for (const post of posts) room.claim(post, ROOM);
    return { sector, s, posts };
  });
  return () => {
    for (const { sector, s, posts } of gates) {
      const place = new THREE.Matrix4().makeRotationY(Math.PI / 2 - s.heading);
      place.setPosition(s.x, s.y, s.z);
      // Beside a wall part of a foot stands on the ground far below.
      const [right, left] = posts.map(({ x, z }) => {
        const corners = [-FOOT, 0, FOOT].flatMap((u) =>
          [-FOOT, 0, FOOT].map((v) => [x + u, z + v]),
        );
        return Math.min(...corners.map(([a, b]) => floor(a, b))) - s.y - 0.6;
      });
      const options = {
        ...gateStyle(def.id),
        half: HALF,
        hoog: HIGH,
        boog: false,
        tekst: `${__t('SECTOR')} ${sector}`,
        sub: __t(def.naam ?? '')
          .toUpperCase()
          .slice(0, NAME),
        voet: [right, left] as const,
      };
      groep.add(standGate({ sector }, options, place));
      const kleur = mulc(screenColour(options.k1), SHARE);
      const lamps = MIRRORED.map(([across, up]) => ({
        plek: [
          s.x + s.right[0] * across * HALF,
          s.y + up * HIGH,
          s.z + s.right[2] * across * HALF,
        ] as Vec3,
        voet: s.y,
        kleur,
        half: STREAK,
      }));
      L.lampen = [...(L.lampen ?? []), ...lamps];
    }
  };
}
