/** The way to the admin panel: five taps on the title, an administrator's account, then a PIN. */
import './admin.css';
import { isAdmin, pinMatches } from '../../career/career';
import { gkT } from '../../core/base/text';
import { accounts } from '../../online/accounts';
import { el, make, makeButton, setText } from '../base/dom';
import { tekenBeheer, adminTitle as title } from './panel';
import { startViewing } from './viewing';

/** So many taps within this time (ms). */
const TAPS = 5;
const WITHIN = 2500;
const LONGEST_PIN = 8;

/** Whether the account of this visit is an administrator's; asks the backend once. */
async function gk172MagBeheer(): Promise<boolean> {
  if (isAdmin()) return true;
  if (!accounts?.signedIn()) return false;
  return accounts.checkAdmin().catch(() => false);
}

function askPin(): void {
  if (el('beheer')) return;
  const pin = make('input', {
    attr: {
      type: 'password',
      inputmode: 'numeric',
      maxlength: String(LONGEST_PIN),
      autocomplete: 'off',
    },
  });
  const message = make('p', { klasse: 'beheer-melding', attr: { role: 'alert' } });
  const card = make(
    'dialog',
    { id: 'beheer', klasse: 'kaart', attr: { 'aria-label': title() } },
    make('h2', { tekst: `🔧 ${title()}` }),
    make('label', {}, gkT('Pincode', 'PIN', 'PIN', 'PIN'), pin),
    make(
      'div',
      { klasse: 'dlg-knoppen' },
      makeButton({ klasse: 'btn plaat', tekst: 'OK', onClick: check }),
      makeButton({
        klasse: 'btn ghost',
        tekst: gkT('Sluiten', 'Close', 'Schließen', 'Cerrar'),
        onClick: () => card.close(),
      }),
    ),
    message,
  );
  function check(): void {
    if (pinMatches(pin.value)) {
      tekenBeheer(card);
      return;
    }
    setText(message, gkT('Verkeerde pincode', 'Wrong PIN', 'Falsche PIN', 'PIN incorrecto'));
    pin.value = '';
    pin.focus();
  }
  // What is typed here is nobody else's key.
  card.addEventListener('keydown', (e) => {
    e.stopPropagation();
    if (e.key === 'Enter' && e.target === pin) check();
  });
  card.addEventListener('close', () => card.remove());
  document.body.append(card);
  card.showModal();
  pin.focus();
}

let asking = false;

async function openBeheer(): Promise<void> {
  if (asking) return;
  asking = true;
  const may = await gk172MagBeheer();
  asking = false;
  if (may) askPin();
}

/** Opens the panel at the fifth quick tap on an element. */
function beheerTikker(element: Element | null): void {
  let taps: number[] = [];
  element?.addEventListener('click', () => {
    const now = performance.now();
    taps = [...taps.filter((at) => now - at <= WITHIN), now];
    if (taps.length < TAPS) return;
    taps = [];
    void openBeheer();
  });
}

export function startAdmin(): void {
  beheerTikker(document.querySelector('#topbar .tag'));
  beheerTikker(document.querySelector('.m-merk'));
  startViewing();
}
