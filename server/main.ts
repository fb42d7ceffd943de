/** `npm run server` and `npm run sql`: what they do and what they print. */
import { databaseFolder, openDatabase } from './database';
import { makeDataFolder, runningPostgres } from './postgres';
import { readSecrets } from './secrets';
import { startServer } from './server';
import { readSettings } from './settings';

/** Serves the game until somebody ends it. */
export async function serve(port?: number): Promise<void> {
  const settings = readSettings();
  const server = await startServer({ ...settings, port: port ?? settings.port });
  console.log(`\n  Play:  ${settings.publicUrl ?? server.url}`);
  if (!settings.publicUrl) {
    console.log('  Players on other machines play offline: accounts need an address with https.');
  }
  if (!settings.smtpUrl) console.log('  No mails are sent: accounts need no confirmation.');
  console.log('  Ctrl+C stops.\n');

  let ending = false;
  const end = async () => {
    if (ending) return;
    ending = true;
    await server.stop();
    process.exit(0);
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, end);
}

/** Brings the database up to date, runs a statement on it and prints what that gives. */
export async function runSql(statement: string): Promise<void> {
  const settings = readSettings();
  makeDataFolder(settings.data);
  const { database } = readSecrets(settings.data);
  const running = settings.databaseUrl
    ? null
    : await runningPostgres(databaseFolder(settings), database);
  const databaseUrl = settings.databaseUrl ?? running?.url;
  const { pool, close } = await openDatabase({ ...settings, databaseUrl }, database);
  try {
    const { rows, rowCount } = await pool.query(statement);
    if (rows.length) console.table(rows);
    else console.log(`${rowCount ?? 0} rows`);
  } finally {
    await close();
  }
}
