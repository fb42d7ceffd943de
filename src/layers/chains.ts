/** Every function that a later feature extends, innermost layer first. */
import { economie } from '../career/carprices';
import { challengeCircuits, runningChallenge } from '../career/challenge';
import { cosActief } from '../career/cosmetics';
import { gkMerkF, runningCup } from '../career/cups';
import { raceType } from '../career/garagecar';
import { pay } from '../career/purchase';
import { slotenAan } from '../career/stars';
import { pkFactoren, raceBoosts, STOCK_BOOSTS } from '../career/tuning';
import { circuitBeschikbaar } from '../career/unlock';
import { playerLook } from '../cars/racecar';
import { cityLight } from '../city/circuits';
import { layerOn } from '../core/base/address';
import { keuze } from '../core/base/settings';
import { isRecord } from '../core/base/storage';
import { brandFilm } from '../films/brand/state';
import { payHere } from '../online/accounts';
import { GK_NET } from '../online/config';
import { paySite, siteCircuits, siteOpens } from '../online/site';
import { bootRace, goToScreen } from '../race/boot';
import { raisedTo, rivalRef } from '../race/driving/rivalcar';
import { state } from '../race/model/state';
import { rivalType } from '../race/setup/grid';
import { ownTruckFactors } from '../stunt/race/owntruck';
import { greenerGround } from '../track/land/lawn';
import { cityEvening, regenThema, themeFor } from '../track/model/themes';
import { photoRain, photoSky, photoTheme } from '../track/sky/photosky';
import { buildSkyMesh } from '../track/sky/sky';
import { viewingTour } from '../ui/admin/viewing';
import { showNotice } from '../ui/base/notice';
import { showScreen } from '../ui/base/screens';
import { withLoadingScreen } from '../ui/picker/racestart';
import { replaceCopies } from '../world/base/scatter';
import { boulders, trees } from '../world/models/swaps';

/**
 * Where one function is extended more than once, the order of the lines decides. The layer added
 * last is asked first, and the earlier ones run only if it calls inner. For raceType the film is
 * asked before the viewing tour and the tour before the cup, so a film shows keuze.type even with
 * a cup running. Moving a line changes who wins.
 */
export function setUpChains(): void {
  if (layerOn('v189')) themeFor.extend('greener ground', greenerGround);
  themeFor.extend('photographed skies', photoTheme);
  themeFor.extend('cities', cityLight);
  themeFor.extend('evening cities', cityEvening);
  regenThema.extend('photographed skies', photoRain);
  buildSkyMesh.extend('photographed skies', photoSky);
  raceType.extend('cup', (inner) => () => runningCup()?.auto ?? inner());
  rivalType.extend('cup', (inner) => (type) => runningCup()?.auto ?? inner(type));
  raceBoosts.extend('cup', (inner) => () => (runningCup() ? STOCK_BOOSTS : inner()));
  // Without a state, on a path without s3, or when ownTruckFactors gives nothing, the || falls
  // through to inner.
  pkFactoren.extend(
    'own monster truck',
    (inner) => () => (state?.path.s3 && ownTruckFactors()) || inner(),
  );
  // A running cup never calls inner, so it also hides the truck's factors from the layer before.
  // Without a state the weather counts as dry.
  pkFactoren.extend('cup', (inner) => () => {
    const cup = runningCup();
    return cup ? gkMerkF(cup.auto, state?.weer === 'regen') : inner();
  });
  // Rivals are measured with the same gkMerkF as the player in a cup, but the weather comes from
  // the race handed in, not from the shared state.
  rivalRef.extend('cup', (inner) => (race) => {
    const cup = runningCup();
    return cup ? gkMerkF(cup.auto, race.weer === 'regen') : inner(race);
  });
  // Today's challenge is for everybody: nothing is closed, and nobody's car is too slow.
  slotenAan.extend('challenge', (inner) => () => !runningChallenge() && inner());
  // Lies around the cup and the truck, so raisedTo starts from whatever factors they gave.
  pkFactoren.extend('challenge', (inner) => () => {
    const task = runningChallenge();
    return task ? raisedTo(inner(), task.niveau, task.circuit) : inner();
  });
  slotenAan.extend('viewing tour', (inner) => () => !viewingTour() && inner());
  raceType.extend('viewing tour', (inner) => () => (viewingTour() ? keuze.type : inner()));
  // The game's own film shows what its player still has to win.
  raceType.extend('own film', (inner) => () => (brandFilm.now ? keuze.type : inner()));
  circuitBeschikbaar.extend('own film', (inner) => (id) => brandFilm.now !== null || inner(id));
  challengeCircuits.extend('car website', (inner) => () => siteCircuits() ?? inner());
  // Outermost, so it can still close what the film opened: with a film on and siteOpens(id) false
  // the answer is false. The film's own || only lifts the locks further in.
  circuitBeschikbaar.extend('car website', (inner) => (id) => siteOpens(id) && inner(id));
  pay.extend('accounts on their way', (inner) => (what) => payHere(what, inner, showNotice));
  // The inner that paySite receives is the accounts step above, not the bare pay.
  pay.extend('car website', (inner) => (purchase) => paySite(purchase, inner));
  economie.extend('remote configuration', (inner) => () => {
    // The remote record replaces the inner one whole. Nothing is merged, so a field it lacks isn't
    // filled in from inner here.
    const told = GK_NET.cfg?.economie;
    return isRecord(told) ? told : inner();
  });
  playerLook.extend('own looks', () => () => cosActief(true));

  replaceCopies.extend('boulders', boulders);
  replaceCopies.extend('trees', trees);

  goToScreen.extend('screens', () => showScreen);
  bootRace.extend('loading cover', withLoadingScreen);
}
