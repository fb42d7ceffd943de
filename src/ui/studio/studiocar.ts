/** Puts a car on the turntable of the show room, with its image in the floor and its glow below. */
import * as THREE from 'three';
import { cosItem } from '../../career/cosmetics';
import { voegNummersToe } from '../../cars/badges/decal';
import type { CarModel } from '../../cars/base/types';
import { maakAutoModel } from '../../cars/model';
import type { Vec3 } from '../../core/base/math';
import type { CosmeticChoice } from '../../core/base/settings';
import { canvasTex, radialFill, zachteGloed } from '../../core/shapes/canvas';
import { freeTree, shareMaterial } from '../../core/shapes/release';
import { type Studio, TURNTABLE_TOP } from './studio';

/** How far the front wheels are turned (rad). */
const STEERED = 0.3;
/** How strongly the ground glows by day when a glow was chosen. */
const DAY_GLOW = 0.55;

/** The car in the show room. Sizes in metres. */
export interface ShownCar {
  group: THREE.Group;
  /** radius of the sphere around it, its height, and its rear end (z) */
  R: number;
  H: number;
  rear: number;
  /** how high its body stands over the floor: it may have been lowered */
  up: number;
  /** the ends of its exhausts on the body, where they are known */
  pipes?: readonly Vec3[];
  /** the wheel that close-ups look at: its hub in the car's frame, and its radius */
  wheel: { hub: THREE.Vector3; R: number };
  glow: THREE.MeshBasicMaterial;
  /** the tubes below its sills */
  neon: THREE.MeshBasicMaterial;
  /** opacity of the glow by day */
  glowByDay: number;
}

const byHeight = (bounds: THREE.Box3, { wielen }: CarModel): number => {
  const wheels = new THREE.Box3();
  for (const { pivot } of wielen) wheels.expandByObject(pivot);
  // Cars differ in how low their tyres reach: each comes to stand on them.
  return Math.max(wheels.min.y, bounds.min.y);
};

/** What lies below a car: the shadow that makes it stand on its wheels, and its glow. */
let ground: Record<'shadow' | 'glow' | 'neon', THREE.MeshBasicMaterial> | undefined;

function groundMaterials(): NonNullable<typeof ground> {
  ground ??= {
    shadow: shareMaterial(
      new THREE.MeshBasicMaterial({
        map: canvasTex(128, 128, (ctx, w) =>
          radialFill(ctx, w, 8, [
            [0, 'rgba(0,0,0,0.9)'],
            [0.6, 'rgba(0,0,0,0.55)'],
            [1, 'rgba(0,0,0,0)'],
          ]),
        ),
        transparent: true,
        depthWrite: false,
      }),
    ),
    glow: shareMaterial(
      new THREE.MeshBasicMaterial({
        map: zachteGloed(),
        transparent: true,
        blending: THREE.AdditiveBlending,
        depthWrite: false,
        toneMapped: false,
      }),
    ),
    neon: shareMaterial(new THREE.MeshBasicMaterial({ transparent: true, toneMapped: false })),
  };
  return ground;
}

/** A flat patch below a car. */
function patch(
  size: THREE.Vector3,
  [x, z]: readonly [number, number],
  y: number,
  material: THREE.Material,
  order: number,
): THREE.Mesh {
  const face = new THREE.Mesh(new THREE.PlaneGeometry(size.x * x, size.z * z), material);
  face.rotation.x = -Math.PI / 2;
  face.position.y = y;
  face.renderOrder = order;
  return face;
}

function frontWheel({ wielen }: CarModel): ShownCar['wheel'] {
  const { pivot } = wielen.find((w) => w.front && w.pivot.position.x > 0) ?? wielen[0];
  const bounds = new THREE.Box3().setFromObject(pivot);
  return { hub: bounds.getCenter(new THREE.Vector3()), R: (bounds.max.y - bounds.min.y) / 2 };
}

/** Takes the last car away and gives back what it alone used on the graphics card. */
export function clearTable({ draai, spiegel }: Studio): void {
  const old = draai.getObjectByName('auto');
  spiegel.clear();
  if (!old) return;
  old.removeFromParent();
  freeTree(old);
}

export function placeStudioCar(
  studio: Studio,
  type: string,
  kleur: string,
  cos: CosmeticChoice,
): ShownCar {
  const model = maakAutoModel(type, kleur, cos, studio.env, false);
  clearTable(studio);
  const group = new THREE.Group();
  group.name = 'auto';
  group.add(model.body);
  voegNummersToe(model.body, type, 1);
  for (const { pivot, front } of model.wielen) {
    if (front) pivot.rotation.y += STEERED;
    group.add(pivot);
  }
  const bounds = new THREE.Box3().setFromObject(group);
  const size = bounds.getSize(new THREE.Vector3());
  const lowest = byHeight(bounds, model);
  const wheel = frontWheel(model);

  group.position.y = TURNTABLE_TOP - lowest;
  const image = group.clone();
  image.position.y = -TURNTABLE_TOP - lowest;
  studio.spiegel.add(image);

  const chosen = cosItem('gloed', cos.gloed).kleur;
  const { shadow, glow, neon } = groundMaterials();
  glow.color.set(chosen ?? kleur);
  neon.color.copy(glow.color).multiplyScalar(1.8);
  group.add(
    patch(size, [1.3, 1.15], lowest + 0.006, shadow, 3),
    patch(size, [2.6, 1.7], lowest + 0.012, glow, 4),
    patch(size, [1.5, 1.15], lowest + 0.014, glow, 4),
    ...[-1, 1].map((side) => {
      const tube = new THREE.Mesh(new THREE.BoxGeometry(0.025, 0.02, 0.46 * size.z), neon);
      tube.position.set(side * (size.x / 2 - 0.16), lowest + 0.13, 0);
      return tube;
    }),
  );
  studio.draai.add(group);
  return {
    group,
    R: bounds.getBoundingSphere(new THREE.Sphere()).radius,
    H: bounds.max.y - lowest,
    rear: bounds.min.z,
    up: group.position.y + model.body.position.y,
    pipes: model.pijpen,
    wheel,
    glow,
    neon,
    glowByDay: chosen ? DAY_GLOW : 0,
  };
}
