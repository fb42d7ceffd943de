import * as THREE from 'three';
import { expect, test } from 'vitest';
import { installPlainShadows } from '../../src/core/picture/casters';
import { installShortShaders } from '../../src/core/picture/shortshaders';

// Each piece takes the place of a text of the renderer's, which a new version may have changed.
test("the short pieces find their place in the renderer's shaders", () => {
  const { colorspace_pars_fragment: colour, shadowmap_pars_fragment: shadow } = {
    ...THREE.ShaderChunk,
  };
  installShortShaders();
  installPlainShadows();
  expect(THREE.ShaderChunk.colorspace_pars_fragment).not.toBe(colour);
  const own = (text: string, piece: string) => text.split(piece).length - 1;
  for (const [piece, before, after] of [
    ['float depth = texture2D( shadowMap', 1, 0],
    ['vogelDiskSample( 4, 5, phi )', 1, 0],
    ['sampler2D directionalShadowMap', 1, 0],
    ['sampler2DShadow directionalShadowMap', 1, 2],
  ] as const) {
    expect([piece, own(shadow, piece)]).toEqual([piece, before]);
    expect([piece, own(THREE.ShaderChunk.shadowmap_pars_fragment, piece)]).toEqual([piece, after]);
  }
});
