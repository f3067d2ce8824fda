import type { SpaceCreationState } from '#/core/types/UploadSession';

/** The typical size of the zipped sensor stream, relative to the raw one. */
const ZIP_RATIO = 0.13;

/** Returns the upload size in whole megabytes, or 0 when a file size is unknown. */
export const estimateUploadSize = ({ videoSize, protoSize }: SpaceCreationState): number =>
  videoSize && protoSize ? Math.round((videoSize + ZIP_RATIO * protoSize) / 1_000_000) : 0;
