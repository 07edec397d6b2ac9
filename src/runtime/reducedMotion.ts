/** The user has asked the phone for less animation. */
export const reducedMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches
