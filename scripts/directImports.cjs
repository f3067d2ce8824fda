const { readFileSync } = require('node:fs');
const { dirname, join, posix } = require('node:path');

/** Packages of which the app uses a small part, each with the folder and extension of its ES modules. */
const PACKAGES = {
  graphql: { folder: '.', extension: '.mjs' },
  rxjs: { folder: 'dist/esm', extension: '.js' },
};

/** Maps each name that an index file re-exports unchanged to the module that defines it. */
function readIndex(name, index = 'index') {
  const { folder, extension } = PACKAGES[name];
  const path = join(dirname(require.resolve(`${name}/package.json`)), folder, index + extension);
  const code = readFileSync(path, 'utf8').replace(/\/\*[\s\S]*?\*\/|\/\/.*/g, '');
  const modules = new Map();
  for (const [, names, from] of code.matchAll(/export \{([^}]*)\} from '([^']+)'/g)) {
    const file = posix.join(posix.dirname(index), from.replace(extension, ''));
    const nested = posix.basename(file) === 'index' ? readIndex(name, file) : undefined;
    for (const exported of names.split(',').map((text) => text.trim())) {
      modules.set(exported, nested ? nested.get(exported) : `${name}/${file}`);
    }
  }
  return modules;
}

/**
 * A Babel plugin that turns `import { Kind } from 'graphql'` into an import of `graphql/language/kinds`. Metro does
 * not tree-shake, so importing an index file would bundle and run the whole package at start-up.
 */
module.exports = ({ types }) => {
  const indexes = new Map(Object.keys(PACKAGES).map((name) => [name, readIndex(name)]));

  function rewrite(statement) {
    const modules = indexes.get(statement.source?.value);
    if (!modules || !statement.specifiers?.length || statement.importKind === 'type') return statement;
    return statement.specifiers
      .filter(({ importKind }) => importKind !== 'type')
      .map((specifier) => {
        const name = specifier.type === 'ExportSpecifier' ? specifier.local.name : specifier.imported?.name;
        const source = types.stringLiteral(modules.get(name) ?? statement.source.value);
        return { ...statement, specifiers: [specifier], source };
      });
  }

  return {
    name: 'direct-imports',
    // Before the traversal, in which other plugins collect the imports.
    pre({ ast: { program } }) {
      program.body = program.body.flatMap(rewrite);
    },
    visitor: {},
  };
};
