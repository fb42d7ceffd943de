/** Lights without a source: soft sheets that face the camera or lie flat, many of them in one call. */
import * as THREE from 'three';
import { canvasTex, radialFill } from '../../core/shapes/canvas';

/** Objects on this layer show in the wet road; those on no other only there. */
export const MIRRORED = 1;

/** Lets the road mirror an object with all its parts. */
export function mirrored<O extends THREE.Object3D>(o: O, nowhereElse = false): O {
  o.traverse((part) => {
    if (nowhereElse) part.layers.set(MIRRORED);
    else part.layers.enable(MIRRORED);
  });
  return o;
}

/** A light in damp air: bright in its middle, and without an edge even where many lie together. */
const glowPicture = (): THREE.Texture =>
  canvasTex(128, 128, (ctx) =>
    radialFill(ctx, 128, 1, [
      [0, 'rgba(255,255,255,1)'],
      [0.08, 'rgba(255,255,255,0.62)'],
      [0.2, 'rgba(255,255,255,0.28)'],
      [0.4, 'rgba(255,255,255,0.095)'],
      [0.65, 'rgba(255,255,255,0.024)'],
      [0.85, 'rgba(255,255,255,0.005)'],
      [1, 'rgba(255,255,255,0)'],
    ]),
  );
let glow: THREE.Texture | undefined;

const pose = new THREE.Object3D();
const colour = new THREE.Color();

/** A number of sheets of one picture. Each has a place, a size and a light of its own. */
export class Glows {
  readonly mesh: THREE.InstancedMesh<THREE.PlaneGeometry, THREE.MeshBasicMaterial>;

  constructor(
    parent: THREE.Object3D,
    count: number,
    look: THREE.MeshBasicMaterialParameters & { flat?: boolean } = {},
  ) {
    const { flat = false, ...rest } = look;
    if (flat) rest.side = THREE.DoubleSide;
    glow ??= glowPicture();
    const material = new THREE.MeshBasicMaterial({
      map: glow,
      transparent: true,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      ...rest,
    });
    const sheet = new THREE.PlaneGeometry();
    // Its top lies ahead.
    if (flat) sheet.rotateX(Math.PI / 2);
    else faceCamera(material);
    this.mesh = new THREE.InstancedMesh(sheet, material, count);
    this.mesh.frustumCulled = false;
    for (let k = 0; k < count; k++) {
      this.place(k, 0, 0, 0, 0);
      this.mesh.setColorAt(k, colour.set('#fff'));
    }
    parent.add(this.mesh);
  }

  /** Moves one to a place, with its width and its height or length (m). */
  place(k: number, x: number, y: number, z: number, width: number, other = width): void {
    pose.position.set(x, y, z);
    pose.scale.set(width, other, other);
    pose.updateMatrix();
    this.mesh.setMatrixAt(k, pose.matrix);
    this.mesh.instanceMatrix.needsUpdate = true;
  }

  /** The light of one: red, green, blue. */
  light(k: number, r: number, g: number, b: number): void {
    this.mesh.setColorAt(k, colour.setRGB(r, g, b));
    if (this.mesh.instanceColor) this.mesh.instanceColor.needsUpdate = true;
  }

  /** The same from a colour of the screen and a strength. */
  tint(k: number, css: THREE.ColorRepresentation, strength: number): void {
    const { r, g, b } = colour.set(css);
    this.light(k, r * strength, g * strength, b * strength);
  }
}

/** Every copy turns to whoever looks, the road's mirror too. */
function faceCamera(material: THREE.Material): void {
  material.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader.replace(
      '#include <project_vertex>',
      /* glsl */ `
vec4 mvPosition = modelViewMatrix * vec4(instanceMatrix[3].xyz, 1.0);
mvPosition.xy += position.xy * vec2(instanceMatrix[0][0], instanceMatrix[1][1]);
gl_Position = projectionMatrix * mvPosition;`,
    );
  };
  material.customProgramCacheKey = () => 'faces camera';
}

/** Light that fades along its length; its bright end lies at the top. */
export const streakPicture = (): THREE.Texture =>
  canvasTex(16, 256, (ctx, w, h) => {
    const along = ctx.createLinearGradient(0, 0, 0, h);
    along.addColorStop(0, 'rgba(255,255,255,1)');
    along.addColorStop(0.15, 'rgba(255,255,255,0.6)');
    along.addColorStop(1, 'rgba(255,255,255,0)');
    ctx.fillStyle = along;
    ctx.fillRect(0, 0, w, h);
  });
