/** The stunt engine under one name: others import it whole as S3 and ask `S3.punt(track, s)`. */
export { autopiloot } from './autopilot';
export { bouw } from './builder';
export { AUTO, G, nieuweAuto, respawn } from './car';
export { DS, punt, roadPoint } from './point';
export { stap } from './step';
export { hulp } from './vectors';
