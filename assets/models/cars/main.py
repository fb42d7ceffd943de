"""Blender's part: shapes one car and writes its meshes for build.mjs. Arguments: car, file."""

import importlib
import json
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
sys.dont_write_bytecode = True
import numpy as np  # noqa: E402

car, file = sys.argv[sys.argv.index("--") + 1 :]
made = importlib.import_module(f"car_{car}").make()
head, data = [], []
for m in made.meshes:
    P, N, C, F = m["P"], m["N"], m["C"], m["F"]
    # Colours belong to faces: every corner is a vertex of its own until the packer joins them.
    i = F.ravel()
    head.append(
        {
            "part": m["part"],
            "skin": m.get("skin", False),
            "half": m.get("half", False),
            "uv": "T" in m,
            "vertices": len(i),
            "faces": len(F),
        }
    )
    data += [P[i].astype("<f4"), N[i].astype("<f4"), np.repeat(C, 3, axis=0).astype("u1")]
    if "T" in m:
        data.append(m["T"][i].astype("<f4"))
    data.append(np.arange(len(i)).astype("<u4"))
with open(file, "wb") as out:
    out.write(json.dumps({"record": made.record, "meshes": head}).encode() + b"\n")
    for a in data:
        out.write(np.ascontiguousarray(a).tobytes())
