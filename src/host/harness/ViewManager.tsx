import { Component, type ReactNode } from 'react';
import type { ViewMode } from '#/runtime';
import { AudioContextContainer } from '../platform/audio/sounds';
import type { InputSource } from '../types';
import type { NimbrelRuntime } from './NimbrelRuntime';

interface Props {
  runtime: NimbrelRuntime;
  mode: ViewMode;
  inputs: readonly InputSource[];
  children?: ReactNode;
}

/** Has the runtime live as long as a screen is shown: its inputs arrive, and its frames run. */
export class ViewManager extends Component<Props> {
  constructor(props: Props) {
    super(props);
    // Before the layer inside is mounted, which asks for the mode.
    props.runtime.runtimeContext.viewUtils.setViewMode(props.mode);
  }

  override componentDidMount(): void {
    const { runtime, inputs } = this.props;
    for (const input of inputs) input.register(runtime.layerClientHarness);
    AudioContextContainer.getContext().internalLoop();
    runtime.gameLoopManager.start();
  }

  override componentWillUnmount(): void {
    const { runtime, inputs } = this.props;
    for (const input of inputs) input.unregister(runtime.layerClientHarness);
    runtime.gameLoopManager.stop();
  }

  override render(): ReactNode {
    return this.props.children;
  }
}
