/** The small pictures of looks on their buttons, by category and item. */
import { cosKeuze, icoon } from '../../career/cosmetics';
import { stickerDataUrl } from '../../cars/outfit/stickertexture';
import { brandPlate } from '../../core/base/brand';
import { keuze } from '../../core/base/settings';
import type { CosmeticItem } from '../../data/cosmetics';
import { make } from '../base/dom';

/**
 * Returns markup, like the other helpers here, so that pictures can be put together as strings.
 * The middle is rounded to one decimal; the radius is written as it is given.
 */
const dot = (x: number, y: number, r: number, fill: string): string =>
  `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="${r}" fill="${fill}"/>`;

/** The same shape around the middle, n times. */
const around = (n: number, shape: string, from = 0): string =>
  Array.from(
    { length: n },
    (_, i) => `<g transform="rotate(${(from + (360 * i) / n).toFixed(1)} 50 50)">${shape}</g>`,
  ).join('');

/**
 * One upright spoke, with half its width given at the hub (height 42) and at the rim (height 14).
 * With 5 and 7 it runs from 45 to 55 at the hub and from 43 to 57 at the rim. around then turns
 * copies of it about the middle.
 */
const spoke = (hub: number, rim: number, fill = 'url(#m)'): string =>
  `<path d="M${50 - hub} 42 L${50 - rim} 14 H${50 + rim} L${50 + hub} 42Z" fill="${fill}"/>`;

/** Spokes of the rim styles, in a box of 100 by 100. */
const RIMS: Readonly<Record<string, string>> = {
  standaard: around(5, spoke(5, 7)),
  meerspaaks: around(14, spoke(2, 2.4)),
  turbine: around(12, '<path d="M47 42Q40 26 48 13l7 1Q47 27 53 42Z" fill="url(#m)"/>'),
  monoblok: around(5, spoke(8, 14)),
  diepbed: `<circle cx="50" cy="50" r="33" fill="none" stroke="url(#m)" stroke-width="5"/>${around(6, spoke(4, 4.5))}`,
  mesh: around(10, '<path d="M49 42 41 13h4l8 29ZM51 42l8-29h-4l-8 29Z" fill="url(#m)"/>'),
  centerlock: `${around(5, '<path d="M47 42 47 30 38 14h5l7 12 7-12h5l-9 16v12Z" fill="url(#m)"/>')}<circle cx="50" cy="50" r="8" fill="#d61f26"/>`,
  aero: `<circle cx="50" cy="50" r="37" fill="url(#m)"/>${around(12, '<path d="M47 17h6l-1 10h-4Z" fill="#15161a"/>')}`,
};

/**
 * The gradient behind every url(#m). swatch puts it in front of each drawing; without it those
 * fills have nothing to refer to. Its coordinates are those of the drawing and not of the separate
 * shapes.
 */
const METAL =
  '<linearGradient id="m" gradientUnits="userSpaceOnUse" x1="20" y1="10" x2="80" y2="90"><stop stop-color="#f6f8fb"/><stop offset=".5" stop-color="#9aa2ae"/><stop offset="1" stop-color="#d9dde3"/></linearGradient>';

/**
 * Later shapes cover earlier ones, so the order runs from the dark outside to the hub, which hides
 * the inner ends of the spokes. An id without its own spokes gets the standard ones.
 */
const rim = (id: string): string =>
  `${dot(50, 50, 47, '#0c0d10')}${dot(50, 50, 39, '#1b1d22')}<circle cx="50" cy="50" r="38" fill="none" stroke="url(#m)" stroke-width="3.5"/>${RIMS[id] ?? RIMS.standaard}${dot(50, 50, 9, 'url(#m)')}${dot(50, 50, 4, '#23262c')}`;

/**
 * Slots for gesleufd, a plain face for standaard, and holes for any other id, keramisch included,
 * which also gets its own colours.
 */
const disc = (id: string): string => {
  const dark = id === 'keramisch';
  // Draws one hole straight above the middle at distance r and repeats it n times. Twelve holes
  // are 30 degrees apart, so starting the inner ring at 15 puts its holes between those of the
  // outer one.
  const holes = (n: number, r: number, from: number): string =>
    around(n, dot(50, 50 - r, 2.2, '#15161a'), from);
  const slots = around(8, '<path d="M46 12 55 28" stroke="#15161a" stroke-width="3"/>');
  return `${dot(50, 50, 45, dark ? '#4a4d55' : 'url(#m)')}${
    id === 'gesleufd' ? slots : id === 'standaard' ? '' : holes(12, 38, 0) + holes(12, 29, 15)
  }${dot(50, 50, 19, dark ? '#d6a52e' : '#23262c')}${dot(50, 50, 7, '#0c0d10')}`;
};

/** A tyre from the side, with its lettering as an arc. */
const tyre = (colour: string): string =>
  `${dot(50, 50, 47, '#15161a')}<circle cx="50" cy="50" r="39" fill="none" stroke="${colour}" stroke-width="6" stroke-dasharray="5 2.5 9 2.5 6 2.5 8 87"/>${dot(50, 50, 29, '#3a3d44')}${dot(50, 50, 25, '#1b1d22')}`;

/**
 * The disc is moved to 44 instead of the middle, which leaves room for the caliper on its
 * right-hand side.
 */
const caliper = (colour: string): string =>
  `${dot(44, 50, 40, 'url(#m)')}${dot(44, 50, 14, '#23262c')}<path d="M64 14a46 46 0 0 1 0 72l-12-14a28 28 0 0 0 0-44Z" fill="${colour}"/>`;

/**
 * The coloured flame is slightly see-through, and the pale core has to come after it to lie on
 * top.
 */
const flame = (colour: string): string =>
  `<path d="M94 50C66 20 40 26 8 50c32 24 58 30 86 0Z" fill="${colour}" opacity=".75"/><path d="M92 50C72 34 54 38 34 50c20 12 38 16 58 0Z" fill="#fff6dc"/>`;

/** Drawings with a fixed shape. They are made of the game's own tables only. */
const DRAWN: Readonly<Record<string, (item: CosmeticItem) => string>> = {
  // The keys are categories, and each entry picks what its drawing needs: the id where the shape
  // differs, the colour where only that does. An item without a colour gets the grey or orange
  // given here.
  velg: ({ id }) => rim(id),
  remschijf: ({ id }) => disc(id),
  band: ({ kleur }) => tyre(kleur ?? '#70747c'),
  remklauw: ({ kleur }) => caliper(kleur ?? '#55595f'),
  vlam: ({ kleur }) => flame(kleur ?? '#ff8a2a'),
};

/** Categories whose buttons are painted by the page's styles, `sw-<category> <item>`. */
const PAINTED = new Set([
  'finish',
  'livery',
  'ramen',
  'velgAfwerking',
  'gloed',
  'kitKleur',
  'stickerAfwerking',
]);

/** The picture of an item; a category without pictures shows its line drawing. */
export function swatch(cat: string, item: CosmeticItem): HTMLElement {
  // The tests below go from special to general, and the first that fits decides. Whatever the
  // category, the box carries the current paint in --lak for the styles to use.
  const draw = DRAWN[cat];
  const box = make('span', { klasse: `sw sw-${cat} ${item.id}`, attr: { 'aria-hidden': 'true' } });
  box.style.setProperty('--lak', keuze.kleur);
  if (draw) {
    // A flame reaches from about 20 to 80 in height, so its view is cut to 18 up to 82 and it
    // fills its button better.
    box.innerHTML = `<svg viewBox="${cat === 'vlam' ? '0 18 100 64' : '0 0 100 100'}">${METAL}${draw(item)}</svg>`;
  } else if (cat === 'kenteken') {
    // The player's own plate text is set as text and not as markup, so characters such as < appear
    // as they were typed.
    box.textContent =
      item.id === 'eigen' ? cosKeuze().kentekenTekst : item.id === 'k868' ? '868' : brandPlate();
  } else if (cat === 'sticker') {
    // Without a picture the box just keeps its classes and gets no background.
    const picture = stickerDataUrl(item.id);
    if (picture) box.style.backgroundImage = `url(${picture})`;
  } else if (cat === 'stickerKleur2' && item.id === 'geen') {
    // This has to stand before the test on colour, or having no second colour could be painted as
    // a filled patch.
    box.classList.add('leeg');
  } else if (item.kleur || PAINTED.has(cat)) {
    box.classList.add('vlak');
    // A painted category may have items without a colour of their own; those show the current
    // paint.
    box.style.setProperty('--kleur', item.kleur ?? keuze.kleur);
  } else {
    box.classList.add('lijn');
    box.innerHTML = icoon(cat);
  }
  return box;
}
