import type { ObjectStore } from './ObjectStore';
import type { Permissions } from './Permissions';

/** The content of pictures in notes: a text, kept as it was sent. */
export class NoteMedia {
  constructor(
    private readonly objects: ObjectStore,
    private readonly permissions: Permissions,
  ) {}

  key = (id: string): string => `notes/${id}`;

  downloadPath = (id: string): string => `/note-media/${id}`;

  /** The app sends no header with the upload, so the address itself is the permission. */
  uploadPath = (id: string): string => `/note-media/${id}?permission=${this.permissions.sign('note', id)}`;

  mayUpload = (id: string, permission: string | null): boolean =>
    this.permissions.allows(permission, 'note', id);

  remove(id: string): void {
    this.objects.remove(this.key(id));
  }
}
