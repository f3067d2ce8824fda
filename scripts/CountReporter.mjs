import { writeFileSync } from 'node:fs';

/** A Vitest reporter that writes the test counts to COUNT_FILE, for the summary line of `npm test`. */
export default class CountReporter {
  onTestRunEnd(modules) {
    const count = { passed: 0, failed: 0, skipped: 0 };
    for (const module of modules) {
      let tests = 0;
      for (const test of module.children.allTests()) {
        tests += 1;
        const { state } = test.result();
        if (state in count) count[state] += 1;
      }
      // A file that could not be loaded has no tests that could fail.
      if (!tests && !module.ok()) count.failed += 1;
    }
    writeFileSync(process.env.COUNT_FILE, JSON.stringify(count));
  }
}
