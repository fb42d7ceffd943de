/** Words that stand in the world: layers of the same letters, and a light that runs over them. */
import * as THREE from 'three';
import { canvasTex } from '../core/shapes/canvas';

const WIDE = 1024;
const HIGH = 256;

/** What a text can have besides; without any it lies over everything. */
export interface LetteringLook {
  /** stands among other things, in the air between them */
  solid?: boolean;
  /** a glow around the letters, in their last colour */
  halo?: boolean;
  /** how many times finer than usual it is drawn */
  fine?: number;
}

export interface Lettering {
  group: THREE.Group;
  /** 0 hides it */
  setAlpha: (a: number) => void;
  /** where the light is: across the letters from -0.3 to 1.3 */
  sweep: (u: number) => void;
  /** how strong the glow around them is (0..1) */
  glow: (a: number) => void;
}

const letters =
  (text: string, font: string, paint: (ctx: CanvasRenderingContext2D) => void) =>
  (ctx: CanvasRenderingContext2D, w: number): void => {
    ctx.setTransform(w / WIDE, 0, 0, w / WIDE, 0, 0);
    ctx.font = font;
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    paint(ctx);
    ctx.fillText(text, WIDE / 2, HIGH / 2 + 7, WIDE - 34);
  };

/** The same letters behind them, out of focus. */
function glowAround(
  text: string,
  font: string,
  colour: string,
  width: number,
  height: number,
): THREE.Mesh<THREE.PlaneGeometry, THREE.MeshBasicMaterial> {
  const map = canvasTex(
    WIDE,
    HIGH,
    letters(text, font, (ctx) => {
      // Their shadow, with the letters themselves outside the picture: Safari learned late to blur.
      ctx.shadowColor = colour;
      ctx.shadowBlur = 36;
      ctx.shadowOffsetX = 2 * WIDE;
      ctx.translate(-2 * WIDE, 0);
    }),
  );
  return new THREE.Mesh(
    new THREE.PlaneGeometry(1.15 * width, 1.4 * height),
    new THREE.MeshBasicMaterial({
      map,
      transparent: true,
      opacity: 0,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      fog: false,
    }),
  );
}

/** Builds a text of so many metres; its front faces +z. */
export function filmTekst3D(
  text: string,
  font: string,
  width: number,
  height: number,
  front: readonly string[],
  side: THREE.ColorRepresentation,
  layers: number,
  { solid = false, halo = false, fine = 1 }: LetteringLook = {},
): Lettering {
  const group = new THREE.Group();
  const mask = canvasTex(
    fine * WIDE,
    fine * HIGH,
    letters(text, font, (ctx) => {
      ctx.fillStyle = '#fff';
    }),
  );
  const face = canvasTex(fine * WIDE, fine * HIGH, (ctx, w) => {
    letters(text, font, () => {
      // Below the letters: some are made of pieces that overlap, with an outline around each.
      ctx.lineWidth = 4;
      ctx.lineJoin = 'round';
      ctx.strokeStyle = 'rgba(255,255,255,0.7)';
      ctx.strokeText(text, WIDE / 2, HIGH / 2 + 7, WIDE - 34);
      const g = ctx.createLinearGradient(0, 60, 0, 210);
      front.forEach((colour, k) => {
        g.addColorStop(k / (front.length - 1), colour);
      });
      ctx.fillStyle = g;
    })(ctx, w);
  });
  const plane = new THREE.PlaneGeometry(width, height);
  // Over a track nothing hides the words, also no house that happens to stand before them.
  const plain = { alphaTest: 0.4, transparent: true, fog: false, depthTest: solid };
  // The sides are copies of one plane, dark in the depth: one draw for all of them.
  const sides = new THREE.InstancedMesh(
    plane,
    new THREE.MeshBasicMaterial({ map: mask, ...plain }),
    layers,
  );
  const colour = new THREE.Color();
  const at = new THREE.Matrix4();
  for (let i = 0; i < layers; i++) {
    const deep = layers - i;
    sides.setMatrixAt(i, at.makeTranslation(0, 0, -deep * width * 0.0018));
    sides.setColorAt(i, colour.set(side).multiplyScalar(0.3 + 0.7 * (1 - deep / layers)));
  }
  const top = new THREE.Mesh(plane, new THREE.MeshBasicMaterial({ map: face, ...plain }));
  const light = new THREE.ShaderMaterial({
    uniforms: { mask: { value: mask }, uT: { value: -1 }, uA: { value: 1 } },
    vertexShader: /* glsl */ `
varying vec2 vPlace;
void main() {
  vPlace = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`,
    fragmentShader: /* glsl */ `
uniform sampler2D mask;
uniform float uT, uA;
varying vec2 vPlace;
void main() {
  float far = 9.0 * (vPlace.x - uT + 0.25 * (vPlace.y - 0.5));
  gl_FragColor = vec4(vec3(1.0, 0.95, 0.85) * texture2D(mask, vPlace).a * exp(-far * far) * 1.5 * uA, 1.0);
}`,
    transparent: true,
    depthWrite: false,
    depthTest: solid,
    blending: THREE.AdditiveBlending,
  });
  const glint = new THREE.Mesh(plane, light);
  glint.position.z = 0.02;
  const around = halo ? glowAround(text, font, front[front.length - 1], width, height) : null;
  if (around) {
    around.position.z = -layers * width * 0.0018 - 0.05;
    group.add(around);
  }
  group.add(sides, top, glint);
  for (const o of group.children) {
    o.renderOrder = 50;
    o.frustumCulled = false;
  }
  return {
    group,
    setAlpha: (a) => {
      group.visible = a > 0.01;
      sides.material.opacity = a;
      top.material.opacity = a;
      light.uniforms.uA.value = a;
    },
    sweep: (u) => {
      light.uniforms.uT.value = u;
    },
    glow: (a) => {
      if (around) around.material.opacity = a;
    },
  };
}
