import { useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { UploadManagerContextBase, type UploadManagerProps } from './UploadManagerContextBase';

type Switches = 'enableSpaceCreateWithoutPOI' | 'retryZip' | 'iOSMultiPartUpload';

/** The captures of this device, sent as the switches say. */
export function UploadManagerContextContainer(props: Omit<UploadManagerProps, Switches>) {
  const { enableSpaceCreateWithoutPOI, retryZip, iOSMultiPartUpload } = useContext(FlagsContext).settings;
  const switches = { enableSpaceCreateWithoutPOI, retryZip, iOSMultiPartUpload };
  return <UploadManagerContextBase {...props} {...switches} />;
}
