/** Draws the stickers' designs, each on a clear surface of w by h pixels. */
import { hex2rgb3, V3 } from '../../core/base/math';
import { addRoundRect } from '../../core/shapes/canvas';
import type { StickerId } from '../../data/stickers';

type Ctx = CanvasRenderingContext2D;
/** `second` is for outlines and details; a sticker of one colour has none. */
type Draw = (c: Ctx, w: number, h: number, first: string, second?: string) => void;

const TURN = 2 * Math.PI;
/**
 * The canvas takes the first family in this list that it can use, so the text is still drawn in
 * Arial or a plain sans-serif, though with other widths.
 */
const LETTERS = '"Plus Jakarta Sans", Arial, sans-serif';

/** Outlines the figure that was just drawn. */
function outline(c: Ctx, colour: string | undefined, width: number): void {
  // Without a colour nothing is stroked, so drawings can pass their optional `second` straight on.
  // A stroke lies half inside and half outside the edge: called after a fill it eats into the
  // figure, called before it the fill hides the inner half.
  if (!colour) return;
  c.strokeStyle = colour;
  c.lineWidth = width;
  c.lineJoin = 'round';
  c.stroke();
}

/** A closed figure through points. */
function polygon(c: Ctx, points: readonly (readonly [x: number, y: number])[]): void {
  c.beginPath();
  // On an empty path the first `lineTo` merely sets the starting point, so no `moveTo` is needed.
  for (const [x, y] of points) c.lineTo(x, y);
  c.closePath();
}

/**
 * Leaves the circle as the current path for `fill` and `outline`. Whatever path was there before
 * is gone, so finish that figure first.
 */
function disc(c: Ctx, x: number, y: number, r: number): void {
  c.beginPath();
  c.arc(x, y, r, 0, TURN);
}

/**
 * Keeps both the path and the colour set: an `outline` can follow, and several drawings go on with
 * a bare `c.fill()` or `fillRect` in this colour.
 */
function fill(c: Ctx, colour: string): void {
  c.fillStyle = colour;
  c.fill();
}

/** Draws twice, mirrored about a point. */
function bothSides(c: Ctx, x: number, y: number, draw: () => void): void {
  // The callback draws with (x, y) as its origin and x pointing outward; for the second side x is
  // flipped. Saving and restoring keeps the two shifts from adding up.
  for (const side of [1, -1]) {
    c.save();
    c.translate(x, y);
    c.scale(side, 1);
    draw();
    c.restore();
  }
}

/** A skull of size s around a point. Without a second colour its features are holes. */
function skull(
  c: Ctx,
  x: number,
  y: number,
  s: number,
  first: string,
  second: string | undefined,
): void {
  c.save();
  c.translate(x, y);
  // From here on all lengths are parts of s, line widths included: the 0.04 of the outline is 4%
  // of the skull's size.
  c.scale(s, s);
  c.beginPath();
  c.moveTo(-0.42, 0.05);
  // The cranium runs from the left cheek to the right one, then the corners below lead round the
  // jaw and back to the left.
  c.bezierCurveTo(-0.46, -0.5, 0.46, -0.5, 0.42, 0.05);
  for (const [px, py] of [
    [0.3, 0.18],
    [0.27, 0.42],
    [-0.27, 0.42],
    [-0.3, 0.18],
  ])
    c.lineTo(px, py);
  c.closePath();
  fill(c, first);
  outline(c, second, 0.04);
  // In this mode a fill erases what lies under it, and just its opacity counts. That is why '#000'
  // below will do as a colour when there is no second one. The mode lasts until the `restore` at
  // the end.
  if (!second) c.globalCompositeOperation = 'destination-out';
  for (const side of [-1, 1]) {
    c.beginPath();
    // Multiplying by `side` mirrors both the place and the tilt of the eyes.
    c.ellipse(side * 0.17, -0.02, 0.12, 0.14, -side * 0.15, 0, TURN);
    fill(c, second ?? '#000');
  }
  polygon(c, [
    [0, 0.1],
    [-0.06, 0.22],
    [0.06, 0.22],
  ]);
  // The nose takes the fill colour that the eyes left behind, as do the teeth after it.
  c.fill();
  // Five slits, 0.09 apart from -0.18 to 0.18. Taking off 0.012, half their width, centres each on
  // its place.
  for (let t = -2; t <= 2; t++) c.fillRect(0.09 * t - 0.012, 0.3, 0.024, 0.12);
  c.restore();
}

/**
 * Sizes and places are in pixels of the surface, so callers multiply by w or h themselves.
 */
interface Lettering {
  size: number;
  /**
   * Height of the middle of the text; 0, the top edge, when left out.
   */
  y?: number;
  /** the widest that the text may be */
  most?: number;
  /**
   * Letters are italic unless this is set.
   */
  upright?: boolean;
  /** colour and width of a line around the letters */
  around?: readonly [colour: string | undefined, width: number];
}

/** Heavy letters around the middle of the surface. */
function letters(c: Ctx, w: number, text: string, colour: string, k: Lettering): void {
  c.font = `${k.upright ? '' : 'italic '}800 ${k.size}px ${LETTERS}`;
  c.textAlign = 'center';
  c.textBaseline = 'middle';
  c.lineJoin = 'round';
  // Without `around` both parts are undefined and the line is skipped, just as when its colour is
  // missing.
  const [edge, width] = k.around ?? [];
  if (edge && width) {
    c.strokeStyle = edge;
    c.lineWidth = width;
    // The line goes under the letters, so half of its width stays visible around them. It gets the
    // same `most` as the fill, or squeezed text would no longer match its edge.
    c.strokeText(text, w / 2, k.y ?? 0, k.most);
  }
  // This colour stays set afterwards; `turbo` draws its bar with it.
  c.fillStyle = colour;
  c.fillText(text, w / 2, k.y ?? 0, k.most);
}

/**
 * The weights add up to 1, so a grey gives the value of its own channels. Green counts most and
 * blue least.
 */
const brightness = (colour: string): number => V3.dot(hex2rgb3(colour), [0.3, 0.59, 0.11]);

/** Dark details for a light sticker, light ones for a dark one. */
const contrast = (colour: string): string => (brightness(colour) > 0.3 ? '#111111' : '#f6f6f4');

/** A start number on a disc. */
const startNumber =
  (text: string, size: number, y: number): Draw =>
  (c, w, h, first, second = contrast(first)) => {
    // `size` is a part of the width and `y` of the height. The ring stays within the surface: 0.46
    // w plus half of its 0.04 w line makes 0.48 w of the 0.5 w there is.
    disc(c, w / 2, h / 2, 0.46 * w);
    fill(c, first);
    outline(c, second, 0.04 * w);
    letters(c, w, text, second, { size: size * w, y: y * h });
  };

/** A row of feathers beside each other, from the middle outward. */
function feathers(
  c: Ctx,
  count: number,
  draw: (k: number) => void,
  first: string,
  edge: () => void,
): void {
  // Each feather is filled and edged before the next, so a later one lies over the one before it.
  // `draw` has to add just one open figure, as the path is begun and closed here.
  for (let k = 0; k < count; k++) {
    c.beginPath();
    draw(k);
    c.closePath();
    fill(c, first);
    edge();
  }
}

/** Places of the flames: height, length (parts of the surface), swing, phase and thickness. */
const FLAMES = [
  [0.5, 0.96, 0.12, 0, 0.16],
  [0.3, 0.74, -0.1, 1.2, 0.12],
  [0.72, 0.82, 0.1, 2.1, 0.12],
  [0.4, 0.58, 0.14, 0.6, 0.1],
  [0.62, 0.64, -0.12, 2.8, 0.1],
  [0.18, 0.46, 0.08, 1.7, 0.08],
  [0.84, 0.5, -0.08, 0.9, 0.08],
] as const;

/** One outline of all flames: along their upper edges to the tips, and back along the lower ones. */
function flames(c: Ctx, w: number, h: number): void {
  // Leaves one path of all the tongues and the rounded root, for the caller to stroke and fill.
  // All parts run the same way round, so places where they overlap stay filled.
  const steps = 40;
  c.beginPath();
  for (const [height, length, swing, phase, thickness] of FLAMES) {
    const a = 1.9 * swing * h;
    const edge = (i: number, side: number): void => {
      const u = i / steps;
      // At the root, where u is 0, the swing vanishes and the tongue starts at its own height. For
      // the first one a is 0.228 h, and its tip ends near 0.5 h - 0.217 h + 0.182 h = 0.466 h.
      const middle = height * h + a * Math.sin(1.6 * Math.PI * u + phase) * u + 0.8 * a * u ** 3;
      // Half the thickness shrinks to 0 at u = 1, so both edges meet in a point. The first tongue
      // starts with 0.16 h on either side of its middle.
      const half = thickness * h * (1 - u) ** 0.75 * (0.75 + 0.25 * Math.cos(6 * u + phase));
      c.lineTo(0.03 * w + length * w * u, middle + side * half);
    };
    // Starts a separate figure for each tongue; without it a line would join it to the previous
    // one.
    c.moveTo(0.03 * w, height * h);
    for (let i = 0; i <= steps; i++) edge(i, -1);
    for (let i = steps; i >= 0; i--) edge(i, 1);
    c.closePath();
  }
  // The ellipse begins at its rightmost point, 0.06 w + 0.05 w. Moving there first avoids a stray
  // line from the last tongue.
  c.moveTo(0.11 * w, 0.5 * h);
  c.ellipse(0.06 * w, 0.5 * h, 0.05 * w, 0.42 * h, 0, 0, TURN);
}

/**
 * Draws upright around the origin, so the caller has to move and turn the surface first.
 */
function piston(c: Ctx, w: number, h: number, first: string, second?: string): void {
  c.fillStyle = first;
  // The rod runs down to 0.42 h, the middle of the disc that is drawn over its end later.
  c.fillRect(-0.035 * w, -0.2 * h, 0.07 * w, 0.62 * h);
  c.beginPath();
  addRoundRect(c, -0.13 * w, -0.44 * h, 0.26 * w, 0.22 * h, 0.03 * w);
  fill(c, first);
  outline(c, second, 0.015 * w);
  if (second) {
    c.fillStyle = second;
    for (const y of [-0.4, -0.355, -0.31]) c.fillRect(-0.13 * w, y * h, 0.26 * w, 0.012 * h);
  }
  disc(c, 0, 0.42 * h, 0.07 * w);
  fill(c, first);
  outline(c, second, 0.015 * w);
}

/** Pips of a die, in steps of their distance from the middle. */
const FIVE = [
  [-1, -1],
  [1, -1],
  [0, 0],
  [-1, 1],
  [1, 1],
] as const;
/**
 * Two columns of three pips.
 */
const SIX = [-1, 1].flatMap((x) => [-1, 0, 1].map((y) => [x, y] as const));

/** The same droplets every time. */
function splashes(): () => number {
  // Every generator starts from the same number, so a sticker looks the same each time it is
  // drawn. The first value is (9301 * 7 + 49297) % 233280 = 114404, divided by 233280 about 0.49;
  // values run from 0 up to but not including 1.
  let s = 7;
  return () => {
    s = (9301 * s + 49297) % 233280;
    return s / 233280;
  };
}

/**
 * The type demands a drawing for each sticker id, so a new id doesn't compile until it has one
 * here. Nearly all measures are parts of w and h, so that a design scales with its surface.
 */
export const STICKER_DRAWINGS: Readonly<Record<StickerId, Draw>> = {
  doodskop: (c, w, h, first, second) => skull(c, w / 2, h / 2, 0.9 * w, first, second),

  doodskopvleugels: (c, w, h, first, second) => {
    bothSides(c, w / 2, 0.45 * h, () => {
      const feather = (k: number): void => {
        const y = (-0.2 + 0.12 * k) * h;
        // The roots are placed by h and not by w, because the skull between the wings is sized by
        // h too: half its width is 0.42 * 0.62 h, about 0.26 h.
        c.moveTo(0.25 * h, y);
        c.quadraticCurveTo(0.3 * w, y - 0.15 * h, (0.48 - 0.06 * k) * w, y + (0.02 * k - 0.05) * h);
        c.quadraticCurveTo(0.3 * w, y + 0.05 * h, 0.25 * h, y + 0.1 * h);
      };
      feathers(c, 5, feather, first, () => outline(c, second, 0.015 * h));
    });
    // Comes after the wings, so that its edge lies on top where they touch.
    skull(c, w / 2, h / 2, 0.62 * h, first, second);
  },

  zuigers: (c, w, h, first, second) => {
    for (const angle of [Math.PI / 4, -Math.PI / 4]) {
      // Both pistons turn about the middle of the surface. Without `save` and `restore` the second
      // would be turned on top of the first one's turn.
      c.save();
      c.translate(w / 2, h / 2);
      c.rotate(angle);
      piston(c, w, h, first, second);
      c.restore();
    }
  },

  vlammen: (c, w, h, first, second) => {
    flames(c, w, h);
    // Stroked before the fill, which then hides the lines where tongues cross; what remains is an
    // edge around the whole fire.
    outline(c, second, 0.045 * h);
    const heat = c.createLinearGradient(0, 0, w, 0);
    heat.addColorStop(0, first);
    // The left half keeps the first colour, and the change to the second starts at the middle.
    // With one colour the gradient is even.
    heat.addColorStop(0.5, first);
    heat.addColorStop(1, second ?? first);
    c.fillStyle = heat;
    c.fill();
  },

  tribal: (c, w, h, first, second) => {
    c.beginPath();
    for (let k = 0; k < 4; k++) {
      const x = (0.05 + 0.2 * k) * w;
      // The curls start low and high by turns: 0.65 h, 0.35 h, 0.65 h, 0.35 h.
      const y = (k % 2 ? 0.35 : 0.65) * h;
      c.moveTo(x, y);
      c.bezierCurveTo(
        x + 0.15 * w,
        y - 0.5 * h,
        x + 0.3 * w,
        y + 0.1 * h,
        x + 0.42 * w,
        y - 0.32 * h,
      );
      c.bezierCurveTo(x + 0.3 * w, y + 0.3 * h, x + 0.12 * w, y - 0.05 * h, x, y);
      c.closePath();
    }
    outline(c, second, 0.06 * h);
    fill(c, first);
  },

  bliksem: (c, w, h, first, second) => {
    const bolt = [
      [0, 0.42],
      [0.4, 0.3],
      [0.38, 0.48],
      [0.75, 0.32],
      [0.72, 0.5],
      [1, 0.38],
      [0.62, 0.72],
      [0.65, 0.55],
      [0.28, 0.7],
      [0.3, 0.55],
    ];
    polygon(
      c,
      bolt.map(([x, y]) => [x * w, y * h]),
    );
    fill(c, first);
    outline(c, second, 0.04 * h);
  },

  dambord: (c, w, h, first, second) => {
    for (let i = 0; i < 8; i++) {
      for (let j = 0; j < 4; j++) {
        // The other fields take the second colour, or stay clear if there is none.
        const colour = (i + j) % 2 ? first : second;
        if (!colour) continue;
        c.fillStyle = colour;
        // A little larger, or the seams would show.
        const y = (j * h) / 4 + 0.05 * h * Math.sin(0.6 * i);
        // The sine depends on the column alone, so a column moves as a whole and the flag waves by
        // at most 0.05 h.
        c.fillRect((i * w) / 8, y, w / 8 + 0.5, h / 4 + 0.5);
      }
    }
  },

  strepen: (c, w, h, first, second) => {
    c.fillStyle = first;
    for (const x of [0.18, 0.56]) c.fillRect(x * w, 0, 0.26 * w, h);
    if (!second) return;
    c.fillStyle = second;
    // Thin lines that touch the bands without covering them: the first band runs from 0.18 to
    // 0.44, so its lines lie at 0.15 to 0.18 and 0.44 to 0.47.
    for (const x of [0.15, 0.44, 0.53, 0.82]) c.fillRect(x * w, 0, 0.03 * w, h);
  },

  haai: (c, w, h, first, second = '#c3161c') => {
    // Lips: the height of the mouth's edges from corner to corner.
    const upper = (t: number): number => (0.1 + 0.9 * t * (1 - t)) * h;
    // Both lips are at 0.1 h for t = 0 and t = 1, so they meet in the corners. Halfway the upper
    // one is at 0.325 h and this one at 0.95 h.
    const lower = (t: number): number => (0.1 + 3.4 * t * (1 - t)) * h;
    const steps = 40;
    c.beginPath();
    for (let i = 0; i <= steps; i++) c.lineTo((w * i) / steps, upper(i / steps));
    for (let i = steps; i >= 0; i--) c.lineTo((w * i) / steps, lower(i / steps));
    c.closePath();
    fill(c, second);
    c.save();
    // The path of the mouth is still current after its fill and becomes the limit for the teeth.
    c.clip();
    const teeth = 11;
    for (let i = 0; i < teeth; i++) {
      const t = (i + 0.5) / teeth;
      const half = 0.48 / teeth;
      // Upper and lower teeth each take 46% of the opening, so their tips leave 8% free between
      // them.
      const long = 0.46 * (lower(t) - upper(t));
      for (const [edge, way] of [
        [upper, 1],
        [lower, -1],
      ] as const) {
        // The base lies 0.04 h beyond the lip, up for upper teeth and down for lower ones. The
        // clip cuts it off along the curve, so no gap shows at the gum.
        polygon(c, [
          [(t - half) * w, edge(t - half) - 0.04 * h * way],
          [(t + half) * w, edge(t + half) - 0.04 * h * way],
          [t * w, edge(t) + long * way],
        ]);
        fill(c, first);
      }
    }
    // Also ends the clipping, which would otherwise limit what is drawn later.
    c.restore();
  },

  klauw: (c, w, h, first, second) => {
    for (let k = 0; k < 3; k++) {
      const x = (0.22 + 0.22 * k) * w;
      c.beginPath();
      c.moveTo(x, 0.05 * h);
      c.quadraticCurveTo(x + 0.12 * w, 0.5 * h, x - 0.02 * w, 0.95 * h);
      // The way back bulges less than the way down, which leaves a thin crescent: about halfway
      // they are at x + 0.055 w and x + 0.015 w, so 0.04 w apart.
      c.quadraticCurveTo(x + 0.06 * w, 0.5 * h, x - 0.04 * w, 0.08 * h);
      c.closePath();
      fill(c, first);
      outline(c, second, 0.012 * w);
    }
  },

  ster: (c, w, h, first, second) => {
    const points = Array.from({ length: 10 }, (_, i): [number, number] => {
      // A quarter turn back puts the first point at the top. Even points lie on the outer circle
      // and odd ones on the inner.
      const a = (i / 10) * TURN - Math.PI / 2;
      const r = (i % 2 ? 0.2 : 0.47) * w;
      return [w / 2 + r * Math.cos(a), h / 2 + r * Math.sin(a)];
    });
    polygon(c, points);
    fill(c, first);
    outline(c, second, 0.03 * w);
  },

  vleugels: (c, w, h, first, second) =>
    bothSides(c, w / 2, h / 2, () => {
      const feather = (k: number): void => {
        // Feathers are 0.1 h apart and as high at the root, so the roots join up. The tips draw in
        // from 0.49 w for the first to 0.24 w for the last.
        const y = (-0.3 + 0.1 * k) * h;
        c.moveTo(0.04 * w, y);
        c.quadraticCurveTo(0.25 * w, y - 0.18 * h, (0.49 - 0.05 * k) * w, y - 0.08 * h);
        c.quadraticCurveTo(0.25 * w, y + 0.04 * h, 0.04 * w, y + 0.1 * h);
      };
      feathers(c, 6, feather, first, () => outline(c, second, 0.012 * h));
    }),

  kroon: (c, w, h, first, second) => {
    const crown = [
      [0.1, 0.8],
      [0.05, 0.25],
      [0.3, 0.5],
      [0.5, 0.12],
      [0.7, 0.5],
      [0.95, 0.25],
      [0.9, 0.8],
    ];
    polygon(
      c,
      crown.map(([x, y]) => [x * w, y * h]),
    );
    fill(c, first);
    outline(c, second, 0.035 * h);
    for (const [x, y] of [
      [0.05, 0.22],
      [0.5, 0.1],
      [0.95, 0.22],
    ]) {
      // The balls come last and cover the crown's points, with their middles slightly above them.
      disc(c, x * w, y * h, 0.06 * h);
      fill(c, second ?? first);
    }
  },

  dobbel: (c, w, h, first, second) => {
    const s = 0.62 * h;
    const die = (x: number, y: number, angle: number, pips: typeof FIVE | typeof SIX): void => {
      c.save();
      // Moving before turning makes the die turn about its own middle.
      c.translate(x * w, y * h);
      c.rotate(angle);
      c.beginPath();
      addRoundRect(c, -s / 2, -s / 2, s, s, 0.16 * s);
      fill(c, first);
      outline(c, second, 0.04 * s);
      for (const [px, py] of pips) {
        // Pips reach 0.26 s + 0.08 s = 0.34 s from the middle, well within the die's half side of
        // 0.5 s.
        disc(c, 0.26 * s * px, 0.26 * s * py, 0.08 * s);
        fill(c, second ?? contrast(first));
      }
      c.restore();
    };
    die(0.3, 0.5, -0.3, FIVE);
    die(0.7, 0.45, 0.25, SIX);
  },

  acht: (c, w, h, first, second) => {
    disc(c, w / 2, h / 2, 0.46 * w);
    fill(c, first);
    outline(c, second, 0.02 * w);
    disc(c, 0.46 * w, 0.44 * h, 0.2 * w);
    fill(c, second ?? contrast(first));
    c.font = `800 ${0.27 * w}px Arial, sans-serif`;
    c.textAlign = 'center';
    c.textBaseline = 'middle';
    // The spot left its own colour set, in which the figure would not be seen.
    c.fillStyle = first;
    c.fillText('8', 0.46 * w, 0.46 * h);
  },

  web: (c, w, h, first, second) => {
    c.strokeStyle = first;
    c.lineWidth = 0.014 * w;
    // The web hangs in the top left corner. Spokes are 15 degrees apart, from 0 along the top edge
    // to 6 down the left one; halves are allowed and serve for the sag between two spokes. `r` is
    // a part of the surface, so the web stretches with it.
    const at = (spoke: number, r: number): [number, number] => {
      const a = (spoke * Math.PI) / 12;
      return [r * w * Math.cos(a), r * h * Math.sin(a)];
    };
    for (let k = 0; k <= 6; k++) {
      c.beginPath();
      c.moveTo(0, 0);
      c.lineTo(...at(k, 1.3));
      c.stroke();
    }
    for (let ring = 1; ring <= 6; ring++) {
      c.beginPath();
      for (let k = 0; k <= 6; k++) {
        // Odd spokes hold the thread a little nearer to the corner, which makes the rings uneven.
        // Between spokes the curve is pulled in further, to 0.85 of this.
        const r = 0.16 * ring * (k % 2 ? 0.92 : 1);
        if (k === 0) c.moveTo(...at(k, r));
        else c.quadraticCurveTo(...at(k - 0.5, 0.85 * r), ...at(k, r));
      }
      c.stroke();
    }
    if (!second) return;
    c.beginPath();
    // Both radii depend on w, so this oval keeps its shape whatever the surface's height.
    c.ellipse(0.62 * w, 0.62 * h, 0.05 * w, 0.07 * w, -0.7, 0, TURN);
    fill(c, second);
  },

  kogelgaten: (c, w, h, first, second) => {
    for (const [x, y, size] of [
      [0.2, 0.3, 1],
      [0.55, 0.55, 0.8],
      [0.8, 0.25, 0.9],
      [0.35, 0.75, 0.7],
    ]) {
      const r = 0.1 * h * size;
      c.save();
      c.translate(x * w, y * h);
      c.strokeStyle = first;
      c.lineWidth = 0.18 * r;
      for (let s = 0; s < 7; s++) {
        // Adding the size turns the cracks a little differently for each hole, as no two sizes are
        // the same.
        const a = (TURN * s) / 7 + size;
        c.beginPath();
        c.moveTo(r * Math.cos(a), r * Math.sin(a));
        c.lineTo(2.6 * r * Math.cos(a), 2.6 * r * Math.sin(a));
        c.stroke();
      }
      // Covers the inner ends of the cracks, which start at r, so they seem to come from under the
      // rim.
      disc(c, 0, 0, 1.2 * r);
      fill(c, first);
      disc(c, 0, 0, 0.75 * r);
      fill(c, second ?? contrast(first));
      c.restore();
    }
  },

  tijger: (c, w, h, first, second) => {
    for (let k = 0; k < 9; k++) {
      const x = (0.05 + 0.11 * k) * w;
      // Moves the upper point one way and the lower one the other. In even stripes the upper is at
      // x + 0.005 w and the lower at x + 0.065 w; they pass each other between 0.5 h and 0.6 h.
      const bend = (k % 2 ? 0.02 : -0.02) * w;
      c.beginPath();
      c.moveTo(x, 0);
      c.quadraticCurveTo(x - 0.01 * w, 0.35 * h, x + 0.025 * w + bend, 0.6 * h);
      c.quadraticCurveTo(x + 0.05 * w, 0.3 * h, x + 0.05 * w, 0);
      c.closePath();
      fill(c, first);
      c.beginPath();
      c.moveTo(x + 0.02 * w, h);
      c.quadraticCurveTo(x + 0.02 * w, 0.7 * h, x + 0.045 * w - bend, 0.5 * h);
      c.quadraticCurveTo(x + 0.08 * w, 0.75 * h, x + 0.07 * w, h);
      c.closePath();
      fill(c, first);
      outline(c, second, 0.004 * w);
    }
  },

  golf: (c, w, h, first, second) => {
    c.beginPath();
    c.moveTo(0, h);
    c.bezierCurveTo(0.2 * w, 0.2 * h, 0.5 * w, 0.05 * h, 0.62 * w, 0.35 * h);
    c.bezierCurveTo(0.55 * w, 0.3 * h, 0.5 * w, 0.45 * h, 0.6 * w, 0.55 * h);
    c.bezierCurveTo(0.75 * w, 0.6 * h, 0.85 * w, 0.5 * h, w, 0.7 * h);
    c.lineTo(w, h);
    c.closePath();
    fill(c, first);
    outline(c, second, 0.025 * h);
    if (!second) return;
    for (let k = 0; k < 3; k++) {
      c.beginPath();
      c.moveTo((0.1 + 0.1 * k) * w, h);
      c.quadraticCurveTo(
        (0.3 + 0.08 * k) * w,
        (0.45 + 0.1 * k) * h,
        (0.5 + 0.05 * k) * w,
        (0.5 + 0.08 * k) * h,
      );
      // The lines inside the wave keep the colour that `outline` set; just their width changes.
      c.lineWidth = 0.02 * h;
      c.stroke();
    }
  },

  spetters: (c, w, h, first, second) => {
    const next = splashes();
    for (const [x, y, size, colour] of [
      [0.4, 0.5, 0.26, first],
      [0.75, 0.35, 0.14, second ?? first],
      [0.2, 0.25, 0.1, first],
    ] as const) {
      const r = size * h;
      disc(c, x * w, y * h, r);
      fill(c, colour);
      for (let k = 0; k < 14; k++) {
        // Each droplet takes three numbers in a fixed order: angle, distance, size. Another order
        // or count changes all droplets after it.
        const a = TURN * next();
        // Between 1.2 and 2.5 times the blob's radius from its middle, so the nearest droplets may
        // run into the blob.
        const far = r * (1.2 + 1.3 * next());
        disc(c, x * w + far * Math.cos(a), y * h + far * Math.sin(a), r * (0.08 + 0.2 * next()));
        c.fill();
      }
    }
  },

  hartslag: (c, w, h, first, second) => {
    c.lineJoin = c.lineCap = 'round';
    c.beginPath();
    for (const [x, y] of [
      [0.03, 0.55],
      [0.3, 0.55],
      [0.36, 0.3],
      [0.42, 0.85],
      [0.5, 0.12],
      [0.56, 0.7],
      [0.6, 0.55],
      [0.97, 0.55],
    ])
      c.lineTo(x * w, y * h);
    // The same open line is stroked twice, wide and then narrow, which leaves an edge of 0.04 h on
    // both sides. The other order would bury the first colour.
    outline(c, second, 0.16 * h);
    outline(c, first, 0.08 * h);
  },

  rondel77: startNumber('77', 0.5, 0.53),

  turbo: (c, w, h, first, second) => {
    const around = [second, 0.09 * h] as const;
    letters(c, w, 'TURBO', first, { size: 0.78 * h, y: 0.48 * h, most: 0.96 * w, around });
    // The bar has the letters' colour, which `letters` left set.
    c.fillRect(0.02 * w, 0.88 * h, 0.96 * w, 0.05 * h);
  },

  mervald: (c, w, h, first, second) => {
    c.font = `800 ${0.7 * h}px ${LETTERS}`;
    c.textBaseline = 'middle';
    const [begin, rest] = ['Mer', 'vald'];
    // Widths depend on the font, so it has to be set before measuring.
    const wide = c.measureText(begin).width;
    const all = wide + c.measureText(rest).width;
    c.save();
    c.translate(w / 2, 0.55 * h);
    // Squeezes text that is wider than 0.94 w, but never stretches it. Both parts shrink together
    // because they are drawn under the same scale.
    c.scale(Math.min(1, (0.94 * w) / all), 1);
    c.fillStyle = first;
    c.fillText(begin, -all / 2, 0);
    c.fillStyle = second ?? '#ff6a10';
    // Starts where the first part ends. With widths of 300 and 400 the parts begin at -350 and
    // -50.
    c.fillText(rest, wide - all / 2, 0);
    c.restore();
  },

  nitrox: (c, w, h, first, second) => {
    polygon(c, [
      [0.03 * w, 0.12 * h],
      [0.97 * w, 0.12 * h],
      [0.9 * w, 0.88 * h],
      [0.1 * w, 0.88 * h],
    ]);
    fill(c, second ?? contrast(first));
    // At most 0.8 w wide, which is the width of the plate at its narrow bottom.
    letters(c, w, 'NITRO-X', first, { size: 0.55 * h, y: 0.53 * h, most: 0.8 * w });
  },

  honingraat: (c, w, h, first, second) => {
    const r = 0.12 * h;
    for (let i = 0; i < 9; i++) {
      for (let j = 0; j < 6; j++) {
        const x = 1.6 * r + 1.75 * r * i;
        // Odd columns lie half a row lower, so that the cells fit between each other.
        const y = 1.2 * r + 1.52 * r * j + (i % 2 ? 0.76 * r : 0);
        // Cells are solid up to 0.35 w and then fade: at 0.7 w the opacity is 1 - 1.4 * 0.35 =
        // 0.51.
        const shows = 1 - 1.4 * Math.max(0, x / w - 0.35);
        if (shows <= 0.05) continue;
        c.globalAlpha = shows;
        polygon(
          c,
          Array.from({ length: 6 }, (_, k): [number, number] => {
            // The first corner points right, so cells are flat above and below. They are about
            // 1.42 r high with rows 1.52 r apart, which leaves the seams.
            const a = (k / 6) * TURN;
            return [x + 0.82 * r * Math.cos(a), y + 0.82 * r * Math.sin(a)];
          }),
        );
        fill(c, second && (i + j) % 3 === 0 ? second : first);
      }
    }
    // The opacity would otherwise stay on the surface and fade whatever is drawn next.
    c.globalAlpha = 1;
  },

  gk868: (c, w, h, first, second) => {
    // Unlike `turbo`, this one has a line around its letters even without a second colour.
    const around = [second ?? '#7f1d1d', 0.09 * h] as const;
    letters(c, w, '868', first, { size: 0.74 * h, y: 0.54 * h, most: 0.95 * w, around });
  },

  hoorns: (c, w, h, first, second) =>
    bothSides(c, w / 2, 0.95 * h, () => {
      c.beginPath();
      c.moveTo(0.06 * w, 0);
      // The origin is near the bottom, so negative heights go up: the tip ends at 0.95 h - 0.9 h =
      // 0.05 h.
      c.bezierCurveTo(0.1 * w, -0.5 * h, 0.3 * w, -0.75 * h, 0.46 * w, -0.9 * h);
      c.bezierCurveTo(0.36 * w, -0.55 * h, 0.3 * w, -0.25 * h, 0.3 * w, 0);
      c.closePath();
      fill(c, first);
      outline(c, second, 0.04 * h);
    }),

  nummer1: startNumber('1', 0.58, 0.54),

  snelheid: (c, w, h, first, second) => {
    for (const [y, end, thickness] of [
      [0.18, 0.95, 0.1],
      [0.42, 0.75, 0.14],
      [0.66, 0.55, 0.1],
      [0.86, 0.35, 0.07],
    ]) {
      // Streaks narrow to a fifth at their right end: the first goes from 0.1 h to 0.02 h.
      const half = (thickness / 2) * h;
      polygon(c, [
        [0.02 * w, y * h - half],
        [end * w, y * h - half / 5],
        [end * w, y * h + half / 5],
        [0.02 * w, y * h + half],
      ]);
      fill(c, first);
      outline(c, second, 0.02 * h);
    }
  },

  pijlen: (c, w, h, first, second) => {
    const b = 0.1 * w;
    for (let i = 0; i < 4; i++) {
      const x = (0.1 + 0.2 * i) * w;
      polygon(c, [
        [x, 0.12 * h],
        [x + b, 0.5 * h],
        [x, 0.88 * h],
        [x + 0.55 * b, 0.88 * h],
        [x + 1.55 * b, 0.5 * h],
        [x + 0.55 * b, 0.12 * h],
      ]);
      // Arrows grow more solid to the right: 0.45, 0.63, 0.81 and 0.99. The outline below is drawn
      // at full opacity again.
      c.globalAlpha = 0.45 + 0.18 * i;
      fill(c, first);
      c.globalAlpha = 1;
      outline(c, second, 0.03 * h);
    }
  },

  blokvlag: (c, w, h, first, second) => {
    c.fillStyle = first;
    for (let i = 0; i < 18; i++) {
      for (let j = 0; j < 3; j++) {
        // Odd fields stay clear, and toward the right more of the others drop out. In column 16
        // the limit is 1.25 - 16 / 18 = 0.36: row 0 has 0.2 and stays, row 2 has 0.8 and goes. The
        // pattern is fixed, so it is the same each time.
        if ((i + j) % 2 || ((7 * i + 3 * j) % 10) / 10 > 1.25 - i / 18) continue;
        c.fillRect((i * w) / 18, (0.15 + 0.233 * j) * h, w / 18 + 0.5, 0.233 * h + 0.5);
      }
    }
    if (!second) return;
    c.fillStyle = second;
    // These lines run just above and below the fields, which lie between 0.15 h and about 0.85 h.
    for (const y of [0.1, 0.86]) c.fillRect(0.02 * w, y * h, 0.9 * w, 0.04 * h);
  },

  pelmora: (c, w, h, first, second) => {
    const around = [second, 0.09 * h] as const;
    const size = 0.74 * h;
    letters(c, w, 'P3lmora', first, { size, y: 0.54 * h, most: 0.95 * w, upright: true, around });
  },
};
