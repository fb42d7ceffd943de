import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { adres, legePagina, metSpel } from './game';

let pagina: Page;

metSpel();
beforeAll(async () => {
  // The menus do without 3D; drawing it by the processor would only slow the test down.
  pagina = await legePagina(() => {
    const echt = HTMLCanvasElement.prototype.getContext;
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, soort: string) {
      return soort.startsWith('webgl') ? null : echt.call(this, soort);
    } as typeof echt;
  });
});

const focus = () => pagina.locator(':focus');

it('leads by keyboard from the start screen through the settings into another language', async () => {
  await pagina.goto(adres());
  await pagina.waitForSelector('html:not(.gk-wacht)');
  expect(await pagina.title()).toBe('Grimmox Korvel 868');
  expect(await pagina.locator('.op-tag').textContent()).toMatch(/^13 circuits/);

  await pagina.keyboard.press('Enter');
  await pagina.waitForSelector('#opening', { state: 'detached' });
  await pagina.waitForSelector('#btn-naar-circuits:focus');
  await pagina.keyboard.press('Tab');
  await pagina.keyboard.press('Enter');
  expect(await pagina.locator('#mp-instellingen h2').textContent()).toBe('Settings');
  await pagina.keyboard.press('Escape');
  expect(await focus().getAttribute('data-paneel')).toBe('instellingen');

  await pagina.keyboard.press('Enter');
  await pagina.locator('#pk-taal [data-taal="de"]').click();
  await pagina.waitForURL(/taal=de/);
  await pagina.getByRole('heading', { name: 'Einstellungen' }).waitFor();
});

it('explains a locked track, and starts no race behind the explanation', async () => {
  await pagina.keyboard.press('Escape');
  await pagina.locator('#btn-naar-circuits').click();
  // Marked as disabled, and answering all the same.
  await pagina.locator('[data-c="duin"]').click({ force: true });
  const venster = pagina.locator('#gk-slot');
  expect(await venster.textContent()).toContain('Podium (Top 3) auf Küstenring');
  // Away from its buttons, so that Enter means nothing to the window itself.
  await pagina.evaluate(() => (document.activeElement as HTMLElement).blur());
  await pagina.keyboard.press('Enter');
  expect(await pagina.locator('#gk-race-laden').count()).toBe(0);
  await pagina.keyboard.press('Escape');
  await venster.waitFor({ state: 'detached' });
  expect(await pagina.locator('#c3-start-tekst').textContent()).toBe('Start: 3 Runden · Medium');
});
