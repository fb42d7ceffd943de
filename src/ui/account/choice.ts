/** Which progress a player keeps when both the account and this device have some. */
import { currentLanguage, gkT } from '../../core/base/text';
import type { ProgressSummary } from '../../online/save';
import { make, makeButton } from '../base/dom';
import { gkAccModal, gkAccSluit } from './window';

/** What a progress holds, in one line; what the other has less of stands out. */
function summaryLine(own: ProgressSummary, other: ProgressSummary): HTMLElement {
  // One car takes the singular, and 0 or 2 and up the plural, so a new progress reads "0 cars".
  const car =
    own.autos === 1
      ? gkT('auto', 'car', 'Auto', 'coche')
      : gkT("auto's", 'cars', 'Autos', 'coches');
  // Grouped the way the player's language does it: 12500 becomes 12,500 in English and 12.500 in
  // German.
  const tokens = own.tokens.toLocaleString(currentLanguage());
  // The comparisons below are strict, so equal amounts stand out on neither side. With 30 stars
  // against 30 and 5 cars against 3, only the 5 cars get the class.
  const amount = (text: string, more: boolean): HTMLElement =>
    make('span', { tekst: text, klasse: more ? 'meer' : '' });
  return make(
    'span',
    {},
    amount(`${own.sterren} ⭐`, own.sterren > other.sterren),
    ' · ',
    amount(`${tokens} ${gkT('tokens', 'tokens', 'Tokens', 'tokens')}`, own.tokens > other.tokens),
    ' · ',
    amount(`${own.autos} ${car}`, own.autos > other.autos),
  );
}

/**
 * Resolves with the side the player picks and changes no progress itself; acting on the answer is
 * up to the caller. Only the two buttons resolve it.
 */
export function gkCloudKies(
  account: ProgressSummary,
  device: ProgressSummary,
): Promise<'account' | 'device'> {
  return new Promise((done) => {
    // Makes one side's button. The two calls below pass the summaries in opposite order, so each
    // line is measured against the other side.
    const way = (
      choice: 'account' | 'device',
      name: string,
      own: ProgressSummary,
      other: ProgressSummary,
    ) =>
      makeButton(
        {
          klasse: 'acc-keuze',
          // The window is told to close before the caller goes on, so a window the caller opens
          // next is not shut by this click.
          onClick: () => {
            gkAccSluit();
            done(choice);
          },
        },
        make('b', { tekst: name }),
        summaryLine(own, other),
      );
    gkAccModal(
      gkT(
        'Welke voortgang wil je houden?',
        'Which progress do you want to keep?',
        'Welchen Fortschritt behalten?',
        '¿Qué progreso quieres conservar?',
      ),
      [
        make('p', {
          tekst: gkT(
            'Op je account staat al een voortgang, en op dit toestel ook. Kies er één, de andere vervalt.',
            'Your account already has progress, and so does this device. Pick one, the other is replaced.',
            'Dein Konto und dieses Gerät haben beide Fortschritt. Wähle einen.',
            'Tu cuenta y este dispositivo tienen progreso. Elige uno.',
          ),
        }),
        way('account', `☁️ ${gkT('Account', 'Account', 'Konto', 'Cuenta')}`, account, device),
        way(
          'device',
          `📱 ${gkT('Dit toestel', 'This device', 'Dieses Gerät', 'Este dispositivo')}`,
          device,
          account,
        ),
      ],
      true,
    );
  });
}
