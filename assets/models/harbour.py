"""Work sites, cliffs behind the stunt tracks, and what stands in a harbour town: ship, pier, iron stairs."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from parts import *
from stones import *
from workshop import *

# Ropes and railings are cut out of cards.
material("ropes", cut=True)
IRON = "#2b3036"


# Work sites


def barrier(paint):
    outline = [
        (-0.3, 0),
        (0.3, 0),
        (0.3, 0.12),
        (0.15, 0.42),
        (0.1, 1.1),
        (-0.1, 1.1),
        (-0.15, 0.42),
        (-0.3, 0.12),
    ]
    body = extrude(outline, 1.7, bevel=0.025).turn(90).without("bottom").paint(paint)
    eye = box(0.16, 0.05, 0.05, bevel=0.01).paint(IRON).move(0.45, 1.085, 0).both()
    return body + eye.move(y=-0.035)


@model("ph_concrete_road_barrier", height=1.1, triangles=1500, dirt=0.5, detail=2.6)
def striped_barrier():
    def paint(p, n):
        out = patchy("#cfccc4", "#a9a599", 0.4, 0.8)(p, n)
        band = (np.abs(n[:, 2]) > 0.5) & (p[:, 1] > 0.55) & (p[:, 1] < 0.95)
        k = np.floor((p[:, 0] * np.sign(n[:, 2]) + p[:, 1]) / 0.28) % 2
        out[band] = mix("#f2bd2c", "#1c1e22", k)[band]
        return out

    return barrier(paint)


@model("ph_concrete_road_barrier_02", height=1.1, triangles=1500, dirt=0.7, detail=2.6)
def worn_barrier():
    """Scraped by cars, with a lamp on top."""

    def paint(p, n):
        out = patchy("#bdb8ad", "#8f897c", 0.5, 0.9, 4)(p, n)
        side = np.abs(n[:, 2]) > 0.5
        scrape = side & (noise(p * (1.2, 22, 1), 5) > 0.72) & (np.abs(p[:, 1] - 0.62) < 0.2)
        out[scrape] = mix("#f2efe8", "#c23b2c", noise(p * (2, 1, 1), 8) > 0.55)[scrape]
        plate = side & (np.abs(p[:, 0]) < 0.3) & (np.abs(p[:, 1] - 0.82) < 0.11)
        arrow = np.abs((p[:, 0] * np.sign(n[:, 2]) + np.abs(p[:, 1] - 0.82)) / 0.2 % 1 - 0.5) < 0.25
        out[plate] = mix("#f4f4f0", "#d13a2c", arrow * 1.0)[plate]
        return out

    return barrier(paint)


def drum(paint, r=0.4, h=1.25):
    """An oil drum with its two rolled hoops and a sunken lid."""
    a, b = h / 3, 2 * h / 3
    side = lathe([(r, 0), (r + 0.012, 0.02), (r, 0.05), (r, a - 0.04), (r + 0.025, a), (r, a + 0.04), (r, b - 0.04), (r + 0.025, b), (r, b + 0.04),
                  (r, h - 0.04), (r + 0.014, h - 0.01), (r - 0.02, h), (r - 0.035, h - 0.035)], 18)  # fmt: skip
    plug = cylinder(0.05, 0.03, 8).paint("#c9cdd0").move(r * 0.55, h - 0.035, 0)
    return side.without("bottom").crease(45).paint(paint) + plug


@model("ph_barrel_01", height=1.25, triangles=1500, dirt=0.5, detail=2.6)
def blue_barrel():
    def paint(p, n):
        out = mix("#2f6fb0", "#255a94", noise(p * 3, 2))
        out[np.abs(p[:, 1] - 0.62) < 0.13] = rgb("#f4f4f0")
        rust = step(0.62, 0.8, noise(p * (5, 2.4, 5), 6) + 0.25 * (p[:, 1] < 0.08))
        return mix(out, "#7a4426", rust * 0.85)

    return drum(paint)


@model("ph_barrel_02", height=1.25, triangles=1500, dirt=0.6, detail=2.6)
def red_barrel():
    def paint(p, n):
        out = mix("#d2402e", "#ab2f22", noise(p * 3, 3))
        a = np.arctan2(p[:, 0], p[:, 2])
        u, v = ((a / (np.pi / 2) + 0.5) % 1 - 0.5) * 0.62, p[:, 1] - 0.62
        sign = np.abs(u) + np.abs(v) < 0.17
        out[sign] = rgb("#f2bd2c")
        out[
            (np.abs(u) + np.abs(v) < 0.14)
            & (np.abs(u) < 0.022)
            & (np.abs(v + 0.01) < 0.09)
            & (np.abs(v + 0.055) > 0.014)
        ] = rgb("#1c1e22")
        return mix(out, "#6b3a22", step(0.6, 0.8, noise(p * (5, 2, 5), 9)) * 0.85)

    return drum(paint).turn(40)


@model("ph_propane_tank", height=1.2, triangles=1500, dirt=0.3, detail=2.6)
def gas():
    """A lying tank on two feet, its valves under a hood."""

    def paint(p, n):
        out = mix("#f4f3ee", "#dcd9cf", noise(p * 2, 2))
        out[np.abs(p[:, 0]) < 0.035] = rgb("#c9c6bb")
        side = np.abs(n[:, 2]) > 0.2
        out[side & (np.abs(p[:, 1] - 0.62) < 0.05)] = rgb("#d2402e")
        u = p[:, 0] - 0.45
        flame = side & (np.abs(u) + np.abs(p[:, 1] - 0.62) < 0.16)
        out[flame] = rgb("#d2402e")
        out[side & (np.hypot(u, (p[:, 1] - 0.6) * 0.7) < 0.05)] = rgb("#ffffff")
        return out

    r = 0.4
    body = lathe(
        [
            (0.02, -0.95),
            (0.22, -0.91),
            (0.35, -0.8),
            (r, -0.62),
            (r, 0.62),
            (0.35, 0.8),
            (0.22, 0.91),
            (0.02, 0.95),
        ],
        16,
        caps=False,
    )
    body = body.crease(60).turn(90, "z").move(0, 0.6, 0).paint(paint)
    hood = lathe([(0.17, 0.95), (0.17, 1.12), (0.13, 1.2)], 12).without("bottom").crease(45).paint("#3f8f6a")
    foot = (
        extrude([(-0.32, 0), (0.32, 0), (0.26, 0.34), (-0.26, 0.34)], 0.1)
        .without("bottom")
        .turn(90)
        .paint("#5c646c")
    )
    eye = tube([(0, 0.98, -0.05), (0, 1.06, 0), (0, 0.98, 0.05)], 0.015, 4).paint("#5c646c").move(0.6).both()
    return body + hood + foot.move(0.55).both() + eye


@model("ph_old_tyre", height=1.15, triangles=1500, dirt=0.5, detail=2.6)
def tyres():
    """Four that lie on each other, strapped together: they stand side by side as a wall."""
    t = 1.15 / 4

    def one(shade, stripe=None):
        def paint(p, n):
            a = np.arctan2(p[:, 2], p[:, 0])
            r = np.hypot(p[:, 0], p[:, 2])
            out = mix(shade, mix(shade, "#6b6458", 0.35), noise(p * 4, 3))
            tread = (r > 0.56) & (np.abs((a * 28 / (2 * np.pi) + 0.5 * (p[:, 1] > t / 2)) % 1 - 0.5) < 0.15)
            out[tread] *= 0.45
            if stripe:
                out[(r > 0.5)] = mix(stripe, mix(stripe, "#4a443c", 0.4), 0.6 * noise(p * 5, 4))[r > 0.5]
            return out

        ring = [(0.36, t * 0.18), (0.5, 0.0), (0.58, t * 0.16), (0.605, t * 0.5), (0.58, t * 0.84), (0.5, t), (0.36, t * 0.82), (0.33, t * 0.5), (0.36, t * 0.18)]  # fmt: skip
        return lathe(ring, 16, caps=False).crease(40).paint(paint)

    black, white = one("#2a2b2e"), one("#2a2b2e", "#e9e6dd")
    strap = box(0.06, 1.15, 0.02).paint("#5c646c").move(0, 0, 0.612)
    pile = (
        black
        + white.turn(40).move(0.012, t, 0)
        + black.turn(110).move(-0.01, 2 * t, 0.01)
        + white.turn(200).move(0.0, 3 * t, -0.008)
    )
    floor = polygons(oval(0.37, 0.37, 10, 0.05)).paint("#0e0f10")
    return pile + floor + strap.around(2).turn(20)


@model("ph_street_lamp_01", height=8, triangles=1500, dirt=0.25, place=False)
def tall_lamp():
    """Two arms with flat heads on a square mast, a banner below them."""
    glow = raw(lambda p, n: np.broadcast_to(rgb("#fff3d6"), (len(p), 3)))
    mast = (
        skin([oval(0.14, 0.14, 8, 0), oval(0.12, 0.12, 8, 1.2), oval(0.065, 0.065, 8, 7.7)])
        .without("bottom")
        .crease(60)
    )
    foot = lathe([(0.26, 0), (0.26, 0.3), (0.18, 0.45)], 8).without("bottom")
    arm = tube([(0, 7.2, 0), (0, 7.75, 0.5), (0, 7.9, 1.5)], 0.045, 6)
    head = skin([oval(0.16, 0.46, 8, 0), oval(0.2, 0.52, 8, 0.08), oval(0.08, 0.3, 8, 0.17)]).crease(50)
    head = head.paint(IRON).paint(glow, "bottom").move(0, 7.83, 1.75)
    sides = arm.paint("#4a525a") + head
    door = box(0.12, 0.5, 0.02).paint("#1c1e22").move(0, 0.7, 0.135)
    return (mast + foot).paint("#4a525a") + sides + sides.turn(180) + door


# Cliffs: light grey, since each land tints them


def massif(wide, deep, skyline, seed, steep=0.75, benches=3, grooves=0.14, grain=13.0, sheer=0.0, bed=0.8):
    """
    A cliff, closed all round, its face to +z. `skyline`: heights (0 to 1) from right to left; `steep`: how
    little it narrows upward; `benches`: level steps; `grooves`: how deep the breaks between its pillars
    are, `grain` m apart; `sheer`: how straight the face rises beside the back.
    """
    n, levels = 56, 19
    a = 2 * np.pi * (np.arange(n) + 0.5) / n
    x0 = wide / 2 * np.sign(np.cos(a)) * np.abs(np.cos(a)) ** 0.8
    z0 = -deep / 2 * np.sign(np.sin(a)) * np.abs(np.sin(a)) ** 0.7
    rings = []
    for t in np.linspace(0, 1, levels) ** 0.9:
        # Steep walls between narrow benches, and a skirt of rubble at the foot.
        climb = t * benches
        in_step = (np.floor(climb) + step(0.72, 1.0, climb % 1)) / benches
        inset = (1 - steep) * (0.35 * t + 0.65 * in_step) + 0.12 * (step(0, 0.16, t) - 1)
        at = np.column_stack([x0 / grain, 0 * a + t * 1.1, z0 / grain])
        pillar = np.abs(noise(at + seed, seed) * 2 - 1) ** 0.7 - 0.45
        lump = noise(at * 2.3 + (0, t * 4, 0), seed + 3) - 0.5
        # The last two rings close the top.
        out = (
            (1 - inset)
            * (0.3 if t > 0.99 else 0.72 if t > 0.93 else 1)
            * (1 + grooves * pillar * (0.4 + 0.6 * min(1, t * 4)) + 0.09 * lump)
        )
        x, z = x0 * out, z0 * out
        z = z + sheer * deep / 2 * inset * np.clip(z0 / deep * 2, 0, 1)
        top = np.interp(x / wide + 0.5, np.linspace(0, 1, len(skyline)), skyline)
        top = top * (0.94 + 0.12 * noise(np.column_stack([x / 9, 0 * x, z / 14]) + seed, seed + 5))
        rings.append(np.column_stack([x, 80 * t * top, z]))
    body = skin(rings, caps=False) + polygons(
        *[[rings[-1][k], rings[-1][(k + 1) % n], rings[-1].mean(axis=0)] for k in range(n)]
    )
    body = body.scale(1, 80 / body.size[1][1], 1).crease(28)
    stone_paint = rock("#cfcdc8", 15, seed, bed)

    def paint(p, n_):
        out = stone_paint(p, n_)
        streak = noise(np.column_stack([p[:, 0] / 2.6, p[:, 1] / 30, p[:, 2] / 2.6]), seed + 8)
        out = out * (0.84 + 0.26 * streak)[:, None]
        # Ledges are paler, where dust lies.
        return np.clip(mix(out, "#dcd8cd", 0.55 * step(0.45, 0.8, n_[:, 1])), 0, 1)

    return body.paint(paint)


CLIFF = dict(height=80, triangles=2500, dirt=0.1, detail=0.8)


@model("ph_mountainside", **CLIFF)
def mountainside():
    """A broad flank that rises to a peak."""
    return massif(170, 90, (0.22, 0.42, 0.5, 0.78, 1.0, 0.8, 0.62, 0.45, 0.2), 3, 0.38, 4, 0.2, 17, 0.3)


@model("ph_namaqualand_cliff_01", **CLIFF)
def tables():
    """Flat-topped, with a lower table beside it."""
    return massif(150, 74, (0.5, 0.56, 0.57, 0.6, 0.97, 1.0, 1.0, 0.98, 0.97), 9, 0.74, 3, 0.13, 14, 0.4, 1.0)


@model("ph_namaqualand_cliff_02", **CLIFF)
def pillars():
    """Deep breaks between pillars of unlike height."""
    return massif(140, 62, (0.55, 0.7, 0.62, 0.92, 0.8, 1.0, 0.72, 0.85, 0.5), 14, 0.8, 2, 0.34, 11, 0.3, 0.9)


@model("ph_rock_face_01", **CLIFF)
def face():
    """One sheer face that slopes off to a side."""
    return massif(
        130, 56, (0.98, 1.0, 0.95, 0.88, 0.84, 0.7, 0.64, 0.45, 0.3), 21, 0.86, 2, 0.16, 19, 0.8, 0.6
    )


# New York


@model("ph_fire_hydrant", height=0.9, triangles=1500, dirt=0.4, detail=0.8)
def hydrant():
    """Black with a silver head, as New York has them."""
    body = (
        lathe([(0.2, 0), (0.2, 0.06), (0.13, 0.09), (0.12, 0.52)], 12, caps=False)
        .crease(45)
        .paint(patchy("#2a2c30", "#3f4248", 0.2, 0.8))
    )
    top = lathe([(0.12, 0.52), (0.17, 0.54), (0.17, 0.59), (0.14, 0.64), (0.09, 0.76), (0.035, 0.81), (0.035, 0.89), (0.005, 0.9)], 12, caps=False).crease(45).paint(patchy("#cfd3d6", "#9aa0a6", 0.15, 0.8))  # fmt: skip
    cap = (
        (cylinder(0.07, 0.12, 8) + cylinder(0.085, 0.04, 8).move(y=0.11))
        .turn(-90, "z")
        .paint("#cfd3d6")
        .move(0.1, 0.42, 0)
    )
    front = (
        (cylinder(0.09, 0.1, 10) + cylinder(0.11, 0.045, 10).move(y=0.09))
        .turn(90, "x")
        .paint("#cfd3d6")
        .move(0, 0.38, 0.1)
    )
    bolt = box(0.035, 0.03, 0.035).paint("#9aa0a6").move(0.165, 0.06, 0).around(8)
    return body + top + cap.both() + front + bolt


@model("ph_modular_fire_escape", height=17, triangles=1500, dirt=0.4)
def fire_escape():
    """Five landings with stairs between them, railed all round, since either side may face the wall."""
    w, d, h, n, base = 5.2, 1.3, 3.2, 5, 3.1

    def bars(p, n_):
        u, v = p[:, 0], p[:, 1]
        on = (np.abs((u / 0.3) % 1 - 0.5) < 0.15) | (v > 0.97) | (v < 0.07) | (np.abs(v - 0.12) < 0.025)
        return np.column_stack([np.broadcast_to(rgb("#2f3338"), (len(p), 3)), on * 1.0])

    def grate(p, n_):
        on = (np.abs((p[:, 0] / 0.3) % 1 - 0.5) < 0.3) | (np.abs(p[:, 2]) > d / 2 - 0.06)
        return np.column_stack([np.broadcast_to(rgb("#33383e"), (len(p), 3)), on * 1.0])

    def steps(p, n_):
        k = (p[:, 1] / 0.23) % 1
        return np.column_stack([np.broadcast_to(rgb("#3a4047"), (len(p), 3)), (k < 0.42) * 1.0])

    rail = card(w, 1.05).paint(raw(bars)).detail(2.6).part("ropes")
    end = card(d, 1.05).paint(raw(bars)).detail(2.6).part("ropes").turn(90).move(w / 2)
    floor = (
        polygons([(-w / 2, 0, -d / 2), (-w / 2, 0, d / 2), (w / 2, 0, d / 2), (w / 2, 0, -d / 2)])
        .paint(raw(grate))
        .part("ropes")
    )
    edge = box(w, 0.12, 0.06).paint("#2f3338").part("ropes").move(0, -0.12, d / 2)
    landing = rail.move(z=d / 2) + rail.move(z=-d / 2) + end.both() + floor + edge + edge.move(z=-d)
    run, rise = 2.9, h
    flight = polygons([(-run / 2, 0, 0.32), (run / 2, rise, 0.32), (run / 2, rise, -0.32), (-run / 2, 0, -0.32)]).paint(raw(steps)).part("ropes")  # fmt: skip
    string = (
        extrude([(-run / 2, -0.1), (run / 2, rise - 0.1), (run / 2, rise + 0.12), (-run / 2, 0.12)], 0.05)
        .paint("#2f3338")
        .part("ropes")
    )
    hand = tube([(-run / 2, 0.95, 0), (run / 2, rise + 0.95, 0)], 0.03, 4).paint("#2f3338").part("ropes")
    stair = flight + (string + hand).move(z=0.34) + (string + hand).move(z=-0.34)
    post = box(0.09, base + (n - 1) * h + 1.05, 0.09).paint("#2f3338").part("ropes")
    out = Shape()
    for k in range(n):
        out += landing.move(y=base + k * h)
        if k < n - 1:
            out += (stair if k % 2 else stair.mirror()).move(0, base + k * h, 0)
    ladder = card(0.5, 2.7).paint(raw(lambda p, n_: np.column_stack([np.broadcast_to(rgb("#3a4047"), (len(p), 3)), ((np.abs(p[:, 0]) > 0.2) | ((p[:, 1] / 0.3) % 1 < 0.2)) * 1.0]))).part("ropes")  # fmt: skip
    posts = (post.move(w / 2, 0, d / 2) + post.move(w / 2, 0, -d / 2)).both()
    out = out + posts.move(y=0) + ladder.move(-1.9, 0.4, d / 2 - 0.1)
    lo, hi = out.size
    return out.scale(1, 17 / (hi[1] - lo[1]), 1)


# Amsterdam


@model("ph_modular_wooden_pier", height=6, triangles=1500, dirt=0.5, detail=1.2)
def pier():
    """A deck on piles that runs out along z, with bollards, a crane and goods."""
    w, long, deck_y = 5.0, 22.0, 2.6
    planks = lambda p, n: boards("#a98a66", 0.42, "z")(p, n)
    deck = box(w, 0.24, long).paint(planks).move(0, deck_y, 0).detail(0.35, "bottom")
    beam = (
        box(0.3, 0.35, long)
        .without("top")
        .paint("#6b5238")
        .move(w / 2 - 0.5, deck_y - 0.35, 0)
        .both()
        .detail(0.4)
    )

    def pile_paint(p, n):
        out = patchy("#7d6346", "#5f4a34", 0.5, 0.8)(p, n)
        out = mix(out, "#3f4a38", 0.85 * (1 - step(0.9, 1.7, p[:, 1] + 0.3 * noise(p * 3, 4))))
        out[n[:, 1] > 0.6] = rgb("#e9e2d2")
        return out

    pile = cylinder(0.2, 3.5, 8).without("bottom").paint(pile_paint)
    piles = sum((pile.move(w / 2 - 0.05, 0, -10.2 + 5.1 * k) for k in range(5)), Shape()).both()
    cross = box(w - 0.2, 0.22, 0.14).paint("#6b5238").turn(16, "z").move(0, 1.5, -10.2).row(5, z=5.1)
    rope = sum((tube([(w / 2, 3.25, -10.2 + 5.1 * k), (w / 2, 2.95, -7.65 + 5.1 * k), (w / 2, 3.25, -5.1 + 5.1 * k)], 0.035, 4) for k in range(4)), Shape()).paint("#d9c9a3").both()  # fmt: skip
    mast = box(0.28, 3.2, 0.28).without("bottom").paint("#7d5a3a").move(-1.2, deck_y, -7)
    jib = tube([(-1.2, deck_y + 2.2, -7), (1.9, 6.0, -7)], 0.11, 5).paint("#7d5a3a")
    line = tube([(1.75, 5.8, -7), (1.75, 4.3, -7)], 0.025, 3).paint("#d9c9a3")
    sack = (
        lathe([(0.25, 0), (0.45, 0.25), (0.38, 0.7), (0.1, 0.95)], 7)
        .paint("#c9ad7c")
        .crease(80)
        .move(1.75, 3.4, -7)
    )
    cask = lathe([(0.3, 0), (0.4, 0.35), (0.4, 0.6), (0.3, 0.95)], 10).crease(50).paint(lambda p, n: mix("#9a6a3c", "#3a3a3a", (np.abs(np.abs(p[:, 1] - 0.475) - 0.28) < 0.05) * 1.0)).paint("#b98a56", "top")  # fmt: skip
    crate = box(1.0, 0.8, 1.0).without("bottom").paint(boards("#b98f5e", 0.2, "y"))
    goods = cask.move(-1.5, 0, 5) + cask.move(-0.6, 0, 5.4) + cask.move(-1.1, 0, 6.1) + crate.move(1.4, 0, 1) + crate.turn(20).scale(0.8).move(1.4, 0.8, 1) + crate.move(1.5, 0, 2.3)  # fmt: skip
    light = tube([(0, 0, 0), (0, 2.5, 0)], 0.06, 5).paint("#234a3a") + lathe(
        [(0.1, 2.4), (0.2, 2.75), (0.05, 2.95)], 6
    ).paint("#fff1cf")
    out = (
        deck
        + beam
        + piles
        + cross
        + rope
        + mast
        + jib
        + line
        + sack
        + goods.move(y=deck_y + 0.24)
        + light.move(-2.1, deck_y + 0.2, 9.5)
    )
    lo, hi = out.size
    return out.move(y=-lo[1]).scale(1, 6 / (hi[1] - lo[1]), 1)


@model("ph_dutch_ship_large_01", height=64, triangles=8000, dirt=0.3, detail=2.6, place=False)
def three_master():
    """A merchantman of the seventeenth century under half her sails; her bow looks to +x."""
    part = "ropes"
    half = 25.0  # the hull, without bowsprit
    s = np.linspace(-1, 1, 17)

    def section(t):
        """Half a rib at t (-1 stern, 1 bow), from the keel up: (y, z)."""
        full = (1 - max(0, t) ** 3.2) * (1 - 0.38 * max(0, -t) ** 3)
        sheer = 8.0 + 2.2 * max(0, t) ** 2 + 5.4 * max(0, -t - 0.15) ** 1.5
        b = 5.6 * max(full, 0.02)
        ys = np.array((0, 0.9, 2.4, 4.4, 6.2, sheer))
        zs = b * np.array((0.5 + 0.2 * (1 - abs(t)), 0.82, 0.98, 1.0, 0.92, 0.8 - 0.14 * max(0, -t)))
        return ys, zs

    rings = []
    for t in s:
        ys, zs = section(t)
        x = half * t + (0.055 * ys**1.35 if t > 0.8 else 0 * ys) - (0.16 * ys if t < -0.95 else 0 * ys)
        right = np.column_stack([x, ys, zs])
        rings.append(np.concatenate([right, right[::-1] * (1, 1, -1)]))

    def hull_paint(p, n):
        x, y = p[:, 0], p[:, 1]
        t = x / half
        sheer = 8.0 + 2.2 * np.maximum(0, t) ** 2 + 5.4 * np.maximum(0, -t - 0.15) ** 1.5
        down = sheer - y
        out = boards("#8a5a36", 0.42, "y")(p, n)
        out[y < 2.3] = mix("#3a2f28", "#2a2a28", noise(p, 2))[y < 2.3]
        out[np.abs(y - 2.4) < 0.14] = rgb("#efe4c8")
        for at, c in ((0.35, "#d9a92f"), (1.9, "#2f5d53"), (2.35, "#d9a92f")):
            out[np.abs(down - at) < 0.16] = rgb(c)
        out[(down > 0.5) & (down < 1.75)] = mix("#2f5d53", "#27504a", noise(p, 3))[
            (down > 0.5) & (down < 1.75)
        ]
        port = (np.abs((x / 3.4) % 1 - 0.5) < 0.15) & (np.abs(y - 4.9) < 0.5) & (np.abs(t) < 0.78)
        frame = (np.abs((x / 3.4) % 1 - 0.5) < 0.2) & (np.abs(y - 4.9) < 0.68) & (np.abs(t) < 0.78)
        out[frame] = rgb("#b5382a")
        out[port] = rgb("#1a1512")
        stern = n[:, 0] < -0.6
        u = p[:, 2]
        out[stern] = mix("#2f5d53", "#d9a92f", (np.abs((y / 2.6) % 1 - 0.5) > 0.42) * 1.0)[stern]
        pane = (
            stern
            & (y > 7)
            & (y < 11.6)
            & (np.abs((u / 1.7) % 1 - 0.5) < 0.32)
            & (np.abs((y / 2.6) % 1 - 0.5) < 0.3)
        )
        out[pane] = rgb("#ffd98a")
        return out

    hull = skin(rings, caps=False, closed=False).crease(40)
    end = polygons(rings[0][::-1])
    if end.faces[0].normal[0] > 0:
        end = polygons(rings[0])
    if np.mean([f.normal[2] * np.sign(f.p[:, 2].mean()) for f in hull.faces]) < 0:
        hull = Shape(f.copy(p=f.p[::-1], q=f.q[::-1], ids=f.ids[::-1]) for f in hull.faces)
    hull = (hull + end).paint(hull_paint)

    # Decks: the waist lies low, the poop climbs aft.
    def deck(t0, t1, y):
        rows = []
        for t in np.linspace(t0, t1, 5):
            z = 5.6 * max((1 - max(0, t) ** 3.2) * (1 - 0.38 * max(0, -t) ** 3), 0.02) * 0.88
            rows.append((half * t, z))
        return polygons([(x, y, z) for x, z in rows] + [(x, y, -z) for x, z in rows[::-1]])

    planks = boards("#c9a97c", 0.4, "z")
    decks = (
        (deck(-0.35, 0.62, 6.9) + deck(0.58, 0.97, 8.3) + deck(-0.72, -0.34, 8.9) + deck(-0.99, -0.7, 10.9))
        .paint(planks)
        .detail(0.4)
    )
    step_ = (
        lambda x, y0, y1, z: polygons([(x, y0, z), (x, y0, -z), (x, y1, -z), (x, y1, z)])
        .paint("#7a4a2c")
        .detail(0.4)
    )
    walls = (
        step_(-0.345 * half, 6.9, 8.9, 4.8)
        + step_(-0.71 * half, 8.9, 10.9, 4.3)
        + step_(0.59 * half, 6.9, 8.3, 4.0)
    )
    house = box(5, 1.3, 3.2).without("bottom").paint(boards("#8a5a36", 0.4)).move(3, 6.9, 0) + box(1.6, 0.9, 2).without("bottom").paint("#5a3d26").move(-2.5, 6.9, 0)  # fmt: skip

    wood, cloth = "#a9784a", patchy("#f3ead6", "#dccfae", 3.2, 0.9)

    def sail(w_top, w_low, h, belly=1.0):
        """A square sail that swells toward +x, hung at y = 0; its middle over the mast."""
        rows = []
        for v in (0, 0.33, 0.67, 1):
            w = w_top + (w_low - w_top) * v
            u = np.linspace(-0.5, 0.5, 6)
            bulge = (
                belly * (0.3 + 1.7 * np.sin(np.pi * min(0.98, 0.12 + 0.8 * v))) * (1 - (2 * u) ** 2 * 0.75)
            )
            lift = 0.06 * h * (1 - (2 * u) ** 2) * v
            rows.append(np.column_stack([bulge, -h * v + lift, w * u]))
        out = skin(rows, caps=False, closed=False).crease(180)

        def paint(p, n):
            c = cloth(p, n)
            seam = np.abs((p[:, 2] / 1.3) % 1 - 0.5) > 0.46
            c[seam] *= 0.88
            return c

        return out.paint(paint).part(part)

    def yard(length):
        return tube([(0, 0, -length / 2), (0, 0, 0), (0, 0, length / 2)], (0.1, 0.24, 0.1), 6).paint(wood)

    def mast(x, foot, tops, sails):
        """`tops`: ends of the mast's pieces. `sails`: (height of the yard, its length, foot's width, sail's height or 0)."""
        out, y = Shape(), foot
        for k, top in enumerate(tops):
            r = (0.52, 0.36, 0.22)[k]
            out += tube([(0, y - (0 if k == 0 else 2.2), 0.0), (0, top, 0)], (r, r * 0.75), 8).paint(wood)
            if k < len(tops) - 1:
                out += (
                    lathe([(0.9, top - 2.4), (1.5, top - 2.0), (1.5, top - 1.7)], 8)
                    .paint("#7a4a2c")
                    .paint("#c9a97c", "top")
                )
            y = top
        for h, length, low, high in sails:
            out += yard(length).move(0.55, h, 0)
            if high:
                out += sail(length * 0.86, low, high).move(0.8, h - 0.25, 0)
            else:
                out += (
                    tube([(0, 0, -length * 0.42), (0, -0.25, 0), (0, 0, length * 0.42)], (0.2, 0.42, 0.2), 6)
                    .paint(cloth)
                    .move(0.75, h - 0.5, 0)
                )
        return out.move(x)

    fore = mast(14.5, 7, (24, 41, 53), [(22.6, 15.5, 15, 0), (38.5, 11.5, 14.6, 13.5), (49.5, 7.5, 10.4, 9)])
    main = mast(0, 6.5, (27, 46, 61), [(25.4, 17, 16, 0), (43.2, 12.6, 16, 15.6), (57, 8.2, 11.6, 11.5)])
    mizzen = mast(-14.8, 8.8, (24, 39), [(35, 8.6, 10.6, 10.5)])
    gaff = tube([(-20.5, 15, 0), (-12, 29, 0)], 0.16, 5).paint(wood)
    lateen = polygons([(-20.2, 15.2, 0.1), (-12.2, 28.6, 0.1), (-13.6, 12.4, 0.5)]).paint(cloth).part(part)
    sprit = tube([(21, 10, 0), (34, 18.4, 0)], (0.42, 0.2), 7).paint(wood) + yard(8).move(29.5, 14.8, 0)
    jib = polygons([(32.6, 17.7, 0), (15.2, 39, 0), (20.5, 17.0, 0.7)]).paint(cloth).part(part)

    def shroud(x, foot_y, top_y, wide, z):
        """Ropes from the side of the hull to a top, with their rungs."""
        slope = np.array(
            [
                (x - wide / 2, foot_y, z),
                (x + wide / 2, foot_y, z),
                (x + 0.35, top_y, 0.7),
                (x - 0.35, top_y, 0.7),
            ]
        )

        def paint(p, n):
            t = (p[:, 1] - foot_y) / (top_y - foot_y)
            u = (p[:, 0] - x) / (wide / 2 * (1 - t) + 0.35 * t)
            rope = np.abs((u * 2.5) % 1 - 0.5) > 0.43 - 0.12 * t
            on = rope | ((p[:, 1] / 0.95) % 1 < 0.16)
            return np.column_stack([np.broadcast_to(rgb("#3a2f26"), (len(p), 3)), on * 1.0])

        return polygons(slope).paint(raw(paint)).part(part).both("z")

    ropes = (
        shroud(14.0, 8.6, 22, 5.5, 4.9) + shroud(-0.5, 8.2, 25, 6.0, 5.2) + shroud(-15.2, 11.5, 22, 4.2, 4.2)
    )
    ropes += shroud(14.3, 22, 39, 1.8, 1.5) + shroud(-0.2, 25, 44, 2.0, 1.5)
    stay = lambda a, b: tube([a, b], 0.05, 3, caps=False).paint("#3a2f26")
    stays = stay((33, 17.9, 0), (14.5, 40.5, 0)) + stay((26, 13.2, 0), (14.5, 23.5, 0)) + stay((14.5, 23, 0), (0, 45, 0)) + stay((15, 10, 0), (0, 26, 0)) + stay((0, 26, 0), (-14.8, 38, 0)) + stay((33.6, 18.2, 0), (14.5, 52.4, 0)) + stay((14.5, 41, 0), (0, 60, 0))  # fmt: skip

    def flag(w, h, streamer=False):
        """Red, white and blue, blown forward like the sails."""
        u = np.linspace(0, 1, 5)
        low = np.column_stack([w * u, 0 * u - (0.06 * w * u), 0.5 * np.sin(u * 6)])
        high = low + np.column_stack([0 * u, h * (1 - 0.8 * u * streamer), 0 * u])
        cloth_ = skin([low, high], caps=False, closed=False)
        bands = lambda p, n: np.where((p[:, 1:2] + 0.06 * p[:, :1] > 2 * h / 3), rgb("#c8322b"), np.where(p[:, 1:2] + 0.06 * p[:, :1] > h / 3, rgb("#f6f3ea"), rgb("#2a4f94")))  # fmt: skip
        return cloth_.paint(bands).part(part)

    flags = (
        flag(5.5, 1.8, True).move(0, 61.2, 0)
        + flag(4.5, 1.5, True).move(14.5, 52.5, 0)
        + flag(4, 1.4, True).move(-14.8, 38.6, 0)
    )
    staff = tube([(-26.5, 14.5, 0), (-28.2, 21, 0)], 0.12, 5).paint(wood) + flag(6.0, 3.6).mirror("x").move(
        -28.1, 17.2, 0
    )
    lamp = lathe([(0.3, 0), (0.65, 0.5), (0.65, 1.3), (0.1, 1.9)], 6).paint("#d9a92f").move(-27.0, 14.0, 0)
    lion = skin([oval(0.4, 0.5, 6, 0), oval(0.9, 0.8, 6, 1.2), oval(0.6, 0.5, 6, 2.4), oval(0.2, 0.2, 6, 3.0)]).turn(-58, "z").crease(80).paint("#d9a92f").move(25.5, 8.6, 0)  # fmt: skip
    out = (
        hull
        + decks
        + walls
        + house
        + fore
        + main
        + mizzen
        + gaff
        + lateen
        + sprit
        + jib
        + ropes
        + stays
        + flags
        + staff
        + lamp
        + lion
    )
    out = out.part(part)
    lo, hi = out.size
    # As long, high and wide as told, its middle over the origin.
    return out.move(-(lo[0] + hi[0]) / 2, -lo[1], 0).scale(
        68 / (hi[0] - lo[0]), 64 / (hi[1] - lo[1]), 17 / (hi[2] - lo[2])
    )


build("harbour")
