/** What the player did in all races so far: missions and trophies count with it. */
import { ownValue } from '../core/base/storage';
import type { RaceState } from '../race/model/types';
import { C, rangVan } from './career';
import { sterrenTotaal } from './stars';
import { tnBestePP } from './tuning';

const spelerStat = (): Record<string, number> => (C().stat ??= {});

const medalsFrom = (medal: number): number =>
  Object.values(C().medaille ?? {}).filter((m) => m >= medal).length;

const DERIVED: Readonly<Record<string, () => number>> = {
  pp: tnBestePP,
  pk: tnBestePP,
  sterren: sterrenTotaal,
  rang: () => rangVan(C().xp),
  goud: () => medalsFrom(3),
  mvtijd: () => medalsFrom(4),
  stuntBrons: () => medalsFrom(1),
  reeksMax: () => C().reeks?.max ?? 0,
};

/** One figure that a mission or a trophy asks for. */
export const statWaarde = (key: string): number =>
  ownValue(DERIVED, key)?.() ?? ownValue(spelerStat(), key) ?? 0;

/** Adds a finished race that the player drove. */
export function countRace({ _sp, kind }: RaceState, pos: number): void {
  const { tel, mMunt } = _sp;
  const stunt = kind.has.medals;
  const of = (reason: string): number => ownValue(tel, reason) ?? 0;
  const added: Record<string, number> = {
    races: 1,
    wins: !stunt && pos === 1 ? 1 : 0,
    podiums: !stunt && pos <= 3 ? 1 : 0,
    stuntRaces: stunt ? 1 : 0,
    drifts: of('drift'),
    munten: mMunt + (stunt ? of('munt') : 0),
    inhalen: of('inhalen'),
    loops: of('looping') + of('kurk'),
    sprongen: of('sprong'),
    schoon: of('schoon'),
  };
  const stat = spelerStat();
  for (const [key, n] of Object.entries(added)) if (n) stat[key] = (stat[key] ?? 0) + n;
}
