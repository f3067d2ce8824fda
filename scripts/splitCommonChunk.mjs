import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

export const SCRIPTS = '/_expo/static/js/web';

/** Groups of shared modules below this size are merged into one chunk. */
const MIN_CHUNK_BYTES = 30_000;

/** The shared chunks are prefetched this long after the page opens, so as not to compete with the first trailer. */
const PREFETCH_DELAY_MS = 5000;

/** The lazy chunk with the first screen of a signed-in user. */
const MAIN_CHUNK = 'App';

/** Makes V8 compile a script whole, off the main thread, as it downloads. Other engines ignore it. */
const COMPILE_HINT = '//# allFunctionsCalledOnLoad\n';

function unexpected(what) {
  throw new Error(`Cannot split the common chunk, Metro's output has changed: ${what}`);
}

/** Parses a chunk into modules, each with its id and its static dependencies. */
function modulesOf(code) {
  return code
    .split(/^(?=__d\()/m)
    .filter((source) => source.startsWith('__d('))
    .map((source) => {
      const [, id, dependencies] =
        /,(\d+),(\[[\d,]*\]|\{"[^\n]*\})\);?\s*(?:__r\(\d+\);?\s*)*$/.exec(source) ?? [];
      if (!id) unexpected(`a module ends in "${source.slice(-80)}"`);
      const { paths = {}, ...deps } = JSON.parse(dependencies);
      return { id: Number(id), dependencies: Object.values(deps).filter((dep) => !(dep in paths)), source };
    });
}

/** Returns the shared modules that a lazy chunk depends on, transitively. */
function sharedBy(chunk, shared) {
  const found = new Set();
  const queue = chunk.flatMap((module) => module.dependencies);
  for (let id = queue.pop(); id !== undefined; id = queue.pop()) {
    if (!shared.has(id) || found.has(id)) continue;
    found.add(id);
    queue.push(...shared.get(id).dependencies);
  }
  return found;
}

/**
 * Metro emits one eagerly loaded common chunk with every module that two lazy chunks share, three.js included.
 * This splits it by consumer, so that each lazy chunk downloads only what it needs. Returns the shared chunks by
 * consumer.
 */
export function splitCommonChunk(output) {
  const folder = join(output, SCRIPTS);
  const names = readdirSync(folder);
  const common = names.find((name) => name.startsWith('__common-'));
  if (!common) unexpected('there is no __common chunk');
  const shared = new Map(
    modulesOf(readFileSync(join(folder, common), 'utf8')).map((module) => [module.id, module]),
  );

  const page = join(output, 'index.html');
  const html = readFileSync(page, 'utf8');
  const consumers = new Map([...shared.keys()].map((id) => [id, []]));
  const addConsumer = (chunk, modules) => {
    for (const id of sharedBy(modules, shared)) consumers.get(id).push(chunk);
  };
  for (const name of names) {
    if (name === common || !name.endsWith('.js')) continue;
    const modules = modulesOf(readFileSync(join(folder, name), 'utf8'));
    if (!html.includes(name)) addConsumer(`${SCRIPTS}/${name}`, modules);
    // The entry chunk loads its shared modules lazily too, by module id.
    else
      for (const id of new Set(modules.flatMap((module) => module.dependencies)))
        addConsumer(String(id), [{ dependencies: [id] }]);
  }

  const mainName = names.find((name) => name.startsWith(`${MAIN_CHUNK}-`));
  if (!mainName) unexpected(`there is no ${MAIN_CHUNK} chunk`);
  const main = `${SCRIPTS}/${mainName}`;

  const groups = new Map();
  for (const module of shared.values()) {
    const key = consumers.get(module.id).join();
    groups.set(key, [...(groups.get(key) ?? []), module]);
  }
  const files = [];
  const forMain = [];
  const rest = [];
  for (const modules of groups.values()) {
    const source = modules.map((module) => module.source).join('');
    if (consumers.get(modules[0].id).includes(main)) forMain.push(...modules);
    else if (source.length < MIN_CHUNK_BYTES) rest.push(...modules);
    else files.push(modules);
  }
  files.push(...[forMain, rest].filter((modules) => modules.length));

  const table = { all: [] };
  for (const modules of files) {
    const source = modules.map((module) => module.source).join('');
    const name = `shared-${createHash('md5').update(source).digest('hex')}.js`;
    writeFileSync(join(folder, name), source);
    for (const chunk of new Set(['all', ...modules.flatMap((module) => consumers.get(module.id))])) {
      table[chunk] = [...(table[chunk] ?? []), `${SCRIPTS}/${name}`];
    }
  }
  rmSync(join(folder, common));

  const mainFiles = [...(table[main] ?? []), main];
  for (const file of mainFiles) {
    const path = join(output, file);
    writeFileSync(path, COMPILE_HINT + readFileSync(path, 'utf8'));
  }

  const prefetch = `for (const href of __sharedChunks.all) document.head.append(Object.assign(document.createElement('link'), { rel: 'prefetch', as: 'script', href }))`;
  const prefetchScript = `<script>setTimeout(() => { ${prefetch} }, ${PREFETCH_DELAY_MS});</script>`;
  const tableScript = `<script>window.__sharedChunks = ${JSON.stringify(table)};</script>`;
  // The main chunk downloads beside the entry chunk instead of after it, except where the app does not start.
  const preload = `for (const src of ${JSON.stringify(mainFiles)}) document.head.append(Object.assign(document.createElement('link'), { rel: 'preload', as: 'script', href: src }))`;
  const early = `<script>if (document.documentElement.className === 'app') ${preload};</script>`;
  const commonScript = /<script src="[^"]*\/__common-[^"]*" defer><\/script>/;
  if (!commonScript.test(html)) unexpected('index.html does not load the __common chunk');
  writeFileSync(page, html.replace(commonScript, tableScript + early + prefetchScript));
  return table;
}
