"""Trees, tufts and bushes around the stunt tracks."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from greenery import *
from workshop import *

material("main", cut=True)

BEECH = ("#4d7a2e", "#a4c05a")
BIRCH = ("#6c822f", "#c8c766")
OLIVE = ("#5a7340", "#a9b878")
NEEDLES = ("#3a6b4a", "#86b97c")
SPRAYS = sprays(*NEEDLES)


@model("s_CommonTree_1", height=12, triangles=600, dirt=0.2)
def beech():
    wood = trunk([(0, 0, 0), (0, 0.6, 0), (0.1, 3, 0.05), (0, 7.5, 0)], (0.5, 0.32, 0.26, 0.1))
    wood += trunk([(0.08, 2.4, 0), (1.2, 4.1, 0.5), (1.9, 5.2, 0.8)], (0.17, 0.12, 0.05), 4)
    lumps = [
        (0.2, 9.4, 0, 2.3), (1.9, 7.3, 0.9, 2.4), (-1.9, 7.6, -0.2, 2.4), (0.2, 7.2, -2.1, 2.2),
        (-0.5, 6.2, 2.2, 2.2), (2.1, 5.4, -1.0, 1.9), (-2.2, 5.5, -1.3, 1.8), (-1.9, 5.2, 1.4, 1.7),
    ]  # fmt: skip
    return broadleaf(12, lumps, 140, 190, leaf_cards(1.8, *BEECH), BEECH, 3, wood)


@model("s_CommonTree_3", height=13, triangles=600, dirt=0.2)
def silver_birch():
    """Slim and pale: the one that stands out in a wood."""
    wood = trunk([(0, 0, 0), (0, 0.6, 0), (-0.1, 3.4, 0.1), (0.1, 9, 0)], (0.42, 0.27, 0.22, 0.08), 6, birch)
    lumps = [
        (0.1, 10.9, 0, 1.7), (0.9, 9.0, 0.6, 1.9), (-1.0, 8.9, -0.4, 1.9), (0.4, 7.0, -1.3, 2.0),
        (-0.6, 6.6, 1.4, 2.0), (1.5, 6.3, 0.6, 1.8), (-1.6, 5.9, -0.5, 1.7), (0.3, 4.9, 0.3, 1.6),
    ]  # fmt: skip
    return broadleaf(13, lumps, 140, 190, leaf_cards(1.6, *BIRCH, seed=20), BIRCH, 7, wood, flat=1)


def birch(p, n):
    marks = noise(p * (3, 9, 3), 4) > 0.66
    return mix(mix("#e6e2d6", "#b9b4a6", noise(p * 2, 1)), "#3a3630", marks * 0.8)


@model("s_Pine_1", height=13, triangles=600, dirt=0.2)
def tall_pine():
    return conifer(13, 3.5, 215, 5, SPRAYS, NEEDLES, step=0.4)


@model("s_Pine_3", height=11, triangles=600, dirt=0.2)
def broad_pine():
    return conifer(11, 3.7, 205, 21, SPRAYS, NEEDLES, foot=0.07, droop=31, full=0.95, step=0.37)


@model("s_TwistedTree_1", height=11, triangles=600, dirt=0.2)
def twisted():
    """Bent by the wind: flat clouds of leaves on a winding trunk."""
    wood = trunk(
        [(0, 0, 0), (0.1, 0.6, 0), (0.8, 2.2, 0.2), (0.3, 4.0, 0.5), (-0.7, 5.6, 0.2), (-0.4, 7.6, -0.3)],
        (0.62, 0.42, 0.34, 0.28, 0.2, 0.08),
    )
    wood += trunk(
        [(0.6, 3.0, 0.3), (1.8, 4.0, 0.9), (2.5, 5.3, 1.4), (3.0, 5.9, 1.6)], (0.22, 0.17, 0.12, 0.05), 5
    )
    wood += trunk([(-0.5, 5.2, 0.3), (-1.8, 5.6, -1.0), (-2.7, 6.4, -1.7)], (0.16, 0.12, 0.05), 4)
    lumps = [
        (-0.3, 8.6, -0.2, 2.5), (1.3, 8.0, 1.1, 1.8), (3.0, 6.6, 1.7, 2.1), (-2.8, 6.9, -1.8, 2.0),
        (1.0, 7.3, -2.7, 1.8), (-1.4, 7.1, 2.6, 1.9),
    ]  # fmt: skip
    return broadleaf(11, lumps, 135, 170, leaf_cards(1.6, *OLIVE, seed=40), OLIVE, 13, wood, flat=0.62)


def bare(height, seed, spread, colour):
    """A dead tree: every branch parts again and again."""
    r = np.random.default_rng(seed)
    paint = bark_paint(colour, 0.5, 4)
    out = trunk(
        [(0, 0, 0), (0, 0.05 * height, 0), (0.02 * height, 0.3 * height, 0), (-0.01 * height, 0.52 * height, 0.01 * height)],
        (0.05 * height, 0.032 * height, 0.026 * height, 0.018 * height), 7, paint,
    )  # fmt: skip

    def grow(at, way, length, thick, depth):
        nonlocal out
        way = way / np.linalg.norm(way)
        bow = way + r.normal(size=3) * 0.22 + (0, 0.25, 0)
        mid = at + way * length * 0.5
        end = mid + bow / np.linalg.norm(bow) * length * 0.55
        out += trunk(
            [at, mid, end],
            (thick, thick * 0.72, thick * (0.45 if depth else 0.12)),
            5 if depth > 1 else 3,
            paint,
        )
        if depth:
            first = r.random() * 6.3
            for k in range(3 if depth > 1 else 2):
                a = first + k * 2.2
                side = np.array((np.cos(a), 0.35, np.sin(a))) * spread
                grow(
                    end if k else mid, bow + side, length * (0.6 + 0.15 * r.random()), thick * 0.5, depth - 1
                )

    # Where each limb leaves the trunk and how long it is, as shares of the height; the first goes on up.
    for k, (y, l) in enumerate([(0.5, 0.25), (0.47, 0.25), (0.4, 0.27), (0.33, 0.24), (0.26, 0.16)]):
        a = k * 2.3 + seed
        side = np.array((np.cos(a) * spread * 1.3, 0.85 if k else 2.5, np.sin(a) * spread * 1.3))
        grow(np.array((0, y * height, 0)), side, l * height, 0.016 * height, 2 if k < 4 else 1)
    return to_height(out, height)


@model("s_DeadTree_1", height=12, triangles=600, dirt=0.3)
def dead():
    return bare(12, 4, 0.9, "#b0a696")


@model("s_DeadTree_3", height=11, triangles=600, dirt=0.3)
def charred():
    return bare(11, 11, 1.2, "#8b7c6f")


def upright(shape):
    """Lit like the ground that it grows from."""
    return Shape(f.copy(n=np.array([[0.12 * p[0], 1, 0.12 * p[2]] for p in f.p]) / 1.01) for f in shape.faces)


def tuft(cards, height, lean=12):
    """Cards that stand in a star and lean outward a little."""
    out = Shape()
    n = len(cards)
    for k, c in enumerate(cards):
        out += (
            c.turn(lean if k % 2 else -lean, "x")
            .turn(180 * k / n)
            .move(0.1 * np.cos(k * 2.4), 0, 0.1 * np.sin(k * 2.4))
        )
    return to_height(upright(out), height)


@model("s_Grass_Common_Tall", height=1.1, triangles=60, dirt=0)
def grass():
    cards = [grass_card(1.3, 1.1, k, "#55802f", "#a8c25a")[0] for k in range(3)]
    return tuft(cards * 2, 1.1)


@model("s_Grass_Wispy_Tall", height=1.1, triangles=60, dirt=0)
def wispy():
    cards = [
        grass_card(1.2, 1.1, k + 9, "#7d8a3c", "#d9cf86", 60, 0.034, 0.8, "#d8bd7a")[0] for k in range(3)
    ]
    return tuft(cards * 2, 1.1)


def frond(length, width, seed, dark, pale, pairs=13):
    """A fern leaf that lies flat from the origin toward +z, bent like a bow."""
    r = np.random.default_rng(seed)
    rows = [blade(0, 0, np.pi / 2, length, 0.035, mix(dark, pale, 0.3))]
    for k in range(pairs):
        t = (k + 0.6) / (pairs + 0.4)
        l = width * 0.5 * np.sin(np.pi * min(1, 0.14 + 0.86 * t) ** 0.8) ** 0.8 + 0.03
        for side in (-1, 1):
            a = np.pi / 2 - side * (1.15 - 0.35 * t)
            rows.append(
                blade(
                    0,
                    t * length * 0.95,
                    a,
                    l,
                    length * 0.085,
                    mix(dark, pale, 0.2 + 0.5 * t + 0.3 * r.random()),
                )
            )
    w = width / 2
    strip = Shape()
    for y0, y1 in ((0, 1 / 3), (1 / 3, 2 / 3), (2 / 3, 1)):
        strip += polygons(
            [(-w, y0 * length, 0), (w, y0 * length, 0), (w, y1 * length, 0), (-w, y1 * length, 0)]
        )
    strip = strip.paint(dabs(rows))

    def bow(p):
        t = p[:, 1] / length
        return np.column_stack(
            [p[:, 0], length * (1.35 * t - 0.9 * t * t), length * (0.75 * t + 0.2 * t * t)]
        )

    return strip.bend(bow)


@model("s_Fern_1", height=1.1, triangles=60, dirt=0)
def fern():
    kinds = [frond(1.6, 0.62, k, "#3f6f2c", "#92b850") for k in range(2)]
    out = Shape()
    for k in range(10):
        out += kinds[k % 2].scale(0.85 + 0.25 * (k * 0.37 % 1)).turn(k * 137.5)
    return to_height(upright(out), 1.1)


def flower_card(w, h, seed, petals, heart):
    """Flowers on stems above their leaves."""
    r = np.random.default_rng(seed)
    _, rows = grass_card(w, h * 0.62, seed, "#4b7a2f", "#8fb350", 40, 0.07, 0.9)
    heads = []
    for k in range(8):
        x, y = (k + 0.5) / 8 * w * 0.8 - w * 0.4, h * (0.58 + 0.3 * r.random())
        rows.append(blade(x * 0.5, 0, np.arctan2(y, x * 0.5), np.hypot(y, x * 0.5), 0.03, rgb("#5f8a3a")))
        heads.append((x, y))
    for x, y in heads:
        colour = rgb(petals[r.integers(len(petals))])
        for i in range(6):
            a = i * np.pi / 3 + r.random() * 0.4
            rows.append(blade(x, y, a, 0.12, 0.085, colour * (0.88 + 0.12 * np.sin(a))))
        rows.append((x, y, 0, 0.08, 0.08, rgb(heart)))
    return card(w, h).paint(dabs(rows))


@model("s_Flower_3_Group", height=1.1, triangles=60, dirt=0)
def daisies():
    return tuft(
        [flower_card(1.35, 1.1, k, ("#fbfaf2", "#ffffff", "#fff3c9"), "#e8a91d") for k in range(3)] * 2, 1.1
    )


@model("s_Flower_4_Group", height=1.1, triangles=60, dirt=0)
def poppies():
    return tuft(
        [flower_card(1.35, 1.1, k + 5, ("#e2455f", "#d9438f", "#8e63d6"), "#f4cf4a") for k in range(3)] * 2,
        1.1,
    )


@model("s_Bush_Common_Flowers", height=1.8, triangles=60, dirt=0.1, detail=1.2)
def bush():
    """A round shrub full of blossom, made of a few large clumps."""
    green = ("#446f2d", "#93b652")
    r = np.random.default_rng(3)
    clumps = []
    for light in (0.72, 0.9, 1.04):
        rows = []
        for k in range(260):
            d, a = np.sqrt(r.random()), r.random() * 2 * np.pi
            x, y = 0.53 * d * np.cos(a), 0.53 * d * np.sin(a)
            tone = 0.15 + 0.5 * y + 0.3 * k / 260 + 0.4 * r.random()
            rows.append((x, y, a + r.normal() * 0.8, 0.15, 0.085, mix(*green, tone) * light))
        for k in range(15):
            d, a = np.sqrt(r.random()) * 0.46, r.random() * 2 * np.pi
            colour = rgb(("#f3a6c4", "#fbe3ee", "#e67aa8")[k % 3]) * min(1, light)
            rows += [blade(d * np.cos(a), d * np.sin(a), i * 1.257, 0.075, 0.06, colour) for i in range(5)]
        flat = card(1.2, 1.2).move(y=-0.6).paint(dabs(rows, lambda p: np.hypot(p[:, 0], p[:, 1]) < 0.42))
        clumps.append(flat)
    body = Lumps(
        [
            (0, 0.75, 0, 0.85),
            (0.6, 0.6, 0.2, 0.62),
            (-0.55, 0.62, -0.25, 0.65),
            (0, 0.6, -0.6, 0.6),
            (0, 0.6, 0.6, 0.6),
        ]
    )
    out = Shape()
    for k in range(25):
        up = 1 - (k + 0.5) / 25 * 1.02
        a = k * 2.39996
        d = np.array((np.sqrt(1 - up * up) * np.cos(a), up, np.sqrt(1 - up * up) * np.sin(a)))
        p = np.array((0, 0.42, 0)) + d * (0.85, 0.85, 0.85)
        c = clumps[int(np.clip(1.4 + 1.6 * up + r.normal() * 0.4, 0, 2))]
        out += c.scale(0.95 + 0.2 * r.random()).aim(d + r.normal(size=3) * 0.3, r.normal() * 30).move(*p)
    out = body.lit(out).bend(lambda p: np.column_stack([p[:, 0], np.maximum(p[:, 1], 0), p[:, 2]]))
    return to_height(out, 1.8)


build("plants")
