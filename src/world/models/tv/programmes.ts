/** What the screens show by turns: sport from elsewhere, this very race, and the place itself. */
import { textIn } from '../../../core/base/text';
import type { WithCities } from '../../../data/cities';
import {
  type Ctx,
  disc,
  fade,
  fillBox,
  frame,
  H,
  type News,
  newsBar,
  type Programme,
  W,
  writeOnBoard,
} from './brush';
import { gk214SchermTeken, SLOT } from './title';

/**
 * Both `broadcast` and the channels' list of leaders pick from these modulo 10, so the list has to
 * stay ten long. With steps of 3, as the leaders take them, ten successive car numbers get ten
 * different names.
 */
export const GK217_COUREURS = [
  'R. DUIVEL',
  'L. VLAM',
  'K. ROOK',
  'S. TURBO',
  'N. NITRO',
  'A. ASFALT',
  'B. BLIKSEM',
  'M. MOTOR',
  'D. DRIFT',
  'V. VONK',
] as const;

type Theme = readonly [title: string, top: string, middle: string, bottom: string];

const GK217_THEMA_TV: WithCities<Theme> = {
  'stad-rio': ['CARNAVAL RIO', '#009c3b', '#ffdf00', '#002776'],
  'stad-ny': ['NEW YORK NIGHTS', '#b22234', '#ffffff', '#3c3b6e'],
  'stad-tokio': ['NEON TOKIO', '#ff2a8a', '#00e5ff', '#ffffff'],
  'stad-amsterdam': ['HUP HOLLAND', '#ff7a00', '#ffffff', '#21468b'],
  'stad-la': ['HOLLY-WHEELS', '#ffd36b', '#e88aa8', '#111111'],
  'stad-dubai': ['GOLD RUSH', '#d4a017', '#00732f', '#ffffff'],
  'gp-spa': ['ARDENNEN GP', '#111111', '#fae042', '#ed2939'],
  'gp-nurburgring': ['EIFEL GP', '#111111', '#dd0000', '#ffce00'],
  'gp-monza': ['FORZA LOMBARDIJE', '#009246', '#ffffff', '#ce2b37'],
  'gp-silverstone': ['VLIEGVELD GP', '#012169', '#ffffff', '#c8102e'],
  'gp-suzuka': ['ACHTVORM GP', '#bc002d', '#ffffff', '#111111'],
  'gp-zandvoort': ['ORANJE BOVEN', '#ff7a00', '#ffffff', '#ff7a00'],
  'gp-monaco': ['RIVIERA GP', '#ce1126', '#ffffff', '#d4a017'],
  'w-mexico': ['FIESTA MEXICO', '#006847', '#ffffff', '#ce1126'],
  ijsland: ['IJSLAND RALLY', '#02529c', '#ffffff', '#dc1e35'],
};

/**
 * `||` rather than `??`, since an empty name in capitals is still a string and would pass as a
 * title.
 */
const themeHere = ({ id, place }: News): Theme =>
  GK217_THEMA_TV[id] ?? [
    place.toUpperCase() || 'GRIMMOX KORVEL 868',
    '#d4140c',
    '#ffd27a',
    '#111111',
  ];

const { sin, cos, floor, abs } = Math;

const football: Programme = (c, t, { language }) => {
  for (let k = 0; k < 8; k++) fillBox(c, k % 2 ? '#2a8434' : '#33994a', 64 * k, 0, 64, H);
  c.strokeStyle = '#fff';
  c.lineWidth = 3;
  c.strokeRect(20, 20, 472, 196);
  c.strokeRect(20, 70, 50, 76);
  c.strokeRect(442, 70, 50, 76);
  c.beginPath();
  c.moveTo(256, 20);
  c.lineTo(256, 216);
  // Moves to where the arc begins (256 + 30); without it a line would run from the foot of the
  // halfway line to the circle.
  c.moveTo(286, 118);
  c.arc(256, 118, 30, 0, 2 * Math.PI);
  c.stroke();
  // Follows from `t` alone, as all movement here does, so a still can be painted without knowing
  // the last one. The sums keep x within 56 to 456 and y within 48 to 168, inside the lines of the
  // field.
  const ball = [256 + 170 * sin(0.9 * t) + 30 * sin(2.3 * t), 108 + 60 * sin(1.4 * t)];
  for (let p = 0; p < 22; p++) {
    const home = p < 11;
    const x = home ? 60 + 50 * (p % 4) : 452 - 50 * (p % 4);
    const y = 40 + ((37 * p) % 150);
    // Each player shifts a quarter of the way from his own post to the ball, and sways a little
    // out of step with the others.
    const at = [
      x + 0.25 * (ball[0] - x) + 12 * sin(1.3 * t + p),
      y + 0.25 * (ball[1] - y) + 10 * cos(1.1 * t + p),
    ] as const;
    disc(c, home ? '#ffdf00' : '#ffffff', ...at, 7);
    disc(c, home ? '#1d4ed8' : '#b91c1c', ...at, 3);
  }
  disc(c, '#fff', ball[0], ball[1], 5, '#111');
  // One more every 23 s, then from the start again: at t = 50 this is 2, which makes the score 3 -
  // 2.
  const goals = floor(t / 23) % 4;
  fillBox(c, 'rgba(0,0,0,0.75)', 116, 4, 280, 30);
  const score = `GRIMMOX FC  ${1 + goals} - ${goals > 1 ? 2 : 1}  DIVEZ UTD`;
  writeOnBoard(c, score, 256, 20, { fill: '#fff', size: 18, most: 264 });
  if (t % 23 < 2.2) {
    const fill = `rgba(255,223,0,${0.6 + 0.4 * sin(12 * t)})`;
    writeOnBoard(c, 'GOOOAL!', 256, 118, { fill, size: 64, italic: true });
  }
  const sport = textIn(language, 'VOETBAL', 'FOOTBALL', 'FUSSBALL', 'FÚTBOL');
  newsBar(c, `${sport}  •  ${45 + (floor(t) % 45)}'`, '#16a34a');
};

const CAR_COLOURS = ['#ff3b30', '#ffcc00', '#34c759', '#0a84ff', '#bf5af2', '#ff9f0a'];

/** A race on another circuit: its shape, its laps, and who drives there. */
const broadcast =
  (name: string, bend: number, lap: (t: number) => number, first: number): Programme =>
  (c, t, { language }) => {
    fillBox(c, fade(c, 0, H, '#0b1e2e', '#122b19'));
    // Whole multiples of `a` let the curve meet itself after a full turn; a broken one would leave
    // a jump where cars pass from one lap to the next.
    const at = (a: number): readonly [number, number] => {
      const k = 1 + bend * sin(3 * a) + 0.08 * cos(5 * a);
      return [168 + cos(a) * 118 * k, 112 + sin(a) * 64 * k];
    };
    c.beginPath();
    for (let a = 0; a <= 6.3; a += 0.05) c.lineTo(...at(a));
    c.closePath();
    c.strokeStyle = '#3b3f46';
    c.lineWidth = 14;
    c.stroke();
    c.setLineDash([6, 6]);
    c.strokeStyle = '#fff';
    c.lineWidth = 1.5;
    c.stroke();
    // Dashes stay in force on the context, so without this the white edges of the cars would be
    // dashed too.
    c.setLineDash([]);
    // The angle is never brought back to a single lap: `at` repeats by itself, while the sort
    // below needs the whole distance to tell who leads.
    const cars = CAR_COLOURS.map((colour, nr) => ({
      colour,
      nr,
      a: t * (0.42 + 0.012 * nr) + 0.18 * nr + 0.05 * sin(0.3 * t + nr),
    }));
    for (const { colour, a } of cars) disc(c, colour, ...at(a), 6, '#fff');
    fillBox(c, 'rgba(0,0,0,0.7)', 330, 14, 170, 186);
    const round = textIn(language, 'RONDE', 'LAP', 'RUNDE', 'VUELTA');
    const heading = { fill: '#facc15', size: 14, align: 'left', most: 156 } as const;
    writeOnBoard(c, `${name}  ${round} ${lap(t)}`, 338, 30, heading);
    cars.sort((a, b) => b.a - a.a);
    for (const [i, { colour, nr }] of cars.entries()) {
      const y = 54 + 24 * i;
      fillBox(c, colour, 338, y - 8, 6, 16);
      const row = { size: 13, plain: true } as const;
      writeOnBoard(c, `${i + 1}`, 350, y, { ...row, fill: '#fff', align: 'left' });
      // `nr` travels along with the sorted car, so a name keeps its colour. `first` lets the two
      // broadcasts differ: 0 gives names 0 to 5, 4 gives names 4 to 9.
      const driver = GK217_COUREURS[(nr + first) % 10];
      writeOnBoard(c, driver, 363, y, { ...row, fill: '#fff', align: 'left', most: 90 });
      // Made up, not measured on the track. The wobble of at most 0.4 stays below the step of 0.8,
      // so gaps grow down the list: 0.8 to 1.2 for the second, 1.6 to 2.0 for the third.
      const gap = i === 0 ? 'P1' : `+${(0.8 * i + 0.4 * abs(sin(t + i))).toFixed(1)}`;
      writeOnBoard(c, gap, 494, y, { ...row, fill: '#9ca3af', align: 'right', most: 40 });
    }
    newsBar(c, `RACE  •  ${name}`);
  };

const themed: Programme = (c, t, news) => {
  const [title, ...bands] = themeHere(news);
  // A third of 256 isn't a whole number of pixels; the extra one makes the bands overlap, so that
  // no seam shows.
  for (const [k, band] of bands.entries()) fillBox(c, band, 0, (k * H) / 3, W, H / 3 + 1);
  c.fillStyle = 'rgba(255,255,255,0.35)';
  for (let j = 0; j < 14; j++) {
    // Runs from -30 to 542, wider than the picture, so that a star of radius 12 is out of sight
    // when it jumps back.
    const x = ((47 * j + 120 * t) % 572) - 30;
    const y = 30 + ((61 * j) % 190);
    c.beginPath();
    for (let k = 0; k < 10; k++) {
      const a = t + (k * Math.PI) / 5;
      const r = k % 2 ? 5 : 12;
      c.lineTo(x + r * cos(a), y + r * sin(a));
    }
    c.fill();
  }
  frame(c, '#ffffff');
  c.save();
  // With the origin in the middle of the title, the scale makes it swell on the spot instead of
  // sliding away from the corner.
  c.translate(W / 2, H / 2 - 10);
  c.scale(1 + 0.05 * sin(5 * t), 1 + 0.05 * sin(5 * t));
  writeOnBoard(c, title, 0, 0, {
    fill: '#fff',
    size: 50,
    italic: true,
    edge: ['#000', 9],
    most: 440,
  });
  c.restore();
  writeOnBoard(c, 'GRIMMOX KORVEL 868', 256, H / 2 + 42, {
    fill: '#111',
    size: 22,
    edge: ['#fff', 4],
  });
};

const live: Programme = (c, _, { language, leaders }) => {
  fillBox(c, '#05070c');
  frame(c, '#38bdf8');
  const heading = textIn(language, 'STAND', 'STANDINGS', 'STAND', 'CLASIFICACIÓN');
  writeOnBoard(c, `LIVE  •  ${heading}`, 256, 34, { fill: '#38bdf8', size: 30 });
  if (!leaders) {
    const ready = textIn(
      language,
      'KLAAR VOOR DE START',
      'READY TO START',
      'BEREIT ZUM START',
      'LISTOS',
    );
    writeOnBoard(c, ready, 256, 140, { fill: '#fff', size: 46 });
    return;
  }
  for (const [i, { colour, name }] of leaders.entries()) {
    // Five rows fit: the last is at 228 and its colour block ends at 240, just inside the frame.
    const y = 76 + 38 * i;
    const leader = i === 0 ? '#facc15' : '#e5e7eb';
    writeOnBoard(c, `P${i + 1}`, 40, y, { fill: leader, size: 28, align: 'left' });
    fillBox(c, colour, 110, y - 12, 40, 24);
    writeOnBoard(c, name, 168, y, {
      fill: '#fff',
      size: 26,
      align: 'left',
      plain: true,
      most: 310,
    });
  }
};

const fireworks: Programme = (c, t, { language }) => {
  fillBox(c, '#05030f');
  for (const [v, colour] of ['#ff3b30', '#ffcc00', '#34c759', '#0a84ff', '#ff2a8a'].entries()) {
    // Age of a burst, from 0 to 1 in two seconds and different for each colour. As it grows the
    // sparks spread, sink with its square and fade: at 0.5 they are 35 px out, 7.5 px lower and
    // half see-through.
    const p = (0.5 * t + 0.37 * v) % 1;
    c.globalAlpha = 1 - p;
    for (let k = 0; k < 18; k++) {
      const a = (k * Math.PI) / 9;
      const [x, y] = [60 + 98 * v + 70 * p * cos(a), 80 + 40 * (v % 2) + 70 * p * sin(a)];
      disc(c, colour, x, y + 30 * p * p, 3);
    }
  }
  // Otherwise the text would be as faint as the last burst.
  c.globalAlpha = 1;
  const text = textIn(language, 'FEEST!', 'PARTY!', 'PARTY!', '¡FIESTA!');
  writeOnBoard(c, text, 256, 220, { fill: '#ffd27a', size: 40, italic: true });
};

/**
 * The order matters to channels that start 3 apart: with eight entries, offsets 0, 3 and 6 stay on
 * different ones, even while their clocks differ by a second or two.
 */
const PROGRAMMES: readonly Programme[] = [
  football,
  broadcast('EIFEL GP', 0.18, (t) => 3 + (floor(t / 20) % 9), 0),
  themed,
  live,
  (c, t) => gk214SchermTeken(c, t % SLOT),
  fireworks,
  (c, t) => gk214SchermTeken(c, SLOT + (t % SLOT)),
  broadcast('RIVIERA GP', 0.32, (t) => 1 + (floor(t / 17) % 12), 4),
];

/** How long a programme lasts (s). */
const LASTS = 5.5;

/** What a channel shows: the time on its own clock (s), and by how many programmes it runs ahead. */
export interface Airing {
  /**
   * Whoever fills this in has already shifted it per channel, so that channels don't all change
   * programme at once. It must not be negative, or the index into the programmes could be too.
   */
  t: number;
  off: number;
  news: News;
}

/** Paints what a channel shows. */
export function gk217TvTeken(c: Ctx, { t, off, news }: Airing): void {
  c.globalAlpha = 1;
  // At t = 20 with `off` 3 this is floor(3.6) + 3, so entry 6. The programme gets the whole clock,
  // not the time since it came on, so its match or race seems to have gone on meanwhile.
  PROGRAMMES[(floor(t / LASTS) + off) % PROGRAMMES.length](c, t, news);
  const f = (t % LASTS) / LASTS;
  // A white flash hides the change: half opaque at first, gone after 0.275 s.
  if (f < 0.05) fillBox(c, `rgba(255,255,255,${0.5 * (1 - f / 0.05)})`);
}
