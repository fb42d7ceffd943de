/**
 * The one place where 3D renderers are made, so that the films can hold or replace the drawing of
 * every canvas of the page.
 */
import * as THREE from 'three';
import { addressValue } from '../base/address';
import { gk203Gpu, readCard } from '../base/device';

/** While a film is only run through, nothing is drawn; everything that moves goes on. */
export const drawing = { rests: false };

export function makeRenderer(options: THREE.WebGLRendererParameters): THREE.WebGLRenderer {
  const r = new THREE.WebGLRenderer({ powerPreference: 'high-performance', ...options });
  // Asking for compile errors stalls the browser at every new shader.
  r.debug.checkShaderErrors = addressValue('shaderfout') === '1';
  readCard(r.getContext());
  if (/llvmpipe|swiftshader/i.test(gk203Gpu())) {
    // Without a graphics card, sharp textures bring the drawing to a stop.
    const soften = (): void => {
      r.capabilities.getMaxAnisotropy = () => 1;
    };
    soften();
    // The renderer asks anew what the card can do once it has lost it.
    r.domElement.addEventListener('webglcontextrestored', soften);
  }
  r.outputColorSpace = THREE.SRGBColorSpace;
  r.toneMapping = THREE.ACESFilmicToneMapping;
  r.toneMappingExposure = 1;
  const draw = r.render;
  r.render = (scene, camera) => {
    if (!drawing.rests) draw.call(r, scene, camera);
    // Whoever asks where something is must hear the same.
    else if (scene.matrixWorldAutoUpdate) scene.updateMatrixWorld();
  };
  return r;
}
