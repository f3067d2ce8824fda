import type { ObjectStore } from './ObjectStore';
import type { UrlSigner } from './UrlSigner';

/** Storage for note images. The app uploads data URIs, which are stored verbatim. */
export class NoteMedia {
  constructor(
    private readonly objects: ObjectStore,
    private readonly signer: UrlSigner,
  ) {}

  key = (id: string): string => `notes/${id}`;

  downloadPath = (id: string): string => `/note-media/${id}`;

  /** A signed URL, because the app sends no Authorization header with this upload. */
  uploadPath = (id: string): string => `/note-media/${id}?permission=${this.signer.sign('note', id)}`;

  mayUpload = (id: string, permission: string | null): boolean => this.signer.verify(permission, 'note', id);

  remove(id: string): void {
    this.objects.remove(this.key(id));
  }
}
