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


def trousers(p, n):
    x, y = np.abs(p[:, 0]), p[:, 1]
    out = np.ones((len(p), 3)) * (1 - 0.14 * (noise(p * (12, 5, 12), 7) * step(0.75, 0.3, y))[:, None])
    out[y < 0.085] *= 0.45
    out[y < 0.022] = 0.9
    return out


def man_body():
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
    leg = skin(
        [
            oval(0.062, 0.07, 6, 0.07, x=0.108, z=-0.015),
            oval(0.074, 0.08, 6, 0.47, x=0.098, z=0.005),
            oval(0.088, 0.104, 6, 0.87, x=0.078),
        ],
        caps=False,
    )
    shoe = skin(
        [
            oval(0.055, 0.135, 6, 0, x=0.115, z=0.045, turn=0),
            oval(0.045, 0.085, 6, 0.09, x=0.112, z=0.0, turn=0),
        ]
    ).without("bottom")
    neck = skin([oval(0.056, 0.058, 6, 1.44, z=-0.01), oval(0.05, 0.055, 6, 1.54)], caps=False)
    head = skin(
        [
            oval(0.04, 0.045, 8, 1.485, z=0.03),
            oval(0.068, 0.082, 8, 1.525, z=0.012),
            oval(0.078, 0.097, 8, 1.6, z=0.006),
            oval(0.074, 0.09, 8, 1.665),
        ]
    ).without("top")
    # The hair lies over the back of the head and rises to the forehead.
    hair = skin(
        [
            oval(0.08, 0.094, 8, 1.6, z=-0.012),
            oval(0.088, 0.108, 8, 1.655, z=-0.002),
            oval(0.074, 0.09, 8, 1.705, z=-0.002),
            oval(0.03, 0.04, 8, 1.72, z=-0.005),
        ]
    ).bend(lambda p: p + np.outer(step(0.0, 0.1, p[:, 2]) * (p[:, 1] < 1.63) * 0.045, (0, 1, 0))
           - np.outer(step(0.02, 0.1, -p[:, 2]) * (p[:, 1] < 1.63) * 0.055, (0, 1, 0)))  # fmt: skip
    return (
        torso.crease(75).paint(cloth).part("Shirt")
        + (leg.paint(trousers) + shoe.paint(trousers)).both().crease(75).part("Pants")
        + (neck.paint(WHITE) + head.paint(face).detail(1.6)).crease(80).part("Skin")
        + hair.crease(80).paint("#ffffff").part("Hair")
    )


def arms(pose, sleeve=0.55, r=1.0):
    """Both arms; the sleeve covers that share of the upper arm."""
    shoulder = np.array((0.17, 1.365, -0.008))
    elbow, hand = (np.array(p) for p in ARMS[pose])
    cuff = shoulder + (elbow - shoulder) * (0.25 + 0.75 * sleeve)
    wrist = elbow + (hand - elbow) * 0.78
    tips = hand + (hand - elbow) * 0.16
    top = tube(
        [shoulder - (0.07, -0.01, 0), shoulder + (cuff - shoulder) * 0.12, cuff], np.array((0.035, 0.062, 0.058)) * r, 7
    )  # fmt: skip
    low = tube(
        [shoulder + (cuff - shoulder) * 0.8, elbow, wrist, hand, tips],
        np.array((0.042, 0.041, 0.029, 0.042, 0.018)) * r, 5,
    )  # fmt: skip
    return (top.paint(cloth).part("Shirt") + low.paint(WHITE).part("Skin")).crease(80).both()


BODIES = {"man": man_body()}


def enter(who, pose):
    @model(f"m_{who}_{pose}", height=1.72, triangles=450, dirt=0, open_ok=False)
    def person():
        return BODIES[who] + arms(pose)


for who in BODIES:
    for pose in ARMS:
        enter(who, pose)

build("people", size=512)
