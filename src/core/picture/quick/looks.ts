/**
 * What materials tell their shader programs, so that it can be told without asking the renderer: colours
 * and numbers as they are now, and the textures that were bound last.
 */
import * as THREE from 'three';

export type Textures = [place: number, kind: number, texture: WebGLTexture];

/** A value that a program is told, as the renderer keeps it. */
interface Told {
  id: string;
  setValue: (gl: WebGL2RenderingContext, value: unknown) => void;
}

interface Value {
  value: unknown;
}

export interface Program {
  program: unknown;
  getUniforms: () => { map: Partial<Record<string, Told>> };
  getAttributes: () => Record<string, { location: number }>;
}

/** What the renderer keeps about a material that it has drawn. */
export interface Kept {
  currentProgram: Program;
  uniforms: Record<string, Value>;
  uniformsList: Told[];
  receiveShadow: boolean;
}

/** What a material tells its program as it is, and which may change at any time. */
interface Settings {
  opacity: number;
  alphaTest: number;
  color?: THREE.Color;
  emissive?: THREE.Color;
  emissiveIntensity?: number;
  roughness?: number;
  metalness?: number;
  envMapIntensity?: number;
  clearcoat?: number;
  clearcoatRoughness?: number;
  rotation?: number;
  map?: THREE.Texture | null;
  alphaMap?: THREE.Texture | null;
  emissiveMap?: THREE.Texture | null;
  bumpMap?: THREE.Texture | null;
  normalMap?: THREE.Texture | null;
  roughnessMap?: THREE.Texture | null;
  metalnessMap?: THREE.Texture | null;
  aoMap?: THREE.Texture | null;
  envMap?: THREE.Texture | null;
}

const NUMBERS = [
  'opacity',
  'alphaTest',
  'roughness',
  'metalness',
  'envMapIntensity',
  'clearcoat',
  'clearcoatRoughness',
  'rotation',
] as const;
const MAPS = [
  'map',
  'alphaMap',
  'emissiveMap',
  'bumpMap',
  'normalMap',
  'roughnessMap',
  'metalnessMap',
  'aoMap',
  'envMap',
] as const;

/** Values of the air and the lights, which the renderer finds for all programs alike. */
const AIR = new Set([
  ...Object.keys(THREE.UniformsLib.lights),
  ...Object.keys(THREE.UniformsLib.fog),
  'toneMappingExposure',
]);
/** Programs that are told one of these by themselves need to hear it for each camera. */
const BY_CAMERA = ['projectionMatrix', 'viewMatrix', 'cameraPosition', 'directionalLights'];

export const isKept = (o: unknown): o is Kept =>
  typeof o === 'object' && !!o && 'currentProgram' in o && 'uniforms' in o && 'uniformsList' in o;

/** A program, and what it was told last. */
export interface Ready {
  program: Program;
  look: MaterialLook | null;
  air: number;
  /** how far its camera saw (m) */
  far: number;
  /** the measure of depth, of programs whose cameras see very far */
  depth?: Told;
  place?: Told;
  placeInView?: Told;
  turnInView?: Told;
  shaded?: Told;
  /** of sprites */
  centre?: Told;
}

const glow = new THREE.Color();

/** Of what a finish is made besides, by the value that the program is told: it hardly ever changes. */
const FINISH: Readonly<Record<string, readonly string[]>> = {
  sheenColor: ['sheenColor', 'sheen'],
  anisotropyVector: ['anisotropy', 'anisotropyRotation'],
  totalSize: ['dashSize', 'gapSize'],
};

/** A field of a material as it was when it was drawn. */
type Finish = [name: string, value: number | THREE.Color | THREE.Vector2];

function finishOf(material: THREE.Material, told: string): Finish[] {
  return (FINISH[told] ?? [told]).flatMap((name): Finish[] => {
    const value: unknown = Reflect.get(material, name);
    if (value instanceof THREE.Color || value instanceof THREE.Vector2)
      return [[name, value.clone()]];
    return typeof value === 'number' ? [[name, value]] : [];
  });
}

const isAsBefore = (material: THREE.Material, [name, value]: Finish): boolean => {
  const now: unknown = Reflect.get(material, name);
  if (typeof value === 'number') return now === value;
  return value instanceof THREE.Color
    ? now instanceof THREE.Color && value.equals(now)
    : now instanceof THREE.Vector2 && value.equals(now);
};

type MapOf = [name: (typeof MAPS)[number], texture: THREE.Texture, version: number];

const isTextures = (value: unknown): boolean =>
  Array.isArray(value) && value[0] instanceof THREE.Texture;

/** The version of a texture that was drawn; none while its picture is on its way. */
const versionOf = (texture: THREE.Texture): number => {
  const picture: unknown = texture.image;
  return picture instanceof HTMLImageElement && !picture.complete ? -1 : texture.version;
};

/** What a material looks like to its program. */
export class MaterialLook {
  readonly version: number;
  /** whether it can be told without the renderer */
  readonly steady: boolean;
  textures: Textures[] = [];
  /** the pictures in which its textures were last compared and its program last heard of it */
  private asked = -1;
  private holds = false;
  told = -1;

  private readonly numbers: [Told, (typeof NUMBERS)[number]][] = [];
  private readonly others: [Told, Value][] = [];
  private readonly maps: MapOf[] = [];
  private readonly moved: [Told, MapOf][] = [];
  private readonly pictures: [Value, THREE.Texture, version: number][] = [];
  private readonly toldFinish: string[] = [];
  private finish: Finish[] = [];
  private readonly colour: Told | undefined;
  private readonly glow: Told | undefined;

  constructor(
    readonly material: Settings & THREE.Material,
    readonly ready: Ready,
    { uniforms, uniformsList }: Kept,
  ) {
    this.version = material.version;
    let steady = BY_CAMERA.every((name) => !ready.program.getUniforms().map[name]);
    const shader = material instanceof THREE.ShaderMaterial;
    for (const name of MAPS) {
      const map = material[name];
      if (!shader && map) this.maps.push([name, map, map.version]);
    }
    for (const told of uniformsList) {
      const { id } = told;
      const value = uniforms[id];
      const number = NUMBERS.find((name) => name === id);
      const map = this.maps.find(([name]) => id === `${name}Transform`);
      if (AIR.has(id) || this.maps.some(([name]) => name === id)) continue;
      if (!shader && number) this.numbers.push([told, number]);
      else if (!shader && id === 'diffuse') this.colour = told;
      else if (!shader && id === 'emissive') this.glow = told;
      else if (map) this.moved.push([told, map]);
      else if (value.value instanceof THREE.Texture)
        this.pictures.push([value, value.value, value.value.version]);
      else if (value.value === null || isTextures(value.value)) steady = false;
      else {
        this.others.push([told, value]);
        if (!shader && finishOf(material, id).length > 0) this.toldFinish.push(id);
      }
    }
    const films = [...this.maps, ...this.pictures].some(([, t]) => t instanceof THREE.VideoTexture);
    this.steady = steady && !films;
  }

  /** Whether its textures are those with which it was drawn; `renew` hands over their new pictures. */
  same(m: THREE.Material, picture: number, renew: (texture: THREE.Texture) => boolean): boolean {
    if (m !== this.material) return false;
    if (this.asked !== picture) {
      this.asked = picture;
      this.holds = this.sameTextures(renew);
    }
    return this.holds;
  }

  /** Somebody may have changed it in the middle of a picture. */
  askAnew(): void {
    this.asked = this.told = -1;
  }

  private sameTextures(renew: (texture: THREE.Texture) => boolean): boolean {
    const { material, maps, pictures, finish } = this;
    if (material.version !== this.version) return false;
    for (let k = 0; k < finish.length; k++) if (!isAsBefore(material, finish[k])) return false;
    for (let k = 0; k < maps.length; k++) {
      const [name, texture, version] = maps[k];
      if (material[name] !== texture) return false;
      if (texture.version !== version) {
        if (!renew(texture)) return false;
        maps[k][2] = texture.version;
      }
    }
    for (let k = 0; k < pictures.length; k++) {
      const [value, texture, version] = pictures[k];
      if (value.value !== texture) return false;
      if (texture.version !== version) {
        if (!renew(texture)) return false;
        pictures[k][2] = texture.version;
      }
    }
    return true;
  }

  /** Remembers the textures with which it was drawn just now. */
  drawn(picture: number, textures: readonly Textures[]): void {
    for (const map of this.maps) {
      const now = this.material[map[0]];
      if (now) map[1] = now;
      map[2] = versionOf(map[1]);
    }
    for (const own of this.pictures) {
      if (own[0].value instanceof THREE.Texture) own[1] = own[0].value;
      own[2] = versionOf(own[1]);
    }
    this.finish = this.toldFinish.flatMap((id) => finishOf(this.material, id));
    this.textures = textures.slice();
    this.asked = this.told = picture;
    this.holds = true;
  }

  /** Tells its program everything but textures; what is as before costs next to nothing. */
  tell(gl: WebGL2RenderingContext): void {
    const { material, numbers, others, moved } = this;
    for (let k = 0; k < numbers.length; k++) numbers[k][0].setValue(gl, material[numbers[k][1]]);
    for (let k = 0; k < others.length; k++) others[k][0].setValue(gl, others[k][1].value);
    for (let k = 0; k < moved.length; k++) {
      const [told, [, map]] = moved[k];
      if (map.matrixAutoUpdate) map.updateMatrix();
      told.setValue(gl, map.matrix);
    }
    this.colour?.setValue(gl, material.color);
    if (this.glow && material.emissive)
      this.glow.setValue(
        gl,
        glow.copy(material.emissive).multiplyScalar(material.emissiveIntensity ?? 1),
      );
  }
}
