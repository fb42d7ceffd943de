/** The road of the stadium: asphalt and kerbs on a thick deck with lit edges, high on its pillars. */
import * as THREE from 'three';
import { layerOn } from '../../core/base/address';
import type { Vec3 } from '../../core/base/math';
import { type Along, type Skin, type Tone, tone } from '../../stunt/world/surfaces/skin';
import { hasLowSun } from '../../track/land/regions';
import { ROAD_HALF } from '../../track/model/circuits';
import type { TrackPath } from '../../track/model/types';
import { DECK_HALF, EDGE_LINE, STUNT_RAND } from '../shapes/elements';
import {
  ASPHALT_TILE,
  CAST_TILE,
  clothOf,
  newSkins,
  PLAIN_CLOTH,
  type RoadSkins,
  roadMaterials,
  showsConcrete,
  WHITE_SPOT,
} from './paint';
import { pillar, squarePillar } from './pillars';
import { type PlainStretch, roadPlace, type Stadium } from './survey';

/** Height of the box girder under the deck (m). */
const GK186_LH = 1.7;
/** How far below the road the deck ends, with the girder's look and without (m). */
const THICK = { girder: 2.3, plain: 1.6 };
/** Small lamps in the deck's sides: one every so many metres, and half its size across, up and along (m). */
const LAMPS = { every: 8, half: [0.04, 0.09, 0.45] as Vec3 };
/** A pillar every so many metres. */
const PILLARS = 24;
/** The road is cut into pieces of about this length, so that what is out of sight isn't drawn (m). */
const PIECE = 300;

interface DeckLook {
  girder: boolean;
  viaduct: boolean;
  /** thickness of the deck (m) */
  thick: number;
  tones: Record<
    'road' | 'white' | 'kerb' | 'under' | 'side' | 'edge' | 'lamp' | 'glow' | 'girder',
    Tone
  >;
}

const grey = (v: number, glow = 0): Tone => ({ colour: [v, v, 1.03 * v], glow });
const of = (colour: Vec3, by: number, plus: number, glow: number): Tone => ({
  colour: [colour[0] * by + plus, colour[1] * by + plus, colour[2] * by + plus],
  glow,
});

function lookOf({ low, night, dusk, colour, theme }: Stadium): DeckLook {
  const girder = layerOn('v186') && !low;
  return {
    girder,
    viaduct: layerOn('v179'),
    thick: girder ? THICK.girder : THICK.plain,
    tones: {
      road: tone('#ffffff', night ? 0.3 : hasLowSun(theme) ? 0.45 : 0),
      white: tone('#e8e8e4', night ? 0.4 : 0),
      kerb: tone('#ffffff', night ? 0.35 : 0),
      under: grey(night ? 0.2 : 0.5),
      side: night ? of(colour, 0.55, 0.04, 0.1) : of(colour, 0.75, 0.12, 0),
      girder: grey(0.66),
      edge: of(colour, 1, 0, dusk ? 1.6 : 0.35),
      lamp: of(colour, 1, 0, night ? 2.2 : dusk ? 1.4 : 0.7),
      glow: of(colour, 1, 0, 1.2),
    },
  };
}

/** A line of the cross-section on both sides; `line` runs outward from the road, along the driver's left. */
function bothSides(
  skin: Skin,
  places: PlainStretch,
  line: readonly number[],
  cloth: typeof PLAIN_CLOTH,
  look: Tone,
): void {
  const other: number[] = [];
  for (let k = line.length - 2; k >= 0; k -= 2) other.push(-line[k], line[k + 1]);
  skin.strip(places, () => line, cloth, look);
  skin.strip(places, () => other, cloth, look);
}

function layRoad({ road, paint }: RoadSkins, places: PlainStretch, { tones }: DeckLook): void {
  const asphalt = (a: number, b: number): void =>
    road.strip(
      places,
      () => [a, 0, b, 0],
      { u: [a / ASPHALT_TILE, b / ASPHALT_TILE], period: ASPHALT_TILE },
      tones.road,
    );
  asphalt(-ROAD_HALF, -EDGE_LINE.to);
  asphalt(-EDGE_LINE.from, EDGE_LINE.from);
  asphalt(EDGE_LINE.to, ROAD_HALF);
  bothSides(paint, places, [EDGE_LINE.from, 0, EDGE_LINE.to, 0], PLAIN_CLOTH, tones.white);
  bothSides(
    paint,
    places,
    [ROAD_HALF, 0, STUNT_RAND, 0.06, DECK_HALF, 0.02],
    clothOf('kerb'),
    tones.kerb,
  );
}

function layDeck({ concrete, paint }: RoadSkins, places: PlainStretch, look: DeckLook): void {
  const { thick, tones, girder } = look;
  const W = DECK_HALF;
  const metres = (from: number, to: number) => ({
    u: [from / CAST_TILE, to / CAST_TILE] as const,
    period: CAST_TILE,
  });
  bothSides(concrete, places, [W, 0.02, W, -thick], metres(0, thick), tones.side);
  if (girder) {
    const [top, bottom, low] = [0.66 * W, 0.4 * W, -thick - GK186_LH];
    bothSides(paint, places, [W, -thick, top, -thick], PLAIN_CLOTH, tones.side);
    bothSides(concrete, places, [top, -thick, bottom, low], metres(0, 2.5), tones.girder);
    concrete.strip(places, () => [bottom, low, -bottom, low], metres(0, 2 * bottom), tones.under);
  } else concrete.strip(places, () => [W, -thick, -W, -thick], metres(0, 2 * W), tones.under);
  // The lit edge: one sees from afar, and from below, where the road goes.
  bothSides(paint, places, [W - 0.13, 0.2, W + 0.07, 0.2, W + 0.07, -0.3], PLAIN_CLOTH, tones.edge);
}

function layLamps(
  { paint }: RoadSkins,
  path: TrackPath,
  places: PlainStretch,
  look: DeckLook,
): void {
  const { every, half } = LAMPS;
  const end = places[places.length - 1].s;
  for (let s = every * Math.ceil(places[0].s / every); s < end; s += every)
    for (const side of [1, -1])
      paint.box(
        roadPlace(path, s),
        [side * (DECK_HALF + 0.03), -0.04 - look.thick / 2, 0],
        half,
        look.tones.lamp,
        WHITE_SPOT,
      );
}

/** Closes the deck where the road ends over a gap. */
function closeEnd({ concrete }: RoadSkins, q: Along, way: 1 | -1, look: DeckLook): void {
  const W = DECK_HALF;
  const outline = [W, 0, W, -look.thick, -W, -look.thick, -W, 0];
  concrete.plate(q, outline, way, 0.3, look.tones.side);
}

/** Pieces of a stretch that share their end places. */
function* piecesOf(stretch: PlainStretch): Generator<PlainStretch> {
  let from = 0;
  for (let k = 1; k < stretch.length; k++) {
    if (k < stretch.length - 1 && stretch[k].s - stretch[from].s < PIECE) continue;
    yield stretch.slice(from, k + 1);
    from = k;
  }
}

/** Everything of the plain road, in pieces. */
export function placeStadiumRoad(w: Stadium): void {
  const { groep, low, road } = w;
  const look = lookOf(w);
  const materials = roadMaterials(low);
  for (const stretch of road) {
    for (const places of piecesOf(stretch)) {
      const skins = newSkins();
      layRoad(skins, places, look);
      layDeck(skins, places, look);
      if (showsConcrete(low)) layLamps(skins, w.path, places, look);
      if (places[0] === stretch[0]) closeEnd(skins, places[0], -1, look);
      if (places.at(-1) === stretch.at(-1)) closeEnd(skins, stretch[stretch.length - 1], 1, look);
      const from = PILLARS * Math.ceil(places[0].s / PILLARS);
      for (let s = from; s < places[places.length - 1].s - 2; s += PILLARS) {
        if (s < places[0].s + 2) continue;
        const top = look.thick + (look.girder ? GK186_LH : 0);
        if (look.viaduct) pillar(w, skins, s, top, look.girder ? 0.75 * DECK_HALF : DECK_HALF);
        else squarePillar(w, skins, s, top);
      }
      for (const name of ['road', 'concrete', 'paint'] as const) {
        if (skins[name].corners === 0) continue;
        const o = new THREE.Mesh(skins[name].geometry(), materials[name]);
        o.castShadow = name === 'concrete';
        o.receiveShadow = true;
        o.userData.brok = true;
        o.userData.zicht = Infinity;
        groep.add(o);
      }
    }
  }
}
