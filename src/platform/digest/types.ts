export interface Digest {
  /** In hexadecimal. Fails in a page that did not come over a secure connection. */
  sha256(text: string): Promise<string>;
}
