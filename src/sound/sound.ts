import { chain } from '../core/chain';
import { bewaak } from '../core/guard';
import { keuze } from '../core/settings';
import type { RaceState } from '../race/model/types';
import { type EngineVoice, laadFamilie } from './engine';
import { familie } from './enginedata';
import { effectFactor, maakMixer, mixer, motorFactor, muziekFactor, zetVolumes } from './mixer';
import { kanSpelen, laadNummer, type Speler, speelSlot, speler } from './music';
import { beginRaceGeluid, eindeRaceGeluid, raceMotor, volgRace } from './racesound';
import { laadOpnames } from './recordings';
import { speelKlank } from './uisounds';

/** How often the wanted music is asked for (ms). */
const KIJK_ELKE = 300;
/** A touch in the pause screen lets the sound be heard for this long (ms). */
const PROEF = 1500;

/** Faults that were told already: a device without proper sound would repeat them at each touch. */
const fouten = new Set<string>();

let gepauzeerd = false;
let slaap: ReturnType<typeof setTimeout> | undefined;

/** The whole mix stands still in a pause and while nobody sees the page. */
function volgStilte(): void {
  const stil = gepauzeerd || document.hidden;
  if (mixer) void (stil ? mixer.ctx.suspend() : mixer.ctx.resume()).catch(() => {});
}

/** Makes the sound, or wakes it; false on a device without. */
function init(): boolean {
  const nieuw = !mixer;
  if (!maakMixer() || !mixer) return false;
  if (mixer.ctx.state !== 'running') void mixer.ctx.resume().catch(() => {});
  if (gepauzeerd) {
    clearTimeout(slaap);
    slaap = setTimeout(volgStilte, PROEF);
  }
  if (nieuw) {
    laadOpnames();
    setTimeout(() => {
      const stil = (): void => {};
      if (kanSpelen('menu'))
        laadNummer('menu')
          .then(() => laadNummer('garage'))
          .catch(stil);
    }, 300);
    setTimeout(() => void laadFamilie(familie(keuze.type)), 1500);
  }
  return true;
}

/** Holds the whole mix while the race is paused, music included. */
export function pauzeerGeluid(open: boolean): void {
  gepauzeerd = open;
  clearTimeout(slaap);
  volgStilte();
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
  startRace: chain((type: string, _thema: string): void => {
    if (init()) beginRaceGeluid(type);
  }),
  stopRace: chain((): void => {
    pauzeerGeluid(false);
    eindeRaceGeluid();
  }),
  /** One drawn frame of a race. */
  update: (race: RaceState): void => volgRace(race),
  /** A sound of the menus or of a moment in a race; `aantal` is the number of coins. */
  ui(soort: string, aantal = 1): void {
    const m = mixer;
    if (m && keuze.geluid) bewaak('geluid', () => speelKlank(m, soort, aantal), fouten);
  },
  _speler: (): Speler => speler,
  /** For features that play sounds of their own on the master. */
  _debug: (): { ctx: AudioContext | null; master: GainNode | null; motor: EngineVoice | null } => ({
    ctx: mixer?.ctx ?? null,
    master: mixer?.master ?? null,
    motor: raceMotor(),
  }),
};

const KNOPPEN = 'button, [role="tab"], .btn, .m-knop, .pk, .g-item, .g-tab, .circ-kaart';

const knopVan = (doel: EventTarget | null): Element | null =>
  doel instanceof Element ? doel.closest(KNOPPEN) : null;

/** Everything one can press sounds by itself. */
function hoorKnoppen(): void {
  let onder: Element | null = null;
  document.addEventListener('pointerover', (e) => {
    const knop = knopVan(e.target);
    // A finger doesn't hover: its press sounds by itself.
    if (!knop || knop === onder || e.pointerType === 'touch' || knop.matches(':disabled')) return;
    onder = knop;
    geluid.ui('hover');
  });
  document.addEventListener('pointerout', (e) => {
    if (onder && !(e.relatedTarget instanceof Node && onder.contains(e.relatedTarget)))
      onder = null;
  });
  document.addEventListener(
    'click',
    (e) => {
      const knop = knopVan(e.target);
      if (knop) geluid.ui(knop.matches('[role="tab"], .g-tab') ? 'tab' : 'klik');
    },
    true,
  );
}

/** Waits for the first touch or key, and keeps the music with the screen that shows. */
export function startGeluid(gewenstSlot: () => string | null | undefined): void {
  const wek = (): void => void bewaak('geluid', init, fouten);
  for (const soort of ['pointerdown', 'keydown', 'touchstart'] as const)
    window.addEventListener(soort, wek, { capture: true, passive: true });
  setInterval(() => {
    if (mixer?.ctx.state !== 'running') return;
    const slot = gewenstSlot();
    if (slot !== undefined) bewaak('muziek', () => speelSlot(slot), fouten);
  }, KIJK_ELKE);
  document.addEventListener('visibilitychange', volgStilte);
  hoorKnoppen();
}
