"""Trees beside the road, and the cacti of the desert."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from parts import *
from workshop import *

material("main", cut=True)


def clumps(dark, pale, size, **about):
    """Cards with leaves, from the shaded inside of a crown to its sunny top."""
    return [
        card(size, size)
        .paint(foliage(dark, pale, size, size, seed=k, light=light, **about))
        .move(y=-size / 2)
        for k, light in enumerate((0.62, 0.8, 0.95, 1.08))
    ]


def crown(lumps, cards, leaves, seed, dark):
    """
    Leaves around a few balls (x, y, z, radius): each card lies on the skin of its ball and looks out.
    A dark heart keeps the sky from showing through the middle.
    """
    r = np.random.default_rng(seed)
    balls = np.array(lumps, float)
    middle = np.average(balls[:, :3], axis=0, weights=balls[:, 3] ** 3)
    low, high = (balls[:, 1] - balls[:, 3]).min(), (balls[:, 1] + balls[:, 3]).max()
    share = balls[:, 3] ** 2 / (balls[:, 3] ** 2).sum()
    out = Shape()
    for ball_, part in zip(balls, share):
        at, radius = ball_[:3], ball_[3]
        n = max(4, round(cards * part))
        for k in range(n):
            y = 1 - 2 * (k + 0.5) / n
            a = k * 2.39996 + r.random() * 0.5
            d = np.array((np.sqrt(1 - y * y) * np.cos(a), y, np.sqrt(1 - y * y) * np.sin(a)))
            spot = at + d * radius * (0.72 + 0.2 * r.random())
            # What another ball hides is left to that ball.
            if any(np.linalg.norm(spot - b[:3]) < 0.62 * b[3] for b in balls if b is not ball_):
                continue
            height = (spot[1] - low) / (high - low)
            out_of = np.linalg.norm(spot - middle) / (high - low)
            light = 0.55 * height + 0.35 * d[1] + 0.5 * out_of + r.normal() * 0.08
            leaf = leaves[int(np.clip(light * 4, 0, 3))]
            way = d + r.normal(size=3) * 0.34 + (0, 0.15, 0)
            c = leaf.scale(radius * (0.95 + 0.25 * r.random())).aim(
                way, r.random() * 360 if y > 0.6 else r.normal() * 25
            )
            out += c.move(*spot).puff(at + (middle - at) * 0.45)
    heart = sum(ball(b[3] * 0.66, 5, 3).move(b[0], b[1] - b[3] * 0.66, b[2]) for b in balls[:4])
    return out + heart.paint(raw(patchy(dark, mix(dark, BLACK, 0.5), 0.5, 1)))


def bark(p, n):
    return mix(BARK, mix(BARK, BLACK, 0.45), noise(p * (5, 0.8, 5), 2))


def trunk(path, r, n=7):
    return tube(path, r, n, caps=False).paint(bark).crease(90).detail(0.6)


@model("q_loof3", height=10, triangles=600, dirt=0.2)
def oak():
    wood = trunk(
        [(0, 0, 0), (0.03, 0.5, 0), (0.1, 2.4, 0.05), (0, 4.6, 0), (0.1, 6.5, 0.1)],
        (0.48, 0.3, 0.24, 0.2, 0.08),
    )
    wood += trunk([(0.08, 2.3, 0.05), (1.2, 3.7, 0.4), (2.0, 4.9, 0.7)], (0.17, 0.12, 0.05), 4)
    wood += trunk([(0.08, 2.7, 0), (-1.1, 4.0, -0.5), (-1.9, 5.2, -0.6)], (0.16, 0.12, 0.05), 4)
    lumps = [
        (0.2, 7.3, 0.2, 2.3), (2.3, 5.9, 0.9, 1.9), (-2.2, 6.2, -0.5, 2.0), (0.3, 5.7, -2.3, 1.9),
        (-0.7, 5.3, 2.2, 1.85), (1.7, 7.3, -1.4, 1.6),
    ]  # fmt: skip
    leaves = clumps(LEAF_DARK, LEAF_PALE, 1.5, leaf=0.3, count=80)
    top = crown(lumps, 226, leaves, 5, mix(LEAF_DARK, BLACK, 0.35))
    tree = wood + top
    return tree.scale(1, 10 / (tree.size[1][1] - tree.size[0][1]), 1)


build("trees")
