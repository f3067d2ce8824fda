/** Where no hand holds the camera, touches move it, unless the layer over it wants them for itself. */
export const touches = { moveCamera: true };
