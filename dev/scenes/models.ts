/*
 * Loads packed models with their textures, turns them into three.js groups by key, and pictures
 * them either in one row at true scale or one by one on a sheet. `load` handles two kinds of file
 * and returns the same pairs for both, so the rest need not know which it was. On the sheet the
 * models share the stage: one is visible at a time, scaled to a common size, pictured, copied and
 * put back.
 */
import * as THREE from 'three';
import {
  type KitMaterial,
  kitMaterial,
  type ModelKit,
  type ModelSize,
  type PackedPart,
  readPart,
} from '../../src/world/models/kit';
import type { PackedProp } from '../../src/world/models/library';
import { layFloor, podium } from '../page/stage';

interface PropFile {
  props: Record<string, PackedProp>;
  tex: Record<string, { k: string; n?: string }>;
}

const PROP_MATERIAL: KitMaterial = { kleur: [1, 1, 1], tex: '', naam: 'main' };

/** Colours such as the game gives people, by the name of the part. */
const CLOTHES: readonly (readonly [RegExp, string])[] = [
  [/Shirt|Dress|Jacket/, '#ff6600'],
  [/Skin/, '#d8a27c'],
  [/Hair/, '#3a2618'],
  [/Pants/, '#334155'],
];

const RAD = Math.PI / 180;

/**
 * The packed texture coordinates count from the top, so the picture must not be turned over. These
 * settings belong before the first use, as three.js applies `flipY` when it uploads the image.
 */
function unflipped(t: THREE.Texture): THREE.Texture {
  t.flipY = false;
  t.colorSpace = THREE.SRGBColorSpace;
  t.anisotropy = 4;
  t.wrapS = t.wrapT = THREE.RepeatWrapping;
  return t;
}

/** Takes the place of the moving pictures: shows whether a board is upright and not mirrored. */
function testBanner(): THREE.Texture {
  const c = document.createElement('canvas');
  c.width = 512;
  c.height = 256;
  const g = c.getContext('2d')!;
  g.fillStyle = '#3a0508';
  g.fillRect(0, 0, 512, 256);
  g.fillStyle = '#ffd23a';
  g.font = "800 110px 'Plus Jakarta Sans'";
  g.fillText('FILM 1', 70, 165);
  return unflipped(new THREE.CanvasTexture(c));
}

async function load(
  group: string,
  folder: string,
  query: URLSearchParams,
): Promise<[string, THREE.Group][]> {
  const data: ModelKit | PropFile = await (await fetch(`/${folder}/${group}.json`)).json();
  const picture = unflipped(await new THREE.TextureLoader().loadAsync(`/${folder}/${group}.webp`));
  const model = (size: ModelSize, parts: [PackedPart, THREE.Material][]) => {
    const g = new THREE.Group();
    for (const [part, material] of parts) {
      const m = new THREE.Mesh(readPart(part, size), material);
      m.castShadow = m.receiveShadow = true;
      // three.js uses this material for the shadow pass, so the shadow follows the same shape as
      // the surface.
      if (material.userData.diepte) m.customDepthMaterial = material.userData.diepte;
      g.add(m);
    }
    return g;
  };
  if ('props' in data) {
    const material = kitMaterial(PROP_MATERIAL, picture);
    // Only the first texture entry counts. For trial models a path `models/x` becomes
    // `models/trial/x`.
    const relief = Object.values(data.tex)[0]?.n?.replace('models', folder);
    if (relief && !query.has('flat')) {
      material.normalMap = unflipped(await new THREE.TextureLoader().loadAsync(`/${relief}`));
      // `unflipped` marks a picture as sRGB, but a normal map holds directions, which must be read
      // as they are.
      material.normalMap.colorSpace = THREE.NoColorSpace;
    }
    return Object.entries(data.props).map(([key, r]) => [key, model(r.maat, [[r, material]])]);
  }
  const banner = testBanner();
  const materials = data.mats.map((about) => {
    // The first pattern that fits wins; a part that fits none keeps the colour from the file.
    const dye = CLOTHES.find(([name]) => name.test(about.naam));
    const kleur = dye ? (new THREE.Color(dye[1]).toArray() as ModelSize) : about.kleur;
    return kitMaterial(
      { ...about, kleur },
      about.tex.startsWith('tankcoBanner') ? banner : picture,
    );
  });
  // A part names its material by index, so `materials` has to keep the order of `mats`.
  return Object.entries(data.modellen).map(([key, r]) => [
    key,
    model(
      r.maat,
      r.delen.map((d) => [d, materials[d.m]]),
    ),
  ]);
}

/** Shows backs of faces in pink: what is pink from outside is a hole or turned inside out. */
function showBacks(o: THREE.Group): void {
  const pink = new THREE.MeshBasicMaterial({ color: '#ff00c8', side: THREE.BackSide });
  // Walks a copy, because the loop itself adds children. Double-sided parts are skipped: their
  // backs are meant to be seen.
  for (const m of [...o.children]) {
    if (!(m instanceof THREE.Mesh) || m.material.side === THREE.DoubleSide) continue;
    o.add(new THREE.Mesh(m.geometry, pink));
  }
}

/**
 * A sheet of made models in the game's light, each filling a square of its own. Query: groups (files
 * of public/models/, comma separated), keys (default all), trial (files of public/models/trial/), turn
 * (degrees, default 30; "4x": from four sides), up (degrees, default 10), columns, backs, row (all
 * side by side, true to size), theme, kwaliteit, floor.
 */
export default async function models(query: URLSearchParams): Promise<void> {
  const stage = podium(query);
  layFloor(stage, query.get('floor') ?? '#7f9a55', 4000);
  const folder = query.has('trial') ? 'models/trial' : 'models';
  const groups = (query.get('groups') ?? '').split(',');
  // Groups load side by side but keep their order; if two hold the same key, the later one wins.
  const all = new Map((await Promise.all(groups.map((g) => load(g, folder, query)))).flat());
  const keys = query.get('keys')?.split(',') ?? [...all.keys()];
  const shown = keys.map((key) => {
    const o = all.get(key);
    if (!o) throw new Error(`no model ${key}`);
    if (query.has('backs')) showBacks(o);
    stage.groep.add(o);
    return { key, o };
  });
  const turns =
    query.get('turn') === '4x' ? [30, 120, 210, 300] : [Number(query.get('turn') ?? 30)];
  const up = Number(query.get('up') ?? 10) * RAD;
  const gl = stage.engine.renderer.domElement;

  if (query.has('row')) {
    let x = 0;
    let high = 0;
    for (const { o } of shown) {
      o.rotation.y = turns[0] * RAD;
      // Measured after the turn and by the vertices themselves, so the left edge can be set
      // exactly at `x`. A model 2 wide moves the next one on by 2.6.
      const { min, max } = new THREE.Box3().setFromObject(o, true);
      o.position.x = x - min.x;
      x += (max.x - min.x) * 1.1 + 0.4;
      high = Math.max(high, max.y);
    }
    // The height needed is the larger of the tallest model and the row's width brought to the
    // picture's shape. At 34 degrees, 1.75 times that leaves about 7% to spare.
    const far = Math.max((x * gl.clientHeight) / gl.clientWidth, high) * 1.75;
    stage.foto([x / 2, 1.7 + far * Math.sin(up), far], [x / 2, high * 0.42, 0], 34);
    return;
  }

  const sheet = document.createElement('canvas');
  sheet.width = gl.clientWidth;
  sheet.height = gl.clientHeight;
  sheet.style.cssText = 'position:absolute;inset:0;z-index:9';
  document.body.append(sheet);
  const g = sheet.getContext('2d')!;
  g.fillStyle = '#fff';
  g.font = "400 13px 'IBM Plex Mono'";
  const views = shown.flatMap((s) => turns.map((turn) => ({ ...s, turn })));
  // With several turns, four columns put the four sides of a model in one row. Otherwise twelve
  // views give five columns.
  const columns = Number(
    query.get('columns') ?? (turns.length > 1 ? 4 : Math.ceil(Math.sqrt(views.length * 1.4))),
  );
  const w = Math.floor(sheet.width / columns);
  const h = Math.min(w, Math.floor(sheet.height / Math.ceil(views.length / columns)));
  gl.style.width = `${w}px`;
  gl.style.height = `${h}px`;
  for (const { o } of shown) o.visible = false;
  for (const [k, { key, o, turn }] of views.entries()) {
    o.visible = true;
    o.rotation.y = turn * RAD;
    const box = new THREE.Box3().setFromObject(o, true);
    // Brought to a few metres, so that the square that gets shadows holds it.
    const scale = 4 / box.getBoundingSphere(new THREE.Sphere()).radius;
    o.scale.setScalar(scale);
    // Scaling works from the model's origin, so its centre moves by the same factor.
    const c = box.getCenter(new THREE.Vector3()).multiplyScalar(scale);
    const half = box.getSize(new THREE.Vector3()).multiplyScalar(scale / 2);
    // Half the height as seen from a camera raised by `up`: the depth of the box adds to it as the
    // view tilts.
    const tall = half.y * Math.cos(up) + half.z * Math.sin(up);
    // Half of the 30 degree angle is 15. The width is converted to a height by the cell's shape,
    // 1.06 leaves a margin, and `half.z` keeps the front of the box in view.
    const far = half.z + (1.06 * Math.max(tall, (half.x * h) / w)) / Math.tan(15 * RAD);
    stage.foto([c.x, c.y + Math.sin(up) * far, c.z + Math.cos(up) * far], [c.x, c.y, c.z], 30);
    const left = (k % columns) * w;
    const top = Math.floor(k / columns) * h;
    g.drawImage(gl, left, top, w, h);
    g.fillText(key, left + 6, top + 16);
    // Back to full size, since the next turn of the same model measures its box again and expects
    // a scale of 1.
    o.scale.setScalar(1);
    o.visible = false;
  }
}
