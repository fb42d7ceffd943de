/** The stickers that the garage sells, and what one chooses about them. */

interface StickerTraits {
  /** it belongs on the nose */
  voorkant?: true;
  /** letters or digits: never mirrored */
  tekst?: true;
}

/** A design: its name (a Dutch source text), its price in tokens, and its width by its height. */
const design = <Id extends string>(
  id: Id,
  naam: string,
  prijs: number,
  asp: number,
  traits: StickerTraits = {},
) => ({ id, naam, prijs, asp, ...traits });

/** Every design, in the order of the garage. `cars/outfit/drawings.ts` draws them. */
export const STICKERS = [
  design('doodskop', 'Doodskop', 120, 1),
  design('doodskopvleugels', 'Gevleugelde schedel', 220, 2.2),
  design('zuigers', 'Gekruiste zuigers', 150, 1),
  design('vlammen', 'Hotrod-vlammen', 250, 4),
  design('tribal', 'Tribal-vlammen', 200, 3.2),
  design('bliksem', 'Bliksemschicht', 100, 3),
  design('dambord', 'Finishvlag', 90, 2),
  design('strepen', 'Dubbele streep', 80, 1),
  design('haai', 'Haaienbek', 180, 2.4, { voorkant: true }),
  design('klauw', 'Klauwsporen', 140, 1),
  design('ster', 'Ster', 60, 1),
  design('vleugels', 'Vleugels', 160, 2.6),
  design('kroon', 'Kroon', 130, 1.3),
  design('dobbel', 'Dobbelstenen', 110, 1.6),
  design('acht', 'Achtbal', 90, 1, { tekst: true }),
  design('web', 'Spinnenweb', 120, 1),
  design('kogelgaten', 'Kogelgaten', 100, 1.5),
  design('tijger', 'Tijgerstrepen', 170, 2.5),
  design('golf', 'Golf', 110, 2.4),
  design('spetters', 'Verfspetters', 90, 1.4),
  design('hartslag', 'Hartslag', 80, 4),
  design('rondel77', 'Startnummer 77', 70, 1, { tekst: true }),
  design('turbo', 'TURBO', 90, 3.5, { tekst: true }),
  design('mervald', 'Mervald-logo', 50, 4, { tekst: true }),
  design('nitrox', 'Sponsor NITRO-X', 70, 3.2, { tekst: true }),
  design('honingraat', 'Honingraat', 100, 1.6),
  design('gk868', '868', 120, 2.2, { tekst: true }),
  design('hoorns', 'Duivelshoorns', 140, 2),
  design('nummer1', 'Startnummer 1', 70, 1, { tekst: true }),
  design('snelheid', 'Snelheidslijnen', 90, 4.5),
  design('pijlen', 'Pijlen', 90, 4),
  design('blokvlag', 'Geblokte streep', 110, 4.5),
  design('pelmora', 'P3lmora', 50, 4, { tekst: true }),
];

/**
 * The union of the literal ids in `STICKERS`, so a new row there extends it by itself. This works
 * because `design` is generic over `Id`: each call keeps its own literal, such as 'haai', where a
 * plain `string` parameter or a type annotation on the array would widen the union to `string`.
 */
export type StickerId = (typeof STICKERS)[number]['id'];
export type StickerDesign = { id: StickerId; asp: number } & StickerTraits;

/**
 * Takes any string, so an id that matches no design gives undefined and the caller has to handle
 * that. The result is the entry of `STICKERS` itself, not a copy, so changing it changes the
 * table; its type leaves out `naam` and `prijs`. For 'haai' it has `asp` 2.4, 2.4 times as wide as
 * high, and `voorkant` true; for 'ster' both traits are absent rather than false.
 */
export const stickerDef = (id: string): StickerDesign | undefined =>
  STICKERS.find((s) => s.id === id);

/**
 * Colours to choose from, with `kleur` as a six-digit hex string. Unlike the design ids, these ids
 * are typed as plain `string`, so the compiler won't catch a misspelt one. Match on `id`, not
 * `naam`: 'groen' is called 'Gifgroen'.
 */
export const STICKER_KLEUREN = [
  { id: 'wit', naam: 'Wit', prijs: 0, kleur: '#f6f6f4' },
  { id: 'zwart', naam: 'Zwart', prijs: 0, kleur: '#141518' },
  { id: 'rood', naam: 'Rood', prijs: 20, kleur: '#d91f26' },
  { id: 'oranje', naam: 'Mervald-oranje', prijs: 20, kleur: '#ff6a10' },
  { id: 'geel', naam: 'Geel', prijs: 20, kleur: '#ffc61a' },
  { id: 'groen', naam: 'Gifgroen', prijs: 20, kleur: '#3ddc3a' },
  { id: 'blauw', naam: 'Blauw', prijs: 20, kleur: '#1f6bff' },
  { id: 'paars', naam: 'Paars', prijs: 20, kleur: '#8b3dff' },
  { id: 'roze', naam: 'Roze', prijs: 20, kleur: '#ff4fb2' },
  { id: 'goud', naam: 'Goud', prijs: 40, kleur: '#d6a52e' },
  { id: 'zilver', naam: 'Zilver', prijs: 40, kleur: '#c9ced6' },
];
