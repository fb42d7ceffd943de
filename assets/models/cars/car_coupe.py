"""Mervald GT: the game's own grand tourer in racing trim. Long bonnet, cabin far back, wide hips."""

from types import SimpleNamespace

import cage
import wheels
from body import *
from model import Model, four

R = 0.38
FRONT, REAR = 1.38, -1.38
ARCH = R + 0.028


def hull():
    return SimpleNamespace(
        stations=[
            -2.1,
            (-1.94, -0.05),
            (-1.7, -0.1),
            (-1.38, -0.1),
            (-0.95, -0.09),
            -0.55,
            (-0.12, 0.09),
            (0.24, 0.14),
            (0.6, 0.19),
            (0.8, 0.16),
            1.1,
            1.42,
            1.74,
            2.0,
        ],
        top=curve(
            (-2.34, 0.93),
            (-2.1, 0.935),
            (-1.8, 0.965),
            (-1.05, 1.155),
            (-0.55, 1.22),
            (-0.03, 1.19),
            (0.79, 0.875),
            (1.0, 0.845),
            (1.4, 0.79),
            (1.8, 0.705),
            (2.1, 0.605),
            (2.33, 0.5),
        ),
        floor=(
            curve((-2.1, 0.82), (-1.38, 0.88), (0, 0.82), (1.38, 0.88), (2.0, 0.8)),
            curve((-2.1, 0.25), (-1.5, 0.18), (0, 0.135), (2.0, 0.135)),
        ),
        sill=(
            curve((-2.1, 0.89), (-1.38, 0.955), (0, 0.905), (1.38, 0.945), (2.0, 0.87)),
            curve((-2.1, 0.31), (-1.5, 0.22), (0, 0.175), (2.0, 0.185)),
        ),
        low=(
            curve((-2.1, 0.91), (-1.38, 0.99), (-0.4, 0.895), (0.5, 0.88), (1.38, 0.97), (2.0, 0.885)),
            curve((-2.1, 0.48), (-1.38, 0.42), (0, 0.35), (1.4, 0.4), (2.0, 0.34)),
        ),
        flank=(
            curve(
                (-2.1, 0.905),
                (-1.38, 1.01),
                (-0.4, 0.925),
                (0.5, 0.905),
                (1.38, 0.975),
                (2.0, 0.87),
            ),
            curve((-2.1, 0.68), (-1.38, 0.69), (0, 0.62), (1.4, 0.61), (2.0, 0.46)),
        ),
        shoulder=(
            curve((-2.1, 0.875), (-1.38, 0.96), (-0.4, 0.905), (0.5, 0.89), (1.38, 0.915), (2.0, 0.82)),
            curve((-2.1, 0.85), (-1.38, 0.88), (-0.4, 0.805), (0.6, 0.77), (1.38, 0.79), (2.0, 0.565)),
        ),
        belt=(
            curve((-2.1, 0.79), (-1.5, 0.8), (-0.5, 0.82), (0.6, 0.83), (1.38, 0.75), (2.0, 0.64)),
            curve(
                (-2.1, 0.915),
                (-1.38, 0.95),
                (-0.5, 0.885),
                (0.3, 0.85),
                (0.7, 0.84),
                (1.38, 0.855),
                (2.0, 0.6),
            ),
        ),
        rail=(
            curve(
                (-2.1, 0.5),
                (-1.7, 0.52),
                (-1.38, 0.54),
                (-0.95, 0.55),
                (-0.12, 0.57),
                (0.24, 0.645),
                (0.6, 0.735),
                (0.8, 0.67),
                (1.1, 0.56),
                (1.42, 0.5),
                (2.0, 0.4),
            ),
            curve(
                (-2.1, 0.93),
                (-1.7, 0.975),
                (-1.38, 1.035),
                (-0.95, 1.13),
                (-0.55, 1.17),
                (-0.12, 1.14),
                (0.24, 1.01),
                (0.6, 0.87),
                (0.8, 0.845),
                (1.1, 0.83),
                (1.42, 0.805),
                (2.0, 0.585),
            ),
        ),
        nose=(0.33, 2.2, (-0.05, 0.01, 0.04, 0.025)),
        tail=(-0.2, 3.0, (0.15, 0.03, -0.04, -0.02)),
        rows={8: 0.45, 0: (0.55, 4)},
        creases={cage.SHOULDER: curve((-2.2, 0.45), (-1.3, 0.35), (0.5, 0.3), (1.0, 0))},
    )


def make():
    s = Skin(*cage.hull(hull()))
    arches = [(FRONT, R, ARCH), (REAR, R, ARCH)]
    s.move(flares(arches, 0.02, 0.07))
    edge_line(s, curve((-1.2, 0.72), (0, 0.64), (1.2, 0.56)), 0.012, -0.95, 0.95, 0.15, 0.07)
    p = Probe(s)

    window(
        s,
        side(
            [
                (0.5, 0.87, 0.02),
                (0.2, 1.0, 0.3),
                (-0.14, 1.11, 0.15),
                (-0.55, 1.138, 0.4),
                (-0.95, 1.09, 0.15),
                (-1.3, 0.975, 0.02),
                (-0.9, 0.925, 0.2),
            ]
        ),
    )
    s.paint(
        both(SIDE([(-0.66, 0.8), (-0.7, 0.8), (-0.78, 1.3), (-0.74, 1.3)]), outside(0.5)),
        RUBBER,
        (GLASS,),
    )
    window(s, TOP(pane(-0.14, 0.09, 0.515, 0.58, 0.19, 0.68)))
    window(s, TOP(pane(-1.66, -0.09, 0.48, -1.02, -0.09, 0.5)))

    s.gap(
        side(
            [(0.56, 0.2), (0.6, 0.55), (0.52, 0.87), (-0.68, 0.94), (-0.78, 0.6), (-0.62, 0.2)],
            0.07,
        )
    )
    s.gap(top([(0, 0.8), (0.66, 0.66), (0.6, 1.1), (0.53, 1.7), (0.35, 2.08), (0, 2.17)], 0.06))
    s.gap(SIDE([(1.5, 0.55), (2.6, 0.5), (2.6, 0), (1.5, 0)]), ahead(1.6), outside(0.55))
    s.gap(SIDE([(-1.5, 0.58), (-3, 0.58), (-3, 0), (-1.5, 0)]), behind(-1.6))
    s.gap(ends([(0, 0.6), (0.66, 0.6), (0.7, 1.2), (0, 1.2)], 0.07), behind(-1.85))
    handle(s, -0.56, 0.765)

    # Heat leaves through the bonnet, over the wheels and behind them.
    s.sink(
        both(top([(0.12, 1.3), (0.42, 1.2), (0.44, 1.4), (0.14, 1.52)], 0.03), above(0.5)),
        (0, -0.045, -0.03),
        BLACK,
        BLACK,
    )
    for k in range(4):
        z = 1.24 + 0.085 * k
        s.sink(
            both(
                top([(0.74, z), (0.87, z - 0.01), (0.87, z + 0.035), (0.74, z + 0.045)], 0.01),
                above(0.6),
            ),
            (0, -0.03, -0.01),
            BLACK,
            BLACK,
        )
    for k in range(3):
        z = 0.9 - 0.085 * k
        s.sink(
            both(
                side([(z, 0.42), (z - 0.045, 0.42), (z - 0.075, 0.62), (z - 0.03, 0.63)], 0.015),
                outside(0.5),
            ),
            (-0.035, 0, 0.01),
            BLACK,
            BLACK,
        )

    # Nose.
    s.sink(
        both(ends([(0, 0.17), (0.56, 0.17), (0.46, 0.37), (0, 0.405)], 0.04), ahead(1.8)),
        (0, 0, -0.08),
        BLACK,
        GRILLE,
    )
    s.sink(
        both(ends([(0.64, 0.18), (0.82, 0.21), (0.83, 0.38), (0.69, 0.36)], 0.03), ahead(1.6)),
        (0, 0, -0.06),
        BLACK,
        BLACK,
    )
    m = Model(four((0.85, 0.87), R, FRONT, REAR), R, 4.68)
    lamp = facing_plane(p, 0.655, 0.565, (0.38, 0.68, 0.78), 1.9)
    shape = rounded(
        [(-0.19, -0.075), (0.02, -0.06), (0.2, 0.05), (0.19, 0.11), (0.06, 0.065), (-0.13, -0.01)],
        0.02,
    )
    s.sink(lamp(shape), -0.03 * lamp.n, BLACK, BLACK)
    line = [(-0.165, -0.061), (0.01, -0.044), (0.165, 0.05), (0.174, 0.09)]
    m.solid(Solid().put(ribbon(p, lamp, line, [0.014, 0.016, 0.018, 0.012], 0.014)), "voor")
    for u, v, r in ((-0.07, -0.012, 0.028), (0.01, 0.01, 0.03), (0.095, 0.05, 0.03)):
        eye, seat = projector(p, lamp, u, v, r, 0.018, 10)
        m.solid(eye, "voor")

    # Tail: two long lights in a dark band with the maker's wings between them.
    band = both(ends([(0, 0.68), (0.84, 0.67), (0.85, 0.8), (0, 0.805)], 0.035), behind(-1.8))
    s.paint(band, BLACK, (PAINT,))
    s.paint(grown(band, -0.008), LENS, (BLACK,))
    f = ends([(0.2, 0.745), (0.83, 0.74), (0.83, 0.775), (0.2, 0.77)], 0.01)
    g = ends([(0.52, 0.698), (0.82, 0.692), (0.825, 0.722), (0.5, 0.726)], 0.01)
    for light in (f, g):
        m.skin(lifted(s, both(light, behind(-1.8)), 0.006, on=(LENS,)), "achter")
    s.sink(
        both(ends([(0, 0.1), (0.8, 0.1), (0.72, 0.33), (0.4, 0.385), (0, 0.385)], 0.04), behind(-1.8)),
        (0, 0, 0.07),
        CARBON,
        CARBON,
    )
    s.paint(both(side([(1.15, 0), (1.15, 0.215), (-1.1, 0.235), (-1.1, 0)], 0.01), outside(0.5)), CARBON)

    wells(s, arches)
    s.close_below(0.4)
    m.skin(s)

    m.solid(mirror_pair((0.975, 0.935, 0.36), PAINT, 0.95, square=3))
    w = Solid()
    w.put(splitter(p, 0.115, 0.85, 0.055), CARBON)
    w.put(wiper(p, (0.42, 0.7), (-0.12, 0.46)), BLACK)
    w.put(wiper(p, (-0.12, 0.75), (-0.6, 0.46)), BLACK)
    w.put(ring_on(p, -1.72, 0.8, 0.06), BLACK)
    w.put(lettering(p, "MERVALD", 0.36, 0.63, 0.026, squeeze=1.3), CHROME)
    w.put(lettering(p, "GT", -0.42, 0.63, 0.032, squeeze=1.3), CHROME)
    w.put(wings_badge(p, 0.53), CHROME)
    w.put(wings_badge(p, 0.735, rear=True), CHROME)
    m.solid(w, half=False)
    m.solid(
        Solid().put(wing(0.859, -2.2, 1.25, 0.31, thick=0.13, camber=0.09, tilt=8, taper=0.0), CARBON, 50),
        "vleugel",
        half=False,
    )
    parts = Solid()
    neck = [(-1.95, 0.935), (-1.99, 1.12), (-2.1, 1.3), (-2.2, 1.31)]
    parts.put(
        slab(stroke(neck, [0.13, 0.08, 0.06, 0.05]), 0.014, frame((0.46, 0, 0), (0, 0, 1), (0, 1, 0))),
        BLACK,
    )
    parts.put(
        slab(
            rounded([(-2.39, 1.15), (-2.03, 1.17), (-2.01, 1.32), (-2.37, 1.35)], 0.03, 3),
            0.012,
            frame((0.87, 0, 0), (0, 0, 1), (0, 1, 0)),
        ),
        PAINT,
    )
    m.solid(parts, "vleugel")
    m.solid(exhaust((-2.35, 0.36, 0.3, 0.05)), "uitlaat")
    parts = Solid()
    for x in (0.14, 0.52, 0.68):
        parts.put(
            slab(
                [(-2.3, 0.2), (-1.95, 0.17), (-1.95, 0.32), (-2.24, 0.32)],
                0.01,
                frame((x, 0, 0), (0, 0, 1), (0, 1, 0)),
            ),
            CARBON,
        )
    m.solid(parts)

    m.solid(wheels.tyre(R, 0.285, 0.28), "band", half=False)
    m.solid(
        wheels.rim(
            0.28,
            0.285,
            wheels.star(7, 0.28, 0.034, wheels.GUNMETAL, twin=0.13, depth=0.035),
            wheels.GUNMETAL,
            wheels.SILVER,
            dish=0.035,
        ),
        "velg",
        half=False,
    )
    m.record["bandTex"] = wheels.picture("road")
    return m
