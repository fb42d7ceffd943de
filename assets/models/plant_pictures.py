"""
Pictures of plants for afar: `den`, `den2`, `loof` and `populier` show the finished trees of trees.py, `gras`, `gras2`
and `varen` the growth along the road. Each picture holds three views side by side, of which the game
makes upright planes. Run trees.py first, then

    blender -b --python assets/models/plant_pictures.py

It writes a picture each, public/models/plants-*.webp, and their sizes in metres: plant-pictures.json beside
them, and a part of the index.
"""
import base64
import json
import os
import sys
import tempfile

import bpy
import numpy as np

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import atlas
from greenery import *

ROOT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..")
WIDE = 384  # pixels of one view

# Picture, model, and what makes it as bright as the model in the game's light (red, green, blue, linear).
TREES = {
    "den": ("q_den2", (0.73, 0.62, 0.74)),
    "den2": ("q_den4", (0.8, 0.66, 0.88)),
    "loof": ("q_loof3", (0.52, 0.51, 0.48)),
    "populier": ("q_populier", (0.52, 0.51, 0.48)),
}


def unpack(text, kind, columns):
    return np.frombuffer(base64.b64decode(text), kind).reshape(-1, columns).astype(float)


def tree_object(model):
    """A model of trees.json in Blender: its own colours, darker where little sky reaches."""
    part, size = model["delen"][0], model["maat"]
    points = unpack(part["p"], "<i2", 3) / 32767 * size
    lo, hi = np.array(part["uv"]).reshape(2, 2)
    uv = lo + unpack(part["t"], "<u2", 2) / 65535 * (hi - lo)
    tris = unpack(part["i"], "<u4" if part["i32"] else "<u2", 3).astype(int)
    mesh = bpy.data.meshes.new("tree")
    mesh.from_pydata([tuple(p) for p in points], [], [tuple(t) for t in tris.tolist()])
    uv[:, 1] = 1 - uv[:, 1]
    mesh.uv_layers.new(name="uv").data.foreach_set("uv", uv[tris.ravel()].ravel())
    material = bpy.data.materials.new("tree")
    material.use_nodes = True
    nodes, links = material.node_tree.nodes, material.node_tree.links
    nodes.clear()
    out, glow, clear, mix_, test, picture, shade, dark, times = (
        nodes.new("ShaderNode" + k)
        for k in (
            "OutputMaterial", "Emission", "BsdfTransparent", "MixShader", "Math", "TexImage",
            "AmbientOcclusion", "MapRange", "MixRGB",
        )
    )  # fmt: skip
    picture.image = bpy.data.images.load(os.path.join(ROOT, "public/models/trees.webp"), check_existing=True)
    picture.image.alpha_mode = "CHANNEL_PACKED"
    test.operation, test.inputs[1].default_value = "GREATER_THAN", 0.45
    shade.samples, shade.inputs["Distance"].default_value = 8, 1.6
    dark.inputs["To Min"].default_value = 0.45
    times.blend_type, times.inputs[0].default_value = "MULTIPLY", 1
    links.new(picture.outputs["Alpha"], test.inputs[0])
    links.new(shade.outputs["AO"], dark.inputs["Value"])
    links.new(picture.outputs["Color"], times.inputs[1])
    links.new(dark.outputs["Result"], times.inputs[2])
    links.new(times.outputs[0], glow.inputs["Color"])
    links.new(test.outputs[0], mix_.inputs[0])
    links.new(clear.outputs[0], mix_.inputs[1])
    links.new(glow.outputs[0], mix_.inputs[2])
    links.new(mix_.outputs[0], out.inputs[0])
    mesh.materials.append(material)
    tree = bpy.data.objects.new("tree", mesh)
    bpy.context.scene.collection.objects.link(tree)
    return tree, points


def look(tree, wide, high):
    """The three views: the second and third from a sixth of a turn further."""
    scene = bpy.context.scene
    scene.render.engine = "CYCLES"
    scene.cycles.device, scene.cycles.samples, scene.cycles.use_denoising = "CPU", 40, False
    scene.cycles.transparent_max_bounces = 32
    scene.render.threads_mode, scene.render.threads = "FIXED", 4
    scene.render.film_transparent = True
    scene.render.resolution_x, scene.render.resolution_y = WIDE, round(WIDE * high / wide)
    scene.view_settings.view_transform = "Standard"
    scene.render.image_settings.file_format, scene.render.image_settings.color_mode = "PNG", "RGBA"
    camera = bpy.data.objects.new("camera", bpy.data.cameras.new("camera"))
    scene.collection.objects.link(camera)
    scene.camera = camera
    camera.data.type, camera.data.sensor_fit, camera.data.ortho_scale = "ORTHO", "HORIZONTAL", wide
    camera.location = (0, high / 2, 60)
    views = []
    for k in range(3):
        tree.rotation_euler = (0, -k * np.pi / 3, 0)
        with tempfile.TemporaryDirectory() as folder:
            scene.render.filepath = os.path.join(folder, "view.png")
            bpy.ops.render.render(write_still=True)
            image = bpy.data.images.load(scene.render.filepath)
            w, h = image.size
            views.append(np.array(image.pixels[:]).reshape(h, w, 4)[::-1])
    bpy.data.objects.remove(tree)
    bpy.data.objects.remove(camera)
    return np.concatenate(views, axis=1)


def painted(paints, wide, high):
    """Cards of greenery side by side, painted four times as fine."""
    views = []
    for paint in paints:
        w, h = WIDE * 2, round(WIDE * 2 * high / wide)
        x, y = np.meshgrid((np.arange(w) + 0.5) / w * wide - wide / 2, high - (np.arange(h) + 0.5) / h * high)
        p = np.column_stack([x.ravel(), y.ravel(), 0 * x.ravel()])
        c = paint(p, None).reshape(h, w, 4)[: h // 2 * 2]
        c = c.reshape(len(c) // 2, 2, WIDE, 2, 4)
        solid = c[..., 3:]
        alpha = solid.mean(axis=(1, 3))
        colour = (c[..., :3] * (solid + 0.001)).sum(axis=(1, 3)) / (solid + 0.001).sum(axis=(1, 3))
        views.append(np.concatenate([colour, alpha], axis=2))
    return np.concatenate(views, axis=1)


def fern_side(seed, high):
    """A fern seen from the side: fronds that arch out of one root."""
    r = np.random.default_rng(seed)
    rows = []
    for k in range(13):
        side = (k / 12 * 2 - 1) + r.normal() * 0.06
        tall = high * (0.97 - 0.42 * abs(side) ** 1.5) * (0.9 + 0.1 * r.random())
        reach = side * high * 0.98
        pairs = 17
        at = lambda t: np.array((reach * t**1.25, tall * (1.75 * t - 0.85 * t * t) / 0.9))
        tone = 0.1 + 0.45 * r.random()
        for i in range(pairs):
            t = (i + 1) / pairs
            a, b = at(t - 1 / pairs), at(t)
            way = np.arctan2(*(b - a)[::-1])
            rows.append(
                (*((a + b) / 2), way, np.hypot(*(b - a)) * 1.5, 0.016, mix("#3a6128", "#7f9f49", 0.2))
            )
            if i < 2:
                continue
            l = 0.2 * high * np.sin(np.pi * (0.14 + 0.84 * t)) + 0.02
            for s in (-1, 1):
                c = mix("#335a27", "#7f9f49", min(1, tone + 0.35 * t + 0.1 * s + 0.12 * r.random()))
                rows.append(blade(*b, way + s * (1.25 - 0.4 * t), l, 0.058 * high, c))
    return dabs([q if q[1] > -0.02 else (q[0], 0.0, *q[2:]) for q in rows])


def save(name, picture):
    known = (picture[..., 3:] > 0.3).astype(float)
    h, w = picture.shape[:2]
    room = np.zeros((2048, 2048, 4))
    room[:h, :w] = picture
    mask = np.zeros((2048, 2048, 1))
    mask[:h, :w] = known
    # Clear pixels take the colour of the leaves beside them, or trees would get a dark rim.
    colour = atlas.fill(room[..., :3], mask)[:h, :w]
    done = np.concatenate([np.clip(colour, 0, 1), np.maximum(picture[..., 3:], 0.02)], axis=2)
    path = os.path.join(ROOT, f"public/models/plants-{name}.webp")
    atlas.save(done, path, 84)
    print(f"{name}: {w} x {h}, {os.path.getsize(path) // 1024} KB")


def main():
    wish = sys.argv[sys.argv.index("--") + 1 :] if "--" in sys.argv else []
    with open(os.path.join(ROOT, "public/models/trees.json")) as f:
        kit = json.load(f)["modellen"]
    for o in list(bpy.data.objects):
        bpy.data.objects.remove(o)
    table = {}
    for name, (key, gain) in TREES.items():
        tree, points = tree_object(kit[key])
        wide = round(2.06 * float(np.hypot(points[:, 0], points[:, 2]).max()), 2)
        high = round(float(points[:, 1].max()) * 1.01, 2)
        table[name] = {"breed": wide, "hoog": high, "maat": kit[key]["maat"]}
        if wish and name not in wish:
            bpy.data.objects.remove(tree)
            continue
        picture = look(tree, wide, high)
        light = np.power(picture[..., :3], 2.2) * gain
        picture[..., :3] = np.power(np.clip(light, 0, 1), 1 / 2.2)
        save(name, picture)

    grown = {
        "gras": (1.5, 0.9, [grass_card(1.5, 0.9, k, "#3c6026", "#82a04a", 190, 0.034)[0] for k in range(3)]),
        "gras2": (1.4, 1.05, [grass_card(1.4, 1.05, k + 20, "#4c682f", "#9fa860", 150, 0.026, 0.5, "#ab9768")[0] for k in range(3)]),
        "varen": (1.56, 0.75, [fern_side(k, 0.75) for k in range(3)]),
    }  # fmt: skip
    for name, (wide, high, cards) in grown.items():
        table[name] = {"breed": wide, "hoog": high, "maat": [wide / 2, high, wide / 2]}
        if not wish or name in wish:
            paints = [c if callable(c) else c.faces[0].paint for c in cards]
            save(name, painted(paints, wide, high))

    for name, about in table.items():
        about["img"] = f"models/plants-{name}.webp"
    rows = ",\n".join(f'    "{k}": {json.dumps(v)}' for k, v in table.items())
    with open(os.path.join(ROOT, "public/models/plant-pictures.json"), "w") as f:
        f.write(f'{{\n  "plants": {{\n{rows}\n  }}\n}}\n')
    rows = ",\n".join(f'    "{k}": {json.dumps(v["maat"])}' for k, v in table.items())
    with open(os.path.join(ROOT, "src/data/models/plant-pictures.json"), "w") as f:
        f.write(f'{{\n  "form": "plants",\n  "maat": {{\n{rows}\n  }}\n}}\n')


main()
