/** The street of the opening film: a straight road at night, its lamps, and a city far behind it. */
import * as THREE from 'three';
import { mergeGeometries } from '../../cars/base/merge';
import { canvasTex } from '../../core/shapes/canvas';
import { rand } from '../sparks';
import { Glows, mirrored, streakPicture } from './glows';

const MASTS = 16;
/** From one mast to the next along a row (m). */
const MAST_STEP = 34;
/** Its lamp would shine into the title. */
const IN_THE_WAY = { side: 1, z: -33 };
const BLOCKS = 40;
const STRIPS = 6;

/**
 * Both are scratch values that the next use overwrites: colours are copied into the mesh at once,
 * but a matrix kept in a list has to be cloned.
 */
const at = new THREE.Matrix4();
const colour = new THREE.Color();

/** Copies of a shape, each with its own place and, if need be, colour. */
function copies(
  parent: THREE.Object3D,
  shape: THREE.BufferGeometry,
  material: THREE.Material,
  places: readonly THREE.Matrix4[],
  tint?: (k: number) => THREE.Color,
): THREE.InstancedMesh {
  const mesh = new THREE.InstancedMesh(shape, material, places.length);
  places.forEach((place, k) => {
    mesh.setMatrixAt(k, place);
    if (tint) mesh.setColorAt(k, tint(k));
  });
  mesh.frustumCulled = false;
  parent.add(mesh);
  return mesh;
}

/** The warm glow lies just above the horizon; below it the road hides everything. */
function sky(scene: THREE.Scene): void {
  const map = canvasTex(16, 512, (ctx, w, h) => {
    // The picture's top is the zenith and its middle the horizon, so the gradient ends at half the
    // height, and 0.86 lies about 13° above the horizon. The last colour fills the hidden lower
    // half.
    const air = ctx.createLinearGradient(0, 0, 0, h / 2);
    air.addColorStop(0, '#02030a');
    air.addColorStop(0.62, '#0b1226');
    air.addColorStop(0.86, '#2a1a2c');
    air.addColorStop(0.97, '#7a3a1a');
    air.addColorStop(1, '#8a451e');
    ctx.fillStyle = air;
    ctx.fillRect(0, 0, w, h);
  });
  const dome = new THREE.Mesh(
    new THREE.SphereGeometry(600, 32, 16),
    new THREE.MeshBasicMaterial({ map, side: THREE.BackSide, fog: false, depthWrite: false }),
  );
  // The dome comes first, then the stars, then the rest. It leaves no depth behind, so whatever is
  // drawn later covers it. Its 600 m stay within the camera's reach of 900.
  dome.renderOrder = -2;
  scene.add(mirrored(dome));

  const places: number[] = [];
  for (let k = 0; k < 500; k++) {
    // Between 9° and 77° above the horizon the stars keep clear of the brightest glow; at 560 m
    // they stand inside the dome.
    const [az, up] = [rand(0, 2 * Math.PI), rand(0.15, 1.35)];
    places.push(
      560 * Math.cos(az) * Math.cos(up),
      560 * Math.sin(up),
      560 * Math.sin(az) * Math.cos(up),
    );
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  const stars = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      color: '#cfd8ff',
      size: 1.6,
      sizeAttenuation: false,
      fog: false,
      depthWrite: false,
    }),
  );
  stars.renderOrder = -1;
  scene.add(stars);
}

function markings(scene: THREE.Scene): void {
  const sheet = new THREE.PlaneGeometry().rotateX(-Math.PI / 2);
  const lines = [-5.6, 5.6].map((x) =>
    new THREE.Matrix4().makeScale(0.22, 1, 900).setPosition(x, 0.01, -300),
  );
  for (let d = 0; d < 90; d++)
    lines.push(new THREE.Matrix4().makeScale(0.18, 1, 3).setPosition(0, 0.012, 140 - 10 * d));
  const white = new THREE.Color('#dfe8ff').multiplyScalar(1.2);
  copies(scene, sheet, new THREE.MeshBasicMaterial({ color: white }), lines);

  const kerbs: THREE.Matrix4[] = [];
  for (let k = 0; k < 220; k++)
    for (const x of [-6.2, 6.2])
      kerbs.push(new THREE.Matrix4().makeTranslation(x, 0.03, 140 - 2 * k));
  const block = new THREE.BoxGeometry(0.9, 0.06, 2);
  // The kerbs are listed in pairs, left and right, so k 0 and 1 are red, 2 and 3 grey: both sides
  // match, and the colour changes every 2 m.
  copies(scene, block, new THREE.MeshBasicMaterial(), kerbs, (k) =>
    colour.set(k % 4 < 2 ? '#8a1c1c' : '#9a9ca3').multiplyScalar(0.45),
  );
}

function masts(scene: THREE.Scene, env: THREE.Texture | null): void {
  // Built for the right side, where the arm reaches to the left.
  const pole = new THREE.CylinderGeometry(0.12, 0.18, 11, 10).translate(0, 5.5, 0);
  const arm = new THREE.BoxGeometry(3, 0.15, 0.2).translate(-1.4, 10.9, 0);
  const lamp = new THREE.BoxGeometry(1.2, 0.12, 0.5).translate(-2.4, 10.8, 0);
  const cone = new THREE.CylinderGeometry(0.05, 4.5, 10.6, 24, 1, true).translate(-2.4, 5.4, 0);
  const places: THREE.Matrix4[] = [];
  const feet: { x: number; z: number; side: number }[] = [];
  for (let m = 0; m < MASTS; m++)
    for (const side of [-1, 1]) {
      // The right row stands half a step further on than the left. Its fifth mast comes to 120 -
      // 136 - 17 = -33 and is left out. That test is for equality, so another step or start brings
      // the lamp back unless `IN_THE_WAY` follows.
      const z = 120 - MAST_STEP * m - (side > 0 ? MAST_STEP / 2 : 0);
      if (side === IN_THE_WAY.side && z === IN_THE_WAY.z) continue;
      feet.push({ x: 9.5 * side, z, side });
      // The half turn on the left points the arm over the road there too. The glows below shift by
      // `-2.4 * side` to match: both lamps hang 7.1 m from the middle.
      places.push(
        new THREE.Matrix4().makeRotationY(side > 0 ? 0 : Math.PI).setPosition(9.5 * side, 0, z),
      );
    }
  const metal = new THREE.MeshStandardMaterial({
    color: '#3a3f4a',
    roughness: 0.5,
    metalness: 0.6,
    envMap: env,
  });
  mirrored(copies(scene, mergeGeometries([pole, arm]), metal, places));
  const bright = new THREE.Color('#ffe6b8').multiplyScalar(3);
  mirrored(copies(scene, lamp, new THREE.MeshBasicMaterial({ color: bright }), places));
  // Bright at the lamp and fading downwards. One looks through both walls of many cones and their
  // light adds up, hence so little of each.
  const beam = new THREE.MeshBasicMaterial({
    map: streakPicture(),
    color: '#ffcf90',
    transparent: true,
    opacity: 0.022,
    blending: THREE.AdditiveBlending,
    side: THREE.DoubleSide,
    depthWrite: false,
  });
  copies(scene, cone, beam, places);

  const glows = new Glows(scene, feet.length);
  const pools = new Glows(scene, feet.length, { flat: true });
  feet.forEach(({ x, z, side }, k) => {
    glows.place(k, x - 2.4 * side, 10.7, z, 8);
    glows.tint(k, '#ffd9a0', 0.9);
    pools.place(k, x - 4 * side, 0.02, z, 16);
    pools.tint(k, '#ffb870', 0.6);
  });
  mirrored(glows.mesh);
}

/** A row of windows, some of them dark. */
const windowPicture = (): THREE.Texture =>
  canvasTex(256, 32, (ctx) => {
    // 32 windows across in two rows; about 45 % are dark and keep a trace of light.
    for (let x = 0; x < 256; x += 8)
      for (const y of [3, 18]) {
        ctx.fillStyle = `rgba(255,255,255,${Math.random() < 0.55 ? rand(0.5, 1) : 0.04})`;
        ctx.fillRect(x + 2, y, 5, 10);
      }
  });

function skyline(scene: THREE.Scene): void {
  const houses: THREE.Matrix4[] = [];
  const strips: THREE.Matrix4[] = [];
  for (let g = 0; g < BLOCKS; g++) {
    const [high, wide] = [rand(20, 90), rand(10, 26)];
    // Blocks take turns left and right, and even the widest keeps its wall 47 m from the road's
    // middle.
    const x = (g % 2 ? 1 : -1) * rand(60, 180);
    const z = rand(-500, -120);
    houses.push(new THREE.Matrix4().makeScale(wide, high, wide).setPosition(x, high / 2, z));
    // A strip's middle is at least 4 m up and at least 2 m below the roof, so its 2.4 m stay on
    // the wall. It hangs 5 cm before the side that faces +z; the other sides have no windows.
    for (let k = 0; k < STRIPS; k++)
      strips.push(
        at
          .makeScale(0.8 * wide, 2.4, 1)
          .setPosition(x, 4 + Math.random() * (high - 6), z + wide / 2 + 0.05)
          .clone(),
      );
  }
  const dark = new THREE.MeshBasicMaterial({ color: '#0c101a' });
  mirrored(copies(scene, new THREE.BoxGeometry(), dark, houses));
  const lit = new THREE.MeshBasicMaterial({
    map: windowPicture(),
    transparent: true,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
  });
  const windows = copies(scene, new THREE.PlaneGeometry(), lit, strips, () =>
    colour.set(Math.random() < 0.5 ? '#ffc27a' : '#7ab8ff').multiplyScalar(rand(0.35, 0.75)),
  );
  mirrored(windows);
}

/** What paint and metal mirror: a night with lamps on both sides and a warm horizon. */
export function lampRoom(): THREE.Scene {
  const room = new THREE.Scene();
  // The walls are seen from within and show their back side, the lamps from outside.
  const add = (geo: THREE.BufferGeometry, css: string, strength: number, inside: boolean) => {
    const side = inside ? THREE.BackSide : THREE.FrontSide;
    const color = new THREE.Color(css).multiplyScalar(strength);
    room.add(new THREE.Mesh(geo, new THREE.MeshBasicMaterial({ color, side })));
  };
  add(new THREE.SphereGeometry(50, 32, 16), '#0a0e18', 1, true);
  add(new THREE.CylinderGeometry(45, 45, 4, 32, 1, true).translate(0, 1, 0), '#ff6a20', 1.4, true);
  const lamp = new THREE.BoxGeometry(2, 0.4, 0.4);
  for (let e = 0; e < 10; e++)
    add(lamp.clone().translate(-30 + 7 * e, 18, e % 2 ? 20 : -20), '#ffe2b0', 8, false);
  return room;
}

/** Everything that stands still, but the road itself; in pieces. */
export function* buildStreet(
  scene: THREE.Scene,
  env: THREE.Texture | null,
): Generator<undefined, void> {
  // About half of a thing's colour is left at 100 m, and next to nothing at 300.
  scene.fog = new THREE.FogExp2('#070a12', 0.0085);
  const moon = new THREE.DirectionalLight('#9fb4ff', 1.6);
  moon.position.set(-20, 40, -30);
  // The lamps behind the camera: whatever drives there shows its colours.
  const lamps = new THREE.DirectionalLight('#ffbe88', 2.4);
  lamps.position.set(12, 9, 30);
  // A light counts only for cameras that share a layer with it, so without this the cars in the
  // wet road would miss it.
  scene.add(mirrored(new THREE.HemisphereLight('#5a6a98', '#1a1210', 1.2)));
  // The cars' plain paint knows one such light: the first.
  scene.add(mirrored(lamps), mirrored(moon));
  // Handing back after each part spreads the work over several turns of whoever drives the
  // generator.
  for (const part of [sky, markings, skyline]) {
    part(scene);
    yield;
  }
  masts(scene, env);
  yield;
}
