/** The one window about friends: sharing a lap, entering a challenge, taking one up. */
import './friends.css';
import { gkT } from '../../core/base/text';
import { closeBeside, dismiss, el, make, makeButton } from '../base/dom';

const ID = 'vriend-dlg';
const LONGEST_NAME = 18;

export const friendWindow = (): HTMLDialogElement | null => el(ID) as HTMLDialogElement | null;

/** Opens it in place of the last; a press beside the card closes it. */
export function vriendDialoog(
  title: string,
  content: (Node | null | false)[],
  klasse = '',
): HTMLDialogElement {
  dismiss(friendWindow());
  const close = (): void => dismiss(dialog);
  const dialog = make(
    'dialog',
    {
      id: ID,
      klasse: `kaart vd-kaart ${klasse}`,
      attr: { tabindex: '-1', 'aria-labelledby': 'vd-kop' },
    },
    make(
      'header',
      {},
      make('h2', { id: 'vd-kop', tekst: title }),
      makeButton({
        klasse: 'vd-dicht',
        tekst: '✕',
        attr: { 'aria-label': gkT('Sluiten', 'Close', 'Schließen', 'Cerrar') },
        onClick: close,
      }),
    ),
    ...content,
  );
  closeBeside(dialog, close);
  dialog.addEventListener('close', close);
  // What is typed here neither steers nor starts anything.
  for (const kind of ['keydown', 'keyup'] as const)
    dialog.addEventListener(kind, (e) => e.stopPropagation());
  document.body.append(dialog);
  dialog.showModal();
  // No button is ringed before one presses Tab.
  dialog.focus({ preventScroll: true });
  return dialog;
}

/** A line that tells how something went. */
export const statusLine = (): HTMLElement =>
  make('p', { klasse: 'vd-status', attr: { role: 'status' } });

export function tellStatus(status: HTMLElement, text: string, fault = false): void {
  status.textContent = text;
  status.classList.toggle('fout', fault);
  // On a low screen it may lie below what one sees of the window.
  if (text) status.scrollIntoView?.({ block: 'nearest' });
}

/** Where the player says how friends know him. */
export function nameField(name: string): HTMLInputElement {
  const field = make('input', {
    attr: {
      type: 'text',
      maxlength: String(LONGEST_NAME),
      autocomplete: 'off',
      placeholder: gkT('bijv. Sam', 'e.g. Sam', 'z.B. Sam', 'p.ej. Sam'),
    },
  });
  field.value = name.replaceAll('"', '');
  return field;
}

export const labelled = (label: string, field: HTMLElement): HTMLElement =>
  make('label', { klasse: 'vd-veld' }, make('span', { tekst: label }), field);
