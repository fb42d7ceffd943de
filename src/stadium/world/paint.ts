/** The painted parts of the stadium's road share one picture, whose columns repeat along the road. */
import * as THREE from 'three';
import { layerOn } from '../../core/base/address';
import { canvasTex } from '../../core/shapes/canvas';
import { glowing } from '../../stunt/world/surfaces/materials';
import { foto } from '../../stunt/world/surfaces/photos';
import { type Cloth, Skin } from '../../stunt/world/surfaces/skin';

/** px: of a column, and of the picture along the road. */
const WIDE = 64;
const HIGH = 256;

const COLUMNS = ['plain', 'kerb', 'hazard', 'ramp'] as const;
type Column = (typeof COLUMNS)[number];
/** Length of road that a column covers (m). */
const PERIOD: Readonly<Record<Column, number>> = { plain: 1e6, kerb: 8, hazard: 8, ramp: 4 };

function stripes(
  ctx: CanvasRenderingContext2D,
  [a, b]: readonly [string, string],
  count: number,
  slant = 0,
): void {
  ctx.fillStyle = a;
  ctx.fillRect(0, 0, WIDE, HIGH);
  ctx.fillStyle = b;
  const step = HIGH / count;
  for (let k = -2; k < count + 2; k++) {
    ctx.beginPath();
    ctx.moveTo(0, k * step);
    ctx.lineTo(WIDE, k * step + slant);
    ctx.lineTo(WIDE, (k + 0.5) * step + slant);
    ctx.lineTo(0, (k + 0.5) * step);
    ctx.fill();
  }
}

const PAINTERS: Readonly<Record<Column, (ctx: CanvasRenderingContext2D) => void>> = {
  plain: (ctx) => stripes(ctx, ['#fff', '#fff'], 1),
  kerb: (ctx) => stripes(ctx, ['#d42a2a', '#f4f4f2'], 2),
  hazard: (ctx) => stripes(ctx, ['#111827', '#facc15'], 4, HIGH / 4),
  ramp: (ctx) => stripes(ctx, ['#ff8a1f', '#f8fafc'], 2),
};

let picture: THREE.Texture | undefined;

function paintPicture(): THREE.Texture {
  picture ??= canvasTex(WIDE * COLUMNS.length, HIGH, (ctx) => {
    for (const [k, name] of COLUMNS.entries()) {
      ctx.save();
      ctx.translate(k * WIDE, 0);
      ctx.beginPath();
      ctx.rect(0, 0, WIDE, HIGH);
      ctx.clip();
      PAINTERS[name](ctx);
      ctx.restore();
    }
  });
  picture.wrapT = THREE.RepeatWrapping;
  picture.anisotropy = 8;
  return picture;
}

/** Away from the edges of a column, where the columns beside it shine through. */
const INSET = 0.06;

export const clothOf = (name: Column): Cloth => {
  const k = COLUMNS.indexOf(name);
  return {
    u: [(k + INSET) / COLUMNS.length, (k + 1 - INSET) / COLUMNS.length],
    period: PERIOD[name],
  };
};
export const PLAIN_CLOTH = clothOf('plain');
/** A spot of plain white. */
export const WHITE_SPOT = 0.5 / COLUMNS.length;

/** Metres that the pictures of asphalt and concrete cover. */
export const ASPHALT_TILE = 5;
export const CAST_TILE = 8;

/** What one piece of the road is made of, by material. */
export interface RoadSkins {
  road: Skin;
  concrete: Skin;
  paint: Skin;
}
export const newSkins = (): RoadSkins => ({
  road: new Skin(),
  concrete: new Skin(),
  paint: new Skin(),
});

/** Concrete shows its picture, and the lamps in it, unless the address leaves that out. */
export const showsConcrete = (low: boolean): boolean => layerOn('v180') && !low;

export const roadMaterials = (low: boolean): Record<keyof RoadSkins, THREE.Material> => {
  const paint = glowing({ map: paintPicture(), roughness: 0.7, metalness: 0.05 });
  return {
    paint,
    road: glowing({ map: foto('asf'), color: '#b4b8c0', roughness: 0.88, metalness: 0.02 }),
    // Its picture lies in metres: the painted one would show all its columns there.
    concrete: glowing({
      ...(showsConcrete(low) ? { map: foto('beton') } : { color: '#a8a69f' }),
      roughness: 0.9,
      metalness: 0.02,
    }),
  };
};
