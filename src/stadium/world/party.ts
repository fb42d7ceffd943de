/** The party on the field of the stadium: giant animals, some of them in the air, statues, hoops and painted targets. */
import * as THREE from 'three';
import { guarded } from '../../core/base/guard';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { gk199LichtMob } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { type Lamp, lightCones } from '../../stunt/show/lamps';
import { animalSize, partyOf } from '../../stunt/show/levels';
import { type PieceField, partyColour, SHOWPIECES } from '../../stunt/show/showpieces';
import { box, drum, Sculpture } from '../../world/base/sculpture';
import type { StandingModel } from '../../world/base/standing';
import type { Build } from '../../world/base/types';
import { gk191BordTex } from '../../world/dressing/gatepictures';
import { gkKitInstanced } from '../../world/models/copies';
import { drawModels, modelExists } from '../../world/models/merged';
import { asModels } from '../../world/models/people';
import { gkKitBanner } from '../../world/models/tv/channels';
import { findPlace } from './field';
import type { StadiumWorld } from './survey';

interface Spot {
  x: number;
  y: number;
  z: number;
}

/** How many there are, and how many on light phones. */
const COUNT = {
  animals: [8, 4],
  balloons: [12, 5],
  hoops: [5, 2],
  targets: [7, 3],
  targetsInTheDark: [12, 3],
} as const satisfies Record<string, readonly [number, number]>;

/** What a party is planned with. */
interface Party extends PieceField {
  w: StadiumWorld;
  /** such a spot, at a distance from the road (m) */
  place: (radius: number, slope: number, fromRoad: number) => Spot | undefined;
  /**
   * The second number of a pair is for light phones: `few` turns 12 balloons into 5.
   */
  count: (kind: keyof typeof COUNT) => number;
  animals: readonly string[];
  dark: boolean;
  /** everything that was made by hand */
  shapes: Sculpture;
}

/** Light on what stands in the dark. */
function floodlit({ night, dusk }: StadiumWorld): Vec3 {
  // The factors multiply a model's own colours, so 3 at night makes up for the missing daylight.
  // The third one, blue, stays 5% lower, which makes the light a little warmer.
  const f = night ? 3 : dusk ? 1.5 : 1;
  return [f, f, 0.95 * f];
}

const TRIES = 14;

/**
 * Gives the tools for planning and a `finish` that draws what they collected. `model`, `lamp` and
 * `shapes` only gather, so nothing added after `finish` has run is shown. All pieces draw from the
 * one `r`, seeded by the length of the track's id: an extra draw in one piece shifts the spots and
 * sizes of those after it.
 */
function partyOn(w: StadiumWorld, animals: readonly string[]): [Party, () => void] {
  const { engine, groep, L, def, ground, room } = w;
  const r = rng(def.id.length * 313 + 17);
  const few = gk199LichtMob();
  const models: StandingModel[] = [];
  const lamps: Lamp[] = [];
  // Nine heights, in a grid of 0.8 radius around the middle, decide whether the ground is level
  // enough. With heights from 2 to 5.5 the difference is 3.5: too much for a slope of 3, fine for
  // 5. After fourteen failures the piece has to do without a spot.
  const place: Party['place'] = (radius, slope, fromRoad) => {
    for (let k = 0; k < TRIES; k++) {
      const spot = findPlace(w, r, radius, fromRoad + radius, 60);
      // Without any candidate the search ends at once; only a spot that is too steep leads to
      // another try.
      if (!spot) return undefined;
      const heights = [-1, 0, 1].flatMap((a) =>
        [-1, 0, 1].map((b) => w.hill(spot.x + 0.8 * a * radius, spot.z + 0.8 * b * radius)),
      );
      const low = Math.min(...heights);
      if (Math.max(...heights) - low > slope) continue;
      // Claimed only after the height test, so a rejected spot takes no room from later pieces.
      // The lowest height becomes `y`, so on uneven ground a piece sinks in a little and doesn't
      // hover.
      room.claim(spot, radius);
      return { ...spot, y: ground + low };
    }
    return undefined;
  };
  const party: Party = {
    w,
    engine,
    groep,
    r,
    few,
    animals,
    dark: w.dusk,
    shapes: new Sculpture(),
    place,
    find: (radius, slope) => place(radius, slope, 30),
    count: (kind) => COUNT[kind][few ? 1 : 0],
    // Turned towards the middle of the track, with up to 0.4 rad to either side for draws between
    // 0 and 1, so that neighbours don't stand in line.
    model(keys, spot, high) {
      const rot = Math.atan2(L.cx - spot.x, L.cz - spot.z) + 0.8 * (r() - 0.5);
      models.push(...asModels(keys, [{ ...spot, rot, tint: floodlit(w) }], high));
    },
    lamp: (light) => void lamps.push(light),
  };
  // Has to run after all the builds, since they may still add models, lamps or shapes.
  const finish = (): void => {
    const meshes = drawModels(models, 2 * w.ring);
    for (const o of meshes) {
      // These giants must stay visible from everywhere, unlike the guests, which get a distance in
      // metres here.
      o.userData.zicht = Infinity;
      groep.add(o);
    }
    party.shapes.place(engine, groep, { x: 0, y: 0, z: 0 }, true);
    lightCones(groep, w.thema, lamps);
  };
  return [party, finish];
}

/**
 * The animals come by turns: with three of them, the fourth giant is the first animal again. A
 * giant without a spot is skipped and not replaced, so `count` is a maximum.
 */
function giants({ animals, count, r, find, model, lamp }: Party): undefined {
  for (let k = 0; k < count('animals') && animals.length > 0; k++) {
    const key = animals[k % animals.length];
    const { high, radius } = animalSize(key, 24 + 12 * r());
    const spot = find(radius, 5);
    if (!spot) continue;
    model([key], spot, high);
    lamp({ ...spot, high: 1.3 * high, colour: partyColour(k) });
  }
}

/** Animals on ropes, high over the road. */
function balloons(party: Party): Build | undefined {
  // Planning picks the spots and hangs the ropes in the shared shapes; the returned build makes
  // the animals and their movement. On light phones the small count goes before the number that
  // the track itself asks for.
  const { animals, count, r, place, w, few, shapes, groep } = party;
  if (animals.length === 0) return undefined;
  const most = few ? count('balloons') : (partyOf(w.def.id, w.thema).balloons ?? count('balloons'));
  const all = Array.from({ length: most }, (_, b) => {
    const key = animals[(b + 3) % animals.length];
    const { high } = animalSize(key, 14 + 7 * r());
    const spot = place(5, 30, 29);
    const up = 42 + 45 * r();
    return spot && { key, high, spot, up, phase: 6 * r(), spin: 0.16 * (r() - 0.5) };
  }).filter((b) => b !== undefined);
  for (const { spot, up, high } of all) {
    // `up` is the height of the animal's middle, so the rope ends at its underside: with `up` 60
    // and `high` 16 it is 52 m long and its centre lies 26 m up.
    const long = up - high / 2;
    shapes.add(drum(0.1, 0.1, long, 4), '#eeeeee', [spot.x, spot.y + long / 2, spot.z]);
  }
  return () => {
    // One group of instances for each kind of animal. The index in `flock` is also the index of
    // the instance, so the order of the two must stay the same.
    const flocks = [...new Set(all.map(({ key }) => key))].map((key) => {
      const flock = all.filter((b) => b.key === key);
      const whole = gkKitInstanced(
        [key],
        flock.map(({ spot, high }) => ({ ...spot, scale: high, tint: floodlit(w) })),
        1,
      );
      const meshes = (whole?.children ?? []).filter((o) => o instanceof THREE.InstancedMesh);
      for (const o of meshes) {
        // three.js culls by a bounding sphere that doesn't follow later changes to the instance
        // matrices, so a floating animal could vanish while in view.
        o.frustumCulled = false;
        groep.add(o);
      }
      const pose = new THREE.Matrix4();
      // The matrices hold the scale that makes a model as high as asked. It is read back here
      // because every later pose overwrites the whole matrix. Without meshes the scale stays 1 and
      // goes unused.
      const scales = flock.map((_, k) => {
        meshes[0]?.getMatrixAt(k, pose);
        return pose.getMaxScaleOnAxis();
      });
      return { flock, meshes, scales };
    });
    const pose = new THREE.Object3D();
    const balloonsFloat = (t: number): void => {
      for (const { flock, meshes, scales } of flocks)
        for (let k = 0; k < flock.length; k++) {
          const { spot, up, high, phase, spin } = flock[k];
          const y = spot.y + up - high / 2 + 1.6 * Math.sin(0.6 * t + phase);
          pose.position.set(spot.x, y, spot.z);
          // In the order YXZ the sway is applied before the turn, so an animal rocks about its own
          // axis, whichever way it faces.
          pose.rotation.set(0, phase + spin * t, 0.06 * Math.sin(0.45 * t + phase), 'YXZ');
          pose.scale.setScalar(scales[k]);
          pose.updateMatrix();
          for (const o of meshes) {
            o.setMatrixAt(k, pose.matrix);
            // Without this flag three.js keeps the old matrices on the graphics card and the
            // animals hang still.
            o.instanceMatrix.needsUpdate = true;
          }
        }
    };
    // Sets a first pose, so that the animals hang right before the animation has run.
    balloonsFloat(0);
    decorAnim.push(balloonsFloat);
  };
}

const RACE_CARS = ['k_raceCarRed', 'k_raceCarOrange', 'k_raceCarGreen'];
const GOLD = '#ffc21a';

/** A cup and a race car on plinths, cones and a tower of tyres. */
function statues({ w, place, model, lamp, dark, shapes: s }: Party): undefined {
  // Uses just the first key; an empty list gives no spot and places nothing. Without a plinth it
  // only claims the spot and lights it, and the caller puts its own models there.
  const stand = (
    [key]: readonly string[],
    high: number,
    radius: number,
    plinth: number,
    band: string,
  ): Spot | undefined => {
    const spot = key ? place(radius + 4, 3, 41) : undefined;
    if (!spot) return undefined;
    const { x, y, z } = spot;
    if (plinth > 0) {
      model([key], { x, y: y + plinth, z }, high);
      // The drum is 2 m longer than the plinth and sunk by as much: with a plinth of 5 it runs
      // from 2 m below `y` to 5 m above, which hides gaps on uneven ground.
      s.add(drum(0.75 * radius, 0.9 * radius, plinth + 2, 28), '#23262d', [
        x,
        y + plinth / 2 - 1,
        z,
      ]);
      s.add(drum(0.77 * radius, 0.78 * radius, 0.7, 28), band, [x, y + plinth - 0.6, z], {
        glow: dark ? 1.6 : 1,
      });
    }
    lamp({ ...spot, high: 1.8 * high + plinth, colour: '#ffe7a8' });
    return spot;
  };
  stand(['p_beker'].filter(modelExists), 26, 9, 5, GOLD);
  stand(RACE_CARS.filter(modelExists), 9, 16, 6, w.accent);
  const cones = stand(['c_cone'].filter(modelExists), 14, 7, 0, GOLD);
  // Steps of 2.094 rad are a third of a turn, so three cones stand in a triangle, 4 m from its
  // middle, with heights of 14, 12.32 and 10.64.
  for (let k = 0; cones && k < 3; k++) {
    const a = 2.094 * k;
    const at = { ...cones, x: cones.x + 4 * Math.cos(a), z: cones.z + 4 * Math.sin(a) };
    model(['c_cone'], at, 14 * (1 - 0.12 * k));
  }
  const tyres = stand(['p_banden'].filter(modelExists), 8, 6, 0, GOLD);
  // Three piles on top of each other, at 0, 3.04 and 6.08 m, the middle one shifted by 0.6 m to
  // look loosely stacked.
  for (let k = 0; tyres && k < 3; k++)
    model(['p_banden'], { ...tyres, x: tyres.x + 0.6 * (k % 2), y: tyres.y + 3.04 * k }, 8);
}

const WHITE = '#ffffff';
const SECTORS = 12;

/** A hoop in four colours by turns. */
export function gk194Ring(
  radius: number,
  tube: number,
  colours: readonly string[],
): THREE.BufferGeometry {
  // Without an index no triangle shares its corners, so colours meet at a sharp edge instead of
  // blending. Sixty segments over twelve sectors put each edge exactly between two segments.
  const hoop = new THREE.TorusGeometry(radius, tube, 12, 5 * SECTORS).toNonIndexed();
  const p = hoop.getAttribute('position');
  const paint = colours.map((c) => new THREE.Color(c));
  const shade = new Float32Array(3 * p.count);
  for (let k = 0; k < p.count; k += 3) {
    const [x, y] = [
      p.getX(k) + p.getX(k + 1) + p.getX(k + 2),
      p.getY(k) + p.getY(k + 1) + p.getY(k + 2),
    ];
    // The sum of three corners points the same way as their average, so dividing is not needed. A
    // triangle at angle 0 falls in sector 6, which with four colours gets the third one.
    const sector = Math.floor(((Math.atan2(y, x) + Math.PI) / (2 * Math.PI)) * SECTORS);
    for (let c = 0; c < 3; c++) paint[sector % paint.length].toArray(shade, 3 * (k + c));
  }
  hoop.setAttribute('color', new THREE.BufferAttribute(shade, 3));
  return hoop;
}

/** Giant hoops, a quarter of each in the ground. */
function hoops({ w, count, r, place, dark, shapes }: Party): undefined {
  for (let k = 0; k < count('hoops'); k++) {
    const radius = 14 + 9 * r();
    const spot = place(radius + 2, 3, 38);
    const tube = 1.6 + 0.8 * r();
    if (!spot) continue;
    const colours = [partyColour(k), WHITE, partyColour(k + 2), w.accent];
    // With a radius of 20 the centre lies 14.4 m up, so the hoop reaches 5.6 m into the ground,
    // not counting the tube.
    shapes.add(gk194Ring(radius, tube, colours), WHITE, [spot.x, spot.y + 0.72 * radius, spot.z], {
      turn: [0, Math.PI * r(), 0],
      glow: dark ? 0.9 : 0,
    });
  }
}

const RINGS = 4;

/** Targets on the ground, which one sees from the road high above. */
function targets({ count, r, place, dark, w, groep }: Party): Build {
  // Kept apart from the party's shared shapes, because these need materials with a depth offset.
  const s = new Sculpture();
  const glow = w.night ? 0.9 : dark ? 0.7 : 0;
  for (let k = 0; k < count(dark ? 'targetsInTheDark' : 'targets'); k++) {
    const radius = 9 + 6 * r();
    // A flat disc can't follow the ground, hence the small height difference of 0.4 m.
    const spot = place(radius, 0.4, 22);
    if (!spot) continue;
    for (let ring = 0; ring < RINGS; ring++) {
      // From the outside in: a radius of 12 gives rings of 9 to 12, 6 to 9, 3 to 6 and 0 to 3 m.
      // The odd ones are white, so the centre is too.
      const [inner, outer] = [1 - (ring + 1) / RINGS, 1 - ring / RINGS];
      const shape = new THREE.RingGeometry(inner * radius, outer * radius, 40);
      const colour = ring % 2 ? WHITE : partyColour(k + ring);
      s.add(shape.rotateX(-Math.PI / 2), colour, [spot.x, spot.y + 0.06, spot.z], {
        glow,
      });
    }
  }
  // They lie on the floor itself.
  const paint = {
    vertexColors: true,
    polygonOffset: true,
    polygonOffsetFactor: -3,
    polygonOffsetUnits: -3,
  };
  return () => {
    // The basic material ignores the scene's lights, so what is drawn with it stays bright in the
    // dark.
    const look = {
      material: new THREE.MeshLambertMaterial(paint),
      zelfLicht: new THREE.MeshBasicMaterial(paint),
    };
    s.place(look, groep, { x: 0, y: 0, z: 0 });
  };
}

const BOARD = { wide: 52, high: 13, up: 24, room: 30 };

/** The track's name over the field; television on its back. */
function nameBoard({ w, place, dark, engine, groep }: Party): Build | undefined {
  const spot = place(BOARD.room, 4, 40);
  if (!spot) return undefined;
  const { wide, high, up } = BOARD;
  return () => {
    const s = new Sculpture();
    const middle = up + high / 2;
    s.add(box(wide + 1.6, high + 1.6, 1.4), '#1b1d22', [0, middle, -0.8]);
    for (const side of [-1, 1]) {
      // The posts run from 4 m below the spot up to the lower edge of the board; those 4 m match
      // the height difference that `place` allows here.
      s.add(box(2.2, up + 4, 2.2), '#5a0d10', [16.64 * side, up / 2 - 2, -0.8]);
      s.add(box(wide + 1.8, 0.5, 0.4), '#ff6a1a', [0, middle + side * (high / 2 + 0.6), 0.1], {
        glow: 1.6,
      });
    }
    const rot = Math.atan2(w.L.cx - spot.x, w.L.cz - spot.z);
    const whole = s.place(engine, groep, { ...spot, rot }, true);
    const face = new THREE.PlaneGeometry(wide, high);
    const light = dark ? 1 : 0.95;
    // The first picture faces forward; the second is turned half around and lies just behind the
    // back of the box, at -1.55 against -1.5, so the two surfaces don't flicker.
    [gk191BordTex(w.def), gkKitBanner()].forEach((map, back) => {
      const look = new THREE.MeshBasicMaterial({
        map,
        color: new THREE.Color(light, light, light),
      });
      const picture = new THREE.Mesh(face, look);
      picture.position.set(0, middle, back ? -1.55 : 0);
      picture.rotation.y = back * Math.PI;
      whole.add(picture);
    });
  };
}

/** In this order: what comes first finds the most room. */
const PIECES = { 'name board': nameBoard, giants, balloons, statues, hoops, targets };

/**
 * Works in two phases. Planning happens at once and in order, each piece claiming its room, with
 * the track's own showpiece first. The returned function then builds in the same order and ends
 * with `finish`.
 */
export function planParty(w: StadiumWorld): Build {
  const { showpiece, animals } = partyOf(w.def.id, w.thema);
  const [party, finish] = partyOn(w, animals);
  const builds = [
    showpiece && ([showpiece, guarded(showpiece, () => SHOWPIECES[showpiece](party))] as const),
    ...Object.entries(PIECES).map(
      ([name, plan]) => [name, guarded(name, () => plan(party))] as const,
    ),
  ];
  return () => {
    // Pieces that only collect, such as the giants, return nothing and have no build; a track
    // without a showpiece leaves an empty entry. Both are passed over.
    for (const one of builds) if (one?.[1]) guarded(one[0], one[1]);
    finish();
  };
}
