/** The card with everybody's laps, in a page that shares the game with a group of friends. */

import { ownValue } from '../../core/base/storage';
import { formatTime, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import { gkOnLijst, gkOnline, type HostedList, SHOWN } from '../../online/hosted';
import type { RaceResult } from '../../race/rules/finish';
import { el, make } from '../base/dom';
import { fitResult } from '../base/resultfit';

/**
 * Turns the hosted list into the nodes that gkOnKaart puts in the card. The order of `rijen` is
 * taken as the ranking: nothing is sorted here, and the number before a name is simply its index
 * plus one.
 */
function listOf({ rijen, namen, ik }: HostedList): Node[] {
  if (!rijen.length)
    return [
      make('p', {
        tekst: gkT(
          'Nog niemand op deze baan. Jij bent de eerste!',
          'Nobody on this track yet. You are the first!',
          'Noch niemand auf dieser Strecke. Du bist der Erste!',
          'Nadie en esta pista todavía. ¡Eres el primero!',
        ),
      }),
    ];
  const line = ({ id, r }: HostedList['rijen'][number], i: number): HTMLElement => {
    // An entry without a name and one with an empty name both fall back to the general word for a
    // player, hence `||` and not `??`.
    const name = ownValue(namen, id)?.name || gkT('Speler', 'Player', 'Spieler', 'Jugador');
    const you = id === ik ? gkT(' (jij)', ' (you)', ' (du)', ' (tú)') : '';
    return make(
      'li',
      { klasse: you && 'ik' },
      make('b', { tekst: String(i + 1) }),
      make('span', { tekst: name + you }),
      make('em', { tekst: formatTime(r) }),
    );
  };
  // Without a lap of the player's own this is -1, which fails the test against SHOWN below, so no
  // line about a place appears. If SHOWN were 10, index 12 would add "place 13", while index 9 is
  // already in the list itself.
  const place = rijen.findIndex(({ id }) => id === ik);
  const own = gkT(
    'Jij staat op plek ',
    'You are in place ',
    'Du bist auf Platz ',
    'Estás en el puesto ',
  );
  return [
    make('ol', { klasse: 'ti-lijst' }, ...rijen.slice(0, SHOWN).map(line)),
    ...(place >= SHOWN
      ? [make('p', { tekst: `${own}${place + 1} · ${formatTime(rijen[place].r)}` })]
      : []),
    make('small', {
      tekst: gkT(
        'snelste ronde per speler',
        'fastest lap per player',
        'schnellste Runde pro Spieler',
        'vuelta más rápida por jugador',
      ),
    }),
  ];
}

/** Shows it among the rewards, wherever the page around the game keeps such a list. */
export async function gkOnKaart({ race }: RaceResult, result: HTMLElement): Promise<void> {
  // The card of an earlier result goes before the first wait, so it doesn't stand beside the new
  // result in the meantime.
  el('res-online')?.remove();
  if (!(await gkOnline())) return;
  const body = make('div', {}, gkT('laden…', 'loading…', 'lädt…', 'cargando…'));
  const card = make(
    'section',
    { id: 'res-online' },
    make(
      'header',
      {},
      make('b', {
        tekst: `🌐 ${gkT('ONLINE RANGLIJST', 'ONLINE LEADERBOARD', 'ONLINE-RANGLISTE', 'CLASIFICACIÓN ONLINE')}`,
      }),
      make('small', { tekst: NIVEAUS[race.niveau].naam.toUpperCase() }),
    ),
    body,
  );
  // Looked up again because another call may have added its card during the wait above. Nothing is
  // awaited between here and the append, so two cards with this id can't end up side by side.
  el('res-online')?.remove();
  result.append(card);
  result.hidden = false;
  fitResult();
  try {
    const list = await gkOnLijst(race);
    if (list) body.replaceChildren(...listOf(list));
  } catch {
    body.textContent = gkT(
      'Ranglijst kon niet laden.',
      'Leaderboard could not load.',
      'Rangliste konnte nicht laden.',
      'No se pudo cargar.',
    );
  }
  // The rows change the height of the card, so the result is fitted a second time. A later call
  // may have removed this card while its list was loading, and then there is nothing to fit.
  if (card.isConnected) fitResult();
}
