/**
 * A phone may take the graphics memory away while something else has the screen. The race pauses
 * then, and when the memory is back everything that was drawn on the card itself is drawn again.
 */
import { reportFault } from '../core/base/guard';
import { PartList } from '../core/base/parts';
import { freeLostMaps, rebakeMaps, renderersOn } from '../core/picture/bakedmaps';
import { cardLost, engine } from '../core/picture/engine';
import { freeTree } from '../core/shapes/release';
import { roadside } from '../track/sky/rain';
import { freeLive } from '../world/screens/livetv';
import { pauseRace } from './controls/pause';
import { state } from './model/state';
import { autoReflectie, freeReflection, mirrorPlace } from './view/reflections';
import { freeRoadside, takeRoadside } from './view/wetroadside';

declare global {
  interface Window {
    /** for tests on real devices: losses and recoveries of this visit, maps drawn in the last one */
    __gkCtxLost?: number;
    __gkHersteld?: number;
    __gkHerstelAantal?: number;
    /** leaves the recovery out */
    __gkGeenHerstel?: boolean;
  }
}

/** So long the card may take to come back while somebody looks (ms). */
const PATIENCE = 5000;

/** The card stays away (true), or has come back after all. */
export const CARD_GONE = new PartList<boolean>();

/** The canvases of the page that have lost their card. */
const dark = new Set<EventTarget>();
let told = false;
let timer: ReturnType<typeof setTimeout> | undefined;

/** A phone gives the card back only once the page shows again: until then it isn't gone. */
function watchCard(): void {
  clearTimeout(timer);
  const missing = [...dark].some((canvas) => canvas instanceof Node && canvas.isConnected);
  const tell = (): void => {
    told = missing;
    CARD_GONE.run(told);
  };
  if (told && !missing) tell();
  if (!told && missing && !document.hidden) timer = setTimeout(tell, PATIENCE);
}

/** Whether a race can be drawn now; waits for a card that may still come back. */
export async function cardReady(): Promise<boolean> {
  while (cardLost() && !told) await new Promise((go) => setTimeout(go, 200));
  return !cardLost();
}

function lost({ target }: Event): void {
  if (target) dark.add(target);
  watchCard();
  window.__gkCtxLost = (window.__gkCtxLost ?? 0) + 1;
  pauseRace();
  // Let go of now; the card that comes back doesn't know what the next race would give back.
  if (engine?.renderer.domElement === target) {
    const { scene, casters, sun, renderer } = engine;
    freeTree(scene);
    casters.free();
    sun.shadow.map?.dispose();
    sun.shadow.map = null;
    freeLostMaps(renderer);
    freeReflection();
    freeRoadside();
    freeLive();
  }
}

async function recover(canvas: EventTarget | null): Promise<void> {
  if (window.__gkGeenHerstel) return;
  const renderers = renderersOn(canvas);
  const ofRace = engine?.renderer.domElement === canvas ? engine : null;
  if (ofRace) renderers.add(ofRace.renderer);
  if (renderers.size === 0) return;
  let count = 0;
  for (const renderer of renderers) {
    count += rebakeMaps(renderer);
    renderer.shadowMap.needsUpdate = true;
  }
  if (ofRace && state?.theme.regen && roadside.uRoadside.value) {
    await takeRoadside(state, ofRace).catch((fault) => reportFault('herstel berm', fault));
  }
  const eye = mirrorPlace();
  if (ofRace && state && eye) {
    count++;
    await autoReflectie(state, ofRace, undefined, eye).catch((fault) =>
      reportFault('herstel reflectie', fault),
    );
  }
  window.__gkHersteld = (window.__gkHersteld ?? 0) + 1;
  window.__gkHerstelAantal = count;
}

/** Listens for every canvas of the page. */
export function startRecovery(): void {
  document.addEventListener('webglcontextlost', lost, true);
  // The renderer hears it after the document, and must come back first.
  document.addEventListener(
    'webglcontextrestored',
    ({ target }) => {
      if (target) dark.delete(target);
      watchCard();
      setTimeout(() => void recover(target), 0);
    },
    true,
  );
  document.addEventListener('visibilitychange', watchCard);
}
