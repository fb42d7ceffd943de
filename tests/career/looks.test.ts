/*
 * Checks how looks are bought, worn and shown, along with the tokens a race pays and the names of
 * tuning parts. Buying goes through the shared balance and the set of owned items, while
 * `cosActief` turns the player's picks into the looks of a car, either as tried on or as raced.
 * Both stores and the picks are emptied before each test, so a test starts with 500 tokens and the
 * free looks.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { C, eraseCareer } from '../../src/career/career';
import {
  catBeschikbaar,
  cosActief,
  gkCosEigenBij,
  gkCosTerug,
  heeftCos,
  koopCos,
  lookItems,
  schoonKenteken,
} from '../../src/career/cosmetics';
import { tnAutoNaam, tnGetal, tnKort, tnNaam, tnT } from '../../src/career/texts';
import { cosBezit, credits, creditsVoorRace } from '../../src/career/wallet';
import { saveBrand } from '../../src/core/base/brand';
import { keuze } from '../../src/core/base/settings';
import { setTranslator } from '../../src/core/base/text';
import { COSMETICA } from '../../src/data/cosmetics';

beforeEach(() => {
  eraseCareer();
  cosBezit.clear();
  credits.saldo = 500;
  keuze.type = 'gt';
  keuze.modus = 'oefen';
  keuze.cos = undefined;
  keuze.cosEigen = undefined;
});

describe('buying', () => {
  it('takes the price when it is there, to the last token', async () => {
    // A refused purchase must leave no trace: neither the balance nor the owned set changes.
    expect(await koopCos('finish', 'kameleon')).toBe(false);
    expect([credits.saldo, cosBezit.size]).toEqual([500, 0]);
    // The price equals the whole balance, so 500 goes to 0 and the purchase still succeeds.
    expect(await koopCos('finish', 'chroom')).toBe(true);
    expect([credits.saldo, heeftCos('finish', 'chroom')]).toEqual([0, true]);
    // With 0 tokens left, an item already owned and a free one both still count as bought.
    expect(await koopCos('finish', 'chroom')).toBe(true);
    expect(await koopCos('finish', 'glans')).toBe(true);
  });

  // Names such as `constructor` exist on every plain object, so a careless lookup would find
  // something under them. The last row is a car, which is not sold as a look.
  it.each([
    ['vlam', 'uitdager'],
    ['vlam', 'constructor'],
    ['constructor', 'name'],
    ['auto', 'gt'],
  ])('refuses what is not for sale: %s %s', async (cat, id) => {
    expect(await koopCos(cat, id)).toBe(false);
    // Even with everything unlocked, an item that does not exist is not owned.
    C().alles = true;
    expect(heeftCos(cat, id)).toBe(false);
  });

  it('shows a reward once it is owned', () => {
    expect(lookItems('kenteken')).toHaveLength(2);
    cosBezit.add('kenteken:k868');
    expect(lookItems('kenteken').map((i) => i.id)).toEqual(['standaard', 'eigen', 'k868']);
    keuze.cos = { kenteken: 'k868' };
    expect(cosActief(true).kentekenTekst).toBe('868');
  });
});

describe('the looks of a car', () => {
  it('begin free in every category', () => {
    // The first item of a category serves as its default, so it has to cost nothing.
    for (const cat of Object.values(COSMETICA)) expect(cat.items[0].prijs).toBe(0);
    expect(cosActief(true)).toMatchObject({ velg: 'standaard', gloed: 'lak', remklauw: 'grijs' });
  });

  it('can be tried on but not raced in before they are bought', () => {
    keuze.cos = { spoiler: 'gt' };
    // With `false` the pick is shown as it is; with `true` an item that is not owned falls back to
    // the free one.
    expect([cosActief(false).spoiler, cosActief(true).spoiler]).toEqual(['gt', 'standaard']);
    C().alles = true;
    expect(cosActief(true).spoiler).toBe('gt');
    // Official mode overrules the unlocking of everything, so the spoiler is gone again.
    keuze.modus = 'officieel';
    expect(cosActief(true).spoiler).toBe('standaard');
  });

  it('go back to the last owned one', () => {
    cosBezit.add('velg:mesh');
    keuze.cos = { velg: 'mesh' };
    // The owned looks have to be noted while they are worn; the picks made next are not owned.
    gkCosEigenBij();
    Object.assign(keuze.cos, { velg: 'aero', finish: 'mat' });
    gkCosTerug();
    // The wheels return to the noted ones. No finish had been picked, so that returns to the free
    // one.
    expect(keuze.cos).toMatchObject({ velg: 'mesh', finish: 'glans' });
  });

  it('are offered once a car can wear them', () => {
    const can = (type: string) => ['spoiler', 'velg'].map((cat) => catBeschikbaar(cat, type));
    expect([can('gt'), can('divez'), can('ronin')]).toEqual([
      [true, true],
      [false, true],
      [false, true],
    ]);
  });

  // Letters become capitals, other signs are dropped and the text ends after eight characters:
  // ROAD WARRIOR gives ROAD WAR. A text with nothing usable left gets the default plate.
  it.each([
    ['ab-12 cd!', 'AB-12 CD'],
    ['road warrior', 'ROAD WAR'],
    ['?! ', 'VALD GT'],
  ])('write the plate %s as %s', (in_, out) => expect(schoonKenteken(in_)).toBe(out));

  it('carry the plate of the game, but never over a text of the player', () => {
    // This is the default text, so it does not count as one by the player and gives way to the
    // plate of the game.
    keuze.cos = { kentekenTekst: 'VALD GT' };
    expect(cosActief(true).kentekenTekst).toBe('GRIMMOX');
    saveBrand('mervald');
    expect(cosActief(true).kentekenTekst).toBe('VALD GT');
    saveBrand('devavi');
    // The player's own plate is a look to be owned as well; without this it would not show in a
    // race.
    cosBezit.add('kenteken:eigen');
    keuze.cos = { kenteken: 'eigen', kentekenTekst: 'snel' };
    expect(cosActief(true).kentekenTekst).toBe('SNEL');
  });
});

// The first two rows differ only in the official mode, which lifts a win with a best lap from 23
// tokens to 60.
it.each([
  [1, true, true, 60],
  [1, false, true, 23],
  [2, false, false, 15],
  [4, true, false, 25],
  [6, false, false, 5],
])('pays place %d (official %s, best lap %s) %d tokens', (place, off, best, tokens) =>
  expect(creditsVoorRace(place, off, best)).toBe(tokens),
);

it('names tuning in the language of the page', () => {
  // The translator knows one word and returns the rest unchanged, so the other German names must
  // come from the tuning texts themselves. In `Stap 2` the word is translated and the number kept.
  setTranslator((t) => (t === 'Stap' ? 'Stufe' : t), 'de');
  expect([tnKort('lsd'), tnNaam('Stap 2'), tnT('Hel'), tnT('Turbo')]).toEqual([
    'Sperre',
    'Stufe 2',
    'Hölle',
    'Turbo',
  ]);
  expect([tnGetal(8688), tnAutoNaam('brute')]).toEqual(['8.688', 'Goliath 6x6']);
  // The translator is shared state, so Dutch is put back for whatever runs next.
  setTranslator((t) => t, 'nl');
});
