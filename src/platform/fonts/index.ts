import { loadAsync } from 'expo-font';
import { useEffect, useState } from 'react';
import { withTimeout } from '../withTimeout';
import { FILES } from './files';
import type { Fonts } from './types';

const MAX_WAIT_MS = 1000;

export const fonts: Fonts = {
  load: () => loadAsync(FILES),
  useReady() {
    const [isReady, setReady] = useState(false);
    useEffect(() => {
      const finish = () => setReady(true);
      withTimeout(loadAsync(FILES), MAX_WAIT_MS).then(finish, finish);
    }, []);
    return isReady;
  },
};
