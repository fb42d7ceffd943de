/** Models of the workshop at their places in a world. */
import type { MeshInstance } from '../../core/mesh';

/** A model on its place. */
export interface StandingModel extends MeshInstance {
  /** the name under which it is kept */
  key: string;
  /** of the model as it was made */
  scale: number;
  /** false: casts no shadow */
  shadow?: boolean;
}
