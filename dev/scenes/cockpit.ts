/*
 * Makes a sheet of cockpit pictures, one cell for a car type at a speed. For each type it sets up
 * a fresh race, a plain road and a car with its seat; for each speed it then places the car, asks
 * the seat for a camera pose and takes the picture. The pictures share one WebGL canvas, so each
 * is copied to the 2D sheet before the next is taken. Draw calls, triangles and field of view end
 * up in `window.__info`.
 */
import * as THREE from 'three';
import { maakRaceAuto } from '../../src/cars/racecar';
import { takePage } from '../../src/core/base/page';
import { engine } from '../../src/core/picture/engine';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import { newRace } from '../../src/race/setup/newrace';
import { placeCar } from '../../src/race/view/place';
import { buildSeat, drawSeated, seatRig } from '../../src/race/view/seat';
import { circuitById } from '../../src/track/model/circuits';
import { themeFor } from '../../src/track/model/themes';
import type { TrackPath } from '../../src/track/model/types';
import { podium } from '../page/stage';

/** A road and its verges without a world, which would take a minute. */
function bareRoad({ samples }: TrackPath): THREE.Mesh {
  // Offsets from the centre line, with a colour. Each strip starts where the previous one ends, so
  // no gap opens between them.
  const stripes = [
    [-60, -7.1, '#6d8f45'],
    [-7.1, -6.2, '#c23b32'],
    [-6.2, -0.1, '#4c4f55'],
    [-0.1, 0.1, '#e8e8e8'],
    [0.1, 6.2, '#4c4f55'],
    [6.2, 7.1, '#c23b32'],
    [7.1, 60, '#6d8f45'],
  ] as const;
  const places: number[] = [];
  const colours: number[] = [];
  const faces: number[] = [];
  for (const [from, to, hex] of stripes) {
    const colour = new THREE.Color(hex).toArray();
    for (let i = 0; i < samples.length - 1; i++) {
      // Each piece gets four corners of its own, in the order near from, near to, far from, far
      // to. The second piece starts at 4 and gives the triangles 4, 5, 6 and 5, 7, 6.
      const first = places.length / 3;
      for (const s of [samples[i], samples[i + 1]])
        for (const off of [from, to]) {
          places.push(s.x - s.right[0] * off, s.y, s.z - s.right[2] * off);
          // Darkens one piece in three of the white strip, which turns it into a dashed line.
          const light = hex === '#e8e8e8' && i % 3 === 0 ? 0.3 : 1;
          colours.push(...colour.map((c) => c * light));
        }
      faces.push(first, first + 1, first + 2, first + 1, first + 3, first + 2);
    }
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  geo.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  geo.setIndex(faces);
  geo.computeVertexNormals();
  return new THREE.Mesh(geo, engine?.material);
}

/**
 * The view from the seats of cars, on a bare road. Query: type = ids with commas between them,
 * v = speeds (m/s), steer, at = m along the lap, maat = WxH of one picture, kolommen, kwaliteit, theme.
 */
export default function cockpit(query: URLSearchParams): void {
  const { gl } = takePage();
  const [w, h] = (query.get('maat') ?? '640x360').split('x').map(Number);
  Object.assign(gl.style, { width: `${w}px`, height: `${h}px` });
  const p = podium(query);
  setUpRules();
  const types = (query.get('type') ?? 'gt,hyper,rally,formule,divez').split(',');
  const speeds = (query.get('v') ?? '20,75').split(',').map(Number);
  const columns = Number(query.get('kolommen') ?? 2);
  const sheet = document.createElement('canvas');
  sheet.width = w * columns;
  // Five types at two speeds make ten pictures: in two columns that is five rows, 1800 high at the
  // default size.
  sheet.height = h * Math.ceil((types.length * speeds.length) / columns);
  Object.assign(sheet.style, { position: 'fixed', left: '0', top: '0', zIndex: '99' });
  document.body.append(sheet);
  const ctx = sheet.getContext('2d');
  let nr = 0;
  const info: Record<string, number[]> = {};
  for (const type of types) {
    const race = newRace(circuitById('kust'));
    setState(race);
    race.camMode = 'cockpit';
    race.theme = themeFor(query.get('theme') ?? 'dag');
    const road = bareRoad(race.path);
    const [car] = race.cars;
    car.type = type;
    car.model = maakRaceAuto(car, p.engine.envRT?.texture ?? null);
    car.group = new THREE.Group().add(car.model.body, ...car.model.wielen.map((k) => k.pivot));
    buildSeat(race, car);
    p.groep.add(road, car.group);
    for (const speed of speeds) {
      Object.assign(car, {
        distance: Number(query.get('at') ?? 60),
        lateral: 0,
        speed,
        steer: Number(query.get('steer') ?? 0),
      });
      // Distance over 4 picks the sample, so 60 m gives sample 15. The index is not wrapped: `at`
      // has to stay within the path.
      car.heading = race.path.samples[Math.round(car.distance / 4)].heading;
      race._dt = 1;
      placeCar(car);
      let pose = seatRig(race);
      // Only the last of five poses is used. The repeats, at a `_dt` of 1, give any state kept
      // between calls time to settle.
      for (let k = 0; k < 4; k++) pose = seatRig(race);
      if (!pose) throw new Error('no seat');
      const { camera } = p.engine;
      // Set before the picture, because three.js reads `up` at the moment a camera is aimed.
      camera.up.set(...pose.up);
      camera.near = pose.near ?? 0.1;
      const { eye, target, fov } = pose;
      for (let k = 0; k < 2; k++) drawSeated(race, 1, () => p.foto(eye, target, fov));
      ctx?.drawImage(gl, (nr % columns) * w, Math.floor(nr / columns) * h, w, h);
      nr++;
      const { calls, triangles } = p.engine.renderer.info.render;
      info[`${type} ${speed}`] = [calls, triangles, Math.round(fov)];
    }
    // The stage is shared by the types, so this road and car must go before the next ones come.
    road.removeFromParent();
    car.group.removeFromParent();
  }
  Object.assign(window, { __info: info });
}
