// A clock of one's own for a page that is filmed or looked at moment by moment.

/**
 * Runs in the page: its clock stands still from here on. `filmClock.step` moves it by one picture
 * (ms), `filmClock.run` by some seconds, of which only the last picture is painted.
 */
export function ownClock() {
  const waiting = [];
  let now = performance.now();
  performance.now = () => now;
  window.requestAnimationFrame = (work) => waiting.push(work);
  const breathe = () => new Promise((go) => setTimeout(go, 4));
  const step = (ms) => {
    now += ms;
    for (const work of waiting.splice(0)) work(now);
    for (const a of document.getAnimations()) {
      a.pause();
      a.currentTime = Number(a.currentTime ?? 0) + ms;
    }
  };
  let flow;
  window.filmClock = {
    step,
    /** lets time pass by itself, as loading needs it, or stand still again */
    flow(on) {
      clearInterval(flow);
      if (on) flow = setInterval(() => step(1000 / 30), 10);
    },
    async run(seconds, engine) {
      const real = engine.render;
      const steps = Math.round(seconds * 30);
      for (let k = 1; k <= steps; k++) {
        engine.render = k < steps ? () => {} : real;
        step(1000 / 30);
        if (k % 10 === 0) await breathe();
      }
      engine.render = real;
    },
  };
}
