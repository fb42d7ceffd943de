"""Plain capitals and figures for paints: names and numbers on vans, taxis and race cars."""
import numpy as np
from paints import mix

# Seven rows of five dots, as one number per row.
GLYPHS = {
    "A": (14, 17, 17, 31, 17, 17, 17), "B": (30, 17, 17, 30, 17, 17, 30), "C": (14, 17, 16, 16, 16, 17, 14),
    "D": (30, 17, 17, 17, 17, 17, 30), "E": (31, 16, 16, 30, 16, 16, 31), "F": (31, 16, 16, 30, 16, 16, 16),
    "G": (14, 17, 16, 23, 17, 17, 14), "H": (17, 17, 17, 31, 17, 17, 17), "I": (14, 4, 4, 4, 4, 4, 14),
    "K": (17, 18, 20, 24, 20, 18, 17), "L": (16, 16, 16, 16, 16, 16, 31), "M": (17, 27, 21, 21, 17, 17, 17),
    "N": (17, 25, 21, 19, 17, 17, 17), "O": (14, 17, 17, 17, 17, 17, 14), "P": (30, 17, 17, 30, 16, 16, 16),
    "R": (30, 17, 17, 30, 20, 18, 17), "S": (15, 16, 16, 14, 1, 1, 30), "T": (31, 4, 4, 4, 4, 4, 4),
    "U": (17, 17, 17, 17, 17, 17, 14), "V": (17, 17, 17, 17, 17, 10, 4), "W": (17, 17, 17, 21, 21, 27, 17),
    "X": (17, 10, 4, 4, 4, 10, 17), "Y": (17, 17, 10, 4, 4, 4, 4), "Z": (31, 1, 2, 4, 8, 16, 31),
    "0": (14, 17, 17, 17, 17, 17, 14), "1": (4, 12, 4, 4, 4, 4, 14), "2": (14, 17, 1, 6, 8, 16, 31),
    "3": (30, 1, 1, 14, 1, 1, 30), "4": (2, 6, 10, 18, 31, 2, 2), "5": (31, 16, 30, 1, 1, 17, 14),
    "6": (14, 16, 16, 30, 17, 17, 14), "7": (31, 1, 2, 4, 4, 4, 4), "8": (14, 17, 17, 14, 17, 17, 14),
    "9": (14, 17, 17, 15, 1, 1, 14), " ": (0, 0, 0, 0, 0, 0, 0),
}  # fmt: skip


def written(text, u, v, middle, height):
    """Which points lie in the text: u to the reader's right and v up, `middle` of the text, its height (m)."""
    dot = height / 7
    i = np.floor((u - middle[0]) / dot + 3 * len(text) - 0.5).astype(int)
    j = np.floor(3.5 - (v - middle[1]) / dot).astype(int)
    rows = np.array([GLYPHS[c] for c in text])
    inside = (i >= 0) & (i < 6 * len(text)) & (i % 6 < 5) & (j >= 0) & (j < 7)
    row = rows[np.clip(i // 6, 0, len(text) - 1), np.clip(j, 0, 6)]
    return inside & ((row >> (4 - np.clip(i % 6, 0, 4))) & 1 == 1)


def chequers(out, where, u, v, size, a="#f4f4f0", b="#1c1e22"):
    """Lays a chequered pattern over the chosen points."""
    out[where] = mix(a, b, (np.floor(u / size) + np.floor(v / size)) % 2)[where]
