"""
The atlas: gives every face a place in one picture, paints it there, and lays shade, worn edges and a
little dirt over the paint. Blender's path tracer finds the shade.
"""
import math

import bpy
import numpy as np
from mathutils.geometry import tessellate_polygon
from paints import colour_of, mix, noise, rgb, step

from shapes import normal_of

GAP = 2  # pixels between two pieces, so that small copies of the picture don't mix them
FINE = 2  # painted at so many times the size, then made smaller
DIRT = "#6b5a45"
# Share of the light that reaches the deepest corner.
DEEPEST = 0.3


def triangles_of(p):
    """Index triples of a polygon, which may be hollow."""
    if len(p) == 3:
        return [(0, 1, 2)]
    n = normal_of(p)
    if len(p) == 4 and all(
        np.dot(np.cross(p[(i + 1) % 4] - p[i], p[(i + 2) % 4] - p[(i + 1) % 4]), n) > 0 for i in range(4)
    ):
        return [(0, 1, 2), (0, 2, 3)]
    out = []
    for t in tessellate_polygon([[tuple(v) for v in p]]):
        a, b, c = t
        turn = np.dot(np.cross(p[b] - p[a], p[c] - p[a]), n)
        if abs(turn) > 1e-12:
            out.append((a, b, c) if turn > 0 else (a, c, b))
    return out


class Piece:
    """Neighbouring faces that lie flat beside each other in the atlas."""

    def __init__(self, faces, uv):
        self.faces = faces
        lo = np.min([u.min(axis=0) for u in uv], axis=0)
        self.uv = [u - lo for u in uv]
        self.size = np.max([u.max(axis=0) for u in self.uv], axis=0)


def pieces_of(faces):
    """Cuts faces into pieces: from the largest on, all neighbours that look roughly the same way."""
    key = [[tuple(np.round(p, 3)) for p in f.p] for f in faces]
    edges = {}
    for k, corners in enumerate(key):
        for a, b in zip(corners, corners[1:] + corners[:1]):
            edges.setdefault((min(a, b), max(a, b), faces[k].group), []).append(k)
    near = [set() for _ in faces]
    for group in edges.values():
        for k in group:
            near[k].update(group)
    normals = [f.normal for f in faces]
    area = [np.ptp(f.p, axis=0).max() for f in faces]
    free = set(range(len(faces)))
    out = []
    for k in sorted(free, key=lambda k: -area[k]):
        if k not in free:
            continue
        mine, todo = [], [k]
        free.discard(k)
        while todo:
            i = todo.pop()
            mine.append(i)
            for j in near[i]:
                if j in free and normals[j] @ normals[k] > 0.64 and faces[j].detail == faces[k].detail:
                    free.discard(j)
                    todo.append(j)
        out.append(flatten([faces[i] for i in mine], normals[k]))
    return out


def flatten(faces, n):
    """Presses faces flat along n and turns them so that they take the least room."""
    up = np.array((0, 1, 0)) if abs(n[1]) < 0.9 else np.array((0, 0, -1.0))
    x = np.cross(up, n)
    x /= np.linalg.norm(x)
    y = np.cross(n, x)
    flat = [np.column_stack([f.p @ x, -(f.p @ y)]) * faces[0].detail for f in faces]
    cloud = np.concatenate(flat)
    best = None
    for deg in range(0, 90, 6):
        a = math.radians(deg)
        m = np.array([[math.cos(a), -math.sin(a)], [math.sin(a), math.cos(a)]])
        w, h = np.ptp(cloud @ m, axis=0)
        if best is None or w * h < best[0] * 0.97:
            best = (w * h, m, w, h)
    m = best[1]
    if best[3] > best[2]:
        m = m @ np.array([[0, -1], [1, 0]])
    return Piece(faces, [f @ m for f in flat])


def shelve(sizes, width):
    """Lays boxes into a strip of the given width, each as low as it will go. Gives places, height."""
    line = [(0, 0, width)]  # x, height, width of each stretch of the top line
    spots = [None] * len(sizes)
    for k in sorted(range(len(sizes)), key=lambda k: (-sizes[k][1], -sizes[k][0])):
        w, h = sizes[k]
        best = None
        for i, (x, _, _) in enumerate(line):
            if x + w > width:
                break
            y, j, room = 0, i, 0
            while room < w:
                y = max(y, line[j][1])
                room += line[j][2]
                j += 1
            if best is None or y < best[0]:
                best = (y, i, j, room)
        if best is None:
            return None, math.inf
        y, i, j, room = best
        x = line[i][0]
        spots[k] = (x, y)
        new = [(x, y + h, w)]
        if room > w:
            new.append((x + w, line[j - 1][1], room - w))
        line[i:j] = new
    return spots, max((s[1] + sizes[k][1] for k, s in enumerate(spots)), default=0)


def lay_out(models, size):
    """
    Finds the largest scale at which all pieces fit. Each model keeps together, so that seen from afar
    its colours mix with its own. Gives uv by corner id, in pixels from the top left.
    """

    def attempt(scale):
        blocks, inner = [], []
        for pieces, density in models:
            s = [tuple(np.ceil(p.size * density * scale).astype(int) + 1 + GAP) for p in pieces]
            area = sum(w * h for w, h in s)
            width = max(max(w for w, _ in s), int(math.sqrt(area * 1.12)))
            spots, height = shelve(s, width)
            blocks.append((width, height))
            inner.append(spots)
        spots, height = shelve(blocks, size) if max(b[0] for b in blocks) <= size else (None, math.inf)
        return (spots, inner) if height <= size else None

    lo, hi = 0.0, 4096.0
    found = None
    for _ in range(18):
        mid = (lo + hi) / 2 if found else hi / 2
        got = attempt(mid)
        if got:
            lo, found = mid, (mid, got)
        else:
            hi = mid
        if found and hi / lo < 1.01:
            break
    if not found:
        raise SystemExit("the atlas is too small for its models")
    scale, (blocks, inner) = found
    uv = {}
    for (pieces, density), block, spots in zip(models, blocks, inner):
        for piece, spot in zip(pieces, spots):
            at = np.add(block, spot) + GAP / 2 + 0.5
            for face, flat in zip(piece.faces, piece.uv):
                for i, p in zip(face.ids, flat * density * scale + at):
                    uv[i] = p
    return uv, scale


def paint_faces(faces, uv, size):
    """The bare paint of all faces, and how much of each pixel is covered, raw or painted."""
    big = size * FINE
    rows = {}
    for f in faces:
        t = np.array([uv[i] for i in f.ids]) * FINE
        n = normal_of(f.q)
        spots, points = [], []
        for tri in triangles_of(f.p):
            a, b, c = t[list(tri)]
            x0, y0 = np.floor(np.minimum(np.minimum(a, b), c)).astype(int)
            x1, y1 = np.ceil(np.maximum(np.maximum(a, b), c)).astype(int)
            gx, gy = np.meshgrid(np.arange(x0, x1 + 1) + 0.5, np.arange(y0, y1 + 1) + 0.5)
            d = (b[0] - a[0]) * (c[1] - a[1]) - (c[0] - a[0]) * (b[1] - a[1])
            if abs(d) < 1e-9:
                continue
            v = ((gx - a[0]) * (c[1] - a[1]) - (c[0] - a[0]) * (gy - a[1])) / d
            w = ((b[0] - a[0]) * (gy - a[1]) - (gx - a[0]) * (b[1] - a[1])) / d
            # Half a pixel over the edge, so that no seam shows.
            slack = 0.6 * max(np.abs(b - a).max(), np.abs(c - a).max(), np.abs(c - b).max()) / abs(d)
            yes = (v > -slack) & (w > -slack) & (v + w < 1 + slack)
            v, w = v[yes][:, None], w[yes][:, None]
            q = f.q[list(tri)]
            points.append(q[0] + v * (q[1] - q[0]) + w * (q[2] - q[0]))
            spots.append(np.column_stack([gx[yes], gy[yes]]).astype(int))
        if spots:
            p = np.concatenate(points)
            key = f.paint if isinstance(f.paint, str) else id(f.paint)
            rows.setdefault(key, (f.paint, [], [], []))
            rows[key][1].append(np.concatenate(spots))
            rows[key][2].append(p)
            rows[key][3].append(np.broadcast_to(n, p.shape))
    colour = np.zeros((big, big, 5))
    for paint, spots, points, normals in rows.values():
        s = np.clip(np.concatenate(spots), 0, big - 1)
        c = colour_of(paint, np.concatenate(points), np.concatenate(normals))
        colour[s[:, 1], s[:, 0], :4] = c
        colour[s[:, 1], s[:, 0], 4] = 1 if getattr(paint, "raw", False) else 0.5
    small = colour.reshape(size, FINE, size, FINE, 5).swapaxes(1, 2).reshape(size, size, FINE**2, 5)
    covered = (small[..., 4:] > 0).astype(float)
    # Cut-out pixels keep the colour of their solid neighbours.
    weight = covered * (0.02 + small[..., 3:4])
    total = weight.sum(axis=2)
    picture = (small[..., :3] * weight).sum(axis=2) / np.maximum(total, 1e-9)
    alpha = (small[..., 3:4] * covered).sum(axis=2) / np.maximum(covered.sum(axis=2), 1)
    return picture, alpha, covered.max(axis=2), small[..., 4].max(axis=2) == 1


def fill(picture, known):
    """Spreads the known pixels over the unknown, far ones softly."""
    if len(picture) <= 2 or known.min() > 0:
        return picture
    w = known.reshape(len(known) // 2, 2, -1, 2, 1)
    c = (picture * known).reshape(len(known) // 2, 2, -1, 2, picture.shape[2])
    total = w.sum(axis=(1, 3))
    half = fill(c.sum(axis=(1, 3)) / np.maximum(total, 1e-9), (total > 0).astype(float))
    return np.where(known > 0, picture, half.repeat(2, axis=0).repeat(2, axis=1))


def bake_shade(models, uv, size, samples=16):
    """
    Per pixel: how much sky a spot sees near by, how sharp an edge it lies on, how much sky in a wider
    round. `models`: (faces with a place of their own, other faces, reach of the shade in m).
    """
    scene = bpy.context.scene
    scene.render.engine = "CYCLES"
    scene.cycles.device = "CPU"
    scene.cycles.samples = samples
    scene.cycles.use_denoising = False
    scene.render.threads_mode, scene.render.threads = "FIXED", 4
    own, rest = ([], [], []), ([], [], [])
    x = 0
    for faces, others, reach in models:
        everything = np.concatenate([f.p for f in faces + others]) / reach
        lo, hi = everything.min(axis=0), everything.max(axis=0)
        at = np.array((x - lo[0], 0, -lo[2]))
        x += hi[0] - lo[0] + 6
        for (verts, tris, uvs), group in ((own, faces), (rest, others)):
            for f in group:
                k = len(verts)
                verts.extend(f.p / reach + at)
                for t in triangles_of(f.p):
                    tris.append([k + i for i in t])
                    uvs.extend(uv[f.ids[i]] / size for i in t)
        k, (a, b) = len(rest[0]), (lo + at - 2, hi + at + 2)
        ground = -0.02
        rest[0].extend(
            [(a[0], ground, a[2]), (a[0], ground, b[2]), (b[0], ground, b[2]), (b[0], ground, a[2])]
        )
        rest[1].extend([[k, k + 1, k + 2], [k, k + 2, k + 3]])
    image = bpy.data.images.new("shade", size, size, float_buffer=True, is_data=True)
    objects = []
    for name, (verts, tris, uvs) in (("own", own), ("rest", rest)):
        mesh = bpy.data.meshes.new(name)
        mesh.from_pydata([tuple(v) for v in verts], [], tris)
        obj = bpy.data.objects.new(name, mesh)
        scene.collection.objects.link(obj)
        objects.append(obj)
    layer = objects[0].data.uv_layers.new(name="uv")
    flat = np.array(own[2])
    flat[:, 1] = 1 - flat[:, 1]
    layer.data.foreach_set("uv", flat.ravel())
    material = bpy.data.materials.new("shade")
    material.use_nodes = True
    nodes, links = material.node_tree.nodes, material.node_tree.links
    nodes.clear()
    out, glow, join = (
        nodes.new(k) for k in ("ShaderNodeOutputMaterial", "ShaderNodeEmission", "ShaderNodeCombineRGB")
    )
    for socket, distance, inside in (("R", 1, False), ("G", 0.05, True), ("B", 4, False)):
        ao = nodes.new("ShaderNodeAmbientOcclusion")
        ao.samples, ao.inside = 4, inside
        ao.inputs["Distance"].default_value = distance
        links.new(ao.outputs["AO"], join.inputs[socket])
    links.new(join.outputs[0], glow.inputs["Color"])
    links.new(glow.outputs[0], out.inputs[0])
    target = nodes.new("ShaderNodeTexImage")
    target.image = image
    nodes.active = target
    objects[0].data.materials.append(material)
    for o in bpy.context.selected_objects:
        o.select_set(False)
    objects[0].select_set(True)
    bpy.context.view_layer.objects.active = objects[0]
    scene.render.bake.margin = 3
    bpy.ops.object.bake(type="EMIT")
    pixels = np.empty(size * size * 4, np.float32)
    image.pixels.foreach_get(pixels)
    for o in objects:
        bpy.data.objects.remove(o)
    return np.clip(pixels.reshape(size, size, 4)[::-1, :, :3], 0, 1)


def soften(a):
    """A light blur against the grain of the path tracer."""
    p = np.pad(a, ((1, 1), (1, 1), (0, 0)), mode="edge")
    h, w = a.shape[:2]
    return sum(
        p[1 + j : 1 + j + h, 1 + i : 1 + i + w] * (2 - abs(i)) * (2 - abs(j)) / 16
        for i in (-1, 0, 1)
        for j in (-1, 0, 1)
    )


def finish(picture, alpha, covered, raw, shade, dirt):
    """Lays shade, worn edges and dirt over the paint. `dirt`: how much, per pixel."""
    shade = soften(shade)
    near, edge, wide = shade[..., 0:1], 1 - shade[..., 1:2], shade[..., 2:3]
    light = np.power(np.maximum(picture, 0), 2.2)
    grime = dirt * np.clip(0.1 + 0.9 * step(0.25, 0.95, 1 - near) + 0.25 * (1 - wide), 0, 1)
    light = light + (rgb(DIRT) ** 2.2 * 0.7 - light) * np.minimum(0.55, grime * 0.5)
    open_sky = DEEPEST + (1 - DEEPEST) * near * (0.55 + 0.45 * wide)
    # Corners keep a trace of warmth: light that bounced off the ground.
    light = light * np.power(open_sky, np.array((0.92, 1.0, 1.04)))
    light = light + (light * 0.35 + 0.02) * step(0.12, 0.5, edge) * (near > 0.5)
    done = np.where(raw[..., None], picture, np.power(np.clip(light, 0, 1), 1 / 2.2))
    # Fully clear pixels would lose their colour when packed.
    done = np.concatenate([np.clip(done, 0, 1), np.maximum(alpha, 0.02)], axis=2)
    return fill(done, covered)


def relief(picture, covered, strength):
    """
    A normal map in the picture's own directions: what is painted darker than its surroundings, such as
    seams, panes and cracks, lies deeper.
    """
    high = fill(picture.mean(axis=2, keepdims=True), covered)
    wide = high
    for _ in range(6):
        wide = soften(wide)
    high = np.clip(high - wide, -0.12, 0.12)[..., 0]
    high = soften(high[..., None])[..., 0]
    slope = [strength * (np.roll(high, 1, axis) - np.roll(high, -1, axis)) for axis in (1, 0)]
    n = np.dstack([*slope, np.ones_like(high)])
    n /= np.linalg.norm(n, axis=2, keepdims=True)
    flat = np.where(covered > 0, n, (0, 0, 1))
    return np.dstack([flat * 0.5 + 0.5, np.ones_like(high)])


def save(picture, path, quality):
    """Writes rows from the top as a webp file."""
    h, w = picture.shape[:2]
    image = bpy.data.images.new("atlas", w, h, alpha=True)
    image.alpha_mode = "CHANNEL_PACKED"
    image.pixels.foreach_set(picture[::-1].astype(np.float32).ravel())
    settings = bpy.context.scene.render.image_settings
    settings.file_format = "WEBP"
    settings.color_mode = "RGBA" if picture[..., 3].min() < 0.99 else "RGB"
    settings.quality = quality
    view = bpy.context.scene.view_settings
    view.view_transform, view.look = "Standard", "None"
    image.save_render(path)
