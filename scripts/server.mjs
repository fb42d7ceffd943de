// npm run server: page, configuration and backend at one address. npm run sql -- "..." runs a statement
// on its database, npm run password -- somebody@example.com gives an account a new password.
import { parseArgs } from 'node:util';
import { build, installPackages, installServer, ROOT } from './setup.mjs';

const { values, positionals } = parseArgs({
  options: { port: { type: 'string' }, sql: { type: 'boolean' }, password: { type: 'boolean' } },
  allowPositionals: true,
});

installPackages();
installServer();
if (!values.sql && !values.password) build();

process.chdir(ROOT);
const { runnerImport } = await import('vite');
const { module } = await runnerImport('./server/main.ts');
try {
  if (values.sql) await module.runSql(positionals.join(' '));
  else if (values.password) await module.renewPassword(positionals.join(' '));
  else await module.serve(values.port && Number(values.port));
} catch (error) {
  console.error(error.message);
  process.exit(1);
}
