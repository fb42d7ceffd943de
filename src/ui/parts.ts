import { bewaarMerk, MERK } from '../core/brand';
import { SPELDELEN_STD, type Speldeel, speldelen } from '../core/gameparts';
import { keuze } from '../core/settings';
import { __t, gkT } from '../core/text';
import { CIRCUITS } from '../track/circuits';
import { maak, zetTekst } from './dom';

export { merkId, merkPaar, merkTekst, merkVol } from '../core/brand';
export { editie, speldeel, zetSpeldeel } from '../core/gameparts';
export { MERK };

/** Which parts a device's owner may switch, in the order of the list. */
export const SPELDEEL_LABELS: readonly [Speldeel, string][] = [
  ['officieel', 'Officiële race en prijzenklasse (alleen met je website)'],
  ['items', 'Verrassingsboxen en power-ups'],
  ['itemsAI', "Computerauto's gebruiken ook power-ups"],
  ['flitsers', 'Flitsers in de steden'],
  ['driftzones', 'Driftzones in de steden'],
  ['missies', 'Missies en dagkist'],
  ['geesten', 'Geest van je snelste ronde'],
  ['regen', 'Regen kiezen'],
  ['stunt', 'Stuntbanen'],
  ['werelden', 'Steden'],
];

/** Puts the parts into the page, and takes back choices that a missing part made possible. */
export function speldelenToepassen(): void {
  const delen = speldelen();
  for (const deel in SPELDELEN_STD)
    document.body.classList.toggle(`sd-uit-${deel}`, !delen[deel as Speldeel]);
  if (!delen.officieel && keuze.modus === 'officieel') keuze.modus = 'oefen';
  if (!delen.regen && keuze.weer === 'regen') keuze.weer = 'droog';
}

export function zetMerk(id: string): void {
  bewaarMerk(id);
  merkToepassen();
}

const letters = (woord: string): string => woord[0] + woord.slice(1).toLowerCase();

/** The title's words, each in the element that gives it its treatment. */
function titel(): (Node | string)[] {
  const { id, a, b, nr } = MERK();
  const delen: (Node | string)[] = [
    maak('span', { tekst: letters(a) }),
    ' ',
    maak('b', { tekst: id === 'mervald' ? b : letters(b) }),
  ];
  if (nr) delen.push(' ', maak('i', { klasse: 'gk868', tekst: nr }));
  return delen;
}

/** Writes the game's name wherever the page shows it; also after a change of language. */
export function merkToepassen(): void {
  const merk = MERK();
  const spel = merk.id !== 'mervald';
  const duivel = merk.id === 'devavi';
  document.title = merk.vol;
  for (const el of document.querySelectorAll('.m-merk, .op-merk, #topbar .logo')) {
    // The page comes with the usual title; writing it again would restart its entrance.
    if (el.textContent?.replace(/\s+/g, ' ').trim() !== merk.vol) el.replaceChildren(...titel());
    el.classList.toggle('zb', spel);
    el.classList.toggle('gk', duivel);
  }
  const begin = document.getElementById('opening');
  if (begin) {
    begin.setAttribute('aria-label', merk.vol);
    begin.classList.toggle('zb-start', spel);
    begin.classList.toggle('gk', duivel);
    zetTekst(begin.querySelector('.op-sub'), __t(merk.sub));
    zetTekst(begin.querySelector('.op-tag'), gkTelTekst(false));
  }
  zetTekst(document.querySelector('.m-tag'), menuRegel());
  document.body.classList.toggle('merk-zb', spel);
  document.body.classList.toggle('merk-gk', duivel);
}

export interface Tellingen {
  circuit: number;
  stunt: number;
  wereld: number;
  stad: number;
}

/** How many tracks of each kind there are. */
export function gkTellingen(): Tellingen {
  const n: Tellingen = { circuit: 0, stunt: 0, wereld: 0, stad: 0 };
  for (const { soort } of CIRCUITS)
    n[soort === 'stunt' || soort === 'wereld' || soort === 'stad' ? soort : 'circuit']++;
  return n;
}

/** "a, b and c" in the language of the page. */
function opsomming(delen: string[]): string {
  const en = gkT(' en ', ' and ', ' und ', ' y ');
  return delen.length < 2
    ? delen.join('')
    : delen.slice(0, -1).join(', ') + en + delen[delen.length - 1];
}

/** The tracks that there are, as a line of its own or, when short, for use in a sentence. */
export function gkTelTekst(kort: boolean): string {
  const n = gkTellingen();
  const steden = n.stad + n.wereld;
  const delen = [
    n.circuit && `${n.circuit} ${gkT('circuits', 'circuits', 'Strecken', 'circuitos')}`,
    n.stunt &&
      `${n.stunt} ${gkT('stuntbanen', 'stunt tracks', 'Stuntstrecken', 'pistas de stunts')}`,
    steden && `${steden} ${gkT('steden', 'cities', 'Städte', 'ciudades')}`,
  ].filter((d): d is string => typeof d === 'string');
  return kort ? opsomming(delen) : delen.join(' · ');
}

/** The line below the menu's title. */
function menuRegel(): string {
  const n = CIRCUITS.length;
  return gkT(
    `Race tegen vijf rivalen op ${n} banen.`,
    `Race five rivals on ${n} tracks.`,
    `Fahre gegen fünf Rivalen auf ${n} Strecken.`,
    `Corre contra cinco rivales en ${n} pistas.`,
  );
}

/** Rising embers. Some are already on their way, or the first seconds would be dark. */
function sintels(klasse: string, n: number, tijd: [number, number]): HTMLElement {
  const laag = maak('div', { klasse: `gk-sintels ${klasse}`, attr: { 'aria-hidden': 'true' } });
  const tussen = (a: number, b: number): number => a + Math.random() * (b - a);
  for (let i = 0; i < n; i++) {
    const s = maak('i');
    const duur = tussen(...tijd);
    s.style.cssText = `left:${tussen(0, 100)}%;--d:${Math.random() < 0.25 ? 5 : 3}px;--x:${tussen(-70, 70)}px;--t:${duur}s;animation-delay:${-tussen(0, duur)}s`;
    laag.append(s);
  }
  return laag;
}

/** The embers and the glow from below that every menu has. */
export function huisstijl(): void {
  document.documentElement.classList.add('gk-hel');
  const n = Math.min(innerWidth, innerHeight) < 560 ? 10 : 22;
  for (const menu of document.querySelectorAll('.screen.menu')) {
    if (menu.querySelector('.gk-lava')) continue;
    const achter = menu.querySelector('.m-vignet');
    achter?.after(
      maak('div', { klasse: 'gk-lava', attr: { 'aria-hidden': 'true' } }),
      sintels('gk-sintels-menu', n, [7, 16]),
    );
  }
  document.querySelector('.op-vonken')?.append(sintels('', 46, [4, 10]));
}
