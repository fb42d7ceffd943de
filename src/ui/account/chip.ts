/** The button in the menu's corner that says who plays, and opens the account's window. */
import { gkT } from '../../core/base/text';
import { GK_ACC, gkAccIn } from '../../online/session';
import { el, make, makeButton } from '../base/dom';
import { gkAccVenster } from './window';

/** Opens the window where the player stands: signing in, or their account. */
export const openAccount = (): void => gkAccVenster(gkAccIn() ? 'account' : 'start');

/** What the account is called: its player's name, else what its address begins with. */
const accountName = (): string =>
  GK_ACC.profiel?.weergavenaam ||
  GK_ACC.sessie?.user?.email.split('@')[0] ||
  gkT('Account', 'Account', 'Konto', 'Cuenta');

/** Draws the button for whoever plays now. */
export function gkAccChip(): void {
  const bar = el('topbar');
  if (!bar) return;
  let chip = el('gk-acc-chip');
  if (!chip) {
    chip = makeButton({ id: 'gk-acc-chip', klasse: 'bar-knop', onClick: openAccount });
    bar.append(chip);
  }
  const known = gkAccIn();
  chip.classList.toggle('in', known);
  chip.replaceChildren(
    '👤',
    make('span', { tekst: known ? accountName() : gkT('Gast', 'Guest', 'Gast', 'Invitado') }),
    ...(known ? [] : [make('b', { tekst: gkT('Inloggen', 'Sign in', 'Anmelden', 'Entrar') })]),
  );
}
