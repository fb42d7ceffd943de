/** What a race means between friends: who was faster, and whom to challenge next. */
import { vrijeRit } from '../../career/career';
import { runningChallenge } from '../../career/challenge';
import { gk154, gk154Zet } from '../../career/firststeps';
import { nowOpen } from '../../career/texts';
import { hoogsteOpenNiveau, NIV_ORDE } from '../../career/unlock';
import { formatTime, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import { accounts } from '../../online/accounts';
import { lapToShare } from '../../online/friendcode';
import { startHosted } from '../../online/hosted';
import { gkVriendRitMelden } from '../../online/rides';
import { countsForPlayer, state } from '../../race/model/state';
import type { RaceState } from '../../race/model/types';
import type { RaceResult } from '../../race/rules/finish';
import { friendIn, VRIEND } from '../../race/rules/friend';
import { make, makeButton, mustFind } from '../base/dom';
import { fitResult } from '../base/resultfit';
import { fetchRewards, rewardInShort, startRewards } from './rewards';
import { openDeelDialoog } from './share';
import { gkTijden } from './times';

/** The server has counted a ride by then (ms). */
const AFTER_RIDE = 800;
/** Levels at which a friend is suggested once more. */
const LEVELS = [5, 3] as const;

/** Says whether the friend's lap was beaten; as fast isn't faster. */
export function vriendUitslag({ race, fastestLap }: RaceResult): void {
  const friend = vrijeRit() ? friendIn(race) : null;
  if (!friend || fastestLap === null) return;
  const { naam, lengte } = friend;
  const ahead = Math.round((lengte - fastestLap) * 1000) / 1000;
  const apart = Math.abs(ahead).toFixed(2);
  const [mine, theirs] = [formatTime(fastestLap), formatTime(lengte)];
  mustFind('res-line').append(
    make('span', {
      klasse: ahead > 0 ? 'res-uitdaging ok' : 'res-uitdaging',
      tekst:
        ahead > 0
          ? gkT(
              `🏆 Je hebt ${naam} verslagen! ${mine} tegen ${theirs} (${apart} s sneller)`,
              `🏆 You beat ${naam}! ${mine} against ${theirs} (${apart} s faster)`,
              `🏆 Du hast ${naam} geschlagen! ${mine} gegen ${theirs} (${apart} s schneller)`,
              `🏆 ¡Has ganado a ${naam}! ${mine} contra ${theirs} (${apart} s más rápido)`,
            )
          : gkT(
              `${naam} is nog ${apart} s sneller (${theirs}). Probeer het nog een keer!`,
              `${naam} is still ${apart} s faster (${theirs}). Try again!`,
              `${naam} ist noch ${apart} s schneller (${theirs}). Versuch es noch einmal!`,
              `${naam} aún es ${apart} s más rápido (${theirs}). ¡Inténtalo otra vez!`,
            ),
    }),
  );
}

/** The friend whom a race was against, and whether the server has heard of it. */
const reported = new WeakMap<RaceState, { naam: string; heard: Promise<boolean> }>();

/** Tells the server, once a race, that a friend's challenge was raced, which pays both. */
export function reportRide({ race, fastestLap }: RaceResult): void {
  const friend = vrijeRit() ? friendIn(race) : null;
  if (!friend?.van || fastestLap === null || !accounts || reported.has(race)) return;
  const { van, naam, circuit } = friend;
  reported.set(race, { naam, heard: gkVriendRitMelden({ van, naam, circuit }) });
}

/** What that ride brings: rewards that wait, and for a guest what signing in would bring. */
export async function tellRide(result: RaceResult): Promise<void> {
  const { race } = result;
  // A race that the time-out ended never came to the line.
  reportRide(result);
  const ride = reported.get(race);
  if (!ride || !accounts) return;
  const { naam, heard } = ride;
  const signedIn = accounts.signedIn();
  if (await heard) setTimeout(fetchRewards, AFTER_RIDE);
  if (signedIn || state !== race) return;
  mustFind('res-line').append(
    make(
      'span',
      { klasse: 'gk-vr-gast' },
      `🎁 ${gkT(
        `Log in of maak een account: dan krijg jij 250 tokens en ${naam} 500 tokens en 3 gems.`,
        `Sign in or create an account: you get 250 tokens and ${naam} gets 500 tokens and 3 gems.`,
        `Melde dich an: du bekommst 250 Tokens und ${naam} 500 Tokens und 3 Gems.`,
        `Inicia sesión: tú 250 tokens y ${naam} 500 tokens y 3 gemas.`,
      )}`,
      makeButton({
        klasse: 'btn ghost',
        tekst: gkT('Inloggen', 'Sign in', 'Anmelden', 'Entrar'),
        onClick: () => accounts?.open(),
      }),
    ),
  );
  fitResult();
}

/** The button that challenges a friend shows where there is a lap to send. */
export function offerChallenge({ race }: RaceResult): void {
  mustFind('btn-vriend').hidden = !vrijeRit() || !lapToShare(race.circuitDef.id);
}

/** Why a friend is suggested now: after the first race, on the third and on the fifth level. */
function popReason(): 1 | 3 | 5 | null {
  const steps = gk154();
  if (!steps.v1) {
    gk154Zet('v1', 1);
    return 1;
  }
  // The day's challenge opens all levels for as long as it runs: no news.
  if (steps.gedeeld || runningChallenge()) return null;
  const level = NIV_ORDE.indexOf(hoogsteOpenNiveau()) + 1;
  const reason = LEVELS.find((nr) => level >= nr && !steps[`v${nr}`]);
  if (!reason) return null;
  // Who hears it on the fifth level needn't hear it for the third.
  for (const nr of LEVELS) if (nr <= reason) gk154Zet(`v${nr}`, 1);
  return reason;
}

const heading = (reason: 1 | 3 | 5): string => {
  const { naam } = NIVEAUS[hoogsteOpenNiveau()];
  return reason === 1
    ? gkT(
        'Je eerste race zit erop!',
        'Your first race is done!',
        'Dein erstes Rennen ist geschafft!',
        '¡Primera carrera hecha!',
      )
    : nowOpen(naam);
};

/** A number stays on one line with the coin or gem that follows it. */
const keepTogether = (text: string): string => text.replaceAll(/ (?=[🪙💎])/gu, '\u00a0');

/** A card among the news of the result, which covers nothing, that suggests challenging a friend. */
function gk154VriendPop(reason: 1 | 3 | 5, circuit: string): HTMLElement {
  const button = gkT(
    'Daag een vriend uit',
    'Challenge a friend',
    'Freund herausfordern',
    'Reta a un amigo',
  );
  const bring = rewardInShort();
  const close = (): void => {
    card.remove();
    fitResult();
  };
  const card = make(
    'section',
    { id: 'gk-vriend-pop' },
    make('small', { tekst: `🏁 ${heading(reason)}` }),
    make('b', { tekst: button }),
    make('p', {
      tekst: gkT(
        'Stuur je snelste ronde naar een vriend. Hij racet tegen jouw geest-auto en ziet meteen of hij sneller is.',
        'Send your fastest lap to a friend. They race against your ghost car and see right away if they are faster.',
        'Schick deine schnellste Runde an einen Freund. Er fährt gegen dein Geisterauto und sieht gleich, ob er schneller ist.',
        'Envía tu vuelta más rápida a un amigo. Correrá contra tu coche fantasma y verá enseguida si es más rápido.',
      ),
    }),
    bring !== null && make('p', { klasse: 'vp-bel', tekst: `🎁 ${keepTogether(bring)}` }),
    make('small', {
      tekst: gkT(
        `Dit kan altijd: na elke race met "${button}", en een uitdaging invoeren doe je in het menu.`,
        `You can always do this: after every race with "${button}", and you enter a challenge in the menu.`,
        `Geht immer: nach jedem Rennen über „${button}“.`,
        `Siempre puedes: tras cada carrera con "${button}".`,
      ),
    }),
    make(
      'div',
      {},
      makeButton({
        klasse: 'btn ghost',
        tekst: gkT('Later', 'Later', 'Später', 'Luego'),
        onClick: close,
      }),
      makeButton({
        // Loud is only what the result itself offers.
        klasse: 'btn plaat stil',
        tekst: `📤 ${gkT('Uitdagen', 'Challenge', 'Herausfordern', 'Retar')}`,
        onClick: () => {
          close();
          openDeelDialoog(circuit);
        },
      }),
    ),
  );
  return card;
}

/** Suggests it at the right moment; who races a friend already needs no suggestion. */
export function suggestFriend({ race }: RaceResult, place: HTMLElement): void {
  const { id } = race.circuitDef;
  if (!countsForPlayer(race) || !vrijeRit() || VRIEND() || !lapToShare(id)) return;
  const reason = popReason();
  if (reason) place.append(gk154VriendPop(reason, id));
}

export function startFriends(): void {
  startRewards();
  startHosted();
  mustFind('btn-vriend').addEventListener('click', () => {
    if (state) openDeelDialoog(state.circuitDef.id);
  });
  mustFind('btn-tijden').addEventListener('click', () => gkTijden());
}
