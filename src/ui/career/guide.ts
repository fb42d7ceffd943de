/** What the main menu tells of the career: counts on its tiles, today's reward, the next goal. */
import './career.css';
import { B, vandaag } from '../../career/career';
import { enterChallenge, udReeks, udVan, wonToday } from '../../career/challenge';
import { heeftCos } from '../../career/cosmetics';
import { hasRaced } from '../../career/firststeps';
import { gkKoopLijst, goalLevel, type NextGoal, nextGoal, withLevel } from '../../career/guide';
import { ownLevel } from '../../career/level';
import { chestReady, readyMissions, reeksStaat } from '../../career/missions';
import { rememberOpen } from '../../career/openbonus';
import { autoSlot } from '../../career/stars';
import { tnAutoNaam } from '../../career/texts';
import { readyTrophies } from '../../career/trophies';
import { credits } from '../../career/wallet';
import { playing } from '../../core/acts';
import { speldeel } from '../../core/base/gameparts';
import { guarded } from '../../core/base/guard';
import { keuze } from '../../core/base/settings';
import { __t } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import { VOERTUIGEN } from '../../data/specialcars';
import { bootRace } from '../../race/boot';
import { geluid } from '../../sound/sound';
import { circuitById } from '../../track/model/circuits';
import { dialogOpen, el, make, makeButton, mustFind, redraw, setText } from '../base/dom';
import { currentMenu } from '../base/menu';
import { screenVisible } from '../base/screens';
import { explained, gkUitleg } from './explain';
import { gkDoelKaart } from './goalcard';
import { pointAtGoal, raceForGoal } from './goalrace';

/** The count on a tile; it blinks where it asks to spend something. */
function badge(panel: string, count: number, blinks = false): void {
  // The tile is looked up again on each call, and a panel without a tile or a dot on the page is
  // passed over.
  const dot = document.querySelector<HTMLElement>(`.m-tegel[data-paneel="${panel}"] .m-bol`);
  if (!dot) return;
  dot.hidden = count === 0;
  // A 9 is written out and a 10 already reads as 9+, so the dot never holds more than two
  // characters.
  setText(dot, count > 9 ? '9+' : String(count));
  dot.classList.toggle('gk-puls', blinks && count > 0);
}

/**
 * Each car is held against the whole balance by itself. With 500 coins, two cars of 400 count as
 * 2, though only one of them can be paid.
 */
const affordableCars = (): number =>
  Object.entries(VOERTUIGEN).filter(
    ([type, { prijs }]) =>
      !heeftCos('auto', type) && prijs <= credits.saldo && autoSlot(type) === null,
  ).length;

function drawBadges(): void {
  // The daily reward and the chest each add one to the missions that are ready: two missions, the
  // reward and the chest make 4.
  const streak = reeksStaat().kan ? 1 : 0;
  badge('missies', readyMissions() + streak + (chestReady() ? 1 : 0));
  badge('trofeeen', readyTrophies());
  // Until upgrades are there the count is 0, which hides the dot and leaves the buying list
  // unasked.
  badge('werkplaats', B().upgrades ? gkKoopLijst().filter((o) => o.kan).length : 0, true);
  badge('showroom', affordableCars(), true);
}

/** Writes only what reads differently. */
function refresh(place: HTMLElement, ...parts: (HTMLElement | false)[]): void {
  // Only the text is compared, with a part that is false counting as empty. A change in nothing
  // but an attribute or a click handler isn't drawn, so a handler that stays on the page must
  // fetch what it needs when it is clicked.
  if (place.textContent !== parts.map((p) => (p ? p.textContent : '')).join(''))
    redraw(place, ...parts);
}

function drawStrip(): void {
  const { dag, kan, beloning } = reeksStaat();
  const strip = mustFind('m-dagstrip');
  strip.hidden = !kan || !speldeel('missies');
  // A hidden strip keeps its old text; the comparison in refresh catches up once it is shown
  // again.
  if (strip.hidden) return;
  refresh(
    strip,
    make('span', { tekst: '🎁', attr: { 'aria-hidden': 'true' } }),
    make('b', { tekst: __t('Dagbeloning klaar!') }),
    make('small', { tekst: `${__t('dag')} ${dag}/7 · +${beloning} 🪙` }),
  );
}

/** What the start button leads to: the goal, or the race that the picker shows instead. */
function startWords(goal: NextGoal): string {
  // The goal's circuit stands in only when the settings hold none.
  const { circuit = goal.circuit } = keuze;
  const level = ownLevel();
  // A circuit that waits for horsepower isn't the one to race on.
  const there = circuit === goal.circuit && goalLevel(goal) === level && !goal.power;
  // The target sign appears only when the circuit, the level and the horsepower all fit. If the
  // goal asks for another level on the same circuit, the button names that circuit with the
  // player's own level instead.
  return there
    ? `🎯 ${withLevel(goal.tekst, circuit, level)}`
    : withLevel(__t(circuitById(circuit).naam), circuit, level);
}

function drawGoal(): void {
  const goal = nextGoal();
  // This has to come before startWords, because it can change the circuit in the settings that
  // startWords reads.
  pointAtGoal(goal);
  setText(el('m-doel'), goal ? startWords(goal) : __t('kies een circuit en ga'));
  mustFind('btn-snel').hidden = !goal;
  // The quick button names the goal's own circuit and level, also while the picker shows another
  // circuit.
  setText(
    el('m-snel-doel'),
    goal ? withLevel(__t(circuitById(goal.circuit).naam), goal.circuit, goalLevel(goal)) : '',
  );
}

/** Starts a race toward the next goal. */
function snelRacen(): void {
  // The goal is asked for again at the click, as it may have changed since the button was drawn.
  const goal = nextGoal();
  if (!goal) return;
  geluid.ui('toepassen');
  raceForGoal(goal);
}

/** Today's task for everybody. */
function tekenUitdaging(): void {
  const card = mustFind('m-uitdaging');
  const u = udVan(vandaag());
  const won = wonToday();
  // A streak of 0 leaves the flame out, and 1 takes the singular word for day.
  const streak = udReeks();
  const where = circuitById(u.circuit).soort === 'stad' ? __t('Win in ') : __t('Win op ');
  const days = streak === 1 ? __t(' dag') : __t(' dagen');
  refresh(
    card,
    make(
      'header',
      {},
      make('b', { tekst: __t('Uitdaging van vandaag') }),
      streak > 0 && make('small', { tekst: `🔥 ${streak}${days}${__t(' op rij')}` }),
    ),
    make('p', {
      tekst: `${where}${__t(u.naam)}${__t(' met de ')}${tnAutoNaam(u.auto)}`,
    }),
    !won &&
      make('small', {
        tekst: `${u.rondes}${__t(' rondes')} · ${__t('niveau ')}${NIVEAUS[u.niveau].naam}`,
      }),
    won
      ? make('em', { tekst: __t('✓ Gehaald! Morgen staat er een nieuwe klaar.') })
      : makeButton({
          attr: { 'data-k': 'mee' },
          tekst: __t('Doe mee ›'),
          onClick: () => {
            // The circuit comes from entering the challenge, not from the one drawn on the card,
            // since refresh may have kept an older button.
            const { circuit } = enterChallenge();
            geluid.ui('toepassen');
            void bootRace(circuit);
          },
        }),
  );
  // The card is shown only after it has been filled.
  card.hidden = false;
}

/** Brings everything up to date; nothing that reads the same is written again. */
export function spelerMenuBij(): void {
  // Timers and listeners may call this at any moment; outside the main menu it does nothing.
  if (!screenVisible('scr-start') || currentMenu() !== 'hoofd') return;
  guarded('menu: badges', drawBadges);
  guarded('menu: strip', drawStrip);
  guarded('menu: goal', drawGoal);
  guarded('menu: challenge', tekenUitdaging);
  guarded('doelkaart', gkDoelKaart);
}

/** Who comes back from the first race is told what the coins are for. */
export function explainOnce(): void {
  if (explained() || !hasRaced() || !B().upgrades) return;
  // The player may have moved on within the half second, so the screen is checked again. If the
  // check fails, nothing happens until the next call of this function.
  setTimeout(() => {
    if (screenVisible('scr-start') && currentMenu() === 'hoofd' && !dialogOpen() && !playing())
      gkUitleg();
  }, 500);
}

/** How often the menu looks whether a new day has begun (ms). */
const NEW_DAY = 30000;

/**
 * Meant to run once: each call adds another set of listeners and another timer, and none of them
 * is ever removed.
 */
export function startGuide(): void {
  guarded('open bonus', rememberOpen);
  mustFind('btn-snel').addEventListener('click', snelRacen);
  // Where matchMedia is missing, the whole chain is skipped, the listener included.
  window.matchMedia?.('(orientation: portrait)').addEventListener('change', spelerMenuBij);
  window.addEventListener('resize', () => guarded('doelkaart', gkDoelKaart));
  // With the main menu in view, a new day shows up within about 30 seconds.
  setInterval(spelerMenuBij, NEW_DAY);
}
