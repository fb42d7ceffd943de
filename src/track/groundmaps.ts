import * as THREE from 'three';
import { meldFout } from '../core/guard';
import type { Vec3 } from '../core/math';
import means from '../data/groundmeans.json';

export type Vlak = 'asf' | 'gras' | 'zand' | 'rots';

interface Plaatje {
  /** colour picture */
  k: string;
  /** data picture: red height, green roughness, blue light in the crevices */
  d?: string;
  /** mean colour, and the mean taken in linear light, both in display values */
  gem: Vec3;
  lin: Vec3;
}

const pad = (naam: string): string => `${import.meta.env.BASE_URL}textures/${naam}.webp`;

function plaatje(naam: string, { gem, lin }: { gem: number[]; lin: number[] }, data = true) {
  const k = pad(naam);
  const p: Plaatje = { k, gem: [gem[0], gem[1], gem[2]], lin: [lin[0], lin[1], lin[2]] };
  if (data) p.d = pad(`${naam}-data`);
  return p;
}

/** The ground pictures; assets/ground-pictures.mjs draws them. */
export const PBR_TEX = {
  asf: plaatje('asphalt', means.asf),
  gras: plaatje('grass', means.gras),
  zand: plaatje('sand', means.zand),
  rots: plaatje('rock', means.rots),
  sneeuw: plaatje('snow', means.sneeuw, false),
  /** red needles, green leaves, blue bark */
  loof: plaatje('foliage', means.loof, false),
} satisfies Record<Vlak | 'sneeuw' | 'loof', Plaatje>;

const onderweg: Promise<void>[] = [];

/** Resolves when every picture asked for so far stands in its texture (or has failed). */
export const plaatjesKlaar = async (): Promise<void> => {
  await Promise.all(onderweg);
};

/**
 * A repeating texture of a file, in the file's own values: the shaders convert them. Until the file
 * has come it has one colour.
 */
export function laadPlaatje(bestand: string, tot: Vec3): THREE.Texture {
  const doek = document.createElement('canvas');
  doek.width = doek.height = 1;
  const ctx = doek.getContext('2d');
  if (ctx) {
    ctx.fillStyle = `rgb(${tot.map((v) => Math.round(v * 255)).join()})`;
    ctx.fillRect(0, 0, 1, 1);
  }
  const tex = new THREE.Texture<HTMLCanvasElement | HTMLImageElement>(doek);
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  tex.anisotropy = 8;
  tex.needsUpdate = true;
  const beeld = new Image();
  beeld.src = bestand;
  const klaar = beeld.decode().then(
    () => {
      // Its size changes, so the GPU needs a new one.
      tex.dispose();
      tex.image = beeld;
      tex.needsUpdate = true;
    },
    (fout) => meldFout(`picture ${bestand}`, fout),
  );
  onderweg.push(klaar);
  return tex;
}

/** Mean of a data picture until it has come: flat, matt and fully lit. */
const VLAK_DATA: Vec3 = [0.5, 0.9, 1];

export type GrondKaarten = Record<`${Vlak}${'k' | 'd'}`, THREE.Texture>;

let kaarten: GrondKaarten | undefined;

/** The ground's textures, loaded once: surface name followed by k (colour) or d (data). */
export function pbrKaarten(): GrondKaarten {
  const k = (v: Vlak) => laadPlaatje(PBR_TEX[v].k, PBR_TEX[v].gem);
  const d = (v: Vlak) => laadPlaatje(PBR_TEX[v].d ?? '', VLAK_DATA);
  kaarten ??= {
    asfk: k('asf'),
    asfd: d('asf'),
    grask: k('gras'),
    grasd: d('gras'),
    zandk: k('zand'),
    zandd: d('zand'),
    rotsk: k('rots'),
    rotsd: d('rots'),
  };
  return kaarten;
}

/** What the ground shaders read of grass or sand; shared by all of them. */
export interface GrondKanaal {
  kaart: THREE.IUniform<THREE.Texture>;
  gem: THREE.IUniform<THREE.Vector3>;
  lin: THREE.IUniform<THREE.Vector3>;
}

/** The grass and sand of the running race, made with the first textured ground. */
export let GK_GRUNI: Record<'gras' | 'zand', GrondKanaal> | null = null;

/** 1 while the ground is covered with snow. */
export const GK_SNEEUW: THREE.IUniform<number> = { value: 0 };
let sneeuwTex: THREE.Texture | undefined;

function wijsAan(kanaal: GrondKanaal, vlak: 'gras' | 'zand'): void {
  const sneeuwNu = GK_SNEEUW.value > 0;
  const bron = sneeuwNu ? PBR_TEX.sneeuw : PBR_TEX[vlak];
  if (sneeuwNu) sneeuwTex ??= laadPlaatje(bron.k, bron.gem);
  kanaal.kaart.value = sneeuwNu && sneeuwTex ? sneeuwTex : pbrKaarten()[`${vlak}k`];
  kanaal.gem.value.set(...bron.gem);
  kanaal.lin.value.set(...bron.lin);
}

/** The shared grass and sand, pointing at snow or at their own pictures. */
export function gkGrondUni(): Record<'gras' | 'zand', GrondKanaal> {
  const maak = (vlak: 'gras' | 'zand'): GrondKanaal => ({
    kaart: { value: pbrKaarten()[`${vlak}k`] },
    gem: { value: new THREE.Vector3() },
    lin: { value: new THREE.Vector3() },
  });
  GK_GRUNI ??= { gras: maak('gras'), zand: maak('zand') };
  wijsAan(GK_GRUNI.gras, 'gras');
  wijsAan(GK_GRUNI.zand, 'zand');
  return GK_GRUNI;
}

/** Covers the ground of every textured material with snow, or takes it away; no shader changes. */
export function zetSneeuwGrond(aan: boolean): void {
  GK_SNEEUW.value = aan ? 1 : 0;
  if (GK_GRUNI) gkGrondUni();
}
