// A separate module, so that it loads only when the first text is rendered.
export { parse } from 'opentype.js';
