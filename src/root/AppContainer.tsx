import { useContext } from 'react';
import { AppStateContextContainer } from '#/core/device/AppStateContext';
import { DeviceInfoContext } from '#/core/device/DeviceInfoContext';
import { DeviceInfoContextContainer } from '#/core/device/DeviceInfoContextContainer';
import { DisableSleepContextContainer } from '#/core/device/DisableSleep';
import { device } from '#/platform/device';
import { DimensionsContextContainer } from '#/ui/appKit/DimensionsContext';
import { ErrorScreen } from '#/ui/screens/ErrorScreen';
import { AppContainerBase } from './AppContainerBase';

const renderFailure = (retry: () => void) => (
  <ErrorScreen
    title="Something is in the way"
    subTitle={
      device.os === 'web'
        ? 'Plenoro needs to store data in this browser. If cookies or site data are blocked, allow them and reload the page.'
        : 'Plenoro could not read what kind of device this is.'
    }
    buttons={[{ id: 'retry_button', text: 'RETRY', onPress: retry }]}
  />
);

function WithDeviceInfo() {
  return <AppContainerBase deviceInfo={useContext(DeviceInfoContext)} />;
}

export function AppContainer() {
  return (
    <AppStateContextContainer>
      <DisableSleepContextContainer>
        <DeviceInfoContextContainer renderFailure={renderFailure}>
          <DimensionsContextContainer>
            <WithDeviceInfo />
          </DimensionsContextContainer>
        </DeviceInfoContextContainer>
      </DisableSleepContextContainer>
    </AppStateContextContainer>
  );
}
