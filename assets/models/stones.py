"""Rocks: lumps with flat broken sides, worn edges and cracks."""
import numpy as np
from paints import *

from shapes import *

ROCK = "#bdb9b1"


def stone(w, h, d, triangles, seed, sides=13, sharp=16, rough=0.06, sink=0.42, upright=0.0):
    """
    A boulder w x h x d that lies in the ground: `sides` planes cut it from a ball, `sharp` keeps their
    edges, `sink` of it is under the ground and left out, `upright` (to 1) makes its sides steep.
    """
    r = np.random.default_rng(seed)
    k = np.arange(sides)
    y = 1 - 2 * (k + 0.5) / sides
    a = k * 2.39996 + seed
    planes = np.column_stack([np.sqrt(1 - y * y) * np.cos(a), y, np.sqrt(1 - y * y) * np.sin(a)])
    planes += r.normal(size=planes.shape) * 0.22
    planes[:, 1] *= np.where(np.abs(planes[:, 1]) < 0.72, 1 - upright, 1)
    planes /= np.linalg.norm(planes, axis=1, keepdims=True)
    far = 0.8 + 0.35 * r.random(sides)

    def cut(p):
        v = (p - (0, 1, 0)) / np.linalg.norm(p - (0, 1, 0), axis=1, keepdims=True)
        near = (np.maximum(0, v @ planes.T) / far) ** sharp
        v = v * (near.sum(axis=1) ** (-1 / sharp))[:, None]
        lumps = sum((noise(v * s + 9, seed + i) - 0.5) * q for i, (s, q) in enumerate(((1.6, 2.0), (4, 1.0))))
        return v * (1 + rough * lumps[:, None])

    body = ball(1, 34, 22).bend(cut)
    lo, hi = body.size
    floor = lo[1] + sink * (hi[1] - lo[1])
    body = body.bend(lambda p: np.column_stack([p[:, 0], np.maximum(p[:, 1], floor), p[:, 2]]))
    lo, hi = body.size
    body = body.move(-(lo[0] + hi[0]) / 2, -lo[1], -(lo[2] + hi[2]) / 2).scale(
        *(np.array((w, h, d)) / (hi - lo))
    )
    return rooted(body, triangles).crease(38) if triangles else body


def rooted(shape, triangles):
    """So few triangles, with nothing below the ground and an open foot."""
    flat = shape.bend(lambda p: np.column_stack([p[:, 0], np.maximum(p[:, 1], 0), p[:, 2]]))
    flat = Shape(f for f in flat.faces if np.linalg.norm(np.cross(f.p[1] - f.p[0], f.p[2] - f.p[0])) > 1e-9)
    thin = flat.thin(triangles)
    low = 0.02 * shape.size[1][1]
    thin = thin.bend(lambda p: np.column_stack([p[:, 0], np.where(p[:, 1] < low, 0, p[:, 1]), p[:, 2]]))
    return thin.without(lambda c, n: c[1] < 1e-6)


def ledges(shape, height, depth):
    """Steps in the sides where hard beds stick out; for fine meshes."""

    def change(p):
        bed = p[:, 1] / height + 0.35 * noise(p / (height * 3), 2)
        out = 1 + depth * (
            np.abs((bed % 1) * 2 - 1) ** 0.5
            - 0.6
            + 0.8 * (noise(np.floor(bed)[:, None] * (3.3, 0, 0), 4) - 0.5)
        )
        return p * np.column_stack([out, np.ones(len(p)), out])

    return shape.bend(change)


def cracks(p, grain, seed, width=0.014):
    """0 to 1 along straight breaks that start and end somewhere."""
    r = np.random.default_rng(seed)
    out = np.zeros(len(p))
    for k in range(4):
        way = r.normal(size=3) * (1, 0.45, 1)
        c = p @ (way / np.linalg.norm(way)) / grain + 0.1 * noise(p / grain * 3, seed + k) + r.random()
        there = step(0.5, 0.62, noise(p / grain * 1.2, seed + 20 + k))
        out = np.maximum(out, there * (1 - step(0.35 * width, 1.3 * width, np.abs(c % 1 - 0.5))))
    return out


def rock(colour=ROCK, grain=1.0, seed=1, layers=0.0, moss=None):
    """Stone with patches, cracks and, where `layers` is above 0, level beds. `moss`: a colour for its top."""

    def paint(p, n):
        q = p / grain
        out = mix(
            rgb(colour) * 0.84, np.minimum(1, rgb(colour) * 1.1), step(0.25, 0.75, noise(q * 1.3, seed))
        )
        out = mix(out, rgb(colour) * (1.02, 0.95, 0.84), 0.45 * step(0.5, 0.8, noise(q * 0.8, seed + 1)))
        speck = noise(q * 9, seed + 2)
        out *= (0.86 + 0.16 * speck + 0.12 * noise(q * 24, seed + 9))[:, None]
        if layers:
            bed = q[:, 1] * 2.2 + 0.5 * noise(q * 0.7, seed + 3)
            line = np.abs(bed % 1 - 0.5) * 2
            own = noise(np.column_stack([np.floor(bed + 0.5) * 3.7, 0 * bed, 0 * bed]), seed + 4)
            out *= (1 + layers * (0.3 * own - 0.15) - layers * 0.2 * step(0.8, 0.97, line))[:, None]
        out = mix(out, out * 0.55, 0.65 * cracks(p, grain * 1.3, seed + 6))
        if moss:
            lie = n[:, 1] * 0.7 + (p[:, 1] / max(1e-6, p[:, 1].max())) * 0.25
            grown = step(0.42, 0.62, lie + 0.7 * (noise(q * 1.6, seed + 7) - 0.5) + 0.25 * (speck - 0.5))
            green = mix(rgb(moss) * 0.72, rgb(moss) * 1.15, noise(q * 6, seed + 8))
            out = mix(out, green, grown * 0.94)
        return np.clip(out, 0, 1)

    return paint
