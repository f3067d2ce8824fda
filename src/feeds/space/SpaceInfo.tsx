import { memo } from 'react';
import type { SpaceMin } from '#/data/types';
import { SpaceInfoController } from './SpaceInfoController';
import { SpaceInfoPresentational } from './SpaceInfoPresentational';
import type { SpaceInfoLayout } from './SpaceInfoViewProps';

interface Props extends Omit<SpaceInfoLayout, 'testID'> {
  space: SpaceMin | null | undefined;
  testID?: string;
  openComments?(): void;
  openShare?(): void;
}

/** The overlay on a space: creator, name, caption, place and buttons. */
export const SpaceInfo = memo(function SpaceInfo({
  space,
  testID,
  openComments,
  openShare,
  ...layout
}: Props) {
  if (!space) return null;
  return (
    // Keyed, so that a debounced tap still applies to the space that it was made on.
    <SpaceInfoController key={space.id} space={space} openComments={openComments} openShare={openShare}>
      {(state) => (
        <SpaceInfoPresentational
          {...layout}
          {...state}
          space={space}
          testID={testID || 'default_space_feed'}
        />
      )}
    </SpaceInfoController>
  );
});
