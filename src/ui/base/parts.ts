/** Fits the page to the parts of the game that are on, and to its brand. */
import { MERK, saveBrand } from '../../core/base/brand';
import { type GamePart, SPELDELEN_STD, speldelen } from '../../core/base/gameparts';
import { keuze } from '../../core/base/settings';
import { __t, gkT } from '../../core/base/text';
import { CIRCUITS } from '../../track/model/circuits';
import { make, setText } from './dom';

export { merkId, merkPaar, merkTekst, merkVol, SPELMERKEN } from '../../core/base/brand';
export { edition, speldeel, zetSpeldeel } from '../../core/base/gameparts';
export { MERK };

/** Which parts a device's owner may switch, in the order of the list. */
export const SPELDEEL_LABELS: readonly [GamePart, string][] = [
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
  const parts = speldelen();
  for (const part in SPELDELEN_STD)
    document.body.classList.toggle(`sd-uit-${part}`, !parts[part as GamePart]);
  if (!parts.officieel && keuze.modus === 'officieel') keuze.modus = 'oefen';
  if (!parts.regen && keuze.weer === 'regen') keuze.weer = 'droog';
}

export function zetMerk(id: string): void {
  saveBrand(id);
  merkToepassen();
}

const letterSpans = (word: string): string => word[0] + word.slice(1).toLowerCase();

/** The title: a picture, or its words, each in the element that gives it its treatment. */
export function brandTitle(): (Node | string)[] {
  const { id, a, b, vol } = MERK();
  if (id === 'devavi') {
    const attr = { src: 'beeld/titel.webp', alt: vol, width: '1100', height: '380' };
    return [make('img', { klasse: 'gk216-logo', attr })];
  }
  return [
    make('span', { tekst: letterSpans(a) }),
    ' ',
    make('b', { tekst: id === 'mervald' ? b : letterSpans(b) }),
  ];
}

const titleIn = (place: Element): string | undefined =>
  place.querySelector('img')?.alt ?? place.textContent?.trim();

/** Writes the game's name wherever the page shows it; also after a change of language. */
export function merkToepassen(): void {
  const brand = MERK();
  const game = brand.id !== 'mervald';
  const devil = brand.id === 'devavi';
  document.title = brand.vol;
  for (const el of document.querySelectorAll('.m-merk, .op-merk')) {
    // The page comes with the usual title; writing it again would restart its entrance.
    if (titleIn(el) !== brand.vol) el.replaceChildren(...brandTitle());
    el.classList.toggle('zb', game);
    el.classList.toggle('gk', devil);
  }
  const begin = document.getElementById('opening');
  if (begin) {
    begin.setAttribute('aria-label', brand.vol);
    begin.classList.toggle('zb-start', game);
    begin.classList.toggle('gk', devil);
    setText(begin.querySelector('.op-sub'), __t(brand.sub));
    setText(begin.querySelector('.op-tag'), gkTelTekst(false));
  }
  setText(document.querySelector('.m-tag'), menuLine());
  document.body.classList.toggle('merk-zb', game);
  document.body.classList.toggle('merk-gk', devil);
}

export interface TrackCounts {
  circuit: number;
  stunt: number;
  wereld: number;
  stad: number;
}

/** How many tracks of each kind there are. */
function gkTellingen(): TrackCounts {
  const n: TrackCounts = { circuit: 0, stunt: 0, wereld: 0, stad: 0 };
  for (const { soort } of CIRCUITS) {
    const kind = soort === 'stadion' ? 'stunt' : soort;
    n[kind === 'stunt' || kind === 'wereld' || kind === 'stad' ? kind : 'circuit']++;
  }
  return n;
}

/** "a, b and c" in the language of the page. */
function listText(parts: string[]): string {
  const en = gkT(' en ', ' and ', ' und ', ' y ');
  return parts.length < 2
    ? parts.join('')
    : parts.slice(0, -1).join(', ') + en + parts[parts.length - 1];
}

/** The tracks that there are, as a line of its own or, when short, for use in a sentence. */
export function gkTelTekst(short: boolean): string {
  const n = gkTellingen();
  const cities = n.stad + n.wereld;
  const parts = [
    n.circuit && `${n.circuit} ${gkT('circuits', 'circuits', 'Strecken', 'circuitos')}`,
    n.stunt &&
      `${n.stunt} ${gkT('stuntbanen', 'stunt tracks', 'Stuntstrecken', 'pistas de stunts')}`,
    cities && `${cities} ${gkT('steden', 'cities', 'Städte', 'ciudades')}`,
  ].filter((d): d is string => typeof d === 'string');
  return short ? listText(parts) : parts.join(' · ');
}

/** The line below the menu's title. */
function menuLine(): string {
  const n = CIRCUITS.length;
  return gkT(
    `Race tegen vijf rivalen op ${n} banen.`,
    `Race five rivals on ${n} tracks.`,
    `Fahre gegen fünf Rivalen auf ${n} Strecken.`,
    `Corre contra cinco rivales en ${n} pistas.`,
  );
}

/** Rising embers. Some are already on their way, or the first seconds would be dark. */
function sintels(category: string, n: number, time: [number, number]): HTMLElement {
  const low = make('div', { klasse: `gk-sintels ${category}`, attr: { 'aria-hidden': 'true' } });
  const between = (a: number, b: number): number => a + Math.random() * (b - a);
  for (let i = 0; i < n; i++) {
    const s = make('i');
    const duration = between(...time);
    s.style.cssText = `left:${between(0, 100)}%;--d:${Math.random() < 0.25 ? 5 : 3}px;--x:${between(-70, 70)}px;--t:${duration}s;animation-delay:${-between(0, duration)}s`;
    low.append(s);
  }
  return low;
}

/** The embers and the glow from below that every menu has. */
export function houseStyle(): void {
  document.documentElement.classList.add('gk-hel');
  const n = Math.min(innerWidth, innerHeight) < 560 ? 10 : 22;
  for (const menu of document.querySelectorAll('.screen.menu')) {
    if (menu.querySelector('.gk-lava')) continue;
    const behind = menu.querySelector('.m-vignet');
    behind?.after(
      make('div', { klasse: 'gk-lava', attr: { 'aria-hidden': 'true' } }),
      sintels('gk-sintels-menu', n, [7, 16]),
    );
  }
  document.querySelector('.op-vonken')?.append(sintels('', 46, [4, 10]));
}
