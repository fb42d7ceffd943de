"""Houses, farms and what stands in a village."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from facades import *
from parts import *
from workshop import *


def barn_door(w, h, colour):
    def paint(p, n):
        x, y = np.abs(p[:, 0]), p[:, 1]
        out = boards(colour, 0.28)(p, n)
        frame = (x > w / 2 - 0.16) | (y > h - 0.16) | (y < 0.16) | (x < 0.07)
        cross = np.abs((x / (w / 2)) - (y / h)) < 0.05
        out[frame | cross] = rgb(WHITE)
        return out

    return box(w, h, 0.16, bevel=0.03).without("bottom").paint(paint)


@model("boerderij", height=12, triangles=900, dirt=0.6)
def farmstead():
    # The house looks to the road; the barn stands behind it at a right angle, the silo beside it.
    w, d, wall, rise = 11.0, 7.6, 3.3, 4.1
    bricks = courses(BRICK, 0.3, 0.86)
    front = windows(bricks, (-3.9, 2.6, 4, 1.15), (1.75, 3.0, 1, 1.5), border=0.12, shutter="#3f6b46")
    house = gable_walls(w, wall, d, rise, front)
    roof = gable_roof(w, d, rise, 0.45, 0.2, courses(TILE, 0.42)).move(y=wall)
    door = box(1.25, 2.35, 0.14, bevel=0.03).paint("#2f5d43").move(0, 0, d / 2) + box(
        1.8, 0.22, 0.9, bevel=0.04
    ).paint(STONE).move(0, 0, d / 2 + 0.3)
    dormer = gable_walls(
        1.9, 1.5, 2.2, 0.7, windows(WHITE, (0, 9, 1, 1.1), (0.85, 9, 1, 0.95), border=0.1)
    ).turn(90)
    dormer += gable_roof(2.2, 1.9, 0.75, 0.18, 0.12, courses(TILE, 0.42)).turn(90).move(y=1.5)
    home = (
        house + roof + door + chimney(-3.6, wall + rise - 0.9, -0.2) + chimney(3.9, wall + rise - 0.9, -0.2)
    )
    home += dormer.move(0, wall + 0.35, d / 2 - 1.5)

    bw, bd, bwall, brise = 15.0, 9.4, 4.3, 4.7
    planks = boards("#6f5a48", 0.34)
    barn = gable_walls(bw, bwall, bd, brise, planks) + gable_roof(
        bw, bd, brise, 0.5, 0.22, courses("#8f7a6c", 0.6), "#4a3d33"
    ).move(y=bwall)
    barn += barn_door(4.2, 3.9, "#3f7a4c").turn(90).move(x=bw / 2)
    barn += barn_door(3.4, 3.3, "#3f7a4c").move(x=2.2, z=bd / 2)
    barn = barn.turn(-90).move(9.6, 0, -6.2)

    def tin(p, n):
        ring = np.abs((p[:, 1] / 1.3) % 1 - 0.5) < 0.04
        return mix(mix("#c9d0d4", "#aab4ba", noise(p * (1.2, 0.25, 1.2), 5)), SLATE, ring * 0.8)

    r = 1.75
    silo = (
        lathe([(r, 0), (r, 9.9), (r * 0.82, 11.1), (r * 0.4, 11.8), (0.12, 12)], 14)
        .crease(60)
        .without("bottom")
        .paint(tin)
    )
    silo += tube([(0, 0.4, r + 0.14), (0, 10.2, r + 0.14)], 0.11, 4).paint(SLATE)
    bale = cylinder(0.75, 1.25, 10, 0.08).paint(patchy(STRAW, "#b08d42", 0.4)).turn(90, "x").move(0, 0.75)
    bales = bale.move(-5.2, 0, -7.6) + bale.move(-3.5, 0, -7.7) + bale.move(-4.4, 1.25, -7.6)
    return home.move(-3.5) + barn + silo.move(2.3, 0, -8.6) + bales


def dormer(w, h, deep, rise, wall=WHITE, roof=TILE, pane=(0.9, 0.9)):
    """A small house on a slope; its window looks to +z."""
    body = gable_walls(
        deep, h, w, rise, windows(wall, (0, 9, 1, pane[0]), (h * 0.55, 9, 1, pane[1]), border=0.09)
    )
    top = gable_roof(deep, w, rise, 0.16, 0.1, courses(roof, 0.42))
    return (body.turn(-90) + top.turn(-90).move(y=h)).without("back").without("bottom")


def door(colour, w=1.1, h=2.2, step=1.7):
    """With a light over it and a doorstep."""

    def paint(p, n):
        x, y = np.abs(p[:, 0]), p[:, 1]
        out = mix(colour, mix(colour, BLACK, 0.35), (np.abs((y / 0.9) % 1 - 0.5) > 0.42) | (x > w * 0.42))
        out[(y > h * 0.72) & (x < w * 0.3) & (y < h * 0.92)] = rgb("#7d98a8")
        out[(x > w / 2 - 0.07) | (y > h - 0.08)] = rgb(WHITE)
        return out

    leaf = box(w, h, 0.12).without("bottom").without("back").paint(paint)
    return leaf + box(step, 0.2, 0.7).without("bottom").without("back").paint(STONE).move(z=0.35)


def hedge(length, h=1.1, colour=LEAF_DARK):
    """A clipped hedge along x."""
    green = patchy(colour, LEAF, 0.35, 0.9, 4)
    return box(length, h, 0.8, bevel=0.14).without("bottom").paint(green).detail(0.5)


def bush(r, colour=LEAF_DARK, flowers=None, seed=2):
    """A round garden shrub."""

    def paint(p, n):
        out = mix(colour, LEAF, noise(p / (0.4 * r), seed) * 0.8)
        if flowers:
            out[noise(p / 0.16, seed + 5) > 0.68] = rgb(flowers)
        return out

    return lathe([(r * 0.7, 0), (r, r * 0.6), (r * 0.65, r * 1.25), (0.01, r * 1.5)], 7).without("bottom").crease(90).paint(paint).detail(0.6)  # fmt: skip


# Village houses


@model("huis", height=9, triangles=900, dirt=0.45)
def village_house():
    """Plastered, two floors, a tiled roof with a dormer, a lean-to at its side and a garden wall."""
    w, d, wall, rise = 10.0, 7.8, 5.3, 3.1
    plaster = patchy("#f1e3c4", "#dfc89c", 1.6, 0.6)

    def foot(p, n):
        out = plaster(p, n)
        out[p[:, 1] < 0.7] = courses(STONE, 0.35)(p, n)[p[:, 1] < 0.7]
        return out

    front = storeys(foot, w, d, 4, 2, 2.6, 2, 0.1, (1.05, 1.4), 0.95, border=0.11, shutter="#4f7f6a", blinds=0.2,
                    bare=lambda side, i, j: ~side & (i == 1) & (j == 0))  # fmt: skip
    house = gable_walls(w, wall, d, rise, front)
    roof = gable_roof(w, d, rise, 0.5, 0.2, courses(TILE, 0.42)).move(y=wall)
    top = dormer(1.8, 1.35, 2.6, 0.6, WHITE).move(1.2, wall + 0.5, d / 2 - 2.1)
    shed = extrude([(0, 0), (3.0, 0), (3.0, 2.3), (0, 3.5)], 5.6).without("bottom")
    shed = shed.paint(boards(WOOD, 0.3)).paint(courses(TILE, 0.42), "top").move(w / 2, 0, -0.7)
    wall_low = box(0.35, 1.0, 6.5).without("bottom").paint(courses(STONE, 0.33)).move(-w / 2 - 2.4, 0, 1.4)
    garden = bush(0.8, flowers="#e2738a").move(-w / 2 - 1.2, 0, 2.4) + bush(0.6).move(3.9, 0, d / 2 + 0.7)
    smoke = chimney(-3.0, wall + rise - 1.0, -0.9, 1.25)
    out = house + roof + top + shed + wall_low + garden + smoke
    out += door("#7d3b2a").move(-1.25, 0, d / 2)
    return out.scale(1, 9 / out.size[1][1], 1)


@model("k_huis_a", height=7, triangles=900, dirt=0.25)
def bungalow():
    """A brick house of today: living room of glass, garage with its car port, solar panels."""
    w, d, wall, rise = 9.5, 7.6, 3.1, 3.2
    brick = courses("#b9826a", 0.22, 0.85)
    front = storeys(brick, w, d, 3, 2, 3.0, 1, 0, (2.1, 1.7), 0.75, frame="#3c4046", border=0.09, bars=1, blinds=0.1,
                    bare=lambda side, i, j: ~side & (i == 2))  # fmt: skip
    house = gable_walls(w, wall, d, rise, front)

    def tiles(p, n):
        out = courses("#4b5159", 0.4)(p, n)
        sun = (n[:, 2] > 0.2) & (np.abs(p[:, 0] + 2.2) < 1.95) & (np.abs(p[:, 2] - 2.1) < 1.25)
        grid = (np.abs((p[:, 0] / 1.3) % 1 - 0.5) > 0.47) | (np.abs((p[:, 2] / 0.83) % 1 - 0.5) > 0.46)
        out[sun] = mix("#1b2c4a", "#8fa3b8", grid * 0.8)[sun]
        return out

    roof = gable_roof(w, d, rise, 0.55, 0.2, tiles, "#f4f4f0").move(y=wall)
    gable = gable_walls(d / 2 + 0.9, wall, 3.6, 2.0, storeys("#f1ede3", d, 3.6, 1, 1, 5.2, 1, 0, (1.7, 2.9), 0.5, frame="#3c4046", bars=1, blinds=0))  # fmt: skip
    gable += gable_roof(d / 2 + 0.9, 3.6, 2.0, 0.3, 0.16, courses("#4b5159", 0.4)).move(y=wall)
    gable = gable.turn(-90).without("back").move(2.6, 0, d / 4 + 0.45)

    def gate(p, n):
        ribs = np.abs((p[:, 1] / 0.45) % 1 - 0.5) > 0.44
        out = colour_of(brick, p, n)[:, :3].copy()
        leaf = (n[:, 2] > 0.5) & (np.abs(p[:, 0]) < 1.35) & (p[:, 1] < 2.25)
        out[leaf] = mix("#e9e5df", "#a9a59c", ribs)[leaf]
        return out

    garage = tube_walls(3.4, 2.7, 6.0).paint(gate) + lid(3.4, 6.0, 2.7, edge="#3c4046", high=0.25, thick=0.2)
    path = (
        box(2.9, 0.06, 3.4).without("bottom").paint(checks("#b7a795", "#a89884", 0.5)).move(z=4.7).detail(0.5)
    )
    green = hedge(4.6, 0.9).move(-2.4, 0, d / 2 + 2.4) + bush(0.55, flowers="#f2bd2c").move(
        -0.1, 0, d / 2 + 0.9
    )
    smoke = chimney(3.2, wall + rise - 0.9, -1.2, 1.1, "#b9826a", 0.6)
    out = house + roof + gable + (garage + path).move(w / 2 + 1.7, 0, -0.4) + green + smoke
    out += door("#2f5d73").move(0.1, 0, d / 2)
    return out.scale(1, 7 / out.size[1][1], 1)


@model("k_huis_b", height=9, triangles=900, dirt=0.35)
def villa():
    """A southern villa: ochre walls, hipped roof, a porch with arches that carries a terrace."""
    w, d, wall = 10.4, 9.2, 6.2
    ochre = patchy("#e8b873", "#d79c58", 1.8, 0.6)
    front = storeys(ochre, w, d, 4, 3, 3.1, 2, 0, (1.05, 1.75), 0.75, border=0.12, shutter="#3f6b46", blinds=0.15, band="#f3e7cf")  # fmt: skip
    house = tube_walls(w, wall, d).paint(front)
    roof = hip_roof(w, d, 2.35, 0.7, 0.2, courses("#c46a45", 0.4), "#f3e7cf").move(y=wall)

    def arches(p, n):
        u, v = along(p, n)
        a = np.abs((u / 1.75 + 0.5) % 1 - 0.5) * 1.75
        hole = (
            (np.abs(n[:, 1]) < 0.5) & (v < 2.55) & ((a < 0.58) & (v < 1.95) | (np.hypot(a, v - 1.95) < 0.58))
        )
        out = mix("#f3e7cf", "#e4d2ae", noise(p * 0.8, 3) * 0.5)
        out[hole] = mix("#5a4634", "#2e2a28", step(0.2, 2.2, v))[hole]
        return out

    porch = box(5.25, 2.95, 2.4).without("bottom").without("back").paint(arches).paint("#c9a27c", "top")

    def balusters(p, n):
        u, v = along(p, n)
        return mix("#f3e7cf", "#8d7558", (np.abs((u / 0.34) % 1 - 0.5) > 0.3) & (np.abs(v - 0.42) < 0.28))

    rail = box(5.25, 0.85, 0.14).without("bottom").paint(balusters).move(0, 2.95, 1.13)
    ends = box(2.2, 0.85, 0.14).without("bottom").paint(balusters).turn(90).move(2.555, 2.95, 0)
    rail += ends.both()
    tree = lathe([(0.5, 0.5), (0.62, 1.6), (0.4, 4.2), (0.02, 5.8)], 6).paint(patchy("#3c5f36", "#2c4a2c", 0.5, 0.9)).crease(90).detail(0.5)  # fmt: skip
    trees = tree.move(-w / 2 - 1.0, 0, 3.4) + tree.scale(0.9, 0.8, 0.9).move(-w / 2 - 1.1, 0, 1.2)
    pots = bush(0.45, flowers="#d9455f").move(3.2, 0, d / 2 + 0.8)
    smoke = chimney(2.6, wall + 1.1, -1.4, 1.4, "#e8b873", 0.7)
    out = house + roof + (porch + rail).move(0, 0, d / 2 + 1.2) + trees + pots + smoke
    return out.scale(1, 9 / out.size[1][1], 1)


@model("k_huis_c", height=8, triangles=900, dirt=0.4)
def timbered():
    """Half-timbered over a stone floor, steep roof with its gable to the road."""
    w, d, base, wall, rise = 7.6, 9.6, 2.5, 2.2, 3.6

    def beams(p, n):
        u, v = along(p, n)
        out = patchy("#f3ead6", "#e2d3b2", 0.9, 0.6)(p, n)
        half = np.where(np.abs(n[:, 0]) > 0.5, d, w) / 2
        c = np.abs((u / 1.52 + 0.5) % 1 - 0.5) * 1.52
        h = v - base
        bar = (c > 0.66) | (np.abs(h - 0.1) < 0.13) | (np.abs(h - 2.15) < 0.13) | (np.abs(h - 1.05) < 0.08)
        bar |= (np.abs(np.abs(u) - half + 0.1) < 0.12) | (np.abs(h - 3.9) < 0.1)
        bar |= (np.abs(c - (h % 1.05) * 0.62) < 0.08) & (np.abs(u) > half - 1.6)
        out[bar] = rgb("#4a3323")
        return out

    upper = windows(beams, (-1.52, 1.52, 3, 0.95), (base + 1.2, 2.4, 2, 1.15), frame="#f4f4f0", border=0.08)
    top = gable_walls(d, wall, w, rise, WHITE).turn(-90).move(y=base).paint(upper)
    stone = courses("#a39a8a", 0.34)
    ground = storeys(stone, w - 0.5, d - 0.5, 3, 3, 2.5, 1, 0, (0.95, 1.2), 0.85, border=0.1, shutter="#8c3b2e",
                     bare=lambda side, i, j: ~side & (i == 1))  # fmt: skip
    foot = tube_walls(w - 0.5, base, d - 0.5).paint(ground)
    jut = box(w, 0.22, d).paint("#4a3323").move(y=base - 0.1).detail(0.4)
    roof = (
        gable_roof(d, w, rise, 0.55, 0.2, courses("#8f4a38", 0.36), "#4a3323").turn(-90).move(y=base + wall)
    )
    box_flowers = box(1.1, 0.25, 0.3).without("back").paint(lambda p, n: mix("#5f8f3c", "#e0403a", noise(p / 0.12, 3) > 0.5))  # fmt: skip
    flowers = sum(box_flowers.move(x, base + 0.32, d / 2 + 0.15) for x in (-1.52, 0, 1.52))

    def ends(p, n):
        g = np.hypot((p[:, 0] / 0.3) % 1 - 0.5, (p[:, 1] / 0.3) % 1 - 0.5)
        return mix("#d2a871", "#5a3d26", step(0.3, 0.46, g))

    logs = box(2.8, 1.2, 0.7).without("bottom").paint(ends).turn(90).move(w / 2 + 0.15, 0, -1.2)
    smoke = chimney(1.6, base + wall + rise - 2.1, -2.2, 1.9)
    out = foot + jut + top + roof + flowers + logs + smoke + door("#3f6b46").move(0, 0, d / 2 - 0.25)
    out += bush(0.7, flowers="#f4f4f0").move(-w / 2 - 0.7, 0, d / 2 - 1)
    return out.scale(1, 8 / out.size[1][1], 1)


@model("k_huis_e", height=9, triangles=900, dirt=0.15)
def modern_villa():
    """White boxes pushed over each other, panes from floor to ceiling, wood and a roof terrace."""
    white = "#f2f0ea"

    def glazed(w, d, h, y=0.0, wood=False):
        base = boards("#a9744a", 0.22) if wood else white

        def paint(p, n):
            u, v = along(p, n)
            out = colour_of(base, p, n)[:, :3].copy()
            front = n[:, 2] > 0.5
            half = np.where(front, w, d) / 2
            pane = (front & (np.abs(u) < half - 0.45)) | (
                (np.abs(n[:, 0]) > 0.5) & (np.abs(u - 0.9) < half * 0.4)
            )
            pane |= (n[:, 2] < -0.5) & (np.abs(np.abs(u) - half * 0.5) < 0.8) & (v - y > 0.9)
            pane &= (v - y > 0.3) & (v - y < h - 0.45)
            grid = np.abs((u / 1.5) % 1 - 0.5) > 0.47
            t = (v - y) / h + 0.25 * np.sin(u * 0.8)
            room = mix(
                mix("#2b3a47", "#c9ab7c", 0.35 * (np.sin(u * 1.7 + y) > 0.3)),
                "#a9c6d8",
                0.75 * step(0.25, 1.0, t),
            )
            out[pane] = room[pane]
            out[pane & grid] = rgb("#2a2d33")
            return out

        return tube_walls(w, h, d).paint(paint) if y == 0 else tube_walls(w, h, d).move(y=y).paint(paint)

    low = glazed(9.6, 6.6, 3.0) + lid(9.6, 6.6, 3.0, "#c9b08c", white, 0.25, 0.25)
    slab = box(8.0, 0.3, 7.8).paint(white).detail(0.5)
    mid = slab.move(0, 3.0, 0) + glazed(7.6, 6.6, 2.8, 3.3, True).move(0, 0, 0) + slab.move(0, 6.1, 0)
    top = glazed(4.4, 4.6, 2.3, 6.4).move(-1.2, 0, -0.8) + box(5.2, 0.3, 5.6).paint(white).move(-1.2, 8.7, -0.6).detail(0.5)  # fmt: skip
    pane = box(4.4, 0.9, 0.06).paint(mix("#9fc0cc", WHITE, 0.25)).detail(0.4)
    rail = pane.move(1.6, 6.4, 3.7) + pane.scale(0.75, 1, 1).turn(90).move(3.85, 6.4, 2.1)
    pool = box(5.0, 0.25, 2.6).without("bottom").paint("#e9e5df").paint("#46b3cf", "top").move(-1.9, 0, 5.4)
    side = box(0.35, 3.0, 4.4).paint(courses("#8f8a82", 0.3)).move(4.6, 0, 3.6)
    green = bush(0.6).move(3.2, 0, 4.5) + hedge(3.0, 0.8).move(2.6, 0, 6.2)
    return low + mid.move(0.9, 0, 0.4) + top.move(0.9, 0, 0.4) + rail.move(0.4) + pool + side + green


@model("k_huis_h", height=6, triangles=900, dirt=0.5)
def cottage():
    """Long and low under thick thatch, roses at the door."""
    w, d, wall, rise = 11.2, 5.8, 2.35, 3.0
    lime = patchy("#f4efe2", "#dccfb4", 0.9, 0.6)
    front = windows(lime, (-4.2, 2.8, 4, 1.2), (1.35, 9, 1, 0.95), frame="#5a3d26", border=0.08)
    house = gable_walls(w, wall, d, rise, front)

    def straw(p, n):
        u, _ = along(p, n)
        fine = noise(np.column_stack([p[:, 0] * 5, p[:, 1] * 0.7, p[:, 2] * 0.7]), 4)
        out = mix("#a98f5e", "#7a6642", fine)
        ridge = wall + rise - p[:, 1]
        zig = 0.55 + 0.22 * np.abs((p[:, 0] / 0.7) % 2 - 1)
        out[ridge < zig] = mix("#8a6f42", "#6b5534", fine)[ridge < zig]
        return out

    slope = [(-d / 2 - 0.6, wall - 0.45), (d / 2 + 0.6, wall - 0.45), (d / 2 + 0.65, wall + 0.1), (0.5, wall + rise + 0.1), (0, wall + rise + 0.3), (-0.5, wall + rise + 0.1), (-d / 2 - 0.65, wall + 0.1)]  # fmt: skip
    roof = extrude(slope, w + 0.9, bevel=0.12).turn(90).paint(straw).detail(0.8).crease(40)
    eye = extrude([(-1.3, 0), (1.3, 0), (1.0, 0.75), (0.45, 1.15), (-0.45, 1.15), (-1.0, 0.75)], 1.7).without("back").without("bottom")  # fmt: skip
    eye = eye.paint(straw).paint(windows("#f4efe2", (0, 9, 1, 0.9), (0.5, 9, 1, 0.6), frame="#5a3d26", border=0.07), "front")  # fmt: skip
    eyes = eye.move(-2.8, wall + 0.55, d / 2 - 0.75) + eye.move(2.8, wall + 0.55, d / 2 - 0.75)
    ends = chimney(-w / 2 + 0.5, wall + 1.6, 0, 1.75) + chimney(w / 2 - 0.5, wall + 1.6, 0, 1.75)
    roses = bush(0.6, flowers="#d9455f").move(-0.9, 0, d / 2 + 0.6) + bush(0.5, flowers="#f2c2cf").move(0.95, 0, d / 2 + 0.5)  # fmt: skip
    picket = lambda p, n: mix("#f4f4f0", "#6f8a4a", (np.abs((p[:, 0] / 0.2) % 1 - 0.5) > 0.33) & (np.abs(p[:, 1] - 0.45) > 0.1))  # fmt: skip
    fence = box(4.4, 0.8, 0.08).without("bottom").paint(picket)
    fence = fence.move(-3.2, 0, d / 2 + 2) + fence.move(3.2, 0, d / 2 + 2)
    out = house + roof + eyes + ends + roses + fence + door("#3f7a8c", 1.0, 2.0, 1.3).move(0, 0, d / 2)
    return out.scale(1, 6 / out.size[1][1], 1)


@model("k_huis_k", height=9, triangles=900, dirt=0.3)
def chalet():
    """Wide roof over a wooden upper floor, balcony with flowers along the front."""
    w, d, base, wall, rise = 10.6, 9.0, 2.9, 3.0, 2.7
    wood = boards("#9a6238", 0.3, "y")
    upper = storeys(wood, w, d, 4, 3, 2.9, 2, base, (1.1, 1.35), 0.95, border=0.1, shutter="#3f6b46", blinds=0.15,
                    bare=lambda side, i, j: ~side & (j == 1) & ((i == 0) | (i == 3)))  # fmt: skip
    top = gable_walls(d, wall, w, rise, WHITE).turn(-90).move(y=base).paint(upper)
    plaster = storeys("#f3eee2", w, d, 4, 3, 2.9, 1, 0, (1.15, 1.35), 0.85, border=0.1, shutter="#3f6b46", blinds=0.1,
                      bare=lambda side, i, j: ~side & (i == 1))  # fmt: skip
    foot = tube_walls(w, base, d).paint(plaster)
    roof = (
        gable_roof(d + 1.2, w, rise, 1.0, 0.26, courses("#6a5a4e", 0.4), "#6b4226")
        .turn(-90)
        .move(0, base + wall, 0.3)
    )

    def rail(p, n):
        u, v = along(p, n)
        out = boards("#7d4a28", 0.2)(p, n)
        bloom = (v > base + 0.72) & (noise(p * (2.2, 3, 2.2), 5) > 0.35)
        out[bloom] = mix("#d93a36", "#5f8f3c", noise(p * 7, 3) > 0.55)[bloom]
        return out

    deck = (
        box(w + 0.6, 1.05, 1.2)
        .without("back")
        .move(0, base - 0.1, d / 2 + 0.6)
        .paint(rail)
        .paint("#8a5a36", "top")
    )
    stone = courses("#9a958b", 0.35)
    stair = extrude([(0, 0), (2.6, 0), (0, 2.4)], 1.0).without("bottom").paint(stone).move(w / 2, 0, 1.5)
    smoke = chimney(2.3, base + wall + 0.8, -2.4, 2.2, courses("#a39a8a", 0.3), 0.9)
    wood_pile = (
        box(0.7, 1.4, 3.2)
        .without("bottom")
        .paint(checks("#d2a871", "#7a5533", 0.26))
        .move(-w / 2 - 0.35, 0, -1)
    )
    out = foot + top + roof + deck + stair + smoke + wood_pile + door("#6b4226").move(-1.35, 0, d / 2)
    return out.scale(1, 9 / out.size[1][1], 1)


# Farms


@model("schuur", height=5.5, triangles=900, dirt=0.6)
def shed():
    """A red barn with a bent roof; hay shows at its open loft, a cart stands beside it."""
    w, d, wall = 7.4, 9.5, 2.6
    red = boards("#9c3a2c", 0.3)
    slope = [(w / 2, wall), (w / 2 - 1.1, wall + 1.75), (0, wall + 2.75)]
    outline = [(-w / 2, 0), (w / 2, 0)] + slope + [(-x, y) for x, y in slope[1::-1]]

    def front(p, n):
        out = red(p, n)
        x, y = np.abs(p[:, 0]), p[:, 1]
        loft = (np.abs(n[:, 2]) > 0.5) & (x < 0.8) & (np.abs(y - 3.7) < 0.65)
        out[loft] = mix("#e0bb62", "#8a6a30", noise(p * 5, 3))[loft]
        out[(np.abs(n[:, 2]) > 0.5) & (np.maximum(x / 0.95, np.abs(y - 3.7) / 0.8) < 1) & ~loft] = rgb(WHITE)
        pane = (np.abs(n[:, 0]) > 0.5) & (np.abs((p[:, 2] / 2.8) % 1 - 0.5) < 0.16) & (np.abs(y - 1.5) < 0.42)
        out[pane] = rgb("#3a4550")
        out[y < 0.35] = rgb("#8f8a82")
        out[(np.abs(n[:, 2]) > 0.5) & (x > w / 2 - 0.14)] = rgb(WHITE)
        return out

    body = extrude(outline, d).without(lambda c, n: abs(n[1]) > 0.2).paint(front)
    over = [(w / 2 + 0.45, wall - 0.3)] + [(x + 0.05, y + 0.02) for x, y in slope[1:2]] + [(0, wall + 2.78)]
    up = over + [(-x, y) for x, y in over[-2::-1]]
    roof = extrude(up + [(x, y + 0.16) for x, y in up[::-1]], d + 0.9)
    roof = roof.paint(WHITE).paint(courses("#6f7378", 0.45), lambda c, n: n[1] > 0.2)
    doors = barn_door(3.0, 2.6, "#9c3a2c").move(0, 0, d / 2)
    wheel = cylinder(0.55, 0.14, 10).paint("#5a3d26").turn(90, "z")
    cart = box(1.5, 0.6, 2.6).paint(boards(WOOD_PALE, 0.2, "y")).paint(patchy(STRAW, "#b08d42", 0.3), "top").move(0, 0.6, 0)  # fmt: skip
    cart += (wheel.move(0.95, 0.55, -0.2)).both() + box(0.12, 0.1, 1.8).paint(WOOD).turn(14, "x").move(
        0, 0.45, 2
    )
    trough = (
        box(0.8, 0.6, 2.2).without("bottom").paint("#8d959d").paint("#5f8fa3", "top").move(-w / 2 - 0.8, 0, 1)
    )
    out = body + roof + doors + doors.turn(180) + cart.move(w / 2 + 1.6, 0, 1.4) + trough
    return out.scale(1, 5.5 / out.size[1][1], 1)


@model("hooi", height=1.5, triangles=900, dirt=0.3, detail=0.8)
def hay():
    """Round bales: one alone would look like its forty neighbours, so two lean together."""

    def straw(p, n):
        r = np.hypot(p[:, 0], p[:, 2])
        flat = np.abs(n[:, 1]) > 0.6
        turns = noise(np.column_stack([r * 9, r * 0, np.arctan2(p[:, 2], p[:, 0]) * 1.5]), 3)
        side = noise(np.column_stack([np.arctan2(p[:, 2], p[:, 0]) * 2, p[:, 1] * 9, r * 0]), 5)
        out = mix("#e3c274", "#a88442", np.where(flat, turns, side))
        net = ~flat & (np.abs((p[:, 1] / 0.3) % 1 - 0.5) < 0.06)
        out[net] = rgb("#f0e6c8")
        return out

    bale = cylinder(0.75, 1.25, 14, 0.09).paint(straw).turn(90, "x").move(0, 0.75, -0.62)
    loose = lathe([(0.75, 0), (0.5, 0.16), (0.02, 0.26)], 8).without("bottom").paint(patchy("#d8b35c", "#a88442", 0.2)).crease(90)  # fmt: skip
    return bale + bale.turn(62).move(1.95, 0, 0.35) + loose.move(0.8, 0, 1.1)


# Landmarks


@model("kerk", height=17, triangles=900, dirt=0.4)
def church():
    """A white village church: tower with a clock and a pointed roof, nave with tall windows, a wall round it."""
    white = patchy("#f3efe4", "#ddd3bd", 1.8, 0.6)

    def tower_paint(p, n):
        u, v = along(p, n)
        out = white(p, n)
        up = np.abs(n[:, 1]) < 0.5
        out[up & (np.abs(np.abs(u) - 1.95) < 0.28)] = courses("#c9b48f", 0.5)(p, n)[
            up & (np.abs(np.abs(u) - 1.95) < 0.28)
        ]
        arch = lambda y, w, h: (np.abs(u) < w) & (v > y) & (v < y + h) | (np.hypot(u, v - y - h) < w)
        bell = up & arch(8.1, 0.62, 1.0)
        out[up & arch(8.0, 0.78, 1.1) & ~bell] = rgb("#c9b48f")
        out[bell] = mix("#3a332c", "#8a7a60", np.abs((v / 0.3) % 1 - 0.5) < 0.16)[bell]
        r = np.hypot(u, v - 6.6)
        out[up & (r < 0.95)] = rgb("#b08a2c")
        out[up & (r < 0.82)] = rgb("#f7f4ea")
        hand = (np.abs(u) < 0.05) & (v > 6.6) & (v < 7.25) | (np.abs(v - 6.6 - u * 0.4) < 0.05) & (u > 0) & (
            u < 0.45
        )
        out[up & hand] = rgb("#1c1e22")
        out[v < 0.6] = courses(STONE, 0.3)(p, n)[v < 0.6]
        gate = (n[:, 2] > 0.5) & arch(0, 0.85, 1.9)
        out[(n[:, 2] > 0.5) & arch(0, 1.1, 2.0) & ~gate] = rgb("#c9b48f")
        out[gate] = boards("#6b3f26", 0.24)(p, n)[gate]
        return out

    tower = tube_walls(4.4, 10.2, 4.4).paint(tower_paint).detail(1.2)
    eaves = box(5.0, 0.3, 5.0).paint("#e3d8bf").move(y=10.1)
    slate = courses("#515c68", 0.4)
    spire = skin(
        [oval(3.35, 3.35, 4, 10.4), oval(1.5, 1.5, 4, 12.2), oval(0.05, 0.05, 4, 16.0)], caps=False
    ).paint(slate)
    cross = (box(0.12, 1.2, 0.12).move(y=15.8) + box(0.6, 0.12, 0.12).move(y=16.5)).paint("#d9a92f")

    w, d, wall, rise = 12.0, 7.0, 4.6, 3.2

    def nave_paint(p, n):
        u, v = along(p, n)
        out = white(p, n)
        side = np.abs(n[:, 2]) > 0.5
        c = np.abs((u / 2.9) % 1 - 0.5) * 2.9
        pane = side & ((c < 0.45) & (v > 1.4) & (v < 3.3) | (np.hypot(c, v - 3.3) < 0.45))
        edge = side & ((c < 0.62) & (v > 1.25) & (v < 3.3) | (np.hypot(c, v - 3.3) < 0.62))
        out[edge] = rgb("#c9b48f")
        lead = (np.abs((v / 0.4) % 1 - 0.5) > 0.42) | (c < 0.04)
        out[pane] = mix(mix("#2f5d8c", "#b8863a", noise(p * 2.3, 3) > 0.55), "#20262c", lead * 0.8)[pane]
        out[v < 0.6] = courses(STONE, 0.3)(p, n)[v < 0.6]
        return out

    nave = gable_walls(w, wall, d, rise, nave_paint) + gable_roof(w, d, rise, 0.35, 0.2, courses("#a9553c", 0.42)).move(y=wall)  # fmt: skip
    buttress = (
        extrude([(0, 0), (0.9, 0), (0.35, 3.4), (0, 3.9)], 0.5).without("bottom").turn(-90).paint("#ddd3bd")
    )
    props = buttress.move(-2.9, 0, d / 2).row(3, x=2.9) + buttress.turn(180).move(-2.9, 0, -d / 2).row(
        3, x=2.9
    )
    nave = (nave + props).turn(90).move(0, 0, -8.0)
    apse = lathe([(2.5, 0), (2.5, 3.8), (0.05, 5.6)], 8, caps=False).paint(white).paint(courses("#a9553c", 0.42), lambda c, n: n[1] > 0.3).move(0, 0, -14)  # fmt: skip
    yard = box(0.4, 1.1, 11).without("bottom").paint(courses(STONE, 0.3)).move(6.4, 0, -5)
    trees = lathe([(0.9, 0), (1.1, 1.4), (0.7, 4.5), (0.02, 6.2)], 6).paint(patchy("#34563a", "#24402c", 0.6, 0.9)).crease(90).detail(0.4)  # fmt: skip
    out = tower + eaves + spire + cross + nave + apse + yard + trees.move(5.0, 0, -1.5)
    return out.scale(1, 17 / out.size[1][1], 1)


@model("adobe", height=7, triangles=900, dirt=0.5)
def adobe():
    """Mud-brick cubes with round edges, beams that stick out, blue doors and a ladder."""
    clay = patchy("#d19a68", "#b87c4e", 1.5, 0.8)

    def cube(w, h, d, holes, seed):
        def paint(p, n):
            u, v = along(p, n)
            out = mix(clay(p, n), "#e2b483", 0.5 * step(0.5, 0.9, noise(p * 0.9, seed)))
            out = mix(out, "#8f5d3c", 0.5 * (1 - step(0.1, 0.9, v + 0.5 * noise(p * 2, seed + 1))))
            for x, y, a, b, c, face in holes:
                on = (n[:, 2] > 0.6) if face == "z" else (np.abs(n[:, 0]) > 0.6)
                out[on & (np.abs(u - x) < a + 0.1) & (np.abs(v - y) < b + 0.1)] = rgb("#7a5030")
                hole = on & (np.abs(u - x) < a) & (np.abs(v - y) < b)
                out[hole] = boards(c, 0.25)(p, n)[hole] if c != GLASS else mix("#2e3238", "#7f98a6", step(y - b, y + b, v) * 0.5)[hole]  # fmt: skip
            return out

        lean = lambda p: p * np.column_stack([1 - 0.018 * p[:, 1], 0 * p[:, 1] + 1, 1 - 0.018 * p[:, 1]])
        return box(w, h, d).bend(lean).bevel(0.28).without("bottom").paint(paint).paint(patchy("#c08a5c", "#a87248", 1.2), "top").crease(50)  # fmt: skip

    beam = cylinder(0.13, 0.8, 6).without("bottom").turn(90, "x").paint("#6b4a30").paint("#c9a273", "front")
    blue = "#2f8fa3"
    low = cube(10.0, 3.7, 7.0, [(-2.9, 1.6, 0.55, 0.5, GLASS, "z"), (0, 1.15, 0.6, 1.15, blue, "z"), (3.0, 1.6, 0.55, 0.5, GLASS, "z"), (0.8, 1.7, 0.5, 0.5, GLASS, "x")], 2)  # fmt: skip
    low += beam.move(-4.0, 3.0, 3.3).row(8, x=1.14)
    high = cube(6.0, 3.3, 5.0, [(-1.5, 1.6, 0.5, 0.5, GLASS, "z"), (1.2, 1.2, 0.5, 1.1, blue, "z"), (0, 1.7, 0.45, 0.45, GLASS, "x")], 5)  # fmt: skip
    high = (high + beam.move(-2.2, 2.65, 2.35).row(5, x=1.1)).move(-1.6, 3.65, -0.8)
    wing = cube(3.4, 2.7, 4.4, [(0, 1.1, 0.6, 1.1, "#b5452f", "z")], 8).move(6.2, 0, 0.6)
    pole = box(0.09, 4.6, 0.09).paint("#7a5533")
    rung = box(0.6, 0.07, 0.07).paint("#7a5533")
    ladder = ((pole.move(0.3).both()) + rung.move(y=0.6).row(7, y=0.55)).turn(-14, "x").move(2.8, 0, 4.9)
    oven = lathe([(0.85, 0), (0.8, 0.6), (0.45, 1.05), (0.02, 1.2)], 8).without("bottom").paint(lambda p, n: mix("#c98f5e", "#2a221c", (n[:, 2] > 0.4) & (np.abs(p[:, 0]) < 0.28) & (p[:, 1] < 0.5))).crease(80).move(-4.0, 0, 5.0)  # fmt: skip
    pot = lathe([(0.2, 0), (0.38, 0.35), (0.2, 0.7), (0.26, 0.8)], 7).without("bottom").paint(stripes("#b5583c", "#e2b483", 0.2, "y"))  # fmt: skip
    pots = pot.move(1.2, 0, 4.1) + pot.scale(0.8).move(1.75, 0, 4.3)
    out = low + high + wing + ladder + oven + pots
    return out.scale(1, 7 / out.size[1][1], 1)


@model("markt", height=11, triangles=900, dirt=0.3)
def market():
    """A market hall: an iron roof with a lantern on open arches, stalls of fruit below, paper flags."""
    w, d, post, rise = 17.0, 11.0, 5.0, 3.4
    pink, green = "#d9577a", "#2f8f7a"

    def gable(p, n):
        u, v = along(p, n)
        out = colour_of("#f3d9a4", p, n)[:, :3].copy()
        r = np.hypot(u, v - post)
        fan = (np.abs(n[:, 0]) > 0.5) & (r < 2.6) & (v > post)
        out[fan] = mix("#7fb6bf", green, np.abs((np.arctan2(v - post, u) / 0.39) % 1 - 0.5) > 0.4)[fan]
        out[(np.abs(n[:, 0]) > 0.5) & (np.abs(r - 2.7) < 0.14) & (v > post)] = rgb(pink)
        out[v < post + 0.25] = rgb(pink)
        return out

    ends = gable_walls(w, 0.5, d, rise, WHITE).move(y=post).paint(gable)
    ends += polygons([(-w / 2, post, -d / 2), (w / 2, post, -d / 2), (w / 2, post, d / 2), (-w / 2, post, d / 2)]).paint("#d8c9a8").detail(0.3)  # fmt: skip
    sheet = stripes("#c9503c", "#b8442f", 0.6)
    roof = gable_roof(w, d, rise, 0.8, 0.2, sheet, pink).move(y=post + 0.5)
    lantern = gable_walls(w * 0.55, 1.1, 2.6, 0.8, lambda p, n: mix("#cfe6e8", green, np.abs((along(p, n)[0] / 0.9) % 1 - 0.5) > 0.42))  # fmt: skip
    lantern += gable_roof(w * 0.55, 2.6, 0.8, 0.35, 0.14, sheet, pink).move(y=1.1)

    def arcade(bay):
        """One bay of an open arch between two posts."""
        a = np.linspace(0, np.pi, 9)
        x, top = bay / 2, post
        r = x - 0.35
        hole = [(r * np.cos(t), post - 1.9 + 1.5 * np.sin(t)) for t in a]
        outline = [(x, 0), (x, top), (-x, top), (-x, 0), (-x + 0.35, 0)] + hole[::-1] + [(x - 0.35, 0)]
        return extrude(outline, 0.35).without("bottom").without("top")

    def iron(p, n):
        out = colour_of("#f3d9a4", p, n)[:, :3].copy()
        out[p[:, 1] < 1.0] = rgb(green)
        out[np.abs(p[:, 1] - post + 0.25) < 0.12] = rgb(green)
        return out

    side = arcade(w / 4).paint(iron)
    front = side.move(-w * 3 / 8, 0, d / 2 - 0.2).row(4, x=w / 4)
    short = arcade(d / 2).paint(iron)
    short = short.turn(90).move(w / 2 - 0.2, 0, d / 4) + short.turn(90).move(w / 2 - 0.2, 0, -d / 4)

    def goods(p, n):
        k = np.floor((p[:, 0] + 20) / 0.85).astype(int) % 5
        kinds = np.array([rgb(c) for c in ("#e2442f", "#f39a1e", "#8fc03a", "#f0cf3a", "#8a3f7a")])
        out = kinds[k] * (0.75 + 0.45 * noise(p * 5, 3)[:, None])
        out[np.abs(n[:, 1]) < 0.5] = boards(WOOD_PALE, 0.25)(p, n)[np.abs(n[:, 1]) < 0.5]
        return out

    table = (
        extrude([(-0.9, 0), (0.9, 0), (0.9, 0.8), (-0.9, 1.3)], 3.3).turn(-90).without("bottom").paint(goods)
    )
    tables = table.move(-6.2, 0, 3.2).row(4, x=4.15) + table.turn(180).move(-6.2, 0, -3.2).row(4, x=4.15)
    cloths = sum(awning(3.5, 1.5, 0.55, c, WHITE, 0.44).move(x, 3.1, d / 2) for c, x in ((green, -6.37), (pink, -2.12), ("#e8a52c", 2.12), ("#2f7fa8", 6.37)))  # fmt: skip
    floor = box(w + 1, 0.15, d + 1).without("bottom").paint(checks("#c9a27c", "#b98f68", 1.2)).detail(0.4)
    out = ends + roof + lantern.move(y=post + rise - 0.5) + front + front.turn(180) + short + short.turn(180)
    out += tables + cloths + floor
    return out.scale(1, 11 / out.size[1][1], 1)


build("props_houses", form="props", relief=9)
