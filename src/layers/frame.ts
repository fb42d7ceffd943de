/** What one drawn frame of a race does. */
import { updateRemlichten } from '../cars/lights/brakelights';
import { wielLod } from '../cars/wheels/wheellod';
import type { Part } from '../core/base/parts';
import { kwaliteit } from '../core/base/quality';
import { engine } from '../core/picture/engine';
import { feedSpeedBlur } from '../core/picture/postprocessing';
import { brandFilm } from '../films/brand/state';
import { filmRig, filmRuns } from '../films/flyover';
import { herhalingRig, replayRuns } from '../films/replay';
import { drawDevil } from '../items/devil/view/show';
import { drawStorm } from '../items/devil/view/storm';
import { drawItems } from '../items/view/frame';
import { drawGems } from '../items/view/ongems';
import { itPlaats } from '../items/view/pose';
import { readPadBetweenSteps } from '../race/controls/input';
import {
  aimCamera,
  CAR_FRAME,
  drawDisplay,
  drawWorld,
  FRAME,
  type FrameCamera,
  flySparks,
  glowBrakes,
  type PlacedCar,
  placeCars,
  setCameras,
} from '../race/frame';
import type { RaceState } from '../race/model/types';
import { autoBeweging } from '../race/view/bodymotion';
import { aimFlare } from '../race/view/flare';
import { drawGhost } from '../race/view/ghost';
import { drawSeated, fromSeat, seatRig } from '../race/view/seat';
import { sporenUpdate } from '../race/view/skids';
import { updateRook } from '../race/view/smoke';
import { geluid } from '../sound/sound';
import { restartCamera } from '../stunt/view/camera';
import { lightLoop } from '../stunt/view/looplight';
import { sprayWheels } from '../stunt/view/spray';
import { timeFrame } from '../ui/settings/framemeter';
import { gk222LiveFrame } from '../world/screens/livetv';

/** The replay has no part of its own in what a race leaves behind. */
const live = (): boolean => !replayRuns();
/** Nobody sees the world while a recording takes its place. */
const worldShows = (): boolean => !brandFilm.recorded;

const FRAME_PARTS: readonly Part<RaceState, number>[] = [
  { name: 'frame rates', run: timeFrame },
  { name: 'controller buttons', run: readPadBetweenSteps },
  { name: 'cars', core: true, run: placeCars },
  { name: 'brake glow', run: glowBrakes },
  { name: 'ghost', when: ({ kind }) => kind.has.rail, run: drawGhost },
  { name: 'sparks', when: live, run: flySparks },
  {
    name: 'skid marks',
    when: () => kwaliteit() !== 'laag' && live(),
    run: (race) => engine && sporenUpdate(race, race.cars[0], engine.raceGroup),
  },
  { name: 'wheel spray', when: live, run: sprayWheels },
  { name: 'smoke', run: (_, dt) => updateRook(dt) },
  { name: 'sound', run: geluid.update },
  { name: 'camera', core: true, run: aimCamera },
  // After a cut the picture is another one at once.
  { name: 'plainer cars far off', run: ({ cars }) => cars.forEach(wielLod) },
  { name: 'devil mode', when: live, run: drawDevil },
  // Adds its lightning to the light of the mode.
  { name: "devil's storm", run: (race, dt) => engine && drawStorm(race, engine, dt) },
  { name: 'gems', run: (race) => engine && drawGems(race, engine) },
  { name: 'items', run: drawItems },
  { name: 'flare', run: (race) => engine && aimFlare(race, engine) },
  {
    name: 'speed blur',
    // It follows a car, not a picture from the roadside, and would blur the inside of one too.
    run: (race) => {
      const on = live() && !fromSeat(race);
      const pace = on ? race.cars[0].speed / race.phys.maxSpeed : 0;
      if (engine) feedSpeedBlur(engine, pace, on && race.boost.actief > 0);
    },
  },
  {
    name: 'live pictures',
    when: worldShows,
    run: (race, dt) => engine && gk222LiveFrame(race, engine, dt, replayRuns() || filmRuns(race)),
  },
  {
    name: 'world',
    core: true,
    when: worldShows,
    run: (race, dt) => drawSeated(race, dt, drawWorld),
  },
  { name: 'race display', core: true, when: () => live() && !brandFilm.now, run: drawDisplay },
];

/** What each car does after it was put in its place. */
const CAR_PARTS: readonly Part<RaceState, PlacedCar>[] = [
  { name: 'body and wheels', run: (race, { car, nr, dt }) => autoBeweging(race, car, nr, dt) },
  // After the body: a hop is no bump in the road.
  {
    name: 'hit and grown cars',
    when: ({ items }) => !!items,
    run: ({ kind }, { car }) => itPlaats(car, kind.size),
  },
  { name: 'brake lights', run: (race, { car, nr, dt }) => updateRemlichten(race, car, nr, dt) },
  {
    name: 'mud',
    when: (_, { car }) => car.model?.mud !== undefined,
    run: (_, { car: { model, dirt } }) => {
      if (model?.mud) model.mud.value = dirt ?? 0;
    },
  },
  {
    name: 'light in loops',
    when: (_, { car }) => car.s3a !== undefined,
    run: ({ theme }, { car }) => lightLoop(car, theme.sunDir),
  },
];

/** The first camera that answers takes the picture. */
const CAMERAS: readonly FrameCamera[] = [
  { name: 'replay', free: true, pose: herhalingRig },
  { name: 'flight over the circuit', pose: filmRig },
  {
    name: 'seat',
    pose(race) {
      const pose = seatRig(race);
      // Where it last looked lies far behind once the player gets out.
      if (pose) restartCamera(race);
      return pose;
    },
  },
  { name: 'race', free: true, pose: (race) => race.kind.camera(race, race.cars[0]) },
];

export function setUpFrame(): void {
  FRAME.set(FRAME_PARTS);
  CAR_FRAME.set(CAR_PARTS);
  setCameras(CAMERAS);
}
