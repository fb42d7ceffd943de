import * as THREE from 'three';
import type { QualityLevel } from '../../core/quality';
import type { CosmeticChoice } from '../../core/settings';
import { eigen } from '../../core/storage';
import { embleemCanvas } from '../badges/emblems';
import { asCilinder } from '../base/lathe';
import { afwijkend, gekozen } from '../base/look';
import { EIGEN_MERK, MERKEN, merkIdVan } from '../base/makes';
import { voegSamenPerMateriaal } from '../base/merge';
import { maakRem, type SchijfSoort } from './brake';
import { WIEL_R } from './mounts';
import { bandMateriaal, inEenDraw, remMateriaal } from './racewheel';
import { maakSpaakvlak, maakVelgRand, spaakX } from './rim';
import {
  VELG_STIJLEN,
  VELG_TYPE,
  type VelgStijl,
  velgMaterialen,
  velgStraal,
  velgTextuur,
  type WheelOptions,
} from './rimstyles';
import { maakBand } from './tyre';
import { maakWielVer } from './wheellod';

export interface Wiel3D {
  /** what turns: tyre, rim and hub */
  draai: THREE.Group;
  /** disc and calliper */
  rem: THREE.Group;
  schijfMat: THREE.MeshStandardMaterial;
  /** stands in for all of it at a distance; only for cars in a race */
  ver: THREE.Mesh | null;
}

/** Almost the colour of the rubber: the choice "none". */
const ONZICHTBAAR = '#202024';

const SCHIJVEN: readonly string[] = ['glad', 'geboord', 'gesleufd', 'keramisch'];
const isSchijf = (id: string): id is SchijfSoort => SCHIJVEN.includes(id);

function maten(type: string, maat: number): Pick<WheelOptions, 'R' | 'hw' | 'rimR'> {
  // The large wheels are scaled up by their hubs, so their rims are small here.
  if (type === 'divez' || type === 'brute') return { R: WIEL_R, hw: 0.19, rimR: 0.24 };
  const rimR = velgStraal(maat);
  if (type === 'formule') return { R: WIEL_R, hw: 0.18, rimR: Math.min(0.27, rimR) };
  return { R: WIEL_R, hw: 0.165, rimR };
}

/**
 * A whole wheel around its hub, 0.42 m in radius. `kant` is +1 for a wheel at +x and -1 for one on
 * the other side; its outer face points away from the car.
 */
export function maakWiel3D(
  type: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  kant: number,
  niveau: QualityLevel,
): Wiel3D {
  const [eigenKleur, eigenStijl, eigenMaat] = eigen(VELG_TYPE, type) ?? VELG_TYPE.gt;
  const stijlId = afwijkend(cos, 'velg') ?? eigenStijl;
  const stijl = eigen(VELG_STIJLEN, stijlId) ?? VELG_STIJLEN.standaard;
  const maat = Number(afwijkend(cos, 'velgMaat') ?? eigenMaat);
  const letters = afwijkend(cos, 'band');
  const grof = niveau === 'laag';
  const o: WheelOptions = {
    ...maten(type, maat),
    type,
    env,
    maat,
    seg: grof ? 36 : 96,
    grof,
    tekstKleur: letters === 'zwart' ? ONZICHTBAAR : letters && gekozen(cos, 'band')?.kleur,
  };
  const kleur = (afwijkend(cos, 'velgKleur') && gekozen(cos, 'velgKleur')?.kleur) || eigenKleur;
  const lipGepolijst = stijl === VELG_STIJLEN.diepbed || stijl === VELG_STIJLEN.mesh;
  const m = velgMaterialen(kleur, eigen(cos, 'velgAfwerking') ?? 'glans', env, lipGepolijst);

  const draai = new THREE.Group();
  const { groep: rand, vlakX } = maakVelgRand(o, stijl, m.lip, m.binnen);
  const { groep: spaken, dikte } = maakSpaakvlak(o, stijl, m.vlak, m.zij);
  spaken.position.x = vlakX - dikte - 0.006;
  const band = maakBand(o);
  draai.add(band, rand, spaken, maakNaaf(o, stijl, vlakX, grof ? m.lip : m.bout, m.donker));
  voegSamenPerMateriaal(draai);
  if (grof) inEenDraw(draai, band.material, bandMateriaal(band.material));
  if (kant < 0) draai.rotation.y = Math.PI;

  const schijf = afwijkend(cos, 'remschijf') ?? 'glad';
  const { groep: rem, schijfMat: los } = maakRem(
    o,
    kant,
    isSchijf(schijf) ? schijf : 'glad',
    gekozen(cos, 'remklauw')?.kleur ?? '#55595f',
  );
  voegSamenPerMateriaal(rem);
  const schijfMat = grof ? remMateriaal(los) : los;
  if (grof) inEenDraw(rem, los, schijfMat);
  for (const mesh of draai.children) mesh.castShadow = true;
  const ver = grof ? maakWielVer(o.hw, o.rimR, kleur) : null;
  if (ver) ver.rotation.y = draai.rotation.y;
  return { draai, rem, schijfMat, ver };
}

/**
 * What holds the wheel on: bolts under a cap with the make's emblem, or one nut in the middle. The
 * plain build does without what would cost a draw of its own.
 */
function maakNaaf(
  o: WheelOptions,
  stijl: VelgStijl,
  vlakX: number,
  bout: THREE.Material,
  donker: THREE.Material,
): THREE.Group {
  const groep = new THREE.Group();
  const zet = (
    geo: THREE.BufferGeometry,
    m: THREE.Material | THREE.Material[],
    x = 0,
    r = 0,
    a = 0,
  ) => {
    const mesh = new THREE.Mesh(geo, m);
    mesh.position.set(x, r * Math.cos(a), r * Math.sin(a));
    groep.add(mesh);
    return mesh;
  };
  const rond = (i: number, n: number) => (i / n) * 2 * Math.PI;
  const op = (r: number) => spaakX(o, stijl, vlakX, r);
  if (stijl.centerlock) {
    const x = op(0.04);
    zet(asCilinder(0.046, 0.05, 0.034, 6), bout, x + 0.015);
    for (let k = 0; k < 6; k++) {
      const a = rond(k, 6);
      zet(new THREE.BoxGeometry(0.02, 0.018, 0.03), bout, x + 0.018, 0.055, a).rotation.x = a;
    }
    const pen = new THREE.MeshStandardMaterial({
      color: '#d61f26',
      roughness: 0.4,
      metalness: 0.3,
      envMap: o.env,
    });
    zet(new THREE.TorusGeometry(0.018, 0.0035, 6, 18).rotateY(Math.PI / 2), pen, x + 0.041);
    zet(asCilinder(0.026, 0.026, 0.02, 24), donker, x + 0.03);
    return groep;
  }
  if (stijl.bouten && !o.grof) {
    const x = o.hw - 0.004 - 0.15 * stijl.lip;
    for (let i = 0; i < stijl.bouten; i++) {
      const a = rond(i, stijl.bouten) + 0.3;
      zet(asCilinder(0.0055, 0.0055, 0.008, 8), bout, x, o.rimR - 0.03, a);
    }
  }
  const boutR = stijl.bouten ? 0.065 : 0.072;
  const boutX = op(boutR);
  for (let i = 0; i < 5; i++) {
    const a = rond(i, 5) + 0.3;
    zet(asCilinder(0.0105, 0.0115, 0.022, 6), bout, boutX + 0.005, boutR, a);
    if (!o.grof) zet(asCilinder(0.014, 0.014, 0.004, 16), donker, boutX + 0.001, boutR, a);
  }
  if (o.grof) {
    zet(asCilinder(0.044, 0.04, 0.024, 12), bout, op(0.044) + 0.008);
    zet(asCilinder(0.03, 0.03, 0.002, 12), donker, op(0.044) + 0.021);
    return groep;
  }
  const embleem = new THREE.MeshPhysicalMaterial({
    map: naafLogo(o.type),
    roughness: 0.25,
    metalness: 0.4,
    clearcoat: 1,
    clearcoatRoughness: 0.05,
    envMap: o.env,
  });
  // The cap's end face shows its drawing upside down.
  const dop = zet(asCilinder(0.044, 0.04, 0.024, 40), [bout, embleem, bout], op(0.044) + 0.008);
  dop.rotation.x = Math.PI;
  const ventielX = o.hw - 0.6 * stijl.diep;
  zet(asCilinder(0.005, 0.004, 0.03, 8), donker, ventielX, o.rimR - 0.045).rotation.z = 0.5;
  return groep;
}

/** The make's emblem on a dark cap; the game's own make has its initial in an orange ring. */
function naafLogo(type: string): THREE.Texture {
  const merk = merkIdVan(type);
  return velgTextuur(`naaf ${merk}`, 256, 256, (ctx) => {
    const g = ctx.createRadialGradient(128, 110, 10, 128, 128, 128);
    g.addColorStop(0, '#2b2f38');
    g.addColorStop(1, '#0c0d10');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 256, 256);
    if (merk !== EIGEN_MERK) {
      ctx.drawImage(embleemCanvas(merk, 256), 20, 20, 216, 216);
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
    ctx.fillText(MERKEN[EIGEN_MERK].naam[0], 128, 136);
    ctx.fillStyle = '#e5e7eb';
    ctx.font = '800 26px "Plus Jakarta Sans", Arial, sans-serif';
    ctx.fillText('GT', 128, 214);
  });
}
