/** The page's fixed elements, taken once when the game starts. */
export interface GamePage {
  /** the 3D view */
  gl: HTMLCanvasElement;
  /** the race display above it */
  hud: HTMLCanvasElement;
  hctx: CanvasRenderingContext2D;
}

export let page: GamePage | null = null;

export function takePage(): GamePage {
  const gl = document.getElementById('gl');
  const hud = document.getElementById('hudcv');
  if (!(gl instanceof HTMLCanvasElement) || !(hud instanceof HTMLCanvasElement))
    throw new Error('the page has no canvases "gl" and "hudcv"');
  const hctx = hud.getContext('2d');
  if (!hctx) throw new Error('no 2D drawing surface');
  page = { gl, hud, hctx };
  return page;
}
