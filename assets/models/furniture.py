"""What stands along a race track: stands, garages, boards, masts, flags."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from parts import *
from workshop import *

SHIRTS = (ORANGE, WHITE, "#26355c", RED, ORANGE, SKY, YELLOW, "#5c6068")
SKINS = ("#e8b996", "#c98f68", "#8a5a3e", "#f0c8a8")
HAIRS = ("#3a2618", "#1f1a17", "#8a6236", "#6b4a2c")


def crowd(rows, step_up, step_back, y, z, width, gangways, seats, seed, people=90):
    """Spectators spread over the rows, each a little turned; eight kinds share their places in the atlas."""
    r = np.random.default_rng(seed)
    kinds = [sitting(SHIRTS[k], SKINS[k % 4], HAIRS[(k * 3) % 4]) for k in range(8)]
    spots = []
    for row in range(rows):
        for x in np.arange(-width / 2 + 0.5, width / 2 - 0.3, seats):
            if all(abs(x - g) > 0.7 for g in gangways):
                spots.append((x + r.normal() * 0.05, y + row * step_up, z - row * step_back))
    chosen = r.permutation(len(spots))[:people]
    return sum(
        kinds[r.integers(8)].scale(1, 0.92 + 0.16 * r.random(), 1).turn(r.normal() * 18).move(*spots[k])
        for k in chosen
    )


@model("k_grandStandCovered", height=10, triangles=2500, place=False, dirt=0.4, detail=1.3)
def covered_stand():
    width, rows, up, back = 17.0, 8, 0.56, 0.98
    front, floor = 2.6, 1.5
    rear = front - 0.55 - rows * back
    gangways = (-width / 6, width / 6)
    # Steps, with a row of seats painted on each; the gangways stay bare.
    steps = [(front, 0), (front, floor + 0.75), (front - 0.16, floor + 0.75), (front - 0.16, floor)]
    z, y = front - 0.75, floor
    for _ in range(rows):
        steps += [(z, y), (z, y + up)]
        y, z = y + up, z - back
    steps += [(rear, y), (rear, 0)]

    def seating(p, n):
        x, h, d = p[:, 0], p[:, 1], p[:, 2]
        out = mix(CONCRETE, mix(CONCRETE, DARK, 0.35), noise(p / 1.7, 3) * 0.6)
        bare = np.minimum(np.abs(x - gangways[0]), np.abs(x - gangways[1])) < 0.5
        seat = np.abs((x / 0.55) % 1 - 0.5) < 0.4
        row = (n[:, 2] > 0.5) & (d < front - 0.3)
        level = (h - floor) % up
        out[row & ~bare & seat & (level > 0.1)] = rgb(BLUE)
        out[row & bare & (np.abs(level - up / 2) < 0.05)] = rgb(YELLOW)
        wall = (n[:, 2] > 0.5) & (d > front - 0.1)
        out[wall & (h > 0.45)] = mix(ORANGE, WHITE, (np.abs((x / 4.25 + 0.5) % 1 - 0.5) < 0.2))[
            wall & (h > 0.45)
        ]
        out[wall & (h > floor + 0.6)] = rgb(ALU)
        return out

    base = extrude(steps, width).turn(-90).without("bottom").paint(seating)

    def cladding(p, n):
        u, v = along(p, n)
        out = mix("#d7dade", "#b9bec4", np.abs((u / 0.5) % 1 - 0.5) < 0.08)
        out[v < 1.0] = rgb(SLATE)
        out[(np.abs(v - 8.1) < 0.35)] = rgb(ORANGE)
        return out

    wall = box(width + 0.3, 8.9, 0.25, bevel=0.05).move(z=rear - 0.1).paint(cladding)

    # A side wall of glass under a sloping steel edge.
    top = floor + rows * up
    side = [(rear, 0), (rear, top + 1.3), (front - 5, top - 1.2 + 0.6), (front, floor + 0.9), (front, 0)]
    sides = extrude(side, 0.14, bevel=0.03).turn(-90)

    def panels(p, n):
        u, v = along(p, n)
        edge = floor + 0.9 + (front - p[:, 2]) * (top + 0.4 - floor) / (front - rear)
        out = mix("#dfe3e6", "#a8b0b8", step(0.4, 1.5, edge - v) * 0.4)
        out[np.abs((p[:, 2] / 1.4) % 1 - 0.5) < 0.02] = rgb(GREY)
        out[v < 0.9] = rgb(SLATE)
        return out

    sides = sides.paint(panels).move(x=width / 2 + 0.05).both()

    # The roof hangs from the back: a thin wing that rises to the front, on five ribs.
    wing = [
        (rear - 0.5, 8.75),
        (rear - 0.4, 8.45),
        (front - 3, 9.2),
        (front + 0.1, 9.66),
        (front + 0.2, 10.0),
        (front - 3.2, 9.6),
    ]
    roof = extrude(wing, width + 0.9).turn(-90)

    def sheet(p, n):
        seam = np.abs((p[:, 0] / 1.12) % 1 - 0.5) < 0.035
        out = mix("#eef0f0", "#c4cacd", seam)
        out[n[:, 1] < 0] = mix("#dfe2e3", "#b7bdc2", seam)[n[:, 1] < 0]
        return out

    roof = roof.paint(sheet).paint(ORANGE, lambda c, n: n[2] > 0.6)
    rib = (
        extrude([(rear, 7.2), (front - 2.6, 9.1), (front - 2.6, 9.24), (rear, 8.6)], 0.16)
        .turn(-90)
        .paint(SLATE)
    )
    ribs = rib.move(x=-width / 2 + 0.5).row(5, x=(width - 1) / 4)

    people = crowd(rows, up, back, floor + up + 0.04, front - 1.15, width, gangways, 0.62, 4, 84)
    return base + wall + sides + roof + ribs + people


build("furniture")
