/** The stands around the field: concrete tiers full of people under a roof, with lamps and screens. */
import * as THREE from 'three';
import { layerOn } from '../../core/base/address';
import { merkVol } from '../../core/base/brand';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex, gloeiKaart } from '../../core/shapes/canvas';
import { type Along, Skin, type Tone, tone } from '../../stunt/world/surfaces/skin';
import { roadMaterials, WHITE_SPOT } from './paint';
import type { StadiumWorld } from './survey';

/**
 * Builds a ring of identical stands around the field, with masts and big screens, and starts the
 * movement of their crowd. placeStands picks the concrete or the plain kind. Both take one matrix
 * per stand from places, shape a single stand in its own coordinates, and let copies draw that
 * shape at those matrices as instances. The concrete shape also reports its roof and back wall,
 * from which masts and screens get their positions. Movement needs no new geometry: functions
 * pushed to decorAnim shift texture offsets or move whole meshes.
 */
const COUNT = 12;
/**
 * Half the length of a stand (m), so x runs from -55 to 55. The masts at 62 and the roof posts at
 * 53 and 54 are plain numbers that have to follow when this changes.
 */
const HALF = 55;
/** A band of seats shows this many metres of its picture, 32 seats. */
const BAND = 16;

/** x along the stand, y up, z out of its front to the field. */
const HERE: Along = { s: 0, p: [0, 0, 0], r: [1, 0, 0], u: [0, 1, 0], t: [0, 0, 1] };

const CONCRETE = tone('#b9b7b1', 0.08);
const SHADED = tone('#8a8a87', 0.05);
const STEEL = tone('#4d525c', 0.05);
const ROOF = tone('#f0f2f4', 0.12);
const CEILING = tone('#dcdfe2', 0.2);

/**
 * Takes two opposite corners and turns them into the middle and half sizes that Skin wants;
 * Math.abs lets the corners come in either order.
 */
const box = (skin: Skin, a: Vec3, b: Vec3, look: Tone): void =>
  skin.box(
    HERE,
    [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2, (a[2] + b[2]) / 2],
    [Math.abs(b[0] - a[0]) / 2, Math.abs(b[1] - a[1]) / 2, Math.abs(b[2] - a[2]) / 2],
    look,
    WHITE_SPOT,
  );

/** A face across the whole stand, from a line (y, z) to another one; its picture runs along x. */
function across(
  skin: Skin,
  [y0, z0]: readonly [number, number],
  [y1, z1]: readonly [number, number],
  look: Tone,
  [u0, u1, v0, v1]: readonly [number, number, number, number] = [WHITE_SPOT, WHITE_SPOT, 0, 0],
  half = HALF,
): void {
  // The order of the two lines decides which side the face shows. Going up (dy > 0) gives a normal
  // to the field, going back (dz < 0) one upwards, and going forward one downwards, as the ceiling
  // needs. Two equal lines give a zero normal instead of a division by zero.
  const [dy, dz] = [y1 - y0, z1 - z0];
  const long = Math.hypot(dy, dz) || 1;
  const n: Vec3 = [0, -dz / long, dy / long];
  const a = skin.corner([-half, y0, z0], n, u0, v0, look);
  const b = skin.corner([half, y0, z0], n, u1, v0, look);
  const c = skin.corner([half, y1, z1], n, u1, v1, look);
  const d = skin.corner([-half, y1, z1], n, u0, v1, look);
  skin.triangle(a, b, c);
  skin.triangle(a, c, d);
}

/**
 * One stand in its own coordinates. The four skins stay apart because each gets its own material;
 * the three measures serve masts and screens.
 */
interface StandShape {
  structure: Skin;
  seats: Skin;
  led: Skin;
  lamps: Skin;
  /** top and front of the roof, and the back wall (m) */
  top: number;
  front: number;
  back: number;
}

const PEOPLE = tone('#ffffff');

/** Rows of seats from a line on; returns where they end. */
function tier(
  seats: Skin,
  rows: number,
  [y0, z0]: readonly [number, number],
  rise: number,
  deep: number,
): [number, number] {
  let [y, z] = [y0, z0];
  for (let k = 0; k < rows; k++) {
    // Shifts the picture by 0.37 of its width per row (0, 0.37, 0.74, 0.11 and so on), so that the
    // same person doesn't sit right behind himself. The band is 110 / 16 = 6.875 pictures long,
    // which needs a texture that repeats in u.
    const u = (0.37 * k) % 1;
    const band = u + (2 * HALF) / BAND;
    // The riser takes the lower 62% of the picture and the tread the rest. Both share the edge at
    // 0.62, so a person folds over it without a seam.
    across(seats, [y, z], [y + rise, z], PEOPLE, [u, band, 0, 0.62]);
    across(seats, [y + rise, z], [y + rise, z - deep], PEOPLE, [u, band, 0.62, 1]);
    y += rise;
    z -= deep;
  }
  return [y, z];
}

/** One stand, whole. */
function shapeStand(): StandShape {
  const [structure, seats, led, lamps] = [new Skin(), new Skin(), new Skin(), new Skin()];
  box(structure, [-HALF, 0, -1.2], [HALF, 2.2, 0], SHADED);
  // Lies 3 cm before the wall's front at z = 0; in the same plane the two would flicker.
  across(led, [0.9, 0.03], [2.1, 0.03], PEOPLE, [0, 1, 0, 1]);
  // Sixteen rows end at y = 2.2 + 16 * 0.48 = 9.88 and z = -1.2 - 16 * 0.82 = -14.32. The walkway,
  // the parapet and the upper tier all start from there, so changing a row moves everything above
  // and behind it.
  const [y1, z1] = tier(seats, 16, [2.2, -1.2], 0.48, 0.82);
  across(structure, [y1, z1], [y1, z1 - 3.6], CONCRETE);
  box(structure, [-HALF, y1, z1 - 3.6], [HALF, y1 + 1.6, z1 - 3], SHADED);
  // Starts half a picture further than the lower band, so the same words don't hang right above
  // each other.
  across(led, [y1 + 0.35, z1 - 2.97], [y1 + 1.45, z1 - 2.97], PEOPLE, [0.5, 1.5, 0, 1]);
  const [top, back] = tier(seats, 18, [y1 + 1.6, z1 - 3.6], 0.55, 0.85);
  const wall = top + 2.5;
  box(structure, [-HALF, 0, back - 0.6], [HALF, wall, back], CONCRETE);
  for (const side of [-1, 1]) {
    const n: Vec3 = [side, 0, 0];
    const corner = (y: number, z: number) =>
      structure.corner([side * HALF, y, z], n, WHITE_SPOT, 0, SHADED);
    const [a, b, c, d] = [corner(0, 0), corner(0, back), corner(wall, back), corner(2.2, 0)];
    // Seen from outside, the same corners run the other way round on the other side, so two are
    // swapped to keep both walls facing outwards.
    structure.triangle(...(side > 0 ? ([a, b, c] as const) : ([a, c, b] as const)));
    structure.triangle(...(side > 0 ? ([a, c, d] as const) : ([a, d, c] as const)));
  }
  for (let x = -50; x <= 50; x += 20)
    box(structure, [x - 0.7, 0, back - 1.8], [x + 0.7, wall, back - 0.6], SHADED);
  const [roofBack, roofFront, front] = [top + 9, top + 11, -6];
  // Drawn from front to back to face up; the ceiling below runs from back to front to face down.
  across(structure, [roofFront, front], [roofBack, back - 1], ROOF, undefined, HALF + 1);
  across(
    structure,
    [roofBack - 0.4, back - 1],
    [roofFront - 0.4, front],
    CEILING,
    undefined,
    HALF + 1,
  );
  box(
    structure,
    [-HALF - 1, roofFront - 1.2, front - 0.25],
    [HALF + 1, roofFront, front + 0.25],
    STEEL,
  );
  for (let x = -53; x <= 53; x += 21.2) {
    box(structure, [x - 0.5, 0, back - 2], [x + 0.5, roofBack + 3.8, back - 1], STEEL);
    const deep = back - 1 - front;
    // Top line of a roof girder: t = 0 is at the back, 3.8 m above the roof's edge, and t = 1 at
    // the front, 0.6 m above it. deep is negative here, so subtracting it moves towards the field.
    const chord = (t: number): Vec3 => [
      x,
      roofBack + 3.8 + (roofFront - roofBack - 3.2) * t,
      back - 1 - deep * t,
    ];
    // A box can't slope, so four level pieces follow the line in steps of 0.3 m.
    for (let k = 0; k < 4; k++) {
      const [a, b] = [chord(k / 4), chord((k + 1) / 4)];
      box(
        structure,
        [x - 0.2, Math.min(a[1], b[1]) - 0.2, a[2]],
        [x + 0.2, Math.max(a[1], b[1]), b[2]],
        STEEL,
      );
    }
  }
  for (let x = -52; x <= 50; x += 6)
    box(
      lamps,
      [x - 0.8, roofFront - 2, front + 0.1],
      [x + 0.8, roofFront - 1.1, front + 0.7],
      PEOPLE,
    );
  return { structure, seats, led, lamps, top: roofFront, front, back };
}

const CLOTHES = '#e8e8e4 #27324a #1d1d22 #8c9098 #b8342c #3f68a8 #d4b06e #f2f2ee #3b6b3e'.split(
  ' ',
);
const FACES = ['#e9c2a0', '#c8936e', '#8d5e43', '#f1d2b5'];

/** Two rows of 32 seats: above everybody sits, below some cheer. */
function gk178PubliekTex(colour: string): THREE.CanvasTexture {
  const tex = canvasTex(1024, 256, (ctx) => {
    // The fixed seed gives every call the same people. All draws for a seat happen before the loop
    // over the two rows, so a person keeps clothes, face and place when the picture flips from
    // sitting to cheering.
    const r = rng(4711);
    const box = (fill: string, x: number, y: number, w: number, h: number): void => {
      ctx.fillStyle = fill;
      ctx.fillRect(x, y, w, h);
    };
    for (const f of [0, 1]) {
      box('#8f8d88', 0, 128 * f, 1024, 128);
      box('rgba(0,0,0,.18)', 0, 128 * f + 120, 1024, 8);
    }
    for (let s = 0; s < 32; s++) {
      const x = 32 * s;
      const block = Math.floor(s / 8);
      const seat = block === 1 ? colour : block === 3 ? '#d8dce2' : '#2a3242';
      const here = r() < 0.86;
      const dress = [...CLOTHES, colour][Math.floor(10 * r())];
      const skin = FACES[Math.floor(4 * r())];
      const cheers = r() < 0.35;
      // Moves a person at most 2 px. Raised arms reach 14 px from the middle, so they just stay
      // within the seat's 32 px and are not cut off where the picture repeats.
      const cx = x + 16 + 4 * (r() - 0.5);
      for (const f of [0, 1]) {
        const y = 128 * f;
        box(seat, x + 3, y + 52, 26, 50);
        box('rgba(0,0,0,.25)', x + 3, y + 96, 26, 6);
        if (!here) continue;
        const up = f === 1 && cheers;
        const lift = up ? 14 : 0;
        box(dress, cx - 10, y + 46 - lift, 20, 40 + lift / 2);
        ctx.fillStyle = skin;
        ctx.beginPath();
        // The angle of 7 is more than a full turn, so the circle closes.
        ctx.arc(cx, y + 36 - lift, 8, 0, 7);
        ctx.fill();
        box('rgba(30,20,10,.5)', cx - 8, y + 27 - lift, 16, 5);
        if (!up) continue;
        for (const dx of [-14, 9]) {
          box(dress, cx + dx, y + 6, 5, 34);
          box(skin, cx + dx, y + 2, 5, 6);
        }
      }
    }
  });
  tex.wrapS = THREE.RepeatWrapping;
  // Shows one of the two rows at a time: half the height, beginning at 0.5 for the sitting row.
  // stadiumCrowd switches by setting the offset to 0.
  tex.repeat.y = 0.5;
  tex.offset.y = 0.5;
  tex.anisotropy = 8;
  return tex;
}

function gk178LedTex(colour: string): THREE.CanvasTexture {
  const tex = canvasTex(2048, 64, (ctx) => {
    ctx.fillStyle = '#05070c';
    ctx.fillRect(0, 0, 2048, 64);
    ctx.font = 'italic 900 38px Arial, sans-serif';
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    const panels = [
      [merkVol(), '#ff6600'],
      ['P3lmora', colour],
      ['STUNT ARENA', '#facc15'],
      ['FULL SPEED', '#ef4444'],
      ['GRIMMOX KORVEL 868', '#ffffff'],
    ];
    const wide = 2048 / panels.length;
    for (const [k, [text, bar]] of panels.entries()) {
      ctx.fillStyle = bar;
      ctx.fillRect(k * wide, 0, wide, 5);
      ctx.fillRect(k * wide, 59, wide, 5);
      ctx.fillStyle = k === 4 ? '#ff6600' : '#fff';
      // The last argument squeezes a text that is wider than its panel, leaving 15 px on either
      // side.
      ctx.fillText(text, (k + 0.5) * wide, 34, wide - 30);
    }
    ctx.fillStyle = 'rgba(0,0,0,.35)';
    for (let x = 0; x < 2048; x += 3) ctx.fillRect(x, 0, 1, 64);
  });
  tex.wrapS = THREE.RepeatWrapping;
  return tex;
}

/** What a big screen shows until live television takes it over. */
function schermTex(name: string, colour: string): THREE.CanvasTexture {
  return canvasTex(512, 205, (ctx) => {
    const g = ctx.createLinearGradient(0, 0, 512, 205);
    g.addColorStop(0, '#0b1020');
    g.addColorStop(1, '#1e293b');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 512, 205);
    ctx.fillStyle = colour;
    ctx.fillRect(0, 191, 512, 14);
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillStyle = '#fff';
    ctx.font = 'italic 900 58px Arial, sans-serif';
    ctx.fillText(merkVol(), 256, 70, 470);
    ctx.fillStyle = colour;
    ctx.font = '900 40px Arial, sans-serif';
    ctx.fillText(name.toUpperCase(), 256, 140, 470);
  });
}

/** Where the stands stand, looking at the middle of the field. */
function places({ L, ring, ground }: StadiumWorld): THREE.Matrix4[] {
  return Array.from({ length: COUNT }, (_, t) => {
    const a = (2 * Math.PI * t) / COUNT;
    // Turns local z to the middle: for t = 0 the stand is at x = cx + ring and its front looks
    // along -x. The position comes second, because makeRotationY overwrites the whole matrix.
    return new THREE.Matrix4()
      .makeRotationY(Math.atan2(-Math.cos(a), -Math.sin(a)))
      .setPosition(L.cx + ring * Math.cos(a), ground, L.cz + ring * Math.sin(a));
  });
}

/**
 * Draws one shape at all the given spots with a single mesh and adds it to the group. The bounding
 * sphere is computed from the matrices, so they have to be set first. The mesh is returned for
 * callers that move it later.
 */
function copies(
  { groep }: StadiumWorld,
  shape: THREE.BufferGeometry,
  material: THREE.Material,
  spots: readonly THREE.Matrix4[],
): THREE.InstancedMesh {
  const o = new THREE.InstancedMesh(shape, material, spots.length);
  spots.forEach((m, k) => {
    o.setMatrixAt(k, m);
  });
  o.computeBoundingSphere();
  groep.add(o);
  return o;
}

/** Masts with floodlights beside the stands, and their glow by dusk. */
function masts(w: StadiumWorld, spots: readonly THREE.Matrix4[], back: number): void {
  const mast = new Skin();
  box(mast, [-0.8, 0, back + 3.2], [0.8, 52, back + 4.8], STEEL);
  box(mast, [-4.5, 50.5, back + 4.1], [4.5, 55.5, back + 5.1], tone('#2a2d33'));
  for (let row = 0; row < 3; row++)
    for (let k = 0; k < 6; k++)
      box(
        mast,
        [1.4 * k - 4.1, 51 + 1.5 * row, back + 5.1],
        [1.4 * k - 2.9, 52.1 + 1.5 * row, back + 5.2],
        tone('#fff6e0', 2),
      );
  // Multiplying on the right moves along the stand's own x. Odd stands have their mast towards the
  // next stand and even ones towards the previous, so masts come in pairs: between stands 1 and 2,
  // but none between 0 and 1. The clone keeps the shared spots unchanged.
  const beside = spots.map((m, t) =>
    m.clone().multiply(new THREE.Matrix4().makeTranslation(t % 2 ? 62 : -62, 0, 0)),
  );
  copies(w, mast.geometry(), roadMaterials(w.low).paint, beside);
  if (!w.dusk) return;
  // One point per mast, 1.8 m before its lamps, already converted to the group's coordinates
  // because Points has no instances here.
  const at = beside.flatMap((m) => new THREE.Vector3(0, 53, back + 7).applyMatrix4(m).toArray());
  const glow = new THREE.BufferGeometry();
  glow.setAttribute('position', new THREE.Float32BufferAttribute(at, 3));
  w.groep.add(
    new THREE.Points(
      glow,
      new THREE.PointsMaterial({
        map: gloeiKaart(),
        size: 30,
        color: '#fff1c9',
        opacity: w.night ? 0.8 : 0.5,
        transparent: true,
        depthWrite: false,
        blending: THREE.AdditiveBlending,
      }),
    ),
  );
}

/** Big screens over every third stand. */
function screens(
  { groep, def, accent }: StadiumWorld,
  spots: readonly THREE.Matrix4[],
  [wide, high]: readonly [number, number],
  y: number,
  z: number,
  paint: THREE.Material,
): void {
  const picture = new THREE.MeshBasicMaterial({ map: schermTex(def.naam, accent), fog: false });
  const frame = new Skin();
  // The frame ends 5 cm behind the picture and sticks out 1 m around it.
  box(
    frame,
    [-wide / 2 - 1, y - high / 2 - 1, z - 1.25],
    [wide / 2 + 1, y + high / 2 + 1, z - 0.05],
    tone('#1b1e24'),
  );
  // The legs reach 7 m below the screen to meet the roof. On the concrete stand they run from
  // 35.88 down to 28.88, while the roof there is at about 31.8.
  for (const x of [-12, 12])
    box(frame, [x - 0.4, y - high / 2 - 7, z - 1], [x + 0.4, y - high / 2, z - 0.2], STEEL);
  const shape = frame.geometry();
  for (let t = 0; t < COUNT; t += 3) {
    const face = new THREE.Mesh(new THREE.PlaneGeometry(wide, high), picture);
    face.applyMatrix4(spots[t].clone().multiply(new THREE.Matrix4().makeTranslation(0, y, z)));
    const rim = new THREE.Mesh(shape, paint);
    rim.applyMatrix4(spots[t]);
    groep.add(face, rim);
  }
}

/** The stadium as it stands: concrete, seats, lit bands. */
function concreteStands(w: StadiumWorld): void {
  const { night, dusk, accent } = w;
  const spots = places(w);
  const shape = shapeStand();
  const { paint } = roadMaterials(w.low);
  copies(w, shape.structure.geometry(), paint, spots);
  const seats = shape.seats.geometry();
  // Even and odd stands get a texture each, because the offset that makes people cheer belongs to
  // the texture; with one texture the whole stadium would jump up together. The geometry is
  // shared.
  const crowds = [0, 1].map((half) => {
    const map = gk178PubliekTex(accent);
    const material = new THREE.MeshLambertMaterial({
      map,
      emissiveMap: map,
      emissive: '#ffffff',
      emissiveIntensity: night ? 0.3 : dusk ? 0.16 : 0.06,
    });
    copies(
      w,
      seats,
      material,
      spots.filter((_, t) => t % 2 === half),
    );
    return map;
  });
  const led = gk178LedTex(accent);
  const bands = new THREE.MeshBasicMaterial({ map: led, color: night ? '#ffffff' : '#d8d8d8' });
  copies(w, shape.led.geometry(), bands, spots);
  copies(w, shape.lamps.geometry(), new THREE.MeshBasicMaterial({ color: '#fff6e0' }), spots);
  masts(w, spots, shape.back);
  screens(w, spots, [36, 14], shape.top + 10.5, shape.front - 8, paint);
  decorAnim.push(function stadiumCrowd(t) {
    for (let half = 0; half < 2; half++) {
      // The sine picks the spells of cheering and the remainder flips the picture within them. For
      // half 0, t = 1 gives sin 1.3 = 0.96 and 6 % 2 = 0, so they cheer; at t = 1.2 the remainder
      // is 1.2 and they sit.
      const cheers = Math.sin(1.3 * t + 3.3 * half) > 0.55 && (6 * t + 3 * half) % 2 < 1;
      crowds[half].offset.y = cheers ? 0 : 0.5;
    }
    // One round takes 50 units of t; the jump from 1 to 0 can't be seen, because the texture
    // repeats.
    led.offset.x = (0.02 * t) % 1;
  });
}

/** Plain stands: steps in the colours of the track, with people as small boxes. */
function plainStands(w: StadiumWorld): void {
  const spots = places(w);
  const { accent, low, r } = w;
  const { paint } = roadMaterials(low);
  const seatColours = ['#ff6600', '#1d4ed8', '#f8fafc', accent];
  const grey = tone('#334155', 0.05);
  const steps = new Skin();
  // Even steps are coloured and odd ones grey: k = 0, 2, 4, 6, 8 take colours 0, 1, 2, 3, 0. Only
  // even k may reach the lookup, since k / 2 has to be whole.
  for (let k = 0; k < 9; k++)
    box(
      steps,
      [-HALF, 2.4 * k, -4.4 * k - 2.2],
      [HALF, 2.4 * k + 2.4, -4.4 * k + 2.2],
      k % 2 ? grey : tone(seatColours[(k / 2) % 4], 0.08),
    );
  box(steps, [-58, 29.6, -33], [58, 30.4, -3], ROOF);
  for (const x of [-54, 0, 54]) box(steps, [x - 0.6, 0, -32], [x + 0.6, 30, -31], grey);
  copies(w, steps.geometry(), paint, spots);
  masts(w, spots, -30);
  screens(w, spots, [40, 16], 44, -14, paint);
  // Low quality still has steps, masts and screens, but neither people nor their animation.
  if (low) return;
  const shirts = [
    '#ff6600',
    '#ffffff',
    '#1d4ed8',
    '#ef4444',
    '#facc15',
    '#22c55e',
    '#a855f7',
    accent,
  ];
  // Every row jumps in three groups.
  const groups = [0, 1, 2].map((nr) => {
    const people = new Skin();
    for (let k = 0; k < 9; k++)
      for (let p = nr; p < 34; p += 3) {
        // The feet, at y - 0.7, rest on the top of step k at 2.4 * k + 2.4. The shift along x
        // comes from the world's shared generator, so another draw here changes what later users
        // of it get.
        const [x, y, z] = [3.1 * p - 52 + 1.2 * r(), 2.4 * k + 3.1, 0.6 - 4.4 * k];
        box(
          people,
          [x - 0.4, y - 0.7, z - 0.3],
          [x + 0.4, y + 0.7, z + 0.3],
          tone(shirts[(k + p) % 8]),
        );
      }
    return copies(w, people.geometry(), paint, spots);
  });
  decorAnim.push(function jumpingCrowd(t) {
    // Max keeps a group on its step for half of the time instead of sinking into it. The phases
    // differ by about a third of a turn, so the groups jump one after the other.
    for (let k = 0; k < groups.length; k++)
      groups[k].position.y = 0.35 * Math.max(0, Math.sin(7 * t + 2.1 * k));
  });
}

/**
 * Low quality gets the plain stands even with the layer on. Without the layer the plain stands
 * also serve higher quality, which is why they test for low themselves.
 */
export const placeStands = (w: StadiumWorld): void =>
  layerOn('v178') && !w.low ? concreteStands(w) : plainStands(w);
