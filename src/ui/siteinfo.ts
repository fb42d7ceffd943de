/** What the menu and the result say to a player of the car website. */

import { raceType } from '../career/garagecar';
import { credits, creditsVoorRace } from '../career/wallet';
import { __t, currentLanguage, gkT } from '../core/base/text';
import { CAR_TYPES } from '../data/cartypes';
import { clientIsReal } from '../online/client';
import { gtActief, gtUitslag, site } from '../online/site';
import type { RaceResult } from '../race/rules/finish';
import { account, attemptsLeft, NIVEAUS, officieel } from '../race/setup/settings';
import { el, make, setText } from './base/dom';

/**
 * The _top target opens the page in the whole window, also when the game runs inside a frame.
 */
const siteLink = (tekst: string): HTMLElement =>
  make('a', { tekst, attr: { href: '/race.html#speel', target: '_top' } });

/** The car, and the player with their tokens. */
function tekenVehInfo(): void {
  const line = el('veh-info');
  if (!line) return;
  line.hidden = !clientIsReal;
  const drives = gkT('Je rijdt met: ', 'You drive: ', 'Du fährst: ', 'Conduces: ');
  const car = make('b', { tekst: __t(CAR_TYPES[raceType()].naam) });
  const balance = `${credits.saldo.toLocaleString(currentLanguage())} tokens`;
  const choose = gkT('Naam kiezen', 'Choose a name', 'Namen wählen', 'Elegir nombre');
  const signIn = gkT(
    'Log in op de site om voor de prijs mee te doen',
    'Sign in on the site to race for the prize',
    'Melde dich auf der Seite an, um um den Preis zu fahren',
    'Inicia sesión en el sitio para competir por el premio',
  );
  // Signed in, the line shows the name, or a link to choose one while there is none, followed by
  // the balance. Otherwise only the invitation to sign in is shown, without a balance.
  const player = gtActief()
    ? [site.naam ? make('b', { tekst: site.naam }) : siteLink(choose), ` · ${balance}`]
    : [signIn];
  line.replaceChildren(drives, car, make('br'), ...player);
}

/** The official attempts that are left, or why the last race didn't start. */
function renderAttemptsInfo(): void {
  const line = el('attempts-info');
  if (!line) return;
  line.hidden = !gtActief();
  const left = attemptsLeft();
  const all = account.attemptsPerMonth;
  // A refusal goes before the count, in the style as well as in the text: with 3 attempts left and
  // a refusal set, the line looks empty and shows the refusal. The count shows only without one,
  // and 0 left gives the sentence about next month.
  line.className = left && !site.refused ? 'attempts' : 'attempts leeg';
  line.textContent =
    site.refused ||
    (left
      ? gkT(
          `Nog ${left} van de ${all} pogingen deze maand`,
          `${left} of ${all} attempts left this month`,
          `Noch ${left} von ${all} Versuchen diesen Monat`,
          `Quedan ${left} de ${all} intentos este mes`,
        )
      : gkT(
          `Je hebt je ${all} pogingen voor deze maand al gebruikt — volgende maand weer opnieuw.`,
          `You have used your ${all} attempts this month — next month you get new ones.`,
          `Du hast deine ${all} Versuche diesen Monat schon genutzt — nächsten Monat geht es weiter.`,
          `Ya has usado tus ${all} intentos de este mes: el mes que viene tendrás otros.`,
        ));
}

/**
 * Does nothing unless the client is real. The lines are filled and unhidden before the scroll,
 * because a hidden element has no place to scroll to.
 */
export function drawSiteLines(): void {
  if (!clientIsReal) return;
  tekenVehInfo();
  renderAttemptsInfo();
  // The line lies below the menu's tiles.
  if (site.turnedAway) el('attempts-info')?.scrollIntoView({ block: 'center' });
  // Cleared after use, so a later drawing doesn't scroll the page again for the same refusal.
  site.turnedAway = false;
  const rules = el('gt-regels');
  if (!rules) return;
  rules.hidden = false;
  rules.setAttribute('href', '/race.html');
  rules.setAttribute('target', '_top');
}

/** What a finished race is worth on the site. */
function siteTokens({ race, positie }: RaceResult): number {
  const { lapTimes } = race.cars[0];
  // True when the last lap is the fastest or equals it; a race of one lap doesn't count, since its
  // only lap would win by itself. Times of 62 and 60 give true, 60 and 62 give false.
  const bestLast = lapTimes.length > 1 && lapTimes.at(-1) === Math.min(...lapTimes);
  const base = creditsVoorRace(positie, officieel(), bestLast);
  // Length counts in units of three laps with a ceiling of 4: 6 laps double the base, 12 or more
  // give four times as much, and 1 lap gives a third. Rounding comes last, after the factor of the
  // level.
  return Math.round(base * Math.min(4, race.path.laps / 3) * NIVEAUS[race.niveau].credits);
}

/** The tokens that the site pays for a race; its answer may come later. */
export function tellSiteTokens(result: RaceResult, place: HTMLElement): void {
  if (credits.demo || !result.gehaald) return;
  const tokens = siteTokens(result);
  const line = make('p', { id: 'res-credits' });
  const draw = (): void =>
    setText(
      line,
      gtUitslag.tekst ||
        gkT(
          `+${tokens} tokens · wordt bijgeschreven na controle`,
          `+${tokens} tokens · added after a check`,
          `+${tokens} Tokens · werden nach einer Prüfung gutgeschrieben`,
          `+${tokens} tokens · se añadirán tras una comprobación`,
        ),
    );
  // There is room for one callback, so a later result takes over from this one. The draw right
  // after it shows the expected amount, or the answer if its text is there already.
  gtUitslag.changed = draw;
  draw();
  place.append(line);
}
