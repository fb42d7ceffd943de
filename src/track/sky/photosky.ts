/**
 * Skies from pictures: a panorama around the world, turned so that its sun stands where the theme's
 * light comes from, and the theme's sky and fog colours to go with it. A race fetches its picture
 * before it is lit; where there is none, the painted sky stays.
 */
import * as THREE from 'three';
import { fetchPicture, Shelf } from '../../core/base/files';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import { asBackdrop } from '../../core/picture/backdrop';
import { gfx2Aan } from '../../core/picture/photolayer';
import { exposureOf, lightFor, linear } from '../../core/picture/tone';
import skies from '../../data/skies.json';
import type { Theme } from '../model/types';

interface SkyPicture {
  /** where the sun stands, as a share of the picture's width */
  zonU: number;
  /** how far the picture's lower edge lies below the horizon (degrees) */
  onder: number;
  /** what the screen shows at the horizon, halfway up and overhead */
  hor: number[];
  mid: number[];
  top: number[];
  nacht?: number;
}

export const GFX2_LUCHT: Readonly<Record<string, SkyPicture>> = skies;
/** The sky of every rainy day. */
const RAIN = 'regen';
/** From this star strength on it is night, and the rain clouds are painted. */
const NIGHT = 0.8;

const DOME_RADIUS = 2600;
/** The widest picture for devices with little memory (px). */
const WIDTH_LOW = 2048;

/** The pictures that races may show, by name. */
const GFX2_TEX = new Map<string, THREE.Texture>();

async function loadSky(name: string, most = Infinity): Promise<THREE.Texture> {
  const picture = await fetchPicture(`${import.meta.env.BASE_URL}skies/${name}.webp`);
  let image: HTMLImageElement | HTMLCanvasElement = picture;
  if (picture.width > most) {
    image = document.createElement('canvas');
    image.width = most;
    image.height = Math.round((picture.height * most) / picture.width);
    image.getContext('2d')?.drawImage(picture, 0, 0, image.width, image.height);
  }
  const tex = new THREE.Texture(image);
  tex.colorSpace = THREE.SRGBColorSpace;
  tex.wrapS = THREE.RepeatWrapping;
  tex.anisotropy = 4;
  tex.needsUpdate = true;
  return tex;
}

/** "laag" has smaller pictures of its own, which the other levels would show blurred. */
const files = {
  low: new Shelf('sky', (name) => loadSky(name, WIDTH_LOW)),
  full: new Shelf('sky', (name) => loadSky(name)),
};

/** Fetches the sky pictures that a race will show; one that doesn't come leaves the painted sky. */
export async function fetchSky(theme: string, rain: boolean): Promise<void> {
  if (!gfx2Aan()) return;
  const wanted = (rain ? [theme, RAIN] : [theme]).filter((name) => Object.hasOwn(GFX2_LUCHT, name));
  const shelf = kwaliteit() === 'laag' ? files.low : files.full;
  for (const [name, tex] of await shelf.want(wanted)) {
    const before = GFX2_TEX.get(name);
    // The card keeps room for one of each.
    if (before !== tex) before?.dispose();
    GFX2_TEX.set(name, tex);
  }
}

/** The picture of a sky that is there and wanted. */
const skyOf = (name: string): SkyPicture | null =>
  gfx2Aan() && GFX2_TEX.has(name) ? (ownValue(GFX2_LUCHT, name) ?? null) : null;

const triple = ([x, y, z]: number[]): Vec3 => [x, y, z];

/** The colours of a theme, as light, from those that its picture shows on the screen. */
function skyColours(picture: SkyPicture, theme: Theme): Partial<Theme> {
  const exposure = exposureOf(theme);
  const light = (shown: number[]): Vec3 => lightFor(linear(triple(shown)), exposure);
  const hor = light(picture.hor);
  return { fogCol: hor, skyBot: hor, skyMid: light(picture.mid), skyTop: light(picture.top) };
}

/**
 * Layer around themeFor: sky and fog of the picture. How dark it is stays the theme's: lamps go by
 * that.
 */
export const photoTheme =
  (inner: (name: string) => Theme) =>
  (name: string): Theme => {
    const theme = inner(name);
    const picture = skyOf(name);
    return picture ? { ...theme, ...skyColours(picture, theme), gfx2: name } : theme;
  };

/** Layer around regenThema: the overcast sky. A rainy night keeps its painted one. */
export const photoRain =
  (inner: (dry: Theme) => Theme) =>
  (dry: Theme): Theme => {
    const { gfx2, ...theme } = inner(dry);
    const picture = skyOf(RAIN);
    if (!gfx2 || !picture || theme.sterren >= NIGHT) return theme;
    return { ...theme, ...skyColours(picture, theme), gfx2: RAIN };
  };

const VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
varying vec2 vUv;
varying float vHoog;
void main() {
  vUv = uv;
  vHoog = normalize(position).y;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
  #include <logdepthbuf_vertex>
}`;

const FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform sampler2D uSky;
uniform vec3 uMist;
uniform float uGain;
varying vec2 vUv;
varying float vHoog;
void main() {
  #include <logdepthbuf_fragment>
  vec3 c = texture2D(uSky, vUv).rgb;
  c = mix(c, uMist, smoothstep(0.012, -0.03, vHoog));
  gl_FragColor = vec4(c * uGain, 1.0);
  #include <colorspace_fragment>
}`;

/** A sphere around the eye whose places in the picture go by direction: its rings lie evenly. */
function domeShape(below: number, turn: number): THREE.BufferGeometry {
  const geo = new THREE.SphereGeometry(DOME_RADIUS, 64, 30);
  const { uv } = geo.attributes;
  for (let k = 0; k < uv.count; k++) {
    const fromTop = (1 - uv.getY(k)) * 180;
    // The last rows repeat below the picture.
    const v = 1 - Math.min(0.998, fromTop / (90 + below));
    uv.setXY(k, 1 - uv.getX(k) + turn, v);
  }
  return geo;
}

/** Layer around buildSkyMesh: the picture's dome, when the theme names one. */
export const photoSky =
  (inner: (theme: Theme) => THREE.Group) =>
  (theme: Theme): THREE.Group => {
    const picture = theme.gfx2 ? ownValue(GFX2_LUCHT, theme.gfx2) : undefined;
    const tex = theme.gfx2 ? GFX2_TEX.get(theme.gfx2) : undefined;
    if (!picture || !tex) return inner(theme);
    const [x, , z] = theme.sunDir;
    const sun = Math.atan2(z, x) / (2 * Math.PI) + 0.5;
    const mat = new THREE.ShaderMaterial({
      uniforms: {
        uSky: { value: tex },
        uMist: { value: new THREE.Color(...linear(triple(picture.hor))) },
        uGain: { value: 1 },
      },
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      side: THREE.BackSide,
      toneMapped: false,
      fog: false,
    });
    const dome = new THREE.Mesh(domeShape(picture.onder, picture.zonU - sun), mat);
    dome.frustumCulled = false;
    asBackdrop(dome);
    const group = new THREE.Group();
    const clouds = new THREE.Group();
    group.add(dome, clouds);
    group.userData.wolken = clouds;
    group.userData.koepelMat = mat;
    return group;
  };
