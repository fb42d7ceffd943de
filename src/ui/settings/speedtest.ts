/**
 * The speed test: the computer drives a circuit, and each frame is timed until its last pixel is
 * there, first with everything and then without one feature after another.
 */
import * as THREE from 'three';
import { isAdmin } from '../../career/career';
import { type Act, end, play } from '../../core/acts';
import { dropAddressValue } from '../../core/base/address';
import { merkVol } from '../../core/base/brand';
import { gk203Gpu } from '../../core/base/device';
import { reportFault } from '../../core/base/guard';
import { renderScale } from '../../core/base/quality';
import { borrowSettings, keuze } from '../../core/base/settings';
import { isRecord, visitStore } from '../../core/base/storage';
import { type Engine, engine } from '../../core/picture/engine';
import { fitCanvases } from '../../core/picture/fit';
import { CITY_IDS } from '../../data/cities';
import { stage } from '../../items/view/stage';
import { bootRace, skipIntro } from '../../race/boot';
import { loop } from '../../race/loop';
import { state } from '../../race/model/state';
import { CIRCUITS } from '../../track/model/circuits';
import { make } from '../base/dom';
import { gkFpsMeter, toggleFpsMeter } from './framemeter';

interface Result {
  naam: string;
  /** mean, of the slowest in a hundred, slowest (ms) */
  ms: number;
  p99: number;
  max: number;
  fps: number;
  /** frames above 25 ms, and all that counted */
  hap: number;
  n: number;
}

interface Phase {
  naam: string;
  /** what goes out of the picture */
  hides?: (o: THREE.Object3D) => boolean;
  set?: (e: Engine, on: boolean) => void;
}

/** Parts of a world by their names, or by the marks of their models. */
const PLANTS = ['grass', 'plants'];
const BUILDINGS = [
  'surroundings',
  'far villages',
  'circuit props',
  'lanterns',
  'street',
  'skyline',
];

const PHASES: readonly Phase[] = [
  { naam: 'alles aan' },
  {
    naam: 'zonder planten',
    hides: ({ userData: u }) => !!u.gfx2Plant || PLANTS.includes(u.part),
  },
  {
    naam: 'zonder omgeving',
    hides: ({ userData: u }) => !!u.gfx2Omg || BUILDINGS.includes(u.part),
  },
  {
    naam: 'zonder bomen/rotsen',
    // Copies only: the road and its rails lie in ground cells too.
    hides: (o) => o instanceof THREE.InstancedMesh && !!(o.userData.brok || o.userData.gk190),
  },
  {
    naam: 'zonder schaduw',
    set: ({ sun }, on) => {
      sun.castShadow = on;
    },
  },
  {
    naam: 'lagere resolutie',
    set: (_, on) => {
      renderScale.dynSchaal = on ? 1 : 0.6;
      fitCanvases();
    },
  },
];

const WARM_UP = 90;
const SETTLE = 20;
const FRAMES = 240;
/** The first frames after a change don't count. */
const LEFT_OUT = 5;
/** A slow device measures fewer frames: until so much time has gone (ms), but at least so many. */
const LONGEST = 12000;
const LEAST = 25;
/** What each measured frame moves the race by (s). */
const FRAME_TIME = 1 / 60;

const breathe = (): Promise<void> => new Promise((go) => setTimeout(go, 0));

async function measure(e: Engine, naam: string, frames: number): Promise<Result> {
  const gl = e.renderer.getContext();
  const pixel = new Uint8Array(4);
  const times: number[] = [];
  const end = performance.now() + LONGEST;
  for (let k = 0; k < frames && (k < LEAST || performance.now() < end); k++) {
    if (k % 20 === 0) await breathe();
    const begin = performance.now();
    loop(FRAME_TIME);
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    times.push(performance.now() - begin);
  }
  const sorted = times.slice(LEFT_OUT).sort((a, b) => a - b);
  const n = sorted.length;
  const ms = sorted.reduce((sum, t) => sum + t, 0) / n;
  return {
    naam,
    ms: Math.round(ms * 10) / 10,
    fps: Math.min(999, Math.round(1000 / ms)),
    p99: Math.round(sorted[Math.floor(n * 0.99)]),
    max: Math.round(sorted[n - 1]),
    hap: sorted.filter((t) => t > 25).length,
    n,
  };
}

/** Switches what a phase leaves out; by layers, since the engine itself hides what is far. */
function benchZet(e: Engine, { hides, set }: Phase, on: boolean): void {
  set?.(e, on);
  if (!hides) return;
  e.raceGroup.traverse((o) => {
    if (!hides(o)) return;
    o.traverse((part) => (on ? part.layers.enable(0) : part.layers.disable(0)));
  });
}

/** One line for each phase, short enough for a phone held upright. */
const resultLine = ({ naam, ms, max }: Result): string =>
  `${naam.padEnd(20)}${`${ms} ms`.padStart(9)}${`≤ ${max}`.padStart(7)}`;

/** The shield stays on all through the test (s): some phones refused its shader. */
const SHIELD = 90;

/** What the card makes of the shield's shader. */
function shieldCheck(e: Engine): string {
  const bubble = stage?.copies.schild.mesh;
  if (!bubble?.count) return 'geen bel';
  const held: unknown = e.renderer.properties.get(bubble.material);
  const shader = isRecord(held) && isRecord(held.currentProgram) && held.currentProgram.program;
  if (!(shader instanceof WebGLProgram)) return 'geen shader';
  const gl = e.renderer.getContext();
  if (gl.getProgramParameter(shader, gl.LINK_STATUS)) return 'ok';
  return `FOUT ${gl.getProgramInfoLog(shader)?.slice(0, 120)}`;
}

let running = false;

declare global {
  interface Window {
    __benchUitslag?: Result[];
  }
}

/** Runs the test on a circuit and shows the result until it is clicked away. */
async function gkBench(circuit: string): Promise<void> {
  if (running || !CIRCUITS.some(({ id }) => id === circuit)) return;
  running = true;
  document.getElementById('gk-bench')?.remove();
  const box = make('pre', { id: 'gk-bench', tekst: 'Snelheidstest: circuit laden...' });
  document.body.append(box);
  const giveBack = borrowSettings({ type: 'gt', modus: 'oefen', weer: 'droog', camera: 'chase' });
  const results: Result[] = [];
  // While it plays, only the measured frames move the race.
  const test: Act = { name: 'speed test' };
  try {
    const begin = performance.now();
    await bootRace(circuit);
    const e = engine;
    const race = state;
    if (!e || !race) throw new Error('no race to measure');
    const seconds = ((performance.now() - begin) / 1000).toFixed(1);
    const { innerWidth: w, innerHeight: h } = window;
    const head = [
      `SNELHEIDSTEST ${merkVol()}`,
      `GPU: ${gk203Gpu()}`,
      `Kwaliteit: ${keuze.kwaliteit} · scherm ${w}x${h} · ratio ${e.renderer.getPixelRatio().toFixed(2)}`,
      `Laden: ${seconds} s`,
    ];
    const show = (last: string): void => {
      box.textContent = [...head, '', ...results.map(resultLine), '', last].join('\n');
    };
    skipIntro();
    race.countdown = 0;
    race.selfDriving = true;
    race.path.laps = 99;
    const { it } = race.cars[0];
    if (it) it.schild = SHIELD;
    void play(test);
    await measure(e, '', WARM_UP);
    head.push(`Schild: ${shieldCheck(e)}`);
    for (const phase of PHASES) {
      benchZet(e, phase, false);
      try {
        show(`Nu meten: ${phase.naam} ...`);
        await measure(e, '', SETTLE);
        results.push(await measure(e, phase.naam, FRAMES));
      } finally {
        benchZet(e, phase, true);
      }
    }
    race.selfDriving = false;
    show('Klaar. Maak een foto van dit vak en stuur hem door. (klik om te sluiten)');
    window.__benchUitslag = results;
  } catch (fault) {
    reportFault('speed test', fault);
    box.textContent = 'Snelheidstest: mislukt.';
  } finally {
    end(test);
    giveBack();
    running = false;
    dropAddressValue('bench');
    box.addEventListener('click', () => box.remove());
  }
}

const ROUND = ['kust', ...CITY_IDS, 'nacht', 'gp-monaco'];
const PLACE_KEY = 'gk-bench-nr';

/** Tests the next circuit of the round that there is. */
function benchNext(): void {
  const there = ROUND.filter((id) => CIRCUITS.some((c) => c.id === id));
  const nr = Number(visitStore.read(PLACE_KEY) ?? 0) % there.length || 0;
  visitStore.write(PLACE_KEY, String(nr + 1));
  void gkBench(there[nr]);
}

/** Tools for makers and players: by address ("bench=1", "fps=1") or by key. */
export function startTools(): void {
  const asks = (what: string): boolean =>
    new RegExp(`[?&#]${what}=1`).test(location.search + location.hash);
  if (asks('bench')) setTimeout(() => void gkBench('kust'), 1500);
  if (asks('fps')) setTimeout(() => gkFpsMeter(true), 500);
  document.addEventListener('keydown', (e) => {
    if (!e.shiftKey || e.repeat || e.target instanceof HTMLInputElement) return;
    if (e.code === 'KeyF') toggleFpsMeter();
    if (e.code === 'KeyB' && isAdmin() && !state) {
      e.preventDefault();
      benchNext();
    }
  });
}
