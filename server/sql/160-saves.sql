-- Progress is kept as it was written. As "jsonb" a number such as 1e131071 became as long as it says, and
-- a short call of some thousands took gigabytes of memory.
alter table public.cloud_saves drop constraint if exists cloud_saves_data_check;
alter table public.cloud_saves alter column data type json using data::json;
alter table public.cloud_saves add constraint cloud_saves_data_check check (json_typeof(data) = 'object');
