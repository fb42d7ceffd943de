/** `npm run server`, `npm run sql` and `npm run password`: what they do and what they print. */
import { isIP } from 'node:net';
import type { Pool } from 'pg';
import { databaseFolder, openDatabase } from './database';
import { makeDataFolder, runningPostgres } from './postgres';
import { randomText, readSecrets } from './secrets';
import { startServer } from './server';
import { readSettings } from './settings';
import { setPassword } from './signin';

/** Serves the game until somebody ends it. */
export async function serve(port?: number): Promise<void> {
  // A terminal that is closed takes no more messages; the game goes on.
  for (const out of [process.stdout, process.stderr]) out.on('error', () => {});
  const settings = readSettings();
  const server = await startServer({ ...settings, port: port ?? settings.port });
  console.log(`\n  Play:  ${settings.publicUrl ?? server.url}`);
  if (!settings.publicUrl) {
    console.log('  Players on other machines play offline: accounts need an address with https.');
  }
  if (settings.publicUrl && !settings.proxy) {
    console.log(
      '  PROXY is missing: all players count as one place, which has only so many sign-ups,',
    );
    console.log('  mails, laps and wrong passwords an hour.');
  }
  if (settings.proxy && !isIP(settings.proxy) && settings.proxy !== 'localhost') {
    console.log(
      '  PROXY must be an address such as 127.0.0.1: now all players count as one place.',
    );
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

/** Work on the database beside a running server, or without one. */
async function withDatabase(work: (pool: Pool) => Promise<void>): Promise<void> {
  const settings = readSettings();
  makeDataFolder(settings.data);
  const { database } = readSecrets(settings.data);
  const running = settings.databaseUrl
    ? null
    : await runningPostgres(databaseFolder(settings), database);
  const databaseUrl = settings.databaseUrl ?? running?.url;
  const { pool, close } = await openDatabase({ ...settings, databaseUrl }, database);
  try {
    await work(pool);
  } finally {
    await close();
  }
}

/** Runs a statement and prints what that gives. */
export const runSql = (statement: string): Promise<void> =>
  withDatabase(async (pool) => {
    const { rows, rowCount } = await pool.query(statement);
    if (rows.length) console.table(rows);
    else console.log(`${rowCount ?? 0} rows`);
  });

/**
 * Gives an account a new password, for whoever forgot it on a server without mails, and signs it out
 * everywhere.
 */
export const renewPassword = (email: string): Promise<void> =>
  withDatabase(async (pool) => {
    const password = randomText().slice(0, 12);
    const found = await setPassword(pool, email.toLowerCase(), password);
    console.log(found ? `The new password of ${email} is ${password}` : 'No such account.');
  });
