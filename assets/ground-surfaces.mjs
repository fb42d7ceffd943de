// The surfaces of the land, seen from straight above. Each gives a colour picture and a data
// picture: red height, green roughness, blue how much light reaches the crevices.
import {
  egaliseer,
  glad,
  golf,
  golven,
  kieren,
  klem,
  lot,
  meng,
  mengKleur,
  rng,
  stenen,
  strek,
  veld,
  vervaag,
} from './tiles.mjs';

/** Road surface, 1.8 m wide: crushed stone of all sizes, worn on top, in bitumen. */
export function asfalt(n) {
  const grof = stenen(150, 11);
  const fijn = stenen(330, 12);
  const rek = golf(40, 40, 13);
  const vlek = golven(5, 5, 14, 3);
  const korrel = golf(340, 340, 15);
  const kleur = new Float32Array(n * n * 3);
  const hoogte = veld(n, (x, y, k) => {
    const u = x / n + rek(x / n, y / n) * 0.002;
    const v = y / n + rek(y / n + 0.37, x / n) * 0.002;
    let s = grof(u, v);
    let maat = 1;
    let zaad = 1;
    // Where no large stone lies, small ones fill the room.
    if (lot(s.nr, 3) < 0.42 || s.rand < 0.07) {
      s = fijn(u, v);
      maat = 0.55;
      zaad = 2;
    }
    const steen = glad(0.03, 0.2, s.rand) * (lot(s.nr, zaad + 7) < 0.84 ? 1 : 0.25);
    const toon = lot(s.nr, zaad + 20);
    const licht = 0.4 + 0.2 * toon + (toon > 0.94 ? 0.13 : 0) - (toon < 0.12 ? 0.09 : 0);
    const warm = (lot(s.nr, zaad + 30) - 0.5) * 0.05;
    const teer = 0.27 + 0.03 * korrel(u, v);
    const l = meng(teer, licht + 0.04 * korrel(u, v), steen) + 0.018 * vlek(u, v);
    kleur.set([l + warm, l + warm * 0.3, l - warm * 0.8], k * 3);
    return steen * maat * (0.75 + 0.25 * toon);
  });
  return {
    kleur: egaliseer(kleur, n, n / 16, 0.9),
    hoogte: strek(vervaag(hoogte, n, 1)),
    ruw: (k) => 0.93 - 0.12 * hoogte[k],
    licht: kieren(hoogte, n, 4, 0.5),
  };
}

/** Draws blades of grass from above, the higher one over the lower. */
function halmen(n) {
  const hoogte = new Float32Array(n * n);
  const kleur = new Float32Array(n * n * 3);
  return {
    hoogte,
    kleur,
    /** From (x, y) in a direction that turns by `bocht`; pixels. `top` is the height of its tip. */
    halm({ x, y, hoek, lang, breed, bocht, top, voet, tip }) {
      const stappen = Math.ceil(lang * 1.6);
      for (let s = 0; s <= stappen; s++) {
        const t = s / stappen;
        const a = hoek + bocht * t;
        const px = x + Math.cos(a) * lang * t;
        const py = y + Math.sin(a) * lang * t;
        const h = top * Math.sin(t * 2.1);
        const half = (breed * (1 - t * t * 0.9)) / 2;
        for (let w = -half; w <= half; w += 0.6) {
          const ix = ((Math.round(px - Math.sin(a) * w) % n) + n) % n;
          const iy = ((Math.round(py + Math.cos(a) * w) % n) + n) % n;
          const k = iy * n + ix;
          if (h < hoogte[k]) continue;
          hoogte[k] = h;
          // A fold along the middle, and less light near the foot.
          const l = (0.5 + 0.5 * klem(h * 1.3)) * (w > 0 ? 1 : 0.9);
          for (let c = 0; c < 3; c++) kleur[k * 3 + c] = meng(voet[c], tip[c], t) * l;
        }
      }
    },
  };
}

/** The mean of 2 x 2 pixels, for fields of `diep` numbers a pixel. */
function halveer(v, n, diep) {
  const m = n / 2;
  const uit = new Float32Array(m * m * diep);
  for (let y = 0; y < m; y++)
    for (let x = 0; x < m; x++)
      for (let c = 0; c < diep; c++) {
        const k = (2 * y * n + 2 * x) * diep + c;
        uit[(y * m + x) * diep + c] =
          (v[k] + v[k + diep] + v[k + n * diep] + v[k + (n + 1) * diep]) / 4;
      }
  return uit;
}

/** A short lawn, 2.4 m wide: blades in clumps over dry stalks and earth, with some clover. */
export function gras(n) {
  const N = 2 * n;
  const r = rng(2024);
  const doek = halmen(N);
  const pol = golven(7, 7, 21, 3);
  const richting = golven(5, 5, 22, 2);
  const geel = golven(6, 6, 23, 2);
  const mm = N / 2400;
  for (let k = 0; k < N * N; k++) doek.kleur.set([0.15, 0.17, 0.07], k * 3);
  const halm = (lengte, breedte, top, voet, tip, los) => {
    const x = r() * N;
    const y = r() * N;
    const dicht = pol(x / N, y / N);
    const hoek = 6 * richting(x / N, y / N) + los * (r() - 0.5) * 2 * Math.PI;
    const l = 1 + 0.16 * dicht + 0.22 * (r() - 0.5);
    const dor = klem(0.25 * geel(x / N, y / N) + 0.35 * r() ** 3);
    const verf = (c) => mengKleur(c, [0.6, 0.58, 0.3], dor).map((w) => w * l);
    doek.halm({
      x,
      y,
      hoek,
      lang: lengte * mm * (0.6 + 0.8 * r()),
      breed: breedte * mm * (0.7 + 0.6 * r()),
      bocht: 1.6 * (r() - 0.5),
      top: top * (0.75 + 0.25 * r() + 0.25 * dicht),
      voet: verf(voet),
      tip: verf(tip),
    });
  };
  for (let k = 0; k < 9000; k++) halm(60, 2.6, 0.2, [0.42, 0.36, 0.2], [0.56, 0.5, 0.3], 1);
  for (let k = 0; k < 52000; k++) halm(52, 4, 0.6, [0.2, 0.31, 0.09], [0.4, 0.53, 0.19], 0.8);
  for (let k = 0; k < 42000; k++) halm(42, 3.6, 0.95, [0.25, 0.38, 0.11], [0.5, 0.63, 0.26], 0.7);
  const hoogte = halveer(doek.hoogte, N, 1);
  return {
    kleur: egaliseer(halveer(doek.kleur, N, 3), n, n / 28, 0.85),
    hoogte: strek(vervaag(hoogte, n, 1)),
    ruw: () => 0.9,
    licht: kieren(hoogte, n, 6, 0.7),
  };
}

/** Sand, 3 m wide: wind ripples, grains, and here and there a pebble. */
export function zand(n) {
  const buig = golven(3, 3, 31, 3);
  const duin = golven(4, 4, 32, 3);
  const korrel = golf(n / 2, n / 2, 33);
  const grof = golf(200, 200, 34);
  const steen = stenen(70, 35);
  const spikkel = rng(36);
  const kleur = new Float32Array(n * n * 3);
  const hoogte = veld(n, (x, y, k) => {
    const u = x / n;
    const v = y / n;
    const w = buig(u, v);
    const fase = 2 * Math.PI * (17 * v + 4 * u + 1.1 * w);
    const diep = glad(-0.5, 0.5, duin(u, v));
    const rib = (0.5 + 0.5 * Math.sin(fase + 0.5 * Math.sin(fase))) * (0.25 + 0.75 * diep);
    const s = steen(u, v);
    const lig = lot(s.nr, 5);
    const kei = lig < 0.1 ? glad(0.5 - 0.35 * (lig * 10), 0.56, s.rand + 0.18) : 0;
    const stip = spikkel();
    let l = 0.72 + 0.05 * rib + 0.035 * korrel(u, v) + 0.03 * grof(u, v) + 0.02 * w;
    if (stip > 0.985) l -= 0.13 * lot(k, 2);
    if (stip < 0.012) l += 0.1;
    let c = [l * 1.06, l * 0.95, l * 0.76];
    if (kei > 0) {
      const t = 0.42 + 0.4 * lot(s.nr, 6);
      c = mengKleur(
        c,
        [t, t * (0.93 + 0.06 * lot(s.nr, 7)), t * (0.82 + 0.14 * lot(s.nr, 8))],
        kei,
      );
    }
    kleur.set(c, k * 3);
    return 0.5 * rib + 0.06 * korrel(u, v) + 0.05 * grof(u, v) + 0.45 * kei;
  });
  return {
    kleur: egaliseer(kleur, n, n / 20, 0.85),
    hoogte: strek(hoogte),
    ruw: () => 0.93,
    licht: kieren(hoogte, n, 5, 0.9),
  };
}

/** Broken rock, 9 m wide: tilted faces of all sizes in layers, with cracks and lichen. */
export function rots(n) {
  const rek = golven(3, 3, 41, 5, 0.55);
  const rek2 = golven(3, 3, 42, 5, 0.55);
  const laag = golven(2, 9, 45, 5, 0.55);
  const ruw = golven(24, 24, 46, 5, 0.7);
  const mos = golven(9, 9, 47, 5, 0.65);
  const tint = golven(3, 3, 48, 4, 0.6);
  // Each size of faces: how many, how steep, how bent.
  const maten = [
    [5, 0.5, 0.06],
    [11, 0.3, 0.045],
    [25, 0.17, 0.03],
    [58, 0.09, 0.015],
  ].map(([c, steil, buig], i) => ({ vlak: stenen(c, 50 + i, 0.98), steil, buig, i }));
  const hoogte = veld(n, (x, y) => {
    const a = rek(x / n, y / n);
    const b = rek2(x / n, y / n);
    let h = 0.3 * laag(x / n + 0.05 * a, y / n + 0.05 * b) + 0.05 * ruw(x / n, y / n);
    for (const { vlak, steil, buig, i } of maten) {
      const s = vlak(x / n + buig * a, y / n + buig * b);
      h += steil * (lot(s.nr, i) - 0.5);
      h += steil * 1.5 * ((lot(s.nr, i + 9) - 0.5) * s.dx + (lot(s.nr, i + 19) - 0.5) * s.dy);
    }
    return h;
  });
  const h = strek(vervaag(hoogte, n, 1));
  const dal = kieren(h, n, 20, 1.5);
  const kier = kieren(h, n, 4, 3.2);
  const kam = vervaag(h, n, 3);
  const kleur = new Float32Array(n * n * 3);
  for (let y = 0, k = 0; y < n; y++) {
    for (let x = 0; x < n; x++, k++) {
      const u = x / n;
      const v = y / n;
      const rand = klem((h[k] - kam[k]) * 2.5, -0.1, 0.16);
      const stof = 0.5 + 0.035 * ruw(v, u) + 0.05 * laag(u, v) + rand;
      const l = stof * (0.5 + 0.5 * dal[k]) * (0.35 + 0.65 * kier[k]);
      const warm = 0.035 + 0.04 * tint(u, v);
      const c = [l * (1 + warm), l, l * (1 - 1.5 * warm)];
      const groei = glad(0.3, 0.75, mos(u, v) + 0.5 * h[k] - 0.2) * kier[k];
      kleur.set(mengKleur(c, [0.6, 0.6, 0.49], 0.3 * groei), k * 3);
    }
  }
  return {
    kleur: egaliseer(kleur, n, n / 8, 0.7),
    hoogte: h,
    ruw: (k) => 0.8 + 0.12 * (1 - h[k]),
    licht: kier,
  };
}

/** Wind-blown snow, 3 m wide. It only has a colour picture: its relief is that of the ground. */
export function sneeuw(n) {
  const duin = golven(3, 4, 51, 5, 0.5);
  const korst = golven(20, 12, 52, 4, 0.6);
  const korrel = golf(n / 2, n / 2, 53);
  const fonkel = rng(54);
  const hoogte = veld(n, (x, y) => duin(x / n, y / n) + 0.12 * korst(x / n, y / n));
  const h = strek(hoogte);
  const dal = kieren(h, n, 14, 1.6);
  const kleur = new Float32Array(n * n * 3);
  for (let k = 0; k < n * n; k++) {
    const hier = 0.8 + 0.1 * h[k] + 0.02 * korrel((k % n) / n, Math.floor(k / n) / n);
    const l = hier * (0.86 + 0.14 * dal[k]) + (fonkel() > 0.996 ? 0.1 : 0);
    const blauw = 0.05 * (1 - dal[k]) + 0.02 * (1 - h[k]);
    kleur.set([l - blauw, l - 0.4 * blauw, l + 0.2 * blauw], k * 3);
  }
  return { kleur: egaliseer(kleur, n, n / 16, 0.75) };
}

/** What trees are covered with: needles (red), leaves (green) and bark (blue), all 1 m wide. */
export function loof(n) {
  const r = rng(61);
  const laag = (aantal, teken) => {
    const doek = halmen(n);
    for (let k = 0; k < aantal; k++) teken(doek, r() * n, r() * n, k / aantal);
    return doek.kleur.filter((_, k) => k % 3 === 0);
  };
  const grijs = (l) => [l, l, l];
  // Twigs with needles to both sides.
  const naald = laag(900, (doek, x, y, diep) => {
    const hoek = r() * 2 * Math.PI;
    const lang = n * (0.07 + 0.06 * r());
    const l = 0.35 + 0.5 * diep + 0.15 * r();
    for (let t = 0; t < 1; t += 0.035) {
      for (const kant of [-1, 1]) {
        doek.halm({
          x: x + Math.cos(hoek) * lang * t,
          y: y + Math.sin(hoek) * lang * t,
          hoek: hoek + kant * (0.7 + 0.3 * r()),
          lang: n * 0.026 * (1.1 - 0.6 * t),
          breed: 2.2,
          bocht: 0,
          top: 0.25 + 0.75 * diep,
          voet: grijs(l * 0.6),
          tip: grijs(l * 1.15),
        });
      }
    }
  });
  const blad = laag(2600, (doek, x, y, diep) => {
    const hoek = r() * 2 * Math.PI;
    const lang = n * (0.045 + 0.025 * r());
    const l = 0.4 + 0.42 * diep + 0.18 * r();
    // Two halves, one of them in the light, along a pale vein.
    for (const [kant, toon] of [
      [-1, 0.86],
      [1, 1.04],
      [0, 1.2],
    ]) {
      doek.halm({
        x: x - Math.sin(hoek) * kant * lang * 0.1,
        y: y + Math.cos(hoek) * kant * lang * 0.1,
        hoek: hoek - kant * 0.12,
        lang,
        breed: kant ? lang * 0.3 : 1.4,
        bocht: 0,
        top: (0.25 + 0.75 * diep) * (kant ? 1 : 1.01),
        voet: grijs(l * toon * 0.8),
        tip: grijs(l * toon),
      });
    }
  });
  const plaat = golven(12, 4, 62, 4, 0.6);
  const groef = golven(26, 5, 63, 3, 0.6);
  const kleur = new Float32Array(n * n * 3);
  for (let y = 0, k = 0; y < n; y++) {
    for (let x = 0; x < n; x++, k++) {
      const g = 1 - Math.abs(groef(x / n, y / n));
      const bast = 0.62 + 0.2 * plaat(x / n, y / n) - 0.4 * glad(0.8, 1, g);
      kleur.set([naald[k], blad[k], bast], k * 3);
    }
  }
  return { kleur };
}
