/**
 * The test drive on the page: the question about it, the coach who tells what happens, and the card
 * at its end. The car steers itself; the player only stops the wheel.
 */
import { gk154, gk154Zet } from '../../career/firststeps';
import { circuitBeschikbaar } from '../../career/unlock';
import { borrowSettings, keuze } from '../../core/base/settings';
import { gkT } from '../../core/base/text';
import { skipFilm } from '../../films/flyover';
import { DEVIL_WHEEL, gkRadPos } from '../../items/devil/chance';
import { WHEEL } from '../../items/wheel';
import { bootRace, skipIntro } from '../../race/boot';
import { beginTestDrive } from '../../race/driving/testdrive';
import { state } from '../../race/model/state';
import type { RaceState } from '../../race/model/types';
import { endRace } from '../../race/rules/leave';
import { CIRCUITS } from '../../track/model/circuits';
import { el, make, makeButton, mustFind } from '../base/dom';
import { toonMenu } from '../base/menu';
import { showScreen } from '../base/screens';
import { showCircuits } from '../picker/circuits';
import { showCard } from './card';

/** The circuits for it, best first; else any road that is open. */
const CIRCUITS_FOR_IT = ['kust', 'duin', 'nurburgring', 'berg'];
/** How often the coach looks (ms). */
const LOOKS = 120;
/** Seconds of the race as the devil until the card comes, and after which it comes anyway. */
const ENOUGH = { devil: 14, all: 360 };
/** "Now" begins half a picture before the devil. */
const NOW = DEVIL_WHEEL.pictures - 1.5;

/**
 * One drive, from the borrowing of the settings until giveTestDriveBack() takes it apart. The
 * object is also compared by identity: gk154ProefStart() checks after its wait whether this very
 * drive still runs.
 */
interface TestDrive {
  /** what has to be given back, the player's settings first */
  giveBack: (() => void)[];
  /** race time at which the devil ride began (s) */
  devilAt: number | null;
  /**
   * Unset until gk154Coach() has run. clearInterval() accepts undefined, so a drive whose race
   * never came can be given back the same way.
   */
  coach?: ReturnType<typeof setInterval>;
}

/** The running test drive. */
let GK154_PROEF: TestDrive | null = null;

/**
 * Already true while the race is loading, and still true while the end card is up, so nextStep()
 * offers nothing in between.
 */
export const testDriveRuns = (): boolean => GK154_PROEF !== null;

/** Gives back all that was borrowed; at every way out of the race, and when it never came. */
export function giveTestDriveBack(): void {
  // Taken out before anything is undone, so a second call finds null and returns, and nothing is
  // given back twice.
  const drive = GK154_PROEF;
  GK154_PROEF = null;
  if (!drive) return;
  clearInterval(drive.coach);
  el('gk-proef-coach')?.remove();
  el('gk-proef-eind')?.remove();
  // Runs in the order of the list: the settings first, then what beginTestDrive() returned. When
  // the race never came, only the settings are in it.
  for (const giveBack of drive.giveBack) giveBack();
}

/** Leaves the test drive for the circuits or the main menu. */
function gk154ProefEinde(to: 'race' | 'menu'): void {
  // The race ends before its settings go back, and the circuits or the menu come last, when the
  // player's own settings are in place again.
  endRace(state);
  giveTestDriveBack();
  if (to === 'race') showCircuits();
  else {
    showScreen('scr-start');
    toonMenu('hoofd');
  }
}

/**
 * Shows the end card, in its happy form only if the player became the devil. The card ends nothing
 * by itself: its buttons do, through gk154ProefEinde().
 */
function gk154ProefKlaar(succeeded: boolean): void {
  // Once a time limit has passed, the coach calls this again at each look, every 120 ms. The check
  // for the card keeps it to one, so the first call decides which text it shows.
  if (!GK154_PROEF || el('gk-proef-eind')) return;
  showCard(
    'gk-proef-eind',
    succeeded ? '🔥😈🔥' : '🏁',
    succeeded
      ? gkT(
          'Zo word je de Grimmox Korvel 868!',
          'That’s how you become the Grimmox Korvel 868!',
          'So wirst du der Grimmox Korvel 868!',
          '¡Así te conviertes en el Grimmox Korvel 868!',
        )
      : gkT('Proefrit klaar', 'Test drive done', 'Probefahrt beendet', 'Prueba terminada'),
    [
      make('p', {
        tekst: gkT(
          'In een echte race stuur je zelf naar de 3 rode duivelsstenen. Pak ze, rij door een box en stop het rad op de duivel. Dan krijg je na de race tot 333 tokens extra.',
          'In a real race you steer to the 3 red grimmox stones yourself. Take them, drive through a box and stop the wheel on the grimmox. That earns you up to 333 extra tokens after the race.',
          'Im echten Rennen lenkst du selbst zu den 3 roten Teufelssteinen. Nimm sie, fahr durch eine Box und stopp das Rad beim Teufel. Das bringt dir nach dem Rennen bis zu 333 Tokens extra.',
          'En una carrera de verdad conduces tú hasta las 3 piedras rojas del diablo. Cógelas, pasa por una caja y para la ruleta en el diablo. Ganarás hasta 333 tokens extra.',
        ),
      }),
    ],
    [
      {
        tekst: `🏁 ${gkT('Start je eerste race', 'Start your first race', 'Starte dein erstes Rennen', 'Empieza tu primera carrera')}`,
        doe: () => gk154ProefEinde('race'),
      },
      {
        tekst: gkT('Naar het menu', 'To the menu', 'Zum Menü', 'Al menú'),
        doe: () => gk154ProefEinde('menu'),
      },
    ],
  );
}

/** What the coach says; `now` asks for the press. */
function advice(race: RaceState): { now?: true; first?: string; text: string } {
  // The stages are tested from the last to the first, and the first that fits wins: devil,
  // spinning wheel, stones complete, still collecting.
  const { duivel, _rood: stones } = race;
  const { it } = race.cars[0];
  // Without a list of stones it counts 3, and the last case then reads "0 / 3".
  const n = stones?.lijst.length ?? 3;
  if (duivel)
    return {
      first: gkT(
        '😈 Je bent de GRIMMOX KORVEL 868!',
        '😈 You are the GRIMMOX KORVEL 868!',
        '😈 Du bist der GRIMMOX KORVEL 868!',
        '😈 ¡Eres el GRIMMOX KORVEL 868!',
      ),
      text: gkT(
        ' 60 seconden onkwetsbaar, wie je raakt vliegt van de baan.',
        ' 60 seconds invulnerable, whoever you touch flies off the track.',
        ' 60 Sekunden unverwundbar, wen du berührst, der fliegt von der Strecke.',
        ' 60 segundos invulnerable: a quien toques sale volando.',
      ),
    };
  // Counts only for a wheel with duivelRad whose rad is still above WHEEL.stop. Otherwise the
  // cases below decide.
  if (it?.duivelRad && it.rad > WHEEL.stop) {
    // With 8 pictures, for example, NOW would be 6.5: at position 6.4 the player still reads the
    // explanation, from 6.5 on the call to press.
    if (gkRadPos(it) >= NOW)
      return {
        now: true,
        text: gkT(
          'NU! Druk op je itemknop!',
          'NOW! Press your item button!',
          'JETZT! Drück deine Itemtaste!',
          '¡AHORA! ¡Pulsa tu botón de objeto!',
        ),
      };
    return {
      text:
        keuze.besturing === 'mobiel'
          ? gkT(
              'Het rad draait. Tik op het vakje als de duivel 😈 erin staat.',
              'The wheel is spinning. Tap the slot when the grimmox 😈 is in it.',
              'Das Rad dreht sich. Tipp auf das Feld, wenn der Teufel 😈 darin steht.',
              'La ruleta gira. Toca la casilla cuando el diablo 😈 esté dentro.',
            )
          : gkT(
              'Het rad draait. Druk op je itemknop (E, of tik op het vakje links) als de duivel 😈 in het vakje staat.',
              'The wheel is spinning. Press your item button (E, or tap the slot on the left) when the grimmox 😈 is in the slot.',
              'Das Rad dreht sich. Drück deine Itemtaste (E, oder tipp auf das Feld links), wenn der Teufel 😈 im Feld steht.',
              'La ruleta gira. Pulsa tu botón de objeto (E, o toca la casilla de la izquierda) cuando el diablo 😈 esté en la casilla.',
            ),
    };
  }
  // Goes by duivelKans and doesn't compare the number of stones taken with n. A car without an
  // item object falls through to the count below.
  if (it && it.duivelKans > 0)
    return {
      text: gkT(
        `✅ Alle ${n} stenen! De auto rijdt nu door een itembox, dan gaat het rad draaien.`,
        `✅ All ${n} stones! The car now drives through an item box, and the wheel starts to spin.`,
        `✅ Alle ${n} Steine! Das Auto fährt jetzt durch eine Itembox, dann dreht sich das Rad.`,
        `✅ ¡Las ${n} piedras! El coche pasa ahora por una caja y la ruleta empieza a girar.`,
      ),
    };
  // The count is joined by non-breaking spaces, so "1 / 3" can't be split over two lines.
  return {
    text: gkT(
      'Kijk: de auto rijdt naar de rode duivelsstenen in de bochten. ',
      'Look: the car drives to the red grimmox stones in the bends. ',
      'Schau: Das Auto fährt zu den roten Teufelssteinen in den Kurven. ',
      'Mira: el coche va a por las piedras rojas del diablo en las curvas. ',
    ),
    first: `${stones?.rood ?? 0}\u00a0/\u00a0${n}`,
  };
}

/** The panel at the edge of the race view, and whoever keeps it up to date. */
function gk154Coach(race: RaceState, drive: TestDrive): void {
  // Panel and line stay the same elements during the whole drive; only the children of the line
  // are replaced.
  const line = make('p');
  const panel = make(
    'aside',
    { id: 'gk-proef-coach', attr: { 'aria-live': 'polite' } },
    make(
      'div',
      {},
      make('small', {
        tekst: `${gkT('PROEFRIT', 'TEST DRIVE', 'PROBEFAHRT', 'PRUEBA')} · ${gkT('de auto rijdt zelf', 'the car drives itself', 'das Auto fährt selbst', 'el coche conduce solo')}`,
      }),
      line,
    ),
    makeButton({
      tekst: `✕ ${gkT('Stoppen', 'Stop', 'Beenden', 'Parar')}`,
      // The panel hangs inside the stage, so without this the click would travel on to whatever
      // listens there.
      onClick: (e) => {
        e.stopPropagation();
        // Stopping shows the end card too, so the player chooses where to go instead of being
        // dropped somewhere.
        gk154ProefKlaar(false);
      },
    }),
  );
  mustFind('stage').append(panel);
  let said = '';
  const look = (): void => {
    const { duivel, raceTime } = race;
    // The start lights come first.
    panel.hidden = race.countdown > 0;
    // Keeps the time of the first look that saw the devil; later looks don't move it.
    if (duivel) drive.devilAt ??= raceTime;
    // Ends 14 seconds into the devil ride, or sooner when the devil is over. A ride first seen at
    // 95 s brings the card at the first look after 109 s.
    if (drive.devilAt !== null && (!duivel || raceTime > drive.devilAt + ENOUGH.devil)) {
      gk154ProefKlaar(true);
      return;
    }
    // For a player who keeps missing the devil. There is no return here, so the advice goes on
    // being updated under the card.
    if (raceTime > ENOUGH.all) gk154ProefKlaar(false);
    const { now, first = '', text } = advice(race);
    panel.classList.toggle('nu', now === true);
    // Looks come about eight times a second. Without this the line would be rebuilt each time, and
    // a screen reader could announce the same text over and over.
    if (said === first + text) return;
    said = first + text;
    const bold = first && make('b', { tekst: first });
    // As the devil the bold part is a headline before the text; otherwise it is the stone count
    // after it. Without a bold part an empty string goes in, which shows nothing.
    line.replaceChildren(...(duivel ? [bold, text] : [text, bold]));
  };
  // Looks once right away, so the panel has its text, and is hidden during the countdown, before
  // the first interval is over.
  look();
  drive.coach = setInterval(look, LOOKS);
}

/** Starts the test drive, unless it runs or no road is open. */
async function gk154ProefStart(): Promise<void> {
  const roads = CIRCUITS.filter(({ soort }) => !soort).map(({ id }) => id);
  // Takes the first open one: if 'kust' is closed and 'duin' is open, it is 'duin'. The other
  // circuits, those without a soort, come after the four favourites.
  const circuit = [...CIRCUITS_FOR_IT, ...roads].find(circuitBeschikbaar);
  // Nothing is borrowed yet at this point, so there is nothing to give back.
  if (GK154_PROEF || !circuit) return;
  // What an earlier race borrowed goes back first.
  endRace(state);
  // The settings are borrowed while this object is built, so before bootRace() makes the race.
  const drive: TestDrive = {
    giveBack: [
      borrowSettings({
        modus: 'oefen',
        niveau: 'easy',
        weer: 'droog',
        rondes: keuze.rondes,
        circuit: keuze.circuit,
      }),
    ],
    devilAt: null,
  };
  // Set before the wait below, so that a second start, or nextStep(), sees a running drive while
  // the race is still loading.
  GK154_PROEF = drive;
  // The race as it was before loading, to tell afterwards whether a new one has really come.
  const before = state;
  skipFilm();
  await bootRace(circuit);
  // The drive may have been given back during the wait, or another one begun. This call then no
  // longer owns anything and leaves it all alone.
  if (GK154_PROEF !== drive) return;
  // No race, still the old one, or one that is already done: no coach will start and no end card
  // will come, so the settings must go back here.
  if (!state || state === before || state.raceDone) {
    giveTestDriveBack();
    return;
  }
  // Goes into the same list as the settings, so giveTestDriveBack() undoes it on the same way out.
  drive.giveBack.push(beginTestDrive(state));
  skipIntro();
  gk154Coach(state, drive);
}

/** Asks, once, whether the player wants to see how he becomes the devil. */
export function gk154ProefVraag(): void {
  // Both the end of the tour and nextStep() call this, so it may come while the card is already
  // up.
  if (gk154().proef || el('gk-proef-vraag')) return;
  // Each button calls this before it does anything else, so the question counts as answered even
  // when the race then fails to come.
  const answered = (): unknown => gk154Zet('proef', 1);
  showCard(
    'gk-proef-vraag',
    '🏎️😈',
    gkT(
      'Proefrit door de duivelsronde?',
      'A test drive through the grimmox lap?',
      'Probefahrt durch die Teufelsrunde?',
      '¿Una prueba por la vuelta del diablo?',
    ),
    [
      make('p', {
        tekst: gkT(
          'Je auto rijdt zelf naar de 3 rode duivelsstenen en door een itembox. Jij hoeft alleen op het goede moment je itemknop in te drukken. Zo zie je meteen hoe je de Grimmox Korvel 868 wordt.',
          'Your car drives itself to the 3 red grimmox stones and through an item box. You only press your item button at the right moment. That shows you how to become the Grimmox Korvel 868.',
          'Dein Auto fährt selbst zu den 3 roten Teufelssteinen und durch eine Itembox. Du drückst nur im richtigen Moment deine Itemtaste. So siehst du gleich, wie du der Grimmox Korvel 868 wirst.',
          'Tu coche va solo a por las 3 piedras rojas del diablo y pasa por una caja. Tú solo pulsas el botón de objeto en el momento justo. Así ves cómo te conviertes en el Grimmox Korvel 868.',
        ),
      }),
      make('small', {
        tekst: gkT(
          'Duurt ongeveer 2 minuten en telt nergens mee. Je kunt hem altijd stoppen.',
          'Takes about 2 minutes and counts for nothing. You can stop at any time.',
          'Dauert etwa 2 Minuten und zählt nirgends. Du kannst jederzeit aufhören.',
          'Dura unos 2 minutos y no cuenta para nada. Puedes parar cuando quieras.',
        ),
      }),
    ],
    [
      {
        tekst: `😈 ${gkT('Ja, proefrit!', 'Yes, test drive!', 'Ja, Probefahrt!', '¡Sí, a probar!')}`,
        doe: () => {
          answered();
          void gk154ProefStart();
        },
      },
      {
        tekst: `🏁 ${gkT('Nee, meteen racen', 'No, race right away', 'Nein, gleich Rennen fahren', 'No, a correr ya')}`,
        // Presses the menu's own button, so this takes the same way as a player who taps it.
        doe: () => {
          answered();
          mustFind('btn-naar-circuits').click();
        },
      },
      {
        tekst: gkT('Naar het menu', 'To the menu', 'Zum Menü', 'Al menú'),
        link: true,
        // Opens nothing: it only puts the focus on the start button, without letting the menu
        // scroll.
        doe: () => {
          answered();
          mustFind('btn-naar-circuits').focus({ preventScroll: true });
        },
      },
    ],
  );
}
