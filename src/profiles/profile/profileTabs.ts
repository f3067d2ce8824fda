import type { UploadSession } from '#/core/types/UploadSession';
import type { SpaceMin } from '#/data/types';

export const PROFILE_TAB_TYPE = {
  PUBLIC: 'PUBLIC',
  PERSONAL: 'PERSONAL',
  DRAFT: 'DRAFT',
  PENDING: 'PENDING',
} as const;

export type ProfileTab = keyof typeof PROFILE_TAB_TYPE;

export const PROFILE_TABS: readonly ProfileTab[] = Object.values(PROFILE_TAB_TYPE);

export const PROFILE_TAB_ITEM = {
  ...PROFILE_TAB_TYPE,
  UPLOADING: 'UPLOADING',
  PROCESSING: 'PROCESSING',
} as const;

/** An uploaded capture or a remix that the server has not finished. */
export interface ProcessingSpaceItem {
  id: string;
  name: string | null;
  coordinates: { latitude?: number; longitude?: number };
  remixParentID?: string | null;
}

export type ProfileListItem =
  | { type: 'PUBLIC' | 'PERSONAL' | 'DRAFT'; item: SpaceMin }
  | { type: 'PENDING' | 'UPLOADING'; item: UploadSession }
  | { type: 'PROCESSING'; item: ProcessingSpaceItem };

export const listItems = <Type extends ProfileListItem['type'], Item>(type: Type, items: readonly Item[]) =>
  items.map((item) => ({ type, item }));

export const keyOfItem = ({ item }: ProfileListItem): string => ('id' in item ? item.id : item.identifier);
