"""Cars that stand and drive beside the track, and the race cars of the paddock."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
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


@model("c_sedan", height=1.5, triangles=900, dirt=0.25)
def sedan():
    colour = "#2f6fae"
    outline = [
        (-2.16, 0.25), (-2.27, 0.4), (-2.3, 0.62), (-2.25, 0.88), (-2.17, 1.0), (-1.6, 1.04),
        (0.9, 0.98), (1.55, 0.91), (2.0, 0.79), (2.2, 0.69), (2.29, 0.54), (2.28, 0.38), (2.18, 0.25),
    ]  # fmt: skip
    axles = (-1.34, 1.42)
    body = car_body(
        outline, 1.84, axles, 0.34, road_paint(colour, (-0.93, 0.02, 0.97), 0.65, 2.3, -2.3, 0.96)
    )
    top = cabin((-1.78, 1.05), (-0.98, 0.3), 0.98, 1.5, 0.8, 0.63, colour, (-0.02, -0.93))
    tyre = wheel(0.34).move(0.69)
    wheels = sum(tyre.move(z=z) for z in axles).both()
    return body + top + wheels + mirrors(0.82, 0.98, 0.7, colour)


build("vehicles")
