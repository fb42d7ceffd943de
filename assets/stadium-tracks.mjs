// Lays the ten tracks of the stadium and writes src/data/stadium.json:
//   node assets/stadium-tracks.mjs [--pictures=/tmp]
// assets/stadium/recipes.ts tells what each is put together from. A track with a fault isn't written.
import { runnerImport } from 'vite';

const { module } = await runnerImport('./assets/stadium/make.ts');
module.main(process.argv.slice(2));
