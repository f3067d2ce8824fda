/** How the name of a frame begins that stands for a web view. Behind it stands the user agent. */
export const FRAME_NAME = 'plenoro-web-view:';
