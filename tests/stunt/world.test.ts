/*
 * Builds the worlds and roads of stunt tracks without a screen and checks their geometry: free
 * driving space, land, decor, road surface, arrows and light. `world` builds a complete track
 * through the same call for all tests that need one, and `corners` then walks the vertices of what
 * was built in world coordinates. Smaller tests build short roads from blocks with `bouw`, so that
 * the expected places can be worked out by hand. The quality setting and the list `decorAnim` are
 * shared, so the builders here set or clear them first.
 */
import * as THREE from 'three';
import { beforeAll, describe, expect, it, vi } from 'vitest';
import type { RaceModel } from '../../src/cars/base/types';
import { maakLakMateriaal } from '../../src/cars/paint/paint';
import { V3 } from '../../src/core/base/math';
import { keuze, type QualityLevel } from '../../src/core/base/settings';
import { decorAnim } from '../../src/core/picture/engine';
import { s3Wereld } from '../../src/layers/stuntworld';
import { bouw } from '../../src/stunt/builder';
import { stuntCircuits } from '../../src/stunt/circuits';
import { s3Pad } from '../../src/stunt/path';
import { punt } from '../../src/stunt/point';
import { GK213_PLAN } from '../../src/stunt/show/villages';
import type { StuntBlock, StuntTrackPoint } from '../../src/stunt/types';
import { lightLoop, uprightLight } from '../../src/stunt/view/looplight';
import { gk213DecorVrij } from '../../src/stunt/world/clearing';
import { coldNodes } from '../../src/stunt/world/land/lava';
import { settle } from '../../src/stunt/world/land/survey';
import { clearAir } from '../../src/stunt/world/parts';
import { bendArrows } from '../../src/stunt/world/road/arrows';
import { nearRoad } from '../../src/stunt/world/road/near';
import { S3W } from '../../src/stunt/world/road/trackmesh';
import { huidigLandschap } from '../../src/track/land/landscape';
import { themeFor } from '../../src/track/model/themes';
import { makeRoom } from '../../src/world/base/room';
import { fitHeight } from '../../src/world/models/merged';
import { gk184Persoon } from '../../src/world/models/people';
import { addAllModels, bareEngine } from '../world/fixture';

/** `TRACKS=stunt-1,stunt-2` looks at these only, `LEVEL=laag` at another level's world. */
const TRACKS = process.env.TRACKS?.split(',') ?? stuntCircuits().map(({ id }) => id);
/**
 * A missing or unknown LEVEL gives 'hoog'.
 */
const LEVEL = (['laag', 'middel'] as const).find((q) => q === process.env.LEVEL) ?? 'hoog';

/**
 * Sets the shared quality and empties the shared list of animations before building, so nothing of
 * an earlier world stays in it. An id without a circuit or a track throws that id.
 */
function world(id: string, level: QualityLevel = 'laag') {
  keuze.kwaliteit = level;
  decorAnim.length = 0;
  const engine = bareEngine();
  // Pictures of trees are taken with the renderer, which these worlds lack.
  Object.assign(engine.renderer, {
    getRenderTarget: () => null,
    setRenderTarget: () => {},
    getClearColor: (c: THREE.Color) => c,
    getClearAlpha: () => 1,
    setClearColor: () => {},
    render: () => {},
  });
  const def = stuntCircuits().find((c) => c.id === id);
  const path = def && s3Pad(def);
  if (!def || !path?.s3) throw new Error(id);
  const groep = new THREE.Group();
  s3Wereld(engine, groep, path, def, themeFor(def.theme));
  // Nothing is rendered here, which would otherwise update the world matrices; `corners` reads
  // them.
  groep.updateMatrixWorld(true);
  return { groep, path, track: path.s3 };
}

/** Every corner of what is drawn below an object. */
function corners(o: THREE.Object3D, visit: (p: THREE.Vector3, mesh: THREE.Mesh) => void): void {
  // One vector and one matrix serve all corners, so a visitor must copy `p` if it wants to keep
  // it.
  const p = new THREE.Vector3();
  const m = new THREE.Matrix4();
  o.traverse((mesh) => {
    // Looks at the flag of the mesh itself only; `traverse` also goes on below a hidden parent.
    if (!(mesh instanceof THREE.Mesh) || !mesh.visible) return;
    const at = mesh.geometry.getAttribute('position');
    const copies = mesh instanceof THREE.InstancedMesh ? mesh.count : 1;
    for (let c = 0; c < copies; c++) {
      m.identity();
      if (mesh instanceof THREE.InstancedMesh) mesh.getMatrixAt(c, m);
      // The matrix of the copy works first and that of the mesh after it. For a plain mesh the
      // first is the identity, so one path serves both.
      m.premultiply(mesh.matrixWorld);
      for (let k = 0; k < at.count; k++) visit(p.fromBufferAttribute(at, k).applyMatrix4(m), mesh);
    }
  });
}

/** A place in the road's own frame: across, above and along (m). */
const seenFrom = ({ p, r, u, t }: StuntTrackPoint, { x, y, z }: THREE.Vector3) =>
  [r, u, t].map((a) => (x - p[0]) * a[0] + (y - p[1]) * a[1] + (z - p[2]) * a[2]);

// Stands before the describe whose beforeAll adds the models, so none has come yet when this runs.
it('is a bare land with the whole road before any model has come', () => {
  const warn = vi.spyOn(console, 'warn');
  const { groep, path } = world('stunt-10');
  expect(path.s3baanGroep?.children.length).toBeGreaterThan(20);
  expect(groep.children.some((o) => o.userData.models)).toBe(false);
  expect(warn).not.toHaveBeenCalled();
});

describe('the world of a stunt track', () => {
  beforeAll(addAllModels);

  describe.each(TRACKS)('of %s', (id) => {
    let built: ReturnType<typeof world>;
    // Built once for the track and shared by the tests below, which only read it.
    beforeAll(() => {
      const warn = vi.spyOn(console, 'warn');
      built = world(id, LEVEL);
      expect(warn).not.toHaveBeenCalled();
    });

    it('keeps the driving space free', () => {
      const { groep, path, track } = built;
      const near = nearRoad(track.pts, 4, () => true);
      const inTheWay = new Set<string>();
      for (const part of groep.children) {
        const road = part === path.s3baanGroep;
        // Points lie 0.5 m apart, so the 16 points looked at on both sides are 8 m: the road's own
        // parts are tested only that deep inside a gap. What is found goes into a set, as many
        // corners can report the same place.
        corners(part, (p) =>
          near(p.x, p.z, 11, (q, i) => {
            // The road itself ends at a gap, and nowhere else near one.
            if (road && !(q.gat && track.pts[i - 16]?.gat && track.pts[i + 16]?.gat)) return;
            // Absolute distances, so left and right count alike; the sign of the height is taken
            // separately on the next line.
            const [across, above, along] = seenFrom(q, p).map(Math.abs);
            const over = seenFrom(q, p)[1] > 0.3;
            // Corners too far along belong to another point. On the road 1.6 m beside each edge
            // must be free too: for a road 14 m wide, 8.6 m from the middle. In a gap only the
            // width itself counts.
            if (along > 1.1 || across > q.b / 2 + (q.gat ? 0 : 1.6)) return;
            // In a gap 3 m must be free above and below the line, as `above` has no sign. On the
            // road the free space runs from 0.3 to 5 m, so that the surface itself doesn't count.
            if (q.gat ? above < 3 : over && above < 5)
              inTheWay.add(`${part.userData.part} at ${i / 2} m`);
          }),
        );
      }
      expect([...inTheWay]).toEqual([]);
    });

    it('has hills of its own, while others read a flat land', () => {
      const { track } = built;
      // Measures 150 m off in both x and z, away from the road, and takes 0 where there is no
      // ground function.
      const heights = track.pts.map(({ p }) => track.grond?.(p[0] + 150, p[2] + 150) ?? 0);
      expect(Math.max(...heights)).toBeGreaterThan(5);
      // The stunt land has its own height function; the shared landscape that other code asks must
      // stay at 0.
      expect(huidigLandschap?.hoogte(200, 600).y).toBe(0);
    });

    // The number that the plan gives for this track. Without a plan or turbines it is 0, and
    // `runIf` skips the test.
    const turbines = GK213_PLAN[id]?.find(([key]) => key === 'windturbine')?.[1] ?? 0;
    it.runIf(turbines)('has most of the wind turbines that its land wants', () => {
      const copies = built.groep.children.flatMap((o) =>
        o instanceof THREE.InstancedMesh && o.userData.part === 'stunt villages' ? [o.count] : [],
      );
      // Some may find no room, so more than half is enough: of 12 wanted, 7 pass and 6 don't.
      expect(Math.max(...copies)).toBeGreaterThan(turbines / 2);
    });

    // Leaves the describe callback early, so the second build below is registered for this one
    // track only.
    if (id !== 'stunt-4') return;
    it('is the same at every visit', () => {
      const places = ({ groep }: typeof built) => {
        let [count, sum] = [0, 0];
        corners(groep, (p) => {
          count++;
          // The weights change with the count, so a change of order shows as well as a change of
          // place. The first corner weighs 1, 1, 1 and the eighth 1, 3, 2.
          sum += p.x * (count % 7) + p.y * (count % 5) + p.z * (count % 3);
        });
        return [count, sum];
      };
      expect(places(world(id, LEVEL))).toEqual(places(built));
    });
  });

  it('sets things down so that no edge floats, or leaves them out', () => {
    const board = { key: 'k_billboard', x: 0, z: 0, rot: 0, scale: 1 };
    const on = (slope: number) => {
      const floor = (x: number) => slope * x;
      // An empty list means that the thing was left out, so the tests below read either a height
      // or nothing.
      return settle(floor, { ...board, y: 0 }).map(({ y }) => y);
    };
    const { scale, half } = fitHeight(board.key, 1);
    expect(on(0)[0]).toBeCloseTo(0);
    // On a slope the low side decides. The floor is read at 0.9 of the half width: with half[0] /
    // scale at 2 the board goes down 0.36.
    expect(on(0.2)[0]).toBeCloseTo((-0.2 * 0.9 * half[0]) / scale);
    expect(on(9)).toEqual([]);
  });

  it('hides copies that reach over the road, and leaves what is marked', () => {
    const track = bouw({ naam: 'x', startH: 20, baan: [{ t: 'recht', l: 100 }] });
    // Each tree is 30 high with its middle at 15, so it reaches from 0 to 30, past the road at 20.
    const trees = new THREE.InstancedMesh(new THREE.BoxGeometry(2, 30, 2), undefined, 3);
    // The second tree stands over the road, the third far away, and the first reaches from 8.5 to
    // 10.5, just beside it.
    const sides = [9.5, 5, -40];
    sides.forEach((x, k) => void trees.setMatrixAt(k, new THREE.Matrix4().setPosition(x, 15, 50)));
    const gantry = new THREE.Mesh(new THREE.BoxGeometry(30, 1, 1));
    gantry.position.set(0, 23, 60);
    const marked = gantry.clone();
    // `clone` copies userData, so this mark doesn't reach the first gantry.
    marked.userData.gk213Laat = true;
    const groep = new THREE.Group().add(trees, gantry, marked);
    // The two are the tree at 5 and the unmarked gantry.
    expect(gk213DecorVrij(groep, track, undefined)).toBe(2);
    expect([gantry.visible, marked.visible]).toEqual([false, true]);
    // A matrix takes 16 numbers, so index 16 opens that of the second tree; 0 there means it was
    // shrunk to nothing.
    expect(trees.instanceMatrix.array[16]).toBe(0);
  });
});

it('lets one see the whole track, but by night and in the smoke of hell', () => {
  const engine = bareEngine();
  const ends = ['dag', 'avond', 'ijs', 'zand', 'nacht', 'hel'].map((thema) => {
    // Every theme starts from the same haze, so the last two results show fog that was left as it
    // was.
    const fog = new THREE.Fog(0, 160, 950);
    engine.scene.fog = fog;
    clearAir({ engine, thema });
    return [fog.near, fog.far];
  });
  const [clear, haze] = [
    [380, 3000],
    [160, 950],
  ];
  expect(ends).toEqual([clear, clear, clear, clear, haze, haze]);
});

it('keeps the lava of hell away from what stands there', () => {
  const side = 9;
  const heights = new Float32Array(side * side);
  // Nine by nine nodes, 6 apart: column times 6 is x and row times 6 is z.
  const land = { heights, away: heights, nx: side, nz: side, x0: 0, z0: 0, cel: 6 };
  const room = makeRoom();
  // A radius of 7 around node 6, 6 reaches its four neighbours at 6, but not the diagonal ones at
  // about 8.5, which gives the cross below.
  room.claim({ x: 36, z: 36 }, 7);
  // The fan stands at x 9 and z 3, in the middle of a cell, about 4.2 from each of its four
  // corners. Those are the block of four at the top.
  const fan = gk184Persoon(() => 0.5, 9, 0, 3, 0, [1, 1, 1]);
  const guests = { models: [], feet: [], cheering: [fan], standing: [], stands: [] };
  const cold = coldNodes({ ...land, hoogte: () => 0 }, { room, guests });
  const rows = Array.from({ length: side }, (_, j) =>
    Array.from(cold.subarray(j * side, (j + 1) * side), (v) => (v ? '#' : '.')).join(''),
  );
  expect(rows).toEqual([
    '.##......',
    '.##......',
    '.........',
    '.........',
    '.........',
    '......#..',
    '.....###.',
    '......#..',
    '.........',
  ]);
});

describe('the road of a stunt track', () => {
  const road = (baan: StuntBlock[], more = {}) => {
    const track = bouw({ naam: 'x', startH: 20, baan, ...more });
    return { track, group: S3W.bouw(track) };
  };

  it('faces the truck everywhere, also upside down', () => {
    const { track, group } = road([
      { t: 'recht', l: 40 },
      { t: 'looping', r: 24, schuif: 20 },
    ]);
    // The driving surface is told from the other parts by casting no shadow.
    const surface = group.children.filter((o) => o instanceof THREE.Mesh && !o.castShadow);
    expect(surface.length).toBeGreaterThan(0);
    const ray = new THREE.Raycaster();
    const [from, way] = [new THREE.Vector3(), new THREE.Vector3()];
    group.updateMatrixWorld(true);
    for (let i = 4; i < track.pts.length - 4; i += 10) {
      const { p, u, r } = track.pts[i];
      for (const x of [-5, 0, 5]) {
        // Starts 2 above the surface along the road's own up, which points down at the top of the
        // loop. `way` can be used twice, as each value is added before the next is set.
        from
          .set(...p)
          .addScaledVector(way.set(...r), x)
          .addScaledVector(way.set(...u), 2);
        // Looks back along the same line. A raycaster passes through the back of one-sided
        // triangles, so a hit near 2 also tells that the surface faces the truck.
        ray.set(from, way.set(...u).negate());
        const [hit] = ray.intersectObjects(surface);
        expect(Math.abs(hit.distance - 2)).toBeLessThan(0.12);
      }
    }
  });

  it('is whole from everywhere, and plainer from afar', () => {
    keuze.kwaliteit = 'hoog';
    // Emptied so that the loop below runs only the animations that this road adds.
    decorAnim.length = 0;
    const engine = bareEngine();
    const track = bouw({
      naam: 'x',
      startH: 20,
      baan: [
        { t: 'recht', l: 1300 },
        { t: 'bocht', hoek: 90, r: 80 },
        { t: 'recht', l: 1300 },
      ],
    });
    const group = S3W.bouw(track, { engine });
    group.updateMatrixWorld(true);
    const ray = new THREE.Raycaster();
    const triangles = [0, track.lengte / 2, track.lengte].map((eye) => {
      engine.camera.position.set(...punt(track, eye).p);
      // Runs the animations once for this place of the camera, as they choose which parts are
      // visible; only then are the visible ones gathered.
      for (const move of decorAnim) move(0);
      const drawn = group.children.filter((o) => o instanceof THREE.Mesh && o.visible);
      for (let s = 20; s < track.lengte; s += 60) {
        const [x, y, z] = punt(track, s).p;
        ray.set(new THREE.Vector3(x, y + 3, z), new THREE.Vector3(0, -1, 0));
        // Without a hit the distance is undefined and the sum NaN, which fails the comparison, so
        // a hole doesn't slip through.
        expect(Math.abs(ray.intersectObjects(drawn)[0]?.distance - 3)).toBeLessThan(0.4);
      }
      return drawn.reduce((sum, o) => sum + ((o as THREE.Mesh).geometry.index?.count ?? 0) / 3, 0);
    });
    // Built without an engine, as the measure of all triangles; from each of the three places less
    // than 80% of them may be drawn.
    const all = S3W.bouw(track).children as THREE.Mesh[];
    const whole = all.reduce((sum, o) => sum + (o.geometry.index?.count ?? 0) / 3, 0);
    for (const count of triangles) expect(count).toBeLessThan(0.8 * whole);
  });

  it('has nothing where there is a gap', () => {
    const { track, group } = road([
      { t: 'recht', l: 50 },
      { t: 'gat', l: 30 },
      { t: 'recht', l: 50 },
    ]);
    const gap = track.pts.filter((q) => q.gat);
    let over = 0;
    corners(group, ({ z }) => {
      // Leaves 1 m at both ends of the gap, where the edge of the road itself may lie. The
      // straight road runs along z.
      if (z > gap[0].p[2] + 1 && z < gap[gap.length - 1].p[2] - 1) over++;
    });
    expect(over).toBe(0);
  });

  it('leaves out pillars that would stand in a lower road', () => {
    // Up and around, and back over its own beginning; each time the pillars fall elsewhere.
    for (const l of [60, 64, 68, 72, 76]) {
      const { group } = road([
        { t: 'recht', l: 200 },
        { t: 'helling', l: 60, hoek: 14 },
        { t: 'bocht', hoek: 270, r: 60 },
        { t: 'recht', l: 2 * l },
      ]);
      let through = 0;
      corners(group, ({ x, y, z }) => {
        // The first straight lies along z from 0 to 200 at height 20, around x 0. Corners below 0
        // inside that strip would be the feet of pillars that go through it.
        if (y < 0 && Math.abs(x) < 3.5 && z > 0 && z < 200) through++;
      });
      expect(through).toBe(0);
    }
  });
});

it('lights trucks that turn away from sun and sky, and leaves those on level road alone', () => {
  const colour = { liveryKleur: '#fff', bodyColour: '#fff' };
  const paint = maakLakMateriaal({ finish: 'glans', livery: 'geen', env: null, ...colour });
  const group = new THREE.Group();
  const model = { body: new THREE.Mesh(undefined, paint) } as unknown as RaceModel;
  /** With the roof turned about the road's way, away from the sun where positive. */
  const light = (turn: number): number => {
    // A positive turn about z moves the roof toward negative x, while the sun stands on the side
    // of positive x.
    group.rotation.z = turn;
    lightLoop({ group, model }, V3.norm([0.6, 0.5, 0]));
    // The light beyond that of an upright truck, so 0 means nothing was added.
    return paint.lak.uSurround.value - uprightLight();
  };
  const half = Math.PI / 2;
  expect(light(0)).toBe(0);
  expect(light(Math.PI)).toBeGreaterThan(3);
  expect(light(half)).toBeGreaterThan(light(-half) + 0.7);
  // Asked again after the turns, to show that no earlier light stays in the paint.
  expect(light(0)).toBe(0);
});

it('points the way a bend turns, from its outside', () => {
  // Positive angles turn toward r, the driver's left.
  for (const hoek of [80, -80]) {
    const track = bouw({
      naam: 'x',
      startH: 20,
      baan: [
        { t: 'recht', l: 60 },
        { t: 'bocht', hoek, r: 60 },
        { t: 'recht', l: 60 },
      ],
    });
    const arrows = bendArrows(track);
    expect(arrows.length).toBeGreaterThan(3);
    const [{ board, post }] = arrows;
    // The first column of the matrix is the board's own x axis, the way in which its arrow points.
    const way = new THREE.Vector3().setFromMatrixColumn(board, 0);
    expect(Math.sign(way.x)).toBe(Math.sign(hoek));
    // Element 12 is the x of the board's place. Its sign is opposite to that of the bend, so the
    // board stands on the outside.
    expect(Math.sign(board.elements[12])).toBe(-Math.sign(hoek));
    // A determinant of 1 means the post is neither stretched in volume nor mirrored.
    expect(post.determinant()).toBeCloseTo(1);
  }
});
