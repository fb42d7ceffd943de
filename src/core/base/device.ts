/** What the device can do, asked once and kept for the visit. */

const queries = new Map<string, MediaQueryList | null>();

/** The answer to a media query, as it is now; false where there is none. */
export function media(query: string): boolean {
  let list = queries.get(query);
  if (list === undefined) {
    try {
      list = globalThis.matchMedia?.(query) ?? null;
    } catch {
      list = null;
    }
    // Asked many times a frame: reading its answer costs nothing.
    queries.set(query, list);
  }
  return list?.matches ?? false;
}

/** True when the device's primary pointer is coarse, as on a touch screen. */
export const isTouchDevice = (): boolean => media('(pointer: coarse)');

/** The name of the graphics chip, or "" where the browser draws nothing in 3D; absent: not asked yet. */
let gpu: string | undefined;
let draws = false;

/** Asks a context that is there already: making one takes a browser its time. */
export function readCard(gl: WebGLRenderingContext | WebGL2RenderingContext): void {
  if (draws) return;
  const extra = gl.getExtension('WEBGL_debug_renderer_info');
  gpu = String(gl.getParameter(extra ? extra.UNMASKED_RENDERER_WEBGL : gl.RENDERER) ?? '');
  draws = true;
}

/** Asks once, through a context that is thrown away at once. */
function askCard(): void {
  if (gpu !== undefined) return;
  gpu = '';
  try {
    const gl = document.createElement('canvas').getContext('webgl2');
    if (!gl) return;
    readCard(gl);
    gl.getExtension('WEBGL_lose_context')?.loseContext();
  } catch {
    // no 3D here
  }
}

/** Whether the browser draws in 3D at all; many don't once hardware acceleration is off. */
export function canDraw3D(): boolean {
  askCard();
  return draws;
}

/** The name of the graphics chip. */
export function gk203Gpu(): string {
  askCard();
  return gpu ?? '';
}

const STRONG_GPU =
  /NVIDIA|GeForce|RTX|GTX|Quadro|Radeon *(RX|Pro)|Arc\(TM\) *A|Arc *A\d|Apple M\d|Apple GPU/i;
const WEAK_GPU =
  /Intel|UHD|Iris|HD Graphics|Radeon *(\(TM\))? *Graphics|Vega|Microsoft Basic|SwiftShader|llvmpipe|Mesa|Mali|Adreno|PowerVR/i;

/** Whether a desktop with this graphics chip and this many cores counts as weak. */
export const isWeakGpu = (name: string, cores: number): boolean =>
  !STRONG_GPU.test(name) && (WEAK_GPU.test(name) || cores <= 4);

let weak: boolean | undefined;
/** A laptop or desktop with weak graphics. */
export function gk203Zwak(): boolean {
  weak ??=
    !isTouchDevice() && isWeakGpu(gk203Gpu(), globalThis.navigator?.hardwareConcurrency || 8);
  return weak;
}

const STRONG_PHONE =
  /Adreno *(\(TM\))? *(6[4-9]\d|[78]\d\d)(?!\d)|Mali-G(7[1-9]|[89]\d|6[1-9]\d|7[1-9]\d)(?!\d)|Immortalis|Xclipse|Apple GPU|PowerVR.*(BXM|DXT)/i;

let strong: boolean | undefined;
/** A phone that can take full detail. */
export function gk199SterkToestel(): boolean {
  if (strong === undefined) {
    const nav = globalThis.navigator as (Navigator & { deviceMemory?: number }) | undefined;
    strong =
      STRONG_PHONE.test(gk203Gpu()) ||
      ((nav?.deviceMemory ?? 0) >= 8 && (nav?.hardwareConcurrency ?? 0) >= 8);
  }
  return strong;
}
