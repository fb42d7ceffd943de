"""What cars, lorries, buses and aircraft of several groups share: wheels on their axles, cabs, rings for hulls."""
import functools

from parts import *


def over(paint, change):
    """Lays change(colours, points, normals) over a paint."""

    def both(p, n):
        out = colour_of(paint, p, n)[:, :3].copy()
        change(out, p, n)
        return out

    return both


@functools.cache
def one_wheel(rim, spokes):
    """Made once for all cars that have it."""
    return wheel(0.35, 0.22, rim, spokes)


def on_axles(axles, r, x, width=0.22, rim=ALU, spokes=5):
    tyre = one_wheel(rim, spokes).scale(width / 0.22, r / 0.35, r / 0.35).move(x)
    return sum(tyre.move(z=z) for z in axles).both()


def lorry_cab(colour, z0, z1, tall, w=2.3, trim=WHITE):
    """A cab with its driver over the engine, from z0 to z1; clear of the road at 0.5 m."""
    outline = [
        (z0, 0.5), (z1 - 0.04, 0.42), (z1, 0.55), (z1, 1.35), (z1 - 0.2, tall - 0.35), (z1 - 0.42, tall), (z0, tall),
    ]  # fmt: skip

    def paint(p, n):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]
        out = mix(colour, mix(colour, BLACK, 0.5), 0.6 * step(1.0, 0.5, y))
        ahead, side = n[:, 2] > 0.35, np.abs(n[:, 0]) > 0.6
        sky = mix(GLASS, "#a9cadb", 0.1 + 0.6 * step(1.4, tall - 0.3, y + 0.15 * np.sin(p[:, 0] * 2 + z)))
        pane = ahead & (y > 1.42) & (y < tall - 0.36) & (x < w / 2 - 0.12)
        pane |= side & (y > 1.42) & (y < tall - 0.5) & (z > z1 - 1.2) & (z < z1 - 0.26 - (y - 1.42) * 0.12)
        out[pane] = sky[pane]
        out[side & (np.abs(np.abs(z - z1 + 0.72) - 0.55) < 0.014) & (y > 0.6)] *= 0.35
        out[side & (np.abs(y - 1.22) < 0.025) & (np.abs(z - z1 + 1.1) < 0.1)] = rgb(DARK)
        grille = ahead & (np.abs(y - 1.08) < 0.2) & (x < 0.75)
        out[grille] = mix(BLACK, "#6a7076", np.abs((y / 0.1) % 1 - 0.5) < 0.18)[grille]
        out[ahead & (np.abs(y - 1.32) < 0.035) & (x < 0.75)] = rgb(trim)
        out[ahead & (y < 0.78)] = rgb(DARK)
        out[ahead & (np.abs(y - 0.66) < 0.075) & (np.abs(x - 0.86) < 0.16)] = rgb("#f6fbff")
        out[ahead & (np.abs(y - 0.6) < 0.06) & (x < 0.27)] = rgb(WHITE)
        return out

    body = extrude(outline, w, bevel=0.07).turn(-90).paint(paint).detail(0.15, "bottom").detail(0.15, "back")
    glass = box(0.1, 0.42, 0.2, bevel=0.03).paint(DARK).move(w / 2 + 0.12, 1.55, z1 - 0.02).both()
    return body.crease(40) + glass


def chassis(z0, z1, w=2.0):
    """Dark frame with the side guard and tail lamps."""

    def paint(p, n):
        out = colour_of(DARK, p, n)[:, :3].copy()
        out[
            (n[:, 2] < -0.5)
            & (np.abs(np.abs(p[:, 0]) - w / 2 + 0.24) < 0.16)
            & (np.abs(p[:, 1] - 0.73) < 0.06)
        ] = rgb("#d8201c")
        out[(n[:, 2] < -0.5) & (np.abs(p[:, 0]) < 0.27) & (np.abs(p[:, 1] - 0.73) < 0.06)] = rgb(YELLOW)
        return out

    return (
        box(w, 0.3, z1 - z0).move(0, 0.58, (z0 + z1) / 2).paint(paint).detail(0.15, lambda c, n: n[2] > -0.5)
    )


def hoop(w, y0, y1, z, n=10, square=2.6):
    """An upright ring for a body that is built along z."""
    return oval(w, (y1 - y0) / 2, n, square=square) @ np.array([(1, 0, 0), (0, 0, 0), (0, -1, 0)]) + (
        0,
        (y0 + y1) / 2,
        z,
    )
