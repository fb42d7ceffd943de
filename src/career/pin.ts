/**
 * The PIN of the admin panel. The build puts in the digest of the configured one; neither the page
 * nor the storage ever holds the digits.
 */

declare const __PIN_DIGEST__: string;

/** Without a configured PIN nothing opens the panel. */
export const PIN_DIGEST: string = typeof __PIN_DIGEST__ === 'string' ? __PIN_DIGEST__ : '';

const SALT = 'admin-pin:';

/** Digits of the fraction of a root, as 32 bits. */
const fractionDigits = (x: number): number => ((x - Math.floor(x)) * 4294967296) | 0;

const isPrime = (n: number): boolean => {
  for (let d = 2; d * d <= n; d++) if (n % d === 0) return false;
  return true;
};

/** SHA-256 of a short text, in hexadecimal. The browser's own only works on secure pages. */
export function sha256(text: string): string {
  const prime: number[] = [];
  for (let n = 2; prime.length < 64; n++) if (isPrime(n)) prime.push(n);
  const k = prime.map((p) => fractionDigits(Math.cbrt(p)));
  const h = prime.slice(0, 8).map((p) => fractionDigits(Math.sqrt(p)));

  const bytes = new TextEncoder().encode(text);
  const blocks = Math.ceil((bytes.length + 9) / 64);
  const words = new DataView(new ArrayBuffer(blocks * 64));
  bytes.forEach((b, i) => {
    words.setUint8(i, b);
  });
  words.setUint8(bytes.length, 0x80);
  words.setUint32(blocks * 64 - 4, bytes.length * 8);

  const turn = (x: number, n: number): number => (x >>> n) | (x << (32 - n));
  const w = new Int32Array(64);
  for (let block = 0; block < blocks; block++) {
    for (let i = 0; i < 64; i++) {
      if (i < 16) w[i] = words.getInt32(block * 64 + i * 4);
      else {
        const a = w[i - 15];
        const b = w[i - 2];
        const s0 = turn(a, 7) ^ turn(a, 18) ^ (a >>> 3);
        const s1 = turn(b, 17) ^ turn(b, 19) ^ (b >>> 10);
        w[i] = w[i - 16] + s0 + w[i - 7] + s1;
      }
    }
    let [a, b, c, d, e, f, g, z] = h;
    for (let i = 0; i < 64; i++) {
      const s1 = turn(e, 6) ^ turn(e, 11) ^ turn(e, 25);
      const t1 = (z + s1 + ((e & f) ^ (~e & g)) + k[i] + w[i]) | 0;
      const s0 = turn(a, 2) ^ turn(a, 13) ^ turn(a, 22);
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

export const isPin = (text: string): boolean => /^\d{4,8}$/.test(text);

/** What is kept of a PIN. */
export const pinDigest = (pin: string): string => sha256(SALT + pin);
