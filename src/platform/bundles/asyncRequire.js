const asyncRequire = require('expo/internal/async-require-module');

/**
 * What the bundler makes of `import()`. Parts of the app that load late share modules; the page names the files with
 * those of each part, and they come before it.
 */
module.exports = Object.assign((id, paths, ...rest) => {
  const { __sharedParts: shared, __loadBundleAsync: load } = globalThis;
  if (!shared) return asyncRequire(id, paths, ...rest);
  const path = paths?.[id];
  const files = shared[path ?? id] ?? (path ? [] : shared.all);
  return Promise.all(files.map(load)).then(() => asyncRequire(id, paths, ...rest));
}, asyncRequire);
