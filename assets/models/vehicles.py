"""Cars that stand and drive beside the track, and the race cars of the paddock."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from bodies import *
from lettering import chequers, written
from parts import *
from workshop import *


def road_paint(colour, doors, lamps, nose, tail, belt):
    """
    Lacquer with door seams, lamps, grille and plates. `doors`: z of the seams from back to front;
    `lamps`: their height; `nose`, `tail`: z of the bumpers; `belt`: height of the windows' lower edge.
    """

    def paint(p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        side, ahead, behind = np.abs(n[:, 0]) > 0.6, n[:, 2] > 0.45, n[:, 2] < -0.45
        # Light from above on the shoulder, the road's shade below it.
        out = mix(colour, WHITE, 0.16 * step(0.6, 0.86, y) * side)
        out = mix(out, mix(colour, BLACK, 0.45), 0.5 * step(0.56, 0.3, y))
        out[side & (np.abs(y - 0.5) < 0.01) & (z > doors[0]) & (z < doors[-1])] *= 0.72
        for d in doors:
            out[side & (np.abs(z - d) < 0.012) & (y > 0.3)] *= 0.3
        for d in doors[:-1]:
            out[side & (np.abs(z - d - 0.17) < 0.085) & (np.abs(y - belt + 0.16) < 0.016)] = rgb(ALU)
        out[y < 0.29] = rgb(DARK)

        # Each lamp narrows toward the middle of the car.
        slim = 0.035 + 0.05 * step(0.4, 0.85, x)
        lamp = (x > 0.44) & (np.abs(y - lamps - 0.03 * step(0.4, 0.85, x)) < slim) & (n[:, 1] < 0.85)
        front = lamp & (z > nose - 0.4)
        out[front] = rgb("#26313a")
        for spot in (0.56, 0.71):
            out[front & (np.hypot(x - spot, y - lamps - 0.01) < 0.042)] = rgb("#f6fbff")
        out[front & (y < lamps + 0.03 * step(0.4, 0.85, x) - slim + 0.016)] = rgb("#f6fbff")
        grille = ahead & (x < 0.4) & (np.abs(y - lamps + 0.02) < 0.055)
        out[grille] = mix(BLACK, "#5b6369", np.abs((y / 0.037) % 1 - 0.5) < 0.16)[grille]
        out[ahead & (x < 0.045) & (np.abs(y - lamps + 0.02) < 0.04)] = rgb(ALU)
        out[ahead & (x < 0.62) & (np.abs(y - 0.37) < 0.06)] = rgb(BLACK)
        out[ahead & (x < 0.26) & (np.abs(y - 0.485) < 0.048)] = rgb(WHITE)

        rear = (x > 0.36) & (np.abs(y - lamps - 0.13) < 0.03 + 0.035 * step(0.4, 0.8, x)) & (z < tail + 0.28)
        out[rear & (n[:, 1] < 0.8)] = rgb("#b51218")
        out[rear & behind & (np.abs(x - 0.6) < 0.05)] = rgb("#ff5a4a")
        out[behind & (x < 0.26) & (np.abs(y - lamps - 0.1) < 0.05)] = rgb(YELLOW)
        out[behind & (x < 0.7) & (np.abs(y - 0.36) < 0.06)] = rgb(DARK)
        return out

    return paint


def cabin(base, top, y0, y1, half, roof_half, colour, posts, glass=GLASS):
    """
    Windows and roof. `base` and `top`: z of the rear and front edge at the belt (y0) and at the roof
    (y1); `posts`: z of the dark posts between the side windows.
    """
    lid = 0.05
    y2 = y1 - lid
    (a, b), (c, d) = base, top

    def ring(y, rear, front, x, cut, bow=0.07):
        return np.array(
            [(x - cut, y, rear), (-x + cut, y, rear), (-x, y, rear + cut), (-x * 1.01, y, (rear + front) / 2),
             (-x, y, front - cut), (-x + cut, y, front), (0, y, front + bow), (x - cut, y, front),
             (x, y, front - cut), (x * 1.01, y, (rear + front) / 2), (x, y, rear + cut)]
        )  # fmt: skip

    t = 0.55  # the glass bulges a little half way up
    shape = skin(
        [
            ring(y0, a, b, half, 0.1),
            ring(
                y0 + t * (y2 - y0),
                a + t * (c - a) - 0.05,
                b + t * (d - b) + 0.05,
                half + t * (roof_half - half) + 0.03,
                0.12,
            ),
            ring(y2, c, d, roof_half, 0.13),
            ring(y1, c + 0.2, d - 0.2, roof_half - 0.13, 0.13, 0.04),
        ]
    ).without("bottom")

    def paint(p, n):
        h = np.clip((p[:, 1] - y0) / (y2 - y0), 0, 1)
        rear, front = a + (c - a) * h, b + (d - b) * h
        x, z = np.abs(p[:, 0]), p[:, 2]
        out = mix(colour, WHITE, 0.1 * (n[:, 1] > 0.7))
        band = (h > 0.05) & (h < 0.93) & (n[:, 1] < 0.93)
        side = np.abs(n[:, 0]) > 0.75
        pane = band & side & (z < front - 0.1) & (z > rear + 0.24)
        end = band & ~side & (x < half + (roof_half - half) * h - 0.1)
        sky = mix(glass, "#b4cddd", 0.08 + 0.6 * step(0.1, 1.0, h + 0.18 * np.sin(2.2 * z + 2.5 * p[:, 0])))
        out[pane | end] = sky[pane | end]
        for post in posts:
            out[pane & (np.abs(z - post) < 0.035)] = rgb(BLACK)
        edge = band & side & ~pane & (z < front - 0.07) & (z > rear + 0.2)
        out[edge | (band & (h < 0.09) & (pane | end))] = rgb(BLACK)
        return out

    return shape.paint(paint).crease(48).detail(1.1)


def mirrors(x, y, z, colour):
    shell = box(0.17, 0.11, 0.09, bevel=0.025).paint(colour).move(x + 0.08, y, z)
    return shell.both()


def lifted(paint, dy):
    """The same paint on a body that stands higher."""
    return lambda p, n: paint(p - (0, dy, 0), n)


def saloon(colour, change=None):
    outline = [
        (-2.16, 0.25), (-2.27, 0.4), (-2.3, 0.62), (-2.25, 0.88), (-2.17, 1.0), (-1.6, 1.04),
        (0.9, 0.98), (1.55, 0.91), (2.0, 0.79), (2.2, 0.69), (2.29, 0.54), (2.28, 0.38), (2.18, 0.25),
    ]  # fmt: skip
    axles = (-1.34, 1.42)
    paint = road_paint(colour, (-0.93, 0.02, 0.97), 0.65, 2.3, -2.3, 0.96)
    body = car_body(outline, 1.84, axles, 0.34, over(paint, change) if change else paint)
    top = cabin((-1.78, 1.05), (-0.98, 0.3), 0.98, 1.5, 0.8, 0.63, colour, (-0.02, -0.93))
    return body + top + on_axles(axles, 0.34, 0.69) + mirrors(0.82, 0.98, 0.7, colour)


@model("c_sedan", height=1.5, triangles=900, dirt=0.25)
def sedan():
    return saloon("#2f6fae")


@model("c_taxi", height=1.5, triangles=900, dirt=0.25)
def taxi():
    def band(out, p, n):
        side = (np.abs(n[:, 0]) > 0.6) & (np.abs(p[:, 1] - 0.7) < 0.09) & (p[:, 2] < 1.0) & (p[:, 2] > -1.0)
        chequers(out, side, p[:, 2], p[:, 1] - 0.61, 0.09, YELLOW)

    def sign(p, n):
        u, v = along(p, n)
        out = colour_of("#fff6d0", p, n)[:, :3].copy()
        out[(np.abs(n[:, 2]) > 0.5) & written("TAXI", u, v, (0, 0.09), 0.105)] = rgb(BLACK)
        return out

    car = saloon("#f5b81c", band).scale(1, 0.91, 1)
    return car + box(0.62, 0.17, 0.2, bevel=0.03).paint(sign).detail(1.4).move(0, 1.34, -0.3)


def light_bar(width, y, z, left="#2458ff", right="#2458ff"):
    """Lamps of police and fire brigade across the roof."""

    def paint(p, n):
        out = mix(left, right, p[:, 0] < 0)
        out = mix(out, "#cfe0ff", 0.6 * step(0.3, 0.0, np.abs(np.abs(p[:, 0]) / width * 4 - 1)))
        out[np.abs(p[:, 0]) < width * 0.1] = rgb("#e8ebee")
        out[p[:, 1] < 0.03] = rgb(BLACK)
        return out

    return box(width, 0.12, 0.26, bevel=0.03).paint(raw(paint)).move(0, y, z)


@model("c_police", height=1.5, triangles=900, dirt=0.2)
def police():
    def stripes_of(out, p, n):
        side = np.abs(n[:, 0]) > 0.6
        slant = ((p[:, 2] + p[:, 1] * 0.9) / 0.42) % 1
        band = side & (p[:, 2] > -2.0) & (p[:, 2] < 1.75) & (np.abs(p[:, 1] - 0.58) < 0.12)
        out[band] = mix("#1d3fae", "#f04a1e", slant > 0.5)[band]
        u, _ = along(p, n)
        out[side & written("POLICE", u, p[:, 1], (0.02 * np.sign(n[:, 0]), 0.81), 0.13)] = rgb("#1d3fae")
        bonnet = (n[:, 1] > 0.8) & (p[:, 2] > 1.0) & (np.abs(np.abs(p[:, 0]) - 0.45) < 0.07)
        out[bonnet] = rgb("#1d3fae")

    return saloon("#eef0f2", stripes_of).scale(1, 0.925, 1) + light_bar(1.1, 1.375, -0.3)


@model("c_sedan_sports", height=1.5, triangles=900, dirt=0.2)
def sports():
    """Long bonnet, falling roof, a wing on the boot."""
    colour = "#c3202a"
    outline = [
        (-2.12, 0.25), (-2.24, 0.4), (-2.29, 0.66), (-2.24, 0.94), (-2.14, 1.08), (-1.6, 1.1),
        (0.7, 1.0), (1.45, 0.93), (2.0, 0.78), (2.24, 0.64), (2.33, 0.5), (2.32, 0.36), (2.2, 0.24),
    ]  # fmt: skip
    axles = (-1.36, 1.45)

    def racing(out, p, n):
        top = (n[:, 1] > 0.6) & (np.abs(np.abs(p[:, 0]) - 0.2) < 0.09)
        out[top] = rgb("#f4f4f0")
        side = (np.abs(n[:, 0]) > 0.6) & (p[:, 1] < 0.36)
        out[side] = rgb(BLACK)

    paint = over(road_paint(colour, (-0.62, 0.72), 0.62, 2.33, -2.29, 0.98), racing)
    body = car_body(outline, 1.92, axles, 0.37, paint, round_front=0.34, round_back=0.2)
    top = cabin((-2.0, 0.85), (-0.82, 0.1), 1.0, 1.5, 0.82, 0.6, BLACK, (-0.62,))
    wing = box(1.5, 0.05, 0.3, bevel=0.015).paint(BLACK).move(0, 1.27, -2.08)
    stay = box(0.06, 0.22, 0.16).paint(BLACK).move(0.5, 1.06, -2.05).both()
    return (
        body
        + top
        + wing
        + stay
        + on_axles(axles, 0.37, 0.72, 0.25, "#c9a04a", 7)
        + mirrors(0.84, 1.0, 0.5, BLACK)
    )


@model("c_hatchback_sports", height=1.5, triangles=900, dirt=0.2)
def hatchback():
    colour = "#f2f2ee"
    outline = [
        (-1.82, 0.25), (-1.92, 0.4), (-1.96, 0.62), (-1.94, 0.88), (-1.88, 1.0), (-1.5, 1.02),
        (0.8, 0.97), (1.35, 0.91), (1.72, 0.8), (1.92, 0.68), (2.0, 0.52), (1.99, 0.37), (1.88, 0.25),
    ]  # fmt: skip
    axles = (-1.2, 1.25)

    def trim(out, p, n):
        side = np.abs(n[:, 0]) > 0.6
        out[side & (np.abs(p[:, 1] - 0.42) < 0.05) & (np.abs(p[:, 2]) < 0.82)] = rgb(ORANGE)
        out[(np.abs(n[:, 2]) > 0.4) & (np.abs(p[:, 1] - 0.74) < 0.014) & (p[:, 2] > 0)] = rgb(ORANGE)

    paint = over(road_paint(colour, (-0.7, 0.72), 0.65, 2.0, -1.96, 0.95), trim)
    body = car_body(outline, 1.82, axles, 0.34, paint)
    top = cabin((-1.9, 0.98), (-1.52, 0.2), 0.97, 1.47, 0.8, 0.66, "#24282d", (-0.7,))
    lip = box(1.18, 0.05, 0.36, bevel=0.015).paint(ORANGE).move(0, 1.45, -1.55)
    return (
        body + top + lip + on_axles(axles, 0.34, 0.69, 0.22, "#c9a04a", 7) + mirrors(0.82, 0.97, 0.62, ORANGE)
    )


@model("c_suv", height=1.9, triangles=900, dirt=0.6)
def offroader():
    """Upright and square, a rack on its roof and the spare wheel behind."""
    colour = "#5f7a4a"
    outline = [
        (-2.02, 0.42), (-2.1, 0.55), (-2.12, 0.8), (-2.1, 1.1), (-2.05, 1.2), (-1.5, 1.22),
        (0.95, 1.19), (1.6, 1.15), (2.0, 1.09), (2.12, 1.0), (2.16, 0.78), (2.15, 0.55), (2.05, 0.42),
    ]  # fmt: skip
    axles = (-1.3, 1.32)

    def guards(out, p, n):
        out[p[:, 1] < 0.37] = rgb(DARK)

    paint = over(road_paint(colour, (-0.85, 0.05, 0.95), 0.72, 2.16, -2.12, 0.98), guards)
    body = car_body(
        outline,
        1.88,
        axles,
        0.41,
        lifted(paint, 0.2),
        shoulder=0.8,
        round_front=0.1,
        round_back=0.06,
        belt=1.1,
    )
    top = cabin((-2.06, 0.95), (-1.96, 0.55), 1.18, 1.8, 0.84, 0.75, "#eceae2", (-0.02, -0.85))
    rack = box(1.25, 0.05, 1.9).paint(stripes(DARK, "#5b6066", 0.19, "z")).move(0, 1.83, -0.75) + box(
        0.9, 0.17, 0.6, bevel=0.03
    ).paint("#b08a4a").move(0.05, 1.73, -1.0).move(y=0)
    spare = one_wheel(ALU, 5).turn(90).move(0.1, 0.62, -2.08)
    return (
        body + top + rack + spare + on_axles(axles, 0.41, 0.7, 0.26, ALU, 5) + mirrors(0.86, 1.2, 0.72, DARK)
    )


@model("c_suv_luxury", height=1.9, triangles=900, dirt=0.15)
def luxury():
    """Long, dark and smooth, with bright trim."""
    colour = "#2a2338"
    outline = [
        (-2.32, 0.36), (-2.43, 0.5), (-2.46, 0.78), (-2.42, 1.08), (-2.34, 1.2), (-1.7, 1.24),
        (1.0, 1.18), (1.75, 1.12), (2.2, 1.01), (2.4, 0.88), (2.47, 0.68), (2.46, 0.48), (2.34, 0.36),
    ]  # fmt: skip
    axles = (-1.5, 1.5)

    def bright(out, p, n):
        side = np.abs(n[:, 0]) > 0.6
        out[side & (np.abs(p[:, 1] - 0.32) < 0.018) & (np.abs(p[:, 2]) < 1.0)] = rgb("#dfe3e6")
        mouth = (n[:, 2] > 0.45) & (np.abs(p[:, 0]) < 0.42) & (np.abs(p[:, 1] - 0.66) < 0.15)
        out[mouth] = mix("#11131a", "#dfe3e6", np.abs((p[:, 0] / 0.084) % 1 - 0.5) < 0.2)[mouth]

    paint = over(road_paint(colour, (-1.05, 0.02, 1.05), 0.74, 2.47, -2.46, 1.0), bright)
    body = car_body(outline, 1.98, axles, 0.41, lifted(paint, 0.18), shoulder=0.8, belt=1.1)
    top = cabin((-2.26, 1.12), (-1.62, 0.32), 1.18, 1.86, 0.86, 0.7, colour, (-0.02, -1.05))
    rail = tube([(0.68, 1.84, -1.5), (0.7, 1.88, -0.6), (0.68, 1.84, 0.2)], 0.022, 4).paint("#dfe3e6").both()
    return body + top + rail + on_axles(axles, 0.41, 0.74, 0.26, ALU, 8) + mirrors(0.88, 1.18, 0.78, colour)


@model("c_van", height=1.9, triangles=900, dirt=0.35)
def van():
    """A people carrier: one volume, glass all round."""
    colour = "#c9d4da"
    outline = [
        (-2.34, 0.28), (-2.42, 0.42), (-2.44, 0.7), (-2.43, 1.0), (-2.4, 1.12), (-1.7, 1.13),
        (1.3, 1.1), (1.8, 1.03), (2.12, 0.93), (2.3, 0.8), (2.38, 0.6), (2.37, 0.4), (2.27, 0.28),
    ]  # fmt: skip
    axles = (-1.5, 1.55)

    def rail(out, p, n):
        side = np.abs(n[:, 0]) > 0.6
        out[side & (np.abs(p[:, 1] - 0.86) < 0.012) & (p[:, 2] < -0.1) & (p[:, 2] > -2.1)] *= 0.35
        out[side & (np.abs(p[:, 1] - 0.45) < 0.05) & (np.abs(p[:, 2]) < 1.1)] = rgb(TEAL)

    paint = over(road_paint(colour, (-0.9, 0.2, 1.15), 0.7, 2.38, -2.44, 1.0), rail)
    body = car_body(outline, 1.92, axles, 0.35, lifted(paint, 0.1), shoulder=0.7, belt=1.0, round_back=0.08)
    top = cabin((-2.38, 1.5), (-2.26, 0.72), 1.1, 1.9, 0.86, 0.74, colour, (0.2, -0.9))
    return body + top + on_axles(axles, 0.35, 0.72) + mirrors(0.88, 1.12, 1.1, DARK)


@model("c_truck", height=3, triangles=900, dirt=0.35)
def lorry():
    """The team's lorry: a long box with a swoosh."""

    def side(p, n):
        u, v = along(p, n)
        out = mix("#f4f4f2", "#dfe2e4", np.abs((u / 0.9) % 1 - 0.5) < 0.012)
        wall = np.abs(n[:, 0]) > 0.5
        z = p[:, 2]
        wave = 1.25 + 0.75 * step(-3.2, 2.0, z) + 0.12 * np.sin(z * 1.5)
        out[wall & (v < wave)] = rgb(ORANGE)
        out[wall & (np.abs(v - wave - 0.14) < 0.05)] = rgb("#26355c")
        back = n[:, 2] < -0.5
        out[back & (np.abs(p[:, 0]) < 0.014)] = rgb(DARK)
        out[back & (np.abs(np.abs(p[:, 0]) - 0.35) < 0.025)] = rgb(GREY)
        disc = wall & (np.hypot(z + 1.9, v - 2.2) < 0.42)
        chequers(out, disc, z + 1.9, v - 2.2, 0.14)
        return out

    load = (
        box(2.4, 2.2, 5.3, bevel=0.04)
        .move(0, 0.8, -1.15)
        .paint(side)
        .detail(0.8)
        .detail(0.2, "bottom")
        .detail(0.3, "top")
    )
    cab = lorry_cab(ORANGE, 1.62, 3.5, 2.72)
    hood = extrude([(1.7, 2.68), (3.0, 2.68), (1.75, 2.98)], 1.9, bevel=0.03).turn(-90).paint(ORANGE)
    wheels = on_axles((2.75, -2.0, -2.95), 0.46, 0.86, 0.3, ALU, 8)
    return load + cab + hood + chassis(-3.8, 1.7) + wheels


@model("c_delivery", height=3, triangles=900, dirt=0.35)
def delivery():
    """A parcel van: a tall rounded box with a short nose."""
    colour = "#3b6fb5"
    outline = [
        (-2.85, 0.45), (2.6, 0.42), (2.78, 0.55), (2.8, 1.15), (2.62, 1.42), (2.2, 1.55),
        (1.75, 2.55), (1.45, 2.88), (1.0, 3.0), (-2.7, 3.0), (-2.85, 2.85),
    ]  # fmt: skip

    def paint(p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        side, ahead, back = np.abs(n[:, 0]) > 0.6, n[:, 2] > 0.35, n[:, 2] < -0.5
        out = mix(colour, WHITE, (y > 2.0) & (y < 2.12))
        out = mix(out, mix(colour, BLACK, 0.5), 0.6 * step(0.9, 0.45, y))
        sky = mix(GLASS, "#a9cadb", 0.1 + 0.6 * step(1.5, 2.6, y + 0.15 * np.sin(p[:, 0] * 2)))
        pane = ahead & (y > 1.62) & (y < 2.5) & (x < 0.95)
        pane |= side & (y > 1.55) & (y < 2.35) & (z > 0.75) & (z < 2.1 - (y - 1.55) * 0.45)
        out[pane] = sky[pane]
        out[side & (np.abs(np.abs(z - 1.25) - 0.62) < 0.014) & (y > 0.6)] *= 0.4
        # A parcel with its tape.
        u, _ = along(p, n)
        v = y - 1.55
        parcel = side & (np.abs(z + 1.15) < 0.52) & (np.abs(v) < 0.4)
        out[parcel] = rgb("#d9a25c")
        out[parcel & ((np.abs(z + 1.15) < 0.075) | (np.abs(v - 0.14) < 0.03))] = rgb("#f6ead2")
        out[ahead & (np.abs(y - 0.92) < 0.1) & (np.abs(x - 0.78) < 0.17)] = rgb("#f6fbff")
        grille = ahead & (np.abs(y - 0.95) < 0.12) & (x < 0.5)
        out[grille] = mix(BLACK, "#6a7076", np.abs((y / 0.08) % 1 - 0.5) < 0.18)[grille]
        out[(ahead | back) & (y < 0.7)] = rgb(DARK)
        out[(ahead | back) & (np.abs(y - 0.6) < 0.055) & (x < 0.26)] = rgb(YELLOW)
        out[back & (x < 0.014) & (y > 0.75)] = rgb(BLACK)
        out[back & (np.abs(x - 0.92) < 0.07) & (np.abs(y - 1.2) < 0.25)] = rgb("#d8201c")
        return out

    body = (
        extrude(outline, 2.15, bevel=0.09)
        .turn(-90)
        .paint(paint)
        .crease(45)
        .detail(0.2, "bottom")
        .detail(0.4, "top")
    )
    glass = box(0.1, 0.36, 0.18, bevel=0.03).paint(DARK).move(1.17, 1.6, 1.95).both()
    return body + glass + on_axles((-1.75, 1.85), 0.4, 0.8, 0.28, ALU, 8)


@model("c_firetruck", height=3, triangles=900, dirt=0.2)
def fire_engine():
    red = "#cf1f1c"

    def body_paint(p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        out = colour_of(red, p, n)[:, :3].copy()
        side, back = np.abs(n[:, 0]) > 0.6, n[:, 2] < -0.5
        door = (side & (np.abs(((z + 3.4) / 1.22) % 1 - 0.5) < 0.44) | back & (x < 0.7)) & (
            np.abs(y - 1.72) < 0.66
        )
        out[door] = mix("#d5dadd", "#9aa2a8", np.abs((y / 0.12) % 1 - 0.5) < 0.14)[door]
        slant = (z + y) / 0.36
        band = side & (np.abs(y - 0.94) < 0.09)
        out[band] = mix("#f6e23a", WHITE, np.floor(slant) % 2)[band]
        out[back & (x > 0.75)] = mix("#f6e23a", red, np.floor((x + y) / 0.22) % 2)[back & (x > 0.75)]
        return out

    load = (
        box(2.35, 1.8, 4.9, bevel=0.05)
        .move(0, 0.78, -0.95)
        .paint(body_paint)
        .detail(0.2, "bottom")
        .detail(0.4, "top")
    )

    def crew(out, p, n):
        side = (np.abs(n[:, 0]) > 0.6) & (np.abs(p[:, 1] - 0.94) < 0.09)
        out[side] = mix("#f6e23a", WHITE, np.floor((p[:, 2] + p[:, 1]) / 0.36) % 2)[side]

    cab = lorry_cab(red, 1.45, 3.3, 2.55)
    rail = box(0.06, 0.14, 5.4).paint(ALU).move(0.24, 0, 0)
    rungs = box(0.5, 0.03, 5.4).paint(stripes(ALU, "#40464c", 0.17, "z"))
    ladder = (rail.both() + rungs.move(y=0.06)).turn(-2.0, "x").move(0.3, 2.72, -0.4)
    reel = cylinder(0.26, 0.8, 10).turn(90, "z").move(-0.25, 2.74, -2.4).paint(stripes(RED, "#7d1412", 0.08))
    wheels = on_axles((2.5, -2.0), 0.47, 0.84, 0.3, ALU, 8)
    blue = light_bar(1.7, 2.54, 2.55)
    return load + cab + ladder + reel + blue + chassis(-3.4, 1.5) + wheels


@model("c_cone", height=0.75, triangles=900, dirt=0.2, detail=0.6)
def cone():
    foot = box(0.46, 0.045, 0.46, bevel=0.015).paint("#26282c")

    def bands(p, n):
        out = mix(ORANGE, WHITE, (np.abs(p[:, 1] - 0.3) < 0.065) | (np.abs(p[:, 1] - 0.54) < 0.05))
        return out

    profile = [(0.185, 0.04), (0.175, 0.07), (0.155, 0.09), (0.036, 0.735), (0.026, 0.75)]
    body = lathe(profile, 18).crease(60).paint(bands).paint(BLACK, lambda c, n: c[1] > 0.745)
    return foot.without("bottom") + body.without("bottom")


def race_wheel(r, w, colour, covered):
    """Wide slick with a coloured band; its outside toward +x."""

    def face(p, n):
        d, a = np.hypot(p[:, 0], p[:, 2]) / r, np.arctan2(p[:, 2], p[:, 0])
        spoke = np.abs((a * 9 / (2 * np.pi)) % 1 - 0.5) < 0.16
        out = mix("#141619", colour if covered else "#b9bfc5", spoke | (d < 0.16) | (d > 0.57))
        if covered:
            out = mix(colour, "#14161a", np.abs(((a + d * 1.6) * 3 / (2 * np.pi)) % 1 - 0.5) < 0.2)
        out[d < 0.1] = rgb("#d0202a")
        out[d > 0.64] = rgb("#1e1f22")
        out[np.abs(d - 0.8) < 0.035] = rgb("#f2c41c")
        return out

    b = 0.05
    profile = [
        (r - b, 0),
        (r, b),
        (r, w - b),
        (r - b, w),
        (r * 0.64, w),
        (r * 0.6, w - 0.05),
        (0.04, w - 0.02),
    ]
    tyre = lathe(profile, 20).crease(50).paint(face).paint("#1e1f22", "bottom").detail(0.3, "bottom")
    return tyre.turn(-90, "z").move(0, r, 0)


def wing(spans, profile):
    """An aerofoil across the car. `spans`: (x, shift y, shift z, size); profile of (z, y), from its tail over the top."""
    return skin([[(x, y + v * s, z + u * s) for u, v in profile] for x, y, z, s in spans])


FOIL = [(0.2, 0.0), (-0.2, 0.04), (-0.5, 0.16), (-0.2, 0.09), (0.2, 0.07), (0.5, 0.0)]


def race_car(colour, second, number, future=False):
    """
    A single-seater. `future`: its driver sits below a canopy, its wheels are covered and a fin runs over
    its back.
    """

    def livery(p, n):
        x, y, z = p[:, 0], p[:, 1], p[:, 2]
        ax, side = np.abs(x), np.abs(n[:, 0]) > 0.5
        out = mix(colour, mix(colour, BLACK, 0.35), step(0.5, 0.15, y) * 0.6)
        flash = np.abs(y - 0.36 - 0.13 * z - 0.05 * np.sin(z * 3)) < 0.05
        out[side & flash & (z < 1.4)] = rgb(second)
        out[(n[:, 1] > 0.5) & (ax < 0.05 + 0.03 * (z > 1)) & (z > 0.7)] = rgb(second)
        plate = (n[:, 1] > 0.4) & (np.hypot(x / 1.0, (z - 1.42) / 1.25) < 0.145)
        out[plate] = rgb(WHITE)
        out[plate & written(number, x, -(z - 1.42) / 1.25, (0, 0), 0.15)] = rgb(BLACK)
        u, _ = along(p, n)
        fin = side & (y > 0.66) & (z < -0.6)
        out[fin & written(number, u, y, (1.12 * np.sign(x), 0.8), 0.2)] = rgb(WHITE)
        out[y < 0.13] = rgb("#1b1d21")
        return out

    def pod_paint(p, n):
        out = livery(p, n)
        u, _ = along(p, n)
        side = n[:, 0] > 0.5
        out[side & (np.abs(p[:, 1] - 0.4) < 0.11) & (np.abs(p[:, 2] + 0.35) < 0.42)] = rgb(WHITE)
        bars = side & (np.abs(p[:, 1] - 0.4) < 0.055) & (np.abs(p[:, 2] + 0.35) < 0.34)
        out[bars & (np.abs((p[:, 2] / 0.17) % 1 - 0.5) < 0.36)] = rgb(colour)
        return out

    nose = [
        (0.1, 0.3, 0.48, -2.2), (0.2, 0.12, 0.58, -1.6), (0.35, 0.08, 0.66, -0.7), (0.37, 0.08, 0.68, 0.1),
        (0.31, 0.1, 0.64, 0.75), (0.21, 0.15, 0.5, 1.45), (0.15, 0.17, 0.35, 2.1), (0.1, 0.17, 0.26, 2.42),
    ]  # fmt: skip
    hull = skin([hoop(w, a, b, z, 12) for w, a, b, z in nose]).crease(60).paint(livery)
    seat = lambda c, n: n[1] > 0.5 and -0.4 < c[2] < 0.55 and abs(c[0]) < 0.3

    pod = [(0.1, 0.12, 0.3, -1.75), (0.26, 0.1, 0.44, -1.1), (0.34, 0.1, 0.58, -0.35), (0.32, 0.2, 0.62, 0.3)]
    pods = skin(
        [hoop(w, a, b, z, 10, 4) + (0.42 + 0.1 * k**0.5, 0, 0) for k, (w, a, b, z) in enumerate(pod)]
    )
    pods = pods.crease(50).paint(pod_paint).paint(BLACK, "front").both()
    back = [
        (0.03, 0.42, 0.6, -2.15),
        (0.08, 0.4, 0.82, -1.6),
        (0.15, 0.4, 1.02, -0.95),
        (0.14, 0.5, 1.17, -0.42),
    ]
    if future:
        back = [
            (0.02, 0.42, 1.14, -2.2),
            (0.06, 0.4, 1.17, -1.6),
            (0.12, 0.4, 1.12, -0.95),
            (0.15, 0.5, 1.02, -0.35),
        ]
    cover = skin([hoop(w, a, b, z, 10, 2.3) for w, a, b, z in back]).crease(60).paint(livery)
    cover = cover if future else cover.paint(BLACK, "front")
    floor = extrude(
        [
            (-0.5, -2.0),
            (0.5, -2.0),
            (0.82, -1.1),
            (0.84, 0.3),
            (0.4, 0.75),
            (-0.4, 0.75),
            (-0.84, 0.3),
            (-0.82, -1.1),
        ],
        0.05,
    )
    floor = floor.turn(90, "x").paint("#1b1d21").detail(0.3).move(y=0.09)

    ends = [(-0.95, 0.05, -0.22, 0.8), (-0.62, 0.02, -0.1, 1), (-0.2, 0, 0, 1), (0.2, 0, 0, 1), (0.62, 0.02, -0.1, 1), (0.95, 0.05, -0.22, 0.8)]  # fmt: skip

    def wing_paint(p, n):
        return mix(colour, second, np.abs(p[:, 0]) > 0.62)

    low = [(z * 0.42, y * 0.5) for z, y in FOIL]
    front = wing(ends, low).move(0, 0.1, 2.42) + wing(ends, [(z * 0.55, y * 0.75) for z, y in low]).move(
        0, 0.17, 2.2
    )
    fence = (
        extrude([(-0.36, 0), (0.16, 0), (0.16, 0.1), (-0.3, 0.26)], 0.03)
        .turn(-90)
        .move(0.95, 0.08, 2.2)
        .both()
    )
    span = [(-0.52, 0, 0, 1), (0, 0, 0, 1), (0.52, 0, 0, 1)]
    rear = wing(span, [(z * 0.4, y * 0.5) for z, y in FOIL]).move(0, 0.86, -2.16)
    rear += wing(span, [(z * 0.24, y * 0.6) for z, y in FOIL]).move(0, 0.95, -2.36)
    plate = (
        extrude([(-2.52, 0.42), (-2.05, 0.42), (-1.9, 0.62), (-1.92, 1.04), (-2.52, 1.08)], 0.03)
        .turn(-90)
        .move(0.53)
        .both()
    )
    wings = front.paint(wing_paint).crease(50) + rear.paint(colour).crease(50) + (fence + plate).paint(second)

    helmet = ball(0.15, 12, 7).move(0, 0.63, -0.05)

    def visor(p, n):
        out = mix(second, colour, np.abs(p[:, 0]) < 0.045)
        out[(p[:, 2] > 0.0) & (np.abs(p[:, 1] - 0.79) < 0.04)] = rgb("#16202a")
        return out

    if future:
        dome = [
            (0.1, 0.5, 0.68, -0.75),
            (0.25, 0.5, 0.98, -0.4),
            (0.28, 0.5, 1.0, 0.0),
            (0.23, 0.5, 0.86, 0.5),
            (0.06, 0.5, 0.62, 0.95),
        ]
        glass = lambda p, n: mix(
            "#15222e", "#9cc8dd", 0.1 + 0.8 * step(0.6, 1.0, p[:, 1] + 0.08 * np.sin(p[:, 2] * 6))
        )
        top = skin([hoop(w, a, b, z, 10, 2) for w, a, b, z in dome]).crease(80).paint(glass)
    else:
        halo = tube(
            [(0.25, 0.66, -0.32), (0.27, 0.86, -0.1), (0.2, 0.91, 0.28), (0, 0.9, 0.46)], 0.028, 5
        ).both()
        post = tube([(0, 0.6, 0.66), (0, 0.9, 0.46)], 0.02, 4)
        rest = box(0.44, 0.16, 0.2, bevel=0.03).move(0, 0.62, -0.32)
        top = (
            (halo + post).paint("#1b1d21").crease(80)
            + rest.paint("#22252a")
            + helmet.paint(visor).detail(1.4)
        )
    mirror = box(0.16, 0.08, 0.05, bevel=0.015).move(0.46, 0.72, 0.42) + tube(
        [(0.3, 0.62, 0.4), (0.44, 0.75, 0.42)], 0.012, 3
    )
    top += mirror.paint(second).both()

    arms = [((0.18, 0.44, 1.62), (0.7, 0.44, 1.5)), ((0.18, 0.24, 1.7), (0.7, 0.24, 1.5)), ((0.18, 0.3, 1.3), (0.7, 0.26, 1.48)),
            ((0.12, 0.46, -1.9), (0.66, 0.46, -1.72)), ((0.12, 0.28, -1.5), (0.66, 0.26, -1.7)), ((0.12, 0.28, -2.0), (0.66, 0.26, -1.74))]  # fmt: skip
    rods = sum(tube(a, 0.018, 4, caps=False) for a in arms).paint("#1b1d21").both()
    wheels = race_wheel(0.36, 0.32, second, future).move(0.64, 0, 1.5) + race_wheel(
        0.36, 0.4, second, future
    ).move(0.58, 0, -1.72)
    out = hull.paint("#15171a", seat) + pods + cover + floor + wings + top + rods + wheels.both()
    tall = 1.2 / out.size[1][1]
    return out.scale(1, tall, 1)


@model("k_raceCarRed", height=1.2, triangles=2500, dirt=0.1, detail=1.1)
def race_red():
    return race_car("#d0161c", "#f4f4f0", "7")


@model("k_raceCarOrange", height=1.2, triangles=2500, dirt=0.1, detail=1.1)
def race_orange():
    return race_car("#ff6a10", "#1d2430", "22", future=True)


@model("k_raceCarGreen", height=1.2, triangles=2500, dirt=0.1, detail=1.1)
def race_green():
    return race_car("#0f6b45", "#f2c41c", "4")


build("vehicles")
