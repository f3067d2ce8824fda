import { gql } from '#/data/documents/gql';
import type { MediaType, SpatialNoteInput, SpatialNoteMediaInput, SpatialNoteUpdate } from '#/data/schema';

interface ServerVector {
  x: number;
  y: number;
  z: number;
}

export interface ServerNoteMedia {
  id: string;
  name: string | null;
  type: MediaType;
  downloadUrl?: string | null;
  uploadUrl?: string | null;
}

export interface ServerNote {
  id: string;
  name: string | null;
  body: string | null;
  /** `cameraOrientation` holds Euler angles in radians, in XYZ order. */
  location: Record<'position' | 'cameraPosition' | 'cameraOrientation', ServerVector | null> | null;
  media: ServerNoteMedia[] | null;
}

export type ServerMediaInput = SpatialNoteMediaInput & Pick<ServerNoteMedia, 'name' | 'type'>;

/** Only what changed. Null clears a text, and `media` replaces the whole list. */
export type NoteDiff = SpatialNoteUpdate & { media?: ServerMediaInput[] };

const noteFragment = (name: string, mediaFields: string) =>
  gql(`
    fragment ${name} on SpatialNote {
      __typename id name body
      creator { ...User }
      createdAt
      location {
        position { ...SpatialLocation }
        cameraPosition { ...SpatialLocation }
        cameraOrientation { ...SpatialLocation }
      }
      media { __typename id name type ${mediaFields} }
    }
    fragment User on User { __typename id username profileUrl mySubscriptionID }
    fragment SpatialLocation on SpatialLocation { __typename x y z }
  `);

const SpatialNote = noteFragment('SpatialNote', 'downloadUrl uploadUrl');
const SpatialNotePublic = noteFragment('SpatialNotePublic', 'downloadUrl');

interface NotesData {
  getSpaceByID: { node: { spatialNotes: { edges: { node: ServerNote }[] } } | null } | null;
}

const notesQuery = (name: string, fragmentName: string) => `
  query ${name}($spaceID: ID!) {
    getSpaceByID(id: $spaceID) {
      __typename id
      node { __typename id spatialNotes(first: 50) { edges { node { ...${fragmentName} } } } }
    }
  }
`;

export const GetSpatialNotes = gql<NotesData, { spaceID: string }>(
  notesQuery('GetSpatialNotes', 'SpatialNote'),
  SpatialNote,
);

export const GetSpatialNotesPublic = gql<NotesData, { spaceID: string }>(
  notesQuery('GetSpatialNotesPublic', 'SpatialNotePublic'),
  SpatialNotePublic,
);

export const CreateSpatialNote = gql<{ createSpatialNote: ServerNote | null }, { input: SpatialNoteInput }>(
  'mutation CreateSpatialNote($input: SpatialNoteInput!) { createSpatialNote(input: $input) { ...SpatialNote } }',
  SpatialNote,
);

export const UpdateSpatialNote = gql<{ updateSpatialNote: ServerNote | null }, { input: SpatialNoteUpdate }>(
  'mutation UpdateSpatialNote($input: SpatialNoteUpdate!) { updateSpatialNote(input: $input) { ...SpatialNote } }',
  SpatialNote,
);

export const DeleteSpatialNote = gql<{ deleteSpatialNote: boolean | null }, { id: string }>(
  'mutation DeleteSpatialNote($id: ID!) { deleteSpatialNote(id: $id) }',
);
