"""Trees beside the road, and the cacti of the desert."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from greenery import *
from workshop import *

material("main", cut=True)

# All trees of a kind share their leaves, so that the pictures for afar match each of them.
GREEN = ("#4b7830", "#98b94f")
NEEDLES = ("#386843", "#82b676")
LEAVES = leaf_cards(1.7, *GREEN)
SPRAYS = sprays(*NEEDLES)


@model("q_loof3", height=10, triangles=600, dirt=0.2)
def oak():
    wood = trunk(
        [(0, 0, 0), (0.03, 0.5, 0), (0.1, 2.4, 0.05), (0, 4.6, 0), (0.1, 6.5, 0.1)],
        (0.48, 0.3, 0.24, 0.2, 0.08),
    )
    wood += trunk([(0.08, 2.3, 0.05), (1.2, 3.7, 0.4), (2.0, 4.9, 0.7)], (0.17, 0.12, 0.05), 4)
    wood += trunk([(0.08, 2.7, 0), (-1.1, 4.0, -0.5), (-1.9, 5.2, -0.6)], (0.16, 0.12, 0.05), 4)
    lumps = [
        (0.2, 7.1, 0.2, 2.7), (2.4, 5.3, 1.0, 2.2), (-2.4, 5.6, -0.5, 2.2), (0.4, 5.0, -2.4, 2.1),
        (-0.8, 4.7, 2.3, 2.05), (1.8, 6.9, -1.4, 1.8),
    ]  # fmt: skip
    return broadleaf(10, lumps, 150, 190, LEAVES, GREEN, 5, wood)


@model("q_loof4", height=11, triangles=600, dirt=0.2)
def lime():
    """Taller than the oak, its crown an egg that reaches low."""
    wood = trunk([(0, 0, 0), (0, 0.5, 0), (0.05, 2.6, 0.05), (0, 7, 0)], (0.42, 0.27, 0.22, 0.1))
    wood += trunk([(0.04, 2.2, 0), (0.9, 3.6, -0.6), (1.4, 4.6, -0.9)], (0.14, 0.1, 0.05), 4)
    lumps = [
        (0, 8.6, 0, 2.0), (1.3, 6.6, 0.8, 2.2), (-1.5, 6.9, 0.1, 2.1), (0.2, 6.4, -1.7, 2.1),
        (1.2, 4.4, -0.9, 2.0), (-0.7, 4.3, 1.5, 2.1), (-1.5, 4.7, -0.9, 1.9), (1.4, 4.5, 1.4, 1.7),
    ]  # fmt: skip
    return broadleaf(11, lumps, 150, 200, LEAVES, GREEN, 9, wood, flat=0.95)


@model("q_loof5", height=9, triangles=600, dirt=0.2)
def maple():
    """Broad and low, on a forked trunk."""
    wood = trunk(
        [(0, 0, 0), (0, 0.45, 0), (0.1, 1.5, 0), (0.9, 3.2, 0.3), (1.6, 5, 0.5)],
        (0.46, 0.3, 0.26, 0.17, 0.06),
    )
    wood += trunk([(0.05, 1.3, 0), (-0.8, 3.0, -0.3), (-1.6, 4.9, -0.5)], (0.22, 0.16, 0.06), 5)
    lumps = [
        (1.7, 6.1, 0.6, 2.3), (-1.5, 6.3, -0.4, 2.3), (0.2, 6.3, 1.9, 2.0), (0.3, 5.9, -2.1, 2.1),
        (3.0, 4.4, -0.7, 1.8), (-3.0, 4.5, 0.7, 1.8), (1.3, 4.2, 2.3, 1.7), (-1.2, 4.2, -2.4, 1.7),
    ]  # fmt: skip
    return broadleaf(9, lumps, 150, 200, LEAVES, GREEN, 11, wood)


@model("q_populier", height=13, triangles=600, dirt=0.2)
def poplar():
    """A slender column of leaves that begins at a man's height."""
    wood = trunk([(0, 0, 0), (0, 0.5, 0), (0.03, 3.0, 0), (0, 9, 0)], (0.32, 0.21, 0.17, 0.05), 5)
    lumps = [
        (0.05, 2.8, 0.05, 1.0), (-0.1, 4.1, -0.1, 1.3), (0.12, 5.5, 0.1, 1.42), (-0.1, 7.0, -0.12, 1.38),
        (0.1, 8.5, 0.08, 1.2), (-0.05, 10.0, 0, 0.98), (0.03, 11.4, 0, 0.66),
    ]  # fmt: skip
    return broadleaf(13, lumps, 175, 130, LEAVES, GREEN, 21, wood, flat=1.15, tilt=0.25, size=0.72)


@model("q_struik", height=1.6, triangles=150, dirt=0.2)
def bush():
    lumps = [(0, 0.75, 0, 0.85), (0.75, 0.5, 0.25, 0.6), (-0.7, 0.55, -0.2, 0.65), (0.1, 0.45, -0.75, 0.55)]
    return broadleaf(1.6, lumps, 46, 50, LEAVES, GREEN, 31, Shape(), tilt=0.3, size=0.5)


@model("q_haag", height=1.9, triangles=250, dirt=0.2)
def hedge():
    """Bushes in a row, 6 m long."""
    lumps = [
        (x, y, z, r)
        for x, y, z, r in (
            (-2.5, 0.75, 0, 0.85), (-1.5, 0.9, 0.12, 0.95), (-0.45, 0.75, -0.08, 0.9), (0.55, 0.95, 0.1, 1.0),
            (1.6, 0.8, -0.1, 0.9), (2.5, 0.8, 0.05, 0.85),
        )
    ]  # fmt: skip
    return broadleaf(1.9, lumps, 85, 75, LEAVES, GREEN, 33, Shape(), tilt=0.3, size=0.56)


@model("q_den2", height=11, triangles=600, dirt=0.2)
def spruce():
    return conifer(11, 3.3, 250, 3, SPRAYS, NEEDLES, step=0.38)


@model("q_den4", height=12, triangles=600, dirt=0.2)
def fir():
    return conifer(12, 2.9, 255, 8, SPRAYS, NEEDLES, droop=33, full=0.8, step=0.45)


@model("q_den5", height=9, triangles=600, dirt=0.2)
def young_spruce():
    return conifer(9, 3.1, 245, 14, SPRAYS, NEEDLES, foot=0.06, droop=30, full=0.95, step=0.36)


def column(n, rings):
    """An upright cactus stem, 0.35 m thick and 4 m high, with a round top; its ribs are painted."""

    def ribs(p, c):
        a = np.arctan2(p[:, 2], p[:, 0]) / (2 * np.pi) * 14
        ridge = np.abs(a % 1 - 0.5) * 2
        thorns = (ridge > 0.72) & (np.abs(p[:, 1] / 0.16 % 1 - 0.5) < 0.2)
        out = mix("#3c6a3a", "#86ab5c", step(0.05, 0.85, ridge) * (0.75 + 0.25 * noise(p * 2, 1)))
        return mix(out, "#e6dcae", thorns * 0.75)

    body = [(0.3, 0)] + [(0.35, 4 * t) for t in np.linspace(0.12, 0.93, rings)]
    return lathe(body + [(0.24, 3.9), (0.02, 4)], n, caps=False).crease(180).paint(ribs)


STEM = column(8, 3)
LONG_ARM = column(8, 6)


def arm(r, out, up, height, toward):
    """Grows out of the stem at a height, turns upward in a round elbow."""
    bow = out * np.pi / 2

    def elbow(p):
        a = np.clip(p[:, 1] / bow, 0, 1) * np.pi / 2
        rise = np.maximum(0, p[:, 1] - bow)
        x, y = (out + p[:, 0]) * np.sin(a), out * (1 - np.cos(a)) + rise - p[:, 0] * np.cos(a)
        return np.column_stack([x, y, p[:, 2]])

    return LONG_ARM.scale(r / 0.35, (bow + up) / 4, r / 0.35).bend(elbow).move(0, height, 0).turn(toward)


@model("k_cactus_tall", height=4.5, triangles=600, dirt=0.25)
def saguaro():
    stem = column(11, 4).scale(1.03, 4.5 / 4, 1.03)
    return (
        stem + arm(0.23, 0.85, 1.25, 1.5, 20) + arm(0.21, 0.8, 0.75, 2.2, 190) + arm(0.17, 0.66, 0.4, 1.9, 95)
    )


@model("k_cactus_short", height=4.5, triangles=600, dirt=0.25)
def organ_pipes():
    """A low bush of stems that lean away from each other."""
    stems = [(0, 0, 4.5, 0.42), (0.75, 0.15, 3.5, 0.37), (-0.65, 0.4, 3.8, 0.38), (0.15, -0.8, 3.1, 0.36),
             (-0.5, -0.6, 2.4, 0.34), (0.45, 0.85, 2.5, 0.34), (1.3, -0.5, 1.5, 0.32)]  # fmt: skip
    out = Shape()
    for x, z, h, r in stems:
        lean = lambda p, x=x, z=z: p + p[:, 1:2] * (x * 0.24, 0, z * 0.24)
        out += STEM.scale(r / 0.35, h / 4, r / 0.35).bend(lean).move(x, 0, z)
    return out


build("trees")
