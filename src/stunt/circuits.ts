/** The stunt tracks as entries of the circuit list, in the order in which they open. */
import type { CircuitDef } from '../track/model/types';
import { s3MedRef, s3Par } from './reference';
import { s3Def } from './tracks';

/** What the menus tell of a track; its name comes with the track itself. */
interface Card {
  /**
   * Sentences for the player, in Dutch like the other texts here. The card is spread into the
   * circuit entry as it stands, so this name and the three below must match fields of CircuitDef.
   */
  kort: string;
  /**
   * Written by hand, not derived from the track's blocks: whoever changes a track has to keep it
   * in step.
   */
  label: string;
  /** light theme */
  theme: string;
  /** line of the card before the track is built */
  kleur: string;
}

/**
 * Each key is the id by which the track is looked up. The order written here is the order of the
 * list, because Object.entries keeps insertion order for such keys; bare numbers as keys would be
 * sorted by value instead.
 */
const CARDS: Readonly<Record<string, Card>> = {
  'stunt-1': {
    kort: 'Je eerste looping, kurkentrekker en wallride, en een schans om af te sluiten. Zonder muren val je zo van de baan.',
    label: 'STUNT · LOOPING · KURK',
    theme: 'dag',
    kleur: '#22d3ee',
  },
  'stunt-2': {
    kort: 'Twee loopings achter elkaar, hoepels vol turbo en een bocht die als een muur omhoog staat.',
    label: 'STUNT · DUBBELE LOOPING',
    theme: 'avond',
    kleur: '#facc15',
  },
  'stunt-3': {
    kort: 'Spiegelglad ijs voor de bochten, de ene kurkentrekker na de andere en een smalle brug. Rem op tijd!',
    label: 'STUNT · IJS · KURKENTREKKERS',
    theme: 'ijs',
    kleur: '#93c5fd',
  },
  'stunt-4': {
    kort: 'Steil omhoog, recht naar beneden en dan de hoogste loopings in. Je maag komt later aan.',
    label: 'STUNT · DUIKVLUCHT · LOOPING',
    theme: 'dag',
    kleur: '#f43f5e',
  },
  'stunt-5': {
    kort: 'Elke schans heeft een tweede achter zich. Land recht, anders haal je de volgende niet.',
    label: 'STUNT · DUBBELE SCHANS',
    theme: 'zand',
    kleur: '#f59e0b',
  },
  'stunt-6': {
    kort: 'Een knoop van asfalt: de weg duikt telkens onder zichzelf door. Weet jij nog waar je bent?',
    label: 'STUNT · KNOOP · KRAPPE BOCHTEN',
    theme: 'avond',
    kleur: '#a855f7',
  },
  'stunt-7': {
    kort: 'Tientallen meters boven de grond over smalle bruggen zonder randen. Niet naar beneden kijken.',
    label: 'STUNT · HOOG · GEEN RANDEN',
    theme: 'dag',
    kleur: '#38bdf8',
  },
  'stunt-8': {
    kort: 'Water, ijs, modder en plastic, en vakken die je motor of je stuur uitzetten. Alles kan gebeuren.',
    label: 'STUNT · ELKE ONDERGROND',
    theme: 'nacht',
    kleur: '#84cc16',
  },
  'stunt-9': {
    kort: 'Turbo na turbo over brede wegen, met de verste sprongen van allemaal. Hier telt alleen snelheid.',
    label: 'STUNT · TURBO · TOPSNELHEID',
    theme: 'zand',
    kleur: '#facc15',
  },
  'stunt-10': {
    kort: 'Alles wat je geleerd hebt op één baan: dubbele schansen, smalle bruggen en kurkentrekkers zonder eind.',
    label: 'STUNT · ALLES DOOR ELKAAR',
    theme: 'avond',
    kleur: '#ef4444',
  },
};

/** Without the tracks that the page's address switches off. */
export const stuntCircuits = (): CircuitDef[] =>
  Object.entries(CARDS).flatMap(([id, card]) => {
    // Looked up anew on each call, with just the id and kind, since the full entry is only made
    // below.
    const track = s3Def({ id, soort: 'stunt' });
    // flatMap drops an empty array, so a missing track leaves no hole and the others keep their
    // order.
    if (!track) return [];
    // A bare object counts as one entry for flatMap. Fields after the spread win over a card's
    // field of the same name; id and naam, before it, would lose.
    return {
      id,
      naam: track.naam,
      ...card,
      soort: 'stunt',
      laps: 2,
      parSeconds: s3Par(track),
      refRonde: s3MedRef(track),
    };
  });
