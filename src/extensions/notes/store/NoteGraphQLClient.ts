import type { GraphQLClient } from '#/data/client/createGraphQLClient';
import { uuid } from '#/platform/uuid';
import { ChannelLogger } from '#/runtime';
import type { ClientNote, ClientNoteMedia, NoteMediaType } from './ClientNote';
import {
  CreateSpatialNote,
  DeleteSpatialNote,
  GetSpatialNotes,
  GetSpatialNotesPublic,
  type NoteDiff,
  UpdateSpatialNote,
} from './documents';
import { FetchImage } from './FetchImage';
import {
  createClientDiffFromServerDiff,
  createClientDiffFromServerDiffAndServerResult,
  createClientNoteFromServerNote,
  createServerDiffFromClientNotes,
  createServerMediaDownloadDataFromClientMedia,
  createServerMediaFromClientMedia,
  createServerMediaUploadDataFromClientMedia,
  createServerNoteFromClientNote,
  type NoteChanges,
} from './NoteTypesConverter';

const log = new ChannelLogger('spatial-notes-api');

function required<T>(value: T | null | undefined, error: unknown): T {
  if (error || value === null || value === undefined) throw error ?? new Error('The response is incomplete');
  return value;
}

/** Reads and writes the notes of one space. Failures are logged and become null, false or a fallback. */
export class NoteGraphQLClient {
  /** The notes that the backend has, as far as this device knows. Offline, they take its place. */
  private readonly notes = new Map<string, ClientNote>();
  private readonly spaceID: string;

  constructor(
    private readonly client: GraphQLClient,
    spaceID?: string | null,
    private readonly isSignedIn = false,
  ) {
    this.spaceID = spaceID || 'testspace';
  }

  /** Resolves to the notes, newest first, or to null. */
  async getNotes(): Promise<ClientNote[] | null> {
    if (this.isOffline()) return [];
    try {
      const notes = await this.fetchNotes();
      for (const note of notes) this.notes.set(note.id, note);
      return notes;
    } catch (error) {
      log.error(error, 'getNotes');
      return null;
    }
  }

  /** Resolves to the note that was given if the create failed; `getNote` then finds nothing. */
  async createNote(note: ClientNote): Promise<ClientNote> {
    note.id ||= uuid.random();
    let created = note;
    try {
      if (!this.isOffline()) {
        const input = createServerNoteFromClientNote(note, this.spaceID);
        const { data, error } = await this.client.mutate({
          mutation: CreateSpatialNote,
          variables: { input },
        });
        created = createClientNoteFromServerNote(required(data?.createSpatialNote, error));
      }
      this.notes.set(note.id, note);
    } catch (error) {
      log.error(error, 'createNote');
    }
    return created;
  }

  /** Reads one note. Resolves to undefined if the backend does not have it, and to null if the read fails. */
  async fetchNote(noteID: string): Promise<ClientNote | null | undefined> {
    if (this.isOffline()) return this.notes.get(noteID);
    const notes = await this.getNotes();
    return notes === null ? null : notes.find(({ id }) => id === noteID);
  }

  /**
   * Changes a note. `edit` gets the backend's version, since others may have changed that too. Resolves to `note` with
   * what was changed and with the stored texts, or to null. Creates the note if its create has failed. One that another
   * editor has deleted returns only with newly typed text, and without its images.
   */
  async updateNote(note: ClientNote, edit: (stored: ClientNote) => NoteChanges): Promise<ClientNote | null> {
    const stored = await this.fetchNote(note.id);
    if (stored === null) return null;
    if (stored) return this.updateNoteWithDiff(note, createServerDiffFromClientNotes(edit(stored), stored));
    const lost = { ...note, media: [] };
    const diff = createServerDiffFromClientNotes(edit(lost), lost);
    if (this.notes.has(note.id) && !diff.name && !diff.body) return null;
    await this.createNote(lost);
    return this.updateNoteWithDiff(lost, diff);
  }

  async deleteNote({ id }: ClientNote): Promise<boolean> {
    try {
      if (!this.isOffline()) {
        const { data, error } = await this.client.mutate({ mutation: DeleteSpatialNote, variables: { id } });
        if (!required(data?.deleteSpatialNote, error)) return false;
      }
      this.notes.delete(id);
      return true;
    } catch (error) {
      log.error(error, 'deleteNote() failed');
      return false;
    }
  }

  async getNote(noteID: string): Promise<ClientNote | undefined> {
    return this.notes.get(noteID);
  }

  /** Appends an item to the note's media and uploads its data. Resolves to the note, or to null. */
  async createMedia(note: ClientNote, mediaData: string, type: NoteMediaType): Promise<ClientNote | null> {
    const id = uuid.random();
    const merged = await this.updateNote(note, ({ media }) => ({
      media: [...media.map(createServerMediaFromClientMedia), { id, name: '', type }],
    }));
    if (!merged) return null;
    const created = merged.media.at(-1);
    if (created?.id !== id) {
      log.error('createMedia failed: the new note did not have the new media in it.');
      return null;
    }
    try {
      if (!this.isOffline()) await this.uploadMedia(created, mediaData);
    } catch (error) {
      log.error(error, 'uploadMedia failed');
      // An item without data would show as loading to every later visitor.
      await this.removeMedia(note, id);
      return null;
    }
    created.url = 'uploaded';
    created.mediaData = mediaData;
    return merged;
  }

  /** Resolves to the note without the item, or to null. */
  removeMedia(note: ClientNote, mediaID: string): Promise<ClientNote | null> {
    return this.updateNote(note, ({ media }) => ({
      media: media.filter(({ id }) => id !== mediaID).map(createServerMediaFromClientMedia),
    }));
  }

  /** Rejects on failure. */
  async uploadMedia(media: ClientNoteMedia, mediaData: string): Promise<Response> {
    const { uri, ...request } = createServerMediaUploadDataFromClientMedia(media, mediaData);
    if (!uri) throw new Error('The image has no upload URL');
    return FetchImage.sendImageData(uri, request);
  }

  /** Resolves to the image's data URI. Rejects on failure. */
  async downloadMedia(media: ClientNoteMedia): Promise<string> {
    const { uri } = createServerMediaDownloadDataFromClientMedia(media);
    if (!uri) throw new Error('The image has no download URL');
    return FetchImage.getImageData(uri);
  }

  reset(): void {
    this.notes.clear();
  }

  /** Rejects on failure. */
  private async fetchNotes(): Promise<ClientNote[]> {
    const { data, error } = await this.client.query({
      query: this.isSignedIn ? GetSpatialNotes : GetSpatialNotesPublic,
      variables: { spaceID: this.spaceID },
      // No mutation updates the cached list.
      fetchPolicy: 'network-only',
      // The response to an earlier request may lack what has been saved since.
      context: { queryDeduplication: false },
    });
    return required(data?.getSpaceByID?.node?.spatialNotes.edges, error)
      .filter(({ node }) => node.location)
      .map(({ node }) => createClientNoteFromServerNote(node));
  }

  private async updateNoteWithDiff(note: ClientNote, diff: NoteDiff): Promise<ClientNote | null> {
    try {
      const fields = this.isOffline() ? createClientDiffFromServerDiff(diff) : await this.sendDiff(diff);
      const merged = { ...note, ...fields };
      this.notes.set(note.id, merged);
      return merged;
    } catch (error) {
      log.error(error, 'updateNoteWithDiff', diff);
      return null;
    }
  }

  private async sendDiff(input: NoteDiff): Promise<Partial<ClientNote>> {
    const { data, error } = await this.client.mutate({ mutation: UpdateSpatialNote, variables: { input } });
    const result = createClientNoteFromServerNote(required(data?.updateSpatialNote, error));
    return createClientDiffFromServerDiffAndServerResult(input, result);
  }

  private isOffline(): boolean {
    return this.client.prioritizeCacheValues;
  }
}
