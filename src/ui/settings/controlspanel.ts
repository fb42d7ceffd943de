/** The menu panel about driving: on what one plays, and which key does what. */
import { changeSettings, keuze, type Settings } from '../../core/base/settings';
import { __t } from '../../core/base/text';
import { allKeyRows } from '../../race/display/buttons';
import { type ChoiceOption, drawChoice } from '../base/choice';
import { make } from '../base/dom';

/**
 * These names are both keys of the settings record and parts of the element ids.
 */
type Field = 'besturing' | 'stijl' | 'remlijn';

interface Choice<K extends Field> {
  field: K;
  title: () => string;
  /**
   * Never offers null or undefined, even where the setting itself may be unset.
   */
  options: () => ChoiceOption<NonNullable<Settings[K]>>[];
  /**
   * Left out means that the choice always shows.
   */
  when?: () => boolean;
}

const CONTROLS: Choice<'besturing'> = {
  field: 'besturing',
  title: () => __t('Ik speel op'),
  options: () => [
    { value: 'desktop', tekst: 'Desktop', klein: __t('toetsenbord of controller') },
    { value: 'mobiel', tekst: __t('Mobiel'), klein: __t('touchscreen') },
  ],
};
const STYLE: Choice<'stijl'> = {
  field: 'stijl',
  title: () => __t('Stijl op mobiel'),
  options: () => [
    { value: 'makkelijk', tekst: __t('Gas vanzelf'), klein: __t('jij stuurt en remt') },
    { value: 'pro', tekst: __t('Zelf gas'), klein: __t('knoppen voor gas en rem') },
  ],
  // Asked at every drawing, so switching to desktop hides the style once the panel is drawn again.
  when: () => keuze.besturing === 'mobiel',
};
const BRAKE_LINE: Choice<'remlijn'> = {
  field: 'remlijn',
  title: () => __t('Remlijn op de weg'),
  options: () => [
    { value: 'aan', tekst: __t('Aan'), klein: __t('lijn toont waar je remt') },
    { value: 'uit', tekst: __t('Uit'), klein: __t('zonder hulplijn') },
  ],
};

const heading = (tekst: string): HTMLElement => make('h3', { klasse: 'pk-label', tekst });

/**
 * Makes the empty frame that `draw` later finds by id: for stijl the section `pk-stijl-blok` with
 * the group `pk-stijl` inside. The title is written here and not renewed by `draw`.
 */
function place({ field, title }: Choice<Field>): HTMLElement {
  const attr = { role: 'radiogroup', 'aria-label': title() };
  return make(
    'section',
    { id: `pk-${field}-blok` },
    heading(title()),
    make('div', { id: `pk-${field}`, klasse: 'seg breed', attr }),
  );
}

function draw<K extends Field>(panel: HTMLElement, { field, options, when }: Choice<K>): void {
  // Compared with false on purpose: without `when` the result is undefined, and the block stays
  // visible.
  panel.querySelector(`#pk-${field}-blok`)?.toggleAttribute('hidden', when?.() === false);
  // Must hold at least one option, since the first is the fallback: an unset remlijn shows as
  // 'aan'.
  const list = options();
  drawChoice(
    panel.querySelector(`#pk-${field}`),
    list,
    // What was never chosen counts as the first.
    keuze[field] ?? list[0].value,
    (value) => changeSettings({ [field]: value }),
  );
}

/** Draws what is chosen now. */
export function drawControls(panel: HTMLElement): void {
  // Needs `fillControls` to have run on the same panel, as the elements are looked up inside it.
  draw(panel, CONTROLS);
  draw(panel, STYLE);
  draw(panel, BRAKE_LINE);
}

/** A line of help whose first words stand out. */
const help = (first: string, rest: string): HTMLElement =>
  make('p', { klasse: 'm-klein' }, make('b', { tekst: first }), ` ${rest}`);

/**
 * Appends without emptying, so it belongs on an empty panel; a second run would repeat the ids. It
 * leaves the three groups without options until `drawControls` fills them. Each key row becomes a
 * `dt` with one `kbd` per cap, the nested caps flattened first, followed by a `dd` with its help.
 */
export function fillControls(panel: HTMLElement): void {
  panel.append(
    place(CONTROLS),
    place(STYLE),
    place(BRAKE_LINE),
    heading(__t('Toetsenbord')),
    make(
      'dl',
      { klasse: 'toetsen' },
      ...allKeyRows().flatMap((row) => [
        make('dt', {}, ...row.caps.flat().map((cap) => make('kbd', { tekst: cap }))),
        make('dd', { tekst: row.help() }),
      ]),
    ),
    heading(__t('Controller')),
    make('p', {
      klasse: 'm-klein',
      tekst: __t('Linkerstick sturen · RT gas · LT rem · A boost · Start pauze'),
    }),
    heading(__t('Mobiel')),
    help(
      __t('Gas vanzelf:'),
      __t(
        'de auto geeft zelf gas, sleep links met je duim om te sturen en houd REM vast voor de bocht.',
      ),
    ),
    help(__t('Zelf gas:'), __t('sturen links, gas en rem rechts, boost erboven.')),
  );
}
