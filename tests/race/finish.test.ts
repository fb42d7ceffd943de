import { beforeEach, expect, it } from 'vitest';
import { C } from '../../src/career/career';
import { credits } from '../../src/career/wallet';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import { finishRace, SCORE, scoreRace } from '../../src/race/rules/finish';
import { endRace } from '../../src/race/rules/leave';
import { leesRecords } from '../../src/race/rules/records';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { circuitById } from '../../src/track/model/circuits';
import { fixChance } from '../chance';

fixChance();

setUpRules();
SCORE.set([{ name: 'coins', run: () => (credits.saldo += 10) }]);

beforeEach(() => {
  C().alles = true;
});

it('books a race at the line, once, whatever ends it afterwards', async () => {
  const race = newRace(circuitById('kust'), { scoreRace, finishRace });
  setState(race);
  race.introT = race.countdown = 0;
  const [player] = race.cars;
  const before = credits.saldo;
  Object.assign(player, { finished: true, finishTime: 150, lapTimes: [51, 50, 49] });
  update(STAP);
  expect(credits.saldo).toBe(before + 10);
  expect(leesRecords().races['kust|3|medium']?.tijd).toBe(150);
  for (let i = 0; i < 30; i++) update(STAP);
  endRace(race);
  await finishRace(race, true);
  for (let i = 0; i < 400; i++) update(STAP);
  expect(credits.saldo).toBe(before + 10);
});
