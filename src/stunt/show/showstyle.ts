/** How the show around a stunt track looks, by its land, and who advertises there. */

export interface ShowStyle {
  /** strips of light under the edges of the road */
  neon: boolean;
  /** of cabinets, stands and the frames of boards */
  frame: string;
  /** of the letters on boards */
  letters: string;
}

export const GK222_S3THEMA: Readonly<Record<string, ShowStyle>> = {
  dag: { neon: false, frame: '#1a1f29', letters: '#ffffff' },
  avond: { neon: true, frame: '#1d1626', letters: '#ffe6b0' },
  nacht: { neon: true, frame: '#0f1118', letters: '#ffffff' },
  ijs: { neon: true, frame: '#d8e7f2', letters: '#e0f2fe' },
  zand: { neon: false, frame: '#3a2c1c', letters: '#fff7d6' },
  hel: { neon: true, frame: '#2a0b0b', letters: '#ffb020' },
};

export const GK222_MERKEN: readonly string[] = [
  'GRIMMOX KORVEL 868',
  'P3lmora',
  'DIVEZ TRUCKS',
  'HELLFIRE ENERGY',
  'NITRO X',
  'TURBO OIL',
  'SPEED KING',
  'DUIVELSGAS',
  'STUNT TV',
  'MEGA RAMP',
];
