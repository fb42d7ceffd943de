/** Celebrates what a race brought, and the career card in the menu. */
import { C, RANGEN, rangNaam, rangVan } from '../../career/career';
import { raceType } from '../../career/garagecar';
import { gkEdel } from '../../career/gems';
import type { Reward, RewardLine } from '../../career/reward';
import { sterrenTotaal } from '../../career/stars';
import { tnAutoNaam, tnGetal } from '../../career/texts';
import { TROFEEEN } from '../../career/trophies';
import { tnPP } from '../../career/tuning';
import { credits } from '../../career/wallet';
import { guarded, reportFault } from '../../core/base/guard';
import { clamp } from '../../core/base/math';
import { ownValue } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import type { RaceResult } from '../../race/rules/finish';
import { geluid } from '../../sound/sound';
import { circuitById } from '../../track/model/circuits';
import { make, makeButton, makeIcon, mustFind } from '../base/dom';
import { panelOpen } from '../base/menu';
import { showNotice } from '../base/notice';
import { fitResult } from '../base/resultfit';
import { showsAfter } from '../base/resulttime';
import { showScreen } from '../base/screens';
import { gkUitleg } from '../career/explain';
import { drawOutline } from '../picker/circuitinfo';
import { goToCircuit } from '../picker/circuits';

/** Moments of the celebration (ms). */
const BEGINS = 450;
/**
 * The shortest pause after a line; play adds up to 500 ms to it for larger amounts.
 */
const PER_LINE = 520;
const STAR_TIME = 280;
const OPENED_TIME = 700;

const coinElement = (): HTMLElement =>
  make('i', { klasse: 'munt', attr: { 'aria-hidden': 'true' } });

/** Share of the way to the next rank, 0..1. */
function towardNextRank(xp: number): number {
  // With ranks at 100 and 300 XP, 150 XP gives (150 - 100) / (300 - 100) = 0.25. The last rank has
  // no next one and counts as full.
  const rank = rangVan(xp);
  const next = RANGEN[rank + 1];
  return next ? (xp - RANGEN[rank].xp) / (next.xp - RANGEN[rank].xp) : 1;
}

/** A number that runs after what is added to it. */
function runningNumber(format: (n: number) => void): (n: number) => void {
  // Each counter keeps its own target, shown value and running flag between calls.
  let target = 0;
  let now = 0;
  let busy = false;
  const loop = (): void => {
    // Every frame covers 14% of what is left: toward 100 from 0 it goes to 14, then to 26.04. The
    // minimum of 1 makes it arrive instead of creeping ever closer; a last step that overshoots is
    // set back to the target below.
    now += Math.max(1, (target - now) * 0.14);
    busy = now < target;
    if (!busy) now = target;
    format(Math.round(now));
    if (busy) requestAnimationFrame(loop);
  };
  // Amounts add up in the target. While the loop runs, a new amount only moves its goal; starting
  // a second loop would make the number run twice as fast. Adding 0 to a resting counter starts
  // nothing.
  return (n) => {
    target += n;
    if (!busy && n > 0) {
      busy = true;
      requestAnimationFrame(loop);
    }
  };
}

/** Sends coins from one place on the screen to another, or scatters them when there is no other. */
function flyCoins(from: Element, to: Element | null, count: number): void {
  // Both places are measured once, before the first coin is made, so coins do not follow an
  // element that moves during the flight.
  const a = from.getBoundingClientRect();
  const x = a.right - 20;
  const y = a.top + a.height / 2;
  const b = to?.getBoundingClientRect();
  for (let i = 0; i < count; i++) {
    const piece = coinElement();
    piece.classList.add('vliegt');
    mustFind('scr-result').append(piece);
    const x0 = x + (Math.random() - 0.5) * 30;
    // The random start is subtracted again, so coins that leave from different points still meet
    // at the middle of the target. Without a target they drift up to 130 px sideways and rise
    // between 60 and 200 px.
    const dx = b ? b.left + b.width / 2 - x0 : (Math.random() - 0.5) * 260;
    const dy = b ? b.top + b.height / 2 - y : -60 - 140 * Math.random();
    // One keyframe: part is the share of the path covered, height lifts the coin above the
    // straight line. With dy = -100, the middle frame (0.35, 40) lies at y - 35 - 40 = y - 75,
    // which bends the path into an arc.
    const step = (part: number, height: number, scale: number, opacity: number) => ({
      transform: `translate(${x0 + part * dx}px, ${y + part * dy - height}px) scale(${scale})`,
      opacity,
    });
    // Coins leave one after another: the last of 8 toward a target starts after 7 * 45 = 315 ms.
    // Filling both ways holds a waiting coin at its first keyframe during that delay. Each coin
    // removes itself when done, or they would pile up in the screen.
    piece.animate([step(0, 0, 0.8, 1), step(0.35, 40, 1.1, 1), step(1, 0, 0.55, b ? 0.3 : 0)], {
      duration: 620,
      delay: (b ? 45 : 25) * i,
      easing: 'ease-in-out',
      fill: 'both',
    }).onfinish = () => piece.remove();
  }
}

/**
 * A chest line keeps its own class even if duivel is set too, because kist is tested first.
 */
const rewardLine = ({ tekst, sub, n, kist, duivel }: RewardLine): HTMLElement =>
  make(
    'li',
    { klasse: kist ? 'kist' : duivel ? 'rb-duivel' : '' },
    make('span', {}, make('b', { tekst }), sub && make('small', { tekst: sub })),
    make('em', { tekst: `+${tnGetal(n)}` }, coinElement()),
  );

/** A treasure chest, still closed. Drawn in a box of 64 by 56. */
function treasureChest(): HTMLElement {
  const chest = make('span', { klasse: 'bl-kist', attr: { 'aria-hidden': 'true' } });
  // Used for the body and for the lid with the same two x positions, so that the bands line up
  // while the chest is closed.
  const bands = (y: number, h: number): string =>
    [13, 45]
      .map((x) => `<rect x="${x}" y="${y}" width="6" height="${h}" fill="#ffc247"/>`)
      .join('');
  // Neighbouring coins alternate between heights 25 and 22, which makes the heap look uneven.
  const coins = [15, 24, 33, 42, 50]
    .map(
      (x, i) =>
        `<circle cx="${x}" cy="${25 - (i % 2) * 3}" r="5.5" fill="#ffcf5e" stroke="#b8690c"/>`,
    )
    .join('');
  // SVG paints in document order: the coins come first, so body and lid cover them. The lid is a
  // group of its own, so it can be styled apart once play gives the chest the class open. Only
  // fixed numbers from this function are put into the markup.
  chest.innerHTML = `<svg viewBox="0 0 64 56">
<g class="goud"><ellipse cx="32" cy="20" rx="31" ry="19" fill="#ffd873" opacity=".35"/>${coins}</g>
<path d="M5 27h54v22a5 5 0 0 1-5 5H10a5 5 0 0 1-5-5Z" fill="#8f3f16"/>${bands(27, 27)}
<path d="M5 27h54v5H5Z" fill="#e79a1e"/><rect x="27" y="28" width="10" height="12" rx="2.5" fill="#ffe08a"/><circle cx="32" cy="33.5" r="2" fill="#6b2c0e"/>
<g class="deksel"><path d="M5 27v-7C5 11 12 5 21 5h22c9 0 16 6 16 15v7Z" fill="#b35420"/>${bands(5.5, 21)}<path d="M5 23h54v4H5Z" fill="#ffc247"/></g></svg>`;
  return chest;
}

const leftUntil = (n: string, rank: string): string =>
  gkT(`nog ${n} tot ${rank}`, `${n} to ${rank}`, `noch ${n} bis ${rank}`, `${n} para ${rank}`);

/** The rank, how much was learned, and how far the next one is. */
function rankLine({ xp, xpNa, rang1 }: Reward): HTMLElement {
  // Here xp is what this race brought and xpNa the total after it. With the next rank at 500 and
  // xpNa at 420, the line says 80 to go; at the last rank that part is dropped. The bar stays
  // without a width until play sets it.
  const next = RANGEN[rang1 + 1];
  const remaining = next ? ` · ${leftUntil(tnGetal(next.xp - xpNa), rangNaam(rang1 + 1))}` : '';
  return make(
    'div',
    { klasse: 'bl-rang' },
    make('b', { tekst: `${RANGEN[rang1].icoon} ${rangNaam(rang1)}` }),
    make('small', { tekst: `+${tnGetal(xp)} XP${remaining}` }),
    make('span', { klasse: 'bl-balk', attr: { 'aria-hidden': 'true' } }, make('i')),
  );
}

/**
 * Stars earned only get the class van-jou here: with sterren at 2 the first two have it. Play
 * looks them up by that class and lights them one by one. Without new stars the text shows just
 * the total.
 */
function starLine({ sterren, sterNieuw }: Reward): HTMLElement {
  const total = tnGetal(sterrenTotaal());
  return make(
    'div',
    { klasse: 'bl-sterren' },
    ...[1, 2, 3].map((n) => make('i', { klasse: n <= sterren ? 'van-jou' : '', tekst: '★' })),
    make('small', {
      tekst: sterNieuw ? `+${sterNieuw} ★ · ${__t('totaal ')}${total}` : `${total} ★`,
    }),
  );
}

/** What stands over the name of a thing that opened, by the first letter of its key. */
const OPENED_KINDS: Readonly<Record<string, { kop: () => string; naam: (id: string) => string }>> =
  {
    c: { kop: () => __t('Nieuw circuit'), naam: (id) => __t(circuitById(id).naam) },
    n: {
      // Headings are functions, so the text is looked up when a row is built and not when the
      // module loads.
      kop: () => __t('Nieuw niveau'),
      // A level that is not in the table shows its bare id instead of failing.
      naam: (id) => Object.entries(NIVEAUS).find(([n]) => n === id)?.[1].naam ?? id,
    },
    a: { kop: () => __t('Nieuwe auto'), naam: tnAutoNaam },
    m: {
      // The inserted dot is the mark at which openedLine cuts: "Missie gehaald!" becomes the name
      // and the rest the smaller text on where to go. A translation without "! " stays whole.
      kop: () => `🎯 ${__t('Missies')}`,
      // Where to fetch it leaves first when room is short.
      naam: () => __t('Missie gehaald! Haal je beloning op in Missies').replace('! ', '! · '),
    },
    t: {
      // The stored text ends in a colon for use before a name; as a heading it stands alone, so
      // the colon is taken off.
      kop: () => `🏆 ${__t('Trofee: ').replace(': ', '')}`,
      naam: (id) =>
        `${TROFEEEN.find((tr) => tr.id === id)?.naam() ?? ''} · ${__t('ophalen in Trofeeën')}`,
    },
    g: {
      kop: () =>
        gkT(
          '👻 Nieuwe snelste ronde',
          '👻 New fastest lap',
          '👻 Neue schnellste Runde',
          '👻 Nueva vuelta rápida',
        ),
      naam: () =>
        gkT(
          'Je geest rijdt de volgende keer mee',
          'Your ghost races you next time',
          'Dein Geist fährt nächstes Mal mit',
          'Tu fantasma correrá contigo la próxima vez',
        ),
    },
  };

/** One thing that opened. A circuit shows its shape and leads there. */
function openedLine(key: string): HTMLElement | null {
  // A key is a letter and an id with a colon between them: "n:x" gives kind n and id x. A letter
  // that is not in the table yields null, which toonBeloning filters out.
  const [kind, id] = key.split(':');
  const s = ownValue(OPENED_KINDS, kind);
  // Cars are chosen in the showroom; without one the news would lead nowhere.
  if (!s || (kind === 'a' && !panelOpen('showroom'))) return null;
  // Text after the dot is optional; without one, where is undefined and no second small line is
  // made.
  const [name, where] = s.naam(id).split(' · ');
  const text = make(
    'span',
    {},
    make('small', { tekst: s.kop() }),
    make('b', { tekst: name }),
    where && make('small', { klasse: 'waar', tekst: where }),
  );
  if (kind !== 'c') return make('div', { klasse: 'bl-nieuw' }, makeIcon('ster'), text);
  // The screen comes first and the circuit second, so that the circuit is looked up on a screen
  // that is already showing.
  const to = (): void => {
    showScreen('scr-circuits');
    goToCircuit(id);
  };
  // The canvas is still blank here. Play draws the outline when the row's turn comes and takes the
  // circuit id from data-c.
  return makeButton(
    { klasse: 'bl-nieuw circuit', onClick: to, attr: { 'data-c': id } },
    make('canvas', { attr: { 'aria-hidden': 'true' } }),
    text,
    makeIcon('verder'),
  );
}

/**
 * A jump of several ranks gives one row, for the rank reached. Its bonus is not one of the reward
 * lines, so play adds it to the counter separately.
 */
function newRank({ rang0, rang1, rangBonus }: Reward): HTMLElement | null {
  if (rang1 <= rang0) return null;
  return make(
    'div',
    { klasse: 'bl-nieuw' },
    make('span', { klasse: 'bl-teken', tekst: RANGEN[rang1].icoon }),
    make(
      'span',
      {},
      make('small', { tekst: __t('Nieuwe rang') }),
      make('b', { tekst: rangNaam(rang1) }),
    ),
    rangBonus > 0 && make('em', { tekst: `+${tnGetal(rangBonus)}` }, coinElement()),
  );
}

/** On a small screen the lines wait behind a button that names their sum. */
function foldLines(list: HTMLElement, totaal: number): HTMLElement | null {
  // One or two lines get no button. The count is taken here, so the list has to be filled before
  // this is called.
  const n = list.children.length;
  if (n < 3) return null;
  const arrow = make('i', { tekst: '▾' });
  const button = makeButton(
    {
      klasse: 'gk162-bon',
      attr: { 'aria-expanded': 'false' },
      // Button state, arrow and list all follow the one class on the list. Opening it changes the
      // height of the result, so the fit is worked out again.
      onClick: () => {
        const open = list.classList.toggle('open');
        button.setAttribute('aria-expanded', String(open));
        arrow.textContent = open ? '▴' : '▾';
        fitResult();
      },
    },
    `📋 ${n} ${gkT('bonussen', 'bonuses', 'Boni', 'bonus')}`,
    make('b', { tekst: `+${tnGetal(totaal)} 🪙` }),
    arrow,
  );
  return button;
}

/** The reward as a small celebration: coins fly, the balance counts up, and doors open. */
export function toonBeloning({ beloning, race }: RaceResult, place: HTMLElement): void {
  if (!beloning) return;
  const { demo, regels, saldo, totaal, rangBonus } = beloning;
  // The balance in the reward already includes everything: 1250 with 200 from lines and a rank
  // bonus of 50 starts the count at 1000. Nothing here pays out; only the display catches up. The
  // floor of 0 keeps a balance smaller than the reward from starting below zero.
  const begin = Math.max(0, saldo - totaal - rangBonus);
  const stand = make('b', { tekst: tnGetal(begin) });
  const added = make('em', { tekst: '+0' });
  // They are as wide from the start as they end: the result fits to them.
  stand.style.minWidth = `${tnGetal(saldo).length}ch`;
  // One character more than the number, for the plus sign.
  added.style.minWidth = `${tnGetal(totaal + rangBonus).length + 1}ch`;
  const purse = coinElement();
  const chest = regels.some(({ kist }) => kist) ? treasureChest() : null;
  const list = make('ul', { klasse: 'bl-regels' }, ...regels.map(rewardLine));
  const rank = rankLine(beloning);
  // Races outside the career show no stars, so later steps have to allow for null.
  const stars = race.kind.has.career ? starLine(beloning) : null;
  // The new rank goes first if there is one. Play counts on that, since it adds the rank bonus
  // together with row 0.
  const open = [newRank(beloning), ...beloning.nieuwOpen.map(openedLine)].filter((e) => !!e);

  const block = make(
    'section',
    { klasse: 'beloning' },
    demo &&
      make(
        'div',
        { klasse: 'bl-beurs' },
        purse,
        make('small', { tekst: __t('Jouw portemonnee') }),
        stand,
        added,
        chest,
      ),
    demo && foldLines(list, totaal),
    demo && list,
    make('div', { klasse: 'bl-voortgang' }, stars, rank),
  );
  place.append(block);
  if (open.length > 0) place.append(make('div', { klasse: 'bl-open' }, ...open));

  // Balance and gain are written from the same running sum, so they stay in step on every frame.
  const add = runningNumber((n) => {
    stand.textContent = tnGetal(begin + n);
    added.textContent = `+${tnGetal(n)}`;
  });
  // Every pause also asks whether to go on, and a no ends the whole sequence. Lines, bar, stars
  // and opened rows follow in that order, each switched on by the class aan.
  async function play(): Promise<void> {
    if (!(await showsAfter(BEGINS, block))) return;
    // Lines and list items are paired by index, so the list must hold one item per line in the
    // same order.
    for (const [nr, { n, kist }] of regels.entries()) {
      const line = list.children[nr];
      line.classList.add('aan');
      // Folded lines send their coins from the button in front of them.
      const row = line.getClientRects().length > 0 ? line : (list.previousElementSibling ?? line);
      // The chest is an extra before the line's normal coins: 18 of them scatter, as no target is
      // given.
      if (kist) {
        chest?.classList.add('open');
        flyCoins(chest ?? row, null, 18);
        geluid.ui('kassa');
      }
      // Grows with the amount up to a ceiling: 60 gives 4 + 10 = 14, and from about 144 it stays
      // at 28.
      geluid.ui('munten', Math.min(28, 4 + Math.round(n / 6)));
      // Between 3 and 8 coins whatever the amount: 24 sends 5, and 60 or more sends 8.
      flyCoins(row, purse, Math.min(8, 3 + Math.round(n / 12)));
      add(n);
      // Larger amounts get more time to count up: 60 waits 520 + 120 = 640 ms, and from 250 on it
      // is 1020 ms.
      if (!(await showsAfter(PER_LINE + Math.min(500, 2 * n), block))) return;
    }
    geluid.ui('kassa');
    const beam = rank.querySelector<HTMLElement>('.bl-balk i');
    // At least 2%, so that a rank just reached still shows a sliver of the bar.
    if (beam) beam.style.width = `${clamp(100 * towardNextRank(beloning?.xpNa ?? 0), 2, 100)}%`;
    for (const star of stars?.querySelectorAll('.van-jou') ?? []) {
      if (!(await showsAfter(STAR_TIME, block))) return;
      star.classList.add('aan');
      geluid.ui('perfect');
    }
    for (const [nr, row] of open.entries()) {
      if (!(await showsAfter(OPENED_TIME, block))) return;
      row.classList.add('aan');
      const canvas = row.querySelector('canvas');
      // Only circuit rows hold a canvas.
      if (canvas)
        guarded('circuit outline', () => drawOutline(canvas, circuitById(row.dataset.c ?? '')));
      geluid.ui(nr === 0 ? 'winnaar' : 'koop');
      // The bonus is added once, with the first row, which is the new rank when one was reached.
      if (nr === 0 && rangBonus > 0) add(rangBonus);
    }
  }
  // The caller does not wait for the celebration, so an error in it must be caught here or it
  // would end as an unhandled rejection.
  play().catch((error) => reportFault('reward', error));
}

/** A figure of the career; pressed, it says what it is for. */
const figure = (
  value: number,
  draw: Node | string,
  name: string,
  why: string | (() => void),
): HTMLElement =>
  makeButton(
    {
      klasse: 'mc-getal',
      attr: { title: name },
      // A text is shown as a notice, a function is run instead.
      onClick: () => (typeof why === 'string' ? showNotice(why) : why()),
    },
    make('b', { tekst: tnGetal(value) }),
    draw,
  );

/** The career at a glance, in the main menu. */
export function tekenCarriereKaart(): void {
  const card = mustFind('m-carriere');
  const { xp } = C();
  const rank = rangVan(xp);
  const next = RANGEN[rank + 1];
  const beam = make('i');
  // One decimal is kept: a share of 0.256 gives 25.6%. Unlike the bar in the celebration, this one
  // may be empty.
  beam.style.width = `${(100 * towardNextRank(xp)).toFixed(1)}%`;
  const whatFor = gkT(
    'Wat kan ik hiermee?',
    'What can I do with this?',
    'Was kann ich damit machen?',
    '¿Para qué sirve?',
  );
  // Replaces the whole content, so the card can be drawn again after each change without doubling.
  card.replaceChildren(
    make(
      'div',
      { klasse: 'mc-rang' },
      make('b', { tekst: `${RANGEN[rank].icoon} ${rangNaam(rank)}` }),
      make('small', { tekst: `${tnGetal(xp)}${next ? ` / ${tnGetal(next.xp)}` : ''} XP` }),
      make('span', { klasse: 'bl-balk', attr: { 'aria-hidden': 'true' } }, beam),
    ),
    make(
      'div',
      { klasse: 'mc-getallen' },
      figure(credits.saldo, coinElement(), whatFor, gkUitleg),
      figure(gkEdel().n, '💎', whatFor, gkUitleg),
      figure(
        sterrenTotaal(),
        '★',
        gkT('Sterren', 'Stars', 'Sterne', 'Estrellas'),
        gkT(
          'Sterren krijg je voor het podium, drie voor winst. Ze openen grand-prix-circuits en auto’s.',
          'The podium brings stars, a win three. They open grand-prix circuits and cars.',
          'Sterne gibt es fürs Podium, drei für den Sieg. Sie öffnen Grand-Prix-Strecken und Autos.',
          'El podio da estrellas; la victoria, tres. Abren circuitos de gran premio y coches.',
        ),
      ),
      figure(
        tnPP(raceType()),
        make('small', { tekst: 'PP' }),
        gkT(
          'Kracht van je auto',
          'Performance of your car',
          'Leistung deines Autos',
          'Potencia de tu coche',
        ),
        gkT(
          'PP zegt in één getal hoe sterk je auto is. Bij elk niveau staat hoeveel je nodig hebt.',
          'PP tells in one number how strong your car is. Each level says how much you need.',
          'PP sagt in einer Zahl, wie stark dein Auto ist. Bei jedem Niveau steht, wie viel du brauchst.',
          'PP dice en un número lo fuerte que es tu coche. Cada nivel indica cuánto necesitas.',
        ),
      ),
    ),
  );
  // Shown only after it has been filled.
  card.hidden = false;
}
