import { Quaternion, Vector3 } from '#/runtime';

export const NoteMediaTypes = { Image: 'IMAGE', Video: 'VIDEO' } as const;
export type NoteMediaType = (typeof NoteMediaTypes)[keyof typeof NoteMediaTypes];

/** Where a note is pinned and the viewpoint it is shown from, in scene coordinates. */
export interface NoteLocation {
  position: Vector3;
  cameraPosition: Vector3;
  cameraOrientation: Quaternion;
}

export interface ClientNoteMedia {
  id: string;
  /** The download URL, or "uploaded" for an image that this device added. */
  url: string;
  caption: string;
  /** Its index when it was loaded or added. Not renumbered after a removal, so values can repeat. */
  order: number;
  type: NoteMediaType;
  uploadUrl?: string;
  /** The image as a data URI; empty until it has been downloaded. */
  mediaData: string;
}

export interface ClientNote {
  id: string;
  title: string;
  body: string;
  location: NoteLocation;
  media: ClientNoteMedia[];
  tags: string[];
  wasFlagged: boolean;
  isNewlyCreated: boolean;
}

export type NoteTexts = Pick<ClientNote, 'title' | 'body'>;

export function createNoteLocation(): NoteLocation {
  return { position: new Vector3(), cameraPosition: new Vector3(), cameraOrientation: new Quaternion() };
}

export function copyNoteLocation(from: NoteLocation, to: NoteLocation): NoteLocation {
  to.position.copy(from.position);
  to.cameraPosition.copy(from.cameraPosition);
  to.cameraOrientation.copy(from.cameraOrientation);
  return to;
}

export const noteHasContent = (note?: ClientNote | null): boolean =>
  Boolean(note && (note.title || note.body || note.media.length));
