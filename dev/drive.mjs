// Drives whole races without a page and prints how they went: node dev/drive.mjs --help
import { runnerImport } from 'vite';

const { module } = await runnerImport('./dev/players/races.ts');
module.main(process.argv.slice(2));
