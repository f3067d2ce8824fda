import { Component } from 'react';
import type { FlagsManager, InputEmitter, SpaceCtx, UserConfig } from '#/runtime';
import type { LayerClient } from '../types';
import type { LayerClientHarness } from './LayerClientHarness';

export interface LayerClientWrapperProps {
  /** Neither this nor the layer client may change. */
  layerClientHarness: LayerClientHarness;
  layerClient: LayerClient;
  spaceInterface: SpaceCtx;
  userConfig?: UserConfig;
  /** Whether the layer runs and is visible. */
  active: boolean;
  /** Passed to the layer whenever it changes. */
  layerProps?: object | null;
  onClientLoaded?: () => void;
  flagsManager: FlagsManager;
  emitter?: InputEmitter | null;
}

const ANONYMOUS_USER: UserConfig = { id: null, userName: null };

/** Keeps a layer mounted while it is rendered. The layer's UI comes from the harness. */
export class LayerClientWrapper extends Component<LayerClientWrapperProps> {
  private isUnmounted = false;

  override componentDidMount(): void {
    this.isUnmounted = false;
    const { layerClientHarness, layerClient, spaceInterface, userConfig, flagsManager, emitter } = this.props;
    layerClientHarness
      .setup({
        layerClient,
        spaceCtx: spaceInterface,
        userConfig: userConfig ?? ANONYMOUS_USER,
        flagsManager,
        emitter,
      })
      .then(() => {
        // The harness may be serving another screen by now.
        if (this.isUnmounted) return;
        this.props.onClientLoaded?.();
        layerClientHarness.setActive(this.props.active);
      });
  }

  override componentDidUpdate(previous: LayerClientWrapperProps): void {
    const { layerClientHarness, layerClient, active, layerProps } = this.props;
    if (layerClientHarness !== previous.layerClientHarness) {
      throw new Error('LayerClientHarness changed during runtime');
    }
    if (layerClient !== previous.layerClient) {
      throw new Error('\n        layerClient changed during runtime\n      ');
    }
    if (active !== previous.active) layerClientHarness.setActive(active);
    if (layerProps && layerProps !== previous.layerProps) {
      const { controller } = layerClient;
      if (!controller.updateProps) throw new Error('Provided layerprops to a non-vesk special layer');
      controller.updateProps(layerProps);
    }
  }

  override componentWillUnmount(): void {
    this.isUnmounted = true;
    this.props.layerClientHarness.destroy();
  }

  override render() {
    return null;
  }
}
