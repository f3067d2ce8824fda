/*
 * Builds the context value once, on the first render, so later changes of the props do not reach
 * the consumers.
 */
import { type ReactNode, useState } from 'react';
import type { Analytics } from '#/core/types/Analytics';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { authorize, log } from './authorize';
import { type RemoteConfigReader, VeskContext, type VeskContextPropType } from './VeskContext';

interface Props {
  remoteConfigUtil: RemoteConfigReader;
  analytics: Analytics;
  halcyraURL: string;
  children?: ReactNode;
}

/** Makes the one client of the backend, and gives it to everything below with what it was itself given first. */
export function VeskContextProvider({ remoteConfigUtil, analytics, halcyraURL, children }: Props) {
  const [value] = useState<VeskContextPropType>(() => {
    try {
      // The callback reads `client` only when it runs, which has to be after this assignment has
      // finished.
      const client = HalcyraClient.createSingleton(halcyraURL, { before: () => authorize(client) });
    } catch (error) {
      log.info('Error creating HalcyraClient singleton', error);
    }
    // Reads the shared instance, because the constant above is out of scope here and is never
    // assigned if creation throws.
    const client = HalcyraClient.getSingleton() as HalcyraClient;
    return { remoteConfigUtil, analytics, halcyra: { url: halcyraURL, client } };
  });
  return <VeskContext value={value}>{children}</VeskContext>;
}
