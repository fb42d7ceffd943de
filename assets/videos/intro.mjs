// The film after the maker's logo: the game's own film, as a player sees and hears it, in English.
import { wavHeader } from '../sound-tools.mjs';
import { at, BAR, ENDS, FPS, pieces, skip, startFilm, step } from './ownfilm.mjs';

/**
 * One session for each page, used again for every picture; the weak keys don't keep a closed page
 * in memory.
 */
const consoles = new WeakMap();

/** The whole page, which holds more than the 3D picture. */
async function photograph(page) {
  if (!consoles.has(page)) consoles.set(page, await page.context().newCDPSession(page));
  const { data } = await consoles
    .get(page)
    .send('Page.captureScreenshot', { format: 'png', optimizeForSpeed: true });
  return Buffer.from(data, 'base64');
}

export default {
  name: 'intro',
  size: [1280, 720],
  fps: FPS,
  form: 'png',
  address: 'filmopname=1&mettekst=alles&q=hoog',
  pieces,
  begin: startFilm,
  skip,
  // The film moves on before the photograph is taken; once step answers nothing, null ends the
  // shooting.
  picture: async (page) => ((await step(page)) ? photograph(page) : null),
  async sound(browser, server, open) {
    const film = await open();
    // Runs to the end without photographs, so that the timeline asked for next covers the whole
    // film.
    await skip(film, at(ENDS));
    const timeline = JSON.parse(await film.evaluate('window.__opname.uitvoer()'));
    await film.context().close();
    const page = await browser.newPage();
    // An empty page at the server's own address can import the sound module without loading the
    // game. The route has to stand before the page goes there.
    await page.route('**/leeg', (r) =>
      r.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
    );
    await page.goto(`http://127.0.0.1:${server.httpServer.address().port}/leeg`);
    const tape = await page.evaluate(
      async ([timeline, seconds]) => {
        const { playTimeline } = await import('/assets/videos/sound.ts');
        return playTimeline(timeline, seconds);
      },
      [timeline, ENDS * BAR],
    );
    const data = Buffer.from(tape, 'base64');
    // The header needs the length of the decoded samples, so it is made last and put in front.
    return Buffer.concat([wavHeader(data.length, 2, 48000), data]);
  },
  videos: [{ name: 'intro_en_720', height: 720, most: 10800 }],
};
