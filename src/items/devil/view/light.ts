/**
 * The light of the devil mode: dark, and red as in front of an open oven. It is worked out in each
 * frame from what it was at the start, so that nothing of it can stay behind.
 */
import * as THREE from 'three';
import { type Engine, engine } from '../../../core/picture/engine';
import { onScreen } from '../../../core/picture/tone';
import type { RaceState } from '../../../race/model/types';
import { BIOOM } from '../../../track/model/biomes';
import { fireStrength } from '../../view/shaders';
import { devilFade } from '../run';

interface Light {
  exposure: number;
  fog: THREE.Color | null;
  sun: number;
  sunColour: THREE.Color;
  sky: number;
  skyColour: THREE.Color;
  ground: THREE.Color;
}

/**
 * How bright the world is in the midst of it, whatever it was before; snow throws back all it gets.
 * The exposure, which also darkens what needs no light, takes a part of it, down to a least share.
 */
const BRIGHT = { land: 0.5, snow: 0.3 };
const LEAST_EXPOSURE = 0.58;
/** How much the sun counts against the sky, and the shares that each keeps of what is left. */
const SUN = { counts: 0.4, keeps: 0.8 };
const SKY = { keeps: 1.15 };
const RED = {
  fog: new THREE.Color(0x3a0303),
  sun: new THREE.Color(0xffa070),
  sky: new THREE.Color(0xff8868),
  ground: new THREE.Color(0xff7a48),
};

let before: Light | null = null;
/** Factors on exposure and lights in the midst of it. */
const dim = { exposure: 1, lights: 1 };

const lightOf = ({ renderer, scene, sun, hemi }: Engine): Light => ({
  exposure: renderer.toneMappingExposure,
  fog: scene.fog?.color.clone() ?? null,
  sun: sun.intensity,
  sunColour: sun.color.clone(),
  sky: hemi.intensity,
  skyColour: hemi.color.clone(),
  ground: hemi.groundColor.clone(),
});

const brightness = ({ r, g, b }: THREE.Color, strength: number): number =>
  strength * (0.21 * r + 0.72 * g + 0.07 * b);

/** Remembers the light of the race, and how much of it has to go. */
export function keepLight({ circuitDef: { id } }: RaceState): void {
  if (!engine || before) return;
  const was = lightOf(engine);
  before = was;
  const now = brightness(was.skyColour, was.sky) + SUN.counts * brightness(was.sunColour, was.sun);
  const left = Math.min(1, (BIOOM[id] === 'ijs' ? BRIGHT.snow : BRIGHT.land) / now);
  dim.exposure = Math.max(LEAST_EXPOSURE, Math.sqrt(left));
  dim.lights = left / dim.exposure;
}

const fogRed = new THREE.Color();
const tint = new THREE.Color();

/** Turns a light red by a share, as strong as it was: a night stays a night. */
const redden = (light: THREE.Color, was: THREE.Color, red: THREE.Color, k: number): void => {
  tint.copy(red).multiplyScalar(Math.max(was.r, was.g, was.b));
  light.lerpColors(was, tint, k);
};

const part = (whole: number, k: number): number => 1 + (whole - 1) * k;

function setLight(e: Engine, was: Light, k: number): void {
  const { renderer, scene, sun, hemi } = e;
  const exposure = part(dim.exposure, k);
  renderer.toneMappingExposure = was.exposure * exposure;
  fireStrength.value = 1 / exposure;
  if (scene.fog && was.fog) {
    const { r, g, b } = RED.fog;
    fogRed.fromArray(onScreen([r, g, b], was.exposure));
    scene.fog.color.lerpColors(was.fog, fogRed, k);
  }
  sun.intensity = was.sun * part(SUN.keeps * dim.lights, k);
  redden(sun.color, was.sunColour, RED.sun, k);
  hemi.intensity = was.sky * part(SKY.keeps * dim.lights, k);
  redden(hemi.color, was.skyColour, RED.sky, 0.8 * k);
  redden(hemi.groundColor, was.ground, RED.ground, 0.8 * k);
}

/** Puts the light of the race back, exactly. */
export function restoreLight(): void {
  if (engine && before) setLight(engine, before, 0);
  before = null;
}

/** Lights a frame of the running mode. Lightning comes after it, and adds to it. */
export function lightDevil(race: RaceState): void {
  if (engine && before) setLight(engine, before, devilFade(race));
}
