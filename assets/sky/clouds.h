// Clouds with volume, and thin ice clouds above them.
#pragma once
#include "air.h"

float airShade; // sunlight in the air below the clouds, as a share
V3 skyShine;    // mean light from the sky above
V3 groundShine; // light from the land below, or from a city

/**
 * A layer of clouds: the distance to their surface (m, negative inside) on a grid that repeats, and
 * what roughens that surface. Heaped clouds are made of rising bubbles on a flat base, sheets of
 * cells side by side.
 */
struct Layer {
  static const int N = 512, NY = 64;
  static constexpr float OPEN = 500; // distances are kept up to here
  float base, cell, rise, bump, bumpSize, soft, thick, fray, seed;
  float hang;  // how round bubbles are underneath: 0 columns, 1 balls
  float lit;   // share of the sunlight that comes through what lies above
  float misty; // depth of the mist at the underside (m)
  float overhead; // free sky above the viewer (m)
  float clear; // free sky around the sun (m)
  float reach; // how far the roughness can stand out (m)
  vector<float> v;

  explicit Layer(const std::string &k) {
    base = get(k + "base", 1300);
    cell = get(k + "cell", 72);
    rise = get(k + "tall", 2600) / (NY - 4);
    bumpSize = get(k + "bumpsize", 620);
    bump = get(k + "bump", 0.24);
    soft = get(k + "soft", 18);
    thick = get(k + "thick", 0.045);
    fray = get(k + "fray", 0.5);
    seed = get(k + "seed", 1);
    lit = get(k + "lit", 1);
    misty = get(k + "misty", 220);
    overhead = get(k + "overhead", 1500);
    hang = get(k + "hang", 0.25);
    clear = get(k + "clear", 500);
    reach = bumpSize * (0.8f * bump + 0.5f * fray);
    v.assign(size_t(N) * N * NY, OPEN);
    if (get(k + "sheet")) sheet(k);
    else heaped(k);
  }
  float bottom() const { return base - 3 * rise; }
  float top() const { return base + (NY - 4) * rise; }

  void bubble(float x, float y, float z, float r) {
    float reach = r + OPEN;
    int y0 = std::max(0, int((y - reach) / rise + 3)), y1 = std::min(NY - 1, int((y + reach) / rise + 3));
    for (int k = int((z - reach) / cell); k <= int((z + reach) / cell); k++)
      for (int i = int((x - reach) / cell); i <= int((x + reach) / cell); i++) {
        float dx = i * cell - x, dz = k * cell - z, flat = dx * dx + dz * dz;
        if (flat > reach * reach) continue;
        float *column = &v[(size_t(wrap(k, N)) * N + wrap(i, N)) * NY];
        for (int j = y0; j <= y1; j++) {
          float dy = (j - 3) * rise - y;
          if (dy < 0) dy *= hang; // what rises stands on a column of cloud
          float d = std::sqrt(flat + dy * dy) - r, &old = column[j];
          // Bubbles that touch grow together.
          float join = 0.35f * r, h = clampf(0.5f + 0.5f * (old - d) / join, 0, 1);
          old = mixf(old, d, h) - join * h * (1 - h);
        }
      }
  }

  /** Distance over the ground to where the sun shines through the layer, or to the viewer. */
  float fromSun(float x, float z, float h) const { return apart(x - sun.x * h / sun.y, z - sun.z * h / sun.y); }
  float apart(float dx, float dz) const {
    const float width = N * cell;
    dx -= width * std::round(dx / width), dz -= width * std::round(dz / width);
    return std::hypot(dx, dz);
  }

  void heaped(const std::string &k) {
    const float width = N * cell, share = get(k + "cover", 0.3), size = get(k + "size", 900);
    const float tower = get(k + "tower", 0.9), group = get(k + "group", 0.5);
    Random r{uint32_t(seed * 977 + 13)};
    // Clouds are laid down, large ones first, until they cover their share of the sky.
    float todo = share * width * width;
    for (int n = 0; todo > 0 && n < 60000; n++) {
      float big = size * mixf(0.16f, 1.5f, std::pow(r(), 1 + 2.5f * std::min(1.f, n / 900.f)));
      float cx = r() * width, cz = r() * width;
      float crowd = octaves2(cx / width * 6, cz / width * 6, 6, uint32_t(seed) + 40, 3);
      if (crowd * group * 2 < r(-0.5f, 0.5f)) continue;
      // The sun stays in sight, and no cloud covers half the sky.
      if (fromSun(cx, cz, base + 0.4f * big) < 1.5f * big + clear) continue;
      if (apart(cx, cz) < 1.6f * big + overhead) continue;
      float turn = r() * PI, longer = r(1, 1.7f), tall = big * tower * r(0.6f, 1.25f);
      todo -= PI * big * big * longer * 0.55f;
      int turrets = 4 + int(r() * 4 + big / 150);
      for (int t = 0; t < turrets; t++) {
        float d = std::sqrt(r()) * 0.8f, a = r() * 2 * PI;
        float u = d * std::cos(a) * longer * big, w = d * std::sin(a) * big;
        float x = cx + u * std::cos(turn) - w * std::sin(turn);
        float z = cz + u * std::sin(turn) + w * std::cos(turn);
        float height = tall * (1.05f - 0.85f * d) * r(0.5f, 1.15f);
        float wide = big * mixf(0.42f, 0.14f, std::sqrt(r())) * (1.1f - 0.5f * d);
        for (float y = 0.1f * wide; y < height || y == 0.1f * wide;) {
          float s = wide * (1 - 0.5f * std::min(1.f, y / std::max(height, 1.f))) * r(0.75f, 1.1f);
          bubble(x + s * r(-0.45f, 0.45f), y, z + s * r(-0.45f, 0.45f), s);
          y += s * r(0.5f, 0.9f);
        }
      }
      for (int t = 0; t < 3 + turrets; t++) { // low shreds around the foot
        float a = r() * 2 * PI, d = big * r(0.5f, 1.15f), s = big * r(0.08f, 0.2f);
        bubble(cx + d * longer * std::cos(a) * std::cos(turn) - d * std::sin(a) * std::sin(turn), 0.5f * s,
               cz + d * longer * std::cos(a) * std::sin(turn) + d * std::sin(a) * std::cos(turn), s);
      }
    }
  }

  void sheet(const std::string &k) {
    const float width = N * cell, cover = get(k + "cover", 0.6), deep = get(k + "deep", 300);
    const int heapsAcross = std::max(1, int(width / get(k + "size", 900)));
    const float streets = get(k + "streets", 0.5), wander = get(k + "wander", 1), lobes = get(k + "lobes", 0.6);
    for (int z = 0; z < N; z++)
      for (int x = 0; x < N; x++) {
        float u = float(x) / N, w = float(z) / N;
        float large = octaves2(u * 5, w * 5, 5, uint32_t(seed) + 3, 5, 0.55f);
        float wx = 0.03f * octaves2(u * 8, w * 8, 8, uint32_t(seed) + 21, 3);
        float wz = 0.03f * octaves2(u * 8, w * 8, 8, uint32_t(seed) + 31, 3);
        // The count along each side is whole, so the pattern closes.
        float rows = heapsWrapped(u + wx, w + wz, heapsAcross, int(heapsAcross * (1 + streets)));
        float fill = cover * 2 - 1 + wander * large + lobes * (rows - 0.55f);
        fill -= 0.9f * smooth(clear + 3500, clear, fromSun(x * cell, z * cell, base));
        float half = deep * clampf(fill, -1.5f, 1.2f);
        float *column = &v[(size_t(z) * N + x) * NY];
        for (int j = 0; j < NY; j++) {
          float y = (j - 3) * rise, mid = 0.25f * deep;
          float d = y > mid ? (y - mid) - half : (mid - y) * 1.6f - half;
          column[j] = clampf(0.6f * d, -OPEN, OPEN);
        }
      }
  }
  float heapsWrapped(float u, float w, int nx, int nz) const {
    float x = u * nx, y = w * nz, best = 9;
    int x0 = int(std::floor(x)), y0 = int(std::floor(y));
    for (int j = -1; j <= 1; j++)
      for (int i = -1; i <= 1; i++) {
        uint32_t h = hash(wrap(x0 + i, nx), wrap(y0 + j, nz), uint32_t(seed), 9);
        float dx = x0 + i + rnd(h) - x, dy = y0 + j + rnd(hash(h, 1)) - y;
        best = std::min(best, dx * dx + dy * dy);
      }
    return clampf(1 - best / 0.8f, 0, 1);
  }

  /** Distance to the smooth surface; h is the height above the curved earth. */
  float plain(V3 p, float h) const {
    float y = (h - base) / rise + 3;
    if (y < 0 || y > NY - 1.001f) return OPEN;
    float x = p.x / cell, z = p.z / cell, fx = std::floor(x), fz = std::floor(z);
    int ix = int(fx), iz = int(fz), iy = int(y);
    x -= fx, z -= fz, y -= iy;
    const int M = N - 1;
    auto column = [&](int i, int k) {
      const float *c = &v[(size_t((iz + k) & M) * N + ((ix + i) & M)) * NY + iy];
      return c[0] + (c[1] - c[0]) * y;
    };
    return mixf(mixf(column(0, 0), column(1, 0), x), mixf(column(0, 1), column(1, 1), x), z);
  }

  /** The same, with heaps upon heaps down to `fine` metres, torn where it frays. */
  float rough(V3 p, float h, float d, float fine) const {
    const float k = Cube::N / float(CELLS);
    float low = smooth(0, 260, h - base);
    float s = bumpSize, sum = 0, crisp = 1;
    V3 q = {p.x, h, p.z};
    float g = Cube::N / (8 * bumpSize);
    float w = drift.at(q.x * g, q.y * g, q.z * g) - 0.5f;
    q = q + V3{w, -w, 0.7f * w} * (0.55f * bumpSize);
    for (int i = 0; i < 7 && s > fine; i++, s *= 0.5f, crisp *= 1.13f) {
      float f = k / s;
      sum += s * crisp * smooth(fine, 1.7f * fine, s) *
             (heaps.at(q.x * f + 11 * i, q.y * f + 5 * i, q.z * f) - 0.45f);
      q = {0.8f * q.x - 0.6f * q.z, q.y, 0.6f * q.x + 0.8f * q.z};
    }
    // Flat underneath, where the air is just about to condense, and torn along that edge.
    float foot = (base - h) + 160 * w - 0.12f * sum;
    d -= bump * sum;
    return std::max(d + fray * w * bumpSize * mixf(1, 0.5f, low), foot);
  }
  /** Share of the full thickness at a place: the underside is mist. */
  float density(float d, float h) const {
    return clampf(-d / soft, 0, 1) * mixf(0.12f, 1, smooth(0, misty, h - base + 40));
  }
};

vector<Layer> layers;

float heightOver(V3 p) { return p.y + (p.x * p.x + p.z * p.z) / (2 * EARTH); }

/** How much cloud lies between a place and the sun, or the sky above (optical depth). */
float cloudToward(const Layer &L, V3 p, V3 way, float first, float grow, int steps, float fine) {
  float sum = 0, s = 0, step = first;
  for (int k = 0; k < steps && sum < 90; k++, step *= grow, fine *= grow) {
    V3 q = p + way * (s + 0.5f * step);
    float h = heightOver(q), d = L.plain(q, h);
    if (d < L.reach + 0.5f * step) {
      d = L.rough(q, h, d, fine);
      // How much of a long step lies inside follows from the distance to the surface.
      sum += clampf((0.5f * step - d) / (step + L.soft), 0, 1) * L.thick * step;
    }
    s += step;
  }
  return sum;
}

struct Seen {
  V3 light;
  float left = 1;
};

/** Light that the clouds of a layer send along a way, and what they let through. */
Seen cloudsAlong(const Layer &L, V3 dir, float dither) {
  Seen seen;
  float t = toHeight(0, dir.y, L.bottom()), end = toHeight(0, dir.y, L.top());
  end = std::min(end, 190e3f);
  const float pixel = 2 * PI / 4096, c = dot(dir, sun);
  const float up = sun.y - sink;
  float phase[7];
  for (int n = 0; n < 7; n++) {
    float k = std::pow(0.55f, float(n));
    phase[n] = std::pow(0.62f, float(n)) * (0.8f * lobe(c, 0.82f * k) + 0.2f * lobe(c, -0.25f * k));
  }
  t += dither * 20;
  while (t < end && seen.left > 0.006f) {
    V3 p = dir * t;
    float h = heightOver(p), fine = std::max(10.f, 1.2f * pixel * t), d = L.plain(p, h);
    if (d > L.reach) {
      t += std::max((d - L.reach) * 0.9f, fine);
      continue;
    }
    d = L.rough(p, h, d, fine);
    if (d >= 0) {
      t += std::max(d * 0.6f, 0.7f * fine);
      continue;
    }
    float step = std::max({9.f, 0.3f * L.soft, pixel * t}), thick = L.density(d, h) * L.thick;
    float block = 1 - std::exp(-thick * step);
    float toSun = cloudToward(L, p, sun, 12, 1.5f, 11, 2 * fine);
    float toSky = cloudToward(L, p, {0, 1, 0}, 30, 2.1f, 5, 3 * fine);
    // Light needs some depth of cloud to be scattered over and over.
    float deep = 1 - std::exp(-0.35f * L.thick * (12 - d)), shine = 0, far = 1;
    for (int n = 0; n < 7; n++, far *= 0.42f)
      shine += phase[n] * std::exp(-far * toSun) * (n ? mixf(0.35f, 1, deep) : 1);
    V3 sunHere = sunLight * through(h, up) * L.lit;
    float open = 0.12f + 0.78f * std::exp(-0.12f * toSky);
    float under = 0.1f + 0.6f * std::exp(-std::max(0.f, h - L.base) / 300);
    float sky = mixf(0.45f, 1, L.lit) * open * (0.55f + 0.45f * deep);
    V3 glow = sunHere * shine + skyShine * sky + groundShine * under;
    AirLight::Leg air = airLight.upTo(dir, t);
    seen.light = seen.light + (glow * air.left + air.light * airShade) * (seen.left * block);
    seen.left *= 1 - block;
    t += step;
  }
  return seen;
}

/** Thin ice clouds high up: fibres drawn out by the wind. */
struct Veil {
  float amount = get("veil"), height = get("veilbase", 8500);
  float turn = get("veilturn", 0.6), seed = get("veilseed", 5);
  float longer = get("veillong", 5), size = get("veilsize", 9000);
  float at(V3 p) const {
    float u = (p.x * std::cos(turn) + p.z * std::sin(turn)) / size;
    float w = (p.z * std::cos(turn) - p.x * std::sin(turn)) / size;
    const int P = 1 << 16;
    uint32_t s = uint32_t(seed) * 100;
    float bend = octaves2(u * 0.3f, w * 0.3f, P, s, 2), where = octaves2(u * 0.45f + 7, w * 0.6f, P, s + 10, 3);
    w += 0.5f * bend, u += 0.3f * octaves2(u * 0.7f, w * 0.7f + 3, P, s + 20, 2);
    float fibre = octaves2(u * 1.4f, w * longer, P, s + 30, 6, 0.62f);
    float fine = octaves2(u * 4, w * longer * 4, P, s + 50, 4, 0.7f);
    float body = smooth(-0.1f, 0.75f, where + 0.25f * bend);
    return amount * body * std::pow(clampf(0.45f + 0.75f * fibre + 0.25f * fine, 0, 2), 1.7f);
  }
};
