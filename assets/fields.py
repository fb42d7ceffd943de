"""Fields of numbers that repeat on all sides: what the facades and surfaces are made of."""
import numpy as np


def noise(shape, cells, seed, octaves=5, fall=0.55):
    """Soft repeating noise of about -1..1; `cells` counts waves along x and z."""
    rng = np.random.default_rng(seed)
    h, w = shape
    total = np.zeros(shape, np.float32)
    size = 1.0
    for _ in range(octaves):
        cx, cz = min(int(cells[0]), w), min(int(cells[1]), h)
        grid = rng.uniform(-1, 1, (cz, cx)).astype(np.float32)
        z = np.arange(h) * cz / h
        x = np.arange(w) * cx / w
        iz, ix = z.astype(int), x.astype(int)
        fz, fx = z - iz, x - ix
        fz, fx = (fz * fz * (3 - 2 * fz))[:, None], (fx * fx * (3 - 2 * fx))[None]
        iz1, ix1 = (iz + 1) % cz, (ix + 1) % cx
        top = grid[iz][:, ix] * (1 - fx) + grid[iz][:, ix1] * fx
        low = grid[iz1][:, ix] * (1 - fx) + grid[iz1][:, ix1] * fx
        total += size * (top * (1 - fz) + low * fz)
        size *= fall
        cells = (cells[0] * 2, cells[1] * 2)
    return total


def blur(field, radius):
    """The field softened over a radius in pixels; its edges meet."""
    h, w = field.shape
    fz = np.fft.fftfreq(h)[:, None]
    fx = np.fft.rfftfreq(w)[None]
    soft = np.exp(-2 * (np.pi * radius) ** 2 * (fx * fx + fz * fz))
    return np.fft.irfft2(np.fft.rfft2(field) * soft, (h, w)).astype(np.float32)


def stretch(field, rest=0.002):
    """To 0..1, leaving out the outermost share at both ends."""
    low, high = np.quantile(field[::4, ::4], (rest, 1 - rest))
    return np.clip((field - low) / (high - low), 0, 1).astype(np.float32)


def slopes(height):
    """How much the field rises per pixel to the right and downward."""
    right = (np.roll(height, -1, 1) - np.roll(height, 1, 1)) / 2
    down = (np.roll(height, -1, 0) - np.roll(height, 1, 0)) / 2
    return right, down


def sunlit(height, steep, low=0.7):
    """Light from the upper left on a relief whose full height is `steep` pixels; about 1 when flat."""
    right, down = slopes(height * steep)
    light = (right * 0.6 + down * 0.6 + low) / np.sqrt(1 + right**2 + down**2)
    return np.clip(light / low, 0, 2.5)


def crevices(height, radii, strength):
    """How much daylight reaches each place: less where its surroundings stand higher."""
    light = np.ones_like(height)
    for radius in radii:
        light *= np.clip(1 - np.maximum(blur(height, radius) - height, 0) * strength, 0.15, 1)
    return light


def cells(shape, across, seed, jitter=0.9, wide=1):
    """Stones against each other: a lot of 0..1 each, distance to the edge, and the way to its middle."""
    h, w = shape
    nx, nz = max(1, round(across / wide)), across
    rng = np.random.default_rng(seed)
    px, pz = 0.5 + jitter * (rng.random((2, nz, nx)) - 0.5)
    lots = rng.random((nz, nx)).astype(np.float32)
    z, x = np.mgrid[0:h, 0:w].astype(np.float32)
    x, z = x * nx / w, z * nz / h
    ix, iz = x.astype(int), z.astype(int)
    near = np.full(shape, 9, np.float32)
    second = near.copy()
    lot, dx, dz = np.zeros(shape, np.float32), np.zeros(shape, np.float32), np.zeros(shape, np.float32)
    for j in (-1, 0, 1):
        for i in (-1, 0, 1):
            kx, kz = (ix + i) % nx, (iz + j) % nz
            ax = ((ix + i + px[kz, kx] - x) * wide).astype(np.float32)
            az = (iz + j + pz[kz, kx] - z).astype(np.float32)
            d = np.hypot(ax, az)
            nearer = d < near
            second = np.where(nearer, near, np.minimum(second, d))
            near = np.where(nearer, d, near)
            lot = np.where(nearer, lots[kz, kx], lot)
            dx, dz = np.where(nearer, ax, dx), np.where(nearer, az, dz)
    return lot, (second - near) / 2, dx, dz


def even(colour, radius, share=0.85):
    """Takes out what is lighter or darker over a larger stretch, so that repeats don't show."""
    for c in range(3):
        around = blur(colour[..., c], radius)
        colour[..., c] *= 1 + share * (around.mean() / around - 1)
    return colour
