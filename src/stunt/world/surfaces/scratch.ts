/**
 * Lists for the numbers of a shape in the making. They grow by doubling, and serve the next shape when
 * one is done: a track has hundreds, and fresh memory takes a browser longer than filling it.
 */
export class Scratch {
  data = new Float32Array(1 << 17);
  index = new Uint32Array(1 << 15);

  /** Makes room for one more corner and one more face, which follow what is there. */
  grow(numbers: number, corners: number): void {
    if (numbers > this.data.length) {
      const more = new Float32Array(2 * numbers);
      more.set(this.data);
      this.data = more;
    }
    if (corners > this.index.length) {
      const more = new Uint32Array(2 * corners);
      more.set(this.index);
      this.index = more;
    }
  }
}

const free: Scratch[] = [];

export const takeScratch = (): Scratch => free.pop() ?? new Scratch();

export const giveBack = (scratch: Scratch): void => void free.push(scratch);
