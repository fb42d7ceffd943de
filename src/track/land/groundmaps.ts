/** The pictures of the ground: loading, sharing, and snow over all of them. */
import * as THREE from 'three';
import { layerOn } from '../../core/base/address';
import { fetchPicture } from '../../core/base/files';
import { reportFault } from '../../core/base/guard';
import type { Vec3 } from '../../core/base/math';
import { gfx2Aan } from '../../core/picture/photolayer';
import means from '../../data/groundmeans.json';
import surfaces from '../../data/surfaces.json';

export type GroundSurface = 'asf' | 'gras' | 'zand' | 'rots';

interface GroundPicture {
  /** colour picture */
  k: string;
  /** data picture: red height, green roughness, blue light in the crevices */
  d?: string;
  /** mean colour, and the mean taken in linear light, both in display values */
  gem: Vec3;
  lin: Vec3;
}

function picture(
  name: string,
  { gem, lin }: { gem: number[]; lin: number[] },
  data = true,
  folder = 'textures',
): GroundPicture {
  const pad = `${import.meta.env.BASE_URL}${folder}/${name}`;
  const p: GroundPicture = {
    k: `${pad}.webp`,
    gem: [gem[0], gem[1], gem[2]],
    lin: [lin[0], lin[1], lin[2]],
  };
  if (data) p.d = `${pad}-data.webp`;
  return p;
}

/** The ground pictures; assets/ground-pictures.mjs draws them. */
export const PBR_TEX = {
  asf: picture('asphalt', means.asf),
  gras: picture('grass', means.gras),
  zand: picture('sand', means.zand),
  rots: picture('rock', means.rots),
  sneeuw: picture('snow', means.sneeuw, false),
  /** red needles, green leaves, blue bark */
  loof: picture('foliage', means.loof, false),
} satisfies Record<GroundSurface | 'sneeuw' | 'loof', GroundPicture>;

const underWay: Promise<void>[] = [];
const told = new Set<string>();
/** Another try for each picture that couldn't be had. */
const missing: (() => void)[] = [];

/** Resolves when every picture asked for so far stands in its texture (or has failed). */
export const picturesReady = async (): Promise<void> => {
  await Promise.all(underWay);
};

/**
 * A repeating texture of a file, in the file's own values: the shaders convert them. Until the file
 * has come it has one colour; `instead` gives what is shown while it can't be had.
 */
export function loadPicture(file: string, end: Vec3, instead?: () => THREE.Texture): THREE.Texture {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 1;
  const ctx = canvas.getContext('2d');
  if (ctx) {
    ctx.fillStyle = `rgb(${end.map((v) => Math.round(v * 255)).join()})`;
    ctx.fillRect(0, 0, 1, 1);
  }
  const tex: THREE.Texture = new THREE.Texture(canvas);
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  tex.anisotropy = 8;
  tex.needsUpdate = true;
  const show = (image: unknown): void => {
    // Its size changes, so the GPU needs a new one.
    tex.dispose();
    tex.image = image;
    tex.needsUpdate = true;
  };
  const load = (): void => {
    const done = fetchPicture(file).then(show, (error) => {
      reportFault(`picture ${file}`, error, told);
      if (instead) show(instead().image);
      missing.push(load);
    });
    underWay.push(done);
  };
  load();
  return tex;
}

/** Asks again for what couldn't be had; nobody waits for it. */
export function fetchMissingPictures(): void {
  for (const load of missing.splice(0)) load();
}

/** Mean of a data picture until it has come: flat, matt and fully lit. */
const FLAT_DATA: Vec3 = [0.5, 0.9, 1];

export type GroundMaps = Record<`${GroundSurface}${'k' | 'd'}`, THREE.Texture>;

let maps: GroundMaps | undefined;

/** The richer pictures of the photo layer, with a mown lawn for grass. */
function takeSurfaces(): void {
  const surface = (name: keyof typeof surfaces) =>
    picture(surfaces[name].file, surfaces[name], true, 'surfaces');
  PBR_TEX.asf = surface('asf');
  PBR_TEX.gras = surface(layerOn('v189') ? 'gazon' : 'gras');
  PBR_TEX.zand = surface('zand');
  PBR_TEX.rots = surface('rots');
}

/** The ground's textures, loaded once: surface name followed by k (colour) or d (data). */
export function pbrKaarten(): GroundMaps {
  if (!maps && gfx2Aan()) takeSurfaces();
  const k = (v: GroundSurface) => loadPicture(PBR_TEX[v].k, PBR_TEX[v].gem);
  const d = (v: GroundSurface) => loadPicture(PBR_TEX[v].d ?? '', FLAT_DATA);
  maps ??= {
    asfk: k('asf'),
    asfd: d('asf'),
    grask: k('gras'),
    grasd: d('gras'),
    zandk: k('zand'),
    zandd: d('zand'),
    rotsk: k('rots'),
    rotsd: d('rots'),
  };
  return maps;
}

/** What the ground shaders read of grass or sand; shared by all of them. */
export interface GroundChannel {
  kaart: THREE.IUniform<THREE.Texture>;
  gem: THREE.IUniform<THREE.Vector3>;
  lin: THREE.IUniform<THREE.Vector3>;
}

/** The grass and sand of the running race, made with the first textured ground. */
let GK_GRUNI: Record<'gras' | 'zand', GroundChannel> | null = null;

/** 1 while the ground is covered with snow. */
export const GK_SNOW: THREE.IUniform<number> = { value: 0 };
let snowTex: THREE.Texture | undefined;

function pointTo(channel: GroundChannel, face: 'gras' | 'zand'): void {
  const snowNow = GK_SNOW.value > 0;
  const source = snowNow ? PBR_TEX.sneeuw : PBR_TEX[face];
  if (snowNow) snowTex ??= loadPicture(source.k, source.gem);
  channel.kaart.value = snowNow && snowTex ? snowTex : pbrKaarten()[`${face}k`];
  channel.gem.value.set(...source.gem);
  channel.lin.value.set(...source.lin);
}

/** The shared grass and sand, pointing at snow or at their own pictures. */
export function gkGrondUni(): Record<'gras' | 'zand', GroundChannel> {
  const make = (face: 'gras' | 'zand'): GroundChannel => ({
    kaart: { value: pbrKaarten()[`${face}k`] },
    gem: { value: new THREE.Vector3() },
    lin: { value: new THREE.Vector3() },
  });
  GK_GRUNI ??= { gras: make('gras'), zand: make('zand') };
  pointTo(GK_GRUNI.gras, 'gras');
  pointTo(GK_GRUNI.zand, 'zand');
  return GK_GRUNI;
}

/** Covers the ground of every textured material with snow, or takes it away; no shader changes. */
export function setSnowGround(on: boolean): void {
  GK_SNOW.value = on ? 1 : 0;
  if (GK_GRUNI) gkGrondUni();
}
