/**
 * Draws a built stunt track: road, walls, pillars, pads, zones and gates, in pieces of 250 m. Near the
 * camera a piece takes a handful of draws, from afar a single plain one. Needs neither race nor world.
 */
import * as THREE from 'three';
import { guarded } from '../../../core/base/guard';
import { kwaliteit, type QualityLevel } from '../../../core/base/quality';
import type { Engine } from '../../../core/picture/engine';
import type { StuntTrack } from '../../types';
import { farMaterial, type TrackMaterials, trackMaterials } from '../surfaces/materials';
import { ACCENT, SURFACES } from '../surfaces/paint';
import { paintSheet, type Sheet } from '../surfaces/sheet';
import { Skin } from '../surfaces/skin';
import { buildFarArch, gk222S3Poort } from './checkpoints';
import { buildDivider, buildRoad, buildWall, levelLine, padHalf } from './deck';
import { farSkins, type PieceViews, showTrack } from './distance';
import { buildGate, buildHoop, buildSignBridge, buildTunnel, ringTunnel } from './gates';
import { type PieceSkins, type TrackLook, trackLook } from './look';
import { type Detail, indexAt, PIECE, planRoad, type RoadPlan, type Run, rowsOf } from './plan';
import { buildSupports, type PillarFits, pillarRoom } from './supports';
import { buildZone, paintZone } from './zones';

export interface StuntMeshOptions {
  /** accent colour */
  kleur?: string;
  /** height of the ground on which the pillars stand (m) */
  grondY?: number | ((x: number, z: number) => number);
  /** lit structures shine stronger */
  nacht?: boolean;
  /** the road shines where the sun hardly lights it */
  lowSun?: boolean;
  /** whose camera drives over it; without, every piece is always drawn in full */
  engine?: Engine;
}

/** A track that is being drawn: each step adds some 250 m to the group. */
export interface TrackInSteps {
  group: THREE.Group;
  steps: (() => void)[];
}

/** How much of the shape is drawn, and in which colours. */
interface View {
  plan: RoadPlan;
  look: TrackLook;
}

interface Site {
  track: StuntTrack;
  accent: string;
  materials: TrackMaterials;
  group: THREE.Group;
  fits: PillarFits;
  ground: (x: number, z: number) => number;
  night: boolean;
  near: View;
  /** absent where nobody comes near or goes far */
  far?: View;
  distant?: View;
  pieces: PieceViews[];
}

/** Which skins throw a shadow; the road lies on a deck that does. */
const SHADOWS = { road: false, concrete: true, paint: true, pads: false };
/** From so far on a checkpoint's arch is a plain hoop (m). */
const ARCH_SIGHT: Readonly<Record<QualityLevel, number>> = {
  laag: 160,
  middel: 300,
  hoog: 450,
  ultra: 600,
};

/** The rows of a run that lie in this piece, or none. */
function within(plan: RoadPlan, run: Run, piece: Run): number[] {
  const from = Math.max(run.from, piece.from);
  const to = Math.min(run.to, piece.to);
  return to > from ? rowsOf(plan, from, to) : [];
}

const stretch = (track: StuntTrack, s: number, l: number): Run => ({
  from: indexAt(track, s),
  to: indexAt(track, s + l),
});

function buildPads(
  { track }: Pick<Site, 'track'>,
  { plan, look }: View,
  { pads }: PieceSkins,
  piece: Run,
): void {
  for (const { s, l } of track.extra.boost) {
    const rows = within(plan, stretch(track, s, l), piece);
    pads.strip(
      rows.map((i) => track.pts[i]),
      ({ b }) => levelLine(0.05, -padHalf(b), padHalf(b)),
      { u: [0, 1], period: 6 },
      look.pad,
    );
  }
}

/** Whether a place along the track lies in a piece. */
const liesIn = (track: StuntTrack, { from, to }: Run, s: number): boolean => {
  const i = indexAt(track, s);
  return i >= from && (i < to || i === track.pts.length - 1);
};

/** Everything of a piece that is made of the track's own few materials. */
function fill(
  site: Pick<Site, 'track' | 'fits' | 'ground'>,
  view: View,
  skins: PieceSkins,
  piece: Run,
): void {
  const { track, ground, fits } = site;
  const { plan, look } = view;
  const { pts, extra } = track;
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
  for (let i = piece.from; i < piece.to; i++) buildSupports(skins, look, pts[i], ground, fits);
  buildPads(site, view, skins, piece);

  const here = (s: number): boolean => liesIn(track, piece, s);
  for (const element of extra.elementen)
    if (element.soort === 'kurk' && element.tunnel && here(element.s0))
      ringTunnel(skins, look, track, element);
  for (const s of extra.poortringen) if (here(s)) buildHoop(skins, look, track, s);
  for (const { s, soort } of extra.effecten)
    if (Object.hasOwn(SURFACES, soort) && here(s)) buildSignBridge(skins, look, track, s);
}

/** What needs materials of its own: glass, and the arches over checkpoints. */
function buildGates(site: Site, skins: PieceSkins, piece: Run): void {
  const { track, group, near } = site;
  const { elementen, cp } = track.extra;
  for (const element of elementen)
    if (element.soort === 'kurk' && element.tunnel && liesIn(track, piece, element.s0))
      guarded('glass tunnel', () => group.add(buildTunnel(track, element)));
  for (const [k, s] of cp.entries()) {
    if (!liesIn(track, piece, s)) continue;
    const arch = () => {
      const whole = gk222S3Poort(track, site.accent, k + 1);
      whole.userData.zicht = ARCH_SIGHT[kwaliteit()];
      return group.add(whole);
    };
    // Where the arch fails, the plain gate stands.
    if (guarded('checkpoint arch', arch)) buildFarArch(skins, near.look, track, s);
    else buildGate(skins, near.look, track, s);
  }
}

function buildFar(
  site: Pick<Site, 'track' | 'fits' | 'ground'>,
  view: View,
  piece: Run,
  material: THREE.Material,
): THREE.Mesh {
  const { track } = site;
  const skins = farSkins(view.look.sheet);
  fill(site, view, skins, piece);
  for (const s of track.extra.cp)
    if (liesIn(track, piece, s)) buildFarArch(skins, view.look, track, s);
  for (const { s, l, soort } of track.extra.effecten) {
    const rows = within(view.plan, stretch(track, s, l), piece);
    paintZone(
      skins.paint,
      view.look.sheet.cloth.plain,
      soort,
      rows.map((i) => track.pts[i]),
    );
  }
  const { road, concrete, paint, pads } = skins;
  return new THREE.Mesh(road.geometry(concrete, paint, pads), material);
}

function buildPiece(site: Site, piece: Run): void {
  const { group, near, far, distant } = site;
  const skins: PieceSkins = {
    road: new Skin(),
    concrete: new Skin(),
    paint: new Skin(),
    pads: new Skin(),
  };
  fill(site, near, skins, piece);
  buildGates(site, skins, piece);
  const full: THREE.Mesh[] = [];
  for (const name of ['road', 'concrete', 'paint', 'pads'] as const) {
    if (skins[name].triangles === 0) continue;
    const o = new THREE.Mesh(skins[name].geometry(), site.materials[name]);
    o.castShadow = SHADOWS[name];
    o.receiveShadow = true;
    if (name === 'pads') o.renderOrder = 1;
    full.push(o);
  }
  group.add(...full);
  if (!far) return;
  const draw = (view: View): THREE.Mesh => {
    const o = buildFar(site, view, piece, site.materials.far);
    group.add(o);
    return o;
  };
  site.pieces.push({ near: full, far: draw(far), distant: distant && draw(distant) });
}

function buildZones({ track, near, group, night }: Site): void {
  for (const { s, l, soort } of track.extra.effecten) {
    const rows = rowsOf(near.plan, indexAt(track, s), indexAt(track, s + l));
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

/**
 * The track as it stands on a table, piece by piece: what one sees of each from afar, in one draw, and
 * without the pictures that only drivers come near enough to see.
 */
export function* tableTrack(
  track: StuntTrack,
  accent = ACCENT,
  night = false,
): Generator<void, THREE.Group> {
  const group = new THREE.Group();
  const plan = planRoad(track, 'model');
  yield;
  const sheet = sheetForModels();
  yield;
  const view: View = { plan, look: trackLook(accent, night, sheet, 'model') };
  const site = { track, fits: pillarRoom(track), ground: () => 0 };
  const material = farMaterial(sheet.map);
  // As the land of circuits has it: the table knows how to draw such a shadow by then.
  material.shadowSide = THREE.DoubleSide;
  const last = track.pts.length - 1;
  for (let from = 0; from < last; from += PIECE.model) {
    yield;
    const to = Math.min(last, from + PIECE.model);
    const o = buildFar(site, view, { from, to }, material);
    o.castShadow = o.receiveShadow = true;
    group.add(o);
  }
  return group;
}

/** A track to drive on, in steps. */
export function trackInSteps(track: StuntTrack, options: StuntMeshOptions = {}): TrackInSteps {
  const { kleur = ACCENT, grondY = 0, nacht = false, lowSun, engine } = options;
  const group = new THREE.Group();
  const seed = (Math.round(track.lengte) % 997) + 3;
  const steps: (() => void)[] = [];
  const detail = kwaliteit() === 'laag' ? 'plain' : 'fine';
  let plan: RoadPlan;
  let sheet: Sheet;
  const view = (of: Detail, own = planRoad(track, of)): View => ({
    plan: own,
    look: trackLook(kleur, nacht, sheet, of, lowSun),
  });
  steps.push(
    () => {
      plan = planRoad(track, detail);
    },
    () => {
      sheet = paintSheet(kleur, seed, detail === 'plain' ? 0.5 : 1);
    },
    () => {
      const site: Site = {
        track,
        accent: kleur,
        materials: trackMaterials(kleur, sheet.map),
        group,
        fits: pillarRoom(track),
        ground: typeof grondY === 'number' ? () => grondY : grondY,
        night: nacht,
        near: view(detail, plan),
        far: engine && view('far'),
        distant: engine && view('distant'),
        pieces: [],
      };
      const last = track.pts.length - 1;
      const long = PIECE[detail];
      for (let from = 0; from < last; from += long)
        steps.push(() => buildPiece(site, { from, to: Math.min(last, from + long) }));
      steps.push(() => buildZones(site));
      if (engine) steps.push(() => showTrack(engine, group, site.pieces));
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
