import { type ReactNode, useContext } from 'react';
import { NimbrelRuntime } from './NimbrelRuntime';
import { RuntimeHolderContext } from './NimbrelRuntimeContext';

/** Gives its content the app's runtime, or nothing where the app has no place for it. */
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
