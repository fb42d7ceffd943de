/** The cards of a player's first steps: one question, which only their own buttons answer. */
import './onboarding.css';
import { guarded } from '../../core/base/guard';
import { dismiss, el, make, makeButton } from '../base/dom';

interface CardAnswer {
  tekst: string;
  /** absent: the first answer is the large one, the others are calm */
  link?: true;
  doe: () => void;
}

/** Shows a card; an answer closes it and then does its work. */
export function showCard(
  id: string,
  picture: string,
  title: string,
  content: readonly Node[],
  answers: readonly CardAnswer[],
): void {
  el(id)?.remove();
  const card = make(
    'dialog',
    {
      id,
      klasse: 'kaart gk154-kaart',
      attr: { closedby: 'none', 'aria-labelledby': `${id}-kop` },
    },
    make('div', { klasse: 'gk154-beeld', tekst: picture, attr: { 'aria-hidden': 'true' } }),
    make('h2', { id: `${id}-kop`, tekst: title }),
    ...content,
    make(
      'div',
      { klasse: 'gk154-knoppen' },
      ...answers.map(({ tekst, link, doe }, nr) =>
        makeButton({
          klasse: link ? 'gk154-link' : nr ? 'btn ghost' : 'btn plaat',
          tekst,
          onClick: () => {
            dismiss(card);
            guarded(id, doe);
          },
        }),
      ),
    ),
  );
  // Older browsers close it with Escape all the same.
  card.addEventListener('cancel', (e) => e.preventDefault());
  // Its keys are no race's, when one drives on behind it.
  card.addEventListener('keydown', (e) => e.stopPropagation());
  document.body.append(card);
  card.showModal();
}
