"""Pictures that the facades are built with: brick, stone, plaster and tiles that repeat on all sides,
lit rooms, and the sky that panes mirror. assets/facades.py uses them."""
import random

import numpy as np

from fields import noise


# ---- walls ---------------------------------------------------------------------------------------


def blocks(shape, columns, rows, seed, joint, bond=0.5):
    """Laid stones: how high each place stands (0 in the joints) and a lot of -1..1 per stone."""
    h, w = shape
    rng = np.random.default_rng(seed)
    z = np.arange(h) * rows / h
    row = z.astype(int)
    x = np.arange(w)[None] * columns / w + (row % 2 * bond)[:, None]
    column = np.floor(x).astype(int) % columns
    lots = rng.uniform(-1, 1, (rows, columns)).astype(np.float32)[row[:, None], column]
    fx, fz = x % 1, (z % 1)[:, None]
    # Joints are as wide one way as the other.
    edge_x = np.minimum(fx, 1 - fx) / (joint[0] * 0.5)
    edge_z = np.minimum(fz, 1 - fz) / (joint[1] * 0.5)
    return np.clip(np.minimum(edge_x, edge_z) - 0.6, 0, 1).astype(np.float32), lots


def tinted(base, light, warm=0.0):
    """A colour made lighter or darker, and warmer or cooler, from place to place."""
    light = np.asarray(light, np.float32)
    warm = np.broadcast_to(np.asarray(warm, np.float32), light.shape)
    shift = np.stack([1 + warm, np.ones_like(light), 1 - 1.3 * warm], -1)
    return np.array(base, np.float32) * light[..., None] * shift


def brick(width, base, seed):
    shape = (2048, 2048)
    columns, rows = round(width / 0.2133), 200
    face, lot = blocks(shape, columns, rows, seed, (0.1, 0.3))
    grain = noise(shape, (300, 300), seed + 1, 2)
    weather = noise(shape, (3, 4), seed + 2, 6, 0.6)
    colour = tinted(base, 1 + 0.17 * lot + 0.07 * grain + 0.09 * weather, 0.07 * np.sin(lot * 9))
    mortar = tinted((0.56, 0.51, 0.45), 0.95 + 0.08 * grain + 0.08 * weather)
    return colour * face[..., None] + mortar * (1 - face[..., None]), face + 0.12 * grain, 0.008


def stone(base, seed, rows=20, columns=8, rough=0.05):
    shape = (2048, 2048)
    face, lot = blocks(shape, columns, rows, seed, (0.02, 0.035))
    grain = noise(shape, (220, 220), seed + 1, 3, 0.7)
    cloud = noise(shape, (4, 9), seed + 2, 6, 0.6)
    # Rain draws stripes under every ledge.
    run = noise(shape, (90, 3), seed + 3, 3, 0.6)
    light = 1 + rough * lot + 0.035 * grain + 0.055 * cloud + 0.03 * run - 0.22 * (1 - face)
    return tinted(base, light, 0.015 * lot + 0.015 * cloud), face + 0.15 * grain, 0.012


def plaster(base, seed):
    shape = (2048, 2048)
    grain = noise(shape, (260, 260), seed, 3, 0.7)
    cloud = noise(shape, (4, 5), seed + 1, 6, 0.6)
    run = np.clip(noise(shape, (70, 3), seed + 2, 4, 0.6), 0, 1)
    return tinted(base, 1 + 0.025 * grain + 0.05 * cloud - 0.07 * run, 0.02 * cloud), grain, 0.006


def tiles(base, seed):
    shape = (2048, 2048)
    face, lot = blocks(shape, 64, 140, seed, (0.1, 0.16), 0)
    cloud = noise(shape, (4, 4), seed + 1, 6, 0.6)
    run = np.clip(noise(shape, (80, 3), seed + 2, 4, 0.6), 0, 1)
    light = 1 + 0.05 * lot + 0.05 * cloud - 0.08 * run - 0.16 * (1 - face)
    return tinted(base, light, 0.015 * lot), face, 0.006


# ---- rooms behind the windows ------------------------------------------------------------------

LAMPS = [(1, 0.74, 0.42)] * 10 + [(1, 0.9, 0.72)] * 4 + [(0.8, 0.9, 1)] * 2


def room(number):
    """A lit room, 128 x 192: walls, a lamp, now and then curtains, a blind or a plant."""
    rng = random.Random(number * 77 + 5)
    h, w = 192, 128
    z, x = np.mgrid[0:h, 0:w].astype(np.float32)
    x, z = x / w, z / h
    lx, lz = rng.uniform(0.25, 0.75), rng.uniform(0.7, 0.92)
    near = np.exp(-(((x - lx) / 0.3) ** 2 + ((z - lz) / 0.35) ** 2))
    light = 0.42 + 0.25 * z + 0.5 * near
    corner = rng.uniform(0.15, 0.85)
    light *= np.where(x < corner, 1, 0.82)

    def dark(mask, to):
        nonlocal light
        light = light * (1 - mask * (1 - to))

    if rng.random() < 0.5:  # a cupboard or a shelf
        sx, sw, sh = rng.uniform(0, 0.6), rng.uniform(0.2, 0.4), rng.uniform(0.3, 0.6)
        dark((x > sx) & (x < sx + sw) & (z < sh), 0.45)
    if rng.random() < 0.4:  # a plant on the sill
        px = rng.uniform(0.2, 0.8)
        for _ in range(14):
            a, b = px + rng.gauss(0, 0.09), 0.12 + abs(rng.gauss(0, 0.1))
            dark(((x - a) / 0.05) ** 2 + ((z - b) / 0.04) ** 2 < 1, 0.35)
    kind = rng.random()
    folds = 0.85 + 0.15 * np.sin(x * 70 + 3 * np.sin(z * 3))
    if kind < 0.45:  # curtains to both sides
        wide = rng.uniform(0.1, 0.3)
        mask = np.clip((np.abs(x - 0.5) - 0.5 + wide + 0.04 * z) * 60, 0, 1)
        light = light * (1 - mask) + mask * 0.62 * folds * (0.7 + 0.5 * near)
    elif kind < 0.7:  # a blind, part of the way down
        down = rng.uniform(0.3, 0.85)
        slat = 0.6 + 0.25 * ((z * 40) % 1)
        light = np.where(z > down, slat * (0.75 + 0.3 * near), light)
    return np.clip(light, 0, 1)[..., None] * np.array(LAMPS[number], np.float32)


def rooms():
    """Sixteen rooms in one picture, four by four."""
    return np.concatenate([np.concatenate([room(r * 4 + c) for c in range(4)], 1) for r in range(4)], 0)


def mirrored():
    """What panes mirror: blue sky with clouds, the same on all sides of the piece."""
    cloud = noise((512, 512), (2, 3), 71, 5, 0.45)
    cover = np.clip(cloud * 0.75 + 0.4, 0, 1)[..., None]
    return np.array((0.3, 0.46, 0.62)) * (1 - cover) + np.array((0.76, 0.84, 0.9)) * cover
