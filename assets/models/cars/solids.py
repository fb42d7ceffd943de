"""Small solid parts: mirrors, wings, exhausts, badges, bars. Each gives points and faces that look
outward."""

import bpy
import numpy as np
from mathutils.geometry import tessellate_polygon

from skin import BLACK, Skin, unit


class Solid(Skin):
    """A collection of parts with their colours."""

    def __init__(self):
        self.P, self.N = np.zeros((0, 3)), np.zeros((0, 3))
        self.F, self.C = np.zeros((0, 3), int), np.zeros((0, 3), int)
        self.T = None

    def put(self, shape, colour=BLACK, angle=40):
        P, F = shape
        if len(F):
            self.add(P, F, colour, angle)
        return self


def outward(P, F):
    """A closed shape with its faces turned outward."""
    a, b, c = (P[F[:, k]] - P.mean(0) for k in range(3))
    return (P, F) if np.einsum("ij,ij->", a, np.cross(b, c)) > 0 else (P, F[:, ::-1])


def join(*shapes):
    P, F, n = [], [], 0
    for p, f in shapes:
        P.append(p)
        F.append(f + n)
        n += len(p)
    return np.vstack(P), np.vstack(F)


def loft(rings, caps=(True, True), closed=True):
    """A skin over rings of equally many points."""
    R = np.asarray(rings, float)
    n, m, _ = R.shape
    F = []
    for i in range(n - 1):
        for j in range(m if closed else m - 1):
            a, b = i * m + j, i * m + (j + 1) % m
            F += [(a, b, b + m), (a, b + m, a + m)]
    for end, on in ((0, caps[0]), (n - 1, caps[1])):
        if on and closed:
            for t in tessellate_polygon([[tuple(p) for p in R[end]]]):
                t = [end * m + k for k in t]
                F.append(t)
    P, F = R.reshape(-1, 3), np.array(F)
    if closed and all(caps):
        P, F = consistent(P, F)
        return outward(P, F)
    return P, F


def consistent(P, F):
    """Turns the faces of a closed shape all the same way."""
    F = [tuple(int(i) for i in f) for f in F]
    by = {}
    for k, f in enumerate(F):
        for a, b in zip(f, f[1:] + f[:1]):
            by.setdefault(frozenset((a, b)), []).append(k)
    done, stack = {0}, [0]
    while stack:
        k = stack.pop()
        f = F[k]
        for a, b in zip(f, f[1:] + f[:1]):
            for o in by[frozenset((a, b))]:
                if o in done:
                    continue
                g = F[o]
                if (a, b) in zip(g, g[1:] + g[:1]):
                    F[o] = g[::-1]
                done.add(o)
                stack.append(o)
    return P, np.array(F)


def frame(origin, x, y):
    """Places points that lie in a plane of its own: x to the right, y up, z toward the viewer."""
    x = unit(np.array(x, float))
    y = np.array(y, float)
    y = unit(y - x * (x @ y))
    M = np.stack([x, y, np.cross(x, y)])
    return lambda P: np.asarray(P, float) @ M + np.array(origin, float)


def slab(outline, thick, at, bevel=0.0):
    """A plate of any outline in the plane of the frame `at`; its front edge may be bevelled."""
    o = np.asarray(outline, float)
    ring = lambda p, z: np.c_[p, np.full(len(p), z)]
    rings = [ring(o, 0), ring(o, thick - bevel)]
    if bevel:
        a, b = o - np.roll(o, 1, 0), np.roll(o, -1, 0) - o
        n = unit(unit(np.c_[a[:, 1], -a[:, 0]]) + unit(np.c_[b[:, 1], -b[:, 0]]))
        area = (o[:, 0] * np.roll(o[:, 1], -1) - np.roll(o[:, 0], -1) * o[:, 1]).sum()
        rings.append(ring(o - n * bevel * np.sign(area), thick))
    return loft([at(r) for r in rings])


def box(middle, size, bevel=0.004):
    """A block, its edges broken so that they catch the light."""
    m, h = np.array(middle, float), np.array(size, float) / 2
    b = min(bevel, 0.45 * h.min() * 2)
    pts, idx = [], {}
    F = []
    if b <= 0:
        sx, sy = np.array([-1, 1, 1, -1]), np.array([-1, -1, 1, 1])
        return loft([np.c_[m[0] + sx * h[0], m[1] + sy * h[1], np.full(4, m[2] + z * h[2])] for z in (-1, 1)])
    for s in np.ndindex(2, 2, 2):
        s = np.array(s) * 2 - 1
        for a in range(3):
            q = s * (h - b)
            q[a] = s[a] * h[a]
            idx[(tuple(s), a)] = len(pts)
            pts.append(m + q)
    for a in range(3):
        u, v = (a + 1) % 3, (a + 2) % 3
        for sa in (-1, 1):

            def c(su, sv):
                s = [0, 0, 0]
                s[a], s[u], s[v] = sa, su, sv
                return tuple(s)

            q = [idx[(c(*k), a)] for k in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
            F += [(q[0], q[1], q[2]), (q[0], q[2], q[3])]
            for sb in (-1, 1):
                s0, s1 = [0, 0, 0], [0, 0, 0]
                s0[a] = s1[a] = sa
                s0[u] = s1[u] = sb
                s0[v], s1[v] = -1, 1
                q = [
                    idx[(tuple(s0), a)],
                    idx[(tuple(s1), a)],
                    idx[(tuple(s1), u)],
                    idx[(tuple(s0), u)],
                ]
                F += [(q[0], q[1], q[2]), (q[0], q[2], q[3])]
    for s in np.ndindex(2, 2, 2):
        s = tuple(np.array(s) * 2 - 1)
        F.append(tuple(idx[(s, a)] for a in range(3)))
    return outward(*consistent(np.array(pts), np.array(F)))


def tile(middle, width, height, deep=0.02, out=(0, 0, 1)):
    """A small block of which only the front and the edges are seen."""
    m = np.array(middle, float)
    w, h = width / 2, height / 2
    d = np.array(out, float)
    x = np.cross((0, 1, 0), d)
    q = lambda k, z: [
        m + x * a * w * k + np.array([0, b * h * k, 0]) + d * z
        for a, b in ((-1, -1), (1, -1), (1, 1), (-1, 1))
    ]
    P = np.array(q(1, -deep) + q(0.94, 0))
    F = [(4, 5, 6), (4, 6, 7)]
    for i in range(4):
        j = (i + 1) % 4
        F += [(i, j, j + 4), (i, j + 4, i + 4)]
    return P, np.array(F)


def round_ring(middle, rx, ry, n, at, power=2.0, turn=0.0):
    """An oval (power 2) to a rounded rectangle (4 and more) in a frame."""
    a = np.arange(n) / n * 2 * np.pi + turn
    c, s = np.cos(a), np.sin(a)
    p = np.c_[
        np.sign(c) * np.abs(c) ** (2 / power) * rx,
        np.sign(s) * np.abs(s) ** (2 / power) * ry,
        0 * a,
    ]
    return at(p + np.array(middle, float))


def tube(path, radius, n=8, caps=(True, True)):
    p = np.array(path, float)
    r = np.broadcast_to(radius, len(p))
    rings = []
    x = None
    for i in range(len(p)):
        d = unit(p[min(i + 1, len(p) - 1)] - p[max(i - 1, 0)])
        # Carried along from ring to ring, or the tube would wring itself.
        side = np.cross((0, 1, 0) if abs(d[1]) < 0.9 else (0, 0, 1), d) if x is None else x - d * (x @ d)
        x = unit(side)
        rings.append(round_ring((0, 0, 0), r[i], r[i], n, frame(p[i], x, np.cross(d, x))))
    return loft(rings, caps)


def lathe(profile, n=24, middle=(0, 0, 0), axis=0, sweep=None):
    """Turns a line of (along the axis, radius) points round; the line's left side is the outside."""
    a = np.arange(n) / n * 2 * np.pi
    rows = []
    for x, r in profile:
        q = np.zeros((n, 3))
        q[:, axis] = x
        q[:, (axis + 1) % 3] = r * np.cos(a)
        q[:, (axis + 2) % 3] = r * np.sin(a)
        rows.append(q + np.array(middle, float))
    P = np.vstack(rows)
    F = []
    for i in range(len(profile) - 1):
        for j in range(n):
            a_, b_ = i * n + j, i * n + (j + 1) % n
            tri = [(a_, b_, b_ + n), (a_, b_ + n, a_ + n)]
            if profile[i][1] < 1e-6:
                tri = [(a_, b_ + n, a_ + n)]
            elif profile[i + 1][1] < 1e-6:
                tri = [(a_, b_, b_ + n)]
            F += tri
    return P, np.array(F)


def pipe(z, x, y, r, length=0.14, n=16):
    """The end of an exhaust, looking backward: polished outside, sooty inside."""
    out = [(z + length, r), (z + 0.004, r), (z, r * 0.97), (z + 0.002, r * 0.9)]
    inn = [(z + 0.002, r * 0.9), (z + length * 0.8, r * 0.84), (z + length * 0.8, 0)]
    turn = lambda line: lathe([(b, c) for b, c in line], n, (x, y, 0), axis=2)
    return fix(turn(out), (x, y), False), fix(turn(inn), (x, y), True)


def fix(shape, centre, inward):
    """Turns the faces of a tube along z out or in."""
    P, F = shape
    m = P[F].mean(1)
    n = np.cross(P[F[:, 1]] - P[F[:, 0]], P[F[:, 2]] - P[F[:, 0]])
    d = (n[:, :2] * (m[:, :2] - np.array(centre))).sum(1).sum()
    return (P, F) if (d > 0) != inward else (P, F[:, ::-1])


def wing_profile(chord, thick, camber=0.06, n=7):
    """Section of a wing turned over (it pushes down): (z, y), nose forward."""
    t = (1 - np.cos(np.linspace(0, np.pi, n))) / 2
    half = thick * 2.6 * (0.35 * np.sqrt(t) * (1 - t) + 0.25 * t * (1 - t))
    line = -4 * camber * chord * t * (1 - t)
    z = chord * (0.5 - t)
    up = np.c_[z, line + half]
    down = np.c_[z, line - half][1:-1][::-1]
    return np.vstack([up, down])


def letters(text, height, at, depth=0.0, squeeze=1.0, shear=0.0):
    """Flat lettering in a frame, its middle at the origin."""
    c = bpy.data.curves.new("t", "FONT")
    c.body, c.size, c.resolution_u, c.fill_mode = text, 1, 3, "FRONT"
    c.align_x, c.align_y, c.shear = "CENTER", "CENTER", shear
    ob = bpy.data.objects.new("t", c)
    bpy.context.collection.objects.link(ob)
    me = ob.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
    me.calc_loop_triangles()
    P = np.array([v.co[:] for v in me.vertices])
    F = np.array([t.vertices[:] for t in me.loop_triangles])
    bpy.data.objects.remove(ob)
    P -= (P.min(0) + P.max(0)) / 2
    P = P / (P[:, 1].max() - P[:, 1].min()) * height * [squeeze, 1, 0]
    n = np.cross(P[F[:, 1]] - P[F[:, 0]], P[F[:, 2]] - P[F[:, 0]])[:, 2]
    F[n < 0] = F[n < 0][:, ::-1]
    return at(P + [0, 0, depth]), F
