/** Mails with a link. Their texts in `mails/` are written as the hosted service takes them too. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createTransport } from 'nodemailer';

export type LinkKind = 'signup' | 'recovery';

export interface Mail {
  to: string;
  subject: string;
  html: string;
}

/** A mail server that takes longer hangs; the game waits 10 s for its answer (ms). */
const SENDING = 6000;

export type SendMail = (mail: Mail) => Promise<unknown>;

export function mailer(smtpUrl: string, from: string): SendMail {
  const transport = createTransport(smtpUrl);
  return (mail) => transport.sendMail({ from, ...mail, signal: AbortSignal.timeout(SENDING) });
}

const CHOICE = /\{\{ (?:else )?(?:if eq \.Data\.taal "(\w+)"|else) \}\}([^{]*)/g;

/** A mail's text in a language, English by default. */
const textOf = (kind: LinkKind, language: unknown): string =>
  readFileSync(join(import.meta.dirname, `mails/${kind}.html`), 'utf8').replace(
    /\{\{ if .*?\{\{ end \}\}/g,
    (choice) => {
      const texts = [...choice.matchAll(CHOICE)];
      return (texts.find(([, code]) => code === language) ?? texts.at(-1)!)[2];
    },
  );

export function linkMail(kind: LinkKind, to: string, link: string, language: unknown): Mail {
  const html = textOf(kind, language).replace('{{ .ConfirmationURL }}', () =>
    link.replaceAll('&', '&amp;'),
  );
  return { to, html, subject: /<title>(.*)<\/title>/.exec(html)![1] };
}

/**
 * What a mail's link shows: the same words with a button, since mail services open links before their
 * owner does. It sends itself to its own address, so nothing from outside stands in it.
 */
export const buttonPage = (kind: LinkKind, language: unknown): string =>
  textOf(kind, language)
    .replace('<meta ', '<meta name="viewport" content="width=device-width">\n    <meta ')
    .replace(
      /<a href="[^"]*" style="(.*?)<\/a>/,
      '<button style="border:0;font:inherit;$1</button>',
    )
    .replace(/<div.*<\/div>/s, '<form method="post">$&</form>');
