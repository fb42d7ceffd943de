/** Takes all progress away, as if the game had never been played here. Settings stay, looks don't. */
import { chain } from '../core/base/chain';
import { guarded } from '../core/base/guard';
import { CAR_COLORS, changeSettings } from '../core/base/settings';
import { store } from '../core/base/storage';
import { eraseCareer } from './career';
import { eraseChallenges } from './challenge';
import { cosKeuze } from './cosmetics';
import { GK154_SLEUTEL } from './firststeps';
import { eraseGems } from './gems';
import { eraseWallet } from './wallet';

/** Everything else that tells of earlier races: times, ghosts, friends, and what the player has read. */
const KEYS: readonly string[] = [
  'mervald-gt-records',
  'gk-vrienden',
  'gk-online-best',
  'gk-open-gezien',
  'gk-niv-gezien',
  'gk-niv-v125',
  'gk-gereden',
  'gk-uitleg-geld',
  'gk-pauzehint',
  'gk-melding-gezien',
  'gk-tip-garage',
  GK154_SLEUTEL,
];
/** The same by track: ghosts, split times, speed cameras. */
const BEGINNINGS: readonly string[] = [
  'mervald-gt-geest-',
  'gt-geest-',
  'gk222-split-',
  'gt-flits-',
];

/** Starts completely over. The page has to be loaded again after it. */
export const gkHelemaalOpnieuw = chain((): void => {
  const steps: Record<string, () => void> = {
    career: eraseCareer,
    wallet: eraseWallet,
    gems: eraseGems,
    challenges: eraseChallenges,
    looks: () => {
      changeSettings({ type: 'gt', kleur: CAR_COLORS[0], cos: {}, cosEigen: {} });
      changeSettings({ cos: cosKeuze() });
    },
    'what is kept by key': () => {
      for (const key of store.keys())
        if (KEYS.includes(key) || BEGINNINGS.some((b) => key.startsWith(b))) store.erase(key);
    },
  };
  // What fails keeps nothing else.
  for (const name in steps) guarded(`start over: ${name}`, steps[name]);
});
