/** Photographed surfaces of the stunt worlds; each is fetched once and stays. */
import * as THREE from 'three';
import type { Vec3 } from '../../../core/base/math';
import { loadPicture, PBR_TEX } from '../../../track/land/groundmaps';

const surface = (name: string): string => `${import.meta.env.BASE_URL}surfaces/${name}.webp`;

/** What a surface looks like until its picture has come. */
const GREY: Vec3 = [0.607, 0.589, 0.565];
const FLAT: Vec3 = [0.5, 0.5, 1];

export const S3TEX = {
  beton: { file: surface('concrete'), mean: GREY },
  betonN: { file: surface('concrete-normal'), mean: FLAT },
  gras: { file: surface('lawn'), mean: [0.212, 0.289, 0.102] as Vec3 },
  asf: { file: PBR_TEX.asf.k, mean: PBR_TEX.asf.gem },
  zand: { file: PBR_TEX.zand.k, mean: PBR_TEX.zand.gem },
  rots: { file: PBR_TEX.rots.k, mean: PBR_TEX.rots.gem },
  sneeuw: { file: PBR_TEX.sneeuw.k, mean: PBR_TEX.sneeuw.gem },
} satisfies Record<string, { file: string; mean: Vec3 }>;

const fetched = new Map<string, THREE.Texture>();

/** A surface, repeated so often across and along. Normal maps hold directions, no colours. */
export function foto(name: keyof typeof S3TEX, across = 1, along = across): THREE.Texture {
  const key = [name, across, along].join();
  let t = fetched.get(key);
  if (!t) {
    const { file, mean } = S3TEX[name];
    t = loadPicture(file, mean);
    t.repeat.set(across, along);
    if (name !== 'betonN') t.colorSpace = THREE.SRGBColorSpace;
    fetched.set(key, t);
  }
  return t;
}
