/** What a page of the tests tells and lets them do; `probe` puts it there. */
interface PageProbe {
  /** everything written on a canvas since it was last emptied */
  texts: Set<string>;
  /** textures, buffers and programs that the graphics card holds */
  gl: Record<string, number>;
  /** pictures that came from another thread and were handed to it */
  beside: number;
  /**
   * From here on a frame lasts 0.1 s, however fast the next one comes, and nothing is painted; at `until` the
   * page stands still.
   */
  fast: (until?: number) => void;
  /** the page's own frames from here on */
  normal: () => void;
  /** The picture stands still from here on. */
  hold: () => void;
  /** time that passed in such frames (s) */
  elapsed: number;
  /** how loud the page is now: 0 is silence, 1 the most there is */
  loudness: () => number;
}
declare global {
  interface Window {
    probe: PageProbe;
  }
}

/** For `emptyPage`: races on "laag". */
export function probe(): void {
  localStorage.setItem('tijdrit-keuze', JSON.stringify({ kwaliteit: 'laag' }));
  const o: PageProbe = {
    texts: new Set(),
    gl: {},
    beside: 0,
    fast: () => {},
    normal: () => {},
    hold: () => {},
    elapsed: 0,
    loudness: () => 0,
  };
  window.probe = o;

  const { connect } = AudioNode.prototype as unknown as { connect: (...a: unknown[]) => unknown };
  AudioNode.prototype.connect = function (this: AudioNode, ...args: unknown[]) {
    if (args[0] instanceof AudioDestinationNode) {
      const ear = new AnalyserNode(this.context);
      const heard = new Float32Array(ear.fftSize);
      connect.call(this, ear);
      o.loudness = () => {
        ear.getFloatTimeDomainData(heard);
        return Math.max(...heard.map(Math.abs));
      };
    }
    return connect.apply(this, args);
  } as typeof AudioNode.prototype.connect;

  const canvas = CanvasRenderingContext2D.prototype;
  const { fillText } = canvas;
  canvas.fillText = function (...args) {
    o.texts.add(args[0]);
    fillText.apply(this, args);
  };

  const gl = WebGL2RenderingContext.prototype as unknown as Record<
    string,
    (...a: unknown[]) => unknown
  >;
  for (const thing of ['Texture', 'Buffer', 'Program']) {
    const make = gl[`create${thing}`];
    const remove = gl[`delete${thing}`];
    o.gl[thing] = 0;
    gl[`create${thing}`] = function (...args) {
      o.gl[thing]++;
      return make.apply(this, args);
    };
    gl[`delete${thing}`] = function (...args) {
      if (args[0]) o.gl[thing]--;
      return remove.apply(this, args);
    };
  }

  const { texSubImage2D } = gl;
  gl.texSubImage2D = function (...args) {
    if (args.at(-1) instanceof Uint8ClampedArray) o.beside++;
    return texSubImage2D.apply(this, args);
  };

  const drawing = ['drawElements', 'drawArrays', 'drawElementsInstanced', 'drawArraysInstanced'];
  const real = drawing.map((name) => gl[name]);
  const { requestAnimationFrame } = window;
  let pump: ReturnType<typeof setInterval> | undefined;
  const waiting: FrameRequestCallback[] = [];
  const visible = (yes: boolean): void => {
    for (const c of document.querySelectorAll('canvas')) c.style.visibility = yes ? '' : 'hidden';
  };
  o.hold = () => {
    window.requestAnimationFrame = (work) => waiting.push(work);
  };
  o.fast = (until = Number.POSITIVE_INFINITY) => {
    for (const name of drawing) gl[name] = () => {};
    visible(false);
    let now = performance.now();
    o.hold();
    pump = setInterval(() => {
      for (let picture = 0; picture < 20 && waiting.length > 0 && o.elapsed < until; picture++) {
        now += 100;
        o.elapsed += 0.1;
        for (const work of waiting.splice(0)) work(now);
      }
    });
  };
  o.normal = () => {
    clearInterval(pump);
    window.requestAnimationFrame = requestAnimationFrame;
    for (const work of waiting.splice(0)) requestAnimationFrame(work);
    drawing.forEach((name, nr) => {
      gl[name] = real[nr];
    });
    visible(true);
  };
}
