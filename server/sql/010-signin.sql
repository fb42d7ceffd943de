-- Who signs in, and how. A hosted service brings a schema "auth" of its own: there, nothing here runs.
do $signin$
begin
  if to_regnamespace('auth') is not null then
    return;
  end if;

  -- Roles belong to the whole database server: another game on it may have made them.
  if to_regrole('anon') is null then
    create role anon nologin;
  end if;
  if to_regrole('authenticated') is null then
    create role authenticated nologin;
  end if;
  grant anon, authenticated to current_user;

  create schema auth;

  create table auth.users (
    id uuid primary key default gen_random_uuid(),
    -- in small letters
    email text not null unique,
    password text not null,
    raw_user_meta_data jsonb not null default '{}',
    created_at timestamptz not null default now()
  );

  create table auth.sessions (
    id uuid primary key default gen_random_uuid(),
    user_id uuid not null references auth.users on delete cascade,
    created_at timestamptz not null default now()
  );
  create index on auth.sessions (user_id);

  -- Each is used once. The used ones stay, so that a stolen one is noticed.
  create table auth.refresh_tokens (
    digest bytea primary key,
    session_id uuid not null references auth.sessions on delete cascade,
    used_at timestamptz
  );
  create index on auth.refresh_tokens (session_id);

  -- Links in mails. A new account exists only once its link was opened, with the password of the
  -- sign-up that the link belongs to: whoever signs up with a stranger's address gains nothing.
  create table auth.mail_links (
    digest bytea primary key,
    kind text not null check (kind in ('signup', 'recovery')),
    email text not null,
    password text,
    data jsonb,
    return_to text not null,
    created_at timestamptz not null default now()
  );
  create index on auth.mail_links (email);

  -- Wrong passwords and sent mails of the last day. Who and from where are keyed digests.
  create table auth.attempts (
    id bigint generated always as identity primary key,
    kind text not null,
    who bytea not null,
    place bytea not null,
    at timestamptz not null default now()
  );
  create index on auth.attempts (place, at);
  create index on auth.attempts (who, at);

  -- The account that the running call comes from; null for a guest.
  create function auth.uid() returns uuid language sql stable
    return (nullif(current_setting('request.jwt.claims', true), '')::jsonb ->> 'sub')::uuid;

  grant usage on schema auth to anon, authenticated;
  grant execute on function auth.uid() to anon, authenticated;
end
$signin$;
