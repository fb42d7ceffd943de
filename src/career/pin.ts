/**
 * The PIN of the admin panel. The build puts in the digest of the configured one; neither the page
 * nor the storage ever holds the digits.
 */

declare const __PIN_DIGEST__: string;

/** Without a configured PIN nothing opens the panel. */
export const PIN_DIGEST: string = typeof __PIN_DIGEST__ === 'string' ? __PIN_DIGEST__ : '';

const ZOUT = 'admin-pin:';

/** Digits of the fraction of a root, as 32 bits. */
const breuk = (x: number): number => ((x - Math.floor(x)) * 4294967296) | 0;

const isPriem = (n: number): boolean => {
  for (let d = 2; d * d <= n; d++) if (n % d === 0) return false;
  return true;
};

/** SHA-256 of a short text, in hexadecimal. The browser's own only works on secure pages. */
export function sha256(tekst: string): string {
  const priem: number[] = [];
  for (let n = 2; priem.length < 64; n++) if (isPriem(n)) priem.push(n);
  const k = priem.map((p) => breuk(Math.cbrt(p)));
  const h = priem.slice(0, 8).map((p) => breuk(Math.sqrt(p)));

  const bytes = new TextEncoder().encode(tekst);
  const blokken = Math.ceil((bytes.length + 9) / 64);
  const woorden = new DataView(new ArrayBuffer(blokken * 64));
  bytes.forEach((b, i) => {
    woorden.setUint8(i, b);
  });
  woorden.setUint8(bytes.length, 0x80);
  woorden.setUint32(blokken * 64 - 4, bytes.length * 8);

  const draai = (x: number, n: number): number => (x >>> n) | (x << (32 - n));
  const w = new Int32Array(64);
  for (let blok = 0; blok < blokken; blok++) {
    for (let i = 0; i < 64; i++) {
      if (i < 16) w[i] = woorden.getInt32(blok * 64 + i * 4);
      else {
        const a = w[i - 15];
        const b = w[i - 2];
        const s0 = draai(a, 7) ^ draai(a, 18) ^ (a >>> 3);
        const s1 = draai(b, 17) ^ draai(b, 19) ^ (b >>> 10);
        w[i] = w[i - 16] + s0 + w[i - 7] + s1;
      }
    }
    let [a, b, c, d, e, f, g, z] = h;
    for (let i = 0; i < 64; i++) {
      const s1 = draai(e, 6) ^ draai(e, 11) ^ draai(e, 25);
      const t1 = (z + s1 + ((e & f) ^ (~e & g)) + k[i] + w[i]) | 0;
      const s0 = draai(a, 2) ^ draai(a, 13) ^ draai(a, 22);
      const t2 = (s0 + ((a & b) ^ (a & c) ^ (b & c))) | 0;
      z = g;
      g = f;
      f = e;
      e = (d + t1) | 0;
      d = c;
      c = b;
      b = a;
      a = (t1 + t2) | 0;
    }
    [a, b, c, d, e, f, g, z].forEach((v, i) => {
      h[i] = (h[i] + v) | 0;
    });
  }
  return h.map((v) => (v >>> 0).toString(16).padStart(8, '0')).join('');
}

export const isPin = (tekst: string): boolean => /^\d{4,8}$/.test(tekst);

/** What is kept of a PIN. */
export const pinDigest = (pin: string): string => sha256(ZOUT + pin);
