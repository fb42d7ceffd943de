import { keuze } from '../../core/settings';
import { __t, huidigeTaal } from '../../core/text';
import type { RaceState } from '../model/types';
import { spelerPositie } from '../rules/events';
import { NV } from '../setup/settings';
import { type KeyRow, keyRows } from './buttons';
import { toets, toetsBreedte } from './keycap';
import { breedte, half, KLEUR, panel, passend, regels, schrijf, schuin, vet } from './look';
import { startKaart, startKnop } from './places';
import { type Beeld, perRace } from './view';

type Doek = CanvasRenderingContext2D;

/** Something written at a place on the card. */
interface Tekst {
  tekst: string;
  x: number;
  y: number;
  letter: string;
  kleur: string;
  lijn: CanvasTextAlign;
}
interface Cap {
  x: number;
  y: number;
  label: string;
  breed: number;
  hoog: number;
}
interface Inhoud {
  teksten: Tekst[];
  caps: Cap[];
}

/** Where the keys begin, from the start of their row. */
const NAAM = 112;

/** One row of the keys; returns where it ends. */
function toetsRij(
  ctx: Doek,
  race: RaceState,
  row: KeyRow,
  x: number,
  midden: number,
  hoog: number,
  uit: Inhoud,
): number {
  const naam = row.name().toUpperCase();
  const px = passend(ctx, naam, vet, NAAM - 10, 14, 9);
  const zet = (tekst: string, tx: number, letter: string, kleur: string) =>
    uit.teksten.push({ tekst, x: tx, y: midden + 5, letter, kleur, lijn: 'left' });
  zet(naam, x, vet(px), row.colour);
  let cx = x + NAAM;
  row.caps.forEach((groep, k) => {
    if (k > 0) {
      const of = __t('of');
      zet(of, cx + 1, half(12), '#9d847d');
      cx += breedte(ctx, of, half(12)) + 8;
    }
    for (const label of groep) {
      const breed = toetsBreedte(ctx, label, hoog);
      uit.caps.push({ x: cx, y: midden - hoog / 2, label, breed, hoog });
      cx += breed + 6;
    }
  });
  if (!row.note) return cx;
  const noot = row.note(race);
  zet(noot, cx + 4, half(12), KLEUR.as);
  return cx + 4 + breedte(ctx, noot, half(12));
}

function toetsen(b: Beeld, uit: Inhoud): void {
  const { ctx, w, h, race } = b;
  const kaart = startKaart(w, h, false);
  const { kolommen, regel } = kaart;
  const hoog = Math.min(32, regel - 6);
  const kolom = (kaart.w - 56) / kolommen;
  const begin = kolommen > 1 ? kaart.x + 28 : Math.max(kaart.x + 24, w / 2 - 190);
  keyRows().forEach((row, nr) => {
    const x = begin + Math.floor(nr / kaart.regels) * (kolom + 12);
    const y = kaart.y + 84 + ((nr % kaart.regels) + 0.5) * regel;
    toetsRij(ctx, race, row, x, y, hoog, uit);
  });
  const tekst = __t('Controller: linkerstick sturen · RT gas · LT rem · A boost · Start pauze');
  const onder = kaart.y + 84 + kaart.regels * regel + 8;
  const lijnen = regels(ctx, tekst, half(12), kaart.w - 40, ' · ');
  lijnen.forEach((lijn, nr) => {
    uit.teksten.push({
      tekst: lijn,
      x: w / 2,
      y: onder + (lijnen.length > 1 ? 16 : 22) + 16 * nr,
      letter: half(12),
      kleur: KLEUR.as,
      lijn: 'center',
    });
  });
}

function uitlegTouch(b: Beeld, uit: Inhoud): void {
  const { ctx, w, h } = b;
  const kaart = startKaart(w, h, true);
  const tekst = __t(
    b.makkelijk
      ? 'Gas gaat vanzelf. Tik links of rechts om te sturen, houd REM vast om te remmen.'
      : 'Gas en rem rechts, sturen links. Zie de knoppen hieronder.',
  );
  const boven = kaart.y + 64;
  const onder = startKnop(w, h, true).y;
  const lijnen = regels(ctx, tekst, half(14), kaart.w - 48);
  lijnen.forEach((lijn, nr) => {
    uit.teksten.push({
      tekst: lijn,
      x: w / 2,
      y: (boven + onder) / 2 + 5 + 20 * (nr - (lijnen.length - 1) / 2),
      letter: half(14),
      kleur: '#e6d5cf',
      lijn: 'center',
    });
  });
}

const inhoud = perRace((b): Inhoud => {
  const { ctx, w, h, touch, race } = b;
  const uit: Inhoud = { teksten: [], caps: [] };
  const kaart = startKaart(w, h, touch);
  const kop = (tekst: string, y: number, letter: string, kleur: string) =>
    uit.teksten.push({ tekst, x: w / 2, y: kaart.y + y, letter, kleur, lijn: 'center' });

  const circuit = __t(race.circuitDef.naam).toUpperCase();
  const titel =
    keuze.modus === 'officieel'
      ? `${__t('OFFICIËLE RACE')} · ${circuit}`
      : `${__t('VRIJE RACE')} · ${__t(NV().naam).toUpperCase()} · ${circuit}`;
  kop(titel, 28, vet(passend(ctx, titel, vet, kaart.w - 40, 13, 9)), '#ff8a3d');

  const e = huidigeTaal() === 'nl' ? 'e' : '';
  const plek = `${race.path.laps} ${__t('rondes')} · ${__t('je start als')} ${spelerPositie(race)}${e}`;
  const px = passend(ctx, plek, schuin, kaart.w - 40, touch ? 21 : 25, 14);
  kop(plek, touch ? 54 : 59, schuin(px), KLEUR.wit);

  if (touch) uitlegTouch(b, uit);
  else toetsen(b, uit);
  return uit;
});

/** The card on which every race waits: which race it is and how one drives. */
export function tekenIntro(b: Beeld): void {
  const { ctx, w, h, touch } = b;
  ctx.fillStyle = 'rgba(17, 7, 7, 0.6)';
  ctx.fillRect(0, 0, w, h);

  const kaart = startKaart(w, h, touch);
  panel(
    ctx,
    kaart.x,
    kaart.y,
    kaart.w,
    kaart.h,
    'rgba(32, 11, 14, 0.95)',
    'rgba(255, 120, 50, 0.55)',
    14,
  );
  const { teksten, caps } = inhoud(b);
  for (const t of teksten) schrijf(ctx, t.tekst, t.x, t.y, t.letter, t.kleur, t.lijn);
  for (const c of caps) toets(ctx, c.x, c.y, c.label, c.breed, c.hoog);
  if (!touch) {
    ctx.fillStyle = 'rgba(255, 190, 160, 0.13)';
    ctx.fillRect(kaart.x + 28, kaart.y + 84 + kaart.regels * kaart.regel + 2, kaart.w - 56, 1);
  }
}
