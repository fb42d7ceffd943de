import type { QualityLevel } from '../../../src/core/base/settings';
import type { World } from '../../../src/world/base/types';

/** Something that holds in whole worlds. */
export interface Check {
  /** what it is, after the name of the world */
  name: string;
  level: QualityLevel;
  /** the circuits and cities where it holds; everywhere when left out */
  of?: readonly string[];
  /** May move what moves, and changes nothing else: the next check looks at the same world. */
  look: (w: World) => void;
}
