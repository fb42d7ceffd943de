/**
 * The backend client: the real one where an address and a key are built in and the page brings the
 * client library, else a stand-in to which nobody is signed in and every table is empty.
 */

export interface Antwoord {
  data: unknown;
  error: unknown;
  count: number;
}

/** A query; awaiting it gives the answer. */
export interface Vraag extends PromiseLike<Antwoord> {
  select(...a: unknown[]): Vraag;
  eq(...a: unknown[]): Vraag;
  gte(...a: unknown[]): Vraag;
  like(...a: unknown[]): Vraag;
  single(...a: unknown[]): Vraag;
  insert(...a: unknown[]): Vraag;
  catch(afhandeling: (fout: unknown) => unknown): Vraag;
}

export interface Client {
  auth: {
    getSession(): Promise<{ data: { session: unknown } }>;
    onAuthStateChange(luister: (...a: unknown[]) => void): void;
  };
  from(tabel: string): Vraag;
}

export interface Backend {
  url: string;
  anonKey: string;
}

const LEEG: Antwoord = { data: null, error: null, count: 0 };

function legeVraag(): Vraag {
  const zelf = () => vraag;
  const vraag: Vraag = {
    select: zelf,
    eq: zelf,
    gte: zelf,
    like: zelf,
    single: zelf,
    insert: zelf,
    catch: zelf,
    // biome-ignore lint/suspicious/noThenProperty: a query is awaited, as the real client's is
    then: (klaar, mis) => Promise.resolve(LEEG).then(klaar, mis),
  };
  return vraag;
}

export const offlineClient = (): Client => ({
  auth: {
    getSession: () => Promise.resolve({ data: { session: null } }),
    onAuthStateChange: () => {},
  },
  from: legeVraag,
});

/** The client for a backend, and whether it is a real one. */
export function maakClient(
  { url, anonKey }: Backend,
  bibliotheek: Window['supabase'],
): { client: Client; echt: boolean } {
  const ingevuld = url.startsWith('https://') && anonKey !== '' && !anonKey.startsWith('VUL_');
  if (ingevuld && bibliotheek) {
    try {
      return { client: bibliotheek.createClient(url, anonKey) as Client, echt: true };
    } catch (fout) {
      console.warn('backend', fout);
    }
  }
  return { client: offlineClient(), echt: false };
}

/** Address and public key of the backend, from the build settings. */
export const backend: Backend = {
  url: import.meta.env?.VITE_BACKEND_URL ?? '',
  anonKey: import.meta.env?.VITE_BACKEND_KEY ?? '',
};

/** Made by `startClient`; until then the stand-in. */
export let client: Client = offlineClient();
/** True only with a real backend. */
export let clientEcht = false;

export function startClient(): void {
  const gemaakt = maakClient(backend, globalThis.window?.supabase);
  client = gemaakt.client;
  clientEcht = gemaakt.echt;
}
