// Stars and the Milky Way. Polar light moves, so the game draws that itself.
#pragma once
#include "air.h"

/** Stars on a grid of small squares of the sphere, and the band of the Milky Way. */
V3 starsAt(V3 d, float amount, float milky) {
  // The bright middle stands low, away from the moon; the band leans out of it.
  static const V3 heart = unit({-0.47f, 0.4f, -0.8f}), level = unit({-heart.z, 0, heart.x});
  static const V3 steep = cross(heart, level), onward = steep * 0.75f + level * 0.66f;
  static const V3 pole = cross(heart, onward);
  float away = dot(d, pole); // 0 on the middle of the band
  float along = std::atan2(dot(d, onward), dot(d, heart));
  float knots = octaves2(along * 4 + 40, away * 6 + 40, 1 << 12, 77, 6, 0.62f);
  float dust = octaves2(along * 5 + 90, away * 11 + 40, 1 << 12, 87, 7, 0.68f);
  float bulge = std::exp(-std::pow(along / 0.7f, 2.f));
  float band = std::exp(-std::pow(away / (0.15f + 0.1f * bulge), 2.f)) * (0.5f + 0.8f * bulge);
  float lane = smooth(0.1f, 0.8f, dust + 0.5f * std::exp(-std::pow((away + 0.02f) / 0.05f, 2.f)));
  float mist = milky * band * clampf(0.8f + 0.5f * knots, 0.1f, 2) * (1 - 0.62f * lane);
  V3 light = mixv({0.55f, 0.72f, 1}, {0.92f, 0.86f, 0.95f}, bulge) * mist;
  // Each face of a cube is ruled; a square holds one star or none.
  V3 a = {std::fabs(d.x), std::fabs(d.y), std::fabs(d.z)};
  int face = a.x > a.y && a.x > a.z ? 0 : a.y > a.z ? 1 : 2;
  float m = face == 0 ? d.x : face == 1 ? d.y : d.z;
  float u = (face == 0 ? d.y : d.x) / std::fabs(m), w = (face == 2 ? d.y : d.z) / std::fabs(m);
  for (int size = 0; size < 2; size++) {
    const float n = size ? 24 : 95, r = n * 0.0015f;
    float x = (u + 1) * n, y = (w + 1) * n;
    float crowd = size ? 0.4f : 0.2f + 0.7f * band * (1 - 0.7f * lane);
    for (int q = 0; q < 9; q++) { // a star may shine over the edge of its square
      int ix = int(x) + q % 3 - 1, iy = int(y) + q / 3 - 1;
      uint32_t h = hash(ix, iy, face * 2 + (m > 0), 50 + size);
      float dx = x - ix - rnd(hash(h, 1)), dy = y - iy - rnd(hash(h, 2)), far = (dx * dx + dy * dy) / (r * r);
      if (far > 9 || rnd(h) > crowd) continue;
      float power = (size ? 0.16f : 0.05f) * std::pow(rnd(hash(h, 3)) + 0.03f, size ? -1.1f : -0.6f);
      float warm = rnd(hash(h, 4));
      V3 tone = warm < 0.6f ? mixv({0.72f, 0.82f, 1}, {1, 1, 1}, warm / 0.6f)
                            : mixv({1, 1, 1}, {1, 0.74f, 0.5f}, (warm - 0.6f) / 0.4f);
      light = light + tone * (amount * std::min(power, 3.f) * std::exp(-far));
    }
  }
  return light;
}
