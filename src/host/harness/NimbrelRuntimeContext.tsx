import type { ApolloClient } from '@apollo/client';
import { createContext, type ReactNode, useEffect, useState } from 'react';
import type { Analytics, KeyValueStore } from '#/runtime';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import type { ARSessionInterface } from '../platform/arSession';
import { NimbrelRuntime } from './NimbrelRuntime';

const RuntimeContext = createContext<NimbrelRuntime | null>(null);

export interface NimbrelRuntimeContextProps {
  arSession: ARSessionInterface | null;
  graphQLClient: ApolloClient;
  kvs?: KeyValueStore | null;
  halcyra: { client: HalcyraClient };
  analytics: Pick<Analytics, 'logEvent'>;
  children?: ReactNode;
}

/** Makes the app's one runtime and keeps it as long as it is shown. Of its properties only the GraphQL client may change. */
export function NimbrelRuntimeContext(props: NimbrelRuntimeContextProps) {
  const { graphQLClient, children } = props;
  const [runtime] = useState(
    () =>
      new NimbrelRuntime(props.arSession, props.halcyra.client, graphQLClient, props.kvs, props.analytics),
  );
  useEffect(() => runtime.setGraphQLClient(graphQLClient), [runtime, graphQLClient]);
  return <RuntimeContext value={runtime}>{children}</RuntimeContext>;
}

/** Gives its content the app's runtime, or nothing outside of it. */
export const NimbrelRuntimeConsumer = RuntimeContext.Consumer;
