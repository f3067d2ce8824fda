import type { ApolloClient } from '@apollo/client';
import { createContext, type ReactNode, useEffect, useState } from 'react';
import type { Analytics, KeyValueStore } from '#/runtime';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import type { ARSessionInterface } from '../platform/arSession';
import type { NimbrelRuntime } from './NimbrelRuntime';

export interface RuntimeProps {
  arSession: ARSessionInterface | null;
  graphQLClient: ApolloClient;
  kvs?: KeyValueStore | null;
  halcyra: { client: HalcyraClient };
  analytics: Pick<Analytics, 'logEvent'>;
}

export interface RuntimeHolder {
  props: RuntimeProps;
  runtime: NimbrelRuntime | null;
}

export const RuntimeHolderContext = createContext<RuntimeHolder | null>(null);

/**
 * Holds the app's runtime. The first 3D screen creates it, so that start-up loads no 3D code. After that, only the
 * GraphQL client may change.
 */
export function NimbrelRuntimeContext({ children, ...props }: RuntimeProps & { children?: ReactNode }) {
  const [holder] = useState<RuntimeHolder>(() => ({ props, runtime: null }));
  useEffect(() => {
    holder.props = props;
    holder.runtime?.setGraphQLClient(props.graphQLClient);
  });
  return <RuntimeHolderContext value={holder}>{children}</RuntimeHolderContext>;
}
