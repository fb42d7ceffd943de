import * as THREE from 'three';
import { canvasTex } from '../core/canvas';
import { deelMateriaal } from '../core/release';
import { eigen } from '../core/storage';
import type { CarShape } from './carmesh';

/** Where the plate hangs: height of its middle, its size, and its place without a shape record. */
interface KentekenPlek {
  y: number;
  s: number;
  z: number;
}

/** By car type; one without a row hangs its plate as the GT. */
export const KENTEKEN_PLEK: Record<string, KentekenPlek> = {
  formule: { z: -2.14, y: 0.3, s: 0.8 },
  rally: { z: -2.07, y: 0.55, s: 1 },
  gt: { z: -2.3, y: 0.5, s: 1 },
  hyper: { z: -2.395, y: 0.7, s: 0.9 },
  divez: { z: -2.465, y: 1.12, s: 1 },
  vulcano: { z: -2.31, y: 0.56, s: 1 },
  furia: { z: -2.37, y: 0.68, s: 0.9 },
  retro: { z: -2.23, y: 0.52, s: 0.9 },
  elektra: { z: -2.33, y: 0.55, s: 0.9 },
};

/** Size of the plate (m); the drawing has a pixel for every millimetre. */
const BREED = 0.52;
const HOOG = 0.112;

const platen = new Map<string, THREE.Material>();

/** The material of a plate with this text, one for the life of the page. */
export function kentekenMateriaal(tekst: string): THREE.Material {
  let m = platen.get(tekst);
  if (!m) {
    const map = canvasTex(520, 112, (ctx) => tekenPlaat(ctx, tekst));
    map.anisotropy = 8;
    m = deelMateriaal(
      new THREE.MeshStandardMaterial({
        map,
        roughness: 0.35,
        metalness: 0.1,
        polygonOffset: true,
        polygonOffsetFactor: -2,
      }),
    );
    platen.set(tekst, m);
  }
  return m;
}

function tekenPlaat(ctx: CanvasRenderingContext2D, tekst: string): void {
  const vlak = (kleur: string, x: number, y: number, w: number, h: number) => {
    ctx.fillStyle = kleur;
    ctx.fillRect(x, y, w, h);
  };
  vlak('#111', 0, 0, 520, 112);
  vlak('#f7c600', 5, 5, 510, 102);
  vlak('#123f9c', 5, 5, 62, 102);
  ctx.fillStyle = '#f7c600';
  for (let i = 0; i < 12; i++) {
    const a = (i / 12) * 2 * Math.PI;
    ctx.beginPath();
    ctx.arc(36 + 17 * Math.cos(a), 38 + 17 * Math.sin(a), 2.6, 0, 2 * Math.PI);
    ctx.fill();
  }
  ctx.textAlign = 'center';
  ctx.fillStyle = '#fff';
  ctx.font = 'bold 30px Arial, sans-serif';
  ctx.fillText('NL', 36, 94);
  ctx.fillStyle = '#111';
  ctx.font = 'bold 74px "Arial Narrow", Arial, sans-serif';
  ctx.textBaseline = 'middle';
  ctx.fillText(tekst, 292, 60, 420);
}

const houder = () => new THREE.MeshStandardMaterial({ color: '#0b0c0f', roughness: 0.6 });

/** Hangs the plate on a body's tail, in a holder that closes the gap to the bumper. */
export function voegKentekenToe(
  body: THREE.Mesh,
  vorm: CarShape | undefined,
  type: string,
  tekst: string,
): void {
  const { y, s, z: vast } = eigen(KENTEKEN_PLEK, type) ?? KENTEKEN_PLEK.gt;
  let z = vast;
  let diep = 0;
  if (vorm) {
    const achter = [-0.27, 0, 0.27].flatMap((x) =>
      [-0.06, 0, 0.06].map((dy) => vorm.achterZ(x * s, y + dy * s)),
    );
    const verst = Math.min(...achter);
    z = verst - 0.014;
    diep = Math.min(0.25, Math.max(...achter) - verst + 0.03);
  }
  const plaat = new THREE.Mesh(
    new THREE.PlaneGeometry(BREED * s, HOOG * s),
    kentekenMateriaal(tekst),
  );
  plaat.name = 'kenteken';
  plaat.userData.kit = 'kenteken';
  plaat.position.set(0, y, z);
  plaat.rotation.y = Math.PI;
  body.add(plaat);
  // A formula car has nowhere to hang one; screens still find it by its name.
  if (type === 'formule') {
    plaat.visible = false;
    return;
  }
  const dikte = diep + 0.012;
  const rug = new THREE.Mesh(new THREE.BoxGeometry(0.55 * s, 0.13 * s, dikte), houder());
  rug.name = 'kentekenhouder';
  rug.position.set(0, y, z + 0.003 + dikte / 2);
  body.add(rug);
}
