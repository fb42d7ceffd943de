/** The stunt engine as others use it: `import * as S3 from '../stunt/s3'`, then `S3.punt(track, s)`. */
export { autopiloot } from './autopilot';
export { bouw } from './builder';
export { AUTO, G, nieuweAuto, respawn } from './car';
export { DS, punt, roadPoint } from './point';
export { stap } from './step';
export { hulp } from './vectors';
