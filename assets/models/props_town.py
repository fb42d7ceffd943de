"""Town buildings and towers, in the colours of a coast town in the sun."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from facades import *
from parts import *
from workshop import *

IRON = "#2f3338"


def balcony(w, deep=1.1, rail="iron", colour=IRON, slab=WHITE):
    """A slab with its railing, open to the back: stands on the floor's height, before z = 0."""

    def paint(p, n):
        u, v = along(p, n)
        out = colour_of(slab, p, n)[:, :3].copy()
        up = (np.abs(n[:, 1]) < 0.5) & (v > 0.02)
        if rail == "iron":
            bar = (np.abs((u / 0.3) % 1 - 0.5) < 0.17) | (v > 0.86)
            out[up] = mix("#5f6670", colour, bar)[up]
        elif rail == "glass":
            out[up] = mix("#8fb4c2", "#d3e4ea", step(-1, 1.4, v + 0.4 * np.sin(u)))[up]
            out[up & ((v > 0.9) | (np.abs((u / 1.6) % 1 - 0.5) > 0.48))] = rgb(colour)
        else:
            out[up] = rgb(colour)
        return out

    return (
        box(w, 1.18, deep)
        .without("back")
        .move(0, -0.18, deep / 2)
        .paint(paint)
        .detail(0.4, "top")
        .detail(0.4, "bottom")
    )


def roof_things(seed, w, d, y, n=3, colour="#a9adb0"):
    """Plant rooms and vents: what flat roofs carry."""
    r = np.random.default_rng(seed)
    grille = lambda p, n: mix(
        colour, "#6a7076", (np.abs((p[:, 1] / 0.22) % 1 - 0.5) < 0.2) & (np.abs(n[:, 1]) < 0.5)
    )
    unit = box(1.8, 1.2, 1.3).without("bottom").paint(grille).detail(0.5)
    return sum(
        unit.scale(0.8 + r.random() * 0.7, 0.8 + 0.6 * r.random(), 1).move((r.random() - 0.5) * w * 0.6, y, (r.random() - 0.5) * d * 0.6)
        for _ in range(n)
    )  # fmt: skip


def hut(w, h, d, y, paint=WHITE):
    """The top of a stairwell."""
    return (box(w, h, d).without("bottom").paint(paint) + box(w + 0.4, 0.2, d + 0.4).paint("#d9d5cc").move(y=h)).move(y=y).detail(0.6)  # fmt: skip


def mansard(w, d, y, rise, paint, inset=1.4, top="#6a7076"):
    """A steep roof around a flat top."""
    rings = [[(a * s, h, b * t) for s, t in ((1, -1), (-1, -1), (-1, 1), (1, 1))]
             for a, b, h in ((w / 2, d / 2, y), (w / 2 - inset, d / 2 - inset, y + rise))]  # fmt: skip
    return skin(rings).without("bottom").paint(paint).paint(top, "top").detail(0.3, "top")


def attic(w, h, deep, slate):
    """A dormer with a round head for steep roofs."""
    outline = [(-w / 2, 0), (w / 2, 0), (w / 2, h * 0.7), (w * 0.3, h), (-w * 0.3, h), (-w / 2, h * 0.7)]
    pane = lambda p, n: mix(WHITE, "#4f6576", (np.abs(p[:, 0]) < w * 0.3) & (np.abs(p[:, 0]) > 0.04) & (np.abs(p[:, 1] - h * 0.45) < h * 0.33))  # fmt: skip
    return extrude(outline, deep).without("bottom").without("back").paint(slate).paint(pane, "front")


@model("k_gebouw_a", height=16, triangles=900, dirt=0.3)
def apartments():
    """Cream, with iron balconies, a café below and a slate roof with dormers."""
    w, d, ground, h, n = 13.0, 11.5, 3.9, 3.1, 3
    cream = patchy("#f5ead2", "#e6d5b0", 2.2, 0.5)
    piece = tube_walls(w, h, d).paint(
        storeys(cream, w, d, 4, 3, h, 1, 0, (1.1, 2.1), 0.35, shutter="#7f9aa3", blinds=0.3, band="#fffaf0")
    )
    shop = shops(w - 1, ground, "#2f5d53", columns=4)
    base = tube_walls(w, ground, d).paint(storeys("#d9ccb2", w, d, 4, 3, ground, 1, 0, (1.1, 1.8), 1.2)).paint(shop, "front")  # fmt: skip
    cloth = awning(5.6, 1.7, 0.7, "#c9402f").move(-3.1, 3.3, d / 2) + awning(5.6, 1.7, 0.7, "#2f5d53").move(3.1, 3.3, d / 2)  # fmt: skip
    wide = balcony(w - 0.8, 1.0).move(0, ground, d / 2)
    small = balcony(2.6, 0.8)
    smalls = sum(small.move(x, ground + h * k, d / 2) for k in (1, 2) for x in (-4.87, -1.62, 1.62, 4.87))
    top = ground + n * h
    slate = courses("#5c6a78", 0.34)
    roof = ledge(w, d, top - 0.1, 0.4, 0.4) + mansard(w, d, top + 0.3, 2.5, slate)
    window = attic(1.3, 1.7, 1.2, slate).move(0, top + 0.5, d / 2 - 0.75)
    windows4 = sum(window.move(x) + window.turn(180).move(x) for x in (-4.6, -1.55, 1.55, 4.6))
    pots = chimney(-5.1, top + 1.2, -2, 2.0, "#c9b48f") + chimney(5.1, top + 1.2, 1, 2.0, "#c9b48f")
    out = stack(piece, n, h).move(y=ground) + base + cloth + wide + smalls + roof + windows4 + pots
    return out.scale(1, 16 / out.size[1][1], 1)


@model("k_gebouw_c", height=11, triangles=900, dirt=0.4)
def old_town():
    """Two narrow houses side by side, pink and ochre, green shutters, tiled roofs of unlike height."""

    def narrow(w, d, walls, colour, shutter, shop, seed):
        base = storeys(patchy(colour, mix(colour, "#8a6a4a", 0.25), 1.5, 0.7, seed), w, d, 2, 2, 2.75, walls, 0.5, (1.0, 1.6), 0.75,
                       shutter=shutter, blinds=0.3, seed=seed, bare=lambda side, i, j: ~side & (j == 0))  # fmt: skip
        front = shops(w, 2.9, shop, columns=2, seed=seed)

        def paint(p, n):
            out = base(p, n)
            low = (n[:, 2] > 0.5) & (p[:, 1] < 2.9)
            out[low] = front(p, n)[low]
            return out

        tall = 0.5 + 2.75 * walls
        body = gable_walls(w, tall, d, 1.9, paint)
        return body + gable_roof(w, d, 1.9, 0.25, 0.2, courses("#c0694a", 0.4), "#e8d9bb").move(y=tall)

    left = narrow(6.4, 9.6, 3, "#eaa08a", "#4f7f6a", "#6b4226", 3).move(-3.2)
    right = narrow(6.0, 8.8, 2, "#efc878", "#3f6b8a", "#a3402f", 6).move(3.0, 0, 0.2)
    cloth = awning(4.6, 1.5, 0.6, "#3f8f6a").move(-3.2, 2.8, 4.8) + awning(4.4, 1.5, 0.6, "#e0a030").move(
        3.0, 2.8, 4.6
    )
    table = (cylinder(0.4, 0.05, 8).paint(WHITE).move(y=0.7) + box(0.08, 0.7, 0.08).paint(IRON)).move(
        -4.4, 0, 6.2
    )
    chair = box(0.4, 0.45, 0.4).without("bottom").paint("#c9402f")
    seats = table + table.move(2.3) + chair.move(-3.7, 0, 6.2).row(3, x=1.1)
    smoke = chimney(-4.9, 9.2, -1.2, 1.5, "#eaa08a", 0.6) + chimney(4.6, 6.7, -1.2, 1.5, "#efc878", 0.6)
    rail = balcony(2.4, 0.7).move(-3.2 - 1.6, 6.0, 4.8) + balcony(5.2, 0.8).move(3.0, 3.25, 4.6)
    out = left + right + cloth + seats + smoke + rail
    return out.scale(1, 11 / out.size[1][1], 1)


@model("k_gebouw_f", height=21, triangles=900, dirt=0.25)
def corner_house():
    """Pale yellow, with a round tower at its corner under a copper dome."""
    w, d, ground, h, n = 13.5, 12.5, 4.2, 3.25, 4
    yellow = patchy("#f6dd9a", "#ecca7c", 2.4, 0.5)
    piece = tube_walls(w, h, d).paint(storeys(yellow, w, d, 5, 4, h, 1, 0, (1.0, 2.0), 0.5, blinds=0.3, band="#fdf6e6", border=0.16))  # fmt: skip
    stone = courses("#e6dac0", 0.45, 0.8)
    base = tube_walls(w, ground, d).paint(storeys(stone, w, d, 5, 4, ground, 1, 0, (1.5, 2.7), 0.5, frame="#5a4a3a", blinds=0))  # fmt: skip
    r = 2.3

    def turret(p, n):
        a = np.arctan2(p[:, 0], p[:, 2]) * r
        v = p[:, 1] - ground
        c, y = np.abs((a / 1.8) % 1 - 0.5) * 1.8, v % h - 0.5
        out = yellow(p, n)
        out[(v % h < 0.12) | (v % h > h - 0.16)] = rgb("#fdf6e6")
        on = (v > 0) & (v < n_up * h) & (y > -0.1) & (y < 2.1) & (c < 0.55)
        out[on] = rgb("#fdf6e6")
        pane = on & (c < 0.42) & (y > 0) & (y < 2.0) & (c > 0.03)
        out[pane] = mix(GLASS, "#9dbdd2", step(0, 2.2, y))[pane]
        out[v < 0] = stone(p, n)[v < 0]
        return out

    n_up = n + 1
    top = ground + n * h
    tower = lathe([(r, 0), (r, top + 2.2)], 12, caps=False).crease(60).paint(turret)
    copper = lambda p, n: mix("#6fae9a", "#4f8a7a", (np.abs((np.arctan2(p[:, 0], p[:, 2]) / 0.52) % 1 - 0.5) < 0.08) * 1.0)  # fmt: skip
    dome = lathe([(r + 0.3, 0), (r + 0.3, 0.3), (r * 0.95, 1.0), (r * 0.62, 2.1), (0.25, 2.8), (0.12, 4.0)], 12).crease(50).paint(copper).paint("#fdf6e6", lambda c, n: c[1] < 0.35)  # fmt: skip
    tower = (tower + dome.move(y=top + 2.2)).move(w / 2 - 0.9, 0, d / 2 - 0.9)
    slate = courses("#6f7f8c", 0.36)
    roof = ledge(w, d, top - 0.1, 0.45, 0.45, "#fdf6e6") + mansard(w, d, top + 0.35, 2.3, slate)
    window = attic(1.2, 1.6, 1.2, slate).move(0, top + 0.5, d / 2 - 0.75)
    dormers = sum(window.move(x) for x in (-5.4, -2.7, 0, 2.6)) + sum(
        window.turn(180).move(x) for x in (-5.4, -2.7, 0, 2.7, 5.4)
    )
    rail = balcony(7.8, 0.95).move(-2.0, 0, d / 2)
    rails = rail.move(y=ground) + rail.move(y=ground + 3 * h) + balcony(2.3, 0.8).move(-2.0, ground + h, d / 2) + balcony(2.3, 0.8).move(-2.0, ground + 2 * h, d / 2)  # fmt: skip
    cloth = awning(2.2, 1.3, 0.6, "#2f5d8c").move(-5.4, 3.4, d / 2).row(4, x=2.7)
    out = stack(piece, n, h, mirror=False).move(y=ground) + base + tower + roof + dormers + rails + cloth
    return out.scale(1, 21 / out.size[1][1], 1)


@model("k_gebouw_h", height=16, triangles=900, dirt=0.2)
def seaside():
    """White and streamlined: rounded balconies like a ship's decks, blue blinds."""
    w, d, h, n = 12.5, 10.0, 3.05, 5
    white = "#f6f4ee"

    def wall(p, n_):
        u, v = along(p, n_)
        out = colour_of(white, p, n_)[:, :3].copy()
        c = np.abs((u / 3.1 + 0.5) % 1 - 0.5) * 3.1
        pane = (np.abs(n_[:, 1]) < 0.5) & (c < 1.15) & (v > 0.1) & (v < 2.35)
        out[pane] = mix("#2f4352", "#a9c9da", step(0, 2.8, v + 0.3 * np.sin(u * 2)))[pane]
        blind = pane & (v > 1.5) & (np.floor(u / 3.1 + 0.5) % 2 == 0)
        out[blind] = stripes("#2f7fb0", "#f4f4f0", 0.3)(p, n_)[blind]
        out[pane & ((c < 0.04) | (c > 1.08))] = rgb(WHITE)
        return out

    piece = tube_walls(w, h, d).paint(wall)
    right = [
        (w / 2 - 1.2 + 1.7 * np.cos(t), d / 2 + 1.7 * np.sin(t)) for t in np.radians((-40, 0, 30, 60, 90))
    ]
    plan = [(-w / 2 - 0.1, d / 2 - 1.0)] + right + [(-w / 2 - 0.1, d / 2 + 1.7)]

    def band(p, n_):
        u, v = along(p, n_)
        out = colour_of(white, p, n_)[:, :3].copy()
        up = np.abs(n_[:, 1]) < 0.5
        out[up & (np.abs(v - 0.95) < 0.05)] = rgb("#2f7fb0")
        return out

    deck = prism(plan, 0.95).paint(band).paint("#cfc6b4", "top").crease(40)
    under = polygons([(x, 0, z) for x, z in plan])
    if normal_of(under.faces[0].p)[1] > 0:
        under = polygons([(x, 0, z) for x, z in plan[::-1]])
    deck += under.paint("#dcd8cf").detail(0.4)
    decks = sum((deck.move(y=h * k) for k in range(1, n)), Shape())
    top = n * h
    roof = lid(w, d, top, edge=white, high=0.6) + hut(4.0, 2.0, 3.6, top, white).move(-3, 0, -1.5)
    mast = tube([(4.6, top, -3), (4.6, top + 3.0, -3)], 0.06, 4).paint(WHITE)
    door_ = box(2.2, 2.5, 0.3).without("back").without("bottom").paint("#2f7fb0").move(-2, 0, d / 2)
    out = stack(piece, n, h) + decks + roof + door_ + mast
    return out.scale(1, 16 / out.size[1][1], 1)


@model("k_gebouw_j", height=22, triangles=900, dirt=0.3)
def terraces():
    """Terracotta steps that lean back, each floor with a planted terrace."""
    w, d, h, n = 14.0, 13.0, 3.1, 7
    clay = patchy("#dd8f68", "#cd7c56", 2.5, 0.5)

    def piece(deep):
        def paint(p, n_):
            u, v = along(p, n_)
            out = clay(p, n_)
            c = np.abs((u / 3.5) % 1 - 0.5) * 3.5
            up = np.abs(n_[:, 1]) < 0.5
            front = np.abs(n_[:, 2]) > 0.5
            pane = up & (c < np.where(front, 1.35, 0.6)) & (v > np.where(front, 0.1, 0.9)) & (v < 2.4)
            out[pane] = mix("#33424d", "#a9c9da", step(0, 2.8, v + 0.4 * np.sin(u)))[pane]
            out[pane & ((c < 0.05) | (v > 2.3))] = rgb(WHITE)
            out[up & (v > 2.85)] = rgb("#f6ead6")
            return out

        return tube_walls(w, h, deep).paint(paint)

    def green(p, n_):
        u, v = along(p, n_)
        out = mix("#f6ead6", "#e4d2b4", 0.3 * noise(p, 2))
        leaf = (v > 0.55 - 0.5 * noise(np.column_stack([u * 1.1, u * 0, u * 0]), 4)) | (n_[:, 1] > 0.5)
        out[leaf] = mix(LEAF_DARK, LEAF, noise(p * 3, 5))[leaf]
        out[leaf & (noise(p * 4, 9) > 0.78)] = rgb("#d9457a")
        return out

    planter = box(w + 0.3, 0.95, 0.7).paint(green)
    floor = box(w + 0.2, 0.2, 2.4).paint("#e9d9bd").detail(0.4)
    out = Shape()
    for k in range(n):
        back = 0.75 * max(k - 1, 0)
        deep = d - back
        out += piece(deep).move(0, k * h, -back / 2)
        if k:
            z = d / 2 - back
            out += floor.move(0, k * h - 0.1, z) + planter.move(0, k * h, z + 0.9)
    deep = d - 0.75 * (n - 2)
    top = n * h
    roof = lid(w, deep, top, "#c9b08c", "#f6ead6", 0.6) + hut(3.6, 1.9, 3.0, top, clay).move(4, 0, -1)
    roof = roof.move(0, 0, -0.75 * (n - 2) / 2)
    sun = awning(2.9, 2.0, 0.6, "#f4f4f0", "#e8a52c").move(-3.5, 2.55 + h * 6, d / 2 - 0.75 * 5)
    suns = sun + sun.move(3.5, -h * 2, 1.5) + sun.move(7.0, -h * 4, 3.0)
    out = out + roof + suns
    return out.scale(1, 22 / out.size[1][1], 1)


@model("k_gebouw_l", height=30, triangles=900, dirt=0.3)
def slab():
    """A white slab of the seventies: balconies from end to end with awnings in many colours."""
    w, d, h, n = 17.0, 11.0, 3.0, 9

    def wall(p, n_):
        u, v = along(p, n_)
        out = colour_of("#efe9dc", p, n_)[:, :3].copy()
        front = np.abs(n_[:, 2]) > 0.5
        c = np.abs((u / 2.8) % 1 - 0.5) * 2.8
        pane = front & (c < 1.2) & (v > 0.1) & (v < 2.4) | (np.abs(n_[:, 0]) > 0.5) & (np.abs(u) < 0.6) & (
            np.abs(v - 1.6) < 0.7
        )
        out[pane] = mix("#33424d", "#8fabbb", step(0, 3, v + 0.5 * np.sin(u * 1.7)))[pane]
        out[pane & front & (c < 0.05)] = rgb(WHITE)
        return out

    piece = tube_walls(w, h, d).paint(wall)

    def rail(p, n_):
        u, v = along(p, n_)
        out = colour_of("#f6f3ea", p, n_)[:, :3].copy()
        up = (np.abs(n_[:, 1]) < 0.5) & (v > 0.1) & (v < 0.95)
        k = np.floor(u / 2.8 + 0.5)
        out[up] = mix("#7fa9b8", "#b8d0d8", step(0, 1, v))[up]
        out[up & (np.abs((u / 2.8) % 1 - 0.5) > 0.47)] = rgb("#f6f3ea")
        return out

    deck = box(w + 0.3, 1.15, 1.3).without("back").move(0, -0.12, 0.65).paint(rail).paint("#d8d2c4", "top")
    fin = box(0.22, n * h, 1.3).without("back").without("bottom").paint("#f6f3ea").detail(0.3)
    colours = ("#e07a2f", "#2f7fa8", "#e8c04a", "#c9402f", "#3f8f6a")
    cloth = [awning(2.5, 1.5, 0.55, c, "#f6f3ea", 0.42) for c in colours]
    r = np.random.default_rng(4)
    blinds = sum(
        (cloth[r.integers(5)].move(-7.0 + 2.8 * c, k * h + 2.5, d / 2 + 0.05) for k in range(1, n) for c in range(6) if r.random() < 0.33),
        Shape(),
    )  # fmt: skip
    decks = sum((deck.move(0, k * h, d / 2) for k in range(1, n)), Shape())
    fins = fin.move(-8.4, 0, d / 2 + 0.65).row(4, x=5.6)
    top = n * h
    roof = (
        lid(w, d, top, edge="#f6f3ea", high=0.8)
        + hut(5, 2.2, 4, top, "#efe9dc").move(-2, 0, -2)
        + roof_things(5, w, d, top, 2)
    )
    out = stack(piece, n, h) + decks + fins + blinds + roof
    return out.scale(1, 30 / out.size[1][1], 1)


def wavy(w, d, bulge, n=7, phase=0.0):
    """A plan whose long sides swing in and out."""
    x = np.linspace(-w / 2, w / 2, n)
    z = d / 2 + bulge * np.sin(np.linspace(0, 2 * np.pi, n) + phase)
    return list(zip(x, z)) + [(-a, -b) for a, b in zip(x, z)]


@model("k_gebouw_m", height=40, triangles=900, dirt=0.1)
def wave():
    """White decks that swing from floor to floor, glass between them."""
    w, d, h, n = 15.0, 12.0, 3.3, 11

    def glass(p, n_):
        u, v = along(p, n_)
        out = mix("#2c4150", "#a4c6d8", step(-0.2, 3.4, v + 0.5 * np.sin(u * 0.9)))
        out[(np.abs((u / 1.9) % 1 - 0.5) > 0.47)] = rgb("#e4e8e8")
        lamp = (np.abs((u / 1.9 + 0.5) % 1 - 0.5) < 0.5) & (_odd(u, 1.9) > 0.8)
        out[lamp] = mix(out, "#e0c48f", 0.4)[lamp]
        return out

    core = tube_walls(w - 2.6, h, d - 2.6).paint(glass)

    def deck(phase):
        plan = wavy(w, d - 1.6, 0.95, 7, phase)
        ring = np.array([(x, 0, z) for x, z in plan])
        if normal_of(ring)[1] < 0:
            ring = ring[::-1]
        paint = lambda p, n_: mix(
            "#fbfaf6", "#a9c4cd", (np.abs(n_[:, 1]) < 0.5) & (p[:, 1] > 0.42) & (p[:, 1] < 1.05)
        )
        return (
            skin([ring, ring + (0, 1.15, 0)])
            .crease(60)
            .paint(paint)
            .paint("#d8d2c4", "top")
            .detail(0.3, "top")
            .detail(0.3, "bottom")
        )

    kinds = [deck(0), deck(np.pi / 2), deck(np.pi)]
    decks = sum((kinds[(0, 1, 2, 1)[k % 4]].move(y=k * h - 0.35) for k in range(1, n + 1)), Shape())
    lobby = tube_walls(w - 2.2, h, d - 2.2).paint(shops(w, h, "#d9d3c6", columns=5))
    top = n * h
    roof = hut(6, 2.6, 5, top + 0.8, "#e9e6df") + cylinder(1.6, 0.3, 10).paint("#46b3cf").move(
        -4.6, top + 0.75, 0
    )
    out = stack(core, n - 1, h).move(y=h) + lobby + decks + roof
    return out.scale(1, 40 / out.size[1][1], 1)


def _odd(u, pitch, seed=5):
    """One number per bay."""
    i = np.floor(u / pitch)
    return np.abs(np.sin(i * 12.9898 + seed) * 43758.5453) % 1


@model("k_gebouw_n", height=32, triangles=900, dirt=0.25)
def offices():
    """Sandstone piers around tall panes, a recessed top floor."""
    w, d, ground, h, n = 14.0, 13.0, 4.6, 3.5, 7
    stone = patchy("#d9c7a2", "#c7b288", 2.5, 0.5)

    def wall(p, n_):
        u, v = along(p, n_)
        out = stone(p, n_)
        c = np.abs((u / 2.33 + 0.5) % 1 - 0.5) * 2.33
        pane = (c < 0.82) & (v > 0.55) & (v < h - 0.15)
        t = step(0, 4, v + 0.6 * _odd(u, 2.33))
        out[pane] = mix("#2c3a44", "#95b4c4", t)[pane]
        out[pane & (c < 0.05)] = rgb("#6b5a40")
        blind = pane & (_odd(u + 1.165, 2.33, 8) > 0.62) & (v > 1.6)
        out[blind] = rgb("#d8d2c0")
        out[(c < 0.82) & (v < 0.5)] = rgb("#8f7d5c")
        return out

    piece = tube_walls(w, h, d).paint(wall)
    pier = box(0.7, n * h + 0.2, 0.4).without("back").without("bottom").paint("#e4d5b4").detail(0.25)
    row = pier.move(-w / 2 + 0.02, ground, d / 2 + 0.2).row(7, x=2.33)
    piers = (
        row
        + row.turn(180)
        + sum((pier.turn(90).move(w / 2 + 0.2, ground, -5.8 + 2.32 * k) for k in range(6)), Shape()).both()
    )
    base = tube_walls(w + 0.4, ground, d + 0.4).paint(shops(w, ground, "#8f7d5c", columns=6))
    top = ground + n * h
    crown = ledge(w, d, top, 0.7, 0.6, "#e4d5b4") + tube_walls(w - 3, 2.6, d - 3).paint(lambda p, n_: mix("#33424d", "#a9c4d2", step(0, 3, p[:, 1]))).move(y=top + 0.6)  # fmt: skip
    crown += box(w - 1.6, 0.35, d - 1.6).paint("#e4d5b4").move(y=top + 3.1).detail(0.4) + roof_things(
        8, 10, 9, top + 3.4, 2
    )
    flag = tube([(0, top + 3.3, 4.6), (0, top + 6, 4.6)], 0.06, 4).paint(WHITE)
    out = stack(piece, n, h).move(y=ground) + base + piers + crown + flag
    return out.scale(1, 32 / out.size[1][1], 1)


@model("k_toren_b", height=62, triangles=900, dirt=0.05, detail=1.2)
def glass_tower():
    """Blue glass between white fins; its head is cut at a slant."""
    w, h, n = 15.0, 3.6, 14

    def glass(p, n_):
        u, v = along(p, n_)
        own = _odd(u + 0.7, 1.5, 3)
        out = mix("#24506e", "#9cc8de", np.clip(0.25 + 0.5 * step(0, 3.8, v) + 0.3 * (own - 0.5), 0, 1))
        out[v > h - 0.55] = rgb("#dfe6e8")
        out[np.abs((u / 1.5) % 1 - 0.5) > 0.46] = rgb("#5f7f92")
        return out

    ring = [(w / 2, w / 2 - 2.2), (w / 2, -w / 2 + 2.2), (w / 2 - 2.2, -w / 2), (-w / 2 + 2.2, -w / 2),
            (-w / 2, -w / 2 + 2.2), (-w / 2, w / 2 - 2.2), (-w / 2 + 2.2, w / 2), (w / 2 - 2.2, w / 2)]  # fmt: skip
    piece = prism(ring, h).without("top").paint(glass)
    base = (
        prism([(x * 1.08, z * 1.08) for x, z in ring], 5.0)
        .paint(shops(16, 5.0, "#e4e8e8", columns=8))
        .paint("#cfd3d2", "top")
    )
    top = 5 + n * h
    head = prism([(x, z) for x, z in ring], 1.0, top)
    low = np.array([(x, top, z) for x, z in ring])
    if normal_of(low)[1] < 0:
        low = low[::-1]
    high = low + np.column_stack([0 * low[:, 0], 3.4 - 0.32 * low[:, 2], 0 * low[:, 0]])
    head = skin([low, high]).without("bottom").paint(lambda p, n_: mix("#3f7696", "#e4e8e8", np.abs((along(p, n_)[0] / 1.5) % 1 - 0.5) > 0.4)).paint("#cfd6d8", lambda c, n_: n_[1] > 0.5)  # fmt: skip
    fin = box(0.35, top + 1.5, 0.8).without("back").without("bottom").paint("#f4f6f5").detail(0.15)
    fins = sum((fin.move(x, 0, w / 2 + 0.3) for x in (-4.7, 0, 4.7)), Shape())
    fins = fins.around(4)
    mast = tube([(0, top + 2, -3), (0, 61, -3)], (0.25, 0.06), 5).paint("#d8dcdc")
    out = stack(piece, n, h).move(y=5) + base + head + fins + mast
    return out.scale(1, 62 / out.size[1][1], 1)


@model("k_toren_d", height=78, triangles=900, dirt=0.05, detail=1.2)
def round_tower():
    """Two slim drums grown together, with a white balcony round every second floor."""
    h, n = 6.6, 10
    r = 6.2
    a = np.radians(np.linspace(-108, 108, 7))
    half = [(2.9 + r * np.cos(t), r * np.sin(t)) for t in a]
    plan = half + [(-x, -z) for x, z in half]

    def glass(p, n_):
        u = np.arctan2(p[:, 2], np.abs(p[:, 0]) - 2.9) * r
        v = p[:, 1]
        low = v % 3.3
        out = mix(
            "#2f5266", "#aed0de", np.clip(0.2 + 0.55 * step(0, 3.3, low) + 0.3 * (_odd(u, 2.1) - 0.5), 0, 1)
        )
        out[low > 2.75] = rgb("#ece9e0")
        out[np.abs((u / 2.1) % 1 - 0.5) > 0.46] = rgb("#c9b48f")
        return out

    piece = prism(plan, h).without("top").crease(60).paint(glass)
    wide = [(x * 1.1, z * 1.1) for x, z in plan]
    belt = prism(wide, 0.9).crease(60).paint("#faf8f2").paint("#d8d2c4", "top").detail(0.25)
    top = 5.0 + n * h
    belts = sum((belt.move(y=5 + k * h - 0.5) for k in range(n + 1)), Shape())
    base = (
        prism([(x * 1.02, z * 1.02) for x, z in plan], 5)
        .without("top")
        .crease(60)
        .paint(shops(20, 5, "#c9b48f", columns=8))
    )
    crown = (
        prism([(x * 0.7, z * 0.7) for x, z in plan], 4.6, top).crease(60).paint(glass).paint("#e4e0d6", "top")
    )
    crown += (
        prism([(x * 0.8, z * 0.8) for x, z in plan], 0.6, top + 4.6).crease(60).paint("#faf8f2").detail(0.3)
    )
    mast = tube([(2.9, top + 5, 0), (2.9, top + 9, 0)], (0.2, 0.05), 4).paint(WHITE)
    out = stack(piece, n, h).move(y=5) + belts + base + crown + mast
    return out.scale(1, 78 / out.size[1][1], 1)


@model("stadsgebouw", height=30, triangles=900, dirt=0.35)
def city_block():
    """Brick with stone corners, shops below, a water tank and fire stairs of the last century."""
    w, d, ground, h, n = 17.0, 14.0, 4.5, 3.4, 6
    brick = courses("#a8553f", 0.5, 0.9)
    piece = tube_walls(w, h, d).paint(
        storeys(brick, w, d, 6, 5, h, 1, 0, (1.35, 2.0), 0.75, frame="#e0d3b8", border=0.16, blinds=0.45)
    )
    corner = (
        box(0.9, n * h, 0.9).without("bottom").without("top").paint(courses("#d9c9a8", 0.8, 0.75)).detail(0.3)
    )
    corners = (
        corner.move(w / 2 - 0.3, ground, d / 2 - 0.3) + corner.move(w / 2 - 0.3, ground, -d / 2 + 0.3)
    ).both()
    base = tube_walls(w + 0.3, ground, d + 0.3).paint(shops(w, ground, "#3a4a44", columns=5))
    belt = ledge(w, d, ground - 0.1, 0.3, 0.5, "#d9c9a8")
    top = ground + n * h
    crown = ledge(w, d, top, 0.8, 0.7, "#d9c9a8") + lid(w, d, top + 0.7, edge="#a8553f", high=0.7)
    tank = (
        lathe([(1.7, 0), (1.7, 2.6), (0.05, 3.7)], 10)
        .paint(boards("#8a5a36", 0.4, "x"))
        .paint("#5c6a70", lambda c, n_: n_[1] > 0.3)
    )
    leg = box(0.2, 1.5, 0.2).without("bottom").without("top").paint(IRON)
    tank = tank.move(y=1.4) + (leg.move(1, 0, 1) + leg.move(1, 0, -1)).both()
    cloth = awning(2.8, 1.5, 0.6, "#c9402f").move(-6.8, 3.7, d / 2) + awning(2.8, 1.5, 0.6, "#3f6b8a").move(0, 3.7, d / 2) + awning(2.8, 1.5, 0.6, "#3f8f6a").move(6.8, 3.7, d / 2)  # fmt: skip
    out = (
        stack(piece, n, h).move(y=ground)
        + corners
        + base
        + belt
        + crown
        + tank.move(4, top + 0.7, -2)
        + cloth
    )
    out += hut(4, 2.3, 3, top + 0.7, brick).move(-4, 0, -2)
    return out.scale(1, 30 / out.size[1][1], 1)


@model("flat", height=16, triangles=900, dirt=0.45)
def flats():
    """A block of flats: five floors, coloured panels between the windows, balconies in pairs."""
    w, d, h, n = 22.0, 10.0, 2.85, 5
    panels = ("#e8a24a", "#6fa3b8", "#e4dfd2")

    def wall(p, n_):
        u, v = along(p, n_)
        front = np.abs(n_[:, 2]) > 0.5
        out = colour_of("#d8d3c6", p, n_)[:, :3].copy()
        c = np.abs((u / 2.75) % 1 - 0.5) * 2.75
        pane = front & (c < 1.0) & (v > 0.85) & (v < 2.3)
        under = front & (c < 1.0) & (v > 0.1) & (v < 0.8)
        k = (np.floor(u / 2.75 + 20) % 3).astype(int)
        out[under] = np.array([rgb(x) for x in panels])[k[under]]
        out[pane] = mix("#33424d", "#9ab4c2", step(0.6, 2.8, v + 0.6 * _odd(u, 2.75)))[pane]
        out[pane & (_odd(u, 2.75, 9) > 0.6) & (v > 1.5)] = rgb("#e0d9c8")
        out[pane & ((c < 0.05) | (c > 0.93))] = rgb(WHITE)
        out[v > h - 0.14] = rgb("#a9a498")
        side = ~front & (np.abs(u) < 0.5) & (np.abs(v - 1.6) < 0.65)
        out[side] = rgb("#4a5a66")
        return out

    piece = tube_walls(w, h, d).paint(wall)
    loggia = balcony(5.2, 1.2, "panel", "#e8a24a", "#e4dfd2")
    blue = balcony(5.2, 1.2, "panel", "#6fa3b8", "#e4dfd2")
    rails = sum(
        (
            (loggia if (k + c) % 2 else blue).move(-8.25 + 5.5 * c, k * h, d / 2)
            for k in range(1, n)
            for c in (0, 1, 2, 3)
        ),
        Shape(),
    )
    top = n * h
    roof = (
        lid(w, d, top, edge="#e4dfd2", high=0.5)
        + hut(3, 1.5, 3.4, top, "#d8d3c6").move(-5.5)
        + hut(3, 1.5, 3.4, top, "#d8d3c6").move(5.5)
    )
    porch = box(2.4, 2.6, 1.4).without("back").without("bottom").paint(lambda p, n_: mix("#e4dfd2", "#3a4a55", (np.abs(p[:, 0]) < 0.95) & (p[:, 1] < 2.3) & (n_[:, 2] > 0.5)))  # fmt: skip
    porches = porch.move(-5.5, 0, d / 2 + 0.7) + porch.move(5.5, 0, d / 2 + 0.7)
    out = stack(piece, n, h) + rails + roof + porches
    return out.scale(1, 16 / out.size[1][1], 1)


@model("gebouwen", height=24, triangles=900, dirt=0.3)
def street_corner():
    """Three unlike buildings that share a block."""
    green = storeys(
        patchy("#9fb8a4", "#88a390", 2, 0.6),
        9,
        11,
        3,
        3,
        3.2,
        1,
        0,
        (1.2, 1.9),
        0.7,
        border=0.14,
        blinds=0.35,
    )
    a = stack(tube_walls(9, 3.2, 11).paint(green), 6, 3.2, first=5).move(y=4) + tube_walls(9, 4, 11).paint(
        shops(9, 4, "#44544a", columns=3)
    )
    a += ledge(9, 11, 23.2, 0.45, 0.5) + hut(3, 0.3, 3, 23.7)
    plum = storeys(
        courses("#8f4f46", 0.5, 0.9),
        8,
        10,
        3,
        3,
        3.1,
        1,
        0,
        (1.1, 1.7),
        0.75,
        frame="#e4d5b4",
        border=0.13,
        blinds=0.4,
        seed=5,
    )
    b = stack(tube_walls(8, 3.1, 10).paint(plum), 4, 3.1, mirror=False).move(y=4) + tube_walls(
        8, 4, 10
    ).paint(shops(8, 4, "#2f4a5c", columns=3, seed=8))
    b += mansard(8, 10, 16.4, 2.6, courses("#5c6a78", 0.36), 1.2) + ledge(8, 10, 16.2, 0.35, 0.3)
    dorm = attic(1.2, 1.7, 1.1, "#5c6a78").move(0, 16.8, 4.4)
    b += dorm.move(-2.2) + dorm.move(2.2)

    def glass(p, n_):
        u, v = along(p, n_)
        out = mix(
            "#3a6478", "#a9cddb", np.clip(0.2 + 0.5 * step(0, 3.6, v) + 0.3 * (_odd(u, 1.6) - 0.5), 0, 1)
        )
        out[(v > 2.9) | (np.abs((u / 1.6) % 1 - 0.5) > 0.46)] = rgb("#e4e6e2")
        return out

    c = stack(tube_walls(10, 3.3, 9).paint(glass), 3, 3.3, mirror=False).move(y=4) + tube_walls(10, 4, 9).paint(shops(10, 4, "#e4e6e2", columns=4, seed=4))  # fmt: skip
    c += lid(10, 9, 13.9, edge="#e4e6e2") + roof_things(3, 10, 9, 13.9, 2)
    cloth = awning(6.5, 1.4, 0.6, "#c9402f").move(0.2, 3.3, 5.0)
    out = a.move(-9, 0, 0) + (b + cloth).move(-0.45, 0, 0.5) + c.move(8.6, 0, 1.0)
    return out.scale(1, 24 / out.size[1][1], 1)


build("props_town", form="props", relief=9)
