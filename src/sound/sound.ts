/** The one sound object that the rest of the game talks to. */
import { chain } from '../core/base/chain';
import { guarded } from '../core/base/guard';
import { keuze } from '../core/base/settings';
import type { RaceState } from '../race/model/types';
import { hushAmbience } from './ambience';
import { type EngineVoice, laadFamilie } from './engine';
import { engineFamily } from './enginedata';
import { effectFactor, makeMixer, mixer, motorFactor, muziekFactor, zetVolumes } from './mixer';
import { canPlay, laadNummer, player, speelSlot, type TrackPlayer } from './music';
import {
  beginRaceSound,
  endRaceSound,
  endRainSound,
  followRace,
  hushRace,
  raceEngine,
} from './racesound';
import { laadOpnames } from './recordings';
import { playSound } from './uisounds';

/** How often the wanted music is asked for (ms). */
const LOOK_EVERY = 300;
/** A touch in the pause screen lets the sound be heard for this long (ms). */
const PREVIEW_TIME = 1500;

/** Faults that were told already: a device without proper sound would repeat them at each touch. */
const faults = new Set<string>();

let paused = false;
let sleepTimer: ReturnType<typeof setTimeout> | undefined;

/** The whole mix stands still in a pause and while nobody sees the page. */
const standsStill = (): boolean => paused || document.hidden;

function followSilence(): void {
  if (mixer) void (standsStill() ? mixer.ctx.suspend() : mixer.ctx.resume()).catch(() => {});
}

/**
 * Whether a short sound may begin now. While the clock stands still they would gather, and all come at
 * once when it goes on.
 */
export const maySound = (): boolean => !standsStill() || mixer?.ctx.state === 'running';

/** Makes the sound, or wakes it; false on a device without. In a pause only a volume row wakes it. */
function init(preview = false): boolean {
  const fresh = !mixer;
  if (!makeMixer() || !mixer) return false;
  if (paused && !preview) return true;
  // The test drive begins by itself, also behind another tab.
  if (mixer.ctx.state !== 'running' && !document.hidden) void mixer.ctx.resume().catch(() => {});
  if (paused) {
    clearTimeout(sleepTimer);
    sleepTimer = setTimeout(followSilence, PREVIEW_TIME);
  }
  if (fresh) {
    void laadOpnames();
    setTimeout(() => {
      if (canPlay('menu')) void laadNummer('menu').then(() => laadNummer('garage'));
    }, 300);
    setTimeout(() => void laadFamilie(engineFamily(keuze.type)), 1500);
  }
  return true;
}

/** Holds the whole mix while the race is paused, music included. */
export function pauseSound(open: boolean): void {
  paused = open;
  if (open) hushRace();
  hushAmbience(open);
  clearTimeout(sleepTimer);
  followSilence();
}

/** The game's one sound. Every operation is safe at any time, also where there is no sound. */
export const geluid = {
  effectFactor,
  motorFactor,
  muziekFactor,
  init,
  zetVolumes,
  speelSlot,
  /** The engines and the road, from the start signal on. */
  startRace: chain((type: string, _theme: string): void => {
    if (!init()) return;
    void laadOpnames();
    beginRaceSound(type);
  }),
  stopRace: chain((): void => {
    pauseSound(false);
    endRaceSound();
    endRainSound();
  }),
  /** One drawn frame of a race. */
  update: (race: RaceState): void => followRace(race),
  /** A sound of the menus or of a moment in a race; `count` is the number of coins. */
  ui(kind: string, count = 1): void {
    const m = mixer;
    if (m && keuze.geluid && maySound()) guarded('geluid', () => playSound(m, kind, count), faults);
  },
  _speler: (): TrackPlayer => player,
  /** For features that play sounds of their own on the master. */
  _debug: (): { ctx: AudioContext | null; master: GainNode | null; motor: EngineVoice | null } => ({
    ctx: mixer?.ctx ?? null,
    master: mixer?.master ?? null,
    motor: raceEngine(),
  }),
};

const BUTTONS = 'button, [role="tab"], .btn, .m-knop, .pk, .g-item, .g-tab, .circ-kaart';

const buttonOf = (target: EventTarget | null): Element | null =>
  target instanceof Element ? target.closest(BUTTONS) : null;

/** Everything one can press sounds by itself. */
function soundButtons(): void {
  let below: Element | null = null;
  document.addEventListener('pointerover', (e) => {
    const button = buttonOf(e.target);
    // A finger doesn't hover: its press sounds by itself.
    if (!button || button === below || e.pointerType === 'touch' || button.matches(':disabled'))
      return;
    below = button;
    geluid.ui('hover');
  });
  document.addEventListener('pointerout', (e) => {
    if (below && !(e.relatedTarget instanceof Node && below.contains(e.relatedTarget)))
      below = null;
  });
  document.addEventListener(
    'click',
    (e) => {
      const button = buttonOf(e.target);
      if (button) geluid.ui(button.matches('[role="tab"], .g-tab') ? 'tab' : 'klik');
    },
    true,
  );
}

/** Waits for the first touch or key, and keeps the music with the screen that shows. */
export function startSound(gewenstSlot: () => string | null): void {
  const wake = (e: Event): void => {
    const row = e.target instanceof Element && e.target.closest('.volume') !== null;
    guarded('geluid', () => init(row), faults);
  };
  for (const kind of ['pointerdown', 'keydown', 'touchstart'] as const)
    window.addEventListener(kind, wake, { capture: true, passive: true });
  setInterval(() => {
    if (mixer?.ctx.state !== 'running') return;
    guarded('muziek', () => speelSlot(gewenstSlot()), faults);
  }, LOOK_EVERY);
  document.addEventListener('visibilitychange', followSilence);
  soundButtons();
}
