/** Which models stand in a world, and how. */
import { expect } from 'vitest';
import { MODEL_INDEX } from '../../../src/data/models';
import type { Check } from './check';

/** Whether a circuit lies in a desert with cacti. */
const CACTI: Readonly<Record<string, boolean>> = {
  'w-mexico': true,
  duin: true,
  'gp-zandvoort': false,
  'gp-monza': false,
};

/** Of these models so many stand along a circuit that some could stand in others. */
const CLOSE: Readonly<Record<string, string>> = { nurburgring: 'c_', 'gp-monaco': 'k_' };

export const MODELS: readonly Check[] = [
  {
    name: 'has cacti in the desert, and only there',
    level: 'hoog',
    of: Object.keys(CACTI),
    look({ common, def }) {
      const cacti = common.models.some(({ key }) => key.startsWith('k_cactus'));
      expect(cacti).toBe(CACTI[def.id]);
    },
  },
  {
    name: 'has room for side streets between its houses',
    level: 'hoog',
    of: ['nacht'],
    look({ common }) {
      const hydrants = common.models.filter(({ key }) => key === 'ph_fire_hydrant');
      expect(hydrants.length).toBeGreaterThan(7);
    },
  },
  {
    name: 'has no house in the air or on a steep slope',
    level: 'hoog',
    of: ['w-mexico', 'berg'],
    look({ common, floor }) {
      const houses = common.models.filter(({ key }) => /^(k_)?huis|^kerk/.test(key));
      expect(houses.length).toBeGreaterThan(4);
      expect(houses.filter(({ x, y, z }) => y > floor(x, z) + 0.3)).toEqual([]);
      // How deep a house stands in the hill behind it (m).
      const buried = houses.map(({ key, x, y, z, scale }) => {
        const [wide, , deep] = MODEL_INDEX.get(key)?.maat ?? [];
        const side = Math.min(wide, deep) * scale;
        return Math.max(...[-side, side].flatMap((a) => [floor(x + a, z), floor(x, z + a)])) - y;
      });
      expect(Math.max(...buried)).toBeLessThan(4.5);
    },
  },
  {
    name: 'has models that stand free of each other',
    level: 'hoog',
    of: Object.keys(CLOSE),
    look({ common, def }) {
      const boxes = common.models
        .filter(({ key }) => key.startsWith(CLOSE[def.id]))
        .map(({ key, x, z, rot = 0, scale }) => {
          const [wide, , deep] = MODEL_INDEX.get(key)?.maat ?? [];
          const axes = [
            [Math.cos(rot) * wide * scale, -Math.sin(rot) * wide * scale],
            [Math.sin(rot) * deep * scale, Math.cos(rot) * deep * scale],
          ];
          return { key, x, z, axes };
        });
      const apart = (a: (typeof boxes)[0], b: (typeof boxes)[0]): boolean =>
        [...a.axes, ...b.axes].some(([x, z]) => {
          const along = ([u, v]: number[]) => Math.abs(u * x + v * z);
          const reach = [...a.axes, ...b.axes].reduce((sum, axis) => sum + along(axis), 0);
          return along([a.x - b.x, a.z - b.z]) > 0.9 * reach;
        });
      const inside = boxes.flatMap((a, i) => boxes.slice(i + 1).filter((b) => !apart(a, b)));
      expect(boxes.length).toBeGreaterThan(40);
      expect(inside.length).toBeLessThan(3);
    },
  },
];
