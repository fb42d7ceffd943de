// Writes server/circuits.sql, which laps the server believes, from the game's own tables:
//   node assets/server-circuits.mjs
import { writeFileSync } from 'node:fs';
import { runnerImport } from 'vite';

const { module } = await runnerImport('./server/circuits.ts');
writeFileSync('server/circuits.sql', module.circuitList());
