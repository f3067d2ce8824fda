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
 * The place of the app's one runtime. The first 3D screen fills it, so that the app starts without the 3D code. Once
 * the runtime is made, only the GraphQL client may change.
 */
export function NimbrelRuntimeContext({ children, ...props }: RuntimeProps & { children?: ReactNode }) {
  const [holder] = useState<RuntimeHolder>(() => ({ props, runtime: null }));
  useEffect(() => {
    holder.props = props;
    holder.runtime?.setGraphQLClient(props.graphQLClient);
  });
  return <RuntimeHolderContext value={holder}>{children}</RuntimeHolderContext>;
}
