import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { expect, test, vi } from 'vitest';
import { isTextVisible } from './textFonts';
import { textGeometry } from './textGeometry';

const FONT = '@expo-google-fonts/arimo/700Bold/Arimo_700Bold.ttf';

test('characters that the font lacks are left out', async () => {
  const file = await readFile(createRequire(import.meta.url).resolve(FONT));
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(file));
  const vertices = async (text: string) =>
    (await textGeometry(text, 'Helvetica', 1)).getAttribute('position').count;
  expect(await vertices('\u{1F44B}Hé\u{1F469}\u200D\u{1F680}')).toBe(await vertices('Hé'));
  expect(await vertices('\u{1F389}漢')).toBe(0);
  expect(['Hé', '\u{1F389} 漢'].map((text) => isTextVisible(text, 'Helvetica'))).toEqual([true, false]);
  vi.restoreAllMocks();
});
