"""The left half of a body's surface: a fine mesh into which windows, lamps, panel gaps and wheel
arches are cut along exact lines. Every face knows its colour, every vertex its normal."""

import numpy as np

PAINT = (255, 0, 255)
GLASS = (13, 18, 33)
CARBON = (20, 22, 25)
GRILLE = (5, 5, 5)
CHROME = (219, 222, 230)
BLACK = (2, 2, 2)
RUBBER = (8, 8, 8)
STEEL = (110, 112, 118)
SILVER = (165, 168, 176)
AMBER = (235, 92, 6)
RED = (150, 4, 6)
WHITE = (225, 228, 235)


def unit(a):
    return a / np.maximum(np.linalg.norm(a, axis=-1, keepdims=True), 1e-12)


def shade(P, F, angle=40):
    """Loose corners with smooth normals; edges sharper than the angle (degrees) stay sharp.
    Gives points, normals and faces."""
    n = np.cross(P[F[:, 1]] - P[F[:, 0]], P[F[:, 2]] - P[F[:, 0]])
    u = unit(n)
    key = np.unique(np.round(P[F.ravel()] * 5000).astype(np.int64), axis=0, return_inverse=True)[1]
    key = key.ravel()
    order = np.argsort(key, kind="stable")
    starts = np.flatnonzero(np.r_[True, np.diff(key[order]) > 0, True])
    N = np.zeros((len(F) * 3, 3))
    limit = np.cos(np.radians(angle))
    for a, b in zip(starts[:-1], starts[1:]):
        corner = order[a:b]
        face = corner // 3
        near = (u[face] @ u[face].T) >= limit
        # All faces that hang together by soft edges share one normal.
        for _ in range(3):
            near = near @ near
        N[corner] = near.astype(float) @ n[face]
    return P[F.ravel()], unit(N), np.arange(len(F) * 3).reshape(-1, 3)


class Skin:
    def __init__(self, P, F, colour=PAINT):
        self.P = np.asarray(P, float)
        self.F = np.asarray(F, int)
        self.C = np.tile(np.array(colour, int), (len(self.F), 1))
        self.renormal()

    def renormal(self):
        n = np.cross(self.P[self.F[:, 1]] - self.P[self.F[:, 0]], self.P[self.F[:, 2]] - self.P[self.F[:, 0]])
        N = np.zeros_like(self.P)
        for k in range(3):
            np.add.at(N, self.F[:, k], n)
        on = np.abs(self.P[:, 0]) < 1e-5
        N[on, 0] = 0
        self.N = unit(N)

    def move(self, f):
        """Shapes the surface before anything is cut: f(P, N) gives the new points."""
        on = np.abs(self.P[:, 0]) < 1e-5
        self.P = f(self.P, self.N)
        self.P[on, 0] = 0
        self.renormal()

    def cut(self, f, snap=0.08):
        """Puts an edge wherever f passes zero; gives which faces lie inside (f < 0)."""
        v = f(self.P).astype(float)
        e = np.sort(np.concatenate([self.F[:, [0, 1]], self.F[:, [1, 2]], self.F[:, [2, 0]]]), 1)
        e = e[(v[e[:, 0]] * v[e[:, 1]]) < 0]
        if len(e):
            # A line that passes close to a vertex goes through it: no needles.
            t = v[e[:, 0]] / (v[e[:, 0]] - v[e[:, 1]])
            v[e[t < snap, 0]] = 0
            v[e[t > 1 - snap, 1]] = 0
            e = np.unique(e[(v[e[:, 0]] * v[e[:, 1]]) < 0], axis=0)
        if len(e):
            a, b = e[:, 0], e[:, 1]
            t = (v[a] / (v[a] - v[b]))[:, None]
            n = len(self.P)
            self.P = np.vstack([self.P, self.P[a] * (1 - t) + self.P[b] * t])
            self.N = np.vstack([self.N, unit(self.N[a] * (1 - t) + self.N[b] * t)])
            v = np.r_[v, np.zeros(len(e))]
            codes = a * n + b

            def on(p, q):
                lo, hi = np.minimum(p, q), np.maximum(p, q)
                return n + np.searchsorted(codes, lo * n + hi)

            s = np.sign(v)[self.F]
            mixed = (s.min(1) < 0) & (s.max(1) > 0)
            F, C, s = self.F[mixed], self.C[mixed], s[mixed]
            new, col = [self.F[~mixed]], [self.C[~mixed]]
            zero = (s == 0).any(1)
            alone = np.where(zero, np.argmax(s == 0, 1), np.argmax(s == -np.sign(s.sum(1))[:, None], 1))
            r = (alone[:, None] + np.arange(3)) % 3
            F = np.take_along_axis(F, r, 1)
            G, D = F[zero], C[zero]
            if len(G):
                m = on(G[:, 1], G[:, 2])
                new += [np.c_[G[:, 0], G[:, 1], m], np.c_[G[:, 0], m, G[:, 2]]]
                col += [D, D]
            G, D = F[~zero], C[~zero]
            if len(G):
                p, q = on(G[:, 0], G[:, 1]), on(G[:, 0], G[:, 2])
                new += [np.c_[G[:, 0], p, q], np.c_[p, G[:, 1], G[:, 2]], np.c_[p, G[:, 2], q]]
                col += [D, D, D]
            self.F, self.C = np.vstack(new), np.vstack(col)
        return v[self.F].sum(1) < 0

    def has(self, *colours):
        return np.any([(self.C == np.array(c)).all(1) for c in colours], axis=0)

    def paint(self, f, colour, on=(PAINT,)):
        """Colours what lies inside, where it has one of the colours `on`."""
        m = self.cut(f)
        if on:
            m &= self.has(*on)
        self.C[m] = colour
        return self

    def gap(self, f, *where, width=0.007, colour=BLACK, on=(PAINT,)):
        """The seam between two panels, along the edge of f, where all of `where` are below 0."""
        self.cut(lambda P: f(P) - width / 2)
        self.cut(lambda P: f(P) + width / 2)
        v = f(self.P)[self.F].mean(1)
        m = np.abs(v) < width / 2
        for limit in where:
            m &= limit(self.P[self.F].mean(1)) < 0
        if on:
            m &= self.has(*on)
        self.C[m] = colour
        return self

    def sink(self, f, to, wall=BLACK, floor=None, on=None):
        """Lowers what lies inside to new points (an offset, or a function of points and normals)
        and closes the walls around it."""
        m = self.cut(f)
        if on:
            m &= self.has(*on)
        return self.sink_faces(m, to, wall, floor)

    def sink_faces(self, m, to, wall=BLACK, floor=None, rim=None):
        """`rim` tells by their middles which edges of the faces get a wall, where these faces no
        longer hang together with the rest."""
        if not m.any():
            return self
        inner = self.F[m]
        e = np.vstack([inner[:, [0, 1]], inner[:, [1, 2]], inner[:, [2, 0]]])
        n = len(self.P)
        rest = self.F[~m]
        r = np.vstack([rest[:, [0, 1]], rest[:, [1, 2]], rest[:, [2, 0]]])
        if rim:
            edge = e[~np.isin(e[:, 0] * n + e[:, 1], e[:, 1] * n + e[:, 0])]
            edge = edge[rim(self.P[edge].mean(1))]
        else:
            edge = e[np.isin(e[:, 0] * n + e[:, 1], r[:, 1] * n + r[:, 0])]
        used = np.unique(inner)
        P0, N0 = self.P[used], self.N[used]
        P1 = to(P0, N0) if callable(to) else P0 + np.array(to)
        P1[np.abs(P0[:, 0]) < 1e-5, 0] = 0
        where = np.full(n, -1)
        where[used] = n + np.arange(len(used))
        self.P, self.N = np.vstack([self.P, P1]), np.vstack([self.N, N0])
        self.F[m] = where[inner]
        if callable(to):
            f = self.F[m]
            v = np.cross(self.P[f[:, 1]] - self.P[f[:, 0]], self.P[f[:, 2]] - self.P[f[:, 0]])
            N1 = np.zeros_like(self.N)
            for k in range(3):
                np.add.at(N1, f[:, k], v)
            self.N[n:] = unit(N1[n:])
        if floor is not None:
            self.C[m] = floor
        a, b = edge[:, 0], edge[:, 1]
        walls = np.vstack([np.c_[a, b, where[a]], np.c_[b, where[b], where[a]]])
        self.add(self.P, walls, wall)
        return self

    def add(self, P, F, colour, angle=40):
        """More faces, with normals of their own."""
        P, N, F = shade(np.asarray(P, float), np.asarray(F, int), angle)
        self.F = np.vstack([self.F, F + len(self.P)])
        self.P, self.N = np.vstack([self.P, P]), np.vstack([self.N, N])
        self.C = np.vstack([self.C, np.tile(np.array(colour, int), (len(F), 1))])
        return self

    def drop(self, f):
        m = self.cut(f)
        self.F, self.C = self.F[~m], self.C[~m]
        return self

    def close_below(self, y, colour=BLACK):
        """Draws the lower edge of the body to the middle, so that no one looks in from below."""
        e = np.vstack([self.F[:, [0, 1]], self.F[:, [1, 2]], self.F[:, [2, 0]]])
        n = len(self.P)
        _, same = np.unique(np.round(self.P * 20000).astype(np.int64), axis=0, return_inverse=True)
        w = same.ravel()[e]
        e = e[~np.isin(w[:, 0] * n + w[:, 1], w[:, 1] * n + w[:, 0]) & (w[:, 0] != w[:, 1])]
        e = e[(self.P[e][:, :, 1] < y).all(1) & (self.P[e][:, :, 0] > 1e-4).any(1)]
        a, b = self.P[e[:, 0]], self.P[e[:, 1]]
        a0, b0 = a * [0, 1, 1], b * [0, 1, 1]
        k = len(e)
        i = np.arange(k)
        F = np.vstack([np.c_[i + k, i, i + 2 * k], np.c_[i + k, i + 2 * k, i + 3 * k]])
        return self.add(np.vstack([a, b, a0, b0]), F, colour)
