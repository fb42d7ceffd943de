-- Mails that invite a friend, and how few there can be. Whom they went to is kept as a digest.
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
    if not game.may('invite from', coalesce(p_account::text, p_plek), 5, '1 day') then
      raise sqlstate 'PT429' using message = 'limiet';
    elsif not game.may('invite to', p_naar, 1, '30 days') then
      raise sqlstate 'PT429' using message = 'al';
    elsif not game.may('invite', '', 500, '1 day') then
      raise sqlstate 'PT429' using message = 'druk';
    end if;
  exception when sqlstate 'PT429' then
    return jsonb_build_object('reden', sqlerrm);
  end;
  return jsonb_build_object('baan', circuit.names);
end
$$;

-- The mail couldn't be sent: its recipient may be invited again.
create or replace function public.gk_uitnodiging_terug(p_naar text) returns void
  language sql security definer set search_path = '' as $$
    delete from game.uses using game.secret
      where what = 'invite to' and who = sha256(convert_to(value || p_naar, 'UTF8'))
  $$;

revoke all on function public.gk_uitnodiging(uuid, text, text, text, integer),
  public.gk_uitnodiging_terug(text) from public, anon, authenticated;
-- On the hosted service the function that sends the mails calls as this role.
do $service$
begin
  if to_regrole('service_role') is not null then
    grant execute on function public.gk_uitnodiging(uuid, text, text, text, integer),
      public.gk_uitnodiging_terug(text) to service_role;
  end if;
end
$service$;
