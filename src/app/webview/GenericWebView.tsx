import { useContext } from 'react';
import { DeviceInfoContext } from '#/core/device/DeviceInfoContext';
import { WebView } from '#/platform/webView';
import { buildUserAgent } from './userAgent';

export interface GenericWebViewProps {
  uri: string;
  testID?: string;
}

/** A web view that only identifies the app by its user agent. */
export function GenericWebView({ uri, testID }: GenericWebViewProps) {
  const { userAgent } = useContext(DeviceInfoContext);
  return <WebView uri={uri} testID={testID} userAgent={buildUserAgent(userAgent)} />;
}
