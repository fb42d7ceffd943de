/** Brake disc and calliper. */
import * as THREE from 'three';
import { rng } from '../../core/base/noise';
import { radialFill } from '../../core/shapes/canvas';
import { axleCylinder } from '../base/lathe';
import { velgTextuur, type WheelOptions } from './rimstyles';

export type DiscKind = 'glad' | 'geboord' | 'gesleufd' | 'keramisch';

/**
 * The first three kinds share their colours, so only the pattern drawn by remschijfTextuur tells
 * them apart. A new DiscKind won't compile without an entry here.
 */
const TINT: Record<DiscKind, { licht: string; donker: string; hat: string }> = {
  glad: { licht: '#a9adb3', donker: '#8c9097', hat: '#5b5f66' },
  geboord: { licht: '#a9adb3', donker: '#8c9097', hat: '#5b5f66' },
  gesleufd: { licht: '#a9adb3', donker: '#8c9097', hat: '#5b5f66' },
  keramisch: { licht: '#3a3b3e', donker: '#2a2b2e', hat: '#c8a24a' },
};

/** Where the calliper sits: from forward toward the top of the disc (rad). */
const CALLIPER_ANGLE = 0.62 * Math.PI;
/**
 * Length of the calliper in rad, half to each side of CALLIPER_ANGLE: 1.95 ± 0.31 runs from about
 * 94° to 129°, just past the top.
 */
const CALLIPER_ARC = 0.62;
/**
 * Along the axle (m), without the bevel, which adds 0.012 at both ends.
 */
const CALLIPER_THICKNESS = 0.07;

export interface Brake {
  groep: THREE.Group;
  /** its emissive intensity makes the disc glow */
  schijfMat: THREE.MeshStandardMaterial;
}

/** Disc and calliper behind the spokes; they steer with the wheel but don't turn. */
export function maakRem(
  o: WheelOptions,
  side: number,
  kind: DiscKind,
  calliperColour: string,
): Brake {
  // Calliper and label are placed from this radius too, so they follow the disc when it changes.
  const r = o.rimR - 0.045;
  const ceramic = kind === 'keramisch';
  // New for each brake, so one can glow without the others; face and edge share it and light up
  // together.
  const schijfMat = new THREE.MeshStandardMaterial({
    map: remschijfTextuur(kind),
    roughness: ceramic ? 0.6 : 0.38,
    metalness: ceramic ? 0.3 : 0.85,
    envMap: o.env,
    emissive: '#ff3000',
    emissiveMap: glowRing(),
    emissiveIntensity: 0,
    side: THREE.DoubleSide,
  });
  const groep = new THREE.Group();
  // `plain` is tested first and wins when `coarse` is set too.
  const seg = o.plain ? 16 : o.coarse ? 24 : 64;
  const face = new THREE.Mesh(new THREE.CircleGeometry(r, seg), schijfMat);
  face.rotation.y = (side * Math.PI) / 2;
  // Half the edge's width of 0.032, so the face closes its outer end.
  face.position.x = side * 0.016;
  groep.add(face, new THREE.Mesh(axleCylinder(r, r, 0.032, seg, true), schijfMat));

  const paint = new THREE.MeshPhysicalMaterial({
    color: calliperColour,
    roughness: 0.3,
    metalness: 0.15,
    clearcoat: 1,
    clearcoatRoughness: 0.08,
    envMap: o.env,
  });
  const calliper = new THREE.Mesh(calliperShape(r, o), paint);
  calliper.position.x = side * 0.004;
  groep.add(calliper);
  // Behind the spokes of a passing car nobody reads it.
  if (o.coarse) return { groep, schijfMat };

  const label = new THREE.Mesh(
    new THREE.PlaneGeometry(0.085, 0.022),
    new THREE.MeshBasicMaterial({
      map: klauwLabel('VALD', calliperColour),
      transparent: true,
      depthWrite: false,
    }),
  );
  // Middle of the calliper's band, which runs from r - 0.06 to r + 0.016.
  const rl = r - 0.022;
  // The bevelled calliper ends at 0.004 + 0.035 + 0.012 = 0.051 from the middle, so 0.052 keeps
  // the label 1 mm in front of it.
  label.position.set(side * 0.052, rl * Math.sin(CALLIPER_ANGLE), rl * Math.cos(CALLIPER_ANGLE));
  // Facing outward, the text along the arc.
  label.rotation.set(0, (side * Math.PI) / 2, 0);
  label.rotateZ(side * (CALLIPER_ANGLE - Math.PI / 2));
  groep.add(label);
  return { groep, schijfMat };
}

/** A piece of a ring around the disc's edge. */
function calliperShape(r: number, { coarse, plain }: WheelOptions): THREE.BufferGeometry {
  const begin = CALLIPER_ANGLE - CALLIPER_ARC / 2;
  const end = begin + CALLIPER_ARC;
  const shape = new THREE.Shape();
  shape.absarc(0, 0, r + 0.016, begin, end, false);
  // Back along the inner arc in the opposite direction; the same direction would take the long way
  // round the disc.
  shape.absarc(0, 0, r - 0.06, end, begin, true);
  shape.closePath();
  const geo = new THREE.ExtrudeGeometry(shape, {
    depth: CALLIPER_THICKNESS,
    bevelThickness: 0.012,
    bevelSize: 0.01,
    bevelEnabled: !plain,
    bevelSegments: coarse ? 1 : 3,
    curveSegments: plain ? 3 : coarse ? 5 : 18,
  });
  // The drawing's x axis is forward, its y axis up; the thickness runs along the axle.
  geo.translate(0, 0, -CALLIPER_THICKNESS / 2).rotateY(-Math.PI / 2);
  return geo;
}

/** A disc glows where the pads press, not in its middle. */
const glowRing = (): THREE.Texture =>
  velgTextuur('schijf gloed', 128, 128, (ctx) =>
    radialFill(ctx, 128, 0, [
      [0.44, '#000'],
      [0.52, '#5a5a5a'],
      [0.75, '#a0a0a0'],
      [1, '#6a6a6a'],
    ]),
  );

function remschijfTextuur(kind: DiscKind): THREE.Texture {
  // The canvas spans the face, so 256 px from the middle is the disc's edge.
  return velgTextuur(`schijf ${kind}`, 512, 512, (ctx) => {
    const { licht, donker, hat } = TINT[kind];
    const chance = rng(31);
    const round = (r: number, a: number): [number, number] => [
      256 + r * Math.cos(a),
      256 + r * Math.sin(a),
    ];
    const dot = (r: number, colour: string, x = 256, y = 256) => {
      ctx.fillStyle = colour;
      ctx.beginPath();
      ctx.arc(x, y, r, 0, 2 * Math.PI);
      ctx.fill();
    };
    // Flat up to 60 px, then lightest at 60 + 0.6 × 196 ≈ 178 px.
    const g = ctx.createRadialGradient(256, 256, 60, 256, 256, 256);
    g.addColorStop(0, donker);
    g.addColorStop(0.6, licht);
    g.addColorStop(1, donker);
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 512, 512);
    // Rings lie 3 px apart and are at most 2.5 px wide, so neighbours don't run together.
    for (let r = 130; r <= 247; r += 3) {
      const tint = chance() < 0.5 ? 0 : 255;
      ctx.strokeStyle = `rgba(${tint},${tint},${tint},${0.03 + 0.05 * chance()})`;
      ctx.lineWidth = 1 + 1.5 * chance();
      ctx.beginPath();
      ctx.arc(256, 256, r, 0, 2 * Math.PI);
      ctx.stroke();
    }
    if (kind === 'keramisch') {
      for (let i = 0; i < 1600; i++) {
        const [x, y] = round(130 + 120 * chance(), 2 * Math.PI * chance());
        ctx.fillStyle = chance() < 0.5 ? 'rgba(90,92,96,0.5)' : 'rgba(20,20,22,0.5)';
        ctx.fillRect(x, y, 2, 2);
      }
    }
    if (kind === 'geboord' || kind === 'keramisch') {
      for (let i = 0; i < 36; i++) {
        for (let k = 0; k < 3; k++) {
          // Rows at 155, 187 and 219 px, each turned 0.06 rad further, about a third of the pitch
          // of 0.175, so the holes lie in slanting lines.
          dot(6, '#121315', ...round(155 + 32 * k, (i / 36) * 2 * Math.PI + 0.06 * k));
        }
      }
    }
    if (kind === 'gesleufd') {
      ctx.strokeStyle = '#1a1b1e';
      ctx.lineWidth = 5;
      ctx.lineCap = 'round';
      for (let s = 0; s < 24; s++) {
        const b = (s / 24) * 2 * Math.PI;
        ctx.beginPath();
        ctx.moveTo(...round(150, b));
        // A slot bends 0.3 rad on its way out, more than the pitch of 0.26, so its end lies past
        // the angle where the next one starts.
        ctx.quadraticCurveTo(...round(200, b + 0.12), ...round(238, b + 0.3));
        ctx.stroke();
      }
    }
    // The hat comes after the patterns and covers the middle up to 118 px, 0.46 of the radius,
    // close to where the glow begins.
    dot(118, hat);
    dot(50, 'rgba(0,0,0,0.45)');
  });
}

/** Above this brightness a calliper gets dark letters. */
const BRIGHT = 0.55;

function klauwLabel(text: string, colour: string): THREE.Texture {
  // Text and colour both decide the drawing, so both belong in its name.
  return velgTextuur(`klauw ${text} ${colour}`, 256, 64, (ctx) => {
    const { r, g, b } = new THREE.Color(colour);
    // Green weighs most: yellow gives 0.89 and dark letters, pure red 0.3 and white ones.
    ctx.fillStyle = 0.3 * r + 0.59 * g + 0.11 * b > BRIGHT ? '#111' : '#fff';
    ctx.font = 'italic 900 44px "Plus Jakarta Sans", Arial, sans-serif';
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillText(text, 128, 34);
  });
}
