"""Turns the lines of a car into a smooth surface: a cage of some 250 points through which a
subdivision surface passes."""

import bpy
import numpy as np

# Lengthwise lines of the cage, from the floor to the middle of the roof.
FLOOR, SILL, LOW, FLANK, SHOULDER, BELT, RAIL, CROWN, MIDDLE = range(9)


def subdivide(P, quads, creases, level):
    me = bpy.data.meshes.new("cage")
    me.from_pydata([tuple(p) for p in P], [], [tuple(int(i) for i in q) for q in quads])
    if creases:
        for e in me.edges:
            e.crease = creases.get(tuple(sorted(e.vertices)), 0)
    ob = bpy.data.objects.new("cage", me)
    bpy.context.collection.objects.link(ob)
    m = ob.modifiers.new("s", "SUBSURF")
    m.levels = m.render_levels = level
    m.use_limit_surface = True
    m.quality = 4
    ev = ob.evaluated_get(bpy.context.evaluated_depsgraph_get())
    out = ev.to_mesh()
    V = np.empty(len(out.vertices) * 3)
    out.vertices.foreach_get("co", V)
    Q = np.empty(len(out.polygons) * 4, int)
    out.polygons.foreach_get("vertices", Q)
    ev.to_mesh_clear()
    bpy.data.objects.remove(ob)
    bpy.data.meshes.remove(me)
    return V.reshape(-1, 3), Q.reshape(-1, 4)


def surface(points, quads, creases, level=4, rounds=5):
    """The smooth surface that passes through the points."""
    P = points.copy()
    for _ in range(rounds):
        S, _q = subdivide(P, quads, creases, 1)
        P += 0.9 * (points - S[: len(P)])
    return subdivide(P, quads, creases, level)


def hull(c, level=4):
    """Left half of a body (points, triangles).

    c.stations: z from tail to nose, each may be (z, bow): how much farther forward the middle is.
    c.floor, low, flank, shoulder, belt, rail: lines as (width, height) curves of z; c.top: height
    along the middle; c.nose, c.tail: (advance of the middle, power of the plan's rounding, list of
    z offsets from the floor's row to the row below the top).
    c.creases: {line: curve of z giving sharpness 0..1}; c.rows: {station number: sharpness across
    the top, or (sharpness, line from which)}.
    """
    st = [(s, 0.0) if np.isscalar(s) else s for s in c.stations]
    n = len(st)
    grid = np.zeros((n, 9, 3))
    lines = [c.floor, c.sill, c.low, c.flank, c.shoulder, c.belt, c.rail]
    nose, tail = c.nose, c.tail
    for i, (z, bow) in enumerate(st):
        for j, (w, h) in enumerate(lines):
            grid[i, j] = float(w(z)), float(h(z)), z
        xr, yr = grid[i, RAIL, :2]
        end = nose if i == n - 1 else tail if i == 0 else None
        if end:
            x4 = grid[i, SHOULDER, 0]
            go = lambda x: end[0] * (1 - (x / x4) ** end[1])
            for j in (BELT, RAIL):
                grid[i, j, 2] = z + go(grid[i, j, 0])
        else:
            go = lambda x: bow * (1 - (x / xr) ** 2)
        crown = getattr(c, "crown", 0.55)
        y8 = float(c.top(z + go(0.0)))
        grid[i, MIDDLE] = 0, y8, z + go(0.0)
        grid[i, CROWN] = crown * xr, yr + (y8 - yr) * (1 - crown**2.2), z + go(crown * xr)

    P = [grid.reshape(-1, 3)]
    quads = []
    id_ = lambda i, j: i * 9 + j
    for i in range(n - 1):
        for j in range(8):
            quads.append((id_(i, j), id_(i, j + 1), id_(i + 1, j + 1), id_(i + 1, j)))
    count = n * 9
    # The two ends: rows from the floor up to the edge of the top, columns from the side to the middle.
    for i, end, front in ((n - 1, nose, True), (0, tail, False)):
        row = grid[i]
        x4 = row[SHOULDER, 0]
        st[i][0]
        ids = np.zeros((5, 5), int)
        ids[0] = [id_(i, j) for j in range(5)]
        ids[:, 4] = [id_(i, 4 + a) for a in range(5)]
        extra = []
        for a in range(1, 5):
            t = row[4 + a]
            for b in range(4):
                f = (row[b, 1] - row[0, 1]) / (row[4, 1] - row[0, 1])
                side = t[0] / x4
                y = row[0, 1] + (t[1] - row[0, 1]) * f
                x = t[0] * (1 + (row[b, 0] / x4 - 1) * side)
                z = t[2] + end[2][b] * (1 - side**4)
                ids[a, b] = count
                count += 1
                extra.append((x, y, z))
        P.append(np.array(extra))
        for a in range(4):
            for b in range(4):
                q = (ids[a, b], ids[a, b + 1], ids[a + 1, b + 1], ids[a + 1, b])
                quads.append(q if front else q[::-1])
    P = np.vstack(P)

    creases = {}
    for j, sharp in getattr(c, "creases", {}).items():
        for i in range(n - 1):
            s = float(sharp((st[i][0] + st[i + 1][0]) / 2))
            if s > 0:
                creases[(id_(i, j), id_(i + 1, j))] = s
    for i, sharp in getattr(c, "rows", {}).items():
        i %= n
        sharp, start = (sharp, RAIL) if np.isscalar(sharp) else sharp
        for j in range(start, 8):
            creases[(id_(i, j), id_(i, j + 1))] = sharp

    # The whole car, so that the surface runs smoothly through the middle.
    mid = np.abs(P[:, 0]) < 1e-6
    other = np.where(mid, np.arange(len(P)), 0)
    other[~mid] = len(P) + np.arange((~mid).sum())
    full = np.vstack([P, P[~mid] * [-1, 1, 1]])
    q = np.array(quads)
    allq = np.vstack([q, other[q][:, ::-1]])
    allc = {tuple(sorted(k)): s for k, s in creases.items()}
    allc.update({tuple(sorted((other[a], other[b]))): s for (a, b), s in creases.items()})
    V, Q = surface(full, allq, allc, level)
    Q = Q[: len(Q) // 2]
    used, Q = np.unique(Q, return_inverse=True)
    Q = Q.reshape(-1, 4)
    V = V[used]
    V[np.abs(V[:, 0]) < 1e-4, 0] = 0
    # Cut every square along its shorter diagonal.
    a = np.linalg.norm(V[Q[:, 0]] - V[Q[:, 2]], axis=1) <= np.linalg.norm(V[Q[:, 1]] - V[Q[:, 3]], axis=1)
    F = np.vstack([Q[a][:, [0, 1, 2]], Q[a][:, [0, 2, 3]], Q[~a][:, [0, 1, 3]], Q[~a][:, [1, 2, 3]]])
    return V, F
