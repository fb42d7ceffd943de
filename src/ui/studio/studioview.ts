/**
 * How the car in the show room is looked at. The garage writes it, the preview behind the menu
 * follows it from frame to frame.
 */
import { keuze } from '../../core/base/settings';

export type StudioFocus = 'overzicht' | 'voor' | 'achter' | 'zij' | 'boven' | 'wiel';

export const garageStudio = {
  focus: 'overzicht' as StudioFocus,
  /** the view of the part that is being changed, also while the whole car shows */
  focusDetail: 'overzicht' as StudioFocus,
  uitgezoomd: false,
  /** how far the player turned the car in a close-up (rad) */
  focusDraai: 0,
  /** the lights go down for the glow below the car */
  nacht: false,
  /** the boost burns */
  vlam: false,
  /** 1 right after a change, then falling: the lights flash and the car swells a little */
  puls: 0,
};

const GARAGE_FOCUS: Readonly<Record<string, StudioFocus>> = {
  finish: 'voor',
  livery: 'voor',
  liveryKleur: 'voor',
  ramen: 'voor',
  voorbumper: 'voor',
  kitKleur: 'voor',
  vlam: 'achter',
  kenteken: 'achter',
  spoiler: 'achter',
  uitlaat: 'achter',
  gloed: 'zij',
  sideskirts: 'zij',
  vering: 'zij',
  stance: 'zij',
  velg: 'wiel',
  velgKleur: 'wiel',
  velgAfwerking: 'wiel',
  velgMaat: 'wiel',
  band: 'wiel',
  remklauw: 'wiel',
  remschijf: 'wiel',
};
/** Stickers are looked at from where they stick. */
const STICKER_FOCUS: Readonly<Record<string, StudioFocus>> = {
  deuren: 'zij',
  flanken: 'zij',
  achterklep: 'achter',
  dak: 'boven',
};

/** From where a category is looked at. */
export const focusOf = (cat: string): StudioFocus =>
  cat.startsWith('sticker')
    ? (STICKER_FOCUS[keuze.cos?.stickerPlek ?? ''] ?? 'voor')
    : (GARAGE_FOCUS[cat] ?? 'overzicht');

/** Looks at the part of an open category; without one, at the whole car. */
export function garageFocus(view: StudioFocus, open: string | null): void {
  const s = garageStudio;
  s.focusDetail = view;
  if (!open) s.uitgezoomd = false;
  s.focus = s.uitgezoomd ? 'overzicht' : view;
  s.focusDraai = 0;
  s.nacht = open === 'gloed';
  s.vlam = open === 'vlam';
}
