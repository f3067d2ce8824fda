import type { Links } from './types';

let given = false;

/** Other pages of this address hand links to the running app through this channel. */
const channel = () => new BroadcastChannel('plenoro-links');

export const links: Links = {
  // The address "/?link=…" opens the app with a link, as the phone's system would.
  async initialUrl() {
    if (given) return undefined;
    given = true;
    // Whoever loads the page again, or comes back to it, does not follow the link again.
    const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    if (start && start.type !== 'navigate') return undefined;
    return new URLSearchParams(location.search).get('link') ?? undefined;
  },
  onUrl(listener) {
    const opened = channel();
    opened.onmessage = ({ data }) => {
      if (typeof data === 'string') listener(data);
    };
    return () => opened.close();
  },
  async open(url) {
    window.open(url, '_blank', 'noopener');
  },
  async openSettings() {
    throw new Error('A browser keeps its permissions behind the icon beside the address');
  },
};
