/**
 * The devil's head in 3D, for the moment the mode begins and for the result. Both share one small
 * renderer, which a race that can have the mode makes ready behind the loading screen.
 */
import * as THREE from 'three';
import { keepDrawing, playing } from '../../core/acts';
import { fetchJson, Shelf } from '../../core/base/files';
import { isRecord } from '../../core/base/storage';
import { makeRenderer } from '../../core/picture/renderer';
import { canvasTex } from '../../core/shapes/canvas';

interface HeadStage {
  r: THREE.WebGLRenderer;
  sc: THREE.Scene;
  kop: THREE.Group;
  cam: THREE.PerspectiveCamera;
  sparks: THREE.Points;
  speeds: Float32Array;
  onder: THREE.PointLight;
}

const SPARKS = 260;

const bytes = (text: unknown): ArrayBuffer =>
  Uint8Array.from(atob(String(text)), (c) => c.charCodeAt(0)).buffer;

/** The shape of one part of the file. */
function gkKopGeo(part: Record<string, unknown>): THREE.BufferGeometry {
  const geo = new THREE.BufferGeometry();
  const p = Float32Array.from(new Int16Array(bytes(part.p)), (v) => v / 10000);
  const n = Float32Array.from(new Int16Array(bytes(part.n)), (v) => v / 32767);
  const c = Float32Array.from(new Uint8Array(bytes(part.c)), (v) => (v / 255) ** 2.2);
  geo.setAttribute('position', new THREE.BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.BufferAttribute(n, 3));
  geo.setAttribute('color', new THREE.BufferAttribute(c, 3));
  geo.setIndex(new THREE.BufferAttribute(new Uint16Array(bytes(part.i)), 1));
  return geo;
}

const materials: Record<string, () => THREE.Material> = {
  huid: () =>
    new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 0.42, metalness: 0.15 }),
  oog: () => new THREE.MeshBasicMaterial({ vertexColors: true, toneMapped: false }),
  tand: () => new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 0.4 }),
};

function glowPicture(): THREE.Texture {
  return canvasTex(64, 64, (ctx) => {
    const g = ctx.createRadialGradient(32, 32, 0, 32, 32, 32);
    g.addColorStop(0, 'rgba(255,255,255,1)');
    g.addColorStop(0.3, 'rgba(255,255,255,0.45)');
    g.addColorStop(1, 'rgba(255,255,255,0)');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 64, 64);
  });
}

async function gkKopScene(): Promise<HeadStage> {
  const parts = await fetchJson('models/devil.json');
  if (!Array.isArray(parts)) throw new Error('no parts');
  const sc = new THREE.Scene();
  const kop = new THREE.Group();
  for (const part of parts) {
    if (!isRecord(part)) continue;
    const material = (materials[String(part.soort)] ?? materials.huid)();
    kop.add(new THREE.Mesh(gkKopGeo(part), material));
  }
  // Red from below, orange from behind, and next to nothing from the front.
  const onder = new THREE.PointLight(0xff2a00, 60, 12, 1.6);
  onder.position.set(0, -2.2, 2.2);
  const left = new THREE.DirectionalLight(0xff8a30, 2.6);
  left.position.set(-3, 2, -2);
  const right = new THREE.DirectionalLight(0xff3010, 2.2);
  right.position.set(3, 1, -2);
  const glow = glowPicture();
  const added = {
    map: glow,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
    transparent: true,
  };
  for (const side of [-1, 1]) {
    const eye = new THREE.Sprite(
      new THREE.SpriteMaterial({ ...added, color: 0xffb020, opacity: 0.55 }),
    );
    eye.position.set(0.33 * side, 0.1, 0.85);
    eye.scale.setScalar(0.7);
    kop.add(eye);
  }
  const places = new Float32Array(3 * SPARKS);
  const speeds = new Float32Array(SPARKS);
  for (let k = 0; k < SPARKS; k++) {
    places.set([6 * Math.random() - 3, 6 * Math.random() - 3, 2 * Math.random() - 1.5], 3 * k);
    speeds[k] = 1 + 2.5 * Math.random();
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(places, 3));
  const sparks = new THREE.Points(
    geo,
    new THREE.PointsMaterial({ ...added, color: 0xff6a10, size: 0.09 }),
  );
  sc.add(kop, onder, left, right, new THREE.AmbientLight(0x330505, 1.2), sparks);
  const cam = new THREE.PerspectiveCamera(32, 1, 0.1, 50);
  cam.position.set(0, 0.25, 6.5);
  const r = makeRenderer({ antialias: true, alpha: true });
  r.setClearColor(0, 0);
  r.setSize(64, 64, false);
  // The first picture prepares the shaders.
  r.render(sc, cam);
  return { r, sc, kop, cam, sparks, speeds, onder };
}

const HEAD = 'head';
const files = new Shelf("devil's", gkKopScene);

/** Makes the head ready; without its file or 3D there is none. */
export const prepareHead = async (): Promise<HeadStage | undefined> =>
  (await files.want([HEAD])).get(HEAD);

export interface HeadShow {
  /** side of the picture (px) */
  size: () => number;
  /** it springs in over so many seconds, from so small to so large */
  spring: readonly [time: number, from: number, to: number];
  /** slower, for a head that stays */
  calm?: boolean;
  /** how long it shows (s); as long as its place stands when absent */
  time?: number;
}

/** Counts the shows: the newest has the renderer. */
let shows = 0;

/** Shows the living head in a place of the page until that goes away. */
export async function showHead(place: HTMLElement, show: HeadShow): Promise<void> {
  const h = await prepareHead();
  if (!h || !place.isConnected) return;
  const mine = ++shows;
  const { r, sc, kop, cam, sparks, speeds, onder } = h;
  place.replaceChildren(r.domElement);
  let t = 0;
  let size = 0;
  const pace = show.calm ? 0.6 : 1;
  const frame = (passed: number): boolean => {
    t += passed;
    const gone = mine !== shows || !place.isConnected || place.offsetParent === null;
    if (gone && !(show.time && place.isConnected && mine === shows)) return false;
    if (show.time && t > show.time) return false;
    const dt = Math.min(0.05, passed);
    const wanted = Math.round(show.size());
    if (Math.abs(wanted - size) > 2) {
      size = wanted;
      r.setPixelRatio(Math.min(2, devicePixelRatio || 1));
      r.setSize(size, size);
    }
    const [time, from, to] = show.spring;
    const u = Math.min(1, t / time);
    const e = 1 - (1 - u) ** 3;
    kop.scale.setScalar(
      from + (to - from) * e + (show.calm ? 0 : 0.08 * Math.sin(9 * t) * (1 - u)),
    );
    kop.rotation.set(
      -0.12 + 0.05 * Math.sin(2.3 * pace * t),
      show.calm ? 0.35 * Math.sin(0.7 * t) : -0.5 * (1 - e) + 0.12 * Math.sin(1.7 * t),
      0.05 * Math.sin(3.1 * pace * t),
    );
    kop.position.y = -0.1 + 0.04 * Math.sin(5 * pace * t);
    onder.intensity = 50 + 25 * Math.sin(11 * pace * t) + 15 * Math.random();
    const at = sparks.geometry.getAttribute('position');
    for (let k = 0; k < SPARKS; k++) {
      const y = at.getY(k) + speeds[k] * dt * pace;
      at.setY(k, y > 3 ? -3 : y);
      at.setX(k, at.getX(k) + 0.2 * dt * Math.sin(2 * t + k));
    }
    at.needsUpdate = true;
    r.render(sc, cam);
    return true;
  };
  // A film may show it too.
  keepDrawing('duivelskop', frame, playing());
}
