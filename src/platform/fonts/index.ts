import { loadAsync } from 'expo-font';
import { FILES } from './files';
import type { Fonts } from './types';

export const fonts: Fonts = { load: () => loadAsync(FILES) };
