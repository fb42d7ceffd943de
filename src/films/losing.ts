/** No podium: the camera goes round the player's car, and the next try is one press away. */
import './films.css';
import { Vector3 } from 'three';
import { vrijeRit } from '../career/career';
import { medalOf } from '../career/stuntreward';
import { showNear } from '../cars/wheels/wheellod';
import { clamp, type Vec3 } from '../core/base/math';
import { __t, gkT } from '../core/base/text';
import { engine } from '../core/picture/engine';
import { carsThat } from '../data/cars/list';
import { bootRace } from '../race/boot';
import type { RaceResult } from '../race/rules/finish';
import { filmMuziek } from '../sound/filmmusic';
import { huidigLandschap } from '../track/land/landscape';
import { sampleAt } from '../track/model/path';
import type { PathSample } from '../track/model/types';
import { make, makeButton } from '../ui/base/dom';
import { aim, endingAct } from './ending';
import { skipFilm } from './flyover';
import { leaveOutItems } from './leaveout';

/** The camera stays between the guardrails (m from the road's middle). */
const ROOM = 9.6;

/** A truck is looked at from so many times as far. */
const TRUCKS = carsThat((car) => car.truck);
const TRUCK_SIZE = 1.9;

export async function speelVerliesFilm(result: RaceResult): Promise<void> {
  const { race, positie } = result;
  const e = engine;
  const [car, ...others] = race.cars;
  const body = car.group;
  if (!e || !body) return;
  const practice = vrijeRit();
  const medal = result.gehaald && medalOf(race);
  const overlay = make(
    'div',
    { id: 'verliesfilm', klasse: 'gk-eindfilm' },
    make(
      'div',
      { klasse: 'vf-tekst', attr: { role: 'status' } },
      make('div', { klasse: 'vf-pos', tekst: `P${positie}` }),
      make('div', {
        klasse: 'vf-titel',
        tekst: medal ? `${medal.icoon} ${medal.naam}` : __t('Bijna!'),
      }),
      make('div', {
        klasse: 'vf-sub',
        tekst: race.kind.has.laps
          ? __t('Nog één ronde oefenen en je staat op het podium.')
          : gkT(
              'Nog één keer oefenen en je staat op het podium.',
              'One more try and you’ll be on the podium.',
              'Noch ein Versuch und du stehst auf dem Podest.',
              'Un intento más y estarás en el podio.',
            ),
      }),
      make(
        'div',
        { klasse: 'vf-knoppen' },
        practice &&
          makeButton({
            klasse: 'btn plaat',
            tekst: __t('↺ Opnieuw proberen'),
            attr: { 'data-einde': 'opnieuw' },
          }),
        makeButton({
          klasse: 'btn ghost',
          tekst: __t('Uitslag ›'),
          attr: { 'data-einde': 'uitslag' },
        }),
      ),
    ),
  );
  const size = TRUCKS.has(car.type) ? TRUCK_SIZE : 1;
  let s: PathSample;
  let heading = 0;
  let t = 0;
  const alone = (): (() => void) => {
    const hidden = others.flatMap(({ group }) => (group?.visible ? [group] : []));
    for (const group of hidden) group.visible = false;
    if (car.model) showNear(car.model);
    race.kind.place(car);
    s = sampleAt(race.path, car.distance);
    const nose = new Vector3(0, 0, 1).applyQuaternion(body.quaternion);
    heading = Math.atan2(nose.z, nose.x);
    return () => {
      for (const group of hidden) group.visible = true;
    };
  };
  const how = await endingAct(race, {
    name: 'second chance',
    overlay,
    borrow: [alone, () => filmMuziek('film-verliezen').stop0, () => leaveOutItems(e)],
    keys: { Enter: 'uitslag', Escape: 'uitslag', ...(practice ? { KeyR: 'opnieuw' } : {}) },
    draw: (dt) => {
      t += dt;
      const a = 2.4 + 0.18 * t;
      const r = size * (7.5 - 0.5 * Math.min(t, 4));
      const { x, y, z } = body.position;
      const along = r * Math.cos(a);
      const across = r * Math.sin(a);
      const eye: Vec3 = [
        x + along * Math.cos(heading) - across * Math.sin(heading),
        y + 1.3 * size + Math.min(3, 0.12 * t),
        z + along * Math.sin(heading) + across * Math.cos(heading),
      ];
      if (race.kind.has.rail) {
        // Rails, boards and hills stay outside of its way.
        const side = (eye[0] - s.x) * s.right[0] + (eye[2] - s.z) * s.right[2];
        const back = clamp(side, -ROOM, ROOM) - side;
        eye[0] += back * s.right[0];
        eye[2] += back * s.right[2];
        const ground = huidigLandschap?.meshY?.(eye[0], eye[2]) ?? y;
        eye[1] = Math.max(eye[1], ground + 0.8);
      }
      aim(e, eye, [x, y + (size > 1 ? 1.9 : 0.7), z], 38);
      e.followShadow([x, y, z]);
      e.render();
      return true;
    },
  });
  if (how !== 'opnieuw') return;
  result.again = true;
  skipFilm();
  void bootRace(race.circuitDef.id);
}
