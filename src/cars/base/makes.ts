import { eigen } from '../../core/storage';
import { gkT } from '../../core/text';

/** A car make. */
export interface Merk {
  /** as it stands on the tail; the same in every language */
  naam: string;
  /** Dutch source text */
  slogan: string;
  /** lettering of each model, by car type */
  model: Readonly<Record<string, string>>;
}

/** The make of every car without one. */
export const EIGEN_MERK = 'mervald';

export const MERKEN: Record<string, Merk> = {
  mervald: {
    naam: 'Mervald',
    slogan: 'Gebouwd om te winnen',
    model: { gt: 'GT', hyper: 'HYPER', formule: 'F-1', rally: 'RALLY' },
  },
  audax: { naam: 'AUDAX', slogan: 'Precisie in elke bocht', model: { audax: 'TOURER' } },
  bavaro: { naam: 'BAVARO', slogan: 'Rijplezier uit de bergen', model: { bavaro: 'M-STRIKE' } },
  mercator: {
    naam: 'MERCATOR',
    slogan: 'Overal thuis, nergens te stoppen',
    model: { brute: 'G-BRUTE 6x6' },
  },
  nisshin: {
    naam: 'NISSHIN',
    slogan: 'Geboren op de bergpas',
    model: { skyrunner: 'SKYRUNNER RZ' },
  },
  vulcano: { naam: 'VULCANO', slogan: 'Vuur onder de motorkap', model: { vulcano: 'V12' } },
  furia: { naam: 'FURIA', slogan: 'Woede in carbon', model: { furia: 'V10' } },
  elektra: { naam: 'ELEKTRA', slogan: 'Stil. Snel. Stroom.', model: { elektra: 'E-GT' } },
  retro: { naam: 'RETRO', slogan: 'Sinds 1966 op kop', model: { retro: '66' } },
  divez: { naam: 'DIVEZ', slogan: 'Groter is beter', model: { divez: 'MONSTER' } },
  trailmaster: { naam: 'TRAILMASTER', slogan: 'Waar de weg ophoudt', model: { trail: 'TX-4' } },
  stallion: {
    naam: 'STALLION',
    slogan: 'Acht cilinders, nul twijfel',
    model: { stallion: 'THUNDER V8' },
  },
  volksrenner: {
    naam: 'VOLKSRENNER',
    slogan: 'Klein, fel en altijd vol gas',
    model: { volks: 'TURBO' },
  },
  tokai: { naam: 'TOKAI', slogan: 'Zijwaarts door de bocht', model: { tokai: 'HACHI' } },
  devavi: {
    naam: 'GRIMMOX',
    get slogan() {
      return gkT(
        'Uit de hel gereden',
        'Driven straight from hell',
        'Direkt aus der Hölle',
        'Directo del infierno',
      );
    },
    model: { devavi: '868' },
  },
};

/** The make of each car type. */
export const TYPE_MERK: Record<string, string> = {
  gt: 'mervald',
  hyper: 'mervald',
  formule: 'mervald',
  rally: 'mervald',
  audax: 'audax',
  bavaro: 'bavaro',
  brute: 'mercator',
  skyrunner: 'nisshin',
  vulcano: 'vulcano',
  furia: 'furia',
  elektra: 'elektra',
  retro: 'retro',
  divez: 'divez',
  trail: 'trailmaster',
  stallion: 'stallion',
  volks: 'volksrenner',
  tokai: 'tokai',
  devavi: 'devavi',
};

export const merkIdVan = (type: string): string => eigen(TYPE_MERK, type) ?? EIGEN_MERK;

export const merkVan = (type: string): Merk => eigen(MERKEN, merkIdVan(type)) ?? MERKEN[EIGEN_MERK];

/** Where the emblems sit: heights of their centres and lengths of their sides (m). */
export interface BadgePlek {
  voor: number;
  /** absent: nothing on the tail, no lettering either */
  achter?: number;
  maatVoor: number;
  maatAchter: number;
}

const plek = (voor: number, achter: number, maatVoor: number, maatAchter: number): BadgePlek => ({
  voor,
  achter,
  maatVoor,
  maatAchter,
});

/** By car type; one without a row is badged as the GT. */
export const BADGE_PLEK: Record<string, BadgePlek> = {
  gt: plek(0.52, 0.7, 0.2, 0.17),
  hyper: plek(0.48, 0.69, 0.2, 0.13),
  vulcano: plek(0.63, 0.68, 0.2, 0.17),
  furia: plek(0.47, 0.76, 0.22, 0.17),
  elektra: plek(0.5, 0.72, 0.2, 0.17),
  retro: plek(0.6, 0.68, 0.2, 0.17),
  audax: plek(0.69, 0.84, 0.2, 0.18),
  bavaro: plek(0.78, 0.82, 0.15, 0.18),
  skyrunner: plek(0.565, 0.84, 0.14, 0.17),
  brute: plek(1.33, 1.2, 0.2, 0.24),
  rally: plek(0.62, 0.84, 0.19, 0.17),
  divez: plek(1.66, 1.62, 0.28, 0.26),
  formule: { voor: 0.42, maatVoor: 0.16, maatAchter: 0 },
  trail: plek(1.08, 1.2, 0.2, 0.18),
  stallion: plek(0.64, 0.95, 0.15, 0.17),
  volks: plek(0.72, 0.9, 0.15, 0.15),
  tokai: plek(0.6, 0.72, 0.14, 0.15),
  devavi: plek(0.47, 0.76, 0.22, 0.17),
};
