-- What anybody can add to has an end, in size and in number, and no call takes more than it needs.

-- Where a call comes from, as it is counted. One IPv6 line has more addresses than there are calls: its
-- network stands for all of them.
create or replace function game.place_of(address text) returns text
  language sql immutable set search_path = ''
  as $$
    select case when address ~ '^[0-9A-Fa-f]*:'
      then host(network(set_masklen(address::inet, 64))) else address end
  $$;

create or replace function game.place() returns text language sql stable set search_path = '' as $$
  select game.place_of(
      coalesce(h ->> 'cf-connecting-ip', split_part(h ->> 'x-forwarded-for', ',', 1), ''))
    from (select nullif(current_setting('request.headers', true), '')::json as h) headers
$$;

-- Counts a mail that somebody at this place has sent to whatever address; enough for several children
-- behind one router.
create or replace function game.may_mail(p_place text) returns boolean
  language sql set search_path = ''
  as $$ select game.may('mail from a place', game.place_of(p_place), 20, '1 hour') $$;

-- The game counts "😈" as two characters, the database as one.
alter table game.laps drop constraint if exists laps_naam_check;
alter table game.laps add constraint laps_naam_check
  check (char_length(naam) between 1 and 18 and naam !~ '[<>[:cntrl:]]');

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
      or not game.may('lap of a day from a place', game.place(), 1500, '1 day')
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
  -- The list shows a player's best lap alone; the next ones stay for when that is struck.
  delete from game.laps where id = any (array(
    select id from game.laps
      where circuit = new.circuit and coalesce(account, apparaat_id) = coalesce(me, new.apparaat_id)
      order by ronde_ms, id offset 20)) and id <> new.id;
  return new;
end
$$;

-- Shows the ghost of one lap to a call; a second one ends the call, however it asks for them.
create or replace function game.one_ghost(lap bigint, data text) returns text
  language plpgsql set search_path = '' as $$
begin
  if nullif(current_setting('game.ghost', true), '') <> lap::text then
    raise sqlstate 'PT400' using message = 'one ghost at a time: name its lap';
  end if;
  perform set_config('game.ghost', lap::text, true);
  return data;
end
$$;

create or replace view public.gk_geesten as
  select g.tijd_id, null::uuid as apparaat_id, l.circuit, l.niveau, l.ronde_ms as tijd_ms,
      game.one_ghost(g.tijd_id, g.data) as data
    from game.ghosts g join game.laps l on l.id = g.tijd_id;

create or replace function game.take_ghost() returns trigger
  language plpgsql security definer set search_path = '' as $$
declare
  lap game.laps;
  fastest integer;
begin
  select * into lap from game.laps where id = new.tijd_id and apparaat_id = new.apparaat_id
    and account is not distinct from auth.uid();
  if lap.id is null then
    raise insufficient_privilege using message = 'this is somebody else''s lap';
  end if;
  -- A lap is written down ten times a second, in ten characters at most, and begins with who drove it.
  select fastest_ms into fastest from game.circuits where id = lap.circuit;
  if char_length(new.data) > 500 + least(lap.ronde_ms, 5 * fastest) / 10 then
    raise check_violation using message = 'no lap of this time is so large';
  end if;
  insert into game.ghosts values (new.tijd_id, new.data);
  return new;
end
$$;

-- Takes over what the device had, once. An administrator may start over. What can't be bought comes
-- along only when it was earned.
create or replace function public.gk_pm_overzetten(
  p_tokens integer, p_gems integer, p_bezit text[]) returns jsonb
  language plpgsql security definer set search_path = '' as $$
declare
  known text[] := array(
    select distinct sleutel from game.prices where sleutel = any (p_bezit)
      and (munt <> 'none' or public.gk_is_beheerder() or exists (
        select from game.rewards where account = auth.uid() and sleutel = any (items)))
      order by sleutel);
begin
  insert into game.wallets (user_id, tokens, gems, bezit)
    values (auth.uid(), least(greatest(p_tokens, 0), 1000000), least(greatest(p_gems, 0), 10000), known)
    on conflict (user_id) do update set
      tokens = excluded.tokens, gems = excluded.gems, bezit = excluded.bezit,
      bijgewerkt = game.wallets.bijgewerkt + 1
      where public.gk_is_beheerder();
  return public.gk_pm();
end
$$;

-- Nobody drives a hundred races at once: of those that paid nothing yet, and of those that did, the
-- oldest make room.
create or replace function public.gk_race_start(p_circuit text, p_niveau text) returns uuid
  language sql security definer set search_path = ''
  as $$
    select pg_advisory_xact_lock(hashtextextended('races of ' || auth.uid(), 0));
    delete from game.races where id = any (array(
      select id from (
        select id, started_at, row_number() over (
            partition by tokens is null order by started_at desc) as nth
          from game.races where user_id = auth.uid()) own
        where nth >= 100 or started_at < now() - interval '2 days'));
    insert into game.races (user_id, circuit, niveau)
      values (auth.uid(), left(p_circuit, 40), left(p_niveau, 20)) returning id
  $$;

-- The most that the game saves: 19 values of 300,000 characters.
alter table public.cloud_saves drop constraint if exists cloud_saves_size;
alter table public.cloud_saves add constraint cloud_saves_size
  check (octet_length(data::text) <= 8388608) not valid;

create or replace function public.gk_uitnodiging(
  p_account uuid, p_plek text, p_naar text, p_circuit text, p_ms integer
) returns jsonb language plpgsql security definer set search_path = '' as $$
declare
  circuit game.circuits;
begin
  select * into circuit from game.circuits where id = p_circuit and fastest_ms <= p_ms;
  if circuit.id is null then
    return '{"reden": "code"}';
  end if;
  -- What was counted before a refusal is taken back with it.
  begin
    if not game.may('invite from', coalesce(p_account::text, game.place_of(p_plek)), 5, '1 day') then
      raise sqlstate 'PT429' using message = 'limiet';
    elsif not game.may('invite to', p_naar, 1, '30 days') then
      raise sqlstate 'PT429' using message = 'al';
    elsif not game.may_mail(p_plek) or not game.may('invite', '', 500, '1 day') then
      raise sqlstate 'PT429' using message = 'druk';
    end if;
  exception when sqlstate 'PT429' then
    return jsonb_build_object('reden', sqlerrm);
  end;
  return jsonb_build_object('baan', circuit.names);
end
$$;

revoke all on function game.place_of(text), game.may_mail(text), game.one_ghost(bigint, text)
  from public, anon, authenticated;
-- A view calls its functions in the name of whoever reads it.
grant execute on function game.one_ghost(bigint, text) to anon, authenticated;

-- The rest is about this server's own sign-in.
do $signin$
begin
  if to_regclass('auth.mail_links') is null then
    return;
  end if;
  alter table auth.refresh_tokens add column if not exists created_at timestamptz not null default now();
  -- What an account told at its sign-up is a few words; some had stored megabytes there.
  update auth.users set raw_user_meta_data = '{}'
    where octet_length(raw_user_meta_data::text) > 2000;
end
$signin$;
