-- Friends who race each other's challenges, and what that earns. Only the procedures here change it.
create table if not exists game.rides (
  uitdager uuid not null references auth.users on delete cascade,
  rijder uuid not null references auth.users on delete cascade,
  at timestamptz not null default now(),
  primary key (uitdager, rijder)
);
create index if not exists rides_by on game.rides (rijder);

create table if not exists game.rewards (
  id bigint generated always as identity primary key,
  account uuid not null references auth.users on delete cascade,
  tokens integer not null default 0,
  gems integer not null default 0,
  items text[] not null default '{}',
  soort text not null,
  info jsonb not null default '{}',
  opgehaald boolean not null default false
);
create index if not exists rewards_of on game.rewards (account, id);
-- A welcome comes once.
create unique index if not exists one_welcome on game.rewards (account) where soort = 'welkom_vriend';

-- What waits for the caller.
create or replace view public.gk_beloningen as
  select id, opgehaald from game.rewards where account = auth.uid();

-- The caller raced somebody's challenge. Answers whether it counted: each pair does so once, and a
-- challenger earns from ten friends a day.
create or replace function public.gk_vriend_rit(p_uitdager uuid, p_circuit text, p_naam text)
  returns boolean language plpgsql security definer set search_path = '' as $$
declare
  me uuid := auth.uid();
  friends integer;
  friend text := left(regexp_replace(p_naam, '[<>[:cntrl:]]', '', 'g'), 18);
begin
  -- One ride after the other, so that none is counted twice.
  perform pg_advisory_xact_lock(hashtextextended('rides of ' || p_uitdager, 0));
  if p_uitdager = me
      or not exists (select from auth.users where id = p_uitdager)
      or not exists (select from game.circuits where id = p_circuit)
      or exists (select from game.rides where uitdager = p_uitdager and rijder = me)
      or (select count(*) from game.rides
        where uitdager = p_uitdager and at > now() - interval '1 day') >= 10 then
    return false;
  end if;
  insert into game.rides (uitdager, rijder) values (p_uitdager, me);
  friends := (select count(*) from game.rides where uitdager = p_uitdager);
  friend := coalesce((select weergavenaam from public.profiles where id = me), friend);
  insert into game.rewards (account, tokens, gems, items, soort, info) values (
    p_uitdager, 500, 3,
    case friends
      when 1 then array['vlam:uitdager']
      when 5 then array['velgKleur:vuur']
      when 10 then array['kenteken:k868', 'gloed:hel']
      else '{}'
    end,
    'vriend_rit', jsonb_build_object('vriend', friend, 'aantal', friends));
  insert into game.rewards (account, tokens, soort) values (me, 250, 'welkom_vriend')
    on conflict do nothing;
  return true;
end
$$;

-- Hands a reward over. A device whose answer got lost asks again and is told the same; a wallet that
-- is kept here grows only once.
create or replace function public.gk_beloning_ophalen(p_id bigint) returns jsonb
  language plpgsql security definer set search_path = '' as $$
declare
  r game.rewards;
  wallet jsonb;
begin
  select * into r from game.rewards where id = p_id and account = auth.uid() for update;
  if r.id is null then
    return null;
  end if;
  if to_regclass('game.wallets') is not null then
    if r.opgehaald then
      select game.wallet_answer(w) into wallet from game.wallets w where user_id = r.account;
    else
      select game.wallet_answer(w) into wallet
        from game.give(r.account, r.tokens, r.gems, r.items) w where w.user_id is not null;
    end if;
  end if;
  update game.rewards set opgehaald = true where id = p_id;
  return jsonb_strip_nulls(jsonb_build_object('tokens', r.tokens, 'gems', r.gems,
    'items', r.items, 'soort', r.soort, 'info', r.info, 'pm', wallet));
end
$$;

-- How many friends raced the caller's challenges.
create or replace function public.gk_vrienden_aantal() returns integer
  language sql stable security definer set search_path = ''
  as $$ select count(*)::integer from game.rides where uitdager = auth.uid() $$;

revoke all on public.gk_beloningen from public, anon, authenticated;
grant select on public.gk_beloningen to authenticated;
revoke all on function public.gk_vriend_rit(uuid, text, text), public.gk_beloning_ophalen(bigint),
  public.gk_vrienden_aantal() from public, anon, authenticated;
grant execute on function public.gk_vriend_rit(uuid, text, text), public.gk_beloning_ophalen(bigint),
  public.gk_vrienden_aantal() to authenticated;
