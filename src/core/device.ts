/** What the device can do, asked once and kept for the visit. */

const vragen = new Map<string, MediaQueryList | null>();

/** A live answer to a media query; false where there is none. */
export function media(vraag: string): boolean {
  let lijst = vragen.get(vraag);
  if (lijst === undefined) {
    try {
      lijst = globalThis.matchMedia?.(vraag) ?? null;
    } catch {
      lijst = null;
    }
    vragen.set(vraag, lijst);
  }
  return lijst?.matches ?? false;
}

/** True when the device's primary pointer is coarse, as on a touch screen. */
export const isAanraak = (): boolean => media('(pointer: coarse)');

/** The name of the graphics chip through a context that is thrown away at once, or "". */
function leesGpu(): string {
  try {
    const gl = document.createElement('canvas').getContext('webgl');
    if (!gl) return '';
    const extra = gl.getExtension('WEBGL_debug_renderer_info');
    const naam = gl.getParameter(extra ? extra.UNMASKED_RENDERER_WEBGL : gl.RENDERER);
    gl.getExtension('WEBGL_lose_context')?.loseContext();
    return String(naam ?? '');
  } catch {
    return '';
  }
}

let gpu: string | undefined;
/** The name of the graphics chip, asked once. */
export function gk203Gpu(): string {
  gpu ??= leesGpu();
  return gpu;
}

const STERK =
  /NVIDIA|GeForce|RTX|GTX|Quadro|Radeon *(RX|Pro)|Arc\(TM\) *A|Arc *A\d|Apple M\d|Apple GPU/i;
const ZWAK =
  /Intel|UHD|Iris|HD Graphics|Radeon *(\(TM\))? *Graphics|Vega|Microsoft Basic|SwiftShader|llvmpipe|Mesa|Mali|Adreno|PowerVR/i;

/** Whether a desktop with this graphics chip and this many cores counts as weak. */
export const isZwakkeGpu = (naam: string, kernen: number): boolean =>
  !STERK.test(naam) && (ZWAK.test(naam) || kernen <= 4);

let zwak: boolean | undefined;
/** A laptop or desktop with weak graphics. */
export function gk203Zwak(): boolean {
  zwak ??= !isAanraak() && isZwakkeGpu(gk203Gpu(), globalThis.navigator?.hardwareConcurrency || 8);
  return zwak;
}

const STERKE_TELEFOON =
  /Adreno *(\(TM\))? *(6[4-9]\d|[78]\d\d)(?!\d)|Mali-G(7[1-9]|[89]\d|6[1-9]\d|7[1-9]\d)(?!\d)|Immortalis|Xclipse|Apple GPU|PowerVR.*(BXM|DXT)/i;

let sterk: boolean | undefined;
/** A phone that can take full detail. */
export function gk199SterkToestel(): boolean {
  if (sterk === undefined) {
    const nav = globalThis.navigator as (Navigator & { deviceMemory?: number }) | undefined;
    sterk =
      STERKE_TELEFOON.test(gk203Gpu()) ||
      ((nav?.deviceMemory ?? 0) >= 8 && (nav?.hardwareConcurrency ?? 0) >= 8);
  }
  return sterk;
}
