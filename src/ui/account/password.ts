/** A password field with an eye that shows the text, and for a new password how strong it is. */
import { gkT } from '../../core/base/text';
import { make, makeButton, makeIcon } from '../base/dom';

/**
 * Counted in UTF-16 units, as `length` does. The strength steps, the field's `minlength` and the
 * checks on sending share it, but the labels in the views spell out the 8 themselves and have to
 * change with it.
 */
export const SHORTEST = 8;

/** 0 for an empty field, then from too short (1) to very strong (4). */
export function strength(password: string): 0 | 1 | 2 | 3 | 4 {
  // From 8 characters on, the first point is a gift and each extra adds one: "abcdefgh" scores 1
  // and gives 2, "Abcdefg1" scores 3 and gives 3, "Abcdef1!" scores 4 and gives 4. A space or an
  // accented letter counts as a sign.
  if (!password) return 0;
  if (password.length < SHORTEST) return 1;
  const score = [
    true,
    password.length >= 12,
    /[A-Z]/.test(password) && /[a-z]/.test(password),
    /\d/.test(password),
    /[^A-Za-z0-9]/.test(password),
  ].filter(Boolean).length;
  if (score <= 2) return 2;
  return score === 3 ? 3 : 4;
}

/**
 * The place in the list is the strength, so the order must follow it. `missing` drops to 0 or
 * below for long passwords, but its line is picked only at strength 1, where it runs from 1 to 7.
 */
function strengthText(password: string): string {
  const missing = SHORTEST - password.length;
  return [
    '',
    gkT(
      `Nog ${missing} tekens`,
      `${missing} more characters`,
      `Noch ${missing} Zeichen`,
      `Faltan ${missing}`,
    ),
    gkT('✓ Oké', '✓ OK', '✓ OK', '✓ Vale'),
    gkT('✓ Sterk', '✓ Strong', '✓ Stark', '✓ Fuerte'),
    gkT(
      '✓ Duivels sterk 😈',
      '✓ Devilishly strong 😈',
      '✓ Teuflisch stark 😈',
      '✓ Diabólicamente fuerte 😈',
    ),
  ][strength(password)];
}

/** Puts the eye beside a password field, and the meter below one for a new password. */
export function dressPassword(input: HTMLInputElement): HTMLElement {
  const eye = makeButton({ klasse: 'oog' });
  // Reads the state from the field's own type, so icon and label can't drift from what is shown.
  const draw = (): void => {
    const shown = input.type === 'text';
    eye.replaceChildren(makeIcon(shown ? 'oog-dicht' : 'oog'));
    eye.setAttribute(
      'aria-label',
      shown
        ? gkT('Wachtwoord verbergen', 'Hide password', 'Passwort verbergen', 'Ocultar contraseña')
        : gkT('Wachtwoord tonen', 'Show password', 'Passwort zeigen', 'Mostrar contraseña'),
    );
  };
  eye.addEventListener('click', () => {
    input.type = input.type === 'text' ? 'password' : 'text';
    draw();
    input.focus({ preventScroll: true });
    // Changing the type can move the caret, so it is put back at the end for typing on.
    input.setSelectionRange(input.value.length, input.value.length);
  });
  draw();
  const field = make('span', { klasse: 'ww' }, input, eye);
  // The field's `autocomplete` decides about the meter: signing in gets the eye alone.
  if (input.autocomplete !== 'new-password') return field;

  const label = make('small', { attr: { 'aria-live': 'polite' } });
  const meter = make('span', { klasse: 'sterkte' }, make('i'), label);
  const measure = (): void => {
    meter.dataset.niveau = String(strength(input.value));
    label.textContent = strengthText(input.value);
  };
  input.addEventListener('input', measure);
  // Once by hand, as no input event comes for a field that has just been made.
  measure();
  return make('span', { klasse: 'nieuw-ww' }, field, meter);
}
