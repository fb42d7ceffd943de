"""Makes the finer surfaces of land, concrete and metal: public/surfaces/*.webp and, with their mean
colours, src/data/surfaces.json:
  python3 assets/surfaces.py [surface ...] [--out FOLDER]
Needs numpy and ffmpeg; some ten seconds each. Data pictures hold height (red), roughness (green) and
how much light reaches the crevices (blue). Normal maps have green pointing up the picture."""
import json
import os
import subprocess
import sys

import numpy as np

sys.dont_write_bytecode = True  # no cache folder among the programs
from fields import blur, cells, crevices, even, noise, slopes, stretch, sunlit

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
N = 2048  # drawn at this width and halved
SHAPE = (N, N)


def step(low, high, x):
    t = np.clip((x - low) / (high - low), 0, 1)
    return t * t * (3 - 2 * t)


def mix(a, b, share):
    return a + (np.asarray(b, np.float32) - a) * share[..., None]


def grey(light, warm=0.0):
    """Shades of grey, a little warm or cool from place to place."""
    warm = np.broadcast_to(np.asarray(warm, np.float32), light.shape)
    return np.stack([light * (1 + warm), light, light * (1 - 1.4 * warm)], -1).astype(np.float32)


# ---- land ------------------------------------------------------------------------------------------


def asphalt():
    """Road surface, 1.8 m wide: crushed stone of all sizes in dark binder, worn flat on top."""
    height, tone, warm = np.zeros(SHAPE, np.float32), np.zeros(SHAPE, np.float32), np.zeros(SHAPE, np.float32)
    for across, size, share, seed in [(380, 0.55, 1, 1), (210, 0.8, 0.62, 2), (135, 1, 0.42, 3)]:
        lot, edge, dx, dz = cells(SHAPE, across, seed, 0.95)
        top = size * step(0.04, 0.2, edge) * (0.82 + 0.25 * ((lot * 7) % 1)) * (lot < share)
        top += 0.12 * size * ((lot * 13) % 1 - 0.5) * dx + 0.12 * size * ((lot * 29) % 1 - 0.5) * dz
        over = top > height
        height = np.where(over, top, height)
        tone = np.where(over, (lot * 37) % 1, tone)
        warm = np.where(over, (lot * 53) % 1 - 0.5, warm)
    grain = noise(SHAPE, (500, 500), 4, 2)
    wear = noise(SHAPE, (5, 5), 5, 5)
    height = np.clip(height + 0.05 * grain, 0, 0.95)
    bare = step(0.5, 0.8, height + 0.06 * wear)
    light = 0.29 + 0.02 * grain + bare * (0.045 + 0.13 * tone**2.2)
    light *= 0.75 + 0.25 * sunlit(height, 7)
    light *= crevices(height, (3, 9), 0.55)
    colour = even(grey(light, 0.05 * warm * bare + 0.006), N / 16)
    return {
        "colour": colour,
        "height": blur(height, 1),
        "rough": 0.94 - 0.16 * bare,
        "light": crevices(height, (5,), 0.7),
    }


def blades(height, colour, rng, count, length, width, low, high, root, tip, comb=0.0, lean=None):
    """Draws blades of grass as seen from above, the taller over the shorter."""
    top = np.sort(rng.uniform(low, high, count)).astype(np.float32)
    for part in np.array_split(np.arange(count), max(1, count // 12000)):
        n = len(part)
        x, y = rng.uniform(0, N, (2, n, 1)).astype(np.float32)
        angle = rng.uniform(0, 2 * np.pi, (n, 1))
        if lean is not None:
            angle = (1 - comb) * angle + comb * 5 * lean[y.astype(int) % N, x.astype(int) % N]
        long = length * rng.uniform(0.55, 1.3, (n, 1))
        bend = rng.normal(0, 0.8, (n, 1))
        t = np.linspace(0, 1, int(length * 1.5))[None]
        a = angle + bend * t
        px, py = x + np.cos(a) * long * t, y + np.sin(a) * long * t
        # Blades that face the sun shine, those turned away are dull.
        shine = 0.84 + 0.22 * np.cos(a - 0.8) + rng.normal(0, 0.1, (n, 1))
        dry = rng.random((n, 1, 1)) ** 5
        paint = np.asarray(root) + (np.asarray(tip) - np.asarray(root)) * t[..., None]
        paint = paint * (1 - dry) + np.array((0.62, 0.57, 0.32)) * dry
        paint = paint * (shine * (0.5 + 0.5 * top[part][:, None] * (0.55 + 0.45 * t)))[..., None]
        up = top[part][:, None] * np.sin(0.35 + 1.9 * t)
        half = width / 2 * (1 - 0.85 * t**2)
        for across in np.arange(-width / 2, width / 2 + 0.01, 0.7):
            inside = np.abs(across) <= half + 0.2
            ix = np.round(px - np.sin(a) * across).astype(int) % N
            iy = np.round(py + np.cos(a) * across).astype(int) % N
            keep = np.broadcast_to(inside, ix.shape)
            # A fold runs along the middle of each blade.
            fold = 0.93 if across < 0 else 1.05
            colour[iy[keep], ix[keep]] = paint[keep] * fold
            height[iy[keep], ix[keep]] = np.broadcast_to(up, ix.shape)[keep]


def turf(seed, long, tones, comb):
    rng = np.random.default_rng(seed)
    height = np.zeros(SHAPE, np.float32)
    colour = np.zeros((*SHAPE, 3), np.float32) + np.array((0.13, 0.14, 0.06), np.float32)
    lean = noise(SHAPE, (5, 5), seed + 1, 2)
    for low, high, count, share in [(0.1, 0.35, 60000, 0.75), (0.3, 0.7, 90000, 0.9), (0.6, 1, 60000, 1)]:
        root, tip = tones
        blades(
            height,
            colour,
            rng,
            count,
            long,
            3,
            low,
            high,
            np.array(root) * share,
            np.array(tip) * share,
            comb,
            lean,
        )
    clump = noise(SHAPE, (9, 9), seed + 2, 4)
    colour *= (1 + 0.09 * clump)[..., None]
    light = crevices(stretch(height), (4, 12), 0.5)
    colour = even(colour * (0.72 + 0.28 * light)[..., None], N / 26)
    return {
        "colour": colour,
        "height": stretch(blur(height, 1.5)),
        "rough": np.full(SHAPE, 0.88),
        "light": light,
    }


def grass():
    """Meadow, 2.4 m wide: long blades every way."""
    return turf(11, 52, ((0.2, 0.3, 0.09), (0.45, 0.58, 0.22)), 0.35)


def lawn():
    """A mown lawn, 2.4 m wide: short, dense and even."""
    return turf(21, 30, ((0.21, 0.35, 0.1), (0.41, 0.6, 0.2)), 0.15)


def sand():
    """Sand with fine gravel, 3 m wide: soft ripples, grains, pebbles that cast a shadow."""
    x = np.linspace(0, 1, N, False, dtype=np.float32)[None]
    z = x.T
    bend = noise(SHAPE, (3, 3), 31, 4, 0.45)
    deep = step(-0.5, 0.6, noise(SHAPE, (4, 4), 32, 3))
    phase = 2 * np.pi * (21 * z + 4 * x + 0.9 * bend)
    ripple = 0.5 + 0.5 * np.sin(phase + 0.7 * np.sin(phase))
    grain = noise(SHAPE, (700, 700), 33, 2, 0.8)
    soil = noise(SHAPE, (40, 40), 34, 5, 0.6)
    height = 0.2 * ripple * (0.25 + 0.75 * deep) + 0.07 * soil + 0.018 * grain
    tone, stone = np.zeros(SHAPE, np.float32), np.zeros(SHAPE, np.float32)
    for across, share, size, seed in [(260, 0.16, 0.06, 35), (120, 0.06, 0.13, 36), (60, 0.012, 0.22, 37)]:
        lot, edge, _, _ = cells(SHAPE, across, seed, 0.9)
        crowd = share * (0.4 + 1.6 * step(-0.4, 0.5, bend + soil))
        body = np.sqrt(np.clip(edge / 0.4 - 0.25, 0, 1)) * (lot < crowd)
        height += size * body
        stone = np.maximum(stone, step(0.05, 0.3, body))
        tone = np.where(body > 0, (lot * 991) % 1, tone)
    light = (0.74 + 0.045 * grain + 0.02 * soil) * (0.6 + 0.4 * sunlit(height, 26))
    colour = np.stack([light * 1.07, light * 0.94, light * 0.74], -1)
    pebble = grey(light * (0.62 + 0.5 * tone), 0.06)
    colour = colour * (1 - stone[..., None]) + pebble * stone[..., None]
    shade = crevices(height, (4, 14), 2.2)
    colour = even((colour * shade[..., None]).astype(np.float32), N / 20)
    return {"colour": colour, "height": stretch(height), "rough": 0.95 - 0.15 * stone, "light": shade}


def rock():
    """A weathered cliff, 9 m wide: ledges and broken blocks, with lichen in the light places."""
    bend = noise(SHAPE, (3, 3), 41, 5, 0.5)
    fine = noise(SHAPE, (30, 30), 42, 6, 0.68)
    height = 0.3 * noise(SHAPE, (3, 5), 43, 4, 0.5)
    crack = np.ones(SHAPE, np.float32)
    roll = lambda field, by: field[
        (np.arange(N)[:, None] + (by * bend).astype(int)) % N,
        (np.arange(N)[None] + (by * np.roll(bend, 700, 1)).astype(int)) % N,
    ]
    for across, wide, rise, split, seed in [
        (5, 1.7, 0.4, 1, 44),
        (10, 2.1, 0.26, 0.5, 45),
        (23, 1.8, 0.13, 0.25, 46),
        (50, 1.5, 0.055, 0, 47),
    ]:
        lot, edge, dx, dz = (roll(f, 70) for f in cells(SHAPE, across, seed, 0.9, wide))
        # Every block stands out by its own measure, and its face leans.
        height += rise * (lot - 0.5) + rise * (((lot * 17) % 1 - 0.5) * dx + ((lot * 31) % 1 - 0.3) * dz)
        # Some blocks have come loose, most are still one with their neighbours.
        loose = ((lot * 7) % 1 < split) * (0.5 + 0.5 * split)
        crack = np.minimum(crack, 1 - loose * step(0.035, 0, edge + 0.012 * fine))
    height = blur(height, 2.5) + 0.06 * fine - 0.09 * blur(1 - crack, 2)
    height = stretch(height)
    shade = crevices(height, (5, 16, 50), 1.5)
    light = 0.53 * (0.45 + 0.55 * np.clip(sunlit(height, 60), 0.2, 1.7)) * shade * (1 + 0.06 * fine)
    tint = noise(SHAPE, (4, 6), 48, 5, 0.6)
    colour = grey(light * (1 + 0.08 * tint), 0.045 + 0.04 * tint)
    moss = step(0.35, 0.9, noise(SHAPE, (10, 10), 49, 6, 0.66) + 0.5 * height - 0.2) * crack
    colour = mix(colour, (0.62, 0.61, 0.5), 0.3 * moss)
    return {
        "colour": even(colour, N / 8, 0.8),
        "height": height,
        "rough": 0.9 - 0.12 * height,
        "light": np.clip(shade * 1.1, 0, 1),
    }


# ---- what is built -----------------------------------------------------------------------------------


def pores(share, seed):
    """Air bubbles in the face of cast concrete."""
    holes = np.zeros(SHAPE, np.float32)
    for across, part in [(150, share), (70, share * 0.35)]:
        lot, edge, dx, dz = cells(SHAPE, across, seed + across, 0.85)
        holes = np.maximum(
            holes, step(0.27, 0.12, np.hypot(dx, dz) * (1 + 6 * ((lot * 91) % 1))) * (lot < part)
        )
    return holes


def concrete(dirty=False):
    """Cast concrete, some 3.8 m wide: two by two panels with tie holes; or what years make of it."""
    seed = 60 if dirty else 50
    z, x = np.mgrid[0:N, 0:N].astype(np.float32) / N
    cloud = noise(SHAPE, (4, 4), seed, 6, 0.58)
    grain = noise(SHAPE, (420, 420), seed + 1, 2, 0.8)
    board = noise(SHAPE, (2, 60), seed + 2, 3, 0.6)
    seam_x, seam_z = np.abs((x * 2 + 0.5) % 1 - 0.5), np.abs((z * 2 + 0.5) % 1 - 0.5)
    seam = step(0.0055, 0.0022, np.minimum(seam_x, seam_z))
    panel = np.array([[0.02, -0.03], [-0.015, 0.03]])[(z * 2).astype(int), (x * 2).astype(int)]
    tie = step(0.03, 0.022, np.hypot((x * 4) % 1 - 0.5, (z * 4) % 1 - 0.5))
    hole = pores(0.3 if dirty else 0.2, seed + 3)
    height = 0.6 + 0.02 * cloud + 0.012 * grain + 0.02 * board - 0.3 * seam - 0.4 * tie - 0.22 * hole
    light = 0.6 + panel + 0.035 * cloud + 0.02 * grain + 0.015 * board
    light *= 1 - 0.4 * seam - 0.42 * tie - 0.3 * hole
    warm = 0.028 + 0.012 * cloud
    rough = 0.75 + 0.08 * cloud + 0.05 * grain
    if dirty:
        spots = noise(SHAPE, (24, 24), 72, 6, 0.7)
        run = 0.6 * noise(SHAPE, (70, 3), 71, 4, 0.7) + 0.35 * spots
        stain = step(-0.5, 1.1, run + 0.6 * cloud)
        light *= 1 - 0.42 * stain
        wander = (44 * noise(SHAPE, (14, 14), 74, 5, 0.6)).astype(int)
        edge = cells(SHAPE, 3, 73, 0.9)[1][
            (np.arange(N)[:, None] + wander) % N, (np.arange(N)[None] + wander.T) % N
        ]
        crack = step(0.005, 0.001, edge) * step(0.0, 0.3, noise(SHAPE, (4, 4), 75, 2))
        height -= 0.2 * crack
        light *= 1 - 0.5 * crack
        chipped = step(0.8, 0.88, noise(SHAPE, (7, 7), 76, 6, 0.6))
        height -= 0.12 * chipped
        light = light * (1 - chipped) + (0.52 + 0.1 * noise(SHAPE, (160, 160), 77, 3)) * chipped
        rough = rough + 0.12 * stain + 0.08 * chipped
    light *= 0.85 + 0.15 * sunlit(height, 16)
    colour = grey(light, warm)
    if dirty:
        growth = step(0.1, 1.2, run - 0.5 * cloud + 0.35 * noise(SHAPE, (60, 60), 78, 5, 0.7))
        colour = mix(colour, (0.3, 0.31, 0.22), 0.4 * growth)
        rust = step(0.5, 1.5, 0.7 * noise(SHAPE, (40, 3), 79, 5, 0.7) + 0.5 * cloud + 0.3 * spots)
        colour = mix(colour, (0.47, 0.33, 0.23), 0.4 * rust)
    return {
        "colour": even(colour, N / 5, 0.6),
        "height": stretch(height, 0),
        "rough": np.clip(rough, 0, 1),
        "bumpy": 14,
    }


def metal():
    """Steel plates, four by four, with rivets along their edges and the scratches of use."""
    z, x = np.mgrid[0:N, 0:N].astype(np.float32) / N
    px, pz = (x * 4) % 1, (z * 4) % 1
    rng = np.random.default_rng(81)
    plate = rng.uniform(-1, 1, (4, 4))[(z * 4).astype(int), (x * 4).astype(int)]
    edge = np.minimum(np.minimum(px, 1 - px), np.minimum(pz, 1 - pz))
    seam = step(0.012, 0.004, edge)
    lip = step(0.012, 0.03, edge)
    # Rivets stand in a row 0.07 from the edge, eight to a side.
    along = np.where(np.minimum(px, 1 - px) < np.minimum(pz, 1 - pz), pz, px)
    spot = np.hypot(edge - 0.07, ((along * 8) % 1 - 0.5) / 8)
    corner = np.minimum(along, 1 - along) > 0.05
    rivet = np.sqrt(np.clip(1 - (spot / 0.017) ** 2, 0, 1)) * corner
    around = step(0.034, 0.017, spot) * corner
    cloud = noise(SHAPE, (5, 5), 82, 6, 0.6)
    brushed = noise(SHAPE, (6, 700), 83, 2, 0.7)
    height = 0.4 + 0.25 * lip + 0.3 * rivet - 0.3 * seam + 0.012 * cloud + 0.004 * brushed
    scratch = np.zeros(SHAPE, np.float32)
    for _ in range(420):
        sx, sz, a, long = rng.uniform(0, N), rng.uniform(0, N), rng.normal(0.3, 0.9), rng.uniform(20, 260)
        t = np.arange(0, long, 0.6)
        ix, iz = (sx + np.cos(a) * t).astype(int) % N, (sz + np.sin(a) * t + 0.0008 * t * t).astype(int) % N
        scratch[iz, ix] = np.maximum(scratch[iz, ix], rng.uniform(0.2, 1) * np.sin(np.pi * t / long))
    scratch = blur(scratch, 0.8)
    worn = step(0.3, 1, cloud + 0.9 * step(0.05, 0.0, edge) * (noise(SHAPE, (40, 40), 84, 4) + 0.4))
    light = 0.62 + 0.035 * plate + 0.03 * cloud + 0.022 * brushed + 0.16 * scratch + 0.05 * worn
    light *= (1 - 0.6 * seam) * (1 - 0.18 * around * (1 - np.minimum(1, rivet * 3)))
    light *= 0.75 + 0.25 * sunlit(height, 12)
    colour = grey(light, -0.012)
    dirt = step(
        -0.3,
        1.5,
        0.6 * noise(SHAPE, (60, 4), 85, 5, 0.7)
        + 0.4 * noise(SHAPE, (30, 30), 86, 5, 0.7)
        + 0.6 * step(0.08, 0.0, edge),
    )
    colour = mix(colour, (0.36, 0.31, 0.26), 0.45 * dirt)
    return {
        "colour": even(colour, N / 5, 0.6),
        "height": height,
        "rough": np.clip(0.42 + 0.25 * dirt, 0, 1),
        "bumpy": 16,
    }


# ---- files -------------------------------------------------------------------------------------------


def half(field):
    return (field[::2, ::2] + field[1::2, ::2] + field[::2, 1::2] + field[1::2, 1::2]) / 4


def write(out, name, pixels, quality):
    """Packs a picture and returns it as a player's browser will unpack it."""
    file = os.path.join(out, name + ".webp")
    h, w = pixels.shape[:2]
    if pixels.ndim == 2:
        pixels = np.repeat(pixels[..., None], 3, -1)
    raw = np.round(np.clip(pixels, 0, 1) * 255).astype(np.uint8).tobytes()
    form = ["-f", "rawvideo", "-pix_fmt", "rgb24"]
    pack = ["-c:v", "libwebp", "-compression_level", "6", "-quality", str(quality)]
    quiet = ["ffmpeg", "-v", "error", "-y"]
    subprocess.run([*quiet, *form, "-s", f"{w}x{h}", "-i", "-", *pack, file], input=raw, check=True)
    back = subprocess.run([*quiet, "-i", file, *form, "-"], stdout=subprocess.PIPE, check=True).stdout
    print(f"{name} {w} px, {os.path.getsize(file) / 1000:.0f} kB", flush=True)
    return np.frombuffer(back, np.uint8).reshape(-1, 3) / 255


def data(out, name, made):
    parts = np.stack([half(half(made[k].astype(np.float32))) for k in ("height", "rough", "light")], -1)
    write(out, f"{name}-data", parts, 80)


def normals(out, name, made):
    right, down = slopes(half(made["height"]) * made["bumpy"] / 2)
    long = np.sqrt(right**2 + down**2 + 1)
    write(out, f"{name}-normal", np.stack([-right / long, down / long, 1 / long], -1) / 2 + 0.5, 84)


def roughness(out, name, made):
    write(out, f"{name}-rough", half(half(made["rough"].astype(np.float32))), 70)


# key in the game: how it is made, file name, quality, what else belongs to it
SURFACES = {
    "asf": (asphalt, "asphalt", 66, [data]),
    "gras": (grass, "grass", 62, [data]),
    "gazon": (lawn, "lawn", 62, [data]),
    "zand": (sand, "sand", 66, [data]),
    "rots": (rock, "rock", 68, [data]),
    "beton": (concrete, "concrete", 70, [normals, roughness]),
    "vuil": (lambda: concrete(True), "dirty-concrete", 70, [roughness]),
    "metaal": (metal, "metal", 70, [normals]),
}


def main():
    args = sys.argv[1:]
    out = args[args.index("--out") + 1] if "--out" in args else os.path.join(ROOT, "public/surfaces")
    index = os.path.join(ROOT, "src/data/surfaces.json")
    os.makedirs(out, exist_ok=True)
    known = json.load(open(index)) if os.path.exists(index) else {}
    for key, (make, name, quality, more) in SURFACES.items():
        if any(a in SURFACES for a in args) and key not in args:
            continue
        made = make()
        seen = write(out, name, np.stack([half(made["colour"][..., c]) for c in range(3)], -1), quality)
        short = lambda colour: [round(float(c), 4) for c in colour]
        known[key] = {
            "file": name,
            "gem": short(seen.mean(0)),
            "lin": short((seen**2.2).mean(0) ** (1 / 2.2)),
        }
        for extra in more:
            extra(out, name, made)
    if "--out" not in args:
        fields_of = lambda k: ",\n".join(
            f'    "{name}": {json.dumps(value)}' for name, value in known[k].items()
        )
        lines = [f'  "{k}": {{\n{fields_of(k)}\n  }}' for k in SURFACES if k in known]
        with open(index, "w") as f:
            f.write("{\n" + ",\n".join(lines) + "\n}\n")


if __name__ == "__main__":
    main()
