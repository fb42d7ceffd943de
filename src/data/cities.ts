/** The cities of the game by the id of their circuit, in the order in which they open. */
export const CITY_IDS = [
  'stad-ny',
  'stad-tokio',
  'stad-amsterdam',
  'stad-la',
  'stad-dubai',
  'stad-rio',
] as const;

export type CityId = (typeof CITY_IDS)[number];

/** A table by circuit id that may leave out any but a city. */
export type WithCities<T> = Readonly<Record<string, T> & Record<CityId, T>>;
