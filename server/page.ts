/** The built page and the game's configuration, as files for the browser. */
import { type ReadStream, readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import sirv from 'sirv';

/** Where the game looks for its configuration. */
export const CONFIGURATION = '/games/grimmox-korvel.json';

/** The page, told that its configuration lies here; elsewhere it asks nobody. */
function startPage(folder: string): string {
  const told = `<meta name="gk-configuration" content=".${CONFIGURATION}">`;
  return readFileSync(join(folder, 'index.html'), 'utf8').replace('</head>', `${told}</head>`);
}

export type SendFile = (path: string, request: IncomingMessage, response: ServerResponse) => void;

/** Sends the files of the built page's folder; whatever lies outside it doesn't exist. */
export function filesOf(folder: string): SendFile {
  const send = sirv(folder, {
    // A new build counts at once.
    dev: true,
    etag: true,
    extensions: [],
    setHeaders(response, path) {
      // The names in assets/ change with their content.
      if (path.startsWith('/assets/')) {
        response.setHeader('cache-control', 'max-age=31536000, immutable');
      }
    },
  });
  return (path, request, response) => {
    if (path === '/' || path === '/index.html') {
      const page = startPage(folder);
      response.writeHead(200, {
        'content-type': 'text/html; charset=utf-8',
        'cache-control': 'no-cache',
      });
      response.end(page);
      return;
    }
    if (path.split(/[/\\]/).some((part) => part.startsWith('.'))) {
      response.writeHead(404).end();
      return;
    }
    // "sirv" knows only ranges with a beginning, and fails on wrong ones. Who asks for an end gets it all.
    const { range = '' } = request.headers;
    const [, from, to] = /^bytes=(\d{1,15})-(\d{0,15})(?:,|$)/.exec(range) ?? [];
    if (/^bytes=-\d+$/.test(range)) delete request.headers.range;
    else if (range && !(Number(from) <= Number(to || from))) {
      response.writeHead(416).end();
      return;
    }
    // Whoever leaves in the middle of a film, as players of films do, would leave the file open.
    response.once('pipe', (file) => {
      file.once('error', () => response.destroy());
      response.once('close', () => (file as ReadStream).destroy());
    });
    send(request, response);
  };
}
