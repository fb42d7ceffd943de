-- What was counted while the clock ran ahead doesn't count. And an owner can lift a limit for a while: a
-- row in game.uses without a digest lets everybody do it until then, uncounted.
create or replace function game.may(p_what text, p_who text, most integer, span interval)
  returns boolean language plpgsql set search_path = '' as $$
declare
  digest bytea := (select sha256(convert_to(value || p_who, 'UTF8')) from game.secret);
begin
  perform pg_advisory_xact_lock(hashtextextended(p_what || encode(digest, 'hex'), 0));
  -- Rows that another call is deleting are left to it.
  delete from game.uses where ctid = any (array(
    select ctid from game.uses where until < now() for update skip locked));
  if exists (select from game.uses where what = p_what and who = '') then
    return true;
  end if;
  -- Calls that waited for each other began at different times, but within a minute.
  if (select count(*) from game.uses where what = p_what and who = digest
      and until < now() + span + interval '1 minute') >= most then
    return false;
  end if;
  insert into game.uses values (p_what, digest, now() + span);
  return true;
end
$$;
