/*
 * Loads the photographed skies into a bare engine and compares what the themes then promise with
 * the pictures: the fog with the horizon, the sun's place in the picture with the direction of the
 * light. Later tests cover the fall back to the painted sky, and the last one compares the light
 * that reaches the road on each circuit with the night.
 */
import * as THREE from 'three';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import type { Vec3 } from '../../src/core/base/math';
import { keuze } from '../../src/core/base/settings';
import { exposureOf, grafiekGrading, linear, onScreen } from '../../src/core/picture/tone';
import { setUpChains } from '../../src/layers/chains';
import { regionLight } from '../../src/track/land/regions';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';
import { regenThema, THEMES, themeFor } from '../../src/track/model/themes';
import type { CircuitDef } from '../../src/track/model/types';
import { fetchSky, GFX2_LUCHT } from '../../src/track/sky/photosky';
import { buildSkyMesh } from '../../src/track/sky/sky';
import { bareEngine } from '../world/fixture';

/**
 * Worked out while the file loads, because test.each needs its rows before beforeAll has run.
 */
const NAMES = Object.keys(THEMES).filter((name) => name in GFX2_LUCHT);

describe('the photographed skies', () => {
  beforeAll(async () => {
    bareEngine();
    keuze.kwaliteit = 'hoog';
    setUpChains();
    grafiekGrading();
    for (const name of NAMES) await fetchSky(name, true);
  });

  test.each(NAMES)('fog ends up as the horizon of %s, dry and in rain', (name) => {
    const dry = themeFor(name);
    for (const theme of [dry, regenThema(dry)]) {
      // A theme without a photograph has no horizon to compare; the check on the dry theme at the
      // end makes sure this skip cannot leave the test empty.
      if (!theme.gfx2) continue;
      const [r, g, b] = GFX2_LUCHT[theme.gfx2].hor;
      const shown = onScreen(theme.fogCol, exposureOf(theme));
      linear([r, g, b]).forEach((v, k) => {
        expect(shown[k]).toBeCloseTo(v, 2);
      });
    }
    expect(dry.gfx2).toBe(name);
  });

  test.each(NAMES)('the sun of %s stands where the light comes from', (name) => {
    const theme = themeFor(name);
    const [dome] = buildSkyMesh(theme).children;
    if (!(dome instanceof THREE.Mesh)) throw new Error('no dome');
    const { position, uv } = dome.geometry.attributes;
    const [sx, , sz] = theme.sunDir;
    const sun = new THREE.Vector2(sx, sz).normalize();
    const p = new THREE.Vector2();
    let nearest = -1;
    let u = 0;
    for (let k = 0; k < position.count; k++) {
      p.set(position.getX(k), position.getZ(k));
      // Points close to the axis of the dome are left out, as their direction says little.
      // normalize changes p itself, so the dot product on the next line already works with the
      // unit vector.
      if (p.length() < 100 || p.normalize().dot(sun) <= nearest) continue;
      nearest = p.dot(sun);
      u = uv.getX(k);
    }
    // Half a turn is added so that a match lands on 0.5, away from the seam of the picture, and
    // the 10 keeps the remainder positive. With u = 0.998 and zonU = 0.003 the result is 0.495,
    // which is rightly close.
    const off = (u - GFX2_LUCHT[name].zonU + 10.5) % 1;
    expect(Math.abs(off - 0.5)).toBeLessThan(0.01);
  });

  test('one that is broken leaves the painted sky', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const Image = class {
      decode = () => Promise.reject(new Error('broken'));
    };
    vi.stubGlobal('Image', Image);
    await fetchSky('gracht', false);
    expect(warn).toHaveBeenCalledOnce();
    expect(themeFor('gracht').gfx2).toBeUndefined();
    vi.unstubAllGlobals();
    warn.mockRestore();
  });

  test('it stays as dark as the theme says, and "gfx2=0" brings the painted sky back', () => {
    expect(themeFor('ijs').sterren).toBe(THEMES.ijs.sterren);
    vi.stubGlobal('location', { search: '?gfx2=0' });
    expect(themeFor('dag').gfx2).toBeUndefined();
    vi.unstubAllGlobals();
  });
});

test('on "middel" no road lies darker under a shining evening sky than at night', () => {
  keuze.kwaliteit = 'middel';
  const onRoad = ({ id }: CircuitDef): number => {
    const t = regionLight(circuitById(id));
    const bright = ([r, g, b]: Vec3) => 0.2126 * r + 0.7152 * g + 0.0722 * b;
    // Light on level ground: the upward part of the sun's direction weakens a low sun, and the sky
    // adds its share unweakened. The colours are weighed by how bright the eye finds them.
    const sun = (t.zonI ?? 0) * t.sunDir[1] * bright(t.sunCol);
    return sun + (t.luchtI ?? 0) * bright(t.ambTop);
  };
  const circuits = CIRCUITS.filter(({ theme }) => theme !== 'nacht');
  const night = onRoad(circuitById('nacht'));
  expect(circuits.filter((def) => onRoad(def) < night).map(({ id }) => id)).toEqual([]);
});
