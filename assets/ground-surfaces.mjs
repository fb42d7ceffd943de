// The surfaces of the land, seen from straight above. Each gives a colour picture and a data
// picture: red height, green roughness, blue how much light reaches the crevices.
import {
  blur,
  chance,
  clampTo,
  crevices,
  field,
  flatten,
  mix,
  mixColour,
  rng,
  smooth,
  stones,
  stretch,
  wave,
  waves,
} from './tiles.mjs';

/** Road surface, 1.8 m wide: crushed stone of all sizes, worn on top, in bitumen. */
export function asphalt(n) {
  const coarse = stones(150, 11);
  const fine = stones(330, 12);
  const warp = wave(40, 40, 13);
  const patch = waves(5, 5, 14, 3);
  const grain = wave(340, 340, 15);
  const colour = new Float32Array(n * n * 3);
  // The callback returns the height of pixel k and fills `colour` at that pixel on the way, so
  // `colour` is complete only once field() has run. Sand works the same way.
  const height = field(n, (x, y, k) => {
    const u = x / n + warp(x / n, y / n) * 0.002;
    const v = y / n + warp(y / n + 0.37, x / n) * 0.002;
    let s = coarse(u, v);
    let size = 1;
    // A coarse and a fine stone may carry the same number; a different `seed` keeps such a pair
    // from sharing tone, warmth and wear.
    let seed = 1;
    // Where no large stone lies, small ones fill the room.
    if (chance(s.nr, 3) < 0.42 || s.rand < 0.07) {
      s = fine(u, v);
      size = 0.55;
      seed = 2;
    }
    const stone = smooth(0.03, 0.2, s.rand) * (chance(s.nr, seed + 7) < 0.84 ? 1 : 0.25);
    const tone = chance(s.nr, seed + 20);
    // Very light and very dark stones get an extra push: tone 0.5 gives 0.5, tone 0.95 gives 0.4 +
    // 0.19 + 0.13 = 0.72 and tone 0.1 gives 0.4 + 0.02 - 0.09 = 0.33.
    const light = 0.4 + 0.2 * tone + (tone > 0.94 ? 0.13 : 0) - (tone < 0.12 ? 0.09 : 0);
    const warm = (chance(s.nr, seed + 30) - 0.5) * 0.05;
    const tar = 0.27 + 0.03 * grain(u, v);
    const l = mix(tar, light + 0.04 * grain(u, v), stone) + 0.018 * patch(u, v);
    colour.set([l + warm, l + warm * 0.3, l - warm * 0.8], k * 3);
    return stone * size * (0.75 + 0.25 * tone);
  });
  return {
    kleur: flatten(colour, n, n / 16, 0.9),
    hoogte: stretch(blur(height, n, 1)),
    // A function of the pixel number, not an array; the picture script calls it for full-size
    // pixels. It reads the raw `height`: tar at 0 gives 0.93, a stone at 1 gives 0.81.
    ruw: (k) => 0.93 - 0.12 * height[k],
    licht: crevices(height, n, 4, 0.5),
  };
}

/** Draws blades of grass from above, the higher one over the lower. */
function blades(n) {
  const hoogte = new Float32Array(n * n);
  const kleur = new Float32Array(n * n * 3);
  return {
    hoogte,
    kleur,
    /** From (x, y) in a direction that turns by `bocht`; pixels. `top` is the height of its tip. */
    halm({ x, y, hoek, lang: long, breed, bocht, top, voet, tip }) {
      // Steps of about 0.6 pixel along the blade, and the same across it below, leave no holes: a
      // length of 50 takes 80 steps. The length must be above zero, or t becomes 0 / 0.
      const steps = Math.ceil(long * 1.6);
      for (let s = 0; s <= steps; s++) {
        const t = s / steps;
        const a = hoek + bocht * t;
        const px = x + Math.cos(a) * long * t;
        const py = y + Math.sin(a) * long * t;
        // The sine peaks near t = 0.75, where the blade reaches `top`; from there it droops to
        // 0.86 of `top` at t = 1.
        const h = top * Math.sin(t * 2.1);
        const half = (breed * (1 - t * t * 0.9)) / 2;
        for (let w = -half; w <= half; w += 0.6) {
          // The double remainder brings negative positions back into the picture (-3 at n = 512
          // becomes 509), so a blade that leaves on one side goes on at the other and the tile
          // shows no seam.
          const ix = ((Math.round(px - Math.sin(a) * w) % n) + n) % n;
          const iy = ((Math.round(py + Math.cos(a) * w) % n) + n) % n;
          const k = iy * n + ix;
          // At equal height the later blade wins; elsewhere the order of drawing makes no
          // difference.
          if (h < hoogte[k]) continue;
          hoogte[k] = h;
          // A fold along the middle, and less light near the foot.
          const l = (0.5 + 0.5 * clampTo(h * 1.3)) * (w > 0 ? 1 : 0.9);
          for (let c = 0; c < 3; c++) kleur[k * 3 + c] = mix(voet[c], tip[c], t) * l;
        }
      }
    },
  };
}

/** The mean of 2 x 2 pixels, for fields of `depth` numbers a pixel. */
function halve(v, n, depth) {
  // `n` has to be even. For n = 4 and depth 3, output pixel (1, 0) averages the triples that start
  // at 6, 9, 18 and 21, each channel apart.
  const m = n / 2;
  const out = new Float32Array(m * m * depth);
  for (let y = 0; y < m; y++)
    for (let x = 0; x < m; x++)
      for (let c = 0; c < depth; c++) {
        const k = (2 * y * n + 2 * x) * depth + c;
        out[(y * m + x) * depth + c] =
          (v[k] + v[k + depth] + v[k + n * depth] + v[k + (n + 1) * depth]) / 4;
      }
  return out;
}

/** A short lawn, 2.4 m wide: blades in clumps over dry stalks and earth, with some clover. */
export function grass(n) {
  // Blades are drawn at twice the size and halved at the end, which softens the hard edges that
  // halm() leaves.
  const N = 2 * n;
  // One generator serves all blades: an extra r() call, or another order of calls, changes every
  // blade that follows.
  const r = rng(2024);
  const canvas = blades(N);
  const tuft = waves(7, 7, 21, 3);
  const direction = waves(5, 5, 22, 2);
  const yellow = waves(6, 6, 23, 2);
  // Pixels per millimetre: n = 1024 gives 2048 / 2400 = 0.85, so a length of 52 becomes 27 to 62
  // pixels after its random factor.
  const mm = N / 2400;
  for (let k = 0; k < N * N; k++) canvas.kleur.set([0.15, 0.17, 0.07], k * 3);
  const halm = (lengte, width, top, foot, tip, loose) => {
    const x = r() * N;
    const y = r() * N;
    const dense = tuft(x / N, y / N);
    // Neighbours take a common direction from the field, which makes the clumps; `loose` 1 lets a
    // blade turn up to half a circle either way, 0.7 up to 126 degrees.
    const hoek = 6 * direction(x / N, y / N) + loose * (r() - 0.5) * 2 * Math.PI;
    const l = 1 + 0.16 * dense + 0.22 * (r() - 0.5);
    // The cube keeps most draws small: 0.5 adds only 0.04, and just a draw near 1 adds almost
    // 0.35.
    const dry = clampTo(0.25 * yellow(x / N, y / N) + 0.35 * r() ** 3);
    const paint = (c) => mixColour(c, [0.6, 0.58, 0.3], dry).map((w) => w * l);
    canvas.halm({
      x,
      y,
      hoek,
      lang: lengte * mm * (0.6 + 0.8 * r()),
      breed: width * mm * (0.7 + 0.6 * r()),
      bocht: 1.6 * (r() - 0.5),
      top: top * (0.75 + 0.25 * r() + 0.25 * dense),
      voet: paint(foot),
      tip: paint(tip),
    });
  };
  for (let k = 0; k < 9000; k++) halm(60, 2.6, 0.2, [0.42, 0.36, 0.2], [0.56, 0.5, 0.3], 1);
  for (let k = 0; k < 52000; k++) halm(52, 4, 0.6, [0.2, 0.31, 0.09], [0.4, 0.53, 0.19], 0.8);
  for (let k = 0; k < 42000; k++) halm(42, 3.6, 0.95, [0.25, 0.38, 0.11], [0.5, 0.63, 0.26], 0.7);
  const height = halve(canvas.hoogte, N, 1);
  return {
    kleur: flatten(halve(canvas.kleur, N, 3), n, n / 28, 0.85),
    hoogte: stretch(blur(height, n, 1)),
    ruw: () => 0.9,
    licht: crevices(height, n, 6, 0.7),
  };
}

/** Sand, 3 m wide: wind ripples, grains, and here and there a pebble. */
export function sand(n) {
  const bend = waves(3, 3, 31, 3);
  const duin = waves(4, 4, 32, 3);
  const grain = wave(n / 2, n / 2, 33);
  const coarse = wave(200, 200, 34);
  const stone = stones(70, 35);
  const speckle = rng(36);
  const colour = new Float32Array(n * n * 3);
  const height = field(n, (x, y, k) => {
    const u = x / n;
    const v = y / n;
    const w = bend(u, v);
    // 17 and 4 are whole numbers, so the phase makes full turns from edge to edge and the ripples
    // join up where tiles meet.
    const phase = 2 * Math.PI * (17 * v + 4 * u + 1.1 * w);
    const depth = smooth(-0.5, 0.5, duin(u, v));
    // The sine inside the sine makes the ripples lopsided: the rise takes about 2.2 of the 6.3
    // radians, the fall the rest. A quarter of the ripple remains where `depth` is 0.
    const rib = (0.5 + 0.5 * Math.sin(phase + 0.5 * Math.sin(phase))) * (0.25 + 0.75 * depth);
    const s = stone(u, v);
    const lie = chance(s.nr, 5);
    // Only stones with `lie` under 0.1 become pebbles, and a higher `lie` gives a wider one: at
    // 0.05 the edge starts at s.rand 0.145 and is full at 0.38.
    const cobble = lie < 0.1 ? smooth(0.5 - 0.35 * (lie * 10), 0.56, s.rand + 0.18) : 0;
    // Drawn for each pixel, also under a pebble, so pebbles do not shift the pattern of specks.
    // One number serves both tests, so no pixel is both darkened and lightened.
    const dot = speckle();
    let l = 0.72 + 0.05 * rib + 0.035 * grain(u, v) + 0.03 * coarse(u, v) + 0.02 * w;
    if (dot > 0.985) l -= 0.13 * chance(k, 2);
    if (dot < 0.012) l += 0.1;
    let c = [l * 1.06, l * 0.95, l * 0.76];
    if (cobble > 0) {
      const t = 0.42 + 0.4 * chance(s.nr, 6);
      c = mixColour(
        c,
        [t, t * (0.93 + 0.06 * chance(s.nr, 7)), t * (0.82 + 0.14 * chance(s.nr, 8))],
        cobble,
      );
    }
    colour.set(c, k * 3);
    return 0.5 * rib + 0.06 * grain(u, v) + 0.05 * coarse(u, v) + 0.45 * cobble;
  });
  return {
    kleur: flatten(colour, n, n / 20, 0.85),
    hoogte: stretch(height),
    ruw: () => 0.93,
    licht: crevices(height, n, 5, 0.9),
  };
}

/** Broken rock, 9 m wide: tilted faces of all sizes in layers, with cracks and lichen. */
export function rock(n) {
  const warp = waves(3, 3, 41, 5, 0.55);
  const stretch2 = waves(3, 3, 42, 5, 0.55);
  const low = waves(2, 9, 45, 5, 0.55);
  const rough = waves(24, 24, 46, 5, 0.7);
  const moss = waves(9, 9, 47, 5, 0.65);
  const tint = waves(3, 3, 48, 4, 0.6);
  // Each size of faces: how many, how steep, how bent.
  const sizes = [
    [5, 0.5, 0.06],
    [11, 0.3, 0.045],
    [25, 0.17, 0.03],
    [58, 0.09, 0.015],
  ].map(([c, steep, bend], i) => ({ vlak: stones(c, 50 + i, 0.98), steil: steep, buig: bend, i }));
  const height = field(n, (x, y) => {
    const a = warp(x / n, y / n);
    const b = stretch2(x / n, y / n);
    let h = 0.3 * low(x / n + 0.05 * a, y / n + 0.05 * b) + 0.05 * rough(x / n, y / n);
    for (const { vlak, steil: steep, buig: bend, i } of sizes) {
      const s = vlak(x / n + bend * a, y / n + bend * b);
      // Each face gets a step of its own and, on the next line, a tilt. The seeds i, i + 9 and i +
      // 19 do not overlap for i from 0 to 3, so no two sizes or draws share one.
      h += steep * (chance(s.nr, i) - 0.5);
      h += steep * 1.5 * ((chance(s.nr, i + 9) - 0.5) * s.dx + (chance(s.nr, i + 19) - 0.5) * s.dy);
    }
    return h;
  });
  const h = stretch(blur(height, n, 1));
  const valley = crevices(h, n, 20, 1.5);
  const crevice = crevices(h, n, 4, 3.2);
  const kam = blur(h, n, 3);
  const colour = new Float32Array(n * n * 3);
  for (let y = 0, k = 0; y < n; y++) {
    for (let x = 0; x < n; x++, k++) {
      const u = x / n;
      const v = y / n;
      // What stands out above its blurred surroundings becomes lighter: 0.04 higher adds 0.1,
      // while 0.1 higher would add 0.25 and is held at 0.16.
      const edge = clampTo((h[k] - kam[k]) * 2.5, -0.1, 0.16);
      // With u and v swapped, the stains do not follow the relief that the same `rough` gave the
      // height.
      const dust = 0.5 + 0.035 * rough(v, u) + 0.05 * low(u, v) + edge;
      const l = dust * (0.5 + 0.5 * valley[k]) * (0.35 + 0.65 * crevice[k]);
      const warm = 0.035 + 0.04 * tint(u, v);
      const c = [l * (1 + warm), l, l * (1 - 1.5 * warm)];
      const growth = smooth(0.3, 0.75, moss(u, v) + 0.5 * h[k] - 0.2) * crevice[k];
      colour.set(mixColour(c, [0.6, 0.6, 0.49], 0.3 * growth), k * 3);
    }
  }
  return {
    kleur: flatten(colour, n, n / 8, 0.7),
    hoogte: h,
    ruw: (k) => 0.8 + 0.12 * (1 - h[k]),
    licht: crevice,
  };
}

/** Wind-blown snow, 3 m wide. It only has a colour picture: its relief is that of the ground. */
export function snow(n) {
  const duin = waves(3, 4, 51, 5, 0.5);
  const crust = waves(20, 12, 52, 4, 0.6);
  const grain = wave(n / 2, n / 2, 53);
  const sparkle = rng(54);
  const height = field(n, (x, y) => duin(x / n, y / n) + 0.12 * crust(x / n, y / n));
  const h = stretch(height);
  const valley = crevices(h, n, 14, 1.6);
  const colour = new Float32Array(n * n * 3);
  for (let k = 0; k < n * n; k++) {
    const here = 0.8 + 0.1 * h[k] + 0.02 * grain((k % n) / n, Math.floor(k / n) / n);
    const l = here * (0.86 + 0.14 * valley[k]) + (sparkle() > 0.996 ? 0.1 : 0);
    // Hollows turn blue: where valley and h are both 0, red loses 0.07 and green 0.028, while blue
    // gains 0.014.
    const blue = 0.05 * (1 - valley[k]) + 0.02 * (1 - h[k]);
    colour.set([l - blue, l - 0.4 * blue, l + 0.2 * blue], k * 3);
  }
  // Without `hoogte` the picture script writes no data picture.
  return { kleur: flatten(colour, n, n / 16, 0.75) };
}

/** What trees are covered with: needles (red), leaves (green) and bark (blue), all 1 m wide. */
export function foliage(n) {
  const r = rng(61);
  const low = (count, draw) => {
    const canvas = blades(n);
    for (let k = 0; k < count; k++) draw(canvas, r() * n, r() * n, k / count);
    return canvas.kleur.filter((_, k) => k % 3 === 0);
  };
  const grey = (l) => [l, l, l];
  // Twigs with needles to both sides.
  const needle = low(900, (canvas, x, y, depth) => {
    const angle = r() * 2 * Math.PI;
    const long = n * (0.07 + 0.06 * r());
    const l = 0.35 + 0.5 * depth + 0.15 * r();
    for (let t = 0; t < 1; t += 0.035) {
      for (const side of [-1, 1]) {
        canvas.grassBlade({
          x: x + Math.cos(angle) * long * t,
          y: y + Math.sin(angle) * long * t,
          hoek: angle + side * (0.7 + 0.3 * r()),
          lang: n * 0.026 * (1.1 - 0.6 * t),
          breed: 2.2,
          bocht: 0,
          top: 0.25 + 0.75 * depth,
          voet: grey(l * 0.6),
          tip: grey(l * 1.15),
        });
      }
    }
  });
  const blade = low(2600, (canvas, x, y, depth) => {
    const angle = r() * 2 * Math.PI;
    const long = n * (0.045 + 0.025 * r());
    const l = 0.4 + 0.42 * depth + 0.18 * r();
    // Two halves, one of them in the light, along a pale vein.
    for (const [side, tone] of [
      [-1, 0.86],
      [1, 1.04],
      [0, 1.2],
    ]) {
      canvas.grassBlade({
        x: x - Math.sin(angle) * side * long * 0.1,
        y: y + Math.cos(angle) * side * long * 0.1,
        hoek: angle - side * 0.12,
        lang: long,
        breed: side ? long * 0.3 : 1.4,
        bocht: 0,
        top: (0.25 + 0.75 * depth) * (side ? 1 : 1.01),
        voet: grey(l * tone * 0.8),
        tip: grey(l * tone),
      });
    }
  });
  const plate = waves(12, 4, 62, 4, 0.6);
  const groove = waves(26, 5, 63, 3, 0.6);
  const kleur = new Float32Array(n * n * 3);
  for (let y = 0, k = 0; y < n; y++) {
    for (let x = 0; x < n; x++, k++) {
      const g = 1 - Math.abs(groove(x / n, y / n));
      // g is 1 where `groove` passes through zero, so the bark darkens there by up to 0.4, in thin
      // lines; further than 0.2 from zero nothing is taken off.
      const bark = 0.62 + 0.2 * plate(x / n, y / n) - 0.4 * smooth(0.8, 1, g);
      kleur.set([needle[k], blade[k], bark], k * 3);
    }
  }
  return { kleur };
}
