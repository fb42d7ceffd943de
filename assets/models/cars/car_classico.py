"""Classico RS: a flowing coupe of the old school, its engine behind the axle under a louvred lid."""

from types import SimpleNamespace

import cage
import wheels
from body import *
from model import Model, four

R = 0.355
FRONT, REAR = 1.45, -1.35
ARCH = R + 0.026


def hull():
    return SimpleNamespace(
        stations=[
            -2.1,
            (-1.86, -0.1),
            (-1.62, -0.1),
            (-1.35, -0.1),
            (-0.85, -0.09),
            -0.35,
            (0.12, 0.08),
            (0.47, 0.12),
            (0.82, 0.16),
            (1.0, 0.14),
            1.4,
            1.76,
            2.0,
        ],
        top=curve(
            (-2.4, 0.87),
            (-2.1, 0.895),
            (-1.72, 0.965),
            (-1.45, 1.05),
            (-0.95, 1.2),
            (-0.35, 1.285),
            (0.2, 1.25),
            (0.98, 0.905),
            (1.15, 0.865),
            (1.45, 0.805),
            (1.8, 0.72),
            (2.1, 0.62),
            (2.28, 0.55),
        ),
        floor=(
            curve((-2.1, 0.72), (-1.35, 0.82), (0, 0.76), (1.45, 0.8), (2.0, 0.72)),
            curve((-2.1, 0.27), (-1.5, 0.19), (0, 0.15), (2.0, 0.17)),
        ),
        sill=(
            curve((-2.1, 0.79), (-1.35, 0.9), (0, 0.84), (1.45, 0.875), (2.0, 0.78)),
            curve((-2.1, 0.33), (-1.5, 0.24), (0, 0.2), (2.0, 0.225)),
        ),
        low=(
            curve(
                (-2.1, 0.83),
                (-1.35, 0.955),
                (-0.3, 0.865),
                (0.5, 0.855),
                (1.45, 0.905),
                (2.0, 0.81),
            ),
            curve((-2.1, 0.5), (-1.35, 0.42), (0, 0.38), (1.45, 0.4), (2.0, 0.38)),
        ),
        flank=(
            curve((-2.1, 0.83), (-1.35, 0.975), (-0.3, 0.9), (0.5, 0.885), (1.45, 0.905), (2.0, 0.8)),
            curve((-2.1, 0.65), (-1.35, 0.67), (0, 0.63), (1.45, 0.62), (2.0, 0.52)),
        ),
        shoulder=(
            curve(
                (-2.1, 0.775),
                (-1.35, 0.925),
                (-0.3, 0.88),
                (0.5, 0.865),
                (1.45, 0.845),
                (2.0, 0.74),
            ),
            curve((-2.1, 0.78), (-1.35, 0.865), (-0.3, 0.83), (0.6, 0.805), (1.45, 0.8), (2.0, 0.65)),
        ),
        belt=(
            curve(
                (-2.1, 0.64),
                (-1.6, 0.77),
                (-0.9, 0.82),
                (-0.3, 0.81),
                (0.8, 0.8),
                (1.45, 0.7),
                (2.0, 0.6),
            ),
            curve(
                (-2.1, 0.83),
                (-1.6, 0.925),
                (-1.2, 0.94),
                (-0.3, 0.9),
                (0.5, 0.88),
                (0.9, 0.875),
                (1.45, 0.86),
                (2.0, 0.7),
            ),
        ),
        rail=(
            curve(
                (-2.1, 0.45),
                (-1.62, 0.54),
                (-1.35, 0.56),
                (-0.85, 0.565),
                (-0.35, 0.57),
                (0.12, 0.575),
                (0.47, 0.64),
                (0.82, 0.715),
                (1.0, 0.65),
                (1.4, 0.5),
                (2.0, 0.4),
            ),
            curve(
                (-2.1, 0.85),
                (-1.62, 0.99),
                (-1.35, 1.06),
                (-0.85, 1.18),
                (-0.35, 1.235),
                (0.12, 1.2),
                (0.47, 1.07),
                (0.82, 0.905),
                (1.0, 0.875),
                (1.4, 0.825),
                (2.0, 0.655),
            ),
        ),
        nose=(0.26, 2.1, (-0.06, 0.01, 0.05, 0.04)),
        tail=(-0.26, 2.2, (0.12, -0.02, -0.07, -0.04)),
        rows={8: 0.4, 0: (0.35, 4)},
        crown=0.6,
    )


def ducktail(P, N):
    """The tail curls up into a spoiler."""
    k = (
        np.clip((-1.82 - P[:, 2]) / 0.3, 0, 1) ** 1.6
        * np.clip((0.74 - P[:, 0]) / 0.3, 0, 1)
        * np.clip((P[:, 1] - 0.72) / 0.13, 0, 1)
    )
    return P + np.c_[0 * k, 0.075 * k, -0.03 * k]


def make():
    s = Skin(*cage.hull(hull()))
    arches = [(FRONT, R, ARCH), (REAR, R, ARCH)]
    s.move(flares(arches, 0.016, 0.07))
    s.move(ducktail)
    p = Probe(s)

    chrome = dict(frame=0.014, rubber=SILVER)
    window(
        s,
        SIDE(
            smooth(
                [
                    (0.72, 0.905),
                    (0.42, 1.055),
                    (0.08, 1.175),
                    (-0.35, 1.203),
                    (-0.78, 1.14),
                    (-1.12, 1.0),
                    (-1.06, 0.965),
                    (-0.6, 0.935),
                    (0.3, 0.905),
                ]
            )
        ),
        **chrome,
    )
    s.paint(
        both(side([(-0.44, 0.8), (-0.48, 0.8), (-0.56, 1.3), (-0.52, 1.3)], 0), outside(0.5)),
        SILVER,
        (GLASS,),
    )
    window(s, TOP(pane(0.1, 0.09, 0.52, 0.8, 0.16, 0.66, 0.1)), **chrome)
    window(s, TOP(pane(-1.4, -0.08, 0.46, -0.83, -0.08, 0.48, 0.12)), **chrome)

    s.gap(
        side(
            [(0.72, 0.22), (0.76, 0.6), (0.7, 0.92), (-0.46, 0.96), (-0.58, 0.6), (-0.46, 0.22)],
            0.08,
        )
    )
    s.gap(top([(0, 0.985), (0.64, 0.86), (0.52, 1.4), (0.43, 1.86), (0.25, 2.06), (0, 2.11)], 0.08))
    s.gap(top([(0, -1.57), (0.46, -1.48), (0.42, -1.9), (0.3, -2.08), (0, -2.13)], 0.07))
    handle(s, -0.36, 0.795, 0.15, 0.026)
    # Louvres that let the engine breathe.
    for k in range(5):
        z = -1.63 - 0.075 * k
        w = 0.34 - 0.018 * k
        s.sink(
            both(
                top([(0.035, z), (w, z + 0.03), (w, z + 0.062), (0.035, z + 0.032)], 0.012),
                above(0.6),
            ),
            (0, -0.02, 0.012),
            BLACK,
            BLACK,
        )
    s.sink(
        both(side([(-0.72, 0.62), (-0.82, 0.8), (-0.89, 0.8), (-0.83, 0.58)], 0.03), outside(0.5)),
        (-0.04, 0, -0.02),
        BLACK,
        BLACK,
    )

    # Long ovals under glass, with a bright rim.
    m = Model(four((0.79, 0.825), R, FRONT, REAR), R, 4.65)
    lamp = facing_plane(p, 0.635, 0.665, (0.3, 0.5, 0.78), 1.9, flush=True)
    oval = lambda k: smooth(
        [(0.135 * k * np.cos(a), 0.098 * k * np.sin(a)) for a in np.arange(10) / 10 * 2 * np.pi], 3
    )
    s.paint(lamp(oval(1)), SILVER, (PAINT,))
    s.sink(lamp(oval(0.87)), -0.03 * lamp.n, BLACK, BLACK)
    eye, seat = projector(p, lamp, 0, 0.0, 0.074, 0.018, 20)
    m.solid(eye, "voor")
    m.solid(seat)
    s.sink(
        both(
            ends([(0, 0.25), (0.34, 0.265), (0.4, 0.33), (0.33, 0.395), (0, 0.41)], 0.06),
            ahead(1.7),
        ),
        (0, 0, -0.07),
        SILVER,
        GRILLE,
    )
    m.solid(Solid().put(disc_on(p, 0.56, 0.335, 0.052, 0.044, rear=False), SILVER))
    m.solid(Solid().put(disc_on(p, 0.56, 0.335, 0.044, rear=False, n=14)), "voor")
    s.paint(
        both(ends([(0.68, 0.44), (0.78, 0.44), (0.78, 0.475), (0.68, 0.475)], 0.015), ahead(1.5)),
        AMBER,
    )
    # A bright line along the sill.
    s.paint(
        both(SIDE([(1.02, 0.215), (-0.92, 0.215), (-0.92, 0.235), (1.02, 0.235)]), outside(0.5)),
        SILVER,
    )
    s.paint(both(SIDE([(1.1, 0), (1.1, 0.215), (-1.1, 0.215), (-1.1, 0)]), outside(0.5)), RUBBER)

    # Round lights in chrome at the back.
    tail, rims = Solid(), Solid()
    for x, r in ((0.62, 0.062), (0.465, 0.05)):
        rims.put(disc_on(p, x, 0.655, r + 0.013, r, n=22), CHROME)
        rims.put(disc_on(p, x, 0.655, r, n=16, lift=0.003), LENS)
        tail.put(disc_on(p, x, 0.655, r * 0.93, r * 0.55, lift=0.006))
        tail.put(disc_on(p, x, 0.655, r * 0.36, n=10, lift=0.006))
    m.solid(tail, "achter")
    m.solid(rims)
    s.sink(
        both(ends([(0, 0.1), (0.5, 0.1), (0.44, 0.33), (0, 0.35)], 0.05), behind(-1.9)),
        (0, 0, 0.05),
        BLACK,
        RUBBER,
    )

    wells(s, arches)
    s.close_below(0.4)
    m.skin(s)

    m.solid(mirror_pair((0.93, 0.955, 0.56), CHROME, 0.9, square=2))
    w = Solid()
    for y in (0.3, 0.355):
        half = 0.33 if y < 0.33 else 0.345
        rows = []
        for x in np.linspace(-half, half, 9):
            z = p.front(x, y) - 0.012
            rows.append(
                [
                    (x, y - 0.006, z),
                    (x, y + 0.006, z),
                    (x, y + 0.006, z - 0.02),
                    (x, y - 0.006, z - 0.02),
                ]
            )
        w.put(loft(rows), SILVER)
    w.put(wiper(p, (0.4, 0.9), (-0.12, 0.7)), BLACK)
    w.put(wiper(p, (-0.12, 0.95), (-0.56, 0.7)), BLACK)
    w.put(ring_on(p, 1.3, 0.78, 0.05), BLACK)
    w.put(lettering(p, "CLASSICO", 0, 0.7, 0.042, squeeze=1.15, shear=0.3), CHROME)
    m.solid(w, half=False)
    m.solid(emblem(p, "C", 0.6, r=0.04), half=False)
    m.solid(exhaust((-2.34, 0.3, 0.27, 0.036), (-2.34, 0.39, 0.27, 0.036)), "uitlaat")

    m.solid(wheels.tyre(R, 0.245, 0.255), "band", half=False)
    m.solid(
        wheels.rim(
            0.255,
            0.245,
            wheels.star(5, 0.255, 0.105, wheels.GUNMETAL, waist=0.75, depth=0.03),
            wheels.GUNMETAL,
            wheels.SILVER,
            dish=0.0,
            face=0.03,
        ),
        "velg",
        half=False,
    )
    m.record["bandTex"] = wheels.picture("road")
    return m
