"""What comes to a race weekend: food, music, camping, television, and what guards the bends."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from bodies import *
from lettering import chequers, written
from parts import *
from workshop import *

material("screen", banner=True)


# Food and shade


@model("p_sushitruck", height=3.3, triangles=800, dirt=0.2, detail=1.2)
def sushi_truck():
    """Its counter looks to the front (+z); a giant sushi lies on its roof."""
    red = "#c8322b"

    def paint(p, n):
        x, y = p[:, 0], p[:, 1]
        out = mix("#f3ead9", red, y < 1.12)
        out[np.abs(y - 1.14) < 0.03] = rgb("#2a2d33")
        front, side = n[:, 2] > 0.5, np.abs(n[:, 0]) > 0.4
        hatch = front & (np.abs(x + 0.45) < 1.4) & (np.abs(y - 1.72) < 0.48)
        out[hatch] = mix("#ffe2a8", "#b9783c", step(2.2, 1.3, y))[hatch]
        shelf = hatch & (np.abs(y - 1.78) < 0.03)
        out[shelf] = rgb("#5a3d26")
        jars = hatch & (np.abs(y - 1.9) < 0.09) & (np.abs((x / 0.3) % 1 - 0.5) < 0.3)
        out[jars] = mix("#3f8f4e", "#f4f4f0", np.floor(x / 0.3) % 2)[jars]
        wave = np.sqrt(np.maximum(0, 0.03 - ((x / 0.42) % 1 - 0.5) ** 2 * 0.12)) * 1.6
        out[front & (y < 0.72 + wave) & (y > 0.62 + wave)] = rgb("#f3ead9")
        glass = side & (x > 0) & (np.abs(y - 1.72) < 0.36) & (np.abs(p[:, 2]) < 0.85)
        glass |= front & (x > 1.62) & (x < 2.28) & (np.abs(y - 1.72) < 0.34)
        glass |= (n[:, 2] < -0.5) & (x > 1.62) & (x < 2.28) & (np.abs(y - 1.72) < 0.34)
        out[glass] = mix(GLASS, "#a9cadb", 0.1 + 0.6 * step(1.3, 2.1, y))[glass]
        out[side & (x > 0) & (np.abs(y - 0.82) < 0.08) & (np.abs(np.abs(p[:, 2]) - 0.75) < 0.15)] = rgb(
            "#fbfdff"
        )
        out[(n[:, 2] < -0.5) & written("SUSHI", -x, y, (0.5, 1.72), 0.62)] = rgb(red)
        return out

    outline = [
        (-2.45, 0.42),
        (2.5, 0.42),
        (2.58, 0.6),
        (2.56, 1.2),
        (2.32, 2.2),
        (2.1, 2.42),
        (-2.4, 2.42),
        (-2.5, 2.3),
    ]
    van = extrude(outline, 2.1, bevel=0.06).paint(paint).crease(40)
    van = van.detail(0.2, "bottom").detail(0.3, "top")
    counter = box(2.9, 0.07, 0.42, bevel=0.02).paint(WOOD).move(-0.45, 1.16, 1.2)

    def sign(p, n):
        u, v = along(p, n)
        out = colour_of(red, p, n)[:, :3].copy()
        out[written("SUSHI", u, v, (-0.45, 2.48), 0.28)] = rgb("#fff3dc")
        return out

    board = box(2.3, 0.4, 0.08).move(-0.45, 2.28, 1.1).paint(sign)
    awning = polygons(
        [(-1.95, 1.98, 1.95), (1.05, 1.98, 1.95), (1.05, 2.3, 1.04), (-1.95, 2.3, 1.04)],
        [(-1.95, 2.3, 1.04), (1.05, 2.3, 1.04), (1.05, 1.94, 1.95), (-1.95, 1.94, 1.95)],
        [(-1.95, 1.82, 1.96), (1.05, 1.82, 1.96), (1.05, 1.98, 1.95), (-1.95, 1.98, 1.95)],
        [(1.05, 1.82, 1.94), (-1.95, 1.82, 1.94), (-1.95, 1.98, 1.94), (1.05, 1.98, 1.94)],
    ).paint(stripes("#fbf6ec", red, 0.3))
    rice = skin(
        [
            hoop(w, 0, h, z, 10, 3)
            for w, h, z in ((0.28, 0.34, -0.62), (0.36, 0.44, -0.45), (0.36, 0.44, 0.45), (0.28, 0.34, 0.62))
        ]
    )
    rice = rice.crease(60).paint(patchy("#fffdf6", "#dcd6c6", 0.12, 0.8))

    def salmon(p, n):
        return mix("#ff8a4c", "#ffd9bd", np.abs(((p[:, 2] + np.abs(p[:, 0]) * 0.6) / 0.24) % 1 - 0.5) < 0.1)

    fish = skin(
        [
            hoop(w, y, y + 0.16, z, 8, 3)
            for w, y, z in ((0.3, 0.2, -0.85), (0.42, 0.36, -0.5), (0.42, 0.38, 0.45), (0.32, 0.2, 0.85))
        ]
    )
    band = skin([hoop(0.44, -0.02, 0.57, z, 10, 3.4) for z in (-0.13, 0.13)]).paint("#1d3327")
    sushi = (
        (rice + fish.crease(60).paint(salmon) + band)
        .scale(1.3)
        .turn(-14, "z")
        .turn(78)
        .move(-0.45, 2.5, 0.12)
    )
    wheels = on_axles((-1.5, 1.6), 0.36, 0.78).turn(90)
    out = van + counter + board + awning + sushi + wheels
    return out.scale(1, 3.3 / out.size[1][1], 1)


@model("p_marktkraam", height=3.1, triangles=800, dirt=0.3)
def stall():
    """Crates of fruit under a striped roof."""
    roof = extrude([(-1.25, 2.5), (1.45, 2.28), (1.45, 2.33), (0.05, 3.1), (-1.25, 2.55)], 3.5).turn(-90)

    def cloth(p, n):
        out = mix("#f7f3ea", "#2f8f57", np.floor(p[:, 0] / 0.35 + 0.5) % 2)
        return out * np.where(n[:, 1:2] < 0, 0.75, 1)

    drop = (
        [(-1.75, 2.3)] + [(-1.75 + 0.175 * k, 2.3 - (0.16, 0.28)[k % 2]) for k in range(21)] + [(1.75, 2.3)]
    )
    valance = extrude(drop, 0.03).move(z=1.44).paint(cloth)
    post = box(0.07, 2.5, 0.07).without("top").without("bottom").paint(WOOD_PALE)
    posts = (post.move(1.62, 0, 1.1) + post.move(1.62, 0, -1.1)).both()

    def goods(p, n):
        """Five kinds of fruit, heaped."""
        k = np.clip(np.floor((p[:, 0] + 1.6) / 0.64), 0, 4).astype(int)
        kinds = np.array([rgb(c) for c in ("#e2442f", "#f39a1e", "#8fc03a", "#f0cf3a", "#8a3f7a")])
        size = 0.1
        u, v = p[:, 0] / size, p[:, 2] / size + 0.5 * (np.floor(p[:, 0] / size) % 2)
        d = np.hypot(u % 1 - 0.5, v % 1 - 0.5)
        out = kinds[k] * (1.12 - 0.9 * d[:, None] ** 1.5)
        wood = (np.abs((p[:, 0] + 1.6) % 0.64 - 0.32) > 0.29) | (n[:, 2] > 0.7) | (np.abs(n[:, 0]) > 0.7)
        out[wood] = boards(WOOD_PALE, 0.1, "y")(p, n)[wood]
        return out

    table = (
        extrude([(-0.1, 0.75), (1.15, 0.62), (1.15, 0.86), (-0.1, 1.28)], 3.2)
        .turn(-90)
        .paint(goods)
        .detail(1.5)
    )
    skirt = (
        box(3.1, 0.7, 0.9)
        .without("top")
        .without("bottom")
        .paint(stripes("#2f8f57", "#27764a", 0.2))
        .move(0, 0, 0.5)
    )
    crate = box(0.62, 0.34, 0.45).without("bottom").paint(boards(WOOD_PALE, 0.1, "y")).paint("#e2442f", "top")
    boxes = crate.move(-1.2, 0, 1.5) + crate.move(0.95, 0, 1.5).paint("#f39a1e", "top")
    seller = sitting("#f4f4f0", "#c98f68", "#3a2618").move(0.3, 0.9, -0.55) + box(0.45, 0.95, 0.3).paint(
        DARK
    ).move(0.3, 0, -0.55)
    back = box(3.2, 0.9, 0.05).paint(boards(WOOD, 0.2)).move(0, 0, -1.1)
    return roof.paint(cloth) + valance + posts + table + skirt + boxes + seller + back


@model("p_parasol", height=2.7, triangles=800, dirt=0.15, detail=0.8)
def parasol():
    """Over a round table with stools."""

    def panels(p, n):
        k = np.floor((np.arctan2(p[:, 2], p[:, 0]) / (2 * np.pi)) * 8 + 4.001) % 2
        return mix(ORANGE, "#fbf6ec", k) * np.where(n[:, 1:2] < 0, 0.72, 1)

    top = [(1.55, 2.0), (1.5, 2.12), (0.95, 2.42), (0.4, 2.6), (0.05, 2.66)]
    cover = lathe(top, 16, caps=False).crease(28).paint(panels)
    under = lathe([(0.03, 2.5), (1.55, 2.0)], 16, caps=False)
    under = Shape(f.copy(p=f.p[::-1], ids=f.ids[::-1]) for f in under.faces)
    under = under.paint(panels)
    pole = tube([(0, 0, 0), (0, 2.7, 0)], 0.03, 6).paint(WHITE)
    table = lathe([(0.62, 0.72), (0.65, 0.74), (0.65, 0.78)], 14).paint(WOOD_PALE).paint(WHITE, "top")
    foot = lathe([(0.3, 0), (0.3, 0.08), (0.06, 0.14)], 10).without("bottom").paint(DARK)
    stool = (
        lathe([(0.03, 0), (0.04, 0.42), (0.2, 0.44), (0.2, 0.5)], 8)
        .paint(ORANGE)
        .paint(DARK, lambda c, n: c[1] < 0.4)
    )
    glasses = cylinder(0.04, 0.14, 6).paint("#f2a52c").move(0.3, 0.78, 0.1) + cylinder(0.04, 0.14, 6).paint(
        "#d2453a"
    ).move(-0.2, 0.78, 0.3)
    return cover + under + pole + table + foot + stool.move(0.95).around(4) + glasses


# Music


def truss(a, b, r=0.2):
    """A lattice beam: a square tube with its bars painted on."""
    a, b = np.array(a, float), np.array(b, float)
    long = np.linalg.norm(b - a)
    beam = box(2 * r, 2 * r, long).move(y=-r)

    def bars(p, n):
        u = np.where(np.abs(n[:, 0]) > 0.5, p[:, 1], p[:, 0]) / r
        s = (p[:, 2] / (2 * r)) % 2
        zig = np.abs(u - (1 - 2 * np.abs(s - 1)))
        return mix("#4a5058", "#dfe3e6", (np.abs(u) > 0.72) | (zig < 0.34))

    return beam.paint(bars).aim(b - a).move(*((a + b) / 2))


@model("p_podium2", height=11, triangles=800, dirt=0.15, detail=1.1)
def stage():
    """A deck under a vaulted roof on lattice towers, a lit screen behind it."""
    w, deep = 14.6, 8.0

    def floor_paint(p, n):
        u, v = along(p, n)
        out = colour_of("#22252b", p, n)[:, :3].copy()
        chequers(out, (n[:, 2] > 0.5) & (v > 1.0), u, v - 1.0, 0.25)
        out[(np.abs(n[:, 1]) < 0.5) & (v < 1.0) & (np.abs((u / 1.22) % 1 - 0.5) < 0.02)] = rgb("#3c4046")
        top = n[:, 1] > 0.5
        out[top] = boards("#6a5a4c", 0.5, "x")(p, n)[top]
        return out

    deck = box(w, 1.5, deep).without("bottom").paint(floor_paint).detail(0.5, "top").detail(0.4, "back")
    stairs = extrude([(0, 0), (1.5, 0), (0, 1.5)], 1.6).paint(stripes("#3c4046", "#8d959d", 0.3, "y"))
    stairs = stairs.turn(90).move(4.5, 0, -deep / 2)

    # The roof: a vault of dark cloth, white above.
    arch = np.linspace(-1, 1, 11)
    x, y = (w / 2 + 0.4) * arch, 8.6 + 2.4 * np.sqrt(np.maximum(0, 1 - (arch * 0.94) ** 2)) - 0.75
    top = np.column_stack([x, y + 0.75 - (y + 0.75).max() + 11])
    outline = np.concatenate([top, top[::-1] - (0, 0.22)])
    roof = extrude(outline, deep + 0.8).crease(40)

    def cover(p, n):
        out = colour_of("#f1f1ef", p, n)[:, :3].copy()
        out[n[:, 1] < 0] = rgb("#2b2f37")
        out[np.abs(n[:, 2]) > 0.7] = rgb(ORANGE)
        return out

    roof = roof.paint(cover).detail(0.35).detail(2, "front")
    low = float(top[0][1])
    tower = truss((w / 2 - 0.1, 0, deep / 2 - 0.2), (w / 2 - 0.1, low, deep / 2 - 0.2), 0.28)
    towers = (tower + tower.move(z=-deep + 0.6)).both()
    beam = truss((-w / 2, 8.2, 3.2), (w / 2, 8.2, 3.2), 0.22)
    back = box(w - 0.4, low - 1.4, 0.2).paint("#16181d").detail(0.2).move(0, 1.5, -3.7)
    film = card(10.4, 5.2).part("screen").move(0, 2.6, -3.55)

    def lamp(colour):
        drum = lathe([(0.24, 0), (0.3, 0.5)], 8).paint(BLACK)
        return drum.paint(
            raw(lambda p, n: mix(colour, "#ffffff", 0.5 * step(0.2, 0, np.hypot(p[:, 0], p[:, 2])))), "top"
        )

    row = sum(
        lamp(c).turn(130, "x").move(-5.6 + 1.6 * k, 8.1, 3.1)
        for k, c in enumerate(
            ("#ff4fa0", "#ffd23a", "#3ad0ff", "#ff7a1a", "#3ad0ff", "#ffd23a", "#ff4fa0", "#7a5cff")
        )
    )
    pile = speaker_box(1.2, 3.3, 1.0, 4).move(w / 2 - 1.0, 1.5, 3.0).both()
    hang = speaker_box(0.9, 3.2, 0.7, 5).turn(8, "x").move(w / 2 - 1.1, 5.2, 3.5).both()
    drum = cylinder(0.42, 0.5, 10).turn(90, "x").paint(RED).paint(WHITE, "front").move(0, 2.0, -1.6)
    toms = cylinder(0.22, 0.3, 8).paint(RED).paint(WHITE, "top").move(0.42, 2.3, -1.7).both()
    riser = box(3.2, 0.35, 2.2).without("bottom").paint(DARK).move(0, 1.5, -1.8)
    band = sum(
        (
            sitting(c, "#c98f68", "#2a1c14").scale(0.85, 1, 0.9).move(y=0.86)
            + box(0.36, 0.9, 0.24).without("bottom").paint(DARK)
        ).move(x, 1.5, z)
        for c, x, z in ((RED, 0, 2.3), ("#e9e5df", -2.8, 1.0), (TEAL, 2.9, 1.1))
    )
    return deck + stairs + roof + towers + beam + back + film + row + pile + hang + drum + toms + riser + band


def speaker_box(w, h, d, cones):
    """A black cabinet with its cones painted on the front."""

    def paint(p, n):
        out = colour_of("#1d1f24", p, n)[:, :3].copy()
        cell = h / cones
        v = (p[:, 1] / cell) % 1 - 0.5
        r = np.hypot(p[:, 0], v * cell) / (0.44 * min(cell, w))
        front = n[:, 2] > 0.5
        out[front & (r < 1)] = rgb("#50555d")
        out[front & (r < 0.86)] = mix("#16181c", "#353a41", step(0.2, 0.86, r))[front & (r < 0.86)]
        out[front & (r < 0.28)] = rgb("#8b929a")
        out[(np.abs(v) > 0.485) & (np.abs(n[:, 1]) < 0.5)] = rgb("#08090b")
        return out

    return box(w, h, d, bevel=0.03).paint(paint).detail(0.7, "back").detail(0.4, "bottom")


@model("p_speaker", height=2.6, triangles=800, dirt=0.1, detail=0.8)
def speaker():
    big = speaker_box(1.3, 1.3, 1.05, 1)
    two = speaker_box(0.64, 1.1, 0.85, 2).move(0.33, 1.3, 0.05)
    second = two.move(-0.66)
    horn = box(1.2, 0.16, 0.7, bevel=0.03).paint(ORANGE).move(0, 2.4, 0.05)
    grip = box(0.03, 0.08, 0.35).paint(GREY).move(0.66, 0.8, 0).both()
    return big + two + second + horn + grip


# Camping


def living_paint(base, band, rows, door, tail):
    """Walls of a camper or caravan: windows at (z, half width), a swoosh, a door."""

    def paint(p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        side, back = np.abs(n[:, 0]) > 0.6, n[:, 2] < -0.5
        out = colour_of(base, p, n)[:, :3].copy()
        wave = 1.0 + 0.2 * np.sin(z * 0.9 + 0.6)
        for k, c in enumerate(band):
            out[(side | back) & (np.abs(y - wave - 0.16 * k) < 0.055)] = rgb(c)
        out[(side | back) & (y < 0.62)] = rgb("#b9bfc4")
        left = n[:, 0] > 0.6
        if door is not None:
            frame = left & (np.abs(z - door) < 0.36) & (y > 0.62) & (y < 2.3)
            edge = frame & ((np.abs(z - door) > 0.335) | (y > 2.27))
            out[edge] = rgb("#8d959d")
        for z0, half, y0, high in rows:
            r = np.maximum(np.abs(z - z0) / half, np.abs(y - y0) / high)
            pane = side & (r < 1)
            out[pane] = mix(
                GLASS, "#a9cadb", 0.1 + 0.6 * step(y0 - high, y0 + high, y + 0.1 * np.sin(z * 3))
            )[pane]
            out[side & (r >= 1) & (r < 1.13)] = rgb("#42474e")
        pane = back & (x < 0.7) & (np.abs(y - 1.85) < 0.3)
        out[pane] = mix(GLASS, "#a9cadb", 0.1 + 0.6 * step(1.5, 2.2, y))[pane]
        lamp = back & (np.abs(x - 0.88) < 0.08) & (np.abs(y - tail) < 0.2)
        out[lamp] = rgb("#d8201c")
        return out

    return paint


@model("p_camper", height=3.4, triangles=800, dirt=0.2)
def camper():
    """With a bed over the driver's cab."""
    walls = living_paint(
        "#f2efe8",
        (ORANGE, "#8a5a36"),
        ((-1.9, 0.45, 1.9, 0.3), (0.15, 0.42, 1.9, 0.3), (1.75, 0.32, 2.7, 0.16)),
        -0.85,
        1.1,
    )
    outline = [
        (-3.2, 0.5),
        (1.0, 0.5),
        (1.0, 2.2),
        (2.1, 2.35),
        (2.2, 2.75),
        (1.9, 3.1),
        (1.2, 3.2),
        (-3.0, 3.2),
        (-3.2, 3.05),
    ]
    home = (
        extrude(outline, 2.25, bevel=0.06)
        .turn(-90)
        .paint(walls)
        .crease(40)
        .detail(0.2, "bottom")
        .detail(0.3, "top")
    )
    nose = [(0.9, 0.42), (3.05, 0.4), (3.15, 0.6), (3.1, 1.12), (2.5, 1.36), (1.75, 2.25), (0.9, 2.3)]

    def cab(p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        out = colour_of("#f2efe8", p, n)[:, :3].copy()
        ahead, side = n[:, 2] > 0.35, np.abs(n[:, 0]) > 0.6
        sky = mix(GLASS, "#a9cadb", 0.15 + 0.6 * step(1.3, 2.2, y))
        pane = (n[:, 2] > 0.3) & (y > 1.4) & (y < 2.2) & (x < 0.85)
        pane |= side & (y > 1.38) & (y < 2.1) & (z > 1.15) & (z < 2.35 - (y - 1.38) * 0.85)
        out[pane] = sky[pane]
        out[ahead & (np.abs(y - 0.92) < 0.1) & (np.abs(x - 0.74) < 0.16)] = rgb("#fbfdff")
        grille = ahead & (np.abs(y - 0.92) < 0.11) & (x < 0.5)
        out[grille] = mix(BLACK, "#6a7076", np.abs((y / 0.07) % 1 - 0.5) < 0.2)[grille]
        out[ahead & (y < 0.68)] = rgb(DARK)
        out[side & (np.abs(y - 1.05) < 0.04)] = rgb(ORANGE)
        return out

    front = (
        extrude(nose, 1.95, bevel=0.08)
        .turn(-90)
        .paint(cab)
        .crease(40)
        .detail(0.2, "bottom")
        .detail(0.2, "back")
    )
    vent = box(0.7, 0.14, 0.7, bevel=0.03).paint("#c9cdd0").move(0, 3.2, -0.6)
    dish = lathe([(0.05, 0), (0.32, 0.1)], 10).turn(60, "x").move(0.4, 3.28, -2.2).paint(WHITE)
    roll = tube([(1.2, 2.95, -2.9), (1.2, 2.95, 0.7)], 0.09, 6).paint(ORANGE)
    bikes = box(1.6, 0.05, 0.4).paint(DARK).move(0, 0.85, -3.4)
    wheels = on_axles((-2.0, 2.2), 0.36, 0.74)
    out = home + front + vent + dish + roll + bikes + wheels
    return out.scale(1, 3.4 / out.size[1][1], 1)


@model("p_caravan", height=3, triangles=800, dirt=0.2)
def caravan():
    """Rounded, on one axle, with an awning on its left side."""
    walls = living_paint(
        "#f4f2ec", (TEAL, "#9fd0da"), ((-1.45, 0.5, 1.75, 0.3), (1.35, 0.5, 1.75, 0.3)), -0.1, 1.0
    )

    def both(p, n):
        out = walls(p, n)
        pane = (n[:, 2] > 0.4) & (np.abs(p[:, 0]) < 0.8) & (np.abs(p[:, 1] - 1.8) < 0.32)
        out[pane] = mix(GLASS, "#a9cadb", 0.1 + 0.6 * step(1.4, 2.2, p[:, 1]))[pane]
        return out

    outline = [
        (-2.4, 0.5),
        (2.0, 0.5),
        (2.42, 0.85),
        (2.5, 1.4),
        (2.25, 2.3),
        (1.8, 2.7),
        (-2.0, 2.75),
        (-2.4, 2.45),
        (-2.5, 1.4),
    ]
    home = (
        extrude(outline, 2.2, bevel=0.08)
        .turn(-90)
        .paint(both)
        .crease(45)
        .detail(0.2, "bottom")
        .detail(0.4, "top")
    )
    bar = tube([(0.6, 0.5, 2.0), (0, 0.48, 3.4)], 0.045, 4).paint(DARK).both()
    jockey = tube([(0, 0, 3.1), (0, 0.75, 3.1)], 0.04, 5).paint(GREY)
    gas = box(0.9, 0.45, 0.5, bevel=0.06).paint("#dfe2e4").move(0, 0.5, 2.65)
    vent = box(0.8, 0.16, 0.8, bevel=0.04).paint("#c9cdd0").move(0, 2.72, 0)
    cloth = extrude([(1.1, 2.56), (1.1, 2.62), (2.95, 2.22), (2.95, 2.0), (2.9, 2.16)], 3.6).paint(
        stripes("#fbf6ec", TEAL, 0.36, "z")
    )
    poles = tube([(2.9, 0, 1.7), (2.9, 2.18, 1.7)], 0.025, 4).paint(ALU).both("z")
    chair = (
        box(0.5, 0.06, 0.5).move(y=0.42)
        + box(0.5, 0.55, 0.05).turn(-12, "x").move(0, 0.45, -0.24)
        + box(0.44, 0.42, 0.4)
    ).paint(TEAL)
    chairs = chair.turn(40).move(2.0, 0, 0.6) + chair.turn(130).move(2.0, 0, -0.7)
    wheels = on_axles((-0.2,), 0.34, 0.86)
    out = home + bar + jockey + gas + vent + cloth + poles + chairs + wheels
    return out.scale(1, 3.0 / out.size[1][1], 1)


@model("p_bus", height=3.4, triangles=800, dirt=0.2)
def coach():
    colour = "#e9ecee"
    outline = [
        (-5.9, 0.4),
        (5.75, 0.36),
        (5.95, 0.6),
        (6.0, 1.3),
        (5.8, 2.9),
        (5.4, 3.3),
        (-5.7, 3.3),
        (-5.95, 3.1),
    ]

    def paint(p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        side, ahead, back = np.abs(n[:, 0]) > 0.6, n[:, 2] > 0.35, n[:, 2] < -0.4
        out = colour_of(colour, p, n)[:, :3].copy()
        sweep = 0.75 + 1.0 * step(1.0, -6.5, z) ** 2
        out[side & (y < sweep)] = rgb("#7a2e8c")
        out[side & (np.abs(y - sweep - 0.08) < 0.05)] = rgb(ORANGE)
        out[back & (y < 1.7)] = rgb("#7a2e8c")
        sky = mix(GLASS, "#a9cadb", 0.08 + 0.6 * step(1.7, 2.9, y + 0.12 * np.sin(z * 1.3)))
        pane = side & (np.abs(y - 2.28) < 0.56) & (z > -5.6) & (z < 5.7 - (y - 1.7) * 0.12)
        out[pane] = sky[pane]
        out[pane & (np.abs((z / 1.6) % 1 - 0.5) < 0.02)] = rgb(BLACK)
        screen = ahead & (y > 1.25) & (y < 2.85) & (x < 1.15)
        out[screen] = sky[screen]
        out[ahead & (np.abs(y - 3.02) < 0.12) & (x < 0.8)] = rgb("#20242a")
        out[ahead & written("CIRCUIT", p[:, 0], y, (0, 3.02), 0.16)] = rgb("#ffc21a")
        out[ahead & (np.abs(y - 0.82) < 0.09) & (np.abs(x - 0.88) < 0.2)] = rgb("#fbfdff")
        out[ahead & (np.abs(y - 0.55) < 0.06) & (x < 0.26)] = rgb(WHITE)
        window = back & (np.abs(y - 2.3) < 0.45) & (x < 0.95)
        out[window] = sky[window]
        out[back & (np.abs(x - 1.02) < 0.09) & (np.abs(y - 1.2) < 0.3)] = rgb("#e2231c")
        out[back & (np.abs(y - 0.8) < 0.06) & (x < 0.26)] = rgb(YELLOW)
        doors = (
            (n[:, 0] < -0.6) & ((np.abs(z - 5.0) < 0.42) | (np.abs(z + 0.6) < 0.42)) & (y > 0.5) & (y < 2.8)
        )
        out[doors] = sky[doors] * 0.85
        luggage = (
            side
            & (y > 0.5)
            & (y < 1.35)
            & (np.abs(z + 0.5) < 2.7)
            & (np.abs(((z + 0.5) / 1.35) % 1 - 0.0) < 0.01)
        )
        out[luggage] *= 0.6
        return out

    body = (
        extrude(outline, 2.5, bevel=0.1)
        .turn(-90)
        .paint(paint)
        .crease(45)
        .detail(0.15, "bottom")
        .detail(0.25, "top")
    )
    mirror = (
        (
            tube([(0.95, 3.0, 5.75), (1.25, 3.0, 6.2), (1.25, 2.7, 6.25)], 0.035, 4)
            + box(0.12, 0.5, 0.2, bevel=0.03).move(1.25, 2.25, 6.25)
        )
        .paint(BLACK)
        .both()
    )
    cooler = box(1.7, 0.12, 2.4, bevel=0.04).paint("#d3d8db").move(0, 3.29, -1.5)
    wheels = on_axles((3.9, -3.0, -4.2), 0.48, 0.95, 0.3, ALU, 8)
    out = body + mirror + cooler + wheels
    return out.scale(1, 3.4 / out.size[1][1], 1)


# Television


@model("p_heli", height=3.8, triangles=1500, dirt=0.05, detail=1.2)
def helicopter():
    """The camera helicopter. Its rotor turns as a disc of the game's own."""

    def paint(p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        out = mix("#f2f3f3", ORANGE, y < 1.62 + 0.28 * step(1.5, -3.5, z))
        out[np.abs(y - 1.66 - 0.28 * step(1.5, -3.5, z)) < 0.045] = rgb("#26355c")
        sky = mix("#1d2b38", "#a9cadb", 0.1 + 0.7 * step(1.2, 2.6, y + 0.1 * np.sin(z * 3)))
        front = (z > 1.15) & (y > 1.25 + 0.2 * step(2.3, 1.2, z)) & (y < 2.5)
        bars = (x < 0.035) | (np.abs(z - 1.5) < 0.035) & (x > 0.5)
        out[front & ~bars] = sky[front & ~bars]
        side = (np.abs(n[:, 0]) > 0.5) & (np.abs(y - 2.02) < 0.3) & (np.abs(z - 0.35) < 0.5)
        out[side] = sky[side]
        return out

    rings = [(0.1, 1.25, 1.5, 2.72), (0.48, 0.92, 1.95, 2.4), (0.74, 0.74, 2.36, 1.8), (0.85, 0.66, 2.62, 1.0), (0.86, 0.66, 2.7, 0.0),
             (0.74, 0.82, 2.7, -0.9), (0.42, 1.35, 2.6, -1.7), (0.2, 1.85, 2.35, -2.5), (0.11, 2.08, 2.32, -5.9)]  # fmt: skip
    hull = skin([hoop(w, a, b, z, 12, 2.3) for w, a, b, z in rings][::-1]).crease(70).paint(paint)
    cowl = skin(
        [
            hoop(w, a, b, z, 8, 2.6)
            for w, a, b, z in (
                (0.2, 2.4, 2.75, -1.9),
                (0.42, 2.4, 3.05, -0.9),
                (0.44, 2.4, 3.1, 0.1),
                (0.22, 2.4, 2.8, 0.85),
            )
        ]
    )
    cowl = cowl.crease(60).paint(lambda p, n: mix("#f2f3f3", DARK, (n[:, 2] > 0.4) & (np.abs(p[:, 0]) < 0.3)))
    mast = (
        lathe([(0.12, 3.0), (0.1, 3.5), (0.3, 3.55), (0.26, 3.72), (0.08, 3.8)], 10)
        .paint(STEEL)
        .move(0, 0, -0.35)
    )
    fin = (
        extrude(
            [(-6.35, 1.35), (-5.95, 1.4), (-5.6, 2.2), (-6.0, 3.3), (-6.5, 3.35), (-6.2, 2.25)],
            0.1,
            bevel=0.03,
        )
        .turn(-90)
        .paint(ORANGE)
    )
    tail = extrude([(-5.1, 2.2), (-4.65, 2.2), (-4.75, 2.26), (-5.1, 2.26)], 2.0).turn(-90).paint("#f2f3f3")
    plates = (
        extrude([(-5.3, 1.95), (-4.6, 2.05), (-4.7, 2.6), (-5.3, 2.7)], 0.05)
        .turn(-90)
        .paint(ORANGE)
        .move(1.0)
        .both()
    )
    rotor = box(0.04, 1.5, 0.12).paint("#2a2d33").move(0.16, 1.6, -6.05)
    rotor += rotor.turn(90, "x", (0.16, 2.35, -6.05)) + cylinder(0.1, 0.14, 8).turn(-90, "z").move(
        0.05, 2.35, -6.05
    ).paint(GREY)
    skid = tube([(0.98, 0.05, -1.5), (0.98, 0.05, 1.6), (0.98, 0.3, 2.05)], 0.05, 5).paint("#3c4046")
    leg = tube([(0.98, 0.05, 0), (0.8, 0.55, 0), (0.45, 0.8, 0)], 0.04, 4, caps=False).paint("#3c4046")
    skids = (skid + leg.move(z=-0.8) + leg.move(z=1.1)).both()
    eye = (
        ball(0.27, 10, 6)
        .paint(lambda p, n: mix("#2a2d33", "#7fb3cc", (p[:, 2] > 0.17) & (p[:, 1] < 0.36)))
        .move(0, 0.45, 2.0)
    )
    hold = cylinder(0.08, 0.3, 6).paint("#2a2d33").move(0, 0.85, 2.0)
    return hull + cowl + mast + fin + tail + plates + rotor + skids + eye + hold


def tripod(top, spread):
    leg = tube([(0, top, 0), (spread, 0.02, 0)], 0.028, 4).paint("#33373d")
    return sum(leg.turn(a) for a in (90, 210, 330)) + cylinder(0.09, 0.14, 8).paint(DARK).move(y=top - 0.06)


@model("p_camstatief", height=2, triangles=800, dirt=0.05, detail=0.9)
def camera():
    """A television camera with a long lens, looking ahead."""

    def case(p, n):
        out = colour_of("#2b2f36", p, n)[:, :3].copy()
        side = np.abs(n[:, 0]) > 0.5
        out[side & (np.abs(p[:, 1] - 0.2) < 0.07)] = rgb(ORANGE)
        return out

    body = box(0.3, 0.38, 0.62, bevel=0.03).paint(case).move(0, 1.36, -0.1)
    lens = (
        lathe([(0.1, 0), (0.12, 0.12), (0.12, 0.5), (0.17, 0.55), (0.17, 0.72)], 10)
        .crease(40)
        .paint("#1c1e22")
    )
    lens = lens.paint(
        raw(
            lambda p, n: mix(
                "#7fc0e0", "#1a2733", np.clip(np.hypot(p[:, 0] - 0.03, p[:, 2] + 0.03) / 0.12, 0, 1)
            )
        ),
        "top",
    )
    lens = lens.turn(90, "x").move(0, 1.55, 0.2)
    finder = box(0.24, 0.2, 0.22, bevel=0.02).paint("#1c1e22").move(0, 1.72, -0.24)
    lamp = (
        box(0.05, 0.05, 0.05)
        .paint(raw(lambda p, n: mix("#ff2a1a", "#ff8a70", n[:, 1] > 0.5)))
        .move(0.05, 1.9, -0.2)
    )
    grip = tube([(0.12, 1.36, -0.35), (0.2, 1.2, -0.85)], 0.02, 5).paint(BLACK).both()
    out = tripod(1.32, 0.6) + body + lens + finder + lamp + grip
    return out.scale(1, 2 / out.size[1][1], 1)


@model("p_spot", height=2.4, triangles=800, dirt=0.05, detail=0.9)
def spotlight():
    """A large round lamp with shutters on a short stand, tilted up a little."""
    drum = lathe([(0.2, 0), (0.34, 0.1), (0.44, 0.5), (0.5, 0.6), (0.5, 0.68), (0.45, 0.68)], 14).crease(40)

    def glow(p, n):
        r = np.hypot(p[:, 0], p[:, 2]) / 0.45
        return (
            mix("#ffffff", "#ffe6a6", np.clip(r, 0, 1))
            * np.where(np.abs((r * 4) % 1 - 0.5) > 0.42, 0.9, 1)[:, None]
        )

    fins = lambda p, n: mix("#2b2f36", "#555b63", np.abs((p[:, 1] / 0.1) % 1 - 0.5) < 0.22)
    drum = drum.paint(fins).paint(raw(glow), "top").turn(80, "x").move(0, 1.75, -0.25)
    flap = extrude([(-0.42, 0), (0.42, 0), (0.54, 0.36), (-0.54, 0.36)], 0.02).paint(BLACK)
    upper = flap.turn(42, "x").move(0, 2.2, 0.48)
    lower = flap.mirror("y").turn(-34, "x").move(0, 1.38, 0.38)
    side = flap.turn(-90, "z").turn(-38).move(0.46, 1.77, 0.44)
    yoke = tube([(0, 1.12, 0), (0.56, 1.2, 0), (0.58, 1.78, 0)], 0.035, 4).paint(ORANGE).both()
    out = tripod(1.18, 0.75) + drum + upper + lower + side.both() + yoke
    return out.scale(1, 2.4 / out.size[1][1], 1)


# Along the bends


@model("p_ballonnen", height=2.4, triangles=800, dirt=0, detail=0.8)
def balloons():
    """Nine on strings, tied to a weight."""
    colours = (ORANGE, RED, YELLOW, "#3a7bd5", "#35a862", "#ff5fa2", "#7a5cff", "#f4f4f0", "#28b7c9")
    spots = [
        (0, 2.05, 0),
        (0.34, 1.86, 0.1),
        (-0.32, 1.9, 0.12),
        (0.06, 1.82, 0.36),
        (0.02, 1.84, -0.35),
        (0.4, 1.5, -0.22),
        (-0.4, 1.52, -0.2),
        (0.3, 1.46, 0.36),
        (-0.3, 1.44, 0.34),
    ]
    profile = [(0.02, 0), (0.13, 0.12), (0.18, 0.25), (0.15, 0.36), (0.06, 0.42)]
    out = lathe([(0.12, 0), (0.12, 0.1), (0.05, 0.16)], 6).paint(ORANGE)
    for colour, (x, y, z) in zip(colours, spots):

        def shine(p, n, colour=colour):
            d = (p - (0, 0.25, 0)) / (0.18, 0.2, 0.18)
            bright = step(0.72, 0.98, d @ np.array((0.4, 0.75, 0.52)))
            return mix(mix(colour, BLACK, 0.3 * step(0.1, -0.9, d[:, 1])), WHITE, 0.8 * bright)

        one = lathe(profile, 8).crease(180).paint(raw(shine)).turn(x * 34, "z").move(x, y - 0.07, z)
        out += one + tube([(0, 0.14, 0), (x, y - 0.05, z)], 0.006, 3, caps=False).paint("#dcdcdc").detail(0.3)
    return out


@model("p_banden", height=1, triangles=800, dirt=0.35)
def tyres():
    """Three piles, bolted together: the middle one white and red."""
    r, h = 0.36, 0.25
    profile = [(r - 0.06, 0)]
    for k in range(4):
        profile += [(r, k * h + 0.07), (r, k * h + 0.18), (r - 0.06, (k + 1) * h)]

    def rubber(a, b):
        def paint(p, n):
            k = np.floor(p[:, 1] / h - 1e-6)
            out = mix(a, b, k % 2)
            groove = (np.abs((np.arctan2(p[:, 2], p[:, 0]) * 22 / (2 * np.pi)) % 1 - 0.5) < 0.14) & (
                np.abs((p[:, 1] / h) % 1 - 0.5) < 0.3
            )
            out[groove] *= 0.72
            hole = (n[:, 1] > 0.9) & (np.hypot(p[:, 0], p[:, 2]) < 0.2)
            out[hole] = 0.02
            return out

        return paint

    pile = lathe(profile, 10).without("bottom").crease(50)
    black, bright = pile.paint(rubber("#3a3b40", "#4a4b51")), pile.paint(rubber(RED, "#f1f1ed"))
    d = r * 1.02
    return bright.move(0, 0, d * 0.87) + black.move(d, 0, -d * 0.87) + black.move(-d, 0, -d * 0.87)


@model("p_betonblok", height=1, triangles=800, dirt=0.6)
def block():
    """Long along z, so that it lies beside the road."""

    def paint(p, n):
        out = patchy(CONCRETE, "#97938a", 0.5, 0.7)(p, n)
        side = np.abs(n[:, 0]) > 0.5
        band = side & (np.abs(p[:, 1] - 0.72) < 0.12)
        out[band] = mix(RED, "#f1f1ed", np.floor((p[:, 2] + p[:, 1]) / 0.4) % 2)[band]
        return out

    outline = [
        (-0.42, 0),
        (0.42, 0),
        (0.42, 0.14),
        (0.27, 0.36),
        (0.2, 1.0),
        (-0.2, 1.0),
        (-0.27, 0.36),
        (-0.42, 0.14),
    ]
    wall = extrude(outline, 2.4, bevel=0.025).without("bottom").paint(paint)
    eye = tube([(0, 0.97, -0.08), (0, 1.0, -0.08), (0, 1.0, 0.08), (0, 0.97, 0.08)], 0.012, 4).paint(STEEL)
    return wall + eye.move(z=0.7) + eye.move(z=-0.7)


@model("p_beker", height=26, triangles=1500, dirt=0, detail=0.9)
def cup():
    """The champion's cup, golden and as tall as a house."""

    def gold(p, n):
        """Sky above, ground below and a bright edge between them, as in polished metal."""
        up, turn = n[:, 1], np.arctan2(p[:, 2], p[:, 0])
        out = mix("#8a5a12", "#f3b92c", step(-0.7, 0.1, up))
        out = mix(
            out,
            "#fff0b4",
            0.85 * step(0.55, 1.0, np.cos(turn - 1.1)) + 0.4 * step(0.8, 1.0, np.cos(turn + 1.6)),
        )
        out = mix(out, "#9a6516", 0.55 * step(0.5, 1.0, np.cos(turn - 2.7)))
        return mix(out, "#fff3c8", step(0.6, 0.95, up) * 0.5)

    bowl = [
        (0.9, 8.2),
        (1.3, 8.8),
        (3.2, 10.4),
        (4.9, 13.2),
        (5.7, 16.5),
        (5.9, 19.6),
        (6.15, 20.6),
        (6.15, 21.0),
        (5.6, 21.0),
    ]
    foot = [(3.9, 2.6), (3.9, 3.1), (2.6, 3.7), (1.2, 5.0), (0.8, 6.6), (1.35, 7.0), (1.35, 7.5), (0.9, 8.2)]
    lid = [(5.6, 21.0), (4.9, 22.2), (2.8, 23.4), (0.9, 23.9), (0.6, 24.4)]
    body = lathe(foot, 20, caps=False) + lathe(bowl, 24, caps=False) + lathe(lid, 24, caps=False)
    knob = ball(0.95, 12, 7).move(y=24.1)
    ear = tube(
        [(5.6, 18.9, 0), (7.6, 19.9, 0), (8.7, 18.2, 0), (8.2, 15.3, 0), (6.3, 13.2, 0), (4.5, 12.4, 0)],
        (0.5, 0.55, 0.6, 0.55, 0.5, 0.3),
        8,
    )

    def badge(p, n):
        out = gold(p, n)
        u = np.arctan2(p[:, 0], p[:, 2]) * 5.8
        ring = np.hypot(u, p[:, 1] - 16.6)
        out[(ring < 2.5) & (ring > 2.2)] = rgb("#8a5a12")
        out[written("1", u, p[:, 1], (0, 16.6), 3.1)] = rgb("#7a4a0c")
        band = np.abs(p[:, 1] - 19.9) < 0.5
        chequers(out, band, u, p[:, 1] - 19.4, 0.5, "#fff0b4", "#9a6516")
        return out

    gilded = (body.crease(50) + knob + ear.crease(80).both()).paint(raw(gold))
    gilded = gilded.paint(
        raw(badge),
        lambda c, n: 14 < c[1] < 20.7 and np.hypot(c[0], c[2]) > 4.6 and np.hypot(c[0], c[2]) < 6.2,
    )

    def stone(p, n):
        u, v = along(p, n)
        out = mix("#2a2730", "#4a4552", noise(p / 1.2, 8))
        plate = (np.abs(n[:, 1]) < 0.5) & (np.abs(u) < 2.4) & (np.abs(v - 1.3) < 0.65)
        out[plate] = rgb("#e0a92e")
        out[plate & written("CHAMPION", u, v, (0, 1.3), 0.5)] = rgb("#5a3a0c")
        return out

    base = box(9.0, 2.65, 9.0, bevel=0.2).without("bottom").paint(stone)
    return base + gilded


build("events")
