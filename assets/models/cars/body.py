"""What all bodies have: arches over the wheels, windows in their rubber, mirrors, wipers, wings,
lettering. Works on the left half of a surface."""

import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree

from lines import *
from skin import *
from solids import *

# Dark glass of lamps: the game draws it as glass, wherever it lies.
LENS = (12, 17, 32)


def bump(d, width):
    return np.exp(-((d / width) ** 2))


def flares(wheels, amount, width=0.1, top=9.0):
    """Arches that stand out: wheels are (z, y, radius of the arch)."""

    def f(P, N):
        Q = P.copy()
        for z, y, r in wheels:
            d = np.hypot(P[:, 2] - z, P[:, 1] - y) - r
            side = np.clip((np.abs(N[:, 0]) - 0.2) / 0.5, 0, 1)
            Q[:, 0] += amount * bump(np.maximum(d, 0), width) * side * (P[:, 0] > 0.3)
        return Q

    return f


def wells(s, wheels, lip=0.022, colour=PAINT, deep=0.46, outline=None):
    """Cuts the arches and lines them. `outline` gives a shape other than round, as points around
    the wheel for a radius."""
    for z, y, r in wheels:
        f = SIDE(np.array(outline(r)) + [z, y]) if outline else circle(z, y, r)
        # Low bonnets lie within the same circle, farther in.
        m = s.cut(both(f, outside(0.7)))
        s.sink_faces(m, lambda P, N: P - [lip, 0, 0], colour)
        m = np.r_[m, np.zeros(len(s.F) - len(m), bool)]
        near = lambda M: f(M) > -0.004
        s.sink_faces(m, lambda P, N: np.c_[np.full(len(P), deep), P[:, 1:]], BLACK, BLACK, near)


def window(s, f, frame=0.014, glass=GLASS, rubber=RUBBER, deep=0.004, on=(PAINT,)):
    """Glass in a dark frame, a little below the metal."""
    s.paint(f, rubber, on)
    s.paint(grown(f, -frame), glass, (rubber,))
    if deep:
        on_glass = np.zeros(len(s.P), bool)
        on_glass[s.F[s.has(glass)].ravel()] = True
        d = np.clip(-f(s.P) / frame, 0, 1)
        s.P = s.P - s.N * (deep * d * on_glass)[:, None]
    return s


class Probe:
    """Finds points on the surface."""

    def __init__(self, s):
        self.tree = BVHTree.FromPolygons([Vector(p) for p in s.P], [tuple(int(i) for i in f) for f in s.F])

    def at(self, origin, direction):
        # The surface is the left half.
        side = np.array([-1 if origin[0] < 0 else 1, 1, 1])
        o = np.abs(np.array(origin, float) * [1, 0, 0]) + np.array(origin, float) * [0, 1, 1]
        o[0] = max(o[0], 1e-4)
        p, n, _, _ = self.tree.ray_cast(Vector(o), Vector(np.array(direction, float) * side))
        return (np.array(p) * side, np.array(n) * side) if p else (None, None)

    def front(self, x, y):
        return self.at((x, y, 4), (0, 0, -1))[0][2]

    def rear(self, x, y):
        return self.at((x, y, -4), (0, 0, 1))[0][2]

    def top(self, x, z):
        return self.at((x, 3, z), (0, -1, 0))[0][1]

    def side(self, y, z):
        return self.at((3, y, z), (-1, 0, 0))[0][0]

    def cling(self, shape, direction, lift=0.002):
        """Presses a flat shape onto the surface along a direction."""
        P, F = shape
        d = np.array(direction, float) / np.linalg.norm(direction)
        out = []
        for p in P:
            q, n = self.at(p - d * 1.0, d)
            out.append(p if q is None else q - d * lift)
        return np.array(out), F


def lifted(s, f, by=0.003, colour=(255, 255, 255), on=None):
    """Takes the surface within an outline as a part of its own, just above the body."""
    m = s.cut(f)
    if on:
        m &= s.has(*on)
    F = s.F[m]
    used, G = np.unique(F, return_inverse=True)
    part = Solid()
    part.P = s.P[used] + s.N[used] * by
    part.N, part.F = s.N[used].copy(), G.reshape(-1, 3)
    part.C = np.tile(np.array(colour, int), (len(F), 1))
    return part


def mirror_pair(at, colour=PAINT, size=1.0, stalk=(-0.09, -0.07, 0.0), square=2.6, stalk_colour=BLACK):
    """The left door mirror: a shell around `at`, on an arm toward the door (an offset)."""
    s = Solid()
    at = np.array(at, float)
    n = 14
    rings = []
    for t, k in (
        (0.0, 0.42),
        (0.04, 0.72),
        (0.16, 0.93),
        (0.45, 1.0),
        (0.75, 0.9),
        (0.94, 0.66),
        (1.0, 0.35),
    ):
        x = (t - 0.5) * 0.2 * size
        a = np.arange(n) / n * 2 * np.pi
        c, q = np.cos(a), np.sin(a)
        z = np.sign(c) * np.abs(c) ** (2 / square) * 0.062 * k * size
        y = np.sign(q) * np.abs(q) ** (2 / square) * 0.062 * k * size
        back = z < 0
        z = np.where(back, z * 0.45, z) - 0.03 * (t - 0.3) * size
        rings.append(np.c_[np.full(n, x), y, z] + at)
    s.put(loft(rings), colour, 55)
    # The glass looks back.
    g = [(-0.075, -0.038), (0.07, -0.035), (0.075, 0.035), (-0.065, 0.042)]
    o = rounded([(u * size, v * size) for u, v in g], 0.02 * size, 3)
    s.put(slab(o, 0.004, frame(at + [0, 0, -0.029 * size], (1, 0, -0.12), (0, 1, 0))), SILVER)
    arm = at + np.array(stalk)
    s.put(tube([arm, at + [-0.05 * size, -0.035 * size, 0.005]], [0.022, 0.016], 6), stalk_colour)
    return s


def wiper(probe, pivot, tip, colour=BLACK):
    """An arm with its blade on the windscreen, from above: points are (x, z)."""
    line = []
    for t in np.linspace(0, 1, 5):
        x, z = np.array(pivot) * (1 - t) + np.array(tip) * t
        line.append((x, probe.top(x, z) + 0.012, z))
    return tube(line, [0.008, 0.007, 0.006, 0.006, 0.004], 4)


def wing(span, z, y, chord, thick=0.12, camber=0.07, sweep=0.0, arch=0.0, tilt=8, n=9, taper=0.15):
    """A wing across the car."""
    prof = wing_profile(chord, thick * chord, camber)
    a = np.radians(tilt)
    prof = np.c_[
        prof[:, 0] * np.cos(a) + prof[:, 1] * np.sin(a),
        -prof[:, 0] * np.sin(a) + prof[:, 1] * np.cos(a),
    ]
    rings = []
    for t in np.linspace(-1, 1, n):
        k = 1 - taper * t * t
        rings.append(
            np.c_[
                np.full(len(prof), t * span),
                y + prof[:, 1] * k - arch * t**4,
                z + prof[:, 0] * k - sweep * t * t,
            ]
        )
    return loft(rings)


def splitter(probe, y, x_end, out=0.05, thick=0.018, back=0.35, at=None, n=9):
    """A lip that follows the nose from above; left and right in one piece."""
    pts = []
    for x in np.linspace(0, x_end, n):
        z = probe.front(x, at or y + 0.05)
        pts.append((x, z + out))
    pts.append((x_end + out * 0.6, pts[-1][1] - 0.12))
    pts.append((x_end + out * 0.6, pts[-1][1] - back))
    pts.append((0, pts[-1][1]))
    o = np.array(mirror(pts))
    return slab(o, thick, frame((0, y, 0), (1, 0, 0), (0, 0, 1)))


def badge(letter, at, r=0.045, plate=BLACK, ring=CHROME, ink=CHROME):
    """A hexagonal emblem in a frame."""
    s = Solid()
    a = np.arange(6) / 6 * 2 * np.pi + np.pi / 2
    hexagon = lambda k: np.c_[np.cos(a), np.sin(a)] * r * k
    s.put(slab(hexagon(1), 0.006, at, 0.002), ring)
    s.put(slab(hexagon(0.84), 0.0075, at), plate)
    s.put(letters(letter, r * 0.95, at, 0.0085, shear=0.15), ink)
    return s


def height_at(probe, plane, u, v):
    """How far the surface stands before a plane, there."""
    o = plane.o + plane.u * u + plane.v * v
    q, _ = probe.at(o + plane.n * 0.4, -plane.n)
    return 0.0 if q is None else float((q - o) @ plane.n)


def projector(probe, plane, u, v, r, deep=0.02, n=16):
    """The glass eye of a headlight in its bright ring, as deep below the surface as told, and the
    dark seat around it. Gives the lamp's part and the body's."""
    o = plane.o + plane.u * u + plane.v * v + plane.n * (height_at(probe, plane, u, v) - deep)
    at = frame(o, plane.u, plane.v)
    turn = lambda line: away((lambda P, F: (at(P), F))(*lathe(line, n, axis=2)), plane.n)
    eye, seat = Solid(), Solid()
    eye.put(turn([(0.0, r * 0.74), (r * 0.32, r * 0.5), (r * 0.42, 0)]), BLACK, 60)
    eye.put(turn([(0.0, r), (0.008, r * 0.97), (0.0, r * 0.82)]), BLACK, 60)
    seat.put(turn([(-0.03, r * 1.1), (-0.002, r * 1.0), (-0.002, r * 0.7)]), BLACK, 60)
    return eye, seat


def ribbon(probe, plane, points, width, deep=0.0, steps=4):
    """A band along a line in a plane that follows the surface, as deep below it as told."""
    pts = np.array(points, float)
    k = np.linspace(0, len(pts) - 1, (len(pts) - 1) * steps + 1)
    line = np.c_[[np.interp(k, np.arange(len(pts)), pts[:, a]) for a in (0, 1)]].T
    w = np.interp(k, np.arange(len(pts)), np.broadcast_to(width, len(pts)))
    edge = stroke(line, w)
    n = len(line)
    put = lambda u, v: (
        plane.o + plane.u * u + plane.v * v + plane.n * (height_at(probe, plane, u, v) - deep)
    )
    rows = [[put(*edge[i]), put(*edge[2 * n - 1 - i])] for i in range(n)]
    return away(loft(rows, closed=False), plane.n)


def exhaust(*where):
    """Tail pipes: (z, x, y, radius) each."""
    s = Solid()
    for p in where:
        shell, soot = pipe(*p)
        s.put(shell, CHROME, 60)
        s.put(soot, BLACK, 60)
    return s


def away(shape, direction):
    """Turns an open shape so that it faces a direction."""
    P, F = shape
    n = np.cross(P[F[:, 1]] - P[F[:, 0]], P[F[:, 2]] - P[F[:, 0]])
    return (P, F) if (n @ np.array(direction)).sum() > 0 else (P, F[:, ::-1])


def handle(s, z, y, length=0.17, height=0.028, tilt=0.0):
    """A door handle that lies flush in its hollow."""
    c, q = np.cos(tilt), np.sin(tilt)
    put = lambda a, b: (z + a * c - b * q, y + a * q + b * c)
    h = length / 2
    f = side(
        [put(-h, -height / 2), put(h, -height / 2), put(h, height / 2), put(-h, height / 2)],
        height * 0.45,
    )
    s.gap(f, outside(0.4))
    return s


def ring_on(probe, z, y, r=0.075, width=0.007, n=18):
    """The seam of a fuel flap on the left flank."""
    a = np.arange(n) / n * 2 * np.pi
    flat = lambda k: np.c_[np.full(n, 2.0), y + k * np.sin(a), z + k * np.cos(a)]
    P, F = loft([flat(r), flat(r - width)], closed=True, caps=(False, False))
    return probe.cling(away((P, F), (1, 0, 0)), (-1, 0, 0), 0.0015)


def lettering(probe, text, x, y, height, rear=True, squeeze=1.0, shear=0.0, lift=0.006):
    """Letters on the tail or the nose."""
    if rear:
        shape = letters(text, height, frame((x, y, -4), (-1, 0, 0), (0, 1, 0)), squeeze=squeeze, shear=shear)
        return probe.cling(shape, (0, 0, 1), lift)
    shape = letters(text, height, frame((x, y, 4), (1, 0, 0), (0, 1, 0)), squeeze=squeeze, shear=shear)
    return probe.cling(shape, (0, 0, -1), lift)


def emblem(probe, letter, y, r=0.045, rear=False, x=0.0):
    """The maker's hexagon on the nose or the tail, upright on its surface."""
    d = 1 if rear else -1
    p, n = probe.at((x, y, -4 * d), (0, 0, d))
    up = np.array([0, 1, 0.0]) - n * n[1]
    return badge(letter, frame(p - n * 0.001, np.cross(up, n), up), r)


def facing_plane(probe, x, y, normal, z=None, up=(0, 1, 0), deep=0.3, flush=False):
    """A plane that touches the surface where one looks at it along the normal through a point.
    `flush` gives it the surface's own direction there."""
    n = np.array(normal, float) / np.linalg.norm(normal)
    o = np.array((x, y, 2.0 if z is None else z), float)
    q, own = probe.at(o + n * 1.5, -n)
    if flush and own is not None:
        n = own
    return Plane(q if q is not None else o, n, up, deep)


def disc_on(probe, x, y, r, r2=0.0, rear=True, lift=0.005, n=20):
    """A flat disc, or a ring from r2 to r, on the tail or the nose."""
    d = 1 if rear else -1
    a = np.arange(n) / n * 2 * np.pi
    ring = lambda k: np.c_[x + k * np.cos(a), y + k * np.sin(a), np.full(n, -4.0 * d)]
    if r2:
        P, F = loft([ring(r), ring(r2)], caps=(False, False))
    else:
        P, F = ring(r), np.array([(0, i, i + 1) for i in range(1, n - 1)])
    return probe.cling(away((P, F), (0, 0, -d)), (0, 0, d), lift)


def edge_line(s, line, out, z0, z1, above=0.2, below=0.06, soft=0.3):
    """A folded line along the flank that stands out by so much and fades over these heights (m)."""
    s.cut(lambda P: np.where(P[:, 0] > 0.5, P[:, 1] - line(P[:, 2]), 1.0))

    def f(P, N):
        d = P[:, 1] - line(P[:, 2])
        k = np.clip((P[:, 2] - z0) / soft, 0, 1) * np.clip((z1 - P[:, 2]) / soft, 0, 1)
        k = k * k * (3 - 2 * k) * (P[:, 0] > 0.5) * np.clip(np.abs(N[:, 0]) * 2 - 0.4, 0, 1)
        Q = P.copy()
        Q[:, 0] += out * k * np.where(d > 0, np.exp(-d / above), np.exp(d / below))
        return Q

    s.move(f)


def box_flares(s, arches, width=0.08, out=0.045, colour=PAINT, keep=0.16, bolts=7):
    """Wide arches bolted over the old ones; gives the bolts."""
    screws = Solid()
    for z, y, r in arches:
        ring = both(circle(z, y, r + width), outside(0.5), above(keep))
        s.sink(
            ring,
            lambda P, N: (P + np.c_[out * np.clip(1.25 - 0.5 * (P[:, 1] - y) / r, 0.6, 1.1), 0 * P[:, 1:]]),
            colour,
        )
        p = Probe(s)
        for a in np.linspace(0.25, np.pi - 0.25, bolts):
            c = np.array([2, y + np.sin(a) * (r + width * 0.62), z + np.cos(a) * (r + width * 0.62)])
            b = np.arange(6) / 6 * 2 * np.pi
            P = np.c_[np.full(6, 2.0), c[1] + 0.009 * np.sin(b), c[2] + 0.009 * np.cos(b)]
            F = np.array([(0, i, i + 1) for i in range(1, 5)])
            screws.put(p.cling(away((P, F), (1, 0, 0)), (-1, 0, 0), 0.004), STEEL)
    return screws


def turn_in(at, line, n=14):
    """A turned shape around the viewing line of a frame: (toward the viewer, radius)."""
    P, F = fix(lathe(line, n, axis=2), (0, 0), False)
    return at(P), F


def lathe_y(line, middle, n=20):
    """A turned shape standing upright, seen from above and outside: (height, radius)."""
    P, F = lathe(line, n, (0, 0, 0), axis=1)
    m = P[F].mean(1)
    k = np.cross(P[F[:, 1]] - P[F[:, 0]], P[F[:, 2]] - P[F[:, 0]])
    c = np.array([0, np.mean([h for h, _ in line]), 0])
    r = np.maximum(np.hypot(m[:, 0], m[:, 2]), 1e-6)
    ref = (m - c) - (m * [1, 0, 1]) / r[:, None] * 0.3
    return (P + np.array(middle), F) if (k * ref).sum() > 0 else (P + np.array(middle), F[:, ::-1])


def wings_badge(probe, y, width=0.17, rear=False):
    """Mervald's wings."""
    half = [
        (0, -0.02),
        (0.016, -0.004),
        (0.085, 0.012),
        (0.07, 0.0),
        (0.055, -0.002),
        (0.06, -0.01),
        (0.042, -0.012),
        (0.03, -0.022),
        (0.012, -0.034),
        (0, -0.046),
    ]
    half = [(x * width / 0.17, (v + 0.02) * width / 0.17) for x, v in half]
    d = 1 if rear else -1
    p, n = probe.at((0, y, -4 * d), (0, 0, d))
    up = np.array([0, 1, 0.0]) - n * n[1]
    return slab(np.array(mirror(half)), 0.008, frame(p - n * 0.001, np.cross(up, n), up), 0.002)
