"""Rocks, cliffs, the mountains on the horizon, and the trees of warm places. All solid: props have no cut-outs."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from greenery import *
from stones import *
from workshop import *

MOSS = "#6f8f3a"
SEA_ROCK = "#a89d8c"


@model("mos0", height=1.9, triangles=250, dirt=0.3)
def mossy():
    return stone(3.0, 1.9, 2.6, 245, 41).paint(rock(ROCK, 0.9, 2, 0, MOSS))


@model("mos1", height=1.6, triangles=250, dirt=0.3)
def mossy_flat():
    return stone(3.1, 1.6, 2.4, 245, 52, 11, 22).paint(rock(ROCK, 0.9, 4, 0.5, MOSS))


@model("mos2", height=2.2, triangles=250, dirt=0.3)
def mossy_steep():
    return stone(2.8, 2.2, 2.7, 245, 67, 12, 20).paint(rock(ROCK, 0.9, 7, 0, MOSS))


def heap(stones, triangles, grain, upright, bed):
    """Stones (x, z, width, height, depth, seed) that grew into one."""
    out = sum(
        (
            ledges(stone(w, h * 1.4, d, 0, seed, 14, 34, 0.06, 0, upright), bed, 0.09).move(x, -0.4 * h, z)
            for x, z, w, h, d, seed in stones
        ),
        Shape(),
    )
    return rooted(out.melt(grain, 9000, 0), triangles).crease(34)


@model("kustrots", height=8, triangles=900, dirt=0.2)
def shore_rock():
    """Stands in the surf: wet and dark at its foot, pale where the birds sit."""
    body = heap(
        [(-4, 0, 10, 7.6, 8, 3), (3.2, 0.8, 9, 5.4, 7.5, 14), (7.6, -0.6, 5.6, 3, 5, 25), (-8, 1.6, 5, 3.4, 4.6, 36), (0.5, 3.6, 6, 3.2, 4, 47)],
        890, 0.26, 0.5, 1.5,
    )  # fmt: skip
    lo, hi = body.size
    body = body.scale(20 / (hi[0] - lo[0]), 8 / hi[1], 1)
    dry = rock(SEA_ROCK, 3, 3, 0.9)

    def paint(p, n):
        edge = p[:, 1] + 1.2 * (noise(p * 0.9, 3) - 0.5)
        out = mix(dry(p, n), "#4b4a42", 0.85 * (1 - step(1.6, 2.6, edge)))
        out = mix(out, "#5d6a3a", 0.6 * (1 - step(0.9, 1.6, edge)) * step(0.4, 0.6, noise(p * 2, 5)))
        return mix(out, "#e9e5da", 0.55 * step(5.2, 7, edge) * step(0.5, 0.7, noise(p * (2, 0.5, 2), 8)))

    return body.paint(paint)


@model("klif", height=9, triangles=900, dirt=0.2)
def cliff():
    """A broken piece of coast with grass on its back."""
    body = heap(
        [(-3.4, 0, 8.5, 8.8, 8, 71), (3.6, 0.3, 8, 7.4, 7.6, 82), (0, 3.4, 8, 4.8, 5, 93), (-6, 2.6, 5, 3.6, 5, 104), (5.6, 3, 4.6, 2.8, 4.6, 115)],
        890, 0.26, 0.85, 1.8,
    )  # fmt: skip
    lo, hi = body.size
    return body.scale(16 / (hi[0] - lo[0]), 9 / hi[1], 1).paint(rock("#b8a98f", 2.6, 5, 1.0, "#7d9a45"))


def ridges(p, seed):
    """Sharp crests, 0 to 1, finer ones on top of large ones."""
    out, weight, size = 0, 0.5, 1.0
    for k in range(5):
        crest = 1 - np.abs(noise(p * size, seed + k) * 2 - 1)
        out = out + weight * crest**1.6 * (1 if k == 0 else np.clip(out * 1.8, 0, 1))
        weight, size = weight * 0.55, size * 2.05
    return out


@model("berg", height=320, triangles=2500, dirt=0, detail=0.3, place=False)
def mountain():
    """Seen from 700 m and farther, through the haze that lies on the horizon."""
    rings, n = 21, 58
    a = 2 * np.pi * np.arange(n) / n

    def level(t):
        p = np.column_stack([t * 430 * np.cos(a), 0 * a, -t * 300 * np.sin(a)])
        q = np.column_stack([p[:, 0] / 190, 0 * a, p[:, 2] / 190]) + 4.6
        h = (1 - t) ** 1.25 * (0.5 + 1.05 * ridges(q, 12)) + 0.1 * ridges(q * 2, 4) * (1 - t) * t * 4
        p[:, 1] = np.where(t > 0.999, 0, h)
        return p

    t = np.linspace(0.012, 1, rings) ** 0.9
    rows = [level(x) for x in t[::-1]]
    top = max(r[:, 1].max() for r in rows)
    body = skin([r * (1, 320 / top, 1) for r in rows], caps=False)
    body += polygons(rows[-1] * (1, 320 / top, 1))

    def paint(p, n):
        q = p / 34
        h = p[:, 1] / 320 + 0.16 * (noise(q, 1) - 0.5) + 0.06 * (noise(q * 4, 2) - 0.5)
        steep = n[:, 1] + 0.3 * (noise(q * 2.5, 3) - 0.5)
        wood = mix("#3f5c42", "#587250", noise(q * 3, 4))
        meadow = mix("#6f8656", "#8a9864", noise(q * 2, 5))
        bare_ = mix("#5f6469", "#8a8b88", noise(p / (26, 6, 26), 6))
        out = mix(wood, meadow, step(0.28, 0.4, h))
        out = mix(out, bare_, np.maximum(step(0.46, 0.6, h), 1 - step(0.5, 0.64, steep)))
        out = mix(out, "#eef2f5", step(0.74, 0.84, h) * step(0.5, 0.66, steep))
        # A first breath of haze; the game's fog adds the rest.
        return mix(out, "#9db3c4", 0.12 + 0.1 * (1 - np.clip(p[:, 1] / 200, 0, 1)))

    return body.paint(paint).crease(52)


def palm_frond(length, rise, droop, teeth, seed):
    """A feather that arches out of the crown toward +z; solid, since it is seen from below."""
    r = np.random.default_rng(seed)

    def axis(t):
        return np.array((0, length * (rise * t - droop * t * t), length * (t - 0.12 * t * t) * 0.92))

    faces = []
    for k in range(teeth):
        t0, t1 = (k + 0.1) / teeth, (k + 1.25) / teeth
        wide = length * 0.25 * np.sin(np.pi * (0.2 + 0.68 * t0)) + 0.03
        a, b = axis(t0), axis(min(t1, 1))
        _, y, z = (b - a) / np.linalg.norm(b - a)
        under = np.array((0, -z, y)) * 0.012 * length
        tip = axis(min(1.03, t1 + 0.07)) + (wide * (0.9 + 0.2 * r.random()), -0.1 * length * (0.5 + t0), 0)
        faces += [[a, b, tip], [a + under, tip, b + under * (k < teeth - 1)]]
    half = polygons(*faces)

    def green(p, n):
        t = np.clip(p[:, 2] / length, 0, 1)
        out = np.abs(p[:, 0]) / (0.25 * length)
        leaf = np.abs((p[:, 2] * 1.6 - p[:, 0] * 0.9) / 0.085 % 1 - 0.5) * 2
        c = mix("#4f8034", "#b3cc5e", 0.2 + 0.45 * t + 0.3 * out) * (0.8 + 0.24 * leaf)[:, None]
        return np.clip(c * np.where(n[:, 1:2] < 0, 0.8, 1.04), 0, 1)

    both = half.paint(raw(green)).both()

    def lit(f):
        up = 0.9 if f.normal[1] > 0 else 0.2
        n = np.array([(0.35 * np.sign(p[0]), up, 0.3) for p in f.p])
        return f.copy(n=n / np.linalg.norm(n, axis=1, keepdims=True))

    return Shape(lit(f) for f in both.faces)


# Its leaves are as thin as a hand, so one looks into their open edges.
@model("palm", height=10, triangles=600, dirt=0.2, open_ok=True)
def palm():
    def rings(p, n):
        ring = p[:, 1] / 0.2 % 1
        out = mix("#a58e6c", "#7c674b", step(0.55, 0.95, ring))
        return mix(out, "#5f4c35", 0.6 * noise(p * (4, 2, 4), 3) * step(0.4, 0.7, noise(p, 5)))

    path = [(0, 0, 0), (0.04, 0.45, 0), (0.24, 3, 0.06), (0.26, 5.8, 0.1), (0.03, 8.55, 0.02)]
    wood = tube(path, (0.32, 0.21, 0.16, 0.14, 0.13), 7, caps=False).crease(90).paint(rings)
    heart = ball(0.24, 6, 3).scale(1, 1.5, 1).move(0.03, 8.25, 0.02).paint("#8a7a45")
    out = Shape()
    # From the young leaves that stand up to the old ones that hang.
    for n, length, rise, droop, seed, turn_ in (
        (6, 1.75, 1.35, 0.95, 1, 0),
        (8, 2.15, 0.72, 0.92, 2, 17),
        (7, 2.0, 0.1, 0.95, 3, 5),
    ):
        f = palm_frond(length, rise, droop, 6 if seed < 3 else 5, seed)
        for k in range(n):
            out += f.scale(0.93 + 0.14 * (k * 0.618 % 1)).turn(360 * k / n + turn_ + (k * 7 % 5) * 3)
    return to_height(wood + heart + out.move(0.03, 8.6, 0.02), 10)


def rosette(spikes, length, seed):
    """Thick pointed leaves around the end of a branch that points up."""
    r = np.random.default_rng(seed)
    leaf = lathe([(0.11 * length, 0), (0, length)], 3, caps=False).crease(180)
    leaf = leaf.paint(raw(lambda p, n: mix("#5c7a58", "#b6c793", np.clip(p[:, 1] / length, 0, 1))))
    out = Shape()
    for k in range(spikes):
        up = 1 - (k + 0.4) / spikes * 1.25
        a = k * 2.39996
        d = np.array((np.sqrt(1 - up * up) * np.cos(a), up + 0.1, np.sqrt(1 - up * up) * np.sin(a)))
        out += leaf.turn(90, "x").aim(d, r.random() * 90).scale(0.85 + 0.3 * r.random())

    def soft(p):
        n = p + (0, 0.45 * length, 0)
        return n / (np.linalg.norm(n, axis=1, keepdims=True) + 1e-9)

    return Shape(f.copy(n=soft(f.p)) for f in out.faces)


def quiver_tree(height, forks, spikes, seed, thick):
    """Every branch parts in two; each end carries a rosette."""
    r = np.random.default_rng(seed)

    def bark_(p, n):
        out = mix("#d3b482", "#a9875a", noise(p * (3, 1, 3), 2))
        return mix(out, "#f0dfb8", 0.7 * step(0.6, 0.75, noise(p * (2, 4, 2), 7)))

    out, ends = Shape(), []

    def grow(at, way, length, r0, depth, turn_):
        nonlocal out
        way = way / np.linalg.norm(way)
        end = at + way * length
        out += (
            tube([at - way * r0 * 0.6, end], (r0, r0 * 0.72), 5 if depth > 1 else 4, caps=False)
            .crease(120)
            .paint(bark_)
        )
        if not depth:
            ends.append((end, way))
            return
        for side in (-1, 1):
            a = turn_ + r.normal() * 0.25
            lean = np.array((np.cos(a), 0, np.sin(a))) * side * 0.8
            grow(
                end,
                way + lean + (0, 0.22, 0),
                length * (0.74 + 0.12 * r.random()),
                r0 * 0.68,
                depth - 1,
                turn_ + 1.45,
            )

    foot = 0.3 * height
    out += (
        tube(
            [(0, 0, 0), (0, 0.06 * height, 0), (0, foot, 0)],
            (thick * 1.6, thick * 1.15, thick * 0.86),
            7,
            caps=False,
        )
        .crease(120)
        .paint(bark_)
    )
    for k in range(2):
        a = k * np.pi + 0.4
        grow(
            np.array((0, foot, 0)),
            np.array((0.6 * np.cos(a), 1, 0.6 * np.sin(a))),
            0.17 * height,
            thick * 0.7,
            forks,
            a + 1.4,
        )
    kinds = [rosette(spikes, 0.135 * height, k) for k in range(2)]
    for k, (end, _) in enumerate(ends):
        out += kinds[k % 2].turn(k * 50).move(*end)
    return to_height(out, height)


@model("quiver1", height=6.5, triangles=600, dirt=0.15)
def quiver():
    return quiver_tree(6.5, 2, 17, 4, 0.29)


@model("quiver2", height=4, triangles=600, dirt=0.15)
def small_quiver():
    return quiver_tree(4, 2, 16, 9, 0.23)


build("props_nature", form="props", relief=16)
