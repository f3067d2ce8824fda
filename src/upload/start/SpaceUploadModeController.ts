import { type ReactNode, useState } from 'react';
import type { SpaceMin } from '#/data/types';

export interface UploadMode {
  uploadAsExtension: boolean;
  setUploadAsExtension(isExtension: boolean): void;
  existingSpace: SpaceMin | null;
  setExistingSpace(space: SpaceMin): void;
  upload(): void;
}

interface Props {
  enableSpaceExtensions: boolean;
  upload(targetAnchor?: string): void;
  children(mode: UploadMode): ReactNode;
}

/** Holds whether a capture becomes a new space or extends an existing one. */
export function SpaceUploadModeController({ enableSpaceExtensions, upload, children }: Props) {
  const [isExtension, setUploadAsExtension] = useState(false);
  const [existingSpace, setExistingSpace] = useState<SpaceMin | null>(null);
  const uploadAsExtension = enableSpaceExtensions && isExtension;
  return children({
    uploadAsExtension,
    setUploadAsExtension,
    existingSpace,
    setExistingSpace,
    upload() {
      if (!uploadAsExtension) upload();
      else if (existingSpace) upload(existingSpace.anchorID || existingSpace.sessionID || undefined);
    },
  });
}
