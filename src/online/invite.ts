/** Invites to somebody whose mail address or number the player types. */
import { gk154Zet } from '../career/firststeps';
import { isRecord, readJson, store } from '../core/base/storage';
import { currentLanguage } from '../core/base/text';
import { accounts } from './accounts';
import { GK_NET, gkNetFetch, gkOnlineAan, onlineBlock } from './config';

/** Whom this device invited, as digests. */
const INVITED = 'gk-v161';
const REMEMBERED = 200;
const LONGEST_ADDRESS = 120;
/** Longest wait for the mail to go out (ms). */
const WAIT = 15_000;

/** A mail address in small letters, or null. */
export function gk161Mail(text: string): string | null {
  const mail = text.trim().toLowerCase();
  const valid = /^[a-z0-9._%+'-]+@([a-z0-9-]+\.)+[a-z]{2,}$/.test(mail);
  return valid && mail.length <= LONGEST_ADDRESS ? mail : null;
}

/** A mobile number with its country, such as "+31612345678", or null. Without one it's Dutch. */
export function gk161Tel(text: string): string | null {
  if (/[a-z@]/i.test(text)) return null;
  const number = text
    .replace(/[\s\-()./]/g, '')
    .replace(/^00(?=\d+$)/, '+')
    .replace(/^0(?=\d{9}$)/, '+31')
    .replace(/^(?=6\d{8}$)/, '+31');
  if (!/^\+\d{8,15}$/.test(number)) return null;
  return number.startsWith('+31') && number.length !== 12 ? null : number;
}

/** What is being typed; with a question mark while it isn't complete. */
export type InviteKind = 'mail' | 'tel' | 'mail?' | 'tel?' | '';

export function gk161Soort(text: string): InviteKind {
  if (gk161Mail(text)) return 'mail';
  if (gk161Tel(text)) return 'tel';
  if (text.includes('@')) return 'mail?';
  return text.length >= 4 && /^[\s\d+\-()./]+$/.test(text) ? 'tel?' : '';
}

function gk161Hash(key: string): string {
  let h = 5381;
  for (let i = 0; i < key.length; i++) h = (Math.imul(h, 33) + key.charCodeAt(i)) >>> 0;
  return h.toString(36);
}

/** Remembers a recipient; answers whether it is a new one, which alone is rewarded. */
export function gk161Beloon(recipient: string): boolean {
  const record = readJson(INVITED);
  const known: unknown[] = isRecord(record) && Array.isArray(record.naar) ? record.naar : [];
  const hash = gk161Hash(recipient);
  const fresh = !known.includes(hash);
  if (fresh) store.write(INVITED, JSON.stringify({ naar: [...known, hash].slice(-REMEMBERED) }));
  gk154Zet('gedeeld', 1);
  return fresh;
}

/** Whether this server sends mails. */
export function mailsInvites(): boolean {
  const online = onlineBlock(GK_NET.cfg);
  return online !== null && online.uitnodigingen !== false;
}

/** Has the server mail a challenge. Answers why it didn't, or null when it did. */
export async function gk161Verstuur(
  email: string,
  code: string,
  naam: string,
  baan: string,
  tijd: string,
): Promise<string | null> {
  const online = await gkOnlineAan();
  if (!online) return '';
  const { supabaseUrl, supabaseKey } = online;
  const reply = await gkNetFetch(
    `${supabaseUrl}/functions/v1/uitnodiging`,
    {
      method: 'POST',
      headers: {
        apikey: supabaseKey,
        Authorization: `Bearer ${(await accounts?.token()) ?? supabaseKey}`,
        'Content-Type': 'application/json',
      },
      body: JSON.stringify({ email, code, naam, baan, tijd, taal: currentLanguage() }),
    },
    WAIT,
  );
  const answer: unknown = JSON.parse(reply.text);
  if (isRecord(answer) && answer.ok === true) return null;
  return isRecord(answer) ? String(answer.reden ?? '') : '';
}
