import * as THREE from 'three';
import { adresWaarde } from '../core/address';
import { merkVol } from '../core/brand';
import { canvasTex } from '../core/canvas';
import { type Engine, voegBrokkenToe } from '../core/engine';
import { bewaak } from '../core/guard';
import { mulc, smooth01, type Vec3 } from '../core/math';
import { deelMesh, doos, type MeshInstance } from '../core/mesh';
import { fbm, rng } from '../core/noise';
import { kwaliteit } from '../core/quality';
import { BIOOM } from '../track/biomes';
import { bouwGrasVeld, grasGroeit } from '../track/grass';
import { grondVoor } from '../track/ground';
import { natuurMat } from '../track/groundmaterials';
import { bouwHorizon, maakHorizonMat } from '../track/horizon';
import { bouwTerrein, maakLandschap, zetLandschap } from '../track/landscape';
import { bouwVangrail, buildTrackMesh } from '../track/road';
import { bouwRandlijnen, bouwVangnetten, gantryMesh, pitMesh } from '../track/structures';
import type { CircuitDef, Landscape, Theme, TrackPath } from '../track/types';
import { bouwZee } from '../track/water';
import { isSchemer } from './base/light';
import { verdeelGrond } from './base/room';
import { zoekMonsters } from './base/samples';
import { maakStrooi, maakZet } from './base/scatter';
import { maakVloer, opMuur } from './base/surface';
import type { Wereld, WereldVraag } from './base/types';
import { strooiBioom } from './biomes';
import { bouwBezienswaardigheden } from './landmarks';
import { bloemen, graspol } from './nature/trees';
import { bouwVerreDecor } from './town/far';
import { bezetDoor as bezetDoorStraat, plaatsStraat, planStraat } from './town/street';
import { bezetDoor as bezetDoorDetails, plaatsDetails, planDetails } from './trackside/details';
import { bezetDoor, plaatsMeubels, planMeubels } from './trackside/furniture';
import { zoekPitPlek } from './trackside/pitspot';
import { bezetDoor as bezetDoorZoom, plaatsZoom, planZoom } from './trackside/roadside';

/** Above this the ground of a town is a lawn; the terrain's colours use the same noise. */
const PARK = 0.74;

/** From here on the posts of the guardrail are thinner than a pixel (m). */
const PAAL_ZICHT = 300;

/** Something that is added to worlds, around the base build. */
export interface WorldLayer {
  name: string;
  /** address switch that leaves it out: "v190" for "v190=0", or with its value as in "geen222=1" */
  off?: string;
  /** prepares records for what builds inside; runs for every world, also of a stunt track */
  before?: (w: WereldVraag) => void;
  /** puts them back after the inner build, also when that failed */
  reset?: (w: WereldVraag) => void;
  /** whether `after` has work in this world */
  when?: (w: WereldVraag, L: Landscape) => boolean;
  after?: (w: WereldVraag, L: Landscape) => void;
}

/** Tracks that have a world of their own kind, such as stunt tracks; the first that fits builds. */
export const ANDERE_WERELDEN: {
  naam: string;
  when: (path: TrackPath) => boolean;
  bouw: (w: WereldVraag) => Landscape;
}[] = [];

let lagen: readonly WorldLayer[] = [];

/** Hands in the layers around every world, innermost first. */
export function zetWereldLagen(lijst: readonly WorldLayer[]): void {
  lagen = lijst;
}

const uitgezet = ({ off }: WorldLayer): boolean => {
  if (!off) return false;
  const [naam, waarde = '0'] = off.split('=');
  return adresWaarde(naam) === waarde;
};

/**
 * Builds everything around a track into the emptied race group: the layers' preparations from the
 * last to the first, the world itself, then the layers' additions from the first to the last.
 */
export function bouwWereld(
  engine: Engine,
  groep: THREE.Object3D,
  path: TrackPath,
  def: CircuitDef,
  theme: Theme,
): Landscape {
  const w: WereldVraag = { engine, groep, path, def, theme, bioom: BIOOM[def.id] ?? 'bos' };
  const aan = lagen.filter((laag) => !uitgezet(laag));
  const bouw = (k: number): Landscape => {
    if (k < 0) return ANDERE_WERELDEN.find((v) => v.when(path))?.bouw(w) ?? bouwBasis(w);
    const { name, before, reset, when, after } = aan[k];
    bewaak(name, () => before?.(w));
    let L: Landscape;
    try {
      L = bouw(k - 1);
    } finally {
      bewaak(name, () => reset?.(w));
    }
    bewaak(name, () => {
      if (after && (!when || when(w, L))) after(w, L);
    });
    return L;
  };
  return bouw(aan.length - 1);
}

/** Ground, sea, horizon and road; returns what the decor is built with. */
function bouwGrond(v: WereldVraag): Omit<Wereld, 'bouwOp' | 'bezet'> {
  const { engine, groep, path, theme, bioom } = v;
  const L = maakLandschap(path, bioom);
  zetLandschap(L);
  const grond = grondVoor(engine, L);
  voegBrokkenToe(engine, groep, bouwTerrein(L, theme), grond);
  bewaak('catch nets', () => bouwVangnetten(engine, groep, path));

  const horizon = bouwHorizon(L, theme);
  const horizonMat = maakHorizonMat(theme);
  // In a few large parts, since most of the ring lies behind the player.
  for (const deel of deelMesh(horizon, L.horizonMax ?? L.rMax)) {
    const bergen = engine.mesh(deel, horizonMat);
    bergen.castShadow = false;
    bergen.receiveShadow = false;
    groep.add(bergen);
  }
  engine.camera.far = Math.max(3200, (L.horizonMax ?? 0) + L.rMax + 400);
  engine.camera.updateProjectionMatrix();

  const baan = buildTrackMesh(path, theme);
  const vloer = maakVloer(L, baan);
  L.vloer = vloer;
  voegBrokkenToe(engine, groep, baan, grond, false, true);
  const { rail, palen } = bouwVangrail(path);
  voegBrokkenToe(engine, groep, rail, engine.material, true, true);
  voegBrokkenToe(engine, groep, palen, engine.material, true, PAAL_ZICHT);
  bouwRandlijnen(engine, groep, path, theme);
  const zee = bouwZee(L);
  if (zee) groep.add(zee);

  L.pitPlek = zoekPitPlek(path, L.idx);
  const r = rng(path.id.length * 97 + 13);
  const bij = zoekMonsters(path.samples);
  return {
    ...v,
    L,
    vloer,
    bij,
    r,
    strooi: maakStrooi(L, path, L.pitPlek, vloer, r),
    zet: maakZet(engine, groep, bij, natuurMat, isSchemer(theme)),
  };
}

function bouwBasis(v: WereldVraag): Landscape {
  const { engine, groep, path, theme, bioom } = v;
  const eerste = groep.children.length;
  const grond = bouwGrond(v);
  const { L, vloer } = grond;

  // Stands, crowds and paddock are planned first, so that nothing grows where they will be.
  const meubels = planMeubels(path, L, vloer, bioom, theme);
  const details = planDetails(path, L, vloer, bezetDoor(meubels));
  const bezet = [...bezetDoor(meubels), ...bezetDoorDetails(details)];
  const zoom = planZoom(path, L, vloer, bioom, [
    ...bezet,
    ...[...meubels.borden.flat(), ...meubels.posten].map(({ x, z }) => ({ x, z, r: 4 })),
  ]);
  bezet.push(...bezetDoorZoom(zoom));
  zoom.borden.forEach((lijst, k) => void meubels.borden[k].push(...lijst));
  zoom.publiek.forEach((lijst, k) => void details.publiek[k].push(...lijst));
  zoom.vlaggen.forEach((lijst, k) => void details.vlaggen[k].push(...lijst));
  details.hekken.push(...zoom.vangHekken);
  const straat = bioom === 'stad' ? planStraat(path, L, vloer, bezet) : null;
  if (straat) bezet.push(...bezetDoorStraat(straat));
  const { zet, bouwOp, klaar } = verdeelGrond(grond.zet, vloer, bezet);
  const groei: Wereld = { ...grond, zet, bouwOp, bezet };
  const w: Wereld = { ...grond, bouwOp, bezet };

  strooiBioom(groei);
  bewaak('landmarks', () => bouwBezienswaardigheden(w));
  plaatsMeubels(w, meubels);
  bewaak('roadside', () => plaatsZoom(w, zoom));
  if (straat) bewaak('street', () => plaatsStraat(w, straat));
  if (bioom !== 'duin' && bioom !== 'ijs') {
    bewaak('far decor', () => bouwVerreDecor(w));
    bewaak('grass', () => bouwGras(groei));
  }
  klaar();
  bouwStart(w);
  plaatsDetails(engine, groep, path, L, vloer, details, grond.zet);
  merkKleine(groep, eerste);

  const brokken: THREE.Object3D[] = [];
  groep.traverse((o) => {
    if (o.userData.brok || o.userData.klein) brokken.push(o);
  });
  engine._brokken = brokken;
  return L;
}

/** Grass along the road: a dense field where the device can draw it, tufts and flowers anywhere. */
function bouwGras({ groep, path, theme, bioom, L, vloer, strooi, zet }: Wereld): void {
  // Not on gravel nor on the face of a wall; in town it only grows in the parks.
  const groen = (p: MeshInstance): boolean => {
    if (bioom === 'stad' && fbm(p.x / 90, p.z / 90, 61, 2) <= PARK) return false;
    return grasGroeit(path.samples, L.idx, p) && !opMuur(vloer, p.x, p.z);
  };
  const veld = strooi(
    kwaliteit() === 'ultra' ? 26000 : 18000,
    7.6,
    46,
    (_x, _z, { d }) => 1 - smooth01(16, 46, d) * 0.7,
    { schaal: [0.9, 1.6] },
  );
  bouwGrasVeld(groep, path, veld.filter(groen), theme, bioom);
  const pollen = strooi(bioom === 'stad' ? 500 : 1600, 7, 40, null, { schaal: [0.8, 1.5] });
  zet(graspol(theme), pollen.filter(groen));
  if (bioom !== 'bos' && bioom !== 'berg' && bioom !== 'kust') return;
  const weide = strooi(500, 11, 60, null, { schaal: [0.8, 1.3] });
  zet(bloemen(), weide.filter(groen));
}

/** The pit building beside the start, on a floor of its own, and the gantry over the line. */
function bouwStart({ engine, groep, path, L, vloer }: Wereld): void {
  const pit = L.pitPlek;
  if (pit) {
    const m = pitMesh();
    const beton: Vec3 = [0.56, 0.56, 0.57];
    doos(m, -25, -5, -10, 25, 0.05, 6, beton, mulc(beton, 0.8));
    const o = engine.mesh(m);
    // As high as the ground before its doors, so that none of them is buried.
    let y = -Infinity;
    for (const langs of [-24, -12, 0, 12, 24]) {
      const x = pit.x + pit.fw[0] * langs - pit.right[0] * pit.kant * 8;
      const z = pit.z + pit.fw[1] * langs - pit.right[2] * pit.kant * 8;
      y = Math.max(y, vloer(x, z));
    }
    o.position.set(pit.x, y, pit.z);
    o.rotation.y = -pit.heading + (pit.kant > 0 ? Math.PI : 0);
    groep.add(o);
  }
  const [s] = path.samples;
  const poort = engine.mesh(gantryMesh());
  bewaak('name on the gantry', () => poort.add(poortNaam()));
  poort.position.set(s.x, s.y, s.z);
  poort.rotation.y = Math.PI / 2 - s.heading;
  groep.add(poort);
}

/** The game's name on the white board of the gantry, toward the cars that come to the line. */
function poortNaam(): THREE.Mesh {
  const tekst = canvasTex(1024, 76, (ctx, w, h) => {
    ctx.fillStyle = '#f7f7f2';
    ctx.fillRect(0, 0, w, h);
    ctx.fillStyle = '#180709';
    ctx.font = "italic 800 58px 'Plus Jakarta Sans', sans-serif";
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillText(merkVol().toUpperCase(), w / 2, h / 2 + 4);
  });
  const bord = new THREE.Mesh(
    new THREE.PlaneGeometry(11.9, 0.88),
    new THREE.MeshStandardMaterial({ map: tekst, roughness: 0.8 }),
  );
  bord.position.set(0, 7.9, -0.78);
  bord.rotation.y = Math.PI;
  return bord;
}

/** Marks what is too small to be seen from afar, so that it isn't drawn there. */
function merkKleine(groep: THREE.Object3D, vanaf: number): void {
  const doos = new THREE.Box3();
  const bol = new THREE.Sphere();
  for (const o of groep.children.slice(vanaf)) {
    if (o.userData.brok || o instanceof THREE.InstancedMesh || !o.visible) continue;
    if (o instanceof THREE.Sprite) {
      bol.center.copy(o.position);
      bol.radius = Math.max(o.scale.x, o.scale.y) / 2;
    } else if (o instanceof THREE.Mesh || (o.children.length > 0 && o.children.length <= 6)) {
      doos.setFromObject(o);
      if (doos.isEmpty()) continue;
      doos.getBoundingSphere(bol);
    } else continue;
    if (bol.radius >= 8) continue;
    o.userData.klein = true;
    o.userData.kc = bol.center.clone();
  }
}
