/** What stands in a city, as parts of its world: each plans first, and is built afterwards. */
import * as THREE from 'three';
import { guarded } from '../core/base/guard';
import { rng } from '../core/base/noise';
import { kwaliteit } from '../core/base/quality';
import { sights as choosers, engine } from '../core/picture/engine';
import { canvasTex } from '../core/shapes/canvas';
import { groundFor } from '../track/land/ground';
import { pbrKaarten } from '../track/land/groundmaps';
import { natuurMat } from '../track/land/groundmaterials';
import { withPieces } from '../track/land/groundshader';
import { maakLandschap, setLandscape } from '../track/land/landscape';
import { STEP } from '../track/model/circuits';
import { buildTrackMesh } from '../track/road/road';
import { isDusk } from '../world/base/light';
import { makeRoom } from '../world/base/room';
import { findSamples } from '../world/base/samples';
import { makePlacer, makeScatter } from '../world/base/scatter';
import { makeFloor } from '../world/base/surface';
import type { Build, World, WorldRequest } from '../world/base/types';
import { nothingYet } from '../world/survey';
import { stad2Def } from './base/cities';
import { CityLayer, Stad2Mesh } from './base/mesh';
import { gradient } from './base/painting';
import { gkAmsTuin, gkTorii } from './base/setpieces';
import { EYE, lookAround } from './base/sightlines';
import { type CityWorld, inBasin, makeSite, type Rect, type Site } from './base/site';
import { hideCopies } from './hidden';
import { type Built, finish, planBlocks, planSkyline } from './houses/blocks';
import { type FacadeKind, stad2Gevel } from './houses/facades';
import type { House } from './houses/house';
import { gebouw, type HouseLayers } from './houses/houses';
import { placeMade } from './houses/models';
import { inPit, leavePit } from './houses/pit';
import { stad2Winkel } from './houses/shops';
import { placeSigns, planSigns } from './houses/signs';
import { gkPleinParken, planGreenery } from './streets/greenery';
import { KERB, placeStreets, planGates, planStreets } from './streets/streets';
import { placeCanals, planCanals } from './water/canals';

/** The land around and under a city lies this much below its pavements, and reaches so far (m). */
const LAND_BELOW = 2.6;
const LAND_REACH = 4000;
/** Gardens are laid up to here from the track (m). */
const GARDENS = 110;

/** The level ground of a city before anything stands on it. */
export function surveyCity(ask: WorldRequest): CityWorld {
  const { engine, groep, path, def, theme } = ask;
  const city = stad2Def(def.id);
  if (!city) throw new Error(`no city for "${def.id}"`);
  const L = maakLandschap(path, 'stad');
  const level = L.hoogte(L.cx, L.cz).y;
  L.meshY = () => level;
  L.pitPlek = null;
  setLandscape(L);
  const room = makeRoom();
  const site = makeSite(city, L, theme, () => level, room);
  L.atQuay = (x, z) => inBasin(site, x, z, STEP);
  const road = buildTrackMesh(path, theme);
  const floor = makeFloor(L, road);
  L.floor = floor;
  const r = rng(path.id.length * 97 + 13);
  const near = findSamples(path.samples);
  const common = nothingYet();
  return {
    ...ask,
    bioom: 'stad',
    L,
    land: { p: [], n: [], c: [], i: [] },
    road,
    soil: groundFor(engine, L),
    floor,
    near,
    room,
    common,
    r,
    strooi: makeScatter(L, path, null, floor, r),
    zet: makePlacer(engine, groep, near, natuurMat, isDusk(theme), common.models),
    woods: null,
    site,
  };
}

/** The plain that a city stands on, out to where the haze hides it. */
export function placeLand({ engine, groep, site, theme }: CityWorld): void {
  const mat = new THREE.MeshLambertMaterial({ color: new THREE.Color(...theme.grass[1]) });
  const land = new THREE.Mesh(
    new THREE.PlaneGeometry(2 * LAND_REACH, 2 * LAND_REACH).rotateX(-Math.PI / 2),
    mat,
  );
  land.position.set(site.midX, site.ground(site.midX, site.midZ) - LAND_BELOW, site.midZ);
  groep.add(land);
  engine.camera.far = LAND_REACH;
  engine.camera.updateProjectionMatrix();
}

/** The material of a kind of front, with its lit windows. */
export function frontMaterial(site: Site, kind: FacadeKind): THREE.Material {
  const { kleur, licht } = stad2Gevel(kind);
  const common = {
    map: kleur,
    vertexColors: true,
    emissive: new THREE.Color(1, 1, 1),
    emissiveMap: site.windows > 0 ? licht : null,
    emissiveIntensity: site.windows,
  };
  if (kind !== 'glas' || kwaliteit() === 'laag') return new THREE.MeshLambertMaterial(common);
  return new THREE.MeshStandardMaterial({
    ...common,
    roughness: 0.25,
    metalness: 0.55,
    envMap: engine?.envRT?.texture ?? null,
    envMapIntensity: 1.2,
  });
}

export const makeLayers = (side?: number): HouseLayers => {
  const layer = () => new CityLayer(side);
  return {
    walls: {
      baksteen: layer(),
      gracht: layer(),
      steen: layer(),
      glas: layer(),
      tokio: layer(),
      stucco: layer(),
      zandsteen: layer(),
    },
    shops: layer(),
    solid: layer(),
    shine: layer(),
  };
};

export const buildHouse = (site: Site, layers: HouseLayers, house: House): void =>
  gebouw(layers, site.stijl, house, stad2Gevel(house.kind).tegel, site.shops > 0.5);

/** Lets the colours of the corners dim and tint what shines as well. */
function litByColour<M extends THREE.Material>(mat: M): M {
  mat.onBeforeCompile = (shader) => {
    shader.fragmentShader = withPieces(shader.fragmentShader, {
      emissivemap_fragment: 'totalEmissiveRadiance *= vColor.rgb;',
    });
  };
  mat.customProgramCacheKey = () => 'lit by colour';
  return mat;
}

/** Light that lies on the ground, and fades away from where it comes from. */
const shineMaterial = (): THREE.Material =>
  new THREE.MeshBasicMaterial({
    map: canvasTex(8, 64, (ctx) => {
      ctx.fillStyle = gradient(ctx, [0, 64, 0, 0], '#8a5c30', '#2c1c0e', '#000');
      ctx.fillRect(0, 0, 8, 64);
    }),
    vertexColors: true,
    blending: THREE.AdditiveBlending,
    transparent: true,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -3,
    polygonOffsetUnits: -3,
  });

/** Adds the gathered houses to a group, a material at a time. */
export function* placeHouses(
  site: Site,
  layers: HouseLayers,
  group: THREE.Object3D,
): Generator<void> {
  const shadow = kwaliteit() !== 'laag';
  const both = { castShadow: shadow, receiveShadow: shadow };
  for (const [kind, layer] of Object.entries(layers.walls)) {
    layer.place(group, () => frontMaterial(site, kind as FacadeKind), both);
    yield;
  }
  layers.shops.place(
    group,
    () => {
      const { kleur, licht } = stad2Winkel(site.stijl);
      return litByColour(
        new THREE.MeshLambertMaterial({
          map: kleur,
          vertexColors: true,
          emissive: new THREE.Color(1, 1, 1),
          emissiveMap: licht,
          emissiveIntensity: site.shops,
        }),
      );
    },
    { receiveShadow: shadow },
  );
  yield;
  layers.shine.place(group, shineMaterial, { sight: 260 });
  layers.solid.place(
    group,
    () =>
      new THREE.MeshLambertMaterial({
        vertexColors: true,
        side: site.stijl === 'ams' ? THREE.DoubleSide : THREE.FrontSide,
      }),
    both,
  );
}

/** Side of the ground cells of the houses that one sees while driving (m). */
const SEEN_CELL = 900;
const SEEN_CELL_LOW = 6000;

/** Houses that nobody sees from the road are there for cameras above it. */
function showFromAbove({ site, groep }: CityWorld, layers: HouseLayers): void {
  const before = groep.children.length;
  finish(placeHouses(site, layers, groep));
  const meshes = groep.children.slice(before);
  for (const o of meshes) {
    o.castShadow = false;
    // Shown and hidden together.
    o.userData.whole = true;
  }
  const low = site.ground(site.midX, site.midZ) + EYE + 1;
  choosers.push(({ matrixWorld }) => {
    const shown = matrixWorld.elements[13] > low;
    for (const o of meshes) o.visible = shown;
  });
}

/** Streets, houses and everything in them; all of it draws from the city's one generator. */
export function town(w: CityWorld): Build {
  const { site, groep, path } = w;
  const built: Built = finish(planBlocks(site));
  const ring = planSkyline(site);
  const streets = planStreets(site);
  const canals = site.stijl === 'ams' ? planCanals(site) : null;
  const gates = site.stijl === 'tokio' ? planGates(site, streets) : [];
  const signs = planSigns(site, built.houses);
  const green = planGreenery(w, streets, canals ?? {});
  leavePit(site, built, signs);
  const sights = lookAround([...built.houses, ...ring], path.samples);
  const seen = sights.houses;
  hideCopies(w, sights);
  const layers = makeLayers(kwaliteit() === 'laag' ? SEEN_CELL_LOW : SEEN_CELL);
  // Where draws are dear, they share those of the city.
  const far = kwaliteit() === 'laag' ? layers : makeLayers(6000);
  const above = makeLayers(6000);
  /** Each by itself: a fault in one costs only that. */
  const work: Record<string, Build> = {
    'city houses'() {
      for (const house of built.houses) buildHouse(site, seen.has(house) ? layers : above, house);
    },
    'city skyline'() {
      for (const house of ring) buildHouse(site, seen.has(house) ? far : above, house);
    },
    'made houses': () => placeMade(site, [...built.houses, ...ring], groep),
    'city gates'() {
      for (const [x, z, alongX] of gates)
        gkTorii(layers.solid.at(x, z), x, site.ground(x, z) - KERB, z, alongX);
    },
    'city gardens'() {
      // Hardly anybody looks in between the houses.
      if (kwaliteit() !== 'laag') placeGardens(site, built.gardens, layers.solid, groep);
    },
    'city canals'() {
      if (canals) placeCanals(site, canals, groep, layers.solid, w.theme);
    },
    'city fronts'() {
      for (const some of new Set([layers, far])) finish(placeHouses(site, some, groep));
    },
    'city behind': () => showFromAbove(w, above),
    'city streets': () => placeStreets(site, streets, groep, path),
    'city signs': () => placeSigns(site, signs, groep),
    'city trees': green,
    'city parks': () => gkPleinParken(w, built.squares),
  };
  return () => {
    for (const [name, build] of Object.entries(work)) {
      const before = groep.children.length;
      guarded(name, build);
      for (const o of groep.children.slice(before)) o.userData.part = name;
    }
  };
}

/** Side of the ground cells of a town that a circuit runs through (m). */
const TOWN_CELL = 600;
const TOWN_CELL_LOW = 1800;

/** What dresses up a town: it keeps its ground free of houses, and plans after them. */
export interface Dressing {
  ground(w: CityWorld): void;
  plan(w: CityWorld): Build;
}

/** Blocks behind the streets of a circuit that has had its own road for long, and a skyline. */
export function blocksAlong(w: World, dressing: Dressing): Build | undefined {
  const { def, L, theme, floor, room, groep } = w;
  const city = stad2Def(def.id);
  if (!city) return undefined;
  const site = makeSite(city, L, theme, floor, room);
  const town = { ...w, site };
  dressing.ground(town);
  const { houses } = finish(planBlocks(site));
  const ring = planSkyline(site);
  const dress = dressing.plan(town);
  return () => {
    dress();
    const layers = makeLayers(kwaliteit() === 'laag' ? TOWN_CELL_LOW : TOWN_CELL);
    for (const house of [...houses, ...ring]) buildHouse(site, layers, house);
    finish(placeHouses(site, layers, groep));
  };
}

/** Lawns and hedges behind the canal houses, where somebody may look in. */
function placeGardens(
  site: Site,
  gardens: readonly Rect[],
  solid: CityLayer,
  group: THREE.Object3D,
): void {
  const lawns = new CityLayer(600);
  for (const at of gardens) {
    const [x, z] = [(at[0] + at[2]) / 2, (at[1] + at[3]) / 2];
    if (site.road(x, z) > GARDENS) continue;
    // One where the pit building stands isn't drawn; the others stay as they are.
    const [lawn, hedges] = inPit(site, at)
      ? [new Stad2Mesh(), new Stad2Mesh()]
      : [lawns.at(x, z), solid.at(x, z)];
    gkAmsTuin(lawn, hedges, at, site.ground(x, z) + 0.05, site.r);
  }
  lawns.place(group, () => new THREE.MeshLambertMaterial({ map: gkTuinTex(), vertexColors: true }));
}

/** The meadow of the ground pictures, for gardens. */
const gkTuinTex = (): THREE.Texture | null => (kwaliteit() === 'laag' ? null : pbrKaarten().grask);
