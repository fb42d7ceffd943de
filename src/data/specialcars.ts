import { gkT } from '../core/text';

/** A car that has to be bought. The texts are Dutch source texts, translated when shown. */
export interface SpecialCar {
  naam: string;
  /** tokens */
  prijs: number;
  /** short tag in capitals */
  label: string;
  /** the interior that the cockpit camera shows */
  cockpit: 'hyper' | 'gt' | 'rally';
  /** how much higher interior and eye sit (m) */
  cockpitY?: number;
  /** one or two sentences */
  kort: string;
}

export const VOERTUIGEN: Record<string, SpecialCar> = {
  hyper: {
    naam: 'Hyper',
    prijs: 8500,
    label: 'SUPERCAR',
    cockpit: 'hyper',
    kort: 'Middenmotor-supercar uit de Mervald-garage. Rijdt precies als de GT.',
  },
  vulcano: {
    naam: 'Vulcano',
    prijs: 10000,
    label: 'V12 SUPERCAR',
    cockpit: 'gt',
    kort: 'Italiaanse V12-supercar: een vlijmscherpe wig met de motor achter je rug. Rijdt precies als de GT.',
  },
  furia: {
    naam: 'Furia',
    prijs: 12500,
    label: 'HYPERCAR',
    cockpit: 'hyper',
    kort: 'Vlijmscherpe wig met V10-gebrul en Y-lampen. Rijdt precies als de GT.',
  },
  elektra: {
    naam: 'Elektra',
    prijs: 9500,
    label: 'ELEKTRISCH',
    cockpit: 'hyper',
    kort: 'Futuristische stroomracer vol licht. Rijdt precies als de GT.',
  },
  retro: {
    naam: 'Retro 66',
    prijs: 7500,
    label: 'KLASSIEKER',
    cockpit: 'gt',
    kort: 'Langeafstandsracer uit de jaren zestig. Rijdt precies als de GT.',
  },
  divez: {
    naam: 'Divez',
    prijs: 7000,
    label: 'MONSTERTRUCK',
    cockpit: 'rally',
    cockpitY: 1.05,
    kort: 'Monstertruck op reuzenwielen. Rijdt precies als de GT.',
  },
  audax: {
    naam: 'Vortex Tourer',
    prijs: 11000,
    label: 'SUPERWAGON',
    cockpit: 'gt',
    kort: 'Brede super-stationwagen met enorme wielkasten en een twin-turbo V8. Rijdt precies als de GT.',
  },
  bavaro: {
    naam: 'Corsair Strike',
    prijs: 10000,
    label: 'SPORTSEDAN',
    cockpit: 'gt',
    kort: 'Vierdeurs sportsedan met een brede grille, scherpe koplampen en vier uitlaten. Rijdt precies als de GT.',
  },
  brute: {
    naam: 'Goliath 6x6',
    prijs: 15000,
    label: '6X6 OFFROAD',
    cockpit: 'rally',
    cockpitY: 0.8,
    kort: 'Hoekige terreinwagen op zes wielen met laadbak, lichtbalk en snorkel. Rijdt precies als de GT.',
  },
  skyrunner: {
    naam: 'Kaze Runner RZ',
    prijs: 9500,
    label: 'JDM-LEGENDE',
    cockpit: 'gt',
    kort: 'Japanse coupé met vier ronde achterlichten en een hoge vleugel. Rijdt precies als de GT.',
  },
  trail: {
    naam: 'Trailmaster TX-4',
    prijs: 9000,
    label: '4X4 TERREIN',
    cockpit: 'rally',
    cockpitY: 0.55,
    kort: 'Hoekige tweedeurs terreinwagen met ronde koplampen en een reservewiel achterop. Rijdt precies als de GT.',
  },
  stallion: {
    naam: 'Stallion Thunder V8',
    prijs: 10000,
    label: 'MUSCLE CAR',
    cockpit: 'gt',
    kort: 'Amerikaanse muscle-sedan met een lange motorkap, een brede, lage neus en een dikke V8. Rijdt precies als de GT.',
  },
  volks: {
    naam: 'Rapido Turbo',
    prijs: 7500,
    label: 'HOT HATCH',
    cockpit: 'gt',
    kort: 'Compacte, felle hatchback met honingraatgrille en dakspoiler. Rijdt precies als de GT.',
  },
  tokai: {
    naam: 'Tokai Hachi',
    prijs: 8000,
    label: '80S DRIFT',
    cockpit: 'gt',
    kort: 'Hoekige jaren-tachtig coupé met klapkoplampen en een zwarte onderkant. Gemaakt om te driften. Rijdt precies als de GT.',
  },
  devavi: {
    naam: 'Grimmox 868',
    prijs: 25000,
    get label() {
      return gkT('DUIVELSAUTO', 'GRIMMOX CAR', 'TEUFELSAUTO', 'COCHE DEL DEVAVI');
    },
    cockpit: 'hyper',
    get kort() {
      return gkT(
        'Rechtstreeks uit de hel: 1000 pk en als enige de motorstap Hel.',
        'Straight out of hell: 1000 hp and the only car with the Hell engine stage.',
        'Direkt aus der Hölle: 1000 PS und als einziger die Motorstufe Hölle.',
        'Directo del infierno: 1000 CV y el único con la etapa de motor Infierno.',
      );
    },
  },
};

/** Stars a car asks for while the career holds things back. They don't follow the prices. */
export const AUTO_STER: Record<string, number> = {
  gt: 0,
  rally: 4,
  formule: 8,
  hyper: 25,
  vulcano: 30,
  furia: 35,
  elektra: 28,
  retro: 22,
  divez: 20,
  audax: 32,
  bavaro: 30,
  brute: 40,
  skyrunner: 28,
  trail: 26,
  stallion: 30,
  volks: 22,
  tokai: 24,
  devavi: 40,
};
