/** A line of the list that a finished race pays out. */

/** One line of what a race earned. */
export interface RewardLine {
  tekst: string;
  sub?: string;
  /** tokens */
  n: number;
  /** comes out of the treasure chest */
  kist?: true;
  /** earned as the devil */
  duivel?: true;
}
