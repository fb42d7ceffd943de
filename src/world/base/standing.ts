/** Models of the workshop at their places in a world. */
import type { Vec3 } from '../../core/base/math';
import type { MeshInstance } from '../../core/shapes/mesh';

/** A model on its place. */
export interface StandingModel extends MeshInstance {
  /** the name under which it is kept */
  key: string;
  /** of the model as it was made */
  scale: number;
  /** false: casts no shadow */
  shadow?: boolean;
  /** how much the ground rises per metre along x and z, for what leans with it */
  lean?: readonly [number, number];
}

/** Someone in a crowd: which figure, and the colours of clothes, skin, hair and trousers. */
export interface Person extends MeshInstance {
  rot: number;
  scale: number;
  k: number;
  kleur: Record<'kleding' | 'huid' | 'haar' | 'broek', Vec3>;
}
