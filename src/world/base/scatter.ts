import * as THREE from 'three';
import { chain } from '../../core/chain';
import { decorAnim, type Engine } from '../../core/engine';
import { instanties } from '../../core/geometry';
import type { Vec3 } from '../../core/math';
import type { MeshData, MeshInstance } from '../../core/mesh';
import { decorDichtheid } from '../../core/quality';
import type { Landscape, PitSpot, TrackHit, TrackPath } from '../../track/types';
import type { Monsters } from './samples';
import { scheidLicht } from './shapes';
import { opLand, type Vloer } from './surface';

/** The scatter reaches this far beyond the circuit (m). */
const VENSTER = 420;
/** Tries for every spot that is asked for; a landmark of which there is one may not go missing. */
const POGINGEN = 8;
const POGINGEN_VAST = 60;
/** Lap length for which the counts are told, and the most they grow with a longer one (m). */
const LENGTE = 2200;
const LENGTE_MAX = 2.6;
/** Half of the space around the pit building that stays empty, along and across (m). */
const PIT_LANGS = 32;
const PIT_DWARS = 12;
/** Nothing grows lower than this over the sea; beach items go this low and this high (m). */
const ZEE_VRIJ = 1.6;
const STRAND_LAAG = 0.3;
const STRAND_HOOG = 3.5;
/** The height query knows the road for certain up to here: on grand-prix circuits, elsewhere (m). */
const ZICHT_GP = 160;
const ZICHT = 80;

/** No part of a thing stands nearer to the road's centre than this (m). */
const VRIJ = 11.2;
/** A road this much higher or lower passes over or under (m). */
const ANDER_DEK = 7;
/** Copies share a draw per ground cell; large groups get smaller cells (m). */
const VEEL = 600;
const CEL = 480;
const CEL_VEEL = 320;
/** Cells of up to so many times the side stay whole while they hold no more triangles than this. */
const CEL_MAX = 4;
const CEL_VOL = 6000;
/** The same for shapes with a simpler one for far away, since a whole cell is near or far. */
const CEL_VOL_VER = 4000;
/** What is lower than this is hidden from so far: less than a pixel remains of it (m). */
const LAAG = 0.8;
const LAAG_ZICHT = 450;
/** From here on the simpler shape is drawn (m, to the edge of a cell). */
const VER = 160;

export interface Strooisel extends MeshInstance {
  scale: number;
  rot: number;
  tint: Vec3;
  /** distance to the road (m) */
  d: number;
}

export interface StrooiOpties {
  /** exactly this many, whatever the quality and the length, and untinted */
  vast?: boolean;
  /** least and greatest scale */
  schaal?: readonly [number, number];
  /** on the beach */
  strand?: boolean;
}

/** Chance in 0..1 that a spot is taken. */
export type Dichtheid = (x: number, z: number, h: TrackHit) => number;

export type Strooi = (
  aantal: number,
  minD: number,
  maxD: number,
  dichtheid?: Dichtheid | null,
  extra?: StrooiOpties,
) => Strooisel[];

/** `ver` is a simpler shape that is drawn far away. */
export type Zet = (
  m: MeshData,
  lijst: readonly MeshInstance[],
  mat?: THREE.Material,
  ver?: MeshData,
) => void;

/** How many copies a request of `aantal` asks for on this quality and lap. */
export const strooiAantal = (aantal: number, lengte: number): number =>
  Math.round(aantal * decorDichtheid() * Math.min(LENGTE_MAX, Math.max(1, lengte / LENGTE)));

/**
 * The seeded scatter of one world. Every request draws from the same generator: the order of the
 * requests and of the draws within one, also of those that come to nothing, makes the world.
 */
export function maakStrooi(
  L: Landscape,
  path: Pick<TrackPath, 'soort' | 'totalLength'>,
  pit: PitSpot | null,
  vloer: Vloer,
  r: () => number,
): Strooi {
  const x0 = L.minX - VENSTER;
  const z0 = L.minZ - VENSTER;
  const breed = L.maxX + VENSTER - x0;
  const diep = L.maxZ + VENSTER - z0;
  const zicht = path.soort === 'gp' ? ZICHT_GP : ZICHT;
  const bijPit = (x: number, z: number): boolean => {
    if (!pit) return false;
    const dx = x - pit.x;
    const dz = z - pit.z;
    return (
      Math.abs(dx * pit.fw[0] + dz * pit.fw[1]) < PIT_LANGS &&
      Math.abs(dx * pit.right[0] + dz * pit.right[2]) < PIT_DWARS
    );
  };

  return (aantal, minD, maxD, dichtheid, extra = {}) => {
    const { vast = false, strand = false, schaal = [0.8, 1.4] } = extra;
    const gewenst = vast ? aantal : strooiAantal(aantal, path.totalLength);
    const lijst: Strooisel[] = [];
    const pogingen = gewenst * (vast ? POGINGEN_VAST : POGINGEN);
    for (let poging = 0; poging < pogingen && lijst.length < gewenst; poging++) {
      const x = x0 + r() * breed;
      const z = z0 + r() * diep;
      // Most tries miss a narrow band: the distance alone tells so in a fraction of the time.
      if (maxD < zicht) {
        const { d } = L.idx(x, z, maxD);
        if (d < minD || d > maxD) continue;
      }
      const h = L.hoogte(x, z);
      // What stands far out needs the true distance, which the height query doesn't look for.
      if (minD > zicht) h.d = opLand(L, x, z) ? L.idx(x, z, maxD).d : Infinity;
      if (h.d < minD || h.d > maxD || bijPit(x, z)) continue;
      if (dichtheid && dichtheid(x, z, h) < r()) continue;
      if (L.zeeNiveau !== null) {
        const boven = h.y - L.zeeNiveau;
        if (boven < (strand ? STRAND_LAAG : ZEE_VRIJ)) continue;
        if (strand && boven > STRAND_HOOG) continue;
      }
      lijst.push({
        d: h.d,
        x,
        y: vloer(x, z),
        z,
        scale: schaal[0] + r() * (schaal[1] - schaal[0]),
        rot: r() * 2 * Math.PI,
        tint: vast ? [1, 1, 1] : [0.85 + r() * 0.3, 0.88 + r() * 0.24, 0.85 + r() * 0.25],
      });
    }
    return lijst;
  };
}
/**
 * Draws copies of one shape. Features that have a better model for a shape lie around it and
 * return that instead.
 */
export const zetKopieen = chain(
  (
    _engine: Engine,
    _m: MeshData,
    geo: () => THREE.BufferGeometry,
    lijst: readonly MeshInstance[],
    mat: THREE.Material,
  ): THREE.Object3D => instanties(geo(), mat, lijst),
);

function perCel(lijst: readonly MeshInstance[], cel: number): MeshInstance[][] {
  const cellen = new Map<string, MeshInstance[]>();
  for (const k of lijst) {
    const sleutel = `${Math.floor(k.x / cel)},${Math.floor(k.z / cel)}`;
    const vak = cellen.get(sleutel);
    if (vak) vak.push(k);
    else cellen.set(sleutel, [k]);
  }
  return [...cellen.values()];
}

/** Copies by ground cells of at least `cel` (m): larger ones where a cell would hold too little. */
function verdeelKopieen(
  m: MeshData,
  lijst: readonly MeshInstance[],
  cel: number,
  driehoeken = CEL_VOL,
): MeshInstance[][] {
  const vol = (3 * driehoeken) / m.i.length;
  const verdeel = (deel: readonly MeshInstance[], zijde: number): MeshInstance[][] =>
    perCel(deel, zijde).flatMap((vak) =>
      vak.length > vol && zijde > cel ? verdeel(vak, zijde / 2) : [vak],
    );
  return verdeel(lijst, CEL_MAX * cel);
}

/** Side of the cells for what stands in small groups around the whole lap (m). */
const CEL_GROEPEN = 960;

/** Adds copies that have their place already, in one draw per ground cell. */
export function legKopieen(
  engine: Engine,
  groep: { add(o: object): unknown },
  m: MeshData,
  lijst: readonly MeshInstance[],
  schaduw = true,
  /** hidden from this distance (m) */
  zicht?: number,
): void {
  if (lijst.length === 0) return;
  const cellen = verdeelKopieen(m, lijst, CEL_GROEPEN);
  const geo = engine.geometry(m);
  for (const vak of cellen) {
    const o = instanties(geo, engine.material, vak);
    o.castShadow = schaduw;
    o.computeBoundingSphere();
    o.userData.brok = true;
    if (zicht !== undefined) o.userData.zicht = zicht;
    groep.add(o);
  }
}

/** Places copies beside the road, in one draw per ground cell. */
export function maakZet(
  engine: Engine,
  groep: THREE.Object3D,
  bij: Monsters,
  natuurMat: (soort: MeshData['_mat']) => THREE.Material | null,
  /** lamps and windows shine by themselves */
  donker: boolean,
): Zet {
  const opDeWeg = (x: number, z: number, y: number): boolean =>
    bij(x, z, VRIJ, (s) => Math.abs(s.y - y) < ANDER_DEK && Math.hypot(s.x - x, s.z - z) < VRIJ);
  const bossen: { dichtbij: THREE.InstancedMesh; ver: THREE.InstancedMesh }[] = [];
  decorAnim.push(function verteDetail() {
    const oog = engine.camera.position;
    const mist = engine.scene.fog;
    const zicht = mist instanceof THREE.Fog ? mist.far * 1.04 : Infinity;
    for (const { dichtbij, ver } of bossen) {
      const bol = dichtbij.boundingSphere;
      const af = bol ? bol.center.distanceTo(oog) - bol.radius : 0;
      dichtbij.visible = af < VER;
      ver.visible = af >= VER && af < zicht;
    }
  });

  return (m, lijst, mat, ver) => {
    const hoeken = grondvlak(m);
    const vrij = lijst.filter((k) => {
      const schaal = k.scale || 1;
      const c = Math.cos(k.rot ?? 0) * schaal;
      const d = Math.sin(k.rot ?? 0) * schaal;
      return !hoeken.some(([x, z]) => opDeWeg(k.x + x * c + z * d, k.z - x * d + z * c, k.y));
    });
    if (vrij.length === 0) return;
    const cel = vrij.length > VEEL ? CEL_VEEL : CEL;
    const cellen = verdeelKopieen(m, vrij, cel, ver && CEL_VOL_VER);
    const top = m.p.reduce((hoog, v, k) => (k % 3 === 1 ? Math.max(hoog, v) : hoog), 0);
    const materiaal = mat ?? natuurMat(m._mat) ?? engine.material;
    const [rest, licht] = donker ? scheidLicht(m) : [m, null];
    let geo: THREE.BufferGeometry | undefined;
    const maakGeo = () => (geo ??= engine.geometry(rest));
    const lichtGeo = licht && engine.geometry(licht);
    const verGeo = ver && engine.geometry(ver);
    for (const vak of cellen) {
      const o = zetKopieen(engine, m, maakGeo, vak, materiaal);
      if (o instanceof THREE.InstancedMesh) o.computeBoundingSphere();
      groep.add(o);
      const eigen = o instanceof THREE.InstancedMesh && o.geometry === geo;
      if (eigen && verGeo) {
        // The same copies, so that one that is taken away is gone from near and far.
        const ander = new THREE.InstancedMesh(verGeo, materiaal, o.count);
        ander.instanceMatrix = o.instanceMatrix;
        ander.instanceColor = o.instanceColor;
        ander.boundingSphere = o.boundingSphere;
        ander.visible = false;
        groep.add(ander);
        bossen.push({ dichtbij: o, ver: ander });
        continue;
      }
      o.userData.brok = true;
      if (vak.every((k) => top * (k.scale || 1) < LAAG)) o.userData.zicht = LAAG_ZICHT;
      if (!eigen || !lichtGeo) continue;
      const schijn = instanties(lichtGeo, engine.zelfLicht, vak);
      schijn.castShadow = false;
      schijn.computeBoundingSphere();
      schijn.userData.brok = true;
      groep.add(schijn);
    }
  };
}

/** The origin and the corners of a shape's bounding rectangle on the ground. */
export function grondvlak({ p }: MeshData): readonly (readonly [number, number])[] {
  let x0 = 0;
  let x1 = 0;
  let z0 = 0;
  let z1 = 0;
  for (let k = 0; k < p.length; k += 3) {
    x0 = Math.min(x0, p[k]);
    x1 = Math.max(x1, p[k]);
    z0 = Math.min(z0, p[k + 2]);
    z1 = Math.max(z1, p[k + 2]);
  }
  return [
    [0, 0],
    [x0, z0],
    [x1, z0],
    [x1, z1],
    [x0, z1],
  ];
}
