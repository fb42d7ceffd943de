/** The built page and the game's configuration, as files for the browser. */
import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { extname, join, sep } from 'node:path';

/** Where the game looks for its configuration. */
export const CONFIGURATION = '/games/grimmox-korvel.json';

const KINDS: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wav': 'audio/wav',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** The page, told that its configuration lies here; elsewhere it asks nobody. */
function startPage(folder: string): string {
  const told = `<meta name="gk-configuration" content=".${CONFIGURATION}">`;
  return readFileSync(join(folder, 'index.html'), 'utf8').replace('</head>', `${told}</head>`);
}

/** Sends a file of the built page's folder; whatever lies outside it doesn't exist. */
export function sendFile(
  folder: string,
  path: string,
  since: string | undefined,
  response: ServerResponse,
): void {
  if (path === '/' || path === '/index.html') {
    response.writeHead(200, { 'content-type': KINDS['.html'], 'cache-control': 'no-cache' });
    response.end(startPage(folder));
    return;
  }
  const file = join(folder, path);
  const hidden = path.split(/[/\\]/).some((part) => part.startsWith('.'));
  if (hidden || !file.startsWith(folder + sep) || !existsSync(file) || !statSync(file).isFile()) {
    response.writeHead(404).end();
    return;
  }
  const { mtime, size } = statSync(file);
  const changed = mtime.toUTCString();
  const headers = {
    'last-modified': changed,
    // The names in assets/ change with their content.
    'cache-control': path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache',
  };
  if (since === changed) {
    response.writeHead(304, headers).end();
    return;
  }
  const kind = KINDS[extname(file)] ?? 'application/octet-stream';
  response.writeHead(200, { ...headers, 'content-type': kind, 'content-length': size });
  createReadStream(file)
    .on('error', () => response.destroy())
    .pipe(response);
}
