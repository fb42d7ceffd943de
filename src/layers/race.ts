/** What a race goes through: checks, set-up, finish, reward, result, end. */

import { udUitslag } from '../career/challenge';
import { cosItem } from '../career/cosmetics';
import { leaveCup } from '../career/cups';
import { markRaced } from '../career/firststeps';
import { followLevel } from '../career/level';
import { carriereNaRace } from '../career/reward';
import { circuitBeschikbaar } from '../career/unlock';
import { voegNummersToe } from '../cars/badges/decal';
import { koplampBundels } from '../cars/lights/beams';
import { voegRemlichtenToe } from '../cars/lights/brakelights';
import { getsDirty } from '../cars/outfit/dirt';
import { playerLook } from '../cars/racecar';
import type { Part } from '../core/base/parts';
import { kwaliteit } from '../core/base/quality';
import { keuze } from '../core/base/settings';
import type { Engine } from '../core/picture/engine';
import { zetGloed } from '../core/picture/postprocessing';
import { buildFilm, startCircuitFilm, stopFilm } from '../films/flyover';
import { speelVerliesFilm } from '../films/losing';
import { offerReplay } from '../films/replay';
import { preparePodium, speelWinFilm, strikePodium } from '../films/winning';
import { itemStart } from '../items/boxes';
import { placeDevilBox } from '../items/devil/box';
import { gkDuivelStop } from '../items/devil/run';
import { gkRoodBouw } from '../items/devil/stones';
import { buildDevil } from '../items/devil/view/show';
import { buildStorm } from '../items/devil/view/storm';
import { gkEdelBouw } from '../items/gems';
import { bouwBaanItems } from '../items/roaditems';
import { buildItems } from '../items/view/frame';
import { buildGems } from '../items/view/ongems';
import { accounts } from '../online/accounts';
import { sendToHost } from '../online/hosted';
import { keepLap } from '../online/laps';
import { siteAllows, siteResult } from '../online/site';
import {
  BUILD,
  breathe,
  buildCars,
  compileShaders,
  PREPARE,
  type StartCheck,
  setStartChecks,
  warmUp,
} from '../race/boot';
import { FLAME_COLOUR, setFlameColour } from '../race/model/flame';
import { countsForPlayer, state } from '../race/model/state';
import type { CarState, RaceState } from '../race/model/types';
import { cardReady } from '../race/recovery';
import { FINISH, type RaceResult, SCORE } from '../race/rules/finish';
import { LEAVING } from '../race/rules/leave';
import { AFTER_RECORD } from '../race/rules/records';
import { wereldStart } from '../race/rules/route';
import { fetchRaceCars, fetchSurroundings } from '../race/setup/fetchmodels';
import { raceWeer } from '../race/setup/settings';
import { maakRemlijn } from '../race/view/brakeline';
import { drawBrakeGlows, drawContactShadows } from '../race/view/carbatches';
import { prepareFlare } from '../race/view/flare';
import { buildGhost } from '../race/view/ghost';
import { drawNightGlow, glowAtNight, lightRoad } from '../race/view/nightglow';
import { autoReflectie, refreshReflection } from '../race/view/reflections';
import { layPools } from '../race/view/roadlight';
import { placeRouteEvents } from '../race/view/route';
import { CAR_EXTRAS } from '../race/view/scenecar';
import { buildSeat } from '../race/view/seat';
import { prepareSkids } from '../race/view/skids';
import { maakRook } from '../race/view/smoke';
import { makeSpray } from '../race/view/spray';
import { makeLampReflections } from '../race/view/wetlamps';
import { mirrorsRoadside, takeRoadside } from '../race/view/wetroadside';
import { drawWheelsTogether } from '../race/view/wheeldraws';
import { gk218Stop } from '../sound/ambience';
import { fetchLaugh } from '../sound/devilsounds';
import { mixer } from '../sound/mixer';
import { canPlay, expectMusic, laadNummer } from '../sound/music';
import { raceSlot } from '../sound/slots';
import { geluid } from '../sound/sound';
import { fetchMissingPictures } from '../track/land/groundmaps';
import { lightOf } from '../track/land/regions';
import { BIOOM } from '../track/model/biomes';
import { themeFor } from '../track/model/themes';
import type { Biome, CircuitDef } from '../track/model/types';
import { layWear } from '../track/road/wear';
import { fetchSky } from '../track/sky/photosky';
import { maakRegen } from '../track/sky/rain';
import { stopViewing } from '../ui/admin/viewing';
import { check3D } from '../ui/base/notice';
import {
  gkKoopNuTeken,
  gkPPKaart,
  showGems,
  tellChallenge,
  tellCup,
  tellOpened,
} from '../ui/career/aftermath';
import { gkEindDuivel } from '../ui/devil/devil';
import { prepareHead } from '../ui/devil/devilhead';
import {
  offerChallenge,
  reportRide,
  suggestFriend,
  tellRide,
  vriendUitslag,
} from '../ui/friends/afterrace';
import { gkOnKaart } from '../ui/friends/hostedcard';
import { tellPlace } from '../ui/friends/place';
import { fetchAfterRace } from '../ui/friends/rewards';
import { giveTestDriveBack } from '../ui/onboarding/testdrive';
import { hidePause } from '../ui/pause';
import { tellEasier } from '../ui/result/easier';
import { gkVolgendeKnop } from '../ui/result/nextrace';
import { RESULT, showResult } from '../ui/result/result';
import { toonBeloning } from '../ui/result/reward';
import { tellSiteTokens } from '../ui/siteinfo';
import { startChannels } from '../world/models/tv/channels';
import { fetchTreePicture } from '../world/nature/treeatlas';
import { restLive } from '../world/screens/livetv';
import { setUpReward } from './reward';

/** Whether a race may start at all. */
const START_CHECKS: readonly StartCheck[] = [
  { name: '3D', allows: check3D },
  { name: 'graphics card', allows: cardReady },
  {
    // A cup is held on its own circuit.
    name: 'cup',
    // This check cannot refuse a race: it passes the circuit's id to leaveCup and answers true
    // whatever that does. It stands among the checks only for that effect, so a later change has
    // to keep the true, or no race would get through.
    allows: (id) => {
      leaveCup(id);
      return true;
    },
  },
  { name: 'locked circuits', allows: circuitBeschikbaar },
  { name: 'car website', allows: siteAllows },
];

/** What a race fetches before it is made, all at the same time. */
const PREPARE_PARTS: readonly Part<CircuitDef>[] = [
  {
    name: 'sky',
    // Stunt races are dry, whatever was chosen for others.
    run: (def) => {
      // Both kinds of stunt race count as dry before the weather is looked at. On a 'stunt'
      // circuit the second argument below is false even if 'regen' was chosen, and raceWeer isn't
      // called at all. On other circuits it is true for 'regen' and false for other weather.
      const dry = def.soort === 'stunt' || def.soort === 'stadion';
      return fetchSky(lightOf(def), !dry && raceWeer(def.id) === 'regen');
    },
  },
  { name: 'picture of the woods', run: fetchTreePicture },
  { name: 'models', run: fetchSurroundings },
  { name: 'pictures that failed before', run: fetchMissingPictures },
  // On its way while the rest is made; nobody waits for it.
  {
    name: 'music',
    // Both are asked at the moment of the call, not when this list is made, so switching the music
    // on or off counts from the next race. Without a mixer nothing is fetched.
    when: () => mixer !== null && keuze.muziek,
    // The braces and the void matter: this returns nothing, so the list gets no promise to wait
    // for. The race itself doesn't exist yet at this stage, which is why raceSlot gets a small
    // object with just the circuit and its theme.
    run: (circuitDef) => {
      expectMusic();
      void laadNummer(raceSlot({ circuitDef, theme: themeFor(circuitDef.theme) }, canPlay));
    },
  },
];

/** Ground whose dust flies up on a stunt track, by its land; the smoke is thin there. */
const STUNT_DUST: Readonly<Record<string, Biome>> = { ijs: 'ijs', zand: 'duin' };
/**
 * Passed as the third argument of maakRook for tracks with an s3def. The call for other circuits
 * leaves that argument out.
 */
const STUNT_SMOKE = 0.45;

/**
 * The one test for wet weather in the list below. A circuit with drizzle counts as wet even if the
 * weather of the race is something else, so rain, spray, road wear and the reflections in the road
 * agree with each other. Use this and not weer alone in a new part.
 */
const raining = ({ weer, circuitDef }: RaceState): boolean =>
  weer === 'regen' || circuitDef.drizzle === true;

/** From the empty stage to a race that waits for its start. */
const BUILD_PARTS: readonly Part<RaceState, Engine>[] = [
  { name: 'car models', run: fetchRaceCars },
  { name: 'glow', run: (_, e) => zetGloed(e, kwaliteit() === 'ultra') },
  { name: 'screens', run: ({ circuitDef }) => startChannels(circuitDef) },
  { name: 'world', core: true, run: (race, e) => race.kind.world(race, e) },
  { name: 'cars', core: true, run: buildCars },
  { name: 'ghost', when: ({ kind }) => kind.has.rail, run: buildGhost },
  {
    name: 'smoke',
    core: true,
    // The presence of s3def decides which table gives the ground. A stunt track looks up its theme
    // in STUNT_DUST: 'zand' gives 'duin', and a theme that isn't listed gives 'boer'. Other
    // circuits look up their id in BIOOM, with 'bos' for an id that isn't there.
    run: ({ circuitDef: { id }, path: { s3def } }, e) =>
      s3def
        ? maakRook(e.raceGroup, STUNT_DUST[s3def.thema ?? ''] ?? 'boer', STUNT_SMOKE)
        : maakRook(e.raceGroup, BIOOM[id] ?? 'bos'),
  },
  {
    name: 'brake line',
    when: ({ kind }) => kind.has.brakeLine,
    run: (race, e) => maakRemlijn(race, e.raceGroup),
  },
  {
    name: 'headlight beams',
    // Asks the kind of race alone and not the hour, unlike the light on the road further down,
    // which also wants the theme 'nacht'.
    when: ({ kind }) => kind.has.headlights,
    // The beams and the pools are one part so that one condition holds for both; a kind without
    // headlights gets neither.
    run: (race) => {
      koplampBundels(race);
      layPools(race);
    },
  },
  {
    name: 'rain',
    when: raining,
    // The last argument tells the rain whether this kind of race has a wet road. Rain can fall
    // without one: then this part runs, but the two parts that reflect things in the road stay
    // out.
    run: (race, e) => maakRegen(e, e.raceGroup, race.path, race.theme, race.kind.has.wetRoad),
  },
  {
    name: 'wear of the road',
    // The opposite of the condition for the lamps in the wet road. A kind with wetRoad gets
    // exactly one of the two: worn asphalt when dry, reflections when raining. With drizzle set
    // and other weather chosen, raining is true, so no wear is laid. Change the two conditions
    // together.
    when: (race) => !raining(race) && race.kind.has.wetRoad,
    run: (race, e) => layWear(e.raceGroup, race.path),
  },
  { name: 'spray', when: raining, run: makeSpray },
  {
    name: 'lamps in the wet road',
    when: (race) => raining(race) && race.kind.has.wetRoad,
    run: makeLampReflections,
  },
  { name: 'glow of the brake lamps', run: drawBrakeGlows },
  { name: 'dark spots below the cars', run: drawContactShadows },
  { name: 'wheels', run: drawWheelsTogether },
  {
    name: 'neon below the cars',
    // The same test as 'night glow' in the list of car parts. The two belong together, so a new
    // dark theme has to be added to both, and to the light on the road below.
    when: ({ theme }) => theme.naam === 'nacht',
    run: drawNightGlow,
  },
  {
    name: 'light on the road before the cars',
    // Night alone isn't enough here: the kind of race must also ask for light on the road.
    when: ({ theme, kind }) => theme.naam === 'nacht' && kind.has.roadLight,
    run: lightRoad,
  },
  { name: 'road items', run: bouwBaanItems },
  { name: 'gems', run: gkEdelBouw },
  { name: 'cameras and drift zones', run: wereldStart },
  { name: 'how they look', run: placeRouteEvents },
  { name: 'items', run: itemStart },
  { name: "devil's box", run: placeDevilBox },
  { name: 'devil stones', run: gkRoodBouw },
  // Their shaders are prepared with all others, so that the first explosion doesn't stall.
  { name: 'how items look', run: buildItems },
  { name: 'how gems look', when: ({ _edel }) => !!_edel, run: buildGems },
  {
    name: 'how the devil looks',
    // Either one is enough. With only the box in the race the devil's looks are still built, while
    // the storm and the head, which ask for _rood alone, are left out.
    when: ({ _rood, items }) => !!_rood || !!items?.duivelBox,
    run: buildDevil,
  },
  { name: "devil's storm", when: ({ _rood }) => !!_rood, run: buildStorm },
  {
    name: "devil's head and laugh",
    when: ({ _rood }) => !!_rood,
    // The two are treated differently. The promise of the laugh is dropped, so a slow download of
    // sound holds nothing up; that of the head is returned, so the list can wait for it.
    run: () => {
      void fetchLaugh();
      return prepareHead();
    },
  },
  {
    name: 'film',
    // Has no condition, so strikePodium is called for each new race, also for a kind without a
    // film. It comes before buildFilm because a podium may still be there from an earlier finish,
    // where preparePodium ran.
    run: (race, e) => {
      strikePodium();
      buildFilm(race, e);
    },
  },
  { name: 'skid marks', run: prepareSkids },
  { name: 'flare', run: prepareFlare },
  { name: 'shaders', core: true, run: compileShaders },
  { name: 'warm-up', core: true, run: warmUp },
  {
    name: 'roadside in the wet road',
    // The dearest question comes last: mirrorsRoadside is called only when it rains on a kind with
    // a wet road. The part stands after the warm-up, and so after the world, the cars and the rain
    // have been built.
    when: (race) => raining(race) && race.kind.has.wetRoad && mirrorsRoadside(),
    run: (race, e) => takeRoadside(race, e, breathe),
  },
  { name: 'reflections', run: (race, e) => autoReflectie(race, e, breathe) },
  { name: 'film begins', run: startCircuitFilm },
  { name: 'moving reflections', when: () => kwaliteit() === 'ultra', run: refreshReflection },
];

/** What a car carries besides its model. */
const CAR_PARTS: readonly Part<RaceState, CarState>[] = [
  {
    name: 'start numbers',
    // A car may have no model; then it gets no number and the rest of its parts go on. The mud and
    // the brake lights below guard against the same case.
    run: (_, { model, type, number }) => {
      if (model) voegNummersToe(model.body, type, number);
    },
  },
  {
    name: 'boost flames',
    // setFlameColour gets a colour and no car, and the colour is read from the player's own look.
    // The condition keeps the other cars from setting the same thing again.
    when: (_, { isPlayer }) => isPlayer,
    // A flame without a colour of its own falls back to FLAME_COLOUR. The ?? replaces only a
    // missing colour; with || a colour of 0, which is black, would be lost too.
    run: () => setFlameColour(cosItem('vlam', playerLook().vlam).kleur ?? FLAME_COLOUR),
  },
  {
    name: 'mud',
    when: (_, { isPlayer }) => isPlayer,
    run: (_, { model }) => model && getsDirty(model),
  },
  { name: 'night glow', when: ({ theme }) => theme.naam === 'nacht', run: glowAtNight },
  { name: 'brake lights', run: (_, { model }) => model && voegRemlichtenToe(model) },
  { name: 'cockpit', when: (_, { isPlayer }) => isPlayer, run: buildSeat },
];

/** Where the fastest lap of a race goes. */
const LAP_LISTS: readonly Part<RaceState, number>[] = [
  { name: 'list of laps', run: keepLap },
  { name: 'list of the page around the game', run: sendToHost },
];

/** What a race brings, at the moment the player crosses the line. */
const SCORE_PARTS: readonly Part<RaceResult>[] = [
  {
    name: 'reward',
    // Writes into the result that is passed in, and the order counts: uitdaging is filled first
    // because carriereNaRace takes it as its last argument. Later parts, such as those of the
    // result screen, get the result with both fields in it.
    run: (result) => {
      const { race, gehaald, positie, record } = result;
      // In a race that doesn't count for the player, uitdaging keeps the value it had, and the
      // call below still runs with it.
      if (countsForPlayer(race)) result.uitdaging = udUitslag(race.circuitDef.id, gehaald, positie);
      // A race without a record passes false. Second place without a record thus becomes
      // carriereNaRace(race, 2, false, uitdaging).
      result.beloning = carriereNaRace(race, positie, record?.totaal ?? false, result.uitdaging);
    },
  },
  { name: 'has raced', run: markRaced },
  { name: "a friend's ride", run: reportRide },
  { name: 'car website', run: (result) => void siteResult(result) },
  { name: 'account', run: ({ race, positie }) => accounts?.raceScored(race, positie) },
  { name: 'podium', when: ({ race }) => race.kind.has.film, run: preparePodium },
];

/** What follows the finish. */
const FINISH_PARTS: readonly Part<RaceResult>[] = [
  {
    name: 'finishfilm',
    when: ({ race }) => race.kind.has.film,
    // Winning takes both: the race was made in time and the place is third or better. Place 3 made
    // in time gives the winning film; place 4, or place 1 after a time-out, gives the losing one.
    run: (result) =>
      result.gehaald && result.positie <= 3 ? speelWinFilm(result) : speelVerliesFilm(result),
  },
  {
    name: 'an easier level after the time-out',
    // A ride that ran out of time counts as last, whatever the place was at that moment: with 6
    // cars followLevel gets 6. A race that was made skips this part, as its level follows from the
    // real place among the reward parts.
    when: ({ gehaald }) => !gehaald,
    run: ({ race }) => followLevel(race, race.cars.length),
  },
  {
    name: 'result screen',
    // Nobody waits for it once another race has begun.
    when: ({ race, again }) => !again && state === race,
    run: showResult,
  },
];

/** The blocks of the result screen below the facts of the race. */
const RESULT_PARTS: readonly Part<RaceResult, HTMLElement>[] = [
  { name: 'challenge', run: tellChallenge },
  { name: 'cup', run: tellCup },
  { name: 'against a friend', run: vriendUitslag },
  { name: "a friend's ride", run: tellRide },
  { name: 'devil ride', run: gkEindDuivel },
  { name: 'what opened', run: tellOpened },
  { name: 'reward', run: toonBeloning },
  { name: 'car website', run: tellSiteTokens },
  { name: 'gems', run: showGems },
  { name: 'what to buy', run: gkKoopNuTeken },
  { name: 'too slow', run: gkPPKaart },
  { name: 'an easier level', run: tellEasier },
  { name: 'next race', run: gkVolgendeKnop },
  { name: 'place among everybody', run: tellPlace },
  { name: 'list of the page around the game', run: gkOnKaart },
  { name: 'replay', run: offerReplay },
  { name: 'challenge a friend', run: offerChallenge },
  { name: 'suggest a friend', run: suggestFriend },
  { name: "friends' rewards", run: fetchAfterRace },
];

/** What a race puts back at every way out. */
const LEAVING_PARTS: readonly Part<RaceState>[] = [
  { name: 'pause screen', run: hidePause },
  { name: 'devil mode', run: gkDuivelStop },
  { name: 'film', run: stopFilm },
  { name: 'live pictures', run: restLive },
  { name: 'ambience', run: gk218Stop },
  { name: 'sound', run: geluid.stopRace },
  { name: 'test drive', run: giveTestDriveBack },
  { name: 'viewing tour', run: stopViewing },
];

/**
 * Runs no part itself; it hands each list to the module that works through it, so that those
 * modules needn't import the features. It has to be called before the first race, since the
 * checks, the building and the finish all take their work from these lists.
 */
export function setUpRace(): void {
  setStartChecks(START_CHECKS);
  // These parts get only the circuit, as there is no race yet; the parts of BUILD below get the
  // race and the engine.
  PREPARE.set(PREPARE_PARTS);
  BUILD.set(BUILD_PARTS);
  CAR_EXTRAS.set(CAR_PARTS);
  AFTER_RECORD.set(LAP_LISTS);
  SCORE.set(SCORE_PARTS);
  FINISH.set(FINISH_PARTS);
  // Belongs with SCORE above: the 'reward' part there calls carriereNaRace, and the parts set here
  // are what features add to its reward. They live in a file of their own because they must run
  // without a page, which this file with its screens can't.
  setUpReward();
  RESULT.set(RESULT_PARTS);
  LEAVING.set(LEAVING_PARTS);
}
