/** What an account is called, and its answer to the question about age. */
import { changeSettings, keuze } from '../core/base/settings';
import { isRecord, readJson, store } from '../core/base/storage';
import { cleanName, gkSpelerNaam } from './backend';
import { ACCOUNT_CHANGED, type AccountProfile, GK_ACC, gkAccUid, gkRestAcc } from './session';

/** What a player says of themselves before the account is there. */
export interface AgeAnswer {
  /** 16 or older */
  oud: boolean;
  /** younger, and a parent agrees */
  ouder: boolean;
  naam: string;
}

/** The answer waits here while the player is at Google, or until a mail is opened. */
const BEFORE = 'gk-acc-voor';

export const keepAnswer = (answer: AgeAnswer): void => store.write(BEFORE, JSON.stringify(answer));
/** The next one to sign in on this device is somebody else. */
export const forgetAnswer = (): void => store.erase(BEFORE);

function keptAnswer(): AgeAnswer | null {
  const kept = readJson(BEFORE);
  if (!isRecord(kept)) return null;
  return {
    oud: kept.oud === true,
    ouder: kept.ouder === true,
    naam: typeof kept.naam === 'string' ? kept.naam : '',
  };
}

function profileOf(reply: unknown): AccountProfile | null {
  const row: unknown = Array.isArray(reply) ? reply[0] : null;
  if (!isRecord(row) || typeof row.weergavenaam !== 'string') return null;
  return {
    weergavenaam: row.weergavenaam,
    leeftijd_ok: row.leeftijd_ok === true,
    ouder_ok: row.ouder_ok === true,
  };
}

function setProfile(profile: AccountProfile | null): void {
  GK_ACC.profiel = profile;
  ACCOUNT_CHANGED.run();
}

/** Writes the account's profile; its name becomes the player's. */
export async function gkAccProfielOpslaan(
  name: string,
  oud: boolean,
  ouder: boolean,
): Promise<AccountProfile> {
  const clean = cleanName(name);
  const weergavenaam = clean.length >= 2 ? clean : gkSpelerNaam();
  const row = { id: gkAccUid(), weergavenaam, leeftijd_ok: oud, ouder_ok: ouder };
  const reply = await gkRestAcc('profiles?on_conflict=id', {
    method: 'POST',
    headers: { Prefer: 'resolution=merge-duplicates,return=representation' },
    body: JSON.stringify(row),
  });
  const profile = profileOf(reply) ?? row;
  setProfile(profile);
  if (keuze.naam !== profile.weergavenaam) changeSettings({ naam: profile.weergavenaam });
  return profile;
}

/**
 * Reads the profile after a sign-in; a new account gets one from what was told at its sign-up, else
 * from what was answered on this device. False when the player has yet to be asked.
 */
export async function completeProfile(told: Record<string, unknown>): Promise<boolean> {
  const id = encodeURIComponent(gkAccUid() ?? '');
  setProfile(
    profileOf(await gkRestAcc(`profiles?id=eq.${id}&select=weergavenaam,leeftijd_ok,ouder_ok`)),
  );
  const { profiel } = GK_ACC;
  if (!profiel?.leeftijd_ok && !profiel?.ouder_ok) {
    const own = {
      oud: told.leeftijd_ok === true,
      ouder: told.ouder_ok === true,
      naam: typeof told.naam === 'string' ? told.naam : '',
    };
    const answer = own.oud || own.ouder ? own : keptAnswer();
    if (!answer?.oud && !answer?.ouder) return false;
    await gkAccProfielOpslaan(answer.naam, answer.oud, answer.ouder);
  }
  forgetAnswer();
  return true;
}
