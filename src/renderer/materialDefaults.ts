/** The fields of a material that are not said anywhere. Those who describe a scene and those who draw it agree on them. */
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
