// The air: how sunlight reaches every height, and what the sky sends from every side.
#pragma once
#include "base.h"

const float AIR_TOP = 100e3f;
V3 sun;        // toward the sun or moon
V3 sunLight;   // its light above the air
float sink;    // how much lower than it stands the sun colours the air (sine)
float haze;    // how much dust and moisture, 1 on a clear day
V3 hazeColour; // what dust does to the light it scatters
V3 groundTone;

struct Air {
  V3 rayleigh;
  float mie;
  V3 loss;
};
Air airAt(float h) {
  h = std::max(h, 0.f);
  float dr = std::exp(-h / 8000), dm = haze * std::exp(-h / 1300);
  float ozone = std::max(0.f, 1 - std::fabs(h - 25000) / 15000);
  V3 r = V3{5.8e-6f, 13.56e-6f, 33.1e-6f} * dr;
  return {r, 4e-6f * dm, r + V3{4.4e-6f, 4.4e-6f, 4.4e-6f} * dm + V3{0.65e-6f, 1.88e-6f, 0.085e-6f} * ozone};
}
float heightAt(float h0, float mu, float t) {
  float r = EARTH + h0;
  return float(std::sqrt(double(r) * r + double(t) * t + 2.0 * r * t * mu) - EARTH);
}
float toHeight(float h0, float mu, float h) {
  double r = EARTH + h0, c = double(EARTH + h) * (EARTH + h) - r * r * (1 - double(mu) * mu);
  return c < 0 ? -1 : float(-r * mu + std::sqrt(c));
}

/** What is left of light that comes through the air from direction mu to height h. */
struct Through {
  static const int NH = 48, NM = 192;
  V3 v[NH][NM];
  void make() {
    for (int i = 0; i < NH; i++)
      for (int j = 0; j < NM; j++) {
        float h = AIR_TOP * std::pow(float(i) / (NH - 1), 2.f), mu = muOf(j), s = 0;
        V3 sum;
        float end = toHeight(h, mu, AIR_TOP);
        for (int k = 0; k < 60; k++) {
          float s1 = end * std::pow((k + 1) / 60.f, 2.f);
          sum = sum + airAt(heightAt(h, mu, (s + s1) / 2)).loss * (s1 - s);
          s = s1;
        }
        // The earth hides what lies below the horizon, with a soft edge.
        float dip = -std::sqrt(std::max(0.f, 1 - std::pow(EARTH / (EARTH + h), 2.f)));
        v[i][j] = expv(sum * -1) * smooth(dip - 0.012f, dip + 0.004f, mu);
      }
  }
  static float muOf(int j) {
    float t = 2.f * j / (NM - 1) - 1;
    return t * std::fabs(t);
  }
  V3 operator()(float h, float mu) const {
    float a = std::sqrt(clampf(h / AIR_TOP, 0, 1)) * (NH - 1);
    float b = (std::copysign(std::sqrt(std::fabs(mu)), mu) + 1) / 2 * (NM - 1);
    int i = std::min(int(a), NH - 2), j = std::min(int(b), NM - 2);
    return mixv(mixv(v[i][j], v[i][j + 1], b - j), mixv(v[i + 1][j], v[i + 1][j + 1], b - j), a - i);
  }
} through;

/** Light that has been scattered more than once, the same from all sides. */
struct Again {
  static const int N = 24;
  V3 v[N][N];
  void make() {
    for (int i = 0; i < N; i++)
      for (int j = 0; j < N; j++) {
        float h = AIR_TOP * std::pow(float(i) / (N - 1), 2.f), mus = 2.f * j / (N - 1) - 1;
        V3 s = {std::sqrt(std::max(0.f, 1 - mus * mus)), mus, 0}, light, back;
        const int D = 8;
        for (int q = 0; q < D * D; q++) {
          float mu = 2 * (q / D + 0.5f) / D - 1, a = 2 * PI * (q % D + 0.5f) / D;
          float flat = std::sqrt(1 - mu * mu);
          V3 d = {flat * std::cos(a), mu, flat * std::sin(a)}, left = {1, 1, 1};
          float ground = mu < 0 ? toGround(h, mu) : -1;
          float end = ground > 0 ? ground : toHeight(h, mu, AIR_TOP), t = 0;
          for (int k = 0; k < 20; k++) {
            float t1 = end * std::pow((k + 1) / 20.f, 2.f), m = (t + t1) / 2, hh = heightAt(h, mu, m);
            float up = ((EARTH + h) * mus + m * dot(d, s)) / (EARTH + hh);
            Air air = airAt(hh);
            V3 scatter = air.rayleigh + hazeColour * air.mie, step = expv(air.loss * (t - t1));
            V3 kept = left * (V3{1, 1, 1} - step);
            V3 part = scatter / air.loss;
            light = light + kept * part * through(hh, up) * (1 / (4 * PI));
            back = back + kept * part;
            left = left * step;
            t = t1;
          }
          if (ground > 0)
            light = light + left * groundTone * through(0, mus) * (std::max(0.f, mus) / PI);
        }
        light = light * (1.f / (D * D)), back = back * (1.f / (D * D));
        v[i][j] = light / (V3{1, 1, 1} - back);
      }
  }
  static float toGround(float h, float mu) {
    double r = EARTH + h, c = double(EARTH) * EARTH - r * r * (1 - double(mu) * mu);
    return c < 0 ? -1 : float(-r * mu - std::sqrt(c));
  }
  V3 operator()(float h, float mus) const {
    float a = std::sqrt(clampf(h / AIR_TOP, 0, 1)) * (N - 1), b = (mus + 1) / 2 * (N - 1);
    int i = std::min(int(a), N - 2), j = std::min(int(b), N - 2);
    return mixv(mixv(v[i][j], v[i][j + 1], b - j), mixv(v[i + 1][j], v[i + 1][j + 1], b - j), a - i);
  }
} again;

float lobe(float c, float g) {
  return (1 - g * g) / (4 * PI * std::pow(1 + g * g - 2 * g * c, 1.5f));
}

/** The light of the air itself in every direction, and up to distances along the way. */
struct AirLight {
  static const int NA = 256, NE = 128, NT = 28;
  static constexpr float FAR = 220e3f;
  struct Leg {
    V3 light, left;
  };
  vector<Leg> v = vector<Leg>(size_t(NA) * NE * (NT + 1)); // the last leg is the whole way up
  void make(int threads) {
    auto work = [&](int from) {
      for (int e = from; e < NE; e += threads)
        for (int a = 0; a < NA; a++) way(a, e);
    };
    vector<std::thread> pool;
    for (int i = 0; i < threads; i++) pool.emplace_back(work, i);
    for (auto &t : pool) t.join();
  }
  void way(int a, int e) {
    float el = PI / 2 * std::pow(float(e) / (NE - 1), 2.f) + 0.0015f, az = 2 * PI * a / NA - PI;
    V3 d = {std::cos(el) * std::cos(az), std::sin(el), std::cos(el) * std::sin(az)}, left = {1, 1, 1}, light;
    float c = dot(d, sun), end = toHeight(60, d.y, AIR_TOP), t = 0;
    float pr = 3 / (16 * PI) * (1 + c * c), pm = 0.75f * lobe(c, 0.76f) + 0.25f * lobe(c, 0.3f);
    Leg *out = &v[(size_t(e) * NA + a) * (NT + 1)];
    int slot = 0;
    const int STEPS = 90;
    for (int k = 0; k <= STEPS; k++) {
      float t1 = end * std::pow((k + 1.f) / (STEPS + 1), 2.2f);
      while (slot < NT && distance(slot) <= t1) out[slot++] = {light, left};
      float m = (t + t1) / 2, h = heightAt(60, d.y, m);
      float up = ((EARTH + 60) * sun.y + m * c) / (EARTH + h);
      Air air = airAt(h);
      V3 bright = air.rayleigh * pr + hazeColour * (air.mie * pm);
      up -= sink;
      V3 in = bright * through(h, up) + (air.rayleigh + hazeColour * air.mie) * again(h, up);
      V3 step = expv(air.loss * (t - t1)), share = V3{1, 1, 1} - step;
      light = light + left * sunLight * in * (share / air.loss);
      left = left * step;
      t = t1;
    }
    while (slot <= NT) out[slot++] = {light, left};
  }
  static float distance(int i) { return FAR * std::pow(float(i) / (NT - 1), 2.f); }
  Leg read(V3 d, float slot) const {
    float el = std::asin(clampf(d.y, 0, 1)), b = std::sqrt(el / (PI / 2)) * (NE - 1);
    float a = (std::atan2(d.z, d.x) + PI) / (2 * PI) * NA;
    int ia = int(a), ie = std::min(int(b), NE - 2), is = std::min(int(slot), NT - 1);
    float fa = a - ia, fe = b - ie, fs = slot - is;
    Leg sum;
    for (int q = 0; q < 8; q++) {
      int i = q & 1, j = (q >> 1) & 1, k = q >> 2;
      float w = (i ? fa : 1 - fa) * (j ? fe : 1 - fe) * (k ? fs : 1 - fs);
      if (w == 0) continue;
      const Leg &l = v[(size_t(ie + j) * NA + (ia + i) % NA) * (NT + 1) + is + k];
      sum.light = sum.light + l.light * w, sum.left = sum.left + l.left * w;
    }
    return sum;
  }
  Leg upTo(V3 d, float t) const { return read(d, std::sqrt(clampf(t / FAR, 0, 1)) * (NT - 1)); }
  Leg whole(V3 d) const { return read(d, NT); }
} airLight;
