const asyncRequire = require('expo/internal/async-require-module');

function throwChunkLoadError(cause) {
  throw Object.assign(new Error(cause?.message, { cause }), { name: 'ChunkLoadError' });
}

/**
 * Metro compiles `import()` to a call of this function. `splitCommonChunk.mjs` lists the shared chunks that each lazy
 * chunk depends on in the page; they are downloaded together with it, before any module runs.
 */
module.exports = Object.assign((id, paths, ...rest) => {
  const { __sharedChunks: shared, __loadBundleAsync: load } = globalThis;
  if (!shared) return asyncRequire(id, paths, ...rest);
  const path = paths?.[id];
  const files = shared[path ?? id] ?? (path ? [] : shared.all);
  return Promise.all((path ? [...files, path] : files).map((file) => load(file))).then(
    () => asyncRequire(id, paths, ...rest),
    throwChunkLoadError,
  );
}, asyncRequire);
