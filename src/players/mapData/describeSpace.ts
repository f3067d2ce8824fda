import { getRoomName } from '#/data/spaces/getRoomName';
import { isSpaceEditable } from '#/data/spaces/spaceHelpers';
import type { SpaceBase } from '#/data/types';
import type { SpaceCtxInit } from '#/runtime';

/** The description from which a layer's space context is built. */
export function describeSpace(space: SpaceBase | null | undefined, layerName: string): SpaceCtxInit {
  return {
    mapID: space?.mapID ?? null,
    spaceID: space?.id ?? null,
    creatorID: space?.creator.id ?? null,
    crop: space?.crop ?? null,
    remixParentID: space?.remixParentID ?? null,
    remixParentCrop: space?.remixCrop ?? null,
    roomName: space ? getRoomName(space.id, layerName) : null,
    isEditable: isSpaceEditable(space),
  };
}
