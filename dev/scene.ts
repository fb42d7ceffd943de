/*
 * Page entry that picks a scene module by the `scene` value in the address and runs its default
 * export with the whole query. Without a match it lists the known scenes instead.
 */
import '@fontsource/ibm-plex-mono/400.css';
import '@fontsource/ibm-plex-mono/700.css';
import '@fontsource/plus-jakarta-sans/400.css';
import '@fontsource/plus-jakarta-sans/700.css';
import '@fontsource/plus-jakarta-sans/800.css';

/** Runs dev/scenes/<scene>.ts; `__ready` tells the camera program that the picture stands. */
const SCENES = import.meta.glob<{ default: (query: URLSearchParams) => unknown }>('./scenes/*.ts');

const query = new URLSearchParams(location.search);
const name = query.get('scene') ?? '';
/**
 * The glob holds loader functions, so only the chosen scene is imported.
 */
const laad = SCENES[`./scenes/${name}.ts`];

async function start(): Promise<void> {
  if (!laad) {
    const list = Object.keys(SCENES).map((p) => p.replace(/.*\/|\.ts$/g, ''));
    document.body.textContent = `scenes: ${list.join(', ')}`;
    return;
  }
  // Text drawn on a canvas does not wait for a font, so each weight is loaded before the scene
  // starts.
  const fonts = ["400 20px 'IBM Plex Mono'", "700 20px 'IBM Plex Mono'"];
  for (const weight of [400, 700, 800]) fonts.push(`${weight} 20px 'Plus Jakarta Sans'`);
  await Promise.all(fonts.map((f) => document.fonts.load(f)));
  await (await laad()).default(query);
}

start()
  .catch((error) => {
    console.error(error);
    document.body.append(String(error?.stack ?? error));
  })
  .finally(() => Object.assign(window, { __ready: true }));
