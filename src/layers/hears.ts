/** Who answers which moment of the game, in order. */
import { BONUS_PAID } from '../career/bonus';
import { countDevilRide } from '../career/devilride';
import { stopLooking } from '../career/showroom';
import type { Part } from '../core/base/parts';
import { keuze, SETTING_CHANGED, SETTINGS_KEY } from '../core/base/settings';
import { takeInStored } from '../core/base/shared';
import { storageHelp } from '../core/base/storage';
import { __t, gkT } from '../core/base/text';
import { brandFilm } from '../films/brand/state';
import { DEVIL_EVENTS, type DevilEvent } from '../items/devil/events';
import { showDevil } from '../items/devil/view/show';
import { ITEM_EVENTS } from '../items/events';
import { showItems } from '../items/view/show';
import { accounts, allowsAccounts } from '../online/accounts';
import { CONFIG_LOADED, type RemoteConfig } from '../online/config';
import { forgetReturn } from '../online/signinreturn';
import { RACE_ON } from '../race/boot';
import { PAUSE, pauseRace } from '../race/controls/pause';
import { askWithThisPress } from '../race/controls/tilt';
import { TOO_HEAVY } from '../race/loop';
import { SIGNALS } from '../race/model/signals';
import type { RaceState } from '../race/model/types';
import { CARD_GONE } from '../race/recovery';
import { COINS } from '../race/rules/coins';
import { showGateTime } from '../race/rules/flow';
import { dropGhost } from '../race/rules/records';
import { GATE_TIMES, type GateTime } from '../race/rules/splits';
import { takeInSettings } from '../race/setup/settings';
import { gk218StartGeluid } from '../sound/ambience';
import { type DevilSound, gkDonder, gkDuivelGeluid, gkDuivelLach } from '../sound/devilsounds';
import { gkEdelKlank } from '../sound/gemsound';
import { geluid, pauseSound } from '../sound/sound';
import { MOMENTS, type Moment } from '../stunt/race/model';
import { showMoment } from '../stunt/view/moments';
import { tellCardGone } from '../ui/base/cardgone';
import { updateFullscreenButton, volschermBijRace } from '../ui/base/fullscreen';
import { gkZwaarMelding } from '../ui/base/heavy';
import { setUpgrades } from '../ui/base/lock';
import {
  currentMenu,
  forgetTile,
  MENU_SHOWS,
  ON_MENU_CHANGE,
  redrawMenu,
  redrawPanel,
} from '../ui/base/menu';
import { gkMelding } from '../ui/base/news';
import { showNoticeInMenu } from '../ui/base/notice';
import { SCREEN_CHANGE, type ScreenId, screenVisible } from '../ui/base/screens';
import { celebrateBonus } from '../ui/career/bonuspop';
import { drawCup } from '../ui/career/cupblock';
import { leaveLentRace } from '../ui/career/goalrace';
import { explainOnce, spelerMenuBij } from '../ui/career/guide';
import { devilEntrance } from '../ui/devil/devil';
import { gkFeestVolgende } from '../ui/friends/rewards';
import { timesButton } from '../ui/friends/times';
import { gkGarageAfrekenen, removeBar } from '../ui/garage/checkout';
import { leaveGarage } from '../ui/garage/looks';
import { leaveShowroom, showroomButton, werkMenuAutoBij } from '../ui/garage/showroom';
import { tipBijPaneel, tipToon } from '../ui/garage/tip';
import { workshop } from '../ui/garage/tuningchoice';
import { workshopButton } from '../ui/garage/workshop';
import { clearHelp, helpForPanel } from '../ui/onboarding/help';
import { tourFollows } from '../ui/onboarding/tour';
import { drawPauseSettings, showPause } from '../ui/pause';
import { ON_CIRCUIT } from '../ui/picker/circuits';
import { tekenRaceOpties } from '../ui/picker/raceoptions';
import { AFTER_START } from '../ui/picker/racestart';
import { drawMedals } from '../ui/picker/stuntmedals';
import { gk216DivezKaart } from '../ui/picker/stunttruck';
import { tekenCarriereKaart } from '../ui/result/reward';
import { tellRates } from '../ui/settings/framemeter';
import { tellStep } from '../ui/settings/graphics';
import { drawSiteLines } from '../ui/siteinfo';
import { clearAside } from '../ui/studio/aside';
import { buildPreview, wakker } from '../ui/studio/carpreview';
import { flashGate } from '../world/gates/gate';

/** What the menu draws anew when settings, progress or language changed, and when it shows again. */
const MENU_PARTS: readonly Part<void>[] = [
  { name: 'career card', run: tekenCarriereKaart },
  { name: 'your car', run: werkMenuAutoBij },
  { name: 'open panel', run: redrawPanel },
  // The main column may only be about to show.
  { name: 'next goal', run: () => setTimeout(spelerMenuBij) },
];

/** Another screen shows, or the race in place of all. */
const SCREEN_CHANGES: readonly Part<ScreenId | null>[] = [
  // A car that was only looked at doesn't come along to a race.
  { name: 'showroom', when: (to) => to !== 'scr-start', run: stopLooking },
  // They last as long as one races, also again.
  {
    name: 'challenge, cup and goal',
    // Only these two screens end a lent race. null, which stands for the race itself, and the
    // other screens leave it as it is, so racing again keeps the same challenge, cup or goal.
    when: (to) => to === 'scr-start' || to === 'scr-circuits',
    run: leaveLentRace,
  },
  {
    name: 'car preview',
    when: (to) => to === 'scr-start',
    run: () => {
      buildPreview();
      wakker();
    },
  },
  { name: 'focus of the menu', when: (to) => to === null, run: forgetTile },
  { name: 'help', when: (to) => to !== 'scr-start', run: clearHelp },
  { name: 'full screen', run: updateFullscreenButton },
  { name: 'menu', when: (to) => to === 'scr-start', run: () => MENU_SHOWS.run() },
  { name: 'garage tip', when: (to) => to === 'scr-start', run: tipToon },
  { name: 'account', when: (to) => to === 'scr-start', run: () => accounts?.atMenu() },
  { name: 'car website', when: (to) => to === 'scr-start', run: drawSiteLines },
  // One waits while there is a race.
  { name: "friends' rewards", when: (to) => to !== null, run: gkFeestVolgende },
  { name: 'tour', run: tourFollows },
];

/** Another panel of the menu opens. */
const PANEL_CHANGES: readonly Part<string, string>[] = [
  { name: 'beside the car', run: clearAside },
  { name: 'showroom', when: (to, from) => from === 'showroom' && to !== from, run: leaveShowroom },
  {
    name: 'workshop',
    // Compares where one goes with where one was: from 'werkplaats' to 'garage' the offer is
    // dropped, but opening 'werkplaats' again from itself keeps it.
    when: (to, from) => from === 'werkplaats' && to !== from,
    run: () => {
      workshop.offered = '';
    },
  },
  { name: 'garage', when: (to, from) => from === 'garage' && to !== from, run: leaveGarage },
  {
    name: 'checkout',
    when: (to, from) => from === 'garage' && to !== from,
    // Two steps apart in time: the bar goes at once, the settling waits 60 ms.
    run: () => {
      removeBar();
      // After the panel has changed, so that the window stands over the new one.
      setTimeout(() => {
        // Asks for the menu of that moment instead of trusting the earlier `to`. Whoever is back
        // in the garage within those 60 ms isn't asked to settle yet.
        if (currentMenu() !== 'garage') gkGarageAfrekenen();
      }, 60);
    },
  },
  { name: 'career card', when: (to) => to === 'hoofd', run: tekenCarriereKaart },
  { name: 'your car', when: (to) => to === 'hoofd', run: werkMenuAutoBij },
  { name: 'garage tip', run: tipBijPaneel },
  { name: 'help', when: (to, from) => to !== from, run: helpForPanel },
  // The panel has changed by then.
  { name: 'full screen', run: () => setTimeout(updateFullscreenButton) },
  { name: 'tour', run: () => setTimeout(tourFollows) },
  {
    name: 'next goal',
    when: (to) => to === 'hoofd',
    // explainOnce runs right away, so it comes before spelerMenuBij, which waits 20 ms.
    run: () => {
      // The main column isn't there yet at this moment.
      setTimeout(spelerMenuBij, 20);
      explainOnce();
    },
  },
];

/** A setting was changed and saved. */
const SETTING_CHANGES: readonly Part<void>[] = [
  { name: 'volumes', run: geluid.zetVolumes },
  { name: 'account', run: () => accounts?.settingChanged() },
  { name: 'car preview', when: () => screenVisible('scr-start'), run: buildPreview },
  { name: 'menu', run: redrawMenu },
  { name: 'pause', when: () => screenVisible('scr-pauze'), run: drawPauseSettings },
];

/** Accounts come with a backend that has them. */
async function bringAccounts(config: RemoteConfig): Promise<void> {
  // The import stands inside the try as well, so a chunk that fails to load ends up in the same
  // place as an error thrown by startAccounts.
  try {
    if (allowsAccounts(config)) {
      (await import('./accounts')).startAccounts();
      // Leaves before forgetReturn. That call is reached in two cases only: the configuration
      // doesn't allow accounts, or loading or starting them threw an error.
      return;
    }
  } catch (error) {
    // Logged and not thrown on, so the game goes on without accounts and the code below still
    // runs.
    console.warn('accounts', error);
  }
  forgetReturn();
}

/** The remote configuration is there. */
const AFTER_CONFIG: readonly Part<RemoteConfig>[] = [
  { name: 'notice', run: gkMelding },
  { name: 'accounts', run: bringAccounts },
];

/** Sounds of what happens to a truck. */
const STUNT_SOUNDS: Partial<Record<Moment['kind'], string>> = {
  boost: 'boost',
  hoop: 'boost',
  launch: 'boost',
  checkpoint: 'ok',
  bump: 'bots',
  wall: 'bots',
  landing: 'bots',
  fall: 'nee',
};
/** Softer ones (m/s) are silent. */
const HEARD_FROM = { wall: 3, landing: 12 };

/** Sounds of what happens on the way to the devil mode and in it. */
const DEVIL_SOUNDS: Partial<Record<DevilEvent['what'], DevilSound>> = {
  wheel: 'klaar',
  pass: 'dreun',
  miss: 'mis',
  start: 'start',
  wrecked: 'boem',
};

/**
 * Plays first and then passes the same event to the film's recorder, under the names 'dgeluid',
 * 'donder' and 'lach'. Thunder and laughter have no entry in DEVIL_SOUNDS, so sound stays
 * undefined for them and they take their own lines. An event that is in neither place makes no
 * sound.
 */
function soundDevil(_: RaceState, e: DevilEvent): void {
  // Stones depend on how many are left: with left at 2 it is 'steen', with left at 0 it is
  // 'klaar', the sound the wheel has too.
  const sound = e.what === 'stone' ? (e.left ? 'steen' : 'klaar') : DEVIL_SOUNDS[e.what];
  if (sound) gkDuivelGeluid(sound);
  if (e.what === 'thunder') gkDonder(e.heavy);
  // void drops what the laugh returns, so nothing here waits for it.
  if (e.what === 'laugh') void gkDuivelLach();
  // Read anew at each event, because a film may come or go. Without a listener the ?. calls below
  // do nothing. Taken out of its object like this, hears is called without brandFilm as its `this`
  // and can't lean on it.
  const { hears } = brandFilm;
  if (sound) hears?.('dgeluid', sound);
  if (e.what === 'thunder') hears?.('donder', e.heavy);
  if (e.what === 'laugh') hears?.('lach', 1);
}

/** A gate tells the time at which the player passed it. */
function tellAtGate({ gate, tijd, verschil, kleur }: GateTime): void {
  // A sector gate shows verschil as it is. A checkpoint without one shows the best-time text
  // instead. Checkpoint 2 passed at 0:31 gives 'CP 2  0:31' on the first line and the difference
  // or that text on the second.
  const [name, news] =
    'sector' in gate
      ? [`S${gate.sector}`, verschil]
      : [`CP ${gate.checkpoint}`, verschil || __t('BESTE TIJD!')];
  flashGate(gate, [`${name}  ${tijd}`, news], kleur);
}

/**
 * Lives as long as the page does, so after a reload the player can be told again.
 */
let storageTold = false;

/** Progress can't be kept any more; told once a visit. */
function tellStorage(): void {
  // Without a document it returns before the flag is set, so such a call doesn't use up the one
  // notice.
  if (storageTold || typeof document === 'undefined') return;
  // Set before the notice is shown: should showing it run into full storage again, the second call
  // stops above instead of going round.
  storageTold = true;
  showNoticeInMenu(
    gkT(
      'Je browser bewaart niets meer: wat je nu verdient, is weg als je de pagina sluit.',
      'Your browser keeps nothing more: what you earn now is gone when you close the page.',
      'Dein Browser speichert nichts mehr: Was du jetzt verdienst, ist weg, wenn du die Seite schließt.',
      'Tu navegador ya no guarda nada: lo que ganes ahora se pierde al cerrar la página.',
    ),
  );
}

/** Another window of the game stored something: it holds here too. */
function otherWindow({ key, storageArea }: StorageEvent): void {
  // Browsers send this event to the other windows of the same origin, not to the one that wrote.
  // It comes for sessionStorage too, which is of no concern here.
  if (storageArea !== localStorage) return;
  // Settings have a way of their own. For any other key the menu is drawn again only if
  // takeInStored says that something was taken in. The key is null when the whole storage was
  // cleared, and then it goes to takeInStored as well.
  if (key === SETTINGS_KEY) takeInSettings();
  else if (takeInStored(key)) redrawMenu();
}

/**
 * Ties the lists above, and the short ones written here, to their moments. Parts that use accounts
 * read it when they run, not now, because accounts are brought in only after the remote
 * configuration has loaded. Until then their ?. makes them do nothing.
 */
export function setUpHearers(): void {
  setUpgrades([workshopButton, showroomButton]);
  // The arrow keeps the arguments of the moment away from tekenRaceOpties, which is called with
  // none.
  AFTER_START.set([{ name: 'race options', run: () => tekenRaceOpties() }]);
  // The stored ghost is what gets given up when room is needed.
  storageHelp.makeRoom = dropGhost;
  storageHelp.tell = tellStorage;
  // otherWindow is one fixed function, so a second call of this set-up wouldn't add a second
  // listener. An inline arrow would lose that.
  window.addEventListener('storage', otherWindow);
  MENU_SHOWS.set(MENU_PARTS);
  CONFIG_LOADED.set(AFTER_CONFIG);
  SETTING_CHANGED.set(SETTING_CHANGES);
  // The menu's own list is run from within this one, after the lent race has been left, so the
  // menu isn't drawn with a challenge or cup that is about to end.
  SCREEN_CHANGE.set(SCREEN_CHANGES);
  ON_MENU_CHANGE.set(PANEL_CHANGES);
  ON_CIRCUIT.set([
    { name: 'medals', run: drawMedals },
    { name: 'monster truck', run: gk216DivezKaart },
    { name: 'cup', run: drawCup },
    { name: 'times', run: timesButton },
  ]);
  // The celebration starts first, then the menu is drawn anew with what the bonus changed.
  BONUS_PAID.set([
    { name: 'celebration', run: celebrateBonus },
    { name: 'menu', run: redrawMenu },
  ]);
  // Browsers may grant tilt sensors and full screen only in answer to a press. Both are therefore
  // asked for directly when the race begins, and a part that waits shouldn't be put between the
  // press and them.
  RACE_ON.set([
    { name: 'tilt sensors', run: askWithThisPress },
    { name: 'account', run: (race) => accounts?.raceBegins(race) },
    { name: 'full screen', run: volschermBijRace },
    { name: 'engines', run: ({ cars, theme }) => geluid.startRace(cars[0].type, theme.naam) },
    {
      name: 'ambience',
      // Looked at when the race begins. With sound off the ambience isn't started here, while the
      // engines part above runs in either case.
      when: () => keuze.geluid,
      run: ({ circuitDef: { id }, path: { soort } }) => gk218StartGeluid({ id, soort }),
    },
  ]);
  // These run when the pause opens and when it closes. `open` tells which, and only the frame
  // rates are limited to opening.
  PAUSE.set([
    { name: 'pause screen', run: showPause },
    { name: 'full screen', run: updateFullscreenButton },
    { name: 'frame rates', when: (_, open) => open, run: tellRates },
    { name: 'quiet', run: (_, open) => pauseSound(open) },
  ]);
  DEVIL_EVENTS.set([
    { name: 'how the devil looks', run: showDevil },
    { name: 'devil ride', run: countDevilRide },
    { name: "devil's entrance", run: (race, e) => devilEntrance(race, e, !!brandFilm.now) },
    { name: 'how the devil sounds', run: soundDevil },
  ]);
  ITEM_EVENTS.set([{ name: 'how items look', run: showItems }]);
  SIGNALS.set([
    { name: 'jingle', run: (signal) => geluid.ui(signal) },
    { name: 'film recorder', run: (signal) => brandFilm.hears?.('ui', signal) },
    {
      name: 'gem chime',
      // Every signal whose name starts with 'edel' chimes, and only 'edel-groot' passes true. The
      // jingle part above gets the same signal too, as it has no condition.
      when: (signal) => signal.startsWith('edel'),
      run: (signal) => gkEdelKlank(signal === 'edel-groot'),
    },
  ]);
  // The second argument grows with the number of coins and stops at 8: 1 coin gives 1, 3 coins
  // give 2, 12 give 5, and from 20 on it stays at 8.
  COINS.set([
    { name: 'jingling', run: (n) => geluid.ui('munten', Math.min(8, 1 + Math.round(n / 3))) },
  ]);
  GATE_TIMES.set([
    { name: 'gate flashes', run: tellAtGate },
    { name: 'sector time', run: showGateTime },
  ]);
  MOMENTS.set([
    { name: 'stunt effects', run: showMoment },
    {
      name: 'stunt sounds',
      // Moments without a hit are heard at any speed. The others must be above their limit, not on
      // it: a landing at 12 m/s is silent, one at 13 is heard, and a wall counts from just over 3.
      when: (moment) => !('hit' in moment) || moment.hit > HEARD_FROM[moment.kind],
      run: ({ kind }) => geluid.ui(STUNT_SOUNDS[kind] ?? ''),
    },
  ]);
  // The screen part hears both the loss and the return of the graphics card. Only the loss pauses
  // the race, and nothing here lets it run on by itself afterwards.
  CARD_GONE.set([
    { name: 'pause', when: (gone) => gone, run: pauseRace },
    { name: 'screen', run: tellCardGone },
  ]);
  // A level means that a step was taken, which tellStep reports. Without one the general message
  // about a heavy picture shows.
  TOO_HEAVY.set([{ name: 'notice', run: (level) => (level ? tellStep(level) : gkZwaarMelding()) }]);
}
