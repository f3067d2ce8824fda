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
  /** Whether the layer runs and is seen. */
  active: boolean;
  /** What the layer is told, whenever it changes. */
  layerProps?: object | null;
  onClientLoaded?: () => void;
  flagsManager: FlagsManager;
  emitter?: InputEmitter | null;
}

const NOBODY: UserConfig = { id: null, userName: null };

/** Keeps a layer mounted as long as it is shown. The layer's own interface is the harness's to give. */
export class LayerClientWrapper extends Component<LayerClientWrapperProps> {
  private isGone = false;

  override componentDidMount(): void {
    this.isGone = false;
    const { layerClientHarness, layerClient, spaceInterface, userConfig, flagsManager, emitter } = this.props;
    layerClientHarness
      .setup({
        layerClient,
        spaceCtx: spaceInterface,
        userConfig: userConfig ?? NOBODY,
        flagsManager,
        emitter,
      })
      .then(() => {
        // By now the harness may be at work for another screen.
        if (this.isGone) return;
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
    this.isGone = true;
    this.props.layerClientHarness.destroy();
  }

  override render() {
    return null;
  }
}
