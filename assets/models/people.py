"""People who stand and clap. The game dyes their parts, so everything here is white with grey shade."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from parts import *
from workshop import *

# Elbow and hand of the left arm (+x) per pose.
ARMS = {
    "staan": ((0.262, 1.13, -0.035), (0.27, 0.87, 0.05)),
    "klap_a": ((0.285, 1.14, 0.06), (0.2, 1.27, 0.31)),
    "klap_b": ((0.265, 1.13, 0.08), (0.035, 1.27, 0.34)),
}


def face(p, n):
    """Eyes, brows and a mouth, faint enough to vanish at a distance."""
    x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
    out = np.ones((len(p), 3))
    ahead = z > 0.03
    out[ahead & (np.hypot((x - 0.033) / 0.014, (y - 1.602) / 0.009) < 1)] = 0.25
    out[ahead & (np.abs(x - 0.034) < 0.02) & (np.abs(y - 1.625) < 0.005)] = 0.45
    out[ahead & (x < 0.028) & (np.abs(y - 1.534 - 9 * x * x) < 0.006)] = 0.62
    return out


def cloth(p, n):
    """A collar, a hem and a few soft folds above it."""
    y = p[:, 1]
    fold = noise(p * (9, 3, 9), 4) * step(1.3, 0.9, y)
    out = np.ones((len(p), 3)) * (1 - 0.16 * fold[:, None])
    out[np.abs(y - 0.865) < 0.008] *= 0.8
    out[y > 1.445] *= 0.82
    return out


def jacket(p, n):
    """Open over a white shirt, with pockets."""
    x, y = np.abs(p[:, 0]), p[:, 1]
    out = np.ones((len(p), 3)) * (0.9 - 0.14 * noise(p * (9, 3, 9), 4)[:, None])
    ahead = n[:, 2] > 0.3
    gap = 0.012 + 0.05 * step(1.0, 1.42, y)
    out[ahead & (x < gap + 0.03)] *= 0.72
    out[ahead & (x < gap)] = 1
    out[ahead & (np.abs(x - 0.105) < 0.036) & (np.abs(y - 0.98) < 0.007)] *= 0.6
    return out


def dress(p, n):
    """A belt, and pleats that deepen toward the hem."""
    a, y = np.arctan2(p[:, 0], p[:, 2]), p[:, 1]
    pleat = (0.5 + 0.5 * np.sin(a * 13)) * step(1.0, 0.6, y)
    out = np.ones((len(p), 3)) * (1 - 0.24 * pleat[:, None])
    out[np.abs(y - 1.06) < 0.02] *= 0.62
    out[y < 0.52] *= 0.85
    return out


def trousers(p, n):
    x, y = np.abs(p[:, 0]), p[:, 1]
    out = np.ones((len(p), 3)) * (1 - 0.14 * (noise(p * (12, 5, 12), 7) * step(0.75, 0.3, y))[:, None])
    out[y < 0.085] *= 0.45
    out[y < 0.022] = 0.9
    return out


def strands(p, n):
    """Hair in locks, paler on the crown."""
    lock = noise(p * (46, 7, 46), 9)
    return np.ones((len(p), 3)) * (0.82 + 0.1 * step(1.6, 1.71, p[:, 1]) + 0.12 * lock)[:, None]


NECK = skin([oval(0.056, 0.058, 6, 1.44, z=-0.01), oval(0.05, 0.055, 6, 1.54)], caps=False)
SKULL = skin(
    [
        oval(0.04, 0.045, 8, 1.485, z=0.03),
        oval(0.068, 0.082, 8, 1.525, z=0.012),
        oval(0.078, 0.097, 8, 1.6, z=0.006),
        oval(0.074, 0.09, 8, 1.665),
    ]
).without("top")
HEAD = (NECK.paint(WHITE) + SKULL.paint(face).detail(1.6)).crease(80).part("Skin")


def hairline(p):
    """Hair lies low on the neck and rises over the forehead, to a parting on one side."""
    x, y, z = p.T
    edge = y < 1.63
    up = step(0.0, 0.09, z) * (0.05 + 0.25 * np.clip(x, -0.02, 0.06)) - step(0.02, 0.1, -z) * 0.06
    tuft = (np.abs(y - 1.69) < 0.01) * step(0.02, 0.08, z) * 0.012
    return p + np.outer(edge * up + tuft, (0, 1, 0)) + np.outer(tuft, (0, 0, 0.8))


CROWN = skin(
    [
        oval(0.074, 0.088, 8, 1.6, z=-0.01),
        oval(0.087, 0.106, 8, 1.642, z=-0.004),
        oval(0.072, 0.09, 8, 1.69, z=-0.004),
        oval(0.022, 0.03, 8, 1.72, z=-0.008),
    ]
).bend(hairline)


def hair(*more):
    return (sum(more) + CROWN).crease(80).paint(strands).part("Hair")


def shoe(x, slim=1):
    rings = [
        oval(0.055 * slim, 0.135 * slim, 6, 0, x=x + 0.007, z=0.045, turn=0),
        oval(0.045 * slim, 0.085 * slim, 6, 0.09, x=x + 0.004, z=0.0, turn=0),
    ]
    return skin(rings).without("bottom")


def leg(rings):
    """Rings of (half width, half depth, height, middle x, middle z)."""
    return skin([oval(rx, rz, 6, y, x=x, z=z) for rx, rz, y, x, z in rings], caps=False).crease(75)


def man():
    torso = skin(
        [
            oval(0.176, 0.128, 8, 0.84),
            oval(0.16, 0.112, 8, 1.03),
            oval(0.188, 0.122, 8, 1.26, z=0.005, square=2.4),
            oval(0.172, 0.092, 8, 1.405, z=-0.01, square=2.3),
            oval(0.066, 0.066, 8, 1.475, z=-0.01),
        ],
        caps=False,
    )
    one = leg(
        [
            (0.062, 0.07, 0.07, 0.108, -0.015),
            (0.074, 0.08, 0.47, 0.098, 0.005),
            (0.088, 0.104, 0.87, 0.078, 0),
        ]
    )
    legs = (one + shoe(0.108)).both().crease(75).paint(trousers).part("Pants")
    return torso.crease(75).paint(cloth).part("Shirt") + legs + HEAD + hair()


# A woman's body from the hips up: half width, half depth, height, middle z.
WAIST, BUST, CHEST, COLLAR = (0.122, 0.092, 1.07, 0), (0.146, 0.126, 1.265, 0.018), (0.142, 0.08, 1.395, -0.008), (0.06, 0.062, 1.465, -0.01)  # fmt: skip


def trunk(*rings):
    return skin([oval(rx, rz, 8, y, z=z, square=2.15) for rx, rz, y, z in rings], caps=False).crease(75)


def long_hair(low=1.4):
    """Falls behind the neck onto the back."""
    rings = [(0.074, 0.034, low, -0.098), (0.093, 0.05, low + 0.12, -0.066), (0.086, 0.05, 1.63, -0.05)]
    return skin([oval(rx, rz, 6, y, z=z, turn=0) for rx, rz, y, z in rings]).without("top")


SLIM_LEG = [
    (0.048, 0.055, 0.07, 0.092, -0.015),
    (0.06, 0.068, 0.47, 0.088, 0.004),
    (0.088, 0.102, 0.87, 0.078, 0),
]
BARE_LEG = [
    (0.033, 0.038, 0.07, 0.09, -0.015),
    (0.049, 0.057, 0.34, 0.09, -0.012),
    (0.06, 0.07, 0.6, 0.088, 0),
]


def woman_casual():
    top = trunk((0.176, 0.13, 0.85, 0), WAIST, BUST, CHEST, COLLAR).paint(cloth).part("Shirt")
    legs = (leg(SLIM_LEG) + shoe(0.09, 0.86)).both().paint(trousers).part("Pants")
    return top + legs + HEAD + hair(long_hair())


def woman_tank():
    """A top with straps, shorts and a ponytail."""
    rim = (0.15, 0.112, 1.335, 0.008)
    top = trunk((0.172, 0.124, 0.88, 0), WAIST, BUST, rim)
    over = [(1.32, 0.112), (1.4, 0.064), (1.437, 0.0), (1.4, -0.078), (1.32, -0.098)]
    strap = skin([[(0.062, y, z), (0.1, y - 0.006, z)] for y, z in over], closed=False).both()
    bare = trunk(rim, CHEST, COLLAR).paint(WHITE).part("Skin")
    short = leg([(0.078, 0.09, 0.56, 0.09, 0), (0.088, 0.106, 0.89, 0.078, 0)])
    legs = leg(BARE_LEG).both().paint(WHITE).part("Skin")
    shorts = (short + shoe(0.09, 0.86)).both().paint(trousers).part("Pants")
    tail = tube(
        [(0, 1.665, -0.09), (0, 1.655, -0.15), (0, 1.55, -0.175), (0, 1.42, -0.14)],
        (0.02, 0.036, 0.036, 0.01),
        4,
    )
    return (top + strap).paint(cloth).part("Shirt") + bare + shorts + legs + HEAD + hair(tail)


def woman_dress():
    hem = skin([oval(0.25, 0.215, 8, 0.5), oval(0.1, 0.1, 8, 0.56)], caps=False).mirror("y").move(y=1.0)
    skirt = trunk(
        (0.245, 0.21, 0.5, 0), (0.176, 0.14, 0.86, 0), WAIST, BUST, CHEST, (0.075, 0.07, 1.445, -0.008)
    )
    legs = leg([BARE_LEG[0], BARE_LEG[2]]).both().paint(WHITE).part("Skin")
    shoes = shoe(0.09, 0.84).both().paint("#b8b8b8").part("Pants")
    return (skirt + hem).paint(dress).part("Dress") + legs + shoes + HEAD + hair(long_hair(1.34))


def woman_jacket():
    """A jacket to the hips and a bun."""
    top = (
        trunk((0.178, 0.14, 0.78, 0), (0.15, 0.115, 1.04, 0), BUST, CHEST, COLLAR)
        .paint(jacket)
        .part("Jacket")
    )
    legs = (leg(SLIM_LEG) + shoe(0.09, 0.86)).both().paint(trousers).part("Pants")
    bun = ball(0.046, 6, 4).move(0, 1.61, -0.125)
    return top + legs + HEAD + hair(bun)


def limb(path, r, sides):
    """A tube whose first end hides in the body."""
    whole = tube(path, r, sides)
    return Shape(whole.faces[:-2] + whole.faces[-1:])


def arms(pose, half=0.17, sleeve=0.55, r=1.0, paint=cloth, part="Shirt"):
    """Both arms from shoulders `half` apart; the sleeve covers that share of the upper arm."""
    narrow = np.array((0.17 - half, 0, 0))
    shoulder = np.array((0.17, 1.365, -0.008)) - narrow
    elbow, hand = (np.array(p) for p in ARMS[pose])
    elbow = elbow - narrow
    hand = hand - (pose == "staan") * narrow
    wrist = elbow + (hand - elbow) * 0.78
    tips = hand + (hand - elbow) * 0.16
    if sleeve > 1:
        top = limb([shoulder - (0.07, -0.01, 0), shoulder + (elbow - shoulder) * 0.12, elbow, wrist],
                   np.array((0.035, 0.062, 0.054, 0.04)) * r, 6)  # fmt: skip
        low = limb([elbow + (hand - elbow) * 0.7, hand, tips], np.array((0.03, 0.042, 0.018)) * r, 5)
        return (top.paint(paint).part(part) + low.paint(WHITE).part("Skin")).crease(80).both()
    cuff = shoulder + (elbow - shoulder) * (0.25 + 0.75 * sleeve)
    top = limb(
        [shoulder - (0.07, -0.01, 0), shoulder + (cuff - shoulder) * 0.12, cuff], np.array((0.035, 0.062, 0.058)) * r, 6
    )  # fmt: skip
    start = shoulder + (cuff - shoulder) * 0.8
    if sleeve < 0:
        top, start = Shape(), shoulder - (0.03, -0.012, 0)
    low = limb([start, elbow, wrist, hand, tips], np.array((0.042, 0.041, 0.029, 0.042, 0.018)) * r, 5)
    return (top.paint(paint).part(part) + low.paint(WHITE).part("Skin")).crease(80).both()


def stance(shape, lean, turn):
    """One foot ahead, the weight on the other leg, the head a little aside: nobody stands like a post."""
    shape = shape.bend(
        lambda p: p
        + np.outer(step(0.9, 0.1, p[:, 1]) * np.sign(p[:, 0]), (0.012, 0, 0.06 * lean))
        + np.outer(step(0.0, 0.95, p[:, 1]) * step(1.5, 1.1, p[:, 1]), (0.022 * lean, 0, 0))
    )
    return shape.swing(turn, "y", (0, 0, 0), lambda p: step(1.46, 1.53, p[:, 1]))


# Body, stance and head, arms.
PEOPLE = {
    "man": (man(), 0.6, 10, {}),
    "vrouw_casual": (woman_casual(), -0.8, -12, dict(half=0.142, sleeve=0.5, r=0.84)),
    "vrouw_tank": (woman_tank(), 0.9, 14, dict(half=0.148, sleeve=-1, r=0.88)),
    "vrouw_jurk": (woman_dress(), -0.5, 8, dict(half=0.142, sleeve=0.15, r=0.84, paint=WHITE, part="Dress")),
    "vrouw2": (woman_jacket(), 0.7, -10, dict(half=0.146, sleeve=2, r=0.9, paint="#dcdcdc", part="Jacket")),
}


def enter(who, pose):
    body, lean, turn, about = PEOPLE[who]

    @model(f"m_{who}_{pose}", height=1.72, triangles=450, dirt=0, place=False)
    def person():
        return stance(body + arms(pose, **about), lean, turn)


for who in PEOPLE:
    for pose in ARMS:
        enter(who, pose)

build("people", size=512)
