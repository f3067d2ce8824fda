import { useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { UploadManagerContextBase, type UploadManagerProps } from './UploadManagerContextBase';

type FlagNames = 'enableSpaceCreateWithoutPOI' | 'retryZip' | 'iOSMultiPartUpload';

/** Mounts the capture store with its flags. */
export function UploadManagerContextContainer(props: Omit<UploadManagerProps, FlagNames>) {
  const { enableSpaceCreateWithoutPOI, retryZip, iOSMultiPartUpload } = useContext(FlagsContext).settings;
  const flags = { enableSpaceCreateWithoutPOI, retryZip, iOSMultiPartUpload };
  return <UploadManagerContextBase {...props} {...flags} />;
}
