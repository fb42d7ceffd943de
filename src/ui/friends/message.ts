/** The message that brings a lap to a friend, and the ways to send it. */
import { gk154Zet } from '../../career/firststeps';
import { pageForFriends } from '../../core/base/platform';
import { changeSettings, keuze } from '../../core/base/settings';
import { __t, formatTime, gkT } from '../../core/base/text';
import { lapToShare, maakVriendCode, shortName, someFriend } from '../../online/friendcode';
import { circuitById } from '../../track/model/circuits';

const TITLE = 'Grimmox Korvel 868';

/** The link that opens a challenge; empty where the game has no address for others. */
export function gk154DeelLink(code: string): string {
  const page = pageForFriends();
  return page && `${page}#vriend=${code}`;
}

/** What the name field says is the player's name from now on. */
export function takeName(typed: string): string {
  const name = shortName(typed);
  if (name && name !== keuze.naam) changeSettings({ naam: name });
  return name;
}

/** What a friend reads: who challenges them, on which circuit, and with which lap. */
export function challengeText(circuit: string, name: string, flag = ''): string {
  const lap = lapToShare(circuit)?.lengte ?? 0;
  const challenges = gkT(
    ' daagt je uit in ',
    ' challenges you in ',
    ' fordert dich heraus in ',
    ' te reta en ',
  );
  const fastest = gkT(
    ', mijn snelste ronde: ',
    ', my fastest lap: ',
    ', meine schnellste Runde: ',
    ', mi vuelta más rápida: ',
  );
  return `${name || someFriend()}${challenges}${TITLE}! ${flag}${__t(circuitById(circuit).naam)}${fastest}${formatTime(lap)}. `;
}

/** How a friend gets in: by the link, or else with the code. */
export const wayIn = (code: string, link = gk154DeelLink(code)): string =>
  link ||
  gkT(
    'Plak deze code in de game bij Tijden & vrienden: ',
    'Paste this code in the game under Times & friends: ',
    'Füge diesen Code im Spiel unter Zeiten & Freunde ein: ',
    'Pega este código en el juego, en Tiempos y amigos: ',
  ) + code;

/** The whole message; fails when there is no lap to share. */
async function makeMessage(circuit: string, name: string): Promise<string> {
  const code = await maakVriendCode(circuit, name);
  if (!code) throw new Error('geen geest');
  return challengeText(circuit, name) + wayIn(code);
}

const copied = (): string =>
  gkT(
    '✓ Gekopieerd, plak het in WhatsApp of een ander bericht',
    '✓ Copied, paste it in WhatsApp or another message',
    '✓ Kopiert, füge es in WhatsApp oder eine andere Nachricht ein',
    '✓ Copiado, pégalo en WhatsApp u otro mensaje',
  );

const isShared = (): void => void gk154Zet('gedeeld', 1);

/** How the message went out: what to tell the player, and a text that he has to copy himself. */
export interface SentMessage {
  tekst: string;
  fault?: true;
  copy?: string;
}

/** Copies the message for the player, or hands it over where the browser doesn't. */
export async function copyChallenge(circuit: string, name: string): Promise<SentMessage> {
  const message = await makeMessage(circuit, name);
  isShared();
  try {
    await navigator.clipboard.writeText(message);
    return { tekst: copied() };
  } catch {
    return {
      tekst: gkT(
        'Selecteer en kopieer de tekst hieronder.',
        'Select and copy the text below.',
        'Markiere und kopiere den Text unten.',
        'Selecciona y copia el texto de abajo.',
      ),
      copy: message,
    };
  }
}

/** Hands the message to the device's own list of apps, where it has one. */
export async function shareChallenge(circuit: string, name: string): Promise<SentMessage> {
  if (!navigator.share) return copyChallenge(circuit, name);
  const text = await makeMessage(circuit, name);
  try {
    await navigator.share({ title: TITLE, text });
  } catch (error) {
    // The player changed his mind.
    if (error instanceof DOMException && error.name === 'AbortError') return { tekst: '' };
    return copyChallenge(circuit, name);
  }
  isShared();
  return { tekst: '✓' };
}
