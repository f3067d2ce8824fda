import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

const FONT_PACKAGE = /^.*\/@expo-google-fonts\/[^/]+/;

/** Adds the licenses of the fonts to the build. Vite's list has only those of the packages around them. */
export const fontLicenses = (): Plugin => ({
  name: 'font-licenses',
  generateBundle() {
    const packages = new Set([...this.getModuleIds()].flatMap((id) => FONT_PACKAGE.exec(id) ?? []));
    const licenses = [...packages].sort().map((folder) => readFileSync(`${folder}/LICENSE_FONT`, 'utf8'));
    this.emitFile({ type: 'asset', fileName: 'font-licenses.txt', source: licenses.join('\n\n') });
  },
});
