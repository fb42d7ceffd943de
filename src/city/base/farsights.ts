/** Where the far sights of Dubai, Rio and Los Angeles stand: at the end of what one looks along while driving. */
import type { Site } from './site';

/** Where the highest tower of Dubai stands: the last straight runs toward it. */
export const towerSpot = ({ gx, gz, B }: Site): readonly [number, number] => [
  gx(0),
  gz(0) - 3 * B - 260,
];

/** Whether a point lies between the last straight and the highest tower. */
export const beforeTower = ({ gx, gz, B }: Site, x: number, z: number): boolean =>
  Math.abs(x - gx(0)) < 0.7 * B && z < gz(0);

interface Mountain {
  x: number;
  z: number;
  radius: number;
  /** height by radius */
  high: number;
}

/** The rocks of Rio: three in the north, and one ahead of the first straight. */
export function mountainsOf({ gx, gz, kx0, kx1, kz0, B, midX }: Site): readonly Mountain[] {
  const north = gz(kz0) - 120;
  return [
    { x: gx(kx0) + B, z: north - 260, radius: 150, high: 2.1 },
    { x: midX + 1.5 * B, z: north - 420, radius: 210, high: 1.5 },
    { x: gx(kx1) - 0.5 * B, z: north - 300, radius: 120, high: 2.4 },
    { x: gx(kx1) + 330, z: gz(0) + 60, radius: 130, high: 2.3 },
  ];
}

/** Whether a point lies between the first straight of Rio and the rock that it leads toward. */
export const beforeRock = ({ gx, gz, B }: Site, x: number, z: number): boolean =>
  x > gx(2) && z > gz(0) - B && z < gz(0) + 2 * B;

/** The hill of the favela: the road along the beach runs toward it. */
export const FAVELA_HILL = { radius: 340, flat: 0.42 };
export const hillSpot = ({ gx, gz, kx0, kz1 }: Site): readonly [number, number] => [
  gx(kx0) - FAVELA_HILL.radius - 10,
  gz(kz1) - 90,
];

/** The hill with the letters of Los Angeles: half its depth and width, and its height (m). */
export const LETTER_HILL = { deep: 300, wide: 560, high: 345 };
export const letterHillSpot = ({ gx, gz, kx1 }: Site): readonly [number, number] => [
  gx(kx1) + LETTER_HILL.deep + 260,
  // The towers of downtown stand on the other side of the road.
  gz(0) + 150,
];

/** Whether a point lies between the first straight of Los Angeles and the letters on its hill. */
export const beforeLetters = ({ gx, gz, B }: Site, x: number, z: number): boolean =>
  x > gx(6) && z > gz(0) && z < gz(0) + 2 * B;

/** Whether a point lies under a far sight. */
export function underSight(site: Site, x: number, z: number): boolean {
  const within = ([sx, sz]: readonly [number, number], r: number): boolean =>
    Math.hypot(x - sx, z - sz) < r;
  if (site.sightPlots.some((p) => within([p.x, p.z], p.r))) return true;
  if (site.stijl === 'dubai') return within(towerSpot(site), 75) || beforeTower(site, x, z);
  if (site.stijl === 'la') {
    const [hx, hz] = letterHillSpot(site);
    return x > hx - LETTER_HILL.deep - 60 && Math.abs(z - hz) < 2 * LETTER_HILL.wide;
  }
  if (site.stijl !== 'rio') return false;
  return (
    within(hillSpot(site), FAVELA_HILL.radius + 15) ||
    mountainsOf(site).some((m) => within([m.x, m.z], 1.4 * m.radius))
  );
}
