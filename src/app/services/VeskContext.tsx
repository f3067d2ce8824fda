import { type ComponentType, createContext, type FunctionComponent, useContext } from 'react';
import type { Analytics } from '#/core/types/Analytics';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';

export interface RemoteConfigReader {
  init(): Promise<void>;
  getAllFeatureFlags(paths: readonly string[]): Promise<Record<string, unknown>>;
}

export interface VeskContextPropType {
  analytics: Analytics;
  remoteConfigUtil?: RemoteConfigReader;
  halcyra: { url: string; client: HalcyraClient };
}

const noop = () => {};

/** Outside the provider, analytics are no-ops and there is no backend. */
export const defaultVeskContextValues: VeskContextPropType = {
  analytics: { logEvent: noop, setCurrentScreen: noop, setUserId: noop, setUserProperty: noop },
  remoteConfigUtil: { init: async () => {}, getAllFeatureFlags: async () => ({}) },
  halcyra: {} as VeskContextPropType['halcyra'],
};

export const VeskContext = createContext(defaultVeskContextValues);

/** Injects the app's analytics, remote settings and backend client as props. */
export function withVeskContext<Props extends object>(
  Component: ComponentType<Props>,
): FunctionComponent<Omit<Props, keyof VeskContextPropType>> {
  return function WithVeskContext(props) {
    const { analytics, remoteConfigUtil, halcyra } = useContext(VeskContext);
    return <Component {...({ ...props, analytics, remoteConfigUtil, halcyra } as unknown as Props)} />;
  };
}
