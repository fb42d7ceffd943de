"""Canyon X4: an honest pickup on tall springs, with a roll bar over its bed and dark plastic arches."""

from types import SimpleNamespace

import cage
import wheels
from body import *
from model import Model, four

R = 0.47
FRONT, REAR = 1.35, -1.35
ARCH = R + 0.055
HUB = R


def hull():
    return SimpleNamespace(
        stations=[
            -2.2,
            -1.9,
            -1.35,
            -0.85,
            -0.6,
            -0.5,
            (-0.36, -0.01),
            0.0,
            (0.3, 0.05),
            (0.62, 0.07),
            (0.92, 0.09),
            (1.07, 0.08),
            1.4,
            1.85,
            2.12,
        ],
        top=curve(
            (-2.3, 1.235),
            (-0.62, 1.235),
            (-0.5, 1.27),
            (-0.38, 1.8),
            (-0.2, 1.865),
            (0.05, 1.885),
            (0.35, 1.85),
            (0.69, 1.6),
            (1.0, 1.31),
            (1.15, 1.285),
            (1.5, 1.26),
            (1.9, 1.215),
            (2.28, 1.12),
        ),
        floor=(
            curve((-2.2, 0.82), (2.1, 0.82)),
            curve((-2.2, 0.56), (-1.2, 0.5), (1.2, 0.48), (2.1, 0.52)),
        ),
        sill=(
            curve((-2.2, 0.9), (0, 0.905), (2.1, 0.88)),
            curve((-2.2, 0.61), (-1.2, 0.55), (1.2, 0.53), (2.1, 0.58)),
        ),
        low=(
            curve((-2.2, 0.935), (0, 0.935), (2.1, 0.915)),
            curve((-2.2, 0.76), (0, 0.72), (2.1, 0.74)),
        ),
        flank=(
            curve((-2.2, 0.94), (0, 0.945), (2.1, 0.92)),
            curve((-2.2, 0.95), (0, 0.93), (2.1, 0.9)),
        ),
        shoulder=(
            curve((-2.2, 0.93), (0, 0.93), (1.0, 0.93), (2.1, 0.9)),
            curve((-2.2, 1.19), (0, 1.17), (1.2, 1.155), (2.1, 1.05)),
        ),
        belt=(
            curve((-2.2, 0.9), (-0.6, 0.9), (0.9, 0.885), (1.4, 0.86), (2.1, 0.78)),
            curve((-2.2, 1.24), (-0.6, 1.24), (0, 1.22), (1.0, 1.215), (1.4, 1.215), (2.1, 1.105)),
        ),
        rail=(
            curve(
                (-2.2, 0.78),
                (-0.6, 0.8),
                (-0.5, 0.79),
                (-0.36, 0.73),
                (0, 0.705),
                (0.3, 0.7),
                (0.62, 0.755),
                (0.92, 0.815),
                (1.07, 0.78),
                (1.4, 0.66),
                (2.1, 0.55),
            ),
            curve(
                (-2.2, 1.237),
                (-0.6, 1.237),
                (-0.5, 1.26),
                (-0.36, 1.76),
                (-0.2, 1.815),
                (0, 1.83),
                (0.3, 1.8),
                (0.62, 1.56),
                (0.92, 1.265),
                (1.07, 1.25),
                (1.4, 1.25),
                (2.1, 1.115),
            ),
        ),
        nose=(0.14, 4.0, (-0.04, 0.0, 0.01, 0.015)),
        tail=(-0.1, 5.0, (0.03, 0.0, 0.0, 0.0)),
        rows={10: 0.6, 5: 0.75, 6: 0.45, 8: 0.3, 0: (0.7, 4), -1: (0.5, 4)},
        creases={
            cage.SHOULDER: curve((-2.2, 0.55), (2.2, 0.5)),
            cage.BELT: curve((-2.2, 0.7), (-0.6, 0.6), (0.9, 0.5), (1.2, 0)),
            cage.RAIL: curve((-0.6, 0), (-0.4, 0.45), (0.6, 0.45), (1.0, 0)),
        },
    )


def make():
    s = Skin(*cage.hull(hull()))
    arches = [(FRONT, HUB, ARCH), (REAR, HUB, ARCH)]
    edge_line(s, curve((-2.4, 1.06), (2.4, 1.02)), 0.012, -2.35, 2.2)
    p = Probe(s)

    window(
        s,
        side(
            [
                (0.82, 1.25, 0.03),
                (0.56, 1.52, 0.2),
                (0.3, 1.745, 0.06),
                (0, 1.775, 0.5),
                (-0.24, 1.765, 0.06),
                (-0.33, 1.25, 0.04),
            ]
        ),
    )
    window(s, TOP(pane(0.285, 0.055, 0.635, 0.9, 0.09, 0.755)))
    window(
        s,
        both(
            ends([(0, 1.36), (0.62, 1.36), (0.6, 1.71), (0, 1.73)], 0.05),
            behind(-0.3),
            ahead(-0.55),
        ),
    )

    s.gap(side([(0.84, 0.56), (0.87, 1.24), (-0.35, 1.26), (-0.37, 0.56)], 0.05))
    s.gap(SIDE([(-0.565, 0), (-0.565, 3), (-3, 3), (-3, 0)]), outside(0.5), width=0.012)
    s.gap(top([(0, 1.02), (0.8, 0.94), (0.78, 1.5), (0.72, 2.0), (0.5, 2.13), (0, 2.16)], 0.05))
    s.gap(ends([(0, 0.68), (0.76, 0.68), (0.78, 1.21), (0, 1.21)], 0.03), behind(-2.0))
    handle(s, -0.22, 1.13, 0.17, 0.034)

    # The bed.
    s.sink(
        both(top([(0, -0.66), (0.8, -0.66), (0.8, -2.2), (0, -2.2)], 0.03), above(1.0)),
        lambda P, N: np.c_[P[:, 0], np.full(len(P), 1.0), P[:, 2]],
        (14, 14, 15),
        (14, 14, 15),
    )

    # Dark bumpers, arches and sills.
    plastic = RUBBER
    s.paint(both(SIDE([(1.5, 0.86), (3, 0.86), (3, 0), (1.5, 0)]), ahead(1.7)), plastic)
    s.paint(both(SIDE([(-1.5, 0.72), (-3, 0.72), (-3, 0), (-1.5, 0)]), behind(-1.7)), plastic)
    s.paint(both(side([(1.2, 0), (1.2, 0.6), (-1.2, 0.6), (-1.2, 0)], 0.01), outside(0.5)), plastic)

    # Face: a deep dark frame with square lamps and the name between them.
    m = Model(four((0.86, 0.86), R, FRONT, REAR), R, 4.75)
    face = both(ends([(0, 0.88), (0.87, 0.88), (0.86, 1.06), (0, 1.08)], 0.03), ahead(1.7))
    s.sink(face, (0, 0, -0.045), BLACK, GRILLE)
    lamps, dark, w = Solid(), Solid(), Solid()
    z0 = p.front(0.5, 0.97) - 0.035
    at = frame((0.69, 0.97, z0 - 0.02), (1, 0, -0.12), (0, 1, 0))
    dark.put(
        slab(
            rounded([(-0.13, -0.085), (0.13, -0.085), (0.13, 0.085), (-0.13, 0.085)], 0.02, 2),
            0.03,
            at,
        ),
        BLACK,
    )
    frame_of = lambda k, r: rounded(
        [
            (-0.12 * k, -0.078 * k),
            (0.12 * k, -0.078 * k),
            (0.12 * k, 0.078 * k),
            (-0.12 * k, 0.078 * k),
        ],
        r,
        3,
    )
    a, b = frame_of(1, 0.03), frame_of(0.8, 0.022)
    ring = lambda o, h: at(np.c_[o, np.full(len(o), h)])
    lamps.put(away(loft([ring(a, 0.03), ring(a, 0.042), ring(b, 0.042)], caps=(False, False)), (0, 0, 1)))
    for u in (-0.045, 0.045):
        lamps.put(
            slab(
                rounded(
                    [(u - 0.033, -0.04), (u + 0.033, -0.04), (u + 0.033, 0.04), (u - 0.033, 0.04)],
                    0.01,
                    2,
                ),
                0.04,
                at,
                0.008,
            )
        )
    m.solid(lamps, "voor")
    m.solid(dark)
    title = letters(
        "CANYON",
        0.085,
        frame((0, 0.975, p.front(0, 0.975) - 0.012), (1, 0, 0), (0, 1, 0)),
        squeeze=1.25,
    )
    w.put(title, WHITE)

    # Upright lights at the corners of the bed.
    tail = Solid()
    for y, h, c in ((1.1, 0.075, None), (0.965, 0.05, None)):
        z = p.rear(0.85, y)
        at = frame((0.85, y, z + 0.004), (-1, 0, 0), (0, 1, 0))
        tail.put(
            slab(
                rounded([(-0.055, -h), (0.055, -h), (0.055, h), (-0.055, h)], 0.012, 2),
                0.016,
                at,
                0.004,
            )
        )
    m.solid(tail, "achter")
    w.put(lettering(p, "CANYON", 0, 1.05, 0.09, squeeze=1.3), (14, 14, 15))

    flare = 0.075
    screws = box_flares(s, arches, 0.085, flare, plastic, 0.5, 5)
    for z, y, r in arches:
        s.paint(both(circle(z, y, r + 0.086), outside(0.9)), plastic)
    wells(s, arches, 0.03, plastic, 0.5)
    s.close_below(0.7)
    m.skin(s)
    m.solid(screws)

    m.solid(mirror_pair((1.03, 1.33, 0.68), plastic, 1.25, square=4))
    # Steel at the front: skid plate, hooks, winch bar.
    w.put(
        loft([[(x, 0.63, 2.3), (x, 0.44, 2.08), (x, 0.42, 2.08), (x, 0.61, 2.32)] for x in (-0.5, 0.5)]),
        (120, 122, 128),
    )
    w.put(box((0, 0.77, 2.3), (0.75, 0.1, 0.07), 0.01), BLACK)
    w.put(
        tube(
            [
                (-0.46, 0.6, 2.28),
                (-0.46, 0.82, 2.38),
                (-0.38, 0.87, 2.39),
                (0.38, 0.87, 2.39),
                (0.46, 0.82, 2.38),
                (0.46, 0.6, 2.28),
            ],
            0.026,
            8,
        ),
        BLACK,
        60,
    )
    w.put(wiper(p, (0.5, 0.96), (-0.06, 0.74)), BLACK)
    w.put(wiper(p, (-0.06, 0.98), (-0.6, 0.74)), BLACK)
    # Roll bar with four lamps, and the spare in the bed.
    w.put(
        tube(
            [
                (-0.78, 1.05, -0.78),
                (-0.76, 1.8, -0.74),
                (-0.64, 1.94, -0.74),
                (0.64, 1.94, -0.74),
                (0.76, 1.8, -0.74),
                (0.78, 1.05, -0.78),
            ],
            0.036,
            8,
        ),
        BLACK,
        60,
    )
    w.put(
        lathe_y(
            [
                (0.0, 0.2),
                (0.02, 0.38),
                (0.08, 0.44),
                (0.18, 0.44),
                (0.24, 0.38),
                (0.25, 0.24),
                (0.18, 0.22),
                (0.18, 0.0),
            ],
            (0, 1.0, -1.42),
        ),
        RUBBER,
        50,
    )
    m.solid(w, half=False)
    m.solid(emblem(p, "C", 1.18, r=0.04), half=False)
    parts, light = Solid(), Solid()
    parts.put(tube([(0.73, 1.7, -0.76), (0.73, 1.26, -1.5)], 0.03, 7), BLACK, 60)
    parts.put(
        tube([(0.94, 0.5, 0.72), (0.98, 0.47, 0.6), (0.98, 0.47, -0.6), (0.94, 0.5, -0.72)], 0.032, 7),
        BLACK,
        60,
    )
    parts.put(box((0.32, 0.66, 2.33), (0.045, 0.1, 0.07), 0.01), RED)
    for x in (0.16, 0.46):
        at = frame((x, 1.935, -0.69), (1, 0, 0), (0, 1, 0.08))
        parts.put(turn_in(at, [(-0.05, 0.04), (-0.03, 0.09), (0.022, 0.095), (0.022, 0.083)]), BLACK, 50)
        light.put(away(turn_in(at, [(0.014, 0.085), (0.026, 0)], 12), (0, 0, 1)), BLACK, 50)
    m.solid(light, "voor")
    m.solid(parts)
    m.solid(exhaust((-2.28, 0.6, 0.5, 0.045)), "uitlaat")

    m.solid(wheels.tyre(R, 0.31, 0.265, True), "band", half=False)
    m.solid(
        wheels.rim(
            0.265,
            0.31,
            wheels.star(6, 0.265, 0.085, wheels.DARK, waist=0.8, depth=0.04),
            wheels.DARK,
            wheels.SILVER,
            dish=0.02,
            face=0.03,
            nuts=6,
        ),
        "velg",
        half=False,
    )
    m.record["bandTex"] = wheels.picture("rough")
    return m
