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

  /** Names the user and is signed, because the app sends no Authorization header with this upload. */
  uploadPath = (id: string, userID: string): string =>
    `/note-media/${id}?user=${userID}&permission=${this.signer.sign('note', id, userID)}`;

  /** Returns the user for whom the URL was signed, or undefined if the signature is invalid. */
  uploaderOf(id: string, query: URLSearchParams): string | undefined {
    const userID = query.get('user') ?? '';
    return this.signer.verify(query.get('permission'), 'note', id, userID) ? userID : undefined;
  }

  remove(id: string): void {
    this.objects.remove(this.key(id));
  }
}
