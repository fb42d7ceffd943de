// What one truly sees of each sight on a lap, hills, houses and trees before it:
//   node dev/sights.mjs kust stad-rio stunt-4 ...
// Prints the largest share of the picture that a sight takes and where, how high it stands there, and
// for how long one sees it. Steam, birds and models that are merged with others aren't counted. Of each
// kind of big screens it prints how many one sees, and those that something hides.
// Of a stunt track it prints how many pieces of each part of the show one sees, and where one sees none
// for a while. Pieces stand on the ground that their part has claimed.
import { parseArgs } from 'node:util';
import { newPage, startChromium } from './page/browser.mjs';
import { driveTo, openGame, serveSources, startRace } from './page/racepage.mjs';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    kwaliteit: { type: 'string', default: 'laag' },
    /** metres between two looks */
    every: { type: 'string', default: '50' },
  },
});

/** Speed of a race (m/s), and the least share of the picture that counts as seen. */
const SPEED = 50;
const LEAST = 0.0006;
/** A big screen is hidden when one sees less than this share of it so far before where it looks (m). */
const SHOWN = 0.5;
const SCREEN_LOOKS = [120, 90, 60, 30, 0, -20];
/** On a stunt track something of these parts is always in sight, but for so long (s). */
const SHOW = 'devils|show|parties|fans|masts|festival|screens|billboards|balloons|wheel';
const PAUSE = 10;

/** Paints each sight over the finished picture in one colour, where nothing hides it, and counts. */
const look = (page) =>
  page.evaluate(async () => {
    const THREE = await import('/@id/three');
    const { engine, showFor } = await import('/src/core/picture/engine.ts');
    const { renderer, scene, camera, raceGroup } = engine;
    const [wide, high] = [192, 108];
    window.sightsView ??= {
      target: new THREE.WebGLRenderTarget(wide, high),
      paint: new THREE.MeshBasicMaterial({
        fog: false,
        toneMapped: false,
        side: THREE.DoubleSide,
        polygonOffset: true,
        polygonOffsetFactor: -2,
        polygonOffsetUnits: -4,
      }),
      pixels: new Uint8Array(4 * wide * high),
    };
    const { target, paint, pixels } = window.sightsView;
    const paintOver = (things, colour) => {
      paint.color.setRGB(...colour);
      const was = [];
      for (const thing of things)
        thing.traverse((o) => {
          if (!o.isMesh) return;
          was.push([o, o.material, o.instanceColor]);
          o.material = paint;
          if (o.isInstancedMesh) o.instanceColor = null;
        });
      for (const thing of things) if (thing.visible) renderer.render(thing, camera);
      for (const [o, material, colours] of was) {
        o.material = material;
        if (o.isInstancedMesh) o.instanceColor = colours;
      }
    };
    camera.updateMatrixWorld();
    showFor(engine, camera);
    const { autoClear } = renderer;
    renderer.setRenderTarget(target);
    renderer.autoClear = true;
    renderer.render(scene, camera);
    renderer.autoClear = false;
    const sights = Object.groupBy(
      raceGroup.children.filter((o) => typeof o.userData.sight === 'string'),
      (o) => o.userData.sight,
    );
    const seen = Object.entries(sights).map(([name, things]) => {
      paintOver(things, [1, 0, 1]);
      renderer.readRenderTargetPixels(target, 0, 0, wide, high, pixels);
      const rows = [];
      for (let k = 0; k < wide * high; k++) {
        const [r, g, b] = pixels.subarray(4 * k, 4 * k + 3);
        if (r > 250 && g < 5 && b > 250) rows.push(Math.floor(k / wide));
      }
      // The next sight begins with a picture without this colour.
      if (rows.length > 0) paintOver(things, [0, 0, 0]);
      const up = rows.length > 0 ? (rows.at(-1) - rows[0] + 1) / high : 0;
      return { name, share: rows.length / (wide * high), up };
    });
    renderer.autoClear = autoClear;
    renderer.setRenderTarget(null);
    return seen;
  });

/** From now on the big screens of each world are noted, with the part that placed them. */
const noteScreens = (page) =>
  page.evaluate(async () => {
    const { CITY_PARTS, WORLD_PARTS } = await import('/src/layers/world.ts');
    for (const part of new Set([...CITY_PARTS, ...WORLD_PARTS])) {
      const { name, plan } = part;
      if (!plan) continue;
      part.plan = (w) => {
        const { screens } = w.common;
        const before = screens.length;
        const build = plan(w);
        const { samples, totalLength } = w.path;
        for (const spot of screens.slice(before)) {
          const [nx, nz] = [Math.sin(spot.rot), Math.cos(spot.rot)];
          // The road that it looks at is the nearest straight before it.
          const ahead = samples.map(({ x, z }) => {
            const [dx, dz] = [x - spot.x, z - spot.z];
            return dx * nx + dz * nz > 0 && Math.abs(dx * nz - dz * nx) < 4
              ? dx * nx + dz * nz
              : 1e9;
          });
          const share = ahead.indexOf(Math.min(...ahead)) / samples.length;
          window.screens.push({ name, spot, meters: share * totalLength });
        }
        return build;
      };
    }
  });

/** How much of the picture a screen would take with nothing before it, and how much it takes (pixels). */
const lookAtScreen = (page, nr) =>
  page.evaluate(async (nr) => {
    const THREE = await import('/@id/three');
    const { engine, showFor } = await import('/src/core/picture/engine.ts');
    const { renderer, scene, camera } = engine;
    const [wide, high] = [384, 216];
    window.screenView ??= {
      target: new THREE.WebGLRenderTarget(wide, high),
      pixels: new Uint8Array(4 * wide * high),
      plane: new THREE.Mesh(
        new THREE.PlaneGeometry(),
        new THREE.MeshBasicMaterial({ color: '#f0f', fog: false, toneMapped: false }),
      ),
    };
    const { target, pixels, plane } = window.screenView;
    const { x, y, z, rot, kind } = window.screens[nr].spot;
    const out = kind.deep / 2 + 0.4;
    plane.position.set(x + Math.sin(rot) * out, y + kind.middle, z + Math.cos(rot) * out);
    plane.rotation.y = rot;
    plane.scale.set(kind.wide, kind.high, 1);
    const count = () => {
      renderer.render(plane, camera);
      renderer.readRenderTargetPixels(target, 0, 0, wide, high, pixels);
      return pixels.filter((v, k) => k % 4 === 1 && v < 5 && pixels[k - 1] + pixels[k + 1] > 500)
        .length;
    };
    const { autoClear } = renderer;
    camera.updateMatrixWorld();
    renderer.setRenderTarget(target);
    renderer.autoClear = true;
    const free = count();
    showFor(engine, camera);
    renderer.render(scene, camera);
    renderer.autoClear = false;
    const seen = count();
    renderer.autoClear = autoClear;
    renderer.setRenderTarget(null);
    return [free, seen];
  }, nr);

async function alongScreens(page, length) {
  const screens = await page.evaluate('window.screens.map(({ spot, ...screen }) => screen)');
  const parts = new Map();
  for (const [nr, { name, meters }] of screens.entries()) {
    let [free, seen] = [0, 0];
    for (const before of SCREEN_LOOKS) {
      await driveTo(page, (meters - before + length) % length, 2, false);
      const [more, ofIt] = await lookAtScreen(page, nr);
      free += more;
      seen += ofIt;
    }
    const part = parts.get(name) ?? { count: 0, hidden: [] };
    part.count++;
    const share = free > 0 ? `${Math.round((100 * seen) / free)} %` : 'beside the picture';
    if (seen < SHOWN * free || free === 0) part.hidden.push(`${share} at ${Math.round(meters)} m`);
    parts.set(name, part);
  }
  for (const [name, { count, hidden }] of parts) {
    const others = hidden.length > 0 ? ` (${hidden.join(', ')})` : '';
    console.log(`  ${name}: one sees ${count - hidden.length} of ${count}${others}`);
  }
}

/** From now on each piece of ground that a part of a stunt world claims is noted. */
const noteClaims = (page) =>
  page.evaluate(async () => {
    const { STUNT_WORLD_PARTS } = await import('/src/layers/stuntworld.ts');
    for (const part of STUNT_WORLD_PARTS) {
      const { name, plan } = part;
      if (!plan) continue;
      part.plan = (w) => {
        const { claim } = w.room;
        w.room.claim = (spot, r, weight) => {
          // Boards, stands and screens differ by their size.
          const what = name === 'stunt show' ? `${name}, ${Math.round(2 * r)} m wide` : name;
          window.pieces.push({ name: what, x: spot.x, z: spot.z, r, share: 0 });
          claim(spot, r, weight);
        };
        try {
          return plan(w);
        } finally {
          w.room.claim = claim;
        }
      };
    }
  });

/** How many pieces of the show are in the picture now; each keeps the largest share that it ever took. */
const lookForPieces = (page) =>
  page.evaluate(
    async ([least, show]) => {
      const THREE = await import('/@id/three');
      const { engine, showFor } = await import('/src/core/picture/engine.ts');
      const { state } = await import('/src/race/model/state.ts');
      const { renderer, scene, camera } = engine;
      const [wide, high] = [192, 108];
      if (!window.piecesView) {
        const target = new THREE.WebGLRenderTarget(wide, high);
        target.depthTexture = new THREE.DepthTexture(wide, high, THREE.FloatType);
        // What each pixel shows stands here in the world.
        const material = new THREE.ShaderMaterial({
          uniforms: {
            depth: { value: target.depthTexture },
            toWorld: { value: new THREE.Matrix4() },
            logDepth: { value: new THREE.Vector2() },
          },
          vertexShader:
            'varying vec2 at; void main() { at = uv; gl_Position = vec4(position, 1.0); }',
          // Where depth is a logarithm, it is made the usual one first.
          fragmentShader: `uniform sampler2D depth; uniform mat4 toWorld; uniform vec2 logDepth;
          varying vec2 at;
          void main() {
            float d = texture2D(depth, at).r;
            float far = logDepth.y, away = exp2(d * log2(far + 1.0)) - 1.0;
            if (logDepth.x > 0.0 && d < 1.0)
              d = far * (away - logDepth.x) / (away * (far - logDepth.x));
            vec4 p = toWorld * vec4(2.0 * vec3(at, d) - 1.0, 1.0);
            gl_FragColor = vec4(p.xyz / p.w, d < 1.0 ? 1.0 : 0.0);
          }`,
          depthTest: false,
        });
        const plane = new THREE.Mesh(new THREE.PlaneGeometry(2, 2), material);
        plane.frustumCulled = false;
        const places = new THREE.WebGLRenderTarget(wide, high, { type: THREE.FloatType });
        const pixels = new Float32Array(4 * wide * high);
        window.piecesView = { target, plane, places, pixels };
      }
      const { target, plane, places, pixels } = window.piecesView;
      camera.updateMatrixWorld();
      showFor(engine, camera);
      renderer.setRenderTarget(target);
      renderer.render(scene, camera);
      const { toWorld, logDepth } = plane.material.uniforms;
      const { near, far } = camera;
      logDepth.value.set(renderer.capabilities.logarithmicDepthBuffer ? near : 0, far);
      toWorld.value.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse).invert();
      renderer.setRenderTarget(places);
      renderer.render(plane, camera);
      renderer.readRenderTargetPixels(places, 0, 0, wide, high, pixels);
      renderer.setRenderTarget(null);
      const counts = new Map();
      for (let k = 0; k < pixels.length; k += 4) {
        const [x, y, z, solid] = pixels.subarray(k, k + 4);
        if (!solid || y < state.path.s3.grond(x, z) + 0.9) continue;
        const piece = window.pieces.find((c) => Math.hypot(c.x - x, c.z - z) < c.r);
        if (piece) counts.set(piece, (counts.get(piece) ?? 0) + 4 / pixels.length);
      }
      for (const [piece, share] of counts) piece.share = Math.max(piece.share, share);
      const isShow = new RegExp(show);
      return [...counts].filter(([{ name }, share]) => share > least && isShow.test(name)).length;
    },
    [LEAST, SHOW],
  );

async function alongStunts(page, length, every) {
  const empty = [];
  for (let meters = 0; meters < length; meters += every) {
    await driveTo(page, meters, 2, false);
    if ((await lookForPieces(page)) > 0) continue;
    const last = empty.at(-1);
    if (last && last[1] === meters) last[1] += every;
    else empty.push([meters, meters + every]);
  }
  const pieces = await page.evaluate('window.pieces');
  for (const name of new Set(pieces.map((piece) => piece.name))) {
    const all = pieces.filter((piece) => piece.name === name);
    console.log(`  ${name}: ${all.filter((c) => c.share > LEAST).length} of ${all.length}`);
  }
  const long = empty.filter(([from, to]) => to - from >= PAUSE * SPEED);
  console.log(
    `  nothing for ${PAUSE} s: ${long.map((at) => at.join('-')).join(', ') || 'nowhere'}`,
  );
}

const server = await serveSources();
const browser = await startChromium();
try {
  const page = await newPage(browser, { viewport: { width: 256, height: 144 } });
  page.setDefaultTimeout(180000);
  await openGame(page, server);
  await noteClaims(page);
  await noteScreens(page);
  for (const id of positionals) {
    await page.evaluate('window.pieces = []; window.screens = []');
    await startRace(page, id, { kwaliteit: values.kwaliteit, camera: 'chase' });
    const length = await page.evaluate(
      async () => (await import('/src/race/model/state.ts')).state.path.totalLength,
    );
    const every = Number(values.every);
    if (id.startsWith('stunt-')) {
      console.log(id);
      await alongStunts(page, length, every);
      continue;
    }
    const best = {};
    for (let meters = 0; meters < length; meters += every) {
      await driveTo(page, meters, 2, false);
      for (const { name, share, up } of await look(page)) {
        const found = (best[name] ??= { share: 0, up: 0, meters: 0, time: 0 });
        if (share < LEAST) continue;
        found.time += every / SPEED;
        if (share > found.share) Object.assign(found, { share, up, meters });
      }
    }
    console.log(id);
    for (const [name, { share, up, meters, time }] of Object.entries(best)) {
      const [part, height] = [share, up].map((f) => `${(100 * f).toFixed(1)} %`);
      console.log(
        `  ${name}: ${part} of the picture at ${meters} m, ${height} high, ${Math.round(time)} s`,
      );
    }
    await alongScreens(page, length);
  }
} finally {
  await browser.close();
  await server.close();
}
