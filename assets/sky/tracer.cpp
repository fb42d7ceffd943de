// Traces a panorama of the sky: air, sun or moon, clouds with volume, stars. Nothing is painted; the
// light finds its way through air and droplets. assets/skies.mjs builds and calls it:
//   tracer OUT.f32 width=4096 height=1160 samples=2 threads=4 sunx=.. suny=.. sunz=.. ...
// OUT.f32 holds linear light, three 32-bit floats a pixel, rows from the zenith to `below` degrees
// under the horizon, columns by atan2(z, x) from -180 to 180 degrees. Lengths are in metres, y is up.
#include <atomic>
#include <cstdio>

#include "clouds.h"
#include "night.h"

struct Painter {
  Veil veil;
  V3 cityGlow = get3("city");
  float cityHigh = get("cityhigh", 0.16), stars = get("stars"), milky = get("milky"), moon = get("moon");
  float disc = get("disc", 1), glare = get("glare", 1), even = 0;
  V3 mist = get3("mist", {1, 1, 1}); // what dust near the ground does to the low sky
  V3 horizon;

  /** Light around the sun that the eye, the lens and thin haze add. */
  V3 around(V3 d) const {
    float a = std::acos(clampf(dot(d, sun), -1, 1)) * 180 / PI;
    V3 tone = sunLight * through(100, sun.y - sink * 0.7f);
    if (moon > 0) {
      float r = 0.62f, face = smooth(r + 0.05f, r - 0.05f, a);
      float seas = 1;
      if (a < r) {
        V3 side = unit({sun.z, 0, -sun.x}), high = cross(sun, side);
        float x = dot(d, side) * 57.3f / r, y = dot(d, high) * 57.3f / r;
        seas = 0.62f + 0.38f * smooth(-0.25f, 0.35f, octaves2(x * 1.3f + 5, y * 1.3f + 5, 99, 400, 4));
      }
      return tone * (moon * (face * seas + 0.05f * std::exp(-a / 0.9f) + 0.012f * std::exp(-a / 5)));
    }
    float r = 0.42f;
    float face = 60 * smooth(r + 0.12f, r - 0.05f, a), near = 2.2f * std::exp(-std::pow(a / 0.8f, 2.f));
    float halo = near + 0.55f * std::exp(-a / 1.3f) + 0.07f * std::exp(-a / 5.5f);
    return tone * (disc * (face + glare * halo));
  }

  V3 look(V3 d, float dither) const {
    V3 flat = d;
    flat.y = std::max(d.y, 0.f);
    flat = unit(flat);
    AirLight::Leg air = airLight.whole(flat);
    V3 back = air.light;
    if (stars > 0 || milky > 0)
      back = back + starsAt(flat, stars, milky) * air.left.y * smooth(0.0f, 0.14f, d.y);
    V3 sunAround = around(d);
    float clear = 1;
    if (veil.amount > 0 && d.y > 0.004f) {
      float t = toHeight(0, d.y, veil.height);
      float tau = veil.at(d * t) * std::min(4.f, 1 / (d.y + 0.1f)) * 0.6f, c = dot(d, sun);
      float block = 1 - std::exp(-tau);
      V3 glow = sunLight * through(veil.height, sun.y - sink) * (0.09f + 0.55f * lobe(c, 0.7f)) +
                skyShine * 0.5f + groundShine * 0.15f;
      AirLight::Leg way = airLight.upTo(flat, t);
      back = back * (1 - block) + (glow * way.left + way.light) * block;
      clear *= 1 - 0.8f * block;
    }
    V3 light;
    float left = 1;
    for (auto &L : layers) {
      Seen s = cloudsAlong(L, flat, dither);
      light = light + s.light * left;
      left *= s.left;
    }
    // Thin cloud lets the sun's shine through, thick cloud swallows it.
    light = light + back * left + sunAround * (clear * left);
    float low = std::exp(-std::max(0.f, d.y) / cityHigh);
    light = light + cityGlow * (low * (0.4f + 0.6f * left));
    // Land far away lies in mist of one colour, so the lowest sky goes toward that.
    light = light * mixv({1, 1, 1}, mist, std::exp(-std::max(0.f, d.y) / 0.09f));
    if (even == 0) return light;
    return mixv(light, horizon, mixf(even * smooth(0.09f, -0.005f, d.y), 1, smooth(0, -0.012f, d.y)));
  }

  void measure() {
    int n = 0;
    V3 high;
    for (int a = 0; a < 64; a++) {
      float az = 2 * PI * a / 64;
      for (int e = 1; e < 12; e++) {
        float el = PI / 2 * e / 12;
        V3 q = {std::cos(el) * std::cos(az), std::sin(el), std::cos(el) * std::sin(az)};
        high = high + airLight.whole(q).light * std::cos(el), n++;
      }
    }
    skyShine = get3("sky", high * (1.57f / n));
    V3 sunDown = sunLight * through(0, sun.y - sink) * (std::max(0.f, sun.y) / PI);
    groundShine = groundTone * (sunDown * 0.65f + skyShine) + get3("below");
    // What the low sky looks like on average, clouds and all.
    V3 sum;
    for (int a = 0; a < 512; a++) {
      float az = 2 * PI * a / 512, up = 0.012f + 0.03f * rnd(hash(a));
      sum = sum + look(unit({std::cos(az), up, std::sin(az)}), rnd(hash(a, 1)));
    }
    horizon = sum * (1 / 512.f);
    even = get("even", 0.75);
  }
};

int main(int argc, char **argv) {
  if (argc < 2) return std::fprintf(stderr, "usage: tracer OUT.f32 [name=value ...]\n"), 1;
  for (int i = 2; i < argc; i++) {
    std::string a = argv[i];
    size_t cut = a.find('=');
    if (cut == std::string::npos) return std::fprintf(stderr, "no value: %s\n", argv[i]), 1;
    settings[a.substr(0, cut)] = std::atof(a.c_str() + cut + 1);
  }
  const int W = int(get("width", 4096)), H = int(get("height", 1160)), threads = int(get("threads", 4));
  const int samples = int(get("samples", 2));
  const float below = get("below", 12) * PI / 180;
  sun = unit({get("sunx", 1), get("suny", 0.5), get("sunz")});
  sunLight = get3("sun", {1, 1, 1});
  sink = sun.y - std::sin(std::asin(sun.y) - get("sink") * PI / 180);
  airShade = get("shade", 1);
  haze = get("haze", 1);
  hazeColour = get3("dust", {1, 1, 1});
  groundTone = get3("land", {0.16f, 0.17f, 0.13f});
  fillCubes(threads);
  through.make();
  again.make();
  airLight.make(threads);
  for (const char *name : {"a.", "b."})
    if (get(std::string(name) + "on")) layers.emplace_back(name);
  Painter painter;
  painter.measure();

  vector<V3> picture(size_t(W) * H);
  std::atomic<int> next{0};
  auto work = [&] {
    for (int y; (y = next++) < H;) {
      // Near the zenith a row is a small circle: fewer looks, the rest lies between them.
      float mid = PI / 2 - (PI / 2 + below) * (y + 0.5f) / H;
      int stride = 1;
      while (stride < 64 && stride * 2 * std::cos(mid) <= 1.2f) stride *= 2;
      V3 *row = &picture[size_t(y) * W];
      for (int x = 0; x < W; x += stride) {
        V3 sum;
        for (int s = 0; s < samples; s++) {
          uint32_t h = hash(x, y, s, 1);
          float jx = (s + rnd(h)) / samples, jy = rnd(hash(h, 1));
          float el = PI / 2 - (PI / 2 + below) * (y + jy) / H, az = 2 * PI * (x + jx) / W - PI;
          V3 way = {std::cos(el) * std::cos(az), std::sin(el), std::cos(el) * std::sin(az)};
          V3 c = painter.look(way, rnd(hash(h, 2)));
          // One dazzling sample would leave a speck.
          sum = sum + c * (1 / (1 + 0.02f * (c.x + c.y + c.z)));
        }
        row[x] = sum * (1.f / samples);
      }
      for (int x = 0; stride > 1 && x < W; x++) {
        int a = x / stride * stride;
        if (x != a) row[x] = mixv(row[a], row[(a + stride) % W], float(x - a) / stride);
      }
    }
  };
  vector<std::thread> pool;
  for (int i = 0; i < threads; i++) pool.emplace_back(work);
  for (auto &t : pool) t.join();
  FILE *f = std::fopen(argv[1], "wb");
  if (!f || std::fwrite(picture.data(), sizeof(V3), picture.size(), f) != picture.size())
    return std::perror(argv[1]), 1;
  return std::fclose(f);
}
