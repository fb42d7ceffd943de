import { maxDpr } from '../core/quality';
import { buildPath } from '../track/path';
import type { CircuitDef, TrackPath } from '../track/types';

/** What the menus tell about a circuit. */
export interface CircuitInfo {
  /** m, one lap */
  lengte: number;
  bochten: number;
  /** m between its lowest and its highest point */
  hoogte: number;
}

const paden = new Map<string, TrackPath>();
const feiten = new Map<string, CircuitInfo>();

/** Tracks whose facts or drawing come from elsewhere, as the stunt tracks do. */
export interface EigenTekening {
  info?: (def: CircuitDef) => CircuitInfo | null;
  /** draws the outline; false leaves it to the usual drawing */
  teken?: (ctx: CanvasRenderingContext2D, w: number, h: number, def: CircuitDef) => boolean;
}
export const EIGEN_TEKENING: EigenTekening[] = [];

/** A circuit's lap, built once per visit. */
export function padVan(def: CircuitDef): TrackPath {
  let pad = paden.get(def.id);
  if (!pad) paden.set(def.id, (pad = buildPath(def)));
  return pad;
}

function reken(def: CircuitDef): CircuitInfo {
  for (const { info } of EIGEN_TEKENING) {
    const eigen = info?.(def);
    if (eigen) return eigen;
  }
  const { samples, totalLength } = padVan(def);
  let laag = Number.POSITIVE_INFINITY;
  let hoog = Number.NEGATIVE_INFINITY;
  for (const { y } of samples) {
    laag = Math.min(laag, y);
    hoog = Math.max(hoog, y);
  }
  return {
    lengte: totalLength,
    bochten: def.bochten ?? def.sections?.filter((s) => s.curve !== 0).length ?? 0,
    hoogte: hoog - laag,
  };
}

export function circuitInfo(def: CircuitDef): CircuitInfo {
  let info = feiten.get(def.id);
  if (!info) feiten.set(def.id, (info = reken(def)));
  return info;
}

/** Space around the outline (px). */
const MARGE = 9;

/** Draws a circuit's outline: the road in its kerbs, and a light dot on the start line. */
export function tekenOmtrek(doek: HTMLCanvasElement, def: CircuitDef, weg = 1): void {
  const ctx = doek.getContext('2d');
  if (!ctx) return;
  const ratio = Math.min(globalThis.devicePixelRatio || 1, maxDpr());
  const w = doek.clientWidth || 102;
  const h = doek.clientHeight || 69;
  doek.width = Math.round(w * ratio);
  doek.height = Math.round(h * ratio);
  ctx.scale(ratio, ratio);
  if (EIGEN_TEKENING.some(({ teken }) => teken?.(ctx, w, h, def))) return;

  const { samples } = padVan(def);
  const xs = samples.map((s) => s.x);
  const zs = samples.map((s) => s.z);
  const x0 = Math.min(...xs);
  const z0 = Math.min(...zs);
  const dx = Math.max(1, Math.max(...xs) - x0);
  const dz = Math.max(1, Math.max(...zs) - z0);
  const marge = MARGE * weg;
  const schaal = Math.min((w - 2 * marge) / dx, (h - 2 * marge) / dz);
  const px = (x: number): number => w / 2 + (x - x0 - dx / 2) * schaal;
  const py = (z: number): number => h / 2 + (z - z0 - dz / 2) * schaal;

  ctx.lineJoin = ctx.lineCap = 'round';
  ctx.beginPath();
  for (const s of samples) ctx.lineTo(px(s.x), py(s.z));
  ctx.closePath();
  const streek = (kleur: string, breed: number, streep: number[] = []): void => {
    ctx.strokeStyle = kleur;
    ctx.lineWidth = breed * weg;
    ctx.setLineDash(streep.map((n) => n * weg));
    ctx.stroke();
  };
  streek('#e3242b', 5.4);
  streek('#fff1e3', 5.4, [3.2, 4.6]);
  streek('#4b3a3c', 3.4);
  ctx.setLineDash([]);
  ctx.beginPath();
  ctx.arc(px(samples[0].x), py(samples[0].z), 3.4 * weg, 0, 7);
  ctx.fillStyle = '#ffc247';
  ctx.fill();
  ctx.lineWidth = 1.4 * weg;
  ctx.strokeStyle = '#1a090c';
  ctx.stroke();
}
