import { type ReactNode, useState } from 'react';
import type { Analytics } from '#/core/types/Analytics';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { TokenManager } from '../contexts/TokenManager';
import { authorize, log } from './authorize';
import { type RemoteConfigReader, VeskContext, type VeskContextPropType } from './VeskContext';

interface Props {
  remoteConfigUtil: RemoteConfigReader;
  analytics: Analytics;
  halcyraURL: string;
  children?: ReactNode;
}

/** Creates the backend client, and provides it together with its initial props. */
export function VeskContextProvider({ remoteConfigUtil, analytics, halcyraURL, children }: Props) {
  const [value] = useState<VeskContextPropType>(() => {
    try {
      const client = HalcyraClient.createSingleton(halcyraURL, {
        before: () => authorize(client),
        onRefused: () => TokenManager.reportRefusal(),
      });
    } catch (error) {
      log.info('Error creating HalcyraClient singleton', error);
    }
    const client = HalcyraClient.getSingleton() as HalcyraClient;
    return { remoteConfigUtil, analytics, halcyra: { url: halcyraURL, client } };
  });
  return <VeskContext value={value}>{children}</VeskContext>;
}
