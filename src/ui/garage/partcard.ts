/** The card of one tuning part: what its next stage would change, and its price. */
import { B } from '../../career/career';
import {
  type BarField,
  barFill,
  type Goal,
  gk222BesteKeuze,
  gk222Curve,
  wpSpecsMet,
} from '../../career/comparison';
import { canBuyStage, nextStage, tnSlot } from '../../career/stages';
import { tnEffectTekst } from '../../career/stagetext';
import { tnGetal, tnNaam, tnT } from '../../career/texts';
import { type CarSpecs, tnStap } from '../../career/tuning';
import { credits } from '../../career/wallet';
import { __t, gkT } from '../../core/base/text';
import { TN_GROEPEN, type TuningPart } from '../../data/tuning';
import { coin, make, makeButton } from '../base/dom';
import { choosePart, isQuiet, powerLeft, workshop, wpKoop } from './tuningchoice';

/** The goal of the last quick pick. */
const GK222_WP: { focus: Goal | null } = { focus: null };

/**
 * The texts are functions, so they are asked for at each draw and follow the language of that
 * moment. A plain string would keep the language in which the module was loaded.
 */
const GOALS: readonly (readonly [goal: Goal, tekst: () => string])[] = [
  ['beste', () => gkT('⭐ Beste koop', '⭐ Best value', '⭐ Bester Kauf', '⭐ Mejor compra')],
  ['snel', () => gkT('🏁 Snel', '🏁 Speed', '🏁 Tempo', '🏁 Velocidad')],
  ['optrek', () => gkT('🚀 Optrekken', '🚀 Launch', '🚀 Antritt', '🚀 Salida')],
  ['grip', () => `🛞 ${__t('Grip')}`],
];

const quickPicks = (type: string): HTMLElement =>
  make(
    'div',
    { klasse: 'wp-doelen' },
    ...GOALS.map(([goal, tekst]) =>
      makeButton({
        klasse: goal === GK222_WP.focus ? 'on' : '',
        tekst: tekst(),
        attr: { 'aria-pressed': String(goal === GK222_WP.focus), 'data-k': `doel ${goal}` },
        onClick: () => {
          // The goal is stored before the part is chosen, so a draw that follows from the choice
          // already marks the right button.
          GK222_WP.focus = goal;
          // When no part comes out for this goal, the part that was open stays open.
          choosePart(gk222BesteKeuze(type, goal) ?? workshop.gekozen);
        },
      }),
    ),
  );

/** Size of the graph and the revs that it covers. */
const W = 320;
const H = 120;
/**
 * The horizontal axis runs from 1000 revs to this value.
 */
const MAX_RPM = 9000;

/** Power over revs: what the engine gives now, and dashed what it would give. */
function gk222Grafiek(now: CarSpecs, then: CarSpecs): HTMLCanvasElement {
  const canvas = make('canvas', { klasse: 'wp-grafiek', attr: { 'aria-hidden': 'true' } });
  // Extra pixels for a sharp picture, between 1.25 and 3 per unit. A pixel ratio of 2 gives 2.5
  // and so a canvas of 800 by 300; a ratio of 3 would give 3.75 and is held at 3. A missing ratio,
  // or one below 1, counts as 1.
  const sharp = Math.min(3, Math.max(1, globalThis.devicePixelRatio || 1) * 1.25);
  canvas.width = Math.round(W * sharp);
  canvas.height = Math.round(H * sharp);
  const ctx = canvas.getContext('2d');
  // Without a drawing context the canvas stays blank, and the rest of the card is still built.
  if (!ctx) return canvas;
  // From here on everything is measured in units of W by H, whatever the real number of pixels.
  ctx.scale(sharp, sharp);
  // The stronger of the two states sets the scale for both curves, with 12% of room above. For 400
  // and 450 the top is 504.
  const top = 1.12 * Math.max(now.pk, then.pk);
  // 1000 revs land at 30, 5000 at 170 and 9000 at 310, which is W - 10.
  const x = (rpm: number): number => 30 + ((rpm - 1000) / (MAX_RPM - 1000)) * (W - 40);
  // Canvas heights count downwards: no power lies at 102 and the top of the scale at 12. With a
  // top of 504, a power of 450 comes out at about 21.6.
  const y = (power: number): number => H - 18 - (power / top) * (H - 30);

  ctx.strokeStyle = 'rgba(255,190,160,0.13)';
  // Four lines at a fifth of the height apart: 24, 48, 72 and 96.
  for (let i = 1; i < 5; i++) {
    ctx.beginPath();
    ctx.moveTo(12, (H * i) / 5);
    ctx.lineTo(W - 10, (H * i) / 5);
    ctx.stroke();
  }
  // Only lays the path; the caller fills or strokes it. The first lineTo after beginPath acts as a
  // moveTo, so no separate start is needed.
  const trace = (power: number): void => {
    ctx.beginPath();
    for (const [rpm, hp] of gk222Curve(power, MAX_RPM)) ctx.lineTo(x(rpm), y(hp));
  };
  trace(now.pk);
  // These two corners take the path down to the zero line and back to the left edge, so the fill
  // covers the area under the curve.
  ctx.lineTo(W - 10, H - 18);
  ctx.lineTo(30, H - 18);
  const fade = ctx.createLinearGradient(0, 0, 0, H);
  fade.addColorStop(0, 'rgba(255,106,20,0.4)');
  fade.addColorStop(1, 'rgba(255,106,20,0)');
  ctx.fillStyle = fade;
  ctx.fill();

  ctx.lineWidth = 2.5;
  ctx.lineJoin = 'round';
  // Set after the fill, so that only the lines glow and not the area.
  ctx.shadowBlur = 8;
  // The curve is laid again because the path above has the two corners in it; stroking that one
  // would also draw the side and the floor.
  trace(now.pk);
  ctx.strokeStyle = ctx.shadowColor = '#ff7a26';
  ctx.stroke();
  // The dashed curve appears only when the next stage gives more power; otherwise one line says it
  // all.
  if (then.pk > now.pk) {
    trace(then.pk);
    ctx.setLineDash([6, 5]);
    ctx.strokeStyle = ctx.shadowColor = '#86e08a';
    ctx.stroke();
  }

  // The glow is switched off before the text, which would blur with it.
  ctx.shadowBlur = 0;
  ctx.font = '600 11px "Plus Jakarta Sans", sans-serif';
  // Returns where a following text can start: the end of this one plus a gap of 8. That is how the
  // arrow with the new power finds its place at any width.
  const write = (text: string, left: number, base: number, colour: string): number => {
    ctx.fillStyle = colour;
    ctx.fillText(text, left, base);
    return left + ctx.measureText(text).width + 8;
  };
  const next = write(`${now.pk} ${__t('pk')}`, 14, 16, 'rgba(255,241,227,0.8)');
  if (then.pk > now.pk) write(`→ ${then.pk} ${__t('pk')}`, next, 16, '#86e08a');
  // With this alignment the position passed to write is the right edge of the text.
  ctx.textAlign = 'right';
  write(gkT('toeren', 'rpm', 'Drehzahl', 'rpm'), W - 10, H - 5, 'rgba(255,241,227,0.5)');
  return canvas;
}

const BARS: readonly (readonly [field: BarField, naam: () => string])[] = [
  ['top', () => __t('Topsnelheid')],
  ['nul100', () => gkT('Optrekken', 'Acceleration', 'Beschleunigung', 'Aceleración')],
  ['grip', () => __t('Grip')],
  ['remweg', () => gkT('Remmen', 'Braking', 'Bremsen', 'Frenos')],
];

/** Four figures as bars; what the next stage adds shines on top. */
const gk222Balken = (now: CarSpecs, then: CarSpecs): HTMLElement =>
  make(
    'div',
    { klasse: 'wp-balken', attr: { 'aria-hidden': 'true' } },
    ...BARS.map(([field, naam]) => {
      // barFill gives a share of the bar. From 0.62 to 0.68 the filled piece is 62.0% wide, and
      // the gain starts at 62.0% and is 6.0% wide.
      const from = barFill(field, now[field]);
      const to = barFill(field, then[field]);
      const filled = make('i');
      filled.style.width = `${(100 * from).toFixed(1)}%`;
      const gain = make('i', { klasse: 'winst' });
      gain.style.left = filled.style.width;
      gain.style.width = `${(100 * (to - from)).toFixed(1)}%`;
      // The gain is left out when it is hardly there or when the figure drops, where its width
      // would be zero or negative. These bars are hidden from screen readers; the table gives the
      // same four figures as text.
      return make(
        'div',
        {},
        make('small', { tekst: naam() }),
        make('span', {}, filled, to > from + 0.001 && gain),
      );
    }),
  );

/**
 * The last entry marks figures where less is better, such as braking distance and weight. It
 * decides whether a change is shown as better or worse.
 */
const FIGURES: readonly (readonly [
  naam: () => string,
  field: keyof CarSpecs,
  unit: () => string,
  less?: true,
])[] = [
  [() => tnT('Vermogen'), 'pk', () => __t('pk')],
  [() => __t('Topsnelheid'), 'top', () => __t('km/u')],
  [() => '0-200', 'nul100', () => 's', true],
  [() => __t('Remweg 200-0'), 'remweg', () => 'm', true],
  [() => __t('Grip'), 'grip', () => 'g'],
  [() => tnT('Gewicht'), 'kg', () => 'kg', true],
];

/** Every figure as it is, and as it would be where the next stage changes it; the rating stands below. */
const table = (now: CarSpecs, then: CarSpecs): HTMLElement =>
  make(
    'dl',
    { klasse: 'wp-tabel' },
    ...FIGURES.map(([naam, field, unit, less]) => {
      const text = (s: CarSpecs): string => `${tnGetal(s[field])} ${unit()}`.trim();
      // With less set, a weight from 1400 to 1380 is better and one from 1400 to 1420 is worse.
      // For an equal figure the outcome doesn't matter, as no second value is drawn.
      const better = less ? then[field] < now[field] : then[field] > now[field];
      return make(
        'div',
        {},
        make('dt', { tekst: naam() }),
        make(
          'dd',
          { tekst: text(now) },
          then[field] !== now[field] &&
            make('b', { klasse: better ? 'beter' : 'slechter', tekst: ` → ${text(then)}` }),
        ),
      );
    }),
  );

function stages(type: string, part: TuningPart): HTMLElement {
  // The number of stages bought, which is also the index of the next one. With 2 of 4 bought, 0
  // and 1 are done, 2 is the current one and 3 comes later.
  const done = tnStap(type, part.id);
  return make(
    'ol',
    { klasse: 'wp-stappen' },
    ...part.stappen.map((step, i) => {
      // A lock is asked for only on stages not yet bought; a bought stage shows as such without
      // it.
      const slot = i < done ? null : tnSlot(step, type);
      const kind = i < done ? 'klaar' : i === done ? 'nu' : 'later';
      // The lock goes before the price, so a closed stage shows what it waits for and not what it
      // costs.
      const right =
        i < done
          ? make('em', { tekst: tnT('gekocht') })
          : slot !== null
            ? make('em', { klasse: 'dicht', tekst: `🔒 ${slot}` })
            : make('em', { tekst: `${tnGetal(step.p)} ` }, coin());
      return make(
        'li',
        { klasse: kind },
        make(
          'span',
          {},
          make('b', { tekst: `${i < done ? '✓ ' : ''}${tnNaam(step.n)}` }),
          make('small', { tekst: tnEffectTekst(part, i + 1) }),
        ),
        right,
      );
    }),
  );
}

/** What can be done now: buy, earn more, or nothing any more. */
function action(type: string, part: TuningPart): HTMLElement {
  // The order of the tests matters. Each one rules out a state, so that the last paragraph is left
  // with a stage that is open but can't be bought, and its sum of missing tokens makes sense.
  const step = nextStage(type, part);
  if (!step) return make('p', { klasse: 'wp-actie ok', tekst: `✓ ${tnT('Alles gekocht!')}` });
  if (!B().upgrades) {
    return make('p', {
      klasse: 'wp-actie',
      tekst: __t('Upgrades staan uit: iedereen rijdt met de standaardauto.'),
    });
  }
  // The reason for the lock is shown even when the tokens would be enough.
  const slot = tnSlot(step, type);
  if (slot !== null) {
    return make(
      'p',
      { klasse: 'wp-actie' },
      make('b', { tekst: `🔒 ${tnNaam(step.n)}` }),
      make('small', { tekst: slot }),
    );
  }
  if (canBuyStage(type, part)) {
    return makeButton(
      {
        klasse: `plaat wp-actie${isQuiet('deel') ? ' stil' : ''}`,
        attr: { 'data-k': 'koop' },
        onClick: () => void wpKoop(part.id),
      },
      make(
        'span',
        { tekst: `${__t('Koop ')}${tnNaam(step.n)} · ` },
        make('b', { tekst: `${tnGetal(step.p)} ` }, coin()),
      ),
    );
  }
  // The shortage is price minus balance: a stage of 900 with 650 tokens says that 250 are still
  // needed.
  return make(
    'p',
    { klasse: 'wp-actie tekort' },
    make('b', { tekst: `${tnGetal(step.p)} ` }, coin()),
    make(
      'small',
      { tekst: `${__t('Nog nodig: ')}${tnGetal(step.p - credits.saldo)} ` },
      coin(),
      __t(' · win races voor meer tokens'),
    ),
  );
}

/** What the next stage adds to the car's rating: it stays in view with the price. */
const gain = (now: CarSpecs, then: CarSpecs): HTMLElement | false =>
  then.pp !== now.pp &&
  make('p', { klasse: 'wp-winst', tekst: `PP ${now.pp}` }, make('b', { tekst: ` → ${then.pp}` }));

/** Where a car's parts count: on stunt tracks everybody drives the same truck, but for who owns one. */
export const countsWhere = (type: string): string =>
  type === 'divez'
    ? gkT(
        'Telt in alle races, ook op stuntbanen.',
        'Counts in all races, on stunt tracks too.',
        'Zählt in allen Rennen, auch auf Stuntstrecken.',
        'Cuenta en todas las carreras, también en las pistas de stunts.',
      )
    : tnT('Telt in alle races. Op stuntbanen rijdt iedereen gelijk.');

/** The card of a part for a car; `below` stands under its button. */
export function partCard(type: string, part: TuningPart, below?: HTMLElement): HTMLElement {
  // The same part with no stage added and with one added. Graph, bars, table and rating all
  // compare this one pair, so they can't contradict each other. Where the two are equal, the
  // arrows and gains drop out by themselves.
  const now = wpSpecsMet(type, part.id, 0);
  const then = wpSpecsMet(type, part.id, 1);
  // A part whose group isn't in the list still gets its card, just without the group's name.
  const group = TN_GROEPEN.find((g) => g.id === part.groep);
  return make(
    'section',
    { klasse: 'wp-kaart' },
    make(
      'header',
      {},
      make('span', { klasse: 'wp-icoon', tekst: part.icoon, attr: { 'aria-hidden': 'true' } }),
      make(
        'div',
        {},
        make('small', { tekst: group && tnT(group.naam) }),
        make('h3', { tekst: tnT(part.naam) }),
        make('p', { tekst: tnT(part.wat) }),
      ),
    ),
    quickPicks(type),
    gk222Grafiek(now, then),
    gk222Balken(now, then),
    stages(type, part),
    table(now, then),
    make('p', {
      klasse: 'm-klein',
      tekst: `${tnT('Elke auto heeft zijn eigen onderdelen.')} ${countsWhere(type)}`,
    }),
    make('footer', {}, gain(now, then), powerLeft('deel'), action(type, part), below),
  );
}
