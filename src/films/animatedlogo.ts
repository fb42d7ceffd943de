/**
 * The maker's logo without a recording and without 3D: letters that the page's style drops into place,
 * however busy everything else is.
 */
import './animatedlogo.css';
import { type Act, end, play } from '../core/acts';
import { gkT } from '../core/base/text';
import { playLetterMusic } from '../sound/logomusic';
import { make, makeButton } from '../ui/base/dom';
import { type Behind, loadBar } from './makerlogo';

const NAME = 'P3lmora';
/** When the first letter lands, and each next one after it (s). */
const LANDS = { first: 0.45, each: 0.19 };
/** The name stands so long after its last letter, and then leaves (s). */
const STANDS = 1.9;
const LEAVES = 0.8;
/** It waits no longer than this for what gets ready behind it (s). */
const WAITS = 30;
const STARS = 46;
const SPARKS = 9;

const random = (from: number, to: number): number => from + Math.random() * (to - from);
const styled = (klasse: string, style: string, tekst?: string): HTMLElement =>
  make('i', { klasse, tekst, attr: { style } });

function letter(sign: string, nr: number): HTMLElement {
  const at = LANDS.first + LANDS.each * nr;
  const sparks = Array.from({ length: SPARKS }, () => {
    const a = random(0, 2 * Math.PI);
    const far = random(30, 90);
    const to = `--x:${far * Math.cos(a)}px;--y:${far * Math.sin(a)}px`;
    return styled('vonk', `${to};animation:qj-vonk ${random(0.5, 0.9)}s ${at + 0.35}s both`);
  });
  const drop = make('span', { tekst: sign, attr: { style: `animation-delay:${at}s` } });
  return make('span', { klasse: 'l' }, drop, ...sparks);
}

/** Plays it; a key or a tap leaves it. */
export async function playAnimatedLogo(behind?: Behind): Promise<void> {
  const leave = (): void => end(logo);
  const stands = LANDS.first + LANDS.each * NAME.length + 0.25;
  const stars = Array.from({ length: STARS }, () => {
    const cycle = random(1.6, 3.4);
    const at = `left:${random(0, 100)}%;top:${random(0, 100)}%`;
    return styled('ster', `${at};animation-duration:${cycle}s;animation-delay:-${random(0, 2.4)}s`);
  });
  const layer = make(
    'div',
    { id: 'qj2', attr: { style: `--staat:${stands}s` } },
    ...stars,
    make(
      'div',
      { klasse: 'logonaam' },
      make('p', { tekst: gkT('made by', 'made by', 'gemacht von', 'creado por') }),
      make('b', { attr: { 'aria-label': NAME } }, ...[...NAME].map(letter)),
    ),
    behind && loadBar(),
    makeButton({
      tekst: gkT('Overslaan', 'Skip', 'Überspringen', 'Saltar'),
      onClick: leave,
    }),
  );
  layer.addEventListener('pointerdown', leave);
  const leaves = stands + STANDS;
  let t = 0;
  let waited = 0;
  const logo: Act = {
    name: 'animated logo',
    overlay: layer,
    keys: { any: leave },
    borrow: [() => playLetterMusic(NAME.length, LANDS.first, LANDS.each, stands)],
    draw(dt) {
      if (t > stands) behind?.begin();
      const waits = t + dt > leaves && t <= leaves && waited < WAITS && !!behind?.busy();
      if (waits) waited += dt;
      else t += dt;
      layer.classList.toggle('wacht', waits);
      layer.classList.toggle('gaat', t > leaves);
      return t < leaves + LEAVES;
    },
  };
  await play(logo);
}
