// The build inlines this script into index.html, where it runs while the bundles download. Everything that it imports
// is sent with every page, so keep it small.

import { settings } from '#/core/config/settings';
import { IDENTITY_PROVIDERS, TOKEN_PROVIDER_KEY } from '#/core/constants/names';
import { PersistentFlagOverrides } from '#/core/flags/PersistentFlagOverrides';
import type { SpaceFeedResponse } from '#/data/documents/feed';
import { nodesOf } from '#/data/lists/connections';
import type { MyUserProfileInfo } from '#/data/types';
import { identity } from '#/platform/identity';
import { FlagStore } from '#/platform/remoteFlags/FlagStore';
import { store } from '#/platform/store';
import { hasNativeHls } from '#/platform/video/attachStream';
import { EarlyPlayer } from '#/platform/video/EarlyPlayer';
import { getDeviceSize } from '#/ui/appKit/deviceSize';
import { getSafeAreaViewInset } from '#/ui/appKit/getSafeAreaViewInset';
import { getStreamUrl } from '#/ui/mobile/streams';
import { getFeedInsets } from '../space/getFeedNavigationStyleValues';
import { BlockedSpaces } from '../state/BlockedSpaces';
import { FEED_VARIABLES } from './feedRun';

/** The URLs of the chunks with which the app starts. */
declare const APP_CHUNKS: string[];

const QUERY = `query FirstTrailer($filters: SpaceFeedFilters!) {
  me { username profileUrl }
  getSpaceFeed(filters: $filters) { edges { node { id trailerPlaybackID } } }
}`;

/** Resolves to the playback id that the feed will start with, if the stored session leads to the feed. */
async function fetchFirstTrailer(): Promise<string | null | undefined> {
  const { region, userPoolClientId, identityEndpoint, apiUrl } = settings;
  identity.configure({
    region,
    userPoolWebClientId: userPoolClientId,
    endpoint: identityEndpoint || undefined,
  });
  const token = await identity.token();
  if (!token) return undefined;
  // The endpoint of the app's session, so the token goes nowhere else.
  const response = await fetch(new URL('graphql', apiUrl).href, {
    method: 'POST',
    headers: { Authorization: token, 'Content-Type': 'application/json' },
    body: JSON.stringify({ query: QUERY, variables: FEED_VARIABLES.POPULAR }),
  });
  const { data }: { data?: SpaceFeedResponse & { me: MyUserProfileInfo | null } } = await response.json();
  // A user without these continues signing up.
  if (!data?.me?.username || !data.me.profileUrl) return undefined;
  const blocked = await BlockedSpaces.getAllSpacesBlockedById();
  return nodesOf(data.getSpaceFeed).find(({ id }) => !blocked.includes(id))?.trailerPlaybackID;
}

/** Resolves to the flag's last known value. */
async function readHideFeedMap(): Promise<boolean> {
  const name = 'enableHideFeedMap';
  const override = await new PersistentFlagOverrides('flags').getValue(name).catch(() => null);
  return typeof override === 'boolean' ? override : new FlagStore().read(name, true);
}

/** Plays the first trailer of the popular feed where the feed's player will be. */
async function startTrailer(): Promise<void> {
  if ((await store.get(TOKEN_PROVIDER_KEY)) !== IDENTITY_PROVIDERS.COGNITO) return;
  // The app repeats these requests, and reports their failure.
  const trailer = fetchFirstTrailer().catch(() => undefined);
  // Checked while the tokens load, since the browser takes a while to list its codecs.
  if (!hasNativeHls()) return;
  const Dimensions = {
    deviceSize: getDeviceSize(),
    safeAreaTopInset: getSafeAreaViewInset('top'),
    safeAreaBottomInset: getSafeAreaViewInset('bottom'),
  };
  const player = new EarlyPlayer(getFeedInsets({ Dimensions, enableHideFeedMap: await readHideFeedMap() }));
  const playbackID = await trailer;
  if (playbackID) player.play(getStreamUrl(playbackID));
  else player.close();
}

/** Downloads the app's chunks all at once. Else each would be requested only after the one before has run. */
async function preloadApp(): Promise<void> {
  // `modulepreload` also compiles them, which would hold up the trailer of a restored session.
  const rel = (await store.get(TOKEN_PROVIDER_KEY)) ? 'preload' : 'modulepreload';
  for (const href of APP_CHUNKS) {
    document.head.append(
      Object.assign(document.createElement('link'), { rel, as: 'script', crossOrigin: '', href }),
    );
  }
}

if (document.documentElement.className === 'app') {
  preloadApp();
  // A query string may hold a link to another screen.
  if (!location.search && !document.hidden) startTrailer();
}
