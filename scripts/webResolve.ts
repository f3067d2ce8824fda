import { fileURLToPath } from 'node:url';

const path = (to: string) => fileURLToPath(new URL(`../${to}`, import.meta.url));

/** How the web build and the tests find modules. */
export const webResolve = {
  // A file ending in .web wins.
  extensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'],
  alias: [
    { find: /^#\//, replacement: path('src/') },
    { find: /^react-native$/, replacement: 'react-native-web' },
    { find: /^react-native-svg$/, replacement: path('node_modules/react-native-svg/lib/module/index.js') },
  ],
};
