/** The catalogue of looks. */
import { brandPlate } from '../core/base/brand';
import { STICKER_KLEUREN, STICKERS } from './stickers';

/** One look that a car can wear. Names are Dutch source texts. */
export interface CosmeticItem {
  id: string;
  naam: string;
  /** tokens; 0 is free for everybody */
  prijs: number;
  /** "#rrggbb"; absent where the colour comes from elsewhere */
  kleur?: string;
  /** a reward that can't be bought */
  excl?: true;
}

export interface CosmeticCategory {
  naam: string;
  /** the first one is free */
  items: readonly CosmeticItem[];
  /** what it starts with, where that isn't the first */
  standard?: string;
}

const it = (id: string, naam: string, prijs: number, kleur?: string): CosmeticItem =>
  kleur === undefined ? { id, naam, prijs } : { id, naam, prijs, kleur };

/** Every look category, in the order of the garage. */
export const COSMETICA: Record<string, CosmeticCategory> = {
  finish: {
    naam: 'Lak',
    items: [
      it('glans', 'Hoogglans', 0),
      it('metallic', 'Metallic', 150),
      it('mat', 'Mat', 150),
      it('parelmoer', 'Parelmoer', 300),
      it('chroom', 'Chroom', 500),
      it('kameleon', 'Kameleon', 750),
    ],
  },
  livery: {
    naam: 'Livery',
    items: [
      it('geen', 'Effen', 0),
      it('racestrepen', 'Racestrepen', 150),
      it('zijstreep', 'Zijstreep', 150),
      it('tweekleur', 'Tweekleur', 200),
      it('carbonkap', 'Carbon kap', 250),
      it('sponsor', 'Team-livery', 300),
    ],
  },
  liveryKleur: {
    naam: 'Liverykleur',
    items: [
      it('wit', 'Wit', 0, '#f4f4f2'),
      it('zwart', 'Zwart', 50, '#16171b'),
      it('oranje', 'Oranje', 50, '#ff6600'),
      it('goud', 'Goud', 75, '#d6a52e'),
      it('blauw', 'Blauw', 50, '#1d4ed8'),
      it('rood', 'Rood', 50, '#d61f26'),
    ],
  },
  stickerPlek: {
    naam: 'Waar komt de sticker?',
    items: [
      it('motorkap', 'Motorkap', 0),
      it('deuren', 'Zijkant (deuren)', 0),
      it('flanken', 'Zijkant, over de hele lengte', 0),
      it('dak', 'Dak', 0),
      it('achterklep', 'Achterklep', 0),
      it('kapendeuren', 'Motorkap + deuren', 40),
    ],
  },
  sticker: { naam: 'Sticker', items: [it('geen', 'Geen sticker', 0), ...STICKERS] },
  stickerMaat: {
    naam: 'Maat',
    standard: 'middel',
    items: [
      it('klein', 'Klein', 0),
      it('middel', 'Middel', 0),
      it('groot', 'Groot', 0),
      it('xl', 'XL', 30),
    ],
  },
  stickerKleur: { naam: 'Stickerkleur', items: STICKER_KLEUREN },
  stickerKleur2: {
    naam: 'Tweede kleur',
    items: [it('geen', 'Geen (één kleur)', 0), ...STICKER_KLEUREN],
  },
  stickerAfwerking: {
    naam: 'Afwerking',
    items: [
      it('glans', 'Glans', 0),
      it('mat', 'Mat', 30),
      it('metallic', 'Metallic', 60),
      it('chroom', 'Chroom', 150),
      it('holo', 'Holografisch', 200),
      it('carbon', 'Carbon', 120),
      it('neon', 'Neon (licht op)', 180),
    ],
  },
  stance: {
    naam: 'Stance',
    items: [
      it('standaard', 'Standaard', 0),
      it('verlaagd', 'Verlaagd', 150),
      it('stance', 'Stance (camber)', 250),
    ],
  },
  band: {
    naam: 'Bandenletters',
    items: [
      it('standaard', 'Standaard', 0),
      it('wit', 'Wit', 75, '#f2f2f2'),
      it('geel', 'Geel', 75, '#f5c518'),
      it('rood', 'Rood', 75, '#d61f26'),
      it('zwart', 'Geen', 50, '#141416'),
    ],
  },
  velg: {
    naam: 'Velgen',
    items: [
      it('standaard', 'Standaard', 0),
      it('meerspaaks', 'Meerspaaks', 200),
      it('turbine', 'Turbine', 200),
      it('monoblok', 'Monoblok', 250),
      it('diepbed', 'Diepbed', 300),
      it('mesh', 'Kruisspaak', 350),
      it('centerlock', 'Centerlock race', 400),
      it('aero', 'Aero-schijf', 300),
    ],
  },
  velgMaat: {
    naam: 'Velgmaat',
    items: [
      it('standaard', 'Fabriek', 0),
      it('19', '19 inch', 50),
      it('20', '20 inch', 100),
      it('21', '21 inch', 150),
      it('22', '22 inch', 200),
    ],
  },
  velgAfwerking: {
    naam: 'Afwerking',
    items: [
      it('glans', 'Hoogglans', 0),
      it('satijn', 'Satijn', 100),
      it('mat', 'Mat', 100),
      it('gepolijst', 'Gepolijst', 200),
      it('diamant', 'Diamond-cut', 300),
      it('chroom', 'Chroom', 450),
    ],
  },
  voorbumper: {
    naam: 'Voorbumper',
    items: [
      it('standaard', 'Fabriek', 0),
      it('lip', 'Carbon lip', 150),
      it('splitter', 'Splitter + canards', 300),
      it('aero', 'Aero-bumper', 450),
    ],
  },
  kitKleur: {
    naam: 'Kleur bodykit',
    items: [
      it('carbon', 'Carbon', 0),
      it('lak', 'In lakkleur', 60),
      it('zwart', 'Glanszwart', 60, '#0d0e11'),
      it('wit', 'Wit', 60, '#f2f3f5'),
      it('rood', 'Rood', 80, '#d61f26'),
      it('oranje', 'Mervald-oranje', 80, '#ff6a10'),
      it('geel', 'Geel', 80, '#ffc61a'),
      it('blauw', 'Blauw', 80, '#1f5bff'),
      it('groen', 'Gifgroen', 80, '#22c55e'),
      it('goud', 'Goud', 150, '#d6a52e'),
      it('chroom', 'Chroom', 250),
    ],
  },
  sideskirts: {
    naam: 'Sideskirts',
    items: [
      it('standaard', 'Fabriek', 0),
      it('lak', 'In lakkleur', 120),
      it('carbon', 'Carbon', 200),
      it('aero', 'Aero met vinnen', 300),
    ],
  },
  spoiler: {
    naam: 'Spoiler',
    items: [
      it('standaard', 'Fabriek', 0),
      it('eend', 'Eendenstaart', 150),
      it('gt', 'GT-vleugel', 350),
      it('zwanenhals', 'Zwanenhals', 450),
    ],
  },
  uitlaat: {
    naam: 'Uitlaten',
    items: [
      it('standaard', 'Fabriek', 0),
      it('chroom', 'Dubbel chroom', 100),
      it('titanium', 'Titanium (blauw)', 250),
      it('quad', 'Quad', 200),
      it('centraal', 'Centraal race', 300),
    ],
  },
  ramen: {
    naam: 'Ramen',
    items: [
      it('standaard', 'Helder', 0),
      it('licht', 'Licht getint', 60),
      it('donker', 'Donker getint', 120),
      it('limo', 'Limo (zwart)', 180),
    ],
  },
  vering: {
    naam: 'Vering',
    items: [
      it('standaard', 'Fabriek', 0),
      it('sport', 'Sport (-3 cm)', 120),
      it('race', 'Race (-6 cm)', 220),
      it('luchtvering', 'Luchtvering (-9 cm)', 400),
    ],
  },
  remschijf: {
    naam: 'Remschijven',
    items: [
      it('standaard', 'Staal', 0),
      it('geboord', 'Geboord', 100),
      it('gesleufd', 'Gesleufd', 150),
      it('keramisch', 'Carbon-keramisch', 350),
    ],
  },
  velgKleur: {
    naam: 'Velgkleur',
    items: [
      it('standaard', 'Standaard', 0),
      it('zilver', 'Zilver', 50, '#cfd3da'),
      it('zwart', 'Satijnzwart', 100, '#26282e'),
      it('goud', 'Goud', 150, '#d6a52e'),
      it('brons', 'Brons', 150, '#9a6a3a'),
      it('oranje', 'Mervald-oranje', 150, '#ff6600'),
    ],
  },
  remklauw: {
    naam: 'Remklauwen',
    items: [
      it('grijs', 'Grijs', 0, '#55595f'),
      it('rood', 'Rood', 75, '#d61f26'),
      it('geel', 'Geel', 75, '#f5c518'),
      it('blauw', 'Blauw', 75, '#1e63d6'),
      it('oranje', 'Oranje', 75, '#ff6600'),
      it('groen', 'Groen', 75, '#19a35b'),
    ],
  },
  kenteken: {
    naam: 'Kenteken',
    items: [
      {
        id: 'standaard',
        get naam() {
          return brandPlate();
        },
        prijs: 0,
      },
      it('eigen', 'Eigen tekst', 250),
    ],
  },
  gloed: {
    naam: 'Nachtgloed',
    items: [
      it('lak', 'Zoals de lak', 0),
      it('ijs', 'IJsblauw', 100, '#4cc9ff'),
      it('magenta', 'Magenta', 100, '#ff3dc8'),
      it('gifgroen', 'Gifgroen', 100, '#39ff6a'),
      it('paars', 'Paars', 100, '#9b5cff'),
      it('goud', 'Goud', 100, '#ffc23d'),
    ],
  },
  vlam: {
    naam: 'Boostvlam',
    items: [
      it('oranje', 'Oranje', 0, '#ff8a2a'),
      it('blauw', 'Blauw', 150, '#3aa0ff'),
      it('paars', 'Paars', 150, '#b05cff'),
      it('groen', 'Groen', 150, '#3dff8a'),
      it('wit', 'Wit-heet', 150, '#f2f6ff'),
    ],
  },
};

/**
 * Rewards, by the key under which they are owned. They show in a list only for who owns them, so
 * nobody can buy one.
 */
export const GK_EXCL: Readonly<Record<string, CosmeticItem>> = {
  'vlam:uitdager': {
    id: 'uitdager',
    naam: 'Uitdager-rood',
    prijs: 1,
    kleur: '#ff2414',
    excl: true,
  },
  'velgKleur:vuur': { id: 'vuur', naam: 'Vuurvelgen', prijs: 1, kleur: '#ff4a12', excl: true },
  'kenteken:k868': { id: 'k868', naam: '868', prijs: 1, excl: true },
  'gloed:hel': { id: 'hel', naam: 'Hellevuur', prijs: 1, kleur: '#ff1a00', excl: true },
};
