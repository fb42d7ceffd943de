import { isRecord, leesJson, winkel } from './storage';

/** Whole features that can be switched off on a device. */
export const SPELDELEN_STD = {
  officieel: false,
  items: true,
  itemsAI: true,
  boxen: true,
  munten: true,
  boostpads: true,
  flitsers: true,
  driftzones: true,
  missies: true,
  geesten: true,
  regen: true,
  stunt: true,
  werelden: true,
};

export type Speldeel = keyof typeof SPELDELEN_STD;
export type Speldelen = Record<Speldeel, boolean>;

const SLEUTEL = 'gt-speldelen';

/** Set while the game runs inside the car website, whose server makes official races possible. */
export const editie = { website: false };

function bewaard(): Partial<Speldelen> {
  const v = leesJson(SLEUTEL);
  const uit: Partial<Speldelen> = {};
  if (!isRecord(v)) return uit;
  for (const deel in SPELDELEN_STD)
    if (typeof v[deel] === 'boolean') uit[deel as Speldeel] = v[deel];
  return uit;
}

/** Every part, as stored or else as it comes. */
export function speldelen(): Speldelen {
  const delen = { ...SPELDELEN_STD, officieel: editie.website, ...bewaard() };
  if (!editie.website) delen.officieel = false;
  return delen;
}

export const speldeel = (naam: Speldeel): boolean => speldelen()[naam];

export function zetSpeldeel(naam: Speldeel, aan: boolean): void {
  winkel.schrijf(SLEUTEL, JSON.stringify({ ...bewaard(), [naam]: aan }));
}
