// A file of its own, so that it is fetched only when the first text is drawn.
export { parse } from 'opentype.js';
