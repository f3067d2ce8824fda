import { getStringAsync, setStringAsync } from 'expo-clipboard';
import type { Clipboard } from './types';

export const clipboard: Clipboard = {
  async copy(text) {
    if (!(await setStringAsync(text))) throw new Error('The clipboard could not be written');
  },
  paste: () => getStringAsync(),
};
