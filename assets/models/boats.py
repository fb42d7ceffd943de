"""Yachts and sailing boats, their bows to +z, and the ferris wheel."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from parts import *
from workshop import *

TEAK = boards("#c99a62", 0.16, "x")
CREAM = "#f7f5ef"


def hull(long, wide, stern, bow, paint, rake=0.16, full=2.6, n=10, deck="#e6dcc6"):
    """From the waterline up: `stern` and `bow` are the heights of its edge (m), `full` how late it narrows."""
    t = np.linspace(-1, 1, n)
    t = np.sign(t) * np.abs(t) ** np.where(t > 0, 0.8, 1)
    rings, edge = [], []
    for k in t:
        b = wide / 2 * max(1 - max(0, (k + 0.25) / 1.25) ** full, 0.015) * (1 - 0.1 * max(0, -k) ** 2)
        top = stern + (bow - stern) * ((k + 1) / 2) ** 1.7
        y = np.array((0, 0.16 * top, 0.55 * top, top))
        z = long / 2 * k - rake * (top - y) * max(0, k) ** 2 * 2.4
        side = np.column_stack([b * np.array((0.66, 0.86, 0.97, 1.0)), y, z])
        rings.append(np.concatenate([side, side[::-1] * (-1, 1, 1)]))
        edge.append((b * 0.97, top - 0.12, long / 2 * k))
    shell = skin(rings, caps=False, closed=False).crease(50)
    if sum(f.normal[0] * np.sign(f.p[:, 0].mean()) for f in shell.faces) < 0:
        shell = Shape(f.copy(p=f.p[::-1], q=f.q[::-1], ids=f.ids[::-1]) for f in shell.faces)
    ends = Shape()
    for ring, way in ((rings[0], -1), (rings[-1], 1)):
        end = polygons(ring)
        ends += end if end.faces[0].normal[2] * way > 0 else polygons(ring[::-1])
    floor = Shape()
    for a, b in zip(edge, edge[1:]):
        floor += polygons([(a[0], a[1], a[2]), (b[0], b[1], b[2]), (-b[0], b[1], b[2]), (-a[0], a[1], a[2])])
    floor = Shape(
        f if f.normal[1] > 0 else f.copy(p=f.p[::-1], q=f.q[::-1], ids=f.ids[::-1]) for f in floor.faces
    )
    return (shell + ends).paint(paint) + floor.paint(deck).detail(0.7)


def skin_paint(colour, line, stern, bow, long, portholes=0):
    """The side of a hull: dark below, a stripe, long windows."""

    def paint(p, n):
        y, t = p[:, 1], p[:, 2] / long * 2
        top = stern + (bow - stern) * ((np.clip(t, -1, 1) + 1) / 2) ** 1.7
        out = colour_of(colour, p, n)[:, :3].copy()
        out[y < 0.14 * top] = rgb("#2a3a4a")
        out[np.abs(y - 0.2 * top) < 0.035 * top] = rgb(line)
        out[y > 0.93 * top] = rgb("#d9dcdc")
        if portholes:
            pane = (np.abs(y - 0.64 * top) < 0.1 * top) & (np.abs(t - 0.05) < 0.5)
            pane &= np.abs((t * portholes) % 1 - 0.5) < 0.38
            out[pane] = mix("#16202a", "#6f93a8", step(0.55, 0.74, y / top))[pane]
        return out

    return paint


def house(profile, wide, panes, colour=CREAM, taper=0.16):
    """A cabin from its side view (z, y); `panes`: (low, high, from z, to z) of dark glass bands."""
    low, high = min(y for _, y in profile), max(y for _, y in profile)

    def paint(p, n):
        out = colour_of(colour, p, n)[:, :3].copy()
        x, y, z = p.T
        ahead = n[:, 2] > 0.3
        for a, b, z0, z1 in panes:
            # A raked windscreen looks up, a roof straight up.
            on = (n[:, 1] < 0.93) & (y > a) & (y < b) & (z > z0) & (z < z1)
            out[on] = mix("#16202a", "#7fa3b8", step(a - 0.3, b + 0.5, y + 0.15 * np.sin(z * 2.1)))[on]
            out[on & (np.abs((z / 1.5) % 1 - 0.5) > 0.475) & (np.abs(n[:, 0]) > 0.5)] = rgb(colour)
            out[on & ahead & (np.abs((x / 1.3) % 1 - 0.5) < 0.03)] = rgb(colour)
        return out

    body = extrude(profile, wide).turn(-90)
    body = body.bend(
        lambda p: p
        * np.column_stack([1 - taper * (p[:, 1] - low) / (high - low), 1 + 0 * p[:, 0], 1 + 0 * p[:, 0]])
    )
    return body.bevel(0.07).paint(paint).crease(42)


def rails(long, wide, stern, bow, z0, z1, n=5, high=0.62):
    """Bright rails round the foredeck."""
    path = []
    for z in np.linspace(z0, z1, n):
        k = 2 * z / long
        b = wide / 2 * max(1 - max(0, (k + 0.25) / 1.25) ** 2.6, 0.02) * 0.93
        path.append((b, stern + (bow - stern) * ((k + 1) / 2) ** 1.7, z))
    top = tube([(x, y + high, z) for x, y, z in path], 0.028, 3)
    posts = sum(
        (tube([(x, y - 0.1, z), (x, y + high, z)], 0.022, 3, caps=False) for x, y, z in path), Shape()
    )
    return (top + posts).paint("#dfe4e6").both()


def cushions(w, d, colour="#e9e0cf"):
    return box(w, 0.22, d, bevel=0.05).without("bottom").paint(lambda p, n: mix(colour, "#b9ad94", (np.abs((p[:, 0] / 0.7) % 1 - 0.5) > 0.47) * 1.0))  # fmt: skip


def ensign(y, z, colour="#cf2f2a"):
    pole = tube([(0, y, z), (0, y + 1.3, z - 0.5)], 0.03, 4).paint("#dfe4e6")
    cloth = (
        box(0.03, 0.6, 0.95)
        .paint(lambda p, n: mix(colour, WHITE, (np.abs(p[:, 1] - 0.3) < 0.1) * 1.0))
        .turn(-8, "x")
        .move(0, y + 0.6, z - 0.8)
    )
    return pole + cloth


def sized(shape, long, high, wide):
    lo, hi = shape.size
    return shape.scale(wide / (hi[0] - lo[0]), high / (hi[1] - lo[1]), long / (hi[2] - lo[2]))


YACHT = dict(triangles=1500, dirt=0.08, whole=True)


@model("w_boat_speed_j", height=6.5, **YACHT)
def large_yacht():
    """Two decks and a sun deck, navy below."""
    long, wide, s, b = 22, 6, 1.9, 2.9
    body = hull(long, wide, s, b, skin_paint("#22395c", "#d9b36a", s, b, long, 5), deck=TEAK, n=12)
    low = house([(-6.5, 1.75), (5.8, 1.9), (3.4, 3.7), (-6.5, 3.7)], 4.7, [(2.35, 3.35, -6.0, 5.2)])
    roof = box(5.1, 0.16, 13.2, bevel=0.05).paint(CREAM).move(0, 3.68, -2.8)
    high = house([(-3.6, 3.8), (2.6, 3.8), (0.9, 5.2), (-3.6, 5.2)], 3.9, [(4.15, 4.95, -3.2, 2.3)])
    top = box(4.2, 0.14, 7.0, bevel=0.05).paint(CREAM).move(0, 5.18, -2.2)
    arch = extrude([(-1.7, 0), (-1.4, 0), (-1.1, 0.85), (1.1, 0.85), (1.4, 0), (1.7, 0), (1.3, 1.1), (-1.3, 1.1)], 0.6).paint(CREAM).move(0, 5.3, -3.4)  # fmt: skip
    ball_ = ball(0.36, 8, 5).paint(WHITE)
    radar = ball_.move(0.7, 6.2, -3.4).both() + box(1.3, 0.1, 0.16).paint(WHITE).move(0, 6.45, -3.4)
    swim = box(4.6, 0.22, 1.6, bevel=0.05).paint(TEAK).move(0, 0.45, -11.2)
    seats = (
        cushions(3.2, 1.8).move(0, s - 0.1, -8.6)
        + cushions(2.6, 2.4).move(0, 2.15, 6.4)
        + cushions(2.8, 1.6, "#d98a4a").move(0, 3.8, -6.4)
    )
    tender = (
        skin([oval(0.5, 0.9, 8, 0), oval(0.62, 1.2, 8, 0.3), oval(0.5, 1.05, 8, 0.4)])
        .paint("#8d959d")
        .move(0, 3.85, -8.4)
    )
    out = (
        body
        + low
        + roof
        + high
        + top
        + arch
        + radar
        + swim
        + seats
        + tender
        + rails(long, wide, s, b, 2, 10.4)
        + ensign(s, -10.6)
    )
    return sized(out, 22, 6.5, 6)


@model("w_boat_speed_g", height=5.6, **YACHT)
def middle_yacht():
    """White with a flying bridge."""
    long, wide, s, b = 17, 5, 1.6, 2.5
    body = hull(long, wide, s, b, skin_paint("#f4f4f1", "#2f6f97", s, b, long, 4), deck=TEAK, n=11)
    low = house([(-4.6, 1.45), (4.7, 1.6), (2.3, 3.3), (-4.6, 3.3)], 4.0, [(1.95, 3.0, -4.2, 4.2)])
    roof = box(4.3, 0.14, 8.6, bevel=0.04).paint(CREAM).move(0, 3.28, -2.0)
    bridge = house(
        [(-3.4, 3.4), (1.6, 3.4), (2.0, 4.05), (1.7, 4.1), (1.2, 3.75), (-3.4, 3.75)],
        3.7,
        [(3.85, 4.1, 1.2, 2.1)],
        taper=0.05,
    )
    seats = (
        cushions(2.6, 1.0, "#2f6f97").move(0, 3.7, -2.6)
        + cushions(1.6, 0.7, "#2f6f97").move(0, 3.7, -0.2)
        + cushions(2.4, 2.0).move(0, 1.85, 4.9)
    )
    arch = extrude([(-1.7, 0), (-1.45, 0), (-1.2, 1.4), (1.2, 1.4), (1.45, 0), (1.7, 0), (1.4, 1.6), (-1.4, 1.6)], 0.5).paint(CREAM).move(0, 3.5, -3.3)  # fmt: skip
    shade = box(3.0, 0.08, 2.6).paint("#2f6f97").move(0, 5.05, -2.1)
    ball_ = ball(0.25, 8, 4).paint(WHITE).move(0, 5.1, -3.3)
    swim = box(3.8, 0.2, 1.3, bevel=0.05).paint(TEAK).move(0, 0.4, -8.7)
    out = (
        body
        + low
        + roof
        + bridge
        + seats
        + arch
        + shade
        + ball_
        + swim
        + rails(long, wide, s, b, 1.5, 8.0)
        + ensign(s, -8.2)
    )
    return sized(out, 17, 5.6, 5)


@model("w_boat_speed_c", height=4.6, **YACHT)
def sports_yacht():
    """Low and red, its cabin a single dark sweep."""
    long, wide, s, b = 13, 4.2, 1.45, 2.1
    body = hull(long, wide, s, b, skin_paint("#c8322b", "#f4f4f0", s, b, long, 3), full=2.3, n=11)
    cabin = house(
        [(-2.8, 1.35), (3.9, 1.75), (0.9, 3.0), (-2.2, 3.05)], 3.2, [(1.85, 2.85, -2.0, 3.6)], taper=0.26
    )
    fin = (
        extrude([(-3.9, 1.4), (-2.2, 1.4), (-2.0, 3.4), (-2.7, 3.4)], 0.14)
        .turn(-90)
        .paint(CREAM)
        .move(1.45)
        .both()
    )
    wing = box(3.1, 0.12, 1.0, bevel=0.03).paint(CREAM).move(0, 3.36, -2.35)
    mast = tube([(0, 3.4, -2.4), (0, 4.6, -2.6)], 0.03, 4).paint(WHITE) + box(0.9, 0.08, 0.12).paint(
        WHITE
    ).move(0, 3.75, -2.4)
    seats = cushions(2.8, 1.5, "#f2ead9").move(0, s - 0.1, -4.6) + cushions(2.0, 1.8, "#f2ead9").move(
        0, 1.72, 3.6
    )
    swim = box(3.2, 0.18, 1.1, bevel=0.04).paint(TEAK).move(0, 0.35, -6.7)
    out = (
        body
        + cabin
        + fin
        + wing
        + mast
        + seats
        + swim
        + rails(long, wide, s, b, 1.8, 6.0, 4, 0.5)
        + ensign(s, -6.2, "#2f5d8c")
    )
    return sized(out, 13, 4.6, 4.2)


@model("w_boat_speed_e", height=4.4, **YACHT)
def launch():
    """Varnished wood, a wheelhouse and an awning aft."""
    long, wide, s, b = 11, 4.2, 1.35, 1.95
    wood = boards("#a3622f", 0.22, "y")

    def side(p, n):
        out = skin_paint(CREAM, "#c79a3a", s, b, long)(p, n)
        up = p[:, 1] > 0.62 * s
        out[up] = wood(p, n)[up]
        return out

    body = hull(long, wide, s, b, side, full=2.8, n=10, deck=TEAK)
    cabin = house([(-0.9, 1.3), (3.0, 1.45), (2.6, 2.2), (1.4, 2.25), (1.0, 3.3), (-0.9, 3.3)], 2.7, [(2.35, 3.05, -0.7, 1.5), (1.65, 2.0, 1.7, 2.7)], "#b5713a", 0.1)  # fmt: skip
    roof = box(3.0, 0.13, 2.7, bevel=0.04).paint(CREAM).move(0, 3.28, 0.1)
    shade = (
        extrude([(-1.4, 0), (1.4, 0), (1.2, 0.16), (-1.2, 0.16)], 3.0)
        .paint(stripes("#2f8f8a", "#fff6e4", 0.35))
        .move(0, 3.05, -2.7)
    )
    post = tube([(1.25, 1.3, -4.0), (1.25, 3.1, -4.0)], 0.03, 4).paint("#dfe4e6").both()
    seats = (
        cushions(2.8, 0.8, "#2f8f8a").move(0, s, -4.0)
        + cushions(0.8, 2.0, "#2f8f8a").move(1.0, s, -2.4).both()
    )
    lamp = tube([(0, 3.4, 0), (0, 4.4, -0.1)], 0.035, 4).paint("#c79a3a") + ball(0.12, 6, 4).paint(
        "#ffe9b0"
    ).move(0, 4.0, 0.05)
    ring = lathe([(0.2, 0), (0.32, 0.03), (0.32, 0.1), (0.2, 0.12)], 10).paint(lambda p, n: mix("#e0503a", WHITE, (np.abs((np.arctan2(p[:, 2], p[:, 0]) * 2 / np.pi) % 1 - 0.5) < 0.2) * 1.0)).turn(-90, "z").move(1.34, 2.0, 0.3)  # fmt: skip
    out = (
        body
        + cabin
        + roof
        + shade
        + post
        + seats
        + lamp
        + ring
        + rails(long, wide, s, b, 2.2, 5.0, 4, 0.45)
        + ensign(s, -5.1, "#2f5d8c")
    )
    return sized(out, 11, 4.4, 4.2)


def sailing(long, wide, colour, line, deck):
    s, b = 1.15, 1.55
    body = hull(long, wide, s, b, skin_paint(colour, line, s, b, long), rake=0.3, full=2.0, n=11, deck=deck)
    cabin = house(
        [(-1.6, 1.05), (3.0, 1.2), (2.3, 1.75), (-1.6, 1.85)], 2.1, [(1.36, 1.62, -1.2, 2.3)], taper=0.2
    )
    well = box(1.5, 0.12, 2.6).paint("#8a6a44").move(0, s - 0.06, -3.2)
    wheel_ = lathe([(0.36, 0), (0.42, 0.03), (0.36, 0.06)], 10, caps=False).crease(90).turn(90, "x").paint("#dfe4e6").move(0, 1.75, -4.0) + tube([(0, 1.1, -4.0), (0, 1.75, -4.0)], 0.05, 4).paint(WHITE)  # fmt: skip
    mast = tube([(0, 1.2, 0.9), (0, 15, 0.75)], (0.1, 0.06), 6).paint("#e4e7e8")
    spread = box(1.9, 0.05, 0.1).paint("#e4e7e8")
    wire = lambda a, b: tube([a, b], 0.014, 3, caps=False).paint("#b9c0c4")
    rig = wire((wide * 0.42, 1.2, 0.4), (0.95, 7.6, 0.85)) + wire((0.95, 7.6, 0.85), (0.05, 14.6, 0.76))
    rig = (
        rig.both()
        + wire((0, 1.6, long / 2 - 0.2), (0, 14.4, 0.8))
        + wire((0, 1.25, -long / 2 + 0.2), (0, 14.9, 0.75))
    )
    return (
        body
        + cabin
        + well
        + wheel_
        + mast
        + spread.move(0, 7.6, 0.85)
        + rig
        + rails(long, wide, s, b, 0.8, long / 2 - 0.8, 4, 0.5)
    )


def cloth(corners, belly, paint, rows=5):
    """A sail between a luff and a leech, seen from both sides. `corners`: foot of the luff, its head, foot of the leech."""
    foot, head, tail = (np.array(c, float) for c in corners)
    rings = []
    for v in np.linspace(0, 1, rows):
        a, b = foot + (head - foot) * v, tail + (head - tail) * v
        u = np.linspace(0, 1, 4)[:, None]
        line = a + (b - a) * u
        line[:, 0] += belly * np.sin(np.pi * u[:, 0] ** 0.8) * (1 - v) ** 0.6
        rings.append(line)
    one = skin(rings, caps=False, closed=False).crease(180).paint(paint)
    # The other side folds along the same lines, or the two would cross.
    turned = [0, 3, 2, 1]
    behind = (-0.012 * np.sign(sum(f.normal[0] for f in one.faces)), 0, 0)
    return one + Shape(
        (
            f.copy(p=f.p[turned] + behind, q=f.q[turned], ids=tuple(f.ids[k] for k in turned))
            if len(f.p) == 4
            else f.copy(p=f.p[::-1] + behind, q=f.q[::-1], ids=f.ids[::-1])
        )
        for f in one.faces
    )


@model("w_boat_sail_a", height=15, **YACHT)
def under_sail():
    """Both sails set, a red top on the larger one."""

    def white(p, n):
        out = mix("#fbfaf5", "#e6e6e0", 0.6 * noise(p / 2.5, 3))
        out[np.abs((p[:, 1] / 1.9) % 1 - 0.5) > 0.485] *= 0.86
        out[(p[:, 1] > 10.6) & (p[:, 2] < 0.85)] = rgb("#d8402f")
        return out

    boat = sailing(12, 3.8, "#f5f5f2", "#d8402f", TEAK)
    boom = tube([(0, 2.35, 0.7), (0.35, 2.3, -4.4)], 0.07, 5).paint("#e4e7e8")
    main = cloth([(0.03, 2.5, 0.72), (0.03, 14.6, 0.68), (0.38, 2.45, -4.3)], 0.55, white, 6)
    jib = cloth([(0.02, 1.9, 5.5), (0.02, 13.2, 1.2), (0.7, 2.1, 0.9)], 0.5, white, 6)
    return sized(boat + boom + main + jib, 12, 15, 3.8)


@model("w_boat_sail_b", height=15, **YACHT)
def at_rest():
    """Navy blue, her sails rolled under covers."""
    boat = sailing(13, 3.8, "#27466f", "#f4f4f0", TEAK)
    cover = (
        skin([oval(0.06, 0.14, 6, 0), oval(0.17, 0.3, 6, 0.4), oval(0.12, 0.2, 6, 4.9)])
        .turn(-90, "x")
        .crease(80)
        .paint("#2f6fa8")
        .move(0, 2.5, 0.6)
    )
    boom = tube([(0, 2.3, 0.7), (0, 2.3, -4.7)], 0.07, 5).paint("#e4e7e8")
    furled = tube([(0, 1.9, 6.0), (0, 7.5, 3.5), (0, 13.2, 1.05)], (0.1, 0.13, 0.05), 5).paint(
        stripes("#f7f5ef", "#2f6fa8", 1.4, "y")
    )
    hood = extrude([(-1.9, 1.8), (-0.9, 1.8), (-1.1, 2.35), (-1.9, 2.45)], 2.0).turn(-90).paint("#2f6fa8")
    ball_ = ball(0.2, 7, 4).paint("#f2bd2c").move(1.85, 0.75, 1.5) + ball(0.2, 7, 4).paint("#f2bd2c").move(
        1.8, 0.75, -2.5
    )
    return sized(boat + cover + boom + furled + hood + ball_.both(), 13, 15, 3.8)


@model("w_reuzenrad", height=62, triangles=6000, dirt=0.05, detail=1.6)
def ferris_wheel():
    """Twenty-eight cabins in four colours; a star of lamps in the middle."""
    n, hub, r = 28, 33.0, 26.6
    white, part = "#f4f6f6", 360 / n
    a0, a1 = np.radians(90), np.radians(90 + part)
    p = lambda rad, a, z: (rad * np.cos(a), rad * np.sin(a), z)
    bar = lambda a, b, w: tube([a, b], w, 4, caps=False)

    slice_ = (
        (bar(p(r, a0, 1.5), p(r, a1, 1.5), 0.24) + bar(p(r - 2.2, a0, 1.5), p(r - 2.2, a1, 1.5), 0.14))
        .both("z")
        .paint(white)
    )
    slice_ += (bar(p(r, a0, 1.5), p(r - 2.2, a1, 1.5), 0.1)).both("z").paint("#e0503a")
    slice_ += bar(p(r, a0, 1.5), p(r, a0, -1.5), 0.13).paint(white)
    spoke = tube([p(1.6, a0, 2.2), p(r, a0, 1.5)], 0.09, 3, caps=False).both("z").paint(white)
    slice_ += spoke

    def cabin(colour):
        def paint(p_, n_):
            out = colour_of(colour, p_, n_)[:, :3].copy()
            y = p_[:, 1]
            pane = (y > 0.95) & (y < 2.05)
            out[pane] = mix("#2b3f50", "#a9cadb", step(0.8, 2.2, y))[pane]
            out[pane & (np.abs((np.arctan2(p_[:, 2], p_[:, 0]) * 4 / np.pi) % 1 - 0.5) > 0.44)] = rgb(WHITE)
            out[y > 2.12] = rgb(WHITE)
            return out

        body = (
            lathe([(0.7, 0), (1.25, 0.45), (1.3, 2.1), (0.85, 2.55), (0.1, 2.75)], 8).crease(40).paint(paint)
        )
        return body + tube([(0, 2.6, 0), (0, 3.3, 0)], 0.1, 4, caps=False).paint(white)

    kinds = [cabin(c) for c in ("#e0503a", "#f2bd2c", "#2f8fa8", "#f4f4f0")]
    wheel_ = slice_.around(n, "z")
    cabins = Shape()
    for k in range(n):
        x, y, _ = p(r, np.radians(90 + part * k), 0)
        cabins += kinds[k % 4].move(x, y - 3.2, 0)
    axle = cylinder(1.5, 7.4, 12, 0.2).turn(90, "x").move(0, 0, -3.7).paint("#d9dcdc")

    def star(p_, n_):
        d, a = np.hypot(p_[:, 0], p_[:, 1]), np.arctan2(p_[:, 1], p_[:, 0])
        arm = d < 3.4 + 2.2 * np.cos(a * 8)
        return mix("#2f5d8c", mix("#ffd23a", "#fff6c8", step(3, 0, d)), arm * 1.0)

    disc = cylinder(5.6, 0.24, 16).turn(90, "x").paint("#2f5d8c").paint(raw(star), "front").move(0, 0, 2.25)
    turning = (wheel_ + cabins + axle + disc + disc.turn(180)).move(y=hub)
    leg = tube([(0, hub, 3.6), (13.5, 0, 7.0)], (0.62, 0.85), 8).paint(white)
    brace = tube([(8.2, 13, 5.65), (-8.2, 13, 5.65)], 0.3, 6).paint("#e0503a")
    frame = (leg.both() + brace).both("z")
    deck = box(21, 1.3, 12).without("bottom").paint(lambda p_, n_: mix("#d9d5cc", "#e0503a", (np.abs(n_[:, 1]) < 0.5) & (p_[:, 1] > 0.95))).paint(boards("#b98f5e", 0.5, "x"), "top").detail(0.4)  # fmt: skip
    hut = box(3.2, 2.8, 2.6).without("bottom").paint(lambda p_, n_: mix(mix("#f4f4f0", "#e0503a", np.floor(p_[:, 0] / 0.4 + p_[:, 2] / 0.4) % 2), "#2b3f50", (np.abs(p_[:, 1] - 1.6) < 0.5) & (n_[:, 2] > 0.5) & (np.abs(p_[:, 0]) < 1.1)))  # fmt: skip
    top = skin([oval(2.5, 2.1, 4, 2.8), oval(0.1, 0.1, 4, 4.4)]).paint("#2f8fa8")
    stairs = (
        extrude([(0, 0), (2.6, 0), (0, 1.3)], 6)
        .turn(-90)
        .without("bottom")
        .paint(stripes("#d9d5cc", "#a9a59c", 0.33, "z"))
        .move(0, 0, 6)
    )
    out = turning + frame + deck + (hut + top).move(7.2, 1.3, 3.6) + stairs
    lo, hi = out.size
    return out.scale(1, 62 / hi[1], 1)


build("boats")
