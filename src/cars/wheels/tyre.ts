import * as THREE from 'three';
import { merkId } from '../../core/brand';
import { type DraaiPunt, gedraaid } from '../base/lathe';
import { velgTextuur, type WheelOptions } from './rimstyles';

type BandSoort = 'straat' | 'rally' | 'divez' | 'slick';

const SOORT: Readonly<Record<string, BandSoort>> = {
  rally: 'rally',
  divez: 'divez',
  brute: 'divez',
  formule: 'slick',
};
const soortVan = (type: string): BandSoort => (Object.hasOwn(SOORT, type) ? SOORT[type] : 'straat');

const OPSCHRIFT: Record<BandSoort, string> = {
  straat: 'VALD GT-R',
  rally: 'VALD GRAVEL R',
  divez: 'VALD MUD BEAST',
  slick: 'VALD RACING SLICK',
};

/** What stands on a tyre, under the name by which the game presents itself. */
const opschrift = (soort: BandSoort): string =>
  merkId() === 'devavi'
    ? OPSCHRIFT[soort].replace('VALD ', 'GRIMMOX ').replace('GT-R', '868')
    : OPSCHRIFT[soort];

/** The tyre's outline, and where its parts lie along it (0..1, from the inner bead to the outer). */
export interface BandProfiel {
  punten: DraaiPunt[];
  loopvlak: readonly [begin: number, eind: number];
  buitenwang: number;
}

const WANG = 16;
const SCHOUDER = 7;
const LOOPVLAK = 16;
const LAATSTE = 2 * (WANG + SCHOUDER) + LOOPVLAK - 1;

export function bandProfiel(R: number, hw: number, r0: number, bol: number): BandProfiel {
  const sh = Math.min(0.045, (R - r0) * 0.32);
  const wang = (s: number): DraaiPunt[] =>
    Array.from({ length: WANG }, (_, i) => {
      const t = i / (WANG - 1);
      const r = r0 + (R - sh - r0) * t;
      if (i === 0) return [r, s * (hw - 0.022)];
      const voet = 0.012 * (1 - Math.min(1, 4 * t));
      return [r, s * (hw - 0.012 + bol * Math.sin(Math.PI * Math.min(1, 1.15 * t)) + voet)];
    });
  const schouder = (s: number): DraaiPunt[] =>
    Array.from({ length: SCHOUDER }, (_, i) => {
      const a = (((i + 1) / SCHOUDER) * Math.PI) / 2;
      return [R - sh + sh * Math.sin(a), s * (hw - sh + sh * Math.cos(a))];
    });
  const loopvlak = Array.from({ length: LOOPVLAK }, (_, i): DraaiPunt => {
    const y = -(hw - sh) + (2 * (hw - sh) * (i + 1)) / (LOOPVLAK + 1);
    return [R - 0.005 * (y / hw) ** 2, y];
  });
  return {
    punten: [
      ...wang(-1),
      ...schouder(-1),
      ...loopvlak,
      ...schouder(1).reverse(),
      ...wang(1).reverse(),
    ],
    loopvlak: [(WANG + SCHOUDER - 1) / LAATSTE, (WANG + SCHOUDER + LOOPVLAK) / LAATSTE],
    buitenwang: (LAATSTE + 1 - WANG) / LAATSTE,
  };
}

/** The points of the outline that the plain build keeps: edges, bulges and both ends of the tread. */
const GROVE_PUNTEN = [0, 7, 18, 22, 30, 39, 43, 48, 54, 61];

const BREED = 2048;
const HOOG = 512;
const LETTERTYPE = '"Plus Jakarta Sans", Arial, sans-serif';
/** Rubber of the sidewall, of the tread and deep in its grooves; reliefVan tells them apart. */
const WANG_KLEUR = '#1c1c1e';
const LOOPVLAK_KLEUR = '#242427';
const GROEF = '#0a0a0b';

/** The tyre with its drawn tread and lettering, axle along x, lettering toward +x. */
export function maakBand(
  o: WheelOptions,
): THREE.Mesh<THREE.BufferGeometry, THREE.MeshStandardMaterial> {
  const soort = soortVan(o.type);
  const profiel = bandProfiel(o.R, o.hw, o.rimR - 0.004, soort === 'divez' ? 0.02 : 0.012);
  const merk = opschrift(soort);
  const maat = soort === 'divez' ? '66 x 43.00 R25' : `275/30 ZR${o.grof ? 20 : o.maat}  98Y`;
  const sleutel = `band ${soort} ${o.tekstKleur ?? ''} ${merk} ${maat}`;
  const kleur = velgTextuur(sleutel, BREED, HOOG, (ctx) => {
    ctx.fillStyle = WANG_KLEUR;
    ctx.fillRect(0, 0, BREED, HOOG);
    tekenLoopvlak(ctx, soort, profiel);
    tekenWang(ctx, (1 - profiel.buitenwang) * HOOG, merk, maat, o.tekstKleur);
  });
  kleur.wrapS = THREE.RepeatWrapping;
  const materiaal = new THREE.MeshStandardMaterial({
    map: kleur,
    // Heights are only felt from close by.
    bumpMap: o.grof ? null : reliefVan(sleutel, kleur),
    bumpScale: 1.6,
    roughness: 0.88,
    metalness: 0,
    envMap: o.env,
    envMapIntensity: 0.25,
    side: THREE.DoubleSide,
  });
  return new THREE.Mesh(
    gedraaid(profiel.punten, o.seg, o.grof ? GROVE_PUNTEN : undefined),
    materiaal,
  );
}

function tekenLoopvlak(
  ctx: CanvasRenderingContext2D,
  soort: BandSoort,
  { loopvlak: [begin, eind] }: BandProfiel,
): void {
  const top = (1 - eind) * HOOG;
  const h = (eind - begin) * HOOG;
  ctx.fillStyle = LOOPVLAK_KLEUR;
  ctx.fillRect(0, top, BREED, h);
  ctx.fillStyle = GROEF;
  const blokken = { straat: 96, rally: 48, divez: 26, slick: 0 }[soort];
  const p = BREED / blokken;
  if (soort === 'straat') {
    for (const t of [0.22, 0.5, 0.78]) ctx.fillRect(0, top + t * h - 3, BREED, 6);
  }
  for (let i = 0; i < blokken; i++) {
    const x = i * p;
    const even = i % 2 === 0;
    const snee = (dx: number, dy: number, b: number, hh: number) =>
      ctx.fillRect(x + dx, top + dy * h, b, hh * h);
    if (soort === 'straat') {
      snee(0, 0.04, 4, 0.16);
      snee(10, 0.84, 4, 0.14);
      snee(even ? -6 : 0, 0.3, 3, 0.14);
      snee(even ? -6 : 0, 0.58, 3, 0.14);
    } else if (soort === 'rally') {
      snee(0, 0, 0.28 * p, 1);
      snee(0.5 * p, even ? 0.45 : 0.1, 0.3 * p, 0.18);
    } else {
      const draai = even ? -0.5 : 0.5;
      for (const [hoek, dy] of [
        [draai, 0],
        [-draai, 0.5],
      ]) {
        ctx.save();
        ctx.translate(x, top);
        ctx.rotate(hoek);
        ctx.fillRect(-0.25 * p, dy * h, 0.32 * p, 0.55 * h);
        ctx.restore();
      }
    }
  }
}

/** Brand and size, twice around, and a thin ring; `h` is the height of the sidewall on the canvas. */
function tekenWang(
  ctx: CanvasRenderingContext2D,
  h: number,
  merk: string,
  maat: string,
  kleur: string | undefined,
): void {
  const fs = Math.max(18, 0.36 * h);
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  const schrijf = (tekst: string, x: number, y: number) => {
    ctx.save();
    ctx.translate(x, y);
    // The top of the canvas lies at the rim.
    ctx.rotate(Math.PI);
    ctx.fillText(tekst, 0, 0);
    ctx.restore();
  };
  ctx.fillStyle = kleur ?? '#5c5d63';
  ctx.font = `900 ${fs}px ${LETTERTYPE}`;
  for (const t of [0.25, 0.75]) schrijf(merk, t * BREED, 0.42 * h);
  ctx.fillStyle = kleur ?? '#505157';
  ctx.font = `700 ${0.45 * fs}px ${LETTERTYPE}`;
  // The one on the seam shows half at either end.
  for (const t of [0, 0.5, 1]) schrijf(maat, t * BREED, 0.45 * h);
  ctx.globalAlpha = kleur ? 0.9 : 0.6;
  ctx.fillStyle = kleur ?? '#3a3b40';
  ctx.fillRect(0, 0.78 * h, BREED, Math.max(2, 0.04 * h));
  ctx.globalAlpha = 1;
}

/** Heights from the drawing: grooves sink, letters rise, everything between is level. */
function reliefVan(sleutel: string, kleur: THREE.CanvasTexture): THREE.Texture {
  const relief = velgTextuur(`${sleutel} relief`, BREED / 2, HOOG / 2, (ctx, w, h) => {
    ctx.drawImage(kleur.image, 0, 0, w, h);
    const beeld = ctx.getImageData(0, 0, w, h);
    const d = beeld.data;
    for (let i = 0; i < d.length; i += 4) {
      const hoogte = d[i] < 14 ? 0 : d[i] > 40 ? 255 : 150;
      d[i] = d[i + 1] = d[i + 2] = hoogte;
    }
    ctx.putImageData(beeld, 0, 0);
  });
  relief.wrapS = THREE.RepeatWrapping;
  relief.colorSpace = THREE.NoColorSpace;
  return relief;
}
