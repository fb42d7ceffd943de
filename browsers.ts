/**
 * The oldest browsers that the game is for: those of the summer of 2022, and of phones and computers
 * whose updates ended then. The build writes for them, and tests hold the game to them.
 */
export const OLDEST = {
  safari: 15.4,
  safari_ios: 15.4,
  chrome: 104,
  edge: 104,
  firefox: 104,
};
