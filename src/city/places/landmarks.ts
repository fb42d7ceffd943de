/** The famous buildings of a city, by its style; those that stand far out are seen through the haze. */
import * as THREE from 'three';
import type { Build } from '../../world/base/types';
import type { CityStyle } from '../base/cities';
import type { CityWorld } from '../base/site';
import type { Dressing } from '../parts';
import { AMSTERDAM } from './amsterdam';
import { DUBAI } from './dubai';
import { LOS_ANGELES } from './losangeles';
import { NEW_YORK } from './newyork';
import { NIGHT_CIRCUIT } from './nightcircuit';
import { type Place, planAll } from './place';
import { RIO } from './rio';
import { TOKYO } from './tokyo';

const PLACES: Readonly<Partial<Record<CityStyle, Place>>> = {
  ny: NEW_YORK,
  tokio: TOKYO,
  ams: AMSTERDAM,
  la: LOS_ANGELES,
  dubai: DUBAI,
  rio: RIO,
};

/** A circuit through the streets of New York has its sights too. */
const famousPlace = ({ site: { own, stijl } }: CityWorld): Place | undefined =>
  own ? PLACES[stijl] : stijl === 'ny' ? NIGHT_CIRCUIT : undefined;

/** Keeps the ground of the sights free, and the view to them. Draws nothing. */
export function sightGround(w: CityWorld): undefined {
  const plots = famousPlace(w)?.ground(w) ?? [];
  w.site.sightPlots.push(...plots);
  for (const plot of plots) w.room.claim(plot, plot.r);
}

/** Farther than this from the city's middle there is no haze over a landmark (m). */
const FAR = 650;

/** Takes the haze off what stands far out; meshes that share a material nearer by keep theirs. */
function clearHaze(
  tree: THREE.Object3D,
  { midX, midZ }: Pick<CityWorld['site'], 'midX' | 'midZ'>,
): void {
  const place = new THREE.Vector3();
  tree.updateMatrixWorld(true);
  tree.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || o.geometry instanceof THREE.PlaneGeometry) return;
    const material: unknown = o.material;
    if (!(material instanceof THREE.Material) || material.transparent) return;
    place.setFromMatrixPosition(o.matrixWorld);
    if (Math.hypot(place.x - midX, place.z - midZ) <= FAR) return;
    const clear = material.clone();
    if ('fog' in clear) clear.fog = false;
    o.material = clear;
  });
}

/** Stand after the city's own sights, ahead of its straights. */
export function cityLandmarks(w: CityWorld): Build | undefined {
  const place = famousPlace(w);
  if (!place) return undefined;
  const build = planAll(place.landmarks, w);
  return () => {
    const before = w.groep.children.length;
    build();
    for (const o of w.groep.children.slice(before)) clearHaze(o, w.site);
  };
}

/** Flags, crowds and what a country celebrates with. */
export function cityFestival(w: CityWorld): Build | undefined {
  const place = famousPlace(w);
  if (!place) return undefined;
  const build = planAll(place.festival, w);
  return () => {
    const before = w.groep.children.length;
    build();
    for (const o of w.groep.children.slice(before)) clearHaze(o, w.site);
  };
}

/** The same for a circuit that only borrows the houses of a city. */
export const borrowedSights: Dressing = {
  ground: sightGround,
  plan(w) {
    const builds = [cityLandmarks(w), cityFestival(w)];
    return () => {
      for (const build of builds) build?.();
    };
  },
};
