// Writes server/prices.sql, what everything costs on the server, from the game's own tables:
//   node assets/prices.mjs
import { writeFileSync } from 'node:fs';
import { runnerImport } from 'vite';

const { module } = await runnerImport('./server/prices.ts');
writeFileSync('server/prices.sql', module.priceList());
