/** The next goal in the main menu: how far the car is, and the smartest thing to do about it. */
import { B, vrijeRit } from '../../career/career';
import { raceType } from '../../career/garagecar';
import { gkEdel } from '../../career/gems';
import {
  type Advice,
  carPriceText,
  carText,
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
  const goal = nextGoal();
  const level = levelName(goal?.circuit ?? '', goalLevel(goal));
  return makeButton(
    {
      klasse: 'gd-knop',
      attr: { 'data-k': 'race' },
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
  if (advice.what === 'race') {
    const goal = nextGoal();
    const name = goal ? __t(circuitById(goal.circuit).naam) : NIVEAUS[advice.level].naam;
    return raceButton(
      gkT(`Race op ${name}`, `Race on ${name}`, `Rennen auf ${name}`, `Corre en ${name}`),
    );
  }
  return raceButton(
    gkT(
      'Race rijden en munten verdienen',
      'Race and earn coins',
      'Rennen fahren und Münzen verdienen',
      'Correr y ganar monedas',
    ),
  );
}

const limit = (most: number): string =>
  gkT(
    `Deze auto komt niet boven de ${most} pk.`,
    `This car doesn’t get past ${most} hp.`,
    `Dieses Auto schafft höchstens ${most} PS.`,
    `Este coche no pasa de ${most} CV.`,
  );

/** Why that is advised, while a circuit waits for horsepower. */
export function powerWords({ eis, pk }: HpGoal, advice: Advice): string {
  const hp = eis - pk;
  if (advice.what === 'buy')
    return gkT(
      `Je hebt nog ${hp} pk nodig om dit circuit te openen. Koop meer pk:`,
      `You need ${hp} more hp to unlock this track. Buy more hp:`,
      `Dir fehlen ${hp} PS für diese Strecke. Kauf mehr PS:`,
      `Te faltan ${hp} CV para este circuito. Compra más CV:`,
    );
  const short = gkT(
    `Je hebt nog ${hp} pk nodig. `,
    `You need ${hp} more hp. `,
    `Dir fehlen ${hp} PS. `,
    `Te faltan ${hp} CV. `,
  );
  if (advice.what === 'other car') {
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
        : `${limit(advice.most)} ${gkT(
            'Een sterkere staat in de showroom.',
            'A stronger one is in the showroom.',
            'Ein stärkeres steht im Showroom.',
            'Hay uno más fuerte en el concesionario.',
          )}`)
    );
  }
  if (advice.what === 'earn' && advice.locked) return `${short}🔒 ${advice.locked}.`;
  if (advice.what === 'earn' && advice.most !== undefined)
    return `${short}${limit(advice.most)} ${gkT(
      'Rij races en spaar voor een sterkere.',
      'Race and save for a stronger one.',
      'Fahr Rennen und spar für ein stärkeres.',
      'Corre y ahorra para uno más fuerte.',
    )}`;
  const next = advice.what === 'earn' && advice.next;
  const missing = next
    ? gkT(
        `Voor ${next.option.icoon} ${next.option.naam} (+${next.option.pkw} pk) mis je nog ${tnGetal(next.mist)} 🪙. `,
        `For ${next.option.icoon} ${next.option.naam} (+${next.option.pkw} hp) you still need ${tnGetal(next.mist)} 🪙. `,
        `Für ${next.option.icoon} ${next.option.naam} (+${next.option.pkw} PS) fehlen noch ${tnGetal(next.mist)} 🪙. `,
        `Para ${next.option.icoon} ${next.option.naam} (+${next.option.pkw} CV) te faltan ${tnGetal(next.mist)} 🪙. `,
      )
    : '';
  const how = gkT(
    'Rij races voor munten, of haal een podium voor gems (Duivelsmotor).',
    'Race for coins, or get a podium for gems (Grimmox engine).',
    'Fahr Rennen für Münzen oder hol ein Podium für Gems (Teufelsmotor).',
    'Corre por monedas o sube al podio por gemas (motor del diablo).',
  );
  return short + missing + how;
}

/** The same for the level that is raced on. */
function levelWords(level: LevelId, advice: Advice): string {
  const name = NIVEAUS[level].naam;
  if (advice.what === 'race')
    return gkT(
      `Je auto is sterk genoeg voor ${name}.`,
      `Your car is strong enough for ${name}.`,
      `Dein Auto ist stark genug für ${name}.`,
      `Tu coche es lo bastante fuerte para ${name}.`,
    );
  if (advice.what === 'buy')
    return gkT(
      'Je auto is nog te langzaam. Maak hem sneller met je munten:',
      'Your car is still too slow. Make it faster with your coins:',
      'Dein Auto ist noch zu langsam. Mach es mit Münzen schneller:',
      'Tu coche aún es lento. Mejóralo con tus monedas:',
    );
  const next = advice.what === 'earn' && advice.next;
  const missing = next
    ? gkT(
        `Je hebt nog ${tnGetal(next.mist)} 🪙 nodig voor ${next.option.icoon} ${next.option.naam}. `,
        `You need ${tnGetal(next.mist)} 🪙 more for ${next.option.icoon} ${next.option.naam}. `,
        `Dir fehlen noch ${tnGetal(next.mist)} 🪙 für ${next.option.icoon} ${next.option.naam}. `,
        `Te faltan ${tnGetal(next.mist)} 🪙 para ${next.option.icoon} ${next.option.naam}. `,
      )
    : '';
  const how = gkT(
    'Rij races om munten te verdienen: hoe hoger je eindigt, hoe meer je krijgt.',
    'Race to earn coins: the higher you finish, the more you get.',
    'Fahre Rennen für Münzen: je weiter vorne, desto mehr.',
    'Corre para ganar monedas: cuanto mejor quedes, más ganas.',
  );
  return missing + how;
}

/** The goal as a headline. */
export function goalHead(next: NextGoal | null): string {
  if (next?.power)
    return `🔒 ${gkT('Volgend circuit: ', 'Next track: ', 'Nächste Strecke: ', 'Siguiente circuito: ')}${next.power.naam}`;
  if (next)
    return `🎯 ${gkT('Volgend doel: ', 'Next goal: ', 'Nächstes Ziel: ', 'Siguiente meta: ')}${next.tekst}`;
  // An official race is no step of the career.
  if (!vrijeRit())
    return `🏁 ${gkT('Officiële race', 'Official race', 'Offizielles Rennen', 'Carrera oficial')}`;
  return `🏆 ${gkT('Alles gehaald!', 'All done!', 'Alles geschafft!', '¡Todo conseguido!')}`;
}

let drawn = '';

/** Draws the card, only when it says something new. */
export function gkDoelKaart(): void {
  let card = el('gk-doel');
  mustFind('scr-start').classList.toggle('met-doel', B().upgrades);
  if (!B().upgrades) {
    card?.remove();
    return;
  }
  // A narrow upright screen has no room beside the car: there it stands in the menu.
  const home = media('(max-width: 760px) and (orientation: portrait)')
    ? mustFind('m-links-boven')
    : mustFind('scr-start');
  if (card?.parentElement !== home) {
    card?.remove();
    card = make('aside', { id: 'gk-doel' });
    home.append(card);
    drawn = '';
  }
  const next = nextGoal();
  const goal = next?.power;
  const level = goalLevel(next);
  const check = goal ? null : goalCheck(next);
  const advice = nextStep();
  const stars = starGoal();
  const words = goal ? powerWords(goal, advice) : (check || !next) && levelWords(level, advice);
  const head = goalHead(next);
  // Where a part is offered, no button below names the level.
  const named = next && !goal && advice.what === 'buy';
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
  const text = parts.map((p) => p?.textContent).join('|');
  const fresh = `${raceType()} ${tnPP(raceType())} ${text}`;
  if (fresh === drawn) return;
  drawn = fresh;
  redraw(card, ...parts);
}
