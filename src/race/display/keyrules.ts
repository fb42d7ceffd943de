import { __t, gkT } from '../../core/text';
import type { RaceState } from '../model/types';

/** What one drives with on a keyboard: a row of the start card and a word of the hint line. */
export interface Toetsregel {
  naam: () => string;
  kleur: string;
  /** caps; keys of the same meaning stand in groups with "or" in between */
  toetsen: string[][];
  /** shown beside the keys on the start card */
  noot?: (race: RaceState) => string;
}

const woord = (nl: string, en: string, de: string, es: string) => (): string => gkT(nl, en, de, es);

/** In the order in which they are read. Features with keys of their own enter their row here. */
export const TOETSREGELS: Toetsregel[] = [
  {
    naam: woord('gas', 'throttle', 'Gas', 'acelerar'),
    kleur: '#4ade80',
    toetsen: [['↑'], ['W']],
  },
  {
    naam: woord('rem', 'brake', 'Bremse', 'frenar'),
    kleur: '#ff5a4d',
    toetsen: [['Shift'], ['↓']],
  },
  {
    naam: woord('sturen', 'steer', 'lenken', 'girar'),
    kleur: '#f6e7dd',
    toetsen: [
      ['←', '→'],
      ['A', 'D'],
    ],
  },
  {
    naam: woord('boost', 'boost', 'Boost', 'turbo'),
    kleur: '#38bdf8',
    toetsen: [['Z']],
    noot: (race) => `max ${race.boost.aantal}${__t(', laadt zich weer op')}`,
  },
  {
    naam: woord('camera', 'camera', 'Kamera', 'cámara'),
    kleur: '#b8a7a2',
    toetsen: [['C']],
    noot: () => __t('cockpit of achter'),
  },
  {
    naam: woord('pauze', 'pause', 'Pause', 'pausa'),
    kleur: '#b8a7a2',
    toetsen: [['Esc']],
  },
];
