import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const SCRIPTS = '/_expo/static/js/web';

/** Modules that only few lazy parts share are not worth a file each below this size. */
const LEAST = 30_000;

/** The modules of a bundled file, each with its number and the numbers of those that it needs at once. */
function modulesOf(code) {
  return code
    .split(/^(?=__d\()/m)
    .map((text) => {
      const [, id, needs] = /,(\d+),(\[[\d,]*\]|\{"[^\n]*\})\);?\s*$/.exec(text) ?? [];
      if (!id) return undefined;
      const { paths = {}, ...deps } = JSON.parse(needs);
      return { id: Number(id), needs: Object.values(deps).filter((dep) => !(dep in paths)), text };
    })
    .filter(Boolean);
}

/** The shared modules that a lazy part needs, at any depth. */
function sharedBy(part, shared) {
  const found = new Set();
  const open = part.flatMap((module) => module.needs);
  for (let id = open.pop(); id !== undefined; id = open.pop()) {
    if (!shared.has(id) || found.has(id)) continue;
    found.add(id);
    open.push(...shared.get(id).needs);
  }
  return found;
}

/**
 * The bundler puts all that two lazy parts of the app have in common into one file, and has the page load it at once:
 * with it would come all of 3D. Here that file is taken apart by who needs what, and each part brings only its own.
 */
export function splitSharedParts(output) {
  const folder = join(output, SCRIPTS);
  const names = readdirSync(folder);
  const common = names.find((name) => name.startsWith('__common-'));
  if (!common) return;
  const shared = new Map(
    modulesOf(readFileSync(join(folder, common), 'utf8')).map((module) => [module.id, module]),
  );

  const page = join(output, 'index.html');
  const html = readFileSync(page, 'utf8');
  const users = new Map([...shared.keys()].map((id) => [id, []]));
  const use = (part, modules) => {
    for (const id of sharedBy(modules, shared)) users.get(id).push(part);
  };
  for (const name of names) {
    if (name === common || !name.endsWith('.js')) continue;
    const modules = modulesOf(readFileSync(join(folder, name), 'utf8'));
    if (!html.includes(name)) use(`${SCRIPTS}/${name}`, modules);
    // What the first script has among the shared modules, it loads late as well, by their numbers.
    else
      for (const id of new Set(modules.flatMap((module) => module.needs))) use(String(id), [{ needs: [id] }]);
  }

  const groups = new Map();
  for (const module of shared.values()) {
    const key = users.get(module.id).join();
    groups.set(key, [...(groups.get(key) ?? []), module]);
  }
  const files = [];
  const rest = [];
  for (const modules of groups.values()) {
    const text = modules.map((module) => module.text).join('');
    if (text.length < LEAST) rest.push(...modules);
    else files.push(modules);
  }
  if (rest.length) files.push(rest);

  const table = { all: [] };
  for (const modules of files) {
    const text = modules.map((module) => module.text).join('');
    const name = `shared-${createHash('md5').update(text).digest('hex')}.js`;
    writeFileSync(join(folder, name), text);
    for (const part of new Set(['all', ...modules.flatMap((module) => users.get(module.id))])) {
      table[part] = [...(table[part] ?? []), `${SCRIPTS}/${name}`];
    }
  }
  rmSync(join(folder, common));

  const later = table.all.map((path) => `<link rel="prefetch" as="script" href="${path}" />`).join('');
  const known = `<script>window.__sharedParts = ${JSON.stringify(table)};</script>`;
  writeFileSync(page, html.replace(/<script src="[^"]*\/__common-[^"]*" defer><\/script>/, later + known));
}
