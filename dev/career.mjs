// Plays a whole career without a page and prints after how many races each circuit opened:
//   node dev/career.mjs --player good
import { runnerImport } from 'vite';

const { module } = await runnerImport('./dev/career.ts');
await module.main(process.argv.slice(2));
