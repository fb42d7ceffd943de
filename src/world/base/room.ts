import type { MeshInstance } from '../../core/mesh';
import { grondvlak, type Zet } from './scatter';
import type { Vloer } from './surface';

/** A round piece of ground that something takes. */
export interface Bezet {
  x: number;
  z: number;
  r: number;
}

/**
 * Two placers that share the ground: what is built keeps its room, and what grows is placed at
 * `klaar`, when everything that is built is known.
 */
export function verdeelGrond(
  zet: Zet,
  vloer: Vloer,
  bezet: Bezet[],
): { zet: Zet; bouwOp: Zet; klaar: () => void } {
  const wachtend: Parameters<Zet>[] = [];
  const vrij = ({ x, z }: MeshInstance, r = 0): boolean =>
    !bezet.some((b) => Math.abs(b.x - x) < b.r + r && Math.hypot(b.x - x, b.z - z) < b.r + r);
  return {
    zet: (...vraag) => wachtend.push(vraag),
    bouwOp(m, lijst, mat) {
      const [, ...hoeken] = grondvlak(m);
      let diep = 0;
      for (let k = 1; k < m.p.length; k += 3) diep = Math.max(diep, -m.p[k]);
      const straal = Math.max(...hoeken.map(([x, z]) => Math.hypot(x, z)));
      const plekken: MeshInstance[] = [];
      for (const k of lijst) {
        const schaal = k.scale || 1;
        if (!vrij(k, straal * schaal * 0.7)) continue;
        const c = Math.cos(k.rot ?? 0) * schaal;
        const d = Math.sin(k.rot ?? 0) * schaal;
        const hoogten = hoeken.map(([x, z]) => vloer(k.x + x * c + z * d, k.z - x * d + z * c));
        // On a slope it stands a little into the hill; what lies under its floor reaches the rest.
        const laag = Math.min(...hoogten);
        const verschil = Math.min(Math.max(...hoogten) - laag, diep * schaal);
        const y = laag + 0.6 * verschil - 0.1;
        plekken.push({ ...k, y });
        bezet.push({ x: k.x, z: k.z, r: straal * schaal + 1 });
      }
      zet(m, plekken, mat);
    },
    klaar() {
      for (const [m, lijst, mat, ver] of wachtend) {
        const staat = lijst.filter((k) => vrij(k));
        zet(m, staat, mat, ver);
      }
      wachtend.length = 0;
    },
  };
}
