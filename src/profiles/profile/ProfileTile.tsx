import { memo, useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { SpaceListQuery } from '#/data/lists/SpaceFeedQuery';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { IncompleteSpaceItemPresentational } from '#/upload/tiles/IncompleteSpaceItemPresentational';
import { SpaceItemPresentational } from '#/upload/tiles/SpaceItemPresentational';
import type { ProfileListItem } from './profileTabs';
import { isReadyToUpload, isUploading, summarizeSession } from './sessionMatchers';
import { useTrailerUpdates } from './spaceSources';
import type { ProfileActions } from './useProfileActions';

/** The margin of the grid and the gap between its two columns. */
export const GRID_GAP = 24;

export const useTileWidth = () => (useContext(DimensionsContext).width - 3 * GRID_GAP) / 2;

type Props = ProfileListItem & {
  actions: ProfileActions;
  index?: number;
  isMe?: boolean;
  getQuery?(): SpaceListQuery | null;
};

/** A space or a capture in a profile's grid. */
export const ProfileTile = memo(function ProfileTile({ type, item, actions, index, isMe, getQuery }: Props) {
  const width = useTileWidth();
  const { enableVisibilitySetting, enableSpaceCreateWithoutPOI } = useContext(FlagsContext).settings;
  useTrailerUpdates(
    isMe && (type === 'PUBLIC' || type === 'PERSONAL' || type === 'DRAFT') ? item : undefined,
  );
  switch (type) {
    case 'PUBLIC':
    case 'PERSONAL':
      return (
        <SpaceItemPresentational
          width={width}
          space={item}
          index={index}
          privacyBadge={isMe && enableVisibilitySetting}
          onPress={() => actions.selectSpace(item, getQuery?.() ?? null)}
        />
      );
    case 'DRAFT':
      return (
        <SpaceItemPresentational width={width} space={item} onPress={() => actions.goToPublish(item.id)} />
      );
    case 'PROCESSING':
      return (
        <IncompleteSpaceItemPresentational
          testID="processing_space"
          width={width}
          incompleteSpace={item}
          ctaText="PROCESSING"
          isInactive
          onPress={() => actions.goToProcessing(item)}
        />
      );
    case 'UPLOADING':
      return (
        <IncompleteSpaceItemPresentational
          testID="uploading_space"
          width={width}
          incompleteSpace={summarizeSession(item)}
          ctaText="UPLOADING"
          onPress={() => actions.goToUploadProgress(item.identifier)}
        />
      );
    case 'PENDING': {
      const isReady = isReadyToUpload(item, enableSpaceCreateWithoutPOI);
      return (
        <IncompleteSpaceItemPresentational
          width={width}
          incompleteSpace={summarizeSession(item)}
          ctaText={isReady ? 'UPLOAD' : 'DESCRIBE'}
          onPress={() =>
            isUploading(item)
              ? actions.goToUploadProgress(item.identifier)
              : actions.goToPending(item.identifier, isReady)
          }
          del={() => actions.deleteSession(item.identifier)}
        />
      );
    }
  }
});
