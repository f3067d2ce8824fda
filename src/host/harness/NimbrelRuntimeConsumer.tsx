import { type ReactNode, useContext } from 'react';
import { NimbrelRuntime } from './NimbrelRuntime';
import { RuntimeHolderContext } from './NimbrelRuntimeContext';

/** Passes the app's runtime to its child, or null outside a runtime context. */
export function NimbrelRuntimeConsumer({
  children,
}: {
  children(runtime: NimbrelRuntime | null): ReactNode;
}) {
  const holder = useContext(RuntimeHolderContext);
  if (holder && !holder.runtime) {
    const { arSession, halcyra, graphQLClient, kvs, analytics } = holder.props;
    holder.runtime = new NimbrelRuntime(arSession, halcyra.client, graphQLClient, kvs, analytics);
  }
  return children(holder?.runtime ?? null);
}
