/** Whether a figure lies between two bounds of a query; one that wasn't sent is open. */
export const within = (value: number, min: string, max: string) =>
  (!min || value >= Number(min)) && (!max || value <= Number(max))
