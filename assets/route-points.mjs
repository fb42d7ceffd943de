// The control points of the three country roads, as in gp-points.mjs. Their places in the landscape
// count: hills, sea and woods are told by coordinates.

export const ROUTES = {
  'w-mexico': {
    lengte: 3280,
    punten: [
      // the village street
      [138, -12, 0, 6],
      [613, -53, 150, 9],
      // up through the rocks
      [775, 92, 70, 15],
      [972, 76, 55, 18],
      [1056, 198, 120, 22],
      // the long bend on top, to drift through
      [1079, 507, 80, 26],
      [790, 492, 60, 15],
      [665, 674, 62, 9],
      // down across the plain
      [365, 677, 520, 8],
      [93, 648, 70, 14],
      [-165, 351, 140, 5],
      [-160, 259, 105, 4],
      [15, -1, 56, 5],
    ],
  },
  'w-boer': {
    lengte: 3392,
    punten: [
      [111, 0, 0, 2],
      [921, 0, 91, 2],
      // square corners between the fields
      [969, 381, 67, 4.6],
      [614, 417, 69, 5.5],
      [612, 762, 69, 8],
      // the dike
      [-134, 762, 82, 6],
      [-155, 270, 61, 3],
      [1, 0, 58, 2],
    ],
  },
  'w-kust': {
    lengte: 3300,
    punten: [
      // along the beach
      [475, -366, 0, 2.5],
      [353, -134, 130, 2.5],
      // up the cliffs
      [186, -42, 60, 5],
      [170, 141, 75, 12],
      [19, 237, 62, 20],
      [0, 424, 80, 27],
      [-163, 530, 95, 31],
      // around the cape, to drift through
      [-310, 691, 56, 30],
      // home behind the hills
      [-452, 430, 75, 26],
      [-411, 264, 110, 20],
      [-226, 197, 60, 14],
      [-208, -33, 66, 14],
      [-12, -178, 60, 19],
      [8, -383, 75, 14],
      [181, -530, 110, 8],
      [327, -637, 64, 5],
      [539, -522, 80, 2.5],
    ],
  },
};
