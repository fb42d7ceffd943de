/** Big 16:9 screens of lamps with a line of text under the picture, on legs or in a building. */
import * as THREE from 'three';
import { mulc } from '../../core/base/math';
import { __t } from '../../core/base/text';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import type { CircuitDef } from '../../track/model/types';
import { Faces } from '../base/faces';
import { screenColour } from '../base/shapes';
import { gk222Led } from '../gates/pictures';
import type { AdFaces } from './ads';
import { isWatched, whenShown } from './audience';
import { CAPTION, gk222VideoTex } from './films';
import { gk222LiveTex } from './livetv';
import { type MastSite, placeShining } from './masts';

/** One screen: the foot of its cabinet, whose front looks along +z. */
export interface LedScreen extends MeshInstance {
  rot: number;
  /** of the picture (m) */
  wide: number;
  /** down to the ground (m); without them it stands on something */
  legs?: number;
  /** shows the player's car live, where there are live pictures */
  live?: boolean;
  /** the advertisement on its back */
  ad?: number;
}

export interface LedLook {
  /** of cabinets and legs, and of the lights around them */
  frame: string;
  rim: string;
}

/** How much of a name fits under a live picture. */
const NAME = 20;
/** From farther off the line under a picture is a thin stripe (m). */
const READ = 300;
/** The cabinet's half depth (m). */
const DEEP = 0.45;
const OUT = DEEP + 0.03;
/** A rim shines so much brighter than its colour. */
const SHINE = 2.2;

function cabinet(wide: number, legs: number, { frame, rim }: LedLook): MeshData {
  const m = leegMesh();
  const high = (9 / 16) * wide;
  const steel = screenColour(frame);
  const light = mulc(screenColour(rim), SHINE);
  const w = wide / 2 + 0.6;
  doos(m, -w, -0.5, -DEEP, w, high + 1.7, DEEP, steel);
  for (const y of [-0.52, high + 1.72])
    doos(m, -w - 0.05, y - 0.08, -DEEP - 0.03, w + 0.05, y + 0.08, DEEP + 0.03, light);
  if (legs > 0.5)
    for (const k of [-0.3, 0.3])
      doos(m, k * wide - 0.45, 0.1 - legs, -0.45, k * wide + 0.45, -0.4, 0.45, steel);
  return m;
}

/** The line under a live picture. */
function liveLine({ naam }: Pick<CircuitDef, 'naam'>): THREE.Texture {
  const board = gk222Led(...CAPTION, '#ef4444');
  board.teken(`● LIVE · ${(naam ? __t(naam) : 'Stunt TV').toUpperCase().slice(0, NAME)}`);
  return board.tex;
}

/**
 * Draws the screens of a world, all in one call: they share their pictures. `ads` are the level's
 * advertisements, drawn by who made them.
 */
export function gk222Scherm(
  site: MastSite,
  def: Pick<CircuitDef, 'naam'>,
  screens: readonly LedScreen[],
  look: LedLook,
  ads?: AdFaces,
): void {
  if (screens.length === 0) return;
  const live = screens.some((s) => s.live) ? gk222LiveTex() : null;
  const films = gk222VideoTex();
  const pictures = new Faces();
  const lines = new Faces();
  const liveLines = new Faces();
  const filmed: LedScreen[] = [];
  const shapes = new Map<string, LedScreen[]>();
  for (const screen of screens) {
    const { x, y, z, rot, wide, legs = 0, ad } = screen;
    const high = (9 / 16) * wide;
    const size = `${wide} ${legs}`;
    shapes.set(size, [...(shapes.get(size) ?? []), screen]);
    const spot = { x, y: y + high / 2 + 1.1, z, rot };
    const line = { x, y: y + 0.2, z, rot };
    const lineSize = [0.62 * wide, (0.62 * wide * CAPTION[1]) / CAPTION[0]] as const;
    if (ads && ad !== undefined)
      ads.add(ad, { ...spot, rot: rot + Math.PI }, wide, (wide * 160) / 512, OUT);
    if (!live || !screen.live) {
      filmed.push(screen);
      pictures.one(spot, wide, high, OUT);
      lines.one(line, ...lineSize, OUT);
      continue;
    }
    liveLines.one(line, ...lineSize, OUT);
    const face = new THREE.Mesh(new THREE.PlaneGeometry(wide, high));
    face.position.set(spot.x + OUT * Math.sin(rot), spot.y, spot.z + OUT * Math.cos(rot));
    face.rotation.y = rot;
    live.join(face);
    site.groep.add(face);
  }
  for (const [size, same] of shapes) {
    const [wide, legs] = size.split(' ').map(Number);
    placeShining(
      site,
      cabinet(wide, legs, look),
      same.map(({ x, y, z, rot }) => ({ x, y, z, rot })),
    );
  }
  const show = (faces: Faces, material: THREE.Material, of: LedScreen[]): THREE.Mesh | null => {
    if (faces.isEmpty()) return null;
    const o = new THREE.Mesh(faces.shape(), material);
    o.userData.brok = true;
    whenShown(o, of);
    site.groep.add(o);
    return o;
  };
  const seen = show(pictures, films.picture, filmed);
  if (seen)
    seen.onBeforeRender = (_r, _s, camera) => {
      if (filmed.some((screen) => isWatched(camera, screen))) films.watched = true;
    };
  const written = [show(lines, films.line, filmed)];
  const filming = screens.filter((screen) => !filmed.includes(screen));
  if (filming.length > 0) {
    const look = new THREE.MeshBasicMaterial({ map: liveLine(def), toneMapped: false });
    written.push(show(liveLines, look, filming));
  }
  for (const o of written) if (o) o.userData.zicht = READ;
}
