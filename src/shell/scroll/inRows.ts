/** Cuts a grid's cells into rows for `<virtual-rows>`; a row's id is its place. */
export const inRows = <Cell>(cells: readonly Cell[], columns: number) =>
  Array.from({ length: Math.ceil(cells.length / columns) }, (_, id) => ({
    id,
    cells: cells.slice(id * columns, (id + 1) * columns),
  }))
