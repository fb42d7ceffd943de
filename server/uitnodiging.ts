/**
 * Mails a friend's challenge. This server runs it, and so does the hosted service, as its function
 * "uitnodiging": therefore it imports nothing. Text and link are its own, the circuit and the time come
 * from the challenge itself; a caller adds no more than a name, or strangers would send what they like.
 */
export interface InviteHost {
  /** the caller's account, null for a guest */
  account: string | null;
  /** network address of the caller */
  place: string;
  /** where the game is played */
  page: string;
  /** calls a procedure of the database */
  ask(procedure: string, args: Record<string, unknown>): Promise<unknown>;
  /** false only when there is certainly no such domain */
  domainExists(domain: string): Promise<boolean>;
  send(mail: { to: string; subject: string; html: string }): Promise<unknown>;
}

const LONGEST_NAME = 18;
const LONGEST_CODE = 190_000;
/** The shortest lap that can be raced (bytes). */
const SHORTEST_LAP = 40;
/**
 * A code that unpacks to more is none: a lap of an hour is half as long. Nor is one that says more before
 * its lap begins (bytes).
 */
const MOST_BYTES = 2 ** 19;
const LONGEST_HEADER = 1000;

type Words = {
  someone: string;
  challenges: (name: string) => string;
  lap: (circuit: string, time: string) => string;
  ghost: string;
  button: string;
  why: string;
};

const WORDS: Record<string, Words> = {
  nl: {
    someone: 'Een vriend',
    challenges: (name) => `${name} daagt je uit in Grimmox Korvel 868!`,
    lap: (circuit, time) => `Snelste ronde op ${circuit}: ${time}. Ben jij sneller?`,
    ghost: 'Je racet in je browser tegen de geest-auto van je vriend. Gratis, zonder account.',
    button: 'Neem de uitdaging aan',
    why: 'Je krijgt deze ene mail omdat een speler je adres invulde. We bewaren het niet.',
  },
  en: {
    someone: 'A friend',
    challenges: (name) => `${name} challenges you in Grimmox Korvel 868!`,
    lap: (circuit, time) => `Fastest lap on ${circuit}: ${time}. Are you faster?`,
    ghost: 'You race your friend’s ghost car in your browser. Free, without an account.',
    button: 'Take up the challenge',
    why: 'You get this one e-mail because a player typed your address. We don’t keep it.',
  },
  de: {
    someone: 'Ein Freund',
    challenges: (name) => `${name} fordert dich in Grimmox Korvel 868 heraus!`,
    lap: (circuit, time) => `Schnellste Runde auf ${circuit}: ${time}. Bist du schneller?`,
    ghost: 'Du fährst im Browser gegen das Geisterauto deines Freundes. Kostenlos, ohne Konto.',
    button: 'Herausforderung annehmen',
    why: 'Du bekommst diese eine Mail, weil ein Spieler deine Adresse eingegeben hat. Wir speichern sie nicht.',
  },
  es: {
    someone: 'Un amigo',
    challenges: (name) => `¡${name} te reta en Grimmox Korvel 868!`,
    lap: (circuit, time) => `Vuelta más rápida en ${circuit}: ${time}. ¿Eres más rápido?`,
    ghost: 'Corres en tu navegador contra el coche fantasma de tu amigo. Gratis y sin cuenta.',
    button: 'Acepta el reto',
    why: 'Recibes este único correo porque un jugador escribió tu dirección. No la guardamos.',
  },
};

const isRecord = (v: unknown): v is Record<string, unknown> =>
  typeof v === 'object' && v !== null && !Array.isArray(v);

const textOf = (v: unknown): string => (typeof v === 'string' ? v : '');

/** Circuit and lap time (ms) that a challenge names; null when it is none. */
async function readCode(code: string): Promise<{ circuit: string; ms: number } | null> {
  if (code.length > LONGEST_CODE || !/^GT1[\w-]+$/.test(code)) return null;
  try {
    const text = atob(code.slice(3).replaceAll('-', '+').replaceAll('_', '/'));
    // Uint8Array.from takes twenty times as long.
    const packed = new Uint8Array(text.length);
    for (let i = 0; i < text.length; i++) packed[i] = text.charCodeAt(i);
    const stream = new Blob([packed]).stream().pipeThrough(new DecompressionStream('deflate-raw'));
    // Only the beginning is kept: many can come at once.
    const begin = new Uint8Array(2 + LONGEST_HEADER);
    let size = 0;
    for (const reader = stream.getReader(); ; ) {
      const { done, value } = await reader.read();
      if (done) break;
      if (size < begin.length) begin.set(value.subarray(0, begin.length - size), size);
      size += value.length;
      if (size > MOST_BYTES) {
        await reader.cancel();
        return null;
      }
    }
    const end = 2 + begin[0] + 256 * begin[1];
    if (end > begin.length) return null;
    const header = JSON.parse(new TextDecoder().decode(begin.subarray(2, end)));
    const { c, l } = header;
    if (typeof c !== 'string' || typeof l !== 'number' || !(l > 0 && l < 3600)) return null;
    return size >= end + SHORTEST_LAP ? { circuit: c, ms: Math.round(1000 * l) } : null;
  } catch {
    return null;
  }
}

/** A name that can't lead anywhere: no markup, no line breaks, nothing like an address. */
function nameOf(value: unknown): string {
  const name = textOf(value)
    .replace(/[<>\p{Cc}\u2028\u2029]/gu, ' ')
    .trim()
    .slice(0, LONGEST_NAME);
  return /[@/\\:]|\S\.\S|www/i.test(name) ? '' : name;
}

const escaped = (text: string): string =>
  text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);

const timeOf = (ms: number): string => {
  const hundredths = Math.round(ms / 10);
  const two = (n: number): string => String(n).padStart(2, '0');
  return `${Math.floor(hundredths / 6000)}:${two(Math.floor(hundredths / 100) % 60)}.${two(hundredths % 100)}`;
};

function mailText(w: Words, subject: string, lap: string, link: string): string {
  return `<!doctype html><html><head><meta charset="utf-8"><title>${escaped(subject)}</title></head>
<body style="margin:0;padding:32px 16px;background:#0e0507;font-family:sans-serif;color:#fff1e3;text-align:center">
<div style="max-width:480px;margin:auto;padding:28px;border-radius:14px;background:#200b0e">
<h1 style="margin:0 0 12px;font-size:26px;font-style:italic">🏁 ${escaped(subject)}</h1>
<p style="font-size:18px;color:#ffc247"><b>${escaped(lap)}</b></p>
<p style="color:#e0bfb1">${w.ghost}</p>
<p style="margin:28px 0"><a href="${escaped(link)}" style="padding:14px 28px;border-radius:5px;background:#ff5a1a;color:#fff;font-weight:bold;text-decoration:none">${w.button}</a></p>
<p style="font-size:13px;color:#d0ada0">${w.why}</p>
</div></body></html>`;
}

/** Answers `{ ok: true }`, or why not in `reden`. */
async function sendInvite(body: unknown, host: InviteHost): Promise<string | null> {
  if (!isRecord(body)) return 'code';
  const to = textOf(body.email).trim().toLowerCase();
  if (to.length > 120 || !/^[a-z0-9._%+'-]+@([a-z0-9-]+\.)+[a-z]{2,}$/.test(to)) return 'adres';
  const code = textOf(body.code);
  const lap = await readCode(code);
  if (!lap) return 'code';
  if (!(await host.domainExists(to.slice(to.indexOf('@') + 1)))) return 'domein';
  const answer = await host.ask('gk_uitnodiging', {
    p_account: host.account,
    p_plek: host.place,
    p_naar: to,
    p_circuit: lap.circuit,
    p_ms: lap.ms,
  });
  if (!isRecord(answer) || !isRecord(answer.baan))
    return isRecord(answer) ? String(answer.reden) : 'fout';
  const language = Object.hasOwn(WORDS, textOf(body.taal)) ? textOf(body.taal) : 'nl';
  const w = WORDS[language];
  const subject = w.challenges(nameOf(body.naam) || w.someone);
  const text = w.lap(String(answer.baan[language]), timeOf(lap.ms));
  try {
    const html = mailText(w, subject, text, `${host.page}#vriend=${code}`);
    await host.send({ to, subject, html });
  } catch (error) {
    await host.ask('gk_uitnodiging_terug', { p_naar: to });
    console.error('invite:', error instanceof Error ? error.message : error);
    return 'fout';
  }
  return null;
}

export async function invite(request: Request, host: InviteHost): Promise<Response> {
  const body = await request.json().catch(() => null);
  const reden = await sendInvite(body, host);
  return Response.json(reden ? { ok: false, reden } : { ok: true });
}

/** What the hosted service offers its functions. */
interface Service {
  env: { get(name: string): string | undefined };
  serve(answer: (request: Request) => Promise<Response>): void;
  resolveDns(domain: string, kind: 'MX' | 'A'): Promise<unknown[]>;
}

async function hostedInvite(service: Service, request: Request): Promise<Response> {
  const headers = {
    'access-control-allow-origin': '*',
    'access-control-allow-headers': 'apikey, authorization, content-type',
  };
  if (request.method === 'OPTIONS') return new Response(null, { status: 204, headers });
  const setting = (name: string): string => service.env.get(name) ?? '';
  const [url, key] = [setting('SUPABASE_URL'), setting('SUPABASE_SERVICE_ROLE_KEY')];
  const caller = { apikey: key, authorization: request.headers.get('authorization') ?? '' };
  const user = await fetch(`${url}/auth/v1/user`, { headers: caller });
  const host: InviteHost = {
    account: user.ok ? (await user.json()).id : null,
    place: request.headers.get('x-forwarded-for')?.split(',')[0] ?? '',
    page: setting('GAME_URL'),
    async ask(procedure, args) {
      const reply = await fetch(`${url}/rest/v1/rpc/${procedure}`, {
        method: 'POST',
        headers: {
          apikey: key,
          authorization: `Bearer ${key}`,
          'content-type': 'application/json',
        },
        body: JSON.stringify(args),
      });
      return reply.status === 200 ? reply.json() : null;
    },
    domainExists: (domain) =>
      service.resolveDns(domain, 'MX').then(
        (found) => found.length > 0,
        () => true,
      ),
    async send(mail) {
      const library: string = 'npm:nodemailer@7';
      const { createTransport } = (await import(/* @vite-ignore */ library)).default;
      return createTransport(setting('SMTP_URL')).sendMail({ from: setting('MAIL_FROM'), ...mail });
    },
  };
  const answer = await invite(request, host);
  for (const [name, value] of Object.entries(headers)) answer.headers.set(name, value);
  return answer;
}

// The hosted service runs this file by itself; elsewhere there is no such object.
const service = (globalThis as { Deno?: Service }).Deno;
service?.serve((request) => hostedInvite(service, request));
