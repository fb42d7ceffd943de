/** What both films after a race share: their own loop of pictures, their keys and their overlay. */

import { reportFault } from '../core/base/guard';
import type { Vec3 } from '../core/base/math';
import { page } from '../core/base/page';
import type { Engine } from '../core/picture/engine';
import { fitCanvases } from '../core/picture/fit';
import { loopState } from '../race/loop';
import { state } from '../race/model/state';
import type { RaceState } from '../race/model/types';
import { mustFind } from '../ui/base/dom';

export interface EndingPlan {
  /** one picture: time since the last one (s); false ends the film */
  frame: (dt: number) => boolean;
  overlay: HTMLElement;
  /** key codes and what each is for */
  keys: Readonly<Record<string, string>>;
  /** puts everything back */
  over: () => void;
}

const FADE = 450;

/** On a page narrower than this the picture shows as much to both sides, and more above and below. */
const NARROW = 1.3;
const WIDEST = 82;
const RAD = Math.PI / 180;

/** Sets the game's camera. */
export function aim({ camera }: Engine, eye: Vec3, target: Vec3, angle: number): void {
  const wider = Math.max(1, NARROW / camera.aspect);
  const fov = Math.min(WIDEST, (2 * Math.atan(Math.tan((angle * RAD) / 2) * wider)) / RAD);
  if (camera.near !== 0.3 || Math.abs(camera.fov - fov) > 0.05) {
    camera.near = 0.3;
    camera.fov = fov;
    camera.updateProjectionMatrix();
  }
  camera.up.set(0, 1, 0);
  camera.position.set(...eye);
  camera.lookAt(...target);
}

/** The race draws its last picture, and leaves the stage to a film. */
export async function takeOver(): Promise<void> {
  loopState.gen++;
  await new Promise((go) => setTimeout(go));
}

/** Plays until its time is up, or a key or a button (`data-einde`) ends it; tells what did. */
export function playEnding(race: RaceState, plan: EndingPlan): Promise<string> {
  const { overlay, keys } = plan;
  mustFind('stage').append(overlay);
  return new Promise((done) => {
    let running = true;
    let last = performance.now();
    const end = (how: string): void => {
      if (!running) return;
      running = false;
      overlay.classList.add('weg');
      setTimeout(() => {
        overlay.remove();
        // A key pressed just too late still means the film, not a button of the result behind it.
        document.removeEventListener('keydown', onKey, true);
      }, FADE);
      plan.over();
      // Another race has begun meanwhile: nobody waits for this one's result.
      if (state === race) done(how);
    };
    const onKey = (e: KeyboardEvent): void => {
      const how = keys[e.code];
      if (!how) return;
      e.preventDefault();
      e.stopImmediatePropagation();
      if (!e.repeat) end(how);
    };
    document.addEventListener('keydown', onKey, true);
    overlay.addEventListener('click', (e) => {
      const how = e.target instanceof Element && e.target.closest<HTMLElement>('[data-einde]');
      if (how) end(how.dataset.einde ?? '');
    });
    const frame = (now: number): void => {
      if (!running) return;
      const dt = Math.min(0.05, Math.max(0, (now - last) / 1000));
      last = now;
      try {
        fitCanvases();
        page?.hctx.clearRect(0, 0, page.hud.width, page.hud.height);
        if (state !== race || !plan.frame(dt)) end('');
      } catch (fault) {
        reportFault('finishfilm', fault);
        end('');
      }
      if (running) requestAnimationFrame(frame);
    };
    requestAnimationFrame(frame);
  });
}
