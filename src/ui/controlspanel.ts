import { changeSettings, type Keuze, keuze } from '../core/settings';
import { __t } from '../core/text';
import { keyRows } from '../race/display/buttons';
import { type Keus, tekenKeuze } from './choice';
import { maak } from './dom';

/** The menu panel about driving: on what one plays, and which key does what. */

type Field = 'besturing' | 'stijl' | 'remlijn';

interface Choice<K extends Field> {
  field: K;
  title: () => string;
  options: () => Keus<NonNullable<Keuze[K]>>[];
  when?: () => boolean;
}

const BESTURING: Choice<'besturing'> = {
  field: 'besturing',
  title: () => __t('Ik speel op'),
  options: () => [
    { waarde: 'desktop', tekst: 'Desktop', klein: __t('toetsenbord of controller') },
    { waarde: 'mobiel', tekst: __t('Mobiel'), klein: __t('touchscreen') },
  ],
};
const STIJL: Choice<'stijl'> = {
  field: 'stijl',
  title: () => __t('Stijl op mobiel'),
  options: () => [
    { waarde: 'makkelijk', tekst: __t('Gas vanzelf'), klein: __t('jij stuurt en remt') },
    { waarde: 'pro', tekst: __t('Zelf gas'), klein: __t('knoppen voor gas en rem') },
  ],
  when: () => keuze.besturing === 'mobiel',
};
const REMLIJN: Choice<'remlijn'> = {
  field: 'remlijn',
  title: () => __t('Remlijn op de weg'),
  options: () => [
    { waarde: 'aan', tekst: __t('Aan'), klein: __t('lijn toont waar je remt') },
    { waarde: 'uit', tekst: __t('Uit'), klein: __t('zonder hulplijn') },
  ],
};

const heading = (tekst: string): HTMLElement => maak('h3', { klasse: 'pk-label', tekst });

function place({ field, title }: Choice<Field>): HTMLElement {
  const attr = { role: 'radiogroup', 'aria-label': title() };
  return maak(
    'section',
    { id: `pk-${field}-blok` },
    heading(title()),
    maak('div', { id: `pk-${field}`, klasse: 'seg breed', attr }),
  );
}

function draw<K extends Field>(panel: HTMLElement, { field, options, when }: Choice<K>): void {
  panel.querySelector(`#pk-${field}-blok`)?.toggleAttribute('hidden', when?.() === false);
  const list = options();
  tekenKeuze(
    panel.querySelector(`#pk-${field}`),
    list,
    // What was never chosen counts as the first.
    keuze[field] ?? list[0].waarde,
    (value) => changeSettings({ [field]: value }),
  );
}

/** Draws what is chosen now. */
export function drawControls(panel: HTMLElement): void {
  draw(panel, BESTURING);
  draw(panel, STIJL);
  draw(panel, REMLIJN);
}

/** A line of help whose first words stand out. */
const help = (first: string, rest: string): HTMLElement =>
  maak('p', { klasse: 'm-klein' }, maak('b', { tekst: first }), ` ${rest}`);

export function fillControls(panel: HTMLElement): void {
  panel.append(
    place(BESTURING),
    place(STIJL),
    place(REMLIJN),
    heading(__t('Toetsenbord')),
    maak(
      'dl',
      { klasse: 'toetsen' },
      ...keyRows().flatMap((row) => [
        maak('dt', {}, ...row.caps.flat().map((cap) => maak('kbd', { tekst: cap }))),
        maak('dd', { tekst: row.help() }),
      ]),
    ),
    heading(__t('Controller')),
    maak('p', {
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
