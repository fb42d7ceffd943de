/** What shiny things mirror: a small scene of sky, ground and, for paint, light panels. */
import * as THREE from 'three';
import type { Vec3 } from '../base/math';
import type { Theme } from '../base/theme';

/** Light panels low in the sky, as a photographer would set them: angle (rad) and width (m). */
const PANELS: readonly (readonly [number, number])[] = [
  [0.6, 468],
  [2.4, 286],
  [4.1, 390],
];

const plain = (colour: Vec3, side: THREE.Side = THREE.DoubleSide) =>
  new THREE.MeshBasicMaterial({ color: new THREE.Color(...colour), side, fog: false });

/** How much brighter than on the screen a photographed sky shines in paint and glass. */
const GFX2_ENV_GAIN = 1.8;
/** A grey sky all around would turn the sea white. */
const OVERCAST_GAIN = 0.85;

/** The same for the sky of a theme. */
export const skyGain = ({ regen }: Pick<Theme, 'regen'>): number =>
  regen ? OVERCAST_GAIN : GFX2_ENV_GAIN;

/** Sets the brightness of a photographed sky; a painted one has none. */
export function brightenSky(sky: THREE.Object3D | null, gain: number): void {
  const dome: unknown = sky?.userData.koepelMat;
  if (dome instanceof THREE.ShaderMaterial) dome.uniforms.uGain.value = gain;
}

/** Sky, a dark ground and a band of land. */
function surroundings(theme: Theme, sky: THREE.Group): THREE.Scene {
  const scene = new THREE.Scene();
  brightenSky(sky, skyGain(theme));
  scene.add(sky);
  const g: Vec3 = theme.grass?.[0] ?? [0.2, 0.3, 0.15];

  const ground = new THREE.Mesh(
    new THREE.CircleGeometry(900, 32),
    plain([0.05 + 0.18 * g[0], 0.05 + 0.18 * g[1], 0.05 + 0.18 * g[2]]),
  );
  ground.rotation.x = -Math.PI / 2;
  ground.position.y = -8;
  scene.add(ground);

  const strip = new THREE.Mesh(
    new THREE.CylinderGeometry(700, 700, 90, 48, 1, true),
    plain([0.03 + 0.22 * g[0], 0.03 + 0.22 * g[1], 0.035 + 0.22 * g[2]], THREE.BackSide),
  );
  strip.position.y = 20;
  scene.add(strip);
  return scene;
}

function sunIn(theme: Theme): THREE.Mesh {
  const strength = theme.naam === 'nacht' ? 1.5 : 2.2;
  const [r, gr, b] = theme.sunCol;
  const sun = new THREE.Mesh(
    new THREE.SphereGeometry(28, 12, 8),
    plain([r * strength, gr * strength, b * strength]),
  );
  const d = theme.sunDir;
  sun.position.set(600 * d[0], Math.max(40, 600 * d[1]), 600 * d[2]);
  return sun;
}

/** What open water mirrors. No sun shines on it in rain. */
export function openScene(theme: Theme, sky: THREE.Group): THREE.Scene {
  const scene = surroundings(theme, sky);
  if (!theme.regen) scene.add(sunIn(theme));
  return scene;
}

/** What car paint mirrors: also light panels, which would stand in water as pale fields. */
export function reflectionScene(theme: Theme, sky: THREE.Group): THREE.Scene {
  const scene = surroundings(theme, sky).add(sunIn(theme));
  for (const [angle, width] of PANELS) {
    const panel = new THREE.Mesh(new THREE.PlaneGeometry(width, 70), plain([1.6, 1.6, 1.65]));
    panel.position.set(Math.cos(angle) * 650, 120, Math.sin(angle) * 650);
    panel.lookAt(0, 120, 0);
    scene.add(panel);
  }
  return scene;
}
