import { settings } from '#/core/config/settings';
import { encodeUuidToShortId } from '#/data/spaces/shortIds';
import { getThumbnailUrlFromTrailerID } from '#/data/spaces/spaceHelpers';
import type { SpaceBase, User } from '#/data/types';

/** Describes a thing to share: a space or a referral code. */
export interface ShareArgs {
  id: string;
  /** The link's preview image. Defaults to the banner. */
  imageUrl?: string;
  /** The path on the space viewer, for devices without the app. */
  webPath: string;
  /** The path that the app opens. */
  deeplinkUrl: string;
  deeplinkTitle: string;
  deeplinkDescription: string;
  shareTitle: string;
  shareMessage?: string;
  dialogTitle?: string;
  /** Logged with the analytics event of a finished share. */
  eventPayload?: object;
}

export type SharedSpace = Pick<SpaceBase, 'id' | 'name' | 'trailerPlaybackID'> & {
  creator: Pick<User, 'id' | 'username'>;
};

/** Throws if the space's id is not a UUID. */
export const getSpaceWebPath = (space: SharedSpace): string => `/s/${encodeUuidToShortId(space.id)}`;

export const getSpaceShareMessage = ({ name, creator }: SharedSpace): string =>
  `"${name ?? ''}" by @${creator.username ?? ''}`;

/** Throws if the space's id is not a UUID. */
export function getShareArgs(space: SharedSpace): ShareArgs {
  const { id, trailerPlaybackID } = space;
  const message = getSpaceShareMessage(space);
  return {
    id,
    imageUrl: trailerPlaybackID ? getThumbnailUrlFromTrailerID(trailerPlaybackID) : settings.shareBannerUrl,
    webPath: getSpaceWebPath(space),
    deeplinkUrl: `/mapfeed?deeplinkSpaceID=${id}`,
    deeplinkTitle: 'Plenoro',
    deeplinkDescription: message,
    shareTitle: 'Plenoro',
    shareMessage: message,
    dialogTitle: 'Share Plenoro Space',
    eventPayload: space,
  };
}
