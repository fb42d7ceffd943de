import * as THREE from 'three';
import { straal } from '../../core/canvas';
import { rng } from '../../core/noise';
import { asCilinder } from '../base/lathe';
import { velgTextuur, type WheelOptions } from './rimstyles';

export type SchijfSoort = 'glad' | 'geboord' | 'gesleufd' | 'keramisch';

const TINT: Record<SchijfSoort, { licht: string; donker: string; hoed: string }> = {
  glad: { licht: '#a9adb3', donker: '#8c9097', hoed: '#5b5f66' },
  geboord: { licht: '#a9adb3', donker: '#8c9097', hoed: '#5b5f66' },
  gesleufd: { licht: '#a9adb3', donker: '#8c9097', hoed: '#5b5f66' },
  keramisch: { licht: '#3a3b3e', donker: '#2a2b2e', hoed: '#c8a24a' },
};

/** Where the calliper sits: from forward toward the top of the disc (rad). */
const KLAUW_HOEK = 0.62 * Math.PI;
const KLAUW_BOOG = 0.62;
const KLAUW_DIK = 0.07;

export interface Rem {
  groep: THREE.Group;
  /** its emissive intensity makes the disc glow */
  schijfMat: THREE.MeshStandardMaterial;
}

/** Disc and calliper behind the spokes; they steer with the wheel but don't turn. */
export function maakRem(
  o: WheelOptions,
  kant: number,
  soort: SchijfSoort,
  klauwKleur: string,
): Rem {
  const r = o.rimR - 0.045;
  const keramisch = soort === 'keramisch';
  const schijfMat = new THREE.MeshStandardMaterial({
    map: remschijfTextuur(soort),
    roughness: keramisch ? 0.6 : 0.38,
    metalness: keramisch ? 0.3 : 0.85,
    envMap: o.env,
    emissive: '#ff3000',
    emissiveMap: gloedRing(),
    emissiveIntensity: 0,
    side: THREE.DoubleSide,
  });
  const groep = new THREE.Group();
  const seg = o.grof ? 24 : 64;
  const vlak = new THREE.Mesh(new THREE.CircleGeometry(r, seg), schijfMat);
  vlak.rotation.y = (kant * Math.PI) / 2;
  vlak.position.x = kant * 0.016;
  groep.add(vlak, new THREE.Mesh(asCilinder(r, r, 0.032, seg, true), schijfMat));

  const lak = new THREE.MeshPhysicalMaterial({
    color: klauwKleur,
    roughness: 0.3,
    metalness: 0.15,
    clearcoat: 1,
    clearcoatRoughness: 0.08,
    envMap: o.env,
  });
  const klauw = new THREE.Mesh(klauwVorm(r, o.grof), lak);
  klauw.position.x = kant * 0.004;
  groep.add(klauw);
  // Behind the spokes of a passing car nobody reads it.
  if (o.grof) return { groep, schijfMat };

  const label = new THREE.Mesh(
    new THREE.PlaneGeometry(0.085, 0.022),
    new THREE.MeshBasicMaterial({
      map: klauwLabel('VALD', klauwKleur),
      transparent: true,
      depthWrite: false,
    }),
  );
  const rl = r - 0.022;
  label.position.set(kant * 0.052, rl * Math.sin(KLAUW_HOEK), rl * Math.cos(KLAUW_HOEK));
  // Facing outward, the text along the arc.
  label.rotation.set(0, (kant * Math.PI) / 2, 0);
  label.rotateZ(kant * (KLAUW_HOEK - Math.PI / 2));
  groep.add(label);
  return { groep, schijfMat };
}

/** A piece of a ring around the disc's edge. */
function klauwVorm(r: number, grof: boolean): THREE.BufferGeometry {
  const begin = KLAUW_HOEK - KLAUW_BOOG / 2;
  const eind = begin + KLAUW_BOOG;
  const vorm = new THREE.Shape();
  vorm.absarc(0, 0, r + 0.016, begin, eind, false);
  vorm.absarc(0, 0, r - 0.06, eind, begin, true);
  vorm.closePath();
  const geo = new THREE.ExtrudeGeometry(vorm, {
    depth: KLAUW_DIK,
    bevelThickness: 0.012,
    bevelSize: 0.01,
    bevelSegments: grof ? 1 : 3,
    curveSegments: grof ? 5 : 18,
  });
  // The drawing's x axis is forward, its y axis up; the thickness runs along the axle.
  geo.translate(0, 0, -KLAUW_DIK / 2).rotateY(-Math.PI / 2);
  return geo;
}

/** A disc glows where the pads press, not in its middle. */
const gloedRing = (): THREE.Texture =>
  velgTextuur('schijf gloed', 128, 128, (ctx) =>
    straal(ctx, 128, 0, [
      [0.44, '#000'],
      [0.52, '#5a5a5a'],
      [0.75, '#a0a0a0'],
      [1, '#6a6a6a'],
    ]),
  );

function remschijfTextuur(soort: SchijfSoort): THREE.Texture {
  return velgTextuur(`schijf ${soort}`, 512, 512, (ctx) => {
    const { licht, donker, hoed } = TINT[soort];
    const los = rng(31);
    const rond = (r: number, a: number): [number, number] => [
      256 + r * Math.cos(a),
      256 + r * Math.sin(a),
    ];
    const stip = (r: number, kleur: string, x = 256, y = 256) => {
      ctx.fillStyle = kleur;
      ctx.beginPath();
      ctx.arc(x, y, r, 0, 2 * Math.PI);
      ctx.fill();
    };
    const g = ctx.createRadialGradient(256, 256, 60, 256, 256, 256);
    g.addColorStop(0, donker);
    g.addColorStop(0.6, licht);
    g.addColorStop(1, donker);
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 512, 512);
    for (let r = 130; r <= 247; r += 3) {
      const tint = los() < 0.5 ? 0 : 255;
      ctx.strokeStyle = `rgba(${tint},${tint},${tint},${0.03 + 0.05 * los()})`;
      ctx.lineWidth = 1 + 1.5 * los();
      ctx.beginPath();
      ctx.arc(256, 256, r, 0, 2 * Math.PI);
      ctx.stroke();
    }
    if (soort === 'keramisch') {
      for (let i = 0; i < 1600; i++) {
        const [x, y] = rond(130 + 120 * los(), 2 * Math.PI * los());
        ctx.fillStyle = los() < 0.5 ? 'rgba(90,92,96,0.5)' : 'rgba(20,20,22,0.5)';
        ctx.fillRect(x, y, 2, 2);
      }
    }
    if (soort === 'geboord' || soort === 'keramisch') {
      for (let i = 0; i < 36; i++) {
        for (let k = 0; k < 3; k++) {
          stip(6, '#121315', ...rond(155 + 32 * k, (i / 36) * 2 * Math.PI + 0.06 * k));
        }
      }
    }
    if (soort === 'gesleufd') {
      ctx.strokeStyle = '#1a1b1e';
      ctx.lineWidth = 5;
      ctx.lineCap = 'round';
      for (let s = 0; s < 24; s++) {
        const b = (s / 24) * 2 * Math.PI;
        ctx.beginPath();
        ctx.moveTo(...rond(150, b));
        ctx.quadraticCurveTo(...rond(200, b + 0.12), ...rond(238, b + 0.3));
        ctx.stroke();
      }
    }
    stip(118, hoed);
    stip(50, 'rgba(0,0,0,0.45)');
  });
}

/** Above this brightness a calliper gets dark letters. */
const HELDER = 0.55;

function klauwLabel(tekst: string, kleur: string): THREE.Texture {
  return velgTextuur(`klauw ${tekst} ${kleur}`, 256, 64, (ctx) => {
    const { r, g, b } = new THREE.Color(kleur);
    ctx.fillStyle = 0.3 * r + 0.59 * g + 0.11 * b > HELDER ? '#111' : '#fff';
    ctx.font = 'italic 900 44px "Plus Jakarta Sans", Arial, sans-serif';
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillText(tekst, 128, 34);
  });
}
