/** Lets a car get dirty all over: its paint with the bodykit, its stickers and its wheels. */
import * as THREE from 'three';
import type { RaceModel } from '../base/types';
import { layMud, MUD, type Mud } from '../paint/mud';
import { PaintMaterial } from '../paint/paint';
import { WheelMaterial } from '../wheels/racewheel';

/** Wheels are dirty up to the top. */
const WHEEL_FOOT = new THREE.Vector2(1, 1);

/** Prepares a car of a race before it is drawn first. Its mud then follows `model.mud`. */
export function getsDirty(model: RaceModel): void {
  const { body, wielen } = model;
  if (!(body.material instanceof PaintMaterial)) return;
  body.material.getsMuddy();
  const { mud } = body.material;
  model.mud = mud.uMud;
  const sticker = body.getObjectByName('sticker');
  if (sticker instanceof THREE.Mesh) {
    const m: THREE.Material = sticker.material;
    m.defines = { ...m.defines, [MUD]: '1.0' };
    m.onBeforeCompile = (shader) => layMud(shader, mud);
  }
  const onWheels: Mud = { uMud: mud.uMud, uMudFoot: { value: WHEEL_FOOT } };
  const copies = new Map<WheelMaterial, WheelMaterial>();
  for (const { spin } of wielen) {
    spin.traverse((o) => {
      if (!(o instanceof THREE.Mesh && o.material instanceof WheelMaterial)) return;
      const copy = copies.get(o.material) ?? o.material.muddy(onWheels);
      copies.set(o.material, copy);
      o.material = copy;
    });
  }
}
