/** The button in the menu's corner that says who plays, and opens the account's window. */
import { gkT } from '../../core/base/text';
import { gkCloudDirty } from '../../online/cloud';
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

/** How the account's copy of the progress stands. */
function cloudMark(): HTMLElement {
  const tekst = !GK_ACC.synced ? '…' : gkCloudDirty() ? '⏳' : '☁️';
  return make('i', { tekst, attr: { title: 'cloud' } });
}

/** Says at the top where the progress is kept; there is room for it on wide screens only. */
function drawTag(known: boolean): void {
  const tag = document.querySelector<HTMLElement>('#topbar .tag');
  if (!tag) return;
  tag.hidden = false;
  tag.classList.toggle('gk-tag-in', known);
  tag.textContent = known
    ? `☁️ ${gkT('Bewaard in je account', 'Saved to your account', 'Im Konto gespeichert', 'Guardado en tu cuenta')}`
    : `💾 ${gkT('Op dit toestel · inloggen', 'On this device · sign in', 'Auf diesem Gerät · anmelden', 'En este dispositivo · entrar')}`;
  tag.onclick = () => {
    if (!gkAccIn()) openAccount();
  };
}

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
  drawTag(known);
  chip.classList.toggle('in', known);
  chip.replaceChildren(
    '👤',
    make('span', { tekst: known ? accountName() : gkT('Gast', 'Guest', 'Gast', 'Invitado') }),
    ...(known
      ? [cloudMark()]
      : [make('b', { tekst: gkT('Inloggen', 'Sign in', 'Anmelden', 'Entrar') })]),
  );
}
