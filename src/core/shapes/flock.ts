/**
 * Many copies of one shape, drawn in one call for each degree of detail: only those in view, plainer
 * ones far away. Ground cells are chosen whole, so that a picture costs a few comparisons.
 */
import * as THREE from 'three';

/** Side of the ground cells (m). */
export const CELL = 64;
/** What is nearer than this stays in, since its shadow may fall into view (m). */
const CASTS = 90;
/** A few copies are drawn with finer ones as long as that takes no more than so many triangles. */
const WORTH_A_DRAW = 800;

/** A shape and the distance from which it is drawn (m), nearest first. */
export interface FlockDetail {
  shape: THREE.BufferGeometry;
  from: number;
}

interface Cell {
  begin: number;
  end: number;
  ball: THREE.Sphere;
  /** where it begins, and how high its copies reach (m) */
  x: number;
  z: number;
  top: number;
}

const trianglesOf = ({ index, attributes }: THREE.BufferGeometry): number =>
  (index ?? attributes.position).count / 3;

/** What a flock looks at to choose what it draws. */
export interface FlockView {
  eye: THREE.Vector3;
  frustum: THREE.Frustum;
  /** nothing is drawn beyond (m) */
  limit: number;
  /** whether something hides all of a ground cell that begins there, up to a height */
  hides?(eye: THREE.Vector3, x: number, z: number, top: number): boolean;
}

/**
 * Holds every copy, and is itself never drawn: its children are. A copy that is changed or taken out
 * here is so in the picture too.
 */
export class Flock extends THREE.InstancedMesh {
  private readonly cells: Cell[] = [];
  private readonly drawn: THREE.InstancedMesh[];
  /** the degree of detail of each cell; none is -1 */
  private readonly picked: Int8Array;
  private readonly triangles: readonly number[];
  private stamp = -1;
  private version = -1;

  constructor(
    /** all of one shape and one material */
    sources: readonly THREE.InstancedMesh[],
    private readonly details: readonly FlockDetail[],
    /** hidden from this distance (m) */
    private readonly sight = Infinity,
  ) {
    const [first] = sources;
    const count = sources.reduce((sum, o) => sum + o.count, 0);
    super(first.geometry, first.material, count);
    this.layers.disableAll();
    this.matrixAutoUpdate = false;
    this.gather(sources);
    this.picked = new Int8Array(this.cells.length);
    this.triangles = details.map(({ shape }) => trianglesOf(shape));
    this.drawn = details.map(({ shape }) => {
      const o = new THREE.InstancedMesh(shape, first.material, count);
      if (this.instanceColor) {
        o.instanceColor = new THREE.InstancedBufferAttribute(new Float32Array(3 * count), 3);
      }
      o.castShadow = first.castShadow;
      o.receiveShadow = first.receiveShadow;
      o.customDepthMaterial = first.customDepthMaterial;
      o.renderOrder = first.renderOrder;
      o.frustumCulled = false;
      o.matrixAutoUpdate = false;
      // By its middle the renderer sorts what it draws.
      o.boundingSphere = new THREE.Sphere();
      o.visible = false;
      o.userData.drawnFor = this;
      return o;
    });
    this.add(...this.drawn);
  }

  /** Takes the copies over, cell by cell. */
  private gather(sources: readonly THREE.InstancedMesh[]): void {
    const geo = this.geometry;
    if (!geo.boundingSphere) geo.computeBoundingSphere();
    const byCell = new Map<string, { from: THREE.InstancedMesh; nr: number }[]>();
    const matrix = new THREE.Matrix4();
    const place = new THREE.Vector3();
    for (const from of sources) {
      for (let nr = 0; nr < from.count; nr++) {
        from.getMatrixAt(nr, matrix);
        place.setFromMatrixPosition(matrix);
        const key = `${Math.floor(place.x / CELL)},${Math.floor(place.z / CELL)}`;
        const cell = byCell.get(key);
        if (cell) cell.push({ from, nr });
        else byCell.set(key, [{ from, nr }]);
      }
    }
    const colour = new THREE.Color();
    const one = new THREE.Sphere();
    let n = 0;
    for (const [key, copies] of byCell) {
      const [x, z] = key.split(',').map((k) => CELL * Number(k));
      let top = -Infinity;
      const ball = new THREE.Sphere().makeEmpty();
      const begin = n;
      for (const { from, nr } of copies) {
        from.getMatrixAt(nr, matrix);
        this.setMatrixAt(n, matrix);
        if (from.instanceColor) {
          from.getColorAt(nr, colour);
          this.setColorAt(n, colour);
        }
        if (geo.boundingSphere) {
          one.copy(geo.boundingSphere).applyMatrix4(matrix);
          ball.union(one);
          top = Math.max(top, one.center.y + one.radius);
        }
        n++;
      }
      this.cells.push({ begin, end: n, ball, x, z, top });
    }
  }

  /** Chooses what the next picture shows. */
  look({ eye, frustum, limit, hides }: FlockView): void {
    const { cells, details, picked } = this;
    const far = Math.min(limit, this.sight);
    const casts = this.drawn[0].castShadow;
    let stamp = 7;
    for (let k = 0; k < cells.length; k++) {
      const { ball, x, z, top } = cells[k];
      const away = ball.center.distanceTo(eye) - ball.radius;
      let detail = -1;
      if (
        away < far &&
        ((casts && away < CASTS) || (frustum.intersectsSphere(ball) && !hides?.(eye, x, z, top)))
      ) {
        detail = details.length - 1;
        while (detail > 0 && away < details[detail].from) detail--;
        stamp = (Math.imul(stamp, 31) + 8 * k + detail) | 0;
      }
      picked[k] = detail;
    }
    if (stamp === this.stamp && this.version === this.instanceMatrix.version) return;
    this.stamp = stamp;
    this.version = this.instanceMatrix.version;
    this.spareDraws();
    for (let d = 0; d < details.length; d++) this.fill(this.drawn[d], d, eye);
  }

  /** Draws cells with finer ones where they have too few copies for a call of their own. */
  private spareDraws(): void {
    const { cells, picked, triangles } = this;
    let finer = -1;
    for (let d = 0; d < triangles.length; d++) {
      let copies = 0;
      for (let k = 0; k < cells.length; k++)
        if (picked[k] === d) copies += cells[k].end - cells[k].begin;
      // From so far away nothing may be left of it.
      if (copies === 0 || triangles[d] === 0) continue;
      if (finer < 0 || copies * (triangles[finer] - triangles[d]) > WORTH_A_DRAW) {
        finer = d;
        continue;
      }
      for (let k = 0; k < cells.length; k++) if (picked[k] === d) picked[k] = finer;
    }
  }

  private fill(o: THREE.InstancedMesh, detail: number, eye: THREE.Vector3): void {
    const from = this.instanceMatrix.array;
    const to = o.instanceMatrix.array;
    const tints = this.instanceColor?.array;
    const tinted = o.instanceColor?.array;
    let n = 0;
    let nearest = Infinity;
    for (let k = 0; k < this.cells.length; k++) {
      if (this.picked[k] !== detail) continue;
      const { begin, end, ball } = this.cells[k];
      const away = ball.center.distanceToSquared(eye);
      if (away < nearest) {
        nearest = away;
        o.boundingSphere?.copy(ball);
      }
      for (let i = 16 * begin, j = 16 * n; i < 16 * end; i++, j++) to[j] = from[i];
      if (tints && tinted) {
        for (let i = 3 * begin, j = 3 * n; i < 3 * end; i++, j++) tinted[j] = tints[i];
      }
      n += end - begin;
    }
    o.count = n;
    o.visible = n > 0 && this.triangles[detail] > 0;
    if (!o.visible) return;
    for (const [values, size] of [
      [o.instanceMatrix, 16],
      [o.instanceColor, 3],
    ] as const) {
      if (!values) continue;
      values.clearUpdateRanges();
      values.addUpdateRange(0, size * n);
      values.needsUpdate = true;
    }
  }
}
