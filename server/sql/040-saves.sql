-- The progress of an account, as one record for each game.
create table if not exists public.cloud_saves (
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  game text not null check (game = 'grimmox-korvel'),
  data jsonb not null check (jsonb_typeof(data) = 'object'),
  bijgewerkt_op timestamptz not null default now(),
  primary key (user_id, game)
);

alter table public.cloud_saves enable row level security;
revoke all on public.cloud_saves from public, anon, authenticated;
grant select, insert, update on public.cloud_saves to authenticated;

drop policy if exists "one's own" on public.cloud_saves;
create policy "one's own" on public.cloud_saves to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));

-- A save names the one that it goes on from ("vorige"). When another device has saved since, it is
-- refused, so that no device writes over what it hasn't seen.
create or replace function game.keep_unseen_save() returns trigger
  language plpgsql set search_path = '' as $$
begin
  if tg_op = 'UPDATE' and new.data ->> 'vorige' is distinct from old.data ->> 'tijd' then
    raise sqlstate 'PT409' using message = 'another device has saved since';
  end if;
  new.bijgewerkt_op := now();
  return new;
end
$$;
revoke all on function game.keep_unseen_save() from public;

create or replace trigger keep_unseen_save before insert or update on public.cloud_saves
  for each row execute function game.keep_unseen_save();
