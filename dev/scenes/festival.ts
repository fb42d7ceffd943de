/*
 * Lines up festival shapes on a wide lawn, in a grid, and takes one picture of them from above.
 * Shapes are built first and placed afterwards, so one can be joined to another, as the hat on the
 * tent, before it gets its spot.
 */
import * as buildings from '../../src/world/festival/buildings';
import * as treats from '../../src/world/festival/treats';
import { layFloor, podium } from '../page/stage';

/** What circuits' festivals are known by, side by side. Query: theme. */
export default async function festival(query: URLSearchParams): Promise<void> {
  const p = podium(query);
  layFloor(p, '#5f7d3c', 900);
  const shown = [
    treats.chips(),
    treats.beerMug(),
    treats.sombrero(),
    treats.clog(),
    treats.giantParasol(['#00b4d8', '#ffffff', '#ffd166', '#ffffff']),
    buildings.sandDevil(),
    buildings.shrineGate(),
    buildings.gk217Vuurtoren(),
    buildings.tent('#22c55e').join(treats.sombrero(), { x: 0, y: 13, z: 0 }),
    buildings.longship(),
    buildings.pinata(0),
  ];
  // Five to a row, 40 apart and centred on x 0: shape 7 lands at x 0, z -60.
  shown.forEach((shape, k) => {
    shape.place(
      p.engine,
      p.groep,
      { x: 40 * (k % 5) - 80, y: 0, z: -60 * Math.floor(k / 5), rot: 0.5 },
      true,
    );
  });
  p.foto([0, 45, 95], [0, 8, -25], 60);
}
