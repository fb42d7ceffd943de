import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { adres, legePagina, metSpel } from './game';

/** What the page gives these tests; `onderzoek` puts it there. */
interface Onderzoek {
  /** everything written on a canvas since it was last emptied */
  teksten: Set<string>;
  /** textures, buffers and programs that the graphics card holds */
  gl: Record<string, number>;
  /** From here on a frame lasts 0.1 s, however fast the next one comes, and nothing is painted. */
  snel: () => void;
  /** the page's own frames from here on */
  gewoon: () => void;
  /** time that passed in such frames (s) */
  verstreken: number;
}
declare global {
  interface Window {
    onderzoek: Onderzoek;
  }
}

function onderzoek(): void {
  localStorage.setItem('tijdrit-keuze', JSON.stringify({ kwaliteit: 'laag' }));
  const o: Onderzoek = {
    teksten: new Set(),
    gl: {},
    snel: () => {},
    gewoon: () => {},
    verstreken: 0,
  };
  window.onderzoek = o;

  const doek = CanvasRenderingContext2D.prototype;
  const { fillText } = doek;
  doek.fillText = function (...wat) {
    o.teksten.add(wat[0]);
    fillText.apply(this, wat);
  };

  const gl = WebGL2RenderingContext.prototype as unknown as Record<
    string,
    (...a: unknown[]) => unknown
  >;
  for (const ding of ['Texture', 'Buffer', 'Program']) {
    const maak = gl[`create${ding}`];
    const weg = gl[`delete${ding}`];
    o.gl[ding] = 0;
    gl[`create${ding}`] = function (...wat) {
      o.gl[ding]++;
      return maak.apply(this, wat);
    };
    gl[`delete${ding}`] = function (...wat) {
      if (wat[0]) o.gl[ding]--;
      return weg.apply(this, wat);
    };
  }

  const tekenen = ['drawElements', 'drawArrays', 'drawElementsInstanced', 'drawArraysInstanced'];
  const echt = tekenen.map((naam) => gl[naam]);
  const { requestAnimationFrame } = window;
  let pomp: ReturnType<typeof setInterval> | undefined;
  const wachten: FrameRequestCallback[] = [];
  const zichtbaar = (ja: boolean): void => {
    for (const c of document.querySelectorAll('canvas')) c.style.visibility = ja ? '' : 'hidden';
  };
  o.snel = () => {
    for (const naam of tekenen) gl[naam] = () => {};
    zichtbaar(false);
    let nu = performance.now();
    window.requestAnimationFrame = (werk) => wachten.push(werk);
    pomp = setInterval(() => {
      for (let beeld = 0; beeld < 20 && wachten.length > 0; beeld++) {
        nu += 100;
        o.verstreken += 0.1;
        for (const werk of wachten.splice(0)) werk(nu);
      }
    });
  };
  o.gewoon = () => {
    clearInterval(pomp);
    window.requestAnimationFrame = requestAnimationFrame;
    for (const werk of wachten.splice(0)) requestAnimationFrame(werk);
    tekenen.forEach((naam, nr) => {
      gl[naam] = echt[nr];
    });
    zichtbaar(true);
  };
}

let pagina: Page;

metSpel();
beforeAll(async () => {
  pagina = await legePagina(onderzoek);
});

const staat = (wie: Page) => wie.waitForSelector('html.race:not(:has(#gk-race-laden))');
const geschreven = (wie: Page) => wie.evaluate(() => [...window.onderzoek.teksten].join('\n'));
const seconden = (tijd: string | null): number => {
  const [min, sec] = (tijd ?? '').split(':').map(Number);
  return 60 * min + sec;
};

it('races from the address to the result, and the clock counts only what was driven', async () => {
  await pagina.goto(adres('?circuit=kust&nointro'));
  await staat(pagina);
  await expect.poll(() => geschreven(pagina)).toContain('3 laps · starting position 4');
  await pagina.keyboard.press('Escape');
  const pauze = pagina.locator('#scr-pauze');
  expect(await pauze.isVisible()).toBe(false);

  await pagina.keyboard.press('Enter');
  await pagina.waitForTimeout(300);
  // An empty picture packs into a few kilobytes.
  expect((await pagina.screenshot()).length).toBeGreaterThan(150_000);

  await pagina.keyboard.press('Escape');
  expect(await pauze.isVisible()).toBe(true);
  // Twenty seconds of pause.
  await pagina.evaluate(() => window.onderzoek.snel());
  await pagina.waitForFunction(() => window.onderzoek.verstreken > 20);
  await pagina.evaluate(() => window.onderzoek.gewoon());
  await pagina.keyboard.press('Escape');
  expect(await pauze.isVisible()).toBe(false);

  // With the gas down and nobody steering, the guardrail leads round.
  await pagina.keyboard.down('ArrowUp');
  await pagina.evaluate(() => {
    window.onderzoek.verstreken = 0;
    window.onderzoek.snel();
  });
  const duur = await pagina.waitForFunction(
    () => !document.getElementById('scr-result')?.hidden && window.onderzoek.verstreken,
    null,
    { timeout: 50_000 },
  );
  const tijd = seconden(await pagina.locator('#res-time').textContent());
  expect(tijd).toBeGreaterThan(120);
  // The rest of the lights, and the 2.4 s after the finish.
  expect(Number(await duur.jsonValue()) - tijd).toBeGreaterThan(2.4);
  expect(Number(await duur.jsonValue()) - tijd).toBeLessThan(6);
  expect(await pagina.locator('#res-line').textContent()).toMatch(
    /^Finished on Coastline · position \d\/6/,
  );
});

it('leaves nothing on the graphics card when one races again', async () => {
  await pagina.keyboard.up('ArrowUp');
  await pagina.evaluate(() => window.onderzoek.gewoon());
  const stand: Record<string, number>[] = [];
  for (let race = 0; race < 4; race++) {
    if (race === 0) await pagina.locator('#btn-opnieuw').click();
    else {
      await pagina.keyboard.press('Escape');
      await pagina.locator('#btn-pauze-opnieuw').click();
    }
    await pagina.waitForSelector('#gk-race-laden');
    await staat(pagina);
    await pagina.keyboard.press('Enter');
    await pagina.waitForTimeout(400);
    stand.push(await pagina.evaluate(() => ({ ...window.onderzoek.gl })));
  }
  expect(stand[3]).toEqual(stand[1]);
});

it('tells of a picture that fails, and leads back to a menu that works', async () => {
  await pagina.evaluate(() => {
    WebGL2RenderingContext.prototype.drawElements = () => {
      throw new Error('the graphics card is gone');
    };
  });
  await expect.poll(() => geschreven(pagina)).toContain('the graphics card is gone');
  await pagina.evaluate(() => window.onderzoek.gewoon());
  await pagina.keyboard.press('Enter');
  await pagina.locator('#btn-naar-circuits').click();
  await pagina.locator('#c3-start').click();
  await pagina.waitForSelector('#gk-race-laden');
  await staat(pagina);
});

it('says so when the renderer cannot be loaded', async () => {
  const ander = await legePagina(onderzoek);
  await ander.route(/three.*\.js/, (route) => route.abort());
  await ander.goto(adres('?taal=en'));
  await expect.poll(() => geschreven(ander)).toContain('Could not load the 3D engine');
  expect(await ander.locator('#opening').isVisible()).toBe(false);
});
