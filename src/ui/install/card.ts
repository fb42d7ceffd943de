/** A window about installing, which a press beside it closes. */
import { gkT } from '../../core/base/text';
import { closeBeside, el, make, makeButton } from '../base/dom';

export function installCard(id: string, title: string, ...content: Node[]): HTMLDialogElement {
  // A card with this id that is still open makes way, so that the id and that of its heading stay
  // unique.
  el(id)?.remove();
  const card = make(
    'dialog',
    { id, klasse: 'kaart gk-inst', attr: { 'aria-labelledby': `${id}-kop` } },
    make('h2', { id: `${id}-kop`, tekst: title }),
    ...content,
    makeButton({
      klasse: 'gk-inst-weg',
      tekst: '✕',
      attr: { 'aria-label': gkT('Sluiten', 'Close', 'Schließen', 'Cerrar') },
      onClick: () => card.close(),
    }),
  );
  // The button, a press beside the card and Escape all end in this event, so cleaning up happens
  // in one place.
  card.addEventListener('close', () => card.remove());
  closeBeside(card, () => card.close());
  // showModal throws on a dialog that isn't in the document, so adding it comes first.
  document.body.append(card);
  card.showModal();
  return card;
}
