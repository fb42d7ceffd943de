"""A wheel around its hub: the axle along x, its outer side toward +x, for the left of the car."""

import base64
import os
from types import SimpleNamespace

import numpy as np

from skin import BLACK, STEEL, unit
from solids import Solid, lathe, loft

SILVER = (178, 181, 188)
GUNMETAL = (62, 64, 70)
DARK = (22, 23, 26)
BRONZE = (150, 98, 48)
WHITE = (215, 216, 214)
SHADOW = (6, 6, 7)


def picture(name):
    with open(os.path.join(os.path.dirname(__file__), f"tyre-{name}.jpg"), "rb") as f:
        return "data:image/jpeg;base64," + base64.b64encode(f.read()).decode()


def tyre(R, width, rim, rough=False, n=49):
    """The tyre with texture coordinates: twice the picture around."""
    h = width / 2
    s = R - rim
    # Distance from the middle, radius, place down the picture.
    line = [
        (h * 0.88, rim - 0.004, 0.0),
        (h * (1.03 if rough else 1.0), rim + 0.5 * s, 0.25),
        (h * 0.95, R - 0.14 * s, 0.41),
        (h * 0.78, R, 0.5),
        (-h * 0.78, R, 0.8),
        (-h * 0.9, rim, 1.0),
    ]
    a = np.arange(n + 1) / n * 2 * np.pi
    P, T, F = [], [], []
    for x, r, v in line:
        P.append(np.c_[np.full(n + 1, x), r * np.cos(a), r * np.sin(a)])
        T.append(np.c_[2 * a / (2 * np.pi), np.full(n + 1, v)])
    P, T = np.vstack(P), np.vstack(T)
    for i in range(len(line) - 1):
        for j in range(n):
            p = i * (n + 1) + j
            q = p + n + 1
            F += [(p, p + 1, q + 1), (p, q + 1, q)]
    F = np.array(F)
    # Normals from the outline, smooth all around.
    L = np.array([(x, r) for x, r, _ in line])
    d = np.gradient(L, axis=0)
    nr = unit(np.c_[-d[:, 1], d[:, 0]])
    mid = L - [0, rim + s / 2]
    nr *= np.sign((nr * mid).sum(1))[:, None]
    N = np.vstack([np.c_[np.full(n + 1, q[0]), q[1] * np.cos(a), q[1] * np.sin(a)] for q in nr])
    face = np.cross(P[F[:, 1]] - P[F[:, 0]], P[F[:, 2]] - P[F[:, 0]])
    if (face * N[F[:, 0]]).sum() < 0:
        F = F[:, ::-1]
    return SimpleNamespace(P=P, N=N, F=F, C=np.tile(BLACK, (len(F), 1)), T=T)


def turned(shape, outward):
    """Faces of a turned shape toward or away from the axle."""
    P, F = shape
    m = P[F].mean(1) * [0, 1, 1]
    n = np.cross(P[F[:, 1]] - P[F[:, 0]], P[F[:, 2]] - P[F[:, 0]])
    return (P, F) if ((n * m).sum() > 0) == outward else (P, F[:, ::-1])


def facing(shape, x):
    """Faces of a flat turned shape toward +x or -x."""
    P, F = shape
    n = np.cross(P[F[:, 1]] - P[F[:, 0]], P[F[:, 2]] - P[F[:, 0]])
    return (P, F) if (n[:, 0].sum() > 0) == (x > 0) else (P, F[:, ::-1])


def spoke(angle, line):
    """A spoke through (radius, x, width, depth, angle) sections, its front bevelled."""
    rings = []
    for r, x, w, d, turn in line:
        a = angle + turn
        out = np.array([0, np.cos(a), np.sin(a)])
        t = np.array([0, -np.sin(a), np.cos(a)])
        ax = np.array([1.0, 0, 0])
        p = out * r
        rings.append(
            [
                p + t * -w / 2 + ax * (x - d),
                p + t * -w / 2 + ax * (x - 0.25 * w),
                p + t * -w * 0.27 + ax * x,
                p + t * w * 0.27 + ax * x,
                p + t * w / 2 + ax * (x - 0.25 * w),
                p + t * w / 2 + ax * (x - d),
            ]
        )
    P, F = loft(rings, closed=False)
    n = np.cross(P[F[:, 1]] - P[F[:, 0]], P[F[:, 2]] - P[F[:, 0]])
    return (P, F) if n[:, 0].sum() > 0 else (P, F[:, ::-1])


def rim(
    r,
    width,
    spokes,
    colour=SILVER,
    lip=SILVER,
    barrel=GUNMETAL,
    disc=0.7,
    cap=DARK,
    face=0.02,
    dish=0.03,
    nuts=5,
    n=36,
):
    """r: where the tyre begins. spokes(x at the hub, x at the lip) gives (colour, shape) pairs.
    face: how far the spokes lie within the lip; dish: how much deeper the hub lies."""
    s = Solid()
    h = width / 2 * 0.88
    s.put(
        turned(lathe([(h - 0.004, r + 0.006), (h + 0.004, r + 0.001), (h + 0.003, r - 0.009)], n), True),
        lip,
        60,
    )
    s.put(turned(lathe([(h + 0.003, r - 0.009), (h - 0.022, r - 0.016)], n), False), lip, 60)
    s.put(turned(lathe([(h - 0.022, r - 0.016), (-h * 0.6, r - 0.026)], n), False), barrel, 60)
    x1, x0 = h - face, h - face - dish
    for c, shape in spokes(x0, x1):
        s.put(shape, c, 50)
    hub = 0.052
    s.put(
        facing(
            lathe(
                [
                    (x0 - 0.05, hub + 0.018),
                    (x0 - 0.002, hub + 0.014),
                    (x0 + 0.004, hub),
                    (x0 - 0.006, hub - 0.018),
                ],
                20,
            ),
            1,
        ),
        colour,
        50,
    )
    s.put(
        facing(lathe([(x0 - 0.006, hub - 0.018), (x0 + 0.006, hub - 0.026), (x0 + 0.009, 0)], 14), 1),
        cap,
        50,
    )
    for k in range(nuts):
        a = k / nuts * 2 * np.pi + 0.3
        m = (0, np.cos(a) * hub * 0.86, np.sin(a) * hub * 0.86)
        s.put(
            facing(lathe([(x0 - 0.004, 0.008), (x0 + 0.008, 0.007), (x0 + 0.008, 0)], 6, m), 1),
            DARK,
            30,
        )
    if disc:
        d = r * disc + 0.01
        xd = x0 - 0.07
        s.put(facing(lathe([(xd - 0.02, d), (xd, d - 0.002), (xd, d * 0.6)], 30), 1), STEEL, 30)
        s.put(
            facing(lathe([(xd, d * 0.6), (xd + 0.012, d * 0.56), (xd + 0.012, 0.05)], 20), 1),
            DARK,
            30,
        )
    for look in (1, -1):
        s.put(facing(lathe([(-h * 0.6, r - 0.025), (-h * 0.6, 0)], 16), look), SHADOW, 30)
    s.put(turned(lathe([(-h, r - 0.002), (-h * 0.6, r - 0.025)], 18), False), SHADOW, 60)
    return s


def star(count, r, width, colour=SILVER, twin=0.0, bend=0.0, depth=0.035, edge=None, waist=1.0):
    """Straight spokes; `twin` spreads each into a pair (rad at the lip), `bend` lets them lean."""

    def build(x0, x1):
        out = []
        for k in range(count):
            for side in (-1, 1) if twin else (0,):
                a = k / count * 2 * np.pi + np.pi / 2
                line = [
                    (0.045, x0 - 0.004, width * 1.25, depth, side * twin * 0.35),
                    (
                        0.045 + (r - 0.045) * 0.5,
                        x0 + (x1 - x0) * 0.35,
                        width * waist,
                        depth,
                        side * twin * 0.6 + bend * 0.4,
                    ),
                    (r - 0.012, x1, width * 1.1, depth * 0.8, side * twin + bend),
                ]
                out.append((colour, spoke(a, line)))
        return out

    return build
