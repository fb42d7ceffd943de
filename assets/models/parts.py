"""Parts that several groups use: wheels, car bodies, gabled roofs, people in their seats."""
import numpy as np
from paints import *

from shapes import *


def wheel(r=0.33, width=0.22, rim=ALU, spokes=5):
    """Stands on the ground, its outside toward +x (the left of a car)."""

    def face(p, n):
        d, a = np.hypot(p[:, 0], p[:, 2]) / r, np.arctan2(p[:, 2], p[:, 0])
        # Pairs of spokes that widen toward the rim.
        spoke = np.abs(np.abs((a * spokes / (2 * np.pi)) % 1 - 0.5) - 0.14)
        out = mix("#15171a", rim, (spoke < 0.075) | (d < 0.17) | (d > 0.66))
        out[d < 0.07] = rgb(DARK)
        out[d > 0.74] = rgb(RUBBER)
        return out

    b = 0.035
    tyre = lathe([(r, 0), (r, width - b), (r - b, width)], 12).paint(face).paint(RUBBER, "bottom")
    return tyre.detail(1.3).turn(-90, "z").move(0, r, 0)


def car_body(
    outline, width, arches, wheel_r, paint, shoulder=0.62, round_front=0.24, round_back=0.15, belt=0.9
):
    """
    The body below the windows. `outline`: (z, y) from the rear bumper's foot over the top to the front
    bumper's foot; the underside with round arches at the places `arches` is added. The sides bulge at
    the height `shoulder`, and nose and tail are round in plan.
    """
    r = wheel_r * 1.17
    floor = outline[-1][1]
    under = []
    for z in sorted(arches, reverse=True):
        for k in range(7):
            a = np.pi * k / 6
            under.append((z + r * np.cos(a), max(floor, wheel_r + r * np.sin(a))))
    ring = np.array(list(outline) + under)
    middle = np.array((np.mean([p[0] for p in outline]), belt * 0.6))
    half = width / 2

    def at(x, inset):
        p = ring.copy()
        d = p - middle
        up = p[:, 1] > wheel_r * 2.4
        p[up] -= np.sign(d[up]) * inset * (0.7, 1)
        return np.column_stack([np.full(len(p), x), p[:, 1], p[:, 0]])

    body = skin(
        [
            at(-half, 0.05),
            at(-half + 0.07, 0),
            at(-0.6 * half, -0.012),
            at(0.6 * half, -0.012),
            at(half - 0.07, 0),
            at(half, 0.05),
        ]
    )
    z0, z1 = min(p[0] for p in outline), max(p[0] for p in outline)

    def round_off(p):
        front = np.clip((p[:, 2] - (z1 - 0.9)) / 0.9, 0, 1) ** 2
        back = np.clip((z0 + 0.7 - p[:, 2]) / 0.7, 0, 1) ** 2
        side = np.abs(p[:, 0] / half) ** 2.5
        p[:, 2] -= side * (front * round_front - back * round_back)
        p[:, 0] *= 1 - 0.1 * front - 0.07 * back - 0.16 * np.abs(p[:, 1] - shoulder) ** 1.5
        return p

    under = lambda c, n: n[1] < -0.85 and c[1] < wheel_r
    return body.bend(round_off).paint(paint).paint(BLACK, under).detail(0.2, under).crease(42)


def sitting(shirt, skin_colour, hair):
    """A spectator in a seat, looking to +z: 20 triangles, for a hundred in a stand."""
    body = skin([oval(0.25, 0.2, 4, 0, z=0.03), oval(0.3, 0.17, 4, 0.56)], caps=False)
    shoulders = polygons(oval(0.3, 0.17, 4, 0.56))
    head = skin([oval(0.11, 0.13, 4, 0.56), oval(0.145, 0.16, 4, 0.86)], caps=False)

    def face(p, n):
        return mix(skin_colour, hair, (p[:, 1] > 0.77) | (p[:, 2] < -0.03))

    head += polygons(oval(0.145, 0.16, 4, 0.86))
    return ((body + shoulders).paint(shirt) + head.paint(face)).crease(80)


def gable_roof(w, d, rise, over=0.5, thick=0.22, paint=TILE, trim=WHITE):
    """
    A saddle roof with its ridge along x over walls of w by d; stands on the height of the walls. The
    roof's edge hangs `over` m past them.
    """
    slope = rise / (d / 2)
    e = d / 2 + over
    low = -over * slope
    outline = [(-e, low), (-e, low - thick), (0, rise - thick), (e, low - thick), (e, low), (0, rise)]
    roof = extrude([(x, y + thick) for x, y in outline], w + 2 * over).turn(90)
    return roof.paint(trim).paint(paint, lambda c, n: n[1] > 0.2)


def gable_walls(w, h, d, rise, paint):
    """Walls under such a roof, with their pointed ends; no floor."""
    x = d / 2
    house = extrude([(-x, 0), (x, 0), (x, h), (0, h + rise), (-x, h)], w).turn(90)
    return house.without(lambda c, n: abs(n[1]) > 0.2).paint(paint)
