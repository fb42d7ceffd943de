/** The next goal in the main menu: how far the car is, and the smartest thing to do about it. */
import { B, vrijeRit } from '../../career/career';
import { raceType } from '../../career/garagecar';
import { gkEdel } from '../../career/gems';
import {
  type Advice,
  carPriceText,
  carText,
  gkKoopLijst,
  gkKoopTekst,
  gkPrijsTekst,
  goalCheck,
  goalLevel,
  type HpGoal,
  levelName,
  type NextGoal,
  nextGoal,
  nextStep,
  starGoal,
  withLevel,
} from '../../career/guide';
import { slotenAan } from '../../career/stars';
import { tnAutoNaam, tnGetal } from '../../career/texts';
import { tnPP } from '../../career/tuning';
import { credits } from '../../career/wallet';
import { media } from '../../core/base/device';
import { clamp } from '../../core/base/math';
import type { LevelId } from '../../core/base/settings';
import { __t, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import { circuitById } from '../../track/model/circuits';
import { el, make, makeButton, mustFind, redraw } from '../base/dom';
import { showCar } from '../garage/showroom';
import { gkUitleg } from './explain';
import { raceForGoal } from './goalrace';
import { gkOpenKoop } from './tomenu';

/** A bar from the car to what is asked of it. */
export function meter(nu: number, doel: number, unit: string): HTMLElement {
  // The width is a rounded percentage held between 4 and 100: 150 of 400 gives 38%, 5 of 400 would
  // give 1% but is drawn as 4% so that a sliver stays visible, and 500 of 400 stops at 100%. The
  // numbers beside the bar are not limited, and the class 'ok' comes as soon as the goal is met
  // exactly.
  const bar = make('i');
  bar.style.width = `${clamp(Math.round((100 * nu) / doel), 4, 100)}%`;
  return make(
    'div',
    { klasse: 'gd-meter' },
    make(
      'small',
      {},
      `${gkT('Jouw auto', 'Your car', 'Dein Auto', 'Tu coche')} `,
      make('b', { tekst: String(nu) }),
    ),
    make('span', { klasse: nu >= doel ? 'ok' : '', attr: { 'aria-hidden': 'true' } }, bar),
    make('small', { tekst: `${doel} ${unit}` }),
  );
}

/** A race toward the goal, and its level. */
function raceButton(tekst: string): HTMLElement {
  // This goal serves the label alone. Without a goal the circuit name is empty and goalLevel is
  // still asked for a level, so there is always something to show.
  const goal = nextGoal();
  const level = levelName(goal?.circuit ?? '', goalLevel(goal));
  return makeButton(
    {
      klasse: 'gd-knop',
      attr: { 'data-k': 'race' },
      // The goal is asked for again at the click, because the card can stay on screen unchanged
      // for a long time. Without a goal the click is passed on to the button that leads to the
      // circuits.
      onClick: () => {
        const goal = nextGoal();
        if (goal) raceForGoal(goal);
        else mustFind('btn-naar-circuits').click();
      },
    },
    make('b', { tekst: `🏁 ${tekst}` }),
    // Without a goal the words name it already.
    make('span', { tekst: tekst.includes(level) ? '›' : `${level} ›` }),
  );
}

/** The button that does what is advised. */
function adviceButton(advice: Advice): HTMLElement {
  // The order of the tests follows the advice: a part to buy, another car, a race for its own
  // sake, and last a race to earn coins. The data-k marks tell the kinds of button apart.
  if (advice.what === 'buy') {
    const { option } = advice;
    return makeButton(
      { klasse: 'gd-knop koop', attr: { 'data-k': 'koop' }, onClick: () => gkOpenKoop(option) },
      make('b', { tekst: gkKoopTekst(option) }),
      make('span', { tekst: gkPrijsTekst(option) }),
    );
  }
  if (advice.what === 'other car') {
    const { type } = advice;
    return makeButton(
      { klasse: 'gd-knop koop', attr: { 'data-k': 'show' }, onClick: () => showCar(type) },
      make('b', { tekst: carText(type) }),
      make('span', { tekst: `${carPriceText(type)} ›` }),
    );
  }
  // Where coins buy nothing that helps, a race is for its own sake too.
  if (advice.what === 'race' || (!advice.next && advice.most === undefined)) {
    // The name on the button is the circuit of the goal, or the level when there is no goal. In
    // that second case raceButton finds the level already in the words and shows a bare arrow
    // instead of repeating it.
    const goal = nextGoal();
    const name = goal ? __t(circuitById(goal.circuit).naam) : NIVEAUS[goalLevel(goal)].naam;
    return raceButton(
      gkT(`Race op ${name}`, `Race on ${name}`, `Rennen auf ${name}`, `Corre en ${name}`),
    );
  }
  // What is left is advice to earn: either there is a next part to save for, or this car has a
  // limit in horsepower and the coins go toward a stronger one.
  return raceButton(
    gkT(
      'Race rijden en munten verdienen',
      'Race and earn coins',
      'Rennen fahren und Münzen verdienen',
      'Correr y ganar monedas',
    ),
  );
}

/**
 * This wording is final, the one below is for a limit that may still shift. powerWords picks
 * between them with advice.forNow when it recommends another car, and uses this one when the
 * player has to save for a stronger car.
 */
const limit = (most: number): string =>
  gkT(
    `Deze auto komt niet boven de ${most} pk.`,
    `This car doesn’t get past ${most} hp.`,
    `Dieses Auto schafft höchstens ${most} PS.`,
    `Este coche no pasa de ${most} CV.`,
  );
const limitForNow = (most: number): string =>
  gkT(
    `Deze auto komt voorlopig niet boven de ${most} pk.`,
    `For now this car doesn’t get past ${most} hp.`,
    `Dieses Auto schafft vorerst höchstens ${most} PS.`,
    `Por ahora este coche no pasa de ${most} CV.`,
  );

/** The gem engine has a step left. */
const gemsHelp = (): boolean => gkKoopLijst().some(({ soort }) => soort === 'edel');

/** How the player earns what brings horsepower. */
function wayToPower(coins: boolean, gems: boolean): string {
  // Coins and gems are named only if they help: both, gems alone, coins alone, or an empty text
  // when neither does. The caller can therefore paste the result behind other sentences without
  // testing it.
  if (coins && gems)
    return gkT(
      'Rij races voor munten, of haal een podium voor gems (Duivelsmotor).',
      'Race for coins, or get a podium for gems (Grimmox engine).',
      'Fahr Rennen für Münzen oder hol ein Podium für Gems (Teufelsmotor).',
      'Corre por monedas o sube al podio por gemas (motor del diablo).',
    );
  if (gems)
    return gkT(
      'Haal een podium voor gems (Duivelsmotor).',
      'Get a podium for gems (Grimmox engine).',
      'Hol ein Podium für Gems (Teufelsmotor).',
      'Sube al podio por gemas (motor del diablo).',
    );
  return coins
    ? gkT(
        'Rij races voor munten.',
        'Race for coins.',
        'Fahr Rennen für Münzen.',
        'Corre por monedas.',
      )
    : '';
}

/** Why that is advised, while a circuit waits for horsepower. */
export function powerWords({ eis, pk }: HpGoal, advice: Advice): string {
  // What is missing, not what is asked: a circuit that wants 400 with a car of 350 gives 50. With
  // advice to buy, the sentence ends in a colon because the buttons with the parts follow it.
  const hp = eis - pk;
  if (advice.what === 'buy')
    return gkT(
      `Je hebt nog ${hp} pk nodig om dit circuit te openen. Koop meer pk:`,
      `You need ${hp} more hp to unlock this track. Buy more hp:`,
      `Dir fehlen ${hp} PS für diese Strecke. Kauf mehr PS:`,
      `Te faltan ${hp} CV para este circuito. Compra más CV:`,
    );
  // The space at the end is part of the text, since the sentences below are glued directly behind
  // it.
  const short = gkT(
    `Je hebt nog ${hp} pk nodig. `,
    `You need ${hp} more hp. `,
    `Dir fehlen ${hp} PS. `,
    `Te faltan ${hp} CV. `,
  );
  if (advice.what === 'other car') {
    // Another car is advised for two reasons. Without most, the player's own other car already has
    // enough and just has to be chosen. With most, the present car stops at that number and the
    // showroom has one that gets further.
    const name = tnAutoNaam(advice.type);
    return (
      short +
      (advice.most === undefined
        ? gkT(
            `Je ${name} heeft er genoeg: kies hem in de showroom.`,
            `Your ${name} has enough: choose it in the showroom.`,
            `${name} hat genug: Wähl das Auto im Showroom.`,
            `Tu ${name} tiene suficientes: elige ese coche en el concesionario.`,
          )
        : `${(advice.forNow ? limitForNow : limit)(advice.most)} ${gkT(
            'Een andere uit de showroom kan verder.',
            'One in the showroom can get further.',
            'Ein anderes im Showroom kann mehr.',
            'Otro del concesionario llega más lejos.',
          )}`)
    );
  }
  if (advice.what === 'race') return short;
  // From here the advice is to earn. A known limit goes first: if this car cannot reach the
  // number, the next part and the lock no longer matter and the advice is to save for a stronger
  // car.
  const { next, locked, most } = advice;
  if (most !== undefined)
    return `${short}${limit(most)} ${gkT(
      'Rij races en spaar voor een sterkere.',
      'Race and save for a stronger one.',
      'Fahr Rennen und spar für ein stärkeres.',
      'Corre y ahorra para uno más fuerte.',
    )}`;
  // Each piece ends in a space or is empty, so they can be joined in any combination without a
  // gap. Coins are suggested when there is a next part to spend them on, gems when the gem engine
  // is on the list.
  const missing = next
    ? gkT(
        `Voor ${next.option.icoon} ${next.option.naam} (+${next.option.pkw} pk) mis je nog ${tnGetal(next.mist)} 🪙. `,
        `For ${next.option.icoon} ${next.option.naam} (+${next.option.pkw} hp) you still need ${tnGetal(next.mist)} 🪙. `,
        `Für ${next.option.icoon} ${next.option.naam} (+${next.option.pkw} PS) fehlen noch ${tnGetal(next.mist)} 🪙. `,
        `Para ${next.option.icoon} ${next.option.naam} (+${next.option.pkw} CV) te faltan ${tnGetal(next.mist)} 🪙. `,
      )
    : '';
  const opens = locked ? `🔒 ${locked}. ` : '';
  return short + missing + opens + wayToPower(!!next, gemsHelp());
}

/** The same for the level that is raced on. */
function levelWords(level: LevelId, advice: Advice): string {
  // Here the car is measured against a level instead of the horsepower of a circuit. The cases are
  // taken in order: strong enough, something to buy now, gems as the way forward, nothing left to
  // buy, and finally a part to save for.
  const name = NIVEAUS[level].naam;
  if (advice.what === 'race')
    return gkT(
      `Je auto is sterk genoeg voor ${name}.`,
      `Your car is strong enough for ${name}.`,
      `Dein Auto ist stark genug für ${name}.`,
      `Tu coche es lo bastante fuerte para ${name}.`,
    );
  // The kind of option decides the currency in the sentence: 'edel' is paid with gems, the others
  // are described as bought with coins.
  if (advice.what === 'buy')
    return advice.option.soort === 'edel'
      ? gkT(
          'Je auto is nog te langzaam. Maak hem sneller met je gems:',
          'Your car is still too slow. Make it faster with your gems:',
          'Dein Auto ist noch zu langsam. Mach es mit Gems schneller:',
          'Tu coche aún es lento. Mejóralo con tus gemas:',
        )
      : gkT(
          'Je auto is nog te langzaam. Maak hem sneller met je munten:',
          'Your car is still too slow. Make it faster with your coins:',
          'Dein Auto ist noch zu langsam. Mach es mit Münzen schneller:',
          'Tu coche aún es lento. Mejóralo con tus monedas:',
        );
  // Only advice to earn can carry a next part. Everything else that gets this far, such as advice
  // to take another car, becomes false and ends in one of the two texts below.
  const next = advice.what === 'earn' && advice.next;
  if (!next && gemsHelp()) return wayToPower(false, true);
  if (!next)
    return gkT(
      'Je auto heeft alles wat er nu te koop is.',
      'Your car has everything there is to buy for now.',
      'Dein Auto hat alles, was es gerade zu kaufen gibt.',
      'Tu coche ya lleva todo lo que se puede comprar ahora.',
    );
  // Past the two tests above there is certainly a next part, so its name and the missing coins can
  // be used without a check.
  const { icoon, naam } = next.option;
  const mist = tnGetal(next.mist);
  const missing = gkT(
    `Je hebt nog ${mist} 🪙 nodig voor ${icoon} ${naam}.`,
    `You need ${mist} 🪙 more for ${icoon} ${naam}.`,
    `Dir fehlen noch ${mist} 🪙 für ${icoon} ${naam}.`,
    `Te faltan ${mist} 🪙 para ${icoon} ${naam}.`,
  );
  const how = gkT(
    'Rij races om munten te verdienen: hoe hoger je eindigt, hoe meer je krijgt.',
    'Race to earn coins: the higher you finish, the more you get.',
    'Fahre Rennen für Münzen: je weiter vorne, desto mehr.',
    'Corre para ganar monedas: cuanto mejor quedes, más ganas.',
  );
  return `${missing} ${how}`;
}

/** The goal as a headline. */
export function goalHead(next: NextGoal | null): string {
  // The order counts. A goal that waits for horsepower is announced by its circuit and goes before
  // the general text of a goal. Without a goal an official race comes first, then a game in which
  // nothing is locked, and the finished career is what remains.
  if (next?.power)
    return `🔒 ${gkT('Volgend circuit: ', 'Next track: ', 'Nächste Strecke: ', 'Siguiente circuito: ')}${next.power.naam}`;
  if (next)
    return `🎯 ${gkT('Volgend doel: ', 'Next goal: ', 'Nächstes Ziel: ', 'Siguiente meta: ')}${next.tekst}`;
  // An official race is no step of the career.
  if (!vrijeRit())
    return `🏁 ${gkT('Officiële race', 'Official race', 'Offizielles Rennen', 'Carrera oficial')}`;
  // Nothing has to be earned, as in a game that is unlocked whole.
  if (!slotenAan())
    return `🔓 ${gkT('Alles is open', 'Everything is unlocked', 'Alles ist freigeschaltet', 'Todo está desbloqueado')}`;
  // Not everything is won: cities and world routes are no goals.
  return `🏆 ${gkT('Alle doelen gehaald!', 'All goals reached!', 'Alle Ziele erreicht!', '¡Todas las metas cumplidas!')}`;
}

/**
 * The text of the last drawing, kept between calls. It belongs to the card that is now in the page
 * and has to be emptied whenever a new card is made, or gkDoelKaart would take the new, empty one
 * for up to date.
 */
let drawn = '';

/** Draws the card, only when it says something new. */
export function gkDoelKaart(): void {
  let card = el('gk-doel');
  // The class is set before the check below, so that it also disappears from the start screen when
  // upgrades are switched off.
  mustFind('scr-start').classList.toggle('met-doel', B().upgrades);
  if (!B().upgrades) {
    card?.remove();
    return;
  }
  // A narrow upright screen has no room beside the car: there it stands in the menu.
  const home = media('(max-width: 760px) and (orientation: portrait)')
    ? mustFind('m-links-boven')
    : mustFind('scr-start');
  // This is also true when there is no card at all, for undefined is not the home element. A card
  // in the wrong place, after the screen was turned for instance, is thrown away and made anew in
  // the right one.
  if (card?.parentElement !== home) {
    card?.remove();
    card = make('aside', { id: 'gk-doel' });
    home.append(card);
    // The new card is still empty, so the comparison at the end has to fail once, even if the
    // words are the same as before.
    drawn = '';
  }
  const next = nextGoal();
  const goal = next?.power;
  const level = goalLevel(next);
  // A goal in horsepower makes the comparison in PP unnecessary: the card shows one meter, in pk
  // or in PP. For such a goal the check stays null.
  const check = goal ? null : goalCheck(next);
  const advice = nextStep();
  const stars = starGoal();
  // Nothing on sale brings what is missing: why, is told on the smallest screen too.
  card.classList.toggle('wacht', !!goal && advice.what === 'earn');
  // A circuit that waits for horsepower gets its own explanation. Otherwise the level is explained
  // if there is a check or if there is no goal; a goal without a check leaves the paragraph out,
  // because its headline says enough.
  const words = goal ? powerWords(goal, advice) : (check || !next) && levelWords(level, advice);
  const head = goalHead(next);
  // Where a part is offered, no button below names the level.
  const named = next && !goal && advice.what === 'buy';
  // The parts are built on every call, also when nothing turns out to have changed. Some of them
  // can be null, for a meter, a paragraph or stars that do not apply.
  const parts = [
    make(
      'header',
      {},
      make('b', { tekst: named ? withLevel(head, next.circuit, level) : head }),
      make('small', { tekst: `${tnGetal(credits.saldo)} 🪙 · ${gkEdel().n} 💎` }),
    ),
    goal ? meter(goal.pk, goal.eis, __t('pk')) : check && meter(check.pp, check.doel, 'PP'),
    words ? make('p', { tekst: words }) : null,
    stars
      ? make('p', {
          klasse: 'gd-ster',
          tekst: `${stars.naam}: ${stars.heb} / ${stars.nodig} ⭐`,
        })
      : null,
    adviceButton(advice),
    makeButton({
      klasse: 'gd-uitleg',
      attr: { 'data-k': 'uitleg' },
      tekst: gkT(
        'Wat kan ik met munten en gems?',
        'What can I do with coins and gems?',
        'Was kann ich mit Münzen und Gems machen?',
        '¿Qué hago con monedas y gemas?',
      ),
      onClick: gkUitleg,
    }),
  ];
  // Everything readable on the card becomes one string. A missing part counts as empty between its
  // bars, so a part that appears or disappears changes the string too.
  const text = parts.map((p) => p?.textContent).join('|');
  // The car and its PP are added because they need not appear in the words: after a change of car
  // the card is drawn again, even if the text happens to be the same.
  const fresh = `${raceType()} ${tnPP(raceType())} ${text}`;
  // If nothing is new, the parts just made are dropped and the page keeps its present buttons, so
  // a button that has the focus does not lose it.
  if (fresh === drawn) return;
  drawn = fresh;
  redraw(card, ...parts);
}
