/**
 * Runs in the page before the game: the page can be hidden, counts what lives as long as it does, and
 * draws only when a picture is wanted. Without `pictures` it has no shaders either, which take a
 * computer without a graphics card most of a race's loading.
 */
export function prepare(pictures) {
  /** ms between two pictures that nobody looks at */
  const SLOW = 200;
  // An empty page that the player went back to.
  if (location.protocol !== 'http:') return;
  const story = { live: { intervals: 0, contexts: 0, listeners: 0 }, draws: false, hide: () => {} };
  window.story = story;
  const { live } = story;
  if (!localStorage['tijdrit-keuze']) localStorage['tijdrit-keuze'] = '{"kwaliteit":"laag"}';

  const { setInterval, clearInterval, requestAnimationFrame } = window;
  const running = new Set();
  window.setInterval = (...args) => {
    const id = setInterval(...args);
    running.add(id);
    live.intervals = running.size;
    return id;
  };
  window.clearInterval = (id) => {
    clearInterval(id);
    running.delete(id);
    live.intervals = running.size;
  };

  // Captured before the game hears it: what was pressed may have moved since it was looked at.
  addEventListener('click', ({ target }) => (story.hit = target), true);

  let hidden = false;
  let waiting = [];
  // Few pictures, as on a slow phone: a busy machine gets on with the story.
  window.requestAnimationFrame = (work) => {
    if (hidden) return waiting.push(work);
    return story.draws
      ? requestAnimationFrame(work)
      : setTimeout(() => requestAnimationFrame(work), SLOW);
  };
  Object.defineProperty(document, 'hidden', { get: () => hidden });
  Object.defineProperty(document, 'visibilityState', {
    get: () => (hidden ? 'hidden' : 'visible'),
  });
  story.hide = (now) => {
    hidden = now;
    document.dispatchEvent(new Event('visibilitychange'));
    if (now) return;
    for (const work of waiting) requestAnimationFrame(work);
    waiting = [];
  };

  for (const target of [window, document]) {
    const { addEventListener, removeEventListener } = target;
    const heard = new Map();
    const key = (kind, more) => kind + !!(typeof more === 'object' ? more?.capture : more);
    target.addEventListener = (kind, work, more) => {
      addEventListener.call(target, kind, work, more);
      const all = heard.get(key(kind, more)) ?? new Set();
      heard.set(key(kind, more), all);
      if (all.has(work)) return;
      all.add(work);
      live.listeners++;
      const gone = () => all.delete(work) && live.listeners--;
      if (more?.once) addEventListener.call(target, kind, gone, { once: true });
      more?.signal?.addEventListener('abort', gone, { once: true });
    };
    target.removeEventListener = (kind, work, more) => {
      removeEventListener.call(target, kind, work, more);
      if (heard.get(key(kind, more))?.delete(work)) live.listeners--;
    };
  }

  const { getContext } = HTMLCanvasElement.prototype;
  const cards = new Set();
  HTMLCanvasElement.prototype.getContext = function (kind, ...more) {
    const context = getContext.call(this, kind, ...more);
    if (context && kind.startsWith('webgl') && !cards.has(context)) {
      cards.add(context);
      live.contexts = [...cards].filter((c) => !c.isContextLost()).length;
    }
    return context;
  };
  const gl = WebGL2RenderingContext.prototype;
  for (const name of [
    ...['drawElements', 'drawArrays', 'drawElementsInstanced', 'drawArraysInstanced'],
    ...['clear', 'blitFramebuffer', 'generateMipmap'],
  ]) {
    const real = gl[name];
    gl[name] = function (...args) {
      if (story.draws) real.apply(this, args);
    };
  }
  if (pictures) return;
  const { shaderSource } = gl;
  gl.shaderSource = function (shader, source) {
    const place = /gl_Position/.test(source) ? 'gl_Position = vec4(0);' : '';
    shaderSource.call(this, shader, `#version 300 es\nvoid main() { ${place} }`);
  };
}
