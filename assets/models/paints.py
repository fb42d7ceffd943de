"""
Paints: the palette that all models share, and patterns. A pattern is a function of points (n x 3, in
metres, as the shape lay when it was painted) and normals that gives colours 0..1 as seen on a screen,
with a fourth column where it is cut out. Patterns stand above a model's details: prefer few, large ones.
"""
import numpy as np

# Colours as they look on a screen, in step with the hand-built world.
WHITE, CLOTH, GREY, DARK, BLACK = "#f4f4f0", "#e9e5df", "#9aa0a6", "#3c4046", "#1c1e22"
STEEL, ALU, RUBBER, GLASS = "#8d959d", "#c3c8cc", "#222327", "#2b3a47"
CONCRETE, ASPHALT, STONE, SAND = "#bdbab3", "#55575a", "#a9a498", "#d8c59b"
ORANGE, RED, BLUE, YELLOW, GREEN = "#ff6a10", "#cf2f2a", "#3560ad", "#f2bd2c", "#3f8f4e"
SKY, TEAL, PURPLE = "#5fa3cf", "#3f86a8", "#6d4fa3"
BRICK, BRICK_DARK, PLASTER, TILE, SLATE = "#a8553f", "#7d4034", "#efe2c6", "#b5583c", "#545c66"
WOOD, WOOD_DARK, WOOD_PALE, BARK = "#8a5a36", "#5a3d26", "#b98f5e", "#7d6f59"
LEAF, LEAF_DARK, LEAF_PALE, PINE, GRASS, STRAW = (
    "#6f9a3c",
    "#44702c",
    "#9fbf58",
    "#3f6f47",
    "#7aa245",
    "#d8b35c",
)


def rgb(colour):
    """'#rrggbb' or three numbers -> array of three."""
    if isinstance(colour, str):
        return np.array([int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5)])
    return np.asarray(colour, float)


def mix(a, b, t):
    """Between two colours, or columns of them; t one number or one per point."""
    a, b, t = rgb(a), rgb(b), np.asarray(t, float)
    t = t[..., None] if t.ndim else t
    return a + (b - a) * t


def colour_of(paint, p, n):
    """Runs a paint: always n x 4."""
    c = paint(p, n) if callable(paint) else np.broadcast_to(rgb(paint), (len(p), 3))
    return c if c.shape[1] == 4 else np.column_stack([c, np.ones(len(c))])


def raw(paint):
    """Marks a paint that takes no baked shade: leaves, screens."""
    paint.raw = True
    return paint


def step(a, b, x):
    """0 below a, 1 above b, soft between."""
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def _hash(i, seed):
    h = (i[:, 0] * 374761393 + i[:, 1] * 668265263 + i[:, 2] * 1274126177 + seed * 974634777) & 0xFFFFFFFF
    h = ((h ^ (h >> 13)) * 1274126177) & 0xFFFFFFFF
    return ((h ^ (h >> 16)) & 0xFFFF) / 65535


def noise(p, seed=0):
    """Soft noise 0..1 with lumps of about one unit."""
    p = np.asarray(p, float)
    i = np.floor(p).astype(np.int64)
    f = p - i
    f = f * f * (3 - 2 * f)
    out = np.zeros(len(p))
    for k in range(8):
        c = np.array([k & 1, k >> 1 & 1, k >> 2 & 1])
        out += np.where(c, f, 1 - f).prod(axis=1) * _hash(i + c, seed)
    return out


def along(p, n):
    """Points on an upright wall as (to the right, up), whichever way it looks; on a roof, down its slope."""
    u = np.where(
        np.abs(n[:, 0]) > np.abs(n[:, 2]), -p[:, 2] * np.sign(n[:, 0]), p[:, 0] * np.sign(n[:, 2] + 1e-9)
    )
    flat = np.abs(n[:, 1]) > 0.95
    return np.where(flat, p[:, 0], u), np.where(flat, p[:, 2], p[:, 1])


def patchy(colour, other, grain=1.0, amount=0.5, seed=1):
    """One colour that drifts toward another in large soft patches."""
    return lambda p, n: mix(colour, other, amount * step(0.35, 0.75, noise(p / grain, seed)))


def stripes(a, b, width, axis="x"):
    """Bands of equal width."""
    k = "xyz".index(axis)
    return lambda p, n: mix(a, b, (np.floor(p[:, k] / width + 1e-6) % 2))


def checks(a, b, size):
    def paint(p, n):
        u, v = along(p, n)
        return mix(a, b, (np.floor(u / size) + np.floor(v / size)) % 2)

    return paint


def boards(colour, width=0.2, axis=None, dark=0.75, seed=3):
    """Planks side by side, each a little different, with a dark seam: upright on walls, or along an axis."""

    def paint(p, n):
        c = (p[:, "xyz".index(axis)] if axis else along(p, n)[0]) / width
        i = np.floor(c)
        own = _hash(np.column_stack([i, i * 0, i * 0]).astype(np.int64), seed)
        seam = 1 - step(0.03, 0.1, np.minimum(c - i, i + 1 - c))
        return mix(rgb(colour) * (0.86 + 0.2 * own[:, None]), rgb(colour) * dark * 0.7, seam)

    return paint


def courses(colour, height=0.3, dark=0.72, seed=5):
    """Rows of roof tiles or stone: a shadow line under each row, each row a little different."""

    def paint(p, n):
        c = p[:, 1] / height
        i = np.floor(c).astype(np.int64)
        u, _ = along(p, n)
        j = np.floor(u / (height * 1.1) + 0.5 * (i % 2)).astype(np.int64)
        own = _hash(np.column_stack([i, j, i * 0]), seed)
        line = 1 - step(0.0, 0.35, c - i)
        return mix(rgb(colour) * (0.88 + 0.2 * own[:, None]), rgb(colour) * dark, line)

    return paint


def windows(wall, columns, rows, glass=GLASS, frame=WHITE, border=0.07, cross=True, shutter=None):
    """
    Windows in a wall. `columns` and `rows`: (first middle, step, number, size) in metres, to the right
    and up as `along` counts. Gives glass that reflects a bright sky at its top.
    """

    def paint(p, n):
        u, v = along(p, n)
        c0, cs, cn, cw = columns
        r0, rs, rn, rh = rows
        i = np.clip(np.round((u - c0) / cs), 0, cn - 1)
        j = np.clip(np.round((v - r0) / rs), 0, rn - 1)
        x, y = np.abs(u - c0 - i * cs), v - r0 - j * rs
        out = colour_of(wall, p, n)[:, :3].copy()
        up = np.abs(n[:, 1]) < 0.5
        if shutter:
            out[up & (x < cw) & (np.abs(y) < rh / 2)] = rgb(shutter)
        out[up & (x < cw / 2 + border) & (np.abs(y) < rh / 2 + border)] = rgb(frame)
        pane = up & (x < cw / 2) & (np.abs(y) < rh / 2)
        if cross:
            pane &= x > border * 0.35
        sky = mix(glass, "#8fb0c8", 0.15 + 0.6 * step(-0.5, 0.6, y / rh + 0.25 * (u - c0 - i * cs) / cw))
        out[pane] = sky[pane]
        sill = up & (x < cw / 2 + border * 1.6) & (np.abs(y + rh / 2 + border * 1.4) < border * 0.6)
        out[sill] = rgb(frame) * 0.82
        return out

    return paint


def foliage(dark, pale, width, height, leaf=0.3, count=80, seed=1, light=1.0, narrow=0.5):
    """
    A clump of leaves on a card of that size, clear around them. `leaf`: length of one; `light`: 0.6 for
    the inside of a crown, 1.1 for its top.
    """
    r = np.random.default_rng(seed)
    leaves = []
    for k in range(count):
        d, a = np.sqrt(r.random()), r.random() * 2 * np.pi
        x, y = 0.5 * (width - leaf) * d * np.cos(a), 0.5 * (height - leaf) * d * np.sin(a) + height / 2
        lift = 0.55 * y / height + 0.25 * (k / count) + 0.35 * r.random()
        leaves.append((x, y, a + r.normal() * 0.7, leaf * (0.75 + 0.5 * r.random()), lift))

    def paint(p, n):
        out = np.zeros((len(p), 4))
        out[:, :3] = rgb(dark) * light
        for x, y, a, size, lift in leaves:
            dx, dy = p[:, 0] - x, p[:, 1] - y
            u, v = (dx * np.cos(a) + dy * np.sin(a)) / size * 2, (dy * np.cos(a) - dx * np.sin(a)) / size * 2
            inside = np.abs(v) < narrow * (1 - u * u) * (1 + 0.25 * u)
            inside &= np.abs(u) < 1
            half = np.where(v > 0, 1.08, 0.93)
            out[inside, :3] = (mix(dark, pale, lift) * light)[None] * half[inside, None]
            out[inside, 3] = 1
        return np.clip(out, 0, 1)

    return raw(paint)
