import type { ApolloClient } from '@apollo/client';
import { OxlView } from '#/platform/ar';
import { type Analytics, type KeyValueStore, registerComponents, type ViewInterface } from '#/runtime';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { SphereProxyGeometryComponent } from '../casting/SphereProxyGeometryComponent';
import type { ARSessionInterface } from '../platform/arSession';
import { NativePlatformContext } from '../platform/NativePlatformContext';
import { NativeView } from '../platform/NativeView';
import { GameLoopManager } from './GameLoopManager';
import { LayerClientHarness } from './LayerClientHarness';

/** What all 3D screens of the app share. There is one, and one layer in it at a time. */
export class NimbrelRuntime<Session extends ARSessionInterface = ARSessionInterface> {
  readonly runtimeContext: NativePlatformContext<Session>;
  readonly layerClientHarness: LayerClientHarness;
  readonly gameLoopManager: GameLoopManager;
  view: ViewInterface;
  private readonly defaultView = new NativeView(OxlView);

  constructor(
    arSession: Session | null,
    halcyraClient: HalcyraClient,
    graphQLClient: ApolloClient,
    kvs: KeyValueStore | null | undefined,
    analytics: Pick<Analytics, 'logEvent'>,
  ) {
    // Before any layer reads a stored scene: one class that is not known has the whole scene refused.
    registerComponents([SphereProxyGeometryComponent]);
    this.runtimeContext = new NativePlatformContext({
      arSession,
      logEvent: (name, parameters) => analytics.logEvent(name, parameters),
    });
    this.view = this.defaultView;
    this.layerClientHarness = new LayerClientHarness(
      this.runtimeContext,
      halcyraClient,
      graphQLClient,
      kvs,
      this.view,
    );
    this.gameLoopManager = new GameLoopManager(this.layerClientHarness, this.view);
  }

  /** None brings the device's own view back. */
  setView(view?: ViewInterface | null): void {
    this.view = view ?? this.defaultView;
    this.gameLoopManager._view = this.view;
    this.layerClientHarness.view = this.view;
  }

  setGraphQLClient(client: ApolloClient): void {
    this.layerClientHarness.setGraphQLClient(client);
  }
}
