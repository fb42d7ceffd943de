import * as THREE from 'three';
import { canvasTex, straal } from './canvas';
import { chain } from './chain';
import { geometry, instanties } from './geometry';
import { bewaak, meldFout } from './guard';
import { V3, type Vec3 } from './math';
import { deelMesh, type MeshData, type MeshInstance } from './mesh';
import { kwaliteit } from './quality';
import { reflectieScene } from './reflection';
import { deelMateriaal, geefBoomVrij } from './release';
import { maakRenderer } from './renderer';
import type { Theme } from './theme';
import { filmisch } from './tone';

/** Half the side of the square around the player that gets shadows (m). */
const SCHADUW_HALF = 34;
/** Distance of the shadow camera from the player (m). */
const SCHADUW_AFSTAND = 60;
const ZON_AFSTAND = 2300;
/** Small objects beyond this aren't drawn (m). */
const KLEIN_ZICHT = 330;
/** Turn of the clouds (rad per millisecond of page time): once in about 30 minutes. */
const WOLKEN_DRAAI = 0.0000035;
/** Least and greatest side of the ground cells into which large meshes are cut (m). */
const BROK = 260;
const BROK_MAX = 8 * BROK;
/**
 * A cell with more triangles than this is cut again: fewer aren't worth a draw of their own. The
 * second is for what is drawn at any distance.
 */
const BROK_VOL = 6000;
const BROK_VOL_VER = 10000;

/**
 * What moves in the world of the running race: called with the page's time (s) before each picture.
 * A new race empties the list.
 */
export const decorAnim: ((t: number) => void)[] = [];

/** What features keep outside the race group; each entry is emptied when a race is cleared. */
export const RACE_LIJSTEN: { naam: string; leeg: () => void }[] = [];

const foutenDezeRace = new Set<string>();

/** Hidden at a distance by `render`; one of two marks in the object's user data tells how. */
function zichtbaar(o: THREE.Object3D, oog: THREE.Vector3, grens: number): boolean {
  if (o.userData.klein) {
    const kc: THREE.Vector3 = o.userData.kc;
    return kc.distanceToSquared(oog) < KLEIN_ZICHT * KLEIN_ZICHT;
  }
  if (!(o instanceof THREE.Mesh)) return true;
  for (const kind of o.children) if (kind instanceof THREE.InstancedMesh) return true;
  const bol: THREE.Sphere | null =
    o instanceof THREE.InstancedMesh ? o.boundingSphere : o.geometry.boundingSphere;
  const zicht = Math.min(grens, o.userData.zicht ?? grens);
  return bol ? bol.center.distanceTo(oog) - bol.radius < zicht : o.visible;
}

/** Draws one frame. Films and show layers lie around it. */
export const tekenBeeld = chain((e: Engine): void => {
  const oog = e.camera.position;
  const mist = e.scene.fog;
  if (mist instanceof THREE.Fog && mist.far) {
    const grens = mist.far * 1.04;
    for (const o of e._brokken) o.visible = zichtbaar(o, oog, grens);
  }
  const nu = performance.now();
  if (e.sky) {
    e.sky.position.copy(oog);
    const wolken: THREE.Object3D | undefined = e.sky.userData.wolken;
    if (wolken) wolken.rotation.y = nu * WOLKEN_DRAAI;
  }
  for (const beweeg of decorAnim) {
    try {
      beweeg(nu / 1000);
    } catch (fout) {
      meldFout(`moving decor ${beweeg.name}`, fout, foutenDezeRace);
    }
  }
  const d = e._sunDir;
  if (d) e.sunSprite.position.set(d[0], d[1], d[2]).multiplyScalar(ZON_AFSTAND).add(oog);
  if (e.composer) e.composer.render();
  else e.renderer.render(e.scene, e.camera);
});

/** The single layer between the game's mesh records and the 3D renderer. One per page. */
export class Engine {
  readonly renderer: THREE.WebGLRenderer;
  readonly scene = new THREE.Scene();
  readonly camera = new THREE.PerspectiveCamera(62, 1, 0.3, 3200);
  /** the world: vertex colours, matt */
  readonly material: THREE.MeshStandardMaterial;
  /** lamps, windows: vertex colours without light */
  readonly zelfLicht: THREE.MeshBasicMaterial;
  readonly carMaterial: THREE.MeshPhysicalMaterial;
  readonly hemi = new THREE.HemisphereLight(0xffffff, 0x222222, 1.6);
  readonly sun = new THREE.DirectionalLight(0xffffff, 2.3);
  sky: THREE.Group | null = null;
  readonly sunSprite: THREE.Sprite;
  /** 1 x 1 m, flat; each car scales one to its footprint */
  readonly contactShadowGeo: THREE.PlaneGeometry;
  readonly contactShadowMat: THREE.MeshBasicMaterial;
  /** everything that belongs to one race */
  raceGroup = new THREE.Group();
  /** size last applied by fitCanvases */
  _lastW = 0;
  _lastH = 0;
  _lastDpr = 0;
  /** pieces that `render` may hide at a distance */
  _brokken: THREE.Object3D[] = [];
  envRT: THREE.WebGLRenderTarget | null = null;
  _sunDir: Vec3 | null = null;
  /** post-processing, when there is any */
  composer: {
    render(): void;
    setSize(w: number, h: number): void;
    setPixelRatio(r: number): void;
  } | null = null;

  constructor(
    canvas: HTMLCanvasElement,
    /** builds the sky of a theme */
    readonly bouwHemel: (theme: Theme) => THREE.Group,
  ) {
    const q = kwaliteit();
    this.renderer = maakRenderer({
      canvas,
      antialias: true,
      logarithmicDepthBuffer: q === 'hoog' || q === 'ultra',
    });
    this.renderer.shadowMap.enabled = true;
    this.renderer.shadowMap.type = THREE.PCFShadowMap;
    this.camera.up.set(0, 1, 0);

    const wereld = { vertexColors: true, fog: true, side: THREE.DoubleSide };
    this.material = deelMateriaal(
      new THREE.MeshStandardMaterial({ ...wereld, roughness: 0.94, metalness: 0 }),
    );
    this.zelfLicht = deelMateriaal(new THREE.MeshBasicMaterial(wereld));
    this.carMaterial = deelMateriaal(
      new THREE.MeshPhysicalMaterial({
        ...wereld,
        roughness: 0.34,
        metalness: 0.22,
        clearcoat: 1,
        clearcoatRoughness: 0.06,
        envMapIntensity: 0.95,
      }),
    );

    this.sun.castShadow = true;
    this.sun.shadow.mapSize.set(1536, 1536);
    this.sun.shadow.bias = -0.0015;
    this.sun.shadow.normalBias = 0.03;
    const blik = this.sun.shadow.camera;
    blik.near = 1;
    blik.far = 90;
    blik.left = blik.bottom = -SCHADUW_HALF;
    blik.right = blik.top = SCHADUW_HALF;
    this.scene.add(this.hemi, this.sun, this.sun.target);

    this.sunSprite = new THREE.Sprite(
      new THREE.SpriteMaterial({
        map: canvasTex(128, 128, (ctx) =>
          straal(ctx, 128, 0, [
            [0, 'rgba(255,255,255,1)'],
            [0.3, 'rgba(255,240,200,0.85)'],
            [1, 'rgba(255,240,200,0)'],
          ]),
        ),
        transparent: true,
        depthWrite: false,
        fog: false,
        blending: THREE.AdditiveBlending,
      }),
    );
    this.sunSprite.scale.setScalar(520);
    this.sunSprite.renderOrder = -1;
    this.scene.add(this.sunSprite);

    this.contactShadowGeo = new THREE.PlaneGeometry(1, 1);
    this.contactShadowGeo.rotateX(-Math.PI / 2);
    this.contactShadowMat = deelMateriaal(
      new THREE.MeshBasicMaterial({
        map: canvasTex(128, 128, (ctx) => {
          // Dark under the whole car, and soft around it: boxes of which each darkens a little.
          ctx.fillStyle = 'rgba(0,0,0,0.075)';
          for (let i = 0; i < 24; i++) {
            ctx.beginPath();
            ctx.roundRect(2 + i, 2 + 0.8 * i, 124 - 2 * i, 124 - 1.6 * i, 30 - 0.6 * i);
            ctx.fill();
          }
        }),
        transparent: true,
        depthWrite: false,
        fog: false,
      }),
    );
    this.scene.add(this.raceGroup);
  }

  geometry(m: MeshData): THREE.BufferGeometry {
    return geometry(m);
  }

  mesh(m: MeshData, materiaal: THREE.Material = this.material): THREE.Mesh {
    const o = new THREE.Mesh(geometry(m), materiaal);
    o.castShadow = true;
    o.receiveShadow = true;
    return o;
  }

  instanced(
    m: MeshData,
    kopieen: readonly MeshInstance[],
    materiaal: THREE.Material = this.material,
  ): THREE.InstancedMesh {
    return instanties(geometry(m), materiaal, kopieen);
  }

  /** Releases the last race and returns the empty group for the next. */
  clearRace(): THREE.Group {
    for (const lijst of RACE_LIJSTEN) bewaak(`clearing ${lijst.naam}`, lijst.leeg);
    decorAnim.length = 0;
    foutenDezeRace.clear();
    const oud = this.raceGroup;
    this.scene.remove(oud);
    this._brokken = [];
    this.raceGroup = new THREE.Group();
    this.scene.add(this.raceGroup);
    bewaak('releasing the last race', () => {
      geefBoomVrij(oud);
      oud.clear();
    });
    return this.raceGroup;
  }

  /** Light, fog, sky, reflections and sun of a theme. */
  setTheme(theme: Theme): void {
    const kleur = ([r, g, b]: Vec3) => new THREE.Color(r, g, b);
    this.scene.fog = new THREE.Fog(
      kleur(filmisch(theme.fogCol)),
      theme.fogNear || 160,
      theme.fogFar || 900,
    );
    this.hemi.color.copy(kleur(theme.ambTop));
    this.hemi.groundColor.copy(kleur(theme.ambBot));
    this.hemi.intensity = theme.luchtI || 1.6;
    this.sun.color.copy(kleur(theme.sunCol));
    this.sun.intensity = theme.zonI || 2.3;
    this.sun.position.set(...theme.sunDir).multiplyScalar(120);

    if (this.sky) {
      this.scene.remove(this.sky);
      geefBoomVrij(this.sky);
    }
    this.sky = this.bouwHemel(theme);
    this.scene.add(this.sky);

    bewaak('reflections of the sky', () => this.vangSpiegeling(theme));
    this.sunSprite.material.color.copy(kleur(theme.sunGlow));
    this.sunSprite.visible = !theme.regen;
    this._sunDir = theme.sunDir;
  }

  /** Prefilters the theme's sky into the reflections of the car paint. */
  private vangSpiegeling(theme: Theme): void {
    const scene = reflectieScene(theme, this.bouwHemel(theme));
    const filter = new THREE.PMREMGenerator(this.renderer);
    const nieuw = filter.fromScene(scene, 0.02, 0.1, 6000);
    this.envRT?.dispose();
    this.envRT = nieuw;
    this.carMaterial.envMap = nieuw.texture;
    this.carMaterial.needsUpdate = true;
    geefBoomVrij(scene);
    filter.dispose();
  }

  /** Page pixels; the canvas's own page size is left alone. */
  resize(w: number, h: number, ratio: number): void {
    const r = ratio || 1;
    const bw = Math.max(1, w);
    const bh = Math.max(1, h);
    this.renderer.setPixelRatio(r);
    this.renderer.setSize(bw, bh, false);
    this.composer?.setPixelRatio(r);
    this.composer?.setSize(bw, bh);
    this.camera.aspect = w / bh;
    this.camera.updateProjectionMatrix();
  }

  /**
   * Moves the shadow camera to a point. It moves by whole texels across the sun's direction, so
   * that shadow edges don't crawl.
   */
  followShadow(focus: Vec3): void {
    const d = this._sunDir;
    if (!d) return;
    const blik = this.sun.shadow.camera;
    const texel = (blik.right - blik.left) / this.sun.shadow.mapSize.x;
    const u = V3.norm(V3.cross(Math.abs(d[1]) > 0.99 ? [1, 0, 0] : [0, 1, 0], d));
    const v = V3.cross(d, u);
    const langsU = Math.round(V3.dot(focus, u) / texel) * texel;
    const langsV = Math.round(V3.dot(focus, v) / texel) * texel;
    const langsD = V3.dot(focus, d);
    const doel = this.sun.target.position;
    doel.set(
      u[0] * langsU + v[0] * langsV + d[0] * langsD,
      u[1] * langsU + v[1] * langsV + d[1] * langsD,
      u[2] * langsU + v[2] * langsV + d[2] * langsD,
    );
    this.sun.position.set(d[0], d[1], d[2]).multiplyScalar(SCHADUW_AFSTAND).add(doel);
    this.sun.target.updateMatrixWorld();
  }

  render(): void {
    tekenBeeld(this);
  }
}

/** The page's one Engine; null before the first race. */
export let engine: Engine | null = null;

/** Makes the page's Engine, or returns the one there is. */
export function maakEngine(
  canvas: HTMLCanvasElement,
  bouwHemel: (theme: Theme) => THREE.Group,
): Engine {
  engine ??= new Engine(canvas, bouwHemel);
  return engine;
}

/** Pieces of a mesh in ground cells, small where there is much in them. */
const deelBrokken = (m: MeshData, cel: number, vol: number): MeshData[] =>
  deelMesh(m, cel).flatMap((stuk) =>
    stuk.i.length > 3 * vol && cel > BROK ? deelBrokken(stuk, cel / 2, vol) : [stuk],
  );

/**
 * Adds a large mesh in ground cells, so that the renderer can skip what is out of sight. With
 * `verberg` cells are hidden in the fog, or already from that distance (m).
 */
export function voegBrokkenToe(
  e: Engine,
  groep: THREE.Object3D,
  m: MeshData,
  materiaal: THREE.Material = e.material,
  werptSchaduw = false,
  verberg: boolean | number = false,
): void {
  const cel = typeof verberg === 'number' ? BROK : BROK_MAX;
  for (const stuk of deelBrokken(m, cel, verberg ? BROK_VOL : BROK_VOL_VER)) {
    const o = e.mesh(stuk, materiaal);
    o.castShadow = werptSchaduw;
    o.geometry.computeBoundingSphere();
    if (verberg) o.userData.brok = true;
    if (typeof verberg === 'number') o.userData.zicht = verberg;
    groep.add(o);
  }
}
