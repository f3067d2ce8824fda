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

/** Registers the inputs and runs the frame loop while mounted. */
export class ViewManager extends Component<Props> {
  constructor(props: Props) {
    super(props);
    // Before the child layer mounts, since it reads the mode.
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
