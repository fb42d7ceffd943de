/** The side on which a city ends at open water: a quay or a beach, and the sea a metre below it. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { waterMateriaal } from '../../track/land/water';
import { isNight } from '../../world/base/light';
import { Stad2Mesh, WHOLE_PICTURE } from '../base/mesh';
import { type CityWorld, type Site, STREET_HALF } from '../base/site';

/** From the middle of the track beside the shore to the end of its pavement (m). */
export const PAVED_TO = 21;
/** The water's height, by the pavements (m). */
export const SEA_LEVEL = -0.95;
const SEABED = -2.2;
/** How far shore and sea reach to either side, and the sea out (m). */
const ALONG = 3000;
const OUT = 3600;

const SAND: Vec3 = [0.88, 0.69, 0.35];
const STONE: Vec3 = [0.3, 0.28, 0.25];
const EDGE: Vec3 = [0.52, 0.49, 0.44];

/** Seen from the road the sea is blue: it mirrors less of the pale sky over the horizon. */
const CLEAR_SEA = { envMapIntensity: 0.45, clearcoat: 0.2, roughness: 0.2 };
/** At night the light panels that the paint of cars mirrors would lie on it as white sheets. */
const NIGHT_SEA = { ...CLEAR_SEA, envMapIntensity: 0.06 };

/** How far a point lies beyond the middle of the street along the water (m); below 0 in the city. */
export function offShore({ shore, gx, gz, kx0, kz0, kz1 }: Site, x: number, z: number): number {
  if (!shore) return -Infinity;
  if (shore.side === 'west') return gx(kx0) - x;
  return shore.side === 'north' ? gz(kz0) - z : z - gz(kz1);
}

/** The point so far along the shore (the world's x, in the west its z) and so far out (m). */
export function shorePoint(
  { shore, gx, gz, kx0, kz0, kz1 }: Site,
  along: number,
  out: number,
): readonly [x: number, z: number] {
  if (shore?.side === 'west') return [gx(kx0) - out, along];
  return [along, shore?.side === 'north' ? gz(kz0) - out : gz(kz1) + out];
}

/** The height of the sand or the quay so far out, by the pavements (m). */
export function shoreHeight({ shore }: Site, out: number): number {
  if (!shore?.sand) return -0.06;
  if (out <= shore.flat) return -0.08 - (0.12 * (out - PAVED_TO)) / (shore.flat - PAVED_TO);
  return -0.2 + ((SEABED + 0.2) * (out - shore.flat)) / (shore.foot - shore.flat);
}

export function placeShore({ site, groep, theme }: CityWorld): void {
  const { shore, midX, midZ, ground } = site;
  if (!shore) return;
  const level = ground(midX, midZ);
  const middle = shore.side === 'west' ? midZ : midX;
  const land = new Stad2Mesh();
  const strip = (o0: number, y0: number, o1: number, y1: number, colour: Vec3): void => {
    const at = (u: number, out: number, y: number): Vec3 => {
      const [x, z] = shorePoint(site, middle + u, out);
      return [x, level + y, z];
    };
    // A wall looks out over the water.
    const [nx, nz] = shorePoint(site, 0, 1).map((v, k) => v - shorePoint(site, 0, 0)[k]);
    land.quad(
      at(-ALONG, o0, y0),
      at(ALONG, o0, y0),
      at(ALONG, o1, y1),
      at(-ALONG, o1, y1),
      o0 === o1 ? [nx, 0, nz] : [0, 1, 0],
      WHOLE_PICTURE,
      colour,
    );
  };
  const { sand, flat, foot } = shore;
  // Where the track doesn't run along the water there is no pavement.
  strip(STREET_HALF, -0.3, PAVED_TO, -0.3, sand ? SAND : STONE);
  if (sand) {
    strip(PAVED_TO, shoreHeight(site, PAVED_TO), flat, shoreHeight(site, flat), SAND);
    strip(flat, shoreHeight(site, flat), foot, SEABED, SAND);
  } else {
    const y = shoreHeight(site, flat);
    strip(PAVED_TO, y, flat - 1, y, STONE);
    strip(flat - 1, y + 0.25, flat, y + 0.25, EDGE);
    strip(flat - 1, y, flat - 1, y + 0.25, EDGE);
    strip(flat, y + 0.25, flat, SEABED, EDGE);
  }
  const mesh = new THREE.Mesh(
    land.geo(),
    new THREE.MeshLambertMaterial({ vertexColors: true, side: THREE.DoubleSide }),
  );
  mesh.receiveShadow = true;

  const from = sand ? flat : flat - 0.5;
  const [x, z] = shorePoint(site, middle, from + OUT / 2);
  const [wide, deep] = shore.side === 'west' ? [OUT, 2 * ALONG] : [2 * ALONG, OUT];
  const sea = new THREE.Mesh(
    new THREE.PlaneGeometry(wide, deep).rotateX(-Math.PI / 2),
    kwaliteit() === 'laag'
      ? new THREE.MeshStandardMaterial({ color: shore.water, roughness: 0.12, metalness: 0.2 })
      : Object.assign(waterMateriaal(shore.water), isNight(theme) ? NIGHT_SEA : CLEAR_SEA),
  );
  sea.position.set(x, level + SEA_LEVEL, z);
  groep.add(mesh, sea);
}
