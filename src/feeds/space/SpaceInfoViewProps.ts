import type { SpaceMin } from '#/data/types';
import type { SpaceInfoState } from './SpaceInfoController';

export interface SpaceInfoLayout {
  /** The start of every test id. */
  testID: string;
  /** The item's position in its list, and the end of every test id. */
  index: number;
  height: number;
  /** The compact layout, without the explore buttons. */
  condensed?: boolean;
  horizontalExpand?: boolean;
  socialButtonsVertical?: boolean;
}

/** What every view of the overlay receives. */
export type SpaceInfoViewProps = SpaceInfoLayout & SpaceInfoState & { space: SpaceMin };
