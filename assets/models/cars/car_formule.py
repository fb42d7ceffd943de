"""The single-seater: a slim tub with undercut sidepods, wings on either end and its driver at work."""

from types import SimpleNamespace

import cage
import wheels
from body import *
from model import Model, four

R = 0.42
FRONT, REAR = 1.15, -1.3
TRACK = 1.03


def hull():
    return SimpleNamespace(
        stations=[
            -1.98,
            -1.72,
            -1.3,
            -0.85,
            -0.48,
            -0.24,
            -0.08,
            0.22,
            0.42,
            0.56,
            0.85,
            1.25,
            1.7,
            2.08,
            2.22,
        ],
        top=curve(
            (-2, 0.4),
            (-1.72, 0.5),
            (-1.3, 0.66),
            (-0.85, 0.84),
            (-0.48, 0.95),
            (-0.24, 0.985),
            (-0.08, 0.73),
            (0.22, 0.685),
            (0.56, 0.665),
            (0.85, 0.625),
            (1.25, 0.53),
            (1.7, 0.415),
            (2.08, 0.335),
            (2.3, 0.29),
        ),
        floor=(
            curve(
                (-2, 0.08),
                (-1.3, 0.16),
                (-0.5, 0.42),
                (0.3, 0.42),
                (0.5, 0.2),
                (0.85, 0.17),
                (2.3, 0.07),
            ),
            curve((-2, 0.25), (-1.3, 0.12), (0.4, 0.1), (0.85, 0.17), (1.5, 0.23), (2.3, 0.21)),
        ),
        sill=(
            curve(
                (-2, 0.1),
                (-1.3, 0.2),
                (-0.5, 0.47),
                (0.3, 0.47),
                (0.5, 0.25),
                (0.85, 0.21),
                (2.3, 0.09),
            ),
            curve((-2, 0.27), (-1.3, 0.16), (0.4, 0.14), (0.85, 0.2), (1.5, 0.25), (2.3, 0.225)),
        ),
        low=(
            curve(
                (-2, 0.115),
                (-1.3, 0.26),
                (-0.5, 0.58),
                (0.3, 0.56),
                (0.52, 0.29),
                (0.85, 0.245),
                (1.6, 0.16),
                (2.3, 0.1),
            ),
            curve((-2, 0.3), (-1.3, 0.25), (0.3, 0.28), (0.85, 0.3), (1.5, 0.29), (2.3, 0.245)),
        ),
        flank=(
            curve(
                (-2, 0.115),
                (-1.3, 0.3),
                (-0.5, 0.69),
                (0.2, 0.7),
                (0.4, 0.62),
                (0.54, 0.31),
                (0.85, 0.265),
                (1.6, 0.17),
                (2.3, 0.105),
            ),
            curve(
                (-2, 0.34),
                (-1.3, 0.33),
                (-0.5, 0.4),
                (0.3, 0.45),
                (0.85, 0.42),
                (1.5, 0.34),
                (2.3, 0.262),
            ),
        ),
        shoulder=(
            curve(
                (-2, 0.105),
                (-1.3, 0.28),
                (-0.5, 0.64),
                (0.2, 0.66),
                (0.4, 0.58),
                (0.54, 0.31),
                (0.85, 0.26),
                (1.6, 0.165),
                (2.3, 0.1),
            ),
            curve(
                (-2, 0.37),
                (-1.3, 0.39),
                (-0.5, 0.49),
                (0.3, 0.56),
                (0.85, 0.53),
                (1.25, 0.45),
                (1.7, 0.36),
                (2.3, 0.275),
            ),
        ),
        belt=(
            curve(
                (-2, 0.085),
                (-1.3, 0.2),
                (-0.5, 0.42),
                (0.2, 0.46),
                (0.42, 0.4),
                (0.54, 0.28),
                (0.85, 0.23),
                (1.6, 0.14),
                (2.3, 0.085),
            ),
            curve(
                (-2, 0.385),
                (-1.3, 0.43),
                (-0.5, 0.53),
                (0.3, 0.59),
                (0.56, 0.61),
                (0.85, 0.585),
                (1.25, 0.5),
                (1.7, 0.395),
                (2.3, 0.282),
            ),
        ),
        rail=(
            curve(
                (-2, 0.06),
                (-1.3, 0.1),
                (-0.5, 0.17),
                (-0.24, 0.17),
                (-0.08, 0.265),
                (0.22, 0.28),
                (0.56, 0.235),
                (0.85, 0.18),
                (1.6, 0.1),
                (2.3, 0.06),
            ),
            curve(
                (-2, 0.395),
                (-1.3, 0.56),
                (-0.85, 0.7),
                (-0.48, 0.82),
                (-0.24, 0.87),
                (-0.08, 0.71),
                (0.22, 0.675),
                (0.56, 0.65),
                (0.85, 0.612),
                (1.25, 0.52),
                (1.7, 0.408),
                (2.3, 0.287),
            ),
        ),
        nose=(0.07, 2.0, (-0.02, 0.0, 0.01, 0.01)),
        tail=(-0.03, 2.0, (0.02, 0.0, 0.0, 0.0)),
        creases={cage.SHOULDER: curve((-1, 0), (-0.4, 0.25), (0.3, 0.3), (0.6, 0.1))},
    )


def make():
    s = Skin(*cage.hull(hull()))
    Probe(s)

    # The cockpit, the air box over the helmet, the mouths of the sidepods.
    pit = top([(0, 0.56), (0.12, 0.53), (0.205, 0.35), (0.215, 0.05), (0.17, -0.07), (0, -0.09)], 0.05)
    s.paint(grown(pit, 0.022), RUBBER)
    s.sink(pit, lambda P, N: np.c_[P[:, 0], np.full(len(P), 0.42), P[:, 2]], RUBBER, BLACK)
    s.sink(
        both(
            ends([(0, 0.8), (0.085, 0.81), (0.1, 0.89), (0.055, 0.945), (0, 0.95)], 0.02),
            behind(-0.05),
            ahead(-0.3),
        ),
        (0, 0, -0.1),
        CARBON,
        BLACK,
    )
    s.sink(
        both(
            ends([(0.33, 0.34), (0.62, 0.35), (0.6, 0.51), (0.36, 0.54)], 0.04),
            ahead(0.3),
            behind(0.6),
        ),
        (0, 0, -0.12),
        CARBON,
        BLACK,
    )
    # Dark belly, light flash along the pods, louvres.
    s.paint(
        both(
            SIDE([(-2.1, 0.3), (-1.3, 0.26), (0.5, 0.27), (0.9, 0.2), (0.9, 0), (-2.1, 0)]),
            lambda P: -P[:, 0] - 1,
        ),
        CARBON,
    )
    s.paint(
        both(
            SIDE([(0.42, 0.385), (-0.5, 0.345), (-1.5, 0.36), (-0.5, 0.385), (0.42, 0.435)]),
            outside(0.2),
        ),
        (255, 232, 255),
    )
    s.paint(top([(0, 2.4), (0.05, 2.4), (0.035, 1.2), (0.014, 0.62), (0, 0.6)], 0), (255, 232, 255))
    for k in range(5):
        z = -0.28 - 0.085 * k
        s.sink(
            both(
                top([(0.34, z), (0.5, z + 0.02), (0.5, z + 0.05), (0.34, z + 0.03)], 0.01),
                above(0.4),
            ),
            (0, -0.02, 0.01),
            BLACK,
            BLACK,
        )
    s.gap(SIDE([(0.62, 0), (0.62, 2), (3, 2), (3, 0)]), lambda P: -P[:, 0] - 1, width=0.006)
    s.gap(SIDE([(1.72, 0), (1.72, 2), (3, 2), (3, 0)]), lambda P: -P[:, 0] - 1, width=0.006)
    s.close_below(0.3)

    m = Model(four((TRACK, TRACK), R, FRONT, REAR), R, 4.75)
    m.skin(s)
    whole, left = Solid(), Solid()

    # Floor with its fences.
    o = [
        (0, 0.62),
        (0.3, 0.62),
        (0.62, 0.45),
        (0.74, 0.3),
        (0.76, -0.8),
        (0.62, -0.95),
        (0.58, -1.75),
        (0, -1.75),
    ]
    whole.put(slab(np.array(mirror(o)), 0.025, frame((0, 0.105, 0), (1, 0, 0), (0, 0, 1))), CARBON)
    for x in (0.2, 0.4, 0.57):
        left.put(
            slab(
                [(-2.02, 0.24), (-1.6, 0.09), (-1.6, 0.28), (-1.98, 0.34)],
                0.01,
                frame((x, 0, 0), (0, 0, 1), (0, 1, 0)),
            ),
            CARBON,
        )
    whole.put(
        loft([[(x, 0.1, -1.6), (x, 0.12, -1.6), (x, 0.33, -2.02), (x, 0.31, -2.03)] for x in (-0.57, 0.57)]),
        CARBON,
    )
    for z, a in ((0.5, 0.1), (0.42, 0.0)):
        left.put(
            slab(
                [(z, 0.13), (z - 0.3, 0.13), (z - 0.24, 0.26), (z - 0.05, 0.3)],
                0.01,
                frame((0.62 + a * 0.3 - 0.1 * (z == 0.5), 0, 0), (0, 0, 1), (0, 1, 0)),
            ),
            CARBON,
        )

    # Front wing: three blades that curl up toward the plates.
    for k, (z, y, c, colour) in enumerate(
        ((2.22, 0.105, 0.27, CARBON), (2.05, 0.15, 0.19, PAINT), (1.93, 0.2, 0.15, PAINT))
    ):
        prof = wing_profile(c, 0.1 * c, 0.05)
        a = np.radians(4 + 9 * k)
        rows = []
        for t in np.linspace(0, 1, 7):
            x = (0.0 if k == 0 else 0.13) + t * (1.0 - (0.0 if k == 0 else 0.13))
            q = np.c_[
                prof[:, 0] * np.cos(a) + prof[:, 1] * np.sin(a),
                -prof[:, 0] * np.sin(a) + prof[:, 1] * np.cos(a),
            ]
            rise = 0.05 * t**3 - (0.03 * (1 - t) if k else 0)
            rows.append(np.c_[np.full(len(q), x), y + rise + q[:, 1], z - 0.1 * t + q[:, 0]])
        left.put(loft(rows), colour, 50)
    left.put(
        slab(
            rounded([(2.3, 0.07), (1.74, 0.07), (1.74, 0.33), (1.95, 0.33), (2.27, 0.17)], 0.03, 3),
            0.012,
            frame((1.006, 0, 0), (0, 0, 1), (0, 1, 0)),
        ),
        PAINT,
    )
    left.put(
        slab(
            [(2.2, 0.12), (2.05, 0.12), (2.02, 0.27), (2.15, 0.27)],
            0.012,
            frame((0.07, 0, 0), (0, 0, 1), (0, 1, 0)),
        ),
        CARBON,
    )

    # Rear wing on its pillar.
    tail = Solid()
    for z, y, c, tilt, colour in (
        (-1.92, 0.86, 0.27, 10, CARBON),
        (-2.09, 0.955, 0.16, 32, PAINT),
        (-1.95, 0.48, 0.2, 14, CARBON),
    ):
        tail.put(
            wing(0.6 if y > 0.5 else 0.5, z, y, c, thick=0.12, camber=0.08, tilt=tilt, taper=0, n=3),
            colour,
            50,
        )
    m.solid(tail, half=False)
    left.put(
        slab(
            rounded(
                [
                    (-1.74, 0.42),
                    (-2.02, 0.42),
                    (-2.2, 0.72),
                    (-2.2, 1.0),
                    (-1.76, 0.96),
                    (-1.72, 0.7),
                ],
                0.05,
                3,
            ),
            0.014,
            frame((0.614, 0, 0), (0, 0, 1), (0, 1, 0)),
        ),
        PAINT,
    )
    whole.put(
        slab(
            [(-1.7, 0.42), (-1.86, 0.42), (-1.98, 0.85), (-1.86, 0.87)],
            0.02,
            frame((-0.01, 0, 0), (0, 0, 1), (0, 1, 0)),
        ),
        CARBON,
    )
    # Fin along the engine cover.
    whole.put(
        slab(
            [(-0.55, 0.9), (-0.7, 0.97), (-1.35, 0.93), (-1.62, 0.84), (-1.62, 0.5), (-1.1, 0.7)],
            0.012,
            frame((-0.006, 0, 0), (0, 0, 1), (0, 1, 0)),
        ),
        PAINT,
    )

    # Suspension: flat arms to the hubs.
    def arm(a, b, r=0.017):
        left.put(tube([a, b], r, 5), CARBON, 60)

    for z, w, y0, y1 in ((FRONT, 0.2, 0.47, 0.27), (REAR, 0.2, 0.42, 0.26)):
        hub = TRACK - 0.15
        for dz in (0.26, -0.22):
            arm((w, y0, z + dz), (hub, 0.56, z))
            arm((w, y1, z + dz), (hub, 0.3, z))
        arm((w, y0 + 0.04, z - 0.03), (hub, 0.33, z), 0.014)
    arm((0.14, 0.42, REAR), (TRACK - 0.1, R, REAR), 0.026)

    # Halo, driver, wheel, mirrors, cameras.
    whole.put(tube([(0, 0.66, 0.6), (0, 0.8, 0.52), (0, 0.885, 0.43)], 0.022, 6), BLACK, 60)
    whole.put(
        tube(
            [
                (-0.23, 0.73, -0.13),
                (-0.235, 0.84, 0.02),
                (-0.18, 0.885, 0.28),
                (-0.08, 0.89, 0.42),
                (0.08, 0.89, 0.42),
                (0.18, 0.885, 0.28),
                (0.235, 0.84, 0.02),
                (0.23, 0.73, -0.13),
            ],
            0.024,
            7,
        ),
        BLACK,
        60,
    )
    rings = []
    for a in np.linspace(-1.15, 1.5, 8):
        r, y = np.cos(a), np.sin(a)
        q = np.arange(14) / 14 * 2 * np.pi
        rings.append(
            np.c_[0.118 * r * np.sin(q), np.full(14, 0.765 + 0.135 * y), 0.1 + 0.142 * r * np.cos(q)]
        )
    P, F = loft(rings)
    whole.put((P, F), WHITE, 60)
    visor = []
    for y in (0.745, 0.805):
        a = np.arcsin((y - 0.765) / 0.135)
        q = np.linspace(-1.15, 1.15, 9)
        visor.append(np.c_[0.122 * np.cos(a) * np.sin(q), np.full(9, y), 0.1 + 0.147 * np.cos(a) * np.cos(q)])
    whole.put(away(loft(visor, closed=False), (0, 0, 1)), LENS, 60)
    whole.put(box((0, 0.56, 0.08), (0.36, 0.16, 0.2), 0.05), (25, 26, 30))
    whole.put(box((0, 0.625, 0.36), (0.22, 0.1, 0.03), 0.012), BLACK)
    for k in (1,):
        left.put(tube([(0.26, 0.66, 0.42), (0.42, 0.72, 0.44)], 0.008, 4), BLACK)
        left.put(box((0.46, 0.735, 0.44), (0.13, 0.055, 0.05), 0.016), PAINT)
        left.put(tile((0.46, 0.735, 0.412), 0.11, 0.04, 0.01, (0, 0, -1)), SILVER)
    whole.put(box((0, 1.015, -0.33), (0.16, 0.035, 0.07), 0.01), AMBER)
    m.solid(whole, half=False)
    m.solid(left)
    m.solid(exhaust((-2.04, 0.0, 0.46, 0.05)), "uitlaat", half=False)
    m.solid(Solid().put(box((0, 0.36, -2.03), (0.075, 0.11, 0.03), 0.006)), "achter", half=False)

    m.solid(wheels.tyre(R, 0.36, 0.27), "band", half=False)
    m.solid(
        wheels.rim(
            0.27,
            0.36,
            wheels.star(9, 0.27, 0.04, wheels.DARK, bend=0.3, depth=0.03),
            wheels.DARK,
            wheels.SILVER,
            dish=0.0,
            face=0.03,
            nuts=0,
            cap=(150, 20, 20),
        ),
        "velg",
        half=False,
    )
    m.record["bandTex"] = wheels.picture("road")
    return m
