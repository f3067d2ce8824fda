import type { ApolloClient } from '@apollo/client';
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import type { Analytics, KeyValueStore } from '#/runtime';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { ChannelLogger } from '#/runtime/logging/log';
import type { ARSessionInterface } from '../platform/arSession';
import type { NimbrelRuntime } from './NimbrelRuntime';

const log = new ChannelLogger('NimbrelRuntime');

interface Shared {
  runtime: NimbrelRuntime | null;
  /** Brings the runtime, with everything 3D that it stands on, unless that has happened. */
  load(): void;
}

const RuntimeContext = createContext<Shared>({ runtime: null, load() {} });

export interface NimbrelRuntimeContextProps {
  arSession: ARSessionInterface | null;
  graphQLClient: ApolloClient;
  kvs?: KeyValueStore | null;
  halcyra: { client: HalcyraClient };
  analytics: Pick<Analytics, 'logEvent'>;
  children?: ReactNode;
}

/**
 * Keeps the app's one runtime as long as it is shown. The first screen that reads it has it made: the screens before
 * that need nothing in 3D. Of its properties only the GraphQL client may change.
 */
export function NimbrelRuntimeContext(props: NimbrelRuntimeContextProps) {
  const { graphQLClient, children } = props;
  const latest = useRef(props);
  latest.current = props;
  const [runtime, setRuntime] = useState<NimbrelRuntime | null>(null);
  const isLoading = useRef(false);

  const load = useCallback(async () => {
    if (isLoading.current) return;
    isLoading.current = true;
    try {
      const { NimbrelRuntime } = await import('./NimbrelRuntime');
      const { arSession, halcyra, graphQLClient, kvs, analytics } = latest.current;
      setRuntime(new NimbrelRuntime(arSession, halcyra.client, graphQLClient, kvs, analytics));
    } catch (error) {
      // The next screen tries again.
      isLoading.current = false;
      log.error('The runtime could not be loaded', error);
    }
  }, []);

  useEffect(() => runtime?.setGraphQLClient(graphQLClient), [runtime, graphQLClient]);
  const value = useMemo(() => ({ runtime, load }), [runtime, load]);
  return <RuntimeContext value={value}>{children}</RuntimeContext>;
}

/** Gives its content the app's runtime: nothing until it is there, and nothing outside of it. */
export function NimbrelRuntimeConsumer({
  children,
}: {
  children: (runtime: NimbrelRuntime | null) => ReactNode;
}) {
  const { runtime, load } = useContext(RuntimeContext);
  useEffect(load, [load]);
  return children(runtime);
}
