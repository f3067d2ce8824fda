import ArimoRegular from '@expo-google-fonts/arimo/400Regular/Arimo_400Regular.ttf';
import ArimoBold from '@expo-google-fonts/arimo/700Bold/Arimo_700Bold.ttf';
import CousineBold from '@expo-google-fonts/cousine/700Bold/Cousine_700Bold.ttf';
import LatoBold from '@expo-google-fonts/lato/700Bold/Lato_700Bold.ttf';
import { FILES } from './files';
import type { Fonts } from './types';

/** What the first screen shows. The browser fetches the others when a text asks for them. */
const AT_ONCE = new Set(['DIN2014-Regular', 'DIN2014-Bold']);

/**
 * Lines are often no higher than their letters. Within these measures the letters fill such a line, and no
 * tail of a "g" is cut off.
 */
const TIGHT = { ascentOverride: '80%', descentOverride: '20%', lineGapOverride: '0%' };

/** Panels ask for bold letters by their weight. Without these the browser would smear the regular ones. */
const BY_WEIGHT = { 'DIN2014-Regular': FILES['DIN2014-Bold'], Lato: LatoBold };

/** The faces in which the browser's renderer extrudes 3D text, for the panel that chooses them. */
const TEXT_3D = { 'Arimo-Regular': ArimoRegular, 'Arimo-Bold': ArimoBold, 'Cousine-Bold': CousineBold };

export const fonts: Fonts = {
  async load() {
    const loading: Promise<unknown>[] = [];
    for (const [name, file] of Object.entries({ ...FILES, ...TEXT_3D })) {
      const face = new FontFace(name, `url(${file})`, { display: 'swap', ...TIGHT });
      document.fonts.add(face);
      if (AT_ONCE.has(name)) loading.push(face.load());
    }
    for (const [name, file] of Object.entries(BY_WEIGHT)) {
      const face = new FontFace(name, `url(${file})`, { weight: 'bold', display: 'swap', ...TIGHT });
      document.fonts.add(face);
    }
    await Promise.all(loading);
  },
};
