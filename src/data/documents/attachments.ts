import type { AttachmentKey } from '../schema';
import { gql } from './gql';

/** Resolves to the download URL of one of a map's files. */
export const getAttachment = gql<{ getAttachment: string | null }, { key: AttachmentKey }>(
  'query getAttachment($key: AttachmentKey) { getAttachment(key: $key) }',
);
