-- Everybody's laps, and the ghosts of them. What proves who a guest is, the id of their device, is
-- never given out: calls see a list of times, and hand their laps to a view that shows none.

-- How short a lap can be, and what a circuit is called. Filled by circuits.sql, which is made from the
-- game's own tables.
create table if not exists game.circuits (
  id text primary key,
  fastest_ms integer not null,
  -- by language
  names jsonb not null
);

create table if not exists game.laps (
  id bigint generated always as identity primary key,
  apparaat_id uuid not null,
  account uuid references auth.users on delete cascade,
  naam text not null check (char_length(naam) between 2 and 18 and naam !~ '[<>[:cntrl:]]'),
  circuit text not null references game.circuits,
  niveau text not null check (niveau in ('easy', 'medium', 'hard', 'prof', 'extreme')),
  ronde_ms integer not null,
  tijd_ms integer check (tijd_ms between 20000 and 1800000),
  rondes integer check (rondes between 1 and 50),
  modus text not null check (modus in ('officieel', 'oefen')),
  auto text check (auto ~ '^[A-Za-z0-9_-]{1,30}$'),
  pk integer check (pk between 1 and 10000),
  versie text check (versie ~ '^[a-z0-9.]{1,10}$'),
  at timestamptz not null default now()
);
create index if not exists laps_of_circuit
  on game.laps (circuit, coalesce(account, apparaat_id), ronde_ms, id);
create index if not exists laps_of_device on game.laps (apparaat_id) where account is null;
create index if not exists laps_of_account on game.laps (account);

create table if not exists game.ghosts (
  tijd_id bigint primary key references game.laps on delete cascade,
  data text not null check (char_length(data) < 190000 and data ~ '^GT1[A-Za-z0-9_-]+$')
);

-- What somebody did and may do only so often. Who is a digest that only this database can make.
create table if not exists game.secret (
  one boolean primary key default true check (one),
  value text not null default gen_random_uuid()::text || gen_random_uuid()::text
);
insert into game.secret default values on conflict do nothing;

create table if not exists game.uses (
  what text not null,
  who bytea not null,
  until timestamptz not null
);
create index if not exists uses_of on game.uses (what, who);
create index if not exists uses_over on game.uses (until);

-- Counts a use; false when there were as many already. Calls sent together are counted in turn.
create or replace function game.may(p_what text, p_who text, most integer, span interval)
  returns boolean language plpgsql set search_path = '' as $$
declare
  digest bytea := (select sha256(convert_to(value || p_who, 'UTF8')) from game.secret);
begin
  perform pg_advisory_xact_lock(hashtextextended(p_what || encode(digest, 'hex'), 0));
  -- Rows that another call is deleting are left to it.
  delete from game.uses where ctid = any (array(
    select ctid from game.uses where until < now() for update skip locked));
  if (select count(*) from game.uses where what = p_what and who = digest) >= most then
    return false;
  end if;
  insert into game.uses values (p_what, digest, now() + span);
  return true;
end
$$;

-- The network address that the running call comes from.
create or replace function game.place() returns text language sql stable set search_path = '' as $$
  select coalesce(h ->> 'cf-connecting-ip', split_part(h ->> 'x-forwarded-for', ',', 1), '')
    from (select nullif(current_setting('request.headers', true), '')::json as h) headers
$$;

create or replace view public.gk_tijden as
  select id, apparaat_id, naam, circuit, niveau, ronde_ms, tijd_ms, rondes, modus, auto, pk, versie
    from game.laps where false;

create or replace function game.take_lap() returns trigger
  language plpgsql security definer set search_path = '' as $$
declare
  me uuid := auth.uid();
  fastest integer := (select fastest_ms from game.circuits where id = new.circuit);
begin
  if fastest is null or new.ronde_ms is null or new.ronde_ms < fastest then
    raise check_violation using message = 'no such lap can be driven';
  end if;
  if not game.may('lap from a place', game.place(), 300, '1 hour')
      or not game.may('lap of a device', new.apparaat_id::text, 60, '1 hour') then
    raise sqlstate 'PT429' using message = 'too many laps';
  end if;
  if me is not null then
    new.naam := coalesce((select weergavenaam from public.profiles where id = me), new.naam);
    -- Whoever signs in brings along what they drove here as a guest.
    update game.laps set account = me where apparaat_id = new.apparaat_id and account is null;
  end if;
  insert into game.laps (apparaat_id, account, naam, circuit, niveau, ronde_ms, tijd_ms, rondes,
      modus, auto, pk, versie)
    values (new.apparaat_id, me, new.naam, new.circuit, new.niveau, new.ronde_ms, new.tijd_ms,
      new.rondes, new.modus, new.auto, new.pk, new.versie)
    returning id into new.id;
  return new;
end
$$;
drop trigger if exists take_lap on public.gk_tijden;
create trigger take_lap instead of insert on public.gk_tijden
  for each row execute function game.take_lap();

create or replace view public.gk_geesten as
  select g.tijd_id, null::uuid as apparaat_id, l.circuit, l.niveau, l.ronde_ms as tijd_ms, g.data
    from game.ghosts g join game.laps l on l.id = g.tijd_id;

create or replace function game.take_ghost() returns trigger
  language plpgsql security definer set search_path = '' as $$
begin
  if not exists (
    select from game.laps where id = new.tijd_id and apparaat_id = new.apparaat_id
      and account is not distinct from auth.uid()
  ) then
    raise insufficient_privilege using message = 'this is somebody else''s lap';
  end if;
  insert into game.ghosts values (new.tijd_id, new.data);
  return new;
end
$$;
drop trigger if exists take_ghost on public.gk_geesten;
create trigger take_ghost instead of insert on public.gk_geesten
  for each row execute function game.take_ghost();

-- The best laps on a circuit, one for each player, and the caller's own wherever it stands.
create or replace function public.gk_top_ronde(
  p_circuit text, p_apparaat uuid, p_aantal integer default 10
) returns table (
  plek bigint, naam text, ronde_ms integer, ik boolean, heeft_geest boolean, id bigint, totaal bigint
) language sql stable security definer set search_path = '' as $$
  with best as (
    select distinct on (coalesce(l.account, l.apparaat_id))
        l.id, l.account, l.naam, l.ronde_ms,
        case when l.account is null then l.apparaat_id = p_apparaat
          else l.account = auth.uid() end as ik
      from game.laps l where l.circuit = p_circuit
      order by coalesce(l.account, l.apparaat_id), l.ronde_ms, l.id
  ), list as (
    select row_number() over (order by b.ronde_ms, b.id) as plek, b.*, count(*) over () as totaal
      from best b
  )
  select l.plek, coalesce(p.weergavenaam, l.naam), l.ronde_ms, coalesce(l.ik, false),
      exists (select from game.ghosts g where g.tijd_id = l.id), l.id, l.totaal
    from list l left join public.profiles p on p.id = l.account
    where l.plek <= least(p_aantal, 100) or l.ik
    order by l.plek
$$;

revoke all on public.gk_tijden, public.gk_geesten from public, anon, authenticated;
grant select, insert on public.gk_tijden, public.gk_geesten to anon, authenticated;
revoke all on function game.may(text, text, integer, interval), game.place(), game.take_lap(),
  game.take_ghost() from public;
revoke all on function public.gk_top_ronde(text, uuid, integer) from public, anon, authenticated;
grant execute on function public.gk_top_ronde(text, uuid, integer) to anon, authenticated;
