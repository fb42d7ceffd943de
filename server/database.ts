/** The database: brought up to date from `sql/`, then asked in the name of whoever calls. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { DatabaseError, Pool, type PoolClient } from 'pg';
import { CONNECTION_NAME, keepPostgres } from './postgres';
import { Refusal } from './refusal';
import type { Claims } from './secrets';
import type { Settings } from './settings';

const SQL = join(import.meta.dirname, 'sql');
/** Lists made from the game's own tables: they change with it, so they are filled at each start. */
const LISTS = ['circuits.sql', 'prices.sql'].map((file) => join(import.meta.dirname, file));
export const databaseFolder = ({ data }: Settings): string => join(data, 'database');

/** No call keeps the database busy for longer (ms). */
const LONGEST = 10_000;
/** A connection that says nothing for so long after a question is lost (ms). */
const LOST = 12_000;
/** How often the server asks whether the database is there (ms). */
const HEARTBEAT = 5000;

export interface Database {
  pool: Pool;
  close(): Promise<void>;
}

/** Connections to a database; with `lost` a question without an answer fails after so many ms. */
export function connect(url: string, lost?: number): Pool {
  const pool = new Pool({
    connectionString: url,
    application_name: CONNECTION_NAME,
    // One stays open, so that others see that the database is in use.
    idleTimeoutMillis: 0,
    // While the database is away calls fail, instead of gathering.
    connectionTimeoutMillis: LONGEST,
    query_timeout: lost,
  });
  // A broken connection is replaced at the next call, also when it breaks while somebody uses it.
  pool.on('error', () => {});
  pool.on('connect', (client) => client.on('error', () => {}));
  return pool;
}

/** Runs work in a transaction; an error undoes it. */
export async function inOne<T>(pool: Pool, work: (client: PoolClient) => Promise<T>): Promise<T> {
  const client = await pool.connect();
  let broken: Error | undefined;
  try {
    await client.query('begin');
    const result = await work(client);
    await client.query('commit');
    return result;
  } catch (error) {
    // A connection that doesn't answer is given up, which undoes it too.
    if (error instanceof DatabaseError || error instanceof Refusal) {
      await client.query('rollback').catch((e) => (broken = e));
    } else broken = error as Error;
    throw error;
  } finally {
    client.release(broken);
  }
}

/** Runs the numbered files of `sql/` that this database hasn't seen yet, in their order. */
async function bringUpToDate(pool: Pool): Promise<void> {
  await inOne(pool, async (client) => {
    await client.query('select pg_advisory_xact_lock(868)');
    await client.query(`create schema if not exists game;
      create table if not exists game.applied (file text primary key, at timestamptz default now())`);
    const { rows } = await client.query('select file from game.applied');
    const seen = new Set(rows.map((row) => row.file));
    const files = readdirSync(SQL).sort();
    const fresh = files.filter((file) => file.endsWith('.sql') && !seen.has(file));
    for (const file of fresh) {
      await client.query(readFileSync(join(SQL, file), 'utf8')).catch((error) => {
        throw new Error(`${file}: ${error.message}`, { cause: error });
      });
      await client.query('insert into game.applied (file) values ($1)', [file]);
    }
    for (const list of LISTS) await client.query(readFileSync(list, 'utf8'));
  });
}

/**
 * Opens the database that the settings name, else the server's own, and brings it up to date. Whoever
 * `serves` goes on when it was away.
 */
export async function openDatabase(
  settings: Settings,
  password: string,
  serves = false,
): Promise<Database> {
  let pool: Pool | undefined;
  const own = settings.databaseUrl
    ? null
    : await keepPostgres(databaseFolder(settings), password, (url) => {
        if (pool) pool.options.connectionString = url;
      });
  const url = settings.databaseUrl ?? own!.url;
  const first = connect(url);
  pool = connect(url, serves ? LOST : undefined);
  const heartbeat = setInterval(() => pool.query('select').catch(() => {}), HEARTBEAT);
  const close = async () => {
    clearInterval(heartbeat);
    // One that hangs would keep its connections.
    await Promise.all([pool.end(), own?.stop()]);
  };
  try {
    await bringUpToDate(first);
    await pool.query('select');
  } catch (error) {
    await close();
    throw error;
  } finally {
    await first.end();
  }
  return { pool, close };
}

/** Runs work with the rights of an account, or of a guest. */
export const asCaller = <T>(
  pool: Pool,
  claims: Claims | null,
  place: string,
  work: (client: PoolClient) => Promise<T>,
): Promise<T> =>
  inOne(pool, async (client) => {
    await client.query(
      `select set_config('request.jwt.claims', $1, true), set_config('role', $2, true),
        set_config('statement_timeout', $3, true), set_config('request.headers', $4, true)`,
      [
        claims ? JSON.stringify(claims) : '',
        claims ? 'authenticated' : 'anon',
        String(LONGEST),
        // As the hosted service tells where a call comes from.
        JSON.stringify({ 'x-forwarded-for': place }),
      ],
    );
    return work(client);
  });

/** Calls a procedure that no player may call; its parameters by name. */
export async function callAsOwner(
  pool: Pool,
  procedure: string,
  args: Record<string, unknown>,
): Promise<unknown> {
  const names = Object.keys(args).map((name, i) => `${name} := $${i + 1}`);
  const { rows } = await pool.query(
    `select public.${procedure}(${names.join()}) as answer`,
    Object.values(args),
  );
  return rows[0]?.answer;
}
