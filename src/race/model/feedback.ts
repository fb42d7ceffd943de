/**
 * What the player sees and feels of a moment in the race: the one message in the middle of the
 * screen, and the shaking camera. Everybody who tells something goes through here.
 */
import type { AsideNote, RaceMessage, RaceState } from './types';

/** News of a lap can't be pushed aside before it has this much of its time left (s). */
const READ = 1;

/** A message and its small line, or two such lines. */
const both = (first = '', second = ''): string => [first, second].filter(Boolean).join(' · ');

/**
 * Shows a message. What the player has just asked for, and a message without a kind, shows at once.
 * News of a lap does too, and takes along the small line of other such news that has just come up.
 * A passing moment waits for nobody: while the news is being read it is left out, or, when it
 * `joins`, its small line is added to the news.
 */
export function showMessage(race: RaceState, message: RaceMessage, joins = false): void {
  const { brief } = race.kind;
  const { tekst, sub, at, kleur = '#fff' } = message;
  if (brief && at) {
    noteAside(race, { at, tekst: both(tekst, sub), t: message.t, kleur });
    return;
  }
  const share = brief ?? 1;
  const next = { ...message, t: share * message.t };
  const now = race.melding;
  const fresh = now?.kind === 'lap' && now.t > share * READ ? now : null;
  if (!fresh || !message.kind) race.melding = next;
  else if (message.kind === 'lap') race.melding = { ...next, sub: both(fresh.sub, sub) };
  else if (joins) race.melding = { ...fresh, sub: both(fresh.sub, sub) };
}

/** Tells what happens all the time where it belongs, and leaves the middle of the screen free. */
export function noteAside(race: RaceState, note: AsideNote): void {
  race.aside = [...race.aside.filter(({ at }) => at !== note.at), note];
}

/** Shakes the camera, 0..1. A stronger shake that is still dying out goes on. */
export function shakeCamera(race: RaceState, strength: number): void {
  race.shake = Math.max(race.shake, Math.min(1, strength));
}
