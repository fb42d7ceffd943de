/** Facts about a circuit and the drawing of its outline. */
import { guarded } from '../../core/base/guard';
import { maxDpr } from '../../core/base/quality';
import { buildPath } from '../../track/model/path';
import type { CircuitDef, TrackPath } from '../../track/model/types';

/** What the menus tell about a circuit. */
export interface CircuitInfo {
  /** m, one lap */
  lengte: number;
  bochten: number;
  /** m between its lowest and its highest point */
  hoogte: number;
}

const pathsById = new Map<string, TrackPath>();
const factsById = new Map<string, CircuitInfo>();

/** Tracks whose facts or drawing come from elsewhere, as the stunt tracks do. */
export interface OwnDrawing {
  info?: (def: CircuitDef) => CircuitInfo | null;
  /** draws the outline; false leaves it to the usual drawing */
  teken?: (ctx: CanvasRenderingContext2D, w: number, h: number, def: CircuitDef) => boolean;
}
let ownDrawings: readonly OwnDrawing[] = [];

export function setOwnDrawings(list: readonly OwnDrawing[]): void {
  ownDrawings = list;
}

/** A circuit's lap, built once per visit. */
export function pathOf(def: CircuitDef): TrackPath {
  let pad = pathsById.get(def.id);
  if (!pad) pathsById.set(def.id, (pad = buildPath(def)));
  return pad;
}

function measure(def: CircuitDef): CircuitInfo {
  for (const { info } of ownDrawings) {
    const own = info?.(def);
    if (own) return own;
  }
  const { samples, totalLength } = pathOf(def);
  let low = Number.POSITIVE_INFINITY;
  let height = Number.NEGATIVE_INFINITY;
  for (const { y } of samples) {
    low = Math.min(low, y);
    height = Math.max(height, y);
  }
  return {
    lengte: totalLength,
    bochten: def.bochten ?? def.sections?.filter((s) => s.curve !== 0).length ?? 0,
    hoogte: height - low,
  };
}

const UNKNOWN: CircuitInfo = { lengte: 0, bochten: 0, hoogte: 0 };

/** A track that can't be built has no facts, and leaves all others theirs. */
export function circuitInfo(def: CircuitDef): CircuitInfo {
  let info = factsById.get(def.id);
  if (!info) {
    info = guarded(`facts of ${def.id}`, () => measure(def)) ?? UNKNOWN;
    factsById.set(def.id, info);
  }
  return info;
}

/** Space around the outline (px). */
const MARGIN = 9;

/** Draws a circuit's outline: the road in its kerbs, and a light dot on the start line. */
export function drawOutline(canvas: HTMLCanvasElement, def: CircuitDef, roadWidth = 1): void {
  const ctx = canvas.getContext('2d');
  if (!ctx) return;
  const ratio = Math.min(globalThis.devicePixelRatio || 1, maxDpr());
  const w = canvas.clientWidth || 102;
  const h = canvas.clientHeight || 69;
  canvas.width = Math.round(w * ratio);
  canvas.height = Math.round(h * ratio);
  ctx.scale(ratio, ratio);
  if (ownDrawings.some(({ teken }) => teken?.(ctx, w, h, def))) return;

  const { samples } = pathOf(def);
  const xs = samples.map((s) => s.x);
  const zs = samples.map((s) => s.z);
  const x0 = Math.min(...xs);
  const z0 = Math.min(...zs);
  const dx = Math.max(1, Math.max(...xs) - x0);
  const dz = Math.max(1, Math.max(...zs) - z0);
  const margin = MARGIN * roadWidth;
  const scale = Math.min((w - 2 * margin) / dx, (h - 2 * margin) / dz);
  const px = (x: number): number => w / 2 + (x - x0 - dx / 2) * scale;
  const py = (z: number): number => h / 2 + (z - z0 - dz / 2) * scale;

  ctx.lineJoin = ctx.lineCap = 'round';
  ctx.beginPath();
  for (const s of samples) ctx.lineTo(px(s.x), py(s.z));
  ctx.closePath();
  const stroke = (colour: string, width: number, stripe: number[] = []): void => {
    ctx.strokeStyle = colour;
    ctx.lineWidth = width * roadWidth;
    ctx.setLineDash(stripe.map((n) => n * roadWidth));
    ctx.stroke();
  };
  stroke('#e3242b', 5.4);
  stroke('#fff1e3', 5.4, [3.2, 4.6]);
  stroke('#4b3a3c', 3.4);
  ctx.setLineDash([]);
  ctx.beginPath();
  ctx.arc(px(samples[0].x), py(samples[0].z), 3.4 * roadWidth, 0, 7);
  ctx.fillStyle = '#ffc247';
  ctx.fill();
  ctx.lineWidth = 1.4 * roadWidth;
  ctx.strokeStyle = '#1a090c';
  ctx.stroke();
}
