/** The card on which a race waits for its start, with the controls. */
import { runningChallenge } from '../../career/challenge';
import { runningCup } from '../../career/cups';
import { medailleTijden, STUNT_MED } from '../../career/medals';
import { keuze } from '../../core/base/settings';
import { __t, currentLanguage, formatTime, gkT } from '../../core/base/text';
import type { RaceState } from '../model/types';
import { spelerPositie } from '../rules/events';
import { friendIn } from '../rules/friend';
import { NV } from '../setup/settings';
import { type KeyRow, keyRows } from './buttons';
import { keyWidth, toets } from './keycap';
import {
  bold,
  COLOUR,
  fittingSize,
  italic,
  panel,
  semiBold,
  textLines,
  textWidth,
  write,
} from './look';
import { startButton, startCard } from './places';
import { type DisplayFrame, perRace } from './view';

type Canvas2D = CanvasRenderingContext2D;

/** Something written at a place on the card. */
interface CardText {
  text: string;
  x: number;
  y: number;
  letter: string;
  colour: string;
  line: CanvasTextAlign;
}
interface Cap {
  x: number;
  y: number;
  label: string;
  width: number;
  height: number;
}
interface CardContents {
  texts: CardText[];
  caps: Cap[];
}

/** Where the keys begin, from the start of their row. */
const KEYS_X = 112;

/** One row of the keys in so much room; returns where it ends. */
function keyRow(
  ctx: Canvas2D,
  race: RaceState,
  row: KeyRow,
  x: number,
  middle: number,
  height: number,
  room: number,
  out: CardContents,
): number {
  const name = row.name().toUpperCase();
  const px = fittingSize(ctx, name, bold, KEYS_X - 10, 14, 9);
  const place = (text: string, tx: number, letter: string, colour: string) =>
    out.texts.push({ text, x: tx, y: middle + 5, letter, colour, line: 'left' });
  place(name, x, bold(px), row.colour);
  let cx = x + KEYS_X;
  row.caps.forEach((group, k) => {
    if (k > 0) {
      const of = __t('of');
      place(of, cx + 1, semiBold(12), '#9d847d');
      cx += textWidth(ctx, of, semiBold(12)) + 8;
    }
    for (const label of group) {
      const width = keyWidth(ctx, label, height);
      out.caps.push({ x: cx, y: middle - height / 2, label, width, height });
      cx += width + 6;
    }
  });
  if (!row.note) return cx;
  const note = row.note(race);
  const small = semiBold(fittingSize(ctx, note, semiBold, x + room - cx - 4, 12, 8));
  place(note, cx + 4, small, COLOUR.as);
  return cx + 4 + textWidth(ctx, note, small);
}

function keysOnCard(b: DisplayFrame, out: CardContents): void {
  const { ctx, w, h, race } = b;
  const card = startCard(w, h, false);
  const { columns, regel } = card;
  const height = Math.min(32, regel - 6);
  const column = (card.w - 56) / columns;
  const begin = columns > 1 ? card.x + 28 : Math.max(card.x + 24, w / 2 - 190);
  keyRows().forEach((row, nr) => {
    const x = begin + Math.floor(nr / card.regels) * (column + 12);
    const y = card.y + 84 + ((nr % card.regels) + 0.5) * regel;
    keyRow(ctx, race, row, x, y, height, columns > 1 ? column - 12 : card.x + card.w - 16 - x, out);
  });
  const text = __t('Controller: linkerstick sturen · RT gas · LT rem · A boost · Start pauze');
  const below = card.y + 84 + card.regels * regel + 8;
  const lines = textLines(ctx, text, semiBold(12), card.w - 40, ' · ');
  lines.forEach((line, nr) => {
    out.texts.push({
      text: line,
      x: w / 2,
      y: below + (lines.length > 1 ? 16 : 22) + 16 * nr,
      letter: semiBold(12),
      colour: COLOUR.as,
      line: 'center',
    });
  });
}

function touchHelp(b: DisplayFrame, out: CardContents): void {
  const { ctx, w, h } = b;
  const card = startCard(w, h, true);
  const text = b.tilt
    ? gkT(
        'Kantel je telefoon als een stuur. Zoals je hem nu vasthoudt, rijd je rechtdoor.',
        'Tilt your phone like a steering wheel. The way you hold it now is straight ahead.',
        'Neige dein Handy wie ein Lenkrad. So wie du es jetzt hältst, fährst du geradeaus.',
        'Inclina el móvil como un volante. Tal como lo sujetas ahora vas recto.',
      )
    : __t(
        b.easySteering
          ? 'Gas gaat vanzelf. Sleep de stick om te sturen, houd REM vast om te remmen.'
          : 'Gas en rem rechts, sturen links. Zie de knoppen hieronder.',
      );
  const above = card.y + 64;
  const below = startButton(w, h, true).y;
  const lines = textLines(ctx, text, semiBold(14), card.w - 48);
  lines.forEach((line, nr) => {
    out.texts.push({
      text: line,
      x: w / 2,
      y: (above + below) / 2 + 5 + 20 * (nr - (lines.length - 1) / 2),
      letter: semiBold(14),
      colour: '#e6d5cf',
      line: 'center',
    });
  });
}

/** What there is to win in a run against the clock. */
const medalGoals = ({ circuitDef }: RaceState): string =>
  medailleTijden(circuitDef)
    .map((t, nr) => `${STUNT_MED[nr].naam} ${formatTime(t)}`)
    .join(' · ');

/** What the race is for; a cup has a name of its own. */
function kindOfRace(race: RaceState): string {
  if (runningChallenge())
    return gkT(
      'UITDAGING VAN VANDAAG',
      'TODAY’S CHALLENGE',
      'HEUTIGE HERAUSFORDERUNG',
      'RETO DE HOY',
    );
  const cup = runningCup();
  if (cup) return cup.naam.toUpperCase();
  const friend = friendIn(race);
  return friend ? `${friend.naam.toUpperCase()} ${formatTime(friend.lengte)}` : __t('VRIJE RACE');
}

const contents = perRace((b): CardContents => {
  const { ctx, w, h, touch, race } = b;
  const out: CardContents = { texts: [], caps: [] };
  const card = startCard(w, h, touch);
  const head = (text: string, y: number, letter: string, colour: string) =>
    out.texts.push({ text, x: w / 2, y: card.y + y, letter, colour, line: 'center' });

  const circuit = __t(race.circuitDef.naam).toUpperCase();
  const title =
    keuze.modus === 'officieel'
      ? `${__t('OFFICIËLE RACE')} · ${circuit}`
      : race.kind.has.choices
        ? `${kindOfRace(race)} · ${NV().naam.toUpperCase()} · ${circuit}`
        : circuit;
  head(title, 28, bold(fittingSize(ctx, title, bold, card.w - 40, 13, 9)), '#ff8a3d');

  const e = currentLanguage() === 'nl' ? 'e' : '';
  const place = race.kind.has.medals
    ? medalGoals(race)
    : `${race.path.laps} ${__t('rondes')} · ${__t('je start als')} ${spelerPositie(race)}${e}`;
  const px = fittingSize(ctx, place, italic, card.w - 40, touch ? 21 : 25, 14);
  head(place, touch ? 54 : 59, italic(px), COLOUR.wit);

  if (touch) touchHelp(b, out);
  else keysOnCard(b, out);
  return out;
});

/** The card on which every race waits: which race it is and how one drives. */
export function tekenIntro(b: DisplayFrame): void {
  const { ctx, w, h, full, touch } = b;
  ctx.fillStyle = 'rgba(17, 7, 7, 0.6)';
  ctx.fillRect(full.x, full.y, full.w, full.h);

  const card = startCard(w, h, touch);
  panel(
    ctx,
    card.x,
    card.y,
    card.w,
    card.h,
    'rgba(32, 11, 14, 0.95)',
    'rgba(255, 120, 50, 0.55)',
    14,
  );
  const { texts, caps } = contents(b);
  for (const t of texts) write(ctx, t.text, t.x, t.y, t.letter, t.colour, t.line);
  for (const c of caps) toets(ctx, c.x, c.y, c.label, c.width, c.height);
  if (!touch) {
    ctx.fillStyle = 'rgba(255, 190, 160, 0.13)';
    ctx.fillRect(card.x + 28, card.y + 84 + card.regels * card.regel + 2, card.w - 56, 1);
  }
}
