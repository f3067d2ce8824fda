const { spawn } = require('node:child_process');
const { once } = require('node:events');
const { mkdtempSync, rmSync } = require('node:fs');
const { tmpdir } = require('node:os');
const { join } = require('node:path');
const ReactNativeEnvironment = require('@react-native/jest-preset/jest/react-native-env');

const PORTS = { PORT: '0', RELAY_PORT: '', RELAY_HTTP_PORT: '' };

/** Starts the real local service for a test file. */
module.exports = class PhoneEnvironment extends ReactNativeEnvironment {
  async setup() {
    await super.setup();
    this.dataFolder = mkdtempSync(join(tmpdir(), 'plenoro-phone-'));
    this.service = spawn(process.execPath, ['--import', 'tsx', 'service/index.ts'], {
      cwd: join(__dirname, '../..'),
      env: { ...process.env, ...PORTS, DATA_FOLDER: this.dataFolder, WEB_FOLDER: '' },
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    const url = await new Promise((resolve, reject) => {
      this.service.once('exit', (code) => reject(new Error(`The service exited with ${code}`)));
      this.service.stdout.on('data', (chunk) => {
        const found = /runs at (\S+)/.exec(chunk);
        if (found) resolve(found[1]);
      });
    });
    this.global.process.env.EXPO_PUBLIC_SERVICE_URL = url;
    // For the double of the phone's requests.
    this.global.nodeFetch = fetch;
  }

  async teardown() {
    if (this.service.kill()) await once(this.service, 'exit');
    rmSync(this.dataFolder, { recursive: true, force: true });
    await super.teardown();
  }
};
