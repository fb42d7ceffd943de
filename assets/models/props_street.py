"""What stands along streets and on squares, and the wind turbine on the horizon."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from greenery import *
from lettering import written
from parts import *
from workshop import *

IRON, GREEN_IRON = "#2b3036", "#234a3a"
GLOW = "#fff1cf"


def glow(colour=GLOW):
    """A lamp's glass."""
    return raw(lambda p, n: np.broadcast_to(rgb(colour), (len(p), 3)))


@model("windturbine", height=70, triangles=900, dirt=0.05, place=False)
def turbine():
    """Its hub at 46 m; red marks on the blades' tips and around the foot."""
    hub = 46.0
    white = "#f3f4f2"

    def shaft_paint(p, n):
        out = colour_of(white, p, n)[:, :3].copy()
        out[p[:, 1] < 7] = mix("#9dbb96", white, p[:, 1] / 7)[p[:, 1] < 7]
        out[np.abs(p[:, 1] - 30) < 1.2] = rgb("#d8402f")
        return out

    shaft = (
        lathe([(2.0, 0), (1.7, 15), (1.4, 30), (1.1, hub - 1)], 12, caps=False).crease(80).paint(shaft_paint)
    )
    box_ = skin([[(x * w, y * h, z) for x, y in ((1, 1), (-1, 1), (-1, -1), (1, -1))] for w, h, z in ((1.1, 1.1, -5.5), (1.5, 1.5, -4), (1.5, 1.6, 1.4), (1.2, 1.2, 2.2))])  # fmt: skip
    box_ = box_.paint(white).move(0, hub + 0.4, 0).crease(40)
    nose = (
        lathe([(1.35, 0), (1.3, 0.9), (0.8, 2.0), (0.05, 2.5)], 10)
        .crease(80)
        .turn(90, "x")
        .paint(white)
        .move(0, hub + 0.4, 2.2)
    )
    long = 70 - hub - 0.4

    def section(y, chord, thick, twist):
        a = np.radians(twist)
        ring = np.array([(0.62, 0, 0), (0.1, 0, thick), (-0.38, 0, 0), (0.1, 0, -thick)]) * (chord, 1, 1)
        x, z = ring[:, 0] * np.cos(a) - ring[:, 2] * np.sin(a), ring[:, 0] * np.sin(a) + ring[:, 2] * np.cos(
            a
        )
        return np.column_stack([x, ring[:, 1] + y, z])[::-1]

    blade = skin([section(0.6, 1.1, 0.45, 30), section(3, 1.4, 0.4, 26), section(5.5, 2.7, 0.34, 20), section(13, 1.7, 0.2, 9), section(20, 1.0, 0.12, 3), section(long, 0.25, 0.04, 0)])  # fmt: skip
    marks = lambda p, n: mix(
        white, "#d8402f", (np.abs(p[:, 1] - long + 2.0) < 1.2) | (np.abs(p[:, 1] - long + 6.4) < 1.1)
    )
    blade = blade.crease(70).paint(marks)
    rotor = blade.around(3, "z").move(0, hub + 0.4, 3.4)
    door = box(1.1, 2.4, 0.2).without("bottom").without("back").paint("#5f7f8c").move(0, 0.4, 1.92)
    base = cylinder(2.9, 0.5, 12).without("bottom").paint(CONCRETE)
    return shaft + box_ + nose + rotor + door + base


@model("lamp2", height=6, triangles=900, dirt=0.15, place=False)
def street_lamp():
    """Bends toward the road; its light hangs over the model's middle."""
    pole = tube(
        [(0, 0, -1.5), (0, 4.6, -1.5), (0, 5.55, -1.22), (0, 5.9, -0.6)], (0.1, 0.075, 0.065, 0.055), 8
    )
    foot = (
        lathe([(0.2, 0), (0.2, 0.12), (0.14, 0.2), (0.13, 0.95), (0.09, 1.05)], 8)
        .without("bottom")
        .move(z=-1.5)
    )
    head = (
        skin([oval(0.2, 0.62, 10, 0), oval(0.24, 0.7, 10, 0.07), oval(0.12, 0.4, 10, 0.2)])
        .crease(50)
        .move(0, 5.8, -0.05)
    )
    head = head.paint(DARK).paint(glow(), "bottom")
    return (
        (pole + foot).paint(DARK).crease(60)
        + head
        + box(0.5, 0.7, 0.02).paint("#e07a2f").move(0.34, 3.2, -1.5)
    )


@model("lantaarn", height=5.5, triangles=900, dirt=0.2)
def lantern():
    """Cast iron, with a six-sided glass head and two bars for the ladder."""
    post = lathe([(0.26, 0), (0.26, 0.25), (0.17, 0.4), (0.14, 1.1), (0.17, 1.2), (0.08, 1.35), (0.055, 4.1), (0.1, 4.2), (0.06, 4.3), (0.17, 4.5)], 8)  # fmt: skip
    post = post.without("bottom").paint(GREEN_IRON).crease(40)

    def pane(p, n):
        bar = np.abs(((np.arctan2(p[:, 2], p[:, 0]) * 6 / (2 * np.pi)) % 1) - 0.5) < 0.09
        warm = mix("#fff6dc", "#f6cf80", step(0.0, 0.4, np.abs(p[:, 1] - 4.75)))
        return mix(warm, GREEN_IRON, bar * 1.0)

    head = lathe([(0.17, 4.5), (0.3, 5.0)], 6, caps=False).paint(raw(pane))
    hat = lathe([(0.36, 5.0), (0.34, 5.06), (0.14, 5.28), (0.1, 5.36), (0.03, 5.5)], 6).paint(GREEN_IRON)
    rest = tube([(-0.42, 4.0, 0), (0.42, 4.0, 0)], 0.03, 5).paint(GREEN_IRON)
    ball_ = ball(0.05, 6, 3).paint("#c79a3a").move(0.44, 3.95, 0).both()
    basket = lathe([(0.05, 0), (0.26, 0.16), (0.3, 0.3), (0.18, 0.5), (0.02, 0.58)], 7).paint(lambda p, n: mix(mix("#5f8f3c", "#d9457a", noise(p / 0.07, 3) > 0.5), "#6b4a30", p[:, 1] < 0.14))  # fmt: skip
    arm = tube([(0, 3.35, 0), (0.42, 3.45, 0)], 0.025, 4).paint(GREEN_IRON)
    baskets = (basket.move(0.42, 2.86, 0) + arm).both()
    return post + head + hat + rest + ball_ + baskets


@model("verkeerslicht", height=4.6, triangles=900, dirt=0.2, place=False)
def traffic_light():
    """Shows its lamps to both ways of the road; one head hangs out over the verge."""

    def lamps(p, n):
        u, v = along(p, n)
        out = colour_of("#16181b", p, n)[:, :3].copy()
        out[(np.abs(u) > 0.255) | (v > 1.15) | (v < 0.05)] = rgb("#f4f4f0")
        for y, on in ((0.95, "#ff3b2a"), (0.6, "#ffb52a"), (0.25, "#2fe07a")):
            r = np.hypot(u, v - y)
            out[r < 0.15] = mix("#ffffff", on, step(0, 0.07, r))[r < 0.15]
            out[(r > 0.15) & (r < 0.175)] = rgb("#3a3f46")
        return out

    plate = box(0.08, 1.2, 0.62).paint(raw(lamps)).paint("#16181b", lambda c, n: abs(n[0]) < 0.5)
    hood = (
        extrude([(-0.16, 0), (0.16, 0), (0.13, 0.14), (0, 0.19), (-0.13, 0.14)], 0.2)
        .without("bottom")
        .paint("#16181b")
        .turn(90)
    )
    hoods = sum((hood.move(0.14, y) for y in (1.03, 0.68, 0.33)), Shape())
    head = plate + hoods.both()
    pole = tube([(0, 0, 0), (0, 4.6, 0)], (0.09, 0.07), 8)
    arm = tube([(0, 4.2, 0), (0, 4.42, 0.7), (0, 4.45, 1.75)], 0.055, 6)
    band = lambda p, n: mix(
        "#5c646c", "#f2bd2c", (p[:, 1] < 1.0) & (p[:, 1] > 0.2) & (np.floor(p[:, 1] / 0.2) % 2 == 1)
    )
    frame = (pole + arm).crease(60).paint(band)
    walk = box(0.3, 0.62, 0.2).paint(lambda p, n: mix("#16181b", mix("#2fe07a", "#ff3b2a", p[:, 1] > 0.31), (n[:, 2] > 0.5) & (np.hypot(p[:, 0], (p[:, 1] % 0.31) - 0.155) < 0.1)))  # fmt: skip
    button = box(0.16, 0.26, 0.12).paint("#f2bd2c").move(0, 1.05, 0.12)
    foot = cylinder(0.22, 0.1, 8).without("bottom").paint(CONCRETE)
    return frame + head.move(0, 2.5, 0.42) + head.move(0, 3.32, 1.5) + walk.move(0, 2.0, 0.2) + button + foot


def seat(slat, iron, back=4, sit=4):
    """A bench of slats on two iron frames, its back at -z."""
    plank = box(1.85, 0.045, 0.09, bevel=0.012).paint(slat)
    out = sum((plank.move(0, 0.44, 0.26 - 0.115 * k) for k in range(sit)), Shape())
    for k in range(back):
        out += plank.turn(78, "x").move(0, 0.55 + 0.112 * k, -0.2 - 0.03 * k)
    path = [(0, 0.0, 0.3), (0, 0.4, 0.27), (0, 0.42, -0.14), (0, 0.93, -0.34)]
    leg = tube(path, 0.03, 5) + tube([(0, 0.42, -0.12), (0, 0, -0.28)], 0.03, 5) + tube([(0, 0.42, 0.27), (0, 0.66, 0.26), (0, 0.66, -0.2)], 0.025, 5)  # fmt: skip
    return out + leg.paint(iron).move(0.78).both()


@model("bank", height=0.95, triangles=900, dirt=0.3)
def bench():
    """With a bin beside it."""
    wood = lambda p, n: mix("#a9744a", "#7d5230", noise(p * (2, 20, 20), 3))
    bin_ = lathe([(0.17, 0.12), (0.21, 0.78)], 10).paint(lambda p, n: mix(GREEN_IRON, "#4f7f6a", np.abs((np.arctan2(p[:, 2], p[:, 0]) * 2.55) % 1 - 0.5) < 0.2)).paint("#15181a", "top")  # fmt: skip
    bin_ += cylinder(0.06, 0.14, 6).paint(IRON) + lathe([(0.225, 0.76), (0.225, 0.81)], 10).paint(
        "#c79a3a"
    ).paint("#15181a", "top")
    out = seat(wood, IRON) + bin_.move(1.3, 0, 0)
    return out.scale(1, 0.95 / out.size[1][1], 1)


@model("bankje", height=0.9, triangles=900, dirt=0.25)
def painted_bench():
    """Planks in bright colours between white blocks."""
    colours = ("#e0503a", "#f2bd2c", "#3f8fc4", "#3f9f6a")
    plank = box(1.7, 0.06, 0.11, bevel=0.015)
    out = sum((plank.paint(c).move(0, 0.42, 0.22 - 0.13 * k) for k, c in enumerate(colours)), Shape())
    out += sum((plank.paint(c).turn(80, "x").move(0, 0.58 + 0.13 * k, -0.28 - 0.025 * k) for k, c in enumerate(colours[:3])), Shape())  # fmt: skip
    side = extrude(
        [(-0.36, 0), (0.32, 0), (0.3, 0.42), (-0.14, 0.42), (-0.28, 0.9), (-0.4, 0.9)], 0.12, bevel=0.02
    ).turn(-90)
    out += side.paint(patchy("#f4f1e8", "#d9d3c4", 0.3)).move(0.85).both()
    return out.scale(1, 0.9 / out.size[1][1], 1)


@model("hydrant", height=0.8, triangles=900, dirt=0.35, detail=0.8)
def hydrant():
    red = patchy("#d5332a", "#b3261f", 0.2, 0.8)
    body = lathe([(0.17, 0), (0.17, 0.05), (0.115, 0.07), (0.105, 0.5), (0.15, 0.52), (0.15, 0.56), (0.12, 0.6), (0.07, 0.7), (0.03, 0.73)], 12).without(lambda c, n: c[1] < 0.001).crease(45)  # fmt: skip
    nut = cylinder(0.035, 0.08, 5).move(y=0.72).paint("#e9e5df")
    cap = (
        (cylinder(0.06, 0.1, 8) + cylinder(0.075, 0.035, 8).move(y=0.1))
        .turn(-90, "z")
        .paint("#e9e5df")
        .move(0.1, 0.4, 0)
    )
    front = (
        (cylinder(0.08, 0.1, 10) + cylinder(0.095, 0.04, 10).move(y=0.09))
        .turn(90, "x")
        .paint("#e9e5df")
        .move(0, 0.38, 0.09)
    )
    bolt = box(0.03, 0.03, 0.03).paint("#8a2a22").move(0.14, 0.05, 0).around(6)
    chain = tube([(0.1, 0.3, 0.1), (0.06, 0.22, 0.14), (0, 0.28, 0.16)], 0.008, 3).paint(IRON)
    out = body.paint(red) + nut + cap.both() + front + bolt + chain
    return out.scale(1, 0.8 / out.size[1][1], 1)


@model("kast", height=1.25, triangles=900, dirt=0.45)
def utility_box():
    """Someone painted a sunset on its doors."""

    def doors(p, n):
        x, y = p[:, 0], p[:, 1]
        out = colour_of("#7f9488", p, n)[:, :3].copy()
        front = n[:, 2] > 0.5
        sky = mix("#f2a03a", "#5f4a8c", step(0.35, 1.05, y))
        sun = np.hypot(x - 0.08, y - 0.55) < 0.17
        sky[sun] = rgb("#fff0b0")
        hill = y < 0.42 + 0.09 * np.sin(x * 7) + 0.05 * np.sin(x * 17)
        sky[hill] = rgb("#2f5d53")
        inner = front & (np.abs(x) < 0.5) & (y > 0.2) & (y < 1.08)
        out[inner] = sky[inner]
        out[front & (np.abs(x) < 0.008) & (y > 0.12)] = rgb("#3a453f")
        out[front & (np.abs(x - 0.06) < 0.015) & (np.abs(y - 0.66) < 0.07)] = rgb("#1c1e22")
        vents = (
            ~front
            & (np.abs(n[:, 1]) < 0.5)
            & (np.abs(y - 0.95) < 0.12)
            & (np.abs((y / 0.05) % 1 - 0.5) < 0.2)
        )
        out[vents] = rgb("#3a453f")
        return out

    body = box(1.1, 1.1, 0.42, bevel=0.012).without("bottom").paint(doors).move(y=0.07)
    roof = (
        extrude([(-0.25, 0), (0.25, 0), (0.25, 0.04), (0, 0.08), (-0.25, 0.04)], 1.18)
        .turn(90)
        .paint("#6f8378")
        .move(y=1.17)
    )
    foot = box(1.16, 0.08, 0.48).without("bottom").paint(CONCRETE)
    return body + roof + foot


@model("fontein", height=3.4, triangles=900, dirt=0.3, detail=1.3)
def fountain():
    """Three basins of pale stone; the water falls from one into the next."""
    stone = patchy("#e2d8c2", "#c9bda2", 0.6, 0.8)

    def water(p, n):
        r = np.hypot(p[:, 0], p[:, 2])
        ripple = np.sin(r * 16 + 2 * noise(p * 3, 3))
        return mix("#3f9fb8", "#d9f2f5", 0.25 + 0.35 * step(0.2, 1, ripple) + 0.3 * noise(p * 5, 4))

    def basin(r, y, wall, n):
        rim = [(r * 0.9, y - wall), (r, y - 0.06), (r + 0.07, y), (r - 0.12, y), (r - 0.14, y - 0.1)]
        return lathe(rim, n, caps=False).crease(40).paint(stone) + polygons(
            oval(r - 0.14, r - 0.14, n, y - 0.1)
        ).paint(raw(water))

    low = basin(2.5, 0.62, 0.62, 14)
    bowl = lambda r, y: lathe([(0.14, y - 0.42), (r * 0.6, y - 0.26), (r, y - 0.04), (r, y), (r - 0.09, y), (r - 0.11, y - 0.05)], 12, caps=False).crease(40).paint(stone) + polygons(oval(r - 0.11, r - 0.11, 12, y - 0.05)).paint(raw(water))  # fmt: skip
    column = lathe([(0.5, 0.5), (0.42, 0.75), (0.2, 0.95), (0.24, 1.3), (0.14, 1.5), (0.14, 2.4), (0.09, 2.6)], 8, caps=False).crease(40).paint(stone)  # fmt: skip

    def fall(p, n):
        a = np.arctan2(p[:, 2], p[:, 0])
        strand = noise(np.column_stack([a * 6, p[:, 1] * 0.8, 0 * a]), 5)
        return mix("#8fd0dc", "#f6fdff", step(0.25, 0.75, strand))

    thin = tube(
        [(0.5, 2.6, 0), (0.72, 2.56, 0), (0.88, 2.2, 0), (0.95, 1.7, 0)], (0.02, 0.035, 0.045, 0.06), 3
    ).paint(raw(fall))
    jet = lathe([(0.1, 2.55), (0.05, 3.0), (0.1, 3.2), (0.02, 3.4)], 6).paint(raw(fall))
    spouts = (
        tube([(0.6, 1.72, 0), (1.15, 1.78, 0), (1.6, 1.3, 0), (1.85, 0.54, 0)], (0.03, 0.04, 0.055, 0.09), 4)
        .paint(raw(fall))
        .around(6)
    )
    return low + bowl(1.15, 1.75) + bowl(0.62, 2.62) + column + thin.around(8) + jet + spouts.turn(30)


@model("tonnen", height=1.05, triangles=900, dirt=0.6)
def barrels():
    """Three drums in three colours, one on its side."""

    def drum(colour):
        def paint(p, n):
            out = patchy(colour, mix(colour, "#6b3f26", 0.6), 0.3, 0.7)(p, n)
            out[np.abs(p[:, 1] - 0.45) < 0.08] = rgb(WHITE)
            out[(n[:, 1] > 0.5) & (np.hypot(p[:, 0] - 0.16, p[:, 2]) < 0.05)] = rgb(IRON)
            return out

        r = 0.29
        return lathe([(r, 0), (r, 0.28), (r + 0.018, 0.3), (r, 0.32), (r, 0.58), (r + 0.018, 0.6), (r, 0.62), (r, 0.88), (r - 0.02, 0.9)], 14).crease(50).paint(paint)  # fmt: skip

    lie = drum("#e0a22c").turn(90, "z").turn(24).move(0.75, 0.3, 0.62)
    pallet = box(1.35, 0.13, 0.95).without("bottom").paint(boards(WOOD_PALE, 0.16, "x")).move(-0.1, 0, -0.1)
    out = pallet + drum("#2f6fa8").move(-0.42, 0.13, -0.1) + drum("#c23b2c").move(0.22, 0.13, -0.14) + lie
    return out.scale(1, 1.05 / out.size[1][1], 1)


@model("krat", height=0.75, triangles=900, dirt=0.4)
def crate():
    """A wooden crate with oranges, a smaller one beside it."""

    def slats(p, n):
        u, v = along(p, n)
        out = boards(WOOD_PALE, 0.14, "y")(p, n)
        gap = np.abs((p[:, 1] / 0.14) % 1) < 0.12
        out[gap] = rgb("#4a3423")
        out[np.abs(np.abs(u) - 0.36) < 0.05] = rgb("#c9a273")
        return out

    def fruit(colour, pale):
        def paint(p, n):
            size = 0.13
            row = np.floor(p[:, 2] / size)
            d = np.hypot((p[:, 0] / size + 0.5 * (row % 2)) % 1 - 0.5, (p[:, 2] / size) % 1 - 0.5)
            return mix(pale, colour, step(0, 0.35, d)) * (1 - 0.55 * step(0.36, 0.6, d))[:, None]

        return paint

    big = box(0.9, 0.6, 0.62).without("bottom").paint(slats).paint(fruit("#ef7f1f", "#ffc070"), "top")
    top = (
        skin([oval(0.4, 0.26, 8, 0.6, square=4), oval(0.2, 0.12, 8, 0.75, square=3)])
        .without("bottom")
        .crease(80)
        .paint(fruit("#ef7f1f", "#ffc070"))
    )
    small = box(0.6, 0.34, 0.45).without("bottom").paint(slats).paint(fruit("#6f9a3c", "#b9d070"), "top")
    return big + top + small.turn(24).move(0.88, 0, 0.16)


@model("barrier", height=1.1, triangles=900, dirt=0.4)
def barrier():
    """A concrete barrier, 3 m long, with red and white on its face."""
    outline = [
        (-0.32, 0),
        (0.32, 0),
        (0.32, 0.12),
        (0.16, 0.42),
        (0.1, 1.1),
        (-0.1, 1.1),
        (-0.16, 0.42),
        (-0.32, 0.12),
    ]

    def paint(p, n):
        out = patchy("#c9c6be", "#a8a498", 0.5, 0.8)(p, n)
        band = (np.abs(n[:, 2]) > 0.5) & (p[:, 1] > 0.56) & (p[:, 1] < 0.94)
        k = np.floor((p[:, 0] + (p[:, 1] - 0.5) * 0.6) / 0.42) % 2
        out[band] = mix("#d13a2c", "#f6f4ee", k)[band]
        slot = (p[:, 1] < 0.1) & (np.abs(np.abs(p[:, 0]) - 0.8) < 0.2)
        out[slot] = rgb("#3a3a38")
        return out

    body = extrude(outline, 3.0, bevel=0.02).turn(90).without("bottom").paint(paint)
    hook = tube([(-0.1, 1.0, 0), (-0.06, 1.1, 0), (0.06, 1.1, 0), (0.1, 1.0, 0)], 0.015, 4).paint(IRON)
    return body + hook.move(0.9).both().move(y=-0.012)


@model("koffiekar", height=1.9, triangles=900, dirt=0.15)
def coffee_cart():
    """A cargo tricycle with an espresso machine under a striped canopy."""
    teal = "#2f8f8a"

    def chest(p, n):
        u, v = along(p, n)
        out = colour_of(teal, p, n)[:, :3].copy()
        out[v > 0.86] = boards(WOOD, 0.15, "x")(p, n)[v > 0.86]
        out[(np.abs(n[:, 2]) > 0.5) & written("COFFEE", u, v, (0, 0.6), 0.2)] = rgb("#fff3dc")
        out[(np.abs(v - 0.4) < 0.02)] = rgb("#fff3dc")
        return out

    body = box(1.5, 0.62, 0.8, bevel=0.03).move(y=0.3).paint(chest)
    rim = lambda p, n: mix(RUBBER, "#c3c8cc", np.hypot(p[:, 0], p[:, 2]) < 0.24) * np.where((np.abs((np.arctan2(p[:, 2], p[:, 0]) * 8 / np.pi) % 1 - 0.5) > 0.35) | (np.hypot(p[:, 0], p[:, 2]) > 0.22), 1, 0.45)[:, None]  # fmt: skip
    wheel_ = cylinder(0.3, 0.06, 12).paint(rim).turn(90, "x").move(0, 0.3, 0)
    wheels = wheel_.move(-0.35, 0, 0.45) + wheel_.move(-0.35, 0, -0.48) + wheel_.move(1.35, 0, 0)
    bike = tube([(0.75, 0.45, 0), (1.35, 0.3, 0), (1.15, 0.85, 0), (0.75, 0.6, 0)], 0.025, 5) + tube([(1.15, 0.85, 0), (1.2, 0.98, 0)], 0.02, 4)  # fmt: skip
    saddle = box(0.26, 0.06, 0.16, bevel=0.02).paint("#6b4226").move(1.2, 0.97, 0)
    bars = tube([(0.82, 1.05, -0.28), (0.76, 1.02, 0), (0.82, 1.05, 0.28)], 0.018, 4)
    machine = (
        box(0.55, 0.34, 0.36, bevel=0.03)
        .paint(lambda p, n: mix("#d9dde0", "#c9402f", (p[:, 1] > 0.24) & (np.abs(n[:, 1]) < 0.5)))
        .move(-0.35, 0.93, -0.1)
    )
    cups = cylinder(0.045, 0.11, 6).paint("#fff6e4").move(0.15, 0.93, 0.15).row(4, x=0.12)
    post = tube([(0, 0.9, 0), (0, 1.66, 0)], 0.018, 4).paint(WOOD)
    posts = (post.move(0.7, 0, 0.34) + post.move(0.7, 0, -0.34)).both()
    cloth = (
        extrude([(-0.55, 1.58), (0.55, 1.58), (0.55, 1.68), (0, 1.9), (-0.55, 1.68)], 1.75)
        .turn(90)
        .paint(stripes("#fff6e4", teal, 0.2))
    )
    return body + wheels + (bike + bars).paint(IRON) + saddle + machine + cups + posts + cloth


build("props_street", form="props")
