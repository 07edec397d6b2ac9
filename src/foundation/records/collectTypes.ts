/**
 * How books get from one hand to the other: brought or fetched by the user, or by courier. Orders of the points mall and
 * of studies have codes of their own.
 */
export const collectTypes = { self: 1, courier: 2 } as const
