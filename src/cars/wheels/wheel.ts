/** Builds one wheel from tyre, rim, hub and brake. */
import * as THREE from 'three';
import { kwaliteit, type QualityLevel } from '../../core/base/quality';
import type { CosmeticChoice } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { embleemCanvas } from '../badges/emblems';
import { axleCylinder } from '../base/lathe';
import { chosenInstead, gekozen } from '../base/look';
import { MERKEN, makeIdOf, OWN_MAKE } from '../base/makes';
import { voegSamenPerMateriaal } from '../base/merge';
import { type DiscKind, maakRem } from './brake';
import { WHEEL_R } from './mounts';
import { brakeMaterial, inOneDraw, tyreMaterial } from './racewheel';
import { maakSpaakvlak, maakVelgRand, spokeFrontX } from './rim';
import {
  type RimStyle,
  rimRadius,
  VELG_STIJLEN,
  VELG_TYPE,
  velgMaterialen,
  velgTextuur,
  type WheelOptions,
} from './rimstyles';
import { maakBand } from './tyre';
import { makeFarWheel } from './wheellod';

export interface Wheel3D {
  /** what turns: tyre, rim and hub */
  draai: THREE.Group;
  /** disc and calliper */
  rem: THREE.Group;
  /**
   * The material the disc is drawn with: maakRem's own in the detailed build, the one from
   * brakeMaterial in the coarse build.
   */
  schijfMat: THREE.MeshStandardMaterial;
  /** stands in for all of it at a distance; only for cars in a race */
  ver: THREE.Mesh | null;
}

/** Almost the colour of the rubber: the choice "none". */
const INVISIBLE = '#202024';

/**
 * Disc ids that may go to maakRem as they are; maakWiel3D turns any other choice into 'glad'.
 */
const DISCS: readonly string[] = ['glad', 'geboord', 'gesleufd', 'keramisch'];
const isDisc = (id: string): id is DiscKind => DISCS.includes(id);

function sizes(type: string, size: number): Pick<WheelOptions, 'R' | 'hw' | 'rimR'> {
  // The large wheels are scaled up by their hubs, so their rims are small here.
  if (type === 'divez' || type === 'brute') return { R: WHEEL_R, hw: 0.19, rimR: 0.24 };
  const rimR = rimRadius(size);
  // The rim is capped at 0.27 m here: size 19 keeps its 0.262, while size 20 would give 0.282 and
  // is cut to 0.27.
  if (type === 'formule') return { R: WHEEL_R, hw: 0.18, rimR: Math.min(0.27, rimR) };
  return { R: WHEEL_R, hw: 0.165, rimR };
}

/**
 * A whole wheel around its hub, 0.42 m in radius. `side` is +1 for a wheel at +x and -1 for one on
 * the other side; its outer face points away from the car.
 */
export function maakWiel3D(
  type: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  side: number,
  level: QualityLevel,
): Wheel3D {
  // A type without an entry of its own gets the factory rim of gt, so colour, style and size are
  // there to fall back on below.
  const [ownColour, ownStyle, ownSize] = ownValue(VELG_TYPE, type) ?? VELG_TYPE.gt;
  const styleId = chosenInstead(cos, 'velg') ?? ownStyle;
  // A style id that isn't in the table is drawn as standaard.
  const style = ownValue(VELG_STIJLEN, styleId) ?? VELG_STIJLEN.standaard;
  const maat = Number(chosenInstead(cos, 'velgMaat') ?? ownSize);
  const letters = chosenInstead(cos, 'band');
  const coarse = level === 'laag';
  // Both must hold: this wheel is built at the lowest level, and the game itself runs at laag or
  // middel. At hoog or ultra such a wheel is coarse but keeps its bolts and 24 steps.
  const plain = coarse && ['laag', 'middel'].includes(kwaliteit());
  // Without a choice of band, tekstKleur stays unset and the tyre falls back on its own greys.
  const o: WheelOptions = {
    ...sizes(type, maat),
    type,
    env,
    maat,
    seg: plain ? 18 : coarse ? 24 : 96,
    coarse,
    plain,
    tekstKleur: letters === 'zwart' ? INVISIBLE : letters && gekozen(cos, 'band')?.kleur,
  };
  // An empty colour counts as no colour here, because of `||`, and gives way to the factory's.
  const colour = (chosenInstead(cos, 'velgKleur') && gekozen(cos, 'velgKleur')?.kleur) || ownColour;
  // Compares the objects themselves, so style must be the table's own entry; a copy of it would
  // lose its polished lip.
  const lipPolished = style === VELG_STIJLEN.diepbed || style === VELG_STIJLEN.mesh;
  // This set is shared with other wheels that look the same, so changing a material here would
  // change those too.
  const m = velgMaterialen(colour, ownValue(cos, 'velgAfwerking') ?? 'glans', env, lipPolished);

  const draai = new THREE.Group();
  // The edge comes first because it hands back vlakX, from which both the spokes and the hub take
  // their depth.
  const { groep: edge, vlakX } = maakVelgRand(o, style, m.lip, m.binnen);
  const { groep: spokes, dikte } = maakSpaakvlak(o, style, m.vlak, m.zij);
  spokes.position.x = vlakX - dikte - 0.006;
  const tyre = maakBand(o);
  // The coarse hub borrows the lip's material, so merging by material needs no separate mesh for
  // the bolts.
  draai.add(tyre, edge, spokes, maakNaaf(o, style, vlakX, coarse ? m.lip : m.bout, m.donker));
  voegSamenPerMateriaal(draai);
  if (coarse) inOneDraw(draai, tyre.material, tyreMaterial(tyre.material));
  // A half turn rather than a mirror image, which keeps the lettering readable on the other side.
  // The brake isn't part of this group and is told its side instead.
  if (side < 0) draai.rotation.y = Math.PI;

  const disc = chosenInstead(cos, 'remschijf') ?? 'glad';
  const { groep: rem, schijfMat: ownDisc } = maakRem(
    o,
    side,
    isDisc(disc) ? disc : 'glad',
    gekozen(cos, 'remklauw')?.kleur ?? '#55595f',
  );
  voegSamenPerMateriaal(rem);
  const schijfMat = coarse ? brakeMaterial(ownDisc) : ownDisc;
  if (coarse) inOneDraw(rem, ownDisc, schijfMat);
  // Set after merging, on the meshes that are then left in the group.
  for (const mesh of draai.children) mesh.castShadow = true;
  const ver = coarse ? makeFarWheel(o.hw, o.rimR, colour) : null;
  // The simple wheel isn't inside draai here, so it has to be given the same turn.
  if (ver) ver.rotation.y = draai.rotation.y;
  return { draai, rem, schijfMat, ver };
}

/**
 * What holds the wheel on: bolts under a cap with the make's emblem, or one nut in the middle. The
 * plain build does without what would cost a draw of its own.
 */
function maakNaaf(
  o: WheelOptions,
  style: RimStyle,
  faceX: number,
  bolt: THREE.Material,
  dark: THREE.Material,
): THREE.Group {
  const group = new THREE.Group();
  // Puts a part at depth x, at distance r from the axle; angle 0 is straight up and a quarter turn
  // points to +z. With r = 0.072 and a = 0.3 that is y = 0.069 and z = 0.021. The mesh is returned
  // so that a caller can turn it further.
  const place = (
    geo: THREE.BufferGeometry,
    m: THREE.Material | THREE.Material[],
    x = 0,
    r = 0,
    a = 0,
  ) => {
    const mesh = new THREE.Mesh(geo, m);
    mesh.position.set(x, r * Math.cos(a), r * Math.sin(a));
    group.add(mesh);
    return mesh;
  };
  const round = (i: number, n: number) => (i / n) * 2 * Math.PI;
  const frontAt = (r: number) => spokeFrontX(o, style, faceX, r);
  // Both ways out of this branch return, so a centerlock wheel gets no wheel bolts, emblem or
  // valve.
  if (style.centerlock) {
    const x = frontAt(0.04);
    place(axleCylinder(0.046, 0.05, 0.034, 6), bolt, x + 0.015);
    for (let k = 0; k < 6 && !o.plain; k++) {
      const a = round(k, 6);
      // Turned by the angle it stands at, so each block keeps the same side toward the axle.
      place(new THREE.BoxGeometry(0.02, 0.018, 0.03), bolt, x + 0.018, 0.055, a).rotation.x = a;
    }
    const pen = new THREE.MeshStandardMaterial({
      color: '#d61f26',
      roughness: 0.4,
      metalness: 0.3,
      envMap: o.env,
    });
    if (o.plain) {
      place(axleCylinder(0.02, 0.02, 0.02, 6), pen, x + 0.03);
      return group;
    }
    // A torus is made around z; the quarter turn lays it around the axle.
    place(new THREE.TorusGeometry(0.018, 0.0035, 6, 18).rotateY(Math.PI / 2), pen, x + 0.041);
    place(axleCylinder(0.026, 0.026, 0.02, 24), dark, x + 0.03);
    return group;
  }
  if (style.bouten && !o.coarse) {
    // For mesh, with a lip of 0.04 and hw 0.165, this gives 0.165 - 0.004 - 0.006 = 0.155, just
    // inside the tyre's half width.
    const x = o.hw - 0.004 - 0.15 * style.lip;
    for (let i = 0; i < style.bouten; i++) {
      const a = round(i, style.bouten) + 0.3;
      place(axleCylinder(0.0055, 0.0055, 0.008, 8), bolt, x, o.rimR - 0.03, a);
    }
  }
  const boltR = style.bouten ? 0.065 : 0.072;
  // Depth is asked for at the bolts' own radius, so changing boltR moves them along the spoke's
  // front as well.
  const boltX = frontAt(boltR);
  for (let i = 0; i < 5 && !o.plain; i++) {
    const a = round(i, 5) + 0.3;
    place(axleCylinder(0.0105, 0.0115, 0.022, 6), bolt, boltX + 0.005, boltR, a);
    if (!o.coarse) place(axleCylinder(0.014, 0.014, 0.004, 16), dark, boltX + 0.001, boltR, a);
  }
  // The coarse cap stays blank and returns before the emblem's material and drawing are made.
  if (o.coarse) {
    place(axleCylinder(0.044, 0.04, 0.024, o.plain ? 8 : 12), bolt, frontAt(0.044) + 0.008);
    if (!o.plain) place(axleCylinder(0.03, 0.03, 0.002, 12), dark, frontAt(0.044) + 0.021);
    return group;
  }
  const emblem = new THREE.MeshPhysicalMaterial({
    map: naafLogo(o.type),
    roughness: 0.25,
    metalness: 0.4,
    clearcoat: 1,
    clearcoatRoughness: 0.05,
    envMap: o.env,
  });
  // The cap's end face shows its drawing upside down.
  const filler = place(
    axleCylinder(0.044, 0.04, 0.024, 40),
    [bolt, emblem, bolt],
    frontAt(0.044) + 0.008,
  );
  filler.rotation.x = Math.PI;
  // Deeper spokes push the valve further back: diep 0.03 puts it 18 mm behind hw, diep 0.1 puts it
  // 60 mm behind.
  const valveX = o.hw - 0.6 * style.diep;
  place(axleCylinder(0.005, 0.004, 0.03, 8), dark, valveX, o.rimR - 0.045).rotation.z = 0.5;
  return group;
}

/** The make's emblem on a dark cap; the game's own make has its initial in an orange ring. */
function naafLogo(type: string): THREE.Texture {
  const brand = makeIdOf(type);
  // Keyed by make and not by type, so cars of one make share a single drawing.
  return velgTextuur(`naaf ${brand}`, 256, 256, (ctx) => {
    const g = ctx.createRadialGradient(128, 110, 10, 128, 128, 128);
    g.addColorStop(0, '#2b2f38');
    g.addColorStop(1, '#0c0d10');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 256, 256);
    if (brand !== OWN_MAKE) {
      ctx.drawImage(embleemCanvas(brand, 256), 20, 20, 216, 216);
      return;
    }
    ctx.strokeStyle = '#ff6a10';
    ctx.lineWidth = 10;
    ctx.beginPath();
    ctx.arc(128, 128, 112, 0, 2 * Math.PI);
    ctx.stroke();
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillStyle = '#ff7a1a';
    ctx.font = 'italic 900 150px "Plus Jakarta Sans", Arial, sans-serif';
    ctx.fillText(MERKEN[OWN_MAKE].naam[0], 128, 136);
    ctx.fillStyle = '#e5e7eb';
    ctx.font = '800 26px "Plus Jakarta Sans", Arial, sans-serif';
    ctx.fillText('GT', 128, 214);
  });
}
