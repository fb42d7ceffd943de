/*
 * Checks on single vertices how the paint mask tells paint from other surfaces and what repainting
 * does to each. The body is built in magenta, so the share of magenta in a colour tells how much
 * paint is in it. voegLakMaskerToe must run first, since it writes the marks lak and soort;
 * herkleurLak then changes the colours in place.
 */
import * as THREE from 'three';
import { expect, test } from 'vitest';
import { herkleurLak, SURFACE, voegLakMaskerToe } from '../../src/cars/paint/paintmask';

/**
 * Half of full sRGB in linear light. #808080 itself is about 0.216, within the 0.005 that two
 * digits allow.
 */
const HALF = 0.21404;

/** A vertex as the body was built, and what it is once the car is painted #808080. */
test.each([
  { wat: 'paint', bron: [1, 0, 1], lak: 1, soort: SURFACE.other, na: [HALF, HALF, HALF] },
  {
    wat: 'paint in shade',
    bron: [0.5, 0, 0.5],
    lak: 1,
    soort: 0,
    na: [HALF / 2, HALF / 2, HALF / 2],
  },
  {
    wat: 'dark trim mixed from the paint',
    bron: [0.4, 0, 0.4],
    lak: 0,
    soort: 0,
    na: [0.0856, 0.0856, 0.0856],
  },
  {
    wat: 'stripe between paint and white',
    bron: [1, 0.5, 1],
    lak: 0,
    soort: 0,
    na: [0.607, 0.607, 0.607],
  },
  {
    wat: 'glass',
    bron: [0.06, 0.08, 0.13],
    lak: 0,
    soort: SURFACE.glas,
    na: [0.027, 0.036, 0.0585],
  },
  {
    wat: 'carbon',
    bron: [0.07, 0.075, 0.09],
    lak: 0,
    soort: SURFACE.carbon,
    na: [0.07, 0.075, 0.09],
  },
  {
    wat: 'grille',
    bron: [0.021, 0.021, 0.021],
    lak: 0,
    soort: SURFACE.grille,
    na: [0.021, 0.021, 0.021],
  },
  { wat: 'headlight', bron: [2.2, 2.2, 2.1], lak: 0, soort: SURFACE.lamp, na: [2.2, 2.2, 2.1] },
])('the paint mask knows $wat', ({ bron, lak, soort, na }) => {
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('color', new THREE.Float32BufferAttribute(bron, 3));
  voegLakMaskerToe(geo, '#ff00ff');
  expect(geo.attributes.lak.getX(0)).toBe(lak);
  expect(geo.attributes.soort.getX(0)).toBe(soort);
  // Mixed colours keep their share: a stripe half paint and half white becomes (0.214 + 1) / 2 =
  // 0.607. Glass is multiplied by 0.45 for 'donker', so 0.06 becomes 0.027.
  herkleurLak(geo, '#808080', 'donker');
  const { color } = geo.attributes;
  [color.getX(0), color.getY(0), color.getZ(0)].forEach((v, k) => {
    expect(v).toBeCloseTo(na[k], 2);
  });
});
