"""Pocket Rocket: a stubby hot hatch with big round eyes, fat arches and a dark roof."""

from types import SimpleNamespace

import cage
import wheels
from body import *
from model import Model, four

R = 0.345
FRONT, REAR = 1.25, -1.2
ARCH = R + 0.028


def hull():
    return SimpleNamespace(
        stations=[
            -1.9,
            (-1.74, -0.07),
            (-1.52, -0.1),
            (-1.2, -0.09),
            -0.75,
            -0.2,
            (0.3, 0.07),
            (0.62, 0.11),
            (0.93, 0.15),
            (1.08, 0.14),
            1.32,
            1.58,
            1.8,
        ],
        top=curve(
            (-2.06, 0.94),
            (-1.83, 1.06),
            (-1.62, 1.33),
            (-1.3, 1.43),
            (-0.75, 1.475),
            (-0.2, 1.48),
            (0.36, 1.43),
            (0.74, 1.22),
            (1.08, 0.99),
            (1.25, 0.96),
            (1.5, 0.91),
            (1.8, 0.83),
            (2.05, 0.73),
        ),
        floor=(
            curve((-1.9, 0.76), (-1.2, 0.82), (0, 0.79), (1.25, 0.82), (1.8, 0.76)),
            curve((-1.9, 0.25), (-1.3, 0.19), (0, 0.165), (1.8, 0.165)),
        ),
        sill=(
            curve((-1.9, 0.83), (-1.2, 0.88), (0, 0.85), (1.25, 0.88), (1.8, 0.81)),
            curve((-1.9, 0.31), (-1.3, 0.24), (0, 0.21), (1.8, 0.22)),
        ),
        low=(
            curve((-1.9, 0.86), (-1.2, 0.915), (-0.3, 0.855), (0.4, 0.85), (1.25, 0.905), (1.8, 0.835)),
            curve((-1.9, 0.5), (-1.2, 0.44), (0, 0.4), (1.3, 0.42), (1.8, 0.4)),
        ),
        flank=(
            curve((-1.9, 0.86), (-1.2, 0.925), (-0.3, 0.885), (0.4, 0.88), (1.25, 0.91), (1.8, 0.83)),
            curve((-1.9, 0.74), (-1.2, 0.72), (0, 0.7), (1.3, 0.67), (1.8, 0.58)),
        ),
        shoulder=(
            curve((-1.9, 0.835), (-1.2, 0.885), (-0.3, 0.87), (0.4, 0.865), (1.25, 0.875), (1.8, 0.8)),
            curve((-1.9, 0.93), (-1.2, 0.93), (0, 0.9), (0.8, 0.88), (1.3, 0.855), (1.8, 0.74)),
        ),
        belt=(
            curve(
                (-1.9, 0.78),
                (-1.5, 0.81),
                (-0.4, 0.82),
                (0.6, 0.825),
                (1.0, 0.82),
                (1.3, 0.77),
                (1.8, 0.65),
            ),
            curve((-1.9, 0.98), (-1.2, 1.015), (0, 0.97), (0.9, 0.945), (1.3, 0.915), (1.8, 0.8)),
        ),
        rail=(
            curve(
                (-1.9, 0.68),
                (-1.74, 0.655),
                (-1.52, 0.62),
                (-1.2, 0.63),
                (-0.2, 0.645),
                (0.3, 0.645),
                (0.62, 0.7),
                (0.93, 0.76),
                (1.08, 0.7),
                (1.32, 0.56),
                (1.8, 0.42),
            ),
            curve(
                (-1.9, 0.99),
                (-1.74, 1.13),
                (-1.52, 1.32),
                (-1.2, 1.385),
                (-0.75, 1.42),
                (-0.2, 1.425),
                (0.3, 1.38),
                (0.62, 1.2),
                (0.93, 0.995),
                (1.08, 0.965),
                (1.32, 0.935),
                (1.8, 0.82),
            ),
        ),
        nose=(0.25, 2.3, (-0.07, 0.01, 0.045, 0.03)),
        tail=(-0.13, 3.0, (0.1, -0.01, -0.06, -0.03)),
        rows={8: 0.45, 2: 0.3},
        creases={cage.SHOULDER: curve((-2, 0.35), (0.6, 0.35), (1.1, 0.0))},
    )


def make():
    s = Skin(*cage.hull(hull()))
    arches = [(FRONT, R, ARCH), (REAR, R, ARCH)]
    s.move(flares(arches, 0.035, 0.075))
    p = Probe(s)

    windows = side(
        [
            (0.86, 0.985, 0.02),
            (0.6, 1.165, 0.3),
            (0.28, 1.345, 0.1),
            (-0.2, 1.385, 0.6),
            (-0.8, 1.378, 0.5),
            (-1.22, 1.33, 0.08),
            (-1.36, 1.05, 0.06),
        ]
    )
    window(s, windows)
    s.paint(
        both(side([(-0.44, 0.9), (-0.51, 0.9), (-0.58, 1.5), (-0.5, 1.5)], 0), outside(0.5)),
        RUBBER,
        (GLASS,),
    )
    window(s, TOP(pane(0.285, 0.08, 0.59, 0.91, 0.15, 0.715)))
    hatch = both(ends([(0, 1.03), (0.64, 1.05), (0.57, 1.325), (0, 1.345)], 0.06), behind(-1.45))
    window(s, hatch)
    s.paint(both(above(1.395), behind(0.33), ahead(-1.5)), (14, 14, 15), (PAINT,))

    s.gap(
        side(
            [(0.85, 0.24), (0.88, 0.6), (0.83, 1.02), (-0.44, 1.03), (-0.52, 0.6), (-0.42, 0.24)],
            0.06,
        )
    )
    s.gap(top([(0, 1.09), (0.72, 0.98), (0.66, 1.3), (0.5, 1.68), (0.3, 1.86), (0, 1.92)]))
    s.gap(SIDE([(1.35, 0.56), (2.6, 0.56), (2.6, 0), (1.35, 0)]), ahead(1.4))
    s.gap(SIDE([(-1.35, 0.6), (-3, 0.6), (-3, 0), (-1.35, 0)]), behind(-1.4))
    s.gap(ends([(0, 0.64), (0.64, 0.64), (0.7, 1.02), (0.62, 1.4), (0, 1.4)], 0.06), behind(-1.5))
    handle(s, -0.33, 0.87)

    # Face: round eyes, a smiling mouth.
    s.sink(
        both(ends([(0, 0.21), (0.5, 0.24), (0.6, 0.4), (0.5, 0.45), (0, 0.41)], 0.05), ahead(1.5)),
        (0, 0, -0.06),
        BLACK,
        GRILLE,
    )
    s.sink(
        both(ends([(0, 0.6), (0.3, 0.615), (0.27, 0.665), (0, 0.66)], 0.02), ahead(1.5)),
        (0, 0, -0.03),
        BLACK,
        GRILLE,
    )
    m = Model(four((0.8, 0.81), R, FRONT, REAR), R, 4.1)
    eye = facing_plane(p, 0.605, 0.68, (0.42, 0.3, 0.8), flush=True)
    s.paint(eye.circle(0, 0, 0.135), BLACK, (PAINT, BLACK))
    s.sink(eye.circle(0, 0, 0.122), -0.03 * eye.n, CHROME, BLACK)
    a, b = projector(p, eye, 0, 0, 0.062, 0.015)
    m.solid(a, "voor")
    m.solid(b)
    halo = both(eye.circle(0, 0, 0.114), lambda P: -eye.circle(0, 0, 0.09)(P))
    m.skin(lifted(s, halo, 0.016, on=(BLACK,)), "voor")
    fog = Solid()
    fog.put(disc_on(p, 0.68, 0.3, 0.038, rear=False, lift=0.004), WHITE)
    m.solid(fog)

    # Tail: upright lamps around the hatch, two pipes in the middle.
    lamp = facing_plane(p, 0.765, 0.8, (0.45, 0.1, -1), -1.8)
    shape = rounded([(-0.065, -0.12), (0.065, -0.12), (0.065, 0.12), (-0.065, 0.12)], 0.045)
    s.paint(lamp(shape), BLACK, (PAINT, BLACK))
    s.paint(grown(lamp(shape), -0.007), LENS, (BLACK,))
    m.skin(
        lifted(
            s,
            both(grown(lamp(shape), -0.014), lambda P: -lamp(shape)(P) - 0.034),
            0.004,
            on=(LENS,),
        ),
        "achter",
    )
    m.skin(lifted(s, lamp.circle(0, 0, 0.018), 0.004, on=(LENS,)), "achter")
    s.sink(
        both(ends([(0, 0.1), (0.55, 0.1), (0.47, 0.36), (0, 0.385)], 0.05), behind(-1.7)),
        (0, 0, 0.045),
        BLACK,
        RUBBER,
    )
    s.paint(both(side([(1.1, 0), (1.1, 0.25), (-1.05, 0.25), (-1.05, 0)], 0.01), outside(0.5)), RUBBER)

    wells(s, arches)
    s.close_below(0.4)
    m.skin(s)

    m.solid(mirror_pair((0.955, 1.02, 0.67), (14, 14, 15), 1.02, square=2.3))
    w = Solid()
    # The spoiler that lengthens the roof.
    rows = []
    for t in np.linspace(-1, 1, 9):
        x, k = 0.61 * t, t * t
        rows.append(
            [
                (x, 1.41 - 0.035 * k, -1.42),
                (x, 1.425 - 0.035 * k, -1.62 + 0.03 * k),
                (x, 1.415 - 0.035 * k, -1.83 + 0.07 * k),
                (x, 1.395 - 0.035 * k, -1.83 + 0.07 * k),
                (x, 1.35 - 0.035 * k, -1.5),
            ]
        )
    m.solid(Solid().put(loft(rows), PAINT, 35), "vleugel", half=False)
    w.put(splitter(p, 0.15, 0.74, 0.025), RUBBER)
    w.put(wiper(p, (0.45, 0.98), (-0.1, 0.8)), BLACK)
    w.put(wiper(p, (-0.12, 1.03), (-0.58, 0.8)), BLACK)
    w.put(ring_on(p, -1.45, 0.83, 0.065), BLACK)
    w.put(lettering(p, "ROCKET", 0, 0.9, 0.04, squeeze=1.2), CHROME)
    m.solid(w, half=False)
    m.solid(exhaust((-2.05, 0.062, 0.28, 0.05)), "uitlaat")
    m.solid(emblem(p, "P", 0.765, r=0.045), half=False)

    m.solid(wheels.tyre(R, 0.235, 0.25), "band", half=False)
    m.solid(
        wheels.rim(
            0.25,
            0.235,
            wheels.star(8, 0.25, 0.042, wheels.WHITE, bend=0.25, depth=0.03),
            wheels.WHITE,
            wheels.WHITE,
            dish=0.02,
        ),
        "velg",
        half=False,
    )
    m.record["bandTex"] = wheels.picture("road")
    return m
