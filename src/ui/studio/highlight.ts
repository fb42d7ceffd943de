/** Lets the part of the car that was just changed glow white for a moment. */
import * as THREE from 'three';
import { ownValue } from '../../core/base/storage';

/** How long (s), and how much brighter the part's reflections become. */
const LASTS = 1.6;
const GLOSS = 2.4;
/** White light of its own at most; less where it would turn black tyres grey or bleach the paint. */
const GLOW = 0.12;
const FAINT_GLOW = 0.03;

const WHEEL = ['wiel'];
const STICKER = ['sticker'];
/** The parts that a category changes, as the car's meshes are marked; any other is the paint's. */
const MARK_CAT: Readonly<Record<string, readonly string[]>> = {
  kitKleur: ['voorbumper', 'sideskirts', 'spoiler'],
  sideskirts: ['sideskirts'],
  voorbumper: ['voorbumper'],
  spoiler: ['spoiler'],
  uitlaat: ['uitlaat'],
  kenteken: ['kenteken'],
  vlam: [],
  velg: WHEEL,
  velgKleur: WHEEL,
  velgAfwerking: WHEEL,
  velgMaat: WHEEL,
  band: WHEEL,
  remklauw: WHEEL,
  remschijf: WHEEL,
  sticker: STICKER,
  stickerKleur: STICKER,
  stickerKleur2: STICKER,
  stickerAfwerking: STICKER,
  stickerPlek: STICKER,
  stickerMaat: STICKER,
};
const PAINT = ['lak'];

interface OwnLight {
  gloss: number;
  emissive: THREE.Color;
  strength: number;
}

/** The materials that glow, with their own light: race cars share some of them. */
const lit = new Map<THREE.MeshStandardMaterial, OwnLight>();
let age = 0;
let glow = GLOW;

/** Gives every material its own light back. */
export function endHighlight(): void {
  for (const [m, { gloss, emissive, strength }] of lit) {
    m.envMapIntensity = gloss;
    m.emissive.copy(emissive);
    m.emissiveIntensity = strength;
  }
  lit.clear();
}

/** Begins to light up what a category changes on a car. */
export function markChange(car: THREE.Object3D, cat: string): void {
  endHighlight();
  const parts = ownValue(MARK_CAT, cat) ?? PAINT;
  age = 0;
  glow = parts === PAINT || parts === WHEEL ? FAINT_GLOW : GLOW;
  car.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || !parts.includes(o.userData.kit)) return;
    const materials: THREE.Material[] = Array.isArray(o.material) ? o.material : [o.material];
    for (const m of materials) {
      if (!(m instanceof THREE.MeshStandardMaterial) || lit.has(m)) continue;
      const { envMapIntensity: gloss, emissiveIntensity: strength } = m;
      lit.set(m, { gloss, strength, emissive: m.emissive.clone() });
    }
  });
}

/** One frame of it. */
export function stepHighlight(dt: number): void {
  if (lit.size === 0) return;
  age += dt;
  if (age >= LASTS) {
    endHighlight();
    return;
  }
  const f = Math.sin((age / LASTS) * Math.PI) * (0.6 + 0.4 * Math.sin(14 * age));
  for (const [m, { gloss, emissive, strength }] of lit) {
    m.envMapIntensity = gloss * (1 + GLOSS * f);
    m.emissive
      .copy(emissive)
      .multiplyScalar(strength)
      .addScalar(glow * f);
    m.emissiveIntensity = 1;
  }
}
