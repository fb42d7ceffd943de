/**
 * What one sees around a circuit, from the ground to the last flag. First every part claims its
 * ground and plans what stands there, in this order; then every part places it, in this order.
 */

import type * as THREE from 'three';
import type { CityWorld } from '../city/base/site';
import { hideCells } from '../city/hidden';
import { cityPit } from '../city/houses/pit';
import * as city from '../city/parts';
import { rioCarnival } from '../city/places/carnival';
import { stad2Extra } from '../city/places/horizon';
import { borrowedSights, cityFestival, cityLandmarks, sightGround } from '../city/places/landmarks';
import { nightGround } from '../city/places/nightcircuit';
import { cityBendArrows } from '../city/streets/bendarrows';
import { parkedCars, furniture as streetFurniture } from '../city/streets/furniture';
import { gk218Verkeer } from '../city/streets/traffic';
import { gk218Boten, hasBoats } from '../city/water/boats';
import { claimWater } from '../city/water/canals';
import { placeShore } from '../city/water/shore';
import { kwaliteit } from '../core/base/quality';
import type { Engine } from '../core/picture/engine';
import type { CircuitDef, Landscape, Theme, TrackPath } from '../track/model/types';
import type { Side } from '../world/base/beside';
import { isDusk } from '../world/base/light';
import type { World } from '../world/base/types';
import { placeNorthernLights, wilds } from '../world/biomes';
import { planSweep } from '../world/broom';
import { buildWorld, type WorldPart } from '../world/build';
import { circuitProps } from '../world/circuitprops';
import { coastRocks } from '../world/coastrocks';
import { adBoards } from '../world/dressing/adboards';
import { gk189Dieren, gk189Vogels, isLively } from '../world/dressing/animals';
import { gk189Ballonnen } from '../world/dressing/balloons';
import * as bends from '../world/dressing/bends';
import * as crowd from '../world/dressing/crowd';
import { gk215Circuit } from '../world/dressing/decor';
import { startGate } from '../world/dressing/gate';
import { placeRoadMarks } from '../world/dressing/roadmarks';
import { startScreens } from '../world/dressing/screens';
import { startBunting } from '../world/dressing/startbunting';
import { startWall } from '../world/dressing/startwall';
import { placeTreeLine } from '../world/dressing/treeline';
import { markFaraway } from '../world/faraway';
import { circuitFestival, partyTent } from '../world/festival/circuits';
import { gk222Sectoren } from '../world/gates/sectors';
import { gatherCopies } from '../world/gather';
import { gkOpblaasBogen } from '../world/grandprix/arches';
import { gkSpaKlim } from '../world/grandprix/climb';
import { gkMonacoHaven } from '../world/grandprix/marina';
import { gkSuzukaRad } from '../world/grandprix/wheel';
import * as ground from '../world/ground';
import { landmarks } from '../world/landmarks';
import { placeFlags } from '../world/levelshow/flagpoles';
import { gk217Rijen, hasRows } from '../world/levelshow/rows';
import { countryBoards, gk222LevelShow } from '../world/levelshow/show';
import { gk218Flitsen } from '../world/living/flashes';
import { isFine, wowMoments } from '../world/living/level';
import { gk183Mensen } from '../world/living/marshals';
import { gk218NeonTunnel } from '../world/living/neontunnel';
import { gk218Props } from '../world/living/props';
import { bouwSpektakel } from '../world/living/show';
import { placeModels } from '../world/models/merged';
import { brings } from '../world/models/plan';
import { hasMosaics, joinCells } from '../world/mosaics';
import { gk191Cactussen } from '../world/nature/cacti';
import { gk191Akkers } from '../world/nature/fields';
import { grass } from '../world/nature/grass';
import { iceDetails } from '../world/nature/iceland';
import { gfx2Planten } from '../world/nature/plants';
import { gk190Bos } from '../world/nature/woods';
import { cliffs } from '../world/routes/cliffs';
import { routeLandscape } from '../world/routes/landscape';
import { lighthouse } from '../world/routes/lighthouse';
import { roadsideFields } from '../world/routes/polder';
import { rockWall } from '../world/routes/rockwall';
import { villages } from '../world/routes/village';
import { bigLiveScreens, liveMasts, liveTelevision, tvMasts } from '../world/screens/beside';
import { hasLive } from '../world/screens/livetv';
import { facesSea, hasSeaView, seaView } from '../world/seaview';
import { bakeShadows } from '../world/shadows';
import { surroundings } from '../world/surroundings';
import { surveyCircuit } from '../world/survey';
import { farDecor } from '../world/town/far';
import { street } from '../world/town/street';
import { placeBrandBoards, placeDistanceBoards } from '../world/trackside/boards';
import * as details from '../world/trackside/details';
import { footbridges, streetBridges } from '../world/trackside/footbridge';
import * as furniture from '../world/trackside/furniture';
import { roadsideScenes } from '../world/trackside/roadside';
import { pitBuilding } from '../world/trackside/startline';

/**
 * Chooses and orders everything that surrounds a race: bouwWereld takes the city's list or the
 * circuits' list by the kind of path, and buildWorld runs it on a freshly surveyed world. The
 * small tests at the top read the world's biome, path, theme or settings and serve as conditions
 * for entries, so one list fits many circuits. Within a list, earlier parts claim ground first,
 * some share one random generator, and the late ones work on what the others have built. Many
 * builders stand in both lists, so a change to one of them shows in cities and on circuits alike.
 */
const inTown = ({ bioom }: World): boolean => bioom === 'stad';
/**
 * Looks at the kind of path and not at the biome, so a route can run through any landscape.
 * Villages, lighthouse, rock wall, cliffs and country hang on it. The villages draw from the
 * world's shared generator, so letting other circuits through here would also change the woods and
 * rocks that are drawn for them afterwards.
 */
const onRoute = ({ path }: World): boolean => path.soort === 'wereld';
/**
 * Switches on the ice details and the northern lights. Ice counts as wooded for the tree line but
 * not as green, so an ice circuit can have a row of trees on its horizon while far villages, grass
 * and plants stay away.
 */
const onIce = ({ bioom }: World): boolean => bioom === 'ijs';
/**
 * Asks for the quality on each call, so the answer follows the setting at the moment of building.
 * At 'laag' it is false everywhere; at another level a circuit in 'bos' passes and one in 'stad'
 * still doesn't. Heavy decor and sharp bends depend on it directly, the tree line by way of
 * woodedHorizon.
 */
const dressedUp = (w: World): boolean => kwaliteit() !== 'laag' && !inTown(w);
/**
 * A list of the biomes that are let in: one that isn't named, such as 'duin' or 'mexico', gets no
 * tree line, and a new biome has to be added here by hand. inGreen works the other way round, by
 * naming those it keeps out. Low quality drops the tree line in the listed biomes too, since
 * dressedUp is asked first.
 */
const woodedHorizon = (w: World): boolean =>
  dressedUp(w) && ['bos', 'berg', 'kust', 'boer', 'ijs'].includes(w.bioom);
/**
 * Takes a circuit's id and gives back the test that an entry needs as its condition, so it is
 * called once while the list is made and the inner function runs for each world. With 'gp-spa',
 * any other circuit fails on the id and hasProps isn't even asked; on that circuit hasProps has
 * the last word.
 */
const onlyOn =
  (id: string) =>
  (w: World): boolean =>
    w.def.id === id && bends.hasProps(w);
/**
 * Names the biomes to keep out, so a new biome counts as green unless it is added here. 'mexico'
 * passes, which gives it far villages, grass and plants besides its cacti. Far villages and grass
 * stand among the parts that share the world's generator, so moving a biome in or out can also
 * shift what later parts draw on its circuits.
 */
const inGreen = ({ bioom }: World): boolean => !['duin', 'ijs', 'stad'].includes(bioom);
/**
 * Goes by the dusk of the theme, whereas fliesByDay goes by its stars; the two needn't change over
 * at the same point. Town is left out because the street lights have an entry of their own there.
 */
const darkCountry = (w: World): boolean => !inTown(w) && isDusk(w.theme);
/**
 * Lanterns fill in only where it is dusk, outside town, and brings doesn't report 'lamp2' for this
 * world. By day or in town the first half already says no, and brings isn't asked. Without the
 * second half, a circuit that has those lamps would get lanterns beside them.
 */
const withoutLamps = (w: World): boolean => darkCountry(w) && !brings(w, 'lamp2');
/**
 * Not a condition for an entry but a question to pass along: given a world, it returns a function
 * that answers for one point of the track and one side. The grandstands are planned before the sea
 * view claims its ground, so they need to be told where the water lies. hasSeaView is asked first,
 * so without a sea view every place answers no. The city's grandstands are planned without this
 * question.
 */
const overTheSea = (w: World) => (i: number, side: Side) => hasSeaView(w) && facesSea(w, i, side);
/**
 * The limit itself is out: with lively dressing on, a theme with sterren at 0.5 passes and one at
 * 0.8 doesn't. It reads nothing of the world but its theme, which is why the city's list can use
 * it for its parrots as well.
 */
const fliesByDay = ({ theme }: World): boolean => isLively() && theme.sterren < 0.8;

/**
 * A position counts within its own round. 'woods' stands below 'models', yet its plan runs before
 * anything is placed; being the last plan in the list, it gets the ground that the others leave.
 * An entry with both functions, such as 'crowds', claims in the first round at its place among the
 * plans and builds in the second. When moving an entry, check both rounds: who claims before it,
 * and what must already stand when it builds.
 */
export const WORLD_PARTS: readonly WorldPart[] = [
  { name: 'ground', core: true, place: ground.placeGround },
  { name: 'catch nets', place: ground.placeCatchNets },
  { name: 'horizon', when: (w) => !inTown(w), place: ground.placeHorizon },
  { name: 'road', core: true, place: ground.placeRoad },
  { name: 'guardrail', place: ground.placeGuardrail },
  { name: 'edge lines', place: ground.placeEdgeLines },
  { name: 'road marks', place: placeRoadMarks },
  { name: 'sea', place: ground.placeSea },

  // What the place is known by, and what spans its road.
  { name: 'villages', when: onRoute, plan: villages },
  { name: 'lighthouse', when: onRoute, plan: lighthouse },
  { name: 'rock wall', when: onRoute, plan: rockWall },
  { name: 'start gate', plan: startGate },
  { name: 'marina', when: ({ def }) => def.id === 'gp-monaco', plan: gkMonacoHaven },
  { name: 'pit building', plan: pitBuilding },
  { name: 'climb', off: 'v188', when: onlyOn('gp-spa'), plan: gkSpaKlim },
  {
    name: 'ferris wheel',
    off: 'v188',
    // Compares the id alone, so unlike the climb above, which goes through onlyOn, the wheel
    // doesn't depend on hasProps. On every other circuit the entry drops out and leaves its ground
    // to the party tent, the gates and whatever else plans after it.
    when: ({ def }) => def.id === 'gp-suzuka',
    plan: gkSuzukaRad,
  },
  { name: 'party tent', plan: partyTent },
  { name: 'sector gates', plan: gk222Sectoren },
  { name: 'footbridges', plan: footbridges },

  // Few and large, at fixed places around the lap: the largest choose first.
  { name: 'start screens', plan: startScreens },
  { name: 'big live screens', off: 'v183', when: hasLive, plan: bigLiveScreens },
  { name: 'live masts', plan: liveMasts },
  { name: 'level show', off: 'geen222=1', plan: gk222LevelShow },
  { name: 'grandstands', plan: (w) => furniture.grandstands(w, overTheSea(w)) },
  { name: 'inflatable arches', off: 'v188', when: bends.hasProps, plan: gkOpblaasBogen },
  { name: 'roadside fields', when: ({ bioom }) => bioom === 'boer', plan: roadsideFields },
  { name: 'country boards', off: 'geen222=1', plan: countryBoards },
  { name: 'TV masts', plan: tvMasts },
  { name: 'advertising boards', when: isFine, plan: adBoards },
  { name: 'camera towers', when: isFine, plan: bends.cameraTowers },
  // One looks over the water between all those; from here on nothing stands before it.
  { name: 'sea view', when: hasSeaView, plan: seaView },
  { name: 'wall at the start', when: inTown, plan: startWall },
  { name: 'crowds', plan: details.planBendCrowds, place: details.placeCrowds },
  { name: 'paddock', plan: details.paddock },
  { name: 'round stands', off: 'v188', when: bends.hasProps, plan: bends.roundStands },
  { name: 'brand boards', plan: furniture.planBrandBoards, place: placeBrandBoards },
  { name: 'heavy decor', when: dressedUp, plan: gk215Circuit },
  { name: 'distance boards', place: placeDistanceBoards },
  { name: 'marshal posts', plan: furniture.marshalPosts },
  { name: 'circuit props', off: 'kit', when: (w) => !inTown(w), plan: circuitProps },
  // Keeps its ground and the view to it free of houses and woods.
  { name: 'festival', plan: circuitFestival },
  { name: 'ground of the town sights', when: ({ def }) => def.id === 'nacht', plan: nightGround },

  // Many small things, which find a place anywhere.
  { name: 'loose props', plan: gk218Props },
  { name: 'marshals and photographers', off: 'v183', when: isFine, plan: gk183Mensen },
  // Adds to the crowds, boards and flags of the others.
  { name: 'roadside scenes', plan: roadsideScenes },
  { name: 'flags', place: placeFlags },
  { name: 'tyre walls', plan: furniture.tyreWalls },
  { name: 'lanterns', when: withoutLamps, plan: furniture.lanterns },
  { name: 'street lights', when: inTown, plan: furniture.streetLights },
  { name: 'street', when: inTown, plan: street },
  { name: 'town blocks', when: inTown, plan: (w) => city.blocksAlong(w, borrowedSights) },
  { name: 'surroundings', plan: surroundings },
  { name: 'cliffs', when: onRoute, plan: cliffs },
  { name: 'coast rocks', when: ({ bioom }) => bioom === 'kust', plan: coastRocks },
  { name: 'bunting', off: 'v189', when: isLively, plan: startBunting },
  { name: 'sharp bends', when: dressedUp, plan: bends.sharpBends },
  { name: 'fans and paddock', off: 'v187', when: crowd.hasFans, plan: crowd.gk187Circuit },
  { name: 'tyre stacks', off: 'v188', when: bends.hasProps, plan: bends.tyreStacks },
  { name: 'race props', off: 'v188', when: bends.hasProps, plan: bends.gk188Circuit },
  // Moves everybody from the hand-built crowds, so all of those are planned by now.
  { name: 'fans on the banks', off: 'v187', when: crowd.hasFans, plan: crowd.seatFans },
  { name: 'rows of spectators', when: hasRows, plan: gk217Rijen },
  // Fans claim their ground first.
  { name: 'animals', off: 'v189', when: (w) => isLively() && !inTown(w), plan: gk189Dieren },
  { name: 'tree line', when: woodedHorizon, place: placeTreeLine },

  // These draw from the world's one generator, as the villages do: their order is part of every
  // circuit.
  { name: 'woods and rocks', plan: wilds },
  { name: 'country', when: onRoute, plan: routeLandscape },
  { name: 'ice', when: onIce, plan: iceDetails },
  { name: 'far villages', when: inGreen, plan: farDecor },
  { name: 'crop fields', off: 'v191', plan: gk191Akkers },
  { name: 'cacti', off: 'v191', when: ({ bioom }) => bioom === 'mexico', plan: gk191Cactussen },
  { name: 'grass', when: inGreen, plan: grass },
  { name: 'plants', when: inGreen, place: gfx2Planten },

  { name: 'parrots', off: 'v189', when: fliesByDay, place: gk189Vogels },
  {
    name: 'balloons',
    off: 'v189',
    // The parrots just above ask for fliesByDay alone, so a circuit in the 'stad' biome can have
    // parrots by day but no balloons. The city's list has no entry for these balloons at all, so
    // the rule is the same there.
    when: (w) => fliesByDay(w) && !inTown(w),
    place: gk189Ballonnen,
  },
  { name: 'northern lights and snow', when: onIce, place: placeNorthernLights },
  { name: 'landmarks', plan: landmarks },
  { name: 'pebbles and parasols', plan: details.pebblesAndParasols },
  { name: 'people off the banks', plan: crowd.leaveBanks },
  // Draws the models of all parts.
  { name: 'models', place: placeModels },

  // These four look at everything that stands by then.
  { name: 'shadows', place: bakeShadows },
  { name: 'gathering copies', place: gatherCopies },
  // Grow on the ground that everything else leaves, in cells of their own.
  { name: 'woods', off: 'v190', plan: gk190Bos },
  { name: 'joining cells', when: hasMosaics, place: joinCells },
  { name: 'hiding from afar', place: markFaraway },
  // These move, so nobody measures from where they are now.
  { name: 'people', place: crowd.placeFans },
  { name: 'show', place: bouwSpektakel },
  { name: 'wow moments', place: wowMoments },
  { name: 'camera flashes', when: isFine, place: gk218Flitsen },
  { name: 'live television', when: hasLive, place: liveTelevision },
  { name: 'safety broom', place: planSweep },
];

/** The same for a city, whose streets and houses are its own. */
export const CITY_PARTS: readonly WorldPart<CityWorld>[] = [
  { name: 'ground', core: true, place: city.placeLand },
  { name: 'catch nets', place: ground.placeCatchNets },
  { name: 'road', core: true, place: ground.placeRoad },
  { name: 'guardrail', place: ground.placeGuardrail },
  { name: 'edge lines', place: ground.placeEdgeLines },
  { name: 'road marks', place: placeRoadMarks },

  { name: 'water beside the road', plan: claimWater },
  // What belongs to a race claims its ground before the houses do, few and large things first.
  { name: 'start gate', plan: startGate },
  { name: 'carnival', when: ({ site }) => site.stijl === 'rio', plan: rioCarnival },
  { name: 'sector gates', plan: gk222Sectoren },
  { name: 'neon tunnel', when: ({ def }) => def.id === 'stad-tokio', plan: gk218NeonTunnel },
  { name: 'start screens', plan: startScreens },
  { name: 'big live screens', off: 'v183', when: hasLive, plan: bigLiveScreens },
  { name: 'live masts', plan: liveMasts },
  { name: 'level show', off: 'geen222=1', plan: gk222LevelShow },
  { name: 'grandstands', plan: (w) => furniture.grandstands(w) },
  { name: 'country boards', off: 'geen222=1', plan: countryBoards },
  { name: 'TV masts', plan: tvMasts },
  { name: 'crowds', plan: details.planBendCrowds, place: details.placeCrowds },
  { name: 'arrows at corners', plan: cityBendArrows },
  { name: 'camera towers', when: isFine, plan: bends.cameraTowers },
  { name: 'advertising boards', when: isFine, plan: adBoards },
  { name: 'brand boards', plan: furniture.planBrandBoards, place: placeBrandBoards },
  { name: 'distance boards', place: placeDistanceBoards },
  { name: 'street lights', plan: furniture.streetLights },
  { name: 'tyre stacks', when: isFine, plan: bends.tyreStacks },
  { name: 'loose props', plan: gk218Props },
  { name: 'marshals and photographers', off: 'v183', when: isFine, plan: gk183Mensen },

  { name: 'shore', place: placeShore },
  { name: 'ground of the sights', plan: sightGround },
  // On what the others leave; houses step back for it.
  { name: 'pit building', plan: cityPit },

  // These draw from the city's one generator: their order is part of every city.
  { name: 'street furniture', plan: streetFurniture },
  { name: 'town', plan: city.town },
  { name: 'city sights', plan: stad2Extra },
  { name: 'bunting', off: 'v189', when: isLively, plan: startBunting },
  { name: 'parrots', off: 'v189', when: fliesByDay, place: gk189Vogels },
  { name: 'city landmarks', plan: cityLandmarks },
  { name: 'city festival', plan: cityFestival },
  // The last to draw from the generator.
  { name: 'traffic', when: isFine, plan: gk218Verkeer },
  { name: 'paddock', plan: details.paddock },
  { name: 'flags', place: placeFlags },
  { name: 'footbridges', plan: streetBridges },
  // On what the festival leaves of the pavements, between the trees.
  { name: 'rows of spectators', when: hasRows, plan: gk217Rijen },
  { name: 'parked cars', plan: parkedCars },
  { name: 'boats', when: hasBoats, place: gk218Boten },

  // Draws the models of all parts.
  { name: 'models', place: placeModels },
  { name: 'shadows', place: bakeShadows },
  { name: 'gathering copies', place: gatherCopies },
  { name: 'joining cells', when: hasMosaics, place: joinCells },
  { name: 'hiding from afar', place: markFaraway },
  { name: 'hiding behind houses', place: hideCells },
  { name: 'people', place: crowd.placeFans },
  { name: 'show', place: bouwSpektakel },
  { name: 'wow moments', place: wowMoments },
  { name: 'camera flashes', when: isFine, place: gk218Flitsen },
  { name: 'live television', when: hasLive, place: liveTelevision },
  { name: 'safety broom', place: planSweep },
];

/** Builds everything around a circuit, or a whole city, into the emptied race group. */
export const bouwWereld = (
  engine: Engine,
  groep: THREE.Object3D,
  path: TrackPath,
  def: CircuitDef,
  theme: Theme,
): Landscape => {
  // One bundle serves both branches, so a city and a circuit are built from exactly the same
  // request. Nothing here clears groep: the caller has to hand it over already emptied.
  const ask = { engine, groep, path, def, theme };
  // The kind of path decides here, not the biome. A circuit whose bioom is 'stad' but whose path
  // is of another kind takes the second branch, and that is what the inTown entries in WORLD_PARTS
  // are for. A path of kind 'wereld' goes there too and switches on the onRoute parts. Survey and
  // list belong together: the city's parts expect a CityWorld, as the carnival does when it reads
  // site.stijl, so change both or neither.
  return path.soort === 'stad'
    ? buildWorld(city.surveyCity, CITY_PARTS, ask)
    : buildWorld(surveyCircuit, WORLD_PARTS, ask);
};
