/** The admin panel: what an administrator switches, gives himself and tries out on this device. */
import {
  type AdminSettings,
  B,
  bewaarBeheer,
  bewaarCarriere,
  C,
  gkVrij,
  type OpenAll,
  rangNaam,
  rangVan,
  setPin,
} from '../../career/career';
import { magType } from '../../career/garagecar';
import { GK_EDEL_PRIJS, gkEdel, gkEdelBewaar } from '../../career/gems';
import { sterrenTotaal } from '../../career/stars';
import { gkHelemaalOpnieuw } from '../../career/startover';
import { tnGetal } from '../../career/texts';
import { pk, tnZetAlles } from '../../career/tuning';
import { bewaarDemo, credits } from '../../career/wallet';
import { guarded } from '../../core/base/guard';
import { changeSettings, keuze } from '../../core/base/settings';
import { store } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { CAR_TYPES } from '../../data/cartypes';
import { DEVIL_TRIAL_KEY, gkDuivelTest } from '../../items/devil/trial';
import { accounts } from '../../online/accounts';
import { gkEdelKlank } from '../../sound/gemsound';
import { geluid } from '../../sound/sound';
import { drawChoice } from '../base/choice';
import { make, makeButton, redraw, setText } from '../base/dom';
import { redrawPanel } from '../base/menu';
import {
  edition,
  merkId,
  SPELDEEL_LABELS,
  SPELMERKEN,
  speldeel,
  speldelenToepassen,
  zetMerk,
  zetSpeldeel,
} from '../base/parts';
import { screenVisible } from '../base/screens';
import { spelerMenuBij } from '../career/guide';
import { werkMenuAutoBij } from '../garage/showroom';
import { renderCircuitGrid } from '../picker/circuits';
import { tekenCarriereKaart } from '../result/reward';

/**
 * The choices for B().multi. A stored value outside this list would match none of the buttons.
 */
const MULTIPLIERS = [0.5, 1, 2, 5];
/**
 * What one press of the gift button adds; the number in its label comes from here too, as it does
 * for the gems.
 */
const TOKENS = 1000;
const GEMS = 50;
/** The page is loaded again so long after starting over (ms). */
const RELOADS = 150;

/**
 * Asked anew at each drawing, so the title follows the language of that moment.
 */
export const adminTitle = (): string => gkT('Beheer', 'Admin', 'Verwaltung', 'Administración');

/** Redraws what a change in here affects. */
function naBeheer(): void {
  // The names serve as labels for guarded, which gets each step separately. They run in the order
  // written here.
  const work: Record<string, () => void> = {
    'career card': tekenCarriereKaart,
    panel: redrawPanel,
    menu: spelerMenuBij,
    // The grid is drawn only while its screen is showing.
    circuits: () => {
      if (screenVisible('scr-circuits')) renderCircuitGrid();
    },
    // A switch in the panel can close the car type that is chosen now. When magType turns it down,
    // the choice falls back to "gt" first, and only then is the car in the menu brought up to
    // date.
    car: () => {
      if (!magType(keuze.type)) changeSettings({ type: 'gt' });
      werkMenuAutoBij();
    },
  };
  for (const name in work) guarded(`admin: ${name}`, work[name]);
}

/**
 * Setting checked from code fires no change event, so drawing a box never saves anything. The box
 * lies inside its label, so a tap on the text switches it too.
 */
function checkbox(tekst: string, on: boolean, change: (on: boolean) => void): HTMLElement {
  const box = make('input', { attr: { type: 'checkbox' } });
  box.checked = on;
  box.addEventListener('change', () => change(box.checked));
  return make('label', { klasse: 'beheer-rij' }, box, make('span', { tekst }));
}

/**
 * The names of those settings that are boolean. A field of another kind, such as the number in
 * multi, becomes never and drops out of the union, so it cannot be listed as a checkbox by
 * mistake.
 */
type Switch = {
  [K in keyof AdminSettings]: AdminSettings[K] extends boolean ? K : never;
}[keyof AdminSettings];

/**
 * Field and label of each checkbox, in the order in which they appear. It is a function so that
 * the labels are asked for at each drawing. A new boolean setting needs only a line here to get
 * its box, since tekenBeheer reads and writes B() by the field's name.
 */
const switches = (): [Switch, string][] => [
  [
    'carriere',
    gkT(
      "Carrière: circuits, niveaus en auto's vrijspelen",
      'Career: unlock tracks, levels and cars',
      'Karriere: Strecken, Level und Autos freispielen',
      'Carrera: desbloquear circuitos, niveles y coches',
    ),
  ],
  [
    'upgrades',
    gkT(
      'Pk-upgrades in vrije races',
      'Power upgrades in free races',
      'PS-Upgrades in freien Rennen',
      'Mejoras de CV en carreras libres',
    ),
  ],
  [
    'raceTokens',
    gkT(
      'Tokens tijdens de race (drift, inhalen)',
      'Tokens during the race (drifting, overtaking)',
      'Tokens im Rennen (Driften, Überholen)',
      'Tokens en carrera (derrapes, adelantamientos)',
    ),
  ],
  [
    'dagbonus',
    gkT(
      'Dagbonus bij de eerste race van de dag',
      'Daily bonus for the first race of the day',
      'Tagesbonus beim ersten Rennen des Tages',
      'Bonus diario en la primera carrera del día',
    ),
  ],
  [
    'baanItems',
    gkT(
      'Munten, boostpads en mysteryboxen op de baan',
      'Coins, boost pads and mystery boxes on the track',
      'Münzen, Boostpads und Mysteryboxen auf der Strecke',
      'Monedas, placas turbo y cajas misteriosas en la pista',
    ),
  ],
];

/**
 * The same kind of list, but these fields belong to gkVrij() and are saved with bewaarCarriere,
 * not with the admin settings. The two lists must not be mixed.
 */
const unlocks = (): [keyof OpenAll, string][] => [
  [
    'levels',
    gkT('Alle levels open', 'All levels open', 'Alle Level offen', 'Todos los niveles abiertos'),
  ],
  [
    'autos',
    gkT(
      "Alle auto's open (sterren)",
      'All cars open (stars)',
      'Alle Autos offen (Sterne)',
      'Todos los coches abiertos (estrellas)',
    ),
  ],
  [
    'circuits',
    gkT(
      'Alle circuits, werelden en steden open',
      'All tracks, worlds and cities open',
      'Alle Strecken, Welten und Städte offen',
      'Todos los circuitos, mundos y ciudades abiertos',
    ),
  ],
];

const heading = (tekst: string): HTMLElement => make('h3', { klasse: 'pk-label', tekst });

/** A row of buttons of which one is chosen. */
function choice<T extends string | number>(
  title: string,
  options: readonly [T, string][],
  chosen: T,
  choose: (value: T) => void,
): HTMLElement {
  // The title is not visible here; it names the group for screen readers. The callers put the same
  // text above it as a heading.
  const group = make('div', { klasse: 'seg', attr: { role: 'radiogroup', 'aria-label': title } });
  const list = options.map(([value, tekst]) => ({ value, tekst }));
  drawChoice(group, list, chosen, choose);
  return group;
}

/**
 * Put together from the current state at each drawing, so it shows a change only after the panel
 * is drawn again. The note about the site is added when the tokens are not those of the demo
 * wallet.
 */
function statusLine(): string {
  const { xp } = C();
  const where = credits.demo
    ? ''
    : gkT(
        ' (tokens van de site)',
        ' (tokens of the site)',
        ' (Tokens der Website)',
        ' (tokens del sitio)',
      );
  return `${rangNaam(rangVan(xp))} · ${xp} XP · ${sterrenTotaal()} ⭐ · ${Math.round(pk(keuze.type))} ${__t('pk')} · ${tnGetal(credits.saldo)} 🪙${where} · ${gkEdel().n} 💎`;
}

/** Draws the panel into its window; whatever was there goes. */
export function tekenBeheer(card: HTMLDialogElement): void {
  // Builds everything anew, including the message, the PIN field and the armed state of the button
  // for starting over. Whatever was typed or shown before is lost with it.
  const again = (): void => tekenBeheer(card);
  // Belongs to this one drawing. After again() the card holds another message element, and text
  // set on this one is no longer seen.
  const message = make('p', { klasse: 'beheer-melding', attr: { role: 'status' } });
  /** A button that changes what the player has, here and on his account. */
  const gives = (tekst: string, work: () => Promise<void>): HTMLElement =>
    makeButton({
      klasse: 'btn ghost',
      tekst,
      attr: { 'data-k': tekst },
      // The work is awaited first, so that the redraws, and the status line among them, show the
      // new amounts.
      onClick: async () => {
        await work();
        naBeheer();
        again();
      },
    });
  // Gives to the account when accounts.gift returns something to wait for, and otherwise to the
  // wallet on this device. If the awaited gift comes back false, it ends without a sound and adds
  // nothing here.
  const money = async (tokens: number, gems: number): Promise<void> => {
    const gift = accounts?.gift(tokens, gems);
    if (gift) {
      if (!(await gift)) return;
    } else {
      // For the press on tokens this adds 1000 and 0, for the one on gems 0 and 50. Both are saved
      // either way, since adding 0 changes nothing.
      credits.saldo += tokens;
      gkEdel().n += gems;
      bewaarDemo();
      gkEdelBewaar();
    }
    // The callers fill in only one of the two amounts, so tokens being 0 means that gems were
    // given.
    if (tokens) geluid.ui('munten', 30);
    else gkEdelKlank(true);
  };
  // True sets all tuning, false takes it back. The change is made here before accounts is told;
  // without accounts the await simply passes.
  const parts = async (full: boolean): Promise<void> => {
    tnZetAlles(full);
    await accounts?.equipped();
  };
  // Writes the same number of steps for each car type, over whatever was there. The buttons below
  // pass the length of GK_EDEL_PRIJS for the most and 0 for none. It is saved once, after the loop
  // and before accounts is told.
  const engines = async (steps: number): Promise<void> => {
    for (const type of Object.keys(CAR_TYPES)) gkEdel().pk[type] = steps;
    gkEdelBewaar();
    await accounts?.equipped();
  };

  // Lives only as long as this drawing. A choice made elsewhere in the panel calls again(), and
  // the next tap on the button then only warns once more.
  let sure = false;
  const startOver = makeButton({
    klasse: 'btn ghost beheer-rood',
    tekst: `🗑️ ${gkT('Helemaal opnieuw beginnen', 'Start completely over', 'Ganz von vorn beginnen', 'Empezar de cero')}`,
    // The first tap arms the button and shows the warning; the second one, on the same drawing,
    // does the work.
    onClick: () => {
      if (!sure) {
        sure = true;
        setText(
          message,
          gkT(
            'Alles gaat weg: tokens, gems, sterren, gekochte auto’s en onderdelen, tijden. Tik nog een keer om het echt te doen.',
            'Everything goes: tokens, gems, stars, bought cars and parts, times. Tap once more to really do it.',
            'Alles geht verloren: Tokens, Gems, Sterne, gekaufte Autos und Teile, Zeiten. Tippe noch einmal, um es wirklich zu tun.',
            'Se borra todo: tokens, gemas, estrellas, coches y piezas comprados, tiempos. Toca otra vez para hacerlo de verdad.',
          ),
        );
        return;
      }
      setText(message, gkT('Bezig…', 'Working…', 'Läuft…', 'En curso…'));
      // Called only after the second tap. The page is then loaded again after a short wait, so
      // that nothing still held in memory from before goes on being used.
      gkHelemaalOpnieuw();
      setTimeout(() => location.reload(), RELOADS);
    },
  });

  // A plain text field, so the administrator can read what he sets. The length limit agrees with
  // the 8 digits named in the message below.
  const pin = make('input', {
    attr: { type: 'text', inputmode: 'numeric', maxlength: '8', autocomplete: 'off' },
  });
  const keepPin = (): void => {
    // Spaces around the PIN are cut off first. When setPin refuses it, the panel is not drawn
    // again, so what was typed stays in the field to be corrected.
    if (!setPin(pin.value.trim())) {
      setText(
        message,
        gkT(
          'Pincode: 4 tot 8 cijfers',
          'PIN: 4 to 8 digits',
          'PIN: 4 bis 8 Ziffern',
          'PIN: de 4 a 8 cifras',
        ),
      );
      return;
    }
    again();
    // This has to come after again(), and the element has to be looked up in the card: the message
    // variable of this call now points to an element that has been replaced.
    setText(
      card.querySelector('.beheer-melding'),
      `✓ ${gkT('Pincode opgeslagen', 'PIN saved', 'PIN gespeichert', 'PIN guardado')}`,
    );
  };

  // Used twice, as the visible heading and as the name of the group; the same goes for the next
  // two texts.
  const brandName = gkT(
    'Naam en introfilm',
    'Name and intro film',
    'Name und Introfilm',
    'Nombre y vídeo de introducción',
  );
  const times = gkT('Tokens keer', 'Tokens times', 'Tokens mal', 'Tokens por');
  const trial = `😈 ${gkT(
    'Duivelsmodus testen (vrije race met power-ups)',
    'Test the grimmox mode (free race with power-ups)',
    'Teufelsmodus testen (freies Rennen mit Power-ups)',
    'Probar el modo diablo (carrera libre con objetos)',
  )}`;
  // Entries that turn out false leave their place empty, as with the token gift outside the demo
  // wallet. A brand's label loses a number at its end: "Name 12" would read "Name". The part
  // "officieel" is listed only in the edition for the website.
  redraw(
    card,
    make('h2', { tekst: `🔧 ${adminTitle()}` }),
    ...switches().map(([field, text]) =>
      checkbox(text, B()[field], (on) => {
        // Written into the live settings and then saved; naBeheer comes last because what it
        // redraws has to see the new value.
        B()[field] = on;
        bewaarBeheer();
        naBeheer();
      }),
    ),
    heading(brandName),
    choice(
      brandName,
      Object.values(SPELMERKEN).map(({ id, vol }) => [id, vol.replace(/ \d+$/, '')]),
      merkId(),
      (id) => {
        // The panel is drawn again so that merkId() is asked anew and the right button is marked.
        zetMerk(id);
        again();
      },
    ),
    heading(gkT('Spelonderdelen', 'Game parts', 'Spielteile', 'Partes del juego')),
    ...SPELDEEL_LABELS.filter(([part]) => part !== 'officieel' || edition.website).map(
      ([part, text]) =>
        checkbox(__t(text), speldeel(part), (on) => {
          // The part is set first, because speldelenToepassen is given no argument and has to go
          // by what is already set. The grid of circuits follows, here without asking whether its
          // screen is showing.
          zetSpeldeel(part, on);
          speldelenToepassen();
          renderCircuitGrid();
        }),
    ),
    heading(times),
    choice(
      times,
      MULTIPLIERS.map((n) => [n, `${n}x`]),
      B().multi,
      (n) => {
        // Only the panel is drawn again after this, not the menu or the circuits as with the
        // checkboxes.
        B().multi = n;
        bewaarBeheer();
        again();
      },
    ),
    make('p', { klasse: 'm-klein', tekst: statusLine() }),
    heading(trial),
    choice(
      trial,
      [
        ['', gkT('Uit', 'Off', 'Aus', 'No')],
        [
          'stenen',
          gkT(
            'Alle stenen al gepakt',
            'All stones already taken',
            'Alle Steine schon da',
            'Todas las piedras ya cogidas',
          ),
        ],
        [
          'direct',
          gkT(
            'Meteen Duivel na 3 s',
            'Grimmox right away after 3 s',
            'Sofort Teufel nach 3 s',
            'Diablo directo a los 3 s',
          ),
        ],
      ],
      gkDuivelTest(),
      (mode) => {
        // Kept under its own key, apart from the admin settings. The new drawing reads it back
        // through gkDuivelTest().
        store.write(DEVIL_TRIAL_KEY, mode);
        again();
      },
    ),
    heading(
      gkT(
        'Open zetten (voor testen)',
        'Unlock (for testing)',
        'Öffnen (zum Testen)',
        'Abrir (para probar)',
      ),
    ),
    ...unlocks().map(([field, text]) =>
      checkbox(text, gkVrij()[field], (on) => {
        // Closing something again works the same way as opening it. That is why naBeheer follows:
        // the chosen car may have become closed, and the grid of circuits may have to show other
        // things.
        gkVrij()[field] = on;
        bewaarCarriere();
        naBeheer();
      }),
    ),
    make(
      'div',
      { klasse: 'beheer-knoppen' },
      credits.demo && gives(`+${TOKENS} 🪙`, () => money(TOKENS, 0)),
      gives(gkT('Max pk', 'Max hp', 'Max PS', 'CV al máximo'), () => parts(true)),
      gives(
        gkT('Pk terug naar 100', 'Hp back to 100', 'PS zurück auf 100', 'CV de vuelta a 100'),
        () => parts(false),
      ),
      startOver,
      gives(`+${GEMS} 💎`, () => money(0, GEMS)),
      gives(
        gkT(
          "Duivelsmotor max (alle auto's)",
          'Grimmox engine max (all cars)',
          'Teufelsmotor max (alle Autos)',
          'Motor del diablo al máximo (todos)',
        ),
        () => engines(GK_EDEL_PRIJS.length),
      ),
      gives(
        gkT(
          'Duivelsmotor uit',
          'Grimmox engine off',
          'Teufelsmotor aus',
          'Motor del diablo apagado',
        ),
        () => engines(0),
      ),
    ),
    make('p', {
      klasse: 'm-klein',
      tekst: gkT(
        "Alles vrijspelen = alle auto's, circuits, niveaus en garage-onderdelen meteen te gebruiken (ook zonder pk-eis). Max pk = alle tuning op elke auto.",
        'Unlock everything = all cars, tracks, levels and garage parts at once (also without the hp they ask for). Max hp = all tuning on every car.',
        'Alles freispielen = alle Autos, Strecken, Level und Garagenteile sofort nutzbar (auch ohne PS-Vorgabe). Max PS = alles Tuning an jedem Auto.',
        'Desbloquear todo = todos los coches, circuitos, niveles y piezas al instante (también sin los CV exigidos). CV al máximo = toda la mejora en cada coche.',
      ),
    }),
    make(
      'label',
      { klasse: 'beheer-pin' },
      gkT('Nieuwe pincode', 'New PIN', 'Neue PIN', 'PIN nuevo'),
      pin,
      makeButton({ klasse: 'btn ghost', tekst: 'OK', onClick: keepPin }),
    ),
    message,
    makeButton({
      klasse: 'btn plaat',
      tekst: gkT('Klaar', 'Done', 'Fertig', 'Listo'),
      // Closing is all that is needed here: askPin, which made the card, removes it from the page
      // on its close event.
      onClick: () => card.close(),
    }),
  );
  // Runs at each drawing; adding a class that is already there changes nothing.
  card.classList.add('open');
}
