import { outsideCalls } from '../vendors/outsideCalls';
import type { DeepLinks } from './types';

const note = outsideCalls.of('Links');

// No outside service makes links yet. The address of the page does as well: the system gives it to the app, which
// finds the screen by its path.
export const deepLinks: DeepLinks = {
  subscribe: () => () => {},
  async createShortUrl(content, parameters) {
    note('short link', content.id);
    const url = parameters.$desktop_url;
    if (!url) throw new Error('A link needs the address of a page');
    return url;
  },
};
