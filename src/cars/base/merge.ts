import * as THREE from 'three';

/** A run of triangles of one geometry, and where it stands in the group that is merged. */
interface Deel {
  geo: THREE.BufferGeometry;
  matrix: THREE.Matrix4;
  begin: number;
  aantal: number;
}

/**
 * Makes one mesh per material out of everything below a group, in place. Hidden meshes go, and so
 * do all vertex values but positions, normals and texture coordinates: nothing that is coloured by
 * its vertices belongs in here.
 */
export function voegSamenPerMateriaal(groep: THREE.Object3D): void {
  groep.updateWorldMatrix(true, true);
  const terug = groep.matrixWorld.clone().invert();
  const perMateriaal = new Map<THREE.Material, Deel[]>();
  const weg: THREE.Mesh[] = [];
  groep.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || o instanceof THREE.InstancedMesh || o === groep) return;
    weg.push(o);
    if (!o.visible) return;
    const geo: THREE.BufferGeometry = o.geometry;
    const alles = (geo.index ?? geo.attributes.position).count;
    const matrix = terug.clone().multiply(o.matrixWorld);
    const materialen: (THREE.Material | undefined)[] = [o.material].flat();
    const stukken =
      Array.isArray(o.material) && geo.groups.length
        ? geo.groups
        : [{ start: 0, count: alles, materialIndex: 0 }];
    for (const s of stukken) {
      const m = materialen[s.materialIndex ?? 0];
      if (!m) continue;
      const lijst = perMateriaal.get(m) ?? [];
      perMateriaal.set(m, lijst);
      lijst.push({ geo, matrix, begin: s.start, aantal: Math.min(s.count, alles - s.start) });
    }
  });
  for (const o of weg) o.removeFromParent();
  const leeg: THREE.Object3D[] = [];
  groep.traverse((o) => {
    if (o !== groep && o.type === 'Group' && o.children.length === 0) leeg.push(o);
  });
  for (const o of leeg) o.removeFromParent();
  for (const [materiaal, delen] of perMateriaal) {
    const mesh = new THREE.Mesh(voegDelenSamen(delen), materiaal);
    mesh.receiveShadow = true;
    groep.add(mesh);
  }
  for (const o of weg) o.geometry.dispose();
}

/** The corners in the order in which the triangles use them, each of them once. */
function nummerOm({ geo, begin, aantal }: Deel): { bron: number[]; driehoeken: number[] } {
  const nieuw = new Int32Array(geo.attributes.position.count).fill(-1);
  const bron: number[] = [];
  const driehoeken: number[] = [];
  for (let i = begin; i < begin + aantal; i++) {
    const v = geo.index ? geo.index.getX(i) : i;
    if (nieuw[v] < 0) {
      nieuw[v] = bron.length;
      bron.push(v);
    }
    driehoeken.push(nieuw[v]);
  }
  return { bron, driehoeken };
}

function voegDelenSamen(delen: readonly Deel[]): THREE.BufferGeometry {
  const genummerd = delen.map(nummerOm);
  const hoeken = genummerd.reduce((som, d) => som + d.bron.length, 0);
  const plek = new Float32Array(3 * hoeken);
  const normaal = new Float32Array(3 * hoeken);
  const uv = new Float32Array(2 * hoeken);
  const index: number[] = [];
  const v = new THREE.Vector3();
  const draai = new THREE.Matrix3();
  let nr = 0;
  delen.forEach(({ geo, matrix }, k) => {
    const { bron, driehoeken } = genummerd[k];
    const { position, normal, uv: kaart } = geo.attributes;
    // A mirrored part turns its triangles inside out.
    const gespiegeld = matrix.determinant() < 0;
    for (let i = 0; i < driehoeken.length; i += 3) {
      const [a, b, c] = driehoeken.slice(i, i + 3);
      index.push(nr + a, nr + (gespiegeld ? c : b), nr + (gespiegeld ? b : c));
    }
    draai.getNormalMatrix(matrix);
    for (const i of bron) {
      v.fromBufferAttribute(position, i)
        .applyMatrix4(matrix)
        .toArray(plek, 3 * nr);
      if (normal) {
        v.fromBufferAttribute(normal, i)
          .applyNormalMatrix(draai)
          .toArray(normaal, 3 * nr);
      }
      if (kaart) {
        uv[2 * nr] = kaart.getX(i);
        uv[2 * nr + 1] = kaart.getY(i);
      }
      nr++;
    }
  });
  const samen = new THREE.BufferGeometry();
  samen.setAttribute('position', new THREE.BufferAttribute(plek, 3));
  samen.setAttribute('normal', new THREE.BufferAttribute(normaal, 3));
  samen.setAttribute('uv', new THREE.BufferAttribute(uv, 2));
  samen.setIndex(index);
  samen.computeBoundingSphere();
  return samen;
}

/** One geometry of several that lie in the same frame. */
export function legBijeen(lijst: readonly THREE.BufferGeometry[]): THREE.BufferGeometry {
  const los = new THREE.Matrix4();
  return voegDelenSamen(
    lijst.map((geo) => ({
      geo,
      matrix: los,
      begin: 0,
      aantal: (geo.index ?? geo.attributes.position).count,
    })),
  );
}
