import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { address, emptyPage, leaveFilm, withGame, without3D } from './game';

let page: Page;
/** A busy machine takes its time. */
const SLOW = { timeout: 60_000 };

withGame();

beforeAll(async () => {
  page = await emptyPage(without3D);
});

it('says at the start that nothing can be drawn in 3D, and what to do', async () => {
  await page.goto(address());
  await page.locator('#gk-bericht p').filter({ hasText: 'hardware acceleration' }).waitFor();
  await page.locator('#gk-bericht button').click();
});

it('waits for a slow start, whatever other programs do wrong meanwhile', async () => {
  const slow = await emptyPage(without3D);
  let come = (): void => {};
  const held = new Promise<void>((go) => {
    come = go;
  });
  await slow.route(/assets\/game.*\.js/, (route) => held.then(() => route.continue()));
  await slow.clock.install();
  await slow.goto(address(), { waitUntil: 'commit' });
  await slow.waitForSelector('html:not(.gk-laadt)');
  const failed = slow.locator('html.gk-fout');
  await slow.evaluate(() => {
    const filename = 'chrome-extension://a/b.js';
    dispatchEvent(new ErrorEvent('error', { message: 'of an extension', filename }));
  });
  expect(await failed.count()).toBe(0);
  await slow.clock.runFor(20_000);
  expect(await failed.count()).toBe(1);
  come();
  await slow.waitForSelector('html:not(.gk-wacht, .gk-fout)');
  await slow.close();
});

const focus = () => page.locator(':focus');

it('leads by keyboard from the start screen through the settings into another language', async () => {
  await page.goto(address());
  await page.waitForSelector('html:not(.gk-wacht)');
  expect(await page.title()).toBe('Grimmox Korvel 868');
  expect(await page.locator('.op-tag').textContent()).toMatch(/^13 circuits/);

  await page.keyboard.press('Enter');
  await page.waitForSelector('#opening', { state: 'detached' });
  await leaveFilm(page);
  await page.waitForSelector('#btn-naar-circuits:focus');
  while ((await focus().getAttribute('data-paneel')) !== 'instellingen') {
    await page.keyboard.press('Tab');
  }
  await page.keyboard.press('Enter');
  expect(await page.locator('#mp-instellingen h2').textContent()).toBe('Settings');
  await page.keyboard.press('Escape');
  expect(await focus().getAttribute('data-paneel')).toBe('instellingen');

  await page.keyboard.press('Enter');
  await page.locator('#pk-taal [data-taal="de"]').click();
  await page.waitForURL(/taal=de/);
  await page.getByRole('heading', { name: 'Einstellungen' }).waitFor();
});

it('explains a locked track, and starts no race behind the explanation', async () => {
  await page.keyboard.press('Escape');
  await page.locator('#btn-naar-circuits').click();
  // Marked as disabled, and answering all the same.
  await page.locator('[data-c="duin"]').click({ force: true });
  const opening = page.locator('#gk-slot');
  expect(await opening.textContent()).toContain('Podium (Top 3) auf Küstenring');
  // Away from its buttons, so that Enter means nothing to the window itself.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  await page.keyboard.press('Enter');
  expect(await page.locator('#gk-race-laden').count()).toBe(0);
  await page.keyboard.press('Escape');
  await opening.waitFor({ state: 'detached' });
  expect(await page.locator('#c3-start-tekst').textContent()).toBe('Start: 3 Runden · Medium');
});

it('takes a double press for one: the second opens nothing on the next screen', async () => {
  await page.goto(address('?nointro'));
  await page.waitForSelector('#opening', { state: 'detached' });
  await page.locator('[data-paneel="info"]').click();
  // Its race button lies where the picker's own comes up.
  await page.locator('#mp-info .m-race').dblclick();
  await page.waitForTimeout(500);
  expect(await page.locator('#scr-circuits').isVisible()).toBe(true);
});

it('opens panels and the picker at their top, however far down they were left', async () => {
  await page.goto(address('?nointro'));
  await page.waitForSelector('#opening', { state: 'detached' });
  for (const [way, content, back] of [
    ['[data-paneel="info"]', '#mp-info .m-inhoud', '#mp-info .m-terug'],
    ['#btn-naar-circuits', '.gk-c3-inhoud', '#btn-terug-start'],
  ]) {
    const down = () => page.locator(content).evaluate((e) => e.scrollTop);
    await page.locator(way).click();
    await page.locator(content).evaluate((e) => e.scrollTo(0, 150));
    expect(await down()).toBe(150);
    await page.locator(back).click();
    await page.locator(way).click();
    expect(await down()).toBe(0);
    await page.locator(back).click();
  }
});

it('plays logo and film once a visit for whoever goes away to sign in', async () => {
  // A change behind "#" alone would load nothing.
  await page.goto('about:blank');
  await page.goto(address('#error_description=No'));
  await page.waitForSelector('#opening', { state: 'detached' });
  expect(await page.locator('.gk-logo, .gk-intro-film').count()).toBe(0);
  await page.waitForSelector('#btn-naar-circuits:focus');
});

it('goes back by the button of a phone: past the film, out of a panel, and from the menu away', async () => {
  const phone = await emptyPage(without3D, { viewport: { width: 390, height: 844 } });
  const panel = () => phone.locator('#scr-start').getAttribute('data-modus');
  const open = (selector: string) => phone.locator(selector).click();
  /** The page has its place in the history again. */
  const settled = (height: number) =>
    expect.poll(() => phone.evaluate(() => history.state?.terug), SLOW).toBe(height);
  await phone.goto(address('?taal=en'));
  await phone.waitForSelector('html:not(.gk-wacht)');
  await phone.keyboard.press('Enter');
  await phone.locator('.gk-intro-film').waitFor();
  await phone.goBack();
  await phone.locator('.gk-intro-film').waitFor({ state: 'detached' });
  await settled(0);

  await open('#btn-naar-circuits');
  await phone.locator('[data-c="duin"]').click({ force: true });
  await settled(2);
  await phone.goBack();
  await phone.locator('#gk-slot').waitFor({ state: 'detached' });
  await settled(2);
  await phone.goBack();
  await phone.locator('#scr-start').waitFor();

  await open('[data-paneel="garage"]');
  await open('[data-k="tegel livery"]');
  await settled(2);
  await phone.goBack();
  await phone.locator('[data-k="tegel livery"]').waitFor();
  await settled(2);
  await phone.keyboard.press('Escape');
  await settled(0);

  // Also without a touch after the page has loaded anew in another language.
  await open('[data-paneel="instellingen"]');
  await open('#pk-taal [data-taal="de"]');
  await phone.getByRole('heading', { name: 'Einstellungen' }).waitFor();
  await settled(2);
  await phone.goBack();
  await expect.poll(panel, SLOW).toBe('hoofd');
  await settled(0);
  expect(new URL(phone.url()).search).toBe('?taal=de');

  // A link to the running game is no press.
  await open('[data-paneel="info"]');
  await phone.evaluate(() => {
    location.hash = 'vriend=GT1';
  });
  await settled(2);
  expect(await panel()).toBe('info');
  await open('#mp-info .m-terug');
  await settled(0);

  await phone.goto(address('?nointro'));
  await phone.waitForSelector('#opening', { state: 'detached' });
  await phone.goBack();
  await expect.poll(() => new URL(phone.url()).search, SLOW).toBe('?taal=de');
  await phone.context().close();
});

it('fills a phone again after a call, but not once the player has left full screen', async () => {
  const phone = await emptyPage(without3D, {
    viewport: { width: 844, height: 390 },
    hasTouch: true,
    isMobile: true,
  });
  await phone.goto(address('?nointro'));
  await phone.waitForSelector('#opening', { state: 'detached' });
  const full = phone.locator('html.vol');

  // Two fingers on the menu enlarge nothing.
  const fingers = await phone.context().newCDPSession(phone);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
    fingers.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map((x, id) => ({ x, y: 200, id })),
    });
  await touch('touchStart', 360, 440);
  for (let apart = 80; apart < 360; apart += 20)
    await touch('touchMove', 400 - apart / 2, 400 + apart / 2);
  expect(await phone.evaluate(() => visualViewport?.scale)).toBe(1);
  await touch('touchEnd');
  await full.waitFor();

  const leave = () => phone.evaluate(() => document.exitFullscreen());
  const show = (shown: boolean) =>
    phone.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { configurable: true, value: hidden });
      document.dispatchEvent(new Event('visibilitychange'));
    }, !shown);
  const tap = () => phone.touchscreen.tap(400, 385);
  /** The page's clock stands at so many minutes. */
  const clockAt = (minutes: number) =>
    phone.evaluate((ms) => {
      performance.now = () => ms;
    }, 60_000 * minutes);
  await clockAt(10);
  // A phone tells of the two in either order.
  for (const parts of [
    [() => show(false), leave],
    [leave, () => show(false)],
  ]) {
    for (const part of parts) await part();
    await full.waitFor({ state: 'detached' });
    await show(true);
    await tap();
    await full.waitFor();
  }

  // The page never comes to lie over a window: neither over one that the same tap opens ...
  const call = async () => {
    await show(false);
    await leave();
    await full.waitFor({ state: 'detached' });
    await show(true);
  };
  await call();
  await phone.locator('#btn-tijden').tap();
  await phone.locator('#vriend-dlg').waitFor();
  await phone.waitForTimeout(300);
  expect(await full.count()).toBe(0);
  await phone.locator('.vd-dicht').tap();
  await full.waitFor();
  // ... nor over one that opens while it goes full.
  await call();
  await phone.evaluate(() => {
    const { requestFullscreen } = Element.prototype;
    Element.prototype.requestFullscreen = function (how) {
      Element.prototype.requestFullscreen = requestFullscreen;
      const late = document.createElement('dialog');
      late.style.cssText = 'width:300px;height:200px;background:#0f0';
      late.onclose = () => late.remove();
      document.body.append(late);
      late.showModal();
      return this.requestFullscreen(how);
    };
  });
  const middle = () => phone.screenshot({ clip: { x: 400, y: 180, width: 40, height: 30 } });
  await tap();
  await full.waitFor();
  const seen = await middle();
  await call();
  expect(seen.equals(await middle())).toBe(true);
  await phone.evaluate(() => document.querySelector('dialog')?.close());
  await tap();
  await full.waitFor();

  await clockAt(11);
  await leave();
  await full.waitFor({ state: 'detached' });
  await tap();
  await phone.waitForTimeout(300);
  expect(await full.count()).toBe(0);
  await phone.close();
});

it('tells a newcomer that nothing is kept, once no window is open', async () => {
  const closed = await emptyPage(without3D, {}, true);
  await closed.addInitScript(() => {
    Object.defineProperty(window, 'localStorage', {
      get() {
        throw new DOMException('no storage', 'SecurityError');
      },
    });
  });
  await closed.goto(address('?nointro&taal=en'));
  expect(await closed.locator('#gk-welkom').textContent()).not.toContain('kept');
  await closed.locator('#gk-welkom button').click();
  await closed.locator('#gk-tour .gk154-link').click();
  await closed.locator('#gk-proef-vraag').getByText('To the menu').click();
  await closed.locator('#gk-bericht').getByText('keeps nothing more').waitFor();
  expect(await closed.locator('dialog[open]').count()).toBe(0);
  await closed.close();
});

it('shows a newcomer around on a phone, one thing after another, and once', async () => {
  const phone = await emptyPage(without3D, { viewport: { width: 390, height: 844 } }, true);
  await phone.goto(address('?nointro&taal=en'));
  await phone.locator('#gk-welkom button').click();
  const steps = Number((await phone.locator('.gk154-nr').textContent())?.split(' / ')[1]);
  expect(steps).toBeGreaterThan(6);
  const apart = async () => {
    const lit = await phone.locator('.gk154-gat').boundingBox();
    const balloon = await phone.locator('.gk154-bel').boundingBox();
    if (!lit || !balloon) return false;
    const beside = lit.x + lit.width <= balloon.x || balloon.x + balloon.width <= lit.x;
    return beside || lit.y + lit.height <= balloon.y || balloon.y + balloon.height <= lit.y;
  };
  for (let nr = 1; nr <= steps; nr++) {
    await phone.locator('.gk154-nr', { hasText: `${nr} / ${steps}` }).waitFor();
    // What is explained can be seen: the menu has scrolled to it.
    const lit = await phone.locator('.gk154-gat').boundingBox();
    expect(lit?.height).toBeGreaterThan(20);
    // Nor does the explanation cover it, however the phone is held.
    for (const [width, height] of [
      [667, 375],
      [390, 844],
    ]) {
      await phone.setViewportSize({ width, height });
      await expect.poll(apart, SLOW).toBe(true);
    }
    await phone.locator('#gk-tour .btn').click();
  }
  await phone.locator('#gk-proef-vraag').getByText('To the menu').click();
  await phone.reload();
  await phone.waitForSelector('#opening', { state: 'detached' });
  await phone.waitForTimeout(1000);
  expect(await phone.locator('dialog').count()).toBe(0);
  await phone.close();
});
