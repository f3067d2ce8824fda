/** How much the device can paint: 0 without a graphics card, 1 for a phone, 2 for a desk. */
export function gpuTier(): 0 | 1 | 2 {
  power ??= measure();
  return power;
}

let power: 0 | 1 | 2 | undefined;

function measure(): 0 | 1 | 2 {
  const gl = document.createElement('canvas').getContext('webgl2');
  const info = gl?.getExtension('WEBGL_debug_renderer_info');
  const name = info ? String(gl?.getParameter(info.UNMASKED_RENDERER_WEBGL)) : '';
  // A page may hold only a few of these at a time.
  gl?.getExtension('WEBGL_lose_context')?.loseContext();
  if (/swiftshader|llvmpipe|software/i.test(name)) return 0;
  return navigator.maxTouchPoints > 0 ? 1 : 2;
}
