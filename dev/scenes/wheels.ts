import * as THREE from 'three';
import { VELG_STIJLEN } from '../../src/cars/wheels/rimstyles';
import { maakWiel3D } from '../../src/cars/wheels/wheel';
import { kwaliteit, type QualityLevel } from '../../src/core/base/quality';
import { COSMETICA } from '../../src/data/cosmetics';
import { layFloor, podium } from '../page/stage';

/**
 * Wheels side by side, by default one of every rim style.
 * Query: type; rij = the category that varies (velg, velgAfwerking, velgMaat, velgKleur, band,
 * remschijf, remklauw, or type); any category = item for all; wiel = quality of the wheels;
 * een = an item of the row alone, close up; kant = -1 for wheels of the other side; hoek (degrees).
 */
export default function wheels(query: URLSearchParams): void {
  const p = podium(query);
  layFloor(p, '#6f757c');
  const row = query.get('rij') ?? 'velg';
  const items = itemsOf(row).filter((id) => !query.has('een') || id === query.get('een'));
  const side = Number(query.get('kant') ?? 1);
  const env = p.engine.envRT?.texture ?? null;
  // The outer faces look half toward the sun.
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const turn = Math.atan2(-zz, zx) + Number(query.get('zon') ?? 0.7);
  const rack = new THREE.Group();
  rack.rotation.y = turn + (side < 0 ? Math.PI : 0);
  p.groep.add(rack);
  const perRow = Math.ceil(items.length / (items.length > 4 ? 2 : 1));
  items.forEach((id, i) => {
    const cos: Record<string, string> = {};
    for (const cat of Object.keys(COSMETICA)) cos[cat] = query.get(cat) ?? '';
    if (row !== 'type') cos[row] = id;
    const type = row === 'type' ? id : (query.get('type') ?? 'gt');
    const kw = (query.get('wiel') as QualityLevel | null) ?? kwaliteit();
    const { draai: round, rem, schijfMat } = maakWiel3D(type, cos, env, side, kw);
    schijfMat.emissiveIntensity = Number(query.get('heet') ?? 0);
    const wheel = new THREE.Group();
    wheel.add(round, rem);
    const x = (i % perRow) - (perRow - 1) / 2;
    wheel.position.set(0, 0.45 + 0.95 * Math.floor(i / perRow), -x * 0.95 * side);
    rack.add(wheel);
  });
  const height = items.length > perRow ? 0.92 : 0.45;
  const angle = (Number(query.get('hoek') ?? 14) * Math.PI) / 180;
  const far =
    (query.has('een') ? 1.35 : Math.max(2.2, perRow * 0.98)) * Number(query.get('ver') ?? 1);
  const eye = new THREE.Vector3(side * far * Math.cos(angle), height + 0.12, far * Math.sin(angle));
  eye.applyEuler(rack.rotation);
  p.foto([eye.x, eye.y, eye.z], [0, height, 0], 40);
}

const itemsOf = (row: string): string[] => {
  if (row === 'type')
    return ['formule', 'rally', 'gt', 'retro', 'divez', 'elektra', 'furia', 'tokai'];
  if (row === 'velg') return Object.keys(VELG_STIJLEN);
  return COSMETICA[row].items.map((i) => i.id);
};
