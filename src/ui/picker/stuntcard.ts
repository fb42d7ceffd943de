/** The small map of a stunt track in the picker: a glowing line that breaks at every jump. */

import { stuntMap } from '../../stunt/menu';
import type { StuntMap } from '../../stunt/outline';
import { s3Def } from '../../stunt/tracks';
import type { CircuitDef } from '../../track/model/types';

const MARGIN = 14;
/** Maps higher than this stand on the page itself, in place of on a card (px). */
const CARD = 150;

/** What a card shows of a track. */
export interface CardMap extends Omit<StuntMap, 'finish'> {
  colour: string;
  /** a track that isn't closed ends somewhere else than it begins */
  finish?: readonly number[];
  /** where ramps end */
  ramps?: readonly (readonly number[])[];
  /** stretches of road that turn over, dashed in colours of their own */
  turned?: readonly { road: readonly number[]; colour: string }[];
}

/** Draws the map on a card of w by h; false for a circuit that is no stunt track. */
export function drawStuntMap(
  ctx: CanvasRenderingContext2D,
  w: number,
  h: number,
  def: CircuitDef,
): boolean {
  const map = stuntMap(def);
  if (map) drawCard(ctx, w, h, { ...map, colour: s3Def(def)?.kleur ?? '#22d3ee' });
  return map !== null;
}

export function drawCard(ctx: CanvasRenderingContext2D, w: number, h: number, map: CardMap): void {
  const [x0, z0] = map.from;
  const [dx, dz] = [Math.max(1, map.to[0] - x0), Math.max(1, map.to[1] - z0)];
  const margin = Math.min(MARGIN, 0.12 * h);
  const scale = Math.min((w - 2 * margin) / dx, (h - 2 * margin) / dz);
  const px = (x: number): number => w / 2 + (x - x0 - dx / 2) * scale;
  const py = (z: number): number => h / 2 + (z - z0 - dz / 2) * scale;
  const thin = h < 90 ? 0.6 : 1;

  if (h < CARD) {
    const ground = ctx.createLinearGradient(0, 0, w, h);
    ground.addColorStop(0, '#0b1020');
    ground.addColorStop(1, '#151b30');
    ctx.fillStyle = ground;
    ctx.fillRect(0, 0, w, h);
  }
  ctx.lineJoin = ctx.lineCap = 'round';
  const line = (road: readonly number[]): void => {
    for (let i = 0; i < road.length; i += 2) {
      const [x, y] = [px(road[i]), py(road[i + 1])];
      if (i === 0) ctx.moveTo(x, y);
      else ctx.lineTo(x, y);
    }
  };
  const roads = (width: number, stroke: string, glow: number): void => {
    ctx.beginPath();
    map.roads.forEach(line);
    ctx.shadowColor = map.colour;
    ctx.shadowBlur = glow;
    ctx.strokeStyle = stroke;
    ctx.lineWidth = width * thin;
    ctx.stroke();
    ctx.shadowBlur = 0;
  };
  roads(6, map.colour, 10);
  roads(3, '#2b3242', 0);
  for (const { road, colour } of map.turned ?? []) {
    ctx.beginPath();
    line(road);
    ctx.lineCap = 'butt';
    ctx.setLineDash([3, 3]);
    ctx.strokeStyle = colour;
    ctx.stroke();
    ctx.setLineDash([]);
    ctx.lineCap = 'round';
  }
  for (const [x, z] of map.ramps ?? []) {
    ctx.beginPath();
    ctx.arc(px(x), py(z), 3.2 * thin, 0, 7);
    ctx.fillStyle = '#ff8a1f';
    ctx.fill();
  }

  const ring = ([x, z]: readonly number[], stroke: string): void => {
    ctx.beginPath();
    ctx.arc(px(x), py(z) - 5 * thin, 4.5 * thin, 0, 7);
    ctx.strokeStyle = stroke;
    ctx.lineWidth = 2 * thin;
    ctx.stroke();
  };
  for (const spot of map.loops) ring(spot, '#fff');
  for (const spot of map.corkscrews) ring(spot, '#f472b6');
  for (const [spot, fill] of [
    [map.start, '#22c55e'],
    [map.finish, '#ef4444'],
  ] as const) {
    if (!spot) continue;
    const [x, z] = spot;
    ctx.beginPath();
    ctx.arc(px(x), py(z), 4 * thin, 0, 7);
    ctx.fillStyle = fill;
    ctx.fill();
    ctx.strokeStyle = '#fff';
    ctx.lineWidth = 1.4 * thin;
    ctx.stroke();
  }
}
