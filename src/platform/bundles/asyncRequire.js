const asyncRequire = require('expo/internal/async-require-module');

/**
 * What the bundler makes of `import()`. The parts of the app that load late share a file: the page names it, and it
 * comes before the first of them.
 */
module.exports = Object.assign((id, ...rest) => {
  const { __sharedParts: path, __loadBundleAsync: load } = globalThis;
  return path ? load(path).then(() => asyncRequire(id, ...rest)) : asyncRequire(id, ...rest);
}, asyncRequire);
