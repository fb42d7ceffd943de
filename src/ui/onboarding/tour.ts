/** The tour of the main menu: one thing after another in a spotlight, with what it is for. */
import { gk154Zet } from '../../career/firststeps';
import { clamp } from '../../core/base/math';
import { __t, gkT } from '../../core/base/text';
import { safeArea } from '../../core/picture/fit';
import { dismiss, el, isDisplayed, make, makeButton } from '../base/dom';
import { currentMenu } from '../base/menu';
import { screenVisible } from '../base/screens';
import { gk154ProefVraag } from './testdrive';

/**
 * One stop of the tour. Title and text are functions, so they are made when draw() shows the step
 * and not when the module loads.
 */
interface TourStep {
  /** selector of what is lit */
  s: string;
  /**
   * the heading of the balloon
   */
  t: () => string;
  /** what the balloon says */
  p: () => string | Node[];
  /** shown also when the element isn't there */
  d?: 1;
}

/**
 * Makes new nodes at each call, because a node can be in only one place and draw() throws away the
 * old contents of the balloon. draw() puts this list in as it is, where a plain string gets a
 * paragraph around it.
 */
const devilSteps = (): Node[] => [
  make(
    'ol',
    {},
    make(
      'li',
      {},
      gkT(
        'In elke race liggen ',
        'In every race there are ',
        'In jedem Rennen liegen ',
        'En cada carrera hay ',
      ),
      make('b', {
        tekst: gkT(
          '3 rode duivelsstenen',
          '3 red grimmox stones',
          '3 rote Teufelssteine',
          '3 piedras rojas del diablo',
        ),
      }),
      gkT(
        ' in de scherpste bochten.',
        ' in the sharpest bends.',
        ' in den schärfsten Kurven.',
        ' en las curvas más cerradas.',
      ),
    ),
    make('li', {
      tekst: gkT(
        'Pak ze alle 3 en rij daarna door een itembox. Er komt een duivel op het rad.',
        'Take all 3, then drive through an item box. A grimmox appears on the wheel.',
        'Nimm alle 3 und fahr dann durch eine Itembox. Auf dem Rad erscheint ein Teufel.',
        'Coge las 3 y pasa por una caja. Un diablo aparece en la ruleta.',
      ),
    }),
    make('li', {
      tekst: gkT(
        'Druk op je itemknop als de duivel in het vakje staat.',
        'Press your item button when the grimmox is in the slot.',
        'Drück deine Itemtaste, wenn der Teufel im Feld steht.',
        'Pulsa tu botón de objeto cuando el diablo esté en la casilla.',
      ),
    }),
    make('li', {
      tekst: gkT(
        'Raak? Dan ben je 60 seconden onkwetsbaar en verdien je tot 333 tokens.',
        'Hit? Then you are invulnerable for 60 seconds and earn up to 333 tokens.',
        'Getroffen? Dann bist du 60 Sekunden unverwundbar und verdienst bis zu 333 Tokens.',
        '¿Acertaste? Eres invulnerable 60 segundos y ganas hasta 333 tokens.',
      ),
    }),
  ),
  make('small', {
    tekst: `${gkT(
      'Deze uitleg vind je altijd terug onder ',
      'You can always find this again under ',
      'Das findest du jederzeit unter ',
      'Siempre lo encuentras en ',
    )}"${__t('Hoe werkt het')}".`,
  }),
];

/**
 * Selector of a menu tile by its panel: tile('garage') gives .m-tegel[data-paneel="garage"].
 */
const tile = (panel: string): string => `.m-tegel[data-paneel="${panel}"]`;

/**
 * In the order in which they are shown. gk154Tour() leaves out what the menu doesn't display,
 * except the step with d, and the numbering counts only what is left.
 */
const GK154_STAPPEN: readonly TourStep[] = [
  {
    s: '#m-carriere',
    t: () => gkT('Dit ben jij', 'This is you', 'Das bist du', 'Este eres tú'),
    p: () =>
      gkT(
        'Je rang, je sterren, de PP van je auto (hoe sterk hij is) en je tokens. Tik op je tokens of gems voor uitleg.',
        'Your rank, your stars, your car’s PP (how strong it is) and your tokens. Tap your tokens or gems to learn more.',
        'Dein Rang, deine Sterne, die PP deines Autos (wie stark es ist) und deine Tokens. Tippe auf Tokens oder Edelsteine für mehr.',
        'Tu rango, tus estrellas, los PP de tu coche (lo fuerte que es) y tus tokens. Toca tus tokens o gemas para saber más.',
      ),
  },
  {
    s: '#btn-naar-circuits',
    t: () => __t('Start race'),
    p: () =>
      gkT(
        'Kies een circuit en race. Er zijn 5 levels, van Easy tot Extreme. Win races en het volgende level gaat open.',
        'Pick a track and race. There are 5 levels, from Easy to Extreme. Win races and the next level opens.',
        'Wähl eine Strecke und fahr los. Es gibt 5 Level, von Easy bis Extreme. Gewinne Rennen und das nächste Level öffnet sich.',
        'Elige un circuito y corre. Hay 5 niveles, de Easy a Extreme. Gana carreras y se abre el siguiente.',
      ),
  },
  {
    s: tile('werkplaats'),
    t: () => __t('Werkplaats'),
    p: () =>
      gkT(
        'Maak je auto sneller met je tokens: motor, turbo, banden. Meer PP is meer kans om te winnen.',
        'Make your car faster with your tokens: engine, turbo, tyres. More PP, more chance to win.',
        'Mach dein Auto mit Tokens schneller: Motor, Turbo, Reifen. Mehr PP, mehr Siegchancen.',
        'Haz tu coche más rápido con tus tokens: motor, turbo, ruedas. Más PP, más opciones de ganar.',
      ),
  },
  {
    s: tile('showroom'),
    t: () => __t('Showroom'),
    p: () =>
      gkT(
        "Hier koop je nieuwe auto's. Snellere auto's heb je nodig voor de hogere levels.",
        'Buy new cars here. You need faster ones for the higher levels.',
        'Hier kaufst du neue Autos. Für höhere Level brauchst du schnellere.',
        'Aquí compras coches nuevos. Para los niveles altos necesitas coches más rápidos.',
      ),
  },
  {
    s: tile('garage'),
    t: () => __t('Garage'),
    p: () =>
      gkT(
        'Vind je de kleur niet mooi? Hier pas je je lak, velgen en stickers aan.',
        'Don’t like the colour? Change your paint, wheels and stickers here.',
        'Gefällt dir die Farbe nicht? Hier änderst du Lack, Felgen und Sticker.',
        '¿No te gusta el color? Aquí cambias pintura, llantas y pegatinas.',
      ),
  },
  {
    s: tile('missies'),
    t: () => __t('Missies'),
    p: () =>
      gkT(
        'Opdrachten die je extra tokens opleveren.',
        'Tasks that earn you extra tokens.',
        'Aufgaben, die dir extra Tokens bringen.',
        'Retos que te dan tokens extra.',
      ),
  },
  {
    s: '.m-links [data-paneel="info"]',
    t: () =>
      `😈 ${gkT('Word de Grimmox Korvel 868', 'Become the Grimmox Korvel 868', 'Werde der Grimmox Korvel 868', 'Conviértete en el Grimmox Korvel 868')}`,
    p: devilSteps,
    d: 1,
  },
  {
    s: '#btn-tijden',
    t: () => `🏆 ${__t('Tijden & vrienden')}`,
    p: () =>
      gkT(
        'Na elke race kun je een vriend uitdagen om jouw snelste ronde te verslaan. Kreeg jij een uitdaging? Plak hem hier.',
        'After every race you can challenge a friend to beat your fastest lap. Got a challenge yourself? Paste it here.',
        'Nach jedem Rennen kannst du einen Freund auffordern, deine schnellste Runde zu schlagen. Selbst herausgefordert? Füg es hier ein.',
        'Tras cada carrera puedes retar a un amigo a superar tu vuelta rápida. ¿Te han retado? Pégalo aquí.',
      ),
  },
];

/** Space around what is lit, between it and the balloon, and around the balloon (px). */
const LIT = 6;
const GAP = 14;
const MARGIN = { side: 12, top: 8 };
/**
 * Widest the balloon gets (px). A window of 320 px leaves it 320 - 2 * 12 = 296.
 */
const BALLOON = 340;
/**
 * A strip narrower than this (px) isn't tried for the balloon.
 */
const NARROWEST = 220;

/** Whether something can be seen on the screen as it is now. */
function gk154Zicht(element: Element | null): element is Element {
  if (!element) return false;
  const { width, height, top, bottom } = element.getBoundingClientRect();
  // A part within the height of the window is enough: with a window 800 px high, a top at 790
  // counts and a top at 800 doesn't. Left and right aren't looked at.
  const seen = width > 4 && height > 4 && bottom > 0 && top < innerHeight;
  return seen && isDisplayed(element);
}

/** Whether the menu has it at all, also where one has to scroll to it. */
const inMenu = (selector: string): boolean => isDisplayed(document.querySelector(selector));

/** Brings something into the middle of the menu's column. */
function scrollTo(element: Element | null): void {
  // Only what lies inside the column can be scrolled to; anything else stays where it is.
  const column = element?.closest('.m-hoofd');
  if (!element || !column) return;
  const box = element.getBoundingClientRect();
  const view = column.getBoundingClientRect();
  // Scrolls by the distance between the two middles: an element centred at 700 in a column centred
  // at 400 adds 300. The browser stops at the ends of the column, so the first and last things may
  // stay off the middle.
  column.scrollTop += box.top + box.height / 2 - (view.top + view.height / 2);
}

/** Left and top of a balloon beside what is lit: below it, above it, else at its side (px). */
function balloonPlace(
  lit: { left: number; right: number; top: number; bottom: number } | null,
  { w, h }: { w: number; h: number },
  view: { w: number; h: number },
): [number, number] {
  const middle = (view.w - w) / 2;
  // With nothing lit it goes in the middle of the window: 340 by 200 in a window of 400 by 800
  // gives [30, 300].
  if (!lit) return [middle, Math.max(MARGIN.side, (view.h - h) / 2)];
  const centre = (lit.left + lit.right) / 2 - w / 2;
  // Clear of a notch at either side.
  const most = view.w - w - safeArea.right - MARGIN.side;
  // The left limit is applied last, so it wins when there is no room for both. In a window of 400
  // without a notch, a balloon of 340 stays between 12 and 48.
  const x = Math.max(safeArea.left + MARGIN.side, Math.min(most, centre));
  // With h 200 in a window 800 high, something lit down to 300 puts the balloon at 314. Lit down
  // to 600, it would end at 814, so the place above is tried next.
  if (lit.bottom + GAP + h < view.h - MARGIN.top) return [x, lit.bottom + GAP];
  if (lit.top - GAP - h > MARGIN.top) return [x, lit.top - GAP - h];
  const beside = lit.right + GAP;
  const y = (lit.top + lit.bottom) / 2 - h / 2;
  // Right of it if that fits, else left, but no further left than the margin. There it may still
  // cover what is lit, which place() checks. The inner maximum keeps the limits in order when the
  // balloon is higher than the window.
  return [
    beside + w < view.w - MARGIN.top ? beside : Math.max(MARGIN.top, lit.left - GAP - w),
    clamp(y, MARGIN.top, Math.max(MARGIN.top, view.h - h - MARGIN.top)),
  ];
}

/** Brings a running tour up to date with the page; it rests while the main menu isn't there. */
let follow: (() => void) | null = null;

/**
 * Nothing here watches the menu: after a change of screen or menu this has to be called for the
 * tour to rest or return. Without a tour it does nothing.
 */
export const tourFollows = (): void => follow?.();

/** Starts the tour, unless it runs. */
export function gk154Tour(): void {
  // A resting tour is closed but still in the page, so it counts as running too.
  if (el('gk-tour')) return;
  // Chosen once, at the start. The step with d always stays, so the list is never empty and
  // steps[0] exists.
  const steps = GK154_STAPPEN.filter(({ s, d }) => d === 1 || inMenu(s));
  // Survives a rest: when the main menu comes back, the tour goes on at the same step.
  let nr = 0;
  const hole = make('div', { klasse: 'gk154-gat' });
  const balloon = make('div', { klasse: 'gk154-bel', attr: { 'aria-live': 'polite' } });
  const tour = make(
    'dialog',
    { id: 'gk-tour', attr: { 'aria-label': gkT('Rondleiding', 'Tour', 'Rundgang', 'Visita') } },
    hole,
    balloon,
  );

  // The one way out, for the last button, for skipping and for Escape, so a skipped tour counts as
  // seen too. follow is cleared first, so that tourFollows() can't open the dialog again.
  const end = (): void => {
    follow = null;
    window.removeEventListener('resize', place);
    dismiss(tour);
    document.querySelector('.m-hoofd')?.scrollTo({ top: 0 });
    gk154Zet('tour', 1);
    gk154ProefVraag();
  };

  /** Puts hole and balloon where the step's element is now. */
  function place(): void {
    // Looked up anew each time, so an element that was replaced in the meantime is found again.
    const element = document.querySelector(steps[nr].s);
    // Must come before the measuring, as scrolling moves the element within the window.
    scrollTo(element);
    const lit = gk154Zicht(element) ? element.getBoundingClientRect() : null;
    const grow = lit ? LIT : 0;
    // With nothing to light, the hole shrinks to a point in the middle of the window. Otherwise it
    // is 6 px larger on each side: 100 by 40 becomes 112 by 52.
    const box = lit ?? { left: innerWidth / 2, top: innerHeight / 2, width: 0, height: 0 };
    Object.assign(hole.style, {
      left: `${box.left - grow}px`,
      top: `${box.top - grow}px`,
      width: `${box.width + 2 * grow}px`,
      height: `${box.height + 2 * grow}px`,
    });
    // It gets narrower where it would lie on what is lit, beside which there is little room.
    const beside = innerWidth - (lit?.right ?? 0) - GAP - MARGIN.side;
    // First the full width, then the strip to the right of what is lit. With a window of 800 and
    // something lit up to 500, that strip is 800 - 500 - 14 - 12 = 274 wide. If it is too narrow,
    // the first place stands.
    for (const widest of [innerWidth - 2 * MARGIN.side, beside]) {
      if (widest < NARROWEST) break;
      const w = Math.min(BALLOON, widest);
      balloon.style.width = `${w}px`;
      // Measured after the width is set, since the text wraps differently at each width. 200 is
      // used when there is no height to measure.
      const h = balloon.offsetHeight || 200;
      const [left, top] = balloonPlace(lit, { w, h }, { w: innerWidth, h: innerHeight });
      Object.assign(balloon.style, { left: `${left}px`, top: `${top}px` });
      const aside = !lit || left >= lit.right || left + w <= lit.left;
      // Clear of what is lit on at least one side is good enough. If neither width manages that,
      // the last one tried stays.
      if (aside || top >= lit.bottom || top + h <= lit.top) break;
    }
  }

  // Fills the balloon anew for the current step; also used when the tour returns from a rest.
  function draw(): void {
    const { t, p } = steps[nr];
    const last = nr === steps.length - 1;
    const text = p();
    const next = makeButton({
      klasse: 'btn plaat',
      tekst: last
        ? gkT('Klaar ✓', 'Done ✓', 'Fertig ✓', 'Listo ✓')
        : gkT('Volgende ›', 'Next ›', 'Weiter ›', 'Siguiente ›'),
      // Each drawing makes its own button, so last belongs to the step on show, and nr can't run
      // past the end of the list.
      onClick: () => {
        if (last) end();
        else {
          nr++;
          draw();
        }
      },
    });
    balloon.replaceChildren(
      make('small', { klasse: 'gk154-nr', tekst: `${nr + 1} / ${steps.length}` }),
      make('h2', { tekst: t() }),
      ...(typeof text === 'string' ? [make('p', { tekst: text })] : text),
      make(
        'footer',
        {},
        makeButton({
          klasse: 'gk154-link',
          tekst: gkT('Overslaan', 'Skip', 'Überspringen', 'Saltar'),
          onClick: end,
        }),
        next,
      ),
    );
    // Only now, as the place depends on how high the new text makes the balloon.
    place();
    // The button that had the focus has just been replaced. preventScroll keeps the menu where
    // place() put it.
    next.focus({ preventScroll: true });
  }

  follow = () => {
    const wanted = screenVisible('scr-start') && currentMenu() === 'hoofd';
    // Nothing to change, so tourFollows() may be called as often as one likes without the step
    // being redrawn or the focus moved.
    if (wanted === tour.open) return;
    if (wanted) {
      // Opened before drawing, because a closed dialog has no size to measure and can't take the
      // focus.
      tour.showModal();
      draw();
    } else tour.close();
  };
  tour.addEventListener('cancel', (e) => {
    // Escape would merely close the dialog, leaving the tour unfinished in the page; end() does
    // the whole ending instead.
    e.preventDefault();
    end();
  });
  // Stays on while the tour rests; end() takes it off again.
  window.addEventListener('resize', place);
  document.body.append(tour);
  // Comes after the append, since showModal() throws for a dialog that isn't in the document. If
  // the main menu isn't there, the tour waits closed for tourFollows().
  follow();
  // Once more when the page has settled.
  setTimeout(() => {
    // Within those 60 ms the tour may have ended or gone to rest.
    if (tour.open) place();
  }, 60);
}
