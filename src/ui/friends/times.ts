/** "Times & friends": the player's times by circuit, beside those of friends and of everybody. */
import { tnAutoNaam } from '../../career/texts';
import { NIV_ORDE } from '../../career/unlock';
import { keuze } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { __t, formatTime, gkT } from '../../core/base/text';
import { lapToShare, takesChallenges } from '../../online/friendcode';
import { type FriendLap, gkVrienden } from '../../online/friends';
import { bookName, leesRecords, type RecordBook } from '../../race/rules/records';
import { NIVEAUS } from '../../race/setup/settings';
import { CIRCUITS } from '../../track/model/circuits';
import type { CircuitDef } from '../../track/model/types';
import { dismiss, el, make, makeButton, redraw } from '../base/dom';
import { showScreen } from '../base/screens';
import { goToCircuit } from '../picker/circuits';
import { openInvoerDialoog } from './enter';
import { shareChallenge } from './message';
import { gkVulOnline, nextToBeat, placeMark } from './online';
import { sendButton } from './share';
import { friendWindow, labelled, nameField, statusLine, vriendDialoog } from './window';

/**
 * Looks the window up at the moment of closing, since vriendDialoog makes a new dialog each time.
 */
const close = (): void => dismiss(friendWindow());

/** Level, laps and car. A track without laps is raced in one way, so that only the car is told. */
function raceWords({ laps, level, auto }: { laps: number; level: string; auto: string }): string[] {
  // A level that NIVEAUS doesn't know is shown by its key rather than left out.
  const way = [
    ownValue(NIVEAUS, level)?.naam ?? level,
    `${laps} ${gkT('rondes', 'laps', 'Runden', 'vueltas')}`,
  ];
  // Three laps give the level, "3 laps" and the car; one lap gives the car alone. Empty words are
  // dropped, because ownTimes prints the first word in bold.
  return [...(laps > 1 ? way : []), tnAutoNaam(auto)].filter((word) => word);
}

/** What the player drove on a circuit. */
function ownTimes(def: CircuitDef, { races, rondes }: RecordBook): HTMLElement {
  // The player's records go by bookName, the friends' laps and the online ones by def.id. Keep the
  // two keys apart when adding a lookup.
  const id = bookName(def);
  // Widened to plain strings, so that indexOf takes whatever level stands in a stored key.
  const levels: readonly string[] = NIV_ORDE;
  const order = (level: string): number => {
    const at = levels.indexOf(level);
    // An unknown level sorts after the known ones: in a list of four it gets 4, one past the last
    // index.
    return at < 0 ? levels.length : at;
  };
  const rows = Object.entries(races)
    .map(([key, race]) => {
      // A key is built as circuit|laps|level, and gkTijden relies on the same form when it looks
      // for driven circuits. The parts are put in after the spread, so they win over fields of the
      // same name in the record.
      const [circuit, laps, level] = key.split('|');
      return { ...race, circuit, laps: Number(laps), level };
    })
    .filter(({ circuit }) => circuit === id)
    .sort((a, b) => order(a.level) - order(b.level) || a.laps - b.laps);
  // Without a fastest lap its paragraph is left out; the dash at the end appears only when there
  // are no races either.
  const best = ownValue(rondes, id);
  return make(
    'section',
    {},
    make('h3', {
      tekst: gkT('Jouw beste tijden', 'Your best times', 'Deine Bestzeiten', 'Tus mejores tiempos'),
    }),
    best &&
      make(
        'p',
        { klasse: 'ti-snelst' },
        make('small', {
          tekst: gkT('Snelste ronde', 'Fastest lap', 'Schnellste Runde', 'Vuelta más rápida'),
        }),
        make('b', { tekst: `⚡ ${formatTime(best.ronde)}` }),
      ),
    make(
      'ul',
      { klasse: 'ti-races' },
      ...rows.map((row) => {
        // For three laps the level stands in bold with "3 laps · car" beside it; for a single lap
        // the car is in bold and the small text is empty.
        const [first, ...rest] = raceWords(row);
        return make(
          'li',
          {},
          make('span', {}, make('b', { tekst: first }), make('small', { tekst: rest.join(' · ') })),
          make('em', { tekst: formatTime(row.tijd) }),
          make('i', { tekst: row.pos ? `P${row.pos}` : '' }),
        );
      }),
    ),
    rows.length === 0 && !best && make('p', { tekst: '–' }),
  );
}

/** The friends' fastest laps, with the player's own among them. */
function ranking(friends: readonly FriendLap[], own: number | undefined): HTMLElement {
  // A new array, so the push and the sort below leave the caller's list as it was.
  const all = friends.map(({ naam, ronde }) => ({ naam, ronde, ik: false }));
  if (own !== undefined) all.push({ naam: gkT('Jij', 'You', 'Du', 'Tú'), ronde: own, ik: true });
  // The sort is stable and the player was added last, so at an equal time the friend stands above
  // the player.
  all.sort((a, b) => a.ronde - b.ronde);
  // Places simply count on, also for equal times: laps of 60, 62 and 62 seconds get 1, 2 and 3.
  // Without friends these aren't shown, even if the player has a lap; the hint takes their place.
  const laps = all.map((lap, i) => ({ ...lap, plek: i + 1 }));
  return make(
    'section',
    {},
    make('h3', {
      tekst: gkT(
        'Ranglijst snelste ronde',
        'Fastest lap ranking',
        'Rangliste schnellste Runde',
        'Ranking vuelta rápida',
      ),
    }),
    friends.length > 0
      ? make(
          'ol',
          { klasse: 'ti-lijst' },
          ...laps.map(({ naam, ronde, ik, plek }) =>
            make(
              'li',
              { klasse: ik ? 'ik' : '' },
              placeMark(plek),
              make('span', { tekst: naam }),
              make('em', { tekst: formatTime(ronde) }),
            ),
          ),
        )
      : make('p', {
          tekst: gkT(
            'Daag een vriend uit, dan komt hij hier in de lijst. Krijg je een uitdaging, dan staat die hier ook.',
            'Challenge a friend and they appear here. Challenges you receive show here too.',
            'Fordere einen Freund heraus, dann steht er hier. Herausforderungen an dich stehen hier auch.',
            'Reta a un amigo y aparecerá aquí. Los retos que recibas también.',
          ),
        }),
    friends.length > 0 && nextToBeat(laps),
  );
}

/** The ways on from a circuit: sending one's lap to a friend, and racing there. */
function ways(def: CircuitDef): HTMLElement {
  const circuit = __t(def.naam);
  const name = nameField(keuze.naam ?? '');
  const status = statusLine();
  // Decides the whole section. With a lap there are a name field and a share button; without one
  // both are left out, and the race button takes the main style.
  const lap = lapToShare(def.id);
  return make(
    'section',
    {},
    lap
      ? labelled(gkT('Jouw naam', 'Your name', 'Dein Name', 'Tu nombre'), name)
      : takesChallenges(def.id) &&
          make('p', {
            tekst: gkT(
              'Rij hier eerst een race, dan kun je je snelste ronde delen.',
              'Drive a race here first, then you can share your fastest lap.',
              'Fahr hier zuerst ein Rennen, dann kannst du deine schnellste Runde teilen.',
              'Corre aquí primero y podrás compartir tu vuelta más rápida.',
            ),
          }),
    make(
      'div',
      { klasse: 'vd-knoppen' },
      lap &&
        sendButton(
          'btn plaat',
          `📤 ${gkT(
            'Daag een vriend uit op ',
            'Challenge a friend on ',
            'Freund herausfordern auf ',
            'Reta a un amigo en ',
          )}${circuit}`,
          shareChallenge,
          { circuit: def.id, name, status },
        ),
      makeButton({
        klasse: lap ? 'btn ghost' : 'btn plaat',
        tekst: `🏁 ${gkT('Race hier', 'Race here', 'Hier fahren', 'Corre aquí')}`,
        // The window is modal and would stay on top of the picker, so it's closed before the
        // screen changes.
        onClick: () => {
          close();
          showScreen('scr-circuits');
          goToCircuit(def.id);
        },
      }),
    ),
    status,
  );
}

/**
 * A function, so the words are looked up at each use and not once when the module loads.
 */
const title = (): string => `🏆 ${__t('Tijden & vrienden')}`;

/** Opens the window on a circuit, or on the first that the player or a friend drove. */
export function gkTijden(circuit?: string): void {
  // Read once for each opening. Choosing another circuit draws from this same book and list, so
  // times that are added later show when the window is opened again.
  const book = leesRecords();
  const friends = gkVrienden();
  // One of three is enough: a fastest lap, a friend's lap or a race. The bar behind the id in the
  // last test keeps an id from matching a longer one: "ab|" doesn't fit a key that starts with
  // "abc|".
  const driven = CIRCUITS.filter((def) => {
    const id = bookName(def);
    return (
      Object.hasOwn(book.rondes, id) ||
      (ownValue(friends, def.id)?.length ?? 0) > 0 ||
      Object.keys(book.races).some((key) => key.startsWith(`${id}|`))
    );
  });
  // A circuit that nobody drove isn't among the chips, so asking for it opens the first driven
  // one. This is undefined only when nothing was driven at all.
  let chosen = driven.find(({ id }) => id === circuit) ?? driven[0];
  const content = make('div', { klasse: 'ti-inhoud' });
  // Built anew at each draw, because the marked chip follows from what is chosen at that moment.
  const chips = (): HTMLElement =>
    make(
      'nav',
      { klasse: 'ti-circuits' },
      ...driven.map((def) =>
        makeButton({
          klasse: def === chosen ? 'on' : '',
          tekst: __t(def.naam),
          attr: { 'data-k': def.id, 'aria-pressed': String(def === chosen) },
          onClick: () => {
            chosen = def;
            draw();
          },
        }),
      ),
    );
  const draw = (): void => {
    // Without driven circuits there are no chips, so nothing can change the choice or draw again.
    // That's why a plain append is enough here.
    if (!chosen) {
      content.append(
        make('p', {
          tekst: gkT(
            'Nog geen tijden. Rijd een race en je beste tijden komen hier te staan.',
            'No times yet. Drive a race and your best times will show here.',
            'Noch keine Zeiten. Fahr ein Rennen, dann stehen deine besten hier.',
            'Aún no hay tiempos. Corre y los mejores saldrán aquí.',
          ),
        }),
      );
      return;
    }
    // Undefined when the player has no lap here; the ranking then holds friends only.
    const own = ownValue(book.rondes, bookName(chosen))?.ronde;
    // The redraw replaces the row of chips and with it how far it was scrolled. The position is
    // read before and set again after, so the row doesn't jump back at each press; at the first
    // draw there is no row yet and it's 0.
    const left = content.querySelector('.ti-circuits')?.scrollLeft ?? 0;
    redraw(
      content,
      chips(),
      make(
        'div',
        { klasse: 'ti-kolommen' },
        make('div', {}, ownTimes(chosen, book), ways(chosen)),
        make(
          'div',
          {},
          // Where no friend can be challenged, none ever stands in the list.
          takesChallenges(chosen.id) && ranking(ownValue(friends, chosen.id) ?? [], own),
          gkVulOnline(chosen.id),
        ),
      ),
    );
    content.querySelector('.ti-circuits')?.scrollTo({ left });
  };
  const enter = makeButton({
    klasse: 'btn ghost ti-invoer',
    tekst: `🤝 ${gkT(
      'Uitdaging van een vriend invoeren',
      'Enter a challenge from a friend',
      'Herausforderung eines Freundes eingeben',
      'Introducir el reto de un amigo',
    )}`,
    onClick: openInvoerDialoog,
  });
  vriendDialoog(title(), [content, enter], 'gk-tijden');
  draw();
  // Scrolling needs a layout, so this comes after the window is open and the chips are drawn. Only
  // the opening brings the chosen chip into view; later draws keep the player's own position.
  content.querySelector('.ti-circuits .on')?.scrollIntoView({ block: 'nearest', inline: 'center' });
}

/** The picker's way in, on the circuit that it shows. */
export function timesButton({ id }: CircuitDef): void {
  // The old button holds the id of the circuit shown before, so it's replaced and not kept.
  // Repeated calls leave one button, and without the element c3-stats none is placed.
  el('c3-tijden')?.remove();
  el('c3-stats')?.after(
    makeButton({
      id: 'c3-tijden',
      klasse: 'btn ghost',
      tekst: title(),
      onClick: () => gkTijden(id),
    }),
  );
}
