export interface Digest {
  /** Resolves to a hex string. Rejects in an insecure context. */
  sha256(text: string): Promise<string>;
}
