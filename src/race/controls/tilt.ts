/**
 * Steering by tilting the phone like a steering wheel. How it is held before the race and in a pause
 * counts as straight ahead. A phone whose sensors fall silent steers with the stick again.
 */
import { clamp } from '../../core/base/math';
import { type SettingChoice, storeSetting } from '../../core/base/settings';
import { store } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import { state } from '../model/state';
import type { RaceState } from '../model/types';
import { toonTouch } from '../setup/settings';

/** Nothing happens up to the first angle, full lock is at the second (degrees). */
const DEAD = 2.5;
const FULL = 22;
/** Share of the way to the new value in each step. */
const FOLLOWS = 0.45;
/** After so long without a sample the stick is back (ms). */
const SILENCE = 600;
/** Samples that the zero is the mean of. */
const ZERO_SAMPLES = 30;

const KEY = 'gk-sturen';
type Steering = 'stick' | 'kantel';

/** The stored choice, read once. */
let steering: Steering | undefined;
const gkSturen = (): Steering => (steering ??= store.read(KEY) === 'kantel' ? 'kantel' : 'stick');

/** What the sensors told. */
const gkKantel = {
  /** degrees to the right, in the screen's own orientation; null before the first sample */
  ruw: null as number | null,
  /** when that was (ms) */
  t: 0,
  /** what counts as straight, and of how many samples */
  nul: 0,
  nulN: 0,
  /** -1..1 */
  glad: 0,
};

const RAD = Math.PI / 180;
/** A phone that leans back turns as far as an upright one, up to this share of gravity in its screen. */
const LEANS = 0.7;

/**
 * How far the screen's right side hangs down (degrees), from the device's own angles. Taken from the
 * direction of gravity: the angles themselves jump when a phone is held upright.
 */
function tiltOf(beta: number, gamma: number, screen: number): number {
  const alongX = Math.cos(beta * RAD) * Math.sin(gamma * RAD);
  const alongY = Math.sin(beta * RAD);
  const down = { 90: alongY, 180: -alongX, 270: -alongY }[(screen + 360) % 360] ?? alongX;
  const inScreen = Math.max(LEANS, Math.hypot(alongX, alongY));
  return Math.asin(clamp(down / inScreen, -1, 1)) / RAD;
}

const gkSchermHoek = (): number =>
  globalThis.screen?.orientation?.angle ?? (Number(globalThis.orientation) || 0);

const waits = (race: RaceState | null): boolean =>
  !race || race.introT > 0 || race.countdown > 0 || race.pauze || race.raceDone;

/** Takes one sample of the sensors. */
export function tiltSample(
  beta: number | null,
  gamma: number | null,
  screen = gkSchermHoek(),
): void {
  if (beta === null || gamma === null) return;
  const k = tiltOf(beta, gamma, screen);
  gkKantel.ruw = k;
  gkKantel.t = performance.now();
  if (waits(state)) {
    gkKantel.nulN = Math.min(gkKantel.nulN + 1, ZERO_SAMPLES);
    gkKantel.nul += (k - gkKantel.nul) / gkKantel.nulN;
  } else gkKantel.nulN = 0;
}

/** The phone steers now; the stick and the pads are away. */
export const gkKantelAan = (): boolean =>
  gkKantel.ruw !== null &&
  toonTouch() &&
  gkSturen() === 'kantel' &&
  performance.now() - gkKantel.t < SILENCE;

/** -1..1 for the next step, or null while the phone doesn't steer. */
export function gkKantelStuur(): number | null {
  if (gkKantel.ruw === null || !gkKantelAan()) return null;
  const d = gkKantel.ruw - gkKantel.nul;
  const s = Math.sign(d) * clamp((Math.abs(d) - DEAD) / (FULL - DEAD), 0, 1);
  gkKantel.glad += (s - gkKantel.glad) * FOLLOWS;
  return Math.abs(gkKantel.glad) < 0.02 ? 0 : gkKantel.glad;
}

interface AsksFirst {
  requestPermission?: () => Promise<unknown>;
}

const sensors = (): AsksFirst | undefined =>
  (globalThis as { DeviceOrientationEvent?: AsksFirst }).DeviceOrientationEvent;

/** Whether the device has such sensors at all. */
export const canTilt = (): boolean => sensors() !== undefined;

/** Some phones ask the player, once a visit, and only in answer to a press. */
const askSensors = (): void => {
  if (gkSturen() === 'kantel')
    sensors()
      ?.requestPermission?.()
      .catch(() => {});
};

/** The press that starts a race isn't over yet: its end may ask. */
export const askWithThisPress = (): void => {
  if (gkSturen() === 'kantel' && toonTouch() && sensors()?.requestPermission)
    document.addEventListener('click', askSensors, { once: true, capture: true });
};

function gkZetSturen(word: string): void {
  steering = word === 'kantel' ? 'kantel' : 'stick';
  gkKantel.nulN = 0;
  askSensors();
  storeSetting(KEY, steering);
}

const names: Readonly<Record<Steering, () => string>> = {
  stick: () => 'Joystick',
  kantel: () => gkT('Kantelen', 'Tilt', 'Neigen', 'Inclinar'),
};

/** How a phone steers. */
export const STEERING: SettingChoice = {
  name: 'sturen',
  title: () =>
    gkT('Sturen op telefoon', 'Steering on phone', 'Lenken am Handy', 'Dirección en móvil'),
  options: () => [
    { value: 'stick', tekst: names.stick() },
    { value: 'kantel', tekst: names.kantel() },
  ],
  value: gkSturen,
  choose: gkZetSturen,
  explain: () =>
    gkSturen() === 'kantel'
      ? gkT(
          'Kantel je telefoon naar links of rechts, als een stuur. Zoals je hem vasthoudt tijdens het aftellen, rijd je rechtdoor.',
          'Tilt your phone left or right like a steering wheel. The way you hold it during the countdown is straight ahead.',
          'Neige dein Handy nach links oder rechts wie ein Lenkrad. Wie du es beim Countdown hältst, fährst du geradeaus.',
          'Inclina el móvil a izquierda o derecha como un volante. Tal como lo sujetas en la cuenta atrás vas recto.',
        )
      : gkT(
          'Sturen met de joystick links onderin.',
          'Steer with the joystick at the bottom left.',
          'Lenken mit dem Joystick unten links.',
          'Gira con el joystick abajo a la izquierda.',
        ),
};

/** Listens to the sensors; once, when the page is ready. */
export const startTilt = (): void =>
  window.addEventListener('deviceorientation', ({ beta, gamma }) => tiltSample(beta, gamma));
