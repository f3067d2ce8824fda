import ArimoRegular from '@expo-google-fonts/arimo/400Regular/Arimo_400Regular.ttf';
import ArimoBold from '@expo-google-fonts/arimo/700Bold/Arimo_700Bold.ttf';
import CousineBold from '@expo-google-fonts/cousine/700Bold/Cousine_700Bold.ttf';
import LatoBold from '@expo-google-fonts/lato/700Bold/Lato_700Bold.ttf';
import { fetchFile } from '#/loading/fetchFile';
import { keepLoading, parsing } from '#/loading/keepLoading';
import { FILES } from './files';
import type { Fonts } from './types';

/** Needed by the first screen. The browser loads the others on first use. */
const PRELOADED = new Set(['DIN2014-Regular', 'DIN2014-Bold']);

/**
 * Line heights are often as small as the font size. These metrics fit the glyphs into such a line without clipping
 * descenders.
 */
const TIGHT_METRICS = { ascentOverride: '80%', descentOverride: '20%', lineGapOverride: '0%' };

/** Panels select bold by font weight. Without these faces the browser would synthesize it. */
const BOLD_FACES = { 'DIN2014-Regular': FILES['DIN2014-Bold'], Lato: LatoBold };

/** The 3D text fonts of the web renderer, for previews in the font panel. */
const TEXT_3D = { 'Arimo-Regular': ArimoRegular, 'Arimo-Bold': ArimoBold, 'Cousine-Bold': CousineBold };

function addFace(name: string, file: unknown, weight: string): FontFace {
  const create = (source: string | ArrayBuffer) =>
    new FontFace(name, source, { weight, display: 'swap', ...TIGHT_METRICS });
  const face = create(`url(${file})`);
  document.fonts.add(face);
  // A face that failed to load is never loaded again.
  face.loaded.catch(() => {
    const load = async () => {
      // Unlike the error of the face, this one shows whether the file is missing.
      const content = await (await fetchFile(String(file))).arrayBuffer();
      return parsing(String(file), () => create(content).load());
    };
    keepLoading(load, { onLoaded: (next) => document.fonts.add(next) });
  });
  return face;
}

export const fonts: Fonts = {
  async load() {
    const faces = Object.entries({ ...FILES, ...TEXT_3D }).map(([name, file]) =>
      addFace(name, file, 'normal'),
    );
    for (const [name, file] of Object.entries(BOLD_FACES)) addFace(name, file, 'bold');
    await Promise.all(faces.filter(({ family }) => PRELOADED.has(family)).map((face) => face.load()));
  },
  useReady: () => true,
};
