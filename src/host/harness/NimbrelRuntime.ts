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

/** The runtime that all 3D screens share. It hosts one layer at a time. */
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
    // Before any scene is read: one unknown class makes a whole stored scene unreadable.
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

  /** Without a view, restores the native one. */
  setView(view?: ViewInterface | null): void {
    this.view = view ?? this.defaultView;
    this.gameLoopManager._view = this.view;
    this.layerClientHarness.view = this.view;
  }

  setGraphQLClient(client: ApolloClient): void {
    this.layerClientHarness.setGraphQLClient(client);
  }
}
