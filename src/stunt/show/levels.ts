/** What the party around each stunt track has, here and in the stadium: its animals and its showpiece. */
import { layerOn } from '../../core/base/address';
import { ownValue } from '../../core/base/storage';
import { fitHeight, modelExists } from '../../world/models/merged';
import type { SHOWPIECES } from './showpieces';

interface Level {
  animals: readonly string[];
  showpiece?: keyof typeof SHOWPIECES;
  /** inflated animals in the air over the stadium */
  balloons?: number;
}

const GK195_LEVEL: Readonly<Record<string, Level>> = {
  'stunt-1': { animals: ['Lamb', 'Fawn', 'Fox', 'RedPanda'] },
  'stunt-2': { animals: ['Raccoon', 'RedPanda', 'Capybara', 'Fox'], showpiece: 'neon' },
  'stunt-3': { animals: ['PolarBear', 'Wolf', 'Fox'], showpiece: 'crystals' },
  'stunt-4': { animals: ['Giraffe', 'Elephant', 'Axolotl', 'Fawn'] },
  'stunt-5': { animals: ['Lion', 'Elephant', 'Capybara'], showpiece: 'pyramids' },
  'stunt-6': { animals: ['Axolotl', 'Raccoon', 'Wolf', 'RedPanda'], showpiece: 'neon' },
  'stunt-7': {
    animals: ['Fox', 'RedPanda', 'Lamb', 'Axolotl'],
    showpiece: 'islands',
    balloons: 18,
  },
  'stunt-8': { animals: ['Raccoon', 'Lion', 'Wolf', 'Axolotl'] },
  'stunt-9': { animals: ['Lion', 'Giraffe', 'Elephant'], showpiece: 'cacti' },
  'stunt-10': { animals: ['Wolf', 'Lion'], showpiece: 'hell' },
};

/** Where a track has no row of its own. */
const BY_LIGHT: Readonly<Record<string, readonly string[]>> = {
  dag: ['Fox', 'RedPanda', 'Lamb', 'Fawn', 'Raccoon', 'Axolotl', 'Capybara', 'Giraffe'],
  avond: ['Fox', 'RedPanda', 'Axolotl', 'Capybara', 'Raccoon', 'Lion', 'Elephant'],
  zand: ['Lion', 'Elephant', 'Giraffe', 'Capybara', 'Fox'],
  ijs: ['PolarBear', 'Wolf', 'Fox', 'Lamb', 'Fawn'],
  nacht: ['Axolotl', 'Fox', 'RedPanda', 'Wolf', 'Lion', 'Raccoon', 'Elephant'],
};

/** The party of a track in its light; its animals are the models that exist. */
export function partyOf(id: string, thema: string): Level {
  const level = (layerOn('v195') ? ownValue(GK195_LEVEL, id) : undefined) ?? {
    animals: ownValue(BY_LIGHT, thema) ?? BY_LIGHT.dag,
  };
  const animals = level.animals.map((name) => `d_${name}_staan`).filter(modelExists);
  return { ...level, animals };
}

/** Half the length of animals that are longer than high (m). */
const LONGEST = 22;

/** How high an animal may be, and the radius of the ground it needs then (m). */
export function animalSize(key: string, tall: number): { high: number; radius: number } {
  const long = Math.hypot(...fitHeight(key, 1).half);
  const high = Math.min(tall, LONGEST / long);
  return { high, radius: high * long };
}
