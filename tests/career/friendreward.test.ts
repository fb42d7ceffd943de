/*
 * Checks the rewards for invited friends: which looks become available, which are put on, and the
 * texts about them. The first test goes from not owning a look to wearing it, so its steps depend
 * on their order.
 */
import { expect, it } from 'vitest';
import { cosActief, lookItems } from '../../src/career/cosmetics';
import {
  gkBelRegels,
  gkGeefBeloning,
  gkVolgendeMijlpaal,
  wearRewards,
} from '../../src/career/friendreward';

it('gives looks that no shop sells, and the next race shows them', () => {
  const has = (cat: string, id: string): boolean => lookItems(cat).some((item) => item.id === id);
  expect(has('kenteken', 'k868')).toBe(false);
  wearRewards(['kenteken:k868']);
  // Asking to wear a look that was not given yet changes nothing.
  expect(cosActief(true).kenteken).not.toBe('k868');

  const items = ['vlam:uitdager', 'velgKleur:vuur', 'kenteken:k868', 'gloed:hel'];
  gkGeefBeloning({ tokens: 0, gems: 0, items: [...items, 'velg:mesh'] });
  expect(has('velg', 'mesh') && has('kenteken', 'k868')).toBe(true);
  wearRewards([...items, 'velg:mesh']);
  expect(cosActief(true)).toMatchObject({
    vlam: 'uitdager',
    velgKleur: 'vuur',
    kenteken: 'k868',
    kentekenTekst: '868',
    gloed: 'hel',
  });
  // `mesh` was given and asked for like the others, but is not put on.
  expect(cosActief(true).velg).not.toBe('mesh');
});

it('tells what a reward holds, and what the next friends bring', () => {
  const reward = { tokens: 1500, gems: 3, items: ['vlam:uitdager'] };
  expect(gkBelRegels(reward)).toEqual(['+1.500 🪙', '+3 💎', '🎁 Boostvlam: Uitdager-rood']);
  // The milestones lie at 1, 5 and 10 friends: with 1 friend there are 4 to go, with 9 just 1, and
  // from 10 on nothing is left.
  expect([0, 1, 9, 10].map(gkVolgendeMijlpaal)).toEqual([
    'Nog 1 voor Boostvlam: Uitdager-rood.',
    'Nog 4 voor Velgkleur: Vuurvelgen.',
    'Nog 1 voor Kenteken: 868 + Hellevuur.',
    'Je hebt alle exclusieve beloningen!',
  ]);
});
