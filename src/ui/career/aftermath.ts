/** What the result screen adds to the reward: what opened, what to buy, and whether the car will do. */
import { runningChallenge, udUitslag } from '../../career/challenge';
import { runningCup } from '../../career/cups';
import {
  type BuyOption,
  carPriceText,
  carText,
  gkKoopLijst,
  gkKoopTekst,
  gkPrijsTekst,
  nextGoal,
  nextPurchase,
  nextStep,
} from '../../career/guide';
import { tnGetal } from '../../career/texts';
import { tooSlow } from '../../career/tooslow';
import { __t, gkT } from '../../core/base/text';
import type { RaceResult } from '../../race/rules/finish';
import { gkEdelKlank } from '../../sound/gemsound';
import { make, makeButton, mustFind } from '../base/dom';
import { showsAfter } from '../base/resulttime';
import { showCar } from '../garage/showroom';
import { goalHead, meter, powerWords } from './goalcard';
import { gkNaarMenu, gkOpenKoop, openBestBuy } from './tomenu';

/**
 * The list is cut off after this many affordable options, so the order in which gkKoopLijst
 * returns them decides which ones get a button.
 */
const MOST_OFFERS = 3;

/** Whether today's challenge was won, in the line over the rewards. */
export function tellChallenge({ race, gehaald, positie, uitdaging }: RaceResult): void {
  // Only a race that was driven to its end has been scored.
  const u = gehaald ? uitdaging : udUitslag(race.circuitDef.id, false, positie);
  // Without an outcome nothing is added to the line. From here on u.gehaald tells whether the
  // challenge was won, while the gehaald of the race tells whether the drive was completed; the
  // two must not be swapped.
  if (!u) return;
  // A streak is named from two days on: with reeks 1 the text stays empty, with reeks 3 it becomes
  // " · 3" and the translated words for days in a row. The line for a challenge that is not yet
  // won leaves it out.
  const days = u.reeks > 1 ? ` · ${u.reeks}${__t(' dagen op rij')}` : '';
  mustFind('res-line').append(
    make('span', {
      klasse: u.gehaald ? 'ud-goed' : 'ud-niet',
      tekst: u.gehaald
        ? `${__t('🔥 Uitdaging van vandaag gehaald')}${days}`
        : __t('Uitdaging van vandaag: nog niet gewonnen. Probeer het nog een keer!'),
    }),
  );
}

/** The same of a cup that was won; only the first win pays. */
export function tellCup({ gehaald, positie, beloning }: RaceResult): void {
  // The line needs a running cup, a completed race and first place; if one is missing, nothing is
  // written.
  const cup = runningCup();
  if (!cup || !gehaald || positie !== 1) return;
  // The payment is found by text: the reward line whose sub equals the name of the cup. Both must
  // stay the same string, or the amount drops out of the message. Without such a line the win is
  // still told, just with no coins behind it.
  const paid = beloning?.regels.find(({ sub }) => sub === cup.naam);
  const { naam } = cup;
  const won = gkT(`${naam} gewonnen!`, `${naam} won!`, `${naam} gewonnen!`, `¡${naam} ganada!`);
  mustFind('res-line').append(
    make('span', {
      klasse: 'ud-goed',
      tekst: `🏆 ${won}${paid ? ` +${tnGetal(paid.n)} 🪙` : ''}`,
    }),
  );
}

/** What opened for the first time, with its tokens. */
export function tellOpened({ beloning }: RaceResult, place: HTMLElement): void {
  // A race without a reward, or a reward in which nothing opened, leaves the place untouched. With
  // a bonus, each line shows its name, and its amount if that is above zero; the explanation at
  // the bottom needs a total above zero. So something can be announced as open without any tokens
  // being mentioned.
  const bonus = beloning?.openBonus;
  if (!bonus) return;
  place.append(
    make(
      'section',
      { id: 'gk-bonus' },
      make('b', {
        tekst: `🔓 ${gkT('Nieuw open!', 'Unlocked!', 'Neu freigeschaltet!', '¡Desbloqueado!')}`,
      }),
      ...bonus.regels.map(({ naam, n }) =>
        make(
          'p',
          {},
          make('span', { tekst: naam }),
          n > 0 && make('b', { tekst: `+${tnGetal(n)} 🪙` }),
        ),
      ),
      bonus.totaal > 0 &&
        make('small', {
          tekst: gkT(
            'Bonus om je auto klaar te maken voor wat nu open is.',
            'A bonus to get your car ready for what just unlocked.',
            'Ein Bonus, um dein Auto vorzubereiten.',
            'Un bono para preparar tu coche.',
          ),
        }),
    ),
  );
}

/** The gems of the race, above the stars of the reward. */
export function showGems({ beloning }: RaceResult, place: HTMLElement): void {
  // No reward, no gems and a total of zero all end here, so an empty block is never drawn.
  const gems = beloning?.edel;
  if (!gems?.totaal) return;
  // The saldo already includes the gems of this race, so the header works back to the balance
  // before it: with saldo 12 and totaal 3 it reads "9 → 12".
  const block = make(
    'section',
    { klasse: 'bl-edel' },
    make(
      'header',
      {},
      make('b', { tekst: `💎 ${gkT('Edelstenen', 'Gems', 'Edelsteine', 'Gemas')}` }),
      make('em', { tekst: `${gems.saldo - gems.totaal} → ${gems.saldo}` }),
    ),
    ...gems.regels.map(({ tekst, n }) =>
      make('p', {}, make('span', { tekst }), make('b', { tekst: `+${n} 💎` })),
    ),
  );
  // The stars need not be there. With them the gems go directly in front, without them the block
  // lands at the end of the place.
  const stars = place.querySelector('.bl-voortgang');
  if (stars) stars.before(block);
  else place.append(block);
  const coins = beloning?.regels.length ?? 0;
  // The block is in the page before the wait starts, and the function returns without waiting. The
  // class and the sound come together, and both are skipped when showsAfter answers that the block
  // does not show.
  void showsAfter(900 + 650 * coins, block).then((shows) => {
    if (!shows) return;
    block.classList.add('aan');
    gkEdelKlank(true);
  });
}

/**
 * Parts and cars share this form: what it is in bold, the price in small print below it.
 */
const offerButton = (what: string, price: string, onClick: () => void): HTMLElement =>
  makeButton({ onClick }, make('b', { tekst: what }), make('small', { tekst: price }));

/**
 * An option that cannot be bought yet gets the class 'niet' but is not disabled: a tap still leads
 * to gkOpenKoop. That matters for the next purchase, which is offered through this same function
 * while coins are short.
 */
function offer(option: BuyOption): HTMLElement {
  const button = offerButton(gkKoopTekst(option), gkPrijsTekst(option), () => gkOpenKoop(option));
  button.classList.toggle('niet', !option.kan);
  return button;
}

/** What the player can buy now, or what comes next. */
export function gkKoopNuTeken({ race }: RaceResult, place: HTMLElement): void {
  // The car of today's challenge is lent: the workshop will show the player's own, with its locks.
  if (!race.kind.has.tuning || runningChallenge()) return;
  // A goal may or may not ask for horsepower. When power is set, the whole section is about
  // reaching that number; otherwise it is a plain list of what can be bought.
  const goal = nextGoal();
  const power = goal?.power;
  // While horsepower is asked for, options that add none are left out, for they would not bring
  // the goal closer. Without such a goal the list stays whole.
  const list = gkKoopLijst().filter(({ pkw }) => !power || pkw > 0);
  const advice = nextStep();
  // These three exclude each other, in this order. Advice to take another car leaves the parts
  // out; otherwise the affordable parts are shown; and the next purchase is looked up when there
  // is neither a car nor an affordable part. The section therefore offers one car, up to three
  // parts, or one part to save for.
  const car = power && advice.what === 'other car' ? advice.type : undefined;
  const now = car ? [] : list.filter((o) => o.kan).slice(0, MOST_OFFERS);
  const next = car || now.length > 0 ? null : nextPurchase(list);
  // With nothing to offer the section is dropped, unless horsepower is asked for: then the meter
  // and the words are still worth showing.
  if (now.length === 0 && !next && !power) return;
  // This headline is used when no horsepower is asked for; with a power goal, goalHead, the meter
  // and powerWords take its place.
  const head = next
    ? gkT('Volgende upgrade', 'Next upgrade', 'Nächstes Upgrade', 'Siguiente mejora')
    : gkT(
        'Dit kun je nu kopen (tik om naar de werkplaats te gaan)',
        'You can buy this now (tap to go to the workshop)',
        'Das kannst du jetzt kaufen (tippen für die Werkstatt)',
        'Puedes comprar esto ya (toca para ir al taller)',
      );
  // The line about missing coins appears with a next purchase and no power goal, because
  // powerWords already names the shortage in its own text.
  place.append(
    make(
      'section',
      { id: 'gk-koopnu' },
      ...(power
        ? [
            make('b', { tekst: goalHead(goal) }),
            meter(power.pk, power.eis, __t('pk')),
            make('p', { tekst: powerWords(power, advice) }),
          ]
        : [make('p', { tekst: `🛒 ${head}` })]),
      make(
        'div',
        {},
        ...(next ? [next.option] : now).map(offer),
        car && offerButton(carText(car), carPriceText(car), () => showCar(car)),
      ),
      next &&
        !power &&
        make('small', {
          tekst: gkT(
            `Nog ${tnGetal(next.mist)} 🪙 nodig. Rij nog een race: winnen geeft de meeste munten.`,
            `Still ${tnGetal(next.mist)} 🪙 needed. Race again: winning pays the most.`,
            `Noch ${tnGetal(next.mist)} 🪙 nötig. Fahr noch ein Rennen: Siege bringen am meisten.`,
            `Faltan ${tnGetal(next.mist)} 🪙 más. Corre otra vez: ganar da más.`,
          ),
        }),
    ),
  );
}

/** The two ways to a faster car. */
export const gkPPKnoppen = (short: boolean): HTMLElement =>
  make(
    'div',
    { klasse: 'gk-pp-knoppen' },
    makeButton({
      klasse: 'gk-pp-sneller',
      tekst: `🔧 ${
        short
          ? gkT('Sneller maken', 'Upgrade', 'Verbessern', 'Mejorar')
          : gkT('Auto sneller maken', 'Upgrade your car', 'Auto verbessern', 'Mejorar tu coche')
      }`,
      onClick: () => openBestBuy(),
    }),
    makeButton({
      klasse: 'gk-pp-koop',
      tekst: `🚗 ${
        short
          ? gkT('Andere auto', 'Other car', 'Anderes Auto', 'Otro coche')
          : gkT('Andere auto kopen', 'Buy another car', 'Anderes Auto kaufen', 'Comprar otro coche')
      }`,
      onClick: () => gkNaarMenu('showroom'),
    }),
  );

/** Warns that the car is too slow for the level, or for one that has just opened. */
export function gkPPKaart({ race, gehaald, positie }: RaceResult, place: HTMLElement): void {
  // First place counts as a win here when the race was also completed; a position of 1 in a race
  // that was broken off is passed on as false.
  const warning = tooSlow(race, gehaald && positie === 1);
  if (!warning) return;
  // The news flag changes the words alone: a level that has just opened gets a cheerful headline
  // and a warning about its opponents, otherwise the text explains what PP does. The meter sets
  // check.pp against check.doel in both cases, and the two buttons are the same.
  const { check, news } = warning;
  const { naam: level } = check;
  place.append(
    make(
      'section',
      { id: 'gk-pp-kaart' },
      make('b', {
        tekst: news
          ? gkT(
              `🔓 ${level} is open! Maar je auto is nog te langzaam`,
              `🔓 ${level} unlocked! But your car is too slow`,
              `🔓 ${level} ist offen! Aber dein Auto ist zu langsam`,
              `🔓 ¡${level} desbloqueado! Pero tu coche es lento`,
            )
          : gkT(
              `Je auto is te langzaam voor ${level}`,
              `Your car is too slow for ${level}`,
              `Dein Auto ist zu langsam für ${level}`,
              `Tu coche es lento para ${level}`,
            ),
      }),
      make('p', {
        tekst: news
          ? gkT(
              `De tegenstanders op ${level} zijn veel sneller. Maak je auto eerst sneller in de werkplaats of koop een snellere auto in de showroom.`,
              `Opponents on ${level} are much faster. Upgrade your car in the workshop or buy a faster car in the showroom first.`,
              `Die Gegner auf ${level} sind viel schneller. Verbessere dein Auto in der Werkstatt oder kaufe ein schnelleres im Showroom.`,
              `Los rivales en ${level} son mucho más rápidos. Mejora tu coche en el taller o compra uno más rápido.`,
            )
          : gkT(
              'Met meer PP ga je harder. Maak je auto sneller in de werkplaats (motor, turbo, banden) of koop een snellere auto in de showroom.',
              'More PP means more speed. Upgrade your car in the workshop (engine, turbo, tyres) or buy a faster car in the showroom.',
              'Mehr PP heißt schneller. Verbessere dein Auto in der Werkstatt oder kaufe ein schnelleres im Showroom.',
              'Más PP es más velocidad. Mejora tu coche en el taller o compra uno más rápido.',
            ),
      }),
      meter(check.pp, check.doel, 'PP'),
      gkPPKnoppen(false),
    ),
  );
}
