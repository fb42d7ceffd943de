-- What one place can add to the database in a day has an end.
create table if not exists game.added (
  -- a digest, as in game.uses
  place bytea primary key,
  bytes bigint not null,
  until timestamptz not null
);

-- Counts what the running call adds, and ends the call when that is too much. All lines of an IPv6 site
-- count together here: one that has 256 of them would add as much as 256 others.
create or replace function game.add_bytes(n bigint) returns void
  language plpgsql set search_path = '' as $$
declare
  from_place text := game.place();
  own bytea;
  total bigint;
begin
  -- What the owner writes comes from no place.
  if from_place = '' or exists (
      select from game.uses where what = 'data from a place' and who = '' and until > now()) then
    return;
  end if;
  if from_place like '%:%' then
    from_place := host(network(set_masklen(from_place::inet, 48)));
  end if;
  own := (select sha256(convert_to(value || from_place, 'UTF8')) from game.secret);
  -- Its own row first: two calls that had each other's would wait for ever.
  delete from game.added where place = own and until not between now() and now() + interval '25 hours';
  insert into game.added as a values (own, n, now() + interval '1 day')
    on conflict (place) do update set bytes = a.bytes + excluded.bytes
    returning bytes into total;
  delete from game.added where ctid = any (array(
    select ctid from game.added where until not between now() and now() + interval '25 hours'
      for update skip locked));
  if total > 67108864 then
    raise sqlstate 'PT429' using message = 'too much was saved from here today';
  end if;
end
$$;

-- How large an account's progress can be (bytes). All there is to win, with twenty friends on every
-- circuit, takes a quarter. An account that had more when this limit came keeps the room it had.
create or replace function game.most_progress(account uuid) returns integer
  language sql stable set search_path = ''
  as $$
    select case when exists (
      select from public.cloud_saves where user_id = account and octet_length(data::text) > 1048576)
      then 8388608 else 1048576 end
  $$;

-- Ends a save that is too large before any of it is written.
create or replace function game.limit_save() returns trigger
  language plpgsql security definer set search_path = '' as $$
declare
  size integer := octet_length(new.data::text);
  before integer := (select octet_length(data::text) from public.cloud_saves
    where user_id = new.user_id and game = new.game);
begin
  if size > game.most_progress(new.user_id) then
    raise sqlstate 'PT413' using message = 'this progress is too large';
  end if;
  -- One that takes the place of another comes here as an insert first. The room of the other is used
  -- again, but not at once.
  if tg_op = 'UPDATE' or before is null then
    perform game.add_bytes(greatest(size - coalesce(before, 0), 0) + size / 10);
  end if;
  return new;
end
$$;
drop trigger if exists limit_save on public.cloud_saves;
create trigger limit_save before insert or update on public.cloud_saves
  for each row execute function game.limit_save();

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
  -- Noticed by its key alone it would have been written first.
  if exists (select from game.ghosts where tijd_id = lap.id) then
    raise unique_violation using message = 'this lap has its ghost';
  end if;
  -- A lap is written down ten times a second, in ten characters at most, and begins with who drove it.
  select fastest_ms into fastest from game.circuits where id = lap.circuit;
  if char_length(new.data) > 500 + least(lap.ronde_ms, 5 * fastest) / 10 then
    raise check_violation using message = 'no lap of this time is so large';
  end if;
  perform game.add_bytes(char_length(new.data));
  insert into game.ghosts values (new.tijd_id, new.data);
  return new;
end
$$;

revoke all on function game.add_bytes(bigint), game.most_progress(uuid), game.limit_save()
  from public, anon, authenticated;
