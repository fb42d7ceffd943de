"""Animals: wild ones for the herds, parrots, and the cattle of the farms. Each is grown from bones and melted into one skin."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
from bodies import hoop, over
from parts import *
from workshop import *


def bone(*points, n=8):
    """A round limb along points of (x, y, z, radius)."""
    p = np.array(points, float)
    return tube(p[:, :3], p[:, 3], n)


def trunk(*rings):
    """A body from tail to chest: rings of (z, half width, lowest, highest)."""
    return skin([hoop(w, a, b, z, 10, 2.1) for z, w, a, b in rings])


def leaf(length, width, thick, colour, inner, bend=0.0):
    """An ear: flat, pointed, hollow on its front. Stands on y = 0."""
    rings = [(0.45, 0), (1, 0.35), (0.8, 0.7), (0.06, 1)]
    out = skin(
        [oval(width * w, thick * (0.4 + w * 0.6), 6, y * length, z=bend * y * y, turn=0) for w, y in rings]
    )
    return out.without("bottom").crease(80).paint(lambda p, n: mix(colour, inner, n[:, 2] > 0.3))


def eye(x, y, z, r, colour="#17120f"):
    """Both eyes, dark with a glint."""

    def paint(p, n):
        return mix(colour, WHITE, np.linalg.norm(p - (r * 0.35, r * 1.55, r * 0.75), axis=1) < r * 0.42)

    return ball(r, 6, 4).paint(raw(paint)).detail(2).move(0, -r, 0).bend(lambda p: p + (x, y, z)).both()


class Animal:
    """
    `flesh`: painted bones of everything but the legs. `fore`, `hind`: bones of the left legs, from the
    hip down. `change`(colours, points, normals) goes over the colours of the bones; `after`: ears, eyes
    and horns, put on after the melting.
    """

    def __init__(
        self, height, flesh, fore, hind, leg_colour, change, after, triangles=1150, stride=24, grain=0.011
    ):
        self.height, self.stride, self.legs = height, stride, (fore, hind)
        for leg in self.legs:
            if leg:
                # The thigh ends round, inside the body.
                x, y, z, r = leg[0]
                thigh = ((x * 0.55, y + 0.85 * r, z, 0.35 * r), (x * 0.8, y + 0.5 * r, z, 0.8 * r))
                flesh = flesh + bone(*thigh, *leg).both().paint(leg_colour)
        tall = np.ptp(flesh.points[:, 1])
        body = flesh.melt(grain * tall, triangles - after.triangles)
        self.body = body.paint(over(body.faces[0].paint, change)) + after

    def pose(self, moment=0):
        """0: standing; 1 and -1: the two moments of a step."""
        shape, rest = self.body, self.body.points
        for k, leg in enumerate(self.legs if moment else ()):
            if not leg:
                continue
            leg = np.array(leg)
            hip, knee = leg[0, :3], leg[1, :3]
            drop, thick = hip[1] - knee[1], leg[1, 3]
            back, front = (leg[1:, 2] - leg[1:, 3]).min(), (leg[1:, 2] + leg[1:, 3]).max()
            for side in (1, -1):
                ahead = moment * side * (1 if k == 0 else -1) > 0

                # Nothing of tail or belly: told from where the points lie while the animal stands.
                x, y, z = rest[:, 0] * side, rest[:, 1], rest[:, 2]
                mine = (
                    step(0, thick, x)
                    * step(back - 2 * thick, back - thick, z)
                    * step(front + 2 * thick, front + thick, z)
                )
                shin = mine * step(knee[1] + 0.1 * drop, knee[1] - 0.25 * drop, y)
                whole = mine * step(hip[1] - 0.15 * drop, knee[1] + 0.1 * drop, y)
                # The shin folds first, while the leg is still straight.
                if ahead:
                    shape = shape.swing(self.stride * 1.1, "x", knee, lambda _: shin)
                shape = shape.swing(-self.stride if ahead else self.stride * 0.8, "x", hip, lambda _: whole)
        lo, hi = shape.size
        return shape.scale(self.height / (hi[1] - lo[1]))


def enter(name, height, animal):
    """The three keys of a species; the animal is grown when the first is asked for."""
    grown = []

    for pose, moment in (("staan", 0), ("loop_a", 1), ("loop_b", -1)):

        @model(f"d_{name}_{pose}", height=height, triangles=1200, dirt=0.1)
        def make(moment=moment):
            if not grown:
                grown.append(animal())
            return grown[0].pose(moment)


def fox():
    rust, white, black = "#d9702a", "#f6efe4", "#2a1d18"
    flesh = (
        trunk((-0.32, 0.05, 0.3, 0.41), (-0.2, 0.085, 0.25, 0.43), (0.02, 0.08, 0.26, 0.42), (0.2, 0.092, 0.22, 0.43), (0.31, 0.06, 0.27, 0.42))
        + bone((0, 0.36, 0.24, 0.08), (0, 0.47, 0.34, 0.066))
        + bone((0, 0.5, 0.34, 0.07), (0, 0.5, 0.41, 0.072), (0, 0.472, 0.48, 0.04), (0, 0.455, 0.57, 0.02))
    ).paint(rust) + bone((0, 0.39, -0.3, 0.026), (0, 0.35, -0.42, 0.055), (0, 0.28, -0.56, 0.075), (0, 0.23, -0.68, 0.055), (0, 0.2, -0.78, 0.012)).paint(rust)  # fmt: skip

    def change(out, p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        out[(z < -0.64)] = rgb(white)
        out[(z > 0.3) & (y < 0.47 + 0.35 * np.maximum(0, x - 0.03)) & (y > 0.3)] = rgb(white)
        out[(z > 0.22) & (y < 0.4) & (y > 0.23) & (x < 0.06)] = rgb(white)
        out[(y < 0.15)] = rgb(black)

    ears = leaf(0.125, 0.042, 0.016, rust, "#f1dcc4").paint(black, lambda c, n: n[2] < 0.3 and c[1] > 0.06)
    ears = ears.turn(-14, "z").move(0.047, 0.545, 0.365).both()
    nose = ball(0.017, 6, 4).paint(black).move(0, 0.452, 0.575)
    return Animal(
        1.05, flesh,
        ((0.055, 0.31, 0.2, 0.05), (0.055, 0.17, 0.2, 0.026), (0.055, 0.05, 0.2, 0.022), (0.055, 0.02, 0.225, 0.022)),
        ((0.058, 0.33, -0.22, 0.07), (0.062, 0.2, -0.175, 0.038), (0.062, 0.11, -0.245, 0.021), (0.062, 0.04, -0.235, 0.021), (0.062, 0.02, -0.21, 0.022)),
        rust, change, ears + eye(0.05, 0.515, 0.455, 0.013) + nose,
    )  # fmt: skip


def wolf():
    grey, pale, dark = "#868a8e", "#d9d4c9", "#3d4045"
    flesh = (
        trunk((-0.32, 0.06, 0.32, 0.44), (-0.2, 0.092, 0.28, 0.46), (0, 0.088, 0.27, 0.46), (0.2, 0.112, 0.23, 0.49), (0.32, 0.085, 0.28, 0.48))
        + bone((0, 0.4, 0.24, 0.112), (0, 0.5, 0.37, 0.1))
        + bone((0, 0.55, 0.38, 0.08), (0, 0.545, 0.45, 0.077), (0, 0.515, 0.53, 0.05), (0, 0.5, 0.62, 0.032))
        + bone((0, 0.42, -0.31, 0.03), (0, 0.34, -0.41, 0.05), (0, 0.22, -0.47, 0.057), (0, 0.12, -0.5, 0.015))
    ).paint(grey)  # fmt: skip

    def change(out, p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        back = step(0.4, 0.47, y) * (z < 0.36) * step(0.07, 0.02, x) + (z < -0.36) * step(0.22, 0.14, y)
        out[:] = mix(out, dark, 0.8 * np.clip(back, 0, 1))
        under = (
            (z > 0.3) & (y < 0.51 + 0.3 * np.maximum(0, x - 0.03))
            | (y < 0.3)
            | (z > 0.1) & (y < 0.36) & (x < 0.07)
        )
        out[under & (z > -0.38)] = rgb(pale)

    ears = leaf(0.115, 0.042, 0.018, grey, "#c9b8ab").turn(-12, "z").move(0.05, 0.6, 0.41).both()
    nose = ball(0.021, 6, 4).paint("#1c1a1a").move(0, 0.495, 0.625)
    return Animal(
        1.35, flesh,
        ((0.068, 0.35, 0.2, 0.062), (0.068, 0.2, 0.2, 0.034), (0.068, 0.05, 0.2, 0.028), (0.068, 0.024, 0.23, 0.028)),
        ((0.068, 0.36, -0.22, 0.08), (0.07, 0.22, -0.17, 0.043), (0.07, 0.13, -0.245, 0.026), (0.07, 0.045, -0.235, 0.026), (0.07, 0.024, -0.205, 0.028)),
        grey, change, ears + eye(0.054, 0.56, 0.5, 0.012, "#7a5410") + nose,
    )  # fmt: skip


def fawn():
    tan, pale = "#b9743c", "#f3e6d2"
    flesh = (
        trunk((-0.4, 0.08, 0.62, 0.8), (-0.25, 0.135, 0.55, 0.87), (0, 0.14, 0.54, 0.85), (0.22, 0.14, 0.52, 0.87), (0.38, 0.085, 0.6, 0.84))
        + bone((0, 0.76, 0.3, 0.1), (0, 0.93, 0.44, 0.067), (0, 1.08, 0.52, 0.06))
        + bone((0, 1.13, 0.5, 0.072), (0, 1.12, 0.6, 0.07), (0, 1.08, 0.71, 0.046), (0, 1.06, 0.79, 0.034))
        + bone((0, 0.8, -0.4, 0.035), (0, 0.76, -0.47, 0.04), (0, 0.68, -0.5, 0.012))
    ).paint(tan)  # fmt: skip

    def change(out, p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        cell = np.column_stack([p[:, 0] * 0 + np.sign(p[:, 0]), y, z]) / (1, 0.075, 0.095)
        i = np.floor(cell)
        shift = 0.5 * (i[:, 1] % 2)
        spot = np.hypot((cell[:, 1] % 1 - 0.5) * 0.075, ((cell[:, 2] + shift) % 1 - 0.5) * 0.095) < 0.019
        out[spot & (y > 0.68) & (y < 0.84) & (z > -0.38) & (z < 0.26)] = rgb(pale)
        out[(y < 0.585) & (x < 0.09) & (y > 0.5)] = rgb(pale)
        out[(z > 0.42) & (n[:, 1] < -0.35) & (y > 0.9)] = rgb(pale)
        out[(z < -0.42) & (n[:, 1] < 0.2)] = rgb(pale)
        out[(z > 0.73) & (n[:, 1] < 0.3)] = rgb(pale)
        out[y < 0.055] = rgb("#2d211a")

    ears = leaf(0.2, 0.055, 0.02, tan, "#f0cdb4").turn(-58, "z").move(0.035, 1.16, 0.48).both()
    nose = ball(0.026, 6, 4).paint("#1f1815").move(0, 1.055, 0.795)
    return Animal(
        1.7, flesh,
        ((0.08, 0.66, 0.25, 0.075), (0.08, 0.38, 0.25, 0.037), (0.08, 0.2, 0.255, 0.024), (0.08, 0.03, 0.26, 0.03)),
        ((0.08, 0.7, -0.26, 0.11), (0.085, 0.44, -0.2, 0.05), (0.085, 0.29, -0.31, 0.028), (0.085, 0.03, -0.28, 0.03)),
        tan, change, ears + eye(0.056, 1.135, 0.635, 0.02) + nose,
    )  # fmt: skip


def woolly(seed, spread, lumps, r):
    """Tufts of wool over a body: spots on an ellipsoid given by its half sizes and middle."""
    g = np.random.default_rng(seed)
    (a, b, c), (y, z) = spread
    out = []
    for k in range(lumps):
        h = 1 - 2 * (k + 0.5) / lumps
        turn, s = k * 2.4, math.sqrt(1 - h * h)
        size = r * (0.85 + 0.3 * g.random())
        out.append(
            ball(size, 7, 5).move(a * s * math.cos(turn), y + b * s * math.sin(turn) - size, z + c * h)
        )
    return sum(out)


def wool(colour, shade):
    """Curls: soft dark lines between small lumps."""
    return lambda p, n: mix(
        colour, shade, 0.6 * step(0.5, 0.2, noise(p / 0.035, 3)) + 0.3 * step(0.6, 0.2, noise(p / 0.1, 5))
    )


def lamb():
    white, skin_colour = wool("#fbf6ea", "#d3c8b4"), "#f3ddcc"
    flesh = (trunk((-0.3, 0.08, 0.45, 0.62), (0, 0.13, 0.37, 0.65), (0.27, 0.09, 0.43, 0.64)) + bone((0, 0.56, 0.22, 0.12), (0, 0.68, 0.31, 0.1))
             + woolly(3, ((0.1, 0.1, 0.26), (0.52, -0.01)), 24, 0.078) + ball(0.06, 8, 5).scale(1.2, 0.9, 1).move(0, 0.745, 0.31)
             + bone((0, 0.55, -0.32, 0.05), (0, 0.45, -0.4, 0.05))).paint(white)  # fmt: skip
    flesh += bone((0, 0.74, 0.32, 0.085), (0, 0.725, 0.42, 0.076), (0, 0.675, 0.52, 0.052)).paint(skin_colour)

    def change(out, p, n):
        out[p[:, 1] < 0.05] = rgb("#4a3a32")
        mouth = (p[:, 2] > 0.505) & (np.abs(p[:, 1] - 0.675) < 0.03)
        out[mouth] = mix("#e79a97", "#b8625f", np.abs(p[:, 0]) < 0.008)[mouth]

    ears = leaf(0.15, 0.036, 0.018, "#f6e6d8", "#eab5a8").turn(-108, "z").move(0.065, 0.77, 0.34).both()
    return Animal(
        1.2, flesh,
        ((0.075, 0.48, 0.18, 0.065), (0.075, 0.26, 0.18, 0.036), (0.075, 0.14, 0.185, 0.03), (0.075, 0.035, 0.19, 0.035)),
        ((0.075, 0.5, -0.2, 0.08), (0.078, 0.3, -0.17, 0.042), (0.078, 0.18, -0.23, 0.03), (0.078, 0.035, -0.21, 0.035)),
        "#f4eadb", change, ears + eye(0.069, 0.745, 0.435, 0.018), 1150,
    )  # fmt: skip


def red_panda():
    rust, cream, black = "#b4512a", "#f5e6d0", "#2a1b18"
    flesh = (
        trunk((-0.27, 0.07, 0.18, 0.32), (-0.1, 0.12, 0.14, 0.37), (0.08, 0.115, 0.14, 0.36), (0.23, 0.09, 0.17, 0.35))
        + bone((0, 0.29, 0.2, 0.105), (0, 0.36, 0.32, 0.112))
        + trunk((0.25, 0.09, 0.28, 0.46), (0.35, 0.135, 0.27, 0.48), (0.42, 0.1, 0.29, 0.44), (0.5, 0.042, 0.3, 0.38))
        + bone((0, 0.3, -0.25, 0.05), (0, 0.28, -0.4, 0.085), (0, 0.24, -0.58, 0.092), (0, 0.21, -0.75, 0.07), (0, 0.2, -0.84, 0.02))
    ).paint(rust)  # fmt: skip

    def change(out, p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        tail = z < -0.33
        out[tail] = mix(rust, "#e0a06a", np.abs(((z + 0.33) / 0.13) % 1 - 0.5) < 0.2)[tail]
        out[(y < 0.2) & ~tail] = rgb(black)
        head = z > 0.34
        out[head & (z > 0.44) & (y < 0.375)] = rgb(cream)
        out[head & (np.hypot(x - 0.055, y - 0.425) < 0.024)] = rgb(cream)
        out[head & (np.hypot((x - 0.115) / 1.2, y - 0.355) < 0.034)] = rgb(cream)
        out[head & (np.abs(x - 0.058 - 0.25 * (0.36 - y)) < 0.013) & (y < 0.37) & (y > 0.3)] = rgb("#8a3418")

    ears = leaf(0.1, 0.052, 0.02, cream, "#5a2a1c").turn(-28, "z").move(0.085, 0.445, 0.32).both()
    nose = ball(0.019, 6, 4).paint("#1a1412").move(0, 0.345, 0.5)
    return Animal(
        0.95, flesh,
        ((0.085, 0.23, 0.15, 0.06), (0.088, 0.13, 0.15, 0.047), (0.088, 0.045, 0.15, 0.042), (0.088, 0.035, 0.19, 0.04)),
        ((0.085, 0.24, -0.17, 0.07), (0.09, 0.13, -0.15, 0.05), (0.09, 0.045, -0.18, 0.042), (0.09, 0.035, -0.135, 0.04)),
        black, change, ears + eye(0.052, 0.385, 0.455, 0.015) + nose,
    )  # fmt: skip


def raccoon():
    grey, pale, black = "#85827d", "#ece7dd", "#211f20"
    flesh = (
        trunk((-0.3, 0.075, 0.2, 0.35), (-0.14, 0.13, 0.16, 0.42), (0.06, 0.12, 0.16, 0.39), (0.22, 0.085, 0.19, 0.35))
        + bone((0, 0.3, 0.18, 0.095), (0, 0.35, 0.3, 0.092))
        + trunk((0.24, 0.08, 0.28, 0.44), (0.33, 0.12, 0.27, 0.45), (0.4, 0.085, 0.28, 0.41), (0.47, 0.042, 0.29, 0.36), (0.53, 0.022, 0.295, 0.335))
        + bone((0, 0.3, -0.27, 0.045), (0, 0.27, -0.4, 0.07), (0, 0.21, -0.55, 0.075), (0, 0.16, -0.68, 0.055), (0, 0.14, -0.76, 0.015))
    ).paint(grey)  # fmt: skip

    def change(out, p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        tail = z < -0.36
        out[tail] = mix(pale, black, np.abs(((z + 0.36) / 0.115) % 1 - 0.5) < 0.25)[tail]
        out[(y < 0.08)] = rgb(black)
        head = z > 0.31
        out[head & (y < 0.43)] = rgb(pale)
        mask = head & (np.abs(y - 0.368 + 0.35 * np.maximum(0, x - 0.04)) < 0.03) & (x > 0.016)
        out[mask] = rgb(black)
        out[head & (x < 0.014) & (y > 0.335)] = rgb("#4a4646")
        out[:] = mix(out, black, 0.35 * step(0.36, 0.42, y) * (z < 0.2) * (z > -0.36))

    ears = leaf(0.075, 0.04, 0.02, pale, "#3a3636").turn(-24, "z").move(0.075, 0.425, 0.3).both()
    nose = ball(0.018, 6, 4).paint(black).move(0, 0.3, 0.535)
    return Animal(
        0.9, flesh,
        ((0.075, 0.25, 0.15, 0.052), (0.077, 0.14, 0.15, 0.034), (0.077, 0.04, 0.15, 0.028), (0.077, 0.026, 0.19, 0.028)),
        ((0.08, 0.28, -0.18, 0.078), (0.085, 0.15, -0.14, 0.043), (0.085, 0.045, -0.19, 0.03), (0.085, 0.026, -0.14, 0.03)),
        grey, change, ears + eye(0.047, 0.37, 0.425, 0.013) + nose,
    )  # fmt: skip


def capybara():
    brown = "#a06f44"
    flesh = (
        trunk((-0.52, 0.13, 0.34, 0.55), (-0.33, 0.215, 0.22, 0.66), (0.08, 0.215, 0.2, 0.63), (0.36, 0.17, 0.25, 0.61))
        + bone((0, 0.48, 0.3, 0.16), (0, 0.58, 0.48, 0.14))
        + trunk((0.4, 0.11, 0.49, 0.74), (0.52, 0.13, 0.47, 0.77), (0.7, 0.115, 0.47, 0.73), (0.82, 0.1, 0.47, 0.7), (0.86, 0.07, 0.5, 0.67))
        + bone((0.085, 0.74, 0.46, 0.035), (0.1, 0.785, 0.44, 0.026)).both()
    ).paint(patchy(brown, "#7c5230", 0.12, 0.6))  # fmt: skip

    def change(out, p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        out[:] = mix(out, "#5d3e28", 0.7 * step(0.72, 0.86, z) + 0.5 * step(0.16, 0.06, y))
        out[(z > 0.84) & (np.hypot(x - 0.035, y - 0.635) < 0.014)] = rgb("#1d1512")
        out[(z > 0.76) & (np.abs(y - 0.545) < 0.006)] = rgb("#2d1d14")

    return Animal(
        1.0, flesh,
        ((0.12, 0.32, 0.24, 0.09), (0.125, 0.18, 0.24, 0.058), (0.125, 0.05, 0.24, 0.045), (0.125, 0.035, 0.3, 0.045)),
        ((0.13, 0.36, -0.33, 0.12), (0.135, 0.19, -0.27, 0.068), (0.135, 0.05, -0.33, 0.045), (0.135, 0.035, -0.25, 0.045)),
        brown, change, eye(0.108, 0.69, 0.6, 0.018),
    )  # fmt: skip


def lion():
    sand, mane, pale = "#d9a45a", "#8a4a22", "#f2dfbd"
    flesh = (
        trunk((-0.82, 0.15, 0.78, 1.04), (-0.55, 0.21, 0.65, 1.12), (0, 0.2, 0.62, 1.08), (0.45, 0.24, 0.55, 1.16), (0.7, 0.18, 0.62, 1.14))
        + trunk((0.92, 0.16, 1.1, 1.46), (1.08, 0.17, 1.08, 1.44), (1.2, 0.12, 1.07, 1.34), (1.32, 0.085, 1.08, 1.26))
        + bone((0, 1.0, -0.78, 0.045), (0, 0.8, -1.0, 0.032), (0, 0.52, -1.12, 0.028))
    ).paint(sand)  # fmt: skip
    flesh += (
        bone((0, 0.98, 0.5, 0.26), (0, 1.14, 0.72, 0.36), (0, 1.25, 0.92, 0.35), (0, 1.27, 1.02, 0.25), n=10) + bone((0, 0.85, 0.72, 0.2), (0, 0.72, 0.78, 0.1))
        + bone((0, 0.52, -1.12, 0.06), (0, 0.42, -1.17, 0.07), (0, 0.34, -1.22, 0.015))
    ).paint(lambda p, n: mix(mane, "#5a2c14", 0.8 * noise(p * (9, 4, 9), 4)))  # fmt: skip

    def change(out, p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        muzzle = (z > 1.2) & (y < 1.23)
        out[muzzle] = rgb(pale)
        out[(z > 1.27) & (np.abs(y - 1.215) < 0.035) & (x < 0.05)] = rgb("#4a2a22")
        out[(z > 1.24) & (np.abs(y - 1.125 - x * 0.3) < 0.011)] = rgb("#5a3428")

    ears = ball(0.085, 7, 5).scale(1, 1, 0.6).paint(sand).move(0.2, 1.43, 0.94).both()
    return Animal(
        1.8, flesh,
        ((0.16, 0.76, 0.48, 0.14), (0.16, 0.42, 0.48, 0.09), (0.16, 0.12, 0.48, 0.07), (0.16, 0.065, 0.57, 0.075)),
        ((0.16, 0.84, -0.55, 0.18), (0.17, 0.5, -0.42, 0.1), (0.17, 0.31, -0.61, 0.063), (0.17, 0.1, -0.58, 0.063), (0.17, 0.065, -0.49, 0.073)),
        sand, change, ears + eye(0.085, 1.325, 1.17, 0.024, "#5a3a10"), 1150,
    )  # fmt: skip


def polar_bear():
    white = "#f6f1e4"
    flesh = (
        trunk((-1.0, 0.24, 0.8, 1.2), (-0.7, 0.36, 0.58, 1.42), (-0.1, 0.38, 0.5, 1.36), (0.5, 0.34, 0.52, 1.36), (0.82, 0.24, 0.65, 1.28))
        + bone((0, 1.05, 0.6, 0.28), (0, 1.2, 1.02, 0.2))
        + bone((0, 1.27, 1.08, 0.18), (0, 1.26, 1.25, 0.165), (0, 1.19, 1.42, 0.105), (0, 1.16, 1.56, 0.075))
        + bone((0.12, 1.4, 1.08, 0.05), (0.14, 1.47, 1.07, 0.045)).both() + bone((0, 1.15, -1.0, 0.08), (0, 1.02, -1.1, 0.05))
    ).paint(patchy(white, "#dccfae", 0.35, 0.55))  # fmt: skip

    def change(out, p, n):
        toes = (p[:, 1] < 0.07) & (n[:, 2] > 0.2)
        out[toes & (np.abs((p[:, 0] / 0.07) % 1 - 0.5) < 0.2)] = rgb("#4a453f")
        out[(p[:, 2] > 1.5) & (np.abs(p[:, 1] - 1.125) < 0.012)] = rgb("#5a524a")

    nose = ball(0.05, 7, 4).paint("#1a1818").move(0, 1.14, 1.6)
    return Animal(
        2.2, flesh,
        ((0.21, 0.88, 0.52, 0.21), (0.25, 0.5, 0.52, 0.165), (0.25, 0.16, 0.52, 0.135), (0.25, 0.1, 0.66, 0.125)),
        ((0.2, 0.92, -0.65, 0.26), (0.26, 0.5, -0.58, 0.185), (0.26, 0.16, -0.66, 0.135), (0.26, 0.1, -0.52, 0.125)),
        white, change, eye(0.1, 1.3, 1.36, 0.022) + nose, 1150, 20,
    )  # fmt: skip


def elephant():
    grey = "#93908d"

    def hide(p, n):
        fold = np.abs(noise(p * (2.2, 7, 2.2), 4) - 0.5) < 0.05
        return mix(mix(grey, "#756f6a", noise(p / 0.7, 2)), "#6a6560", 0.6 * fold)

    flesh = (
        trunk((-1.5, 0.42, 1.6, 2.65), (-1.05, 0.8, 1.2, 3.1), (0, 0.9, 1.05, 3.25), (0.9, 0.74, 1.2, 3.1), (1.3, 0.5, 1.55, 2.9))
        + bone((0, 2.6, 1.1, 0.62), (0, 2.95, 1.6, 0.62), (0, 2.85, 2.0, 0.5))
        + bone((0, 2.6, 2.15, 0.4), (0, 2.0, 2.55, 0.27), (0, 1.3, 2.66, 0.2), (0, 0.7, 2.62, 0.16), (0, 0.42, 2.82, 0.13))
        + bone((0, 2.6, -1.45, 0.08), (0, 1.9, -1.72, 0.055), (0, 1.4, -1.74, 0.08))
    ).paint(hide)  # fmt: skip

    def change(out, p, n):
        nails = (p[:, 1] < 0.2) & (n[:, 2] > 0.3) & (np.abs((p[:, 0] / 0.17) % 1 - 0.5) < 0.33)
        out[nails] = rgb("#d8cfc0")
        tube_ = (p[:, 2] > 2.3) & (p[:, 1] < 2.3)
        out[tube_ & (np.abs((p[:, 1] / 0.16) % 1 - 0.5) < 0.08)] *= 0.82

    outline = [
        (0, -0.55),
        (0.3, -0.95),
        (0.62, -1.1),
        (0.95, -0.75),
        (1.2, 0.0),
        (1.08, 0.5),
        (0.62, 0.68),
        (0.15, 0.55),
        (0, 0.2),
    ]
    ear = extrude(outline, 0.09, bevel=0.03).paint(
        lambda p, n: mix(grey, "#b59a90", 0.5 * (n[:, 2] > 0.5) * step(0.1, 0.9, p[:, 0]))
    )
    ears = ear.turn(38).move(0.5, 2.95, 1.5).both()
    tusks = bone(
        (0.27, 2.35, 2.2, 0.1), (0.36, 1.9, 2.62, 0.085), (0.34, 1.8, 3.0, 0.05), (0.3, 1.9, 3.25, 0.01), n=6
    ).crease(80)
    return Animal(
        3.8, flesh,
        ((0.48, 1.8, 0.8, 0.44), (0.5, 1.0, 0.8, 0.31), (0.5, 0.3, 0.8, 0.28), (0.5, 0.04, 0.82, 0.32)),
        ((0.46, 1.9, -0.95, 0.5), (0.5, 1.05, -0.85, 0.33), (0.5, 0.3, -0.98, 0.27), (0.5, 0.04, -0.95, 0.31)),
        hide, change, ears + tusks.paint("#f5ecd8").both() + eye(0.46, 2.97, 1.93, 0.055), 1150, 15,
    )  # fmt: skip


def cells(p, size):
    """How far points lie from the border between irregular patches (0 on it), in patches."""
    q = p / size
    i = np.floor(q)
    near = np.full((len(p), 2), 9.0)
    for k in range(27):
        j = i + (k % 3 - 1, k // 3 % 3 - 1, k // 9 - 1)
        spot = j + 0.15 + 0.7 * np.stack([noise(j * 7.31 + 0.5, 3 + a) for a in range(3)], axis=1)
        d = np.linalg.norm(q - spot, axis=1)
        near = np.sort(np.column_stack([near, d]), axis=1)[:, :2]
    return near[:, 1] - near[:, 0]


def giraffe():
    cream, brown = "#f0d9a6", "#a5622c"
    flesh = (
        trunk((-0.82, 0.22, 2.0, 2.55), (-0.45, 0.35, 1.82, 2.8), (0.15, 0.37, 1.76, 3.05), (0.55, 0.3, 1.85, 3.15))
        + bone((0, 2.65, 0.35, 0.42), (0, 3.3, 0.78, 0.26), (0, 4.1, 1.12, 0.18), (0, 4.75, 1.36, 0.155))
        + bone((0, 4.86, 1.36, 0.17), (0, 4.83, 1.6, 0.155), (0, 4.7, 1.88, 0.1), (0, 4.63, 2.05, 0.085))
        + bone((0, 2.55, -0.8, 0.055), (0, 1.8, -0.95, 0.03), (0, 1.45, -0.95, 0.07))
    ).paint(cream)  # fmt: skip

    def change(out, p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        size = np.where(y > 3.2, 0.3, 0.4)[:, None]
        patch = cells(p, size) > 0.13
        out[patch & (y > 1.15) & (y < 4.7)] = rgb(brown)
        out[(z < -0.86) & (y < 1.75)] = rgb("#2d1d14")
        ridge = (x < 0.05) & (n[:, 2] < -0.3) & (y > 3.1) & (y < 4.9)
        out[ridge] = rgb("#7a3f1a")
        out[:] = mix(out, "#8a6a4a", 0.7 * step(1.85, 2.1, z))
        out[y < 0.13] = rgb("#3a2a20")

    horn = bone((0.07, 4.95, 1.4, 0.04), (0.085, 5.17, 1.35, 0.035), n=6).paint(brown) + ball(
        0.05, 6, 4
    ).paint("#2d1d14").move(0.086, 5.13, 1.35)
    ears = leaf(0.27, 0.07, 0.025, cream, "#d9b08a").turn(-75, "z").move(0.12, 4.95, 1.33)
    return Animal(
        5.2, flesh,
        ((0.2, 2.15, 0.4, 0.22), (0.2, 1.2, 0.42, 0.115), (0.2, 0.6, 0.41, 0.075), (0.2, 0.05, 0.42, 0.095)),
        ((0.2, 2.25, -0.5, 0.26), (0.21, 1.3, -0.4, 0.125), (0.21, 0.7, -0.54, 0.078), (0.21, 0.05, -0.5, 0.095)),
        cream, change, (horn + ears).both() + eye(0.135, 4.88, 1.62, 0.035), 1180, 17, 0.0085,
    )  # fmt: skip


def axolotl():
    pink, frill = "#f6b3bd", "#e0486a"
    flesh = (
        trunk((-0.98, 0.012, 0.12, 0.17), (-0.8, 0.02, 0.06, 0.25), (-0.5, 0.032, 0.045, 0.25), (-0.28, 0.06, 0.05, 0.19), (-0.05, 0.105, 0.035, 0.2), (0.18, 0.1, 0.04, 0.2), (0.3, 0.08, 0.06, 0.19))
        + trunk((0.22, 0.09, 0.06, 0.2), (0.34, 0.165, 0.05, 0.235), (0.46, 0.165, 0.055, 0.215), (0.55, 0.11, 0.07, 0.18), (0.58, 0.05, 0.09, 0.15))
        + (bone((0.07, 0.1, 0.14, 0.034), (0.18, 0.075, 0.17, 0.028), (0.22, 0.02, 0.22, 0.03), (0.23, 0.015, 0.27, 0.018))
           + bone((0.06, 0.1, -0.2, 0.036), (0.17, 0.075, -0.22, 0.03), (0.21, 0.02, -0.19, 0.03), (0.22, 0.015, -0.14, 0.018))).both()
    ).paint(patchy(pink, "#ffd3d6", 0.1, 0.7))  # fmt: skip

    def change(out, p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        fin = (z < -0.3) & ((y > 0.2) | (y < 0.08))
        out[fin] = rgb("#ef8fa4")
        smile = (z > 0.42) & (np.abs(y - 0.095 - 1.3 * np.maximum(0, x - 0.07) ** 2 * 6) < 0.006)
        out[smile] = rgb("#a83a55")
        out[(z > 0.4) & (np.hypot(x - 0.12, y - 0.125) < 0.022)] = rgb("#f58ba0")

    gill = leaf(0.2, 0.042, 0.014, frill, "#ff8fa8")
    gills = sum(gill.turn(-a, "z").turn(t).move(0.13, 0.17, 0.29) for a, t in ((28, 20), (58, 25), (88, 30)))
    out = Animal(
        0.8, flesh, None, None, pink, change, gills.both() + eye(0.125, 0.195, 0.47, 0.017), 1000, grain=0.03
    )
    standing = out.body

    def pose(moment=0):
        """It doesn't step: its tail sways."""
        shape = standing.swing(18 * moment, "y", (0, 0, -0.2), lambda p: step(-0.2, -0.95, p[:, 2]))
        return shape.scale(0.8 / np.ptp(shape.points[:, 1]))

    out.pose = pose
    return out


for name, height, make_animal in (
    ("Fawn", 1.7, fawn), ("Fox", 1.05, fox), ("Lamb", 1.2, lamb), ("RedPanda", 0.95, red_panda),
    ("Capybara", 1.0, capybara), ("Raccoon", 0.9, raccoon), ("Wolf", 1.35, wolf), ("Elephant", 3.8, elephant),
    ("Giraffe", 5.2, giraffe), ("Lion", 1.8, lion), ("PolarBear", 2.2, polar_bear), ("Axolotl", 0.8, axolotl),
):  # fmt: skip
    enter(name, height, make_animal)


def parrot():
    """A macaw in flight; its wings lie level."""
    red, yellow, blue = "#d8261f", "#f6c11f", "#1f55b8"
    hull = [
        (-0.34, 0.035, -0.03, 0.04),
        (-0.16, 0.09, -0.1, 0.075),
        (0.04, 0.115, -0.12, 0.095),
        (0.2, 0.085, -0.065, 0.115),
        (0.31, 0.075, -0.03, 0.125),
        (0.38, 0.03, 0.01, 0.09),
    ]

    def plumage(p, n):
        out = mix(red, "#a8150f", step(0.0, -0.3, p[:, 2]))
        out[(p[:, 2] > 0.27) & (np.abs(p[:, 1] - 0.05) < 0.035) & (np.abs(p[:, 0]) > 0.03)] = rgb("#fbf3e6")
        return out

    body = skin([hoop(w, a, b, z, 6, 2) for z, w, a, b in hull]).crease(80).paint(plumage)
    beak = (
        skin(
            [
                hoop(w, a, b, z, 4, 2)
                for z, w, a, b in (
                    (0.35, 0.032, 0.01, 0.085),
                    (0.41, 0.02, 0.0, 0.06),
                    (0.43, 0.004, -0.035, -0.02),
                )
            ]
        )
        .paint("#e9dfca")
        .paint("#2a2422", lambda c, n: n[1] < -0.2)
    )
    tail = skin(
        [
            [(w, 0.012, z), (-w, 0.012, z), (-w, -0.012, z), (w, -0.012, z)]
            for z, w in ((-0.95, 0.02), (-0.6, 0.06), (-0.28, 0.05))
        ]
    )
    tail = tail.paint(lambda p, n: mix(red, blue, (np.abs(p[:, 0]) > 0.03) | (p[:, 2] < -0.8)))

    def feathers(p, n):
        z = p[:, 2] + 0.018 * np.abs(np.sin(p[:, 0] * 30)) - 0.1 * p[:, 0]
        out = mix(red, yellow, z < 0.04)
        out[z < -0.055] = rgb(blue)
        out[n[:, 1] < -0.3] = mix(out, "#d88a2a", 0.35)[n[:, 1] < -0.3]
        return out

    # Leading and trailing edge at each distance from the body.
    spans = ((0.05, 0.17, -0.2), (0.35, 0.21, -0.27), (0.62, 0.14, -0.26), (0.86, -0.06, -0.2))
    wing = skin(
        [[(x, 0.0, b), (x, 0.014, (a + b) / 2), (x, 0.0, a), (x, -0.012, (a + b) / 2)] for x, a, b in spans]
    )
    return body + beak + tail + eye(0.066, 0.065, 0.325, 0.016), wing.crease(80).paint(feathers).move(y=0.03)


PARROT = []


def flying(way):
    if not PARROT:
        PARROT.extend(parrot())
    body, wing = PARROT
    # The arm swings far, the hand bends back a little.
    beat = wing.swing(26 * way, "z", (0.35, 0.03, 0), lambda p: step(0.3, 0.6, p[:, 0])).turn(
        34 * way, "z", (0.05, 0.03, 0)
    )
    shape = body + beat.both()
    return shape.scale(1.4 / np.ptp(shape.points[:, 1]))


@model("d_Parrot_vlieg_a", height=1.4, triangles=250, dirt=0)
def parrot_up():
    return flying(1)


@model("d_Parrot_vlieg_b", height=1.4, triangles=250, dirt=0)
def parrot_down():
    return flying(-1)


def cow(patches, ear_colour, grazing):
    at, drop, tilt = np.array((0, 1.4, 1.0)), np.array((0, -0.68, 0.12)), 58

    def lower(head):
        """Down to the grass."""
        return head.turn(tilt, "x", at).move(*drop) if grazing else head

    barrel = trunk(
        (-0.88, 0.17, 0.95, 1.34),
        (-0.62, 0.3, 0.78, 1.44),
        (0, 0.345, 0.63, 1.39),
        (0.45, 0.29, 0.65, 1.42),
        (0.74, 0.2, 0.8, 1.38),
    )
    neck = (
        bone((0, 1.13, 0.6, 0.24), (0, 0.78, 1.08, 0.15))
        if grazing
        else bone((0, 1.13, 0.6, 0.24), (0, 1.32, 0.98, 0.17))
    )
    head = bone((0, 1.41, 1.0, 0.145), (0, 1.36, 1.18, 0.14), (0, 1.23, 1.4, 0.105), (0, 1.17, 1.5, 0.092))
    tail = bone(
        (0, 1.36, -0.86, 0.045), (0, 0.95, -0.98, 0.028), (0, 0.62, -0.97, 0.055), (0, 0.5, -0.97, 0.015)
    )
    udder = ball(0.17, 8, 5).scale(1, 0.8, 1.2).move(0, 0.55, -0.42)
    flesh = (barrel + neck + lower(head) + tail).paint(patches) + udder.paint("#eeb4a8")

    def change(out, p, n):
        out[p[:, 1] < 0.09] = rgb("#2d2420")
        q = (p - drop - at) @ rotation(-tilt, "x") + at if grazing else p
        x, y, z = np.abs(q[:, 0]), q[:, 1], q[:, 2]
        face = (p[:, 2] > 0.95) & (y > 1.0)
        out[face & (z < 1.43) & (z > 0.95) & (x < 0.05 + 0.12 * step(1.25, 1.45, z)) & (y > 1.2)] = rgb(
            "#f6f2ea"
        )
        out[face & (z > 1.42)] = rgb("#e3a99c")
        out[face & (z > 1.5) & (np.hypot(x - 0.045, y - 1.2) < 0.02)] = rgb("#3a2422")

    ears = leaf(0.2, 0.06, 0.025, ear_colour, "#e3b3a6").turn(-98, "z").move(0.1, 1.47, 1.0)
    horns = bone((0.07, 1.5, 0.98, 0.03), (0.13, 1.6, 1.0, 0.012), n=5).paint("#e8dcc4")
    return Animal(
        1.55, flesh,
        ((0.18, 0.92, 0.48, 0.16), (0.19, 0.54, 0.48, 0.083), (0.19, 0.3, 0.48, 0.06), (0.19, 0.04, 0.49, 0.075)),
        ((0.18, 1.0, -0.62, 0.21), (0.19, 0.62, -0.52, 0.1), (0.19, 0.4, -0.66, 0.065), (0.19, 0.04, -0.62, 0.075)),
        patches, change, lower((ears + horns).both() + eye(0.125, 1.42, 1.17, 0.022)), 780,
    ).pose()  # fmt: skip


@model("p_koe", height=1.55, triangles=800, dirt=0.15)
def black_and_white():
    return cow(
        lambda p, n: mix("#f6f3ec", "#24211f", noise(p * (1.5, 1.9, 2.1) + 3.4, 6) > 0.5), "#2a2624", False
    )


@model("p_koe2", height=1.55, triangles=800, dirt=0.15)
def brown_cow():
    return cow(
        lambda p, n: mix("#a5572b", "#f3ece0", noise(p * (1.3, 1.5, 1.7) + 1.7, 9) > 0.62), "#8a4a26", True
    )


@model("p_schaap", height=1, triangles=800, dirt=0.25)
def sheep():
    white, face = wool("#f5efe0", "#c9bda4"), "#2e2826"
    flesh = (trunk((-0.42, 0.12, 0.4, 0.68), (0, 0.2, 0.3, 0.74), (0.36, 0.14, 0.38, 0.72)) + bone((0, 0.62, 0.28, 0.15), (0, 0.74, 0.42, 0.12))
             + woolly(5, ((0.17, 0.17, 0.38), (0.53, -0.02)), 26, 0.105) + ball(0.07, 8, 5).scale(1.2, 0.9, 1).move(0, 0.775, 0.4)).paint(white)  # fmt: skip
    flesh += bone((0, 0.8, 0.43, 0.085), (0, 0.77, 0.54, 0.075), (0, 0.69, 0.66, 0.05)).paint(face)
    ears = leaf(0.14, 0.036, 0.02, face, "#5a4a44").turn(-105, "z").move(0.065, 0.83, 0.45).both()
    return Animal(
        1.0, flesh,
        ((0.11, 0.42, 0.22, 0.06), (0.11, 0.22, 0.22, 0.036), (0.11, 0.03, 0.22, 0.038)),
        ((0.11, 0.42, -0.26, 0.07), (0.115, 0.24, -0.23, 0.042), (0.115, 0.03, -0.25, 0.038)),
        face, lambda out, p, n: None, ears + eye(0.066, 0.785, 0.555, 0.014, "#c9a23a"), 780,
    ).pose()  # fmt: skip


build("animals")
