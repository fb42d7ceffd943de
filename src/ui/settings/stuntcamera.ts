/** The setting of the camera on stunt tracks. */
import { type SettingChoice, storeSetting } from '../../core/base/settings';
import { store } from '../../core/base/storage';
import { __t } from '../../core/base/text';

/** The camera on stunt tracks. */
export const STUNT_CAMERA: SettingChoice = {
  name: 'stuntcam',
  title: () => __t('Stuntcamera'),
  options: () => [
    { value: 'mee', tekst: __t('Draait mee'), data: { cam: 'mee' } },
    { value: 'recht', tekst: __t('Blijft recht'), data: { cam: 'recht' } },
  ],
  value: () => store.read('gt-stuntcam') ?? 'mee',
  choose: (value) => storeSetting('gt-stuntcam', value),
  explain: () =>
    __t('Bij kurkentrekkers en wallrides. Word je er duizelig van, kies dan Blijft recht.'),
};
