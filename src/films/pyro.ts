/**
 * Everything that burns, bursts and falls over the podium, in its frame: one cloud of sparks, one of
 * smoke, confetti, and four searchlights. Pools of fixed size; everything follows time, not pictures.
 */
import * as THREE from 'three';
import { canvasTex, zachteGloed } from '../core/shapes/canvas';
import type { FireworkSounds } from '../sound/fireworks';
import { PLEKKEN } from './podium';

const SPARKS = 5200;
const CONFETTI = 1100;
const SMOKE = 160;
const WINPALET = [
  [1, 0.5, 0.1],
  [1, 0.85, 0.3],
  [1, 1, 1],
  [1, 0.25, 0.6],
  [0.3, 0.75, 1],
  [0.4, 1, 0.5],
  [0.8, 0.45, 1],
] as const;
const GOLD = [1, 0.72, 0.3] as const;
/** The flames fire on the music's beat (film seconds). */
const BEAT = 60 / 128;

type Colour = readonly [number, number, number];
enum Kind {
  plain,
  crackle,
  willow,
  trail,
  fountain,
  glitter,
  flame,
  spray,
}

const rand = (a: number, b: number): number => a + (b - a) * Math.random();

interface Rocket {
  x0: number;
  x: number;
  z: number;
  apex: number;
  t: number;
  long: number;
  big: boolean;
}

export interface Pyro {
  /** film time and time since the last picture (s), and who makes the noise */
  step: (t: number, dt: number, sounds: FireworkSounds) => void;
}

/** So many things a second, whatever the frame rate. */
function rate(perSecond: number): (dt: number) => number {
  let rest = 0;
  return (dt) => {
    rest += perSecond * dt;
    const n = Math.floor(rest);
    rest -= n;
    return n;
  };
}

/** `shine` is how strongly light shows against the sky: 1 by night, less by day. */
export function makePyro(parent: THREE.Object3D, place: number, shine: number): Pyro {
  let sounds: FireworkSounds | undefined;
  // ---- sparks ----
  const pos = new Float32Array(3 * SPARKS).fill(-99);
  const col = new Float32Array(3 * SPARKS);
  const vel = new Float32Array(3 * SPARKS);
  const own = new Float32Array(3 * SPARKS);
  const life = new Float32Array(SPARKS);
  const most = new Float32Array(SPARKS);
  const kinds = new Uint8Array(SPARKS);
  let next = 0;
  const spark = (
    x: number,
    y: number,
    z: number,
    vx: number,
    vy: number,
    vz: number,
    long: number,
    colour: Colour,
    kind: Kind,
  ): void => {
    const k = next++ % SPARKS;
    pos.set([x, y, z], 3 * k);
    vel.set([vx, vy, vz], 3 * k);
    own.set(colour, 3 * k);
    life[k] = most[k] = long;
    kinds[k] = kind;
  };
  const star = canvasTex(64, 64, (ctx) => {
    const g = ctx.createRadialGradient(32, 32, 0, 32, 32, 32);
    for (const [at, alpha] of [
      [0, 1],
      [0.12, 0.95],
      [0.3, 0.35],
      [0.6, 0.08],
      [1, 0],
    ])
      g.addColorStop(at, `rgba(255,255,255,${alpha})`);
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 64, 64);
  });
  const cloud = (
    places: Float32Array,
    colours: Float32Array,
    look: THREE.PointsMaterialParameters,
  ): THREE.BufferGeometry => {
    const geo = new THREE.BufferGeometry();
    geo.setAttribute('position', new THREE.BufferAttribute(places, 3));
    geo.setAttribute('color', new THREE.BufferAttribute(colours, 3));
    const points = new THREE.Points(
      geo,
      new THREE.PointsMaterial({
        vertexColors: true,
        transparent: true,
        depthWrite: false,
        fog: false,
        ...look,
      }),
    );
    points.frustumCulled = false;
    parent.add(points);
    return geo;
  };
  const sparkGeo = cloud(pos, col, {
    size: 0.85,
    map: star,
    blending: THREE.AdditiveBlending,
    toneMapped: false,
  });

  function stepSparks(dt: number): void {
    const drag = [0.975, 0.975, 0.955, 0.9, 0.975, 0.975, 0.93, 0.99].map((d) => d ** (60 * dt));
    const falls = [6, 6, 3, 6, 9, 6, -4, 9.8];
    const glitter: number[] = [];
    for (let k = 0; k < SPARKS; k++) {
      const i = 3 * k;
      if (life[k] <= 0) {
        if (col[i] || col[i + 1] || col[i + 2]) col.fill(0, i, i + 3);
        continue;
      }
      life[k] -= dt;
      const kind = kinds[k];
      vel[i + 1] -= falls[kind] * dt;
      for (let c = 0; c < 3; c++) {
        vel[i + c] *= drag[kind];
        pos[i + c] += vel[i + c] * dt;
      }
      let f = Math.min(1, Math.max(0, life[k]));
      const fresh = life[k] / most[k];
      const hot =
        kind === Kind.trail || kind >= Kind.glitter ? 0 : Math.max(0, (fresh - 0.88) / 0.12) * 0.8;
      if (kind === Kind.crackle) f *= Math.random() < 0.5 ? 1.7 : 0.15;
      else if (kind === Kind.glitter) f *= 0.45;
      else if (kind === Kind.flame) f = Math.min(1, 1.6 * fresh);
      for (let c = 0; c < 3; c++) col[i + c] = (own[i + c] + (1 - own[i + c]) * hot) * f * 1.3;
      const leaves = kind < Kind.trail && life[k] > 0.4 && Math.random() < 3.6 * dt;
      if (leaves) glitter.push(k);
    }
    for (const k of glitter) {
      const i = 3 * k;
      const c: Colour = [own[i], own[i + 1], own[i + 2]];
      spark(pos[i], pos[i + 1], pos[i + 2], 0, -0.3, 0, rand(0.35, 0.55), c, Kind.glitter);
    }
    sparkGeo.attributes.position.needsUpdate = true;
    sparkGeo.attributes.color.needsUpdate = true;
  }

  // ---- rockets and bursts ----
  const sky = new THREE.Mesh(
    new THREE.PlaneGeometry(160, 70),
    new THREE.MeshBasicMaterial({
      map: zachteGloed(),
      transparent: true,
      opacity: 0,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      fog: false,
    }),
  );
  sky.position.set(0, 24, -30);
  parent.add(sky);
  let flash = 0;
  const rockets: Rocket[] = [];
  const lanceer = (big: boolean): void => {
    const x = rand(-15, 15);
    const apex = (big ? 10.5 : 8) + 4.5 * Math.random() + 3;
    rockets.push({ x0: 0.6 * x, x, z: rand(-14, -6), apex, t: 0, long: rand(0.95, 1.25), big });
    sounds?.fluit(x / 20);
  };
  const knal = (x: number, y: number, z: number, big: boolean): void => {
    const style = Math.floor(4 * Math.random());
    const pick = (): Colour => WINPALET[Math.floor(WINPALET.length * Math.random())];
    const [one, two] = [pick(), pick()];
    const speed = big ? 11 : 8;
    for (let j = 0; j < (big ? 420 : 260); j++) {
      const a = 2 * Math.PI * Math.random();
      const u = rand(-1, 1);
      const flat = Math.sqrt(1 - u * u);
      const v = speed * rand(0.85, 1.15);
      const willow = style === 2;
      const kind = willow ? Kind.willow : style === 3 || j % 6 === 0 ? Kind.crackle : Kind.plain;
      const colour = willow ? GOLD : j % 3 ? one : two;
      const up = u * v * (style === 1 ? 0.12 : 1);
      const long = willow ? 2.8 : rand(1.6, 2.3);
      spark(x, y, z, flat * Math.cos(a) * v, up, flat * Math.sin(a) * v, long, colour, kind);
    }
    flash = Math.max(flash, big ? 0.55 : 0.3);
    sky.material.color.setRGB(...one);
    sounds?.knal(big, x / 20);
  };
  function stepRockets(dt: number): void {
    for (let k = rockets.length - 1; k >= 0; k--) {
      const r = rockets[k];
      r.t += dt;
      const u = Math.min(1, r.t / r.long);
      const y = r.apex * (1 - (1 - u) ** 2);
      const x = r.x0 + (r.x - r.x0) * u;
      spark(x, y, r.z, rand(-0.3, 0.3), -1.5, rand(-0.3, 0.3), 0.5, [1, 0.75, 0.4], Kind.trail);
      if (u < 1) continue;
      rockets.splice(k, 1);
      knal(x, y, r.z, r.big);
    }
  }

  // ---- confetti ----
  const palette = ['#ff6a10', '#1d4ed8', '#ffffff', '#d61f26', '#16a34a', '#f5c518', '#9333ea'];
  const flakes = new THREE.InstancedMesh(
    new THREE.PlaneGeometry(0.14, 0.24),
    new THREE.MeshBasicMaterial({ side: THREE.DoubleSide, fog: false }),
    CONFETTI,
  );
  flakes.frustumCulled = false;
  parent.add(flakes);
  const colour = new THREE.Color();
  const flake = Array.from({ length: CONFETTI }, (_, i) => {
    flakes.setColorAt(i, colour.set(palette[i % palette.length]));
    const shot = i % 2 === 0;
    const side = i % 4 === 0 ? -1 : 1;
    const late = i % 8 === 0 ? 3.2 : i % 8 === 2 ? 7.4 : 0;
    return {
      shot,
      from: shot ? rand(0.35, 0.6) + late : 0.4,
      x: shot ? 4.2 * side : rand(-15, 15),
      y: shot ? 1.6 : rand(14, 32),
      z: shot ? 1.6 : rand(-7, 7),
      vx: shot ? -side * rand(1.5, 6.5) : 0,
      vy: shot ? rand(11, 20) : 0,
      vz: shot ? rand(-1.2, 2.8) : 0,
      fall: shot ? rand(1, 2.3) : rand(1.2, 2.8),
      a: rand(0, 6),
      spin: rand(-4.5, 4.5),
    };
  });
  const pose = new THREE.Object3D();
  function stepConfetti(t: number, dt: number): void {
    const drag = Math.exp(-1.6 * dt);
    flake.forEach((f, i) => {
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
      flakes.setMatrixAt(i, pose.matrix);
    });
    flakes.instanceMatrix.needsUpdate = true;
  }

  // ---- coloured smoke ----
  const smokePos = new Float32Array(3 * SMOKE).fill(-50);
  const smokeCol = new Float32Array(3 * SMOKE);
  const puffs = Array.from({ length: SMOKE }, () => ({ t: 0, left: true, vx: 0, vy: 0 }));
  const smokeGeo = cloud(smokePos, smokeCol, { size: 4.2, map: zachteGloed(), opacity: 0.4 });
  let puffNr = 0;
  const puffRate = rate(60);
  function stepSmoke(t: number, dt: number): void {
    for (let n = t > 0.5 && t < 12 ? puffRate(dt) : 0; n > 0; n--) {
      const k = puffNr++ % SMOKE;
      const left = Math.random() < 0.5;
      const side = left ? -1 : 1;
      puffs[k] = { t: 3.2, left, vx: -side * 0.4 + rand(-0.25, 0.25), vy: rand(1.6, 2.4) };
      smokePos.set([side * 8.3 + rand(-0.3, 0.3), 0.6, 2 + rand(-0.3, 0.3)], 3 * k);
    }
    puffs.forEach((p, k) => {
      if (p.t <= 0) {
        smokePos[3 * k + 1] = -50;
        return;
      }
      p.t -= dt;
      p.vy *= Math.exp(-0.3 * dt);
      smokePos[3 * k] += p.vx * dt;
      smokePos[3 * k + 1] += p.vy * dt;
      const f = Math.min(1, (1.4 * p.t) / 3.2) * Math.min(1, 3 * (3.2 - p.t));
      smokeCol.set(p.left ? [f, 0.45 * f, 0.1 * f] : [0.25 * f, 0.55 * f, f], 3 * k);
    });
    smokeGeo.attributes.position.needsUpdate = true;
    smokeGeo.attributes.color.needsUpdate = true;
  }

  // ---- searchlights ----
  const beam = canvasTex(8, 128, (ctx) => {
    const g = ctx.createLinearGradient(0, 128, 0, 0);
    g.addColorStop(0, 'rgba(255,255,255,0.9)');
    g.addColorStop(0.4, 'rgba(255,255,255,0.35)');
    g.addColorStop(1, 'rgba(255,255,255,0)');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 8, 128);
  });
  const cone = new THREE.CylinderGeometry(3.2, 0.15, 42, 20, 1, true).translate(0, 21, 0);
  const lamps = [
    [-8.5, 0xffffff],
    [-3.2, 0xff8a2a],
    [3.2, 0x5aa8ff],
    [8.5, 0xd16bff],
  ].map(([x, tint]) => ({ x, tint: new THREE.Color(tint) }));
  const beams = new THREE.InstancedMesh(
    cone,
    new THREE.MeshBasicMaterial({
      map: beam,
      transparent: true,
      side: THREE.DoubleSide,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      fog: false,
    }),
    lamps.length,
  );
  beams.frustumCulled = false;
  parent.add(beams);
  function stepBeams(t: number): void {
    lamps.forEach(({ x, tint }, i) => {
      pose.position.set(x, 0.3, -4.4);
      pose.rotation.set(
        -0.25 + 0.2 * Math.sin(0.43 * t + i),
        0,
        0.55 * Math.sin(0.55 * t + 1.7 * i),
      );
      pose.updateMatrix();
      beams.setMatrixAt(i, pose.matrix);
      const strength = shine * (0.2 + 0.1 * Math.max(0, Math.sin(4.3 * t + 1.6 * i)));
      beams.setColorAt(i, colour.copy(tint).multiplyScalar(strength));
    });
    beams.instanceMatrix.needsUpdate = true;
    if (beams.instanceColor) beams.instanceColor.needsUpdate = true;
  }
  stepBeams(0);

  // ---- what burns on the stage ----
  const [winner] = [PLEKKEN[place - 1]];
  const fountains = [
    [-2.9, 2.75, 1.7, 420],
    [2.9, 2.75, 1.7, 420],
    [-8.4, 1.95, 1.7, 240],
    [8.4, 1.25, 1.7, 240],
  ].map(([x, y, z, n]) => ({ x, y, z, n: rate(n) }));
  const jets = [
    [-7.6, 0.3, 2.9],
    [-2.75, 0.3, 2.6],
    [2.75, 0.3, 2.6],
    [7.6, 0.3, 2.9],
  ].map(([x, y, z], k) => ({ x, y, z, shift: k % 2 ? 0.5 : 0, n: rate(380) }));
  const champagne = rate(420);
  let launchAt = 0.6;
  const salvos = [
    { at: 3.1, n: 5 },
    { at: 7.4, n: 7 },
    { at: 10.2, n: 10 },
  ];

  function burn(t: number, dt: number): void {
    if (t > 0.3 && t < 11)
      for (const f of fountains)
        for (let n = f.n(dt); n > 0; n--)
          spark(
            f.x + rand(-0.15, 0.15),
            f.y,
            f.z,
            rand(-0.8, 0.8),
            rand(7, 11),
            rand(-0.8, 0.8),
            rand(0.7, 1.2),
            [1, rand(0.78, 0.93), 0.35],
            Kind.fountain,
          );
    if (t > 0.8 && t < 11.5)
      for (const j of jets) {
        const b = (t / BEAT + j.shift) % 1;
        if (b > 0.38) continue;
        const h = Math.sin((Math.PI * b) / 0.38);
        for (let n = j.n(dt); n > 0; n--)
          spark(
            j.x + rand(-0.2, 0.2),
            j.y,
            j.z + rand(-0.2, 0.2),
            rand(-0.7, 0.7),
            rand(7, 15) * h,
            rand(-0.7, 0.7),
            rand(0.25, 0.5),
            Math.random() < 0.4 ? [1, 0.85, 0.5] : [1, 0.42, 0.08],
            Kind.flame,
          );
      }
    if (t > 1.5 && t < 9)
      for (let n = champagne(dt); n > 0; n--) {
        const a = 0.9 + rand(-0.25, 0.25);
        const v = rand(7, 10);
        const sway = 0.6 * Math.sin(1.7 * t);
        spark(
          winner.x + 0.6,
          winner.h + 1,
          0.8,
          v * Math.cos(a) + sway,
          v * Math.sin(a),
          rand(1.5, 2.5),
          1.2,
          [0.5, 0.47, 0.4],
          Kind.spray,
        );
      }
  }

  return {
    step: (t, dt, bank) => {
      sounds = bank;
      if (t > 0.6 && t > launchAt) {
        launchAt = t + rand(0.28, 0.63);
        lanceer(Math.random() < 0.3);
      }
      while (salvos.length > 0 && t > salvos[0].at)
        for (let n = salvos.shift()?.n ?? 0; n > 0; n--) lanceer(true);
      stepRockets(dt);
      burn(t, dt);
      flash = Math.max(0, flash - 2 * dt);
      sky.material.opacity = shine * flash;
      stepSmoke(t, dt);
      stepSparks(dt);
      stepBeams(t);
      stepConfetti(t, dt);
    },
  };
}
