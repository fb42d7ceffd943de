import { expect, it } from 'vitest';
import { carriereInit } from '../../src/career/career';
import { udStaat } from '../../src/career/challenge';
import { putTriedOnBack } from '../../src/career/garagecar';
import { gkEdel } from '../../src/career/gems';
import { gkPkDoel } from '../../src/career/guide';
import { missionList } from '../../src/career/missions';
import { gkOpenBonus } from '../../src/career/openbonus';
import { rng } from '../../src/core/base/noise';
import { keuze, type Settings } from '../../src/core/base/settings';
import { takeInStored } from '../../src/core/base/shared';
import { store } from '../../src/core/base/storage';
import type { StoredKey } from '../../src/core/base/storedkeys';
import { restoreHandling } from '../../src/race/model/handling';
import { eraseOldRecords, laadGeest, tekenRecordsHTML } from '../../src/race/rules/records';
import { restoreSettings } from '../../src/race/setup/settings';
import { restoreCamera } from '../../src/race/view/camera';

/** Each stored record as a player has it, every field once. */
const RECORDS: Record<string, unknown> = {
  'tijdrit-keuze': {
    ...{ type: 'gt', kleur: '#e11d48', besturing: 'desktop', stijl: 'pro', klasse: 'open' },
    ...{ kwaliteit: 'laag', muziek: true, geluid: true, volMuziek: 3, volMotor: 3, volEffecten: 3 },
    ...{ raceNummer: 'auto', camera: 'dicht', weer: 'regen', rondes: 5, niveau: 'hard' },
    ...{ cos: { velg: 'ster' }, remlijn: 'aan', rijhulp: 'normaal', naam: 'Ank', s3divez: true },
  },
  'gt-carriere': {
    ...{ versie: 1, xp: 100, rang: 1, sterren: { 'kust|easy': 3 }, wins: { easy: 2 }, dag: '' },
    ...{ podium: { kust: true }, upg: { motor: 1 }, vrij: { autos: false }, stat: { races: 3 } },
    ...{ tuning: { gt: { motor: 1 } }, reeks: { laatst: '2026-01-01', dag: 2 }, alles: false },
    missie: {
      dag: '2026-01-01',
      lijst: [{ id: 'races', n: 2 }],
      basis: { races: 1 },
      geclaimd: [],
    },
  },
  'tijdrit-demo': { saldo: 500, bezit: ['velg:ster', 'auto:hyper'] },
  'gk-edel': { n: 4, pk: { gt: 2 }, totaal: 9 },
  'mervald-gt-uitdaging': { gedaan: { '2026-01-01': true }, reeks: 1, laatste: '2026-01-01' },
  'mervald-gt-records': {
    'kust|3|medium': { tijd: 170, ronde: 55, pos: 3, auto: 'gt', datum: '' },
  },
  'mervald-gt-geest-kust': { lengte: 60, data: Array(48).fill(1), splits: [1, 2, 3] },
  'gk-open-gezien': ['c:kust', 'n:easy'],
};

/** Values of every type; the last are records that can't be turned into a number or a text. */
const VALUES: unknown[] = [
  ...[null, true, false, 0, -1, 1e308, 0.5, '', '5', 'constructor', '__proto__', 'x'.repeat(5000)],
  ...[[], [null], [[]], {}, { length: 3 }, { constructor: 1 }],
  ...[{ valueOf: 1, toString: 1 }, [{ toString: null, valueOf: null }]],
];

const random = rng(38);
const draw = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)];

/** The record with a value of another type somewhere in it. */
function spoil(v: unknown): unknown {
  if (typeof v !== 'object' || v === null || random() < 0.15) return draw(VALUES);
  const out: unknown = structuredClone(v);
  if (Array.isArray(out)) out[Math.floor(random() * out.length)] = draw(VALUES);
  else {
    const r = out as Record<string, unknown>;
    const key = draw(Object.keys(r));
    r[key] = spoil(r[key]);
  }
  return out;
}

it('starts with whatever stands in any stored record; one bad value costs only itself', () => {
  carriereInit();
  for (const read of [udStaat, gkEdel]) read();
  const begin = { ...keuze };
  for (let k = 0; k < 6000; k++) {
    const [key, sound] = draw(Object.entries(RECORDS) as [StoredKey, unknown][]);
    const text = JSON.stringify(spoil(sound));
    store.write(key, random() < 0.03 ? text.slice(0, text.length / 2) : text);
    try {
      takeInStored(key);
      for (const work of [eraseOldRecords, restoreSettings, putTriedOnBack]) work();
      for (const work of [restoreHandling, restoreCamera, tekenRecordsHTML]) work();
      for (const read of [missionList, gkPkDoel, gkOpenBonus]) read();
      laadGeest('kust');
    } catch (fault) {
      throw new Error(`${key} = ${text}`, { cause: fault });
    }
  }
  for (const field of Object.keys(keuze) as (keyof Settings)[]) delete keuze[field];
  Object.assign(keuze, begin);
  store.write('tijdrit-keuze', '{"rondes":{"valueOf":1,"toString":1},"type":"rally"}');
  restoreSettings();
  expect(keuze).toMatchObject({ type: 'rally', kleur: begin.kleur });
  expect(keuze.rondes).toBeUndefined();
});
