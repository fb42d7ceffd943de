/**
 * The looks of the player's car: what there is, what is owned, what is worn, what is only tried
 * on.
 */
import { brandPlate, STANDARD_PLATE } from '../core/base/brand';
import { bewaarKeuze, type CosmeticChoice, keuze } from '../core/base/settings';
import { ownValue } from '../core/base/storage';
import { COSMETICA, type CosmeticItem, GK_EXCL } from '../data/cosmetics';
import { GARAGE_GROEPEN, GARAGE_ICOON, KIT_TYPES } from '../data/garage';
import { VOERTUIGEN } from '../data/specialcars';
import { C, vrijeRit } from './career';
import { pay } from './purchase';
import { cosBezit } from './wallet';

/** The look categories, in the order of the catalogue. */
export const cosCats = (): string[] => Object.keys(COSMETICA);

/** The look a category starts with, a free one. */
function standardLook(cat: string): string {
  const category = ownValue(COSMETICA, cat);
  return category?.standard ?? category?.items[0].id ?? '';
}

/** The free cars as one item, then every special car. */
const carItems = (): CosmeticItem[] => [
  { id: 'basis', naam: 'Formule, Rally, GT', prijs: 0 },
  ...Object.entries(VOERTUIGEN).map(([id, { naam, prijs }]) => ({ id, naam, prijs })),
];

/**
 * What a category offers, rewards that the player owns included. The category "auto" holds the
 * cars, which are owned and bought like looks.
 */
export function lookItems(cat: string): readonly CosmeticItem[] {
  if (cat === 'auto') return carItems();
  const items = ownValue(COSMETICA, cat)?.items ?? [];
  const rewarded = Object.entries(GK_EXCL).filter(
    ([key]) => key.startsWith(`${cat}:`) && cosBezit.has(key),
  );
  return rewarded.length ? [...items, ...rewarded.map(([, item]) => item)] : items;
}

/** An item by its id, or the category's first one. */
export function cosItem(cat: string, id: string): CosmeticItem {
  const items = lookItems(cat);
  return items.find((i) => i.id === id) ?? items[0];
}

/** Whether the player owns a look ("velg", "mesh") or a special car ("auto", "hyper"). */
export function heeftCos(cat: string, id: string): boolean {
  if (cosBezit.has(`${cat}:${id}`)) return true;
  // What isn't in the catalogue is never free.
  const item = lookItems(cat).find((i) => i.id === id);
  return item !== undefined && (item.prijs === 0 || (C().alles && vrijeRit()));
}

/** A typed plate text as it may stand on a car: at most 8 capitals, digits, spaces and hyphens. */
export function schoonKenteken(text: string): string {
  const clean = text
    .toUpperCase()
    .replace(/[^A-Z0-9 -]/g, '')
    .slice(0, 8);
  return clean.trim() ? clean : STANDARD_PLATE;
}

/** The player's chosen looks, owned or not, with every category filled in. */
export function cosKeuze(): CosmeticChoice {
  keuze.cos ??= {};
  const cos = keuze.cos;
  for (const cat of cosCats()) cos[cat] ||= standardLook(cat);
  // The game's own brand has its own plate; a text of the player's stays.
  if (!cos.kentekenTekst || cos.kentekenTekst === STANDARD_PLATE) {
    cos.kentekenTekst = brandPlate();
  }
  return cos;
}

/** The looks to show: in a race only what is owned, in the garage also what is being tried on. */
export function cosActief(race: boolean): CosmeticChoice {
  const cos = cosKeuze();
  const active: CosmeticChoice = {};
  for (const cat of cosCats()) {
    const { id } = cosItem(cat, cos[cat]);
    active[cat] = !race || heeftCos(cat, id) ? id : standardLook(cat);
  }
  active.kentekenTekst =
    active.kenteken === 'eigen'
      ? schoonKenteken(cos.kentekenTekst)
      : active.kenteken === 'k868'
        ? '868'
        : brandPlate();
  return active;
}

/** Buys a look or a special car. True when the player owns it afterwards. */
export async function koopCos(cat: string, id: string): Promise<boolean> {
  const bought = heeftCos(cat, id) || (await payLook(cat, id));
  gkCosEigenBij();
  return bought;
}

async function payLook(cat: string, id: string): Promise<boolean> {
  const item = lookItems(cat).find((i) => i.id === id);
  if (!item) return false;
  const sleutel = `${cat}:${id}`;
  return pay({
    sleutel,
    prijs: item.prijs,
    currency: 'tokens',
    give: () => {
      cosBezit.add(sleutel);
    },
  });
}

/** Remembers the chosen looks that are owned, to go back to after trying others on. */
export function gkCosEigenBij(): void {
  const cos = cosKeuze();
  keuze.cosEigen ??= {};
  for (const cat of cosCats()) {
    const { id } = cosItem(cat, cos[cat]);
    if (heeftCos(cat, id)) keuze.cosEigen[cat] = id;
  }
}

/** The chosen looks that the player doesn't own, as far as the chosen car can wear them. */
export function gkCosNietBezit(): { cat: string; item: CosmeticItem }[] {
  const cos = cosKeuze();
  return cosCats()
    .filter((cat) => catBeschikbaar(cat))
    .map((cat) => ({ cat, item: cosItem(cat, cos[cat]) }))
    .filter(({ cat, item }) => !heeftCos(cat, item.id));
}

/** Puts back every chosen look that the player doesn't own. */
export function gkCosTerug(): void {
  const cos = cosKeuze();
  for (const { cat } of gkCosNietBezit()) {
    const previous = keuze.cosEigen?.[cat];
    cos[cat] = previous && heeftCos(cat, previous) ? previous : standardLook(cat);
  }
  bewaarKeuze();
}

const BODYKIT = 'Bodykit';

/** Whether a car type can wear a category: bodykits only fit cars that take one. */
export function catBeschikbaar(cat: string, type: string = keuze.type): boolean {
  const group = GARAGE_GROEPEN.find((g) => g.cats.includes(cat));
  return group !== undefined && (group.naam !== BODYKIT || KIT_TYPES.has(type));
}

/** The line drawing of a category in the colour of the text around it. */
export const icoon = (cat: string): string =>
  `<svg viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true">${ownValue(GARAGE_ICOON, cat) ?? ''}</svg>`;

/** How special a price makes an item: its name and the code for its colour. */
export function zeldzaamheid(price: number): [naam: string, code: string] {
  if (price >= 400) return ['Legendarisch', 'leg'];
  if (price >= 250) return ['Episch', 'epi'];
  if (price >= 100) return ['Zeldzaam', 'zel'];
  return price > 0 ? ['Basis', 'bas'] : ['Gratis', 'gra'];
}
