import * as THREE from 'three';
import { VELG_STIJLEN } from '../../src/cars/wheels/rimstyles';
import { maakWiel3D } from '../../src/cars/wheels/wheel';
import { kwaliteit, type QualityLevel } from '../../src/core/quality';
import { COSMETICA } from '../../src/data/cosmetics';
import { podium, vloer } from '../stage';

/**
 * Wheels side by side, by default one of every rim style.
 * Query: type; rij = the category that varies (velg, velgAfwerking, velgMaat, velgKleur, band,
 * remschijf, remklauw, or type); any category = item for all; wiel = quality of the wheels;
 * een = an item of the row alone, close up; kant = -1 for wheels of the other side; hoek (degrees).
 */
export default function wheels(vraag: URLSearchParams): void {
  const p = podium(vraag);
  vloer(p, '#6f757c');
  const rij = vraag.get('rij') ?? 'velg';
  const items = itemsVan(rij).filter((id) => !vraag.has('een') || id === vraag.get('een'));
  const kant = Number(vraag.get('kant') ?? 1);
  const env = p.engine.envRT?.texture ?? null;
  // The outer faces look half toward the sun.
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const draai = Math.atan2(-zz, zx) + Number(vraag.get('zon') ?? 0.7);
  const rek = new THREE.Group();
  rek.rotation.y = draai + (kant < 0 ? Math.PI : 0);
  p.groep.add(rek);
  const perRij = Math.ceil(items.length / (items.length > 4 ? 2 : 1));
  items.forEach((id, i) => {
    const cos: Record<string, string> = {};
    for (const cat of Object.keys(COSMETICA)) cos[cat] = vraag.get(cat) ?? '';
    if (rij !== 'type') cos[rij] = id;
    const type = rij === 'type' ? id : (vraag.get('type') ?? 'gt');
    const kw = (vraag.get('wiel') as QualityLevel | null) ?? kwaliteit();
    const { draai: rond, rem, schijfMat } = maakWiel3D(type, cos, env, kant, kw);
    schijfMat.emissiveIntensity = Number(vraag.get('heet') ?? 0);
    const wiel = new THREE.Group();
    wiel.add(rond, rem);
    const x = (i % perRij) - (perRij - 1) / 2;
    wiel.position.set(0, 0.45 + 0.95 * Math.floor(i / perRij), -x * 0.95 * kant);
    rek.add(wiel);
  });
  const hoog = items.length > perRij ? 0.92 : 0.45;
  const hoek = (Number(vraag.get('hoek') ?? 14) * Math.PI) / 180;
  const ver =
    (vraag.has('een') ? 1.35 : Math.max(2.2, perRij * 0.98)) * Number(vraag.get('ver') ?? 1);
  const oog = new THREE.Vector3(kant * ver * Math.cos(hoek), hoog + 0.12, ver * Math.sin(hoek));
  oog.applyEuler(rek.rotation);
  p.foto([oog.x, oog.y, oog.z], [0, hoog, 0], 40);
}

const itemsVan = (rij: string): string[] => {
  if (rij === 'type')
    return ['formule', 'rally', 'gt', 'retro', 'divez', 'elektra', 'furia', 'tokai'];
  if (rij === 'velg') return Object.keys(VELG_STIJLEN);
  return COSMETICA[rij].items.map((i) => i.id);
};
