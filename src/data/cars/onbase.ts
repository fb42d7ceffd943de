/** Cars that drive as another one does, with a model, a name and a make of their own. */
import type { Car, CarBars, OwnMake } from './car';

interface OwnThings extends Pick<Car, 'id' | 'stars' | 'power' | 'wheelRoom' | 'make'> {
  naam: string;
  prijs: number;
  bars: CarBars;
  ownMake: OwnMake;
  /** in the language of the page */
  label: () => string;
  kort: () => string;
}

/** What isn't told is that of the base car: axles, driving, sound, and its body where no model is shown. */
export function onBase(base: Car, own: OwnThings, others: Partial<Car> = {}): Car {
  const { id, stars, power, wheelRoom, make, ownMake, naam, prijs, bars, label, kort } = own;
  const texts = {
    naam,
    get label() {
      return label();
    },
    get kort() {
      return kort();
    },
  };
  const shop = Object.defineProperties(
    { naam, prijs, label: '', kort: '', cockpit: base.shop?.cockpit ?? 'gt' },
    Object.getOwnPropertyDescriptors(texts),
  );
  const [, ...words] = naam.split(' ');
  // Bodykits are made for the base car's body.
  const { bodykits: _, ...driving } = base;
  return {
    ...driving,
    id,
    base: base.id,
    drive: {
      ...base.drive,
      naam,
      get kort() {
        return kort();
      },
      bars,
    },
    shop,
    stars,
    power,
    wheelRoom,
    make,
    ownMake,
    lettering: words.join(' ') || naam,
    ...others,
  };
}
