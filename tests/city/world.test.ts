import * as THREE from 'three';
import { expect, it, vi } from 'vitest';
import { STAD2_STEDEN } from '../../src/city/cities';
import { stad2Registreer } from '../../src/city/register';
import { decorAnim } from '../../src/core/picture/engine';
import { gk220Bezem } from '../../src/world/broom';
import { bouw } from '../world/fixture';

stad2Registreer();

/** The driving space: half its width, and the heights between which nothing may be (m). */
const HALF = 7.1;
const LOW = 0.3;
const HIGH = 5;

it.each(STAD2_STEDEN.map((c) => c.id))('%s stands whole and leaves the road free', (id) => {
  const warn = vi.spyOn(console, 'warn');
  const { groep, path, L } = bouw(id, 'middel');
  for (const move of decorAnim) move(0);
  expect(warn.mock.calls).toEqual([]);
  expect(gk220Bezem(groep, path)).toEqual([]);
  // The broom doesn't look into what is drawn by ground cells: all houses are.
  const p = new THREE.Vector3();
  const hits: string[] = [];
  groep.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || o instanceof THREE.InstancedMesh || !o.userData.brok) return;
    const at: THREE.BufferAttribute = o.geometry.getAttribute('position');
    if (!o.geometry.getAttribute('uv')) return;
    for (let k = 0; k < at.count; k++) {
      p.fromBufferAttribute(at, k);
      if (p.y > LOW && p.y < HIGH && L.idx(p.x, p.z, 24).d < HALF)
        hits.push(p.toArray().map(Math.round).join());
    }
  });
  expect(hits).toEqual([]);
});
