// The maker's logo out of points of light, without its caption: one half until the name stands, one
// in which it drifts away. The second begins with the picture that the first one ends with.
import { jpeg } from './picture.mjs';

const FPS = 60;
/** The name stands (s). */
const CUT = 4.4;
const AT = Math.round(CUT * FPS);

const half = (name, from, to, most) => [
  { name, from, to, height: 1080, most },
  { name: `${name}_720`, from, to, height: 720, most: most / 5 },
];

export default {
  name: 'logo',
  size: [1920, 1080],
  fps: FPS,
  begin: (page) =>
    page.evaluate(async () => {
      const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
      void (await load('core/acts')).play({ name: 'camera' });
      const { LIGHT_TIME, MAKER_FONT, makeLightPoints } = await load('films/lightpoints');
      await document.fonts.load(`800 112px ${MAKER_FONT}`);
      const r = (await load('core/picture/renderer')).makeRenderer({ antialias: true });
      r.setSize(innerWidth, innerHeight);
      const points = makeLightPoints(r);
      window.drawPicture = (seconds) => {
        if (seconds > LIGHT_TIME) return null;
        points.draw(seconds);
        return r.domElement;
      };
    }),
  picture: (page, nr) => jpeg(page, nr / FPS),
  videos: [...half('qj_a', 0, AT + 1, 1000), ...half('qj_b', AT, 6 * FPS, 500)],
};
