// Music for films. It runs once, and its turns stand where the picture's are.
import circuits from './circuits.mjs';

/**
 * Hands a flight the very band object of its circuit's piece, not a copy, so a change to a
 * circuit's instruments reaches its flight as well. find gives undefined when no circuit has the
 * slot, and reading band from that throws while the module loads: film-dag can be built only as
 * long as circuits.mjs has a piece with the slot circuit-dag. The six flights call this through
 * flight during loading, so both constants have to stay above them.
 */
const bandOf = (slot) => circuits.find((piece) => piece.slot === slot).band;

/**
 * The flights over a circuit take up its light's tune. A bar is two beats, 0.8 s: the cuts are at the
 * fifth and eighth bar, and the start card comes in the middle of the eleventh.
 */
const flight = (light, piece) => ({
  slot: `film-${light}`,
  film: true,
  once: true,
  tempo: 150,
  beats: 2,
  seconds: 10.9,
  room: { time: 2.2 },
  band: bandOf(`circuit-${light}`),
  form: 'sky road grid',
  ...piece,
});

/**
 * The parts have 4, 3 and 6 bars: 13 bars or 10.4 s, and seconds leaves half a second after them.
 * A bar holds eight steps of 0.1 s in the patterns, and in the tunes its lengths add up to 4, as
 * in b2 b a. The grid's fourth bar begins at 8 s, so its fifth step falls at 8.4 s. There the
 * chord turns from D to G, the lead reaches its last g, and kick, snare and crash strike together.
 * Whoever moves one of these has to move the others, or the arrival falls apart.
 */
const overDay = flight('dag', {
  key: 'G',
  parts: {
    sky: {
      chords: 'G | G | C | D',
      harmonica: 'b4 | d4 | c2 b2 | a4',
      steel: 'x.oxxoxo',
      organ: 'x-------',
      bass: '1-------',
      crash: 'x',
      tambourine: '..x...x.',
    },
    road: {
      chords: 'G | G | D',
      lead: 'b2 b a | b2 d2 | a4',
      rhythm: 'x.x.x.x.',
      bass: '1.1.1.1.',
      kick: 'x...x.x.',
      snare: '....X...',
      hat: 'x.x.x.x.',
      crash: 'x',
    },
    grid: {
      chords: 'C | C | D | D G | G | G',
      lead: 'g2 g f | g2 b2 | d3 c | b2 g2 | -4 | -4',
      second: 'under lead',
      rhythm: 'x.x.x.x.|x.x.x.x.|x.x.x.x.|x.x.x---|--------|--------',
      steel: 'x.oxxoxo|x.oxxoxo|x.oxxoxo|x.oxx---|--------|--------',
      bass: '1.1.1.1.|1.1.1.1.|1.1.1.1.|1.1.1---|--------|--------',
      kick: 'x...x.x.|x...x.x.|x.x.x.x.|x.x.X...|.|.',
      snare: '....X...|....X...|x.x.xxxx|xxxxX...|.|.',
      crash: 'x|.|.|....x...',
    },
  },
});

/**
 * The sky stays away from the home chord: it begins on Bm, the relative minor of D, and closes on
 * A, so that D first sounds when the road comes in at 3.2 s. The toms fill only the road's third
 * bar, which starts at 4.8 s: the high one at 4.8 and 4.9 s, the low one at 5.2 and 5.4 s, just
 * ahead of the cut at 5.6 s. In the grid the lead refers to the sax, so their shared tune is
 * written once.
 */
const overEvening = flight('avond', {
  key: 'D',
  parts: {
    sky: {
      chords: 'Bm | Bm | G | A',
      sax: 'f4 | e2 d2 | b4 | c4',
      wide: 'x-------',
      picked: '1-5-8-5-',
      bass: '1-------',
      crash: 'x',
    },
    road: {
      chords: 'D | D | A',
      lead: 'a4 | d2 e2 | e4',
      deep: '1.1.1.1.',
      wide: 'x--x--x-',
      kick: 'x...x...',
      snare: '....X...',
      hat: 'x.o.x.o.',
      tomh: '.|.|xx......',
      toml: '.|.|....x.x.',
      crash: 'x',
    },
    grid: {
      chords: 'G | G | A | A D | D | D',
      sax: "g'3 f | g2 b2 | a3 g | e2 f2 | -4 | -4",
      lead: 'with sax',
      wide: 'x--x--x-|x--x--x-|x--x--x-|x--.x---|--------|--------',
      deep: '1.1.1.1.|1.1.1.1.|1.1.1.1.|1.1.1---|--------|--------',
      kick: 'x...x...|x...x...|x...x...|x...X...|.|.',
      snare: '....X...|....X...|....X.x.|xxxxX...|.|.',
      crash: 'x|.|.|....x...',
    },
  },
});

/**
 * The turn to D at 8.4 s comes from Eb, a semitone above it, which belongs to the hijaz scale; the
 * other five flights get there from the chord a fifth above their last one. The fiddles make the
 * same step down, from b to a, halfway through that bar. No part here has a snare, so kick, high
 * bongo line and clap share the run-up, and all three have their X on the fifth step. The lute
 * leans on the fiddles' line and needs that voice in the same part.
 */
const overSand = flight('zand', {
  key: 'D hijaz',
  parts: {
    sky: {
      chords: 'D | D | Gm | D',
      oboe: 'a4 | g2 f2 | g2 b2 | a4',
      drone: 'x-------',
      saz: '1---5---',
      bongol: 'X.......',
      crash: 'x',
    },
    road: {
      chords: 'D | Eb | D',
      lute: 'a2 g f | g2 f e | f4',
      saz: '1.11..1.',
      bass: '1-..1-1-',
      bongol: 'X...X...',
      bongoh: '..xo..xx',
      tambourine: 'x.oox.oo',
      clap: '....x...',
    },
    grid: {
      chords: 'Gm | Cm | Eb | Eb D | D | D',
      fiddles: "d'2 c b | c2 e2 | e2 d c | b2 a2 | -4 | -4",
      lute: '_with fiddles',
      saz: '1.11..1.|1.11..1.|1.11..1.|1.111---|--------|--------',
      bass: '1-..1-1-|1-..1-1-|1-..1-1-|1-1-1---|--------|--------',
      kick: 'x...x...|x...x...|x...x...|x.x.X...|.|.',
      bongoh: '..xo..xx|..xo..xx|x.xxx.xx|xxxxX...|.|.',
      clap: '....x...|....x...|....x.x.|x.x.X...|.|.',
      crash: 'x|.|.|....x...',
    },
  },
});

/**
 * The key is E minor but the grid ends in E major, so the horns' g#2 needs its sharp written out:
 * the key has a plain G, and that would turn the last chord back to minor. The timpani tighten
 * towards it, with a stroke every 0.2 s in the grid's third bar and every 0.1 s in the fourth, the
 * fifth stroke landing at 8.4 s and held. In the sky they do the same on a smaller scale: 1.1.1111
 * runs up to the cut at 3.2 s.
 */
const overAlps = flight('alpen', {
  key: 'E minor',
  parts: {
    sky: {
      chords: 'Em | Em | C | D',
      horns: 'b4 | e3 f | g4 | f4',
      violins: '.|.|x-------|x-------',
      harp: '1-5-8-0-',
      timpani: '1.......|.|1.......|1.1.1111',
      crash: 'x',
    },
    road: {
      chords: 'Em | C | D',
      trumpet: 'b2 e f | g2 f e | f4',
      bows: '15851585',
      celli: '1.11..1.',
      bass: '1.111.11',
      kick: 'x...x...',
      snare: '..x.X.oo',
      crash: 'x',
    },
    grid: {
      chords: 'Am | Am | B7 | B7 E | E | E',
      horns: 'a2 g2 | a2 c2 | b3 a | f2 g#2 | -4 | -4',
      trumpet: 'with horns',
      low: 'x---x---|x---x---|x---x---|x-x-x---|--------|--------',
      bows: '15851585|15851585|15851585|1585x---|--------|--------',
      bass: '1.111.11|1.111.11|1.111.11|1.1.1---|--------|--------',
      kick: 'x...x...|x...x...|x...x...|x.x.X...|.|.',
      snare: '..x.X.oo|..x.X.oo|x.x.xxxx|xxxxX...|.|.',
      timpani: '.|.|1.1.1.1.|11111---|--------|.',
      crash: 'x|.|.|....x...',
    },
  },
});

/**
 * Of the three flights in a minor key this is the one that also ends in minor. The hero's g#3 is
 * the third of E7 and lies outside A minor, hence the written sharp; it pulls to the a that falls
 * together with Am at 8.4 s. The bass goes from one note a bar in the sky to one on every step
 * from the road on, so its stop is what makes the ending: in the grid's fourth bar bass and arp
 * strike five steps and then hold.
 */
const overNight = flight('nacht', {
  key: 'A minor',
  parts: {
    sky: {
      chords: 'Am | Am | F | G',
      keys: 'a2 b2 | c4 | a2 c2 | d4',
      pad: 'x-------',
      arp: '1.5.8.5.',
      bass: '1-------',
      crash: 'x',
    },
    road: {
      chords: 'Am | F | G',
      lead: 'e3 d | c4 | d4',
      bass: '11111111',
      arp: '15805808',
      pad: 'x-------',
      ekick: 'x...x...',
      esnare: '....x...',
      ehat: 'x.xox.xo',
      crash: 'x',
    },
    grid: {
      chords: 'F | G | E7 | E7 Am | Am | Am',
      hero: "f'3 g | a2 g2 | g#3 f | e2 a2 | -4 | -4",
      bass: '11111111|11111111|11111111|11111---|--------|--------',
      arp: '15805808|15805808|15805808|15808---|--------|--------',
      pad: 'x-------',
      ekick: 'x...x...|x...x...|x...x...|x.x.X...|.|.',
      esnare: '....x...|....x...|x.x.xxxx|xxxxX...|.|.',
      crash: 'x|.|.|....x...',
    },
  },
});

/**
 * A voice may have notes in one part and steps in another: the bells carry the tune in sky and
 * road and go over to steps in the grid, where the choir takes the tune from them. The choir's c#3
 * is the third of A, which D minor lacks. Its last a starts at 8 s and stays through the turn,
 * because A belongs to both the A and the D chord. So the change at 8.4 s, here to D major, rests
 * on the chords, the bells' 8, the bass and the drums.
 */
const overIce = flight('ijs', {
  key: 'D minor',
  parts: {
    sky: {
      chords: 'Dm | Dm | F | C',
      bells: 'd3 e | f2 e2 | c4 | e4',
      celesta: '1-5-8-0-',
      choir: 'x-------',
      deep: '1-------',
      crash: 'x',
    },
    road: {
      chords: 'Dm | Bb | C',
      bells: 'd2 e f | d4 | e4',
      bass: '1-1-..1-',
      ekick: 'x.x.....',
      snare: '....X..o',
      hat: 'x.xox.xo',
      pad: 'x-------',
      crash: 'x',
    },
    grid: {
      chords: 'Gm | Bb | A | A D | D | D',
      choir: 'b4 | d4 | c#3 b | a4 | -4 | -4',
      bells: '1.5.8.0.|1.5.8.0.|1.5.8.0.|1.5.8---|--------|--------',
      bass: '1-1-..1-|1-1-..1-|1-1-1-1-|1-1-1---|--------|--------',
      ekick: 'x.x...x.|x.x...x.|x...x...|x.x.X...|.|.',
      snare: '....X..o|....X..o|x.x.xxxx|xxxxX...|.|.',
      crash: 'x|.|.|....x...',
    },
  },
});

/**
 * One object serves as the band of the podium film, the opening and the trailer, so a new level or
 * patch here is heard in all three. The lost race spreads it and puts its own violins and bass in
 * place; its violins spread the old entry as well and so keep all but db, while its bass is a
 * whole new entry that takes over nothing. The cues of the opening name guitars, bones, choir,
 * trumpets and bass, so those keys must stay. Violins and bows share the patch strings, but the
 * bows are kept short for the running figures.
 */
const orchestra = {
  trumpets: { patch: 'trumpet', at: 'c5', low: 'g4', db: 0, wide: true, room: 0.35, hit: 0.85 },
  horns: { patch: 'horn', at: 'c4', low: 'g3', db: -4, wide: true, room: 0.4 },
  bones: { patch: 'trombone', at: 'c4', low: 'c3', hold: 'power', db: -5, room: 0.3 },
  violins: { patch: 'strings', at: 'c5', low: 'g4', db: -4, wide: true, room: 0.35, cut: 180 },
  bows: { patch: 'strings', low: 'g3', db: -7, short: 0.6, room: 0.25, cut: 180, sing: false },
  choir: { patch: 'choir', at: 'c5', low: 'g3', db: -5, room: 0.5, wide: true },
  guitars: { patch: 'clean', low: 'e2', hold: 'power', amp: 14, wide: true, db: -4 },
  lead: { patch: 'clean', at: 'c5', amp: 12, db: -1, room: 0.25, echo: 0.15 },
  piano: { patch: 'piano', at: 'c5', low: 'g3', db: 0, room: 0.35 },
  cello: { patch: 'cello', at: 'c4', db: -3, room: 0.35, pan: 0.15 },
  chimes: { patch: 'glockenspiel', at: 'c6', low: 'c5', db: -8, room: 0.35 },
  timpani: { patch: 'timpani', low: 'g2', db: -7, room: 0.3 },
  steel: { patch: 'steel', hold: 'guitar', strum: 0.011, db: -7, wide: true, cut: 150 },
  organ: { patch: 'rockorgan', low: 'g3', db: -9 },
  bass: { patch: 'pick', low: 'e1', db: -2 },
  growl: { synth: 'growl', low: 'e1', db: -2 },
};

/** On the podium, in the key of the fanfare that sounds over its beginning; salvos at 2, 4.8 and 6.6 s. */
const won = {
  slot: 'film-winnen',
  film: true,
  once: true,
  tempo: 99,
  key: 'C',
  seconds: 14.5,
  room: { time: 2.4 },
  band: orchestra,
  cues: [
    [2, { impact: 0.9, crash: 0.9 }],
    [4.8, { impact: 1, crash: 1 }],
    [6.6, { impact: 0.9, crash: 0.9 }],
  ],
  parts: {
    fanfare: {
      chords: 'C',
      horns: 'x---------------',
      timpani: '1111111111111111',
      march: 'oooooooooooooxxX',
      bass: '1---------------',
      bigdrum: 'x...............',
    },
    podium: {
      chords: 'C | C/E Am | Dm7 G | C | C',
      trumpets: 'g2 c3 d e2 | g3 f e2 c2 | f3 e d2 b2 | c8 | -8',
      lead: 'under trumpets',
      horns: '_with trumpets',
      choir: 'x-------x-------|x-------x-------|x-------x-------|x---------------|----------------',
      bows: '1353135313531353|1353135313531353|1353135313531353|x---------------|----------------',
      chimes: '1.5.8.0.8.0.8.0.|1.5.8.0.8.0.8.0.|1.5.8.0.8.0.8.0.|1.5.8.0.........|.',
      guitars:
        'x---x-x-x---x-x-|x---x-x-x---x-x-|x---x-x-x-x-x-x-|x---------------|----------------',
      bass: '1.1.1.1.1.1.1.1.|1.1.1.1.1.1.1.1.|1.1.1.1.1.1.1.1.|1---------------|----------------',
      kick: 'x...x.x.x...x.x.|x...x.x.x...x.x.|x...x.x.x.x.x.x.|X...............|.',
      snare: '....X.......X...|....X.......X...|....X...x.x.xxXX|X...............|.',
      timpani: '1.......1.......|1.......1.......|1.......1.1.1111|1111111111......|.',
      crash: 'x|.|.|x',
    },
  },
  form: 'fanfare podium',
};

/** Beside the road after a lost race: it wasn't for nothing. */
const lost = {
  slot: 'film-verliezen',
  film: true,
  once: true,
  tempo: 76,
  key: 'C',
  seconds: 32,
  room: { time: 2.6 },
  band: {
    ...orchestra,
    violins: { ...orchestra.violins, db: -6 },
    bass: { patch: 'fretless', low: 'e1', db: -4 },
  },
  parts: {
    alone: {
      chords: 'Am7 | F | C | G',
      piano: 'e2 a,3 b c2 | c3 b a4 | g2 c3 d e2 | d6 r2',
      horns: '.|.|x-------x-------|x-------x-------',
      bass: '1---------------',
    },
    again: {
      chords: 'C | Am7 | Dm7 G | F C | C',
      cello: 'g2 c3 d e2 | g3 f e2 c2 | f3 e d2 b2 | a4 c4 | -8',
      piano: '1-5-8-0-8-5-8-5-|1-5-8-0-8-5-8-5-|1-5-8-5-1-5-8-5-|1-5-8-5-1-5-8-0-|x---------------',
      violins:
        'x-------x-------|x-------x-------|x-------x-------|x-------x-------|x---------------',
      steel: 'x-------x---o---|x-------x---o---|x-------x-------|x-------x-------|x---------------',
      bass: '1-------5-------|1-------5-------|1-------1-------|1-------1-------|1---------------',
      shaker: 'o...x...o...x...|o...x...o...x...|o...x...o...x...|o...............|.',
    },
  },
  form: 'alone again',
};

/** The opening: beats from 0.09 s on; the car takes off at 4.6 s, words fall at 6.1, 7 and 10.4 s. */
const intro = {
  slot: 'intro',
  once: true,
  tempo: 60 / 0.465,
  start: 0.09,
  seconds: 12.9,
  beats: 1,
  key: 'C',
  room: { time: 2.2 },
  band: orchestra,
  cues: [
    [4.6, { impact: 1.1, crash: 1, guitars: ['Am', 1.3], bones: ['Am', 1.3], choir: ['Am', 1.3] }],
    [6.1, { impact: 0.8, guitars: ['F', 0.8], bones: ['F', 0.8], choir: ['F', 0.8] }],
    [7, { impact: 1.1, crash: 1, guitars: ['G', 0.9], bones: ['G', 0.9], choir: ['G', 0.9] }],
    [
      10.4,
      {
        impact: 1.1,
        crash: 1,
        guitars: ['C', 2.4],
        bones: ['C', 2.4],
        choir: ['C', 2.4],
        trumpets: ['C', 2.2],
        bass: ['C5', 2.4],
      },
    ],
  ],
  parts: {
    night: {
      chords: 'Am | . | . | . | F | . | . | . | E7 | .',
      bows: '1585',
      growl: '1---',
      horns: '.|.|a2|b2|c2|-2|d2|-2|e2|-2',
      kick: 'x...',
      hat: '..x.',
      rise: '.|.|.|.|.|..x',
      snare: '.|.|.|.|.|.|.|..xx|xxxx|.',
    },
    road: {
      chords: 'Am | . | . | F | . | G | C | . | Am | . | F | G',
      trumpets: '.|.|.|.|.|.|g2 | c2 | - d | e2 | f e | d b',
      lead: 'with trumpets',
      bows: '1585',
      bass: '1.1.|1.1.|1.1.|..1.|1.1.|..1.|1.1.',
      kick: 'x...|x...|x...|..x.|x...|..x.|x...|x...|x...|x...|x...|x.x.',
      snare: '.|X...|.|.|.|.|.|X...|.|X...|..x.|xxxx',
      hat: '..x.',
    },
    name: { chords: 'C | . | . | . | .', chimes: '1.5.|8.0.|8...|.|.' },
  },
  form: 'night road name',
};

/** The trailer: a bar of the film is two here; it turns at its bars 3, 5, 7, 9.5, 12.5 and 14. */
const trailer = {
  slot: 'trailer',
  once: true,
  tempo: 140,
  beats: 2,
  seconds: 30,
  key: 'C',
  room: { time: 1.9 },
  band: orchestra,
  parts: {
    hero: {
      chords: 'Am | Am | F | F | G | E7',
      trumpets: 'a2 c2 | d2 e2 | c4 | -2 a2 | b2 d2 | e4',
      horns: '_with trumpets',
      guitars: 'x--x--x-',
      bows: '15851585',
      growl: '1.11.11.',
      kick: 'x..x..x.',
      snare: '....X...',
      hat: 'x.x.x.x.',
      impact: 'x',
      crash: 'x',
    },
    boxes: {
      chords: 'C | C | F | G',
      piano: 'g c d e | g f e c | a c d c | d2 b2',
      chimes: 'with piano',
      bows: '..x...x.',
      bass: '1..1..8.',
      kick: 'x...x...',
      clap: '....x...',
      hat: 'xoxoxoxo',
      impact: 'x',
    },
    slow: {
      chords: 'Am | F | Dm | E',
      choir: 'e4 | c4 | d4 | b4',
      bones: 'x-------',
      growl: '1-------',
      timpani: '1.......',
      kick: 'X.......',
      snare: '.|X.......|.|X.......',
      crash: 'x',
      impact: 'x',
    },
    stones: {
      chords: 'F | G | Am | E7 | E7',
      violins: 'a2 c2 | b2 d2 | c2 e2 | d4 | g#4',
      bows: '15851585',
      bass: '1.1.1.1.',
      kick: 'x...x...|x...x...|x...x...|x.x.x.x.|x.x.x.x.',
      snare: '.|.|.|x.x.x.x.|xxxxxxxx',
      rise: '.|.|..x',
    },
    devil: {
      chords: 'Am | Bb | Am | Bb | F | E',
      lead: 'a b c2 | d2 c b= | a b c2 | f2 d2 | c2 a2 | b4',
      choir: 'x-------',
      guitars: 'x.xxx.xx',
      growl: '1.111.11',
      kick: 'x.xxx.xx',
      snare: '....X...|....X...|....X...|....X...|....X...|xxxxXXXX',
      half: 'x...x...',
      crash: 'x',
      impact: 'x',
    },
    stunts: {
      chords: 'F | G | G',
      lead: 'a2 c2 | b2 d2 | g4',
      organ: 'x-------',
      guitars: 'x-x-x-x-',
      bass: '1.1.1.1.',
      kick: 'x...x...',
      snare: '....X...|....X...|x.x.xxxx',
      open: 'x...x...',
      crash: 'x',
    },
    name: {
      chords: 'C | C | F | G | C | C | C',
      trumpets: 'g2 c2 | - d e2 | g3 f | e2 d2 | c4 | -4 | -4',
      horns: '_with trumpets',
      lead: 'under trumpets',
      choir: 'x-------|x-------|x-------|x-------|x-------|--------|--------',
      guitars: 'x-------|x-------|x-------|x-x-x-x-|x-------|--------|--------',
      bass: '1.1.1.1.|1.1.1.1.|1.1.1.1.|1.1.1.1.|1-------|--------|--------',
      chimes: '1.5.8.0.|1.5.8.0.|1.5.8.0.|1.5.8.0.|1.5.8...|.|.',
      kick: 'x...x...|x...x...|x...x...|x.x.x.x.|X.......|.|.',
      snare: '....X...|....X...|....X...|x.x.xxXX|X.......|.|.',
      crash: 'x|.|.|.|x',
      impact: 'x|.|.|.|x',
    },
  },
  form: 'hero boxes slow stones devil stunts name',
};

/**
 * Each piece here has once set, so assets/music.mjs packs it without the lead-in that loops get
 * and keeps it out of musicloops.json. The slot becomes the name of the mp3, so two pieces with
 * the same slot in one folder would overwrite each other. The film flag picks that folder:
 * film-winnen goes to public/geluid/films, while intro and trailer lack the flag and land in
 * public/geluid/muziek.
 */
export default [
  intro,
  trailer,
  overDay,
  overEvening,
  overSand,
  overAlps,
  overNight,
  overIce,
  won,
  lost,
];
