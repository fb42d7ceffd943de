// npm run server: page, accounts and lists at one address. npm run sql -- "...": one statement on
// its database.
import { parseArgs } from 'node:util';
import { build, installPackages, installServer, ROOT } from './setup.mjs';

const { values, positionals } = parseArgs({
  options: { port: { type: 'string' }, sql: { type: 'boolean' } },
  allowPositionals: true,
});

installPackages();
installServer();
if (!values.sql) build();

process.chdir(ROOT);
const { runnerImport } = await import('vite');
const { module } = await runnerImport('./server/main.ts');
try {
  if (values.sql) await module.runSql(positionals.join(' '));
  else await module.serve(values.port && Number(values.port));
} catch (error) {
  console.error(error.message);
  process.exit(1);
}
