/** The gems on the road: cut stones that turn, gleam and burst into sparkles. */
import * as THREE from 'three';
import type { Engine } from '../../core/picture/engine';
import { shareMaterial } from '../../core/shapes/release';
import type { RaceState, TrackGem, TrackSpot } from '../../race/model/types';
import { itWp } from '../along';
import { GEM_COLOUR } from '../gems';
import { pictureNr } from './atlas';
import { Copies } from './copies';
import { itSterretje } from './effects';
import { addGlint, gkEdelGeo } from './gem';
import { random } from './particles';
import { addSprite } from './sprites';
import { stage as items } from './stage';

/**
 * Height above the road at which a gem hangs before it bobs (m).
 */
const UP = 1.25;
const SIGHT = 300;
/** A taken one is gone after this long (s). */
const POP = 0.5;
const SPARKLES = 14;
const GLOW = pictureNr('gloed');
const WHITE = new THREE.Color(0xffffff);
/**
 * The keys are the values of gem.w; body tints the stone, glow the halo around it.
 */
const COLOURS = {
  1: { body: new THREE.Color(0x1aa0e0), glow: new THREE.Color(0x7fe9ff) },
  3: { body: new THREE.Color(0xc82098), glow: new THREE.Color(0xff7ad9) },
};

interface GemStage {
  copies: Copies;
  material: THREE.MeshStandardMaterial;
}
/**
 * Kept from race to race: a later buildGems only renews the reflections and hangs the mesh in the
 * new race's group.
 */
let made: GemStage | undefined;

/** Makes what the gems of a race are drawn with. */
export function buildGems(_: RaceState, e: Engine): void {
  if (!made) {
    const material = shareMaterial(
      new THREE.MeshStandardMaterial({
        emissive: 0xffffff,
        emissiveIntensity: 0.8,
        metalness: 0.35,
        roughness: 0.04,
        envMapIntensity: 1.6,
      }),
    );
    // Each shines in its own colour from within; what it mirrors stays paler.
    material.onBeforeCompile = (shader) => {
      // The mix keeps a fifth of the plain base colour: a channel of 0.2 multiplies by 0.36, not
      // by 0.2.
      shader.fragmentShader = shader.fragmentShader
        .replace(
          '#include <color_fragment>',
          'diffuseColor.rgb *= mix(vec3(1.0), vColor.rgb, 0.8);',
        )
        .replace('#include <emissivemap_fragment>', 'totalEmissiveRadiance *= vColor.rgb;');
    };
    // three.js shares compiled programs by key; this one keeps the altered shader apart from
    // ordinary standard materials.
    material.customProgramCacheKey = () => 'gem';
    made = { copies: new Copies(gkEdelGeo().clone(), material, 4), material };
    made.copies.mesh.name = 'gems';
  }
  made.material.envMap = e.envRT?.texture ?? null;
  e.raceGroup.add(made.copies.mesh);
}

const spots = new WeakMap<TrackGem, TrackSpot>();
/**
 * Gems whose sparkles have been thrown, so that it happens once and not in every frame of the
 * burst.
 */
const burst = new WeakSet<TrackGem>();
const matrix = new THREE.Matrix4();
const pose = new THREE.Quaternion();
const angles = new THREE.Euler();
const place = new THREE.Vector3();
const size = new THREE.Vector3();

function drawGem(race: RaceState, gem: TrackGem, nr: number, eye: THREE.Vector3): void {
  if (!made || !items) return;
  const t = race.raceTime;
  // A negative genomen means not taken. Otherwise this runs from 0 to 1 over POP: 0.2 s after the
  // taking it is 0.4.
  const gone = gem.genomen < 0 ? 0 : (t - gem.genomen) / POP;
  if (gone >= 1) return;
  let spot = spots.get(gem);
  if (!spot) spots.set(gem, (spot = itWp(race, gem.d, gem.lat, UP)));
  const [x, y0, z] = spot.p;
  if ((x - eye.x) ** 2 + (z - eye.z) ** 2 > SIGHT * SIGHT) return;
  const { body, glow } = COLOURS[gem.w];
  const big = gem.w === 3 ? 1.25 : 0.9;
  const grown = big * (1 + 1.5 * gone);
  const y = y0 + 0.18 * Math.sin(2.4 * t + nr) + 2.4 * gone;
  const { sprites } = items;
  // The stone itself vanishes after 0.3 s, while its glow goes on growing and fading until 0.5 s.
  if (gone < 0.6) {
    pose.setFromEuler(angles.set(0, 1.8 * t + nr, 0));
    matrix.compose(place.set(x, y, z), pose, size.setScalar(grown));
    made.copies.add(matrix, body);
  }
  const light = gone > 0 ? 1 - gone : 0.55 + 0.3 * Math.sin(3.3 * t + nr);
  addSprite(sprites, GLOW, x, y, z, 3.4 * grown, 3.4 * grown, 0, glow, light, 1);
  // In the very moment of taking, gone is still 0 and the gem is drawn as a whole one; the
  // sparkles fly from the next moment on.
  if (gone > 0) {
    if (burst.has(gem)) return;
    burst.add(gem);
    for (let k = 0; k < 16; k++)
      itSterretje(
        [x + random(-1, 1), y - 0.4, z + random(-1, 1)],
        k % 2 ? 0xffffff : GEM_COLOUR[gem.w],
      );
    return;
  }
  // A glint runs over it now and then, and is seen from afar.
  const f = (0.7 * t + 0.41 * nr) % 1.7;
  // The cycle of 1.7 at a pace of 0.7 brings a glint about every 2.4 s, for about 0.43 s. The sine
  // lets it swell and die without a jump, and nr keeps neighbours out of step.
  if (f < 0.3) {
    const flash = Math.sin((Math.PI * f) / 0.3);
    addGlint(sprites, place.set(x, y + 0.3, z), eye, 3.4 * big, 0.5 * t, flash);
  }
  // The ring turns against the stone. The remainders of k spread the sparkles over radii of 1, 1.3
  // and 1.6 and over four heights from -0.525 to 0.525.
  for (let k = 0; k < SPARKLES; k++) {
    const a = (2 * Math.PI * k) / SPARKLES - 0.9 * t;
    const r = 1 + 0.3 * (k % 3);
    const blink = 0.5 + 0.5 * Math.abs(Math.sin(5 * t + 2 * nr + k));
    const up = ((k % 4) - 1.5) * 0.35;
    addSprite(
      sprites,
      GLOW,
      x + r * Math.cos(a),
      y + up,
      z + r * Math.sin(a),
      0.22,
      0.22,
      0,
      WHITE,
      0.9 * blink,
      1,
    );
  }
}

/** Draws them, before the items hand their pictures over. */
export function drawGems(race: RaceState, { camera }: Engine): void {
  race._edel?.lijst.forEach((gem, nr) => {
    drawGem(race, gem, nr, camera.position);
  });
  // The stones have Copies of their own, so they are handed over here; the glows went into the
  // sprites of the item stage.
  made?.copies.show();
}
