import { truncate } from '#/core/truncate';
import { NotesConstants } from '../NotesConstants';
import type { NoteTexts } from './ClientNote';

/** Keeps an edited text as it was typed. One that was not edited follows the stored note, which others may have changed. */
export function mergeNoteTexts(base: NoteTexts, stored: NoteTexts, edited: NoteTexts): NoteTexts {
  const merge = (field: keyof NoteTexts, limit: number) =>
    truncate(edited[field] === base[field] ? stored[field] : edited[field], limit);
  return {
    title: merge('title', NotesConstants.MAX_CHARS_TITLE),
    body: merge('body', NotesConstants.MAX_CHARS_BODY),
  };
}
