/** Fire, steam and ice: what one sees around the circuit in the north. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { Sculpture } from '../base/sculpture';
import type { Build, World } from '../base/types';
import { longship, volcano } from './buildings';
import { placeCloud } from './clouds';
import type { FestivalGround, FestivalSpot } from './ground';

/**
 * Makes a circuit's northern sights by name. Each maker looks for its spots at once and leaves the
 * modelling to the Build that it returns. Without a spot the volcano and the ship give undefined,
 * while the icebergs and geysers drop failed tries and build with what is left, even if that is
 * nothing. Smoke and steam go to placeCloud; only the ship adds a function to decorAnim, which
 * poses it from the time t.
 */
type PlaceClear = (w: World, shape: Sculpture, spot: FestivalSpot) => THREE.Group;

export const icelandSights = (
  placeClear: PlaceClear,
): Record<string, (g: FestivalGround) => Build | undefined> => ({
  volcano({ w, far }) {
    const spot = far(330, 80);
    return (
      spot &&
      (() => {
        placeClear(w, volcano(), spot);
        const at = [{ ...spot, y: spot.y + 225 }];
        placeCloud(w.groep, 'volcano', {
          at,
          colours: ['#a89c96'],
          count: 300,
          size: 90,
          opacity: 0.8,
        });
      })
    );
  },

  longship({ w, afloat }) {
    const spot = afloat(60, 26);
    return (
      spot &&
      (() => {
        // One sees its side and its sail.
        const ship = longship().place(w.engine, w.groep, {
          ...spot,
          rot: spot.rot + 0.7,
          scale: 1.6,
        });
        // The ship bobs 0.3 around a point 1.2 under the spot's height, so its origin stays 0.9 to
        // 1.5 below it.
        decorAnim.push(function sail(t) {
          ship.position.y = spot.y - 1.2 + 0.3 * Math.sin(1.1 * t);
          ship.rotation.x = 0.04 * Math.sin(0.8 * t);
        });
      })
    );
  },

  icebergs({ w: { engine, groep }, r, afloat }) {
    const spots = Array.from({ length: 9 }, () => afloat(70, 20)).filter((s) => s !== undefined);
    return () => {
      for (const spot of spots) {
        const ice = new Sculpture();
        const size = [11 + 12 * r(), 10 + 16 * r(), 11 + 12 * r()] as const;
        ice.add(new THREE.IcosahedronGeometry(1), '#d9eef8', [0, 0, 0], { size: [...size] });
        // Placed and scaled by the berg's own size, so this lump sits at the same place on a small
        // berg as on a large one.
        ice.add(new THREE.DodecahedronGeometry(0.6), '#f4fbff', [0.4 * size[0], 0.3 * size[1], 0], {
          size: [...size],
        });
        ice.place(engine, groep, { ...spot, rot: 6 * r() });
      }
    };
  },

  geysers({ w: { engine, groep }, near }) {
    const spots = Array.from({ length: 5 }, () => near(36, 90, 9)).filter((s) => s !== undefined);
    return () => {
      const pool = new Sculpture();
      pool.add(new THREE.CylinderGeometry(7, 8.5, 1.4, 18), '#b9a58a');
      // The stone's top lies at 0.7 and the water's at 0.77, so the two faces don't coincide and
      // flicker.
      pool.add(new THREE.CylinderGeometry(6, 6, 0.1, 18), '#5fc3d6', [0, 0.72, 0]);
      for (const spot of spots) pool.place(engine, groep, spot);
      placeCloud(groep, 'geyser', {
        at: spots,
        colours: ['#ffffff'],
        count: 90,
        size: 11,
        opacity: 0.7,
      });
    };
  },
});
