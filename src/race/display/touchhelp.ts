import { __t } from '../../core/text';
import { breedte, opMidden, roundRect, schrijf, vet } from './look';
import { startKaart } from './places';
import { type Beeld, eens } from './view';

const HOOG = 26;
const PX = 13;

interface Pil {
  tekst: string;
  kleur: string;
  x: number;
  y: number;
  breed: number;
}

const opzet = eens(({ ctx, w, h, zones }) => {
  const { rem, boost, stick, gas, links, rechts } = zones;
  const kaart = startKaart(w, h, true);
  const pillen: Pil[] = [];
  /** `anker` is the share of the pill that lies left of x. */
  const zet = (tekst: string, kleur: string, x: number, y: number, anker: number) => {
    const breed = Math.ceil(breedte(ctx, tekst, vet(PX))) + 20;
    let links = Math.max(8, x - anker * breed);
    // Beside the card there is room up to its edge.
    if (y - HOOG / 2 < kaart.y + kaart.h + 4 && links < kaart.x)
      links = Math.max(8, Math.min(links, kaart.x - breed - 6));
    pillen.push({ tekst, kleur, x: links, y, breed });
  };
  const AMBER = '#ffb347';
  const GRIJS = '#e5e7eb';
  if (stick) {
    zet(__t('◀ sleep = sturen ▶'), AMBER, stick.bx, stick.by - stick.R - 18, 0.5);
    zet(__t('houd vast = remmen'), GRIJS, rem.x + rem.w, rem.y - 18, 1);
  } else if (links && rechts && gas) {
    zet(__t('sturen'), AMBER, (links.x + rechts.x + rechts.w) / 2, links.y - 18, 0.5);
    zet(__t('houd vast = gas / rem'), GRIJS, gas.x - 8, rem.y - 18, 1);
  }
  zet(__t('BOOST · laadt op'), '#7dd3fc', boost.x - 10, boost.y + boost.h / 2, 1);
  return pillen;
});

/** Says beside each touch control what it does, while the start card waits. */
export function tekenTouchUitleg(b: Beeld): void {
  const { ctx } = b;
  for (const { tekst, kleur, x, y, breed } of opzet(b)) {
    roundRect(ctx, x, y - HOOG / 2, breed, HOOG, HOOG / 2);
    ctx.fillStyle = kleur;
    ctx.fill();
    schrijf(ctx, tekst, x + breed / 2, opMidden(y, PX), vet(PX), '#18090a', 'center');
  }
}
