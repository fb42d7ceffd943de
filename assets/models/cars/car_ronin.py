"""Ronin GT-X: a square-shouldered Japanese coupe with bolted-on arches and a wing on swan necks."""

from types import SimpleNamespace

import cage
import wheels
from body import *
from model import Model, four

R = 0.375
FRONT, REAR = 1.38, -1.32
ARCH = R + 0.03


def hull():
    return SimpleNamespace(
        stations=[
            -2.16,
            -1.96,
            (-1.62, -0.06),
            (-1.32, -0.06),
            (-0.98, -0.05),
            -0.5,
            (0.05, 0.05),
            (0.44, 0.08),
            (0.8, 0.1),
            (0.98, 0.1),
            1.4,
            1.8,
            2.1,
        ],
        top=curve(
            (-2.35, 0.985),
            (-2.1, 1.0),
            (-1.68, 1.0),
            (-1.03, 1.265),
            (-0.5, 1.315),
            (0.1, 1.285),
            (0.9, 0.935),
            (1.1, 0.915),
            (1.5, 0.875),
            (1.9, 0.82),
            (2.1, 0.77),
            (2.34, 0.7),
        ),
        floor=(
            curve((-2.1, 0.78), (-1.3, 0.84), (0, 0.82), (1.38, 0.84), (2.1, 0.8)),
            curve((-2.1, 0.25), (-1.5, 0.18), (0, 0.145), (1.5, 0.145), (2.1, 0.15)),
        ),
        sill=(
            curve((-2.1, 0.86), (-1.3, 0.9), (0, 0.895), (1.38, 0.9), (2.1, 0.87)),
            curve((-2.1, 0.31), (-1.5, 0.22), (0, 0.185), (1.5, 0.19), (2.1, 0.2)),
        ),
        low=(
            curve((-2.1, 0.89), (-1.3, 0.925), (0, 0.905), (1.38, 0.92), (2.1, 0.885)),
            curve((-2.1, 0.5), (-1.3, 0.42), (0, 0.38), (1.4, 0.4), (2.1, 0.38)),
        ),
        flank=(
            curve((-2.1, 0.895), (-1.3, 0.935), (0, 0.92), (1.38, 0.93), (2.1, 0.885)),
            curve((-2.1, 0.74), (-1.3, 0.7), (0, 0.66), (1.4, 0.64), (2.1, 0.57)),
        ),
        shoulder=(
            curve((-2.1, 0.875), (-1.3, 0.92), (0, 0.91), (1.38, 0.91), (2.1, 0.865)),
            curve((-2.1, 0.925), (-1.3, 0.9), (0, 0.855), (0.8, 0.84), (1.38, 0.815), (2.1, 0.7)),
        ),
        belt=(
            curve((-2.1, 0.8), (-1.6, 0.84), (-0.4, 0.86), (0.8, 0.87), (1.38, 0.83), (2.1, 0.74)),
            curve(
                (-2.1, 0.985),
                (-1.3, 0.98),
                (-0.4, 0.945),
                (0.4, 0.915),
                (0.8, 0.9),
                (1.38, 0.865),
                (2.1, 0.745),
            ),
        ),
        rail=(
            curve(
                (-2.1, 0.6),
                (-1.62, 0.66),
                (-1.32, 0.665),
                (-0.98, 0.635),
                (0.05, 0.63),
                (0.44, 0.705),
                (0.8, 0.785),
                (0.98, 0.74),
                (1.4, 0.62),
                (2.1, 0.5),
            ),
            curve(
                (-2.1, 0.995),
                (-1.62, 1.01),
                (-1.32, 1.115),
                (-0.98, 1.225),
                (-0.5, 1.27),
                (0.05, 1.24),
                (0.44, 1.09),
                (0.8, 0.935),
                (0.98, 0.91),
                (1.4, 0.88),
                (2.1, 0.76),
            ),
        ),
        nose=(0.24, 3.4, (-0.07, 0.015, 0.03, 0.02)),
        tail=(-0.16, 3.6, (0.12, 0.02, -0.03, -0.02)),
        rows={8: 0.6, 0: (0.6, 4), -1: (0.45, 4), 6: 0.3},
        creases={
            cage.SHOULDER: curve((-2.2, 0.5), (1.6, 0.5), (2.2, 0.45)),
            cage.RAIL: curve((-1.7, 0), (-1.3, 0.35), (0.6, 0.35), (1.0, 0)),
        },
    )


def make():
    s = Skin(*cage.hull(hull()))
    arches = [(FRONT, R, ARCH), (REAR, R, ARCH)]
    edge_line(s, curve((-2.4, 0.8), (0, 0.73), (2.4, 0.64)), 0.012, -2.1, 2.1)
    p0 = Probe(s)

    window(
        s,
        side(
            [
                (0.68, 0.935, 0.02),
                (0.38, 1.075, 0.3),
                (0.03, 1.21, 0.12),
                (-0.5, 1.238, 0.5),
                (-0.92, 1.195, 0.1),
                (-1.14, 1.0, 0.05),
            ]
        ),
    )
    s.paint(
        both(side([(-0.53, 0.8), (-0.58, 0.8), (-0.66, 1.4), (-0.6, 1.4)], 0), outside(0.5)),
        RUBBER,
        (GLASS,),
    )
    window(s, TOP(pane(0.035, 0.055, 0.575, 0.78, 0.1, 0.73)))
    window(s, TOP(pane(-1.6, -0.05, 0.6, -1.05, -0.045, 0.58)))

    s.gap(
        side(
            [(0.7, 0.22), (0.72, 0.6), (0.66, 0.95), (-0.55, 0.98), (-0.62, 0.6), (-0.56, 0.22)],
            0.04,
        )
    )
    s.gap(top([(0, 0.94), (0.77, 0.84), (0.74, 1.4), (0.66, 2.1), (0.4, 2.19), (0, 2.22)], 0.03))
    s.gap(SIDE([(1.5, 0.585), (2.6, 0.585), (2.6, 0), (1.5, 0)]), ahead(1.6))
    s.gap(SIDE([(-1.5, 0.6), (-3, 0.6), (-3, 0), (-1.5, 0)]), behind(-1.6))
    s.gap(ends([(0, 0.64), (0.7, 0.64), (0.72, 1.3), (0, 1.3)], 0.05), behind(-1.82))
    handle(s, -0.42, 0.80)

    # Bonnet: a scoop's mouth and two slots.
    s.sink(
        both(top([(0.28, 1.25), (0.5, 1.22), (0.46, 1.62), (0.32, 1.65)], 0.03), above(0.6)),
        (0, -0.03, -0.03),
        BLACK,
        GRILLE,
    )

    # Nose: lamps and grille in one dark band, the cooler below.
    band = both(ends([(0, 0.61), (0.85, 0.6), (0.82, 0.7), (0, 0.715)], 0.02), ahead(1.85))
    s.sink(band, (0, 0, -0.03), BLACK, BLACK)
    s.sink(
        both(ends([(0, 0.2), (0.58, 0.2), (0.52, 0.48), (0, 0.5)], 0.03), ahead(1.8)),
        (0, 0, -0.08),
        BLACK,
        GRILLE,
    )
    s.sink(
        both(ends([(0.64, 0.24), (0.8, 0.26), (0.81, 0.46), (0.65, 0.47)], 0.03), ahead(1.6)),
        (0, 0, -0.05),
        BLACK,
        BLACK,
    )
    m = Model(four((0.9, 0.91), R, FRONT, REAR), R, 4.7)
    lamps, inner = Solid(), Solid()
    for x in (0.48, 0.6, 0.72):
        z = p0.front(x, 0.655)
        at = frame((x, 0.655, z - 0.022), (1, 0, -0.25), (0, 1, 0))
        lamps.put(
            slab(
                rounded([(-0.05, -0.032), (0.05, -0.032), (0.05, 0.032), (-0.05, 0.032)], 0.01, 2),
                0.012,
                at,
                0.005,
            )
        )
    m.solid(lamps, "voor")
    for y in (0.25, 0.3, 0.35, 0.4, 0.45):
        inner.put(
            box((0, y, p0.front(0, y) - 0.055), (0.94 - 0.1 * (y - 0.2) / 0.3, 0.02, 0.03), 0.004),
            STEEL,
        )

    # Tail: one hollow frame of light.
    z_tail = -1.8
    plate = both(ends([(0, 0.7), (0.85, 0.7), (0.83, 0.86), (0, 0.86)], 0.03), behind(z_tail))
    s.paint(plate, BLACK, (PAINT,))
    s.paint(grown(plate, -0.008), LENS, (BLACK,))
    f = ends([(0.3, 0.725), (0.815, 0.725), (0.8, 0.838), (0.3, 0.838)], 0.03)
    m.skin(lifted(s, both(f, lambda P: -f(P) - 0.022, behind(z_tail)), 0.005, on=(LENS,)), "achter")
    s.sink(
        both(ends([(0, 0.1), (0.72, 0.1), (0.66, 0.34), (0.32, 0.4), (0, 0.4)], 0.03), behind(-1.9)),
        (0, 0, 0.06),
        BLACK,
        RUBBER,
    )
    s.paint(both(side([(1.1, 0), (1.1, 0.225), (-1.05, 0.225), (-1.05, 0)], 0.01), outside(0.5)), RUBBER)

    screws = box_flares(s, arches, 0.085, 0.06)
    Probe(s)
    wells(s, arches)
    s.close_below(0.4)
    m.skin(s)
    m.solid(screws)

    m.solid(mirror_pair((0.985, 0.985, 0.5), square=4))
    w = Solid()
    w.put(splitter(p0, 0.13, 0.84, 0.07), CARBON)
    w.put(wiper(p0, (0.5, 0.84), (-0.08, 0.66)), BLACK)
    w.put(wiper(p0, (-0.08, 0.87), (-0.6, 0.66)), BLACK)
    w.put(ring_on(p0, -1.72, 0.86, 0.07), BLACK)
    w.put(lettering(p0, "RONIN", 0, 0.78, 0.05, squeeze=1.5), CHROME)
    m.solid(w, half=False)
    m.solid(inner, half=False)
    m.solid(emblem(p0, "R", 0.75, r=0.035), half=False)
    m.solid(
        Solid().put(wing(0.889, -2.2, 1.42, 0.32, thick=0.13, camber=0.09, tilt=9, taper=0.0), CARBON, 50),
        "vleugel",
        half=False,
    )
    parts = Solid()
    neck = [(-1.98, 0.99), (-2.02, 1.25), (-2.12, 1.47), (-2.2, 1.48)]
    parts.put(
        slab(stroke(neck, [0.13, 0.08, 0.06, 0.05]), 0.014, frame((0.5, 0, 0), (0, 0, 1), (0, 1, 0))),
        BLACK,
    )
    parts.put(
        slab(
            rounded([(-2.4, 1.34), (-2.02, 1.34), (-2.0, 1.5), (-2.38, 1.52)], 0.03, 3),
            0.012,
            frame((0.9, 0, 0), (0, 0, 1), (0, 1, 0)),
        ),
        PAINT,
    )
    m.solid(parts, "vleugel")
    m.solid(exhaust((-2.34, 0.42, 0.25, 0.042), (-2.34, 0.53, 0.25, 0.042)), "uitlaat")
    parts = Solid()
    for x in (0.16, 0.3, 0.0001):
        parts.put(
            slab(
                [(-2.3, 0.21), (-1.95, 0.18), (-1.95, 0.33), (-2.26, 0.33)],
                0.01,
                frame((x, 0, 0), (0, 0, 1), (0, 1, 0)),
            ),
            BLACK,
        )
    m.solid(parts)

    m.solid(wheels.tyre(R, 0.285, 0.27), "band", half=False)
    m.solid(
        wheels.rim(
            0.27,
            0.285,
            wheels.star(6, 0.27, 0.05, wheels.BRONZE, depth=0.045),
            wheels.BRONZE,
            wheels.BRONZE,
            dish=0.05,
        ),
        "velg",
        half=False,
    )
    m.record["bandTex"] = wheels.picture("road")
    return m
