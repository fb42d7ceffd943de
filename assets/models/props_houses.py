"""Houses, farms and what stands in a village."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from parts import *
from workshop import *


def chimney(x, y, z, h=1.6):
    stack = box(0.75, h, 0.75).paint(courses(BRICK_DARK, 0.25)) + box(0.95, 0.18, 0.95, bevel=0.05).paint(
        STONE
    ).move(y=h)
    return stack.without("bottom").move(x, y, z)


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


build("props_houses", form="props")
