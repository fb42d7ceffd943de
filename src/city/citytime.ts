/** The setting for the time of day in the cities. */
import type { SettingChoice } from '../core/base/settings';
import { __t, gkT } from '../core/base/text';
import { gk219Tijd, setTime } from '../track/model/themes';

/**
 * The texts are functions, so they are looked up when asked for and not when the module loads. The
 * chosen value is read through gk219Tijd and written through setTime; nothing is kept here.
 */
export const CITY_TIME: SettingChoice = {
  name: 'steden',
  title: () => __t('Steden'),
  options: () => [
    { value: 'dag', tekst: gkT('Dag', 'Day', 'Tag', 'Día') },
    { value: 'avond', tekst: gkT('Avond', 'Evening', 'Abend', 'Tarde') },
  ],
  value: gk219Tijd,
  // Anything other than 'avond' counts as 'dag', so setTime gets just one of the two values
  // offered above.
  choose: (value) => setTime(value === 'avond' ? 'avond' : 'dag'),
  explain: () =>
    gkT(
      'Avond: Amsterdam, Dubai en Rio bij zonsondergang, Los Angeles bij nacht. New York en Tokio zijn altijd nacht.',
      'Evening: Amsterdam, Dubai and Rio at sunset, Los Angeles at night. New York and Tokyo are always at night.',
      'Abend: Amsterdam, Dubai und Rio bei Sonnenuntergang, Los Angeles bei Nacht. In New York und Tokio ist es immer Nacht.',
      'Tarde: Ámsterdam, Dubái y Río al atardecer, Los Ángeles de noche. En Nueva York y Tokio siempre es de noche.',
    ),
};
