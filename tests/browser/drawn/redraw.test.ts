/*
 * Has inEmptyPage run compareRedrawn from redrawn.ts and demands that both lists it returns, wrong
 * and unseen, are empty.
 */
import { expect, it } from 'vitest';
import type { compareRedrawn } from '../redrawn';
import { inEmptyPage } from '../sources';

it('shows every change of what it has drawn before', async () => {
  type Told = Awaited<ReturnType<typeof compareRedrawn>>;
  const told = await inEmptyPage<Told>('redrawn.ts', 'compareRedrawn');
  expect(told).toEqual({ wrong: [], unseen: [] });
});
