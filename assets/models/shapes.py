"""
Shapes: the clay that models are made of. Axes are the game's own: x to the side, y up, z forward, in
metres. A new shape stands on y = 0 with its middle over the origin.

Every method returns a new Shape. A moved, turned, mirrored or bent copy shows the same place of the
atlas as its original, so a hundred chairs, both sides of a car and every pose of an animal cost one
texture. `paint` gives the painted faces a place of their own again.
"""
import itertools
import math

import bmesh
import bpy
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree

_ids = itertools.count()
_groups = itertools.count()
AXES = {"x": 0, "y": 1, "z": 2}


class Face:
    """A flat polygon. `p` corners, `q` the same corners where it was painted, `ids` its place in the atlas."""

    __slots__ = ("p", "q", "n", "ids", "paint", "part", "group", "crease", "detail")

    def __init__(self, p, like=None, group=0):
        self.p = self.q = np.asarray(p, float)
        self.n = None
        self.ids = tuple(next(_ids) for _ in self.p)
        self.paint = like.paint if like else "#c8c8c8"
        self.part = like.part if like else "main"
        self.group = like.group if like else group
        self.crease = like.crease if like else 50
        self.detail = like.detail if like else 1

    def copy(self, **changes):
        f = object.__new__(Face)
        for s in Face.__slots__:
            setattr(f, s, changes.get(s, getattr(self, s)))
        return f

    @property
    def normal(self):
        return normal_of(self.p)


def normal_of(p):
    """Unit normal of a polygon, its length before that is twice the area."""
    a = p - p[0]
    n = np.cross(a[1:-1], a[2:]).sum(axis=0)
    return n / (np.linalg.norm(n) or 1)


class Shape:
    def __init__(self, faces=()):
        self.faces = list(faces)

    def __add__(self, other):
        return Shape(self.faces + other.faces)

    def __radd__(self, other):
        return self if other == 0 else NotImplemented

    @property
    def points(self):
        return np.concatenate([f.p for f in self.faces])

    @property
    def size(self):
        """Lowest and highest corner."""
        p = self.points
        return p.min(axis=0), p.max(axis=0)

    @property
    def triangles(self):
        return sum(len(f.p) - 2 for f in self.faces)

    # Where it is

    def bend(self, change, normals=None):
        """The shape with every point moved by change(points) -> points; poses are made with it."""
        if not self.faces:
            return self
        new = np.asarray(change(self.points.copy()), float)
        out, k = [], 0
        for f in self.faces:
            n = f.n if f.n is None or normals is None else f.n @ normals
            out.append(f.copy(p=new[k : k + len(f.p)], n=n))
            k += len(f.p)
        return Shape(out)

    def move(self, x=0, y=0, z=0):
        return self.bend(lambda p: p + (x, y, z))

    def scale(self, x=1, y=None, z=None):
        """One number scales evenly."""
        s = (x, x if y is None else y, x if z is None else z)
        return self.bend(lambda p: p * s)

    def turn(self, degrees, axis="y", about=(0, 0, 0)):
        """Counter-clockwise, seen from the tip of the axis: about y, +z turns into +x."""
        m = rotation(degrees, axis)
        return self.bend(lambda p: (p - about) @ m + about, m)

    def aim(self, way, roll=0):
        """Turns the front (+z) toward a direction, after a roll about it (degrees)."""
        z = np.asarray(way, float) / np.linalg.norm(way)
        x = np.cross((0, 1, 0) if abs(z[1]) < 0.98 else (0, 0, 1), z)
        x /= np.linalg.norm(x)
        m = np.array([x, np.cross(z, x), z])
        return self.turn(roll, "z").bend(lambda p: p @ m, m)

    def mirror(self, axis="x"):
        s = np.ones(3)
        s[AXES[axis]] = -1
        return Shape(
            f.copy(p=f.p[::-1] * s, q=f.q[::-1], ids=f.ids[::-1], n=None if f.n is None else f.n[::-1] * s)
            for f in self.faces
        )

    def both(self, axis="x"):
        """The shape and its mirror image."""
        return self + self.mirror(axis)

    def row(self, n, x=0, y=0, z=0):
        """n copies, each a step on from the last."""
        return Shape([f for i in range(n) for f in self.move(x * i, y * i, z * i).faces])

    def around(self, n, axis="y"):
        """n copies in a ring about the axis."""
        return Shape([f for i in range(n) for f in self.turn(360 * i / n, axis).faces])

    def swing(self, degrees, axis, about, weight):
        """Turns about a point by degrees x weight(points): a leg from its hip, a neck from its foot."""

        def change(p):
            a = np.radians(degrees) * np.clip(weight(p), 0, 1)
            i, j = {"x": (1, 2), "y": (2, 0), "z": (0, 1)}[axis]
            d = p - about
            p[:, i] = about[i] + d[:, i] * np.cos(a) - d[:, j] * np.sin(a)
            p[:, j] = about[j] + d[:, i] * np.sin(a) + d[:, j] * np.cos(a)
            return p

        return self.bend(change)

    # How it looks

    def _where(self, where):
        """`where`: nothing for all, a side ("top", "left" ...), or a function of middle and normal."""
        if where is None:
            return [True] * len(self.faces)
        if isinstance(where, str):
            axis, sign = SIDES[where]
            return [f.normal[axis] * sign > 0.7 for f in self.faces]
        return [bool(where(f.p.mean(axis=0), f.normal)) for f in self.faces]

    def paint(self, paint, where=None):
        """
        A colour ("#rrggbb" as seen on a screen) or a function of paints.py. Functions see the points
        as they lie now: paint a wall first, move it afterwards.
        """
        out = []
        for f, yes in zip(self.faces, self._where(where)):
            out.append(f.copy(paint=paint, q=f.p, ids=tuple(next(_ids) for _ in f.p)) if yes else f)
        return Shape(out)

    def part(self, name, where=None):
        """Puts faces into another material; each one costs a draw in every ground cell."""
        return Shape(f.copy(part=name) if yes else f for f, yes in zip(self.faces, self._where(where)))

    def detail(self, factor, where=None):
        """More (2) or fewer (0.5) pixels of the atlas per metre than the rest of the model."""
        return Shape(
            f.copy(detail=f.detail * factor) if yes else f for f, yes in zip(self.faces, self._where(where))
        )

    def crease(self, degrees):
        """Faces that meet at a smaller angle are shaded as one surface: 180 all round, 0 facets."""
        return Shape(f.copy(crease=degrees) for f in self.faces)

    def puff(self, middle, up=0.25):
        """Lit as one soft ball around a point: for leaves."""

        def normals(p):
            d = (p - middle) / (np.abs(p - middle).max() or 1)
            d = d / (np.linalg.norm(d, axis=1, keepdims=True) + 1e-9) + (0, up, 0)
            return d / np.linalg.norm(d, axis=1, keepdims=True)

        return Shape(f.copy(n=normals(f.p)) for f in self.faces)

    def without(self, where):
        """Leaves out faces that nobody can see, such as "bottom"."""
        return Shape(f for f, yes in zip(self.faces, self._where(where)) if not yes)

    # Blender's tools. Paint after them: they make new faces.

    def bevel(self, r, angle=35, where=None):
        """Breaks every edge sharper than `angle` with a narrow face of width r that catches the light."""
        bm = to_bmesh(self)
        edges = [
            e
            for e in bm.edges
            if len(e.link_faces) == 2
            and e.calc_face_angle(0) > math.radians(angle)
            and (where is None or where(np.array(e.verts[0].co + e.verts[1].co) / 2))
        ]
        bmesh.ops.bevel(
            bm,
            geom=edges,
            offset=r,
            offset_type="OFFSET",
            segments=1,
            profile=0.5,
            affect="EDGES",
            clamp_overlap=True,
        )
        return from_bmesh(bm, self)

    def melt(self, grain, triangles, soft=4):
        """
        Grows all pieces into one skin, as for animals and boulders: `grain` is the size of the detail
        kept (m). Each spot keeps the paint of the piece that it came from.
        """
        obj = to_object(self)
        add_modifier(obj, "REMESH", mode="VOXEL", voxel_size=grain)
        add_modifier(obj, "SMOOTH", factor=0.5, iterations=soft)
        full = sum(len(p.vertices) - 2 for p in obj.data.polygons)
        add_modifier(obj, "DECIMATE", ratio=min(1, triangles / full))
        out = from_object(obj, self.faces[0])
        source = nearest_paint(self)
        for f in out.faces:
            f.paint, f.crease = source, 180
        return out

    def thin(self, triangles):
        """Takes triangles away where they matter least."""
        obj = to_object(self)
        full = sum(len(p.vertices) - 2 for p in obj.data.polygons)
        add_modifier(obj, "DECIMATE", ratio=min(1, triangles / full))
        return from_object(obj, self.faces[0])

    def rough(self, amount, grain, seed=0):
        """Pushes the points about by a soft noise, for rocks and trunks."""
        from paints import noise

        def change(p):
            return p + amount * np.stack([noise(p / grain, seed + k) * 2 - 1 for k in range(3)], axis=1)

        return self.bend(change)


SIDES = {
    "right": (0, -1), "left": (0, 1), "bottom": (1, -1), "top": (1, 1), "back": (2, -1), "front": (2, 1),
}  # fmt: skip


def rotation(degrees, axis):
    """For row vectors: points @ rotation."""
    c, s = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
    i, j = {"x": (1, 2), "y": (2, 0), "z": (0, 1)}[axis]
    m = np.eye(3)
    m[i, i] = m[j, j] = c
    m[i, j], m[j, i] = s, -s
    return m


# Between shapes and Blender


def to_bmesh(shape):
    bm = bmesh.new()
    layer = bm.faces.layers.int.new("source")
    verts = {}
    for k, f in enumerate(shape.faces):
        corners = []
        for p in f.p:
            key = tuple(np.round(p, 5))
            if key not in verts:
                verts[key] = bm.verts.new(p)
            if verts[key] not in corners:
                corners.append(verts[key])
        if len(corners) > 2 and not bm.faces.get(corners):
            bm.faces.new(corners)[layer] = k
    bm.normal_update()
    return bm


def from_bmesh(bm, like):
    layer = bm.faces.layers.int["source"]
    faces = [Face([v.co[:] for v in f.verts], like.faces[f[layer]]) for f in bm.faces]
    bm.free()
    return Shape(faces)


def to_object(shape):
    bm = to_bmesh(shape)
    mesh = bpy.data.meshes.new("shape")
    bm.to_mesh(mesh)
    bm.free()
    obj = bpy.data.objects.new("shape", mesh)
    bpy.context.scene.collection.objects.link(obj)
    return obj


def add_modifier(obj, kind, **settings):
    m = obj.modifiers.new(kind, kind)
    for name, value in settings.items():
        setattr(m, name, value)
    done = obj.evaluated_get(bpy.context.evaluated_depsgraph_get())
    mesh = bpy.data.meshes.new_from_object(done)
    obj.modifiers.clear()
    obj.data = mesh


def from_object(obj, like):
    v = obj.data.vertices
    faces = [Face([v[i].co[:] for i in p.vertices], like) for p in obj.data.polygons]
    bpy.data.objects.remove(obj)
    return Shape(faces)


def nearest_paint(shape):
    """A paint that gives each point the colour of the nearest face of another shape."""
    from paints import colour_of

    verts, polys = [], []
    for f in shape.faces:
        polys.append(range(len(verts), len(verts) + len(f.p)))
        verts.extend(f.p)
    tree = BVHTree.FromPolygons([Vector(v) for v in verts], [list(p) for p in polys])

    def paint(p, n):
        hit = np.array([tree.find_nearest(Vector(x))[2] for x in p])
        out = np.ones((len(p), 3))
        for k in np.unique(hit):
            out[hit == k] = colour_of(shape.faces[k].paint, p[hit == k], n[hit == k])[:, :3]
        return out

    return paint


# The basic shapes


def polygons(*faces):
    """Any faces, each a list of corners, counter-clockwise seen from outside."""
    g = next(_groups)
    return Shape(Face(p, group=g) for p in faces)


def box(w, h, d, bevel=0):
    """w along x, h up, d along z."""
    x, z = w / 2, d / 2
    s = extrude([(-x, 0), (x, 0), (x, h), (-x, h)], 2 * z)
    return s.bevel(bevel) if bevel else s


def extrude(outline, depth, bevel=0):
    """A flat outline of (x, y), counter-clockwise, pulled along z; its middle stays at z = 0."""
    o = np.asarray(outline, float)
    area = (o[:, 0] * np.roll(o[:, 1], -1) - o[:, 1] * np.roll(o[:, 0], -1)).sum()
    o = o if area > 0 else o[::-1]
    front = np.column_stack([o, np.full(len(o), depth / 2)])
    back = front * (1, 1, -1)
    s = skin([back, front])
    return s.bevel(bevel) if bevel else s


def skin(rings, caps=True, closed=True):
    """
    A skin over rings of equally many points, each counter-clockwise seen from the end that the rings
    run to. `closed` False leaves the last point of each ring unjoined to its first.
    """
    g = next(_groups)
    rings = [np.asarray(r, float) for r in rings]
    n = len(rings[0])
    faces = []
    for a, b in zip(rings, rings[1:]):
        for i in range(n if closed else n - 1):
            j = (i + 1) % n
            quad = [a[i], a[j], b[j], b[i]]
            corners = [p for k, p in enumerate(quad) if not np.allclose(p, quad[k - 1], atol=1e-6)]
            if len(corners) > 2:
                faces.append(Face(corners, group=g))
    if caps and closed:
        for ring in (rings[0][::-1], rings[-1]):
            if np.ptp(ring, axis=0).max() > 1e-5:
                faces.append(Face(ring, group=g))
    return Shape(faces)


def oval(rx, rz, n=8, y=0, x=0, z=0, square=2, turn=0.5):
    """A level ring for `skin` upward. `square` 2 is an ellipse, 4 a box with round corners."""
    a = 2 * np.pi * (np.arange(n) + turn) / n
    c, s = np.cos(a), -np.sin(a)
    e = 2 / square
    return np.column_stack(
        [x + rx * np.sign(c) * np.abs(c) ** e, np.full(n, y), z + rz * np.sign(s) * np.abs(s) ** e]
    )


def lathe(profile, n=12, caps=True):
    """A profile of (radius, height), from low to high, turned about y."""
    return skin([oval(r, r, n, y) for r, y in profile], caps)


def cylinder(r, h, n=12, bevel=0):
    b = min(bevel, h / 3)
    return lathe([(r - b, 0), (r, b), (r, h - b), (r - b, h)] if b else [(r, 0), (r, h)], n)


def ball(r, n=10, rings=6):
    t = np.linspace(0, np.pi, rings + 1)
    return lathe([(r * math.sin(a), r - r * math.cos(a)) for a in t], n, caps=False).crease(180)


def tube(path, r, n=6, caps=True):
    """A round bar along a path of points; r is one radius or one per point."""
    path = np.asarray(path, float)
    radii = np.broadcast_to(r, len(path))
    rings, side = [], None
    for k, p in enumerate(path):
        d = path[min(k + 1, len(path) - 1)] - path[max(k - 1, 0)]
        d = d / np.linalg.norm(d)
        if side is None:
            side = np.cross(d, (0, 0, 1) if abs(d[2]) < 0.9 else (1, 0, 0))
        side = side - d * side.dot(d)
        side /= np.linalg.norm(side)
        up = np.cross(d, side)
        a = 2 * np.pi * (np.arange(n)[:, None] + 0.5) / n
        rings.append(p + radii[k] * (np.cos(a) * side + np.sin(a) * up))
    return skin(rings, caps)


def card(w, h):
    """An upright rectangle that looks to +z, standing on y = 0: for leaves, nets and cloth."""
    x = w / 2
    return polygons([(-x, 0, 0), (x, 0, 0), (x, h, 0), (-x, h, 0)])
