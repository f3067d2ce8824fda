import ArimoRegular from '@expo-google-fonts/arimo/400Regular/Arimo_400Regular.ttf';
import ArimoBold from '@expo-google-fonts/arimo/700Bold/Arimo_700Bold.ttf';
import CousineBold from '@expo-google-fonts/cousine/700Bold/Cousine_700Bold.ttf';
import type { Font } from 'opentype.js';
import { fetchFile } from '#/loading/fetchFile';
import { loadOnce } from '#/loading/loadOnce';

/** Assets are typed for a phone; in a browser they are URLs. */
const FILES = new Map<string, unknown>([
  ['Helvetica', ArimoBold],
  ['Arial', ArimoRegular],
  ['Courier', CousineBold],
]);

/** The fonts that have loaded. */
const loaded = new Map<string, Font>();

const load = loadOnce(async (name: string) => {
  const [{ parse }, file] = await Promise.all([import('./fontReader'), fetchFile(String(FILES.get(name)))]);
  const typeface = parse(await file.arrayBuffer());
  loaded.set(name, typeface);
  return typeface;
});

/** An unknown name gets the first font. */
export const loadFont = (name: string): Promise<Font> => load(FILES.has(name) ? name : 'Helvetica');

/** Such as the joiners within an emoji, for which the fonts have marks. */
const INVISIBLE = /\p{C}/u;

/** Leaves out the characters that a font lacks, such as emoji. It would show each of them as a box. */
export const withoutMissingGlyphs = (text: string, typeface: Font): string =>
  [...text].filter((character) => typeface.hasChar(character) && !INVISIBLE.test(character)).join('');

/** Whether a 3D text is visible. Until its font has loaded, every text counts as visible that is not blank. */
export function isTextVisible(text: string, fontName: string): boolean {
  const typeface = loaded.get(fontName);
  return (typeface ? withoutMissingGlyphs(text, typeface) : text).trim() !== '';
}
