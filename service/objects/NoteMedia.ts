import type { ObjectStore } from './ObjectStore';
import type { Permissions } from './Permissions';

/** Storage for note images. The app uploads data URIs, which are stored verbatim. */
export class NoteMedia {
  constructor(
    private readonly objects: ObjectStore,
    private readonly permissions: Permissions,
  ) {}

  key = (id: string): string => `notes/${id}`;

  downloadPath = (id: string): string => `/note-media/${id}`;

  /** A signed URL, because the app sends no Authorization header with this upload. */
  uploadPath = (id: string): string => `/note-media/${id}?permission=${this.permissions.sign('note', id)}`;

  mayUpload = (id: string, permission: string | null): boolean =>
    this.permissions.allows(permission, 'note', id);

  remove(id: string): void {
    this.objects.remove(this.key(id));
  }
}
