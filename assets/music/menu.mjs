// The game's own theme, warm and sure of itself, and its lazy cousin in the garage.

/** The theme that returns in the films. */
export const THEME = `
  g2 c3 d e2 | e3 d c2 a2 | a2 c3 d c2 | d6 r2 |
  g,2 c3 d e2 | g3 f e2 c2 | f3 e d2 b2 | c6 r2`;
/**
 * Has to keep eight bars, like THEME, whose note lengths add up to 8 in each bar. Where a bar
 * names two chords, the tune must fit both: the long d of the fourth bar belongs to Gsus4 as well
 * as to G. films.mjs doesn't import either constant but writes the tune out itself, so a change
 * here doesn't reach the films.
 */
export const THEME_CHORDS = 'C | Am7 | F | Gsus4 G | C | Am7 | Dm7 G | C';

/**
 * Spaces only split a bar's sixteen steps for the eye. Theme spreads this after its own voices, so
 * a voice added here would replace one of the same name there; lift and back spread it first, and
 * their own voices would win. The intro takes just the kick and the shaker.
 */
const groove = {
  kick: 'x......x x.......|x......x x....o..',
  snare: '....x.......x...|....x.......x..o',
  hat: 'x.o.x.o.x.o.x.oo',
  shaker: 'oxoxoxoxoxoxoxox',
};

/**
 * The part full spreads this one too and then changes horn and steel, so new chords, bass, rhodes
 * or strings here are heard there as well. The patterns are one or two bars long, which divides
 * evenly into the eight bars of the tune.
 */
const theme = {
  chords: THEME_CHORDS,
  horn: THEME,
  bass: '1-----51 1---5-<.',
  steel: 'x.....x. ..x.o.x.|x.....x. ..x.o.xo',
  rhodes: 'x-------..x-----',
  strings: 'x---------------',
  ...groove,
};

/**
 * The f#3 in the seventh bar is the third of D7 and lies outside C, so the sharp is written out.
 * In the last bar d4 and b4 take half a bar each, and the b arrives with G, just when the
 * suspended fourth resolves.
 */
const lift = {
  ...groove,
  chords: 'F | C/E | Dm7 | Am | F | C/E | D7 | Gsus4 G',
  violins: 'a2 c2 f3 e | e6 c2 | d3 e f2 e2 | c6 a2 | a2 c2 f3 g | g6 e2 | f#3 e d2 c2 | d4 b4',
  horn: '_under violins',
  bass: '1---1---1---1-5-',
  steel: 'x.x.x.xo x.x.x.xo',
  rhodes: 'x-------x-------',
  open: '..............x.|................',
  crash: 'x',
};

/**
 * Every name in form must be a key of parts. Those parts are 4, 8, 8, 8, 8 and 4 bars long, 40 in
 * all. The last one closes on Gsus4 G, which leads back to the C of the intro when the loop starts
 * over.
 */
const menu = {
  slot: 'menu',
  tempo: 100,
  key: 'C',
  swing16: 0.12,
  room: { time: 1.9 },
  drums: -2,
  band: {
    horn: { patch: 'horn', at: 'c4', db: 0, room: 0.35, wide: true },
    violins: { patch: 'strings', at: 'c5', db: -1, room: 0.35, cut: 180 },
    piano: { patch: 'piano', at: 'c5', low: 'g3', db: -1, room: 0.3 },
    lead: { patch: 'clean', at: 'c5', amp: 5, db: 0, room: 0.2, echo: 0.25 },
    steel: {
      patch: 'steel',
      hold: 'guitar',
      strum: 0.011,
      db: -7,
      wide: true,
      short: 0.8,
      cut: 150,
    },
    rhodes: { patch: 'rhodes', low: 'e3', db: -8, chorus: 0.5, pan: -0.2 },
    strings: { patch: 'slowstrings', low: 'g3', db: -11, room: 0.4, cut: 200 },
    bass: { patch: 'finger', low: 'e1', db: -2.5, room: 0.02 },
  },
  parts: {
    intro: {
      chords: 'C | F | C | Gsus4 G',
      rhodes: 'x-------..x-----',
      steel: 'x.....x. ..x.o.x.|x.....x. ..x.o.xo',
      bass: '1-------1-----5-',
      piano: 'r8 | r4 g2 c2 | e4 d2 c2 | d6 r2',
      kick: groove.kick,
      shaker: groove.shaker,
      rim: '....x.......x...',
    },
    theme,
    lift,
    break: {
      chords: 'Am7 | F | C | G | Am7 | F | Dm7 | G7sus4 G',
      piano: 'e4 d2 c2 | c6 a2 | g2 c2 e2 d2 | d8 | e4 d2 c2 | f6 e2 | d3 e f2 a2 | g6 r2',
      strings: 'x---------------',
      bass: '1---------------',
      rhodes: '1-3-5-8-0-8-5-3-',
      kick: '.|.|.|.|x.......|x.......|x...x...|x...x...',
      shaker: '.|.|.|.|oxoxoxoxoxoxoxox|oxoxoxoxoxoxoxox|oxoxoxoxoxoxoxox|oxoxoxoxoxoxoxox',
      fill: {
        snare: '........x.x.xxXX',
        tomh: '........x.......',
        toml: '...........x....',
        keep: 'kick',
      },
    },
    full: {
      ...theme,
      violins: THEME,
      lead: '_under violins',
      horn: 'with violins',
      steel: 'x.x.x.xo x.x.x.xo',
      crash: 'x',
    },
    back: {
      ...groove,
      chords: 'F | Em7 | Dm7 | Gsus4 G',
      lead: "a3 g f2 c2 | g'3 f e2 b2 | f'3 e d2 a2 | c4 b4",
      bass: '1---1---1---1-5-',
      rhodes: 'x-------..x-----',
      strings: 'x---------------',
      steel: 'x.....x. ..x.o.x.',
    },
  },
  fill: { snare: '....x.....x.xxxX', keep: 'kick hat shaker' },
  form: 'intro theme lift break full+2 back',
};

/** The garage: lazy funk between oil cans. */
const garage = {
  slot: 'garage',
  tempo: 92,
  key: 'E dorian',
  swing16: 0.22,
  drums: -1,
  room: { time: 0.9 },
  band: {
    sax: { patch: 'tenorsax', at: 'c5', db: 0, room: 0.25, echo: 0.15, legato: 0.9 },
    muted: { patch: 'mutetrumpet', at: 'c5', db: -2, room: 0.25, pan: 0.25 },
    rhodes: { patch: 'rhodes', at: 'c5', low: 'd3', db: -5, chorus: 0.6, pan: -0.2, tremolo: 4 },
    wah: { patch: 'muted', low: 'e3', db: -7, pan: 0.4, short: 0.5, eq: [[1300, 8, 2]], amp: 2 },
    organ: { patch: 'percorgan', low: 'b3', db: -11, pan: -0.35 },
    bass: { patch: 'slap', low: 'e1', db: -0.5, short: 0.75 },
  },
  parts: {
    vamp: {
      chords: 'Em9 | A13',
      bass: '1..1..8.7.5.....|1..1..8.7.5...<.',
      wah: '..xo..x...xo..x.',
      rhodes: 'x-----....x-....',
      kick: 'x..x......x.....',
      snare: '....x..o.o..x..o',
      hat: 'x.xox.xox.xox.xo',
    },
    tune: {
      chords: 'Em9 | A13 | Em9 | A13 | Em9 | A13 | Em9 | Em9',
      sax: "r2 e d b2 r2 | a2 b d b4 | r2 e d b2 a b | a6 r2 | r2 e' f g2 f e | f2 e c e4 | d2 b a b2 d2 | e6 r2",
      bass: '1..1..8.7.5.....|1..1..8.7.5...<.',
      wah: '..xo..x...xo..x.',
      rhodes: 'x-----....x-....',
      kick: 'x..x......x.....|x..x...x..x.....',
      snare: '....x..o.o..x..o',
      hat: 'x.xox.xox.xox.xo',
    },
    tools: {
      chords: 'C | Bm7 | Am7 | B7 | C | Bm7 | Am7 | B7',
      muted: "g'4 e2 g2 | f4 d4 | e4 c=2 e2 | d#4 f4 | g4 e2 g2 | f2 d2 b4 | c=2 d2 e2 c=2 | b8",
      organ: 'x---------------',
      rhodes: 'x--x..x---......',
      bass: '1-----1.5.8.....|1-----1.5.<.....',
      kick: 'x.....x...x.....',
      snare: '....x.......x..o',
      ride: 'x...x...x...x.x.',
      crash: 'x',
    },
    oil: {
      chords: 'Em9 | Em9 | A13 | A13',
      rhodes: 'r2 b d e4 | r2 e f g2 f2 | r2 e f e4 | c2 e2 c2 b2',
      bass: '1.......7.5.....|1...............',
      rim: '....x.......x...',
      hat: 'x.xox.xox.xox.xo',
      kick: 'x...............',
    },
    tune2: {
      chords: 'Em9 | A13 | Em9 | A13 | Em9 | A13 | Em9 | Em9',
      sax: "r2 e d b2 r2 | a2 b d b4 | r2 e d b2 a b | a6 r2 | r2 e' f g2 f e | f2 e c e4 | d2 b a b2 d2 | e6 r2",
      muted: 'under sax',
      organ: '..............xx|x.....x.........',
      wah: '..xo..x...xo..x.',
      bass: '1..1..8.7.5..1..|1..1..8.7.5.8.<.',
      kick: 'x..x......x.....|x..x...x..x.....',
      snare: '....X..o.o..X..o',
      hat: 'x.xox.xox.xox.xo',
      congah: '..x...x...xx..x.',
      crash: 'x',
    },
  },
  fill: [{ snare: '....x..x..x.x.xx', keep: 'kick hat' }],
  form: 'vamp tune tools oil tune2+3 tools vamp',
};

/**
 * Neither piece has once, so assets/music.mjs gives both the lead-in of a loop and lists them in
 * musicloops.json under their slots. The garage begins and ends with vamp, so its seam, from A13
 * to Em9, sounds like the vamp simply going round again.
 */
export default [menu, garage];
