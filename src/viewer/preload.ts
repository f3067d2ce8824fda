// The build inlines this script into index.html, where it runs while the bundles download. Everything that it imports
// is sent with every page, so keep it small.

import { settings } from '#/core/config/settings';
import { EXPLORE_ATTACHMENTS_GLOBAL, LEVELS, levelPrefix } from '#/players/mapData/attachmentNames';
import { fetchModelFiles } from '#/renderer/fetchModelFiles';
import { spaceIDOfPath } from './spaceIDOfPath';

/** The URLs of the chunks that the viewer needs for its first frame. */
declare const VIEWER_CHUNKS: string[];

const MAP_ID_QUERY = 'query MapIDOfSpace($id: ID!) { getSpaceByID(id: $id) { node { mapID } } }';

async function request(url: string, body?: object, headers?: object) {
  const response = await fetch(url, {
    method: body ? 'POST' : 'GET',
    headers: { Authorization: 'ANONYMOUS', 'Content-Type': 'application/json', ...headers },
    body: JSON.stringify(body),
  });
  if (!response.ok) throw new Error(`Status ${response.status}`);
  return response.json();
}

/** Makes the four round trips from a space to its coarsest mesh, and leaves the results for the viewer. */
async function preloadPlace(id: string): Promise<void> {
  const { graphqlUrl, apiUrl, publicApiKey } = settings;
  const apiKey = publicApiKey ? { 'X-Api-key': publicApiKey } : undefined;
  const { data } = await request(graphqlUrl, { query: MAP_ID_QUERY, variables: { id } }, apiKey);
  const mapID = data?.getSpaceByID?.node?.mapID;
  if (!mapID) return;
  const attachments = await request(`${apiUrl}maps/${encodeURIComponent(mapID)}/attachments`);
  Reflect.set(window, EXPLORE_ATTACHMENTS_GLOBAL, attachments);
  const url = LEVELS.flatMap((level) => attachments[levelPrefix('mesh') + level] || []).pop();
  if (url) window.__preloadedPlace = { url, files: fetchModelFiles(url).catch(() => undefined) };
}

const spaceID = spaceIDOfPath(location.pathname);
if (spaceID) {
  // Only for a share link: the app gives the page a token and the attachments. After a failure the viewer repeats
  // the request and reports it.
  if (location.pathname.startsWith('/s/')) preloadPlace(spaceID).catch(() => {});
  for (const href of VIEWER_CHUNKS) {
    document.head.append(
      Object.assign(document.createElement('link'), { rel: 'preload', as: 'script', href }),
    );
  }
}
