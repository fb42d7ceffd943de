-- A home line with IPv6 has 256 networks or more: it counts as one place, by its first 56 bits.
create or replace function game.place_of(address text) returns text
  language sql immutable set search_path = ''
  as $$
    select case when address ~ '^[0-9A-Fa-f]*:'
      then host(network(set_masklen(address::inet, 56))) else address end
  $$;
