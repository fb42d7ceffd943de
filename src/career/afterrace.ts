/** What a finished race adds besides tokens: counters, gems, and a cup's prize. */
import { ownValue } from '../core/base/storage';
import { __t, gkT } from '../core/base/text';
import { C } from './career';
import { runningCup } from './cups';
import { gkEdel, gkEdelBewaar } from './gems';
import { missiesVanVandaag, readyMissions, reeksStaat } from './missions';
import type { FinishedRace, Reward } from './reward';
import { countRace } from './stats';
import { newTrophies } from './trophies';

/** Counts the race and tells of missions and trophies that wait to be collected. */
export function countForMissions({ nieuwOpen }: Reward, { race, pos }: FinishedRace): void {
  // The day's missions are drawn before the race counts.
  missiesVanVandaag();
  reeksStaat();
  countRace(race, pos);
  const ready = readyMissions();
  if (ready) nieuwOpen.push(`m:${ready}`);
  for (const id of newTrophies()) nieuwOpen.push(`t:${id}`);
}

/** Gems for the places on the podium, for the first podium on a circuit, and for each medal. */
const PODIUM = [5, 3, 1];
const FIRST_PODIUM = 5;
const MEDALS = [1, 2, 3, 5];
/** Tokens for today's challenge. */
const CHALLENGE = 150;
const CUP = { tokens: 1000, gems: 5 };

function earnGems(n: number): void {
  if (!n) return;
  const gems = gkEdel();
  gems.n += n;
  gems.totaal += n;
  gkEdelBewaar();
}

export function payGems(reward: Reward, ride: FinishedRace): void {
  const { race, pos, vrij, firstPodium, medalBefore } = ride;
  if (!vrij) return;
  const regels: { tekst: string; n: number }[] = [];
  const add = (n: number, tekst: string): void => {
    if (n) regels.push({ tekst, n });
  };
  add(
    race._sp.edel,
    gkT(
      'Edelstenen van de baan',
      'Gems from the track',
      'Edelsteine von der Strecke',
      'Gemas de la pista',
    ),
  );
  if (race.kind.has.medals) {
    const medal = ownValue(C().medaille ?? {}, race.circuitDef.id) ?? 0;
    add(
      MEDALS.slice(medalBefore, medal).reduce((sum, n) => sum + n, 0),
      gkT('Nieuwe medaille', 'New medal', 'Neue Medaille', 'Nueva medalla'),
    );
  } else if (pos <= PODIUM.length) {
    add(PODIUM[pos - 1], `${gkT('Podium P', 'Podium P', 'Podium P', 'Podio P')}${pos}`);
    if (firstPodium)
      add(
        FIRST_PODIUM,
        gkT(
          'Eerste podium op dit circuit',
          'First podium on this track',
          'Erstes Podium auf dieser Strecke',
          'Primer podio en este circuito',
        ),
      );
  }
  const totaal = regels.reduce((sum, { n }) => sum + n, 0);
  earnGems(totaal);
  reward.edel = { regels, totaal, saldo: gkEdel().n };
}

/** All tokens so far once more, while that is announced. */
export function payTwice({ demo, regels }: Reward): void {
  const n = regels.reduce((sum, line) => sum + line.n, 0);
  if (!demo || n <= 0) return;
  const tekst = gkT(
    'Actie: dubbele tokens',
    'Event: double tokens',
    'Aktion: doppelte Tokens',
    'Evento: tokens dobles',
  );
  regels.push({ tekst, sub: '🎉', n });
}

/** The first win of a one-make cup. */
export function payCup(reward: Reward, { pos }: FinishedRace): void {
  const cup = runningCup();
  const won = (C().merkWins ??= {});
  if (!cup || !reward.demo || pos !== 1 || ownValue(won, cup.id)) return;
  won[cup.id] = true;
  reward.regels.push({
    tekst: gkT('Merkrace gewonnen', 'One-make race won', 'Markenrennen gewonnen', 'Copa ganada'),
    sub: cup.naam,
    n: CUP.tokens,
  });
  earnGems(CUP.gems);
  if (!reward.edel) return;
  reward.edel.regels.push({ tekst: cup.naam, n: CUP.gems });
  reward.edel.totaal += CUP.gems;
  reward.edel.saldo = gkEdel().n;
}

/** The first time that today's challenge is won. */
export function payChallenge(reward: Reward, { challenge, multi }: FinishedRace): void {
  if (reward.demo && challenge?.gehaald && !challenge.al)
    reward.regels.push({ tekst: __t('Uitdaging van vandaag'), n: Math.round(CHALLENGE * multi) });
}
