-- What an account is called, and its answer to the question about age.
create table if not exists public.profiles (
  id uuid primary key references auth.users on delete cascade,
  weergavenaam text not null check (
    char_length(weergavenaam) between 1 and 16 and weergavenaam !~ '[<>[:cntrl:]]'
  ),
  leeftijd_ok boolean not null default false,
  ouder_ok boolean not null default false
);

alter table public.profiles enable row level security;
revoke all on public.profiles from public, anon, authenticated;
grant select, insert, update on public.profiles to authenticated;

drop policy if exists "one's own" on public.profiles;
create policy "one's own" on public.profiles to authenticated
  using (id = (select auth.uid())) with check (id = (select auth.uid()));

-- Deletes the caller's account; its rows in every table go with it.
create or replace function public.qj_verwijder_account() returns void
  language sql security definer set search_path = ''
  as $$ delete from auth.users where id = auth.uid() $$;
revoke all on function public.qj_verwijder_account() from public, anon, authenticated;
grant execute on function public.qj_verwijder_account() to authenticated;
