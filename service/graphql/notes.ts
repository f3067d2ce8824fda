import type { SpatialNoteInput, SpatialNoteMediaInput, SpatialNoteUpdate } from '#/data/schema';
import { forbidden, invalid } from '../errors';
import { canEditSpace } from '../identity/canEditSpace';
import type { NoteMedia } from '../objects/NoteMedia';
import type { NoteMediaRow, NoteRow, SpaceRow } from '../store/rows';
import { findSpace } from '../store/spaces';
import type { Context, Resolvers } from './Context';
import { requireUuid } from './payload';
import { requireLiveSpace } from './spaces';

// The same limits as in the note editor.
const MAX_TITLE_LENGTH = 255;
const MAX_BODY_LENGTH = 65_535;
const MAX_MEDIA = 6;
/** The app loads only this many, so one more would hide the oldest. */
const MAX_NOTES = 50;

const find = (context: Context, id: string) =>
  context.store.get<NoteRow>('SELECT * FROM notes WHERE id = :id', { id });

const mediaOf = (context: Context, noteID: string) =>
  context.store.all<NoteMediaRow>('SELECT * FROM noteMedia WHERE noteID = :noteID ORDER BY position', {
    noteID,
  });

/** A note opens by itself for every visitor, so only the space's editors may write one. */
function requireEditor({ store, viewer }: Context, space: SpaceRow): void {
  if (!canEditSpace(store, space, viewer))
    throw forbidden('Only its creator may change the notes of a space.');
}

function requireEditable(context: Context, id: string): NoteRow {
  context.requireViewer();
  const note = find(context, id);
  const space = note && findSpace(context.store, note.spaceID, context.viewer);
  if (!space || space.deletedAt) throw invalid('There is no such note.');
  requireEditor(context, space);
  return note;
}

export function noteResolvers(files: NoteMedia): Resolvers {
  const removeFiles = ({ store }: Context, media: NoteMediaRow[]) =>
    store.afterCommit(() => {
      for (const { id } of media) files.remove(id);
    });

  /** Replaces the note's media list. Retained items keep their content. */
  function setMedia(context: Context, noteID: string, media: SpatialNoteMediaInput[]): void {
    const { store } = context;
    const before = mediaOf(context, noteID);
    store.run('DELETE FROM noteMedia WHERE noteID = :noteID', { noteID });
    for (const [position, { id, name = null, type }] of media.entries()) {
      requireUuid(id);
      // The ID names the image's file, and most desktop file systems ignore case. The app's IDs are in lower case.
      if (store.get('SELECT 1 FROM noteMedia WHERE id IN (:id, lower(:id))', { id })) {
        throw invalid('This media id is taken.');
      }
      store.insert('noteMedia', { id, noteID, position, name, type: type ?? 'IMAGE' });
    }
    const retained = new Set(media.map(({ id }) => id));
    removeFiles(
      context,
      before.filter(({ id }) => !retained.has(id)),
    );
  }

  return {
    Mutation: {
      createSpatialNote(_: unknown, { input }: { input: SpatialNoteInput }, context) {
        const { store } = context;
        const viewer = context.requireViewer();
        requireUuid(input.id);
        const existing = find(context, input.id);
        if (existing?.creatorID === viewer) return requireEditable(context, existing.id);
        if (existing) throw invalid('This id is taken.');
        const space = requireLiveSpace(context, input.spaceID);
        requireEditor(context, space);
        if (space.noteCount >= MAX_NOTES) throw invalid(`A space can have at most ${MAX_NOTES} notes.`);
        requireWithinLimits(input);
        store.insert('notes', {
          id: input.id,
          spaceID: space.id,
          creatorID: viewer,
          name: input.name,
          body: input.body,
          location: input.location,
          createdAt: store.time(),
        });
        setMedia(context, input.id, input.media ?? []);
        return find(context, input.id);
      },

      updateSpatialNote(_: unknown, { input }: { input: SpatialNoteUpdate }, context) {
        const { id } = requireEditable(context, input.id);
        requireWithinLimits(input);
        const { name, body, location, media } = input;
        context.store.update('notes', id, { name, body, location: location ?? undefined });
        if (media) setMedia(context, id, media);
        return find(context, id);
      },

      /** Succeeds if the note is gone: the first response may have been lost, or another editor was first. */
      deleteSpatialNote(_: unknown, { id }: { id: string }, context) {
        const viewer = context.requireViewer();
        const note = find(context, id);
        // Its author may remove a note from a space that only others may edit or open by now.
        if (note && note.creatorID !== viewer) {
          const space = findSpace(context.store, note.spaceID, viewer);
          if (!space) return true;
          requireEditor(context, space);
        }
        removeFiles(context, mediaOf(context, id));
        context.store.run('DELETE FROM notes WHERE id = :id', { id });
        return true;
      },
    },

    SpatialNote: {
      creator: ({ creatorID }: NoteRow, _, context) => context.user(creatorID),
      location: ({ location }: NoteRow) => location && JSON.parse(location),
      space: ({ spaceID }: NoteRow, _, context) => findSpace(context.store, spaceID, context.viewer),
      media(note: NoteRow, _, context) {
        const { store, viewer } = context;
        const media = mediaOf(context, note.id);
        const space = media.length > 0 ? findSpace(store, note.spaceID, viewer) : undefined;
        const mayUpload = space !== undefined && canEditSpace(store, space, viewer);
        return media.map((item) => ({
          ...item,
          downloadUrl: context.url(files.downloadPath(item.id)),
          uploadUrl: mayUpload ? context.url(files.uploadPath(item.id, viewer)) : null,
        }));
      },
    },
  };
}

function requireWithinLimits({ name, body, media }: SpatialNoteUpdate): void {
  if (media && media.length > MAX_MEDIA) throw invalid(`A note can have at most ${MAX_MEDIA} images.`);
  const names = [name, ...(media ?? []).map((item) => item.name)];
  if ((body?.length ?? 0) > MAX_BODY_LENGTH || names.some((text) => (text?.length ?? 0) > MAX_TITLE_LENGTH)) {
    throw invalid('This note is too long.');
  }
}
