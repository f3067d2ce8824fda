import { settings } from '#/core/config/settings';
import type { SpaceBase, User } from '../types';

const BACKFILL_END = Date.parse('2019-06-01T00:00:00.000Z');

type Fields<Names extends keyof SpaceBase> = Pick<SpaceBase, Names>;
type Trailers = Fields<
  | 'trailerAssetID'
  | 'trailerPlaybackID'
  | 'trailerReady'
  | 'watermarkTrailerAssetID'
  | 'watermarkTrailerPlaybackID'
  | 'watermarkTrailerReady'
>;

export function getCityStateText({ pointOfInterest }: Fields<'pointOfInterest'>): string | null {
  const { city, state } = pointOfInterest ?? {};
  return city && state ? `${city}, ${state}` : null;
}

/** The id under which a space and its remixes are listed. */
export const getRemixCollectionParentID = (space: Fields<'id' | 'remixParentID'>): string =>
  space.remixParentID || space.id;

export const getThumbnailUrlFromTrailerID = (trailerPlaybackID: string): string =>
  `${settings.imageUrl}/${trailerPlaybackID}/thumbnail.png?time=0`;

export const isTrailerReady = (space?: Fields<'trailerReady' | 'watermarkTrailerReady'> | null): boolean =>
  space?.trailerReady === true && space.watermarkTrailerReady === true;

/** A remix shows the trailer of its parent until its own is ready. */
export function getRemixOverrideTrailerPlaybackID(
  space: Fields<'remixParentID' | 'trailerReady' | 'watermarkTrailerReady'>,
  parent?: Fields<'trailerPlaybackID'> | null,
): string | null {
  if (!parent || (space.remixParentID && isTrailerReady(space))) return null;
  return parent.trailerPlaybackID;
}

export function isTrailerReadyOrNonExistent(space: Trailers): boolean {
  const isPending = (assetID: string | null, playbackID: string | null, ready: boolean | null) =>
    Boolean(assetID && playbackID) && ready !== true;
  return (
    !isPending(space.trailerAssetID, space.trailerPlaybackID, space.trailerReady) &&
    !isPending(space.watermarkTrailerAssetID, space.watermarkTrailerPlaybackID, space.watermarkTrailerReady)
  );
}

export function isSpaceEditable(space?: (Trailers & Fields<'remixParentID' | 'state'>) | null): boolean {
  if (!space || (space.remixParentID && space.state === 'PROCESSING')) return false;
  return isTrailerReadyOrNonExistent(space);
}

/** Whether the space is another user's personal space, which must be hidden. */
export const isUsersSpacePersonal = (
  space?: { privacy: string; creator: Pick<User, 'id'> } | null,
  viewer?: Pick<User, 'id'> | null,
): boolean => Boolean(space && viewer && space.privacy === 'PERSONAL' && space.creator.id !== viewer.id);

export const isSpaceBackfilled = (space?: Fields<'createdAt'> | null): boolean =>
  Boolean(space) && Date.parse(space?.createdAt ?? '') > BACKFILL_END;
