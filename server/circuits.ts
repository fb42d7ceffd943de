/** The server's list of circuits, from the game's own tables: `circuits.sql` holds the result. */
import { GK_EDEL_PRIJS, gkEdel } from '../src/career/gems';
import { autoProfiel, tnEffect, tnFactoren, tnZetAlles } from '../src/career/tuning';
import { CAR_TYPES } from '../src/data/cartypes';
import { setUpRules } from '../src/layers/step';
import { carStats, statsToPhysics, typePhys } from '../src/race/model/cartypes';
import { newRace } from '../src/race/setup/newrace';
import { CIRCUITS } from '../src/track/model/circuits';
import { TALEN, translateTo } from '../src/ui/base/languages';

/**
 * How much faster than its own top speed a car can get: by boosts, slipstream, items and the sprung
 * handling. Boost pads and fast lanes make stunt tracks faster still.
 */
const BEYOND = { road: 1.12 * 1.25, stunt: 1.12 * 1.9 };

/** Top speed of the fastest car with everything on it (m/s). */
function highestSpeed(): number {
  tnZetAlles(true);
  const base = statsToPhysics(carStats());
  return Math.max(
    ...Object.keys(CAR_TYPES).map((type) => {
      gkEdel().pk[type] = GK_EDEL_PRIJS.length;
      const { maxSpeed } = typePhys(base, type, carStats());
      return maxSpeed * tnFactoren(type, tnEffect(type)).top * autoProfiel(type).top;
    }),
  );
}

export function circuitList(): string {
  setUpRules();
  const top = highestSpeed();
  const text = (value: string): string => `'${value.replaceAll("'", "''")}'`;
  const rows = CIRCUITS.map((def) => {
    const fastest = newRace(def, {}).path.totalLength / top;
    const beyond = def.soort === 'stunt' ? BEYOND.stunt : BEYOND.road;
    const names = Object.fromEntries(TALEN.map((taal) => [taal, translateTo(def.naam, taal)]));
    return `  (${text(def.id)}, ${Math.floor((1000 * fastest) / beyond)}, ${text(JSON.stringify(names))})`;
  });
  return `-- Made from the game's own tables: node assets/server-circuits.mjs
insert into game.circuits (id, fastest_ms, names) values
${rows.join(',\n')}
on conflict (id) do update set fastest_ms = excluded.fastest_ms, names = excluded.names;
`;
}
