"""What buildings of several groups share: rows of windows, hipped roofs, stacked storeys, awnings."""
import numpy as np
from paints import *
from paints import _hash as hashed

from shapes import *


def storeys(
    wall,
    w,
    d,
    nx,
    nz,
    storey,
    count,
    y0=0.0,
    size=(1.2, 1.6),
    sill=0.9,
    frame=WHITE,
    border=0.1,
    bars=1,
    shutter=None,
    blinds=0.3,
    band=None,
    glass=GLASS,
    seed=1,
    bare=None,
):
    """
    Rows of windows on a house of w by d around the origin: nx on its front and back, nz on its sides.
    Some have a blind, every pane reflects the sky. `band`: colour of a ledge over each storey; `bare`: a
    function of (side wall?, column, row) that tells where there is no window.
    """

    def paint(p, n):
        out = colour_of(wall, p, n)[:, :3].copy()
        side = np.abs(n[:, 0]) > np.abs(n[:, 2])
        u, v = along(p, n)
        wide, number = np.where(side, d, w), np.where(side, nz, nx)
        c = (u + wide / 2) / wide * np.maximum(number, 1)
        i = np.clip(np.floor(c), 0, np.maximum(number, 1) - 1)
        j = np.clip(np.floor((v - y0) / storey), 0, count - 1)
        x, y = np.abs(c - i - 0.5) * wide / np.maximum(number, 1), v - y0 - j * storey - sill
        up = (np.abs(n[:, 1]) < 0.5) & (number > 0)
        if bare:
            up &= ~bare(side, i, j)
        if band:
            level = (v - y0) % storey
            on = (np.abs(n[:, 1]) < 0.5) & (v > y0 - 0.2) & (v < y0 + count * storey + 0.2)
            out[on & ((level < 0.12) | (level > storey - 0.16))] = rgb(band)
        half, tall = size[0] / 2, size[1]
        if shutter:
            leaf = up & (x < half * 1.95) & (y > -0.02) & (y < tall + 0.02)
            slats = np.abs((v / 0.22) % 1 - 0.5) < 0.14
            out[leaf] = mix(shutter, mix(shutter, BLACK, 0.35), slats * 0.6)[leaf]
        out[up & (x < half + border) & (y > -border) & (y < tall + border)] = rgb(frame)
        pane = up & (x < half) & (y > 0) & (y < tall)
        if bars:
            pane &= np.abs(
                ((x if bars % 2 else x + half / bars) / (size[0] / (bars + 1)) + 0.5) % 1 - 0.5
            ) * size[0] / (bars + 1) > min(border * 0.4, 0.05)
        own = hashed(
            np.column_stack([i + 11 * side, j, np.sign(n[:, 2] + n[:, 0]) + 1]).astype(np.int64), seed
        )
        t = y / tall
        sky = mix(glass, "#9dbdd2", np.clip(0.08 + 0.62 * step(-0.2, 1.1, t + 0.5 * (own - 0.5)), 0, 1))
        drawn = (own < blinds) & (t > 0.25 + 1.8 * own)
        sky[drawn] = mix("#d9d3c4", "#b9b2a2", own * 3 % 1)[drawn]
        out[pane] = sky[pane]
        ledge = up & (x < half + 1.8 * border) & (np.abs(y + 1.5 * border) < 0.55 * border)
        out[ledge] = rgb(frame) * 0.8
        return out

    return paint


def hip_roof(w, d, rise, over=0.5, thick=0.2, paint=TILE, trim=WHITE):
    """A roof that slopes to all four sides; its ridge lies along the longer side."""
    x, z = w / 2 + over, d / 2 + over
    rx, rz = max(x - z, 0), max(z - x, 0)
    rings = [
        [(a * s, y, b * t) for s, t in ((1, -1), (-1, -1), (-1, 1), (1, 1))]
        for a, b, y in ((x, z, -thick), (x, z, 0), (rx, rz, rise))
    ]
    roof = skin(rings, caps=False) + polygons(rings[0][::-1])
    return roof.paint(trim).paint(paint, lambda c, n: 0.1 < n[1] and c[1] > 0.01)


def prism(outline, h, y=0):
    """A level outline of (x, z) pulled up, without a floor: for plans that aren't boxes."""
    ring = np.array([(x, y, z) for x, z in outline], float)
    if normal_of(ring)[1] < 0:
        ring = ring[::-1]
    return skin([ring, ring + (0, h, 0)]).without("bottom")


def tube_walls(w, h, d):
    """Four walls alone."""
    return box(w, h, d).without("top").without("bottom")


def stack(piece, n, h, first=None, mirror=True):
    """
    Storeys on top of each other that share one picture, with the shade of one of them: of the middle one,
    or of `first`. Every other one is mirrored, so that blinds and dirt don't repeat; not so where a
    neighbour darkens one side.
    """
    first = n // 2 if first is None else first
    order = sorted(range(n), key=lambda k: abs(k - first))
    return sum(((piece.mirror() if mirror and k % 2 else piece).move(y=k * h) for k in order), Shape())


def lid(w, d, y, paint="#8f8c86", edge=None, high=0.9, thick=0.35):
    """A flat roof behind a low parapet, on top of walls that end at y."""
    edge = edge or WHITE
    o, i = [(w / 2, d / 2)], [(w / 2 - thick, d / 2 - thick)]

    def ring(a, b, level):
        return np.array([(a, level, b), (a, level, -b), (-a, level, -b), (-a, level, b)])

    (a, b), (c, e) = o[0], i[0]
    roof = skin([ring(a, b, y), ring(a, b, y + high), ring(c, e, y + high), ring(c, e, y)], caps=False)
    floor = polygons(ring(c, e, y))
    return roof.paint(edge) + floor.paint(paint).detail(0.3)


def ledge(w, d, y, out=0.35, high=0.4, paint=WHITE):
    """A cornice around a house."""
    return box(w + 2 * out, high, d + 2 * out).paint(paint).detail(0.5).move(y=y)


def chimney(x, y, z, h=1.6, paint=None, size=0.75):
    stack = box(size, h, size).without("bottom").without("top").paint(paint or courses(BRICK_DARK, 0.25))
    cap = box(size + 0.2, 0.18, size + 0.2).paint(STONE).move(y=h)
    pot = cylinder(size * 0.22, 0.35, 6).without("bottom").paint(TILE).move(y=h + 0.18)
    return (stack + cap + pot).move(x, y, z)


def awning(w, deep, drop, a, b="#f4f4f0", band=0.5):
    """A striped cloth over a shop, falling from y = 0 toward +z."""
    cloth = extrude([(0, 0), (0, -0.06), (deep, -drop - 0.3), (deep, -drop)], w).turn(-90)
    return cloth.without("back").paint(stripes(a, b, band))


def shops(w, h, frame, columns=4, seed=3, board=None):
    """A paint for the ground floor of a front: lit shop windows with goods, a board over them."""
    signs = ("#e9e5df", "#c9402f", "#2f5d8c", "#3f7a5c", "#e8b23a", "#2b2f36")

    def paint(p, n):
        u, v = along(p, n)
        out = colour_of(frame, p, n)[:, :3].copy()
        pitch = w / columns
        i = np.floor((u + w / 2) / pitch)
        x = np.abs((u + w / 2) / pitch - i - 0.5) * pitch
        own = hashed(np.column_stack([i, i * 0, i * 0]).astype(np.int64), seed)
        up = np.abs(n[:, 1]) < 0.5
        sign = up & (x < pitch / 2 - 0.2) & (v > h - 1.0) & (v < h - 0.42)
        tint = np.array([rgb(c) for c in signs])[(own * 5.99).astype(int)]
        out[sign] = rgb(board) if board else tint[sign]
        pane = up & (x < pitch / 2 - 0.2) & (v > 0.5) & (v < h - 1.12)
        # Warm rooms behind glass; what is for sale makes a soft darker row along the foot.
        t = (v - 0.5) / (h - 1.6)
        inside = mix(mix("#e9cf9a", "#b9c6c9", own), "#f6ecd2", step(0.3, 1, t))
        goods = step(0.45, 0.25, t + 0.25 * noise(np.column_stack([u * 1.3, u * 0, u * 0]), seed))
        inside = mix(inside, tint, 0.55 * goods)
        out[pane] = inside[pane]
        glare = pane & (np.abs((u - v * 0.6) % pitch - 0.8) < 0.25)
        out[glare] = mix(out, "#ffffff", 0.35)[glare]
        out[pane & (x < 0.05)] = rgb(frame) * 0.9
        return out

    return paint


def lattice(w, d, h, n, sill, bays, deep=0.35, pier=0.6, band=STONE, post=None, y=0.0):
    """
    The skin of an office building: sills and piers before a core of glass (part "glas"). `bays`: on the
    front and on the sides.
    """
    post = post or band
    high = n * h
    glass = tube_walls(w - 2 * deep, high, d - 2 * deep).paint(mirror(high)).detail(0.12).part("glas")
    belt = box(w - 0.3 * deep, sill, d - 0.3 * deep).without("top").paint(band).detail(0.2, "bottom")
    belts = stack(belt, n, h)
    bar = box(pier, high, deep).without("back").without("bottom").without("top").paint(post).detail(0.5)
    rows = Shape()
    for wide, far, number, turns in ((w, d, bays[0], (0, 180)), (d, w, bays[1], (90, 270))):
        for k in range(1, number):
            one = bar.move((k / number - 0.5) * wide, 0, far / 2 - deep / 2)
            rows += sum((one.turn(t) for t in turns), Shape())
    corner = tube_walls(pier, high, pier).paint(post).detail(0.5)
    for z in (d / 2 - pier / 2, pier / 2 - d / 2):
        rows += corner.move(w / 2 - pier / 2, 0, z).both()
    return (glass + belts + rows).move(y=y)


def mirror(high=30.0):
    """Glass where the game doesn't put its own: the sky mirrored in it."""
    return lambda p, n: mix("#2b3f50", "#7fa3b8", step(0, high * 1.3, p[:, 1]))


def facade(w, h, spots, wall, frame=WHITE, border=0.12, split=(2, 2), gap=0.09, out=0.05, sill=True):
    """
    An upright wall in the x-y plane that looks to +z, with windows of part "glas" before it. `spots`:
    (middle, foot, width, height); `split`: into how many panes.
    """

    def paint(p, n):
        result = colour_of(wall, p, n)[:, :3].copy()
        for x, y, a, b in spots:
            du, dv = np.abs(p[:, 0] - x), np.abs(p[:, 1] - y - b / 2)
            result[(du < a / 2 + border) & (dv < b / 2 + border)] = rgb(frame)
            # Dark behind the panes, bright between them.
            i, j = ((p[:, 0] - x) / a + 0.5) * split[0], ((p[:, 1] - y) / b) * split[1]
            bar = (np.abs(i % 1 - 0.5) * a / split[0] > a / split[0] / 2 - gap) | (
                np.abs(j % 1 - 0.5) * b / split[1] > b / split[1] / 2 - gap
            )
            result[(du < a / 2) & (dv < b / 2) & ~bar] = rgb(GLASS)
            if sill:
                result[(du < a / 2 + 1.7 * border) & (np.abs(p[:, 1] - y + 1.5 * border) < 0.5 * border)] = (
                    rgb(frame) * 0.8
                )
        return result

    x = w / 2
    face = polygons([(-x, 0, 0), (x, 0, 0), (x, h, 0), (-x, h, 0)]).paint(paint) if h else None
    panes = []
    for x, y, a, b in spots:
        sx, sy = split
        pw, ph = (a - gap * (sx - 1)) / sx, (b - gap * (sy - 1)) / sy
        for i in range(sx):
            for j in range(sy):
                l, f = x - a / 2 + i * (pw + gap), y + j * (ph + gap)
                panes.append([(l, f, out), (l + pw, f, out), (l + pw, f + ph, out), (l, f + ph, out)])
    glass = polygons(*panes).paint(mirror(h or 15)).detail(0.1).part("glas") if panes else Shape()
    return (face or Shape()) + glass, paint


def grid(columns, rows, size, x0, dx, y0, dy):
    """Places for `facade`: columns and rows of equal windows."""
    return [(x0 + i * dx, y0 + j * dy, *size) for j in range(rows) for i in range(columns)]
