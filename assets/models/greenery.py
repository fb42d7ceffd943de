"""What trees, bushes and tufts are made of: leaves painted as small dabs, crowns, boughs, trunks."""
import numpy as np
from paints import *
from paints import _hash as hashed

from shapes import *

# The light within a crown, from its shaded inside to its sunny top: one leaf card for each.
LEVELS = (0.6, 0.7, 0.8, 0.9, 1.0, 1.1)


def dabs(rows, ground=None):
    """
    A paint of small leaves on a flat card, clear around them; later ones lie on top. Each row: x, y,
    direction (radians), length, width, colour.
    """

    def paint(p, n):
        out = np.zeros((len(p), 4))
        out[:, :3] = np.mean([r[5] for r in rows], axis=0) * 0.72
        if ground is not None:
            out[:, 3] = ground(p)
        for x, y, a, length, width, colour in rows:
            dx, dy = p[:, 0] - x, p[:, 1] - y
            near = (np.abs(dx) < length) & (np.abs(dy) < length)
            dx, dy = dx[near], dy[near]
            u = (dx * np.cos(a) + dy * np.sin(a)) / length * 2
            v = (dy * np.cos(a) - dx * np.sin(a)) / width * 2
            inside = (np.abs(v) < (1 - u * u) * (1 + 0.3 * u)) & (np.abs(u) < 1)
            spot = np.flatnonzero(near)[inside]
            half = np.where(v[inside] > 0, 1.05, 0.95) * (0.94 + 0.16 * u[inside])
            out[spot, :3] = np.asarray(colour)[None] * half[:, None]
            out[spot, 3] = 1
        return np.clip(out, 0, 1)

    return raw(paint)


def leaf_card(size, dark, pale, light, seed, leaf=0.2, count=230, narrow=0.5):
    """A round clump of leaves with a ragged edge, lying around the origin and looking to +z."""
    r = np.random.default_rng(seed)
    rows = []
    for k in range(count):
        d, a = np.sqrt(r.random()), r.random() * 2 * np.pi
        edge = 0.5 * (size - 0.6 * leaf) * (0.86 + 0.14 * np.sin(5 * a + seed))
        x, y = edge * d * np.cos(a), edge * d * np.sin(a)
        lift = 0.15 + 0.5 * y / size + 0.3 * k / count + 0.45 * r.random()
        long = leaf * (0.7 + 0.6 * r.random())
        rows.append(
            (
                x,
                y,
                a + r.normal() * 0.8,
                long,
                long * narrow,
                mix(dark, pale, lift) * light * (1 + 0.3 * y / size),
            )
        )
    h = size / 2
    flat = polygons([(-h, -h, 0), (h, -h, 0), (h, h, 0)], [(-h, -h, 0), (h, h, 0), (-h, h, 0)])
    # Gaps near the middle show leaves in the shade, not the sky.
    flat = flat.paint(dabs(rows, lambda p: np.hypot(p[:, 0], p[:, 1]) < 0.33 * size))
    # Folded, so that it is never seen as a line.
    return flat.detail(3).bend(lambda p: p - np.abs(p[:, :1] - p[:, 1:2]) * (0, 0, 0.28))


def leaf_cards(size, dark, pale, seed=1, **about):
    """A clump for each level of light, for all broadleaf trees of a colour."""
    return [leaf_card(size, dark, pale, light, seed + k, **about) for k, light in enumerate(LEVELS)]


def leafy(dark, pale, light, grain=0.22, seed=1):
    """Leaves all over a solid shape: `light` gives 0.4 to 1.1 for points and normals."""

    def paint(p, n):
        best = np.full(len(p), -1.0)
        tone = np.zeros(len(p))
        cell = np.floor(p / grain).astype(np.int64)
        for k in range(27):
            c = cell + (k % 3 - 1, k // 3 % 3 - 1, k // 9 - 1)
            spot = [(c[:, i] + hashed(c, seed + i)) * grain - p[:, i] for i in range(3)]
            way = [hashed(c, seed + 4 + i) - 0.5 for i in range(3)]
            length = np.sqrt(sum(w * w for w in way)) + 1e-6
            along_ = sum(s * w for s, w in zip(spot, way)) / length
            across = np.sqrt(np.maximum(0, sum(s * s for s in spot) - along_**2))
            rank = hashed(c, seed + 8)
            hit = ((along_ / 0.78) ** 2 + (across / 0.4) ** 2 < grain**2) & (rank > best)
            best[hit] = rank[hit]
            tone[hit] = rank[hit]
        shade = np.where(best < 0, 0.72, 1.04)
        return np.clip(mix(dark, pale, 0.1 + 0.75 * tone) * (light(p, n) * shade)[:, None], 0, 1)

    return raw(paint)


class Lumps:
    """The balls (x, y, z, radius) that a crown is thought to be made of: its surface, light and shade."""

    def __init__(self, rows, flat=0.85):
        self.at = np.array(rows, float)[:, :3]
        self.r = np.array(rows, float)[:, 3]
        self.flat = np.array((1, flat, 1))
        self.middle = np.average(self.at, axis=0, weights=self.r**3)
        self.low = (self.at[:, 1] - self.r * flat).min()
        self.high = (self.at[:, 1] + self.r * flat).max()

    def depth(self, p, leave=None):
        """How far a point lies from the nearest ball's skin, in its radii: below 0 inside."""
        d = np.linalg.norm((p[:, None] - self.at) / self.flat, axis=2) / self.r - 1
        if leave is not None:
            d[:, leave] = 9
        return d.min(axis=1)

    def out(self, p):
        """Where the crown looks to: the way its leaves are lit."""
        d = (p[:, None] - self.at) / self.flat
        far = np.linalg.norm(d, axis=2, keepdims=True)
        near = np.exp(-5 * (far / self.r[:, None] - 1).clip(-0.9))
        own = (d / (far + 1e-6) * near).sum(axis=1) / near.sum(axis=1)
        whole = (p - self.middle) / (self.high - self.low)
        n = own * 0.75 + whole * 1.0 + (0, 0.5, 0)
        # Light that bounces off the ground reaches the underside.
        n[:, 1] = np.where(n[:, 1] < 0, n[:, 1] * 0.2, n[:, 1])
        return n / (np.linalg.norm(n, axis=1, keepdims=True) + 1e-9)

    def light(self, p, n=None):
        """0.4 in the folds and under the crown, above 1 on its top."""
        n = self.out(p)
        to = self.at[None] - p[:, None]
        far = np.linalg.norm(to, axis=2)
        facing = np.maximum(0, (to / far[..., None] * n[:, None]).sum(axis=2) + 0.1)
        hidden = np.minimum(1, self.r / np.maximum(far, 0.7 * self.r)) ** 2
        folds = (facing * hidden).sum(axis=1)
        height = (p[:, 1] - self.low) / (self.high - self.low)
        return np.clip(0.84 + 0.2 * height + 0.1 * n[:, 1] - 0.36 * folds, 0.58, 1.12)

    def hull(self, triangles, dark, pale, shrink=0.9, grain=0.22, seed=1):
        """The closed body of the crown, with leaves all over."""
        balls = sum(
            ball(r * shrink, 12, 8).move(y=-r * shrink).scale(*self.flat).move(*at)
            for at, r in zip(self.at, self.r)
        )
        skin_ = balls.melt(self.r.min() * 0.16, triangles, 3)
        return self.lit(skin_.paint(leafy(dark, pale, self.light, grain, seed))).detail(0.45)

    def lit(self, shape):
        return Shape(f.copy(n=self.out(f.p)) for f in shape.faces)

    def cards(self, count, leaves, size, seed, tilt=0.5, least=-9):
        """Clumps of leaves all over the skin, each as light as its place."""
        r = np.random.default_rng(seed)
        spots = []
        total = (self.r**2).sum()
        for b, (at, radius) in enumerate(zip(self.at, self.r)):
            n = max(6, round(2.2 * count * radius**2 / total))
            for k in range(n):
                y = 1 - 2 * (k + 0.5) / n
                a = k * 2.39996 + b
                d = np.array((np.sqrt(1 - y * y) * np.cos(a), y, np.sqrt(1 - y * y) * np.sin(a)))
                p = at + d * radius * self.flat * (0.9 + 0.14 * r.random())
                if self.depth(p[None], b)[0] > -0.06 and p[1] > least:
                    spots.append(p)
        r.shuffle(spots)
        # The most evenly spread ones stay.
        while len(spots) > count:
            s = np.array(spots)
            gap = np.linalg.norm(s[:, None] - s[None], axis=2) + np.eye(len(s)) * 99
            drop = np.unravel_index(gap.argmin(), gap.shape)[0]
            spots.pop(int(drop))
        s = np.array(spots)
        ways, light = self.out(s), self.light(s)
        out = Shape()
        for p, way, bright in zip(s, ways, light):
            level = np.clip(
                np.abs(np.array(LEVELS) - bright - r.normal() * 0.04).argmin(), 0, len(LEVELS) - 1
            )
            c = leaves[level].scale(size * (0.85 + 0.35 * r.random()))
            out += c.aim(way + r.normal(size=3) * tilt, r.normal() * 40).move(*p)
        return self.lit(out)


def bark_paint(colour=BARK, dark=0.45, grain=5):
    return lambda p, n: mix(colour, mix(colour, BLACK, dark), noise(p * (grain, 0.8, grain), 2))


def trunk(path, r, n=6, paint=None):
    return tube(path, r, n, caps=False).paint(paint or bark_paint()).crease(90).detail(0.6)


def to_height(shape, height):
    """Brings a finished tree to its height, foot on the ground."""
    lo, hi = shape.size
    return shape.move(y=-lo[1]).scale(height / (hi[1] - lo[1]))


def broadleaf(height, lumps, cards, hull, leaves, colours, seed, wood, flat=0.85, tilt=0.33, size=1.0):
    """A full crown on its wood."""
    c = Lumps(lumps, flat)
    dark, pale = colours
    crown = c.hull(hull, dark, pale, seed=seed) + c.cards(cards, leaves, size, seed, tilt)
    return to_height(wood + crown, height)


def bough(width, dark, pale, light, seed):
    """
    A spray of needles, 1 m long: a rhombus that lies flat, its foot at the origin, pointing to +z, seen
    from above and folded like a roof.
    """
    r = np.random.default_rng(seed)
    w = width / 2
    rows = []
    for layer in range(2):
        for k in range(11):
            t = (k + 0.5 * layer + 0.25) / 11.5
            for side in (-1, 1):
                a = 0.95 - 0.3 * t + r.normal() * 0.05
                c, up = np.sin(a), np.cos(a)
                # As long as the rhombus has room for it.
                room = w * (1 - (t - 0.42) / 0.58) / (c + w * up / 0.58)
                if t < 0.42:
                    room = min(room, w * (t + 0.06) / 0.42 / max(0.05, c - w * up / 0.42))
                l = room * (0.98 - 0.3 * layer) * (0.8 + 0.2 * r.random())
                x, y = side * c * l * 0.5, t + up * l * 0.5
                tone = 0.35 * t + 0.4 * layer + 0.3 * r.random()
                shade = light * (0.66 + 0.36 * t) * (0.72 + 0.36 * layer)
                rows.append((x, y, np.pi / 2 - side * a, l, 0.085 + 0.05 * l, mix(dark, pale, tone) * shade))
    rows.append((0, 0.84, np.pi / 2, 0.34, 0.07, mix(dark, pale, 0.9) * light))
    kite = polygons([(0, 0, 0), (w, 0.42, 0), (0, 1, 0)], [(0, 0, 0), (0, 1, 0), (-w, 0.42, 0)])
    kite = kite.paint(
        dabs(rows, lambda p: np.abs(p[:, 0]) < w * 0.3 * np.sin(np.pi * np.clip(p[:, 1], 0, 1)))
    )
    return kite.turn(-90, "x").bend(
        lambda p: np.column_stack([p[:, 0], p[:, 1] - 0.45 * np.abs(p[:, 0]), -p[:, 2]])
    )


def sprays(dark, pale, seed=3):
    """Two boughs for each level of light, for all conifers of a group."""
    return [
        [bough(0.7, dark, pale, light, seed + 10 * i + v) for v in range(2)]
        for i, light in enumerate((0.84, 0.98, 1.12))
    ]


def conifer(height, radius, boughs, seed, kinds, colours, foot=0.1, droop=36, full=0.9, step=0.36):
    """
    A spruce: whorls of boughs (from `sprays`) that hang over each other like shingles around a dark core. `droop` in
    degrees; `full` below 1 is a round tree, above 1 a slim one; `step`: from whorl to whorl, as a share of their reach.
    """
    r = np.random.default_rng(seed)
    dark, pale = colours
    low = foot * height
    reach = lambda y: radius * np.clip((height - y) / (height - low), 0, 1) ** full
    tree = trunk(
        [(0, 0, 0), (0, height * 0.3, 0), (0, height * 0.97, 0)],
        (0.024 * height, 0.017 * height, 0.003 * height),
        5,
    )
    levels = np.linspace(low + 0.35 * radius, height * 0.9, 4)
    core = lathe([(0.02, low + 0.3 * radius)] + [(0.42 * reach(y), y) for y in levels], 7, caps=False)
    tree += core.paint(raw(patchy(mix(dark, BLACK, 0.35), mix(dark, BLACK, 0.55), 0.5, 1))).detail(0.25)
    # From the top down, the whorls lie farther apart as they grow longer.
    y, whorls = height - 0.05 * height, []
    while y > low:
        whorls.append(y)
        y -= max(0.045 * height, step * reach(y))
    each = boughs / len(whorls)
    for k, y in enumerate(whorls):
        n = max(5, round(each * (0.75 + 0.5 * k / len(whorls))))
        for i in range(n):
            a = 360 * (i + 0.5 * (k % 2)) / n + r.normal() * 6
            l = 1.12 * (reach(y) + 0.02 * height) * (0.85 + 0.3 * r.random())
            lean = droop * (0.7 + 0.5 * k / len(whorls)) + r.normal() * 5 + 28 * (k == 0)
            level = int(np.clip(np.round(2 - 2.2 * k / len(whorls) + r.normal() * 0.5), 0, 2))
            b = kinds[level][r.integers(2)].scale(l).detail(5 / l)
            tree += b.turn(lean, "x").turn(a).move(y=y + 0.25 * l)

    def out(p):
        d = np.hypot(p[:, 0], p[:, 2])
        n = np.column_stack([p[:, 0], 1.1 * d + 0.3, p[:, 2]])
        return n / np.linalg.norm(n, axis=1, keepdims=True)

    # The leader that stands above the last whorl.
    tree += (
        lathe([(0.012 * height, height * 0.9), (0.002, height)], 4, caps=False)
        .paint(mix(dark, pale, 0.6))
        .detail(0.3)
    )
    lit = Shape(f if f.crease == 90 else f.copy(n=out(f.p)) for f in tree.faces)
    return to_height(lit, height)


def blade(x, y, a, length, width, colour):
    """A row for `dabs`: grows from (x, y) in the direction a."""
    return (x + np.cos(a) * length / 2, y + np.sin(a) * length / 2, a, length, width, colour)


def grass_card(w, h, seed, dark, pale, count=70, thin=0.05, spread=0.5, ears=None):
    """Blades that fan out of one foot, the paler ones in front; gives the card and its rows for `dabs`."""
    r = np.random.default_rng(seed)
    rows = []
    for k in range(count):
        x = (r.random() - 0.5) * w * 0.56
        l = h * (0.5 + 0.45 * r.random()) * (1 - 0.4 * abs(x / w * 2))
        lean = x / w * 2 * spread * 1.5 + r.normal() * 0.14
        # None grows over the edge of the card.
        room = np.clip((np.array((-0.48, 0.48)) * w - x) / l, -0.95, 0.95)
        lean = float(np.clip(lean, *np.arcsin(room)))
        tone = 0.55 * k / count + 0.45 * r.random()
        rows.append(
            blade(x, -0.02 * h, np.pi / 2 - lean, l, thin * (0.7 + 0.6 * r.random()), mix(dark, pale, tone))
        )
        if ears and k % 5 == 0:
            tip = (x + np.sin(lean) * l * 0.88, np.cos(lean) * l * 0.88)
            if abs(tip[0]) < 0.42 * w:
                rows.append(
                    blade(*tip, np.pi / 2 - lean, 0.13 * h, 0.045, rgb(ears) * (0.85 + 0.3 * r.random()))
                )
    return card(w, h).paint(dabs(rows)), rows
