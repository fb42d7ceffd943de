"""Builds a piece of each facade, photographs it straight on by day and by night, and writes
public/facades/KIND.webp, KIND-lit.webp (lit windows on black) and src/data/facades.json:
  blender -b --python assets/facades.py -- [kind ...] [--samples 20] [--out FOLDER]
Needs Blender 3.4 or later and ffmpeg. A piece is surrounded by copies of itself, so that its shadows
and edges fit on all sides. Metres; x to the right, z up, the street lies at negative y."""
import json
import math
import os
import subprocess
import sys
import tempfile

import bpy
import numpy as np

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path.append(os.path.join(ROOT, "assets"))
sys.dont_write_bytecode = True  # no cache folder among the programs
from facade_kit import HEIGHT, Builder, Shades, image, sash, wall_with_holes  # noqa: E402
from facade_pictures import brick, mirrored, plaster, rooms, stone, tiles  # noqa: E402

SIZE = 1024
FLOOR = 3.5


def baksteen(b, m, panes, width):
    """Brick town house: white sashes, stone sills, arches of upright bricks."""
    wall = m.wall("brick", *brick(width, (0.6, 0.32, 0.235), 1))
    white, pale = m.plain("sash", (0.9, 0.88, 0.82), 0.45), m.plain("sill", (0.76, 0.73, 0.66), 0.8)
    arch = m.plain("arch", (0.56, 0.27, 0.19), 0.85)
    iron, green = m.plain("iron", (0.12, 0.13, 0.14), 0.5), m.plain("leaves", (0.25, 0.42, 0.16), 0.8)
    w, h, holes = 1.42, 2.06, []
    for floor in range(4):
        for bay in range(4):
            x, z = bay * 3.2 + 0.89, floor * FLOOR + 0.82
            holes.append((x, z, w, h))
            sash(b, white, panes, x, z, w, h)
            b.box(pale, x - 0.14, z - 0.13, w + 0.28, 0.13, 0.1)
            for i in range(15):  # upright bricks over the window, leaning outward
                lean = (i - 7) * 0.012
                at = x - 0.13 + i * (w + 0.26) / 15
                top = z + h + 0.27
                b.outline(
                    arch,
                    [
                        (at + 0.008, z + h),
                        (at + 0.102, z + h),
                        (at + 0.104 + lean, top),
                        (at + 0.006 + lean, top),
                    ],
                    0.012,
                )
            b.box(pale, x + w / 2 - 0.1, z + h - 0.01, 0.2, 0.32, 0.04)
            if b.random.random() < 0.3:
                b.box(iron, x + 0.1, z, w - 0.2, 0.2, 0.24, -0.02)
                for _ in range(26):
                    s = b.random.uniform(0.06, 0.13)
                    b.box(
                        green,
                        x + b.random.uniform(0.08, w - 0.2),
                        z + b.random.uniform(0.14, 0.27),
                        s,
                        s,
                        b.random.uniform(0.1, 0.26),
                        0,
                    )
        b.box(pale, 0, floor * FLOOR + 3.33, width, 0.09, 0.05)
        b.box(wall, 0, floor * FLOOR + 3.24, width, 0.09, 0.025)
    wall_with_holes(b, wall, width, holes)


def gracht(b, m, panes, width):
    """Canal house: dark narrow brick, tall windows with many panes, wall anchors."""
    wall = m.wall("brick", *brick(width, (0.45, 0.265, 0.2), 7))
    white, sill = m.plain("sash", (0.93, 0.91, 0.85), 0.4), m.plain("sill", (0.6, 0.58, 0.54), 0.8)
    frame = m.plain("casing", (0.88, 0.86, 0.79), 0.5)
    arch, iron = m.plain("arch", (0.47, 0.23, 0.17), 0.85), m.plain("iron", (0.09, 0.09, 0.1), 0.5)
    w, h, holes = 1.5, 2.32, []
    for floor in range(4):
        for bay in range(3):
            x, z = bay * 2.6 + 0.55, floor * FLOOR + 0.62
            holes.append((x, z, w, h))
            for sx, sz, sw, sh in [(x, z, 0.09, h), (x + w - 0.09, z, 0.09, h), (x, z + h - 0.1, w, 0.1)]:
                b.box(frame, sx, sz, sw, sh, 0.015, 0.2)
            sash(b, white, panes, x + 0.09, z, w - 0.18, h - 0.1, (2, 4), 0.06)
            b.box(sill, x - 0.08, z - 0.12, w + 0.16, 0.12, 0.08)
            for i in range(16):
                lean = (i - 7.5) * 0.01
                at = x - 0.1 + i * (w + 0.2) / 16
                b.outline(
                    arch,
                    [
                        (at + 0.007, z + h),
                        (at + 0.099, z + h),
                        (at + 0.1 + lean, z + h + 0.24),
                        (at + 0.006 + lean, z + h + 0.24),
                    ],
                    0.012,
                )
        if floor % 2 == 0:
            for bay in range(3):
                x, z = bay * 2.6 + 0.02, floor * FLOOR + 3.0
                b.box(iron, x - 0.02 + 0.02, z, 0.05, 0.62, 0.045)
    wall_with_holes(b, wall, width, holes)


def steen(b, m, panes, width):
    """Pale natural stone: pilasters, tall paired windows, carved panels."""
    wall = m.wall("limestone", *stone((0.79, 0.76, 0.7), 11, 28, 8))
    smooth = m.wall("dressed", *stone((0.83, 0.8, 0.74), 14, 4, 4, 0.02))
    bronze = m.plain("bronze", (0.26, 0.22, 0.17), 0.4, 0.5)
    w, h, holes = 0.92, 2.45, []
    for bay in range(4):
        x0 = bay * 3.2
        b.box(smooth, x0 + 0.12, 0, 0.5, HEIGHT, 0.13)
        b.box(smooth, x0 + 0.22, 0, 0.3, HEIGHT, 0.17)
        for floor in range(4):
            z = floor * FLOOR + 0.66
            for x in (x0 + 0.86, x0 + 2.02):
                holes.append((x, z, w, h))
                sash(b, bronze, panes, x, z, w, h, (0, 1), 0.05, 0.1)
                b.box(smooth, x - 0.1, z - 0.1, w + 0.2, 0.1, 0.09)
                b.box(smooth, x - 0.09, z, 0.09, h, 0.045)
                b.box(smooth, x + w, z, 0.09, h, 0.045)
                b.box(smooth, x - 0.12, z + h, w + 0.24, 0.13, 0.07)
                b.box(smooth, x + 0.1, z - 0.48, w - 0.2, 0.27, 0.03)
            b.box(smooth, x0 + 0.06, floor * FLOOR + 3.16, 0.62, 0.1, 0.2)
    for floor in range(4):
        b.box(smooth, 0, floor * FLOOR + 3.26, width, 0.08, 0.14)
        b.box(smooth, 0, floor * FLOOR + 3.34, width, 0.07, 0.24)
    wall_with_holes(b, wall, width, holes)


def glas(b, m, panes, width):
    """Curtain wall of an office tower."""
    metal = m.plain("mullion", (0.68, 0.72, 0.75), 0.35, 0.6)
    band = m.plain("band", (0.17, 0.22, 0.27), 0.12)
    for floor in range(4):
        z = floor * FLOOR
        for i in range(8):
            x = i * 1.6
            b.pane(*panes, x, z + 0.75, 1.6, 2.75, 0.05, 0.12)
            b.box(band, x, z, 1.6, 0.72, -0.03, 0.2)
        b.box(metal, 0, z + 0.7, width, 0.07, 0.03)
        b.box(metal, 0, z - 0.035, width, 0.07, 0.03)
    for i in range(8):
        b.box(metal, i * 1.6 - 0.03, 0, 0.06, HEIGHT, 0.07)


def tokio(b, m, panes, width):
    """Tiled flats: sliding windows behind balconies, pipes, air conditioning."""
    wall = m.wall("tiles", *tiles((0.78, 0.765, 0.72), 21))
    slab = m.wall("plaster", *plaster((0.72, 0.71, 0.69), 24))
    alu, rail = m.plain("aluminium", (0.66, 0.68, 0.7), 0.35, 0.6), m.plain(
        "rail", (0.45, 0.47, 0.49), 0.4, 0.5
    )
    white, dark = m.plain("unit", (0.88, 0.88, 0.85), 0.5), m.plain("grille", (0.16, 0.17, 0.18), 0.6)
    milk = m.plain("screen", (0.7, 0.78, 0.79), 0.15)
    cloths = [
        m.plain(f"cloth{i}", c, 0.9)
        for i, c in enumerate([(0.85, 0.85, 0.88), (0.35, 0.5, 0.68), (0.75, 0.36, 0.33), (0.86, 0.76, 0.5)])
    ]
    holes = []
    for floor in range(4):
        z0 = floor * FLOOR
        for bay in range(4):
            x, z = bay * 3.2 + 0.32, z0 + 0.2
            holes.append((x, z, 2.56, 2.3))
            for half in (0, 1):
                sash(b, alu, panes, x + half * 1.28, z, 1.28, 2.3, (0, 0), 0.045, 0.04)
            b.box(wall, bay * 3.2 - 0.1, z0, 0.2, FLOOR, 0.62)  # between neighbours
            if b.random.random() < 0.75:
                ux = x + b.random.choice([0.1, 1.65])
                b.box(white, ux, z0 + 0.16, 0.8, 0.6, 0.42, -0.12)
                ring = [
                    (ux + 0.3 + 0.22 * math.cos(a), z0 + 0.46 + 0.22 * math.sin(a))
                    for a in np.linspace(0, 2 * math.pi, 20, False)
                ]
                b.outline(dark, ring, 0.425, -0.4)
            if b.random.random() < 0.45:
                b.tube(alu, x + 0.2, z0 + 2.15, 0.015, 0.45, 2.1, False)
                at = x + 0.3
                while at < x + 2:
                    w = b.random.uniform(0.25, 0.5)
                    b.box(
                        b.random.choice(cloths),
                        at,
                        z0 + 2.13 - b.random.uniform(0.5, 0.8),
                        w,
                        0.62,
                        0.46,
                        -0.44,
                    )
                    at += w + b.random.uniform(0.03, 0.3)
            if (bay + floor) % 2:
                b.box(milk, x - 0.2, z0 + 0.12, 2.96, 0.86, 0.68, -0.66)
            else:
                for i in range(24):
                    b.box(rail, x - 0.2 + i * 0.125, z0 + 0.1, 0.03, 0.95, 0.69, -0.66)
            b.box(rail, x - 0.22, z0 + 1.02, 3.0, 0.06, 0.71, -0.64)
        b.box(slab, 0, z0 - 0.12, width, 0.24, 0.74)
    for x in (0.2, 6.6):
        b.tube(rail, x, 0, 0.05, 0.72, HEIGHT)
    wall_with_holes(b, wall, width, holes)


def stucco(b, m, panes, width):
    """Warm plaster with shutters and small iron balconies."""
    wall = m.wall("plaster", *plaster((0.91, 0.83, 0.7), 31))
    trim = m.plain("trim", (0.95, 0.91, 0.82), 0.7)
    shutter, wood = m.plain("shutter", (0.29, 0.47, 0.43), 0.6), m.plain("wood", (0.86, 0.83, 0.75), 0.5)
    iron, pot = m.plain("iron", (0.11, 0.11, 0.12), 0.5), m.plain("pot", (0.66, 0.34, 0.2), 0.8)
    green = m.plain("leaves", (0.28, 0.45, 0.18), 0.8)
    pink = m.plain("flowers", (0.82, 0.25, 0.36), 0.7)
    holes = []
    for floor in range(4):
        for bay in range(4):
            door = (floor + bay) % 2 == 0
            w, h = 1.16, 2.36 if door else 1.74
            x, z = bay * 3.2 + 1.02, floor * FLOOR + (0.26 if door else 0.88)
            holes.append((x, z, w, h, door))
            sash(b, wood, panes, x, z, w, h, (1, 2), 0.06)
            for sx, sw, sz, sh in [
                (x - 0.13, 0.13, z, h + 0.13),
                (x + w, 0.13, z, h + 0.13),
                (x, w, z + h, 0.13),
            ]:
                b.box(trim, sx, sz, sw, sh, 0.03)
            for sx in (x - 0.13 - 0.6, x + w + 0.13):
                b.box(shutter, sx, z, 0.58, h, 0.045, 0)
                for k in range(int(h / 0.085) - 1):
                    if abs(k * 0.085 + 0.09 - h / 2) > 0.07:
                        b.box(shutter, sx + 0.06, z + 0.06 + k * 0.085, 0.46, 0.045, 0.068, 0)
            if door:
                b.box(trim, x - 0.45, z - 0.16, w + 0.9, 0.13, 0.5)
                for k in range(18):
                    b.box(iron, x - 0.42 + k * (w + 0.82) / 17, z - 0.03, 0.022, 0.92, 0.47, -0.445)
                b.box(iron, x - 0.44, z + 0.88, w + 0.88, 0.04, 0.48, -0.43)
                b.box(iron, x - 0.44, z + 0.08, w + 0.88, 0.025, 0.475, -0.44)
                if b.random.random() < 0.7:
                    px = x + b.random.choice([-0.3, w - 0.1])
                    b.box(pot, px, z - 0.02, 0.32, 0.28, 0.4, -0.12)
                    for _ in range(36):
                        s = b.random.uniform(0.05, 0.11)
                        b.box(
                            b.random.choice([green, green, pink]),
                            px + b.random.gauss(0.13, 0.13),
                            z + 0.22 + abs(b.random.gauss(0, 0.18)),
                            s,
                            s,
                            b.random.uniform(0.2, 0.42),
                            -0.1,
                        )
            else:
                b.box(trim, x - 0.2, z - 0.1, w + 0.4, 0.1, 0.1)
        b.box(trim, 0, floor * FLOOR + 3.36, width, 0.1, 0.05)
    # Doors and windows start at different heights: each bay is a wall of its own.
    for bay in range(4):
        mine = [q for q in holes if int(q[0] / 3.2) == bay]
        below = 0.0
        for x, z, w, h, _ in sorted(mine, key=lambda q: q[1]):
            b.box(wall, bay * 3.2, below, 3.2, z - below, 0)
            b.box(wall, bay * 3.2, z, x - bay * 3.2, h, 0)
            b.box(wall, x + w, z, bay * 3.2 + 3.2 - x - w, h, 0)
            below = z + h
        b.box(wall, bay * 3.2, below, 3.2, HEIGHT - below, 0)


def zandsteen(b, m, panes, width):
    """Sandstone with arched windows and carved screens."""
    wall = m.wall("sandstone", *stone((0.81, 0.7, 0.53), 41, 32, 12, 0.06))
    smooth = m.wall("dressed", *stone((0.86, 0.77, 0.61), 44, 4, 4, 0.02))
    wood = m.plain("wood", (0.36, 0.24, 0.15), 0.6)
    w, rise = 1.24, 1.5
    for floor in range(4):
        for bay in range(4):
            x0, z0 = bay * 3.2, floor * FLOOR
            mid, z = x0 + 1.6, z0 + 0.78

            def arch(r, top=0.16):
                """Half a round with a slight point, from right to left."""
                return [
                    (mid + r * math.cos(a), z + rise + r * math.sin(a) * (1 + top * math.sin(a) ** 6))
                    for a in np.linspace(0, math.pi, 25)
                ]

            r = w / 2
            # Wall left and right of the opening, then above it in strips that follow the arch.
            b.box(wall, x0, z0, 3.2, z - z0, 0)
            b.box(wall, x0, z, mid - r - x0, rise, 0)
            b.box(wall, mid + r, z, x0 + 3.2 - mid - r, rise, 0)
            curve = arch(r)
            for side in (curve[:13], curve[12:]):
                edge = x0 + 3.2 if side[0][0] > mid + 0.1 else x0
                for (ax, az), (bx, bz) in zip(side, side[1:]):
                    lo, hi = ((ax, az), (bx, bz)) if az < bz else ((bx, bz), (ax, az))
                    quad = [(edge, lo[1]), (edge, hi[1]), hi, lo]
                    b.outline(wall, quad if edge > mid else quad[::-1], 0)
            top = curve[12][1]
            b.box(wall, x0, top, 3.2, z0 + FLOOR - top, 0)
            outer, inner = arch(r + 0.2), arch(r)
            for i in range(24):
                b.outline(smooth, [inner[i], outer[i], outer[i + 1], inner[i + 1]], 0.06)
            for sx in (mid - r - 0.2, mid + r):
                b.box(smooth, sx, z, 0.2, rise, 0.06)
                b.box(smooth, sx - 0.04, z + rise - 0.08, 0.28, 0.12, 0.09)
            b.box(smooth, mid - r - 0.32, z - 0.14, w + 0.64, 0.14, 0.13)
            b.pane(*panes, mid - r, z, w, rise + r * 1.2, 0.16)
            b.box(wood, mid - 0.03, z, 0.06, rise + r, -0.06, 0.2)
            b.box(wood, mid - r, z + rise - 0.03, w, 0.06, -0.06, 0.2)
            for i in range(1, 10):  # the lower part has a lattice
                b.box(wood, mid - r + i * w / 10 - 0.012, z, 0.024, 0.66, -0.05, 0.12)
                if i < 6:
                    b.box(wood, mid - r, z + i * 0.11, w, 0.024, -0.05, 0.12)
            b.box(wood, mid - r, z + 0.66, w, 0.05, -0.04, 0.2)
        b.box(smooth, 0, z0 + 3.3, width, 0.09, 0.07)
        b.box(smooth, 0, z0 + 3.39, width, 0.08, 0.13)


# kind: how it is built, width (m), share of lit windows, colour of dark panes, how much they mirror
KINDS = {
    "baksteen": (baksteen, 12.8, 0.36, (0.32, 0.34, 0.36), 0.24),
    "steen": (steen, 12.8, 0.36, (0.3, 0.33, 0.36), 0.28),
    "glas": (glas, 12.8, 0.4, (0.2, 0.28, 0.34), 0.6),
    "tokio": (tokio, 12.8, 0.45, (0.34, 0.37, 0.39), 0.26),
    "stucco": (stucco, 12.8, 0.38, (0.34, 0.33, 0.32), 0.2),
    "zandsteen": (zandsteen, 12.8, 0.36, (0.3, 0.27, 0.24), 0.2),
    "gracht": (gracht, 7.8, 0.36, (0.32, 0.34, 0.36), 0.26),
}


def light(scene, night):
    """An even sky with a low, soft sun from the upper left; by night nothing."""
    world = bpy.data.worlds.new("sky")
    scene.world = world
    world.use_nodes = True
    back = world.node_tree.nodes["Background"]
    if night:
        back.inputs["Strength"].default_value = 0
        return
    back.inputs["Color"].default_value = (0.86, 0.93, 1, 1)
    back.inputs["Strength"].default_value = 0.75
    lamp = bpy.data.lights.new("sun", "SUN")
    lamp.energy, lamp.angle, lamp.color = 1.8, 0.12, (1, 0.95, 0.86)
    sun = bpy.data.objects.new("sun", lamp)
    sun.rotation_euler = (math.radians(48), 0, math.radians(-32))
    scene.collection.objects.link(sun)


def photograph(kind, samples, out):
    build, width, chance, tone, shine = KINDS[kind]
    for night in (False, True):
        bpy.ops.wm.read_factory_settings(use_empty=True)
        scene = bpy.context.scene
        shades = Shades(width)
        picture = image("rooms", rooms())
        image("mirrored", mirrored())
        panes = (
            shades.glass("dark", picture, False, tone, shine),
            shades.glass("lit", picture, True, tone, shine),
            chance,
        )
        builder = Builder(sum(map(ord, kind)))
        build(builder, shades, panes, width)
        if night:
            for material in bpy.data.materials:
                skin = material.node_tree.nodes["Principled BSDF"]
                skin.inputs["Emission Strength"].default_value = 1.0 if material.get("lit") else 0.0
                skin.inputs["Specular"].default_value = 0
                if "shine" in material.node_tree.nodes:
                    material.node_tree.nodes["shine"].inputs["Fac"].default_value = 0
        piece = bpy.data.collections.new("piece")
        for thing in builder.objects(0.012):
            piece.objects.link(thing)
        for i in (-1, 0, 1):
            for j in (-1, 0, 1):
                copy = bpy.data.objects.new("copy", None)
                copy.instance_type, copy.instance_collection = "COLLECTION", piece
                copy.location = (i * width, 0, j * HEIGHT)
                scene.collection.objects.link(copy)
        light(scene, night)
        lens = bpy.data.cameras.new("lens")
        lens.type, lens.ortho_scale = "ORTHO", HEIGHT
        camera = bpy.data.objects.new("camera", lens)
        camera.location, camera.rotation_euler = (width / 2, -30, HEIGHT / 2), (math.pi / 2, 0, 0)
        scene.collection.objects.link(camera)
        scene.camera = camera
        render = scene.render
        render.engine = "CYCLES"
        render.resolution_x, render.resolution_y = round(SIZE * 1.25 * width / HEIGHT), round(SIZE * 1.25)
        render.threads_mode, render.threads = "FIXED", 4
        scene.cycles.samples = samples if not night else max(8, samples // 2)
        scene.cycles.use_denoising = False
        scene.cycles.max_bounces, scene.cycles.diffuse_bounces = 3, 1
        scene.view_settings.view_transform = "Standard"
        raw = os.path.join(tempfile.gettempdir(), f"facade-{kind}.png")
        render.filepath = raw
        bpy.ops.render.render(write_still=True)
        file = os.path.join(out, f"{kind}{'-lit' if night else ''}.webp")
        look = f"scale={SIZE}:{SIZE}:flags=lanczos"
        if night:  # specks of stray light go black
            look += ",colorlevels=rimin=0.07:gimin=0.07:bimin=0.07"
        pack = ["-c:v", "libwebp", "-compression_level", "6", "-quality", "68" if night else "72"]
        quiet = ["ffmpeg", "-v", "error", "-y"]
        subprocess.run([*quiet, "-i", raw, "-vf", look, "-pix_fmt", "yuv420p", *pack, file], check=True)
        print("made", file, os.path.getsize(file) // 1000, "kB", flush=True)


def main():
    args = sys.argv[sys.argv.index("--") + 1 :] if "--" in sys.argv else []
    option = lambda name, other: args[args.index(name) + 1] if name in args else other
    samples = int(option("--samples", "20"))
    out = option("--out", os.path.join(ROOT, "public/facades"))
    asked = [a for a in args if a in KINDS] or list(KINDS)
    os.makedirs(out, exist_ok=True)
    for kind in asked:
        photograph(kind, samples, out)
    if "--out" not in args:
        made = [k for k in KINDS if os.path.exists(os.path.join(out, f"{k}-lit.webp"))]
        lines = [f'  "{k}": {{\n    "tegel": {json.dumps([KINDS[k][1], HEIGHT])}\n  }}' for k in made]
        with open(os.path.join(ROOT, "src/data/facades.json"), "w") as f:
            f.write("{\n" + ",\n".join(lines) + "\n}\n")


main()
