import { pagina } from '../../core/page';
import { displaySchaal, pauzeKnop, rijKnop, startKnop } from '../display/places';
import { toonTouch } from '../setup/settings';
import type { Zone } from './touchzones';

/**
 * A button's place in page pixels, as pointers meet it, on a page of w by h; absent sizes are those
 * of the race display now.
 */
const opPagina =
  (maak: (w: number, h: number, touch: boolean) => Zone) =>
  (w = pagina?.hud.clientWidth ?? 0, h = pagina?.hud.clientHeight ?? 0): Zone => {
    const touch = toonTouch();
    const s = displaySchaal(w, h, touch);
    const z = maak(w / s, h / s, touch);
    return { ...z, x: z.x * s, y: z.y * s, w: z.w * s, h: z.h * s };
  };

export const pauzeKnopZone = opPagina(pauzeKnop);
export const camButtonZone = opPagina((w) => rijKnop(w, 1));
/** Only there while the start card waits. */
export const startKnopZone = opPagina(startKnop);
