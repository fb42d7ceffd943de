"""
The model workshop: a small library that shapes the game's models with Debian's Blender, paints and
shades them into one picture per group, checks them and packs them for the game.

    apt-get install blender python3-numpy
    blender -b --python assets/models/vehicles.py                   whole group -> public/models/
    blender -b --python assets/models/vehicles.py -- c_sedan c_van  these only, as a trial in public/models/trial/
    node dev/shot.mjs --scene models --query 'groups=vehicles' --size 1600x900 --out /tmp/sheet.png

A group is one Python file, which writes one file of models, one picture and its part of the index:
`public/models/vehicles.json`, `vehicles.webp`, `src/data/models/vehicles.json`. It looks like this:

    import os, sys
    sys.path.append(os.path.dirname(os.path.abspath(__file__)))
    from workshop import *

    @model("c_cone", height=0.75, triangles=900)
    def cone():
        foot = box(0.4, 0.04, 0.4, bevel=0.01).paint(DARK)
        body = lathe([(0.15, 0.04), (0.03, 0.75)], 10).paint(stripes(ORANGE, WHITE, 0.15, "y"))
        return foot + body

    build("vehicles")

Work in metres, at the height told. Shapes: shapes.py. Colours and patterns: paints.py. What several groups
need lies in files of its own:
    parts.py      wheels, car bodies, gabled roofs, people in their seats
    bodies.py     cabs, chassis and hulls of what drives and flies
    facades.py    windows, shops, roofs, awnings and storeys of buildings
    greenery.py   trunks, crowns and blades
    stones.py     rocks
    lettering.py  names and numbers

- Colour is geometry's cheap helper: windows, seams, lamps, seats and planks are painted by a function of
  the place; triangles go into the outline and into edges that catch the light. Don't paint shade: the
  workshop lays it over everything, with worn edges and a little dirt.
- Copies share their place in the atlas. Make a thing once, then move, turn, mirror or bend it. A model
  and its poses are one shape kept in a variable: `BODY.swing(...)`.
- Bevel, melt and thin first, paint afterwards. Paint a wall before you turn or move it.
- A trial is as sharp as the model will be in its full group. Look with `backs` (pink: a hole or a face
  turned inside out), `turn=4x` (from four sides), `row` (true to size), and from 30 m.
- Every FAULT that a run prints has to go. Format with `black -l 110 assets/models`.

The groups:
    people.py        m_*                                   kit 2
    animals.py       d_* (animals), p_koe, p_koe2, p_schaap  kit 2
    furniture.py     k_* along the track, stands, garages  kit 2
    vehicles.py      c_*, k_raceCar*                       kit 2
    events.py        p_* but the farm animals              kit 2
    trees.py         q_*, k_cactus_*                       kit 1
    plants.py        s_* trees, tufts and bushes           kit 4
    rocks.py         s_Rock_*, n_*                         kit 4
    town.py          d_klein/midden/groot, a_*, r_*, j_*, s_a to s_e  kit 1
    boats.py         w_*                                   kit 7
    harbour.py       ph_*                                  kit 8
    props_houses.py  houses, farms, villages               props
    props_town.py    town buildings, towers                props
    props_street.py  street furniture, wind turbine        props
    props_nature.py  rocks, mountain, palm, desert trees   props
    plant_pictures.py  flat pictures of trees and tufts, in a form of their own

Each has a picture of its own: 1024 px, people 512.
"""
import base64
import json
import math
import os
import sys
import time

import bpy
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import atlas
from paints import *
from shapes import *

ROOT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..")
MODELS = {}
MATERIALS = {"main": {}}

for o in list(bpy.data.objects):
    bpy.data.objects.remove(o)


def model(key, height, triangles, dirt=0.5, detail=1.0, place=True, open_ok=False, whole=False):
    """
    Enters a function that gives a Shape. `height` (m) must come out within 2 %. `triangles`: the most.
    `dirt` 0 to 1; `detail`: its share of the atlas beside the others; `place` False leaves the model
    where it stands in place of setting it on the middle; `open_ok` for nets and cloth that are seen
    from behind in a two-sided material; `whole` for the boats, whose placer divides the wanted length and
    width by `maat`: it then holds all of both, not half.
    """

    def enter(make):
        MODELS[key] = dict(
            make=make,
            height=height,
            triangles=triangles,
            dirt=dirt,
            detail=detail,
            place=place,
            open_ok=open_ok,
            whole=whole,
        )
        return make

    return enter


def material(name, **about):
    """
    What a part's material is, where it isn't plain: double=True (seen from both sides), cut=True (with
    holes, seen from both sides), banner=True (shows the game's moving pictures).
    """
    MATERIALS[name] = about


def build(group, size=1024, form="kit", quality=82, relief=0):
    """
    Makes the group, or what the command line asks for; `form` "kit" or "props". Props may have `relief`:
    how deep their painted seams and panes look (a normal map beside the picture).
    """
    start = time.time()
    wish = sys.argv[sys.argv.index("--") + 1 :] if "--" in sys.argv else []
    keys = [k for k in MODELS if not wish or k in wish]
    if wish:  # as sharp as they will be among the others
        size = max(256, 2 ** round(math.log2(size * math.sqrt(len(keys) / len(MODELS)))))
    shapes, faults = {}, []
    for key in keys:
        m = MODELS[key]
        shape = m["make"]()
        lo, hi = shape.size
        if m["place"]:
            shape = shape.move(-(lo[0] + hi[0]) / 2, -lo[1], -(lo[2] + hi[2]) / 2)
        shapes[key] = shape
        faults += check(key, shape, m)

    # The first model that shows a place of the atlas gives it its paint and shade.
    taken, own, rest = set(), {}, {}
    for key, shape in shapes.items():
        own[key], rest[key] = [], []
        for f in shape.faces:
            if MATERIALS.get(f.part, {}).get("banner"):
                continue
            (rest if f.ids[0] in taken else own)[key].append(f)
            taken.add(f.ids[0])
    main = [k for k in keys if own[k]]

    def length(k):
        return float(np.linalg.norm(np.ptp(shapes[k].points, axis=0)))

    pieces = [(atlas.pieces_of(own[k]), MODELS[k]["detail"] * length(k) ** -0.6) for k in main]
    uv, scale = atlas.lay_out(pieces, size)
    faces = [f for k in main for f in own[k]]
    picture, alpha, covered, raw = atlas.paint_faces(faces, uv, size)

    def solid(faces):
        return [f for f in faces if not getattr(f.paint, "raw", False)]

    shaded = [(solid(own[k]), solid(rest[k]), 0.22 * length(k) ** 0.8) for k in main if solid(own[k])]
    shade = atlas.bake_shade(shaded, uv, size, 6 if wish else 16)
    dirt = np.zeros((size, size, 1))
    for k in main:
        spots = np.array([uv[i] for f in own[k] for i in f.ids]).astype(int)
        (x0, y0), (x1, y1) = spots.min(axis=0), spots.max(axis=0) + 2
        dirt[y0:y1, x0:x1] = MODELS[k]["dirt"]
    done = atlas.finish(picture, alpha, covered, raw, shade, dirt)

    name = group.replace("_", "-")
    folder = os.path.join(ROOT, "public/models" + "/trial" * bool(wish))
    os.makedirs(folder, exist_ok=True)
    atlas.save(done, os.path.join(folder, f"{name}.webp"), quality)
    if relief:
        atlas.save(atlas.relief(picture, covered, relief), os.path.join(folder, f"{name}-relief.webp"), 80)
    write(folder, name, form, shapes, uv, size, not wish, relief)

    for key in keys:
        print(f"{key}: {shapes[key].triangles} triangles, {len(parts_of(shapes[key]))} parts")
    sizes = [os.path.getsize(os.path.join(folder, f"{name}.{e}")) // 1024 for e in ("json", "webp")]
    print(
        f"{os.path.relpath(folder, ROOT)}/{name}: models {sizes[0]} KB, picture {sizes[1]} KB, {time.time() - start:.1f} s"
    )
    for fault in faults:
        print("FAULT", fault)


def check(key, shape, m):
    """What is wrong with a model, in words."""
    lo, hi = shape.size
    if shape.triangles > m["triangles"]:
        yield f"{key}: {shape.triangles} triangles, {m['triangles']} allowed"
    if abs(hi[1] - lo[1] - m["height"]) > 0.02 * m["height"]:
        yield f"{key}: {hi[1] - lo[1]:.2f} m high, not {m['height']}"
    if not m["open_ok"]:
        part = seen_from_behind(shape)
        if part > 0.004:
            yield f"{key}: {part:.1%} of it shows the back of a face: a hole, or a face turned inside out"


def seen_from_behind(shape, rays=40):
    """Looks at the model from all sides and above, as players do; gives the share of looks that end on a back."""
    verts, polys = [], []
    for f in shape.faces:
        about = MATERIALS.get(f.part, {})
        if about.get("cut") or about.get("double"):
            continue
        for t in atlas.triangles_of(f.p):
            polys.append(range(len(verts), len(verts) + 3))
            verts.extend(Vector(f.p[i]) for i in t)
    if not polys:
        return 0
    tree = BVHTree.FromPolygons(verts, [list(p) for p in polys])
    lo, hi = shape.size
    middle, r = Vector((lo + hi) / 2), float(np.linalg.norm(hi - lo)) / 2
    hits = backs = 0
    for k in range(14):
        a, up = k * 2.4, (0.05, 0.3, 0.8)[k % 3]
        d = Vector((math.cos(a), up, math.sin(a))).normalized()
        side = d.cross(Vector((0, 1, 0))).normalized()
        over = side.cross(d)
        for i in range(rays * rays):
            u, v = ((i % rays) + 0.5) / rays * 2 - 1, (i // rays + 0.5) / rays * 2 - 1
            _, n, _, _ = tree.ray_cast(middle + d * r * 2 + side * u * r + over * v * r, -d)
            if n:
                hits += 1
                backs += n.dot(d) < -0.01
    return backs / max(hits, 1)


def parts_of(shape):
    return list(dict.fromkeys(f.part for f in shape.faces))


def corner_normals(faces):
    """Per face its corner normals: large faces count most, so that flat sides stay flat and edges turn."""
    at = {}
    for f in faces:
        a = f.p - f.p[0]
        big = np.cross(a[1:-1], a[2:]).sum(axis=0)
        unit = big / (np.linalg.norm(big) or 1)
        for p in f.p:
            at.setdefault((f.group, *np.round(p, 4)), []).append((big, unit))
    out = []
    for f in faces:
        if f.n is not None:
            out.append(f.n)
            continue
        own, limit = f.normal, math.cos(math.radians(f.crease))
        rows = []
        for p in f.p:
            n = sum(b for b, u in at[(f.group, *np.round(p, 4))] if u @ own >= limit - 1e-6)
            length = np.linalg.norm(n)
            rows.append(n / length if length > 1e-12 else own)
        out.append(np.array(rows))
    return out


def upright(faces):
    """Texture places of banner faces: each board shows the whole picture, upright."""
    out, boards = {}, {}
    for f in faces:
        boards.setdefault((f.group, *np.round(f.normal, 2)), []).append(f)
    for board in boards.values():
        right = np.cross((0, 1, 0), board[0].normal)
        flat = [np.column_stack([f.p @ right, -f.p[:, 1]]) for f in board]
        cloud = np.concatenate(flat)
        for f, p in zip(board, flat):
            out.update(zip(f.ids, (p - cloud.min(axis=0)) / np.ptp(cloud, axis=0)))
    return out


def packed(values, kind):
    return base64.b64encode(np.ascontiguousarray(values, dtype=kind).tobytes()).decode()


def pack(faces, size, uv):
    """One part as the game reads it: whole numbers in base64, as shares of `size` (the model's `maat`)."""
    index, rows, tris = {}, [], []
    for f, normals in zip(faces, corner_normals(faces)):
        corners = []
        for p, n, i in zip(f.p, normals, f.ids):
            row = (
                *np.round(p / size * 32767).astype(int),
                *np.round(n * 127).astype(int),
                *np.round(uv[i], 5),
            )
            if row not in index:
                index[row] = len(rows)
                rows.append(row)
            corners.append(index[row])
        for t in atlas.triangles_of(f.p):
            tris.extend(corners[k] for k in t)
    r = np.array(rows, float)
    lo, hi = r[:, 6:].min(axis=0), r[:, 6:].max(axis=0)
    t = (r[:, 6:] - lo) / np.maximum(hi - lo, 1e-9) * 65535
    wide = len(rows) > 65535
    return {
        "uv": [round(float(v), 5) for v in (*lo, *hi)],
        "p": packed(np.clip(r[:, :3], -32767, 32767), "<i2"),
        "n": packed(r[:, 3:6], "i1"),
        "t": packed(np.round(t), "<u2"),
        "i": packed(tris, "<u4" if wide else "<u2"),
        "i32": int(wide),
    }


def write(folder, name, form, shapes, uv, size, index, relief):
    place = {i: p / size for i, p in uv.items()}
    mats, models = [], {}
    for key, shape in shapes.items():
        p = np.abs(shape.points).max(axis=0) * ((2, 1, 2) if MODELS[key]["whole"] else 1)
        parts = []
        for part in parts_of(shape):
            about = MATERIALS.get(part, {})
            entry = {"kleur": [1, 1, 1], "tex": "tankcoBanner" if about.get("banner") else name, "naam": part}
            if about.get("double") or about.get("cut"):
                entry["dubbel"] = 1
            if about.get("cut"):
                entry["alpha"] = 1
            if entry not in mats:
                mats.append(entry)
            faces = [f for f in shape.faces if f.part == part]
            where = upright(faces) if about.get("banner") else place
            parts.append({"m": mats.index(entry), **pack(faces, p, where)})
        maat = [round(float(v), 4) for v in p]
        if form == "kit":
            models[key] = {"maat": maat, "delen": parts}
        else:
            parts[0].pop("m")
            models[key] = {"maat": maat, **parts[0], "bron": name}
    picture = f"models/{name}.webp"
    if form == "kit":
        data = {"modellen": models, "mats": mats, "tex": {name: picture}}
    else:
        tex = {"k": picture, **({"n": f"models/{name}-relief.webp"} if relief else {})}
        data = {"props": models, "tex": {name: tex}}
    with open(os.path.join(folder, f"{name}.json"), "w") as f:
        json.dump(data, f, separators=(",", ":"))
    if index:
        os.makedirs(os.path.join(ROOT, "src/data/models"), exist_ok=True)
        with open(os.path.join(ROOT, f"src/data/models/{name}.json"), "w") as f:
            rows = ",\n".join(f'    "{k}": {json.dumps(m["maat"])}' for k, m in models.items())
            f.write(f'{{\n  "form": "{form}",\n  "maat": {{\n{rows}\n  }}\n}}\n')
