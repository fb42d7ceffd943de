/** The pause screen. */
import { edition } from '../core/base/gameparts';
import { keuze } from '../core/base/settings';
import { __t, gkT } from '../core/base/text';
import { togglePauze } from '../race/controls/pause';
import { canTilt, STEERING } from '../race/controls/tilt';
import { state } from '../race/model/state';
import type { RaceState } from '../race/model/types';
import { endRace } from '../race/rules/leave';
import { account, attemptsLeft, toonTouch } from '../race/setup/settings';
import { el, make, mustFind, setText } from './base/dom';
import { toonMenu } from './base/menu';
import { showScreen } from './base/screens';
import { raceAgain } from './picker/racestart';
import { QUALITY_IN_RACE } from './settings/graphics';
import { drawSetting, HANDLING } from './settings/settings';
import { tekenGeluidKnoppen } from './settings/soundcontrols';

/** What stopping costs now, in pieces: a piece in a list of its own is stressed. */
function explanation(): (string | [string])[] {
  if (keuze.modus !== 'officieel')
    return [__t('Dit is een'), [__t('oefenrit')], __t('. Stoppen of opnieuw beginnen kost niets.')];
  if (keuze.klasse === 'open')
    return [
      __t('Officiële rit in de'),
      [__t('open klasse')],
      __t('. Stoppen kost hier geen kans, maar alleen een uitgereden race komt op het scorebord.'),
    ];
  if (!account.ingelogd)
    return [
      edition.website
        ? __t(
            'Je bent niet ingelogd, dus deze rit telt niet mee voor het scorebord. Log in via Mijn Garage om officieel mee te doen.',
          )
        : __t(
            'Losse versie: je tijden blijven op dit apparaat. Stoppen of opnieuw beginnen kost niets.',
          ),
    ];
  const remaining = Math.max(0, attemptsLeft() - 1);
  return [
    __t('Dit is een'),
    [__t('officiële poging')],
    __t('. Stop je nu, dan telt deze rit als gebruikte kans. Je hebt er daarna nog'),
    [`${remaining} ${__t('van de')} ${account.attemptsPerMonth}`],
    __t(
      'over deze maand. Alleen een uitgereden race kan in de prijzen vallen, dus rijd hem liever uit.',
    ),
  ];
}

/** Writes the explanation and shows the restart only where it is free. */
function vulPauzeScherm({ selfDriving }: RaceState): void {
  const info = mustFind('pauze-info');
  info.replaceChildren();
  for (const piece of explanation()) {
    const tekst = typeof piece === 'string' ? piece : piece[0];
    if (info.childNodes.length > 0 && !tekst.startsWith('.')) info.append(' ');
    info.append(typeof piece === 'string' ? tekst : make('b', { tekst }));
  }
  setText(
    el('btn-pauze-verder'),
    `▶ ${gkT('Verder rijden', 'Continue', 'Weiterfahren', 'Continuar')}`,
  );
  setText(el('btn-pauze-opnieuw'), `↺ ${gkT('Opnieuw', 'Restart', 'Neustart', 'Reiniciar')}`);
  setText(el('btn-pauze-stop'), `☰ ${gkT('Naar menu', 'Main menu', 'Zum Menü', 'Menú')}`);
  // Where the computer drives, as in the test drive, it would begin a race like any other.
  mustFind('btn-pauze-opnieuw').hidden = keuze.modus === 'officieel' || selfDriving;
}

/** The settings that one may change in the middle of a race; they hold at once. */
export function drawPauseSettings(): void {
  tekenGeluidKnoppen(mustFind('pauze-geluid'));
  drawSetting(mustFind('gk219-pz'), HANDLING, 'pz-rijgevoel');
  drawSetting(mustFind('gk203-pz'), QUALITY_IN_RACE, 'pz-kwaliteit');
  const steering = mustFind('gk-pauze-sturen');
  steering.hidden = !toonTouch() || !canTilt();
  drawSetting(steering, STEERING, 'pz-sturen');
}

export function showPause(race: RaceState, open: boolean): void {
  const screen = mustFind('scr-pauze');
  if (open) {
    vulPauzeScherm(race);
    drawPauseSettings();
  }
  screen.hidden = !open;
  if (open) mustFind('btn-pauze-verder').focus({ preventScroll: true });
}

/** A race that ends takes its pause along, or what tells of a crash would lie under it. */
export function hidePause(): void {
  mustFind('scr-pauze').hidden = true;
}

/** A race that crashed has left nothing but its message. */
export const hasCrashed = (): boolean =>
  state === null && document.documentElement.classList.contains('race');

export function goToMainMenu(): void {
  showScreen('scr-start');
  toonMenu('hoofd');
}

export function startPause(): void {
  mustFind('btn-pauze-verder').addEventListener('click', togglePauze);
  mustFind('btn-pauze-opnieuw').addEventListener('click', () => {
    endRace(state);
    raceAgain();
  });
  mustFind('btn-pauze-stop').addEventListener('click', () => {
    endRace(state);
    goToMainMenu();
  });
  document.addEventListener('keydown', (e) => {
    if (!hasCrashed() || (e.key !== 'Enter' && e.key !== 'Escape')) return;
    // Or the same press would go on to the button that now has the focus.
    e.preventDefault();
    goToMainMenu();
  });
  mustFind('hudcv').addEventListener('click', () => {
    if (hasCrashed()) goToMainMenu();
  });
  // Escape in the pause screen goes on with the race; the race's own key handler does it.
  mustFind('scr-pauze').addEventListener('keydown', (e) => {
    if (e.key === 'Enter') e.stopPropagation();
  });
  // Space is the boost: whoever still holds it doesn't mean to drive on.
  for (const kind of ['keydown', 'keyup'] as const)
    mustFind('btn-pauze-verder').addEventListener(kind, (e) => {
      if (e.code === 'Space') e.preventDefault();
    });
}
