"""What Blender needs for the facades: materials, boxes, panes and sash windows. assets/facades.py builds
with them. Metres; x to the right, z up, the street lies at negative y."""
import math
import random

import bpy
import numpy as np

HEIGHT = 14.0


def image(name, pixels, data=False):
    h, w = pixels.shape[:2]
    if pixels.ndim == 2:
        pixels = np.repeat(pixels[..., None], 3, -1)
    full = np.ones((h, w, 4), np.float32)
    full[..., :3] = np.clip(pixels, 0, 1)
    made = bpy.data.images.new(name, w, h, float_buffer=data)
    if data:
        made.colorspace_settings.name = "Non-Color"
    made.pixels.foreach_set(full.ravel())
    made.pack()
    return made


class Shades:
    """The materials of one facade. Colours are as on a screen, 0..1."""

    def __init__(self, width):
        self.width = width

    @staticmethod
    def linear(colour):
        return (*[((c + 0.055) / 1.055) ** 2.4 if c > 0.04 else c / 12.92 for c in colour], 1)

    def base(self, name):
        made = bpy.data.materials.new(name)
        made.use_nodes = True
        tree = made.node_tree
        return made, tree, tree.nodes["Principled BSDF"]

    def plain(self, name, colour, rough=0.6, metal=0.0):
        made, _, skin = self.base(name)
        skin.inputs["Base Color"].default_value = self.linear(colour)
        skin.inputs["Roughness"].default_value = rough
        skin.inputs["Metallic"].default_value = metal
        return made

    def wall(self, name, colour, height, depth):
        """A picture that covers the whole piece once, with its relief (m)."""
        made, tree, skin = self.base(name)
        add, link = tree.nodes.new, tree.links.new
        place = add("ShaderNodeTexCoord")
        turn = add("ShaderNodeMapping")
        # x and z of the piece become u and v.
        turn.inputs["Rotation"].default_value = (-math.pi / 2, 0, 0)
        turn.inputs["Scale"].default_value = (1 / self.width, 1, 1 / HEIGHT)
        turn.vector_type = "POINT"
        link(place.outputs["Object"], turn.inputs["Vector"])
        look = add("ShaderNodeTexImage")
        look.image = image(name, colour)
        bump_map = add("ShaderNodeTexImage")
        bump_map.image = image(name + "-height", height * 0.5 + 0.3, True)
        bump = add("ShaderNodeBump")
        bump.inputs["Distance"].default_value = depth * 2
        for node in (look, bump_map):
            link(turn.outputs["Vector"], node.inputs["Vector"])
        link(look.outputs["Color"], skin.inputs["Base Color"])
        link(bump_map.outputs["Color"], bump.inputs["Height"])
        link(bump.outputs["Normal"], skin.inputs["Normal"])
        skin.inputs["Roughness"].default_value = 0.85
        skin.inputs["Specular"].default_value = 0.25
        return made

    def glass(self, name, picture, lit, tone, shine):
        """A pane with the room behind it; by night it only shines where the room is lit."""
        made, tree, skin = self.base(name)
        add, link = tree.nodes.new, tree.links.new
        look = add("ShaderNodeTexImage")
        look.image = picture
        dim = add("ShaderNodeMixRGB")
        dim.blend_type = "MULTIPLY"
        dim.inputs["Fac"].default_value = 1
        dim.inputs["Color2"].default_value = self.linear(tone)
        # By day the lamps are off: rooms lose most of their colour.
        pale = add("ShaderNodeHueSaturation")
        pale.inputs["Saturation"].default_value = 0.3
        link(look.outputs["Color"], pale.inputs["Color"])
        link(pale.outputs["Color"], dim.inputs["Color1"])
        link(dim.outputs["Color"], skin.inputs["Base Color"])
        mirror, both = add("ShaderNodeEmission"), add("ShaderNodeMixShader")
        spot, sky = add("ShaderNodeUVMap"), add("ShaderNodeTexImage")
        spot.uv_map, sky.image = "mirror", bpy.data.images["mirrored"]
        link(spot.outputs["UV"], sky.inputs["Vector"])
        link(sky.outputs["Color"], mirror.inputs["Color"])
        both.name, both.inputs["Fac"].default_value = "shine", shine
        link(skin.outputs["BSDF"], both.inputs[1])
        link(mirror.outputs["Emission"], both.inputs[2])
        link(both.outputs["Shader"], tree.nodes["Material Output"].inputs["Surface"])
        if lit:
            link(look.outputs["Color"], skin.inputs["Emission"])
        skin.inputs["Emission Strength"].default_value = 0
        made["lit"] = lit
        return made


class Builder:
    """Collects boxes and panes per material and makes meshes of them."""

    def __init__(self, seed):
        self.parts = {}
        self.random = random.Random(seed)
        self.windows, self.lots = 0, []

    def part(self, material):
        return self.parts.setdefault(material.name, ([], [], [], []))

    def box(self, material, x, z, w, h, front, back=0.3):
        """From (x, z) to the right and up; `front` m before the wall, `back` m behind it."""
        points, faces, *_ = self.part(material)
        n = len(points)
        for y in (-front, back):
            points += [(x, y, z), (x + w, y, z), (x + w, y, z + h), (x, y, z + h)]
        faces += [
            tuple(n + k for k in f)
            for f in [(0, 1, 2, 3), (7, 6, 5, 4), (0, 4, 5, 1), (1, 5, 6, 2), (2, 6, 7, 3), (3, 7, 4, 0)]
        ]

    def tube(self, material, x, z, r, front, length, upright=True):
        points, faces, *_ = self.part(material)
        n, k = len(points), 10
        for end in (0, length):
            for i in range(k):
                a = 2 * math.pi * i / k
                u, v = r * math.cos(a), r * math.sin(a)
                points.append((x + u, -front + v, z + end) if upright else (x + end, -front + v, z + u))
        faces += [(n + i, n + (i + 1) % k, n + k + (i + 1) % k, n + k + i) for i in range(k)]

    def outline(self, material, points_2d, front, back=0.3):
        """A flat shape, given counter-clockwise, with a thickness."""
        points, faces, *_ = self.part(material)
        n, k = len(points), len(points_2d)
        points += [(x, -front, z) for x, z in points_2d] + [(x, back, z) for x, z in points_2d]
        faces.append(tuple(range(n, n + k)))
        faces += [(n + (i + 1) % k, n + i, n + k + i, n + k + (i + 1) % k) for i in range(k)]

    def pane(self, dark, lit, chance, x, z, w, h, depth=0.14, tilt=0.05):
        """Glass before one of the rooms. Old panes hang a little askew and mirror another spot."""
        r = self.random
        if not self.lots:  # the same share in every eight, so that no floor stays dark
            self.lots = [k < round(8 * chance) for k in range(8)]
            r.shuffle(self.lots)
        material = lit if self.lots.pop() else dark
        self.windows += 1
        points, faces, uvs, mirrors = self.part(material)
        n = len(points)
        points += [(x + u * w, depth, z + v * h) for u, v in [(0, 0), (1, 0), (1, 1), (0, 1)]]
        faces.append((n, n + 1, n + 2, n + 3))
        cell = int(self.windows * 7 + self.windows // 16 * 3) % 16
        cu, cv = cell % 4 / 4, cell // 4 / 4
        ax, az = r.gauss(0, tilt), r.gauss(0, tilt)
        sky = [
            ((x + u * w) / 12.8 + ax, (z + v * h) / HEIGHT + az) for u, v in [(0, 0), (1, 0), (1, 1), (0, 1)]
        ]
        mirrors += sky
        uvs += [(cu + u / 4, cv + v / 4) for u, v in [(0.01, 0.01), (0.99, 0.01), (0.99, 0.99), (0.01, 0.99)]]

    def objects(self, bevel):
        made = []
        for name, (points, faces, uvs, mirrors) in self.parts.items():
            mesh = bpy.data.meshes.new(name)
            mesh.from_pydata(points, [], faces)
            mesh.materials.append(bpy.data.materials[name])
            for title, places in (("room", uvs), ("mirror", mirrors)):
                if places:
                    layer = mesh.uv_layers.new(name=title)
                    layer.data.foreach_set("uv", np.array(places, np.float32).ravel())
            thing = bpy.data.objects.new(name, mesh)
            if not uvs and bevel:
                edge = thing.modifiers.new("edge", "BEVEL")
                edge.width, edge.segments, edge.limit_method = bevel, 2, "ANGLE"
            made.append(thing)
        return made


def wall_with_holes(b, material, width, holes, front=0.0):
    """The wall between windows: `holes` are (x, z, w, h), side by side in rows."""
    rows = sorted({(z, h) for _, z, _, h in holes})
    below = 0.0
    for z, h in rows:
        b.box(material, 0, below, width, z - below, front)
        x = 0.0
        for hx, _, hw, _ in sorted(q for q in holes if (q[1], q[3]) == (z, h)):
            b.box(material, x, z, hx - x, h, front)
            x = hx + hw
        b.box(material, x, z, width - x, h, front)
        below = z + h
    b.box(material, 0, below, width, HEIGHT - below, front)


def sash(b, frame, panes, x, z, w, h, bars=(1, 1), thick=0.07, deep=0.06):
    """A framed window with `bars` upright and level bars, set back in its hole."""
    front = -0.06
    b.box(frame, x, z, w, thick, front, 0.2)
    b.box(frame, x, z + h - thick, w, thick, front, 0.2)
    b.box(frame, x, z, thick, h, front, 0.2)
    b.box(frame, x + w - thick, z, thick, h, front, 0.2)
    for i in range(1, bars[0] + 1):
        b.box(frame, x + w * i / (bars[0] + 1) - 0.025, z, 0.05, h, front - 0.02, 0.2)
    for i in range(1, bars[1] + 1):
        at = z + h * (0.58 if bars[1] == 1 else i / (bars[1] + 1))
        b.box(frame, x, at - 0.025, w, 0.05, front - 0.02, 0.2)
    b.pane(*panes, x, z, w, h, 0.06 + deep)
