/** The pictures of the items, large and at the size of the slot: ?scene=items */
import { ITEM_IDS } from '../../src/items/kinds';
import { itemIcon } from '../../src/items/view/icons';

export default function items(): void {
  document.body.style.cssText =
    'margin:0;display:grid;grid-template-columns:repeat(10,128px);gap:8px;padding:12px;background:linear-gradient(90deg,#8b8f96,#2a1518 50%,#dfe8ee)';
  for (const size of [128, 56, 18])
    for (const id of ITEM_IDS) {
      const picture = new Image(size, size);
      picture.src = itemIcon(id).toDataURL();
      document.body.append(picture);
    }
}
