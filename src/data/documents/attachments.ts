import { gql } from './gql';

export interface AttachmentKey {
  name: string;
  /** The space's `mapID`. */
  id: string | null;
  entity: 'map';
}

/** Resolves to the download URL of one of a map's files. */
export const getAttachment = gql<{ getAttachment: string | null }, { key: AttachmentKey }>(
  'query getAttachment($key: AttachmentKey) { getAttachment(key: $key) }',
);
