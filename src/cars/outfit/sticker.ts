/** Puts the chosen sticker on a body, where the whole design fits. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import type { CosmeticChoice } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { type StickerDesign, stickerDef } from '../../data/stickers';
import { decalRaak, hangDecal, maakDecalGeo } from '../badges/decal';
import { chosenInstead } from '../base/look';
import { mergeGeometries } from '../base/merge';
import { carWheelMounts } from '../wheels/mounts';
import {
  findRoom,
  isSeenIn,
  lookAtBody,
  ON,
  type SideView,
  type StickerRoom,
  type Wish,
  withoutKnobs,
} from './room';
import { stickerMateriaal } from './stickertexture';

type Body = THREE.Mesh<THREE.BufferGeometry>;

const UP: Vec3 = [0, 1, 0];
const DOWN: Vec3 = [0, -1, 0];
const FORWARD: Vec3 = [0, 0, 1];
const BACKWARD: Vec3 = [0, 0, -1];
const RIGHT: Vec3 = [-1, 0, 0];
const LEFT: Vec3 = [1, 0, 0];

/** Factor on the size of a sticker, by the choice and by the car. */
const SIZES: Readonly<Record<string, number>> = { klein: 0.6, middel: 0.85, groot: 1.15, xl: 1.45 };
const LARGER: Readonly<Record<string, number>> = { divez: 1.25, brute: 1.25, trail: 1.1 };

/** Least part of a design that has to lie on the body, and of lettering. */
const SHARE = 0.93;
const SHARE_TEXT = 0.975;
/** Designs wider than this by their height get the larger of two sizes. */
const WIDE = 1.8;

/** A sticker on order. Lengths in metres, in the body's frame. */
interface Order {
  body: Body;
  design: StickerDesign;
  box: THREE.Box3;
  /** front and rear axle */
  front: number;
  rear: number;
  /** factors on its size: as chosen, and for the car */
  size: number;
  large: number;
}

/** Width and height of a design for a base size. */
function sizeFor({ design: { asp }, size, large }: Order, base: number): { w: number; h: number } {
  const most = base * size * large;
  const h = Math.min(most / asp, 0.9 * most);
  return { w: h * asp, h };
}

const byShape = ({ design }: Order, wide: number, square: number): number =>
  design.asp > WIDE ? wide : square;

const shareOf = ({ design }: Order): number => (design.tekst ? SHARE_TEXT : SHARE);

/** A picture as it lies in one view of the body. */
interface Spot extends StickerRoom {
  direction: Vec3;
  above: Vec3;
  on: number;
  relief: number;
}

const pictures = ({ body, design }: Order, s: Spot): THREE.BufferGeometry[] => {
  const lay = (direction: Vec3, [x, y, z]: Vec3, spiegel: boolean) =>
    maakDecalGeo(body, new THREE.Vector3(x, y, z), direction, s.above, s.w, s.h, 2 * s.relief, {
      minFacing: 0.2,
      ookNietLak: s.on < ON.paint,
      spiegel,
    });
  const list = [lay(s.direction, s.middle, false)];
  if (s.direction === RIGHT) {
    // The other flank: but for letters, the left edge points to the nose on both.
    const [x, y, z] = s.middle;
    list.push(lay(LEFT, [-x, y, z], !design.tekst));
  }
  return list.filter((geo) => geo !== null);
};

/** A wish, and how one looks at the body for it. */
interface Attempt {
  view: SideView;
  wish: Wish;
  direction: Vec3;
  above: Vec3;
}

/** Tries views and surfaces in turn: the first in which the picture fits, or else shows most. */
function firstFit(tries: readonly Attempt[]): Spot | null {
  let best: Spot | null = null;
  for (const { view, wish, direction, above } of tries) {
    const room = findRoom(view, wish);
    if (!room || room.share <= (best?.share ?? 0)) continue;
    best = { ...room, direction, above, on: wish.on, relief: wish.relief };
    if (room.share >= wish.share) break;
  }
  return best;
}

/** What hangs on the body already: the sticker keeps off plate and badges. */
const hung = (body: Body): THREE.Mesh[] =>
  body.children.filter((o): o is THREE.Mesh => o instanceof THREE.Mesh);

const fromAbove = ({ body }: Order, above: Vec3, below = Infinity): SideView =>
  lookAtBody(body, DOWN, above, 0.5, [], below);

/** A picture on what lies open to the sky; on a narrow body it runs along the car. */
function onTop(o: Order, wish: Wish): Attempt[] {
  const along: Wish = { ...wish, u: wish.v, v: 0, moveU: wish.moveV, moveV: 0, smallest: 0.3 };
  return [
    { view: fromAbove(o, FORWARD), wish, direction: DOWN, above: FORWARD },
    { view: fromAbove(o, LEFT), wish: along, direction: DOWN, above: LEFT },
  ];
}

/** The same, also on what isn't painted: a stripe down the nose, a roof of glass. */
const onTrim = (a: Attempt): Attempt => ({ ...a, wish: { ...a.wish, on: ON.trim } });

function bonnet(o: Order): Spot | null {
  const tries = onTop(o, {
    ...sizeFor(o, byShape(o, 1.3, 0.75)),
    u: 0,
    v: o.front + 0.05,
    moveU: 0,
    moveV: 0.5,
    smallest: 0.45,
    share: shareOf(o),
    on: ON.paint,
    relief: 0.3,
  });
  return firstFit([...tries, ...tries.map(onTrim)]);
}

function roof(o: Order): Spot | null {
  const wish: Wish = {
    ...sizeFor(o, byShape(o, 0.95, 0.62)),
    u: 0,
    v: (o.front + o.rear) / 2 - 0.25,
    moveU: 0,
    moveV: 0.8,
    smallest: 0.5,
    share: shareOf(o),
    on: ON.paint,
    relief: 0.15,
  };
  const [across, along] = onTop(o, wish);
  return firstFit([across, onTrim(across), along]);
}

/** A boot lid lies this much below the roof (m); what is higher is the roof of an estate. */
const BOOT_BELOW = 0.22;

/** The way in which the race's camera looks at a tail: a picture thrown that way shows straight. */
const AS_SEEN: Vec3 = [0, -0.32, 0.95];

/** A picture is looked at in pieces of this size; one so far below the surface that is seen is hidden (m). */
const PIECE = 0.04;
const HIDDEN = 0.03;
/** Such a part of a picture may lie on two surfaces, one below the other. */
const TWICE = 0.12;

/** How much of a picture's own size shows in a view: less where it is cut, covered, foreshortened or twice. */
function showsIn(view: SideView, o: Order, spot: Spot): number {
  const [a, b, c, point] = [0, 1, 2, 3].map(() => new THREE.Vector3());
  const toEye = new THREE.Vector3(...view.axes[2]);
  let size = 0;
  let part = 0;
  let laid = 0;
  for (const { attributes } of pictures(o, spot)) {
    const { position, uv } = attributes;
    for (let i = 0; i < position.count; i += 3) {
      for (const [k, corner] of [a, b, c].entries()) corner.fromBufferAttribute(position, i + k);
      b.sub(a);
      c.sub(a);
      const [u, v] = [uv.getX(i), uv.getY(i)];
      const ofPicture =
        Math.abs(
          (uv.getX(i + 1) - u) * (uv.getY(i + 2) - v) - (uv.getX(i + 2) - u) * (uv.getY(i + 1) - v),
        ) / 2;
      laid += ofPicture;
      const looks = point.crossVectors(b, c).dot(toEye) / 2;
      if (looks <= 0) continue;
      const steps = Math.ceil(Math.max(b.length(), c.length()) / PIECE);
      let seen = 0;
      let all = 0;
      for (let p = 0; p < steps; p++) {
        for (let q = 0; p + q < steps; q++) {
          point.copy(a).addScaledVector(b, (p + 0.33) / steps);
          point.addScaledVector(c, (q + 0.33) / steps);
          all++;
          if (isSeenIn(view, point, HIDDEN)) seen++;
        }
      }
      size += (looks * seen) / all;
      part += (ofPicture * seen) / all;
    }
  }
  return ((part / Math.max(1, laid - TWICE)) ** 3 * size) / (spot.w * spot.h);
}

/** An earlier place is taken when a picture shows at least this well there, against the best. */
const GOOD = 0.85;

/**
 * The place where the largest picture shows well. A smaller one lies in the middle of its place, and one
 * that doesn't fit is as large as it stays whole.
 */
function bestSeen(o: Order, tries: readonly Attempt[]): Spot | null {
  const behind = lookAtBody(o.body, AS_SEEN, UP, 0, hung(o.body));
  const spots = tries.flatMap(({ view, wish, direction, above }) => {
    const room = findRoom(view, wish);
    if (!room) return [];
    const spot: Spot = { ...room, direction, above, on: wish.on, relief: wish.relief };
    const small = Math.min(1, (SIZES.klein * wish.w) / SIZES.xl / room.w);
    const smaller = { ...spot, w: small * room.w, h: small * room.h };
    // A small one that lies flat is only a smear.
    const shows = showsIn(behind, o, spot) * showsIn(behind, o, smaller) ** 2;
    return [{ spot, shows: shows * room.w * room.h }];
  });
  const most = Math.max(...spots.map(({ shows }) => shows));
  return spots.find(({ shows }) => shows >= GOOD * most)?.spot ?? null;
}

/** No picture on a tail becomes smaller than this share of the largest. */
const SMALLEST = 0.2;

/** The boot lid; without one the tail, its window, that of a cab, a wing, or what shows beside that. */
function tail(o: Order): Spot | null {
  const { min, max } = o.box;
  const base = byShape(o, 1.1, 0.55);
  const lid: Wish = {
    ...sizeFor({ ...o, size: SIZES.xl }, base),
    u: 0,
    v: o.rear - 0.45,
    moveU: 0,
    moveV: 0.4,
    smallest: SMALLEST,
    share: shareOf(o),
    on: ON.paint,
    relief: 0.2,
  };
  const back: Wish = {
    ...lid,
    v: (min.y + max.y) / 2,
    moveV: 0.25 * (max.y - min.y),
    relief: 0.15,
  };
  const glass: Wish = { ...back, moveV: 0.35 * (max.y - min.y), on: ON.glass, relief: 0.25 };
  const cab: Wish = { ...glass, v: max.y - 0.42, moveV: 0.15, on: ON.trim };
  const wing: Wish = { ...lid, v: min.z + 0.3, moveV: 0.25, on: ON.trim, relief: 0.08 };
  // A blade falls away to the front: from behind one sees what lies at its rear edge.
  const edge: Wish = { ...wing, v: min.z + 0.1, moveV: 0.1 };
  const fromBehind = {
    view: lookAtBody(o.body, FORWARD, UP, 0.3, hung(o.body)),
    direction: FORWARD,
    above: UP,
  };
  const fromSky = { direction: DOWN, above: FORWARD };
  const whole = fromAbove(o, FORWARD);
  // Whatever one sees of the tail above and under its wing.
  const rest: Wish = { ...back, v: 0.4, moveV: 0.25, relief: 0.4 };
  const spot = bestSeen(o, [
    { ...fromSky, view: fromAbove(o, FORWARD, max.y - BOOT_BELOW), wish: lid },
    { ...fromBehind, wish: back },
    { ...fromBehind, wish: glass },
    { ...fromBehind, wish: cab },
    { ...fromSky, view: whole, wish: edge },
    { ...fromSky, view: whole, wish: wing },
    {
      get view() {
        return lookAtBody(o.body, AS_SEEN, UP, 0.3, hung(o.body));
      },
      direction: AS_SEEN,
      above: UP,
      wish: rest,
    },
  ]);
  const { w, h } = sizeFor(o, base);
  return spot && { ...spot, w: Math.min(w, spot.w), h: Math.min(h, spot.h) };
}

function flank(o: Order, size: { w: number; h: number }, wish: Partial<Wish>): Spot | null {
  const view = lookAtBody(o.body, RIGHT, UP, 0.3);
  const full: Wish = {
    ...size,
    u: -(o.front + o.rear) / 2,
    v: 0.45 * (o.box.min.y + o.box.max.y),
    moveU: 0.4,
    moveV: 0.35,
    smallest: 0.35,
    share: shareOf(o),
    tidy: o.design.tekst && withoutKnobs(view),
    on: ON.paint,
    relief: 0.2,
    ...wish,
  };
  return firstFit([{ view, wish: full, direction: RIGHT, above: UP }]);
}

const doors = (o: Order): Spot | null => flank(o, sizeFor(o, byShape(o, 1.1, 0.55)), {});

/** Height of a picture along a whole flank (m), and how much letters may be stretched there. */
const FLANK_HIGH = 0.42;
const STRETCH = 1.5;
/** Letters that don't fit at this height may be longer at a lower one. */
const HEIGHTS = [1, 0.75, 0.55];
/** What the wheels take of the length between the axles (m). */
const WHEELS = 0.94;

/** Letters that something bends, such as the handle of a door, count for so much less. */
const BENT = 0.7;
const worth = ({ w, h, tidy }: Spot): number => w * h * (tidy < SHARE_TEXT ? BENT : 1);

/** From wheel to wheel and beyond: flames run over the arches, letters stay between them. */
function flanks(o: Order): Spot | null {
  const { design, front, rear, size, large } = o;
  const most = FLANK_HIGH * large;
  if (!design.tekst) {
    const w = (front - rear + 0.7) * Math.min(1.2, 1.05 * size) * large;
    return flank(o, { w, h: Math.min(w / design.asp, most) }, { share: 0.6, smallest: 0.7 });
  }
  let best: Spot | null = null;
  for (const high of HEIGHTS) {
    const h = high * most;
    const w = Math.min(front - rear - WHEELS, STRETCH * design.asp * h);
    const spot = flank(o, { w, h: Math.min(w / design.asp, h) }, {});
    if (spot && (!best || worth(spot) > worth(best))) best = spot;
  }
  const part = Math.min(1, size / SIZES.middel);
  return best && { ...best, w: part * best.w, h: part * best.h };
}

/** The shark's mouth: over grille and lamps. */
function nose(o: Order): Spot | null {
  const { w, h } = sizeFor(o, 1.1);
  const y = o.box.min.y + 0.42 * (o.box.max.y - o.box.min.y);
  const point = decalRaak(o.body, [0, y, 12], BACKWARD, true);
  if (!point) return null;
  const middle: Vec3 = [point.x, point.y, point.z];
  const room: StickerRoom = { middle, w, h, share: 1, tidy: 1 };
  return { ...room, direction: BACKWARD, above: UP, on: ON.nothing, relief: 0.35 };
}

type Place = (o: Order) => Spot | null;

const PLACES: Readonly<Record<string, readonly Place[]>> = {
  motorkap: [bonnet],
  deuren: [doors],
  flanken: [flanks],
  dak: [roof],
  achterklep: [tail],
  kapendeuren: [bonnet, doors],
};

/** Whether a sticker lies on the doors, where some cars have a disc for their start number. */
export const onDoors = (cos: CosmeticChoice): boolean =>
  chosenSticker(cos) !== undefined &&
  (ownValue(PLACES, cos.stickerPlek) ?? []).some((place) => place === doors || place === flanks);

const chosenSticker = (cos: CosmeticChoice): StickerDesign | undefined =>
  stickerDef(chosenInstead(cos, 'sticker') ?? '');

/** Puts the chosen sticker on a body, in one draw. */
export function voegStickerToe(
  body: Body,
  type: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  plain: boolean,
): void {
  const design = chosenSticker(cos);
  const box = body.geometry.boundingBox;
  if (!design || !box) return;
  const axles = carWheelMounts(type).map((hub) => hub.z);
  const order: Order = {
    body,
    design,
    box,
    front: Math.max(...axles),
    rear: Math.min(...axles),
    size: ownValue(SIZES, cos.stickerMaat) ?? SIZES.middel,
    large: ownValue(LARGER, type) ?? 1,
  };
  const places = ownValue(PLACES, cos.stickerPlek ?? 'motorkap') ?? [];
  const pieces = places.flatMap((place) => {
    const spot = (place === bonnet && design.voorkant ? nose : place)(order);
    return spot ? pictures(order, spot) : [];
  });
  const material = pieces.length > 0 && stickerMateriaal(cos, env, plain);
  if (!material) return;
  const sticker = hangDecal(body, mergeGeometries(pieces), material);
  sticker.name = 'sticker';
  sticker.userData.kit = 'sticker';
}
