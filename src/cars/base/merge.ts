/** Puts many small meshes together into few draws. */
import * as THREE from 'three';

/** A run of triangles of one geometry, and where it stands in the group that is merged. */
interface GeometryRun {
  geo: THREE.BufferGeometry;
  matrix: THREE.Matrix4;
  begin: number;
  count: number;
}

/**
 * Makes one mesh per material out of everything below a group, in place. Hidden meshes go, and so
 * do all vertex values but positions, normals and texture coordinates: nothing that is coloured by
 * its vertices belongs in here.
 */
export function voegSamenPerMateriaal(group: THREE.Object3D): void {
  group.updateWorldMatrix(true, true);
  const back = group.matrixWorld.clone().invert();
  const byMaterial = new Map<THREE.Material, GeometryRun[]>();
  const gone: THREE.Mesh[] = [];
  group.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || o instanceof THREE.InstancedMesh || o === group) return;
    gone.push(o);
    if (!o.visible) return;
    const geo: THREE.BufferGeometry = o.geometry;
    const everything = (geo.index ?? geo.attributes.position).count;
    const matrix = back.clone().multiply(o.matrixWorld);
    const materials: (THREE.Material | undefined)[] = [o.material].flat();
    const pieces =
      Array.isArray(o.material) && geo.groups.length
        ? geo.groups
        : [{ start: 0, count: everything, materialIndex: 0 }];
    for (const s of pieces) {
      const m = materials[s.materialIndex ?? 0];
      if (!m) continue;
      const list = byMaterial.get(m) ?? [];
      byMaterial.set(m, list);
      list.push({ geo, matrix, begin: s.start, count: Math.min(s.count, everything - s.start) });
    }
  });
  for (const o of gone) o.removeFromParent();
  const empty: THREE.Object3D[] = [];
  group.traverse((o) => {
    if (o !== group && o.type === 'Group' && o.children.length === 0) empty.push(o);
  });
  for (const o of empty) o.removeFromParent();
  for (const [material, parts] of byMaterial) {
    const mesh = new THREE.Mesh(mergeParts(parts), material);
    mesh.receiveShadow = true;
    group.add(mesh);
  }
  for (const o of gone) o.geometry.dispose();
}

/** The corners in the order in which the triangles use them, each of them once. */
function renumber({ geo, begin, count }: GeometryRun): { bron: number[]; triangles: number[] } {
  const fresh = new Int32Array(geo.attributes.position.count).fill(-1);
  const bron: number[] = [];
  const triangles: number[] = [];
  for (let i = begin; i < begin + count; i++) {
    const v = geo.index ? geo.index.getX(i) : i;
    if (fresh[v] < 0) {
      fresh[v] = bron.length;
      bron.push(v);
    }
    triangles.push(fresh[v]);
  }
  return { bron, triangles };
}

function mergeParts(parts: readonly GeometryRun[]): THREE.BufferGeometry {
  const numbered = parts.map(renumber);
  const corners = numbered.reduce((sum, d) => sum + d.bron.length, 0);
  const place = new Float32Array(3 * corners);
  const normals = new Float32Array(3 * corners);
  const uv = new Float32Array(2 * corners);
  const index: number[] = [];
  const v = new THREE.Vector3();
  const turn = new THREE.Matrix3();
  let nr = 0;
  parts.forEach(({ geo, matrix }, k) => {
    const { bron, triangles } = numbered[k];
    const { position, normal, uv: card } = geo.attributes;
    // A mirrored part turns its triangles inside out.
    const mirrored = matrix.determinant() < 0;
    for (let i = 0; i < triangles.length; i += 3) {
      const [a, b, c] = triangles.slice(i, i + 3);
      index.push(nr + a, nr + (mirrored ? c : b), nr + (mirrored ? b : c));
    }
    turn.getNormalMatrix(matrix);
    for (const i of bron) {
      v.fromBufferAttribute(position, i)
        .applyMatrix4(matrix)
        .toArray(place, 3 * nr);
      if (normal) {
        v.fromBufferAttribute(normal, i)
          .applyNormalMatrix(turn)
          .toArray(normals, 3 * nr);
      }
      if (card) {
        uv[2 * nr] = card.getX(i);
        uv[2 * nr + 1] = card.getY(i);
      }
      nr++;
    }
  });
  const together = new THREE.BufferGeometry();
  together.setAttribute('position', new THREE.BufferAttribute(place, 3));
  together.setAttribute('normal', new THREE.BufferAttribute(normals, 3));
  together.setAttribute('uv', new THREE.BufferAttribute(uv, 2));
  together.setIndex(index);
  together.computeBoundingSphere();
  return together;
}

/** One geometry of several that lie in the same frame. */
export function mergeGeometries(list: readonly THREE.BufferGeometry[]): THREE.BufferGeometry {
  const ownPlace = new THREE.Matrix4();
  return mergeParts(
    list.map((geo) => ({
      geo,
      matrix: ownPlace,
      begin: 0,
      count: (geo.index ?? geo.attributes.position).count,
    })),
  );
}
