"""Imperator W16: a low hypercar under a dark visor, its engine between fin and blades."""

from types import SimpleNamespace

import cage
import wheels
from body import *
from model import Model, four

R = 0.375
FRONT, REAR = 1.45, -1.35
ARCH = R + 0.028


def hull():
    return SimpleNamespace(
        stations=[
            -2.12,
            (-1.92, -0.04),
            (-1.65, -0.05),
            (-1.3, -0.06),
            -0.8,
            -0.25,
            (0.3, 0.1),
            (0.68, 0.17),
            (1.05, 0.24),
            (1.22, 0.2),
            1.52,
            1.82,
            2.06,
        ],
        top=curve(
            (-2.35, 0.9),
            (-2.1, 0.94),
            (-1.7, 0.99),
            (-1.3, 1.05),
            (-0.8, 1.13),
            (-0.25, 1.195),
            (0.4, 1.165),
            (0.85, 0.99),
            (1.29, 0.82),
            (1.5, 0.785),
            (1.8, 0.71),
            (2.1, 0.6),
            (2.42, 0.5),
        ),
        floor=(
            curve((-2.1, 0.84), (-1.35, 0.88), (0, 0.84), (1.45, 0.88), (2.06, 0.82)),
            curve((-2.1, 0.26), (-1.5, 0.17), (0, 0.13), (2.06, 0.13)),
        ),
        sill=(
            curve((-2.1, 0.92), (-1.35, 0.97), (0, 0.93), (1.45, 0.95), (2.06, 0.89)),
            curve((-2.1, 0.32), (-1.5, 0.22), (0, 0.17), (2.06, 0.175)),
        ),
        low=(
            curve((-2.1, 0.94), (-1.35, 1.0), (-0.3, 0.93), (0.5, 0.9), (1.45, 0.975), (2.06, 0.9)),
            curve((-2.1, 0.5), (-1.35, 0.42), (0, 0.34), (1.45, 0.38), (2.06, 0.32)),
        ),
        flank=(
            curve(
                (-2.1, 0.94),
                (-1.35, 1.015),
                (-0.5, 0.97),
                (0.5, 0.915),
                (1.45, 0.985),
                (2.06, 0.89),
            ),
            curve((-2.1, 0.7), (-1.35, 0.69), (0, 0.6), (1.45, 0.6), (2.06, 0.45)),
        ),
        shoulder=(
            curve(
                (-2.1, 0.91),
                (-1.35, 0.965),
                (-0.5, 0.93),
                (0.5, 0.885),
                (1.45, 0.935),
                (2.06, 0.85),
            ),
            curve(
                (-2.1, 0.86),
                (-1.35, 0.895),
                (-0.5, 0.83),
                (0.5, 0.77),
                (1.1, 0.775),
                (1.45, 0.8),
                (2.06, 0.54),
            ),
        ),
        belt=(
            curve(
                (-2.1, 0.8),
                (-1.35, 0.8),
                (-0.5, 0.8),
                (0.5, 0.8),
                (1.0, 0.815),
                (1.45, 0.78),
                (2.06, 0.68),
            ),
            curve(
                (-2.1, 0.92),
                (-1.35, 0.965),
                (-0.5, 0.905),
                (0.5, 0.84),
                (1.05, 0.82),
                (1.45, 0.855),
                (2.06, 0.565),
            ),
        ),
        rail=(
            curve(
                (-2.1, 0.5),
                (-1.65, 0.46),
                (-1.3, 0.46),
                (-0.8, 0.5),
                (-0.25, 0.55),
                (0.3, 0.57),
                (0.68, 0.64),
                (1.05, 0.72),
                (1.22, 0.67),
                (1.52, 0.52),
                (2.06, 0.42),
            ),
            curve(
                (-2.1, 0.93),
                (-1.65, 0.975),
                (-1.3, 1.02),
                (-0.8, 1.085),
                (-0.25, 1.14),
                (0.3, 1.105),
                (0.68, 0.98),
                (1.05, 0.835),
                (1.22, 0.815),
                (1.52, 0.8),
                (1.8, 0.71),
                (2.06, 0.555),
            ),
        ),
        nose=(0.34, 2.0, (-0.05, 0.01, 0.04, 0.02)),
        tail=(-0.2, 3.0, (0.16, 0.04, -0.04, -0.02)),
        rows={8: 0.3, 0: (0.6, 4)},
        creases={cage.SHOULDER: curve((-2.2, 0.5), (-1.3, 0.4), (0.8, 0.3), (1.3, 0.0))},
    )


def make():
    s = Skin(*cage.hull(hull()))
    arches = [(FRONT, R, ARCH), (REAR, R, ARCH)]
    s.move(flares(arches, 0.015, 0.07))
    p = Probe(s)

    # Visor: windscreen, pillars and side windows in one dark band.
    visor = either(
        both(
            side(
                [
                    (1.06, 0.83, 0.02),
                    (0.68, 1.02, 0.3),
                    (0.3, 1.2),
                    (-0.2, 1.2),
                    (-0.72, 1.06, 0.1),
                    (-0.86, 0.945, 0.05),
                    (-0.4, 0.905, 0.2),
                    (0.4, 0.855, 0.2),
                ]
            ),
            lambda P: p_rail(P) - 0.02,
        ),
        TOP(pane(0.22, 0.12, 0.6, 1.08, 0.22, 0.76)),
    )
    s.paint(visor, CARBON, (PAINT,))
    s.paint(
        side(
            [
                (0.98, 0.85, 0.02),
                (0.66, 0.985, 0.3),
                (0.28, 1.082, 0.1),
                (-0.2, 1.108, 0.4),
                (-0.62, 1.07, 0.08),
                (-0.74, 0.96, 0.04),
                (-0.4, 0.925, 0.2),
                (0.4, 0.87, 0.2),
            ]
        ),
        GLASS,
        (CARBON, PAINT),
    )
    s.paint(TOP(pane(0.28, 0.1, 0.53, 1.03, 0.22, 0.67)), GLASS, (CARBON,))

    s.gap(side([(0.86, 0.2), (0.95, 0.55), (0.9, 0.84), (-0.3, 0.93), (-0.42, 0.6), (-0.2, 0.2)], 0.07))
    s.gap(top([(0, 1.33), (0.66, 1.16), (0.62, 1.5), (0.5, 1.95), (0.3, 2.17), (0, 2.24)], 0.06))
    s.gap(SIDE([(-1.5, 0.56), (-3, 0.56), (-3, 0), (-1.5, 0)]), behind(-1.6))
    s.gap(top([(0, -0.72), (0.44, -0.7), (0.42, -1.78), (0, -1.85)], 0.06))

    # Air for sixteen cylinders: a blade-shaped mouth behind the door, slots beside the spine.
    s.sink(
        both(
            side(
                [
                    (-0.45, 0.3),
                    (-0.62, 0.72),
                    (-0.78, 0.86),
                    (-0.94, 0.82),
                    (-0.86, 0.6),
                    (-0.78, 0.28),
                ],
                0.05,
            ),
            outside(0.5),
        ),
        (-0.1, 0, -0.02),
        CARBON,
        BLACK,
    )
    for k in range(6):
        z = -0.86 - 0.135 * k
        s.sink(
            both(
                top([(0.07, z), (0.36, z + 0.06), (0.36, z + 0.115), (0.07, z + 0.055)], 0.015),
                above(0.6),
            ),
            (0, -0.03, 0.02),
            BLACK,
            BLACK,
        )
    s.sink(
        both(top([(0.46, 1.24), (0.62, 1.17), (0.6, 1.36), (0.53, 1.4)], 0.03), above(0.6)),
        (0, -0.04, -0.03),
        BLACK,
        BLACK,
    )
    for k in range(3):
        z = 1.33 + 0.085 * k
        s.sink(
            both(top([(0.8, z), (0.9, z - 0.02), (0.9, z + 0.02), (0.8, z + 0.04)], 0.01), above(0.6)),
            (0, -0.03, -0.01),
            BLACK,
            BLACK,
        )

    # Nose: a crown of upright blades, four small eyes a side.
    m = Model(four((0.85, 0.87), R, FRONT, REAR), R, 4.78)
    s.sink(
        both(ends([(0, 0.17), (0.4, 0.17), (0.52, 0.4), (0.26, 0.36), (0, 0.45)], 0.025), ahead(1.8)),
        (0, 0, -0.09),
        BLACK,
        BLACK,
    )
    s.sink(
        both(ends([(0.5, 0.17), (0.84, 0.2), (0.84, 0.36), (0.62, 0.38)], 0.03), ahead(1.6)),
        (0, 0, -0.07),
        BLACK,
        BLACK,
    )
    blades = Solid()
    for x in (0.0, 0.11, 0.22, 0.33, 0.42):
        z = p.front(x, 0.3)
        blades.put(
            slab(
                [(z - 0.08, 0.17), (z - 0.012, 0.17), (z - 0.035, 0.43), (z - 0.09, 0.43)],
                0.012,
                frame((x - 0.006, 0, 0), (0, 0, 1), (0, 1, 0)),
            ),
            SILVER,
        )
    lamp = facing_plane(p, 0.7, 0.53, (0.4, 0.7, 0.75), 1.9)
    shape = rounded([(-0.2, -0.055), (0.12, -0.045), (0.2, 0.05), (0.14, 0.075), (-0.17, -0.005)], 0.015)
    s.sink(lamp(shape), -0.025 * lamp.n, BLACK, BLACK)
    eyes = Solid()
    for k in range(4):
        u, v = -0.125 + 0.078 * k, -0.03 + 0.014 * k + 0.004 * k * k
        at = frame(lamp.o + (height_at(p, lamp, u, v) - 0.018) * lamp.n, lamp.u, lamp.v)
        eyes.put(
            slab(
                [
                    (u - 0.028, v - 0.018),
                    (u + 0.024, v - 0.016),
                    (u + 0.032, v + 0.02),
                    (u - 0.02, v + 0.016),
                ],
                0.012,
                at,
                0.004,
            )
        )
    m.solid(eyes, "voor")

    # Tail: one thin line of light that dips to the middle, above a dark net.
    net = both(ends([(0, 0.57), (0.8, 0.585), (0.86, 0.8), (0, 0.79)], 0.04), behind(-1.8))
    s.sink(net, (0, 0, 0.05), BLACK, GRILLE)
    light = Solid()
    bow = curve((0, 0.685), (0.2, 0.695), (0.5, 0.74), (0.87, 0.752))
    rows = []
    for x in np.linspace(0, 0.87, 12):
        y, z = float(bow(x)), p.rear(x, float(bow(x))) + 0.004
        rows.append(
            [
                (x, y - 0.009, z),
                (x, y + 0.009, z),
                (x, y + 0.009, z + 0.03),
                (x, y - 0.009, z + 0.03),
            ]
        )
    light.put(loft(rows), BLACK, 35)
    for x0 in (0.5, 0.62, 0.74):
        z = p.rear(x0, 0.65)
        light.put(
            slab(
                [(-0.035, -0.018), (0.045, -0.01), (0.05, 0.014), (-0.03, 0.012)],
                0.02,
                frame((x0, 0.665, z + 0.022), (-1, 0, 0), (0, 1, 0)),
            )
        )
    m.solid(light, "achter")
    s.sink(
        both(ends([(0, 0.1), (0.82, 0.1), (0.74, 0.36), (0.36, 0.41), (0, 0.41)], 0.04), behind(-1.8)),
        (0, 0, 0.08),
        CARBON,
        CARBON,
    )
    s.paint(both(side([(1.15, 0), (1.15, 0.2), (-1.05, 0.25), (-1.05, 0)], 0.01), outside(0.5)), CARBON)

    wells(s, arches, deep=0.6)
    s.close_below(0.4)
    m.skin(s)

    m.solid(mirror_pair((1.0, 0.945, 0.72), CARBON, 0.9, stalk=(-0.13, -0.085, 0.02), square=3))
    w = Solid()
    w.put(splitter(p, 0.115, 0.86, 0.035), CARBON)
    fin = [(-0.45, 1.16), (-0.9, 1.17), (-1.5, 1.13), (-1.95, 1.07), (-1.98, 0.94), (-0.5, 1.1)]
    w.put(slab(fin, 0.014, frame((-0.007, 0, 0), (0, 0, 1), (0, 1, 0))), PAINT)
    w.put(wiper(p, (0.05, 1.24), (-0.05, 0.66)), BLACK)
    w.put(lettering(p, "W16", -0.62, 0.53, 0.04, squeeze=1.2), CHROME)
    m.solid(w, half=False)
    m.solid(blades)
    m.solid(emblem(p, "I", 0.49, r=0.04), half=False)
    m.solid(
        Solid().put(
            wing(0.84, -2.2, 1.09, 0.26, thick=0.14, sweep=-0.1, tilt=7, taper=0.3, arch=0.05),
            PAINT,
            50,
        ),
        "vleugel",
        half=False,
    )
    parts = Solid()
    parts.put(
        loft(
            [
                [(x, y, -2.14 + a) for x, a in ((0.5, -0.06), (0.515, -0.06), (0.515, 0.08), (0.5, 0.08))]
                for y in (0.9, 1.08)
            ]
        ),
        CARBON,
    )
    m.solid(parts, "vleugel")
    m.solid(exhaust((-2.33, 0.072, 0.265, 0.054), (-2.33, 0.19, 0.265, 0.054)), "uitlaat")
    parts = Solid()
    for x in (0.34, 0.5, 0.66):
        parts.put(
            slab(
                [(-2.28, 0.2), (-1.9, 0.17), (-1.9, 0.34), (-2.24, 0.34)],
                0.01,
                frame((x, 0, 0), (0, 0, 1), (0, 1, 0)),
            ),
            CARBON,
        )
    m.solid(parts)

    m.solid(wheels.tyre(R, 0.29, 0.285), "band", half=False)
    m.solid(
        wheels.rim(
            0.285,
            0.29,
            wheels.star(10, 0.285, 0.034, wheels.DARK, twin=0.07, bend=0.18, depth=0.03),
            wheels.DARK,
            wheels.SILVER,
            dish=0.03,
            nuts=0,
        ),
        "velg",
        half=False,
    )
    m.record["bandTex"] = wheels.picture("road")
    return m


def p_rail(P):
    """How far a point lies above the edge of the roof."""
    return P[:, 1] - hull().rail[1](P[:, 2])
