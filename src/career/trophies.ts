/** Twenty trophies for what one does in the long run. */
import { ownValue } from '../core/base/storage';
import { __t, gkT } from '../core/base/text';
import { geefBonus } from './bonus';
import { C, vandaag } from './career';
import { statWaarde } from './stats';
import { tnT } from './texts';

/**
 * One row of the trophy table. Progress isn't kept here: trofeeInfo works it out from the career
 * each time.
 */
interface Trophy {
  id: string;
  icoon: string;
  /**
   * A function, so that the text is looked up when it is shown and follows the language of that
   * moment.
   */
  naam: () => string;
  wat: () => string;
  /** the figure that it goes by, and how much of it */
  stat: string;
  /**
   * Reaching this figure exactly is enough; it also caps the progress shown.
   */
  doel: number;
  tok: number;
}

/**
 * Puts off the translation. TROFEEEN is built once on loading, so calling __t there directly would
 * fix each text in the language of that moment.
 */
const t = (tekst: string) => (): string => __t(tekst);
/**
 * The rating is added after translation, so one text serves 400, 600 and 800. The space at the end
 * belongs to the text that tnT looks up.
 */
const rated = (pp: number) => (): string => `${tnT('Bouw een auto op tot ')}${pp} PP`;

/**
 * Each id is also the key in the career's trofee and trofeeGemeld, so a changed id makes a
 * collected trophy claimable again. The number in an id is no threshold: pk300 asks for a rating
 * of 400.
 */
export const TROFEEEN: readonly Trophy[] = [
  {
    id: 'eerste',
    icoon: '🚦',
    naam: t('Eerste start'),
    wat: t('Rijd je eerste race'),
    stat: 'races',
    doel: 1,
    tok: 25,
  },
  {
    id: 'win1',
    icoon: '🥇',
    naam: t('Winnaar'),
    wat: t('Win een race'),
    stat: 'wins',
    doel: 1,
    tok: 50,
  },
  {
    id: 'win10',
    icoon: '🏆',
    naam: t('Kampioen'),
    wat: t('Win 10 races'),
    stat: 'wins',
    doel: 10,
    tok: 200,
  },
  {
    id: 'win50',
    icoon: '👑',
    naam: t('Onverslaanbaar'),
    wat: t('Win 50 races'),
    stat: 'wins',
    doel: 50,
    tok: 750,
  },
  {
    id: 'races50',
    icoon: '🛞',
    naam: t('Kilometervreter'),
    wat: t('Rijd 50 races'),
    stat: 'races',
    doel: 50,
    tok: 300,
  },
  {
    id: 'drift',
    icoon: '💨',
    naam: t('Driftkoning'),
    wat: t('Maak 100 drifts'),
    stat: 'drifts',
    doel: 100,
    tok: 150,
  },
  {
    id: 'munt',
    icoon: '🪙',
    naam: t('Muntenjager'),
    wat: t('Pak 500 munten van de baan'),
    stat: 'munten',
    doel: 500,
    tok: 150,
  },
  {
    id: 'inhaal',
    icoon: '⏩',
    naam: t('Inhaalmeester'),
    wat: t('Haal 100 keer iemand in'),
    stat: 'inhalen',
    doel: 100,
    tok: 150,
  },
  {
    id: 'loop',
    icoon: '🌀',
    naam: t('Loopingheld'),
    wat: t('Rijd 25 loopings'),
    stat: 'loops',
    doel: 25,
    tok: 200,
  },
  {
    id: 'sprong',
    icoon: '🚀',
    naam: t('Vlieger'),
    wat: t('Maak 50 sprongen'),
    stat: 'sprongen',
    doel: 50,
    tok: 150,
  },
  {
    id: 'pk300',
    icoon: '⚙️',
    naam: t('Opgevoerd'),
    wat: rated(400),
    stat: 'pp',
    doel: 400,
    tok: 100,
  },
  { id: 'pk700', icoon: '🔥', naam: t('Beest'), wat: rated(600), stat: 'pp', doel: 600, tok: 300 },
  {
    id: 'pk1000',
    icoon: '💥',
    naam: () => tnT('Monster'),
    wat: rated(800),
    stat: 'pp',
    doel: 800,
    tok: 1000,
  },
  {
    id: 'ster25',
    icoon: '⭐',
    naam: t('Sterrenjager'),
    wat: t('Verzamel 25 sterren'),
    stat: 'sterren',
    doel: 25,
    tok: 200,
  },
  {
    id: 'ster60',
    icoon: '🌟',
    naam: t('Sterrenregen'),
    wat: t('Verzamel 60 sterren'),
    stat: 'sterren',
    doel: 60,
    tok: 500,
  },
  {
    id: 'goud',
    icoon: '🥇',
    naam: t('Goud!'),
    wat: t('Haal goud op een stuntbaan'),
    stat: 'goud',
    doel: 1,
    tok: 150,
  },
  {
    id: 'mv',
    icoon: '🏁',
    naam: () => gkT('Duivelstijd', 'Grimmox time', 'Teufelszeit', 'Tiempo del diablo'),
    wat: () =>
      gkT(
        'Haal de Duivelstijd op een stuntbaan',
        'Beat the Grimmox time on a stunt track',
        'Schaffe die Teufelszeit auf einer Stuntstrecke',
        'Logra el tiempo del diablo en un circuito de stunts',
      ),
    stat: 'mvtijd',
    doel: 1,
    tok: 300,
  },
  {
    id: 'stuntall',
    icoon: '🎢',
    naam: t('Stuntman'),
    wat: t('Haal brons op alle 10 stuntbanen'),
    stat: 'stuntBrons',
    doel: 10,
    tok: 500,
  },
  {
    id: 'rangpro',
    icoon: '🎖️',
    naam: t('Pro'),
    wat: t('Haal de rang Pro'),
    stat: 'rang',
    doel: 3,
    tok: 300,
  },
  {
    id: 'reeks7',
    icoon: '📅',
    naam: t('Elke dag raak'),
    wat: t('7 dagen op rij gespeeld'),
    stat: 'reeksMax',
    doel: 7,
    tok: 300,
  },
];

export interface TrophyState {
  nu: number;
  /**
   * Reached but not yet collected; false again after the claim.
   */
  klaar: boolean;
  gehaald: boolean;
}

/** How far a trophy is. */
export function trofeeInfo({ id, stat, doel }: Trophy): TrophyState {
  // With a goal of 100, a figure of 130 gives 100 and a figure of 40 stays 40.
  const nu = Math.min(doel, statWaarde(stat));
  // The presence of the key counts, whatever its value. A career without trophies is read as empty
  // and isn't changed.
  const gehaald = ownValue(C().trofee ?? {}, id) !== undefined;
  return { nu, klaar: nu >= doel && !gehaald, gehaald };
}

/**
 * Trophies that newTrophies has already reported still count here until they are claimed.
 */
export const readyTrophies = (): number => TROFEEEN.filter((tr) => trofeeInfo(tr).klaar).length;

export function claimTrofee(id: string): void {
  const trophy = TROFEEEN.find((tr) => tr.id === id);
  // An unknown id, an unreached goal or a second claim ends here, so a trophy pays once.
  if (!trophy || !trofeeInfo(trophy).klaar) return;
  // Entered before the bonus is given, so the trophy no longer counts as ready while geefBonus
  // runs.
  (C().trofee ??= {})[id] = vandaag();
  geefBonus(trophy.tok);
}

/** Trophies that can be collected and that no result told of yet. */
export function newTrophies(): string[] {
  // The career's own record, created when absent, so the marks set below stay in the career.
  const told = (C().trofeeGemeld ??= {});
  const fresh = TROFEEEN.filter((tr) => !ownValue(told, tr.id) && trofeeInfo(tr).klaar);
  // Marks all of them at once: a second call straight after returns an empty list, even if the
  // caller showed only some.
  for (const { id } of fresh) told[id] = true;
  return fresh.map(({ id }) => id);
}
