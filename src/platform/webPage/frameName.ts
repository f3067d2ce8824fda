/** Name prefix of an iframe that acts as a web view, followed by the user agent. */
export const FRAME_NAME = 'plenoro-web-view:';
