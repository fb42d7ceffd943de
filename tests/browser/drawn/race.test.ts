import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { store } from '../../../src/core/base/storage';
import { maakVriendCode } from '../../../src/online/friendcode';
import { address, emptyPage, leaveFilm, withGame } from '../game';
import { probe } from '../probe';

/** The first pictures of a race may take their time. */
const SLOW = { timeout: 180_000 };

let page: Page;

withGame();
beforeAll(async () => {
  page = await emptyPage(probe);
});

const isShown = (who: Page) => who.waitForSelector('html.race:not(:has(#gk-race-laden))');
/** Waits for so many pictures, however long each takes. */
const drawn = (who: Page, pictures: number) =>
  who.evaluate(async (n) => {
    while (n-- > 0) await new Promise(requestAnimationFrame);
  }, pictures);
const written = (who: Page) => who.evaluate(() => [...window.probe.texts].join('\n'));
const seconds = (time: string | null): number => {
  const [min, sec] = (time ?? '').split(':').map(Number);
  return 60 * min + sec;
};

it('draws the car behind the menu for whoever comes from the start screen', async () => {
  await page.goto(address());
  await page.waitForSelector('html:not(.gk-wacht)');
  await page.keyboard.press('Enter');
  await leaveFilm(page);
  await page.evaluate(
    () =>
      new Promise<void>((drawn) => {
        const gl = WebGL2RenderingContext.prototype;
        const { drawElements } = gl;
        gl.drawElements = function (...args) {
          drawElements.apply(this, args);
          if ((this.canvas as HTMLCanvasElement).id !== 'pv-cv') return;
          gl.drawElements = drawElements;
          drawn();
        };
      }),
  );
  // The menu's picture would hold up those of the next page.
  await page.goto('about:blank');
});

it('draws the film before a race on a phone, and pauses it by a touch that presses nothing else', async () => {
  const phone = await emptyPage(() => {}, {
    viewport: { width: 844, height: 390 },
    hasTouch: true,
    isMobile: true,
  });
  await phone.goto(address('?circuit=kust&nointro'));
  await isShown(phone);
  const size = async () => (await phone.screenshot()).length;
  await expect.poll(size, SLOW).toBeGreaterThan(100_000);

  // The first touch fills the screen. Who has left that stays out of it, though its button comes to lie
  // under the finger that opens the pause.
  const pause = phone.locator('#scr-pauze');
  while (!(await pause.isVisible())) {
    await phone.touchscreen.tap(422, 195);
    await phone.keyboard.press('Escape');
  }
  await phone.waitForSelector('html.vol');
  await phone.evaluate(() => document.exitFullscreen());
  const enlarge = phone.locator('#btn-vol-zwevend');
  await enlarge.waitFor();
  const { x, y, width, height } = (await enlarge.boundingBox())!;
  await phone.locator('#btn-pauze-verder').tap();
  await phone.touchscreen.tap(x + width / 2, y + height / 2);
  expect(await pause.isVisible()).toBe(true);
  await phone.waitForTimeout(500);
  expect(await enlarge.isVisible()).toBe(true);
  await phone.context().close();
});

it('shows the sky, the own paint and the fastest lap, and is heard', async () => {
  const other = await emptyPage(probe);
  await other.addInitScript(() => {
    const settings = { kwaliteit: 'laag', kleur: '#16a34a' };
    localStorage.setItem('tijdrit-keuze', JSON.stringify(settings));
    // That lap stands before the player from 24 s on, when the others have left and aren't round yet.
    const places = Array.from({ length: 60 }, (_, t) => [t, t < 24 ? 400 : -12, 3, 0]);
    const lap = { lengte: 60, data: places.flat() };
    localStorage.setItem('mervald-gt-geest-kust', JSON.stringify(lap));
    localStorage.setItem('mervald-gt-rijmodel', '99');
  });
  /** Shows the race so many seconds after the start card, and keeps it there. */
  const goOn = (time: number) =>
    other.evaluate(async (until) => {
      window.probe.fast(until);
      while (window.probe.elapsed < until) await new Promise((go) => setTimeout(go, 20));
      window.probe.normal();
      for (let picture = 0; picture < 3; picture++) await new Promise(requestAnimationFrame);
      window.probe.hold();
    }, time);
  /** The mean colour of a part of the picture: red, green and blue up to 255. */
  const colour = async (x: number, y: number, width: number, height: number) => {
    const picture = await other.screenshot({ clip: { x, y, width, height } });
    return other.evaluate(async (text) => {
      const bytes = Uint8Array.from(atob(text), (c) => c.charCodeAt(0));
      const paper = new OffscreenCanvas(1, 1).getContext('2d')!;
      paper.imageSmoothingQuality = 'high';
      paper.drawImage(await createImageBitmap(new Blob([bytes])), 0, 0, 1, 1);
      return [...paper.getImageData(0, 0, 1, 1).data];
    }, picture.toString('base64'));
  };
  await other.goto(address('?circuit=kust&nointro'));
  await isShown(other);
  // Past the film.
  await other.evaluate(() => window.probe.fast());
  await expect.poll(() => written(other), SLOW).toContain('starting position 4');
  await other.evaluate(() => {
    window.probe.normal();
    window.probe.hold();
    window.probe.elapsed = 0;
  });
  await other.keyboard.press('Enter');
  await goOn(16);
  const sky = await colour(300, 60, 130, 60);
  expect(Math.max(...sky.slice(0, 3))).toBeGreaterThan(100);
  const [red, green, blue] = await colour(590, 440, 100, 30);
  expect(green).toBeGreaterThan(1.5 * Math.max(red, blue));
  const besideIt = [430, 350, 80, 30] as const;
  const road = await colour(...besideIt);
  await goOn(30);
  expect((await colour(...besideIt))[2]).toBeGreaterThan(road[2] + 15);
  await expect.poll(() => other.evaluate(() => window.probe.loudness())).toBeGreaterThan(0.02);
  await other.context().close();
});

it('races from the address to the result, and the clock counts only what was driven', async () => {
  await page.goto(address('?circuit=kust&nointro'));
  await isShown(page);
  await expect.poll(() => written(page), SLOW).toContain('3 laps · starting position 4');
  await page.keyboard.press('Escape');
  const pause = page.locator('#scr-pauze');
  expect(await pause.isVisible()).toBe(false);

  await page.keyboard.press('Enter');
  await drawn(page, 3);
  // An empty picture packs into a few kilobytes.
  expect((await page.screenshot()).length).toBeGreaterThan(150_000);

  await page.keyboard.press('Escape');
  expect(await pause.isVisible()).toBe(true);
  // Twenty seconds of pause.
  await page.evaluate(() => window.probe.fast());
  await page.waitForFunction(() => window.probe.elapsed > 20);
  await page.evaluate(() => window.probe.normal());
  // The boost key presses nothing here.
  await page.keyboard.press('Space');
  expect(await pause.isVisible()).toBe(true);
  await page.keyboard.press('Escape');
  expect(await pause.isVisible()).toBe(false);
  // A phone has its back button for that; the page is never left by it.
  for (const open of [true, false]) {
    await page.goBack();
    await expect.poll(() => pause.isVisible(), SLOW).toBe(open);
    // The browser drops a press that comes while the page returns to its place in the history.
    await expect.poll(() => page.evaluate(() => history.state?.terug), SLOW).toBe(2);
  }
  // Nor does it begin the race once more when it is loaded anew.
  expect(new URL(page.url()).search).toBe('?nointro');

  // The key that pauses leaves full screen too, and the browser keeps it to itself.
  await page.evaluate(() => document.documentElement.requestFullscreen());
  await page.waitForSelector('html.vol');
  await page.evaluate(() => document.exitFullscreen());
  await expect.poll(() => pause.isVisible(), SLOW).toBe(true);
  const enlarge = page.locator('#btn-vol-zwevend');
  expect(await enlarge.isVisible()).toBe(true);
  await page.keyboard.press('Escape');
  expect(await enlarge.isVisible()).toBe(false);

  // A friend's link that is opened now waits for the end.
  const data = Array.from({ length: 300 }, (_, i) => [i / 30, i, 0, 0]).flat();
  store.write('mervald-gt-geest-kust', JSON.stringify({ lengte: 59.9, data }));
  const code = await maakVriendCode('kust', 'Ada');
  await page.evaluate((link) => location.assign(link), `#vriend=${code}`);

  // With the gas down and nobody steering, the guardrail leads round.
  await page.keyboard.down('ArrowUp');
  await page.evaluate(() => {
    // The clock as it stands when the player is told that he is home.
    const { texts } = window.probe;
    const { add } = texts;
    texts.add = (text) => {
      if (text === 'FINISH') document.body.dataset.over ??= String(window.probe.elapsed);
      return add.call(texts, text);
    };
    window.probe.elapsed = 0;
    window.probe.fast();
  });
  await page.waitForSelector('#winfilm, #verliesfilm', { state: 'attached' });
  await page.evaluate(() => window.probe.normal());
  const challenge = page.locator('#vriend-dlg');
  expect(await challenge.count()).toBe(0);
  // The film about the place waits for the player.
  await page.keyboard.press('Enter');
  await page.waitForSelector('#scr-result:not([hidden])');
  const time = seconds(await page.locator('#res-time').textContent());
  expect(time).toBeGreaterThan(120);
  // The lights take some of it. Before that the race went on for the moments between the pauses.
  const apart = Number(await page.evaluate(() => document.body.dataset.over)) - time;
  expect(apart).toBeLessThan(3.6);
  expect(apart).toBeGreaterThan(-10);
  expect(await page.locator('#res-line').textContent()).toMatch(
    /^Finished on Coastline · position \d\/6/,
  );

  // Whoever watches the replay first still sees afterwards what the race brought.
  const press = (selector: string) =>
    page.locator(selector).evaluate((button: HTMLElement) => button.click());
  await press('#btn-herhaling');
  await page.waitForSelector('.hh-klaar');
  await page.waitForTimeout(1500);
  await press('.hh-klaar');
  const rank = page.locator('.bl-rang .bl-balk i');
  await expect.poll(() => rank.getAttribute('style'), SLOW).toContain('width');
  await challenge.locator('.vd-dicht').click();
});

it('leaves nothing on the graphics card when one races again', async () => {
  await page.keyboard.up('ArrowUp');
  await page.evaluate(() => window.probe.normal());
  const stand: Record<string, number>[] = [];
  for (let race = 0; race < 4; race++) {
    if (race === 0) await page.locator('#btn-opnieuw').click();
    else {
      await page.keyboard.press('Escape');
      await page.locator('#btn-pauze-opnieuw').click();
    }
    await page.waitForSelector('#gk-race-laden');
    await isShown(page);
    await page.keyboard.press('Enter');
    await drawn(page, 20);
    stand.push(await page.evaluate(() => ({ ...window.probe.gl })));
  }
  expect(stand[3].Program).toBe(stand[1].Program);
  expect(stand[3].Texture).toBe(stand[1].Texture);
  // A few shapes reach the card only once they come into view; a world has hundreds.
  expect(Math.abs(stand[3].Buffer - stand[1].Buffer)).toBeLessThan(40);
  // The screens along the road are painted beside the page.
  await expect.poll(() => page.evaluate(() => window.probe.beside), SLOW).toBeGreaterThan(0);
});

it('tells of a picture that fails in a pause, and leads back to a menu that works', async () => {
  await page.keyboard.press('Escape');
  await page.evaluate(() => {
    WebGL2RenderingContext.prototype.drawElements = () => {
      throw new Error('the graphics card is gone');
    };
  });
  await expect.poll(() => written(page), SLOW).toContain('the graphics card is gone');
  await page.evaluate(() => window.probe.normal());
  // After a first race the menu explains what coins are for.
  await page.evaluate(() => localStorage.setItem('gk-uitleg-geld', '1'));
  await page.keyboard.press('Enter');
  await page.locator('#btn-naar-circuits').click();
  await page.locator('#c3-start').click();
  await page.waitForSelector('#gk-race-laden');
  await isShown(page);
});

it('tells when the graphics card stays away, and plays on after a reload', async () => {
  const other = await emptyPage(probe);
  await other.goto(address('?nointro&taal=de'));
  await other.waitForSelector('#opening', { state: 'detached' });
  await other.locator('#pv-cv.klaar').evaluate((canvas: HTMLCanvasElement) => {
    canvas.getContext('webgl2')?.getExtension('WEBGL_lose_context')?.loseContext();
  });
  const screen = other.locator('dialog[open]');
  await screen.waitFor();
  await other.keyboard.press('Escape');
  expect(await screen.textContent()).toContain('Das Bild ist weg');
  await Promise.all([other.waitForEvent('load'), screen.locator('button').click()]);
  await other.waitForSelector('#opening', { state: 'detached' });
  expect(await screen.count()).toBe(0);
  await other.context().close();
});

it('says so when the renderer cannot be loaded', async () => {
  const other = await emptyPage(probe);
  await other.route(/three.*\.js/, (route) => route.abort());
  await other.goto(address('?taal=en'));
  await expect.poll(() => written(other)).toContain('Could not load the 3D engine');
  expect(await other.locator('#opening').isVisible()).toBe(false);
  await Promise.all([other.waitForEvent('load'), other.mouse.click(400, 300)]);
});
