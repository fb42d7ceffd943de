/*
 * Draws the settings panel and the controls panel, and stores what the player picks in them. The
 * settings panel comes from one list of descriptions: each drawing keeps the visible ones, finds
 * or makes a section for each, fills it and puts it in its place. A pick is stored first and the
 * panel is drawn again after it, so what shows is always read back from the stored state. Texts
 * are functions called while drawing, which is why a change of language needs no more than another
 * drawing. The start function draws both panels once and ties them to the events that make them
 * out of date.
 */
import { kwaliteit } from '../core/quality';
import { bewaarKeuze, type Keuze, keuze } from '../core/settings';
import { winkel } from '../core/storage';
import { __t, gkT } from '../core/text';
import {
  GK219_VOLGORDE,
  gk219Kies,
  gk219Namen,
  gk219Stand,
  NA_RIJGEVOEL,
  rijgevoelTitel,
} from '../race/model/handling';
import { CIRCUITS } from '../track/circuits';
import { gk219Tijd, zetTijd } from '../track/themes';
import { type Keus, tekenKeuze } from './choice';
import { el, maak, zetTekst } from './dom';
import { tekenGeluidKnoppen } from './soundcontrols';

/** A choice of the settings panel. Its texts are asked for anew at every drawing. */
export interface Instelling {
  /**
   * Doubles as the `data-deel` mark of its section and the tail of its `pk-` id, so it must be
   * unique in the list.
   */
  naam: string;
  kop: () => string;
  keuzes: () => Keus<string>[];
  nu: () => string;
  /**
   * Stores or applies the value only; the drawing code redraws after it.
   */
  kies: (waarde: string) => void;
  /** a line below it */
  uitleg?: () => string;
  /** the feature it belongs to is there */
  als?: () => boolean;
}

/** Features that land one by one; each enters its name in layers/ui.ts and its choice appears. */
export const AANWEZIG = new Set<'geluid' | 'fps' | 'stuntcamera' | 'items' | 'kantelen'>();

/** Runs after a choice that the settings record doesn't hold; the feature applies it. */
export const NA_INSTELLING: ((naam: string, waarde: string) => void)[] = [];

/** A choice kept under a key of its own. */
function eigenSleutel(naam: string, sleutel: string, standaard: string) {
  // Gives the three members that an entry spreads in. The key is read at each drawing, and the
  // default stands in only while nothing is stored: a stored '0' is kept as it is.
  return {
    naam,
    nu: () => winkel.lees(sleutel) ?? standaard,
    kies: (waarde: string) => {
      winkel.schrijf(sleutel, waarde);
      // Told after the write, so a listener that reads the key itself finds the new choice there.
      for (const meld of NA_INSTELLING) meld(naam, waarde);
    },
  };
}

const NIVEAU_NAMEN = { laag: 'Laag', middel: 'Middel', hoog: 'Hoog', ultra: 'Ultra' } as const;

/** In the order of the panel, between the handling at the top and the language at the end. */
export const INSTELLINGEN: Instelling[] = [
  {
    naam: 'rijgevoel',
    kop: rijgevoelTitel,
    // Each entry of `gk219Namen()` holds the name at 0 and the explanation at 1; the explanation
    // below uses the latter.
    keuzes: () => GK219_VOLGORDE.map((id) => ({ waarde: id, tekst: gk219Namen()[id][0] })),
    nu: gk219Stand,
    kies: (waarde) => {
      // Looking the string up in the known order turns it into a typed id; a value that isn't in
      // there changes nothing.
      const id = GK219_VOLGORDE.find((s) => s === waarde);
      if (id) gk219Kies(id);
    },
    uitleg: () => gk219Namen()[gk219Stand()][1],
  },
  {
    naam: 'steden',
    // Shows only when at least one circuit is a city, since the choice would otherwise have
    // nothing to act on.
    als: () => CIRCUITS.some((c) => c.soort === 'stad'),
    kop: () => __t('Steden'),
    keuzes: () => [
      { waarde: 'dag', tekst: gkT('Dag', 'Day', 'Tag', 'Día') },
      { waarde: 'avond', tekst: gkT('Avond', 'Evening', 'Abend', 'Tarde') },
    ],
    nu: gk219Tijd,
    // Anything other than 'avond' counts as 'dag'.
    kies: (waarde) => zetTijd(waarde === 'avond' ? 'avond' : 'dag'),
    uitleg: () =>
      gkT(
        'Avond: Amsterdam, Dubai en Rio bij zonsondergang, Los Angeles bij nacht. New York en Tokio zijn altijd nacht.',
        'Evening: Amsterdam, Dubai and Rio at sunset, Los Angeles at night. New York and Tokyo are always at night.',
        'Abend: Amsterdam, Dubai und Rio bei Sonnenuntergang, Los Angeles bei Nacht. In New York und Tokio ist es immer Nacht.',
        'Tarde: Ámsterdam, Dubái y Río al atardecer, Los Ángeles de noche. En Nueva York y Tokio siempre es de noche.',
      ),
  },
  {
    naam: 'kwaliteit',
    kop: () => __t('Graphics'),
    // Auto carries the level now in force as its small text: when `kwaliteit()` gives 'middel', it
    // reads Auto with Middel below, translated.
    keuzes: () => [
      { waarde: 'auto', tekst: 'Auto', klein: __t(NIVEAU_NAMEN[kwaliteit()]) },
      ...(['laag', 'middel', 'hoog', 'ultra'] as const).map((q) => ({
        waarde: q,
        tekst: __t(NIVEAU_NAMEN[q]),
      })),
    ],
    // The player's own pick, which may be 'auto', and not the level that follows from it.
    nu: () => keuze.kwaliteit,
    kies: (waarde) => {
      // The cast isn't checked at run time; it holds because the values offered above are exactly
      // the ones meant here.
      keuze.kwaliteit = waarde as Keuze['kwaliteit'];
      bewaarKeuze();
    },
    uitleg: () =>
      gkT(
        'Auto kiest zelf: Hoog op een snelle computer, Middel op een laptop met ingebouwde videochip en Laag op een telefoon. Schokt het spel, kies dan een stand lager.',
        'Auto picks for you: High on a fast computer, Medium on a laptop with built-in graphics and Low on a phone. If the game stutters, pick a lower setting.',
        'Auto wählt selbst: Hoch auf schnellen Computern, Mittel auf Laptops mit integrierter Grafik, Niedrig am Handy. Ruckelt es, eine Stufe tiefer wählen.',
        'Auto elige: Alto en un ordenador rápido, Medio en un portátil con gráficos integrados y Bajo en el móvil. Si va a tirones, elige un nivel más bajo.',
      ),
  },
  {
    ...eigenSleutel('fps', 'gk203-fps', '0'),
    als: () => AANWEZIG.has('fps'),
    kop: () =>
      gkT(
        'Beelden per seconde tonen',
        'Show frames per second',
        'Bilder pro Sekunde zeigen',
        'Mostrar FPS',
      ),
    keuzes: () => [
      { waarde: '0', tekst: gkT('Uit', 'Off', 'Aus', 'No') },
      { waarde: '1', tekst: gkT('Aan', 'On', 'An', 'Sí') },
    ],
  },
  {
    ...eigenSleutel('stuntcamera', 'gt-stuntcam', 'mee'),
    als: () => AANWEZIG.has('stuntcamera'),
    kop: () => __t('Stuntcamera'),
    keuzes: () => [
      { waarde: 'mee', tekst: __t('Draait mee'), data: { cam: 'mee' } },
      { waarde: 'recht', tekst: __t('Blijft recht'), data: { cam: 'recht' } },
    ],
    uitleg: () =>
      __t('Bij kurkentrekkers en wallrides. Word je er duizelig van, kies dan Blijft recht.'),
  },
  {
    ...eigenSleutel('itemknop', 'gk-itemplek', 'rechts'),
    als: () => AANWEZIG.has('items'),
    kop: () => gkT('Itemknop', 'Item button', 'Item-Knopf', 'Botón de objeto'),
    keuzes: () => [
      {
        waarde: 'rechts',
        tekst: gkT('Boven de rem', 'Above the brake', 'Über der Bremse', 'Sobre el freno'),
      },
      {
        waarde: 'links',
        tekst: gkT('Linksboven', 'Top left', 'Oben links', 'Arriba a la izquierda'),
      },
    ],
    uitleg: () =>
      gkT(
        'Waar de knop voor je item (box) staat op een telefoon of tablet.',
        'Where the button for your item (box) sits on a phone or tablet.',
        'Wo der Knopf für dein Item (Box) auf Handy oder Tablet sitzt.',
        'Dónde está el botón de tu objeto (caja) en móvil o tableta.',
      ),
  },
  {
    ...eigenSleutel('sturen', 'gk-sturen', 'stick'),
    als: () => AANWEZIG.has('kantelen'),
    kop: () =>
      gkT('Sturen op telefoon', 'Steering on phone', 'Lenken am Handy', 'Dirección en móvil'),
    keuzes: () => [
      { waarde: 'stick', tekst: 'Joystick' },
      { waarde: 'kantel', tekst: gkT('Kantelen', 'Tilt', 'Neigen', 'Inclinar') },
    ],
    // Reads the same key as the choice itself. With nothing stored the comparison fails and the
    // joystick text shows, which agrees with the default 'stick'.
    uitleg: () =>
      winkel.lees('gk-sturen') === 'kantel'
        ? gkT(
            'Kantel je telefoon naar links of rechts om te sturen, net als een stuur. Hoe je hem vasthoudt bij het aftellen telt als recht. De joystick werkt ook nog.',
            'Tilt your phone left or right to steer, like a wheel. How you hold it during the countdown counts as straight. The joystick still works too.',
            'Neige dein Handy nach links oder rechts zum Lenken. Die Haltung beim Countdown gilt als gerade. Der Joystick funktioniert auch weiterhin.',
            'Inclina el móvil para girar. Cómo lo sujetas en la cuenta atrás cuenta como recto. El joystick también sigue funcionando.',
          )
        : gkT(
            'Sturen met de joystick links onderin.',
            'Steer with the joystick at the bottom left.',
            'Lenken mit dem Joystick unten links.',
            'Gira con el joystick abajo a la izquierda.',
          ),
  },
];

/** Where the sound rows stand: after this choice, or after the one before it. */
const VOOR_GELUID = ['steden', 'rijgevoel'];

/** Draws one choice, with its heading and explanation, into an element of its own. */
function tekenInstelling(vak: HTMLElement, i: Instelling, id: string, na: () => void): void {
  // The three elements are made once and refilled afterwards, so the id is set only at the first
  // drawing.
  if (!vak.firstChild) {
    vak.append(
      maak('h3', { klasse: 'pk-label' }),
      maak('div', { id, klasse: 'seg', attr: { role: 'radiogroup' } }),
      maak('p', { klasse: 'm-klein' }),
    );
  }
  // Relies on the order in which they were appended: heading, group, explanation.
  const [kop, groep, uitleg] = vak.children;
  zetTekst(kop, i.kop());
  groep.setAttribute('aria-label', i.kop());
  // The choice is stored before `na` redraws; the other way round the drawing would still show the
  // old value.
  tekenKeuze(groep, i.keuzes(), i.nu(), (waarde) => {
    i.kies(waarde);
    na();
  });
  // Without an explanation the text is empty and the paragraph is hidden, so it leaves no gap.
  const tekst = i.uitleg?.() ?? '';
  zetTekst(uitleg, tekst);
  uitleg.toggleAttribute('hidden', !tekst);
}

/** The element of a part of the panel, made on first need. */
function vakVan(houder: HTMLElement, naam: string): HTMLElement {
  // A new section isn't in the page yet; the caller inserts it.
  const vak = houder.querySelector<HTMLElement>(`[data-deel="${naam}"]`);
  return vak ?? maak('section', { attr: { 'data-deel': naam } });
}

/** The choice of handling once more, in the pause: it holds at once. */
export function tekenRijgevoel(vak: HTMLElement): void {
  // Shares its description with the settings panel but has an id of its own, so both can be in the
  // page together. A choice here redraws just this element.
  const i = INSTELLINGEN.find(({ naam }) => naam === 'rijgevoel');
  if (i) tekenInstelling(vak, i, 'pz-rijgevoel', () => tekenRijgevoel(vak));
}

/** Draws the settings panel; every time it opens, and after each choice. */
export function tekenInstellingen(): void {
  const houder = el('in-inhoud');
  const taal = houder?.querySelector('.in-taal');
  if (!houder || !taal) return;
  // An entry without `als` gives undefined and so counts as visible; a false stays false, because
  // `??` replaces only null and undefined.
  const zichtbaar = INSTELLINGEN.filter((i) => i.als?.() ?? true);
  const vakken = zichtbaar.map((i) => {
    const vak = vakVan(houder, i.naam);
    tekenInstelling(vak, i, `pk-${i.naam}`, tekenInstellingen);
    return vak;
  });
  if (AANWEZIG.has('geluid')) {
    const vak = vakVan(houder, 'geluid');
    if (!vak.firstChild)
      vak.append(maak('h3', { klasse: 'pk-label' }), maak('div', { id: 'pk-geluid' }));
    zetTekst(vak.firstElementChild, __t('Geluid'));
    tekenGeluidKnoppen(vak.lastElementChild);
    // With rijgevoel and steden visible the last match is at 1 and sound goes in at 2; without
    // steden it goes in at 1. If neither shows, the index is -1 and sound comes first.
    const na = zichtbaar.findLastIndex((i) => VOOR_GELUID.includes(i.naam));
    vakken.splice(na + 1, 0, vak);
  }
  // Moves only what is out of place, because reinserting an element can cost it the focus. On the
  // first drawing the language part is child 0: the first section goes before it, the second then
  // finds it at 1, and so on, so it ends up last. It must be a direct child of the holder, or
  // `insertBefore` throws.
  vakken.forEach((vak, nr) => {
    if (houder.children[nr] !== vak) houder.insertBefore(vak, houder.children[nr] ?? taal);
  });
}

/** What changes when another way of driving is chosen. */
export const NA_BESTURING: (() => void)[] = [];

/** Draws the choices of the controls panel. */
export function tekenBesturing(): void {
  // Makes the handler for one field; the type parameter ties the values it accepts to that field.
  const kies =
    <K extends 'besturing' | 'stijl' | 'remlijn'>(veld: K) =>
    (waarde: NonNullable<Keuze[K]>): void => {
      keuze[veld] = waarde;
      bewaarKeuze();
      // Runs after the field is set and saved, so listeners read the new choice from `keuze`.
      for (const meld of NA_BESTURING) meld();
      tekenBesturing();
    };
  tekenKeuze(
    el('pk-besturing'),
    [
      { waarde: 'desktop', tekst: 'Desktop', klein: __t('toetsenbord of controller') },
      { waarde: 'mobiel', tekst: __t('Mobiel'), klein: __t('touchscreen') },
    ],
    keuze.besturing,
    kies('besturing'),
  );
  tekenKeuze(
    el('pk-stijl'),
    [
      { waarde: 'makkelijk', tekst: __t('Gas vanzelf'), klein: __t('jij stuurt en remt') },
      { waarde: 'pro', tekst: __t('Zelf gas'), klein: __t('knoppen voor gas en rem') },
    ],
    keuze.stijl,
    kies('stijl'),
  );
  // The driving style matters only on mobile; its buttons are drawn regardless and just the block
  // around them is hidden.
  el('pk-stijl-blok')?.toggleAttribute('hidden', keuze.besturing !== 'mobiel');
  tekenKeuze(
    el('pk-remlijn'),
    [
      { waarde: 'aan', tekst: __t('Aan'), klein: __t('lijn toont waar je remt') },
      { waarde: 'uit', tekst: __t('Uit'), klein: __t('zonder hulplijn') },
    ],
    keuze.remlijn ?? 'aan',
    kies('remlijn'),
  );
}

/**
 * Meant to be called once: each call adds another listener and another entry in `NA_RIJGEVOEL`.
 */
export function startInstellingen(): void {
  tekenInstellingen();
  tekenBesturing();
  // The handling can also be picked in the pause screen, and this panel has to follow.
  NA_RIJGEVOEL.push(tekenInstellingen);
  window.addEventListener('gt-taal', () => {
    tekenInstellingen();
    tekenBesturing();
  });
}
