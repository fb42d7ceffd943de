import { bewaak } from '../core/guard';
import { hex2rgb3, smooth01 } from '../core/math';
import type { MeshInstance } from '../core/mesh';
import { fbm } from '../core/noise';
import { kwaliteit } from '../core/quality';
import { maakNoorderlicht, maakSneeuwval } from '../track/ice';
import type { Bioom } from '../track/types';
import type { Wereld } from './base/types';
import { ijsDetail } from './nature/iceland';
import { ijsHuis, ijsKristal, lavaRots, sneeuwDen } from './nature/iceprops';
import { zetPalm } from './nature/palms';
import { den, denVer, duingras, loofboom, loofboomVer, struik } from './nature/trees';
import { chalet, kasteel, vuurtoren } from './town/buildings';
import { bouwSkyline } from './town/skyline';
import { rotsblok, zeilboot } from './trackside/props';

const bos = (x: number, z: number) => smooth01(0.38, 0.62, fbm(x / 130, z / 130, 101, 3));
const duinveld = (x: number, z: number) => fbm(x / 70, z / 70, 51, 3);

/** What grows and stands in each landscape. The order of the requests is part of the world. */
const STROOI: Record<Bioom, (w: Wereld) => void> = {
  bos(w) {
    const { strooi, zet, bouwOp, path } = w;
    zetDen(w, strooi(path.soort === 'gp' ? 2600 : 1500, 17, 520, bos, { schaal: [0.8, 1.6] }));
    const licht = (x: number, z: number) => 1 - bos(x, z) * 0.7;
    zetLoofboom(w, strooi(450, 17, 380, licht));
    zet(struik(), strooi(300, 15.5, 120));
    zet(rotsblok(), strooi(60, 18, 300, null, { schaal: [0.6, 1.6] }));
    bouwOp(kasteel(), strooi(1, 230, 420, null, { vast: true, schaal: [1.4, 1.4] }));
  },

  kust(w) {
    const { strooi, zet } = w;
    zetPalm(zet, strooi(160, 16.5, 260, null, { schaal: [0.9, 1.4] }));
    zetPalm(zet, strooi(60, 16, 400, null, { strand: true, schaal: [0.9, 1.3] }));
    zet(struik(), strooi(260, 15.5, 200));
    zetLoofboom(w, strooi(260, 20, 520, bos, { schaal: [0.7, 1.2] }), '#5b7f34');
    zet(rotsblok(), strooi(120, 16, 450, null, { strand: true, schaal: [0.8, 2.4] }));
    zetVuurtoren(w);
    zetBoten(w);
  },

  duin(w) {
    const { strooi, zet } = w;
    const gras = (x: number, z: number) => 0.25 + 0.75 * smooth01(0.45, 0.7, duinveld(x, z));
    zet(duingras(), strooi(2400, 15.5, 360, gras, { schaal: [0.8, 1.8] }));
    zetDen(
      w,
      strooi(260, 20, 480, (x, z) => smooth01(0.55, 0.7, duinveld(x, z)), { schaal: [0.7, 1.2] }),
      '#2f5d34',
    );
    zet(
      struik(),
      strooi(220, 15.5, 260, (x, z) => smooth01(0.5, 0.65, duinveld(x, z))),
    );
    zet(rotsblok(), strooi(40, 18, 300, null, { schaal: [0.5, 1.1] }));
  },

  berg(w) {
    const { strooi, zet, bouwOp, L } = w;
    // The woods thin out toward the tree line.
    zetDen(
      w,
      strooi(1700, 17, 560, (x, z, h) => bos(x, z) * (h.y < L.minY + 85 ? 1 : 0.3) + 0.15, {
        schaal: [0.8, 1.7],
      }),
      '#2a5a36',
    );
    zet(rotsblok(), strooi(260, 16.5, 500, null, { schaal: [0.8, 3.2] }));
    bouwOp(chalet(), strooi(5, 35, 260, null, { vast: true, schaal: [1, 1.2] }));
    zet(struik(), strooi(160, 15.5, 120));
  },

  ijs(w) {
    const { strooi, zet, bouwOp, groep, L } = w;
    zet(
      sneeuwDen(),
      strooi(700, 18, 520, (x, z) => bos(x, z) * 0.8 + 0.05, { schaal: [0.7, 1.5] }),
    );
    zet(
      lavaRots(),
      strooi(420, 16.5, 520, (x, z) => 0.3 + smooth01(0.55, 0.7, fbm(x / 60, z / 60, 81, 3)), {
        schaal: [0.6, 2.6],
      }),
    );
    const kristal = strooi(70, 22, 380, null, { schaal: [0.8, 2.2] });
    bouwOp(ijsHuis(), strooi(6, 40, 260, null, { vast: true, schaal: [1, 1.2] }));
    bouwOp(ijsKristal(), kristal);
    bewaak('northern lights and snow', () => {
      maakNoorderlicht(groep, L);
      if (kwaliteit() !== 'laag') maakSneeuwval(groep);
    });
    bewaak('details of the ice', () => ijsDetail(w));
  },

  stad(w) {
    const { strooi } = w;
    zetLoofboom(w, strooi(220, 18, 160, null, { schaal: [0.7, 1.1] }), '#2f5a2c');
    bouwSkyline(w);
  },

  // The world routes bring their own decor.
  boer() {},
  mexico() {},
};

export const strooiBioom = (w: Wereld): void => STROOI[w.bioom](w);

const zetDen = ({ zet }: Wereld, lijst: MeshInstance[], kleur = '#2e6b3a'): void =>
  zet(den(hex2rgb3(kleur)), lijst, undefined, denVer(hex2rgb3(kleur)));

const zetLoofboom = ({ zet }: Wereld, lijst: MeshInstance[], kleur = '#4f8f2f'): void =>
  zet(loofboom(hex2rgb3(kleur)), lijst, undefined, loofboomVer(hex2rgb3(kleur)));

/** A lighthouse on the dry spot that lies farthest toward the sea. */
function zetVuurtoren({ L, r, vloer, bouwOp }: Wereld): void {
  let plek: MeshInstance | null = null;
  let verst = -Infinity;
  for (let k = 0; k < 400; k++) {
    const a = r() * 2 * Math.PI;
    const ver = 120 + r() * 320;
    const x = L.cx + Math.cos(a) * ver;
    const z = L.cz + Math.sin(a) * ver;
    const h = L.hoogte(x, z);
    if (h.d < 70 || h.y < (L.zeeNiveau ?? 0) + 2) continue;
    const t = (x - L.cx) * L.zeeRichting[0] + (z - L.cz) * L.zeeRichting[2];
    if (t <= verst) continue;
    verst = t;
    plek = { x, y: vloer(x, z), z, scale: 1.3 };
  }
  if (plek) bouwOp(vuurtoren(), [plek]);
}

function zetBoten({ L, r, zet }: Wereld): void {
  const lijst: MeshInstance[] = [];
  for (let k = 0; k < 9; k++) {
    const a = 0.6 + r() * 1.2 - 0.6;
    const ver = 500 + r() * 700;
    const plek = { x: L.cx + Math.cos(a) * ver, z: L.cz + Math.sin(a) * ver };
    lijst.push({ ...plek, y: L.zeeNiveau ?? 0, scale: 1 + r(), rot: r() * 6 });
  }
  zet(zeilboot(), lijst);
}
