/**
 * Draws a built stunt track: road, walls, pillars, pads, zones and gates, in pieces of 250 m with a
 * handful of draws each. Takes the track and its colours, and needs neither race nor world.
 */
import * as THREE from 'three';
import { guarded } from '../../core/guard';
import { kwaliteit } from '../../core/quality';
import type { StuntTrack } from '../types';
import { gk222S3Poort } from './checkpoints';
import { across, buildDivider, buildRoad, buildWall, padHalf } from './deck';
import { buildGate, buildHoop, buildSignBridge, buildTunnel } from './gates';
import { type PieceSkins, type TrackLook, trackLook } from './look';
import { type TrackMaterials, trackMaterials } from './materials';
import { ACCENT, SURFACES } from './paint';
import { type Detail, indexAt, PIECE, planRoad, type RoadPlan, type Run, rowsOf } from './plan';
import { paintSheet, type Sheet } from './sheet';
import { Skin } from './skin';
import { buildSupports, type PillarFits, pillarRoom } from './supports';
import { buildZone } from './zones';

export interface StuntMeshOptions {
  /** accent colour */
  kleur?: string;
  /** height of the ground on which the pillars stand (m) */
  grondY?: number | ((x: number, z: number) => number);
  /** lit structures shine stronger */
  nacht?: boolean;
  /** for a table: only what one sees of it from afar */
  model?: boolean;
}

/** A track that is being drawn: each step adds some 250 m to the group. */
export interface TrackInSteps {
  group: THREE.Group;
  steps: (() => void)[];
}

interface Site {
  track: StuntTrack;
  plan: RoadPlan;
  look: TrackLook;
  accent: string;
  materials: TrackMaterials;
  group: THREE.Group;
  fits: PillarFits;
  ground: (x: number, z: number) => number;
  night: boolean;
  detail: Detail;
}

/** Which skins throw a shadow; the road lies on a deck that does. */
const SHADOWS = { road: false, concrete: true, paint: true, pads: false };

/** The rows of a run that lie in this piece, or none. */
function within(plan: RoadPlan, run: Run, piece: Run): number[] {
  const from = Math.max(run.from, piece.from);
  const to = Math.min(run.to, piece.to);
  return to > from ? rowsOf(plan, from, to) : [];
}

function buildPads({ track, plan, look }: Site, { pads }: PieceSkins, piece: Run): void {
  for (const { s, l } of track.extra.boost) {
    const rows = within(plan, { from: indexAt(track, s), to: indexAt(track, s + l) }, piece);
    pads.strip(
      rows.map((i) => track.pts[i]),
      ({ b }) => across(0.05, -padHalf(b), padHalf(b)),
      { u: [0, 1], period: 6 },
      look.pad,
    );
  }
}

function buildPiece(site: Site, piece: Run): void {
  const { track, plan, look, group, ground, fits, detail } = site;
  const { pts, extra } = track;
  const skins: PieceSkins = {
    road: new Skin(),
    concrete: new Skin(),
    paint: new Skin(),
    pads: new Skin(),
  };
  for (const run of plan.roads) {
    const rows = within(plan, run, piece);
    if (rows.length === 0) continue;
    const ends = [rows[0], rows[rows.length - 1]] as const;
    buildRoad(
      skins,
      look,
      run,
      rows.map((i) => pts[i]),
      ends,
    );
  }
  for (const run of plan.walls) {
    const rows = within(plan, run, piece);
    if (rows.length > 0) buildWall(skins, look, plan, run, rows, pts);
  }
  for (const run of plan.dividers) {
    const rows = within(plan, run, piece);
    if (rows.length > 0) buildDivider(skins, look, run, rows, pts);
  }
  for (let i = piece.from; i < piece.to; i++)
    buildSupports(skins, look, pts[i], ground, fits, detail);
  buildPads(site, skins, piece);

  const here = (s: number): boolean => {
    const i = indexAt(track, s);
    return i >= piece.from && (i < piece.to || i === pts.length - 1);
  };
  for (const element of extra.elementen)
    if (element.soort === 'kurk' && element.tunnel && here(element.s0))
      guarded('glass tunnel', () => group.add(buildTunnel(skins, look, track, element)));
  for (const s of extra.poortringen) if (here(s)) buildHoop(skins, look, track, s);
  for (const { s, soort } of extra.effecten)
    if (Object.hasOwn(SURFACES, soort) && here(s)) buildSignBridge(skins, look, track, s);
  for (const [k, s] of extra.cp.entries()) {
    if (!here(s)) continue;
    const arch = () => group.add(gk222S3Poort(track, site.accent, k + 1));
    // On a table, and where the arch fails, the plain gate stands.
    if (detail === 'model' || !guarded('checkpoint arch', arch)) buildGate(skins, look, track, s);
  }

  for (const name of ['road', 'concrete', 'paint', 'pads'] as const) {
    if (skins[name].triangles === 0) continue;
    const o = new THREE.Mesh(skins[name].geometry(), site.materials[name]);
    o.castShadow = SHADOWS[name];
    o.receiveShadow = true;
    if (name === 'pads') o.renderOrder = 1;
    // The engine hides it in the fog.
    o.userData.brok = true;
    group.add(o);
  }
}

function buildZones({ track, plan, group, night }: Site): void {
  for (const { s, l, soort } of track.extra.effecten) {
    const rows = rowsOf(plan, indexAt(track, s), indexAt(track, s + l));
    if (rows.length < 2) continue;
    for (const o of buildZone(
      soort,
      rows.map((i) => track.pts[i]),
      night,
    ))
      group.add(o);
  }
}

let modelSheet: Sheet | undefined;

/** On a table nobody reads the walls: all models share one small picture. */
const sheetForModels = (): Sheet => (modelSheet ??= paintSheet(ACCENT, 0, 0.25));

/** The same in steps, for who has to keep the page moving. */
export function trackInSteps(track: StuntTrack, options: StuntMeshOptions = {}): TrackInSteps {
  const { kleur = ACCENT, grondY = 0, nacht = false, model = false } = options;
  const group = new THREE.Group();
  const seed = (Math.round(track.lengte) % 997) + 3;
  const steps: (() => void)[] = [];
  const detail: Detail = model ? 'model' : kwaliteit() === 'laag' ? 'plain' : 'fine';
  let plan: RoadPlan;
  let sheet: Sheet;
  steps.push(
    () => {
      plan = planRoad(track, detail);
    },
    () => {
      sheet = model ? sheetForModels() : paintSheet(kleur, seed, detail === 'plain' ? 0.5 : 1);
    },
    () => {
      const site: Site = {
        track,
        plan,
        look: trackLook(kleur, nacht, sheet, detail !== 'fine'),
        accent: kleur,
        materials: trackMaterials(kleur, sheet.map),
        group,
        fits: pillarRoom(track),
        ground: typeof grondY === 'number' ? () => grondY : grondY,
        night: nacht,
        detail,
      };
      const last = track.pts.length - 1;
      const long = detail === 'fine' ? PIECE.fine : PIECE.plain;
      for (let from = 0; from < last; from += long)
        steps.push(() => buildPiece(site, { from, to: Math.min(last, from + long) }));
      steps.push(() => buildZones(site));
    },
  );
  return { group, steps };
}

/** Draws stunt tracks. */
export const S3W = {
  bouw(track: StuntTrack, options?: StuntMeshOptions): THREE.Group {
    const { group, steps } = trackInSteps(track, options);
    for (let k = 0; k < steps.length; k++) steps[k]();
    return group;
  },
};
