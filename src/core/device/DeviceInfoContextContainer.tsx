import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { GlobalLogger } from '#/runtime/logging/GlobalLogger';
import { DeviceInfoContext, deviceInfoContextInitialValue } from './DeviceInfoContext';
import { readDeviceFacts } from './readDeviceFacts';

interface Props {
  /** Rendered instead of the children if the device facts cannot be read. */
  renderFailure?: (retry: () => void) => ReactNode;
  children?: ReactNode;
}

/** Reads the device facts once and provides them. */
export function DeviceInfoContextContainer({ renderFailure, children }: Props) {
  const [facts, setFacts] = useState(deviceInfoContextInitialValue);
  const [hasFailed, setFailed] = useState(false);

  const read = useCallback(async () => {
    setFailed(false);
    try {
      const read = await readDeviceFacts();
      GlobalLogger.addLog(['DeviceInfo', read]);
      setFacts(read);
    } catch (error) {
      GlobalLogger.addLog(['Error getting device info', error]);
      setFailed(true);
    }
  }, []);
  useEffect(() => {
    read();
  }, [read]);

  return (
    <DeviceInfoContext value={facts}>
      {hasFailed && renderFailure ? renderFailure(read) : children}
    </DeviceInfoContext>
  );
}
