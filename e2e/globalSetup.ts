import type { TestProject } from 'vitest/node';
import { build, LOCAL_BUILD } from '../scripts/build.mjs';
import { fail } from '../scripts/ready.mjs';
import { whyNoBrowser } from '../tools/browser';

declare module 'vitest' {
  interface ProvidedContext {
    webFolder: string;
  }
}

/** Rebuilds the web app if its sources have changed; the tests run against the served build. */
export default async function setup(project: TestProject): Promise<void> {
  const trouble = await whyNoBrowser();
  if (trouble) fail(trouble);
  project.provide('webFolder', await build('web', LOCAL_BUILD));
}
