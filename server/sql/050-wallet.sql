-- The accounts' tokens, gems and purchases. Calls change them through the procedures below alone;
-- each locks the wallet first, so that calls sent together can't pass a limit together.
create table if not exists game.wallets (
  user_id uuid primary key references auth.users on delete cascade,
  tokens integer not null check (tokens >= 0),
  gems integer not null check (gems >= 0),
  bezit text[] not null default '{}',
  -- counts the changes
  bijgewerkt bigint not null default 1,
  -- what races paid on this day
  day date not null default current_date,
  day_tokens integer not null default 0,
  day_gems integer not null default 0
);

create table if not exists game.races (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  circuit text not null,
  niveau text not null,
  started_at timestamptz not null default now(),
  -- what it paid; asked again, it says the same
  tokens integer,
  gems integer
);
create index if not exists races_of on game.races (user_id, started_at);

-- Filled by prices.sql, which is made from the game's own tables.
create table if not exists game.prices (
  sleutel text not null,
  -- "none": a reward that nobody can buy
  munt text not null check (munt in ('tokens', 'gems', 'none')),
  prijs integer not null check (prijs >= 0),
  -- the stars that a car asks for: only the device knows how many are missing
  sterren integer not null default 0,
  -- what must be owned before
  na text,
  primary key (sleutel, munt)
);

-- What a missing star costs; the remote configuration tells the game the same.
create table if not exists game.rates (
  one boolean primary key default true check (one),
  gem_per_ster integer not null,
  tokens_per_ster integer not null
);
insert into game.rates values (true, 3, 150) on conflict do nothing;

create or replace function game.wallet_answer(w game.wallets) returns jsonb
  language sql immutable set search_path = ''
  as $$ select jsonb_build_object(
    'tokens', w.tokens, 'gems', w.gems, 'bezit', w.bezit, 'bijgewerkt', w.bijgewerkt) $$;

-- Adds to a wallet; null when the account has none yet.
create or replace function game.give(account uuid, p_tokens integer, p_gems integer, keys text[])
  returns game.wallets language sql set search_path = ''
  as $$
    update game.wallets set
      tokens = least(tokens::bigint + p_tokens, 2000000000)::integer,
      gems = least(gems::bigint + p_gems, 2000000000)::integer,
      bezit = bezit || array(select k from unnest(keys) k where k <> all (bezit)),
      bijgewerkt = bijgewerkt + 1
    where user_id = account returning *
  $$;

create or replace function public.gk_pm() returns jsonb
  language sql stable security definer set search_path = ''
  as $$ select game.wallet_answer(w) from game.wallets w where user_id = auth.uid() $$;

-- Takes over what the device had, once. An administrator may start over.
create or replace function public.gk_pm_overzetten(
  p_tokens integer, p_gems integer, p_bezit text[]) returns jsonb
  language plpgsql security definer set search_path = '' as $$
declare
  known text[] := array(
    select distinct sleutel from game.prices where sleutel = any (p_bezit) order by sleutel);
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

create or replace function public.gk_race_start(p_circuit text, p_niveau text) returns uuid
  language sql security definer set search_path = ''
  as $$
    delete from game.races where user_id = auth.uid() and started_at < now() - interval '2 days';
    insert into game.races (user_id, circuit, niveau)
      values (auth.uid(), left(p_circuit, 40), left(p_niveau, 20)) returning id
  $$;

create or replace function public.gk_race_klaar(
  p_race text, p_tokens integer, p_gems integer, p_info jsonb default null) returns jsonb
  language plpgsql security definer set search_path = '' as $$
declare
  w game.wallets;
  race game.races;
begin
  select * into w from game.wallets where user_id = auth.uid() for update;
  select * into race from game.races where id::text = p_race and user_id = auth.uid();
  if w.user_id is null then
    return jsonb_build_object('ok', false);
  end if;
  if race.tokens is null then
    if race.id is null or race.started_at not between
        now() - interval '3 hours' and now() - interval '30 seconds' then
      return jsonb_build_object('ok', false, 'pm', game.wallet_answer(w));
    end if;
    if w.day <> current_date then
      w.day_tokens := 0;
      w.day_gems := 0;
    end if;
    race.tokens := least(greatest(p_tokens, 0), 16000, 100000 - w.day_tokens);
    race.gems := least(greatest(p_gems, 0), 40, 1000 - w.day_gems);
    update game.races set tokens = race.tokens, gems = race.gems where id = race.id;
    update game.wallets set day = current_date,
      day_tokens = w.day_tokens + race.tokens, day_gems = w.day_gems + race.gems
      where user_id = w.user_id;
    w := game.give(w.user_id, race.tokens, race.gems, '{}');
  end if;
  return jsonb_build_object(
    'ok', true, 'tokens', race.tokens, 'gems', race.gems, 'pm', game.wallet_answer(w));
end
$$;

create or replace function public.gk_koop(
  p_sleutel text, p_prijs integer, p_munt text, p_ook text[] default '{}') returns jsonb
  language plpgsql security definer set search_path = '' as $$
declare
  w game.wallets;
  item game.prices;
  star game.prices;
  open text := 'vrij:' || split_part(p_sleutel, ':', 2);
  rate integer;
  cost integer;
begin
  select * into w from game.wallets where user_id = auth.uid() for update;
  if w.user_id is null then
    return jsonb_build_object('ok', false);
  end if;
  if p_sleutel = any (w.bezit) then
    return jsonb_build_object('ok', true, 'pm', game.wallet_answer(w));
  end if;
  select * into item from game.prices
    where sleutel = p_sleutel and munt = p_munt and munt <> 'none'
      and (na is null or na = any (w.bezit));
  if item.sleutel is null
      or cardinality(p_ook) > 0 and (p_ook <> array[open] or p_sleutel not like 'auto:%') then
    return jsonb_build_object('ok', false, 'reden', 'onbekend', 'pm', game.wallet_answer(w));
  end if;
  cost := item.prijs;
  if p_sleutel = open or cardinality(p_ook) > 0 then
    -- From one missing star to all of them, as the device says.
    select * into star from game.prices where sleutel = open and munt = p_munt;
    select case p_munt when 'gems' then gem_per_ster else tokens_per_ster end into rate
      from game.rates;
    cost := greatest(item.prijs + rate, least(p_prijs, item.prijs + rate * coalesce(star.sterren, 1)));
  end if;
  if (case p_munt when 'gems' then w.gems else w.tokens end < cost) then
    return jsonb_build_object('ok', false, 'reden', 'saldo', 'pm', game.wallet_answer(w));
  end if;
  w := game.give(
    w.user_id,
    case p_munt when 'tokens' then -cost else 0 end,
    case p_munt when 'gems' then -cost else 0 end,
    p_sleutel || coalesce(p_ook, '{}'));
  return jsonb_build_object('ok', true, 'pm', game.wallet_answer(w));
end
$$;

create or replace function public.gk_beheer_geef(p_tokens integer, p_gems integer) returns jsonb
  language plpgsql security definer set search_path = '' as $$
begin
  if not public.gk_is_beheerder() then
    raise sqlstate 'PT403' using message = 'for administrators only';
  end if;
  return jsonb_build_object('pm', game.wallet_answer(
    game.give(auth.uid(), greatest(p_tokens, 0), greatest(p_gems, 0), '{}')));
end
$$;

revoke all on function
  game.wallet_answer(game.wallets), game.give(uuid, integer, integer, text[]) from public;
revoke all on function
  public.gk_pm(), public.gk_pm_overzetten(integer, integer, text[]),
  public.gk_race_start(text, text), public.gk_race_klaar(text, integer, integer, jsonb),
  public.gk_koop(text, integer, text, text[]), public.gk_beheer_geef(integer, integer)
  from public, anon, authenticated;
grant execute on function
  public.gk_pm(), public.gk_pm_overzetten(integer, integer, text[]),
  public.gk_race_start(text, text), public.gk_race_klaar(text, integer, integer, jsonb),
  public.gk_koop(text, integer, text, text[]), public.gk_beheer_geef(integer, integer)
  to authenticated;
