/**
 * The first stunt tracks, whole: what they change of the game while an address brings them back.
 * Nobody else loads this file.
 */

import { C } from '../career/career';
import { slotenAan } from '../career/stars';
import { wonOn } from '../career/stuntreward';
import { circuitSlot } from '../career/unlock';
import { __t } from '../core/base/text';
import { DISPLAY } from '../race/display/display';
import type { DisplayFrame } from '../race/display/view';
import { stepAI } from '../race/driving/opponents';
import { stepPhysics } from '../race/driving/player';
import type { RaceKind } from '../race/model/types';
import { setKinds } from '../race/setup/kinds';
import { stadiumCircuits } from '../stadium/circuits';
import { STADIUM_RACE } from '../stadium/race/kind';
import { STADIUM_MOMENTS } from '../stadium/race/model';
import { stuntRivaalStap } from '../stadium/race/rivals';
import { stuntPhys } from '../stadium/race/step';
import { stadiumCamera } from '../stadium/view/camera';
import { dressStadium } from '../stadium/view/dress';
import { drawGoal } from '../stadium/view/goal';
import { showStadiumMoment } from '../stadium/view/moments';
import { placeInStadium } from '../stadium/view/place';
import { placeAdvertising, placeStartGantry } from '../stadium/world/advertising';
import { placeStadiumRoad } from '../stadium/world/deck';
import { placeElements } from '../stadium/world/elements';
import * as events from '../stadium/world/events';
import * as field from '../stadium/world/field';
import { gk181Schaduw, gk186Diepte, placeGuests } from '../stadium/world/guests';
import { placeFloor } from '../stadium/world/land';
import { planParty } from '../stadium/world/party';
import { placeStadiumSigns } from '../stadium/world/signs';
import { placeSkyline, townModels } from '../stadium/world/skyline';
import * as spectacle from '../stadium/world/spectacle';
import { placeStands } from '../stadium/world/stands';
import { type StadiumWorld, surveyStadium } from '../stadium/world/survey';
import { landOf } from '../stunt/world/land/lands';
import { CIRCUITS } from '../track/model/circuits';
import type { CircuitDef } from '../track/model/types';
import { setOwnDrawings } from '../ui/picker/circuitinfo';
import { drawStadiumMap } from '../ui/picker/stadiumcard';
import { stadiumModel } from '../ui/picker/stadiumtable';
import { setModelBuilder } from '../ui/picker/tablemodel';
import { bouwMaquette, type ModelLayer } from '../ui/picker/tableworld';
import type { Build } from '../world/base/types';
import { buildWorld, type WorldPart } from '../world/build';
import { gk189Dieren, gk189Vogels } from '../world/dressing/animals';
import { gk189Ballonnen } from '../world/dressing/balloons';
import { markFaraway } from '../world/faraway';
import { placeHorizon } from '../world/ground';
import { fetchModels } from '../world/models/library';
import { gk182Start } from '../world/screens/drone';
import { hasLive } from '../world/screens/livetv';
import { RACE_KINDS } from './kinds';
import { OWN_DRAWINGS } from './menu';
import { MODEL_LAYERS } from './tables';

/**
 * The opposite of the low flag of the survey. Parts that don't ask for it are built on a low
 * setting too: floor, road, stands and woods stay, while flags, lawn and festivals drop out.
 */
const isRich = ({ low }: StadiumWorld): boolean => !low;

/**
 * Gives the shared animal code a stadium world in the shape it expects. The spread comes first, so
 * the three fields after it win over fields of the same name in the world.
 */
const animals = (w: StadiumWorld): Build | undefined =>
  gk189Dieren({
    ...w,
    // Height is the flat ground plus the hill at that point: ground 2 with a hill of 3 gives 5.
    // Without the hill animals would stand inside the slopes.
    floor: (x, z) => w.ground + w.hill(x, z),
    bioom: w.L.bioom,
    common: w.guests,
  });

const liveScreens = ({ engine, groep, def, accent, path }: StadiumWorld): void =>
  gk182Start(engine, groep, def, accent, path);

/**
 * What one sees in the stadium. Every part claims its ground, in this order; then every part builds,
 * in the same order.
 */
const STADIUM_PARTS: readonly WorldPart<StadiumWorld>[] = [
  { name: 'stadium floor', core: true, place: placeFloor },
  { name: 'lake', plan: field.planLake },
  { name: 'ferris wheel', plan: field.planStadiumWheel },
  { name: 'festivals', off: 'v184', when: isRich, plan: events.planFestivals },
  { name: 'hills', off: 'v189', when: isRich, plan: field.planHills },
  { name: 'lawn', off: 'v189', when: isRich, place: field.layLawn },
  { name: 'ponds', off: 'v189', when: isRich, plan: field.planPonds },
  { name: 'life along the road', off: 'v186', when: isRich, plan: events.planTrackside },
  { name: 'arches', off: 'v188', when: isRich, plan: spectacle.planStadiumArches },
  { name: 'lights and television crews', off: 'v188', when: isRich, plan: events.planCrews },
  { name: 'bunting', off: 'v189', when: isRich, plan: events.planBunting },
  { name: 'party', off: 'v194', when: isRich, plan: planParty },
  { name: 'rocks', plan: field.planStadiumRocks },
  { name: 'animals', off: 'v189', when: isRich, plan: animals },
  { name: 'woods', plan: field.planTrees },

  { name: 'horizon', place: placeHorizon },
  { name: 'skyline', place: placeSkyline },
  { name: 'stands', place: placeStands },
  { name: 'stadium road', core: true, place: placeStadiumRoad },
  { name: 'ramps and signs', core: true, place: placeStadiumSigns },
  { name: 'loops and rolls', core: true, place: placeElements },
  { name: 'shadows on the floor', off: 'v181', when: isRich, place: gk181Schaduw },
  { name: 'arch behind the start', place: spectacle.placeArch },
  { name: 'gantry', place: placeStartGantry },
  { name: 'advertising', place: placeAdvertising },
  { name: 'flags', when: isRich, place: spectacle.placeStadiumFlags },

  { name: 'zeppelin', place: spectacle.placeZeppelinOver },
  { name: 'stunt planes', when: isRich, place: spectacle.gk176Vliegers },
  { name: 'helicopter', off: 'v184', when: isRich, place: spectacle.placeHelicopterOver },
  { name: 'balloons', when: (w) => isRich(w) && !w.night, place: gk189Ballonnen },
  { name: 'parrots', off: 'v189', when: (w) => isRich(w) && !w.night, place: gk189Vogels },
  { name: 'fireworks', when: (w) => isRich(w) && w.dusk, place: spectacle.placeShow },
  {
    name: 'lasers and searchlights',
    // Asks for dusk, as the fireworks do, while balloons and parrots ask for no night. These are
    // two separate flags of the survey, so one can't stand in for the other.
    when: (w) => isRich(w) && w.dusk,
    place: spectacle.placeBeams,
  },

  {
    name: 'beams before the stands',
    off: 'v188',
    when: (w) => isRich(w) && w.dusk,
    place: spectacle.placeStandBeams,
  },

  // This one draws what all parts have invited.
  { name: 'models and people', place: placeGuests },
  { name: 'depth', off: 'v186', when: isRich, place: gk186Diepte },
  { name: 'live television', off: 'v182', when: hasLive, place: liveScreens },
  // Looks at everything that stands by then.
  { name: 'hiding from afar', place: markFaraway },
];

/**
 * The spread comes first, so that models, place, camera and world below replace those of
 * STADIUM_RACE. The name stays the same, and the goal in the display relies on that.
 */
const STADIUM: RaceKind = {
  ...STADIUM_RACE,
  // The arrow is needed: stadiumModels is a const further down, and naming it here directly would
  // read it before it has its value and fail while the file loads.
  models: ({ theme }) => stadiumModels(theme),
  place: placeInStadium,
  camera: stadiumCamera,
  // Called by the 'world' part of the race's building list. The parts and the dressing go into the
  // same group of the engine, with the dressing last, when the world has been handed its parts.
  world(race, engine) {
    const { path, circuitDef: def, theme } = race;
    const groep = engine.raceGroup;
    buildWorld(surveyStadium, STADIUM_PARTS, { engine, groep, path, def, theme });
    dressStadium(race, groep);
  },
};

/** Fetches everything that may stand on the field; one model brings the others of its kind. */
const stadiumModels = (theme: string): Promise<void> => {
  const { woods, rocks } = landOf(theme);
  // These are asked for whatever the theme is, one name for each kind of model. Woods, rocks and
  // the town differ by theme and are added below.
  const kinds = ['m_man_staan', 'k_flagRed', 'p_podium2', 'c_sedan', 'd_Fox_staan', 'w_reuzenrad'];
  return fetchModels([...kinds, ...woods, ...rocks, ...townModels(theme)]);
};

/** Each track opens by a medal on the one before it, won here. */
function lockOf(tracks: readonly CircuitDef[], nr: number): string | null {
  // For the first track this reads tracks[-1], which is undefined, so the next line returns null
  // and the track is open.
  const before = tracks[nr - 1];
  // Null means open, and any one of these is enough: no track before it, circuits set free in the
  // career, locks switched off, or a medal on the track before. For nr 2 the medal on tracks[1]
  // counts: 0 keeps it locked, 1 opens it.
  if (!before || C().vrij?.circuits || !slotenAan() || wonOn(C(), before).medal > 0) return null;
  return __t('Brons op ') + __t(before.naam);
}

/** Seen together with the coins beside it. */
const GOAL = {
  name: 'goal',
  // The display list is shared by all kinds of race, so the part itself has to leave other races
  // alone. It compares names because the kind in use is STADIUM, a copy made by the spread;
  // comparing the object with STADIUM_RACE would never match.
  run: (b: DisplayFrame) => {
    if (b.race.kind.name === STADIUM_RACE.name) drawGoal(b);
  },
};

/**
 * Call it once, after the normal set-up. It adds to what is already there: a second call would
 * push the tracks into CIRCUITS again, and the goal finds its place only if the display list
 * already holds the coins.
 */
export function setUpStadium(): void {
  // The same array serves the list of circuits and the locks, so its order is also the order in
  // which the tracks open.
  const tracks = stadiumCircuits();
  CIRCUITS.push(...tracks);
  // Hands over the other kinds as well, so that normal races keep theirs beside the stadium.
  setKinds([STADIUM, ...RACE_KINDS]);
  // Only ids of these tracks are answered here; findIndex gives -1 for others, and those go on to
  // the rule that was there before.
  circuitSlot.extend('stadium', (inner) => (id) => {
    const nr = tracks.findIndex((def) => def.id === id);
    return nr < 0 ? inner(id) : lockOf(tracks, nr);
  });
  setOwnDrawings([{ teken: drawStadiumMap }, ...OWN_DRAWINGS]);
  const models: ModelLayer[] = [{ name: 'stadium', eigen: stadiumModel }, ...MODEL_LAYERS];
  setModelBuilder(async () => (def) => bouwMaquette(def, models));
  // Puts the goal right behind the coins: a list of a, coins, b becomes a, coins, goal, b. The new
  // part is a copy of the coins part in which GOAL replaces name and run, so it keeps the other
  // settings of the coins. If no part is called 'coins', no goal is added.
  DISPLAY.set(
    DISPLAY.parts.flatMap((part) =>
      part.name === 'coins' ? [part, { ...part, ...GOAL }] : [part],
    ),
  );
  STADIUM_MOMENTS.set([{ name: 'stadium effects', run: showStadiumMoment }]);
  // A car takes one of the two steps, never both, or it would be driven twice in the same dt. Cars
  // without rivaal keep the usual opponent's step.
  stepAI.extend('stadium', (inner) => (race, car, dt) => {
    if (car.rivaal) stuntRivaalStap(race, car, dt);
    else inner(race, car, dt);
  });
  // The usual step runs first in every race, and stuntPhys then works on the car it returns.
  // Without race.stunt that car is passed on as it is, so other races notice nothing.
  stepPhysics.extend('stadium', (inner) => (race, pf, weight) => {
    const car = inner(race, pf, weight);
    return race.stunt ? stuntPhys(race.stunt, race.raceTime, car) : car;
  });
}
