// Lays the ten stunt tracks of src/data/stunttracks.json and drives them:
//   node assets/stunt-tracks.mjs [stunt-4 ...] [--seeds=20] [--pictures=/tmp]
// Each is put together from the stunts that assets/stunt/recipes.ts lists. A track with a fault isn't
// written; with --seeds other ways over the land are tried until one has none. What the menus show of
// the tracks goes to src/data/stuntmaps.json; --outlines only writes that.
import { runnerImport } from 'vite';

const { module } = await runnerImport('./assets/stunt/make.ts');
module.main(process.argv.slice(2));
