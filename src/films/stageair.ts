/** What hangs in the air over the podium: confetti, coloured smoke and searchlights. */
import * as THREE from 'three';
import { canvasTex, zachteGloed } from '../core/shapes/canvas';
import { pointCloud, rand } from './sparks';

const CONFETTI = 1100;
const PAPER = ['#ff6a10', '#1d4ed8', '#ffffff', '#d61f26', '#16a34a', '#f5c518', '#9333ea'];

const colour = new THREE.Color();
const pose = new THREE.Object3D();

/** Half of it is shot up from both sides, in three volleys; the other half falls from the sky. */
function makeFlake(i: number) {
  const spin = () => ({ a: rand(0, 6), spin: rand(-4.5, 4.5) });
  if (i % 2) {
    const place = { x: rand(-15, 15), y: rand(14, 32), z: rand(-7, 7) };
    return {
      shot: false,
      from: 0.4,
      ...place,
      vx: 0,
      vy: 0,
      vz: 0,
      fall: rand(1.2, 2.8),
      ...spin(),
    };
  }
  const side = i % 4 === 0 ? -1 : 1;
  const volley = i % 8 === 0 ? 3.2 : i % 8 === 2 ? 7.4 : 0;
  return {
    shot: true,
    from: rand(0.35, 0.6) + volley,
    x: 4.2 * side,
    y: 1.6,
    z: 1.6,
    vx: -side * rand(1.5, 6.5),
    vy: rand(11, 20),
    vz: rand(-1.2, 2.8),
    fall: rand(1, 2.3),
    ...spin(),
  };
}

/** Answers with its step: film time and seconds since the last picture. */
export function makeConfetti(parent: THREE.Object3D): (t: number, dt: number) => void {
  const paper = new THREE.InstancedMesh(
    new THREE.PlaneGeometry(0.14, 0.24),
    new THREE.MeshBasicMaterial({ side: THREE.DoubleSide, fog: false }),
    CONFETTI,
  );
  paper.frustumCulled = false;
  parent.add(paper);
  const flakes = Array.from({ length: CONFETTI }, (_, i) => {
    paper.setColorAt(i, colour.set(PAPER[i % PAPER.length]));
    return makeFlake(i);
  });
  return (t, dt) => {
    const drag = Math.exp(-1.6 * dt);
    for (const [i, f] of flakes.entries()) {
      if (t < f.from) pose.position.set(0, -60, 0);
      else {
        if (f.y > 0.02) {
          f.vy = f.shot ? Math.max(-f.fall, f.vy - 9.8 * dt) : -f.fall;
          f.vx *= drag;
          f.vz *= drag;
          f.x += (f.vx + 0.6 * Math.sin(2 * t + i)) * dt;
          f.y = Math.max(0.02, f.y + f.vy * dt);
          f.z += f.vz * dt;
          f.a += f.spin * dt;
        }
        pose.position.set(f.x, f.y, f.z);
        pose.rotation.set(f.a, 0.7 * f.a, 0.3 * f.a);
      }
      pose.updateMatrix();
      paper.setMatrixAt(i, pose.matrix);
    }
    paper.instanceMatrix.needsUpdate = true;
  };
}

const PUFFS = 160;
/** Puffs a second from both sides of the stage, from when to when, and how long one lasts (s). */
const SMOKE = { rate: 60, from: 0.5, to: 12, lasts: 3.2 };

/** So many things a second, whatever the frame rate. */
export function rate(perSecond: number): (dt: number) => number {
  let rest = 0;
  return (dt) => {
    rest += perSecond * dt;
    const n = Math.floor(rest);
    rest -= n;
    return n;
  };
}

export function makeSmoke(parent: THREE.Object3D): (t: number, dt: number) => void {
  const places = new Float32Array(3 * PUFFS).fill(-50);
  const colours = new Float32Array(3 * PUFFS);
  const puffs = Array.from({ length: PUFFS }, () => ({ t: 0, left: true, vx: 0, vy: 0 }));
  const look = { size: 4.2, map: zachteGloed(), opacity: 0.4 };
  const changed = pointCloud(parent, places, colours, look);
  const due = rate(SMOKE.rate);
  let next = 0;
  const blow = (): void => {
    const k = next++ % PUFFS;
    const left = Math.random() < 0.5;
    const side = left ? -1 : 1;
    const p = puffs[k];
    p.t = SMOKE.lasts;
    p.left = left;
    p.vx = -side * 0.4 + rand(-0.25, 0.25);
    p.vy = rand(1.6, 2.4);
    places[3 * k] = side * 8.3 + rand(-0.3, 0.3);
    places[3 * k + 1] = 0.6;
    places[3 * k + 2] = 2 + rand(-0.3, 0.3);
  };
  return (t, dt) => {
    if (t > SMOKE.from && t < SMOKE.to) for (let n = due(dt); n > 0; n--) blow();
    for (const [k, p] of puffs.entries()) {
      const i = 3 * k;
      if (p.t <= 0) {
        places[i + 1] = -50;
        continue;
      }
      p.t -= dt;
      p.vy *= Math.exp(-0.3 * dt);
      places[i] += p.vx * dt;
      places[i + 1] += p.vy * dt;
      const f = Math.min(1, (1.4 * p.t) / SMOKE.lasts) * Math.min(1, 3 * (SMOKE.lasts - p.t));
      colours[i] = p.left ? f : 0.25 * f;
      colours[i + 1] = (p.left ? 0.45 : 0.55) * f;
      colours[i + 2] = p.left ? 0.1 * f : f;
    }
    changed();
  };
}

const SEARCHLIGHTS = [
  { x: -8.5, tint: new THREE.Color(0xffffff) },
  { x: -3.2, tint: new THREE.Color(0xff8a2a) },
  { x: 3.2, tint: new THREE.Color(0x5aa8ff) },
  { x: 8.5, tint: new THREE.Color(0xd16bff) },
] as const;

/** `shine` is how strongly light shows against the sky. */
export function makeSearchlights(parent: THREE.Object3D, shine: number): (t: number) => void {
  const fade = canvasTex(8, 128, (ctx) => {
    const g = ctx.createLinearGradient(0, 128, 0, 0);
    g.addColorStop(0, 'rgba(255,255,255,0.9)');
    g.addColorStop(0.4, 'rgba(255,255,255,0.35)');
    g.addColorStop(1, 'rgba(255,255,255,0)');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 8, 128);
  });
  const beams = new THREE.InstancedMesh(
    new THREE.CylinderGeometry(3.2, 0.15, 42, 20, 1, true).translate(0, 21, 0),
    new THREE.MeshBasicMaterial({
      map: fade,
      transparent: true,
      side: THREE.DoubleSide,
      forceSinglePass: true,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      fog: false,
    }),
    SEARCHLIGHTS.length,
  );
  beams.frustumCulled = false;
  parent.add(beams);
  const step = (t: number): void => {
    for (const [i, { x, tint }] of SEARCHLIGHTS.entries()) {
      pose.position.set(x, 0.3, -4.4);
      const nod = -0.25 + 0.2 * Math.sin(0.43 * t + i);
      pose.rotation.set(nod, 0, 0.55 * Math.sin(0.55 * t + 1.7 * i));
      pose.updateMatrix();
      beams.setMatrixAt(i, pose.matrix);
      const strength = shine * (0.2 + 0.1 * Math.max(0, Math.sin(4.3 * t + 1.6 * i)));
      beams.setColorAt(i, colour.copy(tint).multiplyScalar(strength));
    }
    beams.instanceMatrix.needsUpdate = true;
    if (beams.instanceColor) beams.instanceColor.needsUpdate = true;
  };
  step(0);
  return step;
}
