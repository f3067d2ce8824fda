/** The default values of material fields, shared by the runtime and the renderer. */
export const MATERIAL_DEFAULTS = {
  baseColor: 0xffffff,
  roughness: 0.5,
  metalness: 0.5,
  alphaMode: 'OPAQUE',
  doubleSided: false,
  wireframe: false,
  depthWrite: true,
  depthTest: true,
  emissive: 1,
  opacity: 1,
  visible: true,
  fog: false,
};
