/** A challenge arrives: by link, by a pasted message, or from the list of times. */
import { keepLevel } from '../../career/level';
import { tnAutoNaam } from '../../career/texts';
import { circuitBeschikbaar } from '../../career/unlock';
import { guarded } from '../../core/base/guard';
import { changeSettings } from '../../core/base/settings';
import { visitStore } from '../../core/base/storage';
import { __t, formatTime, gkT } from '../../core/base/text';
import { leesVriendCode } from '../../online/friendcode';
import { gkBewaarVriend } from '../../online/friends';
import {
  enterFriendRace,
  type FriendChallenge,
  leaveFriendRace,
  racesFriend,
  takeUp,
} from '../../race/rules/friend';
import { circuitById } from '../../track/model/circuits';
import { dismiss, make, makeButton } from '../base/dom';
import { gkCircuitSlotUitleg } from '../base/lock';
import { menuHasPage, screenVisible, showScreen } from '../base/screens';
import { leaveLentRace, pickerPlace } from '../career/goalrace';
import { goToCircuit } from '../picker/circuits';
import { startFromMenu } from '../picker/racestart';
import { friendWindow, statusLine, tellStatus, vriendDialoog } from './window';

/** Races a friend's lap. */
function raceFriend(challenge: FriendChallenge): void {
  const { circuit } = challenge;
  leaveLentRace();
  enterFriendRace();
  if (!circuitBeschikbaar(circuit)) {
    leaveFriendRace();
    gkCircuitSlotUitleg(circuit, (id) => {
      showScreen('scr-circuits');
      goToCircuit(id);
    });
    return;
  }
  keepLevel();
  takeUp(challenge);
  changeSettings(pickerPlace(circuit));
  void startFromMenu(circuit);
}

/** Shows who challenges the player, where, and with which lap. */
export function toonVriendUitdaging(challenge: FriendChallenge): void {
  const { naam, circuit, lengte, type } = challenge;
  guarded('friends', () => gkBewaarVriend(challenge));
  const start = makeButton({
    klasse: 'btn plaat groot',
    tekst: gkT(
      `▶ Race tegen ${naam}`,
      `▶ Race ${naam}`,
      `▶ Fahr gegen ${naam}`,
      `▶ Corre contra ${naam}`,
    ),
    onClick: () => {
      dismiss(friendWindow());
      raceFriend(challenge);
    },
  });
  vriendDialoog(
    `🏁 ${gkT(
      `${naam} daagt je uit!`,
      `${naam} challenges you!`,
      `${naam} fordert dich heraus!`,
      `¡${naam} te reta!`,
    )}`,
    [
      make(
        'div',
        { klasse: 'vd-doel' },
        make('small', {
          tekst: gkT('Te verslaan ronde', 'Lap to beat', 'Zu schlagende Runde', 'Vuelta a batir'),
        }),
        make('b', { tekst: formatTime(lengte) }),
        make('span', {
          tekst: [__t(circuitById(circuit).naam), type && tnAutoNaam(type)]
            .filter(Boolean)
            .join(' · '),
        }),
      ),
      make('p', {
        tekst: gkT(
          'Je ziet zijn geest-auto mee rijden. Rij één ronde sneller en je wint.',
          'Their ghost car drives along with you. Drive one faster lap and you win.',
          'Das Geisterauto fährt mit. Fahr eine Runde schneller und du gewinnst.',
          'Su coche fantasma corre contigo. Haz una vuelta más rápida y ganas.',
        ),
      }),
      make('div', { klasse: 'vd-knoppen' }, start),
    ],
    'vd-gekregen',
  );
  start.focus({ preventScroll: true });
}

/** Takes in a friend's message. */
export function openInvoerDialoog(): void {
  const text = make('textarea', {
    klasse: 'vd-code',
    attr: {
      rows: '4',
      spellcheck: 'false',
      placeholder: gkT(
        'Plak hier het bericht of de code (begint met GT1)',
        'Paste the message or the code here (begins with GT1)',
        'Füge hier die Nachricht oder den Code ein (beginnt mit GT1)',
        'Pega aquí el mensaje o el código (empieza por GT1)',
      ),
    },
  });
  const status = statusLine();
  const look = async (): Promise<void> => {
    try {
      toonVriendUitdaging(await leesVriendCode(text.value));
    } catch {
      tellStatus(
        status,
        gkT(
          'Deze code werkt niet. Kopieer het hele bericht van je vriend.',
          'This code doesn’t work. Copy your friend’s whole message.',
          'Dieser Code funktioniert nicht. Kopiere die ganze Nachricht deines Freundes.',
          'Este código no funciona. Copia el mensaje entero de tu amigo.',
        ),
        true,
      );
    }
  };
  vriendDialoog(
    gkT('Vriend-uitdaging', 'Friend challenge', 'Freundes-Challenge', 'Reto de amigos'),
    [
      make('p', {
        tekst: gkT(
          'Plak hier de uitdaging die je van een vriend kreeg.',
          'Paste the challenge that a friend sent you.',
          'Füge hier die Herausforderung ein, die du bekommen hast.',
          'Pega aquí el reto que te envió un amigo.',
        ),
      }),
      text,
      status,
      make(
        'div',
        { klasse: 'vd-knoppen' },
        makeButton({
          klasse: 'btn plaat',
          tekst: gkT(
            'Bekijk uitdaging',
            'See the challenge',
            'Herausforderung ansehen',
            'Ver el reto',
          ),
          onClick: look,
        }),
      ),
    ],
  );
  text.focus({ preventScroll: true });
}

/** How often it is looked whether a challenge may show (ms). */
const LOOKS = 300;
/** The result of a race has been read by then (ms). */
const RESULT_READ = 2600;

const later = (ms: number): Promise<void> => new Promise((go) => setTimeout(go, ms));

/** The code from the address whose challenge hasn't shown yet; a later one takes its place. */
let arriving: string | null = null;
/** The one whose challenge showed last. */
let shown: string | null = null;

/** The menu isn't free until the player has seen it. */
export const challengeArrives = (): boolean => arriving !== null;

/** It comes over no race, no film and no other window, any of which would stay behind it. */
const mayShow = (): boolean =>
  menuHasPage() &&
  [...document.querySelectorAll('dialog[open]')].every((window) => window === friendWindow());

async function untilItMayShow(): Promise<void> {
  while (!mayShow()) {
    while (!mayShow()) await later(LOOKS);
    // Whoever comes from a race wants to know first how it went.
    if (screenVisible('scr-result')) await later(RESULT_READ);
  }
}

const codeInAddress = (): string | undefined => /vriend=(GT1[\w-]+)/.exec(location.hash)?.[1];

/** Shows the challenge that the page's address carries; one that can't be read is none. */
async function challengeFromAddress(): Promise<void> {
  const code = codeInAddress();
  if (!code) return;
  arriving = code;
  const challenge = await leesVriendCode(code).catch(() => null);
  if (challenge) await untilItMayShow();
  if (arriving !== code) return;
  arriving = null;
  if (!challenge) return;
  toonVriendUitdaging(challenge);
  shown = code;
}

/** The code that the player was done with when the page went: neither to come, nor open, nor raced. */
const DONE = 'gk-vriend-klaar';

function rememberDone(): void {
  if (!shown) return;
  if (arriving || friendWindow() || racesFriend()) visitStore.erase(DONE);
  else visitStore.write(DONE, shown);
}

/** The address keeps its code when the page is loaded anew, as for somebody who signs out. */
const isDone = (): boolean =>
  visitStore.read(DONE) === codeInAddress() &&
  performance.getEntriesByType('navigation').some((e) => 'type' in e && e.type === 'reload');

/** From here on links are answered: the one that opened the page, and those that open in it. */
export function followLinks(): void {
  // A link that is pressed once more changes no address, and the game's own entries have a state.
  window.addEventListener('popstate', ({ state }) => {
    if (state === null) void challengeFromAddress();
  });
  window.addEventListener('pagehide', rememberDone);
  if (!isDone()) void challengeFromAddress();
}
