import * as THREE from 'three';
import { canvasTex } from '../core/canvas';
import type { Vec3 } from '../core/math';
import { eigen } from '../core/storage';
import { plaatjeGeo } from './badgeplate';
import { decalRaak, hangDecal, maakDecalGeo } from './decal';
import { embleemCanvas } from './emblems';
import { letters } from './enamel';
import { BADGE_PLEK, merkIdVan, merkVan } from './makes';

/** Pixels along the side of an emblem on a car. */
const EMBLEEM_PX = 256;
/** One word on the tail (m). */
const WOORD_B = 0.34;
const WOORD_H = 0.064;
const WOORD_DIEP = 0.25;
const WOORD_OP = { ookNietLak: true, minFacing: 0.25 };
/** How far the words stand from the middle of the tail (m), where it isn't the usual distance. */
const WOORD_X = 0.42;
const WOORD_ANDERS: Readonly<Record<string, { x: number; y?: number }>> = {
  brute: { x: 0.55 },
  divez: { x: 0.55 },
  trail: { x: 0.6, y: 0.88 },
  stallion: { x: 0.42, y: 0.935 },
  volks: { x: 0.36, y: 0.76 },
  tokai: { x: 0.42, y: 0.89 },
};

const BOVEN: Vec3 = [0, 1, 0];
const NAAR_ACHTER: Vec3 = [0, 0, -1];
const NAAR_VOREN: Vec3 = [0, 0, 1];

type Omgeving = THREE.Texture | null;

const texturen = new Map<string, THREE.Texture>();
/** By what they reflect: a texture of reflections belongs to one renderer and one sky. */
const materialen = new WeakMap<object, Map<string, THREE.Material>>();
const NIETS = {};

/** Glossy metal with a drawing on it; one material per drawing and surroundings. */
function metaal(sleutel: string, env: Omgeving, teken: () => THREE.Texture): THREE.Material {
  let voorraad = materialen.get(env ?? NIETS);
  if (!voorraad) materialen.set(env ?? NIETS, (voorraad = new Map()));
  let m = voorraad.get(sleutel);
  if (!m) {
    let map = texturen.get(sleutel);
    if (!map) texturen.set(sleutel, (map = teken()));
    map.anisotropy = 8;
    m = new THREE.MeshPhysicalMaterial({
      map,
      transparent: true,
      alphaTest: 0.3,
      roughness: 0.25,
      metalness: 0.25,
      clearcoat: 1,
      clearcoatRoughness: 0.04,
      envMap: env,
      polygonOffset: true,
      polygonOffsetFactor: -3,
    });
    voorraad.set(sleutel, m);
  }
  return m;
}

/** The emblem of a make, for on a car. */
export const badgeMateriaal = (merk: string, env: Omgeving): THREE.Material =>
  metaal(`embleem ${merk}`, env, () => {
    const map = new THREE.CanvasTexture(embleemCanvas(merk, EMBLEEM_PX));
    map.colorSpace = THREE.SRGBColorSpace;
    return map;
  });

/** A word in chrome letters. */
export const woordMateriaal = (tekst: string, env: Omgeving): THREE.Material =>
  metaal(`woord ${tekst}`, env, () =>
    canvasTex(512, 96, (c) => {
      c.letterSpacing = '6px';
      c.font = '800 64px "Plus Jakarta Sans", Arial, sans-serif';
      const breed = c.measureText(tekst).width;
      // Long names are squeezed, not cut.
      c.translate(256, 0);
      c.scale(Math.min(1, 496 / breed), 1);
      const chroom = c.createLinearGradient(0, 26, 0, 74);
      chroom.addColorStop(0, '#ffffff');
      chroom.addColorStop(0.5, '#c3c8d0');
      chroom.addColorStop(0.55, '#9aa0aa');
      chroom.addColorStop(1, '#ffffff');
      letters(c, 512, tekst, chroom, { maat: 64 / 512, x: 0, y: 50 / 512, dik: 0.009 });
    }),
  );

/** One badge or word: its surface on the body, and what it is made of. */
interface Stuk {
  geo: THREE.BufferGeometry;
  materiaal: (env: Omgeving) => THREE.Material;
}

/** By car type: every car of a type has the same body. */
const stukken = new Map<string, Stuk[]>();

function maakStukken(body: THREE.Mesh, type: string): Stuk[] {
  const merk = merkVan(type);
  const { voor, achter, maatVoor, maatAchter } = eigen(BADGE_PLEK, type) ?? BADGE_PLEK.gt;
  const lijst: Stuk[] = [];
  const bij = (geo: THREE.BufferGeometry | null, materiaal: Stuk['materiaal']): void => {
    if (geo) lijst.push({ geo, materiaal });
  };
  const embleem = (env: Omgeving) => badgeMateriaal(merkIdVan(type), env);
  bij(plaatjeGeo(body, [0, voor, 9], NAAR_ACHTER, maatVoor), embleem);
  if (achter === undefined) return lijst;
  bij(plaatjeGeo(body, [0, achter, -9], NAAR_VOREN, maatAchter), embleem);

  const anders = eigen(WOORD_ANDERS, type);
  const x = anders?.x ?? WOORD_X;
  const y = anders?.y ?? achter - 0.35 * maatAchter;
  const woord = (tekst: string, kant: number): void => {
    const midden = decalRaak(body, [kant * x, y, -9], NAAR_VOREN, true);
    const geo =
      midden &&
      maakDecalGeo(body, midden, NAAR_VOREN, BOVEN, WOORD_B, WOORD_H, WOORD_DIEP, WOORD_OP);
    bij(geo, (env) => woordMateriaal(tekst, env));
  };
  // Seen from behind, the make stands on the left.
  woord(merk.naam, 1);
  const model = eigen(merk.model, type);
  if (model) woord(model, -1);
  return lijst;
}

/** Puts the make's emblem on nose and tail of a body, and the names of make and model below it. */
export function voegBadgesToe(body: THREE.Mesh, type: string, env: Omgeving): void {
  let lijst = stukken.get(type);
  if (!lijst) stukken.set(type, (lijst = maakStukken(body, type)));
  for (const { geo, materiaal } of lijst) hangDecal(body, geo, materiaal(env));
}
