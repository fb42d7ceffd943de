/** How the garage arranges the looks: groups of tiles, and what a tile's screen shows together. */
import { carsThat } from './cars/list';

/** A category shows once cars can wear it. */
export const GARAGE_GROEPEN: { naam: string; cats: string[] }[] = [
  {
    naam: 'Lak en stijl',
    cats: ['finish', 'livery', 'liveryKleur', 'ramen', 'gloed', 'vlam', 'kenteken'],
  },
  {
    naam: 'Stickers',
    cats: [
      'sticker',
      'stickerKleur',
      'stickerKleur2',
      'stickerAfwerking',
      'stickerPlek',
      'stickerMaat',
    ],
  },
  {
    naam: 'Wielen en remmen',
    cats: ['velg', 'velgKleur', 'velgAfwerking', 'velgMaat', 'band', 'remklauw', 'remschijf'],
  },
  { naam: 'Bodykit', cats: ['voorbumper', 'sideskirts', 'spoiler', 'kitKleur', 'uitlaat'] },
  { naam: 'Onderstel', cats: ['vering', 'stance'] },
];

/** Categories without a tile of their own: they are reached inside another one. */
export const GARAGE_SUB: ReadonlySet<string> = new Set([
  'liveryKleur',
  'velgKleur',
  'velgAfwerking',
  'velgMaat',
  'remschijf',
  'kitKleur',
  'stickerKleur',
  'stickerKleur2',
  'stickerAfwerking',
  'stickerPlek',
  'stickerMaat',
]);

/** Tiles that show more than their own category. "kleur" is the paint colour of the settings. */
export const GARAGE_SAMEN: Readonly<Record<string, readonly string[]>> = {
  finish: ['kleur', 'finish'],
  livery: ['livery', 'liveryKleur'],
  velg: ['velg', 'velgKleur', 'velgAfwerking', 'velgMaat'],
  remklauw: ['remklauw', 'remschijf'],
  voorbumper: ['voorbumper', 'kitKleur'],
  sideskirts: ['sideskirts', 'kitKleur'],
  spoiler: ['spoiler', 'kitKleur'],
  sticker: [
    'stickerPlek',
    'sticker',
    'stickerMaat',
    'stickerKleur',
    'stickerKleur2',
    'stickerAfwerking',
  ],
};

/** Tile names that differ from the category's. */
export const GARAGE_TEGELNAAM: Readonly<Record<string, string>> = {
  finish: 'Lak en kleur',
  velg: 'Velgen',
  remklauw: 'Remmen',
  livery: 'Livery',
  sticker: 'Stickers',
};

/** Cars that take a bodykit; the others' bodies are their own. */
export const KIT_TYPES: ReadonlySet<string> = carsThat((car) => car.bodykits);

/** A circle, filled with the text colour. */
const dot = (x: number, y: number, r: number): string =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="currentColor" stroke="none"/>`;
const circle = (x: number, y: number, r: number): string =>
  `<circle cx="${x}" cy="${y}" r="${r}"/>`;
const line = (d: string): string => `<path d="${d}"/>`;

const PALET = circle(12, 12, 8.5) + dot(8.6, 10, 1.4) + dot(12.6, 7.9, 1.4) + dot(15.8, 11.4, 1.4);
const BUMPER = line('M3 14.5V11l2.4-3.5h13.2L21 11v3.5H3ZM5.4 11h2.8M15.8 11h2.8M2.5 18.5h19');
const SPARKLE = line(
  'M11 3.5c.7 4.4 2.6 6.6 7 7.5-4.4.9-6.3 3.1-7 7.5-.7-4.4-2.6-6.6-7-7.5 4.4-.9 6.3-3.1 7-7.5ZM18.8 16.4v4M16.8 18.4h4',
);

/** One line drawing per category on a grid of 24 by 24. */
export const GARAGE_ICOON: Readonly<Record<string, string>> = {
  finish: line(
    'M12 3.2c3.4 4.2 6 7.3 6 10.9a6 6 0 0 1-12 0c0-3.6 2.6-6.7 6-10.9ZM9 14.4a3 3 0 0 0 2.6 2.9',
  ),
  livery: line('M4 20 12 4M9.5 20l8-16M15 20l5.5-11'),
  liveryKleur: PALET,
  stickerKleur: PALET,
  ramen: line('M2.8 16.5 7.6 8.2Q8.3 7 9.7 7h7.6q1.5 0 2 1.4l2 8.1H2.8ZM13 7v9.5'),
  gloed: `${line('M4 17.5h16')}<path d="M6 12.5h12" opacity=".65"/><path d="M8 7.5h8" opacity=".35"/>`,
  vlam: line(
    'M12.4 2.8c.6 3.6 5.6 5.9 5.6 11.2a6 6 0 0 1-12 0c0-2.4 1.2-4 2.6-5.4.2 1.7.9 2.6 2 3 .9-2.8-.3-5.8 1.8-8.8Z',
  ),
  kenteken:
    '<rect x="2.5" y="7.5" width="19" height="9" rx="1.8"/>' +
    line('M6.2 7.5v9M9.5 12h2.6M14 12h4.4'),
  velg: circle(12, 12, 9) + circle(12, 12, 2.2) + line('M12 3v6.8M12 14.2V21M3 12h6.8M14.2 12H21'),
  velgKleur: circle(12, 12, 9) + circle(12, 12, 5),
  velgAfwerking: SPARKLE,
  stickerAfwerking: SPARKLE,
  velgMaat:
    circle(12, 12, 9) + line('M6.8 12h10.4M9.2 9.6 6.8 12l2.4 2.4M14.8 9.6l2.4 2.4-2.4 2.4'),
  band: circle(12, 12, 9) + circle(12, 12, 4.6) + line('M12 3v2.4M12 18.6V21M3 12h2.4M18.6 12H21'),
  remklauw:
    circle(11, 12, 8) +
    circle(11, 12, 2.4) +
    '<path d="M15.6 5.4a8 8 0 0 1 0 13.2l-1.9-3a4.6 4.6 0 0 0 0-7.2Z" fill="currentColor"/>',
  remschijf:
    circle(12, 12, 9) +
    circle(12, 12, 2.6) +
    dot(12, 6.2, 1.1) +
    dot(17.8, 12, 1.1) +
    dot(12, 17.8, 1.1) +
    dot(6.2, 12, 1.1),
  voorbumper: BUMPER,
  kitKleur: BUMPER + dot(12, 11.2, 1.9),
  sideskirts:
    line('M2.6 11.6l4.2-1.1 2.7-3.7h5.4l3.2 3.7 3.4 1.1M10.4 17.6h3.2M10.4 14.9h3.2') +
    circle(6.4, 16, 2.9) +
    circle(17.6, 16, 2.9),
  spoiler: line('M3 8.5 20.5 6v3.4L3 11.5v-3ZM8 11v7M16 10v8M5 18h14'),
  uitlaat:
    circle(7.2, 13, 4) +
    circle(16.8, 13, 4) +
    circle(7.2, 13, 1.5) +
    circle(16.8, 13, 1.5) +
    line('M3 6.5h18'),
  vering: line('M8 3h8M8 21h8M12 3v2.2L7.5 7l9 2.9-9 2.9 9 2.9L12 18.4V21'),
  stance:
    line('M2.5 20.5h19M8.4 12h7.2') +
    '<rect x="4" y="5.5" width="4.4" height="13" rx="1.8" transform="rotate(12 6.2 12)"/>' +
    '<rect x="15.6" y="5.5" width="4.4" height="13" rx="1.8" transform="rotate(-12 17.8 12)"/>',
  sticker:
    line(
      'M4 5.5A1.5 1.5 0 0 1 5.5 4h13A1.5 1.5 0 0 1 20 5.5V14l-6 6H5.5A1.5 1.5 0 0 1 4 18.5v-13ZM20 14h-4.5a1.5 1.5 0 0 0-1.5 1.5V20M8 14.5h3',
    ) + dot(9, 9.2, 1.5),
  stickerKleur2: circle(9, 12, 5.8) + circle(15, 12, 5.8),
  stickerPlek:
    line('M4.8 17H2.6v-3.4l3.6-1.3 2.7-4.5h6.2l2.7 4.5 3.6 1.3V17h-2.2M9.2 17h5.6') +
    circle(7, 17, 2.2) +
    circle(17, 17, 2.2) +
    dot(12, 12, 1.7),
  stickerMaat:
    '<rect x="4" y="4" width="16" height="16" rx="2"/>' +
    line('M8.5 15.5l7-7M11.6 8.5h3.9v3.9M8.5 11.6v3.9h3.9'),
};
