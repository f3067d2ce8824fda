import app from '../../../app.json';
import type { Device } from './types';

const ID_KEY = 'plenoro/device-id';

/** The browser's name and version, such as "Chrome" and "143". */
function browser(): [name: string, version: string] {
  const agent = navigator.userAgent;
  for (const [token, name] of [
    ['Edg', 'Edge'],
    ['Firefox', 'Firefox'],
    ['Chrome', 'Chrome'],
    ['Version', 'Safari'],
  ] as const) {
    const version = new RegExp(`${token}/([\\d.]+)`).exec(agent)?.[1];
    if (version) return [name, version];
  }
  return ['Browser', ''];
}

export const device: Device = {
  os: 'web',
  osVersion: '',
  name: () => browser()[0],
  model: () => browser()[0],
  systemName: () => browser()[0],
  systemVersion: () => browser()[1],
  async id() {
    const stored = localStorage.getItem(ID_KEY);
    if (stored) return stored;
    const created = Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) =>
      byte.toString(16).padStart(2, '0'),
    ).join('');
    localStorage.setItem(ID_KEY, created);
    return created;
  },
  userAgent: async () => navigator.userAgent,
  isEmulator: async () => false,
  bundleID: () => app.expo.android.package,
  appVersion: () => app.expo.version,
  buildNumber: () => '1',
  // Some browsers report tags that Intl rejects, such as "en-US@posix".
  country: () => /-([a-z]{2})\b/i.exec(navigator.language)?.[1]?.toUpperCase() ?? '',
};
