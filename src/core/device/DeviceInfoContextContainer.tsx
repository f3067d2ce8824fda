import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { GlobalLogger } from '#/runtime/logging/GlobalLogger';
import { DeviceInfoContext, deviceInfoContextInitialValue } from './DeviceInfoContext';
import { readDeviceInfo } from './readDeviceInfo';

interface Props {
  /** Rendered instead of the children if the device info cannot be read. */
  renderFailure?: (retry: () => void) => ReactNode;
  children?: ReactNode;
}

/** Reads the device info once and provides it. */
export function DeviceInfoContextContainer({ renderFailure, children }: Props) {
  const [deviceInfo, setDeviceInfo] = useState(deviceInfoContextInitialValue);
  const [hasFailed, setFailed] = useState(false);

  const read = useCallback(async () => {
    setFailed(false);
    try {
      const info = await readDeviceInfo();
      GlobalLogger.addLog(['DeviceInfo', info]);
      setDeviceInfo(info);
    } catch (error) {
      GlobalLogger.addLog(['Error getting device info', error]);
      setFailed(true);
    }
  }, []);
  useEffect(() => {
    read();
  }, [read]);

  return (
    <DeviceInfoContext value={deviceInfo}>
      {hasFailed && renderFailure ? renderFailure(read) : children}
    </DeviceInfoContext>
  );
}
