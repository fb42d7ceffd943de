/** Tokens that come outside a race: a large word in the middle of the screen, and coins that fall. */
import { __t } from '../../core/base/text';
import { geluid } from '../../sound/sound';
import { make } from '../base/dom';

const STAYS = 1600;

function spelerPop(tekst: string): void {
  const pop = make('div', { klasse: 'gk-pop', tekst, attr: { role: 'status' } });
  document.body.append(pop);
  setTimeout(() => pop.remove(), STAYS);
}

export function celebrateBonus(n: number, kind: 'tokens' | 'xp'): void {
  geluid.ui('munten', Math.min(30, 4 + Math.round(n / 8)));
  setTimeout(() => geluid.ui('kassa'), 300);
  spelerPop(`+${n} ${kind === 'tokens' ? '🪙' : __t('XP')}`);
}
