/** Ground cells by the name "x,z" of their place in the grid. */

/** This many cells wide are the surroundings in which little ones come together. */
const AROUND = 3;

/** Puts the cells that hold little together, `join` adding one to another: each would be a draw of its own. */
export function joinThin<Cell>(
  cells: Map<string, Cell>,
  isThin: (cell: Cell) => boolean,
  join: (to: Cell, cell: Cell) => void,
): void {
  for (const [key, cell] of [...cells]) {
    if (!isThin(cell)) continue;
    cells.delete(key);
    const name = `around ${key.split(',').map((nr) => Math.floor(Number(nr) / AROUND))}`;
    const wide = cells.get(name);
    if (wide) join(wide, cell);
    else cells.set(name, cell);
  }
}
