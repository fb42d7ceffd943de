/** The few materials of a stunt track. Corners tell their colour and how much of it shines by itself. */
import * as THREE from 'three';
import { kwaliteit } from '../../../core/base/quality';
import { boostTex, lijnTex, wegTex } from './paint';
import { foto } from './photos';
import { MOST_GLOW } from './skin';

const SHINE = `totalEmissiveRadiance = diffuseColor.rgb * vColor.a * ${MOST_GLOW.toFixed(1)};`;

/** White lines and a dash in the accent colour, laid into the asphalt: nothing lies above it that could flicker. */
const LINES = `
  vec3 line = texture2D( emissiveMap, vEmissiveMapUv ).rgb;
  diffuseColor.rgb = mix( mix( diffuseColor.rgb, vec3( 0.85 ), line.r ), emissive, line.g );`;

type Look = Pick<
  THREE.MeshStandardMaterialParameters,
  'color' | 'map' | 'emissive' | 'emissiveMap' | 'roughness' | 'metalness' | 'normalMap'
>;

/** A lit material whose corners glow by the fourth part of their colour. */
export function glowing(look: Look, lines = ''): THREE.Material {
  const { roughness, metalness, normalMap, ...plain } = look;
  const m =
    kwaliteit() === 'laag'
      ? new THREE.MeshLambertMaterial({ ...plain, vertexColors: true })
      : new THREE.MeshStandardMaterial({ ...look, vertexColors: true });
  m.onBeforeCompile = (shader) => {
    shader.fragmentShader = shader.fragmentShader.replace(
      '#include <emissivemap_fragment>',
      lines + SHINE,
    );
  };
  m.customProgramCacheKey = () => `glowing corners${lines ? ' with lines' : ''}`;
  return m;
}

export interface TrackMaterials {
  road: THREE.Material;
  concrete: THREE.Material;
  paint: THREE.Material;
  /** pads that lie on the road */
  pads: THREE.Material;
  /** all of a piece that is far away */
  far: THREE.Material;
}

/** What all of a piece is made of that is seen from afar. */
export const farMaterial = (sheet: THREE.Texture): THREE.Material =>
  glowing({ map: sheet, roughness: 0.88, metalness: 0.05 });

export function trackMaterials(accent: string, sheet: THREE.Texture): TrackMaterials {
  const plain = kwaliteit() === 'laag';
  return {
    road: plain
      ? glowing({ map: wegTex(accent) })
      : glowing(
          {
            map: foto('asf', 2, 2.4),
            emissiveMap: lijnTex(),
            emissive: accent,
            color: '#b8bcc4',
            roughness: 0.88,
            metalness: 0.02,
          },
          LINES,
        ),
    concrete: glowing({
      map: foto('beton'),
      normalMap: plain ? null : foto('betonN'),
      roughness: 0.88,
      metalness: 0.05,
    }),
    paint: glowing({ map: sheet, roughness: 0.72, metalness: 0.05 }),
    far: farMaterial(sheet),
    pads: new THREE.MeshBasicMaterial({
      map: boostTex(),
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -2,
      toneMapped: false,
    }),
  };
}
