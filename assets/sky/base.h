// Vectors, settings from the command line, and noise: what the sky is built from.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <map>
#include <string>
#include <thread>
#include <vector>

using std::vector;
const float PI = 3.14159265f;
const float EARTH = 6360e3f;

struct V3 {
  float x = 0, y = 0, z = 0;
};
V3 operator+(V3 a, V3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
V3 operator-(V3 a, V3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
V3 operator*(V3 a, V3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
V3 operator/(V3 a, V3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
V3 operator*(V3 a, float k) { return {a.x * k, a.y * k, a.z * k}; }
float dot(V3 a, V3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
V3 cross(V3 a, V3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
V3 unit(V3 a) { return a * (1 / std::sqrt(dot(a, a))); }
V3 expv(V3 a) { return {std::exp(a.x), std::exp(a.y), std::exp(a.z)}; }
float clampf(float v, float lo, float hi) { return v < lo ? lo : v > hi ? hi : v; }
float mixf(float a, float b, float t) { return a + (b - a) * t; }
V3 mixv(V3 a, V3 b, float t) { return a + (b - a) * t; }
float smooth(float a, float b, float x) {
  float t = clampf((x - a) / (b - a), 0, 1);
  return t * t * (3 - 2 * t);
}

/** What the command line says, by name. */
std::map<std::string, double> settings;
float get(const std::string &key, double fallback = 0) {
  auto found = settings.find(key);
  return float(found == settings.end() ? fallback : found->second);
}
V3 get3(const std::string &key, V3 f = {}) {
  return {get(key + "r", f.x), get(key + "g", f.y), get(key + "b", f.z)};
}

uint32_t hash(uint32_t a, uint32_t b = 0, uint32_t c = 0, uint32_t d = 0) {
  uint32_t h = a * 374761393u ^ b * 668265263u ^ c * 2246822519u ^ d * 3266489917u;
  h = (h ^ (h >> 15)) * 2246822519u;
  h = (h ^ (h >> 13)) * 3266489917u;
  return h ^ (h >> 16);
}
float rnd(uint32_t h) { return (h >> 8) / 16777216.f; }
struct Random {
  uint32_t seed, n = 0;
  float operator()() { return rnd(hash(seed, ++n)); }
  float operator()(float a, float b) { return a + (b - a) * (*this)(); }
};

int wrap(int i, int n) { return ((i % n) + n) % n; }

/** Gradient noise around 0, repeating after `period` cells. */
float noise2(float x, float y, int period, uint32_t seed) {
  int x0 = int(std::floor(x)), y0 = int(std::floor(y));
  float fx = x - x0, fy = y - y0;
  auto corner = [&](int i, int j) {
    float a = 2 * PI * rnd(hash(wrap(x0 + i, period), wrap(y0 + j, period), seed, 7));
    return std::cos(a) * (fx - i) + std::sin(a) * (fy - j);
  };
  float sx = fx * fx * fx * (fx * (fx * 6 - 15) + 10), sy = fy * fy * fy * (fy * (fy * 6 - 15) + 10);
  return 1.5f * mixf(mixf(corner(0, 0), corner(1, 0), sx), mixf(corner(0, 1), corner(1, 1), sx), sy);
}
float octaves2(float x, float y, int period, uint32_t seed, int n, float fall = 0.5f) {
  float sum = 0, a = 1;
  for (int i = 0; i < n; i++, a *= fall, x *= 2, y *= 2, period *= 2)
    sum += a * noise2(x, y, period, seed + i);
  return sum;
}
/** A cube of numbers that repeats in all directions, read between its points. */
struct Cube {
  static const int N = 128;
  vector<uint8_t> v = vector<uint8_t>(size_t(N) * N * N);
  float at(float x, float y, float z) const {
    float fx = std::floor(x), fy = std::floor(y), fz = std::floor(z);
    int ix = int(fx), iy = int(fy), iz = int(fz);
    x -= fx, y -= fy, z -= fz;
    const int M = N - 1;
    int x0 = ix & M, x1 = (ix + 1) & M, y0 = (iy & M) * N, y1 = ((iy + 1) & M) * N;
    int z0 = (iz & M) * N * N, z1 = ((iz + 1) & M) * N * N;
    auto row = [&](int r) { return v[r + x0] + (float(v[r + x1]) - v[r + x0]) * x; };
    float a = mixf(row(z0 + y0), row(z0 + y1), y), b = mixf(row(z1 + y0), row(z1 + y1), y);
    return mixf(a, b, z) * (1 / 255.f);
  }
};
const int CELLS = 16; // heaps along a side of the cube
Cube heaps, drift;

void fillCubes(int threads) {
  auto fill = [&](int from) {
    for (int z = from; z < Cube::N; z += threads)
      for (int y = 0; y < Cube::N; y++)
        for (int x = 0; x < Cube::N; x++) {
          const float s = float(CELLS) / Cube::N;
          int cx = int(x * s), cy = int(y * s), cz = int(z * s);
          float best = 9;
          for (int k = -1; k <= 1; k++)
            for (int j = -1; j <= 1; j++)
              for (int i = -1; i <= 1; i++) {
                uint32_t h = hash(wrap(cx + i, CELLS), wrap(cy + j, CELLS), wrap(cz + k, CELLS), 5);
                V3 d = {cx + i + rnd(h) - x * s, cy + j + rnd(hash(h, 1)) - y * s,
                        cz + k + rnd(hash(h, 2)) - z * s};
                best = std::min(best, dot(d, d));
              }
          size_t at = (size_t(z) * Cube::N + y) * Cube::N + x;
          heaps.v[at] = uint8_t(255 * clampf(1 - best / 0.9f, 0, 1));
          // Three octaves of soft noise, from random numbers on the cube's own grid.
          float sum = 0, a = 0.55f;
          for (int n = 8; n <= 32; n *= 2, a *= 0.5f) {
            float g = float(n) / Cube::N;
            int ix = int(x * g), iy = int(y * g), iz = int(z * g);
            float fx = smooth(0, 1, x * g - ix), fy = smooth(0, 1, y * g - iy);
            float fz = smooth(0, 1, z * g - iz), c = 0;
            for (int q = 0; q < 8; q++) {
              int i = q & 1, j = (q >> 1) & 1, k = q >> 2;
              c += (i ? fx : 1 - fx) * (j ? fy : 1 - fy) * (k ? fz : 1 - fz) *
                   rnd(hash((ix + i) % n, (iy + j) % n, (iz + k) % n, n));
            }
            sum += a * c;
          }
          drift.v[at] = uint8_t(255 * clampf(sum / 0.9625f, 0, 1));
        }
  };
  vector<std::thread> pool;
  for (int i = 0; i < threads; i++) pool.emplace_back(fill, i);
  for (auto &t : pool) t.join();
}
