/** The party on each circuit: flags and fans along the road, and what the place is known by. */
import * as THREE from 'three';
import { guarded } from '../../core/base/guard';
import { ownValue } from '../../core/base/storage';
import type { MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE, STEP } from '../../track/model/circuits';
import { beforeScreen } from '../base/screens';
import type { Sculpture } from '../base/sculpture';
import type { Build, World } from '../base/types';
import {
  gk217Langs,
  gk217Persoon,
  gk217Slingers,
  gk217Tekst,
  type PartySpot,
} from '../dressing/festivities';
import { gk217Vlaggen } from '../dressing/flags';
import { banking } from '../grandprix/banking';
import { modelExists } from '../models/merged';
import { asModels } from '../models/people';
import { chalet } from '../town/buildings';
import * as buildings from './buildings';
import { placeCloud } from './clouds';
import { type FestivalGround, type FestivalSpot, festivalGround } from './ground';
import { icelandSights } from './iceland';
import * as shows from './shows';
import * as treats from './treats';

/** Claims its ground; returns what builds it. */
type Piece = (g: FestivalGround) => Build | undefined;

/**
 * What one circuit's party consists of. The flags and fans are required; without garlands, camps
 * or pieces that part is left out.
 */
interface Festival {
  flags: readonly string[];
  garlands?: readonly string[];
  /** whose flags wave over the campsites, and how many of those there are */
  camps?: readonly [flags: readonly string[], count: number];
  /** groups of fans, and their colours */
  fans: readonly [count: number, colours: readonly string[]];
  /**
   * The key names the piece in warnings and becomes the sight tag on what it builds. A key equal
   * to one of the three names that circuitFestival adds itself would be overwritten there.
   */
  pieces?: Readonly<Record<string, Piece>>;
}

/**
 * The room is the radius asked for and claimed for each pole; apart is counted along the road from
 * the last flag, whichever side it stood on.
 */
const FLAG = { off: ROAD_EDGE + 14, apart: 46, high: 13, wide: 5.2, room: 0.5 };
/** Where the ground is taken, the next free spot has it; from so much later on on any side (m). */
const FLAG_STEP = 12;
/**
 * After a flag at 100 m the other side may have the next one from 146 m, the same side only from
 * 166 m.
 */
const FLAG_LATE = 20;

/** Flags on both sides by turns. */
function flagsAlong({ w }: FestivalGround, { flags, garlands }: Festival): Build {
  // Spots are chosen and claimed during planning, so what is planned later keeps clear of the
  // poles. The walk counts on spots that come in order along the road, because next only moves
  // forward.
  const { path, L, groep, room } = w;
  const spots: PartySpot[] = [];
  let [next, side] = [0, 1];
  for (const spot of gk217Langs(path, L, FLAG.off, FLAG_STEP, { beide: true })) {
    const late = spot.i * STEP - next;
    if (late < (spot.kant === side ? 0 : FLAG_LATE) || !room.isFree(spot, FLAG.room)) continue;
    if (beforeScreen(w, spot)) continue;
    spots.push(spot);
    room.claim(spot, FLAG.room, 'slight');
    next = spot.i * STEP + FLAG.apart;
    side = -spot.kant;
  }
  return () => {
    // Some screens found their place after the flags.
    const seen = spots.filter((spot) => !beforeScreen(w, spot));
    gk217Vlaggen(groep, seen, flags, { h: FLAG.high, w: FLAG.wide });
    // The garlands get the same filtered spots as the flags, so none is strung to a pole that was
    // dropped for a screen.
    if (garlands) gk217Slingers(groep, path, seen, FLAG.high, garlands);
  };
}

/**
 * Does all its work while planning: the people go onto the shared cheering list and nothing is
 * left to build. When near finds no spot, that group is left out.
 */
function fanGroups({ w, r, near }: FestivalGround, [count, colours]: Festival['fans']): void {
  const { floor, common, L } = w;
  for (let k = 0; k < count; k++) {
    const spot = near(ROAD_EDGE + 16, ROAD_EDGE + 26, 5);
    if (!spot) continue;
    for (let i = 0; i < 14; i++) {
      // Each of the two shifts is at most 4 m, so a fan can stand some 5.7 m from the middle,
      // outside the 5 m that was claimed. Hence the distance to the road is tested again for each
      // person, and a group may end up with fewer than 14.
      const [x, z] = [spot.x + 8 * (r() - 0.5), spot.z + 8 * (r() - 0.5)];
      if (L.idx(x, z, 40).d < ROAD_EDGE + 12) continue;
      const turn = spot.rot + 0.6 * (r() - 0.5);
      common.people.cheering.push(gk217Persoon(r, [x, floor(x, z), z], turn, colours, 0.6));
    }
  }
}

/** Tents, campers and flags of those who stay for the weekend. */
function campsites(
  { w, r, near }: FestivalGround,
  [flags, count]: NonNullable<Festival['camps']>,
): Build {
  const { floor, common, groep, L, room } = w;
  const poles: FestivalSpot[] = [];
  // Phones don't fetch campers: more people sleep in tents there.
  const hasCampers = modelExists('p_camper');
  for (let nr = 0; nr < count; nr++) {
    const site = near(50, 100, 16);
    if (!site) continue;
    const taken: { x: number; z: number }[] = [];
    for (let i = 0; i < 26; i++) {
      const a = 2 * Math.PI * r();
      // The square root spreads the tents evenly over the disc. A draw of 0.25 gives 13 m, so a
      // quarter of them falls in the inner quarter of the area; without it they would crowd in the
      // middle.
      const far = Math.sqrt(r()) * 26;
      const spot = { x: site.x + Math.cos(a) * far, z: site.z + Math.sin(a) * far };
      const { x, z } = spot;
      // Tents of one site keep 7 m from each other by this list, since their own ground isn't
      // claimed until the site is done.
      if (L.idx(x, z, 80).d < 34 || taken.some((t) => Math.hypot(t.x - x, t.z - z) < 7)) continue;
      // Beyond the ground that was claimed for the site something else may stand.
      if (far > 14 && !room.isFree(spot, 3)) continue;
      taken.push(spot);
      const standing = { x, y: floor(x, z), z, rot: 2 * Math.PI * r() };
      // This counts tries, not tents that found a place: at most 9 of the 26 tries give a camper,
      // and a failed try loses its turn.
      if (i % 3 === 0 && hasCampers)
        common.models.push(...asModels(['p_camper', 'p_caravan'], [standing], 3.2));
      else common.models.push(...asModels(['k_tent'], [standing], 2.6));
      // The pole stands 3 m off in x and in z, so the ground is measured anew there; on a slope
      // the tent's height would leave it floating or buried.
      if (i % 5 === 0) poles.push({ ...standing, x: x + 3, z: z + 3, y: floor(x + 3, z + 3) });
    }
    for (const spot of taken) room.claim(spot, 3);
  }
  return () => gk217Vlaggen(groep, poles, flags, { h: 7, w: 2.6 });
}

/** One thing far out, without haze, where one looks at it from the road. */
const landmark =
  (make: () => Sculpture, from: number, size: number, { sunk = 1, scale = 1 } = {}): Piece =>
  ({ w, far }) => {
    // The spot is claimed at once, but the shape isn't made until the build runs. The claim has
    // the radius given here, which scale doesn't widen. Without a spot there is no build.
    const spot = far(from, size);
    return spot && (() => placeClear(w, make(), { ...spot, y: spot.y - sunk, scale }));
  };

/** Places a shape over which no haze lies. */
export function placeClear(
  { engine, groep }: World,
  shape: Sculpture,
  spot: MeshInstance,
): THREE.Group {
  // The engine's materials are shared, so turning off fog on them would take the haze from
  // everything else that uses them. Each call makes its own pair of copies.
  const [material, zelfLicht] = [engine.material.clone(), engine.zelfLicht.clone()];
  material.fog = zelfLicht.fog = false;
  return shape.place({ material, zelfLicht }, groep, spot);
}

interface Tent {
  /** where it stands on each circuit (x and z in the world, m) */
  at: readonly [number, number];
  colour: string;
  text: string;
  /** on its roof, what the place is known by */
  treat: () => Sculpture;
}

/**
 * A function, like the other treats, so that the parasol is made only when the tent is built.
 */
const beachParasol = () => treats.giantParasol(['#00b4d8', '#ffffff', '#ffd166', '#ffffff']);
const BIERFEST = { colour: '#1d4ed8', text: 'BIERFEST 868', treat: treats.beerMug };

/**
 * By circuit id. The places are world coordinates that were chosen by hand, so they must be set
 * again if a circuit's road moves.
 */
const TENTS: Readonly<Record<string, Tent>> = {
  nurburgring: { at: [-12, -85], ...BIERFEST },
  'gp-nurburgring': { at: [1088, 470], ...BIERFEST },
  'gp-spa': { at: [58, 92], colour: '#ed2939', text: 'FRITUUR 868', treat: treats.chips },
  'gp-zandvoort': { at: [172, 75], colour: '#ff7a00', text: 'STRANDTENT 868', treat: treats.clog },
  'w-mexico': { at: [529, 734], colour: '#22c55e', text: 'FIESTA 868', treat: treats.sombrero },
  'w-boer': { at: [-63, 453], colour: '#ff7a00', text: 'KERMIS 868', treat: treats.clog },
  'w-kust': { at: [-231, -90], colour: '#00b4d8', text: 'BEACHCLUB 868', treat: beachParasol },
};
const TENT_ROOM = 22;

/** The party tent of a circuit, with its name over the entrance. */
export function partyTent(w: World): Build | undefined {
  const tent = ownValue(TENTS, w.def.id);
  if (!tent) return undefined;
  const { at, colour, text, treat } = tent;
  // Unlike near and far, this doesn't search or test whether the ground is free; it simply claims
  // it and the view to it. The new ground has its own generator, so the draws of circuitFestival
  // aren't shifted.
  const spot = festivalGround(w).at(...at, TENT_ROOM);
  return () => {
    // The drum on the tent's roof has its middle at 10.5 and is 5 high, so its top lies at 13,
    // where the treat stands.
    const shape = buildings.tent(colour).join(treat(), { x: 0, y: 13, z: 0 });
    const whole = shape.place(w.engine, w.groep, { ...spot, scale: 1.3 }, true);
    // The roof's edge lies at z = 20 / 2 = 10, so the board hangs just before it.
    whole.add(board(text, colour, '#ffffff', [22, 3], [0, 7.4, 10.1]));
    // Set by hand, because this build doesn't pass through the loop in circuitFestival that tags
    // the others.
    whole.userData.sight = 'party tent';
  };
}

function board(
  text: string,
  ground: string,
  colour: string,
  [wide, high]: readonly [number, number],
  at: readonly [number, number, number],
): THREE.Mesh {
  // The canvas gets the proportions of the board, so letters aren't stretched: 22 by 3 gives 1024
  // by 140 pixels, 40 by 5 gives 1024 by 128.
  const map = gk217Tekst(text, ground, colour, 1024, Math.round((1024 * high) / wide));
  const face = new THREE.Mesh(
    new THREE.PlaneGeometry(wide, high),
    new THREE.MeshBasicMaterial({ map }),
  );
  face.position.set(...at);
  return face;
}

const casino: Piece = ({ w, far }) => {
  const spot = far(62, 38);
  return (
    spot &&
    (() => {
      const whole = placeClear(w, buildings.casino(), spot);
      // The front wall lies at z = 34 / 2 = 17, and the board is 0.4 before it. Its half width of
      // 20 fits between the towers, whose inner sides are at 30 - 6 = 24.
      whole.add(board('CASINO 868', '#1b1b1b', '#f6c344', [40, 5], [0, 21.5, 17.4]));
    })
  );
};

/** Orange smoke beside the road. */
const flares: Piece = ({ w, near }) => {
  // Spots that weren't found are dropped, so there may be fewer than ten sources; with none,
  // placeCloud adds nothing.
  const at = Array.from({ length: 10 }, () => near(20, 30, 1)).filter((s) => s !== undefined);
  return () =>
    placeCloud(w.groep, 'flare', { at, colours: ['#ff7a00'], count: 30, size: 7, opacity: 0.55 });
};

/**
 * Claims no ground, since the bursts open about 95 m up. Each source lies 260 m straight ahead of
 * a place on the road and 60 m to one side by turns, so that drivers have it before them.
 */
const fireworks: Piece = ({ w: { groep, path } }) => {
  const { samples } = path;
  const at = [0.06, 0.3, 0.55, 0.8].map((f, k) => {
    const { x, y, z, heading, right } = samples[Math.floor(f * samples.length)];
    const side = k % 2 ? 60 : -60;
    return {
      x: x + 260 * Math.cos(heading) + side * right[0],
      y,
      z: z + 260 * Math.sin(heading) + side * right[2],
    };
  });
  const colours = ['#ff3b30', '#ffcc00', '#34c759', '#00ccff', '#ff00cc'];
  return () => placeCloud(groep, 'burst', { at, colours, count: 220, size: 5, opacity: 1 });
};

/** Animals or bales that stand about. */
const scattered =
  (keys: readonly string[], count: number, high: number, size = 2): Piece =>
  ({ w, r, near }) => {
    for (let k = 0; k < count; k++) {
      const spot = near(22, 85, size);
      // The turn toward the road is replaced by a random one, so a herd doesn't stare at the
      // traffic.
      if (spot) w.common.models.push(...asModels(keys, [{ ...spot, rot: 6.28 * r() }], high));
    }
    // The models are already on the shared list, so there is no build, and these things get no
    // sight tag.
    return undefined;
  };

const chalets: Piece = ({ w, r, near }) => {
  // A size over 8 counts as large in near, so each chalet also claims a clear view from the road.
  const spots = Array.from({ length: 18 }, () => near(34, 105, 9)).filter((s) => s !== undefined);
  const houses = spots.map((spot) => ({ ...spot, scale: 1.25 + 0.3 * r() }));
  return () => void w.zet(chalet(), houses);
};

const sandSculpture: Piece = ({ w, near, far }) => {
  // Far ground is searched only after near has used up its tries beside the road.
  const spot = near(40, 90, 20) ?? far(60, 20);
  return spot && (() => void buildings.sandDevil().place(w.engine, w.groep, spot, true));
};

/**
 * The passage runs along the gate's x, while rot turns +z toward the road. A quarter turn back
 * points +x there instead, so one looks through the gate and not at its side.
 */
const gate: Piece = ({ w, near }) => {
  const spot = near(36, 80, 22);
  const scale = 1.1;
  return (
    spot &&
    (() =>
      void buildings
        .shrineGate()
        .place(w.engine, w.groep, { ...spot, rot: spot.rot - Math.PI / 2, scale }, true))
  );
};

const EIFEL: Festival = {
  flags: ['de', 'de', 'feest'],
  garlands: ['#111111', '#dd0000', '#ffce00'],
  camps: [['de'], 4],
  fans: [10, ['#dd0000', '#ffce00']],
  pieces: {
    castle: landmark(buildings.gk217Kasteel, 190, 66, { sunk: 2 }),
  },
};

/**
 * By circuit id. Pieces are planned in the order written, and earlier ones have first choice of
 * the ground.
 */
const GK217_CIRC: Readonly<Record<string, Festival>> = {
  'gp-nurburgring': EIFEL,
  nurburgring: EIFEL,
  'gp-spa': {
    flags: ['be', 'be', 'feest'],
    garlands: ['#111111', '#fae042', '#ed2939'],
    camps: [['be'], 3],
    fans: [10, ['#fae042', '#ed2939']],
  },
  'gp-monza': {
    flags: ['it', 'it', 'feest'],
    garlands: ['#009246', '#ffffff', '#ce2b37'],
    camps: [['it'], 2],
    fans: [16, ['#ce2b37', '#ce2b37', '#ffe600']],
    pieces: {
      villa: landmark(buildings.gk217Villa, 90, 66, { scale: 1.45 }),
      'old banking': landmark(banking, 90, 70, { scale: 1.15 }),
    },
  },
  'gp-silverstone': {
    flags: ['gb', 'gb', 'feest'],
    garlands: ['#012169', '#ffffff', '#c8102e'],
    camps: [['gb'], 3],
    fans: [10, ['#012169', '#c8102e']],
    pieces: { 'air show': shows.gk217Vliegshow },
  },
  'gp-suzuka': {
    flags: ['jp', 'jp', 'feest'],
    garlands: ['#bc002d', '#ffffff'],
    fans: [12, ['#bc002d', '#ffffff']],
    pieces: { 'shrine gate': gate },
  },
  'gp-zandvoort': {
    flags: ['oranje', 'nl', 'oranje'],
    garlands: ['#ff7a00', '#ff7a00', '#ffffff'],
    camps: [['oranje', 'nl'], 3],
    fans: [18, ['#ff7a00', '#ff7a00', '#ff9a2a']],
    pieces: {
      'orange smoke': flares,
    },
  },
  'gp-monaco': {
    flags: ['mc', 'mc', 'feest'],
    garlands: ['#ce1126', '#ffffff'],
    fans: [10, ['#ce1126', '#ffffff']],
    pieces: { casino },
  },
  kust: {
    flags: ['feest', 'nl'],
    garlands: ['#00b4d8', '#ffd166', '#ef476f'],
    fans: [10, ['#00b4d8', '#ffd166']],
    pieces: { lighthouse: shows.lighthouseAtSea, 'DJ stage': shows.gk217Rave },
  },
  berg: {
    flags: ['feest', 'de'],
    garlands: ['#d62828', '#ffffff'],
    fans: [8, ['#d62828', '#ffffff']],
    pieces: {
      'ski lift': shows.skiLift,
      chalets,
      cows: scattered(['p_koe', 'p_koe2'], 30, 1.5),
    },
  },
  duin: {
    flags: ['feest'],
    garlands: ['#ff7a00', '#ffcc00', '#ff3b30'],
    fans: [8, ['#ffcc00', '#ff7a00']],
    pieces: {
      'sand sculpture': sandSculpture,
      tents: scattered(['k_tent'], 24, 3.4, 4),
      kites: shows.kites,
    },
  },
  nacht: {
    flags: ['grimmox', 'feest'],
    garlands: ['#ff00cc', '#00ff88', '#00ccff'],
    fans: [10, ['#ff00cc', '#00ff88']],
    pieces: { 'DJ stage': shows.gk217Rave, fireworks },
  },
  ijsland: {
    flags: ['is', 'is', 'feest'],
    garlands: ['#02529c', '#ffffff', '#dc1e35'],
    fans: [8, ['#02529c', '#dc1e35']],
    pieces: icelandSights(placeClear),
  },
  'w-mexico': {
    flags: ['mx', 'mx', 'feest'],
    garlands: ['#ff2a8a', '#00c2ff', '#ffd400', '#22c55e', '#ff7a00', '#a855f7'],
    fans: [10, ['#ff2a8a', '#ffd400', '#22c55e']],
    pieces: {
      piñatas: shows.pinatas,
    },
  },
  'w-boer': {
    flags: ['nl', 'oranje', 'feest'],
    garlands: ['#ff7a00', '#ffffff', '#21468b'],
    fans: [8, ['#ff7a00']],
    pieces: {
      bales: scattered(['hooi'], 40, 1.6),
      animals: scattered(['p_koe', 'p_koe2', 'p_schaap'], 40, 1.5),
    },
  },
  'w-kust': {
    flags: ['feest', 'nl'],
    garlands: ['#00b4d8', '#ffd166', '#ef476f'],
    fans: [8, ['#00b4d8', '#ffd166']],
  },
};

const ANYWHERE: Festival = { flags: ['feest', 'grimmox'], fans: [8, []] };

/** Plans the festival of a circuit; a fault costs one warning and its own piece. */
export function circuitFestival(w: World): Build {
  // All pieces draw from this one generator, so adding, removing or moving a piece shifts the
  // places of those planned after it.
  const g = festivalGround(w);
  const festival = ownValue(GK217_CIRC, w.def.id) ?? ANYWHERE;
  const { camps, fans, pieces = {} } = festival;
  // The sights first: they need the most room.
  const plans: Record<string, Piece> = {
    ...pieces,
    'festival flags': () => flagsAlong(g, festival),
    campsites: () => (camps ? campsites(g, camps) : undefined),
    'festival fans': () => void fanGroups(g, fans),
  };
  // Every piece is planned before any is built, so all claims are made first. Claims made before a
  // fault stay in place.
  const builds = Object.entries(plans).map(
    ([name, plan]) => [name, guarded(name, () => plan(g))] as const,
  );
  return () => {
    const { children } = w.groep;
    for (const [name, build] of builds) {
      if (!build) continue;
      // The list of children is live and new ones come at its end. With 120 before and two added,
      // slice(120) gives just those two. This holds as long as a build adds straight to the group,
      // at once, and removes nothing from it.
      const before = children.length;
      guarded(name, build);
      for (const o of children.slice(before)) o.userData.sight = name;
    }
  };
}
