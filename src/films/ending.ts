/** What both films after a race share: their keys, their overlay and their camera. */
import { type Act, end, play } from '../core/acts';
import type { Vec3 } from '../core/base/math';
import { page } from '../core/base/page';
import type { Engine } from '../core/picture/engine';
import { keepFitted } from '../core/picture/fit';
import { state } from '../race/model/state';
import type { RaceState } from '../race/model/types';

export interface EndingPlan extends Pick<Act, 'name' | 'borrow'> {
  /** one picture: time since the last one (s); false ends the film */
  draw: (dt: number) => boolean;
  overlay: HTMLElement;
  /** key codes and how each ends it */
  keys: Readonly<Record<string, string>>;
}

/** A film goes on by no more than this in one picture (s). */
const LONGEST_FRAME = 0.05;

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

/** An act after a race: also a press on one of its buttons (`data-einde`) ends it. */
export function endingAct(
  race: RaceState,
  { draw, overlay, keys, ...rest }: EndingPlan,
): Promise<string> {
  const act: Act = {
    ...rest,
    overlay,
    keys: Object.fromEntries(
      Object.entries(keys).map(([code, how]) => [code, () => end(act, how)]),
    ),
    draw: (dt) => {
      // Another race has begun meanwhile.
      if (state !== race) return false;
      keepFitted();
      page?.hctx.clearRect(0, 0, page.hud.width, page.hud.height);
      return draw(Math.min(LONGEST_FRAME, dt));
    },
  };
  overlay.addEventListener('click', (e) => {
    const button = e.target instanceof Element && e.target.closest<HTMLElement>('[data-einde]');
    if (button) end(act, button.dataset.einde);
  });
  return play(act);
}
