/*
 * Builds a round show room in a Three.js scene: lights, a wall with the game's name, a see-through
 * floor and a turntable. Pictures for the wall, the name and the light beams are drawn on
 * canvases, and the reflections are baked once from a separate small scene that is thrown away
 * afterwards. The caller gets back two empty-handed groups to fill and turn, one upright and one
 * upside down below the floor, with the lights and materials it may adjust. Low quality leaves out
 * the light under the floor and the lamp ring.
 */
import * as THREE from 'three';
import { merkVol } from '../core/brand';
import { canvasTex, zachteGloed } from '../core/canvas';
import { bewaak } from '../core/guard';
import { kwaliteit } from '../core/quality';

/** The dark show room in which the player's car stands. Metres, y up, its middle at the origin. */
export interface Studio {
  /** turns with the car */
  draai: THREE.Group;
  /** the car's image in the floor */
  spiegel: THREE.Group;
  /** soft light boxes that the paint reflects; null without a renderer that can make it */
  env: THREE.Texture | null;
  /**
   * Already in the scene and burning at 24, 26 and 22 when the caller gets them; a change of
   * intensity or target works on the room directly.
   */
  lampen: { warm: THREE.SpotLight; oranje: THREE.SpotLight; rood: THREE.SpotLight };
  /**
   * The material and not the mesh: a new colour here recolours the glowing edge of the turntable.
   */
  ring: THREE.MeshBasicMaterial;
}

/** Radius and top of the turntable (m). */
const DRAAI_R = 3.1;
export const DRAAI_TOP = 0.08;
/** The side of the room from which one looks (rad). */
export const KIJKHOEK = 0.25;

/** Light boxes: width, height, colour, strength, place and rotation. */
type Bak = [
  w: number,
  h: number,
  kleur: string,
  kracht: number,
  x: number,
  y: number,
  z: number,
  rx: number,
  ry: number,
];
/**
 * The strength multiplies the colour, so values above 1 make a box brighter than white in the
 * reflections. The farthest corners, those of the 40 by 40 sheet at y = -3, lie about 28.4 m from
 * the middle and so stay inside the sphere of 30 m around them.
 */
const BAKKEN: readonly Bak[] = [
  [22, 10, '#ffffff', 2.2, 0, 9, 0, Math.PI / 2, 0],
  [6, 14, '#fff4e8', 1.6, -12, 4, -2, 0, Math.PI / 2],
  [6, 14, '#ffd2c0', 1.6, 12, 4, 2, 0, -Math.PI / 2],
  [40, 40, '#2a2f38', 1, 0, -3, 0, Math.PI / 2, 0],
  [46, 4, '#d8806a', 0.9, 0, 1.2, -16, 0, 0],
  [24, 1.4, '#ff6a10', 3, 0, 2.2, -15, 0, 0],
  [14, 5, '#ff3a1a', 1, 0, 3, 16, 0, Math.PI],
];

/** What the paint mirrors: a dark room with soft light boxes, seen from its middle. */
function maakOmgeving(r: THREE.WebGLRenderer): THREE.Texture {
  const kamer = new THREE.Scene();
  // Collects what exists only for the baking, to be freed in one go. Disposing a material leaves
  // its texture alone, so the glow map isn't freed with it.
  const weg: { dispose(): void }[] = [];
  const zet = (geo: THREE.BufferGeometry, mat: THREE.MeshBasicMaterial): THREE.Mesh => {
    weg.push(geo, mat);
    const m = new THREE.Mesh(geo, mat);
    kamer.add(m);
    return m;
  };
  // The viewpoint is inside the sphere, so its back faces are the ones to draw.
  zet(
    new THREE.SphereGeometry(30, 32, 16),
    new THREE.MeshBasicMaterial({ color: '#1a1d24', side: THREE.BackSide }),
  );
  for (const [w, h, kleur, kracht, x, y, z, rx, ry] of BAKKEN) {
    const mat = new THREE.MeshBasicMaterial({
      color: new THREE.Color(kleur).multiplyScalar(kracht),
      map: zachteGloed(),
      transparent: true,
      side: THREE.DoubleSide,
      depthWrite: false,
    });
    const bak = zet(new THREE.PlaneGeometry(w, h), mat);
    bak.position.set(x, y, z);
    bak.rotation.set(rx, ry, 0);
  }
  const maker = new THREE.PMREMGenerator(r);
  // The scene is rendered from the origin into a blurred map. Geometry and materials must live
  // until this is done; the map itself outlasts both the generator and the room.
  const kaart = maker.fromScene(kamer, 0.03).texture;
  maker.dispose();
  for (const d of weg) d.dispose();
  return kaart;
}

/** The wall behind the car: a warm dusk with lines of light. */
const wandBeeld = (): THREE.Texture => {
  const t = canvasTex(1024, 256, (ctx, w, h) => {
    const lucht = ctx.createLinearGradient(0, 0, 0, h);
    lucht.addColorStop(0, '#070202');
    lucht.addColorStop(0.55, '#3a0d09');
    lucht.addColorStop(1, '#160505');
    ctx.fillStyle = lucht;
    ctx.fillRect(0, 0, w, h);
    // 16 lines, 64 pixels apart, fill the 1024 pixels: the last starts at 990 and the first of the
    // next repeat at 1054, so the spacing runs on across the seam.
    for (let k = 0; k < 16; k++) {
      const lijn = ctx.createLinearGradient(0, 30, 0, 200);
      lijn.addColorStop(0, 'rgba(255,90,40,0)');
      lijn.addColorStop(0.5, 'rgba(255,90,40,0.2)');
      lijn.addColorStop(1, 'rgba(255,90,40,0)');
      ctx.fillStyle = lijn;
      ctx.fillRect(30 + 64 * k, 30, 3, 170);
    }
    ctx.fillStyle = 'rgba(255,102,0,0.85)';
    ctx.fillRect(0, 190, w, 3);
  });
  // The picture goes round the wall twice, which gives 32 lines; without repeat wrapping the
  // second half would only show the stretched edge pixels.
  t.wrapS = THREE.RepeatWrapping;
  t.repeat.set(2, 1);
  return t;
};

/** The game's name, in letters of light. */
const naamBeeld = (): THREE.Texture =>
  canvasTex(1024, 160, (ctx, w) => {
    ctx.font = 'italic 800 92px "Plus Jakarta Sans", Arial, sans-serif';
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    const vuur = ctx.createLinearGradient(0, 40, 0, 124);
    vuur.addColorStop(0, '#fff4b8');
    vuur.addColorStop(0.35, '#ffb03a');
    vuur.addColorStop(0.65, '#ff4d14');
    vuur.addColorStop(1, '#a50f0f');
    ctx.fillStyle = vuur;
    ctx.shadowColor = '#ff2a00';
    ctx.shadowBlur = 34;
    // The last argument is the greatest width: a longer name is squeezed to 980 of the 1024 pixels
    // instead of being cut off.
    ctx.fillText(merkVol().toUpperCase(), w / 2, 84, 980);
  });

function spot(
  sc: THREE.Scene,
  kleur: string,
  bereik: number,
  kegel: number,
  zacht: number,
  plek: [number, number, number],
): THREE.SpotLight {
  // Starts at intensity 0, so a spot stays dark until the caller sets it. The target joins the
  // scene too, because otherwise moving it wouldn't update the direction of the light.
  const l = new THREE.SpotLight(kleur, 0, bereik, kegel, zacht, 1.4);
  l.position.set(...plek);
  sc.add(l, l.target);
  return l;
}

/** A ring of spots over the turntable, each with its beam. */
function spant(sc: THREE.Scene): void {
  const R = 5.2;
  const metaal = new THREE.MeshStandardMaterial({
    color: '#2a2f38',
    roughness: 0.35,
    metalness: 0.8,
  });
  const groep = new THREE.Group();
  for (const y of [4.95, 5.4]) {
    const ring = new THREE.Mesh(new THREE.TorusGeometry(R, 0.045, 8, 96), metaal);
    ring.rotation.x = Math.PI / 2;
    ring.position.y = y;
    groep.add(ring);
  }
  const bak = new THREE.Mesh(
    new THREE.PlaneGeometry(4.6, 1.6),
    new THREE.MeshBasicMaterial({
      color: new THREE.Color(1.4, 1.37, 1.33),
      side: THREE.DoubleSide,
      toneMapped: false,
    }),
  );
  bak.rotation.x = Math.PI / 2;
  bak.position.y = 5.3;
  groep.add(bak);

  // Seen from one side only, so flat sheets that face that side look like soft cones.
  const straal = canvasTex(128, 256, (ctx, w, h) => {
    // Draws the beam row by row, from narrow and bright at the lamp to wide and dark at the far
    // end. On 128 pixels the half width grows from 6.4 to just under 57.6, so the sides fade out
    // before the edge at 64; halfway down the opacity is about 0.3. It is white, so the material's
    // colour tints it.
    for (let y = 0; y < h; y++) {
      const t = y / h;
      const half = (0.05 + 0.4 * t) * w;
      const breed = ctx.createLinearGradient(w / 2 - half, 0, w / 2 + half, 0);
      const licht = 0.9 * (1 - t) ** 1.6;
      breed.addColorStop(0, 'rgba(255,255,255,0)');
      breed.addColorStop(0.5, `rgba(255,255,255,${licht})`);
      breed.addColorStop(1, 'rgba(255,255,255,0)');
      ctx.fillStyle = breed;
      ctx.fillRect(0, y, w, 1);
    }
  });
  const kijk = new THREE.Vector3(Math.sin(KIJKHOEK), 0.15, Math.cos(KIJKHOEK));
  const doel = new THREE.Vector3(0, 0.6, 0);
  const kleuren = [
    '#fff1dc',
    '#ffffff',
    '#ff8a3a',
    '#ffffff',
    '#fff1dc',
    '#ff3020',
    '#ffffff',
    '#ff8a3a',
  ];
  kleuren.forEach((kleur, s) => {
    // Eight lamps stand 45 degrees apart, shifted by 0.2 rad. They share one radius and height, so
    // each beam is about 6.75 m long.
    const hoek = (s / kleuren.length) * 2 * Math.PI + 0.2;
    const kop = new THREE.Group();
    kop.position.set(Math.cos(hoek) * R, 4.9, Math.sin(hoek) * R);
    const lengte = kop.position.distanceTo(doel);
    const huis = new THREE.Mesh(new THREE.CylinderGeometry(0.17, 0.14, 0.34, 16), metaal);
    const lens = new THREE.Mesh(
      new THREE.CircleGeometry(0.13, 20),
      new THREE.MeshBasicMaterial({
        color: new THREE.Color(kleur).multiplyScalar(2.2),
        toneMapped: false,
      }),
    );
    lens.position.z = 0.176;
    // Lays the cylinder along the z axis with its narrow end forward. The lens at 0.176 sits just
    // outside that end, which lies at 0.17, and lookAt below turns this +z side to the turntable.
    huis.rotation.x = -Math.PI / 2;
    const bundel = new THREE.Mesh(
      new THREE.PlaneGeometry(2.6, lengte),
      new THREE.MeshBasicMaterial({
        color: kleur,
        map: straal,
        transparent: true,
        opacity: 0.3,
        blending: THREE.AdditiveBlending,
        side: THREE.DoubleSide,
        depthWrite: false,
        fog: false,
      }),
    );
    const omhoog = kop.position.clone().sub(doel).normalize();
    // Stands square to both the beam and the viewing direction. With it the sheet runs along the
    // beam and turns its face to the viewer as far as that allows.
    const opzij = new THREE.Vector3().crossVectors(omhoog, kijk).normalize();
    // Without this, Three.js would rebuild the matrix from position, rotation and scale and lose
    // the basis set here. The centre is halfway between lamp and target, so the sheet reaches
    // exactly from one to the other.
    bundel.matrixAutoUpdate = false;
    bundel.matrix
      .makeBasis(opzij, omhoog, new THREE.Vector3().crossVectors(opzij, omhoog))
      .setPosition(kop.position.clone().add(doel).multiplyScalar(0.5));
    groep.add(bundel);
    kop.add(huis, lens);
    kop.lookAt(doel);
    groep.add(kop);
  });
  sc.add(groep);
  // The eight lamps above are only drawn and light nothing; this spot is the real light that
  // belongs to them.
  const boven = spot(sc, '#ffffff', 16, 0.55, 0.9, [0, 5.2, 0.2]);
  boven.intensity = 30;
}

/** Builds the show room into a scene. */
export function bouwStudio(r: THREE.WebGLRenderer, sc: THREE.Scene): Studio {
  const env = bewaak('show room reflections', () => maakOmgeving(r)) ?? null;
  sc.environment = env;
  r.toneMappingExposure = 0.95;
  sc.fog = new THREE.Fog('#0a0303', 12, 26);

  const warm = spot(sc, '#fff0dc', 30, 0.5, 0.6, [4.5, 8, 5]);
  warm.target.position.y = 0.5;
  warm.castShadow = true;
  warm.shadow.mapSize.set(1024, 1024);
  warm.shadow.bias = -0.0004;
  const oranje = spot(sc, '#ff7a26', 25, 0.6, 0.8, [-6, 3.5, -5]);
  const rood = spot(sc, '#ff2a18', 25, 0.6, 0.8, [6, 3, -6]);
  warm.intensity = 24;
  oranje.intensity = 26;
  rood.intensity = 22;
  sc.add(new THREE.HemisphereLight('#c89080', '#160604', 0.85));

  const wand = new THREE.Mesh(
    new THREE.CylinderGeometry(11, 11, 7, 64, 1, true),
    new THREE.MeshBasicMaterial({ map: wandBeeld(), side: THREE.BackSide, fog: false }),
  );
  // The wall is 7 m high and so runs from -0.3 to 6.7, its lower edge hidden below the floor.
  wand.position.y = 3.2;
  const naam = new THREE.Mesh(
    new THREE.PlaneGeometry(6.4, 1),
    new THREE.MeshBasicMaterial({
      map: naamBeeld(),
      transparent: true,
      fog: false,
      depthWrite: false,
    }),
  );
  // Opposite the viewing side and turned towards it. Its side edges come to about 10.7 m from the
  // middle, just within the wall at 11.
  naam.position.set(-Math.sin(KIJKHOEK) * 10.2, 3.3, -Math.cos(KIJKHOEK) * 10.2);
  naam.rotation.y = KIJKHOEK;

  // The hole leaves room for the turntable, and the slight transparency lets the mirrored car show
  // through. It casts shadows from both faces, so shadow-casting lights above and below are
  // stopped alike.
  const vloer = new THREE.Mesh(
    new THREE.RingGeometry(DRAAI_R, 14, 96),
    new THREE.MeshStandardMaterial({
      color: '#150605',
      roughness: 0.62,
      metalness: 0.3,
      transparent: true,
      opacity: 0.93,
      envMapIntensity: 0.4,
      shadowSide: THREE.DoubleSide,
    }),
  );
  vloer.rotation.x = -Math.PI / 2;
  vloer.receiveShadow = true;
  vloer.castShadow = true;
  vloer.renderOrder = 1;

  const spiegel = new THREE.Group();
  // Flips the content in the plane y = 0: what is put in at height 1 appears at -1. The group
  // isn't part of the turntable, so it needs the same rotation about y as the car.
  spiegel.scale.y = -1;
  const draai = new THREE.Group();
  const schijf = new THREE.Mesh(
    new THREE.CylinderGeometry(DRAAI_R, DRAAI_R + 0.05, DRAAI_TOP, 96),
    new THREE.MeshPhysicalMaterial({
      color: '#1f0907',
      roughness: 0.18,
      metalness: 0.6,
      clearcoat: 1,
      clearcoatRoughness: 0.05,
      transparent: true,
      opacity: 0.6,
      shadowSide: THREE.DoubleSide,
    }),
  );
  // A cylinder is centred on its own middle, so half its thickness puts the underside at 0 and the
  // top at DRAAI_TOP.
  schijf.position.y = DRAAI_TOP / 2;
  schijf.receiveShadow = true;
  schijf.castShadow = true;
  // Drawn after the floor, which has 1, so the two transparent surfaces blend in a fixed order.
  schijf.renderOrder = 2;
  draai.add(schijf);

  const ring = new THREE.MeshBasicMaterial({
    color: new THREE.Color(1.6, 0.67, 0.1),
    toneMapped: false,
  });
  const led = new THREE.Mesh(new THREE.TorusGeometry(DRAAI_R + 0.03, 0.025, 10, 160), ring);
  led.rotation.x = Math.PI / 2;
  led.position.y = 0.06;
  const gloed = new THREE.Mesh(
    new THREE.RingGeometry(DRAAI_R, 4.6, 128),
    new THREE.MeshBasicMaterial({
      color: '#ff5a00',
      map: zachteGloed(),
      transparent: true,
      opacity: 0.16,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
    }),
  );
  gloed.rotation.x = -Math.PI / 2;
  // Just above the floor, since two surfaces at the same height would flicker through each other.
  gloed.position.y = 0.012;

  if (kwaliteit() !== 'laag') {
    // The image in the floor needs a light of its own; the floor keeps it from the car itself.
    const onder = spot(sc, '#fff0dc', 30, 0.5, 0.6, [4.5, -8, 5]);
    onder.intensity = 34;
    onder.castShadow = true;
    onder.shadow.mapSize.set(512, 512);
  }

  sc.add(wand, naam, vloer, spiegel, draai, led, gloed);
  if (kwaliteit() !== 'laag') bewaak('show room lights', () => spant(sc));
  return { draai, spiegel, env, lampen: { warm, oranje, rood }, ring };
}
