import type { TestProject } from 'vitest/node';
import { build, LOCAL_BUILD } from '../scripts/build.mjs';
import { fail } from '../scripts/ensureInstalled.mjs';
import { checkBrowser } from '../tools/browser';

declare module 'vitest' {
  interface ProvidedContext {
    webFolder: string;
  }
}

/** Rebuilds the web app if its sources have changed; the tests run against the served build. */
export default async function setup(project: TestProject): Promise<void> {
  const error = await checkBrowser();
  if (error) fail(error);
  project.provide('webFolder', await build('web', LOCAL_BUILD));
}
