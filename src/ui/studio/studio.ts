/** The show room in which the player's car stands. */
import * as THREE from 'three';
import { merkVol } from '../../core/base/brand';
import { guarded } from '../../core/base/guard';
import { kwaliteit } from '../../core/base/quality';
import { __t } from '../../core/base/text';
import { bakeMap } from '../../core/picture/bakedmaps';
import { canvasTex, zachteGloed } from '../../core/shapes/canvas';
import { makeFlames, type StudioFlames } from './studioflames';

/** The dark show room in which the player's car stands. Metres, y up, its middle at the origin. */
export interface Studio {
  /** turns with the car */
  draai: THREE.Group;
  /** the car's image in the floor */
  spiegel: THREE.Group;
  /** soft light boxes that the paint reflects; null without a renderer that can make it */
  env: THREE.Texture | null;
  lampen: StudioLights;
  ring: THREE.MeshBasicMaterial;
  wand: THREE.MeshBasicMaterial;
  fog: THREE.Fog;
  flames: StudioFlames;
  /** the game's name on the wall */
  name: THREE.Mesh;
}

/** The lamps that follow what is shown; the last three only where the quality allows them. */
interface StudioLights {
  warm: THREE.SpotLight;
  oranje: THREE.SpotLight;
  rood: THREE.SpotLight;
  hemel: THREE.HemisphereLight;
  /** lights the image in the floor */
  onder?: THREE.SpotLight;
  boven?: THREE.SpotLight;
  /** comes along to close-ups */
  dichtbij?: THREE.PointLight;
}

/** Radius and top of the turntable (m). */
const TURNTABLE_R = 3.1;
export const TURNTABLE_TOP = 0.08;
/** The side of the room from which one looks (rad). */
export const VIEW_ANGLE = 0.25;
/** The name on the wall: how far from the middle, and its height where there is room for it (m). */
export const NAME = { away: 10.2, y: 3.3 };

/** Light boxes: width, height, colour, strength, place and rotation. */
type LightBox = [
  w: number,
  h: number,
  kleur: string,
  kracht: number,
  x: number,
  y: number,
  z: number,
  rx: number,
  ry: number,
  /** a lamp with clear edges, which draws a line of light along the car */
  sharp?: true,
];
const LIGHT_BOXES: readonly LightBox[] = [
  [22, 10, '#ffffff', 1.3, 0, 9, 0, Math.PI / 2, 0],
  [0.9, 15, '#fff6ea', 9, -3.4, 8.4, 0, Math.PI / 2, 0, true],
  [0.9, 15, '#fff6ea', 9, 3.4, 8.4, 0, Math.PI / 2, 0, true],
  [9, 0.5, '#ffffff', 7, 0, 4.4, 12, 0, Math.PI, true],
  [6, 14, '#fff4e8', 1.6, -12, 4, -2, 0, Math.PI / 2],
  [6, 14, '#ffd2c0', 1.6, 12, 4, 2, 0, -Math.PI / 2],
  [40, 40, '#2a2f38', 1, 0, -3, 0, Math.PI / 2, 0],
  [46, 4, '#d8806a', 0.9, 0, 1.2, -16, 0, 0],
  [24, 1.4, '#ff6a10', 3, 0, 2.2, -15, 0, 0],
  [14, 5, '#ff3a1a', 1, 0, 3, 16, 0, Math.PI],
];

/** What the paint mirrors: a dark room with soft light boxes, seen from its middle. */
function makeSurroundings(r: THREE.WebGLRenderer): THREE.Texture {
  const room = new THREE.Scene();
  const place = (geo: THREE.BufferGeometry, mat: THREE.MeshBasicMaterial): THREE.Mesh => {
    const m = new THREE.Mesh(geo, mat);
    room.add(m);
    return m;
  };
  place(
    new THREE.SphereGeometry(30, 32, 16),
    new THREE.MeshBasicMaterial({ color: '#1a1d24', side: THREE.BackSide }),
  );
  for (const [w, h, colour, force, x, y, z, rx, ry, sharp] of LIGHT_BOXES) {
    const mat = new THREE.MeshBasicMaterial({
      color: new THREE.Color(colour).multiplyScalar(force),
      map: sharp ? null : zachteGloed(),
      transparent: true,
      side: THREE.DoubleSide,
      depthWrite: false,
    });
    const box = place(new THREE.PlaneGeometry(w, h), mat);
    box.position.set(x, y, z);
    box.rotation.set(rx, ry, 0);
  }
  return bakeMap(r, room, 0.03).texture;
}

/** The wall behind the car: a warm dusk with lines of light. */
const wallPicture = (): THREE.Texture => {
  const t = canvasTex(1024, 256, (ctx, w, h) => {
    const air = ctx.createLinearGradient(0, 0, 0, h);
    air.addColorStop(0, '#070202');
    air.addColorStop(0.55, '#3a0d09');
    air.addColorStop(1, '#160505');
    ctx.fillStyle = air;
    ctx.fillRect(0, 0, w, h);
    for (let k = 0; k < 16; k++) {
      const line = ctx.createLinearGradient(0, 30, 0, 200);
      line.addColorStop(0, 'rgba(255,90,40,0)');
      line.addColorStop(0.5, 'rgba(255,90,40,0.2)');
      line.addColorStop(1, 'rgba(255,90,40,0)');
      ctx.fillStyle = line;
      ctx.fillRect(30 + 64 * k, 30, 3, 170);
    }
    ctx.fillStyle = 'rgba(255,102,0,0.85)';
    ctx.fillRect(0, 190, w, 3);
  });
  t.wrapS = THREE.RepeatWrapping;
  t.repeat.set(2, 1);
  return t;
};

/** The game's name in letters of light, and what this room is. */
const namePicture = (): THREE.Texture =>
  canvasTex(1400, 160, (ctx, w) => {
    const small = '800 58px "Plus Jakarta Sans", Arial, sans-serif';
    const large = 'italic 800 92px "Plus Jakarta Sans", Arial, sans-serif';
    const name = merkVol().toUpperCase();
    const word = __t('GARAGE');
    const gap = 40;
    ctx.textBaseline = 'middle';
    ctx.font = small;
    const wordWidth = ctx.measureText(word).width;
    ctx.font = large;
    const nameWidth = ctx.measureText(name).width;
    const whole = nameWidth + gap + wordWidth;
    ctx.translate(w / 2, 0);
    ctx.scale(Math.min(1, (w - 140) / whole), 1);
    ctx.translate(-whole / 2, 0);
    ctx.font = small;
    ctx.fillStyle = '#e5e7eb';
    ctx.fillText(word, nameWidth + gap, 88);
    ctx.font = large;
    const fire = ctx.createLinearGradient(0, 40, 0, 124);
    fire.addColorStop(0, '#fff4b8');
    fire.addColorStop(0.35, '#ffb03a');
    fire.addColorStop(0.65, '#ff4d14');
    fire.addColorStop(1, '#a50f0f');
    ctx.fillStyle = fire;
    ctx.shadowColor = '#ff2a00';
    ctx.shadowBlur = 34;
    ctx.fillText(name, 0, 84);
  });

function spot(
  sc: THREE.Scene,
  colour: string,
  reach: number,
  cone: number,
  soft: number,
  place: [number, number, number],
): THREE.SpotLight {
  const l = new THREE.SpotLight(colour, 0, reach, cone, soft, 1.4);
  l.position.set(...place);
  sc.add(l, l.target);
  return l;
}

/** A ring of spots over the turntable, each with its beam. */
function lightRing(sc: THREE.Scene): THREE.SpotLight {
  const R = 5.2;
  const metal = new THREE.MeshStandardMaterial({
    color: '#2a2f38',
    roughness: 0.35,
    metalness: 0.8,
  });
  const group = new THREE.Group();
  for (const y of [4.95, 5.4]) {
    const ring = new THREE.Mesh(new THREE.TorusGeometry(R, 0.045, 8, 96), metal);
    ring.rotation.x = Math.PI / 2;
    ring.position.y = y;
    group.add(ring);
  }
  const box = new THREE.Mesh(
    new THREE.PlaneGeometry(4.6, 1.6),
    new THREE.MeshBasicMaterial({
      color: new THREE.Color(1.4, 1.37, 1.33),
      side: THREE.DoubleSide,
      toneMapped: false,
    }),
  );
  box.rotation.x = Math.PI / 2;
  box.position.y = 5.3;
  group.add(box);

  // Seen from one side only, so flat sheets that face that side look like soft cones.
  const radius = canvasTex(128, 256, (ctx, w, h) => {
    for (let y = 0; y < h; y++) {
      const t = y / h;
      const half = (0.05 + 0.4 * t) * w;
      const width = ctx.createLinearGradient(w / 2 - half, 0, w / 2 + half, 0);
      const light = 0.9 * (1 - t) ** 1.6;
      width.addColorStop(0, 'rgba(255,255,255,0)');
      width.addColorStop(0.5, `rgba(255,255,255,${light})`);
      width.addColorStop(1, 'rgba(255,255,255,0)');
      ctx.fillStyle = width;
      ctx.fillRect(0, y, w, 1);
    }
  });
  const look = new THREE.Vector3(Math.sin(VIEW_ANGLE), 0.15, Math.cos(VIEW_ANGLE));
  const target = new THREE.Vector3(0, 0.6, 0);
  const colours = [
    '#fff1dc',
    '#ffffff',
    '#ff8a3a',
    '#ffffff',
    '#fff1dc',
    '#ff3020',
    '#ffffff',
    '#ff8a3a',
  ];
  colours.forEach((colour, s) => {
    const angle = (s / colours.length) * 2 * Math.PI + 0.2;
    const head = new THREE.Group();
    head.position.set(Math.cos(angle) * R, 4.9, Math.sin(angle) * R);
    const lengte = head.position.distanceTo(target);
    const house = new THREE.Mesh(new THREE.CylinderGeometry(0.17, 0.14, 0.34, 16), metal);
    const lens = new THREE.Mesh(
      new THREE.CircleGeometry(0.13, 20),
      new THREE.MeshBasicMaterial({
        color: new THREE.Color(colour).multiplyScalar(2.2),
        toneMapped: false,
      }),
    );
    lens.position.z = 0.176;
    house.rotation.x = -Math.PI / 2;
    const bundle = new THREE.Mesh(
      new THREE.PlaneGeometry(2.6, lengte),
      new THREE.MeshBasicMaterial({
        color: colour,
        map: radius,
        transparent: true,
        opacity: 0.3,
        blending: THREE.AdditiveBlending,
        side: THREE.DoubleSide,
        depthWrite: false,
        fog: false,
      }),
    );
    const up = head.position.clone().sub(target).normalize();
    const aside = new THREE.Vector3().crossVectors(up, look).normalize();
    bundle.matrixAutoUpdate = false;
    bundle.matrix
      .makeBasis(aside, up, new THREE.Vector3().crossVectors(aside, up))
      .setPosition(head.position.clone().add(target).multiplyScalar(0.5));
    group.add(bundle);
    head.add(house, lens);
    head.lookAt(target);
    group.add(head);
  });
  sc.add(group);
  const above = spot(sc, '#ffffff', 16, 0.55, 0.9, [0, 5.2, 0.2]);
  above.intensity = 30;
  return above;
}

/** Builds the show room into a scene. */
export function bouwStudio(r: THREE.WebGLRenderer, sc: THREE.Scene): Studio {
  const env = guarded('show room reflections', () => makeSurroundings(r)) ?? null;
  sc.environment = env;
  r.toneMappingExposure = 0.95;
  const fog = new THREE.Fog('#0a0303', 12, 26);
  sc.fog = fog;

  const warm = spot(sc, '#fff0dc', 30, 0.5, 0.6, [4.5, 8, 5]);
  warm.target.position.y = 0.5;
  warm.castShadow = true;
  warm.shadow.mapSize.set(1024, 1024);
  warm.shadow.bias = -0.0004;
  const oranje = spot(sc, '#ff7a26', 25, 0.6, 0.8, [-6, 3.5, -5]);
  const rood = spot(sc, '#ff2a18', 25, 0.6, 0.8, [6, 3, -6]);
  const hemel = new THREE.HemisphereLight('#c89080', '#160604', 0.85);
  sc.add(hemel);
  const lampen: StudioLights = { warm, oranje, rood, hemel };

  const wand = new THREE.MeshBasicMaterial({
    map: wallPicture(),
    side: THREE.BackSide,
    fog: false,
  });
  const wall = new THREE.Mesh(new THREE.CylinderGeometry(11, 11, 7, 64, 1, true), wand);
  wall.position.y = 3.2;
  const name = new THREE.Mesh(
    new THREE.PlaneGeometry(8.75, 1),
    new THREE.MeshBasicMaterial({
      map: namePicture(),
      transparent: true,
      fog: false,
      depthWrite: false,
    }),
  );
  name.position.set(-Math.sin(VIEW_ANGLE) * NAME.away, NAME.y, -Math.cos(VIEW_ANGLE) * NAME.away);
  name.rotation.y = VIEW_ANGLE;

  const floor = new THREE.Mesh(
    new THREE.RingGeometry(TURNTABLE_R, 14, 96),
    new THREE.MeshStandardMaterial({
      color: '#150605',
      roughness: 0.62,
      metalness: 0.3,
      transparent: true,
      opacity: 0.93,
      envMap: env,
      envMapIntensity: 0.4,
      shadowSide: THREE.DoubleSide,
    }),
  );
  floor.rotation.x = -Math.PI / 2;
  floor.receiveShadow = true;
  floor.castShadow = true;
  floor.renderOrder = 1;

  const spiegel = new THREE.Group();
  spiegel.scale.y = -1;
  const draai = new THREE.Group();
  const disc = new THREE.Mesh(
    new THREE.CylinderGeometry(TURNTABLE_R, TURNTABLE_R + 0.05, TURNTABLE_TOP, 96),
    new THREE.MeshPhysicalMaterial({
      color: '#1f0907',
      roughness: 0.18,
      metalness: 0.6,
      clearcoat: 1,
      clearcoatRoughness: 0.05,
      envMap: env,
      envMapIntensity: 0.45,
      transparent: true,
      opacity: 0.6,
      shadowSide: THREE.DoubleSide,
    }),
  );
  disc.position.y = TURNTABLE_TOP / 2;
  disc.receiveShadow = true;
  disc.castShadow = true;
  disc.renderOrder = 2;
  draai.add(disc);

  const ring = new THREE.MeshBasicMaterial({
    color: new THREE.Color(1.6, 0.67, 0.1),
    toneMapped: false,
  });
  const led = new THREE.Mesh(new THREE.TorusGeometry(TURNTABLE_R + 0.03, 0.025, 10, 160), ring);
  led.rotation.x = Math.PI / 2;
  led.position.y = 0.06;
  const glow = new THREE.Mesh(
    new THREE.RingGeometry(TURNTABLE_R, 4.6, 128),
    new THREE.MeshBasicMaterial({
      color: '#ff5a00',
      map: zachteGloed(),
      transparent: true,
      opacity: 0.16,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
    }),
  );
  glow.rotation.x = -Math.PI / 2;
  glow.position.y = 0.012;

  if (kwaliteit() !== 'laag') {
    // The image in the floor needs a light of its own; the floor keeps it from the car itself.
    lampen.onder = spot(sc, '#fff0dc', 30, 0.5, 0.6, [4.5, -8, 5]);
    lampen.onder.castShadow = true;
    lampen.onder.shadow.mapSize.set(512, 512);
    lampen.dichtbij = new THREE.PointLight('#ffffff', 0, 14, 1.4);
    sc.add(lampen.dichtbij);
  }

  sc.add(wall, name, floor, spiegel, draai, led, glow);
  if (kwaliteit() !== 'laag') lampen.boven = guarded('show room lights', () => lightRing(sc));
  const flames = makeFlames();
  draai.add(flames.group);
  return { draai, spiegel, env, lampen, ring, wand, fog, flames, name };
}
