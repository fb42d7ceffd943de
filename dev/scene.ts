import '@fontsource/ibm-plex-mono/400.css';
import '@fontsource/ibm-plex-mono/700.css';
import '@fontsource/plus-jakarta-sans/400.css';
import '@fontsource/plus-jakarta-sans/700.css';
import '@fontsource/plus-jakarta-sans/800.css';

/** Runs dev/scenes/<scene>.ts; `__klaar` tells the camera program that the picture stands. */
const SCENES = import.meta.glob<{ default: (vraag: URLSearchParams) => unknown }>('./scenes/*.ts');

const vraag = new URLSearchParams(location.search);
const naam = vraag.get('scene') ?? '';
const laad = SCENES[`./scenes/${naam}.ts`];

async function start(): Promise<void> {
  if (!laad) {
    const lijst = Object.keys(SCENES).map((p) => p.replace(/.*\/|\.ts$/g, ''));
    document.body.textContent = `scenes: ${lijst.join(', ')}`;
    return;
  }
  const fonts = ["400 20px 'IBM Plex Mono'", "700 20px 'IBM Plex Mono'"];
  for (const dikte of [400, 700, 800]) fonts.push(`${dikte} 20px 'Plus Jakarta Sans'`);
  await Promise.all(fonts.map((f) => document.fonts.load(f)));
  await (await laad()).default(vraag);
}

start()
  .catch((fout) => {
    console.error(fout);
    document.body.append(String(fout?.stack ?? fout));
  })
  .finally(() => Object.assign(window, { __klaar: true }));
