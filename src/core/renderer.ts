import * as THREE from 'three';
import { adresWaarde } from './address';
import { gk203Gpu } from './device';

/**
 * The one place where 3D renderers are made, so that the films can hold or replace the drawing of
 * every canvas of the page.
 */
export function maakRenderer(opties: THREE.WebGLRendererParameters): THREE.WebGLRenderer {
  const r = new THREE.WebGLRenderer({ powerPreference: 'high-performance', ...opties });
  // Asking for compile errors stalls the browser at every new shader.
  r.debug.checkShaderErrors = adresWaarde('shaderfout') === '1';
  // Without a graphics card, sharp textures bring the drawing to a stop.
  if (/llvmpipe|swiftshader/i.test(gk203Gpu())) r.capabilities.getMaxAnisotropy = () => 1;
  r.outputColorSpace = THREE.SRGBColorSpace;
  r.toneMapping = THREE.ACESFilmicToneMapping;
  r.toneMappingExposure = 1;
  return r;
}
