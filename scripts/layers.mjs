import { readdirSync, readFileSync } from 'node:fs';
import { join, posix } from 'node:path';

/** The folders of `src/`, lowest first. A layer imports only from the layers before it. */
const LAYERS = [
  'loading',
  'renderer',
  'platform',
  'runtime',
  'core',
  'host',
  'data',
  'ui',
  'app',
  'editor',
  'extensions',
  'accounts',
  'feeds',
  'upload',
  'capture',
  'profiles',
  'players',
  'viewer',
  'dev',
  'root',
];

const IMPORT = /\b(?:from|import|require)\s*\(?\s*['"]((?:#\/|\.)[^'"]*)['"]/g;

/** These have no dependency on three.js, so code on the start-up path imports them by file. */
const LIGHT_RUNTIME = /^src\/runtime(\/(logging|errors|http|input)\/.*)?$/;

/** Returns why `file` must not import `specifier`, or undefined if it may. Paths are relative to the project. */
export function importViolation(file, specifier) {
  const isAlias = specifier.startsWith('#/');
  const target = isAlias ? `src/${specifier.slice(2)}` : posix.join(posix.dirname(file), specifier);
  const [program, from] = file.split('/');
  const [targetProgram, to] = target.split('/');
  const isTest = /\.test\.tsx?$|\/testing\//.test(file);

  if (program !== 'src') {
    const isReversed = targetProgram === 'e2e' || (program === 'service' && targetProgram === 'tools');
    return isReversed && !isTest ? `${program} must not import ${targetProgram}` : undefined;
  }
  if (targetProgram !== 'src') {
    return isTest || target.endsWith('.json') ? undefined : `the app must not import ${targetProgram}`;
  }
  if (from === to || file.split('/').length === 2) return undefined;
  if (!LAYERS.includes(from)) return `src/${from} is not a layer`;
  if (LAYERS.indexOf(to) > LAYERS.indexOf(from)) return `${from} is below ${to} and must not import it`;
  if (!isAlias) return `import another layer as "#/${to}/..."`;
  if (isTest) return undefined;
  if (to === 'runtime' && !LIGHT_RUNTIME.test(target)) return 'import the runtime through "#/runtime"';
  if (to === 'extensions' && target !== 'src/extensions/installExtensions') {
    return 'only installExtensions() imports extensions';
  }
  if (target.endsWith('ScreenComponent') && from !== 'root' && to !== 'app')
    return 'only the screen registry imports screens';
  if (from === 'viewer' && to === 'accounts') return 'the viewer page has no sign-in';
  return undefined;
}

/** Checks every import of the project. Returns one line per violation. */
export function checkLayers(root) {
  return ['src', 'service', 'tools'].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true })
      .filter((name) => /\.(tsx?|m?js)$/.test(name))
      .flatMap((name) => {
        const file = posix.join(folder, name.replaceAll('\\', '/'));
        return [...readFileSync(join(root, file), 'utf8').matchAll(IMPORT)].flatMap(([, specifier]) => {
          const violation = importViolation(file, specifier);
          return violation ? [`${file}: "${specifier}": ${violation}`] : [];
        });
      }),
  );
}
