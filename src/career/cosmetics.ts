import { KENTEKEN_STANDAARD, merkKenteken } from '../core/brand';
import { bewaak } from '../core/guard';
import { bewaarKeuze, type CosmeticChoice, keuze } from '../core/settings';
import { eigen } from '../core/storage';
import { COSMETICA, type CosmeticItem, GK_EXCL } from '../data/cosmetics';
import { GARAGE_GROEPEN, GARAGE_ICOON, KIT_TYPES } from '../data/garage';
import { VOERTUIGEN } from '../data/specialcars';
import { C, vrijeRit } from './career';
import { reken } from './purchase';
import { cosBezit } from './wallet';

/** The look categories, in the order of the catalogue. */
export const cosCats = (): string[] => Object.keys(COSMETICA);

/** The look a category starts with: its first, free item. */
export const standaardLook = (cat: string): string => eigen(COSMETICA, cat)?.items[0].id ?? '';

/** The free cars as one item, then every special car. */
const autoItems = (): CosmeticItem[] => [
  { id: 'basis', naam: 'Formule, Rally, GT', prijs: 0 },
  ...Object.entries(VOERTUIGEN).map(([id, { naam, prijs }]) => ({ id, naam, prijs })),
];

/**
 * What a category offers, rewards that the player owns included. The category "auto" holds the
 * cars, which are owned and bought like looks.
 */
export function cosItems(cat: string): readonly CosmeticItem[] {
  if (cat === 'auto') return autoItems();
  const items = eigen(COSMETICA, cat)?.items ?? [];
  const beloond = Object.entries(GK_EXCL).filter(
    ([sleutel]) => sleutel.startsWith(`${cat}:`) && cosBezit.has(sleutel),
  );
  return beloond.length ? [...items, ...beloond.map(([, item]) => item)] : items;
}

/** An item by its id, or the category's first one. */
export function cosItem(cat: string, id: string): CosmeticItem {
  const items = cosItems(cat);
  return items.find((i) => i.id === id) ?? items[0];
}

/** Whether the player owns a look ("velg", "mesh") or a special car ("auto", "hyper"). */
export function heeftCos(cat: string, id: string): boolean {
  if (cosBezit.has(`${cat}:${id}`)) return true;
  // What isn't in the catalogue is never free.
  const item = cosItems(cat).find((i) => i.id === id);
  return item !== undefined && (item.prijs === 0 || (C().alles && vrijeRit()));
}

/** A typed plate text as it may stand on a car: at most 8 capitals, digits, spaces and hyphens. */
export function schoonKenteken(tekst: string): string {
  const schoon = tekst
    .toUpperCase()
    .replace(/[^A-Z0-9 -]/g, '')
    .slice(0, 8);
  return schoon.trim() ? schoon : KENTEKEN_STANDAARD;
}

/** The player's chosen looks, owned or not, with every category filled in. */
export function cosKeuze(): CosmeticChoice {
  keuze.cos ??= {};
  const cos = keuze.cos;
  for (const cat of cosCats()) cos[cat] ||= standaardLook(cat);
  // The game's own brand has its own plate; a text of the player's stays.
  if (!cos.kentekenTekst || cos.kentekenTekst === KENTEKEN_STANDAARD) {
    cos.kentekenTekst = merkKenteken();
  }
  return cos;
}

/** The looks to show: in a race only what is owned, in the garage also what is being tried on. */
export function cosActief(race: boolean): CosmeticChoice {
  const cos = cosKeuze();
  const actief: CosmeticChoice = {};
  for (const cat of cosCats()) {
    const { id } = cosItem(cat, cos[cat]);
    actief[cat] = !race || heeftCos(cat, id) ? id : standaardLook(cat);
  }
  actief.kentekenTekst =
    actief.kenteken === 'eigen'
      ? schoonKenteken(cos.kentekenTekst)
      : actief.kenteken === 'k868'
        ? '868'
        : merkKenteken();
  return actief;
}

/** Buys a look or a special car. True when the player owns it afterwards. */
export async function koopCos(cat: string, id: string): Promise<boolean> {
  const gekocht = heeftCos(cat, id) || (await betaalCos(cat, id));
  gkCosEigenBij();
  return gekocht;
}

async function betaalCos(cat: string, id: string): Promise<boolean> {
  const item = cosItems(cat).find((i) => i.id === id);
  if (!item) return false;
  const sleutel = `${cat}:${id}`;
  return reken({
    sleutel,
    prijs: item.prijs,
    munt: 'tokens',
    geef: () => {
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

/** Runs after a look or a car was put back: whoever shows the player's car draws it anew. */
export const NA_TERUGZETTEN: (() => void)[] = [];

export function bewaarTeruggezet(): void {
  bewaarKeuze();
  for (const werk of NA_TERUGZETTEN) bewaak('garage', werk);
}

/** Puts back every chosen look that the player doesn't own. */
export function gkCosTerug(): void {
  const cos = cosKeuze();
  for (const { cat } of gkCosNietBezit()) {
    const vorige = keuze.cosEigen?.[cat];
    cos[cat] = vorige && heeftCos(cat, vorige) ? vorige : standaardLook(cat);
  }
  bewaarTeruggezet();
}

const BODYKIT = 'Bodykit';

/** Whether a car type can wear a category: bodykits only fit cars that take one. */
export const catBeschikbaar = (cat: string, type: string = keuze.type): boolean =>
  KIT_TYPES.has(type) || !GARAGE_GROEPEN.some((g) => g.naam === BODYKIT && g.cats.includes(cat));

/** The line drawing of a category in the colour of the text around it. */
export const icoon = (cat: string): string =>
  `<svg viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true">${eigen(GARAGE_ICOON, cat) ?? ''}</svg>`;

/** How special a price makes an item: its name and the code for its colour. */
export function zeldzaamheid(prijs: number): [naam: string, code: string] {
  if (prijs >= 400) return ['Legendarisch', 'leg'];
  if (prijs >= 250) return ['Episch', 'epi'];
  if (prijs >= 100) return ['Zeldzaam', 'zel'];
  return prijs > 0 ? ['Basis', 'bas'] : ['Gratis', 'gra'];
}
