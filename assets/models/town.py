"""
Kit buildings of the six cities. Their windows are a part of their own, "glas", which the game lights
at night. Canal houses, Rio's houses and Dubai's towers are stored small, as the game shows them larger.
"""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from facades import *
from lettering import written
from parts import *
from workshop import *

material("glas")
IRON = "#2f3338"
CANAL, HILL, TOWER = 2.25, 4.7, 14


def glassy(shape):
    return shape.paint(mirror(200)).detail(0.08).part("glas")


# New York, Los Angeles: offices, 16 m wide


@model("d_klein", height=24, triangles=900, dirt=0.3)
def small_office():
    """Brick and stone, shops below, a water tank on the roof."""
    w, d, ground, h, n = 16.0, 15.0, 4.6, 3.5, 4
    brick = courses("#a65c45", 0.5, 0.9)
    body = lattice(w, d, h, n, 1.25, (5, 5), 0.45, 1.15, brick, brick, ground)
    base = tube_walls(w, ground, d).paint(shops(w, ground, "#33423e", columns=4))
    belt = box(w + 0.5, 0.45, d + 0.5).paint("#dccdac").detail(0.4).move(y=ground - 0.2)
    top = ground + n * h
    crown = tube_walls(w, 1.1, d).paint(brick).move(y=top) + box(w + 1.3, 0.55, d + 1.3).paint("#dccdac").detail(0.4).move(y=top + 1.0)  # fmt: skip
    tank = lathe([(1.5, 0), (1.5, 2.2), (0.05, 3.1)], 10).paint(boards("#8a5a36", 0.4, "x")).paint("#5c6a70", lambda c, n_: n_[1] > 0.3)  # fmt: skip
    leg = box(0.2, 1.0, 0.2).without("bottom").without("top").paint(IRON)
    tank = tank.move(y=0.9) + (leg.move(0.9, 0, 0.9) + leg.move(0.9, 0, -0.9)).both()
    room = box(3.6, 2.2, 3).without("bottom").paint(brick)
    cloth = awning(3.4, 1.5, 0.7, "#2f5d53").move(-6, 3.5, d / 2) + awning(3.4, 1.5, 0.7, "#c9402f").move(
        2, 3.5, d / 2
    )
    out = body + base + belt + crown + tank.move(3.6, top + 1.5, -2) + room.move(-3.6, top + 1.5, -2) + cloth
    return out.scale(1, 24 / out.size[1][1], 1)


@model("d_midden", height=40, triangles=900, dirt=0.25)
def middle_office():
    """Pale stone of the thirties: piers run up past a stepped crown."""
    w, d, ground, h = 16.0, 15.0, 5.4, 3.55
    stone = patchy("#e2d2ac", "#cdb98c", 3, 0.6)
    low = lattice(w, d, h, 7, 1.2, (6, 6), 0.5, 0.85, "#8f7f62", stone, ground)
    top = ground + 7 * h
    high = lattice(w - 3.6, d - 3.6, h, 2, 1.2, (4, 4), 0.5, 0.85, "#8f7f62", stone, top + 0.4)
    base = tube_walls(w + 0.3, ground, d + 0.3).paint(shops(w, ground, "#b8a679", columns=5, board="#3a3f46"))
    step1 = box(w + 0.1, 1.3, d + 0.1).paint(stone).move(y=top - 0.5).detail(0.4)
    up = top + 0.4 + 2 * h
    step2 = box(w - 3.2, 1.0, d - 3.2).paint(stone).move(y=up).detail(0.4) + box(w - 7, 1.9, d - 7).without("bottom").paint(stone).move(y=up + 1.0).detail(0.5)  # fmt: skip
    gold = extrude([(-1.1, 0), (1.1, 0), (1.1, 1.6), (0.5, 2.4), (-0.5, 2.4), (-1.1, 1.6)], 0.3).without("bottom").paint("#c79a3a")  # fmt: skip
    gold = gold.move(0, top + 0.2, d / 2 - 0.1).around(4)
    out = low + high + base + step1 + step2 + gold
    return out.scale(1, 40 / out.size[1][1], 1)


@model("d_groot", height=62, triangles=900, dirt=0.1)
def large_office():
    """A pale frame around blue glass, garden floor half-way, screens on the roof."""
    w, d, ground, h = 16.0, 15.0, 6.0, 3.7
    white = "#e9e7e0"
    low = lattice(w, d, h, 7, 0.85, (4, 4), 0.5, 0.5, "#8fa3ac", white, ground)
    mid = ground + 7 * h
    high = lattice(w, d, h, 6, 0.85, (4, 4), 0.5, 0.5, "#8fa3ac", white, mid + 3.2)
    garden = glassy(tube_walls(w - 2, 3.2, d - 2)).move(y=mid) + box(w + 0.2, 0.5, d + 0.2).paint(white).move(y=mid - 0.2).detail(0.3)  # fmt: skip
    corner = box(0.8, 3.4, 0.8).without("bottom").without("top").paint(white).detail(0.5)
    garden += (corner.move(w / 2 - 0.4, mid, d / 2 - 0.4) + corner.move(w / 2 - 0.4, mid, 0.4 - d / 2)).both()
    green = (
        box(w - 0.6, 0.9, d - 0.6)
        .without("bottom")
        .paint(patchy(LEAF_DARK, LEAF, 0.9, 1))
        .move(y=mid + 0.3)
        .detail(0.4)
    )
    top = mid + 3.2 + 6 * h
    slats = lambda p, n_: mix(white, "#7d878c", np.abs((along(p, n_)[0] / 0.8) % 1 - 0.5) < 0.2)
    crown = box(w + 0.2, 0.5, d + 0.2).paint(white).move(y=top).detail(0.3) + box(w - 2, 3.4, d - 2).without("bottom").paint(slats).paint("#8f9498", "top").move(y=top + 0.5).detail(0.5)  # fmt: skip
    lobby = glassy(tube_walls(w - 2.4, ground, d - 2.4)) + box(w + 0.2, 0.6, d + 0.2).paint(white).move(
        y=ground - 0.5
    ).detail(0.3)
    post = box(0.7, ground, 0.7).without("bottom").without("top").paint(white).detail(0.5)
    posts = sum((post.move(x, 0, d / 2 - 0.4) for x in (-7.6, -2.5, 2.5, 7.6)), Shape())
    canopy = box(5, 0.25, 2.6).paint("#d98a3a").move(0, 3.6, d / 2 + 0.4)
    out = low + high + garden + green + crown + lobby + posts + posts.turn(180) + canopy
    return out.scale(1, 62 / out.size[1][1], 1)


# Amsterdam: canal houses


def canal(w, d, eaves, outline, brick, trim, door, floors, columns=3, roof="#9a4b38", rise=None, hoist=True):
    """
    A house behind its gable. `outline`: the gable's right half from the eaves up, as (x, y). `floors`:
    (foot, height) of each row of windows; the lowest has the door at its right.
    """
    half = [(w / 2, 0), (w / 2, eaves)] + list(outline)
    shape = half + [(-x, y) for x, y in half[::-1] if x > 0.001]
    pitch = (w - 0.5) / columns
    wide = min(1.15, pitch - 0.5)
    spots = [((i - (columns - 1) / 2) * pitch, y, wide, b) for k, (y, b) in enumerate(floors) for i in range(columns)
             if k or i < columns - 1]  # fmt: skip
    peak = max(y for _, y in outline)
    loft = (0, eaves + 0.45, 0.95, min(1.5, (peak - eaves) * 0.45))
    spots.append(loft)
    stone = courses(brick, 0.28, 0.88)

    def wall(p, n):
        x, y = p[:, 0], p[:, 1]
        out = stone(p, n)
        out[(y < 1.0)] = courses("#8f8a80", 0.5)(p, n)[y < 1.0]
        for f, b in floors[1:]:
            out[np.abs(y - f + 0.42) < 0.09] = rgb(trim)
        dx = x - (columns - 1) / 2 * pitch
        y0 = floors[0][0] - 0.65
        out[(np.abs(dx) < 0.72) & (y > y0) & (y < y0 + 3.3)] = rgb(trim)
        out[(np.abs(dx) < 0.52) & (y > y0) & (y < y0 + 2.3)] = rgb(door)
        out[(np.abs(dx) < 0.4) & (y > y0 + 2.45) & (y < y0 + 3.1)] = rgb("#8fb0c0")
        return out

    glass, paint = facade(w, 0, spots, wall, WHITE, 0.11, (2, 2), 0.06)
    front = extrude(shape, 0.45).paint(trim).paint(paint, "front").move(0, 0, d / 2 - 0.225)
    front = front.without("bottom").detail(0.4, "back")
    back_spots = [(x, y, a, b) for x, y, a, b in spots[columns - 1 : -1] if abs(x) > 0.1 or columns == 2]
    glass_back, paint_back = facade(w, 0, back_spots, stone, WHITE, 0.11, (1, 1))
    rise = rise or (peak - eaves) * 0.82
    body = gable_walls(d - 0.4, eaves, w - 0.06, rise, WHITE).turn(-90).paint(stone).without("front")
    body = body.detail(0.3).paint(paint_back, "back")
    top = gable_roof(d - 0.5, w, rise, 0.04, 0.16, courses(roof, 0.4), "#5a4636").turn(-90).move(y=eaves)
    out = (
        front
        + glass.move(z=d / 2)
        + (body + top).move(z=-0.2)
        + glass_back.mirror("x").turn(180).move(z=-d / 2)
    )
    step_up = floors[0][0] - 0.65
    tread = lambda p, n: mix("#b9b4a8", "#77736a", np.abs((p[:, 2] / 0.32) % 1 - 0.5) > 0.36)
    stairs = (
        extrude([(0, 0), (1.3, 0), (0, step_up)], 1.5)
        .turn(-90)
        .without("bottom")
        .without("back")
        .paint(tread)
    )
    out += stairs.move((columns - 1) / 2 * pitch, 0, d / 2)
    if hoist:
        y = loft[1] + loft[3] + 0.35
        out += box(0.16, 0.2, 1.1).paint(trim).move(0, y, d / 2 + 0.5)
        out += box(0.05, 0.7, 0.05).paint(IRON).move(0, y - 0.7, d / 2 + 0.9)
    out += chimney(w * 0.2, eaves + rise * 0.45, -d * 0.28, rise * 0.75, brick, 0.7)
    return out


def shown(shape, times, height):
    """Stored small; `height` as shown."""
    lo, hi = shape.size
    return shape.scale(1, height / (hi[1] - lo[1]), 1).scale(1 / times)


@model("a_big", height=17 / CANAL, triangles=900, dirt=0.35)
def mansion():
    """A double house, five windows wide, under a straight cornice with a crest."""
    w, d, eaves = 12.0, 10.0, 13.0
    floors = [(1.9, 2.3), (5.3, 2.4), (8.6, 2.1), (11.4, 1.15)]
    spots = [((i - 2) * 2.25, y, 1.15, b) for k, (y, b) in enumerate(floors) for i in range(5) if k or i != 2]
    trim = "#efe7d3"

    def wall(p, n):
        x, y = p[:, 0], p[:, 1]
        out = courses("#846455", 0.28, 0.9)(p, n)
        out[y < 1.1] = rgb("#9a958b")
        out[(np.abs(np.abs(x) - 5.75) < 0.25) | (np.abs(np.abs(x) - 1.12) < 0.14)] = rgb(trim)
        out[np.abs(y - 4.72) < 0.14] = rgb(trim)
        out[(np.abs(x) < 0.85) & (y > 1.1) & (y < 4.6)] = rgb(trim)
        out[(np.abs(x) < 0.62) & (y > 1.1) & (y < 3.6)] = rgb("#234a3a")
        out[(np.abs(x) < 0.5) & (y > 3.75) & (y < 4.4)] = rgb("#8fb0c0")
        return out

    glass, paint = facade(w, 0, spots, wall, WHITE, 0.12, (2, 2), 0.06)
    sides = tube_walls(w, eaves, d).paint(courses("#846455", 0.28, 0.9)).paint(paint, "front").detail(0.35, "left").detail(0.35, "right")  # fmt: skip
    glass_back, paint_back = facade(w, 0, spots, courses("#846455", 0.28, 0.9), WHITE, 0.12, (1, 1))
    sides = sides.paint(paint_back, "back")
    cornice = box(w + 0.7, 0.6, d + 0.7).paint(trim).detail(0.5).move(y=eaves - 0.1)
    roof = mansard_top(w + 0.1, d + 0.1, eaves + 0.5, 2.5, courses("#4f5a66", 0.36))
    crest = (
        extrude([(-1.9, 0), (1.9, 0), (1.7, 0.5), (0, 1.45), (-1.7, 0.5)], 0.4).without("bottom").paint(trim)
    )
    badge = lambda p, n: mix(trim, "#c79a3a", np.hypot(p[:, 0], p[:, 1] - 0.55) < 0.38)
    crest = crest.paint(badge, "front").move(0, eaves + 0.5, d / 2 + 0.1)
    stairs = extrude([(0, 0), (1.7, 0), (0, 1.1)], 1.4).without("bottom").paint("#a9a498")
    stairs = (stairs.move(0.9, 0, d / 2 + 0.7)).both() + box(1.8, 1.1, 1.4).without("bottom").without("back").paint("#a9a498").move(0, 0, d / 2 + 0.7)  # fmt: skip
    pots = chimney(4.4, eaves + 1.8, -1, 2.2, "#846455", 0.9) + chimney(
        -4.4, eaves + 1.8, -1, 2.2, "#846455", 0.9
    )
    out = (
        sides
        + glass.move(z=d / 2)
        + glass_back.turn(180).move(z=-d / 2)
        + cornice
        + roof
        + crest
        + stairs
        + pots
    )
    return shown(out, CANAL, 17)


def mansard_top(w, d, y, rise, paint, inset=2.2):
    rings = [[(a * s, h, b * t) for s, t in ((1, -1), (-1, -1), (-1, 1), (1, 1))]
             for a, b, h in ((w / 2, d / 2, y), (w / 2 - inset, d / 2 - inset, y + rise))]  # fmt: skip
    return skin(rings).without("bottom").paint(paint).paint("#6a7076", "top").detail(0.3, "top")


@model("a_th_a", height=14.5 / CANAL, triangles=900, dirt=0.35)
def stepped_gable():
    w, e = 6.4, 10.2
    steps = []
    for k in range(4):
        x = w / 2 - 0.72 * k
        steps += [(x, e + 0.95 * k), (x, e + 0.95 * (k + 1)), (x - 0.72, e + 0.95 * (k + 1))]
    steps = steps[1:] + [(0.32, e + 3.8), (0.32, e + 4.6)]
    out = canal(
        w, 10, e, steps, "#9a4f3c", "#efe2c4", "#234a3a", [(1.7, 2.0), (4.7, 2.0), (7.6, 1.7)], rise=3.4
    )
    return shown(out, CANAL, 14.5)


@model("a_th_b", height=16 / CANAL, triangles=900, dirt=0.35)
def neck_gable():
    w, e = 6.0, 11.4
    neck = [(w / 2, e + 0.3), (w / 2 - 0.25, e + 0.5), (w / 2 - 0.5, e + 1.3), (1.35, e + 1.9), (1.25, e + 3.5), (1.6, e + 3.6), (1.55, e + 3.85), (0, e + 4.7)]  # fmt: skip
    out = canal(w, 10, e, neck, "#4f4844", "#f4f0e4", "#7a2f2a", [(1.7, 2.2), (4.9, 2.2), (8.1, 2.0)], roof="#a4523c", rise=3.1)  # fmt: skip
    return shown(out, CANAL, 16)


@model("a_th_c", height=13 / CANAL, triangles=900, dirt=0.35)
def bell_gable():
    w, e = 7.2, 8.9
    t = np.linspace(0, 1, 6)
    bell = [(w / 2, e + 0.25)] + [(0.95 + (w / 2 - 1.2) * (1 - a) ** 2.2, e + 0.45 + 2.5 * a) for a in t] + [(0.75, e + 3.3), (0, e + 3.7)]  # fmt: skip
    out = canal(w, 10, e, bell, "#c9a67a", "#f7f2e4", "#2f4f7a", [(1.7, 1.9), (4.5, 1.9), (7.0, 1.4)], roof="#8f4636", rise=2.9)  # fmt: skip
    return shown(out, CANAL, 13)


# Rio: houses that grew floor by floor


def home(w, d, h, y, colour, spots, side_spots=(), frame=WHITE, split=(2, 1), stains=0.5, seed=1):
    """One floor, its windows in all walls; bare concrete for a slab."""
    base = patchy(colour, mix(colour, "#6b5a48", 0.4), 1.6, stains, seed)
    front, _ = facade(w, h, spots, base, frame, 0.1, split)
    back, _ = facade(w, h, [(-x, a, b, c) for x, a, b, c in spots[-2:]], base, frame, 0.1, (1, 1))
    side, _ = facade(d, h, side_spots, base, frame, 0.1, (1, 1))
    out = front.move(z=d / 2) + back.turn(180).move(z=-d / 2)
    out += side.turn(90).move(x=w / 2) + side.turn(-90).move(x=-w / 2)
    slab = box(w + 0.35, 0.22, d + 0.35).paint("#b9b2a6").detail(0.3).move(y=h - 0.1)
    return (out + slab).move(y=y)


def tank(colour="#2f7fb8"):
    """The blue water tank on every roof."""
    return (
        lathe([(0.62, 0), (0.8, 1.0), (0.85, 1.1), (0.3, 1.4)], 8).without("bottom").paint(colour).crease(50)
    )


def rods(w, d, y):
    """Steel that waits for the next floor."""
    rod = box(0.09, 1.0, 0.09).without("bottom").without("top").paint("#8a5a40")
    return (rod.move(w / 2 - 0.3, y, d / 2 - 0.3) + rod.move(w / 2 - 0.3, y, -d / 2 + 0.3)).both()


def railing(w, d, colour):
    paint = lambda p, n: mix(
        colour, "#4a4a48", (np.abs((along(p, n)[0] / 0.36) % 1 - 0.5) > 0.24) & (p[:, 1] < 0.85)
    )
    return box(w, 0.95, d).paint(paint).paint("#b9b2a6", "top").detail(0.3, "top")


@model("r_a", height=7 / HILL, triangles=900, dirt=0.45)
def low_house():
    """Yellow, one floor and a roof terrace with washing."""
    w, d = 10.0, 9.5
    one = home(w, d, 3.2, 0, "#f2b83a", [(-3.2, 1.0, 1.4, 1.2), (3.2, 1.0, 1.4, 1.2), (0.9, 0.15, 1.0, 2.1)], [(-2, 1.1, 1.1, 1.1), (2, 1.1, 1.1, 1.1)])  # fmt: skip
    two = home(
        5.0,
        6.0,
        2.6,
        3.3,
        "#3fa3a0",
        [(-1.1, 0.9, 1.2, 1.1), (1.2, 0.15, 0.9, 2.0)],
        [(0, 1.0, 1.0, 1.0)],
        seed=4,
    ).move(-2.4, 0, -1.5)
    rail = railing(4.9, 7.6, "#f4f4f0").move(2.5, 3.35, 0.9)
    cloths = ("#e0503a", "#f4f4f0", "#3f8fc4", "#f2c83a")
    wash = sum(
        (box(0.75, 0.95, 0.04).paint(c).move(0.7 + 0.95 * k, 4.9, -2.2) for k, c in enumerate(cloths)),
        Shape(),
    )
    line = box(4.6, 0.04, 0.04).paint(WHITE).move(2.4, 5.85, -2.2) + box(0.1, 2.6, 0.1).paint("#7a5533").move(
        4.7, 3.3, -2.2
    )
    cover = awning(4.2, 1.7, 0.5, "#3f8f6a").move(-2.9, 2.75, d / 2)
    out = one + two + rail + wash + line + cover + tank().move(-2.4, 5.95, -2.2)
    return shown(out, HILL, 7)


@model("r_b", height=10 / HILL, triangles=900, dirt=0.5)
def brick_house():
    """Three floors: painted pink below, bare hollow brick above, steel on top."""
    w, d = 9.2, 9.0
    brick = lambda p, n: mix(courses("#c0673f", 0.24, 0.85)(p, n), "#a9a096", (np.abs(np.abs(along(p, n)[0]) - 4.4) < 0.22) * 1.0)  # fmt: skip
    row = [(-2.7, 1.0, 1.3, 1.2), (0.2, 0.15, 0.95, 2.1), (2.8, 1.0, 1.3, 1.2)]
    sides = [(-1.8, 1.1, 1.0, 1.0), (1.9, 1.1, 1.0, 1.0)]
    one = home(w, d, 3.0, 0, "#ee7f95", row, sides)
    two = home(w, d, 2.9, 3.0, "#ee7f95", row, sides, seed=3)
    front, _ = facade(w, 2.9, row, brick, "#d9d2c4", 0.08, (2, 1))
    side, _ = facade(d, 2.9, sides, brick, "#d9d2c4", 0.08, (1, 1))
    three = (
        front.move(z=d / 2)
        + front.turn(180).move(z=-d / 2)
        + side.turn(90).move(w / 2)
        + side.turn(-90).move(-w / 2)
    )
    three = three.move(y=5.9) + box(w + 0.3, 0.22, d + 0.3).paint("#b9b2a6").detail(0.3).move(y=8.75)
    rail = railing(w - 0.6, 1.3, "#f4f4f0").move(0, 3.0, d / 2 + 0.65)
    stair = (
        extrude([(0, 0), (4.4, 0), (0, 3.0)], 0.95)
        .without("bottom")
        .paint("#b9b2a6")
        .turn(90)
        .move(w / 2 + 0.5, 0, 0.5)
    )
    out = one + two + three + rail + stair + rods(w, d, 8.9) + tank().move(2, 8.95, -1.5)
    return shown(out, HILL, 10)


@model("r_c", height=12 / HILL, triangles=900, dirt=0.4)
def blue_house():
    """Blue, green and white floors, each set a little apart, balconies between."""
    row = [(-2.9, 1.0, 1.5, 1.25), (0, 0.12, 1.1, 2.15), (2.9, 1.0, 1.5, 1.25)]
    sides = [(-2, 1.1, 1.1, 1.1), (2, 1.1, 1.1, 1.1)]
    colours = ("#3f86c4", "#f4efe2", "#5fae6a", "#e8643c")
    out = Shape()
    for k, (c, x, z, w, d) in enumerate(zip(colours, (0, 0.25, -0.3, 0.6), (0, -0.2, 0.1, -1.1), (10.6, 10, 9.6, 6.4), (10, 9.6, 9.6, 7))):  # fmt: skip
        spots = row if w > 8 else [(-1.6, 1.0, 1.4, 1.2), (1.2, 0.12, 1.0, 2.1)]
        out += home(w, d, 2.85, 2.85 * k, c, spots, sides if w > 8 else sides[:1], seed=k).move(x, 0, z)
    for k, x in ((1, -2.4), (2, 2.2)):
        out += railing(4.6, 1.2, ("#f2b83a", "#f4f4f0")[k - 1]).move(x, 2.85 * k, 5.5)
    out += awning(5.4, 1.6, 0.5, "#e8643c").move(-2, 2.5, 5.0) + tank().move(-3.2, 8.7, 2.4)
    dish = lathe([(0.05, 0), (0.5, 0.18)], 8).turn(60, "x").move(-3.6, 9.4, -3)
    return shown(out + dish.paint("#e4e7e8"), HILL, 12)


@model("r_d", height=14 / HILL, triangles=900, dirt=0.35)
def corner_shop():
    """Tall and orange over a shop, a tin roof on posts at the top."""
    w, d = 9.4, 11.0
    row = [(-2.9, 0.9, 1.3, 1.35), (0, 0.9, 1.3, 1.35), (2.9, 0.9, 1.3, 1.35)]
    sides = [(-3, 1.0, 1.1, 1.2), (0, 1.0, 1.1, 1.2), (3, 1.0, 1.1, 1.2)]
    base = tube_walls(w, 3.4, d).paint(shops(w, 3.4, "#2f7f6a", columns=3, board="#f2c83a"))
    floor = home(w, d, 2.9, 0, "#f0873a", row, sides, frame="#fff6e4")
    floors = stack(floor, 3, 2.9).move(y=3.4)
    top = 3.4 + 8.7
    post = box(0.14, 2.0, 0.14).without("bottom").paint("#7a5533")
    posts = (post.move(w / 2 - 0.4, top, d / 2 - 0.4) + post.move(w / 2 - 0.4, top, -d / 2 + 0.4)).both()
    tin = lambda p, n: mix("#b9c0c4", "#8a6a54", 0.35 * step(0.5, 0.8, noise(p * 0.7, 3)) + 0.35 * (np.abs((p[:, 0] / 0.5) % 1 - 0.5) < 0.12))  # fmt: skip
    roof = extrude([(-d / 2 - 0.4, 1.9), (d / 2 + 0.5, 2.4), (d / 2 + 0.5, 2.5), (-d / 2 - 0.4, 2.0)], w + 0.8).turn(-90).paint(tin).move(y=top)  # fmt: skip
    rail = lid(w, d, top, "#b9b2a6", "#3f86c4", 0.95, 0.2)
    bal = railing(3.2, 1.1, "#fff6e4").move(0, 3.4, d / 2 + 0.55)
    out = (
        base
        + floors
        + posts
        + roof
        + rail
        + bal.row(3, y=2.9)
        + awning(8.6, 1.5, 0.6, "#c9402f").move(0, 2.5, d / 2)
        + tank().move(2, top, -3)
    )
    return shown(out, HILL, 14)


# Tokyo: narrow flats, front to +x


def flats(floors, h, ground, wall, panel, sign, word):
    w, d = 6.5, 9.2
    tiles = patchy(wall, mix(wall, "#8a8078", 0.3), 1.4, 0.6)
    spots = [(-1.45, 0.1, 2.1, 2.0), (1.45, 0.1, 2.1, 2.0)]
    front, _ = facade(w, h, spots, tiles, "#c3c8cc", 0.08, (2, 1))
    side, _ = facade(d, h, [(-2.6, 1.1, 0.8, 0.9), (2.4, 1.1, 0.8, 0.9)], tiles, "#c3c8cc", 0.07, (1, 1))
    piece = front.move(z=d / 2) + front.turn(180).move(z=-d / 2)
    piece += side.turn(90).move(w / 2) + side.turn(-90).move(-w / 2)

    def rail(p, n):
        u, v = along(p, n)
        out = colour_of(panel, p, n)[:, :3].copy()
        out[(v < 0.12) | (v > 1.12)] = rgb("#e4e1d8")
        return out

    deck = box(w - 0.1, 1.2, 0.95).without("back").paint(rail).paint("#b9b5ab", "top").detail(0.3, "top").detail(0.3, "bottom")  # fmt: skip
    cooler = lambda p, n: mix("#eceae4", "#8d959a", np.hypot(p[:, 0], p[:, 1] - 0.3) < 0.22)
    unit = (
        box(0.8, 0.6, 0.3)
        .without("bottom")
        .without("back")
        .paint(cooler)
        .move(w / 2 - 1.9, 1.15, d / 2 + 0.3)
        .detail(0.6)
    )
    decks = sum((deck.move(0, ground + k * h - 0.05, d / 2 + 0.47) for k in range(floors)), Shape())
    wall_fin = box(0.16, floors * h, 1.0).without("back").without("bottom").paint(wall).detail(0.25).move(w / 2 - 0.08, ground, d / 2 + 0.5).both()  # fmt: skip
    units = sum((unit.move((0, -2.2)[k % 2], ground + k * h) for k in range(0, floors, 2)), Shape())
    base = tube_walls(w, ground, d).paint(shops(w, ground, panel, columns=2, seed=len(word)))
    top = ground + floors * h

    def letters(p, n):
        """Upright letters below each other, on both faces of a sign that sticks out."""
        u, v = along(p, n)
        out = colour_of(sign, p, n)[:, :3].copy()
        for k, c in enumerate(word):
            out[
                written(c, u, v, (0, 0.75 + 0.95 * (len(word) - 1 - k)), 0.72) & (np.abs(n[:, 0]) > 0.5)
            ] = rgb("#ffffff")
        out[np.abs(n[:, 0]) < 0.5] *= 0.8
        return out

    board = (
        box(0.22, 0.55 + 0.95 * len(word), 0.95)
        .paint(raw(letters))
        .detail(2)
        .move(-w / 2 + 0.3, ground + 0.3, d / 2 + 1.4)
    )
    roof = lid(w, d, top, edge=wall, high=0.6, thick=0.2) + box(2.4, 1.5, 2.6).without("bottom").paint(wall).move(1.2, top, -2.2).detail(0.5)  # fmt: skip
    drum = cylinder(0.7, 1.3, 8).without("bottom").paint("#d9dcd8").move(-1.6, top, -2.6)
    out = stack(piece, floors, h).move(y=ground) + decks + wall_fin + units + base + board + roof + drum
    return out.turn(90)


@model("j_a", height=14, triangles=900, dirt=0.3)
def low_flats():
    out = flats(4, 2.8, 3.0, "#e9e3d6", "#6f97a8", "#d0342c", "RAMEN")
    return out.scale(1, 14 / out.size[1][1], 1)


@model("j_b", height=24, triangles=900, dirt=0.3)
def high_flats():
    out = flats(7, 2.85, 3.2, "#b58f78", "#efe9dc", "#2f6fc0", "HOTEL")
    return out.scale(1, 24 / out.size[1][1], 1)


# Dubai: glass towers


def clean(colour):
    """Bands too thin to carry baked shade."""
    return raw(lambda p, n: np.broadcast_to(rgb(colour), (len(p), 3)))


def ring(points, y, times=1.0, turn=0.0):
    p = np.array([(x * times, y, z * times) for x, z in points])
    p = p if normal_of(p)[1] > 0 else p[::-1]
    return p @ rotation(turn, "y")


def square(w, d, cut):
    x, z = w / 2, d / 2
    return [
        (x, z - cut),
        (x, -z + cut),
        (x - cut, -z),
        (-x + cut, -z),
        (-x, -z + cut),
        (-x, z - cut),
        (-x + cut, z),
        (x - cut, z),
    ]


def podium(w, d, h=9, colour="#e6dcc6"):
    """Shops and a lobby at the foot."""
    return tube_walls(w, h, d).paint(shops(w, h, colour, columns=5, board="#c79a3a")).detail(0.5) + box(w + 1, 1.0, d + 1).paint(colour).detail(0.2).move(y=h)  # fmt: skip


@model("s_a", height=130 / TOWER, triangles=900, dirt=0)
def twisted():
    """Turns a quarter on its way up; white lines follow the turn."""
    plan = square(25, 25, 6)
    levels = np.linspace(8, 124, 12)
    turn = lambda y: (y - 8) / 116 * 90
    glass = glassy(skin([ring(plan, y, 1, turn(y)) for y in levels], caps=False)).crease(30)
    out = glass
    for y0, y1 in zip(levels, levels[1:]):
        a, b = ring(plan, y0, 1.035, turn(y0)), ring(plan, y0 + 1.5, 1.035, turn(y0 + 1.5))
        out += skin([a, b]).paint(clean("#f4f2ec")).detail(0.15)
    top = [ring(plan, y, s, 90) for y, s in ((123, 1.04), (130, 1.04), (130, 0.9), (125, 0.9))]
    out += skin(top, caps=False).paint(clean("#f4f2ec")).detail(0.2) + polygons(top[3]).paint(
        "#9a9a96"
    ).detail(0.1)
    return shown(out + podium(28, 28, 7), TOWER, 130)


@model("s_b", height=165 / TOWER, triangles=900, dirt=0)
def sail():
    """A curved back, a straight front, white ribs: a sail in the wind."""
    h = 158.0
    t = np.linspace(0, 1, 10)
    bow = [(-11 + 22 * (1 - a**2.1), 8 + (h - 8) * a) for a in t]
    outline = [(-12, 8)] + bow + [(-12, h)]
    blade = extrude(outline, 24.0)
    glass = glassy(blade.without("bottom")).crease(25)
    rib = []
    for (x0, y0), (x1, y1) in zip(bow, bow[1:]):
        rib.append([(x0 - 1, y0), (x0 + 1.3, y0), (x1 + 1.3, y1), (x1 - 1, y1)])
    white = sum(
        (
            extrude(r, 1.6)
            .without("top")
            .without("bottom")
            .without("right")
            .paint(clean("#f6f4ee"))
            .detail(0.2)
            for r in rib
        ),
        Shape(),
    )
    ribs = white.move(z=12.2) + white.move(z=-12.2) + white
    spine = box(2.6, h + 6, 3.4).without("bottom").paint(clean("#f6f4ee")).detail(0.12).move(-12.4)
    band = sum(
        (
            box(0.6 + (x + 12), 1.1, 24.6)
            .without("top")
            .paint(clean("#dfe3e2"))
            .detail(0.1)
            .move((x - 12) / 2, y)
            for x, y in bow[1:-1]
        ),
        Shape(),
    )
    return shown(glass + ribs + spine + band + podium(30, 28, 8), TOWER, 165)


@model("s_c", height=230 / TOWER, triangles=900, dirt=0)
def needle():
    """Three wings around a core, each ending at a height of its own, and a mast."""
    wing_plan = [(0, -5), (10, -4.2), (13.5, -2), (13.5, 2), (10, 4.2), (0, 5)]

    def wing(levels):
        out = Shape()
        low = 8.0
        for reach, top in levels:
            plan = [(x * reach, z * (0.6 + 0.4 * reach)) for x, z in wing_plan]
            out += glassy(
                skin([ring(plan, low), ring(plan, top)]).without("bottom").without(lambda c, n: n[0] < -0.9)
            )
            lip = [(x * 1.05, z * 1.1) for x, z in plan]
            out += skin([ring(lip, top - 1.6), ring(lip, top + 0.6)]).paint(clean("#eef0ee")).detail(0.12)
            low = top
        return out

    out = wing([(1.15, 70), (0.9, 112), (0.62, 150)]) + wing([(1.15, 54), (0.9, 96), (0.62, 136)]).turn(120) + wing([(1.15, 84), (0.9, 126), (0.62, 164)]).turn(240)  # fmt: skip
    core = glassy(lathe([(5.6, 8), (5.4, 178), (3.4, 179), (3.2, 200)], 9, caps=False))
    cap = lathe([(5.9, 176), (5.9, 179), (3.2, 180.5)], 9).paint(clean("#eef0ee")).detail(0.15) + lathe([(3.5, 198), (3.5, 201), (0.9, 204), (0.25, 230)], 9).paint(clean("#eef0ee")).detail(0.15)  # fmt: skip
    fin = box(0.8, 168, 0.8).without("bottom").paint(clean("#f4f5f2")).detail(0.06)
    fins = fin.move(5.2, 8, 3.2).around(3) + fin.move(5.2, 8, -3.2).around(3)
    foot = prism([(15 * np.cos(a), 15 * np.sin(a)) for a in np.arange(9) * 2 * np.pi / 9], 8).paint(shops(30, 8, "#e6dcc6", columns=6, board="#c79a3a")).paint("#d9d0ba", "top").detail(0.4)  # fmt: skip
    return shown(out + core + cap + fins + foot, TOWER, 230)


@model("s_d", height=185 / TOWER, triangles=900, dirt=0)
def gate():
    """Two golden blades with slanted heads, joined by bridges."""
    gold = "#d9b36a"

    def blade(high, low):
        outline = [(-15, 8), (-3.2, 8), (-3.2, high), (-15, low)]
        out = glassy(extrude(outline, 20).without("bottom"))
        # Strips down the narrow side: a whole wall of gold is dull to look at.
        strip = extrude([(-15.6, 8), (-14.4, 8), (-14.4, low + 0.8), (-15.6, low - 0.2)], 1.5).without("bottom").paint(clean(gold)).detail(0.08)  # fmt: skip
        edge = sum((strip.move(z=z) for z in (-9.75, -3.25, 3.25, 9.75)), Shape())
        lid_ = (
            extrude([(-15.6, low - 0.4), (-2.8, high - 0.3), (-2.8, high + 1.4), (-15.6, low + 1.3)], 21)
            .paint(clean(gold))
            .detail(0.1)
        )
        fin = box(0.7, 1, 0.9).without("bottom").paint(clean(gold)).detail(0.06)
        for k in range(4):
            x = -12.2 + 2.9 * k
            top = low + (x + 15) / 11.8 * (high - low)
            f = fin.scale(1, top - 8, 1).move(x, 8, 10.3)
            out += f + f.move(z=-20.6)
        belt = box(12.4, 1.0, 20.7).without("top").paint(clean("#e9e0cc")).detail(0.06)
        out += sum((belt.move(-9.1, y) for y in np.arange(22, low - 6, 14)), Shape())
        return out + edge + lid_

    bridge = glassy(box(7, 7, 9)) + (box(7, 1.0, 10).paint(clean(gold)).detail(0.1).move(y=-0.6)) + box(7, 1.0, 10).paint(clean(gold)).detail(0.1).move(y=6.8)  # fmt: skip
    out = blade(183, 160) + blade(166, 143).mirror() + bridge.move(y=58) + bridge.move(y=112)
    return shown(out + podium(33, 24, 8), TOWER, 185)


@model("s_e", height=205 / TOWER, triangles=900, dirt=0, open_ok=True)
def drum():
    """Round, with a white net over its glass and a ring on top."""
    n, r = 12, 13.2
    levels = np.linspace(8, 188, 9)
    bulge = lambda y: r * (0.9 + 0.16 * np.sin((y - 8) / 180 * np.pi) - 0.1 * (y - 8) / 180)
    glass = glassy(lathe([(bulge(y), y) for y in levels], n, caps=False)).crease(50)
    bars = []
    for k, (y0, y1) in enumerate(zip(levels, levels[1:])):
        for i in range(n):
            for way in (1, -1):
                a0 = 2 * np.pi * (i + 0.5 + 0.5 * (k % 2)) / n
                a1 = a0 + way * np.pi / n
                wide = 0.055
                p = [(a0 - wide, y0), (a0 + wide, y0), (a1 + wide, y1), (a1 - wide, y1)]
                # The glass has flat sides: it is nearer between its corners.
                flat = [1, 1, np.cos(np.pi / n), np.cos(np.pi / n)]
                far = [
                    bulge(y) * (f if k % 2 == 0 else flat[3 - j]) + 0.5
                    for j, ((_, y), f) in enumerate(zip(p, flat))
                ]
                bars.append([(f * np.sin(a), y, f * np.cos(a)) for f, (a, y) in zip(far, p)])
    net = polygons(*bars).paint(clean("#f6f5f0")).detail(0.05)
    crown = (
        lathe([(bulge(188) + 0.9, 186), (bulge(188) + 0.9, 190), (9.0, 191)], n)
        .paint(clean("#f6f5f0"))
        .detail(0.12)
    )
    halo = skin([oval(a, a, n, y) for a, y in ((11, 196), (12.4, 198), (12.4, 201), (11, 203), (10, 199.5), (11, 196))], caps=False).paint(clean("#f6f5f0")).detail(0.1)  # fmt: skip
    leg = box(0.9, 8, 0.9).without("bottom").paint(clean("#f6f5f0")).detail(0.1).move(10.6, 190, 0).around(4)
    mast = tube([(0, 190, 0), (0, 205, 0)], (0.8, 0.2), 5).paint(clean("#f6f5f0")).detail(0.2)
    foot = lathe([(15, 0), (15, 8), (14, 9)], 12).without("bottom").paint(shops(30, 8, "#e6dcc6", columns=6, board="#c79a3a")).paint("#e6dcc6", "top").detail(0.4)  # fmt: skip
    return shown(glass + net + crown + halo + leg + mast + foot, TOWER, 205)


build("town")
