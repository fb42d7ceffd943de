import { addressValue } from '../base/address';
import { store } from '../base/storage';

/** Whether the made models and pictures take the place of what code draws. Asked at every build. */
export function gfx2Aan(): boolean {
  const told = addressValue('gfx2');
  return told === '1' || (told !== '0' && store.read('zb-gfx2') !== '0');
}
