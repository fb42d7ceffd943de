/** The workshop: the player's car with its twelve parts, each bought stage by stage. */
import { B } from '../../career/career';
import { gk222BesteKeuze } from '../../career/comparison';
import { raceType } from '../../career/garagecar';
import { canBuyStage, nextStage, tnSlot } from '../../career/stages';
import { tnEffectTekst } from '../../career/stagetext';
import { tnAutoNaam, tnGetal, tnKort, tnNaam, tnT } from '../../career/texts';
import { autoSpecs, tnPP, tnStap } from '../../career/tuning';
import { credits } from '../../career/wallet';
import { clamp } from '../../core/base/math';
import { __t, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import { TN_AANBEVOLEN, TN_DELEN, TN_GROEPEN, type TuningPart } from '../../data/tuning';
import { coin, el, make, makeButton, makeIcon, redraw } from '../base/dom';
import type { LockButton } from '../base/lock';
import { redrawPanel, toonMenu } from '../base/menu';
import { gkEdelPaneel } from '../career/gemengine';
import { openBestBuy } from '../career/tomenu';
import { placeAside } from '../studio/aside';
import { countsWhere, partCard } from './partcard';
import { choosePart, workshop, wpKoop } from './tuningchoice';

/** The rating at which the meter is full. */
const FULL_METER = 900;

/** The part that is chosen; at first one that can be bought right now. */
function wpKiesStandaard(type: string): TuningPart {
  const chosen =
    TN_DELEN.find((d) => d.id === workshop.gekozen) ??
    TN_DELEN.find((d) => canBuyStage(type, d)) ??
    TN_DELEN[0];
  workshop.gekozen = chosen.id;
  return chosen;
}

const pips = (done: number, all: number): HTMLElement =>
  make(
    'span',
    { klasse: 'wp-pips', attr: { 'aria-hidden': 'true' } },
    ...Array.from({ length: all }, (_, i) => make('i', { klasse: i < done ? 'aan' : '' })),
  );

const partIcon = (part: TuningPart): HTMLElement =>
  make('span', { klasse: 'wp-icoon', tekst: part.icoon, attr: { 'aria-hidden': 'true' } });

/** What stands at the right of a part: its price with what it gives, a lock, or that all is bought. */
function offer(type: string, part: TuningPart): HTMLElement {
  const step = nextStage(type, part);
  if (!step) return make('span', { klasse: 'wp-max', tekst: 'MAX' });
  const price = make('small', { tekst: `${tnGetal(step.p)} ` }, coin());
  const slot = tnSlot(step, type);
  if (slot !== null) {
    return make('span', { klasse: 'wp-dicht', attr: { title: slot } }, makeIcon('slot'), price);
  }
  const [effect] = tnEffectTekst(part, tnStap(type, part.id) + 1).split(/ · | \(/);
  const button = makeButton(
    // Beside what the game offers first the others stay quiet.
    { klasse: `wp-koop${workshop.offered ? ' stil' : ''}`, attr: { 'data-k': `koop-${part.id}` } },
    make('b', { tekst: effect || tnNaam(step.n) }),
    price,
  );
  button.disabled = !canBuyStage(type, part);
  button.addEventListener('click', () => void wpKoop(part.id));
  return button;
}

function partRow(type: string, part: TuningPart, best: string | undefined): HTMLElement {
  const done = tnStap(type, part.id);
  const next = nextStage(type, part);
  const now = done ? tnNaam(part.stappen[done - 1].n) : tnT('Standaard');
  const chosen = part.id === workshop.gekozen;
  return make(
    'div',
    { klasse: `wp-rij${chosen ? ' on' : ''}` },
    makeButton(
      {
        klasse: 'wp-deel',
        attr: { 'data-k': part.id, 'aria-pressed': String(chosen) },
        onClick: () => choosePart(part.id),
      },
      partIcon(part),
      make(
        'span',
        {},
        make(
          'b',
          { tekst: tnT(part.naam) },
          part.id === best &&
            make('em', {
              klasse: 'wp-ster',
              tekst: gkT('⭐ beste koop', '⭐ best value', '⭐ bester Kauf', '⭐ mejor compra'),
            }),
        ),
        make('small', { tekst: next ? `${now} → ${tnNaam(next.n)}` : now }),
        pips(done, part.stappen.length),
      ),
    ),
    offer(type, part),
  );
}

/** The car's rating on a bar, with what each level asks for. */
function meter(pp: number): HTMLElement[] {
  const beam = make('i');
  beam.style.width = `${clamp((100 * pp) / FULL_METER, 2, 100).toFixed(1)}%`;
  const chips = Object.entries(NIVEAUS).flatMap(([id, { naam }]) => {
    const goal = TN_AANBEVOLEN[id];
    return goal
      ? [
          make(
            'span',
            { klasse: pp >= goal ? 'ok' : '' },
            `${naam} `,
            make('b', { tekst: String(goal) }),
          ),
        ]
      : [];
  });
  return [
    make('div', { klasse: 'wp-meter', attr: { 'aria-hidden': 'true' } }, beam),
    make('p', { klasse: 'wp-advies' }, make('small', { tekst: tnT('Aanbevolen') }), ...chips),
  ];
}

const balanceLine = (): HTMLElement =>
  make(
    'p',
    { klasse: 'g-saldo' },
    make('span', { tekst: gkT('Jouw tokens', 'Your tokens', 'Deine Tokens', 'Tus tokens') }),
    make('b', { tekst: `${tnGetal(credits.saldo)} ` }, coin()),
  );

/** Draws the workshop panel. */
export function tekenWerkplaats(panel: HTMLElement): void {
  const type = raceType();
  const part = wpKiesStandaard(type);
  const specs = autoSpecs(type);
  const best = B().upgrades ? gk222BesteKeuze(type, 'beste') : undefined;
  const slot = make('div', { id: 'wp-detail-in' });
  const last = el('wp-detail-in')?.getBoundingClientRect();
  // The card is there before the panel is drawn: without it one couldn't stay scrolled as far.
  placeAside('wp-links', partCard(type, part), slot);
  redraw(
    panel,
    make(
      'header',
      { klasse: 'wp-kop' },
      make('p', { tekst: tnT('Tuning voor de ') }, make('b', { tekst: tnAutoNaam(type) })),
      make('strong', { klasse: 'wp-pp', tekst: String(specs.pp) }, make('small', { tekst: ' PP' })),
      make('p', {
        klasse: 'wp-cijfers',
        tekst: `${specs.pk}\u00a0${__t('pk')} · ${tnGetal(specs.kg)}\u00a0kg · ${specs.top}\u00a0${__t('km/u')}`,
      }),
    ),
    ...meter(specs.pp),
    balanceLine(),
    B().upgrades && gkEdelPaneel(type, false),
    slot,
    ...TN_GROEPEN.flatMap((group) => [
      make('h3', { klasse: 'pk-label', tekst: tnT(group.naam) }),
      ...TN_DELEN.filter((d) => d.groep === group.id).map((d) => partRow(type, d, best)),
    ]),
    make('p', {
      klasse: 'm-klein',
      tekst: countsWhere(type),
    }),
  );
  // Above the parts in view another card may be higher: they stay under the finger.
  if (last && last.bottom <= panel.getBoundingClientRect().top)
    panel.scrollTop += slot.getBoundingClientRect().height - last.height;
  // Only one thing is loud: the race isn't while the next thing to buy is.
  const { offered } = workshop;
  const buys =
    offered === 'edel'
      ? panel.querySelector('.gk-edelmotor button:enabled') !== null
      : offered !== 'race' && canBuyStage(type, part);
  document.querySelector('#mp-werkplaats .m-race')?.classList.toggle('stil', buys);
}

/** Draws the twelve parts small, in the garage; one that is tapped shows its card. */
export function tekenGarageSneller(place: HTMLElement): void {
  const type = raceType();
  const part = wpKiesStandaard(type);
  const slot = make('div', { id: 'g-sneller-detail' });
  placeAside('wp-links', workshop.inGarage ? partCard(type, part, garageButtons()) : null, slot);
  redraw(
    place,
    make(
      'p',
      { klasse: 'gs-kop' },
      make('b', {
        tekst: `⚡ ${gkT('Sneller worden', 'Get faster', 'Schneller werden', 'Ir más rápido')}`,
      }),
      make('span', { tekst: `${tnPP(type)} PP · ${autoSpecs(type).pk} ${__t('pk')}` }),
    ),
    make(
      'div',
      { klasse: 'gs-delen' },
      ...TN_DELEN.map((d) => {
        const on = workshop.inGarage && d.id === part.id;
        return makeButton(
          {
            klasse: `${on ? 'on' : ''}${canBuyStage(type, d) ? ' kan' : ''}`,
            attr: { title: tnT(d.naam), 'data-k': d.id, 'aria-pressed': String(on) },
            onClick: () => {
              workshop.inGarage = true;
              choosePart(d.id);
            },
          },
          partIcon(d),
          make('span', { tekst: tnKort(d.id) }),
          pips(tnStap(type, d.id), d.stappen.length),
        );
      }),
    ),
    slot,
    B().upgrades && gkEdelPaneel(type, true),
  );
}

/** From the garage the card leads on to the workshop, and can be put away. */
function garageButtons(): HTMLElement {
  return make(
    'div',
    { klasse: 'wp-garage' },
    makeButton({
      klasse: 'btn ghost',
      tekst: gkT('Naar de werkplaats ›', 'To the workshop ›', 'Zur Werkstatt ›', 'Al taller ›'),
      onClick: () => {
        workshop.inGarage = false;
        toonMenu('werkplaats');
      },
    }),
    makeButton({
      klasse: 'btn ghost wp-dicht',
      tekst: '✕',
      attr: { 'aria-label': gkT('Sluiten', 'Close', 'Schließen', 'Cerrar') },
      onClick: () => {
        workshop.inGarage = false;
        redrawPanel();
      },
    }),
  );
}

/** The way from a lock window to a faster car. */
export const workshopButton = (power: boolean): LockButton => ({
  tekst: `🔧 ${gkT('Auto sneller maken', 'Upgrade your car', 'Auto verbessern', 'Mejorar tu coche')}`,
  doe: () => openBestBuy(power),
});
