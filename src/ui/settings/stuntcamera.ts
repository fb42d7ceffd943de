/** The setting of the camera on stunt tracks. */
import { type SettingChoice, storeSetting } from '../../core/base/settings';
import { store } from '../../core/base/storage';
import { __t } from '../../core/base/text';
import { STUNT_CAMERA_KEY } from '../../stunt/view/camera';

/** The camera on stunt tracks. */
export const STUNT_CAMERA: SettingChoice = {
  name: 'stuntcam',
  title: () => __t('Stuntcamera'),
  // Built anew on each call, so the labels are translated at the moment of drawing and not when
  // the module loads.
  options: () => [
    { value: 'mee', tekst: __t('Draait mee'), data: { cam: 'mee' } },
    { value: 'recht', tekst: __t('Blijft recht'), data: { cam: 'recht' } },
  ],
  // With nothing stored the choice counts as 'mee', which has to stay one of the option values
  // above for a button to match it.
  value: () => store.read(STUNT_CAMERA_KEY) ?? 'mee',
  choose: (value) => storeSetting(STUNT_CAMERA_KEY, value),
  explain: () =>
    __t('Bij kurkentrekkers en wallrides. Word je er duizelig van, kies dan Blijft recht.'),
};
