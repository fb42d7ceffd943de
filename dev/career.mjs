// Plays whole careers without a page and prints how they went, for every kind of player; with
// --player each race of one of them:
//   node dev/career.mjs --player average
import { runnerImport } from 'vite';

const { module } = await runnerImport('./dev/players/career.ts');
await module.main(process.argv.slice(2));
