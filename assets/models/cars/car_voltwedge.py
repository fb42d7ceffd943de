"""Volt Wedge: an electric pickup folded from flat steel: one line from nose to roof, then a bed."""

from types import SimpleNamespace

import cage
import wheels
from body import *
from model import Model, four

R = 0.45
FRONT, REAR = 1.35, -1.35


def arch(r):
    """Seven-sided, like everything on it."""
    return [
        (-1.12 * r, -0.6 * r),
        (-0.98 * r, 0.42 * r),
        (-0.56 * r, 1.0 * r),
        (0.56 * r, 1.0 * r),
        (1.04 * r, 0.42 * r),
        (1.2 * r, -0.6 * r),
    ]


def hull():
    return SimpleNamespace(
        stations=[-2.28, -1.5, -0.86, -0.72, -0.5, 0.16, 1.0, 1.6, 2.08],
        top=curve(
            (-2.4, 1.26),
            (-0.88, 1.14),
            (-0.72, 1.18),
            (-0.5, 1.7),
            (0.16, 1.76),
            (1.0, 1.4),
            (1.6, 1.19),
            (2.08, 1.025),
            (2.35, 0.94),
        ),
        floor=(
            curve((-2.3, 0.8), (2.1, 0.8)),
            curve((-2.3, 0.56), (-1.3, 0.4), (1.3, 0.4), (2.1, 0.5)),
        ),
        sill=(
            curve((-2.3, 0.88), (0, 0.92), (2.1, 0.86)),
            curve((-2.3, 0.6), (-1.3, 0.46), (1.3, 0.46), (2.1, 0.54)),
        ),
        low=(
            curve((-2.3, 0.935), (0, 0.985), (2.1, 0.905)),
            curve((-2.3, 0.76), (0, 0.69), (2.1, 0.66)),
        ),
        flank=(
            curve((-2.3, 0.96), (0, 1.0), (2.1, 0.92)),
            curve((-2.3, 1.02), (0, 0.93), (2.1, 0.8)),
        ),
        shoulder=(
            curve((-2.3, 0.93), (0, 0.965), (1, 0.955), (2.1, 0.9)),
            curve((-2.3, 1.22), (-0.8, 1.13), (0, 1.1), (1, 1.06), (2.1, 0.94)),
        ),
        belt=(
            curve((-2.3, 0.9), (-0.8, 0.93), (0.1, 0.925), (1, 0.9), (2.1, 0.8)),
            curve((-2.3, 1.26), (-0.8, 1.17), (0, 1.14), (1, 1.1), (2.1, 0.965)),
        ),
        rail=(
            curve(
                (-2.3, 0.8),
                (-0.86, 0.82),
                (-0.72, 0.82),
                (-0.5, 0.69),
                (0.16, 0.66),
                (1.0, 0.76),
                (1.6, 0.7),
                (2.1, 0.6),
            ),
            curve(
                (-2.3, 1.26),
                (-0.86, 1.16),
                (-0.72, 1.2),
                (-0.5, 1.655),
                (0.16, 1.7),
                (1.0, 1.35),
                (1.6, 1.165),
                (2.1, 0.985),
            ),
        ),
        nose=(0.16, 2.2, (-0.1, 0.0, 0.05, 0.05)),
        tail=(-0.08, 3.0, (0.1, 0.0, -0.03, -0.01)),
        rows={k: (1, 0) for k in range(9)},
        creases={j: curve((-3, 1), (3, 1)) for j in range(1, 8)},
        crown=0.5,
    )


def make():
    s = Skin(*cage.hull(hull()))
    p = Probe(s)
    r = R + 0.05
    arches = [(FRONT, R, r), (REAR, R, r)]

    # One dark greenhouse from the windscreen to the last pillar.
    window(
        s,
        side(
            [
                (1.18, 1.13, 0.01),
                (0.98, 1.275, 0.01),
                (0.16, 1.645, 0.01),
                (-0.42, 1.605, 0.01),
                (-0.62, 1.215, 0.01),
                (0.0, 1.165, 0.01),
            ],
            0.01,
        ),
        on=(PAINT,),
    )
    s.paint(
        both(SIDE([(-0.1, 1.0), (-0.13, 1.0), (-0.06, 1.8), (-0.03, 1.8)]), outside(0.5)),
        BLACK,
        (GLASS,),
    )
    window(s, top([(0, 0.2), (0.6, 0.2), (0.7, 1.02), (0.64, 1.36), (0, 1.42)], 0.01))
    window(
        s,
        both(ends([(0, 1.3), (0.7, 1.3), (0.61, 1.6), (0, 1.64)], 0.01), behind(-0.45), ahead(-0.8)),
    )

    gap = dict(width=0.01)
    s.gap(side([(0.72, 0.5), (0.8, 1.3), (-0.1, 1.3), (-0.16, 0.5)], 0), below(1.12), **gap)
    s.gap(
        SIDE([(-0.16, 0.5), (-0.1, 1.2), (-0.72, 1.25), (-0.72, 0.98), (-0.6, 0.5)]),
        outside(0.5),
        below(1.12),
        **gap,
    )
    s.gap(SIDE([(-0.78, 0), (-0.78, 3), (-3, 3), (-3, 0)]), outside(0.5), **gap)
    s.gap(top([(0, 1.47), (0.8, 1.32), (0.76, 2.02), (0, 2.1)], 0), **gap)
    s.gap(ends([(0, 0.72), (0.78, 0.72), (0.82, 1.23), (0, 1.23)], 0), behind(-2.0), **gap)

    # The bed under its dark roller.
    s.sink(
        both(top([(0, -0.93), (0.79, -0.93), (0.78, -2.22), (0, -2.22)], 0.005), above(1.0)),
        (0, -0.05, 0),
        BLACK,
        (10, 10, 11),
    )

    # Lower third in bare dark composite.
    s.paint(
        both(
            SIDE([(-3, 0.72), (-1, 0.62), (1, 0.6), (3, 0.66), (3, 0), (-3, 0)]),
            lambda P: -P[:, 0] - 1,
        ),
        RUBBER,
    )

    m = Model(four((0.86, 0.86), R, FRONT, REAR), R, 4.7)
    # Lamps of square cells, more of them toward the corner.
    front, rear, w = Solid(), Solid(), Solid()
    band = both(ends([(0.3, 0.745), (0.93, 0.745), (0.93, 0.895), (0.42, 0.895)], 0), ahead(1.85))
    s.sink(band, (0, 0, -0.03), BLACK, BLACK)
    cells = lambda solid, look, y0, h, way: [
        solid.put(tile((x, y0 + h * k, look(x, y0 + h * k)), 0.06, 0.035, 0.03, (0, 0, way)))
        for k, first in enumerate((2, 1, 0))
        for x in (0.52, 0.592, 0.664, 0.736, 0.808)[first:]
    ]
    cells(front, lambda x, y: p.front(x, y) - 0.01, 0.778, 0.043, 1)
    m.solid(front, "voor")
    s.sink(
        both(ends([(0, 1.085), (0.95, 1.085), (0.95, 1.215), (0, 1.215)], 0), behind(-2.1)),
        (0, 0, 0.025),
        BLACK,
        BLACK,
    )
    cells(rear, lambda x, y: p.rear(x, y) + 0.006, 1.108, 0.041, -1)
    m.solid(rear, "achter")

    wells(s, arches, 0.03, RUBBER, 0.5, arch)
    s.close_below(0.75)
    m.skin(s)

    # Arches: folded plates that stand off the flank.
    plates = Solid()
    for z, y, k in arches:
        o, b = (np.array(arch(k * f)) + [z, y] for f in (1, 1.15))
        for q in (o, b):
            for foot, knee in ((0, 1), (-1, -2)):
                q[foot] = q[knee] + (q[foot] - q[knee]) * (q[knee, 1] - 0.5) / (q[knee, 1] - q[foot, 1])
        x = np.array([max(p.side(y, q[0]) for y in (max(q[1], 0.6), max(q[1] - 0.08, 0.6))) for q in b])
        xo = x + 0.06
        inner = np.c_[xo, o[:, 1], o[:, 0]]
        outer = np.c_[xo - 0.015, b[:, 1], b[:, 0]]
        root = np.c_[x - 0.03, b[:, 1], b[:, 0]]
        back = np.c_[x - 0.05, o[:, 1], o[:, 0]]
        plates.put(loft(np.stack([root, outer, inner, back], 1), caps=(True, True)), RUBBER, 20)
    m.solid(plates)

    mirror_ = Solid()
    mirror_.put(
        loft(
            [
                [
                    (x, 1.2 + a * k, 0.86 + b * k)
                    for a, b in ((-0.06, -0.05), (0.05, -0.05), (0.03, 0.07), (-0.05, 0.09))
                ]
                for x, k in ((0.97, 0.7), (1.14, 1.0))
            ]
        ),
        (14, 14, 15),
        20,
    )
    mirror_.put(box((0.94, 1.16, 0.85), (0.1, 0.03, 0.05)), BLACK)
    m.solid(mirror_)
    w.put(wiper(p, (0.02, 1.44), (-0.04, 0.75)), BLACK)
    w.put(lettering(p, "VOLT", 0, 1.15, 0.06, squeeze=2.2, lift=-0.02), WHITE)
    m.solid(w, half=False)
    m.solid(emblem(p, "V", 0.72, r=0.045), half=False)

    m.solid(wheels.tyre(R, 0.3, 0.29, True), "band", half=False)
    m.solid(
        wheels.rim(
            0.29,
            0.3,
            wheels.star(7, 0.29, 0.12, wheels.DARK, waist=0.95, depth=0.02),
            wheels.DARK,
            wheels.SILVER,
            dish=-0.005,
            face=0.015,
            nuts=0,
        ),
        "velg",
        half=False,
    )
    m.record["bandTex"] = wheels.picture("rough")
    return m
