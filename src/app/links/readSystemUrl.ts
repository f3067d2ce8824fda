import { settings } from '#/core/config/settings';
import type { LinkedScreen } from '#/core/types/ScreenDescriptor';
import { decodeShortIdToUuid } from '#/data/spaces/shortIds';
import { ChannelLogger } from '#/runtime/logging/log';
import type { LinkState } from './DeeplinkContext';
import { parseQuery, parseUrl } from './parseUrl';

const log = new ChannelLogger('Links');

function getSpaceId([kind, id]: string[]): string | undefined {
  if (kind === 'space') return id;
  if (kind !== 's') return undefined;
  try {
    return decodeShortIdToUuid(id ?? '');
  } catch (error) {
    log.error('failed to convert shortId to space-uuid', id, error);
    return undefined;
  }
}

/** Whether the URL is a web page. The local service's pages use plain HTTP. */
const isPage = (url: string) => url.startsWith('https') || url.startsWith(`${settings.webSpaceViewUrl}/`);

type SystemUrlTarget = { screen: LinkedScreen | undefined } | Pick<LinkState, 'webViewUrl'>;

/** Interprets a URL from the system: a screen to open, or another viewer base URL. */
export function readSystemUrl(url: string): SystemUrlTarget {
  if (isPage(url)) {
    const deeplinkSpaceID = getSpaceId(parseUrl(url).paths);
    return { screen: deeplinkSpaceID ? { name: 'mapfeed', deeplinkSpaceID } : undefined };
  }
  // An app-scheme URL may have no path: "vesk://login".
  const { webViewUrl } = parseQuery(url);
  if (typeof webViewUrl !== 'string' || !webViewUrl) return { webViewUrl: undefined };
  return { webViewUrl: webViewUrl.includes('://') ? webViewUrl : `http://${webViewUrl}` };
}
