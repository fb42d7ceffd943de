/** Which progress a player keeps when both the account and this device have some. */
import { currentLanguage, gkT } from '../../core/base/text';
import type { ProgressSummary } from '../../online/save';
import { make, makeButton } from '../base/dom';
import { gkAccModal, gkAccSluit } from './window';

function summaryLine({ sterren, tokens, autos }: ProgressSummary): string {
  const amount = tokens.toLocaleString(currentLanguage());
  return `${sterren} ⭐ · ${amount} tokens · ${autos} ${gkT("auto's", 'cars', 'Autos', 'coches')}`;
}

export function gkCloudKies(
  account: ProgressSummary,
  device: ProgressSummary,
): Promise<'account' | 'device'> {
  return new Promise((done) => {
    const way = (choice: 'account' | 'device', name: string, summary: ProgressSummary) =>
      makeButton(
        {
          klasse: 'acc-keuze',
          onClick: () => {
            gkAccSluit();
            done(choice);
          },
        },
        make('b', { tekst: name }),
        make('span', { tekst: summaryLine(summary) }),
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
        way('account', `☁️ ${gkT('Account', 'Account', 'Konto', 'Cuenta')}`, account),
        way(
          'device',
          `📱 ${gkT('Dit toestel', 'This device', 'Dieses Gerät', 'Este dispositivo')}`,
          device,
        ),
      ],
      true,
    );
  });
}
