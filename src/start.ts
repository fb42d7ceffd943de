/** Sets the game up, in the order in which it is written here. */
import { carriereInit } from './career/career';
import { startFirstSteps } from './career/firststeps';
import { putTriedOnBack } from './career/garagecar';
import { addressValue, dropAddressValue } from './core/base/address';
import { reportFault } from './core/base/guard';
import { takePage } from './core/base/page';
import { installPlainShadows } from './core/picture/casters';
import { fitCanvases, readSafeArea, watchRoom } from './core/picture/fit';
import { installShortShaders } from './core/picture/shortshaders';
import { takeRecording } from './films/recorder/asked';
import { setUpButtons } from './layers/buttons';
import { setUpChains } from './layers/chains';
import { setUpDisplay } from './layers/display';
import { setUpFrame } from './layers/frame';
import { setUpHearers } from './layers/hears';
import { setUpMenu } from './layers/menu';
import { publish, publishWorlds } from './layers/outside';
import { setUpRace } from './layers/race';
import { setUpSound } from './layers/sound';
import { setUpRules } from './layers/step';
import { gkConfig } from './online/config';
import { fetchPacker } from './online/friendcode';
import { GK_ACC_HASH } from './online/signinreturn';
import { initUser, site } from './online/site';
import { startInput } from './race/controls/input';
import { restoreHandling } from './race/model/handling';
import { startRecovery } from './race/recovery';
import { eraseOldRecords } from './race/rules/records';
import { restoreSettings } from './race/setup/settings';
import { restoreCamera } from './race/view/camera';
import { installLogDepth } from './race/view/prewarm';
import { CIRCUITS } from './track/model/circuits';
import { startAdmin } from './ui/admin/admin';
import { loadFonts } from './ui/base/fonts';
import { updateFullscreenButton } from './ui/base/fullscreen';
import { nextFrame } from './ui/base/idle';
import { check3D } from './ui/base/notice';
import { showScreen } from './ui/base/screens';
import { startFriends } from './ui/friends/afterrace';
import { followLinks } from './ui/friends/enter';
import { gkFeestVolgende } from './ui/friends/rewards';
import { tipToon } from './ui/garage/tip';
import { startInstall } from './ui/install/install';
import { startOnboarding } from './ui/onboarding/schedule';
import { playOpening } from './ui/opening';
import { startPause } from './ui/pause';
import { prijs } from './ui/picker/pickerstate';
import { startFromMenu } from './ui/picker/racestart';
import { startMeasuring } from './ui/settings/framemeter';
import { startGraphics } from './ui/settings/graphics';
import { startTools } from './ui/settings/speedtest';
import { startPanels } from './ui/start';
import { startPreview } from './ui/studio/carpreview';
import { startPainter } from './world/models/tv/studio';

/** The first stunt tracks: loaded only when the address asks for them. */
let stadium: typeof import('./layers/stadium') | null = null;
/** Films the game's own film: loaded only when somebody wants to. */
let record: (() => void) | null = null;
/** The menu comes first (ms). */
const CONFIG_DELAY = 1500;

/**
 * Everything that is set up before the menu shows, in this order: first what extends what, then
 * what the player owns and chose, then the page.
 */
const SET_UP: readonly (() => void)[] = [
  installLogDepth,
  installShortShaders,
  installPlainShadows,
  setUpChains,
  setUpRules,
  setUpRace,
  setUpFrame,
  setUpHearers,
  setUpButtons,
  setUpDisplay,
  setUpMenu,
  setUpSound,
  publish,
  () => stadium?.setUpStadium(),

  carriereInit,
  startFirstSteps,
  eraseOldRecords,
  restoreSettings,
  putTriedOnBack,
  restoreHandling,
  restoreCamera,
  () => record?.(),

  takePage,
  () => window.addEventListener('resize', fitPage),
  watchRoom,
  fitPage,
  startInput,
  startPanels,
  startPause,
  startRecovery,
  startGraphics,
  startMeasuring,
  startTools,
  startAdmin,
  startInstall,
  startFriends,
  // After the menu is there, which needs none of it; who comes back from signing in waits for it.
  () => setTimeout(gkConfig, GK_ACC_HASH ? 0 : CONFIG_DELAY),
];

function fitPage(): void {
  readSafeArea();
  fitCanvases();
}

/** A race that the address names, when there is such a circuit. */
function raceFromAddress(): void {
  const id = addressValue('circuit');
  dropAddressValue('circuit');
  if (id && CIRCUITS.some((c) => c.id === id)) void startFromMenu(id);
}

/** The opening is over. */
function menuBegins(): void {
  updateFullscreenButton();
  raceFromAddress();
  followLinks();
  gkFeestVolgende();
  tipToon();
  startOnboarding();
}

/**
 * What races and the picker need: it comes while the player looks at the first screen. Nothing of it is left
 * for later: once the server has a new version, a page that is open can't fetch the old one's programs.
 */
async function fetchRest(): Promise<void> {
  await Promise.all([publishWorlds(), import('./layers/stuntworld'), import('./layers/tables')]);
  // One can race without these.
  await Promise.allSettled([import('./ui/picker/tablecountry'), fetchPacker()]);
  startPainter();
}

/** Starts the game; `firstScreen` is told once there is something to see and press. */
export async function start(firstScreen: () => void): Promise<void> {
  await loadFonts();
  if (addressValue('stuntoud') === '1') stadium = await import('./layers/stadium');
  const recording = takeRecording();
  if (recording) {
    const { setUpRecorder } = await import('./films/recorder/setup');
    record = () => setUpRecorder(recording);
  }
  for (const work of SET_UP) work();
  await initUser();
  prijs.circuit = site.prize;
  // It has the page before the menu behind it shows. Nobody waits for the player here: until this
  // returns, any error means that the game can't start.
  const opening = playOpening().catch((fault) => {
    reportFault('opening', fault);
    document.getElementById('opening')?.remove();
  });
  showScreen('scr-start');
  firstScreen();
  // Whatever draws in 3D takes its time: the first screen shows before that.
  await nextFrame().then(nextFrame);
  startPreview();
  check3D();
  void opening.then(menuBegins);
  // A browser asks only once for a program: without these the page has to load again.
  await fetchRest();
}
