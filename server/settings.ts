/** What the server's owner chose: in the environment, else in `.env.local`. */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';

export const ROOT = join(import.meta.dirname, '..');

export interface Settings {
  port: number;
  /** folder of the database and the secrets */
  data: string;
  /** folder of the built page */
  page: string;
  /** a PostgreSQL of one's own; without it the server starts one */
  databaseUrl?: string;
  /** without it no mail is sent, and new accounts need no confirmation */
  smtpUrl?: string;
  /** sender of the mails */
  mailFrom: string;
  /** address under which players reach the game, such as https://race.example */
  publicUrl?: string;
  /** network address of a proxy in front, whose word on where a call comes from counts */
  proxy?: string;
}

export function readSettings(): Settings {
  const file = join(ROOT, '.env.local');
  const own = existsSync(file) ? parseEnv(readFileSync(file, 'utf8')) : {};
  const value = (name: string) => process.env[name] || own[name] || undefined;
  const publicUrl = value('PUBLIC_URL');
  return {
    port: Number(value('PORT') ?? 4173),
    data: join(ROOT, 'data'),
    page: join(ROOT, 'dist'),
    databaseUrl: value('DATABASE_URL'),
    smtpUrl: value('SMTP_URL'),
    mailFrom: value('MAIL_FROM') ?? `game@${publicUrl ? new URL(publicUrl).hostname : 'localhost'}`,
    publicUrl: publicUrl && new URL(publicUrl).origin,
    proxy: value('PROXY'),
  };
}
