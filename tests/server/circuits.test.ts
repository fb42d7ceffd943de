/*
 * Compares the stored SQL file with freshly made text, so the server's circuits can't drift from
 * the game's unnoticed.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { circuitList } from '../../server/circuits';

it('knows the circuits as the game has them: run "node assets/server-circuits.mjs" after a change', () => {
  const file = join(import.meta.dirname, '../../server/circuits.sql');
  expect(readFileSync(file, 'utf8')).toBe(circuitList());
});
