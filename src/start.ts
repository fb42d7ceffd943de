import { carriereInit } from './career/career';
import { zetGepastTerug } from './career/garagecar';
import { adresWaarde } from './core/address';
import { fitCanvases } from './core/fit';
import { neemPagina } from './core/page';
import { setUpButtons } from './layers/buttons';
import { setUpChains } from './layers/chains';
import { setUpDisplay } from './layers/display';
import { setUpFrame } from './layers/frame';
import { setUpHearers } from './layers/hears';
import { setUpMenu } from './layers/menu';
import { publiceer } from './layers/outside';
import { setUpRace } from './layers/race';
import { setUpSound } from './layers/sound';
import { setUpRules } from './layers/step';
import { startInvoer } from './race/controls/input';
import { herstelRijgevoel } from './race/model/handling';
import { wisOudeRecords } from './race/rules/records';
import { herstelKeuze } from './race/setup/settings';
import { herstelCamera } from './race/view/camera';
import { installeerLogDiepte } from './race/view/prewarm';
import { CIRCUITS } from './track/circuits';
import { laadLetters } from './ui/fonts';
import { startOpening } from './ui/opening';
import { startPauze } from './ui/pause';
import { startRace } from './ui/racestart';
import { showScreen } from './ui/screens';
import { startSchermen } from './ui/start';

/**
 * Everything that is set up before the menu shows, in this order: first what extends what, then
 * what the player owns and chose, then the page.
 */
const OPZET: readonly (() => void)[] = [
  installeerLogDiepte,
  setUpChains,
  setUpRules,
  setUpRace,
  setUpFrame,
  setUpHearers,
  setUpButtons,
  setUpDisplay,
  setUpMenu,
  setUpSound,
  publiceer,

  carriereInit,
  wisOudeRecords,
  herstelKeuze,
  zetGepastTerug,
  herstelRijgevoel,
  herstelCamera,

  neemPagina,
  () => window.addEventListener('resize', fitCanvases),
  fitCanvases,
  startInvoer,
  startSchermen,
  startPauze,
];

/** A race that the address names, when there is such a circuit. */
function raceUitAdres(): void {
  const id = adresWaarde('circuit');
  if (id && CIRCUITS.some((c) => c.id === id)) void startRace(id);
}

export async function start(): Promise<void> {
  await laadLetters();
  for (const werk of OPZET) werk();
  showScreen('scr-start');
  try {
    startOpening(raceUitAdres);
  } catch (fout) {
    console.warn('Openingsfilm kon niet starten:', fout);
    document.getElementById('opening')?.remove();
    raceUitAdres();
  }
}
