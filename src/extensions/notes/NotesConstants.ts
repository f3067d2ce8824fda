import { assetUrl } from '#/core/config/assetUrl';
import { screen } from '#/platform/screen';

export const NOTES_EXTENSION_NAME = 'spatial-notes';

export const S3_BUCKET = assetUrl('spatial-notes');
export const ICONS_PATH = `${S3_BUCKET}/icons`;

/** What differs from the saved note. Their sum indexes the leave and revert prompts. */
export const RevertFlags = { Title: 1, Body: 2, Camera: 4 } as const;

export const UITestIDs = {
  EditableTextTitle: 'spatial-notes-editable-title',
  EditableTextBody: 'spatial-notes-editable-body',
  CharacterLimitText: 'spatial-notes-character-limit-text',
  ConfirmLeaveNoteButton: 'spatial-notes-confirm-leave-note-button',
  NoteCloseButton: 'spatial-notes-note-close-button',
  NoteCreateButton: 'spatial-notes-create-button',
} as const;

/** The height that the card's padding and the controls above and below it take. */
const AROUND_ENLARGED_MEDIA = 172;
const TEXT_FIELDS_HEIGHT = 170;
const AROUND_BODY = 230;

export const NotesConstants = {
  MAX_NOTES: 50,
  MAX_MEDIA_PER_NOTE: 6,
  MAX_CHARS_TITLE: 255,
  MAX_CHARS_BODY: 65535,
  /** Picked images are scaled down to this many pixels a side. */
  MAX_IMAGE_SIDE: 1000,
  TITLE_FONT_SIZE: 16,
  BODY_FONT_SIZE: 14,

  POPULATE_FAILED_PROMPT_TEXT: 'We failed to retrieve any notes',
  DELETE_NOTE_PROMPT_TEXT: 'Are you sure you want to delete this note?',
  DELETE_NOTE_FAILED_PROMPT_TEXT: 'We failed to delete your note',
  UPDATE_NOTE_FAILED_PROMPT_TEXT: 'We failed to save your changes',
  REMOVE_MEDIA_PROMPT_TEXT: 'Are you sure you want to remove this image?',
  LEAVE_NOTE_PROMPT_TEXT: [
    'Leave without saving changes?',
    'Leave without saving note title?',
    'Leave without saving note body?',
    'Leave without saving note title and body?',
    'Leave without saving camera location?',
    'Leave without saving note title and camera location?',
    'Leave without saving note body and camera location?',
    'Leave without saving note title, note body, and camera location?',
  ],
  REVERT_NOTE_PROMPT_TEXT: [
    'Revert changes?',
    'Revert note title change?',
    'Revert note body change?',
    'Revert note title and body changes?',
    'Revert camera location change?',
    'Revert note title and camera location changes?',
    'Revert note body and camera location changes?',
    'Revert note title, note body, and camera location changes?',
  ],
  NOTE_CREATE_COACHMARK_TEXT: 'DRAG TO PLACE',
  NOTE_CONFIRM_TEXT: 'SAVE',
  NOTE_TITLE_DEFAULT_TEXT: 'Add Title',
  NOTE_BODY_DEFAULT_TEXT: 'Type your notes here...',

  /** The radius of a marker's pick sphere before scaling. */
  NOTE_PROXY_GEOMETRY_RADIUS: 0.65,
  WHITE_NOTE_COLOR: 0xffffff,
  WHITE_NOTE_SCALE_MULTIPLIER: 1,
  GRAY_NOTE_COLOR: 0xbbbbbb,
  GRAY_NOTE_SCALE_MULTIPLIER: 0.75,

  NOTE_CARD_BOTTOM_PADDING: 6,
  NOTE_CARD_BACKGROUND_PADDING: 12,
  // The viewer's window can be resized: read the widths while rendering, not in a style sheet.
  get NOTE_CARD_WIDTH(): number {
    return Math.min(screen.window().width - 52, 400);
  },
  get NOTE_CARD_SUMMARY_WIDTH(): number {
    return Math.min(screen.window().width - 78, 374);
  },
  /** A longer body scrolls. */
  get MAX_BODY_HEIGHT(): number {
    return Math.min(200, screen.window().height - AROUND_BODY);
  },
  /** On a phone held sideways it leaves room for the controls around it. */
  get ENLARGED_NOTE_MEDIA_WIDTH(): number {
    return Math.min(this.NOTE_CARD_WIDTH - 24, screen.window().height - AROUND_ENLARGED_MEDIA);
  },
  /** Whether the text fields fit into the window below an enlarged image. */
  get HAS_ROOM_BELOW_MEDIA(): boolean {
    const { height } = screen.window();
    return height >= AROUND_ENLARGED_MEDIA + this.ENLARGED_NOTE_MEDIA_WIDTH + TEXT_FIELDS_HEIGHT;
  },
  ENLARGED_NOTE_MEDIA_ACTIVE_OPACITY: 0.75,
  X_ICON_URI: `${ICONS_PATH}/x.png`,
  PLUS_ICON_URI: `${ICONS_PATH}/plus.png`,
  NOTE_CARD_OFFSET_WHEN_KEYBOARD_IS_OPEN: -70,
  SCROLLABLE_BODY_MIN_TEXT_LENGTH: 40,
} as const;
