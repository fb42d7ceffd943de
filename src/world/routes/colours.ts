/** The house colours of the Mexican village. */
export const MEX_KLEUR = [
  '#e9a3b5',
  '#5fc6c0',
  '#f2c14e',
  '#d9734e',
  '#9ad0f5',
  '#f5e6c8',
  '#c86b98',
] as const;
