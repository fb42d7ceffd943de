/** Where a stunt track begins and ends: the start tower, the finish plaza, and a gate at each. */
import * as THREE from 'three';
import { voegSamenPerMateriaal } from '../../cars/base/merge';
import { merkVol } from '../../core/base/brand';
import { rng } from '../../core/base/noise';
import { canvasTex } from '../../core/shapes/canvas';
import { HEAVY } from '../../core/shapes/lettering';
import { punt } from '../point';
import type { StuntTrack, StuntTrackPoint } from '../types';
import { matrixAt } from '../world/surfaces/skin';

/** Distances of the two gates from the start and from the end (m). */
const GATES = { start: 36, finish: 2 };
/** The garage behind the start, and the road behind the finish (m). */
const TOWER = 26;
const PLAZA = 60;

interface Materials {
  concrete: THREE.Material;
  dark: THREE.Material;
  light: THREE.Material;
  deck: THREE.Material;
}

/**
 * Made once for both ends of the track: tower and plaza share these four, while each gate makes
 * its own dark and light.
 */
function materials(colour: string): Materials {
  const specks = canvasTex(256, 256, (ctx) => {
    // The fixed seed puts the specks in the same places on every call.
    const r = rng(41);
    ctx.fillStyle = '#4b4f58';
    ctx.fillRect(0, 0, 256, 256);
    ctx.fillStyle = 'rgba(255,255,255,0.06)';
    for (let i = 0; i < 400; i++) ctx.fillRect(256 * r(), 256 * r(), 2, 2);
  });
  return {
    concrete: new THREE.MeshStandardMaterial({ color: '#c9ccd2', roughness: 0.8 }),
    dark: new THREE.MeshStandardMaterial({ color: '#1a1d24', roughness: 0.5, metalness: 0.4 }),
    light: new THREE.MeshBasicMaterial({ color: colour, toneMapped: false }),
    deck: new THREE.MeshStandardMaterial({ map: specks, roughness: 0.9 }),
  };
}

/** A lettered board that shines a little. */
function board(text: string, colour: string, w: number, h: number, px: number) {
  const map = canvasTex(w, h, (ctx) => {
    ctx.fillStyle = '#0d0f14';
    ctx.fillRect(0, 0, w, h);
    ctx.fillStyle = colour;
    ctx.fillRect(0, h - h / 8, w, h / 8);
    ctx.fillStyle = '#fff';
    ctx.font = `${px}px ${HEAVY}`;
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    // The last argument squeezes a long text until it leaves 30 pixels free at either side.
    ctx.fillText(text, w / 2, 0.45 * h, w - 60);
  });
  // The picture is also the emissive map, so white letters glow and the dark ground hardly does.
  return new THREE.MeshStandardMaterial({
    map,
    emissive: '#ffffff',
    emissiveMap: map,
    emissiveIntensity: 0.4,
    roughness: 0.5,
  });
}

/** Puts boxes upright beside a point of the road: along, across and up from it (m). */
function upright(group: THREE.Object3D, q: StuntTrackPoint) {
  // Takes only the compass direction of the road and drops its slope and bank, so the boxes stay
  // plumb. The holder's z then points along the road: a road towards +x gives a quarter turn.
  const heading = Math.atan2(q.t[0], q.t[2]);
  const holder = new THREE.Group();
  holder.position.set(...q.p);
  holder.rotation.y = heading;
  // The holder becomes the group's last child, which tower counts on.
  group.add(holder);
  // The ranges are edges, low before high, while x is the middle. A z range of -26 to 0 gives a
  // box 26 m long around -13.
  return (
    [z0, z1]: readonly [number, number],
    x: number,
    width: number,
    [y0, y1]: readonly [number, number],
    material: THREE.Material,
  ): void => {
    const o = new THREE.Mesh(new THREE.BoxGeometry(width, y1 - y0, z1 - z0), material);
    o.position.set(x, (y0 + y1) / 2, (z0 + z1) / 2);
    o.castShadow = o.receiveShadow = true;
    holder.add(o);
  };
}

/** A gate over the road that leans with it. */
function s3Poort(
  group: THREE.Object3D,
  track: StuntTrack,
  s: number,
  colour: string,
  text: string,
): void {
  const q = punt(track, s);
  // On a road 12 m wide the posts stand 7.2 m from the middle, which leaves 0.75 m between the
  // road's edge and their inner faces.
  const b = q.b / 2 + 1.2;
  const dark = new THREE.MeshStandardMaterial({
    color: '#15171c',
    roughness: 0.35,
    metalness: 0.7,
  });
  const light = new THREE.MeshBasicMaterial({ color: colour, toneMapped: false });
  const gate = new THREE.Group();
  const box = (w: number, h: number, d: number, x: number, y: number, material: THREE.Material) => {
    const o = new THREE.Mesh(new THREE.BoxGeometry(w, h, d), material);
    o.position.set(x, y, 0);
    o.castShadow = material === dark;
    gate.add(o);
  };
  for (const side of [-1, 1]) {
    box(0.9, 8, 0.9, side * b, 4, dark);
    // The strip sits in the post's inner face and sticks out 0.11 m towards the road. It's also
    // slightly deeper than the post, so that their faces don't coincide and flicker.
    box(0.2, 7.4, 0.94, side * (b - 0.46), 4, light);
  }
  box(2 * b + 0.9, 2.1, 0.86, 0, 8.4, dark);
  const letters = board(text, colour, 1024, 160, 104);
  for (const face of [-1, 1]) {
    const o = new THREE.Mesh(new THREE.PlaneGeometry(2 * b + 0.9, 1.9), letters);
    // The beam's faces lie at 0.43 m, so the lettering hangs 0.03 m before them.
    o.position.set(0, 8.4, 0.46 * face);
    // A plane shows its front towards +z; without the half turn the rear board would be invisible
    // from behind.
    if (face < 0) o.rotation.y = Math.PI;
    gate.add(o);
  }
  // The parts were placed around the origin with the road at height 0, so one matrix moves the
  // whole gate into place.
  gate.applyMatrix4(matrixAt(q));
  group.add(gate);
}

function tower(group: THREE.Object3D, track: StuntTrack, colour: string, m: Materials): void {
  const q = punt(track, 0);
  const width = q.b + 8;
  // The block reaches 0.2 m below world height 0, and is at least 6 m deep: 10.2 m for a road at
  // 10 m, 6 m for one at 3 m.
  const deep = Math.max(6, q.p[1] + 0.2);
  const box = upright(group, q);
  box([-TOWER, 0], 0, width, [-deep, -0.25], m.concrete);
  // The deck ends 0.05 m below the road point, so it can't flicker through a road surface at that
  // height.
  box([-TOWER, 0], 0, width, [-0.25, -0.05], m.deck);
  // This closes the back and leaves 22 m of open floor up to the start.
  box([-TOWER, -22], 0, width, [0, 9], m.dark);
  for (const side of [-1, 1]) {
    box([-TOWER, 0], side * (width / 2 - 0.6), 1.2, [0, 9], m.dark);
    // Two lines of light along each wall, 0.01 m clear of its inner face.
    for (const y of [2.2, 5.6])
      box([-25.8, -0.2], side * (width / 2 - 1.27), 0.12, [y, y + 0.3], m.light);
  }
  box([-TOWER, 2], 0, width + 1, [9, 10.2], m.dark);
  const name = new THREE.Mesh(
    new THREE.PlaneGeometry(width, width / 8),
    board(merkVol().toUpperCase(), colour, 1024, 128, 84),
  );
  // The roof's front edge lies at 2 m and its middle at 9.6 m, so the name hangs just before it.
  name.position.set(0, 9.6, 2.06);
  // This must be the holder that upright added, so that the name turns with the tower. Add nothing
  // else to the group in between.
  group.children[group.children.length - 1].add(name);
}

function plaza(group: THREE.Object3D, track: StuntTrack, colour: string, m: Materials): void {
  const q = punt(track, track.lengte - 0.5);
  const width = q.b + 10;
  const deep = Math.max(4, q.p[1] + 0.2);
  const box = upright(group, q);
  box([-1, PLAZA], 0, width, [-deep, -0.25], m.concrete);
  // The top lies 0.01 m under the bottom of the chequered strip, which rises 0.01 m above the road
  // point.
  box([-1, PLAZA], 0, width, [-0.25, -0.03], m.deck);
  const chequers = canvasTex(256, 64, (ctx) => {
    for (let x = 0; x < 16; x++)
      for (let y = 0; y < 4; y++) {
        ctx.fillStyle = (x + y) % 2 ? '#f5f5f5' : '#111';
        ctx.fillRect(16 * x, 16 * y, 16, 16);
      }
  });
  box(
    [0, 3],
    0,
    q.b,
    [-0.02, 0.01],
    new THREE.MeshStandardMaterial({ map: chequers, roughness: 0.6 }),
  );
  for (const side of [-1, 1]) {
    const x = side * (width / 2 - 0.3);
    box([0, PLAZA], x, 0.6, [0, 1], m.dark);
    // Being 0.02 m wider than the wall, the light shows as an edge on both sides.
    box([0, PLAZA], x, 0.62, [1, 1.12], m.light);
  }
  const net = canvasTex(256, 128, (ctx) => {
    ctx.fillStyle = colour;
    ctx.fillRect(0, 0, 256, 128);
    ctx.strokeStyle = 'rgba(0,0,0,0.55)';
    ctx.lineWidth = 2;
    // A rectangle without width or height is drawn as a line, so one loop makes both directions.
    // Beyond 128 the level lines fall outside the canvas.
    for (let i = 0; i <= 256; i += 12) {
      ctx.strokeRect(i, -2, 0, 132);
      ctx.strokeRect(-2, i, 260, 0);
    }
  });
  // The net closes the last 2 m of the plaza over its full width.
  box(
    [58, PLAZA],
    0,
    width,
    [0, 6],
    new THREE.MeshStandardMaterial({ map: net, transparent: true, opacity: 0.92, roughness: 0.7 }),
  );
}

export function s3StartFinish(group: THREE.Object3D, track: StuntTrack, colour: string): void {
  const m = materials(colour);
  const [start, finish] = [new THREE.Group(), new THREE.Group()];
  tower(start, track, colour, m);
  s3Poort(start, track, GATES.start, colour, 'START');
  plaza(finish, track, colour, m);
  s3Poort(finish, track, track.lengte - GATES.finish, colour, 'FINISH');
  for (const end of [start, finish]) {
    voegSamenPerMateriaal(end);
    // Set after the merge, on the meshes that it leaves as direct children. This overrules the
    // flags set while building: what glows casts no shadow.
    for (const o of end.children)
      o.castShadow = o instanceof THREE.Mesh && !(o.material instanceof THREE.MeshBasicMaterial);
    group.add(end);
  }
}
