/** When lamps burn and windows are lit. */

import type { Theme } from '../../track/model/types';

type SkyLight = Pick<Theme, 'naam' | 'sterren'>;

/** Whether windows are lit and streets need their lamps. Rain hides the stars, not the dark. */
export const isNight = ({ naam, sterren }: SkyLight): boolean => naam === 'nacht' || sterren >= 0.5;

/** The same from dusk on: whatever has a lamp has lit it. */
export const isDusk = (theme: SkyLight): boolean =>
  isNight(theme) || theme.naam === 'avond' || theme.sterren >= 0.2;
