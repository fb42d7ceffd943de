/** Takes all progress away, as if the game had never been played here. Settings stay, looks don't. */
import { chain } from '../core/base/chain';
import { guarded } from '../core/base/guard';
import { CAR_COLORS, changeSettings } from '../core/base/settings';
import { eraseWhen } from '../core/base/stored';
import { eraseCareer } from './career';
import { eraseChallenges } from './challenge';
import { cosKeuze } from './cosmetics';
import { eraseGems } from './gems';
import { leadToFirst } from './level';
import { eraseWallet } from './wallet';

/** Starts completely over. The page has to be loaded again after it. */
export const gkHelemaalOpnieuw = chain((): void => {
  const steps: Record<string, () => void> = {
    career: eraseCareer,
    wallet: eraseWallet,
    gems: eraseGems,
    challenges: eraseChallenges,
    level: leadToFirst,
    looks: () => {
      changeSettings({ type: 'gt', kleur: CAR_COLORS[0], cos: {}, cosEigen: {} });
      changeSettings({ cos: cosKeuze() });
    },
    'what is kept by key': () => eraseWhen('over'),
  };
  // What fails keeps nothing else.
  for (const name in steps) guarded(`start over: ${name}`, steps[name]);
});
