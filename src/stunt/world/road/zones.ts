/** Stretches of road that are of something else, or do something to a truck, and their signs. */
import * as THREE from 'three';
import { kwaliteit, type QualityLevel } from '../../../core/base/quality';
import { ownValue } from '../../../core/base/storage';
import type { StuntTrackPoint } from '../../types';
import { EF, effectTex, ijsTex, SURFACES, vakBordTex, vakTex } from '../surfaces/paint';
import { type Cloth, matrixAt, Skin, tone } from '../surfaces/skin';
import { levelLine, padHalf } from './deck';

/** Lies on the road without flickering. */
const ON_ROAD = { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -2 };

/** Length of road that a label covers (m). */
const LABEL = 20;
/** From so far on one doesn't see of what a stretch of road is, nor its sign (m). */
const LONG_SIGHT: Sight = { laag: 300, middel: 500, hoog: 700, ultra: 1000 };
const SMALL_SIGHT: Sight = { laag: 160, middel: 280, hoog: 350, ultra: 400 };
const ICE = '#cfe9fb';
type Sight = Readonly<Record<QualityLevel, number>>;

/** The engine hides it from so far on (m). */
function seenTo(o: THREE.Mesh, metres: number): THREE.Mesh {
  o.geometry.computeBoundingSphere();
  Object.assign(o.userData, { brok: true, zicht: metres });
  return o;
}

function sheetOf(
  places: readonly StuntTrackPoint[],
  material: THREE.Material,
  height: number,
  inset: number,
  cloth: Cloth,
): THREE.Mesh {
  const skin = new Skin();
  const half = (q: StuntTrackPoint): number => q.b / 2 - inset;
  // The road's own corners: on road that twists, it would come through in between.
  const line = (q: StuntTrackPoint) =>
    levelLine(height, -half(q), -padHalf(q.b), padHalf(q.b), half(q));
  skin.strip(places, line, cloth, tone('#ffffff'));
  const o = new THREE.Mesh(skin.geometry(), material);
  o.receiveShadow = true;
  return seenTo(o, LONG_SIGHT[kwaliteit()]);
}

function sign(kind: string, q: StuntTrackPoint): THREE.Mesh {
  const o = new THREE.Mesh(
    // Toward the truck that arrives.
    new THREE.PlaneGeometry(6, 1.5).rotateY(Math.PI).applyMatrix4(matrixAt(q, 0, 7.2)),
    new THREE.MeshBasicMaterial({
      map: vakBordTex(kind),
      side: THREE.DoubleSide,
      toneMapped: false,
    }),
  );
  return seenTo(o, SMALL_SIGHT[kwaliteit()]);
}

/** What is left of a zone from afar: its colour, so high over the road that it doesn't flicker. */
export function paintZone(
  skin: Skin,
  cloth: Cloth,
  soort: string,
  places: readonly StuntTrackPoint[],
): void {
  const colour = ownValue(SURFACES, soort)?.base ?? ownValue(EF, soort)?.colour ?? ICE;
  skin.strip(places, ({ b }) => levelLine(0.35, -b / 2, b / 2), cloth, tone(colour, 0.15));
}

/** The meshes of one zone; a kind that nobody knows has none. */
export function buildZone(
  soort: string,
  places: readonly StuntTrackPoint[],
  night: boolean,
): THREE.Mesh[] {
  if (soort === 'ijs') {
    const ice = new THREE.MeshStandardMaterial({
      map: ijsTex(),
      transparent: true,
      opacity: 0.82,
      roughness: 0.05,
      metalness: 0.4,
      ...ON_ROAD,
    });
    return [sheetOf(places, ice, 0.04, 0, { u: [0, 1], period: 10 })];
  }
  if (Object.hasOwn(SURFACES, soort)) {
    const map = vakTex(soort);
    const wet = soort === 'water';
    const ground = new THREE.MeshStandardMaterial({
      map,
      emissive: '#ffffff',
      emissiveMap: map,
      emissiveIntensity: night ? 0.25 : 0.05,
      roughness: wet ? 0.08 : soort === 'plastic' ? 0.22 : 0.95,
      metalness: wet ? 0.35 : 0,
      transparent: wet,
      opacity: wet ? 0.88 : 1,
      ...ON_ROAD,
    });
    return [sheetOf(places, ground, 0.045, 0, { u: [0, 3], period: 5 }), sign(soort, places[0])];
  }
  if (!Object.hasOwn(EF, soort)) return [];
  const from = places[0].s;
  const long = places[places.length - 1].s - from;
  // Long zones tell their name again and again.
  const period = long / Math.max(1, Math.round(long / LABEL));
  const strip = sheetOf(
    places,
    new THREE.MeshBasicMaterial({ map: effectTex(soort), toneMapped: false, ...ON_ROAD }),
    0.05,
    0.3,
    { u: [1, 0], period: -period },
  );
  // The top of the picture lies where the zone begins.
  const uv = strip.geometry.getAttribute('uv');
  for (let k = 0; k < uv.count; k++) uv.setY(k, 1 + uv.getY(k) + from / period);
  return [long > 2 * LABEL ? strip : seenTo(strip, SMALL_SIGHT[kwaliteit()])];
}
