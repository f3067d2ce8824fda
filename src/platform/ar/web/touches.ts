/** Touches move the simulated camera unless an overlay claims them. */
export const touches = { moveCamera: true };
