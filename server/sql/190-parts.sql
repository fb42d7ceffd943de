-- A save goes on from the one that it names ("vorige"). Who sends again before the answer to the last came,
-- as a page that is being closed, goes on from the same one: then their later save takes the place of theirs.
create or replace function game.keep_unseen_save() returns trigger
  language plpgsql set search_path = '' as $$
begin
  if tg_op = 'UPDATE' and new.data ->> 'vorige' is distinct from old.data ->> 'tijd' and not coalesce(
      new.data ->> 'apparaat' = old.data ->> 'apparaat'
      and new.data ->> 'vorige' is not distinct from old.data ->> 'vorige'
      and (new.data ->> 'tijd')::float8 > (old.data ->> 'tijd')::float8, false) then
    raise sqlstate 'PT409' using message = 'another device has saved since';
  end if;
  new.bijgewerkt_op := now();
  return new;
end
$$;

-- A closing page can't send much: only the values that changed, and null for those that went.
create or replace function public.gk_bewaar_deel(p_data json) returns void
  language plpgsql set search_path = '' as $$
begin
  update public.cloud_saves s set data = (
    select json_object_agg(key, value) from (
      select key, value from json_each(p_data) where key <> 'keys'
      union all
      select 'keys', coalesce(json_object_agg(key, value), '{}') from (
        select key, value from json_each(s.data -> 'keys')
          where key not in (select json_object_keys(p_data -> 'keys'))
        union all
        select key, value from json_each(p_data -> 'keys') where json_typeof(value) <> 'null') texts
    ) parts)
    where user_id = auth.uid();
  if not found then
    raise sqlstate 'PT409' using message = 'there is no save to go on from';
  end if;
end
$$;
revoke all on function public.gk_bewaar_deel(json) from public, anon, authenticated;
grant execute on function public.gk_bewaar_deel(json) to authenticated;
