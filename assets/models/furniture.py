"""What stands along a race track: stands, garages, boards, masts, flags."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from lettering import chequers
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


def inside(shape):
    """The same faces, seen from within: for rooms."""
    return Shape(f.copy(p=f.p[::-1], q=f.q[::-1], ids=f.ids[::-1]) for f in shape.faces)


class Terrace:
    """
    Steps with rows of seats that rise away from the track. `front`: z of its foremost edge; `cuts`:
    lengthwise pieces, for a stand that is bent.
    """

    def __init__(self, width, rows, front=2.6, floor=1.5, up=0.56, back=0.98, gangways=2):
        self.width, self.rows, self.front, self.floor, self.up, self.back = (
            width,
            rows,
            front,
            floor,
            up,
            back,
        )
        self.rear, self.top = front - 0.55 - rows * back, floor + rows * up
        self.gangways = [width * ((k + 1) / (gangways + 1) - 0.5) for k in range(gangways)]

    def steps(self, seats, panels, cuts=1):
        """`seats`: two colours, drawn in blocks; `panels`: two colours of the parapet."""
        front, floor, up = self.front, self.floor, self.up
        outline = [(front, 0), (front, floor + 0.75), (front - 0.16, floor + 0.75), (front - 0.16, floor)]
        z, y = front - 0.75, floor
        for _ in range(self.rows):
            outline += [(z, y), (z, y + up)]
            y, z = y + up, z - self.back
        outline += [(self.rear, y), (self.rear, 0)]
        piece = self.width / cuts
        base = (
            extrude(outline, piece)
            .turn(-90)
            .without("bottom")
            .row(cuts, x=piece)
            .move((piece - self.width) / 2)
        )
        base = base.without(lambda c, n: abs(n[0]) > 0.9 and abs(c[0]) < self.width / 2 - 0.1)

        def paint(p, n):
            x, h, d = p[:, 0], p[:, 1], p[:, 2]
            out = mix(CONCRETE, mix(CONCRETE, DARK, 0.35), noise(p / 1.7, 3) * 0.6)
            bare = np.min([np.abs(x - g) for g in self.gangways], axis=0) < 0.5
            seat = np.abs((x / 0.55) % 1 - 0.5) < 0.4
            row = (n[:, 2] > 0.5) & (d < front - 0.3)
            level = (h - floor) % up
            block = np.floor(x / 2.75 + np.floor((h - floor) / up) * 0.5) % 3 == 0
            out[row & ~bare & seat & (level > 0.1)] = mix(seats[0], seats[1], block)[
                row & ~bare & seat & (level > 0.1)
            ]
            out[row & bare & (np.abs(level - up / 2) < 0.05)] = rgb(YELLOW)
            wall = (n[:, 2] > 0.5) & (d > front - 0.1)
            out[wall & (h > 0.45)] = mix(panels[0], panels[1], (np.abs((x / 4.25 + 0.5) % 1 - 0.5) < 0.2))[
                wall & (h > 0.45)
            ]
            out[wall & (h > floor + 0.6)] = rgb(ALU)
            return out

        return base.paint(paint).detail(0.3, "top").detail(0.1, "back")

    def side(self, colour="#dfe3e6"):
        """A side wall under a sloping steel edge."""
        front, rear, top, floor = self.front, self.rear, self.top, self.floor
        outline = [(rear, 0), (rear, top + 1.3), (front - 5, top - 0.6), (front, floor + 0.9), (front, 0)]

        def panels(p, n):
            _, v = along(p, n)
            edge = floor + 0.9 + (front - p[:, 2]) * (top + 0.4 - floor) / (front - rear)
            out = mix(colour, "#a8b0b8", step(0.4, 1.5, edge - v) * 0.4)
            out[np.abs((p[:, 2] / 1.4) % 1 - 0.5) < 0.02] = rgb(GREY)
            out[v < 0.9] = rgb(SLATE)
            return out

        wall = extrude(outline, 0.14, bevel=0.03).turn(-90).paint(panels).detail(0.6)
        return wall.move(x=self.width / 2 + 0.05).both()

    def people(self, seed, number):
        return crowd(self.rows, self.up, self.back, self.floor + self.up + 0.04, self.front - 1.15, self.width,
                     self.gangways, 0.62, seed, number)  # fmt: skip


def cladding(band, low, high=0.35):
    """The back of a stand: upright sheets over a dark foot, with a band of colour around height `low`."""

    def paint(p, n):
        u, v = along(p, n)
        out = mix("#d7dade", "#b9bec4", np.abs((u / 0.5) % 1 - 0.5) < 0.08)
        out[v < 1.0] = rgb(SLATE)
        out[np.abs(v - low) < high] = rgb(band)
        return out

    return paint


@model("k_grandStandCovered", height=10, triangles=2500, place=False, dirt=0.4, detail=1.3)
def covered_stand():
    t = Terrace(17.0, 8)
    width, front, rear = t.width, t.front, t.rear
    wall = box(width + 0.3, 8.9, 0.25, bevel=0.05).move(z=rear - 0.1).paint(cladding(ORANGE, 8.1)).detail(0.5)
    # The roof hangs from the back: a thin wing that rises to the front, on five ribs.
    wing = [
        (rear - 0.5, 8.75), (rear - 0.4, 8.45), (front - 3, 9.2),
        (front + 0.1, 9.66), (front + 0.2, 10.0), (front - 3.2, 9.6),
    ]  # fmt: skip
    roof = extrude(wing, width + 0.9).turn(-90)

    def sheet(p, n):
        seam = np.abs((p[:, 0] / 1.12) % 1 - 0.5) < 0.035
        out = mix("#eef0f0", "#c4cacd", seam)
        out[n[:, 1] < 0] = mix("#dfe2e3", "#b7bdc2", seam)[n[:, 1] < 0]
        return out

    roof = roof.paint(sheet).detail(0.45).paint(ORANGE, lambda c, n: n[2] > 0.6)
    rib = extrude([(rear, 7.2), (front - 2.6, 9.1), (front - 2.6, 9.24), (rear, 8.6)], 0.16).turn(-90)
    ribs = rib.paint(SLATE).move(x=-width / 2 + 0.5).row(5, x=(width - 1) / 4)
    return t.steps((BLUE, BLUE), (ORANGE, WHITE)) + wall + t.side() + roof + ribs + t.people(4, 84)


@model("k_grandStandAwning", height=10, triangles=2500, place=False, dirt=0.4, detail=1.3)
def awning_stand():
    """Four vaults of striped cloth that hang from masts behind the seats."""
    t = Terrace(17.0, 8)
    front, rear, bay = t.front, t.rear, t.width / 4
    wall = (
        box(t.width + 0.3, t.top + 1.3, 0.22, bevel=0.05)
        .move(z=rear - 0.1)
        .paint(cladding(RED, 5.4, 0.3))
        .detail(0.5)
    )
    arch = np.linspace(-1, 1, 9)

    def rib(z, y, rise):
        low = np.column_stack([arch * bay / 2, y + rise * (1 - arch**2), np.full(9, z)])
        return np.concatenate([low, low[::-1] + (0, 0.05, 0)])

    cloth = skin(
        [rib(rear - 0.5, 7.75, 1.15), rib((front + rear) / 2, 7.7, 1.3), rib(front - 0.4, 8.15, 1.25)]
    )

    def striped(p, n):
        out = mix("#f6f2ea", RED, np.floor(p[:, 0] / (bay / 8) + 0.5) % 2)
        out[np.abs(n[:, 2]) > 0.8] = rgb(RED)
        return out * np.where(n[:, 1:2] < -0.2, 0.9, 1)

    vaults = cloth.crease(60).paint(striped).row(4, x=bay).move(-1.5 * bay)
    mast = tube([(0, 0, rear - 0.45), (0, 10, rear - 0.45)], (0.16, 0.09), 6)
    stay = tube([(0, 9.9, rear - 0.45), (0, 8.16, front - 0.5)], 0.035, 3)
    beam = tube([(0, 7.72, rear - 0.4), (0, 7.68, (front + rear) / 2), (0, 8.13, front - 0.42)], 0.07, 4)
    frame = (mast + stay + beam).paint(WHITE).row(5, x=bay).move(-2 * bay)
    return t.steps((RED, "#e8e4dc"), (RED, WHITE)) + wall + t.side() + vaults + frame + t.people(9, 78)


@model("k_grandStandRound", height=9, triangles=2500, place=False, dirt=0.4, detail=1.3)
def round_stand():
    """Curved around the bend, open to the sky, with flags along its rim."""
    t = Terrace(16.4, 9, front=0.2, gangways=2)
    wall = (
        box(t.width / 8, t.top + 1.25, 0.25).paint(cladding(TEAL, 5.6, 0.5)).detail(0.6).row(8, x=t.width / 8)
    )
    wall = wall.move(-t.width * 7 / 16, 0, t.rear - 0.1).without(
        lambda c, n: abs(n[0]) > 0.9 and abs(c[0]) < 7.8
    )
    pole = tube([(0, t.top, t.rear - 0.3), (0, 9, t.rear - 0.3)], 0.05, 4).paint(WHITE)
    colours = (ORANGE, TEAL, YELLOW, RED)

    def pennant(colour):
        sheet = inside(skin([[(0.02 + 1.5 * s, 7.9 + 0.22 * s, 0.09 * np.sin(5 * s) + d) for d in (-0.01, 0.01)]
                      + [(0.02 + 1.5 * s, 8.95 - 0.22 * s, 0.09 * np.sin(5 * s) + d) for d in (0.01, -0.01)]
                      for s in (0, 0.5, 1)]))  # fmt: skip
        return sheet.move(z=t.rear - 0.3).paint(colour)

    flags = sum((pole + pennant(colours[k % 4])).move(-7.8 + 2.4 * k) for k in range(7))
    seats = t.steps((TEAL, "#e9b53a"), (TEAL, WHITE), cuts=8)
    r = 30.0

    def curve(p):
        a, d = p[:, 0] / r, r - p[:, 2]
        return np.column_stack([d * np.sin(a), p[:, 1], r - d * np.cos(a)])

    everything = (seats + wall + t.side("#cfe0e4") + flags + t.people(5, 84)).bend(curve)
    return everything.move(z=2.7 - everything.size[1][2])


def racer(colour):
    """A single-seater as it stands in its garage, nose to +z: few triangles."""

    def lacquer(p, n):
        out = mix(colour, WHITE, (np.abs(p[:, 0]) < 0.09) | (p[:, 2] > 2.0))
        out[p[:, 1] < 0.14] = rgb(BLACK)
        return out

    hull = [
        (0.2, 0.1, -1.9),
        (0.24, 0.42, -1.5),
        (0.26, 0.62, -0.5),
        (0.28, 0.4, 0.5),
        (0.16, 0.28, 1.5),
        (0.1, 0.14, 2.35),
    ]
    body = skin([[(w, 0.1, z), (w, 0.1 + h, z), (-w, 0.1 + h, z), (-w, 0.1, z)] for w, h, z in hull]).without(
        "bottom"
    )
    pods = box(1.3, 0.42, 1.5).move(0, 0.1, -0.6).without("bottom")
    wings = box(1.8, 0.06, 0.42).move(0, 0.14, 2.25) + box(1.0, 0.3, 0.32).move(0, 0.75, -2.1)
    tyre = cylinder(0.33, 0.36, 8).turn(-90, "z").move(0.58, 0.33).paint(RUBBER)
    tyre = tyre.paint(lambda p, n: mix(RUBBER, ALU, np.hypot(p[:, 1] - 0.33, p[:, 2]) < 0.2), "left")
    return (body + pods + wings).paint(lacquer) + (tyre.move(z=-1.5) + tyre.move(z=1.45)).both()


def mechanic(colour, k):
    """Stands upright: the figure of the stands on long legs."""
    legs = skin([oval(0.15, 0.12, 4, 0), oval(0.21, 0.16, 4, 0.88)], caps=False)
    legs = legs.paint(
        lambda p, n: mix(mix(colour, BLACK, 0.25), DARK, (np.abs(p[:, 0]) < 0.025) | (p[:, 1] < 0.09))
    )
    return sitting(colour, SKINS[k % 4], HAIRS[k % 4]).scale(0.85, 1.0, 0.9).move(y=0.86) + legs


@model("k_pitsGarage", height=5.6, triangles=800, dirt=0.3, detail=1.5, place=False)
def garage():
    """Two open boxes with a race car and its crew, below a lounge with a balcony."""
    w, front, rear, tall = 9.4, 3.9, -4.3, 3.55
    bay, post = 4.1, 0.4
    middle, depth = (bay + post) / 2, 4.6

    def shell(p, n):
        u, v = along(p, n)
        out = mix("#e6e8e9", "#c9cdd1", np.abs((u / 1.57) % 1 - 0.5) < 0.012)
        out[v < 0.35] = rgb(SLATE)
        out[(v > 3.05) & (np.abs(n[:, 1]) < 0.5)] = rgb("#2c3138")
        ahead = n[:, 2] > 0.5
        out[ahead & (np.abs(v - 3.32) < 0.1)] = rgb(ORANGE)
        out[ahead & (v < 3.0) & (v > 0.35)] = rgb("#3a4048")
        sleeve = ahead & (np.abs(v - 1.6) < 0.42)
        out[sleeve] = mix(ORANGE, WHITE, np.floor((u + v) / 0.2) % 2)[sleeve]
        door = (n[:, 2] < -0.5) & (v < 2.7) & (np.abs(np.abs(u) - 2.3) < 1.5)
        out[door] = mix(ORANGE, "#b8480a", np.abs((v / 0.3) % 1 - 0.5) < 0.08)[door]
        return out

    walls = (
        box(w, tall, front - rear)
        .move(z=(front + rear) / 2)
        .without("bottom")
        .without("front")
        .without("top")
    )
    fronts = [(-w / 2, -w / 2 + post), (-post / 2, post / 2), (w / 2 - post, w / 2)]
    face = polygons(*[[(a, 0.12, front), (b, 0.12, front), (b, 3.0, front), (a, 3.0, front)] for a, b in fronts],
                    [(-w / 2, 3.0, front), (w / 2, 3.0, front), (w / 2, tall, front), (-w / 2, tall, front)],
                    [(-w / 2, 0, front), (w / 2, 0, front), (w / 2, 0.12, front), (-w / 2, 0.12, front)])  # fmt: skip

    def room(p, n):
        """Lit from lamps in the ceiling; cupboards, screens and tyres along the back wall."""
        x, y, z = p[:, 0], p[:, 1], p[:, 2]
        out = mix("#f1f2f2", "#c3c8cd", step(2.2, 0.4, y))
        back = n[:, 2] > 0.5
        chest = back & (y < 1.05)
        out[chest] = mix(ORANGE, "#b34505", np.abs((y / 0.26) % 1 - 0.5) > 0.42)[chest]
        out[chest & (np.abs((x / 0.82) % 1 - 0.5) > 0.47)] = rgb(DARK)
        out[back & (np.abs(y - 1.08) < 0.04)] = rgb(DARK)
        screen = back & (np.abs(y - 1.9) < 0.3) & (np.abs((x / 1.3) % 1 - 0.5) < 0.36)
        out[screen] = mix("#16324a", "#63c1e8", noise(p * 7, 4) > 0.6)[screen]
        out[back & (np.abs(y - 2.62) < 0.14)] = rgb(ORANGE)
        floor = n[:, 1] > 0.5
        out[floor] = mix("#a9b0b6", "#8b9298", step(1.0, -0.7, z))[floor]
        out[floor & (np.abs(np.abs(x) - 1.55) < 0.05)] = rgb(ORANGE)
        roof = n[:, 1] < -0.5
        out[roof] = rgb("#8c949b")
        out[roof & (np.abs(np.abs(x) - 0.9) < 0.12)] = rgb("#ffffff")
        side = np.abs(n[:, 0]) > 0.5
        out[side & (np.abs(y - 1.2) < 0.12)] = rgb(ORANGE)
        return out

    hall = (
        inside(box(bay, 2.88, depth).move(y=0.12))
        .without(lambda c, n: n[2] < -0.5)
        .paint(raw(room))
        .detail(0.6)
        .detail(2, "front")
        .detail(0.5, "bottom")
    )
    hall = hall.move(-middle, 0, front - depth / 2) + hall.move(middle, 0, front - depth / 2)

    # Above: lounge, balcony behind glass, a roof that reaches out.
    def lounge(p, n):
        u, v = along(p, n)
        out = colour_of("#e6e8e9", p, n)[:, :3].copy()
        pane = (np.abs(n[:, 1]) < 0.5) & (np.abs(v - 0.85) < 0.68) & (np.abs((u / 1.55) % 1 - 0.5) < 0.47)
        sky = mix(GLASS, "#9dbdd0", 0.15 + 0.6 * step(0.3, 1.4, v + 0.15 * np.sin(u)))
        out[pane & (n[:, 2] > -0.5)] = sky[pane & (n[:, 2] > -0.5)]
        return out

    top = (
        box(w, 1.75, 5.6)
        .paint(lounge)
        .detail(0.5, "back")
        .without("bottom")
        .without("top")
        .move(0, tall, rear + 2.8)
    )
    deck = box(w, 0.1, 2.8).without("bottom").paint(CONCRETE).detail(0.3).move(0, tall - 0.06, front - 1.3)
    rail = box(w, 0.85, 0.06).without("bottom").move(0, tall, front - 0.1)

    def glass(p, n):
        out = mix("#a9c6d2", "#d5e4ea", step(0.2, 0.8, p[:, 1] - tall + 0.1 * np.sin(p[:, 0])))
        out[np.abs((p[:, 0] / 1.55) % 1 - 0.5) < 0.02] = rgb(DARK)
        out[p[:, 1] > tall + 0.79] = rgb(ALU)
        return out

    rail = rail.paint(glass)
    roof = box(w, 0.3, 8.0).paint("#eceeee").detail(0.25).move(0, 5.3, -0.35)
    roof = roof.paint(ORANGE, "front").detail(4, "front")
    props = (
        box(0.14, 1.75, 0.14).without("bottom").without("top").paint(DARK).move(w / 2 - 0.2, tall, 3.3).both()
    )
    guests = sum(
        mechanic(SHIRTS[k], k).move(x, tall - 0.15, front - 0.75)
        for k, x in ((0, -3.2), (1, -2.4), (5, 1.3), (3, 3.4))
    )
    crew = mechanic(ORANGE, 1).turn(70).move(-3.75, 0.12, 2.5) + mechanic(ORANGE, 2).turn(-60).move(
        3.3, 0.12, 2.9
    )
    car = racer(ORANGE).move(-middle, 0.12, front - 2.75)
    stack = cylinder(0.33, 1.2, 8).paint(stripes(RUBBER, "#3c3d40", 0.1, "y")).without("bottom")
    tyres = stack.move(0.75, 0.1, 2.9) + stack.move(1.45, 0.1, 2.75) + stack.move(0.75, 0.1, 2.15)
    return (
        (walls.paint(shell).detail(0.5) + face.paint(shell))
        + hall
        + top
        + deck
        + rail
        + roof
        + props
        + guests
        + crew
        + car
        + tyres
    )


@model("k_pitsOffice", height=7, triangles=800, dirt=0.3, detail=1.4, place=False)
def office():
    """Race control: a white block, and above it the glazed room from which the race is watched."""
    w = 8.8

    def ground(p, n):
        u, v = along(p, n)
        out = mix("#e9ebeb", "#cdd1d4", np.abs((u / 1.46) % 1 - 0.5) < 0.012)
        ahead = n[:, 2] > 0.5
        pane = ahead & (np.abs(v - 1.35) < 1.05) & (np.abs(u + 2.3) < 1.5)
        out[pane] = mix(GLASS, "#9dbdd0", 0.1 + 0.5 * step(0.4, 2.4, v))[pane]
        out[pane & (np.abs((u / 1.0) % 1 - 0.3) < 0.04)] = rgb(WHITE)
        board = ahead & (np.abs(v - 1.7) < 0.85) & (np.abs(u - 1.9) < 1.75)
        out[board] = rgb(BLACK)
        line = board & (np.abs(u - 1.9) < 1.6) & (np.abs((v / 0.28) % 1 - 0.5) < 0.26)
        out[line & (noise(np.column_stack([u * 7, np.floor(v / 0.28) * 3, u * 0]), 5) > 0.42)] = rgb(
            "#ffb300"
        )
        out[v < 0.25] = rgb(SLATE)
        chequers(out, (v > 3.0) & (np.abs(n[:, 1]) < 0.5), u, v - 3.0, 0.22)
        return out

    low = box(w, 3.44, 7.4).without("bottom").paint(ground).detail(0.25, "top").detail(0.5, "back")
    # The room leans out over the front, so that nothing glares.
    ring = lambda y, out: np.array(
        [
            (w / 2 + out, y, -3.4),
            (-w / 2 - out, y, -3.4),
            (-w / 2 - out, y, 3.9 + out * 3),
            (w / 2 + out, y, 3.9 + out * 3),
        ]
    )
    view = skin([ring(3.44, -0.25), ring(3.75, -0.25), ring(5.5, -0.02), ring(5.7, -0.02)])

    def glazing(p, n):
        u, v = along(p, n)
        out = colour_of("#e9ebeb", p, n)[:, :3].copy()
        pane = (np.abs(n[:, 1]) < 0.6) & (np.abs(v - 4.62) < 0.88) & (n[:, 2] > -0.5)
        sky = mix(GLASS, "#a9cadb", 0.1 + 0.65 * step(3.8, 5.4, v + 0.25 * np.sin(u * 0.9)))
        out[pane] = sky[pane]
        out[pane & (np.abs((u / 1.42) % 1 - 0.5) < 0.03)] = rgb(WHITE)
        return out

    view = view.without("top").paint(glazing).detail(0.4, "bottom").detail(0.5, "back")
    roof = (
        box(w, 0.28, 8.1, bevel=0.06)
        .paint("#eceeee")
        .paint(ORANGE, "front")
        .detail(0.3, "top")
        .detail(0.3, "bottom")
        .move(0, 5.68, 0.35)
    )
    mast = tube([(2.9, 5.9, -1.6), (2.9, 7.0, -1.6)], 0.05, 5).paint(ALU)
    arms = tube([(2.4, 6.6, -1.6), (3.4, 6.6, -1.6)], 0.03, 4).paint(ALU)
    dish = (
        lathe([(0.08, 0), (0.45, 0.16), (0.5, 0.24), (0.08, 0.08)], 10)
        .turn(60, "x")
        .move(-2.6, 6.25, -1.2)
        .paint(WHITE)
    )
    foot = tube([(-2.6, 5.9, -1.3), (-2.6, 6.35, -1.2)], 0.06, 5).paint(GREY)
    cooler = (
        box(1.5, 0.6, 1.1, bevel=0.05).paint(stripes("#c9cdd0", "#9aa0a6", 0.1, "y")).move(0.3, 5.95, -1.6)
    )
    return low + view + roof + mast + arms + dish + foot + cooler


def tent_cloth(p, n):
    """White with soft shade toward the eaves; the game tints it."""
    return mix("#ffffff", "#dcdcdc", 0.5 * noise(p * (0.9, 0.35, 0.9), 6))


@model("k_tent", height=4.2, triangles=800, dirt=0.15)
def tent():
    """Peaked, open to the front, with a counter."""
    half, eaves = 3.0, 2.35
    profile = [(1.0, eaves), (0.66, eaves + 0.42), (0.36, eaves + 0.9), (0.13, eaves + 1.45), (0.03, 4.15)]
    roof = skin([[(s * half, y, s * half), (s * half, y, -s * half), (-s * half, y, -s * half), (-s * half, y, s * half)]
                 for s, y in profile], caps=False)  # fmt: skip
    under = polygons(
        [(half, eaves, half), (half, eaves, -half), (-half, eaves, -half), (-half, eaves, half)][::-1]
    )

    def edge(p, n):
        u, v = along(p, n)
        out = np.ones((len(p), 3)) * 0.97
        out[np.abs(v - eaves + 0.17) < 0.035] = 0.55
        return out

    valance = extrude(
        [
            (-half, eaves),
            *[(-half + 6 * k / 12, eaves - (0.22, 0.36)[k % 2]) for k in range(13)],
            (half, eaves),
        ],
        0.03,
    )
    valance = valance.paint(edge).move(z=half).around(4)
    post = (
        box(0.1, eaves, 0.1)
        .without("bottom")
        .without("top")
        .paint("#c9cbcc")
        .move(half - 0.06, 0, half - 0.06)
        .around(4)
    )

    def wall_paint(p, n):
        u, v = along(p, n)
        out = mix("#f4f4f4", "#d0d0d0", step(1.2, 0, v))
        out[np.abs((u / 1.0) % 1 - 0.5) < 0.03] *= 0.82
        return out

    back = box(2 * half - 0.1, eaves, 0.04).paint(wall_paint).detail(0.6).move(z=-half + 0.03)
    side = box(0.04, eaves, 2 * half - 0.1).paint(wall_paint).detail(0.6).move(x=-half + 0.03)
    counter = box(3.4, 1.0, 0.7, bevel=0.03).paint(stripes("#f4f4f4", "#8d8d8d", 0.34)).move(0.6, 0, 1.4)
    finial = ball(0.07, 6, 4).paint("#b9b9b9").move(y=4.07)
    return (
        roof.crease(30).paint(tent_cloth).detail(0.5)
        + under.paint("#bdbdbd").detail(0.2)
        + valance
        + post
        + back
        + side
        + counter
        + finial
    )


@model("k_tentLong", height=4.2, triangles=800, dirt=0.15)
def tent_long():
    """A marquee: gabled, with arched windows and an open end."""
    w, eaves, long = 6.1, 2.5, 8.2

    def walls(p, n):
        u, v = along(p, n)
        out = mix("#f6f6f6", "#dadada", step(0.9, 0.0, v))
        out[np.abs((u / 1.1) % 1 - 0.5) < 0.02] *= 0.85
        side = np.abs(n[:, 0]) > 0.5
        x = np.abs((u / 2.05) % 1 - 0.5) * 2.05
        top = 1.75 + np.sqrt(np.maximum(0, 0.3 - x * x)) * 0.6
        pane = side & (x < 0.55) & (v > 0.9) & (v < top)
        out[pane] = rgb("#6f7a82")
        out[pane & ((x < 0.025) | (np.abs(v - 1.5) < 0.025))] = 1
        out[side & (np.abs(x - 1.02) < 0.03)] = 0.72
        door = (n[:, 2] > 0.5) & (np.abs(u) < 1.75) & (v < 2.4)
        out[door] = mix("#4a4d50", "#6f7275", step(0.2, 2.4, v))[door]
        flap = door & (np.abs(u) > 1.45 - 0.35 * v / 2.4)
        out[flap] = (0.92 - 0.12 * np.sin(u * 15) ** 2)[flap, None]
        return out

    x = w / 2
    house = extrude([(-x, 0), (x, 0), (x, eaves), (0, 4.1), (-x, eaves)], long).without("bottom")
    house = house.without("top").paint(walls)
    over, slope = 0.28, (4.1 - eaves) / x
    low = eaves - over * slope
    outline = [
        (-x - over, low),
        (0, 4.1),
        (x + over, low),
        (x + over, low + 0.09),
        (0, 4.2),
        (-x - over, low + 0.09),
    ]
    roof = extrude(outline, long + 0.5)

    def cover(p, n):
        out = tent_cloth(p, n)
        out[np.abs((p[:, 2] / 2.05) % 1 - 0.5) < 0.02] *= 0.82
        return out

    lip = (
        box(0.05, 0.28, long + 0.4)
        .paint(stripes("#f6f6f6", "#9d9d9d", 0.41, "z"))
        .move(x + over - 0.02, low - 0.24)
        .both()
    )
    peg = tube([(x + 0.1, eaves - 0.1, 0), (x + 0.42, 0, 0)], 0.025, 3).paint("#9a9a9a")
    ropes = sum(peg.move(z=z) for z in (-4, -2, 0, 2, 4)).both()
    return house + roof.paint(cover).detail(0.4) + lip + ropes


def flag(paint):
    """A cloth in the wind along x, on a pole with a golden knob."""
    pole = lathe([(0.055, 0), (0.035, 6.38)], 6).paint("#eef0f0").without("bottom")
    foot = cylinder(0.16, 0.16, 8, 0.03).paint(DARK).without("bottom")
    knob = ball(0.075, 6, 4).move(y=6.35).paint(YELLOW)
    rings = []
    for s in np.linspace(0, 1, 9):
        x, z, droop = 0.04 + 2.35 * s, 0.2 * s**0.7 * np.sin(7.2 * s), 0.24 * s * s
        rings.append([(x, 4.6 - droop, z - 0.012), (x, 4.6 - droop, z + 0.012),
                      (x, 6.2 - droop * 0.7, z + 0.012), (x, 6.2 - droop * 0.7, z - 0.012)])  # fmt: skip
    cloth = inside(skin(rings)).crease(60)

    def dyed(p, n):
        s = (p[:, 0] - 0.04) / 2.35
        c = colour_of(paint, np.column_stack([s * 2.35, p[:, 1] - 4.6 + 0.22 * s * s, p[:, 2]]), n)[:, :3]
        return c * (0.9 + 0.1 * np.cos(7.2 * s + 0.6))[:, None]

    return (pole + foot + knob).detail(0.5) + cloth.paint(dyed).detail(1.1)


@model("k_flagCheckers", height=6.5, triangles=800, dirt=0, place=False)
def flag_checkers():
    def squares(p, n):
        return mix("#f8f8f4", "#17181b", (np.floor(p[:, 0] / 0.392) + np.floor(p[:, 1] / 0.4)) % 2)

    return flag(squares)


def plain_flag(colour, dark):
    """One colour with a broad white stripe and a darker hem."""

    def paint(p, n):
        out = mix(colour, dark, step(1.5, 2.3, p[:, 0]) * 0.5)
        out[np.abs(p[:, 1] - 0.8 - 0.25 * (p[:, 0] - 1.2)) < 0.15] = rgb(WHITE)
        return out

    return flag(paint)


@model("k_flagRed", height=6.5, triangles=800, dirt=0, place=False)
def flag_red():
    return plain_flag("#d8211f", "#a01414")


@model("k_flagGreen", height=6.5, triangles=800, dirt=0, place=False)
def flag_green():
    return plain_flag("#2a9a4a", "#1c6c34")


material("screen", banner=True)


def screen(width, frame=0.14, depth=0.3, case=DARK):
    """A lit board that shows the game's moving pictures, in its case; stands on y = 0, looks to +z."""
    h = width / 2
    back = box(width + 2 * frame, h + 2 * frame, depth, bevel=0.05)

    def paint(p, n):
        out = colour_of(case, p, n)[:, :3].copy()
        out[(n[:, 2] < -0.5) & (np.abs((p[:, 0] / 1.1) % 1 - 0.5) < 0.04)] *= 0.6
        return out

    return back.paint(paint).detail(0.3) + card(width, h).part("screen").move(0, frame, depth / 2 + 0.012)


def tower(colour, dark):
    """Pictures on two sides of a slim pylon, turned toward those who come and those who go."""
    wide = 1.95

    def shaft(p, n):
        u, v = along(p, n)
        out = mix(colour, dark, step(3.2, 0.4, v) * 0.55)
        out[(v > 0.5) & (v < 4.2) & (np.abs(((v - np.abs(u) * 0.8) / 0.9) % 1 - 0.5) < 0.16)] = rgb(WHITE)
        out[v < 0.35] = rgb(DARK)
        return out

    pylon = skin(
        [
            [(0.62, y, -0.72), (-0.62, y, -0.72), (-b, y, 0.35), (b, y, 0.35)]
            for y, b in ((0, 0.5), (4.5, 0.5))
        ]
    )
    pylon = pylon.without("bottom").paint(shaft).detail(1.6)
    # Three screens above each other on both wings.
    board = box(wide + 0.2, 3.9, 0.2, bevel=0.04).paint(colour).paint(BLACK, "front").detail(0.35)
    for k in range(3):
        board += card(wide, wide / 2).part("screen").move(0, 0.32 + k * 1.13, 0.112)
    wings = sum(board.turn(52 * k).move(0.66 * k, 4.45, -0.05) for k in (1, -1))
    crown = extrude([(-1.5, 0), (1.5, 0), (1.15, 0.5), (-1.15, 0.5)], 1.5, bevel=0.05).move(0, 8.35, -0.1)

    def chequer(p, n):
        u, v = along(p, n)
        out = colour_of(colour, p, n)[:, :3].copy()
        chequers(out, np.abs(n[:, 1]) < 0.5, u, v - 8.35, 0.25)
        return out

    mast = tube([(0, 8.8, -0.1), (0, 9, -0.1)], 0.05, 5).paint(WHITE)
    return pylon + wings + crown.paint(chequer) + mast


@model("k_bannerTowerRed", height=9, triangles=800, dirt=0.15, detail=0.8)
def tower_red():
    return tower("#d42a24", "#7d1412")


@model("k_bannerTowerGreen", height=9, triangles=800, dirt=0.15, detail=0.8)
def tower_green():
    return tower("#2f9a52", "#185a2e")


def legs(height, apart, z=-0.25, r=0.17):
    """Two steel posts with a cross between them and concrete feet."""
    post = tube([(apart / 2, 0, z), (apart / 2, height, z)], r, 6).paint(STEEL)
    foot = box(0.9, 0.35, 0.9, bevel=0.06).without("bottom").paint(CONCRETE).move(apart / 2, 0, z)
    cross = tube([(-apart / 2, 0.6, z), (apart / 2, height - 0.3, z)], 0.045, 4).paint(STEEL)
    return (post + foot).both() + cross.both()


def catwalk(width, y, z=0.75):
    """The bridge below a board, with lamps that shine up at it."""
    floor = box(width, 0.08, 0.8).paint(GREY).detail(0.3).move(0, y, z - 0.2)
    rail = tube([(-width / 2, y + 0.75, z + 0.18), (width / 2, y + 0.75, z + 0.18)], 0.03, 4).paint(YELLOW)
    lamp = (
        box(0.42, 0.16, 0.22, bevel=0.03)
        .paint(DARK)
        .paint("#fff4d0", "top")
        .turn(-30, "x")
        .move(0, y + 0.1, z + 0.35)
    )
    return floor + rail + lamp.row(4, x=width / 4).move(-width * 3 / 8)


@model("k_billboard", height=9, triangles=800, dirt=0.3, detail=0.7)
def billboard():
    return screen(8.7, 0.15, 0.4).move(y=4.35) + legs(4.6, 5.6) + catwalk(8.6, 3.95)


@model("k_billboardDouble_exclusive", height=9, triangles=800, dirt=0.3, detail=0.7)
def billboard_double():
    """Two boards that stand like an open book: one for those who come, one for those who go."""
    board = screen(6.3, 0.13, 0.34)
    boards = sum(board.move(x=3.28 * k).turn(38 * k) for k in (1, -1)).move(0, 5.58, 0.6)
    post = tube([(0, 0, 0), (0, 7.6, 0)], (0.42, 0.3), 10).paint(STEEL)
    foot = cylinder(0.95, 0.4, 10, 0.08).without("bottom").paint(CONCRETE)
    arm = tube([(0.1, 5.75, 0), (4.6, 5.75, -2.9)], 0.11, 5).paint(STEEL)
    brace = tube([(0.2, 4.3, -0.1), (2.8, 5.7, -1.9)], 0.08, 4).paint(STEEL)
    return boards + post + foot + (arm + brace).both()


@model("k_billboardLow", height=9, triangles=800, dirt=0.3, detail=0.7)
def billboard_low():
    """The board near the ground, between two masts with a chequered beam and flags above it."""
    board = screen(8.0, 0.15, 0.35).move(y=0.55)
    mast = lathe([(0.14, 0), (0.1, 9)], 8).paint(WHITE).move(4.33, 0, 0).without("bottom")
    foot = box(0.9, 0.4, 1.6, bevel=0.08).paint(CONCRETE).move(4.33, 0, 0).without("bottom")

    def squares(p, n):
        u, v = along(p, n)
        out = colour_of(ORANGE, p, n)[:, :3].copy()
        chequers(out, (np.abs(v - 6.9) < 0.5) & (np.abs(n[:, 1]) < 0.5), u, v - 6.4, 0.5)
        return out

    beam = box(8.45, 1.5, 0.3, bevel=0.05).move(0, 6.15).paint(squares)
    link = tube([(-3.9, 5.2, 0), (-2.6, 6.2, 0), (-1.3, 5.2, 0), (0, 6.2, 0)], 0.05, 4).paint(STEEL).both()
    cloth = inside(skin([[(0.1 + 1.6 * s, 7.95 + 0.15 * s, z - 0.01), (0.1 + 1.6 * s, 7.95 + 0.15 * s, z + 0.01),
                   (0.1 + 1.6 * s, 8.9 - 0.1 * s, z + 0.01), (0.1 + 1.6 * s, 8.9 - 0.1 * s, z - 0.01)]
                  for s, z in ((0, 0), (0.3, 0.12), (0.65, -0.1), (1, 0.05))])).paint(ORANGE)  # fmt: skip
    return board + (mast + foot).both() + beam + link + cloth.turn(90).move(4.33).both()


@model("k_lightPostLarge", height=13, triangles=800, dirt=0.15, detail=0.8, place=False)
def floodlights():
    """A tapered mast with two rows of lamps that look down at the track."""
    mast = (
        lathe([(0.26, 0.3), (0.12, 12.4)], 8)
        .crease(80)
        .paint(mix_up("#c9ced2", "#9aa2a9", 0, 12))
        .without("bottom")
    )
    foot = lathe([(0.62, 0), (0.62, 0.32), (0.34, 0.55)], 8).paint(CONCRETE).without("bottom")

    def housing(p, n):
        out = colour_of(DARK, p, n)[:, :3].copy()
        ahead = n[:, 2] > 0.5
        d = np.maximum(np.abs(p[:, 0]) / 0.3, np.abs(p[:, 1] - 0.26) / 0.2)
        out[ahead & (d < 1)] = rgb("#e8f0f4")
        out[ahead & (d < 0.62)] = rgb("#ffffff")
        return out

    lamp = box(0.72, 0.52, 0.28, bevel=0.05).paint(raw(housing)).turn(28, "x")
    rows = lamp.row(4, x=0.86).move(-1.29, 12.3, 0.16) + lamp.row(4, x=0.86).move(-1.29, 11.55, 0.22)
    bars = sum(box(3.6, 0.12, 0.14).paint(STEEL).move(0, y, 0) for y in (12.42, 11.68))
    hood = box(3.7, 0.07, 0.75).paint(STEEL).turn(8, "x").move(0, 12.88, 0.22)
    basket = box(2.4, 0.08, 0.8).paint(GREY).move(0, 11.3, -0.1)
    cabinet = box(0.5, 0.95, 0.35, bevel=0.04).paint("#7d8a82").move(0, 0.3, -0.42)
    return mast + foot + rows + bars + hood + basket + cabinet


def mix_up(low, high, y0, y1):
    """From one colour at the foot to another at the top."""
    return lambda p, n: mix(low, high, step(y0, y1, p[:, 1]))


@model("k_lightColored", height=7, triangles=800, dirt=0.1, place=False)
def coloured_light():
    """Four lamps of four colours on a crown, the same from every side."""
    post = lathe([(0.13, 0.25), (0.07, 6.6)], 8).crease(80).paint("#2f353c").without("bottom")
    foot = lathe([(0.3, 0), (0.3, 0.2), (0.17, 0.42)], 8).paint(DARK).without("bottom")
    rings = sum(
        cylinder(0.15, 0.1, 8).paint(c).move(y=y) for y, c in ((2.2, ORANGE), (2.4, WHITE), (2.6, ORANGE))
    )
    out = post + foot + rings

    def glow(colour):
        return raw(lambda p, n: mix(colour, "#ffffff", 0.55 * step(0.3, -0.1, np.abs(p[:, 1] - 0.24))))

    arm = tube([(0, 6.05, 0), (0.4, 6.2, 0), (0.85, 6.2, 0)], 0.04, 5).paint("#2f353c")
    for k, c in enumerate(("#ff3b30", "#ffc21a", "#2fd065", "#2f9dff")):
        bulb = lathe([(0.1, 0), (0.25, 0.12), (0.27, 0.3), (0.16, 0.46)], 8).crease(80).paint(glow(c))
        cap = lathe([(0.19, 0.44), (0.08, 0.58)], 8).paint(DARK)
        out += (arm + (bulb + cap).move(0.85, 5.68)).turn(90 * k + 45)
    top = (
        lathe([(0.12, 6.5), (0.24, 6.65), (0.2, 6.88), (0.05, 7)], 8)
        .crease(80)
        .paint(raw(mix_up("#ffe9b0", "#ffffff", 6.5, 7)))
    )
    return out + top


@model("k_overheadRoundColored", height=12.3, triangles=800, dirt=0.1, detail=0.8, place=False)
def arch():
    """Spans the road along x; the inner faces of its legs lie 0.632 of its height from the middle."""
    inner, thick, deep = 0.632 * 12.3, 1.0, 1.3
    foot = 12.3 - inner - thick
    spots = [(inner, 0.0), (inner, foot / 2)] + [
        (inner * np.cos(a), foot + inner * np.sin(a)) for a in np.linspace(0, np.pi, 21)
    ] + [(-inner, foot / 2), (-inner, 0.0)]  # fmt: skip
    rings = []
    for x, y in spots:
        d = np.array((x, max(0.0, y - foot))) if y > foot else np.array((np.sign(x), 0.0))
        d = d / np.linalg.norm(d)
        section = [
            (0, 0.42),
            (0.16, 0.5),
            (0.84, 0.5),
            (1, 0.34),
            (1, -0.34),
            (0.84, -0.5),
            (0.16, -0.5),
            (0, -0.42),
        ]
        rings.append([(x + d[0] * r * thick, y + d[1] * r * thick, z * deep) for r, z in section])
    hoop = skin(rings)
    colours = np.array([rgb(c) for c in (ORANGE, WHITE, TEAL, WHITE, YELLOW, WHITE, RED, WHITE)])

    def bands(p, n):
        a = np.arctan2(np.maximum(p[:, 1] - foot, 0), p[:, 0])
        s = np.where(
            p[:, 1] < foot, np.where(p[:, 0] > 0, p[:, 1] - foot, np.pi * inner + foot - p[:, 1]), a * inner
        )
        out = colours[(np.floor(s / (np.pi * inner / 15)) % 8).astype(int)]
        r = np.where(p[:, 1] > foot, np.hypot(p[:, 0], p[:, 1] - foot), np.abs(p[:, 0])) - inner
        rim = (np.abs(n[:, 2]) > 0.6) & (r < 0.36)
        chequers(out, rim, s, r, 0.18)
        return out

    base = box(1.7, 0.5, 2.2, bevel=0.1).without("bottom").paint(DARK).move(inner + 0.86).both()
    lamp = box(0.5, 0.16, 0.3).paint(raw(lambda p, n: mix(DARK, "#fff6d8", n[:, 1] < -0.5)))
    lamps = sum(lamp.move(x, foot + np.sqrt(inner**2 - x * x) - 0.13) for x in (-3, -1.5, 0, 1.5, 3))
    return hoop.crease(30).paint(bands) + base + lamps


build("furniture")
