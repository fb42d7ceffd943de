import * as THREE from 'three';
import { smooth01, V3, type Vec3 } from '../../core/math';
import { leegMesh, type MeshData, type MeshInstance } from '../../core/mesh';
import { fbm } from '../../core/noise';
import { kwaliteit } from '../../core/quality';
import { KERB_W, ROAD_HALF } from '../../track/circuits';
import { driehoek } from '../base/shapes';
import { maakStoom, stoomTextuur } from '../base/steam';
import type { Wereld } from '../base/types';
import { basaltZuilen, ijsKerkje, sneeuwDen, sneeuwGras, sneeuwPaal } from './iceprops';

const RAND = ROAD_HALF + KERB_W;
/** Every so many samples a snow pole on both sides, this far out (m). */
const PAAL_ELKE = 6;
const PAAL_AF = RAND + 4.9;
/** The wall that the snow plough left: offsets from the road (m) and shares of its height. */
const WAL_AF = [12.4, 13.4, 14.8, 17] as const;
const WAL_HOOG = [0, 0.75, 1, 0] as const;

/** Snow poles, plough walls, basalt, grass, a church, hot springs and the geyser. */
export function ijsDetail(w: Wereld): void {
  const { groep, strooi, zet, bouwOp, r, vloer } = w;
  sneeuwPalen(w);
  sneeuwWallen(w);
  const zuilen = strooi(
    46,
    22,
    420,
    (x, z) => 0.2 + smooth01(0.5, 0.68, fbm(x / 60, z / 60, 81, 3)),
    { schaal: [0.8, 2.2] },
  );
  zet(
    sneeuwGras(),
    strooi(
      2200,
      15.5,
      160,
      (x, z) => 0.3 + 0.7 * smooth01(0.4, 0.65, fbm(x / 40, z / 40, 411, 3)),
      {
        schaal: [0.7, 1.6],
      },
    ),
  );
  zet(
    sneeuwDen(),
    strooi(380, 16.5, 120, (x, z) => smooth01(0.45, 0.62, fbm(x / 90, z / 90, 101, 3)), {
      schaal: [0.6, 1.3],
    }),
  );
  bouwOp(ijsKerkje(), strooi(1, 60, 200, null, { vast: true, schaal: [1.1, 1.1] }));
  bouwOp(basaltZuilen(), zuilen);

  const bronnen = strooi(4, 40, 220, null, { vast: true });
  const textuur = stoomTextuur();
  const water = new THREE.MeshStandardMaterial({
    color: '#38c6d4',
    roughness: 0.05,
    metalness: 0.1,
    emissive: '#0a4c58',
    emissiveIntensity: 0.6,
  });
  const korst = new THREE.MeshStandardMaterial({ color: '#d9d2bf', roughness: 0.8 });
  const laag = kwaliteit() === 'laag';
  bronnen.forEach((b, nr) => {
    const straal = 3 + 3 * r();
    w.bezet.push({ x: b.x, z: b.z, r: straal + 2.5 });
    // The pool lies level: on a slope its rim is a bank that reaches down to the snow.
    let y = b.y;
    for (let k = 0; k < 8; k++) {
      const a = (k / 8) * 2 * Math.PI;
      y = Math.max(y, vloer(b.x + Math.cos(a) * straal, b.z + Math.sin(a) * straal));
    }
    const bad = new THREE.Mesh(new THREE.CircleGeometry(straal, 28).rotateX(-Math.PI / 2), water);
    bad.position.set(b.x, y + 0.12, b.z);
    const rand = new THREE.Mesh(
      new THREE.LatheGeometry(
        [
          new THREE.Vector2(straal + 3.4, -3),
          new THREE.Vector2(straal + 0.9, 0.05),
          new THREE.Vector2(straal + 0.3, 0.24),
          new THREE.Vector2(straal - 0.1, 0.08),
        ],
        28,
      ),
      korst,
    );
    rand.position.set(b.x, y, b.z);
    rand.receiveShadow = true;
    groep.add(bad, rand);
    maakStoom(groep, b.x, y, b.z, laag ? 6 : 12, false, textuur);
    if (nr > 0) return;
    const kegel = new THREE.Mesh(
      new THREE.LatheGeometry(
        [
          new THREE.Vector2(2.4, -0.6),
          new THREE.Vector2(1.1, 0.9),
          new THREE.Vector2(0.7, 1.3),
          new THREE.Vector2(0.5, 0.9),
        ],
        16,
      ),
      korst,
    );
    kegel.position.set(b.x, y + 0.1, b.z);
    kegel.castShadow = true;
    groep.add(kegel);
    maakStoom(groep, b.x, y + 1.2, b.z, laag ? 10 : 22, true, textuur);
  });
}

function sneeuwPalen({ path, L, vloer, zet }: Wereld): void {
  const lijst: MeshInstance[] = [];
  for (let i = 0; i < path.samples.length; i += PAAL_ELKE) {
    const s = path.samples[i];
    for (const kant of [-1, 1]) {
      const x = s.x + s.right[0] * kant * PAAL_AF;
      const z = s.z + s.right[2] * kant * PAAL_AF;
      if (L.idx(x, z, 30).d < RAND + 4) continue;
      lijst.push({ x, y: vloer(x, z), z, rot: -s.heading });
    }
  }
  zet(sneeuwPaal(), lijst);
}

/** Banks of ploughed snow behind the guardrail, missing where another road is near. */
function sneeuwWallen({ engine, groep, path, L, vloer }: Wereld): void {
  const s = path.samples;
  const n = s.length;
  const m: MeshData = leegMesh();
  const KLEUR: readonly Vec3[] = [
    [0.8, 0.86, 0.96],
    [0.95, 0.97, 1],
    [0.97, 0.98, 1],
    [0.88, 0.92, 0.99],
  ];
  for (const kant of [-1, 1]) {
    const profiel = s.map(({ x, z, right }, i): Vec3[] | null => {
      const hoog = 0.6 + 1.3 * fbm(0.05 * i, kant, 401, 2);
      const lijn = WAL_AF.map((af, k): Vec3 => {
        const px = x + right[0] * kant * af;
        const pz = z + right[2] * kant * af;
        return [px, vloer(px, pz) + WAL_HOOG[k] * hoog - (WAL_HOOG[k] ? 0 : 0.12), pz];
      });
      return lijn.some(([px, , pz]) => L.idx(px, pz, 30).d < WAL_AF[0] - 0.5) ? null : lijn;
    });
    for (let i = 0; i < n; i++) {
      const a = profiel[i];
      const b = profiel[(i + 1) % n];
      if (!a || !b) continue;
      for (let k = 0; k < 3; k++) {
        const vlak = V3.norm(V3.cross(V3.sub(b[k], a[k]), V3.sub(a[k + 1], a[k])));
        const om = vlak[1] < 0;
        const nrm: Vec3 = om ? [-vlak[0], -vlak[1], -vlak[2]] : vlak;
        const vier: readonly Vec3[] = om
          ? [a[k], a[k + 1], b[k + 1], b[k]]
          : [a[k], b[k], b[k + 1], a[k + 1]];
        const kl = om
          ? [KLEUR[k], KLEUR[k + 1], KLEUR[k + 1], KLEUR[k]]
          : [KLEUR[k], KLEUR[k], KLEUR[k + 1], KLEUR[k + 1]];
        driehoek(m, [vier[0], vier[1], vier[2]], [nrm, nrm, nrm], [kl[0], kl[1], kl[2]]);
        driehoek(m, [vier[0], vier[2], vier[3]], [nrm, nrm, nrm], [kl[0], kl[2], kl[3]]);
      }
    }
  }
  if (m.i.length === 0) return;
  m.glad = 70;
  const o = engine.mesh(m);
  o.castShadow = false;
  groep.add(o);
}
