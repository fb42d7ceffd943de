import { readdirSync, readFileSync } from 'node:fs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { soundsOf } from '../../src/sound/ambience';
import { layerMix, schakel } from '../../src/sound/engine';
import { engineCharacter, FAM_RPM } from '../../src/sound/enginedata';
import { volFactor } from '../../src/sound/mixer';
import { RACE_NUMMERS, stepTrack, toggleMusic } from '../../src/sound/musicchoice';
import {
  BAAN_MUZIEK,
  isRaceSlot,
  loopOf,
  muziekThema,
  raceSlot,
  tempoOf,
} from '../../src/sound/slots';
import { coinRain } from '../../src/sound/uisounds';
import { circuitById } from '../../src/track/model/circuits';
import { themeFor } from '../../src/track/model/themes';

describe('the engine', () => {
  /** Engine speed and gear after a long time at a speed. */
  const turn = (type: string, part: number, gas: number, boost = false) => {
    const k = engineCharacter(type);
    const v = { k, rpm: k.stationair, versn: 1 };
    // `schakel` moves revs and gear a step at a time; starting from idle in first, 200 steps let
    // them settle.
    for (let i = 0; i < 200; i++) schakel(v, part, gas, boost);
    return v;
  };

  it('idles, revs on the spot, shifts up and never passes its limit', () => {
    // From 4200 idle with a range of 8300, no gas settles at 4532 and full gas while standing at
    // 7935.
    expect(turn('formule', 0, 0).rpm).toBeCloseTo(4200 + 0.04 * 8300, 0);
    expect(turn('formule', 0, 1).rpm).toBeCloseTo(4200 + 0.45 * 8300, 0);
    // Speed above the full 1 and a boost together still end in the top gear, below the 12,500
    // where the range ends.
    const top = turn('formule', 1.2, 1, true);
    expect(top.versn).toBe(7);
    expect(top.rpm).toBeCloseTo(11919, 0);
    // Across the shift from second to third the revs fall.
    expect(turn('gt', 2.01 / 6, 1).rpm).toBeLessThan(turn('gt', 1.99 / 6, 1).rpm - 2000);
  });

  it('hands over between its loops without a dip in power', () => {
    const mix = [0, 0, 0];
    for (let rpm = 1000; rpm < 9000; rpm += 37) {
      layerMix(rpm, FAM_RPM.v8, mix);
      // Power goes with the square of the gain, so it is the squares that must add up to one;
      // gains that add up to one would sound weaker halfway.
      expect(mix.reduce((s, g) => s + g * g, 0)).toBeCloseTo(1, 6);
    }
    // At 4300 the middle loop carries all the sound.
    layerMix(4300, FAM_RPM.v8, mix);
    expect(mix[1]).toBeCloseTo(1, 6);
  });
});

describe('the music of a race', () => {
  const devil = { eind: 60, t: 0, lachen: [] };
  const race = (id: string, duivel: typeof devil | null = null) => {
    // Keeps everything of one circuit but its id. The light is the same for all too, so a missing
    // piece leads to 'circuit-avond'.
    const circuitDef = { ...circuitById('kust'), id };
    return { circuitDef, theme: themeFor('avond'), duivel };
  };
  const everything = () => true;

  it.each([
    ['nacht', 'circuit-nacht'],
    ['gp-spa', 'baan-spa'],
    ['stunt-7', 'stunt-a'],
    ['stunt-10', 'stunt-b'],
    ['constructor', 'circuit-avond'],
  ])('on %s is %s', (id, slot) => {
    expect(raceSlot(race(id), everything)).toBe(slot);
  });

  it('falls back to the light when a piece of its own is missing', () => {
    // The second argument tells which pieces are there.
    expect(raceSlot(race('gp-spa'), (s) => s !== 'baan-spa')).toBe('circuit-avond');
    // The devil's piece goes before the track's own, and if it is missing the track's own is
    // played as usual.
    expect(raceSlot(race('gp-spa', devil), everything)).toBe('duivel');
    expect(raceSlot(race('nacht', devil), (s) => s !== 'duivel')).toBe('circuit-nacht');
  });

  // Desert and snow count before the stars, which here are 0. For other names the stars decide: 1
  // is night, 0.3 evening and 0 day.
  it.each([
    ['woestijn', 0, 'zand'],
    ['sneeuwstorm', 0, 'ijs'],
    ['stad', 1, 'nacht'],
    ['stad', 0.3, 'avond'],
    ['stad', 0, 'dag'],
  ])('suits the light "%s" with %f stars', (naam, sterren, theme) => {
    expect(muziekThema({ naam, sterren })).toBe(theme);
  });

  it('has a file for each piece that can be chosen, and a length for each file', () => {
    // Relative to the working directory, so the tests have to run from the root of the project.
    const map = 'public/geluid/muziek';
    const slots = readdirSync(map).map((f) => f.replace('.mp3', ''));
    // Leaves out the first choice, which is no piece with a file of its own.
    for (const [slot] of RACE_NUMMERS.slice(1)) expect(slots).toContain(slot);
    for (const slot of Object.values(BAAN_MUZIEK)) expect(slots).toContain(slot);
    // The music of the two opening films runs once.
    for (const slot of slots.filter((s) => s !== 'intro' && s !== 'trailer')) {
      // Comparisons with NaN fail, so a file without a known length fails the test instead of
      // slipping through.
      const seconds = loopOf(slot) ?? Number.NaN;
      // At 96 kbit/s, a file that is shorter than its loop would end in silence.
      expect(readFileSync(`${map}/${slot}.mp3`).length, slot).toBeGreaterThan(seconds * 12000);
      // Whole bars of four: who follows the beat stays on it when the loop comes round.
      const bars = (seconds * (tempoOf(slot) ?? Number.NaN)) / 240;
      expect(Math.abs(bars - Math.round(bars)), slot).toBeLessThan(0.001);
      expect(isRaceSlot(slot) || slot === 'menu' || slot === 'garage').toBe(true);
    }
  });
});

describe('the volumes', () => {
  beforeEach(() =>
    Object.assign(keuze, { muziek: true, volMuziek: undefined, _volMuziekWas: undefined }),
  );

  it('are silent at 0, plain at 7 and when never set', () => {
    expect(volFactor('volMuziek')).toBe(1);
    keuze.volMuziek = 0;
    expect(volFactor('volMuziek')).toBe(0);
    keuze.volMuziek = 10;
    expect(volFactor('volMuziek')).toBeCloseTo(1.7695, 3);
  });

  it('come back as they were after the music was off', () => {
    // Switching off puts the volume itself at 0, so the 4 has to be kept elsewhere until the
    // second call.
    keuze.volMuziek = 4;
    toggleMusic();
    expect(keuze).toMatchObject({ volMuziek: 0, muziek: false });
    toggleMusic();
    expect(keuze).toMatchObject({ volMuziek: 4, muziek: true });
  });

  it('go round the choice of tracks both ways', () => {
    keuze.raceNummer = undefined;
    // No choice counts as the first one, so a step back comes round to the last, and a step
    // forward from there returns to 'auto'.
    stepTrack(-1);
    expect(keuze.raceNummer).toBe('circuit-ijs');
    stepTrack(1);
    expect(keuze.raceNummer).toBe('auto');
  });
});

it('lets at most forty coins fall, and at least one', () => {
  // Each coin gives five entries: the least is one coin with 5, the most forty with 200.
  expect(coinRain(0)).toHaveLength(5);
  expect(coinRain(100)).toHaveLength(200);
  // More coins must not make the rain last: the third number of an entry stays under 1.2.
  expect(Math.max(...coinRain(100).map(([, , na]) => na))).toBeLessThan(1.2);
});

it.each([
  ['stad-amsterdam', 'straat', ['city', 'orange']],
  ['stad-rio', 'straat', ['samba']],
  ['gp-spa', 'gp', ['birds']],
  ['gp-monza', 'gp', []],
  ['stunt-3', 'stunt', []],
])('the place %s sounds like itself', (id, soort, sounds) => {
  expect(soundsOf({ id, soort })).toEqual(sounds);
});

it('plays nothing more of a race that is over, though its last picture is still drawn', async () => {
  // Holds what was started and not yet stopped.
  const sounding = new Set<object>();
  /** Anything of the audio interface: what it makes is another, what it is told does nothing. */
  const node = (): object => {
    // The target is a function because a proxy can be called only if its target can. Reading a
    // name or calling gives a new node, so chains of any length work.
    const own: object = new Proxy(() => {}, {
      get: (_, name) => {
        if (name === 'start') return () => sounding.add(own);
        if (name === 'stop') return () => sounding.delete(own);
        if (name === 'getChannelData') return () => new Float32Array(2);
        // Where the code calculates with a node, it counts as 1.
        return name === Symbol.toPrimitive ? () => 1 : node();
      },
      // Without true, an assignment to a node would throw in a module.
      set: () => true,
      apply: node,
    });
    return own;
  };
  vi.stubGlobal('window', {});
  // An ordinary function, since an arrow can't be called with new; the object it returns becomes
  // the result.
  vi.stubGlobal('AudioContext', function AudioContext() {
    return node();
  });
  // The imports at the top have loaded the mixer already. Clearing the modules gives this test
  // fresh ones, which share their state with each other but not with those above.
  vi.resetModules();
  const { makeMixer } = await import('../../src/sound/mixer');
  const sound = await import('../../src/sound/racesound');
  const { setUpRules } = await import('../../src/layers/step');
  const { newRace } = await import('../../src/race/setup/newrace');
  setUpRules();
  const race = newRace(circuitById('kust'), {});
  race.weer = 'regen';
  makeMixer();
  sound.beginRaceSound('elektra');
  sound.followRace(race);
  // Unless something was sounding here, the zero at the end would prove nothing.
  expect(sounding.size).toBeGreaterThan(5);
  sound.endRaceSound();
  sound.endRainSound();
  race.raceDone = true;
  // The picture after the end calls this once more, and it must not start the sounds again.
  sound.followRace(race);
  expect(sounding.size).toBe(0);
  vi.unstubAllGlobals();
});

it('sends the engines through a compressor of their own, and everything through the limiter', async () => {
  interface Box {
    kind: string;
    toward?: Box;
  }
  const box = (kind: string): Box => {
    const own: Box & { connect: (to: Box) => void } = {
      kind,
      // Remembers one target, the last, so from each bus there is a single path to follow.
      connect: (to) => void (own.toward = to),
    };
    return new Proxy(own, {
      // A name that the box doesn't have stands for a parameter, such as a gain, that can be told
      // to change.
      get: (_, name) => Reflect.get(own, name) ?? { setTargetAtTime: () => {} },
    });
  };
  vi.stubGlobal('window', {});
  vi.stubGlobal('AudioContext', function AudioContext() {
    return {
      sampleRate: 8,
      destination: box('speakers'),
      createGain: () => box('gain'),
      createDynamicsCompressor: () => box('compressor'),
      createBuffer: () => ({ getChannelData: () => new Float32Array(16) }),
    };
  });
  vi.resetModules();
  const sound = await import('../../src/sound/mixer');
  expect(sound.makeMixer()).toBe(true);
  const compressors = (bus: unknown): number => {
    let n = 0;
    // Follows the path to the speakers. A bus that isn't connected through to them makes this
    // throw, so it can't pass with a low count.
    for (let b = bus as Box; b.kind !== 'speakers'; b = b.toward as Box)
      if (b.kind === 'compressor') n++;
    return n;
  };
  const { motorBus, muziekBus, sfxBus } = sound.mixer!;
  // The engines pass their own compressor and then the limiter; music and effects meet just the
  // limiter.
  expect([motorBus, muziekBus, sfxBus].map(compressors)).toEqual([2, 1, 1]);
  vi.unstubAllGlobals();
});
