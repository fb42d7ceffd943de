/*
 * Builds the reward block for the result screen and plays it as a timed sequence, and draws the
 * career card for the menu. All elements are made and attached first; an async function then
 * switches on lines, stars and opened rows in turn, with coins, sounds and a running number. After
 * its pauses it checks that the block is still attached and the result screen visible, and stops
 * otherwise. The balance it receives is already final, so only the display counts up.
 */
import { C, RANGEN, rangNaam, rangVan } from '../career/career';
import type { Beloning, RewardLine } from '../career/reward';
import { tnAutoNaam, tnGetal } from '../career/texts';
import { tnPP } from '../career/tuning';
import { sterrenTotaal } from '../career/unlock';
import { credits } from '../career/wallet';
import { bewaak, meldFout } from '../core/guard';
import { clamp } from '../core/math';
import { keuze } from '../core/settings';
import { eigen } from '../core/storage';
import { __t, gkT } from '../core/text';
import { NIVEAUS } from '../data/levels';
import type { Uitslag } from '../race/rules/finish';
import { geluid } from '../sound/sound';
import { circuitById } from '../track/circuits';
import { tekenOmtrek } from './circuitinfo';
import { naarCircuit } from './circuits';
import { icoon, knop, maak, moet } from './dom';
import { paneelOpen } from './menu';
import { schermZichtbaar, showScreen } from './screens';

/** Moments of the celebration (ms). */
const BEGIN = 450;
/**
 * The least time a line gets; speel lengthens it with the amount.
 */
const PER_REGEL = 520;
const STER = 280;
const OPEN = 700;

const munt = (): HTMLElement => maak('i', { klasse: 'munt', attr: { 'aria-hidden': 'true' } });

/**
 * Resolves after the given time whatever happens on screen, so speel has to check for itself
 * whether to go on.
 */
const wacht = (ms: number): Promise<void> => new Promise((klaar) => setTimeout(klaar, ms));

/** Share of the way to the next rank, 0..1. */
function naarVolgende(xp: number): number {
  // With ranks at 200 and 600 XP, 300 XP gives 100 / 400 = 0.25. At the last rank the share is 1,
  // which fills the bar.
  const rang = rangVan(xp);
  const volgende = RANGEN[rang + 1];
  return volgende ? (xp - RANGEN[rang].xp) / (volgende.xp - RANGEN[rang].xp) : 1;
}

/** A number that runs after what is added to it. */
function teller(toon: (n: number) => void): (n: number) => void {
  let doel = 0;
  let nu = 0;
  let bezig = false;
  const loop = (): void => {
    // Moves 14% of the remaining way per frame, so it starts fast and slows down: toward 50 the
    // first step is 7. The minimum of 1 lets it end, and the lines below pull an overshoot back to
    // the exact target.
    nu += Math.max(1, (doel - nu) * 0.14);
    bezig = nu < doel;
    if (!bezig) nu = doel;
    toon(Math.round(nu));
    if (bezig) requestAnimationFrame(loop);
  };
  // A call during the run only raises the target, which keeps it at one loop per counter.
  return (n) => {
    doel += n;
    if (!bezig && n > 0) {
      bezig = true;
      requestAnimationFrame(loop);
    }
  };
}

/** Sends coins from one place on the screen to another, or scatters them when there is no other. */
function vlieg(van: Element, naar: Element | null, aantal: number): void {
  const a = van.getBoundingClientRect();
  const x = a.right - 20;
  const y = a.top + a.height / 2;
  // Stays undefined without a target, and that is what selects the scatter values below.
  const b = naar?.getBoundingClientRect();
  for (let i = 0; i < aantal; i++) {
    const stuk = munt();
    stuk.classList.add('vliegt');
    moet('scr-result').append(stuk);
    const x0 = x + (Math.random() - 0.5) * 30;
    // Measured from the coin's own random start, so that all coins end at the same point.
    // Scattered ones go at most 130 px to either side.
    const dx = b ? b.left + b.width / 2 - x0 : (Math.random() - 0.5) * 260;
    const dy = b ? b.top + b.height / 2 - y : -60 - 140 * Math.random();
    // The height is subtracted because y grows downward on the screen: 40 in the middle frame
    // lifts the coin above the straight path.
    const stap = (deel: number, hoog: number, schaal: number, opacity: number) => ({
      transform: `translate(${x0 + deel * dx}px, ${y + deel * dy - hoog}px) scale(${schaal})`,
      opacity,
    });
    // When scattered, 18 coins start 25 ms apart, so the last leaves after 425 ms and is gone
    // after 1045 ms. Toward a target they fade to 0.3, without one to nothing.
    stuk.animate([stap(0, 0, 0.8, 1), stap(0.35, 40, 1.1, 1), stap(1, 0, 0.55, b ? 0.3 : 0)], {
      duration: 620,
      delay: (b ? 45 : 25) * i,
      easing: 'ease-in-out',
      fill: 'both',
    }).onfinish = () => stuk.remove();
  }
}

const regel = ({ tekst, sub, n, kist }: RewardLine): HTMLElement =>
  maak(
    'li',
    { klasse: kist ? 'kist' : '' },
    maak('span', {}, maak('b', { tekst }), sub && maak('small', { tekst: sub })),
    maak('em', { tekst: `+${tnGetal(n)}` }, munt()),
  );

const nogTot = (n: string, rang: string): string =>
  gkT(`nog ${n} tot ${rang}`, `${n} to ${rang}`, `noch ${n} bis ${rang}`, `${n} para ${rang}`);

/** The rank, how much was learned, and how far the next one is. */
function rangRegel({ xp, xpNa, rang1 }: Beloning): HTMLElement {
  // The distance is counted from xpNa, the total after the race, while xp is the gain printed in
  // front of it.
  const volgende = RANGEN[rang1 + 1];
  const nog = volgende ? ` · ${nogTot(tnGetal(volgende.xp - xpNa), rangNaam(rang1 + 1))}` : '';
  return maak(
    'div',
    { klasse: 'bl-rang' },
    maak('b', { tekst: `${RANGEN[rang1].icoon} ${rangNaam(rang1)}` }),
    maak('small', { tekst: `+${tnGetal(xp)} XP${nog}` }),
    maak('span', { klasse: 'bl-balk', attr: { 'aria-hidden': 'true' } }, maak('i')),
  );
}

function sterRegel({ sterren, sterNieuw }: Beloning): HTMLElement {
  // The class van-jou marks the stars that speel will light later; the others stay as they are.
  const totaal = tnGetal(sterrenTotaal());
  return maak(
    'div',
    { klasse: 'bl-sterren' },
    ...[1, 2, 3].map((n) => maak('i', { klasse: n <= sterren ? 'van-jou' : '', tekst: '★' })),
    maak('small', {
      tekst: sterNieuw ? `+${sterNieuw} ★ · ${__t('totaal ')}${totaal}` : `${totaal} ★`,
    }),
  );
}

/** What stands over the name of a thing that opened, by the first letter of its key. */
const SOORT: Readonly<Record<string, { kop: () => string; naam: (id: string) => string }>> = {
  c: { kop: () => __t('Nieuw circuit'), naam: (id) => __t(circuitById(id).naam) },
  n: {
    kop: () => __t('Nieuw niveau'),
    // Falls back to the id if the table has no such level.
    naam: (id) => Object.entries(NIVEAUS).find(([n]) => n === id)?.[1].naam ?? id,
  },
  a: { kop: () => __t('Nieuwe auto'), naam: tnAutoNaam },
};

/** One thing that opened. A circuit shows its shape and leads there. */
function openRegel(sleutel: string): HTMLElement | null {
  // The part before the colon selects the kind, the part after it is the id. Unknown kinds give
  // null and drop out in toonBeloning.
  const [soort, id] = sleutel.split(':');
  const s = eigen(SOORT, soort);
  // Cars are chosen in the showroom; without one the news would lead nowhere.
  if (!s || (soort === 'a' && !paneelOpen('showroom'))) return null;
  const tekst = maak(
    'span',
    {},
    maak('small', { tekst: s.kop() }),
    maak('b', { tekst: s.naam(id) }),
  );
  if (soort !== 'c') return maak('div', { klasse: 'bl-nieuw' }, icoon('ster'), tekst);
  const naar = (): void => {
    showScreen('scr-circuits');
    naarCircuit(id);
  };
  // The id is left in data-c for speel, which draws the outline on this canvas when the row
  // appears.
  return knop(
    { klasse: 'bl-nieuw circuit', klik: naar, attr: { 'data-c': id } },
    maak('canvas', { attr: { 'aria-hidden': 'true' } }),
    tekst,
    icoon('verder'),
  );
}

function nieuweRang({ rang0, rang1, rangBonus }: Beloning): HTMLElement | null {
  // No row without a higher rank; after a jump of several ranks only the highest is named.
  if (rang1 <= rang0) return null;
  return maak(
    'div',
    { klasse: 'bl-nieuw' },
    maak('span', { klasse: 'bl-teken', tekst: RANGEN[rang1].icoon }),
    maak(
      'span',
      {},
      maak('small', { tekst: __t('Nieuwe rang') }),
      maak('b', { tekst: rangNaam(rang1) }),
    ),
    rangBonus > 0 && maak('em', { tekst: `+${tnGetal(rangBonus)}` }, munt()),
  );
}

/** The reward as a small celebration: coins fly, the balance counts up, and doors open. */
export function toonBeloning({ beloning }: Uitslag, plek: HTMLElement): void {
  if (!beloning) return;
  const { demo, regels, saldo, totaal, rangBonus } = beloning;
  // Works back from the final balance: 900 with 150 from lines and a bonus of 100 starts at 650,
  // and the count ends at 900 again.
  const begin = Math.max(0, saldo - totaal - rangBonus);
  const stand = maak('b', { tekst: tnGetal(begin) });
  const erbij = maak('em', { tekst: '+0' });
  const beurs = munt();
  const lijst = maak('ul', { klasse: 'bl-regels' }, ...regels.map(regel));
  const rang = rangRegel(beloning);
  const sterren = sterRegel(beloning);
  // Rows that gave null are dropped. The new rank stays in front, where speel adds its bonus.
  const open = [nieuweRang(beloning), ...beloning.nieuwOpen.map(openRegel)].filter((e) => !!e);

  const blok = maak(
    'section',
    { klasse: 'beloning' },
    demo &&
      maak(
        'div',
        { klasse: 'bl-beurs' },
        beurs,
        maak('small', { tekst: __t('Jouw portemonnee') }),
        stand,
        erbij,
      ),
    demo && lijst,
    maak('div', { klasse: 'bl-voortgang' }, sterren, rang),
  );
  plek.append(blok);
  if (open.length > 0) plek.append(maak('div', { klasse: 'bl-open' }, ...open));

  // The counter runs from 0, so the old balance is added for one figure and left out of the other.
  const telOp = teller((n) => {
    stand.textContent = tnGetal(begin + n);
    erbij.textContent = `+${tnGetal(n)}`;
  });
  // Who has gone on to the next race is not followed by coins.
  const weg = (): boolean => !blok.isConnected || !schermZichtbaar('scr-result');

  async function speel(): Promise<void> {
    await wacht(BEGIN);
    // The index ties each reward line to its list item; both follow the order of regels.
    for (const [nr, { n, kist }] of regels.entries()) {
      if (weg()) return;
      const rij = lijst.children[nr];
      rij.classList.add('aan');
      // Brings the bottom of the current line to the bottom of the list. With a scroll height of
      // 300, six lines and a visible height of 120, the fourth gives 300 * 4 / 6 - 120 = 80. The
      // first lines come out negative, which the browser treats as 0. The sum takes lines to be
      // about equally high.
      lijst.scrollTop = lijst.scrollHeight * ((nr + 1) / regels.length) - lijst.clientHeight;
      if (kist) {
        vlieg(rij, null, 18);
        geluid.ui('kassa');
      }
      // Rises with the amount and stops at 28: an amount of 30 gives 4 + 5 = 9.
      geluid.ui('munten', Math.min(28, 4 + Math.round(n / 6)));
      vlieg(rij, beurs, Math.min(8, 3 + Math.round(n / 12)));
      telOp(n);
      // Gives the number time to run: 100 waits 520 + 200 = 720 ms, and the extra stops at 500 ms.
      await wacht(PER_REGEL + Math.min(500, 2 * n));
    }
    // Needed after the loop too, because the last pause has not been checked yet.
    if (weg()) return;
    // Back to the top, since following the lines has left the list scrolled down.
    lijst.scrollTop = 0;
    geluid.ui('kassa');
    const balk = rang.querySelector<HTMLElement>('.bl-balk i');
    // Set only now, so that the bar fills after the lines have been counted; 2% is the least it
    // shows.
    if (balk) balk.style.width = `${clamp(100 * naarVolgende(beloning?.xpNa ?? 0), 2, 100)}%`;
    for (const ster of sterren.querySelectorAll('.van-jou')) {
      await wacht(STER);
      if (weg()) return;
      ster.classList.add('aan');
      geluid.ui('perfect');
    }
    // Each row waits its turn before it appears, the first one included.
    for (const [nr, rij] of open.entries()) {
      await wacht(OPEN);
      if (weg()) return;
      rij.classList.add('aan');
      const doek = rij.querySelector('canvas');
      if (doek)
        bewaak('circuit outline', () => tekenOmtrek(doek, circuitById(rij.dataset.c ?? '')));
      geluid.ui(nr === 0 ? 'winnaar' : 'koop');
      // Only with the first row, or the bonus would be counted again for every thing that opened.
      if (nr === 0 && rangBonus > 0) telOp(rangBonus);
    }
  }
  // Nobody awaits the sequence, so this is where its errors end up.
  speel().catch((fout) => meldFout('beloning', fout));
}

const cijfer = (waarde: number, teken: Node | string, naam: string): HTMLElement =>
  maak('span', { attr: { title: naam } }, maak('b', { tekst: tnGetal(waarde) }), teken);

/** The career at a glance, in the main menu. */
export function tekenCarriereKaart(): void {
  const kaart = moet('m-carriere');
  const { xp } = C();
  const rang = rangVan(xp);
  const volgende = RANGEN[rang + 1];
  const balk = maak('i');
  // The width is set before the bar is attached, so the card appears with it in place.
  balk.style.width = `${(100 * naarVolgende(xp)).toFixed(1)}%`;
  kaart.replaceChildren(
    maak(
      'div',
      { klasse: 'mc-rang' },
      maak('b', { tekst: `${RANGEN[rang].icoon} ${rangNaam(rang)}` }),
      maak('small', { tekst: `${tnGetal(xp)}${volgende ? ` / ${tnGetal(volgende.xp)}` : ''} XP` }),
      maak('span', { klasse: 'bl-balk', attr: { 'aria-hidden': 'true' } }, balk),
    ),
    cijfer(credits.saldo, munt(), 'Tokens'),
    cijfer(sterrenTotaal(), '★', gkT('Sterren', 'Stars', 'Sterne', 'Estrellas')),
    cijfer(
      tnPP(keuze.type),
      maak('small', { tekst: 'PP' }),
      gkT(
        'Kracht van je auto',
        'Performance of your car',
        'Leistung deines Autos',
        'Potencia de tu coche',
      ),
    ),
  );
  // Revealed last, once its content is complete.
  kaart.hidden = false;
}
