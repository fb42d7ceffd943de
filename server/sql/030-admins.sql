-- The accounts that may use the admin panel. No call reaches the schema "game".
create schema if not exists game;
revoke all on schema game from public;

create table if not exists game.admins (
  id uuid primary key references auth.users on delete cascade
);

create or replace function public.gk_is_beheerder() returns boolean
  language sql stable security definer set search_path = ''
  as $$ select exists (select from game.admins where id = auth.uid()) $$;
revoke all on function public.gk_is_beheerder() from public, anon, authenticated;
grant execute on function public.gk_is_beheerder() to authenticated;
