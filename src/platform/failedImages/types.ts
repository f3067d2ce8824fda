export interface FailedImages {
  /** Makes every `Image` load again until it succeeds, as long as it is mounted. */
  keepLoading(): void;
}
