/** The ten tracks of the stadium as entries of the circuit list, in the order in which they open. */

import { gkT } from '../core/base/text';
import data from '../data/stadium.json';
import { pointsOf } from '../track/model/points';
import type { CircuitDef } from '../track/model/types';
import type { StuntElement } from './shapes/elements';

/**
 * One track as the JSON file holds it, before it is fit for a circuit entry. Only `bochten` goes
 * on as it is: `punten` passes through `pointsOf` and `stunt` through `isElement` in
 * `stadiumCircuits`.
 */
interface Laid {
  bochten: number;
  /**
   * A plain row of numbers, which `pointsOf` turns into the points that a `CircuitDef` carries.
   */
  punten: number[];
  /**
   * Left `unknown`, so that the inferred type of the JSON fits whatever fields its elements have;
   * `isElement` narrows them afterwards.
   */
  stunt: unknown[];
}

/** assets/stadium-tracks.mjs lays them. */
const LINES: Readonly<Record<string, Laid>> = data;

/** In Dutch, English, German and Spanish, or a text that the game knows already. */
type CardText = readonly [string] | readonly [string, string, string, string];

/**
 * The three picked fields have the names and types of `CircuitDef`, so a spread carries them over
 * untouched. The two texts are declared here instead, because a card holds them in several
 * languages and the circuit holds one string.
 */
interface Card extends Pick<CircuitDef, 'naam' | 'theme' | 'kleur'> {
  /**
   * One text or all four: the tuple type refuses a card with two or three, so a translation can't
   * be forgotten halfway. The order is fixed, as `shown` hands them on by position.
   */
  kort: CardText;
  label: CardText;
  /**
   * In seconds. It goes along into the circuit entry with the spread, and `parSeconds` is worked
   * out from it: 30.09 × 1.05 is 31.5945, which rounds to 31.6.
   */
  refRonde: number;
}

/** The guide time of the menus is so much longer than that lap. */
const GUIDE = 1.05;

/**
 * What the menus tell of a track, and the lap that its medals and opponents go by (s): from
 * the fourth on the best one of dev/players/stadiumdriver.ts.
 */
const CARDS: Readonly<Record<string, Card>> = {
  'stunt-1': {
    naam: 'Startschans',
    kort: [
      'Je eerste looping, kurkentrekker en wallride, en een schans om af te sluiten. Zonder muren val je zo van de baan.',
    ],
    label: ['STUNT · LOOPING · KURK'],
    theme: 'dag',
    kleur: '#22d3ee',
    refRonde: 30.09,
  },
  'stunt-2': {
    naam: 'Turboboulevard',
    kort: [
      'Twee loopings achter elkaar, een blokkenslalom op topsnelheid en wallrides in de bochten.',
      'Two loops in a row, a slalom round blocks at top speed and wall rides in the bends.',
      'Zwei Loopings hintereinander, ein Slalom um Blöcke bei Höchsttempo und Wallrides in den Kurven.',
      'Dos loopings seguidos, un eslalon entre bloques a toda velocidad y wallrides en las curvas.',
    ],
    label: ['STUNT · DUBBELE LOOPING'],
    theme: 'avond',
    kleur: '#facc15',
    refRonde: 41.54,
  },
  'stunt-3': {
    naam: 'IJspaleis',
    kort: [
      'Spiegelglad ijs in de bochten, een kurkentrekker en geen muur die je tegenhoudt. Rem op tijd!',
      'Ice like a mirror in the bends, a corkscrew and no wall to hold you back. Brake in time!',
      'Spiegelglattes Eis in den Kurven, ein Korkenzieher und keine Mauer, die dich aufhält. Brems rechtzeitig!',
      'Hielo como un espejo en las curvas, un sacacorchos y ningún muro que te frene. ¡Frena a tiempo!',
    ],
    label: [
      'STUNT · IJS · GEEN MUREN',
      'STUNT · ICE · NO WALLS',
      'STUNT · EIS · KEINE MAUERN',
      'STUNT · HIELO · SIN MUROS',
    ],
    theme: 'ijs',
    kleur: '#93c5fd',
    refRonde: 43.12,
  },
  'stunt-4': {
    naam: 'Achtbaan',
    kort: [
      'Steil omhoog, recht naar beneden en dan de hoogste loopings in. Je maag komt later aan.',
    ],
    label: ['STUNT · DUIKVLUCHT · LOOPING'],
    theme: 'dag',
    kleur: '#f43f5e',
    refRonde: 45.48,
  },
  'stunt-5': {
    naam: 'Dubbele Sprong',
    kort: [
      'Twee schansen achter elkaar, en dat twee keer. Land recht, dan pak je de volgende met volle vaart.',
      'Two ramps in a row, and that twice. Land straight and you take the next one at full speed.',
      'Zwei Schanzen hintereinander, und das zweimal. Lande gerade, dann nimmst du die nächste mit vollem Tempo.',
      'Dos rampas seguidas, y dos veces. Aterriza recto y tomarás la siguiente a toda velocidad.',
    ],
    label: ['STUNT · DUBBELE SCHANS'],
    theme: 'zand',
    kleur: '#f59e0b',
    refRonde: 33.5,
  },
  'stunt-6': {
    naam: 'Spaghetti',
    kort: [
      'Een sliert van krappe bochten om het meer heen. Elke wallride gooit je de volgende kant op.',
      'A strand of tight bends around the lake. Every wall ride throws you the other way.',
      'Eine Schlange enger Kurven um den See. Jeder Wallride wirft dich auf die andere Seite.',
      'Una maraña de curvas cerradas alrededor del lago. Cada wallride te lanza al otro lado.',
    ],
    label: [
      'STUNT · KRAPPE BOCHTEN',
      'STUNT · TIGHT BENDS',
      'STUNT · ENGE KURVEN',
      'STUNT · CURVAS CERRADAS',
    ],
    theme: 'avond',
    kleur: '#a855f7',
    refRonde: 52.13,
  },
  'stunt-7': {
    naam: 'Hemelweg',
    kort: [
      'Tot boven de tribunes omhoog, met een schans en een kurkentrekker tussen de wolken. Niet naar beneden kijken.',
      "Up above the stands, with a ramp and a corkscrew among the clouds. Don't look down.",
      'Hinauf bis über die Tribünen, mit Schanze und Korkenzieher zwischen den Wolken. Nicht nach unten schauen.',
      'Sube por encima de las gradas, con una rampa y un sacacorchos entre las nubes. No mires abajo.',
    ],
    label: ['STUNT · HOOG', 'STUNT · HIGH', 'STUNT · HOCH', 'STUNT · ALTURA'],
    theme: 'dag',
    kleur: '#38bdf8',
    refRonde: 48,
  },
  'stunt-8': {
    naam: 'Chaos',
    kort: [
      'Hamers, schuivende muren, ijs, en vakken die je motor of je stuur uitzetten. Alles kan gebeuren.',
      'Hammers, sliding walls, ice, and pads that switch off your engine or your steering. Anything can happen.',
      'Hämmer, Schiebewände, Eis und Felder, die Motor oder Lenkung ausschalten. Alles kann passieren.',
      'Martillos, muros móviles, hielo y zonas que apagan el motor o la dirección. Puede pasar de todo.',
    ],
    label: [
      'STUNT · HAMERS · ELK VAK',
      'STUNT · HAMMERS · EVERY PAD',
      'STUNT · HÄMMER · JEDES FELD',
      'STUNT · MARTILLOS · TODAS LAS ZONAS',
    ],
    theme: 'nacht',
    kleur: '#84cc16',
    refRonde: 55.8,
  },
  'stunt-9': {
    naam: 'Superturbo',
    kort: [
      'Turbo na turbo op lange rechte stukken, met de verste sprongen van allemaal. Hier telt alleen snelheid.',
      'Turbo after turbo on long straights, with the longest jumps of all. Only speed counts here.',
      'Turbo um Turbo auf langen Geraden, mit den weitesten Sprüngen von allen. Hier zählt nur Tempo.',
      'Turbo tras turbo en largas rectas, con los saltos más largos. Aquí solo cuenta la velocidad.',
    ],
    label: ['STUNT · TURBO · TOPSNELHEID'],
    theme: 'zand',
    kleur: '#facc15',
    refRonde: 46.71,
  },
  'stunt-10': {
    naam: 'Meesterproef',
    kort: [
      'Alles wat je geleerd hebt op één baan: loopings, schansen, ijs, hamers en twee kurkentrekkers.',
      "Everything you've learned on one track: loops, ramps, ice, hammers and two corkscrews.",
      'Alles, was du gelernt hast, auf einer Strecke: Loopings, Schanzen, Eis, Hämmer und zwei Korkenzieher.',
      'Todo lo aprendido en un circuito: loopings, rampas, hielo, martillos y dos sacacorchos.',
    ],
    label: ['STUNT · ALLES DOOR ELKAAR'],
    theme: 'avond',
    kleur: '#ef4444',
    refRonde: 68.14,
  },
};

/**
 * A card with a single text reaches `gkT` with three empty strings beside it. The choice of
 * language is made in this call, so a result that is kept doesn't follow a later change.
 */
const shown = ([nl, en = '', de = '', es = '']: CardText): string => gkT(nl, en, de, es);

/**
 * `typeof null` is 'object' too, hence the second test. Nothing else is looked at: neither the
 * kind of an element nor its fields, so whatever object stands in the JSON goes on as a
 * `StuntElement`.
 */
const isElement = (e: unknown): e is StuntElement => typeof e === 'object' && e !== null;

/**
 * Builds a new list with new entries at each call. The order is that in which the cards are
 * written: keys such as 'stunt-10' are no plain integers, which JavaScript would put first and
 * sort by number. The `soort` given here is what `fits` of `STADIUM_RACE` compares, so the two
 * must change together.
 */
export const stadiumCircuits = (): CircuitDef[] =>
  Object.entries(CARDS).map(([id, { kort, label, ...card }]) => {
    // Each card needs a track under the same key in the JSON. The `Record<string, Laid>` type
    // doesn't guard this: without one, taking `undefined` apart throws and no list comes back at
    // all. A track without a card is simply left out.
    const { bochten, punten, stunt } = LINES[id];
    return {
      id,
      ...card,
      // Read anew each time: the player may change the language.
      get kort() {
        // This `kort` is the tuple taken from the card above, not the property itself, so the
        // getter doesn't call itself.
        return shown(kort);
      },
      // Copying an entry with a spread or `Object.assign` reads the getters once and leaves plain
      // strings, fixed in the language of that moment. Pass the entry itself on where the text
      // must follow the player's choice.
      get label() {
        return shown(label);
      },
      soort: 'stadion',
      boek: `stadion-${id}`,
      laps: 3,
      parSeconds: Math.round(card.refRonde * GUIDE * 10) / 10,
      bochten,
      punten: pointsOf(punten),
      stunt: stunt.filter(isElement),
    };
  });
