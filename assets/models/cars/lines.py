"""Curves and outlines from which a car is drawn: heights and widths along its length, and closed
outlines in one of its three views. x points to the car's left, y up, z forward (m)."""

import numpy as np


def curve(*points):
    """A smooth line through (z, value) points that never overshoots them."""
    z, v = (np.array(a, float) for a in zip(*sorted(points)))
    h = np.diff(z)
    d = np.diff(v) / h
    m = np.zeros(len(z))
    m[0], m[-1] = d[0], d[-1]
    for i in range(1, len(z) - 1):
        if d[i - 1] * d[i] > 0:
            a, b = 2 * h[i] + h[i - 1], h[i] + 2 * h[i - 1]
            m[i] = (a + b) / (a / d[i - 1] + b / d[i])

    def at(q):
        q = np.clip(q, z[0], z[-1])
        i = np.clip(np.searchsorted(z, q) - 1, 0, len(h) - 1)
        t = (q - z[i]) / h[i]
        return (
            v[i] * (1 + 2 * t) * (1 - t) ** 2
            + v[i + 1] * t * t * (3 - 2 * t)
            + h[i] * (m[i] * t * (1 - t) ** 2 - m[i + 1] * t * t * (1 - t))
        )

    return at


def rounded(points, radius=0.03, steps=6):
    """A closed outline with its corners rounded; a point may carry a radius of its own."""
    pts = [(np.array(p[:2], float), p[2] if len(p) > 2 else radius) for p in points]
    out = []
    for i, (p, r) in enumerate(pts):
        a, b = pts[i - 1][0] - p, pts[(i + 1) % len(pts)][0] - p
        la, lb = np.hypot(*a), np.hypot(*b)
        a, b = a / la, b / lb
        half = np.arccos(np.clip(a @ b, -1, 1)) / 2
        cut = min(r / np.tan(half), 0.49 * la, 0.49 * lb) if r > 0 else 0
        if cut < 1e-4 or half > 1.55:
            out.append(p)
            continue
        for t in np.linspace(0, 1, steps + 1):
            out.append(p + a * cut * (1 - t) ** 2 + b * cut * t * t)
    return np.array(out)


def smooth(points, steps=6):
    """A closed outline that runs smoothly through its points."""
    p = np.array(points, float)
    out = []
    for i in range(len(p)):
        a, b, c, d = (p[(i + k) % len(p)] for k in (-1, 0, 1, 2))
        for t in np.arange(steps) / steps:
            out.append(b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a))))
    return np.array(out)


def distance(outline, q):
    """Distance of points to a closed outline, negative inside."""
    a = np.asarray(outline, float)
    b = np.roll(a, -1, axis=0)
    best = np.full(len(q), 1e9)
    inside = np.zeros(len(q), bool)
    for p0, p1 in zip(a, b):
        e, w = p1 - p0, q - p0
        t = np.clip((w @ e) / max(e @ e, 1e-12), 0, 1)
        best = np.minimum(best, ((w - t[:, None] * e) ** 2).sum(1))
        if p0[1] != p1[1]:
            over = (p0[1] > q[:, 1]) != (p1[1] > q[:, 1])
            inside ^= over & (w[:, 0] < e[0] * w[:, 1] / e[1])
    return np.where(inside, -1, 1) * np.sqrt(best)


def view(axes):
    """Outlines seen along one axis: gives the function of the surface's points that cuts them out."""

    def region(outline, *limits):
        def f(P):
            d = distance(outline, P[:, axes])
            for limit in limits:
                d = np.maximum(d, limit(P))
            return d

        return f

    return region


SIDE = view([2, 1])
TOP = view([2, 0])
FRONT = view([0, 1])


def ahead(z):
    """Only what lies before z."""
    return lambda P: z - P[:, 2]


def behind(z):
    return lambda P: P[:, 2] - z


def above(y):
    return lambda P: y - P[:, 1]


def below(y):
    return lambda P: P[:, 1] - y


def outside(x):
    return lambda P: x - P[:, 0]


def inside(x):
    return lambda P: P[:, 0] - x


def both(*fs):
    """What lies in all of them."""
    return lambda P: np.max([f(P) for f in fs], axis=0)


def either(*fs):
    return lambda P: np.min([f(P) for f in fs], axis=0)


def grown(f, by):
    return lambda P: f(P) - by


def circle(z, y, r):
    return lambda P: np.hypot(P[:, 2] - z, P[:, 1] - y) - r


class Plane:
    """Looks at the surface from any side: outlines in metres around an origin, u to the viewer's
    right and v up; only what lies within `deep` of the plane is meant."""

    def __init__(self, origin, normal, up=(0, 1, 0), deep=0.3):
        unit = lambda a: a / np.linalg.norm(a)
        self.o = np.array(origin, float)
        self.n = unit(np.array(normal, float))
        up = np.array(up, float)
        self.v = unit(up - self.n * (up @ self.n))
        self.u = np.cross(self.v, self.n)
        self.deep = deep

    def flat(self, P):
        q = P - self.o
        return np.c_[q @ self.u, q @ self.v]

    def __call__(self, outline):
        return lambda P: np.maximum(
            distance(outline, self.flat(P)), np.abs((P - self.o) @ self.n) - self.deep
        )

    def circle(self, u, v, r, r2=None):
        """A disc, or a ring from r to r2."""

        def f(P):
            d = np.hypot(*(self.flat(P) - [u, v]).T)
            d = d - r if r2 is None else np.maximum(d - r2, r - d)
            return np.maximum(d, np.abs((P - self.o) @ self.n) - self.deep)

        return f


def mirror(points):
    """An outline across the middle from its left half, which begins and ends at the middle."""
    p = [tuple(q) for q in points]
    return p + [(-q[0], *q[1:]) for q in p[::-1] if abs(q[0]) > 1e-6]


def pane(z0, bow0, x0, z1, bow1, x1, r=0.05):
    """A windscreen or rear window from above (z, x): its edges bow forward by so much in the middle."""
    t = np.linspace(-1, 1, 13)
    a = [(z0 + bow0 * (1 - q * q), x0 * q) for q in t]
    b = [(z1 + bow1 * (1 - q * q), x1 * q) for q in t[::-1]]
    sharp = lambda line: [(*p, r if i in (0, 12) else 0) for i, p in enumerate(line)]
    return rounded(sharp(a) + sharp(b))


def stroke(points, width):
    """The outline of a line of some width."""
    p = np.array(points, float)
    d = np.gradient(p, axis=0)
    n = np.c_[-d[:, 1], d[:, 0]] / np.linalg.norm(d, axis=1)[:, None] * np.reshape(width, (-1, 1)) / 2
    return np.vstack([p + n, (p - n)[::-1]])


def ends(points, radius=0.05):
    """An outline as seen from the front or the back (x, y). When it begins and ends in the middle it
    is the left half of one."""
    if abs(points[0][0]) < 1e-9 and abs(points[-1][0]) < 1e-9:
        points = [(*p[:2], 0.0) if abs(p[0]) < 1e-9 else p for p in mirror(points)]
    return FRONT(rounded(points, radius))


def top(points, radius=0.05):
    """The same from above, in (x, z)."""
    if abs(points[0][0]) < 1e-9 and abs(points[-1][0]) < 1e-9:
        points = [(*p[:2], 0.0) if abs(p[0]) < 1e-9 else p for p in mirror(points)]
    return view([0, 2])(rounded(points, radius))


def side(points, radius=0.05):
    return SIDE(rounded(points, radius))
