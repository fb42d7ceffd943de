/** The emblem of every make, painted by code. */
import { ownValue } from '../../core/base/storage';
import type { OwnMake } from '../../data/cars/car';
import { CARS } from '../../data/cars/list';
import { makeIdOf, OWN_MAKE } from '../base/makes';
import {
  type BadgeCanvas,
  chroomVerloop,
  chroomVorm,
  discPath,
  drawGloss,
  emailVerloop,
  fillEnamel,
  goldGradient,
  onItsOwn,
  polygon,
  raised,
  raisedLetters,
  rondHexPad,
  roundedSquare,
  type SquarePoint,
  schildPad,
} from './enamel';

/** Paints an emblem in the middle of a transparent square of s by s pixels. */
export type EmblemDrawing = (c: BadgeCanvas, s: number) => void;

/** Points told from the middle of the square, turned by an angle (rad). */
function aroundMiddle(points: readonly SquarePoint[], angle = 0): SquarePoint[] {
  // Canvas y runs downward, so a positive angle turns clockwise as seen. Input is an offset from
  // the middle and output a fraction of the square: [-0.14, 0.24] at angle 0 becomes [0.36, 0.74].
  const co = Math.cos(angle);
  const si = Math.sin(angle);
  return points.map(([x, y]) => [0.5 + x * co - y * si, 0.5 + x * si + y * co]);
}

/**
 * Reflects across the vertical midline and expects points that already went through aroundMiddle:
 * x 0.23 becomes 0.77. The order of the points stays, so the outline runs the other way round.
 */
const mirrored = (points: readonly SquarePoint[]): SquarePoint[] =>
  points.map(([x, y]) => [1 - x, y]);

/**
 * The heights come in as fractions of the square and are scaled to pixels here, whereas direct
 * calls to chroomVerloop scale their own.
 */
const tallChrome = (c: BadgeCanvas, s: number, y0: number, y1: number) =>
  chroomVerloop(c, 0, y0 * s, 0.08 * s, y1 * s);

/** Enamel in a rim of chrome, with figures between the two. */
function crest(
  c: BadgeCanvas,
  s: number,
  shape: Path2D,
  [above, below]: readonly [string, string],
  edge: number,
  figures: () => void,
): void {
  // The order is the layering: enamel at the bottom, figures on it, gloss over both, and the
  // chrome rim last so that it covers the edge where figures are cut off.
  fillEnamel(c, s, shape, above, below);
  onItsOwn(c, () => {
    // Figures may run past the shape, as the full-width bands of bavaro do, and are cut here.
    // Clip, fill styles and shadows set by the figures must end with onItsOwn, or they would spoil
    // the gloss and the rim.
    c.clip(shape);
    figures();
  });
  drawGloss(c, s, shape);
  chroomVorm(c, shape, s, edge);
}

/** A five-pointed star, its first point up. */
function starPath(x: number, y: number, r: number): SquarePoint[] {
  // Ten corners 36 degrees apart alternate between the outer radius and 0.44 of it. Subtracting a
  // quarter turn puts corner 0 at [x, y - r], straight up because y runs downward.
  return Array.from({ length: 10 }, (_, i) => {
    const a = (i * Math.PI) / 5 - Math.PI / 2;
    const radius = i % 2 ? 0.44 * r : r;
    return [x + radius * Math.cos(a), y + radius * Math.sin(a)];
  });
}

function mervald(c: BadgeCanvas, s: number): void {
  // Counts down so that the lowest, shortest feather comes first and each longer one overlaps the
  // one below it: k = 3 gives y 0.61 and length 0.26, k = 0 gives y 0.4 and length 0.47.
  for (let k = 3; k >= 0; k--) {
    const y = 0.4 + 0.07 * k;
    const lengte = 0.47 - 0.07 * k;
    const spring = new Path2D();
    // The blunt root starts at 0.62, short of the disc's right edge at 0.685, so the crest drawn
    // afterwards lies over it.
    spring.moveTo(0.62 * s, y * s);
    spring.quadraticCurveTo(
      (0.5 + 0.6 * lengte) * s,
      (y - 0.045) * s,
      (0.5 + lengte) * s,
      (y - 0.06) * s,
    );
    spring.quadraticCurveTo(
      (0.49 + lengte) * s,
      (y + 0.02) * s,
      (0.44 + lengte) * s,
      (y + 0.035) * s,
    );
    spring.lineTo(0.62 * s, (y + 0.062) * s);
    spring.closePath();
    for (const side of [1, -1]) {
      onItsOwn(c, () => {
        // Moving the midline to the origin, flipping and moving back sends x to s - x for side -1,
        // so the root at 0.62 lands on 0.38. For side 1 the three steps cancel out. Each pass has
        // to start from an unchanged transform, hence onItsOwn.
        c.translate(0.5 * s, 0);
        c.scale(side, 1);
        c.translate(-0.5 * s, 0);
        raised(c, s, spring, tallChrome(c, s, y - 0.07, y + 0.07), 0.006);
      });
    }
  }
  crest(c, s, discPath(s, 0.185), ['#ff8a2a', '#c94400'], 0.036, () => {
    raisedLetters(c, s, 'MV', '#ffffff', { maat: 0.165, y: 0.508, schuin: true, rand: '#7a2a00' });
  });
}

function audax(c: BadgeCanvas, s: number): void {
  crest(c, s, rondHexPad(s, 0.44, 0.22), ['#2b2f38', '#08090b'], 0.05, () => {
    const blade = aroundMiddle([
      [-0.004, -0.29],
      [-0.004, -0.1],
      [-0.14, 0.24],
      [-0.27, 0.24],
    ]);
    const chroom = chroomVerloop(c, 0.3 * s, 0.2 * s, 0.6 * s, 0.8 * s);
    // This is the left leg only; its mirror image follows. The inner edge lies at 0.496 and its
    // reflection at 0.504, which leaves a slit of 0.008 between the legs, about two pixels on a
    // square of 256.
    raised(c, s, polygon(s, blade), chroom);
    raised(c, s, polygon(s, mirrored(blade)), chroomVerloop(c, 0.7 * s, 0.2 * s, 0.5 * s, 0.8 * s));
    const beam = aroundMiddle([
      [-0.15, 0.075],
      [0.215, 0.035],
      [0.2, 0.095],
      [-0.17, 0.14],
    ]);
    // Drawn after both legs, because the beam crosses them.
    raised(c, s, polygon(s, beam), emailVerloop(c, s, '#ff5a4a', '#a30d0d'), 0.008);
  });
}

function bavaro(c: BadgeCanvas, s: number): void {
  crest(c, s, schildPad(s, false), ['#2f74ea', '#0b2a6b'], 0.05, () => {
    const mountains: SquarePoint[] = [
      [0.08, 0.64],
      [0.3, 0.35],
      [0.4, 0.47],
      [0.52, 0.21],
      [0.66, 0.45],
      [0.74, 0.36],
      [0.94, 0.64],
    ];
    raised(c, s, polygon(s, mountains), tallChrome(c, s, 0.16, 0.66), 0);
    // the sides that face away from the light
    c.fillStyle = 'rgba(16,38,86,0.42)';
    // These facets reuse corners of the ridge, such as the peak at [0.52, 0.21]. Move a corner in
    // the mountains and it has to move here and in the snow cap too.
    c.fill(
      polygon(s, [
        [0.52, 0.21],
        [0.66, 0.45],
        [0.74, 0.64],
        [0.58, 0.64],
        [0.55, 0.42],
      ]),
    );
    c.fill(
      polygon(s, [
        [0.3, 0.35],
        [0.4, 0.47],
        [0.42, 0.64],
        [0.33, 0.64],
      ]),
    );
    c.fill(
      polygon(s, [
        [0.74, 0.36],
        [0.94, 0.64],
        [0.8, 0.64],
      ]),
    );
    // The snow comes after the shade so that it stays white on both sides of the peak. Its lower
    // corners sit on the slopes: halfway between [0.4, 0.47] and [0.52, 0.21] is [0.46, 0.34].
    c.fillStyle = '#ffffff';
    c.fill(
      polygon(s, [
        [0.52, 0.21],
        [0.46, 0.34],
        [0.5, 0.32],
        [0.53, 0.36],
        [0.56, 0.32],
        [0.6, 0.35],
      ]),
    );
    c.fillStyle = '#f4f6f9';
    // The white line starts where the mountains end, at 0.64, and its height of 0.022 brings it to
    // 0.662, where the red begins.
    c.fillRect(0, 0.64 * s, s, 0.022 * s);
    const red = c.createLinearGradient(0, 0.66 * s, 0, 0.92 * s);
    red.addColorStop(0, '#f23a34');
    red.addColorStop(1, '#8f0c0c');
    c.fillStyle = red;
    c.fillRect(0, 0.662 * s, s, 0.3 * s);
  });
}

function mercator(c: BadgeCanvas, s: number): void {
  const r = 0.36;
  // The ball sits a little below the middle, with its top at 0.17, which leaves room for the
  // arrow's point at 0.03.
  const ball = discPath(s, r, 0.5, 0.53);
  crest(c, s, ball, ['#24507c', '#06101c'], 0.055, () => {
    c.strokeStyle = tallChrome(c, s, 0.1, 0.9);
    c.lineWidth = 0.017 * s;
    c.shadowColor = 'rgba(0,0,0,0.7)';
    c.shadowBlur = 0.012 * s;
    c.shadowOffsetY = 0.007 * s;
    // Meridians are ovals of the ball's full height and part of its width, so they all meet at the
    // poles. The shadow set above also falls on the parallels below.
    for (const part of [0.36, 0.74]) c.stroke(discPath(s, part * r, 0.5, 0.53, r));
    // parallels bow away from the equator, as on a globe seen from in front
    for (const height of [-0.55, 0, 0.55]) {
      // Half the chord of a circle at that height, so that each parallel ends on the ball's
      // outline: at 0.55 it is 0.835 of the radius, or 0.301, running from 0.199 to 0.801.
      const half = r * Math.sqrt(1 - height * height) * s;
      const y = (0.53 + r * height) * s;
      c.beginPath();
      c.moveTo(0.5 * s - half, y);
      // A quadratic curve passes only halfway to its control point, so at height 0.55 an offset of
      // 0.077 bows the line by about 0.039. At height 0 the line is straight.
      c.quadraticCurveTo(0.5 * s, y + 0.14 * height * s, 0.5 * s + half, y);
      c.stroke();
    }
  });
  const arrow: SquarePoint[] = [
    [0.5, 0.03],
    [0.59, 0.25],
    [0.525, 0.225],
    [0.525, 0.53],
    [0.475, 0.53],
    [0.475, 0.225],
    [0.41, 0.25],
  ];
  // Drawn outside the crest, since its clip would cut off the part of the arrow that rises above
  // the ball.
  raised(c, s, polygon(s, arrow), goldGradient(c, s, 0.03, 0.5));
}

function nisshin(c: BadgeCanvas, s: number): void {
  crest(c, s, roundedSquare(s, 0.13, 0.1), ['#f2303a', '#8c0710'], 0.04, () => {
    // an N of two strokes of lightning, each with a sharp end
    const n: SquarePoint[] = [
      [-0.2, 0.31],
      [-0.2, -0.25],
      [-0.075, -0.25],
      [0.1, 0.05],
      [0.1, -0.12],
      [0.2, -0.31],
      [0.2, 0.25],
      [0.075, 0.25],
      [-0.1, -0.05],
      [-0.1, 0.12],
    ];
    // The last five corners are the first five with both signs turned, so the letter looks the
    // same after half a turn. Change corners in pairs to keep that.
    raised(c, s, polygon(s, aroundMiddle(n)), '#fbfbf8');
  });
}

function vulcano(c: BadgeCanvas, s: number): void {
  const shield = new Path2D();
  shield.moveTo(0.11 * s, 0.13 * s);
  shield.lineTo(0.89 * s, 0.13 * s);
  shield.quadraticCurveTo(0.87 * s, 0.62 * s, 0.5 * s, 0.93 * s);
  // The control points of both curves mirror each other about 0.5, which keeps the shield
  // symmetrical.
  shield.quadraticCurveTo(0.13 * s, 0.62 * s, 0.11 * s, 0.13 * s);
  shield.closePath();
  crest(c, s, shield, ['#2a2a31', '#050506'], 0.046, () => {
    const glow = c.createRadialGradient(0.5 * s, 0.4 * s, 0, 0.5 * s, 0.4 * s, 0.34 * s);
    glow.addColorStop(0, 'rgba(255,106,0,0.75)');
    glow.addColorStop(1, 'rgba(255,60,0,0)');
    c.fillStyle = glow;
    // Filling the whole square is harmless: past its radius of 0.34 the gradient keeps its last,
    // fully transparent colour.
    c.fillRect(0, 0, s, s);
    const mountain: SquarePoint[] = [
      [0.08, 0.8],
      [0.3, 0.56],
      [0.42, 0.38],
      [0.58, 0.38],
      [0.7, 0.56],
      [0.92, 0.8],
      [0.5, 1],
    ];
    // The lowest corner at y 1 lies below the shield's tip at 0.93, so the shield's own outline
    // cuts the foot of the mountain.
    raised(c, s, polygon(s, mountain), emailVerloop(c, s, '#f0322c', '#4d0406'));
    const lava = new Path2D();
    // The stream starts and ends on the corners of the crater, [0.42, 0.38] and [0.58, 0.38], and
    // must move with them. In between it comes down in three tongues, the middle one longest.
    lava.moveTo(0.42 * s, 0.38 * s);
    lava.quadraticCurveTo(0.4 * s, 0.5 * s, 0.33 * s, 0.6 * s);
    lava.quadraticCurveTo(0.44 * s, 0.57 * s, 0.47 * s, 0.52 * s);
    lava.quadraticCurveTo(0.5 * s, 0.66 * s, 0.46 * s, 0.82 * s);
    lava.quadraticCurveTo(0.58 * s, 0.68 * s, 0.56 * s, 0.52 * s);
    lava.quadraticCurveTo(0.6 * s, 0.58 * s, 0.68 * s, 0.62 * s);
    lava.quadraticCurveTo(0.6 * s, 0.5 * s, 0.58 * s, 0.38 * s);
    lava.closePath();
    const heat = c.createLinearGradient(0, 0.36 * s, 0, 0.8 * s);
    heat.addColorStop(0, '#ffe88a');
    heat.addColorStop(0.4, '#ff9a1a');
    heat.addColorStop(1, '#ff5a00');
    raised(c, s, lava, heat, 0.005);
    for (const [x, y, r] of [
      [0.5, 0.265, 0.046],
      [0.39, 0.315, 0.031],
      [0.6, 0.325, 0.027],
    ]) {
      const drop = new Path2D();
      // The arc runs through the bottom and stops a little above the centre on both sides; the
      // lines to a point 2.1 radii up close the drop. The first one has its tip at 0.265 - 2.1 *
      // 0.046 = 0.168.
      drop.arc(x * s, y * s, r * s, -0.12 * Math.PI, 1.12 * Math.PI);
      drop.lineTo(x * s, (y - 2.1 * r) * s);
      drop.closePath();
      raised(c, s, drop, emailVerloop(c, 0.5 * s, '#fff0a0', '#ff9a10'), 0.004);
    }
  });
}

function furia(c: BadgeCanvas, s: number): void {
  const pane: SquarePoint[] = [
    [0.5, 0.05],
    [0.95, 0.5],
    [0.5, 0.95],
    [0.05, 0.5],
  ];
  crest(c, s, polygon(s, pane), ['#32353c', '#060607'], 0.046, () => {
    // claws: blunt where they strike, sharp where they leave
    for (const calliper of [
      [
        [-0.155, -0.17],
        [-0.065, -0.17],
        [-0.075, 0.12],
        [-0.12, 0.31],
        [-0.155, 0.12],
      ],
      [
        [-0.04, -0.17],
        [0.235, -0.17],
        [0.15, -0.092],
        [-0.045, -0.072],
      ],
      [
        [-0.05, 0.005],
        [0.165, 0.005],
        [0.085, 0.078],
        [-0.056, 0.1],
      ],
    ] satisfies SquarePoint[][]) {
      // All three pieces turn about the middle of the square, not their own, so their spacing
      // survives the tilt of roughly 11 degrees anticlockwise.
      raised(c, s, polygon(s, aroundMiddle(calliper, -0.2)), goldGradient(c, s, 0.24, 0.78));
    }
  });
}

function elektra(c: BadgeCanvas, s: number): void {
  crest(c, s, discPath(s, 0.42), ['#1fd3da', '#044a53'], 0.046, () => {
    c.strokeStyle = 'rgba(190,255,255,0.35)';
    c.lineWidth = 0.012 * s;
    c.stroke(discPath(s, 0.33));
    const flits = polygon(s, [
      [0.58, 0.18],
      [0.32, 0.54],
      [0.48, 0.54],
      [0.41, 0.83],
      [0.69, 0.43],
      [0.52, 0.43],
    ]);
    onItsOwn(c, () => {
      c.shadowColor = 'rgba(150,255,255,0.95)';
      c.shadowBlur = 0.07 * s;
      c.fillStyle = '#ffffff';
      c.fill(flits);
      // The second fill leaves the opaque white bolt as it is but lays its glow down again, which
      // makes it stronger.
      c.fill(flits);
    });
  });
}

function retro(c: BadgeCanvas, s: number): void {
  crest(c, s, discPath(s, 0.455, 0.5, 0.5, 0.335), ['#fbf5e4', '#d9cba4'], 0.042, () => {
    for (const side of [1, -1]) {
      for (let k = 0; k < 7; k++) {
        // A quarter turn points straight down here, so both branches start near the bottom. Leaves
        // lie from 0.42 to 2.16 rad to either side, leaving a small gap below and a wide one
        // above.
        const a = Math.PI / 2 + side * (0.42 + 0.29 * k);
        for (const [radius, turn] of [
          [0.365, 0.55],
          [0.315, 1.15],
        ]) {
          const blade = new Path2D();
          const x = 0.5 + radius * Math.cos(a);
          // Squeezing the height to 0.68 makes the wreath follow the oval instead of a circle.
          const y = 0.5 + radius * 0.68 * Math.sin(a);
          // Multiplying the turn by the side makes the leaves of one branch exact mirror images of
          // the other's.
          blade.ellipse(x * s, y * s, 0.036 * s, 0.0135 * s, a + side * turn, 0, 2 * Math.PI);
          raised(c, s, blade, k % 2 ? '#2f7d2c' : '#43953a', 0.004);
        }
      }
    }
    raisedLetters(c, s, '66', '#cb1a20', {
      maat: 0.33,
      y: 0.515,
      schuin: true,
      font: 'Georgia, "Times New Roman", serif',
      rand: 'rgba(255,250,232,0.95)',
    });
  });
}

function trailmaster(c: BadgeCanvas, s: number): void {
  const octagon = Array.from({ length: 8 }, (_, i): SquarePoint => {
    // Starting an eighth of pi off the axis gives flat sides at the top, bottom, left and right
    // instead of points.
    const a = Math.PI / 8 + (i * Math.PI) / 4;
    return [0.5 + 0.45 * Math.cos(a), 0.5 + 0.45 * Math.sin(a)];
  });
  crest(c, s, polygon(s, octagon), ['#66793a', '#1f2611'], 0.05, () => {
    c.fillStyle = 'rgba(8,12,2,0.42)';
    for (let k = -5; k <= 5; k++) {
      // The rows cover 0.14 to 0.38 and 0.62 to 0.86 of the height, leaving a band for the
      // letters. Marks are 0.045 wide and 0.09 apart, so gaps equal marks; the outermost run past
      // the octagon and are clipped.
      for (const y of [-0.36, 0.12]) {
        const profile: SquarePoint[] = [
          [0.09 * k, y],
          [0.09 * k + 0.045, y],
          [0.09 * k + 0.1, y + 0.12],
          [0.09 * k + 0.045, y + 0.24],
          [0.09 * k, y + 0.24],
          [0.09 * k + 0.055, y + 0.12],
        ];
        c.fill(polygon(s, aroundMiddle(profile)));
      }
    }
    raisedLetters(c, s, 'TM', tallChrome(c, s, 0.34, 0.68), {
      maat: 0.36,
      y: 0.515,
      rand: '#12170a',
    });
  });
}

function stallion(c: BadgeCanvas, s: number): void {
  crest(c, s, discPath(s, 0.43), ['#dc2a2c', '#560407'], 0.044, () => {
    // one outline: the outer bow over the top, an end, the inner bow back, the other end
    const hoof = new Path2D();
    // Clockwise from 0.7 to 2.3 pi goes over the top and leaves an opening of 72 degrees below.
    hoof.ellipse(0.5 * s, 0.545 * s, 0.25 * s, 0.28 * s, 0, 0.7 * Math.PI, 2.3 * Math.PI);
    // It has to run anticlockwise: clockwise between the same angles would take the short way
    // through the opening. The canvas joins the two bows with a straight line, which forms one
    // end, and closePath makes the other.
    hoof.ellipse(0.5 * s, 0.555 * s, 0.145 * s, 0.185 * s, 0, 2.3 * Math.PI, 0.7 * Math.PI, true);
    hoof.closePath();
    raised(c, s, hoof, tallChrome(c, s, 0.24, 0.82));
    c.fillStyle = '#1a1a1a';
    for (let g = 0; g < 6; g++) {
      // Six nails from 1.06 to 1.94 pi, evenly placed about the top at 1.5 pi. The radii 0.198 and
      // 0.233 lie midway between those of the two bows, so they follow the middle of the iron.
      const a = Math.PI * (1.06 + 0.176 * g);
      c.fill(discPath(s, 0.0125, 0.5 + 0.198 * Math.cos(a), 0.55 + 0.233 * Math.sin(a)));
    }
    for (const [x, y] of [
      [0.3, 0.235],
      [0.5, 0.175],
      [0.7, 0.235],
    ]) {
      raised(c, s, polygon(s, starPath(x, y, 0.058)), '#ffffff', 0.004);
    }
  });
}

function volksrenner(c: BadgeCanvas, s: number): void {
  crest(c, s, schildPad(s, true), ['#3d7dff', '#0b2a7a'], 0.046, () => {
    c.fillStyle = 'rgba(255,255,255,0.8)';
    for (const [y, lengte] of [
      [0.3, 0.13],
      [0.38, 0.15],
      [0.46, 0.17],
    ]) {
      // Both bars keep the same distance from the edge: with length 0.13 they cover 0.17 to 0.30
      // and 0.70 to 0.83. Lower bars are longer because the V narrows downward.
      for (const x of [0.17, 0.83 - lengte]) c.fillRect(x * s, y * s, lengte * s, 0.026 * s);
    }
    const v: SquarePoint[] = [
      [0.3, 0.22],
      [0.425, 0.22],
      [0.5, 0.54],
      [0.575, 0.22],
      [0.7, 0.22],
      [0.555, 0.73],
      [0.5, 0.81],
      [0.445, 0.73],
    ];
    raised(c, s, polygon(s, v), '#ffffff');
  });
}

function tokai(c: BadgeCanvas, s: number): void {
  crest(c, s, roundedSquare(s, 0.14, 0.13), ['#ffffff', '#cfd5de'], 0.046, () => {
    for (let i = 0; i < 3; i++) {
      const y = 0.27 + 0.155 * i;
      // Each chevron is narrower than the one above: half widths of 0.25, 0.215 and 0.18.
      const b = 0.25 - 0.035 * i;
      const chevron: SquarePoint[] = [
        [0.5 - b, y + 0.13],
        [0.5, y],
        [0.5 + b, y + 0.13],
        [0.5 + b, y + 0.21],
        [0.5, y + 0.08],
        [0.5 - b, y + 0.21],
      ];
      raised(c, s, polygon(s, chevron), emailVerloop(c, s, '#f0373c', '#a80f18'), 0.006);
    }
  });
}

function divez(c: BadgeCanvas, s: number): void {
  // twelve teeth, each with a flat top and sloping flanks
  const teeth: SquarePoint[] = [];
  for (let i = 0; i < 12; i++) {
    for (const [part, r] of [
      [-0.34, 0.375],
      [-0.2, 0.46],
      [0.2, 0.46],
      [0.34, 0.375],
    ]) {
      // Parts are fractions of one tooth's 30 degrees: the top spans 0.4 of it, or 12 degrees, and
      // 0.32 remains as the root between neighbours. Points must stay in rising angle, or the
      // outline would cross itself.
      const a = ((i + part) * Math.PI) / 6;
      teeth.push([0.5 + r * Math.cos(a), 0.5 + r * Math.sin(a)]);
    }
  }
  raised(c, s, polygon(s, teeth), chroomVerloop(c, 0, 0, 0.3 * s, s), 0.014);
  // Laid over the solid gear, the disc of 0.295 leaves a ring of chrome up to the roots of the
  // teeth at 0.375.
  crest(c, s, discPath(s, 0.295), ['#4a4e56', '#0e0f12'], 0.026, () => {
    const amber = c.createLinearGradient(0, 0.34 * s, 0, 0.68 * s);
    amber.addColorStop(0, '#ffd24a');
    amber.addColorStop(1, '#f08a00');
    raisedLetters(c, s, 'K', amber, { maat: 0.42, y: 0.515, rand: '#241600' });
  });
}

function devavi(c: BadgeCanvas, s: number): void {
  const horn = new Path2D();
  horn.moveTo(0.78 * s, 0.38 * s);
  horn.quadraticCurveTo(0.93 * s, 0.2 * s, 0.85 * s, 0.03 * s);
  horn.quadraticCurveTo(0.77 * s, 0.17 * s, 0.56 * s, 0.22 * s);
  horn.closePath();
  // The horns go first: the two corners of their base lie within 0.34 of the disc's middle, so the
  // disc of 0.36 hides where they are cut off.
  for (const side of [1, -1]) {
    onItsOwn(c, () => {
      c.translate(0.5 * s, 0);
      c.scale(side, 1);
      c.translate(-0.5 * s, 0);
      raised(c, s, horn, emailVerloop(c, 0.4 * s, '#ff6a5a', '#9b1010'), 0.006);
    });
  }
  const round = discPath(s, 0.36, 0.5, 0.55);
  // Built by hand instead of with crest, because the rim here is a glowing red line rather than
  // chrome. The letters go under the gloss, and the rim comes last.
  fillEnamel(c, s, round, '#4a0c0c', '#0b0203');
  raisedLetters(c, s, '868', '#ffb4ae', { maat: 0.27, y: 0.56, rand: '#5c0a0a' });
  drawGloss(c, s, round, 0.2);
  onItsOwn(c, () => {
    c.shadowColor = 'rgba(255,40,30,0.8)';
    c.shadowBlur = 0.04 * s;
    c.strokeStyle = '#dc2626';
    c.lineWidth = 0.036 * s;
    c.stroke(round);
  });
}

/** A hexagon with a point up, in the make's colour, around its letter. */
const hexagon =
  ({ kleur, letter }: OwnMake): EmblemDrawing =>
  (c, s) => {
    const r = 0.4 * s;
    onItsOwn(c, () => {
      // From here on coordinates are offsets in pixels from the middle, unlike the fractions used
      // by the other drawings.
      c.translate(s / 2, s / 2);
      c.beginPath();
      for (let i = 0; i < 6; i++) {
        const a = (i * Math.PI) / 3 - Math.PI / 2;
        // On a fresh path the first lineTo only sets the starting point, so no moveTo is needed.
        c.lineTo(r * Math.cos(a), r * Math.sin(a));
      }
      c.closePath();
      const fill = c.createLinearGradient(0, -r, 0, r);
      fill.addColorStop(0, kleur);
      fill.addColorStop(1, '#0b0b10');
      c.fillStyle = fill;
      c.fill();
      c.lineWidth = 0.04 * s;
      c.strokeStyle = '#f5f5f4';
      c.stroke();
      c.fillStyle = '#ffffff';
      c.font = `italic 900 ${Math.round(0.42 * s)}px Arial, sans-serif`;
      c.textAlign = 'center';
      c.textBaseline = 'middle';
      c.fillText(letter, 0, 0.02 * s);
    });
  };

/** The drawing of every make. */
export const EMBLEEM_TEKEN: Record<string, EmblemDrawing> = {
  mervald,
  audax,
  bavaro,
  mercator,
  nisshin,
  vulcano,
  furia,
  elektra,
  retro,
  trailmaster,
  stallion,
  volksrenner,
  tokai,
  divez,
  devavi,
  ...Object.fromEntries(
    CARS.flatMap(({ make, ownMake }) => (ownMake ? [[make, hexagon(ownMake)]] : [])),
  ),
};

/**
 * Entries are never dropped, so this grows with each new pair of make and size.
 */
const canvases = new Map<string, HTMLCanvasElement>();

/** The emblem of a make at a size (px), drawn once. A make without a drawing has the game's own. */
export function embleemCanvas(brand: string, s: number): HTMLCanvasElement {
  // Size is part of the key because drawings are made for their pixels, not scaled: audax at 256
  // is kept as audax@256.
  const key = `${brand}@${s}`;
  let canvas = canvases.get(key);
  if (!canvas) {
    canvas = document.createElement('canvas');
    canvas.width = s;
    canvas.height = s;
    // It's read back at once, which would wait for the graphics card.
    const c = canvas.getContext('2d', { willReadFrequently: true });
    // The table needs an entry for OWN_MAKE, since the fallback is called without a check. With no
    // 2d context the canvas stays transparent.
    if (c) (ownValue(EMBLEEM_TEKEN, brand) ?? EMBLEEM_TEKEN[OWN_MAKE])(c, s);
    canvases.set(key, canvas);
  }
  // Callers get the stored canvas itself, so they should only read from it; drawing on it would
  // show up for everyone who asks for this make and size later.
  return canvas;
}

/** The emblem of a car type as the address of a picture, for the page. */
export const embleemDataUrl = (type: string, size = 128): string =>
  embleemCanvas(makeIdOf(type), size).toDataURL('image/png');
