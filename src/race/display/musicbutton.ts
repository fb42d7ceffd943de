import { pagina } from '../../core/page';
import { __t } from '../../core/text';
import { volgendNummer } from '../../sound/musicchoice';
import { inRace } from '../controls/pause';
import { inZone } from '../controls/touchzones';
import { state } from '../model/state';
import { toonTouch } from '../setup/settings';
import { KLEUR, opMidden, panel, passend, schrijf, vet } from './look';
import { displaySchaal, rijKnop } from './places';
import { type Beeld, eens } from './view';

/** Next to the camera. */
const plek = (w: number) => rijKnop(w, 2);

const knop = eens(({ ctx, w, touch }) => {
  const z = plek(w);
  const naam = touch ? __t('muziek') : 'N';
  return { z, naam, px: passend(ctx, naam, vet, z.w - 5, 10, 7) };
});

/** Steps to the next race music. */
export function drawMuziekKnop(b: Beeld): void {
  const { ctx } = b;
  const { z, naam, px } = knop(b);
  panel(ctx, z.x, z.y, z.w, z.h);
  schrijf(ctx, '♪', z.x + z.w / 2, opMidden(z.y + 0.36 * z.h, 24), vet(24), KLEUR.wit, 'center');
  schrijf(ctx, naam, z.x + z.w / 2, z.y + 0.87 * z.h, vet(px), KLEUR.as, 'center');
}

/** A press on the button; true when it was one. */
export function tikMuziekKnop(e: PointerEvent): boolean {
  const hud = pagina?.hud;
  if (!hud || e.target !== hud || !inRace(state) || state.pauze) return false;
  const { left, top, width, height } = hud.getBoundingClientRect();
  const s = displaySchaal(width, height, toonTouch());
  if (!inZone(plek(width / s), (e.clientX - left) / s, (e.clientY - top) / s)) return false;
  volgendNummer();
  return true;
}
