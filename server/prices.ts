/** The server's price list, from the game's own tables: `prices.sql` holds the result. */
import { GK_EDEL_PRIJS } from '../src/career/gems';
import { autoSter } from '../src/career/stars';
import { CAR_TYPES } from '../src/data/cartypes';
import { COSMETICA, GK_EXCL } from '../src/data/cosmetics';
import { VOERTUIGEN } from '../src/data/specialcars';
import { TN_DELEN } from '../src/data/tuning';

/** The car for which alone the stages marked "hel" are sold. */
const DEVIL_CAR = 'devavi';

type Price = [key: string, currency: string, price: number, stars?: number, after?: string];

function prices(): Price[] {
  const cars = Object.keys(CAR_TYPES);
  const looks = Object.entries(COSMETICA).flatMap(([cat, { items }]) =>
    items
      .filter(({ prijs, excl }) => prijs > 0 && !excl)
      .map(({ id, prijs }): Price => [`${cat}:${id}`, 'tokens', prijs]),
  );
  const tuning = cars.flatMap((car) =>
    TN_DELEN.flatMap(({ id, stappen }) =>
      stappen.map(({ p, hel }, i): Price => {
        const stage = `tune:${car}:${id}-`;
        // Administrators give it to every car.
        if (hel && car !== DEVIL_CAR) return [stage + (i + 1), 'none', 0];
        return [stage + (i + 1), 'tokens', p, 0, i ? stage + i : undefined];
      }),
    ),
  );
  const engines = cars.flatMap((car) =>
    GK_EDEL_PRIJS.map(
      (price, i): Price => [
        `edel:${car}-${i + 1}`,
        'gems',
        price,
        0,
        i ? `edel:${car}-${i}` : undefined,
      ],
    ),
  );
  const opened = cars
    .filter((car) => autoSter(car) > 0)
    .flatMap((car): Price[] =>
      ['gems', 'tokens'].map((currency) => [`vrij:${car}`, currency, 0, autoSter(car)]),
    );
  return [
    ...looks,
    ...Object.keys(GK_EXCL).map((key): Price => [key, 'none', 0]),
    ...Object.entries(VOERTUIGEN).map(
      ([car, { prijs }]): Price => [`auto:${car}`, 'tokens', prijs],
    ),
    ...opened,
    ...engines,
    ...tuning,
  ];
}

export function priceList(): string {
  const text = (value?: string): string => (value ? `'${value.replaceAll("'", "''")}'` : 'null');
  const rows = prices().map(
    ([key, currency, price, stars = 0, after]) =>
      `  (${text(key)}, ${text(currency)}, ${price}, ${stars}, ${text(after)})`,
  );
  return `-- Made from the game's own tables: node assets/prices.mjs
delete from game.prices;
insert into game.prices (sleutel, munt, prijs, sterren, na) values
${rows.join(',\n')};
`;
}
