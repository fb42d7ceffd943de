/** Volume and music, in the settings and in the pause. */
import { changeSettings, keuze } from '../../core/base/settings';
import { __t } from '../../core/base/text';
import { currentTrack, RACE_NUMMERS, stepTrack } from '../../sound/musicchoice';
import { geluid } from '../../sound/sound';
import { make, makeButton } from '../base/dom';

type VolumeField = 'volMuziek' | 'volMotor' | 'volEffecten';

const VOLUME_ROWS: readonly [VolumeField, string][] = [
  ['volMuziek', 'Muziek'],
  ['volMotor', 'Motor'],
  ['volEffecten', 'Effecten'],
];
/** Steps that a row shows when nothing was ever chosen. */
const NEVER_SET = 7;

/**
 * Limits the step to 0 to 10, so callers may ask for one too many: from 10 the plus button asks
 * for 11 and 10 is stored. For music the on/off setting follows the volume, off at 0 and on above
 * it; the two other rows switch the sound on at any step, 0 included.
 */
function setVolume(field: VolumeField, n: number): void {
  const fresh = Math.max(0, Math.min(10, n));
  changeSettings({
    [field]: fresh,
    ...(field === 'volMuziek' ? { muziek: fresh > 0 } : { geluid: true }),
  });
  geluid.ui('tab');
}

/** Draws the volumes and the choice of race music; a change draws them anew. */
export function tekenGeluidKnoppen(holder: Element): void {
  // The focus goes to the same control of the new drawing.
  const nr = [...holder.querySelectorAll('[tabindex], button')].indexOf(
    document.activeElement ?? holder,
  );
  // Each drawing builds the same controls in the same order, so an index taken from the old one
  // finds its counterpart here. With the focus outside the holder the index is -1 and the focus is
  // left alone.
  holder.replaceChildren(...VOLUME_ROWS.map(([field, name]) => volumeRow(field, name)), musicRow());
  if (nr >= 0) holder.querySelectorAll<HTMLElement>('[tabindex], button')[nr]?.focus();
}

function volumeRow(field: VolumeField, name: string): HTMLElement {
  // A stored 0 is kept, since ?? fills in only for null or undefined. Without a stored volume,
  // music that is switched off shows 0, and otherwise the row shows 7.
  const v = keuze[field] ?? (field === 'volMuziek' && !keuze.muziek ? 0 : NEVER_SET);
  const place = (n: number): void => setVolume(field, n);
  const beam = make('div', {
    klasse: 'balk',
    attr: {
      role: 'slider',
      tabindex: '0',
      'aria-label': __t(name),
      'aria-valuemin': '0',
      'aria-valuemax': '10',
      'aria-valuenow': String(v),
    },
  });
  // A click on the highest lit step goes one down: at 4, step 4 gives 3 while step 6 gives 6. At
  // 1, the first step gives 0.
  for (let n = 1; n <= 10; n++)
    beam.append(
      make('i', { klasse: n <= v ? 'aan' : '', onClick: () => place(n === v ? n - 1 : n) }),
    );
  beam.addEventListener('keydown', (e) => {
    // Other keys give undefined and keep their normal action, so Tab still leaves the slider.
    const step = { ArrowLeft: -1, ArrowDown: -1, ArrowRight: 1, ArrowUp: 1 }[e.key];
    if (!step) return;
    e.preventDefault();
    place(v + step);
  });
  const stepButton = (draw: string, word: string, n: number): HTMLElement =>
    makeButton({
      tekst: draw,
      attr: { 'aria-label': `${__t(name)} ${__t(word)}` },
      onClick: () => place(n),
    });
  return make(
    'div',
    { klasse: 'volume' },
    make('span', { tekst: __t(name) }),
    stepButton('−', 'zachter', v - 1),
    beam,
    stepButton('+', 'harder', v + 1),
  );
}

function musicRow(): HTMLElement {
  const step = (draw: string, word: string, d: number): HTMLElement =>
    makeButton({
      tekst: draw,
      attr: { 'aria-label': __t(word) },
      onClick: () => {
        stepTrack(d);
        geluid.ui('tab');
      },
    });
  return make(
    'div',
    { klasse: 'volume' },
    make('span', { tekst: __t('Racemuziek') }),
    step('‹', 'Vorig nummer', -1),
    make('span', {
      klasse: 'keus',
      tekst: __t(RACE_NUMMERS[currentTrack()][1]),
      attr: { role: 'status' },
    }),
    step('›', 'Volgend nummer', 1),
  );
}
