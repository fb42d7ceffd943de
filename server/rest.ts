/**
 * Calls on tables and procedures, under "/rest/v1/". What there is and who may use it stands in the
 * database alone; this turns a call into one statement. Names come from the database's own list,
 * values travel as parameters.
 */
import type { Pool } from 'pg';
import { asCaller } from './database';
import { Refusal } from './refusal';
import type { Claims } from './secrets';

/** What calls can name: the schema "public", as the database describes it. */
export interface Catalog {
  tables: Map<string, Set<string>>;
  procedures: Map<string, { args: Map<string, string>; rows: boolean; nothing: boolean }>;
}

export async function readCatalog(pool: Pool): Promise<Catalog> {
  const tables = await pool.query(
    `select c.relname as name, array_agg(a.attname::text) as columns
      from pg_class c join pg_attribute a on a.attrelid = c.oid
      where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'v')
        and a.attnum > 0 and not a.attisdropped
      group by c.relname`,
  );
  const procedures = await pool.query(
    `select proname as name, proretset as rows, prorettype = 'void'::regtype as nothing,
        coalesce(proargnames[1:pronargs], '{}') as args,
        array(select format_type(t, null) from unnest(proargtypes) t) as types
      from pg_proc
      where pronamespace = 'public'::regnamespace and prorettype <> 'trigger'::regtype`,
  );
  return {
    tables: new Map(tables.rows.map(({ name, columns }) => [name, new Set<string>(columns)])),
    procedures: new Map(
      procedures.rows.map(({ name, rows, nothing, args, types }) => [
        name,
        { rows, nothing, args: new Map(args.map((arg: string, i: number) => [arg, types[i]])) },
      ]),
    ),
  };
}

export interface RestCall {
  method: string;
  /** after "/rest/v1/" */
  path: string;
  query: URLSearchParams;
  body: string;
  /** the header of that name */
  prefer: string;
  /** null for a guest */
  claims: Claims | null;
  /** network address of the caller */
  place: string;
}

export interface RestAnswer {
  status: number;
  /** JSON, or nothing */
  body: string;
}

interface Statement {
  text: string;
  values: unknown[];
  status: number;
}

/** What one call reads at most, as on the hosted service. */
const MOST_ROWS = 1000;

const quoted = (name: string): string => `"${name.replaceAll('"', '""')}"`;

/** Names of a list such as "id,naam", each once, and each of which the table must have. */
function columnsOf(table: string, known: Set<string>, names: string[]): string[] {
  const unknown = names.find((name) => !known.has(name));
  if (unknown !== undefined) {
    throw new Refusal(400, 'PGRST204', `"${table}" has no column "${unknown}"`);
  }
  return [...new Set(names)].map(quoted);
}

function read(table: string, known: Set<string>, query: URLSearchParams): Statement {
  const values: unknown[] = [];
  const where: string[] = [];
  let columns = '*';
  let order = '';
  let limit = MOST_ROWS;
  for (const [name, value] of query) {
    if (name === 'select') {
      if (value !== '*') columns = columnsOf(table, known, value.split(',')).join();
    } else if (name === 'limit') {
      limit = Math.min(limit, Number(value) || 0);
    } else if (name === 'order') {
      const [column, way] = value.split('.');
      const direction = way === 'desc' ? 'desc' : 'asc';
      order = ` order by ${columnsOf(table, known, [column])} ${direction}`;
    } else {
      const [column] = columnsOf(table, known, [name]);
      if (!value.startsWith('eq.')) throw new Refusal(400, 'PGRST100', 'only "eq." filters');
      where.push(`${column} = $${values.push(value.slice(3))}`);
    }
  }
  const condition = where.length ? ` where ${where.join(' and ')}` : '';
  return {
    text: `select coalesce(json_agg(r), '[]')::text as body
      from (select ${columns} from public.${quoted(table)}${condition}${order} limit ${limit}) r`,
    values,
    status: 200,
  };
}

function parsed(body: string): Record<string, unknown> {
  let value: unknown;
  try {
    value = JSON.parse(body || '{}');
  } catch {
    value = null;
  }
  if (typeof value !== 'object' || value === null || Array.isArray(value)) {
    throw new Refusal(400, 'PGRST102', 'the body must be a JSON object');
  }
  return value as Record<string, unknown>;
}

/** Adds a row, or with "merge-duplicates" writes over the one with the same key. */
function write(table: string, known: Set<string>, call: RestCall): Statement {
  const names = Object.keys(parsed(call.body));
  const columns = columnsOf(table, known, names).join();
  const key = call.query.get('on_conflict')?.split(',') ?? [];
  let merge = '';
  if (key.length && call.prefer.includes('resolution=merge-duplicates')) {
    const rest = names.filter((name) => !key.includes(name)).map(quoted);
    const change = rest.length
      ? `update set ${rest.map((name) => `${name} = excluded.${name}`).join()}`
      : 'nothing';
    merge = `on conflict (${columnsOf(table, known, key).join()}) do ${change}`;
  }
  const insert = `insert into public.${quoted(table)} (${columns}) select ${columns}
    from json_populate_record(null::public.${quoted(table)}, $1::json) ${merge}`;
  return {
    text: call.prefer.includes('return=representation')
      ? `with r as (${insert} returning *) select coalesce(json_agg(r), '[]')::text as body from r`
      : insert,
    values: [call.body],
    status: 201,
  };
}

function run(name: string, catalog: Catalog, body: string): Statement {
  const procedure = catalog.procedures.get(name);
  const given = Object.keys(parsed(body));
  if (!procedure || given.some((arg) => !procedure.args.has(arg))) {
    throw new Refusal(404, 'PGRST202', `no procedure "${name}" with these parameters`);
  }
  const types = given.map((arg) => `${quoted(arg)} ${procedure.args.get(arg)}`);
  const args = given.map((arg) => `${quoted(arg)} := a.${quoted(arg)}`);
  const from = given.length ? `from json_to_record($1::json) as a(${types.join()})` : '';
  const call = `public.${quoted(name)}(${args.join()})`;
  const values = given.length ? [body] : [];
  if (procedure.nothing) return { text: `select ${call} ${from}`, values, status: 204 };
  return {
    text: procedure.rows
      ? `select coalesce(json_agg(r), '[]')::text as body
          ${from ? `${from}, lateral` : 'from'} ${call} r`
      : `select coalesce(to_json(${call}), 'null')::text as body ${from}`,
    values,
    status: 200,
  };
}

function statementFor(call: RestCall, catalog: Catalog): Statement {
  if (call.path.startsWith('rpc/') && call.method === 'POST') {
    return run(call.path.slice(4), catalog, call.body);
  }
  const known = catalog.tables.get(call.path);
  if (!known) throw new Refusal(404, 'PGRST205', `no table "${call.path}"`);
  if (call.method === 'GET') return read(call.path, known, call.query);
  if (call.method === 'POST') return write(call.path, known, call);
  throw new Refusal(405, 'PGRST117', 'only GET and POST');
}

/** How the database refuses: its code, or the first two signs of it, and the status for it. */
const REFUSED: Record<string, number> = {
  23505: 409,
  23503: 409,
  22: 400,
  23: 400,
  42: 400,
  P0: 400,
};

export async function answerRest(
  pool: Pool,
  catalog: Catalog,
  call: RestCall,
): Promise<RestAnswer> {
  const { text, values, status } = statementFor(call, catalog);
  try {
    const { rows } = await asCaller(pool, call.claims, call.place, (client) =>
      client.query(text, values),
    );
    return { status, body: rows[0]?.body ?? '' };
  } catch (error) {
    const { code = '', message } = error as { code?: string; message: string };
    if (code === '42501') throw new Refusal(call.claims ? 403 : 401, code, message);
    // A procedure chooses its own status by a code such as "PT409".
    const refused =
      Number(/^PT(4\d\d)$/.exec(code)?.[1]) || REFUSED[code] || REFUSED[code.slice(0, 2)];
    if (refused) throw new Refusal(refused, code, message);
    throw error;
  }
}
