/** Everybody's laps on a circuit, with the ghosts that one can race. */
import { formatTime, gkT } from '../../core/base/text';
import { gkOnlineGeest, gkOnlineTop, sendWaiting, type TopListRow } from '../../online/laps';
import { make, makeButton } from '../base/dom';
import { toonVriendUitdaging } from './enter';

/**
 * Indexed by place minus one; place 4 finds nothing here, and placeMark then writes "4.".
 */
const MEDALS = ['🥇', '🥈', '🥉'];

/** A place on a list, the first three as medals. */
export const placeMark = (place: number): HTMLElement =>
  make('b', { tekst: MEDALS[place - 1] ?? `${place}.` });

/** How little is missing to the next name above the player; null at the top, and for a gap in the list. */
export function nextToBeat(
  laps: readonly { plek: number; naam: string; ronde: number; ik: boolean }[],
): HTMLElement | null {
  // The neighbour is found by its place number, not by its position in the array, so the order of
  // `laps` doesn't matter. A player in place 1 looks for place 0 and finds nobody; one in place 12
  // on a list that lacks place 11 gets no line either.
  const own = laps.find(({ ik }) => ik);
  const next = own && laps.find(({ plek }) => plek === own.plek - 1);
  if (!next) return null;
  // What looks equal still takes a hundredth.
  const gap = Math.max(0.01, own.ronde - next.ronde).toFixed(2);
  const { naam } = next;
  return make('p', {
    klasse: 'ti-volgende',
    tekst: `🎯 ${gkT(
      `Nog ${gap} s en je verslaat ${naam}`,
      `${gap} s more and you beat ${naam}`,
      `Noch ${gap} s und du schlägst ${naam}`,
      `${gap} s más y ganas a ${naam}`,
    )}`,
  });
}

/** Fetches a ghost and challenges the player with it. */
async function gkRaceTegenGeest(
  circuit: string,
  row: TopListRow,
  button: HTMLButtonElement,
): Promise<void> {
  // Disabled while the ghost is on its way, so a second press doesn't fetch it again. A failure
  // enables the button once more, and the player can try anew.
  button.disabled = true;
  button.textContent = '…';
  try {
    toonVriendUitdaging(await gkOnlineGeest(circuit, row));
  } catch {
    button.disabled = false;
    button.textContent = '⚠️';
  }
}

function lineOf(circuit: string, row: TopListRow): HTMLElement {
  const { plek, naam, ronde_ms, ik, heeft_geest } = row;
  const tooltip = gkT(
    'Race tegen zijn geest',
    'Race against their ghost',
    'Gegen den Geist fahren',
    'Corre contra su fantasma',
  );
  // False for the player's own row and for a row without a ghost, and then no button is made.
  const ghost =
    heeft_geest &&
    !ik &&
    makeButton({
      tekst: '👻',
      attr: { title: tooltip, 'aria-label': `${tooltip}: ${naam}` },
      // The handler refers to the constant that is still being assigned. That works because it
      // runs at a press, long after the assignment; the cast is needed since the type also allows
      // false.
      onClick: () => gkRaceTegenGeest(circuit, row, ghost as HTMLButtonElement),
    });
  return make(
    'li',
    { klasse: ik ? 'ik' : '' },
    placeMark(plek),
    make('span', { tekst: naam + (ik ? gkT(' (jij)', ' (you)', ' (du)', ' (tú)') : '') }),
    make('em', { tekst: formatTime(ronde_ms / 1000) }),
    ghost,
  );
}

/** The list of a circuit, which fills itself. */
export function gkVulOnline(circuit: string): HTMLElement {
  // Holds the place of the list while it loads. The block is returned at once, and later this
  // paragraph either changes its text or gives way to the list.
  const note = make('p', { tekst: gkT('laden…', 'loading…', 'lädt…', 'cargando…') });
  const block = make(
    'section',
    { klasse: 'ti-online' },
    make('h3', {
      tekst: `🌍 ${gkT(
        'Online top · snelste ronde',
        'Online top · fastest lap',
        'Online-Top · schnellste Runde',
        'Top online · vuelta rápida',
      )}`,
    }),
    note,
  );
  // Null and an empty array mean different things: no list exists here, or there is one without
  // laps. The second test also guarantees the first row, from which the total is read below.
  const fill = (rows: TopListRow[] | null): void => {
    if (!rows) {
      note.textContent = gkT(
        'Er is hier geen online lijst.',
        'There is no online list here.',
        'Hier gibt es keine Online-Liste.',
        'Aquí no hay lista online.',
      );
      return;
    }
    if (!rows.length) {
      note.textContent = gkT(
        'Nog niemand online op dit circuit. Rijd een ronde en sta bovenaan!',
        'Nobody online on this track yet. Drive a lap and top the list!',
        'Noch niemand online hier. Fahr eine Runde und steh ganz oben!',
        'Aún nadie online aquí. ¡Da una vuelta y ponte primero!',
      );
      return;
    }
    const players = gkT(
      'spelers · 👻 = race tegen hun geest',
      'players · 👻 = race their ghost',
      'Spieler · 👻 = gegen Geist fahren',
      'jugadores · 👻 = contra su fantasma',
    );
    // The rows carry milliseconds and nextToBeat counts in seconds, so 83450 becomes 83.45.
    const next = nextToBeat(rows.map((row) => ({ ...row, ronde: row.ronde_ms / 1000 })));
    note.replaceWith(
      make('ol', { klasse: 'ti-lijst' }, ...rows.map((row) => lineOf(circuit, row))),
      ...(next ? [next] : []),
      make('small', { tekst: `${rows[0].totaal} ${players}` }),
    );
  };
  // Laps that still wait are sent first, so that the list asked for afterwards can include them.
  // If either step fails, the second handler below puts the message about the connection in the
  // note.
  const rows = sendWaiting().then(() => gkOnlineTop(circuit));
  rows.then(fill, () => {
    note.textContent = gkT(
      'Online kon niet laden. Heb je internet?',
      'Online could not load. Are you connected?',
      'Online konnte nicht laden. Hast du Internet?',
      'No se pudo cargar. ¿Tienes internet?',
    );
  });
  return block;
}
