type Tier = 0 | 1 | 2;

let tier: Tier | undefined;

/** 0 without a GPU, 1 for a phone, 2 for a desktop. Passing a context saves creating one for the first call. */
export function gpuTier(context?: WebGLRenderingContext | WebGL2RenderingContext): Tier {
  if (tier !== undefined) return tier;
  const gl = context ?? document.createElement('canvas').getContext('webgl2');
  const info = gl?.getExtension('WEBGL_debug_renderer_info');
  const name = info ? String(gl?.getParameter(info.UNMASKED_RENDERER_WEBGL)) : '';
  // A page may hold only a few contexts at a time.
  if (!context) gl?.getExtension('WEBGL_lose_context')?.loseContext();
  if (/swiftshader|llvmpipe|software/i.test(name)) tier = 0;
  else tier = navigator.maxTouchPoints > 0 ? 1 : 2;
  return tier;
}
