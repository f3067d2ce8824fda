import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { type LayoutName, type ViewMode, ViewModes } from '#/runtime';
import type { Canvas } from '../contract/ExtensionAPI';
import { CanvasUpdatedCtx } from './CanvasUpdatedCtx';

/** Selects the arrangement of the editor's controls. */
export type ExploreMode =
  | 'None'
  | 'AR'
  | 'MobileNative'
  | 'MobileWeb'
  /** A page outside the app, which has no other controls at the top. */
  | 'SharedLink'
  | 'DesktopMobile'
  | 'DesktopWeb';

let remoteExploreMode: ExploreMode = 'MobileNative';

/** Sets the explore mode of every view but AR. An entry point calls it before it mounts the editor. */
export function setRemoteExploreMode(mode: ExploreMode): void {
  remoteExploreMode = mode;
}

export function getExploreMode(_layout: LayoutName, viewMode: ViewMode, _canvas: Canvas): ExploreMode {
  return viewMode === ViewModes.AR ? 'AR' : remoteExploreMode;
}

export const ExploreModeCtx = createContext<{ exploreMode: ExploreMode }>({ exploreMode: 'None' });

interface Props {
  viewMode: ViewMode;
  layout: LayoutName;
  children?: ReactNode;
}

export function ExploreModeCtxProvider({ viewMode, layout, children }: Props) {
  const exploreMode = getExploreMode(layout, viewMode, useContext(CanvasUpdatedCtx));
  const value = useMemo(() => ({ exploreMode }), [exploreMode]);
  return <ExploreModeCtx value={value}>{children}</ExploreModeCtx>;
}
