import { __t } from '../../core/text';
import type { Zone } from '../controls/touchzones';
import { KLEUR, opMidden, panel, passend, schrijf, vet } from './look';
import { type Beeld, eens } from './view';

const caption = eens(({ touch }) => (touch ? __t('muziek') : 'N'));
const size = eens((b) => passend(b.ctx, caption(b), vet, 39, 10, 7));

/** Steps to the next race music. */
export function drawMuziekKnop(b: Beeld, z: Zone): void {
  const { ctx } = b;
  panel(ctx, z.x, z.y, z.w, z.h);
  schrijf(ctx, '♪', z.x + z.w / 2, opMidden(z.y + 0.36 * z.h, 24), vet(24), KLEUR.wit, 'center');
  schrijf(ctx, caption(b), z.x + z.w / 2, z.y + 0.87 * z.h, vet(size(b)), KLEUR.as, 'center');
}
