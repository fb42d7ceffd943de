/** What grows and stands in each landscape, scattered around the circuit. */

import { hex2rgb3, smooth01 } from '../core/base/math';
import { fbm } from '../core/base/noise';
import { kwaliteit } from '../core/base/quality';
import type { MeshInstance } from '../core/shapes/mesh';
import { maakNoorderlicht, maakSneeuwval } from '../track/land/ice';
import type { Biome } from '../track/model/types';
import { type Collected, collect } from './base/collect';
import type { Build, World } from './base/types';
import { ijsHuis, ijsKristal, lavaRots, sneeuwDen } from './nature/iceprops';
import { zetPalm } from './nature/palms';
import { gorse, heather, plainRows } from './nature/treerows';
import { den, duingras, farBroadleaf, farPine, loofboom, struik } from './nature/trees';
import { broadShare, gk191LosseBomen } from './nature/woods';
import { kasteel } from './town/buildings';
import { rotsblok, zeilboot } from './trackside/props';

/**
 * The noise is stretched so that patches of wood are of the order of 130 m across. Several
 * landscapes read this one field, so dense stands and the open ground between them agree within a
 * world.
 */
const woods = (x: number, z: number) => smooth01(0.38, 0.62, fbm(x / 130, z / 130, 101, 3));
const dunes = (x: number, z: number) => fbm(x / 70, z / 70, 51, 3);

type Land = World & Collected;

/** What grows and stands in each landscape. The order of the requests is part of the world. */
const WILDS: Record<Biome, (w: Land) => void> = {
  bos(w) {
    const { strooi, grow, build, path } = w;
    if (!w.woods) for (const { near, far, list } of plainRows(w)) grow(near, list, undefined, far);
    const wood = strooi(path.soort === 'gp' ? 2600 : 1500, 17, 520, woods, { schaal: [0.8, 1.6] });
    // The dense wood turns broadleaved only above a half, the loose trees at any share above zero:
    // at 0.3 the wood is fir and the loose trees are broadleaved.
    const broad = broadShare(w);
    if (broad > 0.5) growTrees(w, wood);
    else growFirs(w, wood);
    // The reverse of the wood's own density, but not down to nothing: in full wood 0.3 remains, so
    // loose trees also mix in there.
    const open = (x: number, z: number) => 1 - woods(x, z) * 0.7;
    const loose = strooi(450, 17, 380, open);
    if (broad > 0) growTrees(w, loose);
    else growFirs(w, loose);
    const bushes = strooi(300, 15.5, 120);
    // Both branches use the spots already drawn, so the choice of plant doesn't shift what is
    // scattered after it.
    if (w.def.id === 'gp-nurburgring') growHeath(w, bushes);
    else grow(struik(), bushes);
    grow(rotsblok(), strooi(60, 18, 300, null, { schaal: [0.6, 1.6] }));
    // Asked for even where no castle gets built, which keeps the sequence of requests alike for
    // all circuits of this landscape.
    const castle = strooi(1, 230, 420, null, { vast: true, schaal: [1.4, 1.4] });
    // The Eifel has a larger one.
    if (!w.def.id.endsWith('nurburgring')) build(kasteel(), castle);
  },

  kust(w) {
    const { strooi, grow } = w;
    zetPalm(grow, strooi(160, 16.5, 260, null, { schaal: [0.9, 1.4] }));
    zetPalm(grow, strooi(60, 16, 400, null, { strand: true, schaal: [0.9, 1.3] }));
    grow(struik(), strooi(260, 15.5, 200));
    growTrees(w, strooi(260, 20, 520, woods, { schaal: [0.7, 1.2] }), '#5b7f34');
    grow(rotsblok(), strooi(120, 16, 450, null, { strand: true, schaal: [0.8, 2.4] }));
    // The boats lie where they lay when a lighthouse drew its place first.
    if (!w.def.wereld?.vuurtoren) for (let k = 0; k < 800; k++) w.r();
    // Stays last, since it draws straight from the shared generator and depends on how many
    // numbers were taken before it.
    placeBoats(w);
  },

  duin(w) {
    const { strooi, grow } = w;
    // Never below 0.25, so grass also grows thinly between the patches. Bushes and firs read the
    // same noise with higher thresholds and keep to the cores of those patches.
    const density = (x: number, z: number) => 0.25 + 0.75 * smooth01(0.45, 0.7, dunes(x, z));
    grow(duingras(), strooi(2400, 15.5, 360, density, { schaal: [0.8, 1.8] }));
    growFirs(
      w,
      strooi(260, 20, 480, (x, z) => smooth01(0.55, 0.7, dunes(x, z)), { schaal: [0.7, 1.2] }),
      '#2f5d34',
    );
    grow(
      struik(),
      strooi(220, 15.5, 260, (x, z) => smooth01(0.5, 0.65, dunes(x, z))),
    );
    grow(rotsblok(), strooi(40, 18, 300, null, { schaal: [0.5, 1.1] }));
  },

  // Up to 85 m above the lowest land full wood weighs 1 + 0.15 = 1.15, higher up only 0.3 + 0.15 =
  // 0.45. The 0.15 leaves stray firs outside the woods.
  berg(w) {
    const { strooi, grow, L } = w;
    // The woods thin out toward the tree line.
    growFirs(
      w,
      strooi(1700, 17, 560, (x, z, h) => woods(x, z) * (h.y < L.minY + 85 ? 1 : 0.3) + 0.15, {
        schaal: [0.8, 1.7],
      }),
      '#2a5a36',
    );
    grow(rotsblok(), strooi(260, 16.5, 500, null, { schaal: [0.8, 3.2] }));
    // Clearings in the woods.
    strooi(5, 35, 260, null, { vast: true, schaal: [1, 1.2] });
    grow(struik(), strooi(160, 15.5, 120));
  },

  ijs(w) {
    const { strooi, grow, build } = w;
    grow(
      sneeuwDen(),
      strooi(700, 18, 520, (x, z) => woods(x, z) * 0.8 + 0.05, { schaal: [0.7, 1.5] }),
    );
    grow(
      lavaRots(),
      strooi(420, 16.5, 520, (x, z) => 0.3 + smooth01(0.55, 0.7, fbm(x / 60, z / 60, 81, 3)), {
        schaal: [0.6, 2.6],
      }),
    );
    // Drawn before the houses though built after them: swapping the two requests would move both.
    const crystals = strooi(70, 22, 380, null, { schaal: [0.8, 2.2] });
    build(ijsHuis(), strooi(6, 40, 260, null, { vast: true, schaal: [1, 1.2] }));
    build(ijsKristal(), crystals);
  },

  stad(w) {
    growTrees(w, w.strooi(220, 18, 160, null, { schaal: [0.7, 1.1] }), '#2f5a2c');
  },

  // The world routes bring their own decor.
  boer() {},
  // The empty entries must stay: the record needs one for each landscape, and `wilds` calls it
  // without a check.
  mexico() {},
};

/** Woods, bushes, rocks and the landscape's own buildings. */
export function wilds(w: World): Build {
  // A shallow copy, so the collector's functions join the world's while the generator and the
  // ground remain shared.
  const land = { ...w, ...collect(w) };
  WILDS[w.bioom](land);
  return land.place;
}

/** The sky over the ice. */
export function placeNorthernLights({ groep, L }: World): void {
  maakNoorderlicht(groep, L);
  if (kwaliteit() !== 'laag') maakSneeuwval(groep);
}

/**
 * Near and far shapes get the same colour, so a tree keeps its hue at a distance.
 */
const growFirs = (w: Land, list: MeshInstance[], colour = '#2e6b3a'): void =>
  w.grow(den(hex2rgb3(colour)), gk191LosseBomen(w, list, 0), undefined, farPine(hex2rgb3(colour)));

const growTrees = (w: Land, list: MeshInstance[], colour = '#4f8f2f'): void =>
  w.grow(
    loofboom(hex2rgb3(colour)),
    gk191LosseBomen(w, list, 2),
    undefined,
    farBroadleaf(hex2rgb3(colour)),
  );

/** Gorse and heather in the place of bushes. */
function growHeath({ grow }: Land, list: readonly MeshInstance[]): void {
  // Remainders 1 and 3 leave every even spot empty: of eight bushes, 1 and 5 become gorse, 3 and 7
  // heather.
  grow(
    gorse(),
    list.filter((_, k) => k % 4 === 1),
  );
  grow(
    heather(),
    list.filter((_, k) => k % 4 === 3),
  );
}

function placeBoats({ L, r, grow }: Land): void {
  const list: MeshInstance[] = [];
  for (let k = 0; k < 9; k++) {
    // The angle runs from 0 to 1.2 rad, so all boats lie on one side of the centre. With both
    // draws at 0.5 it is 0.6 rad at 850 m, about 702 m along x and 480 m along z.
    const a = 0.6 + r() * 1.2 - 0.6;
    const far = 500 + r() * 700;
    const spot = { x: L.cx + Math.cos(a) * far, z: L.cz + Math.sin(a) * far };
    // Without a sea level the boats lie at height 0. Each takes four draws in a fixed order:
    // angle, distance, scale, rotation.
    list.push({ ...spot, y: L.zeeNiveau ?? 0, scale: 1 + r(), rot: r() * 6 });
  }
  grow(zeilboot(), list);
}
