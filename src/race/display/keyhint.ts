import { keyRows } from './buttons';
import { toets, toetsBreedte } from './keycap';
import { breedte, half, KLEUR, opMidden, panel, schrijf } from './look';
import { rijKnop } from './places';
import { PLEK } from './position';
import { type Beeld, eens } from './view';

/** The hint stays this long after the start (s). */
export const HINT_DUUR = 12;
const CAP = 17;
const PX = 12;
const TUSSEN = 13;
const REGEL = 25;

interface Stuk {
  toetsen: { label: string; breed: number }[];
  woord: string;
  breed: number;
}

const opzet = eens(({ ctx, w, h }) => {
  const stukken: Stuk[] = keyRows().map((r) => {
    const toetsen = r.caps[0].map((label) => ({ label, breed: toetsBreedte(ctx, label, CAP) }));
    const woord = r.name();
    const caps = toetsen.reduce((som, t) => som + t.breed + 3, 0);
    return { toetsen, woord, breed: caps + 2 + breedte(ctx, woord, half(PX)) };
  });
  const som = (lijst: Stuk[]) => lijst.reduce((s, t) => s + t.breed + TUSSEN, -TUSSEN);
  // At the top between the panel and the buttons, or else at the free bottom edge.
  const vrij = 2 * Math.min(w / 2 - PLEK.x - PLEK.w, rijKnop(w, 1).x - w / 2) - 24;
  const boven = som(stukken) + 24 <= vrij;
  const rijen: Stuk[][] = [[]];
  for (const stuk of stukken) {
    const rij = rijen[rijen.length - 1];
    if (rij.length > 0 && som([...rij, stuk]) + 24 > w - 16) rijen.push([stuk]);
    else rij.push(stuk);
  }
  const hoog = rijen.length * REGEL + 4;
  return {
    rijen: rijen.map((rij) => ({ rij, breed: som(rij) })),
    breed: Math.max(...rijen.map(som)) + 24,
    hoog,
    y: boven ? 10 : h - hoog - 8,
  };
});

/** The keys one drives with, in one line, while the race is young. */
export function tekenToetsHint(b: Beeld): void {
  const { ctx, w } = b;
  const { rijen, breed, hoog, y } = opzet(b);
  panel(ctx, (w - breed) / 2, y, breed, hoog, 'rgba(39, 15, 15, 0.62)', KLEUR.rand, 8);
  let midden = y + 2 + REGEL / 2;
  for (const { rij, breed: lang } of rijen) {
    let x = (w - lang) / 2;
    for (const stuk of rij) {
      const begin = x;
      for (const t of stuk.toetsen) {
        toets(ctx, x, midden - CAP / 2, t.label, t.breed, CAP);
        x += t.breed + 3;
      }
      schrijf(ctx, stuk.woord, x + 2, opMidden(midden, PX), half(PX), KLEUR.wit);
      x = begin + stuk.breed + TUSSEN;
    }
    midden += REGEL;
  }
}
