"""Boulders and needles of rock around the stunt tracks. Light grey: the game tints them."""
import functools
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from stones import *
from workshop import *

GREY = "#cfccc5"


@model("s_Rock_Medium_1", height=2.4, triangles=250, dirt=0.15)
@functools.cache
def boulder():
    return stone(3.9, 2.4, 3.2, 245, 1).paint(rock(GREY, 1.1, 1))


@model("s_Rock_Medium_2", height=2.4, triangles=250, dirt=0.15)
@functools.cache
def split():
    """One rock that broke in two."""
    big = stone(2.6, 2.4, 2.9, 140, 5, 11, 22).turn(-9, "z")
    small = stone(1.7, 1.75, 2.3, 100, 8, 11, 22).turn(13, "z").move(1.75, 0.05, 0.2)
    both = (big + small).bend(
        lambda p: np.column_stack([p[:, 0], np.where(p[:, 1] < 0.5, 0, p[:, 1]), p[:, 2]])
    )
    lo, hi = both.size
    return both.move(y=-lo[1]).scale(1, 2.4 / (hi[1] - lo[1]), 1).paint(rock(GREY, 1.0, 5, 0.5))


@model("s_Rock_Medium_3", height=2.4, triangles=250, dirt=0.15)
@functools.cache
def slab():
    """Leans to one side, in beds."""
    return (
        stone(4.4, 2.4, 2.8, 245, 12, 10, 26)
        .bend(lambda p: p + np.column_stack([p[:, 1] * 0.4, 0 * p[:, 1], 0 * p[:, 1]]))
        .paint(rock(GREY, 1.0, 9, 0.8))
    )


def needle(towers, triangles, seed, grain=2.2, layers=0.8, lean=0.0):
    """Pillars that grew into one. Each: x, z, width, height, seed."""
    out = Shape()
    for x, z, w, h, s in towers:

        def waist(p, h=h, x=x):
            t = p[:, 1] / h - 0.3
            wide = 1.3 - 0.65 * t + 0.09 * np.sin(t * 11 + s) + 0.05 * np.sin(t * 23 + x)
            return np.column_stack([p[:, 0] * wide + lean * p[:, 1], p[:, 1], p[:, 2] * wide])

        out += stone(w, 1.3 * h, w * 0.92, 0, s, 21, 24, 0.08, 0, 0.6).bend(waist).move(x, -0.3 * h, z)
    out = rooted(out.melt(0.22, 6000, 0), triangles)
    lo, hi = out.size
    return (
        out.move(y=-lo[1]).scale(1, 14 / (hi[1] - lo[1]), 1).crease(30).paint(rock(GREY, grain, seed, layers))
    )


@model("n_rock_tallA", height=14, triangles=500, dirt=0.15)
@functools.cache
def needles():
    return needle([(0, 0, 4.6, 15, 2), (2.6, 0.9, 3.2, 10, 7), (-2.3, 1.2, 3.0, 7, 4)], 480, 2)


@model("n_rock_tallB", height=14, triangles=500, dirt=0.15)
@functools.cache
def leaning():
    return needle([(0, 0, 4.8, 15, 11), (-2.4, -0.8, 3.4, 8.5, 13), (1.9, 1.7, 2.8, 5, 3)], 480, 6, lean=0.12)


@model("n_rock_tallC", height=14, triangles=500, dirt=0.15)
@functools.cache
def twins():
    """Two horns on one foot."""
    return needle([(-1.6, 0, 3.6, 15, 21), (1.8, 0.4, 3.5, 12, 17), (0.1, 0.3, 6.0, 5.5, 9)], 480, 11)


@model("n_stone_tallA", height=14, triangles=500, dirt=0.15)
@functools.cache
def monolith():
    """One smooth tooth without beds."""
    return needle([(0, 0, 5.6, 15, 31), (1.6, 1.5, 3.4, 6, 8)], 480, 15, 2.6, 0)


# The same rocks under more names.
for name, shape, height in (
    ("n_cliff_large_rock", needles, 14), ("n_cliff_rock", twins, 14), ("n_cliff_block_rock", monolith, 14),
    ("n_cliff_half_rock", leaning, 14), ("n_rock_tallE", twins, 14), ("n_stone_tallB", monolith, 14),
    ("n_rock_largeA", boulder, 2.4), ("n_rock_largeB", split, 2.4), ("n_rock_largeC", slab, 2.4),
    ("n_rock_largeD", boulder, 2.4), ("n_stone_largeA", slab, 2.4), ("n_stone_largeC", split, 2.4),
):  # fmt: skip
    model(name, height=height, triangles=500)(lambda s=shape: s().turn(125))

build("rocks")
