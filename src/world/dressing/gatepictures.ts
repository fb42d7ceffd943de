/** What is painted on the start gate: its board and its two flags. */
import type * as THREE from 'three';
import { __t } from '../../core/base/text';
import { canvasTex } from '../../core/shapes/canvas';
import { HEAVY } from '../../core/shapes/lettering';
import type { CircuitDef } from '../../track/model/types';

type Ctx = CanvasRenderingContext2D;

/** Size of the board's picture (px); its shape is that of the board. */
const W = 2048;
const H = 364;

/** A devil's horn; `d` is the side to which it bends. */
function horn(c: Ctx, x: number, d: number): void {
  c.beginPath();
  c.moveTo(x - 60 * d, 246);
  c.quadraticCurveTo(x - 70 * d, 100, x + 30 * d, 40);
  c.quadraticCurveTo(x - 10 * d, 140, x + 40 * d, 246);
  c.closePath();
  c.fill();
}

function shine(c: Ctx, colour: string, blur: number): void {
  c.shadowColor = colour;
  c.shadowBlur = blur;
}

/** The game's title, and under it the circuit's name, large enough to read from the grid. */
export const gk191BordTex = ({ naam }: Pick<CircuitDef, 'naam'>): THREE.CanvasTexture => {
  const t = canvasTex(W, H, (c) => {
    const night = c.createLinearGradient(0, 0, 0, H);
    night.addColorStop(0, '#2a0306');
    night.addColorStop(0.55, '#120204');
    night.addColorStop(1, '#3a0905');
    c.fillStyle = night;
    c.fillRect(0, 0, W, H);
    const flames = c.createLinearGradient(0, H - 100, 0, H);
    flames.addColorStop(0, 'rgba(255,90,0,0)');
    flames.addColorStop(1, 'rgba(255,90,0,0.7)');
    c.fillStyle = flames;
    c.fillRect(0, H - 100, W, 100);

    c.textAlign = 'center';
    c.textBaseline = 'middle';
    const fire = c.createLinearGradient(0, 30, 0, 210);
    fire.addColorStop(0, '#ffffff');
    fire.addColorStop(0.5, '#ffd27a');
    fire.addColorStop(1, '#ff6a00');
    c.font = `italic 400 186px ${HEAVY}`;
    const title = () => c.fillText('GRIMMOX KORVEL', W / 2, 122, 1560);
    c.fillStyle = fire;
    shine(c, 'rgba(255,40,0,0.95)', 50);
    title();
    shine(c, 'transparent', 0);
    c.strokeStyle = 'rgba(80,0,0,0.9)';
    c.lineWidth = 6;
    c.strokeText('GRIMMOX KORVEL', W / 2, 122, 1560);
    title();

    c.font = `400 104px ${HEAVY}`;
    c.fillStyle = '#ffc46a';
    shine(c, 'rgba(255,90,0,0.8)', 20);
    c.fillText(`★  ${__t(naam).toUpperCase() || 'GRAND PRIX'}  ★`, W / 2, 290, 1900);

    c.fillStyle = '#ff2a10';
    shine(c, '#ff2a10', 30);
    horn(c, 130, 1);
    horn(c, W - 130, -1);
    shine(c, 'transparent', 0);

    // The lamps of the board.
    c.fillStyle = 'rgba(0,0,0,0.16)';
    for (let x = 0; x < W; x += 8) c.fillRect(x, 0, 2, H);
    for (let y = 0; y < H; y += 8) c.fillRect(0, y, W, 2);
  });
  t.anisotropy = 8;
  return t;
};

/** Both flags in one picture: a chequered one at the left, one with the game's number beside it. */
export const gk191VlagTex = (): THREE.CanvasTexture =>
  canvasTex(512, 160, (c) => {
    for (let x = 0; x < 8; x++) {
      for (let y = 0; y < 5; y++) {
        c.fillStyle = (x + y) % 2 ? '#111' : '#f4f4f4';
        c.fillRect(32 * x, 32 * y, 32, 32);
      }
    }
    const fire = c.createLinearGradient(256, 0, 512, 0);
    fire.addColorStop(0, '#b0060a');
    fire.addColorStop(1, '#ff5a00');
    c.fillStyle = fire;
    c.fillRect(256, 0, 256, 160);
    c.font = `italic 400 84px ${HEAVY}`;
    c.textAlign = 'center';
    c.textBaseline = 'middle';
    c.fillStyle = '#ffd27a';
    c.fillText('868', 384, 84, 220);
  });
