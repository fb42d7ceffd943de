"""What a car's program hands over: its meshes by part, and the record beside them."""

import numpy as np


def toward_sky(N):
    """Headlights are drawn as polished metal: leaning back a little they mirror the sky, not the road."""
    n = N + [0, 0.14, 0]
    return n / np.linalg.norm(n, axis=1, keepdims=True)


class Model:
    def __init__(self, wheels, radius, length):
        self.meshes = []
        self.record = {"wielen": wheels, "straal": radius, "lengte": length}

    def skin(self, s, part="body"):
        """The fine left half; the packer thins it out and mirrors it."""
        N = toward_sky(s.N) if part == "voor" else s.N
        self.meshes.append({"part": part, "P": s.P, "N": N, "C": s.C, "F": s.F, "skin": True})

    def solid(self, s, part="body", half=True):
        """Small parts as they are; those of the left half are mirrored."""
        N = toward_sky(s.N) if part == "voor" else s.N
        m = {"part": part, "P": s.P, "N": N, "C": s.C, "F": s.F, "half": half}
        if getattr(s, "T", None) is not None:
            m["T"] = s.T
        self.meshes.append(m)


def four(x, radius, front, rear):
    return [
        [-x[1], radius, rear],
        [x[1], radius, rear],
        [-x[0], radius, front],
        [x[0], radius, front],
    ]
