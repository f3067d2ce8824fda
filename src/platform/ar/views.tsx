import type { ComponentType } from 'react';
import { requireNativeComponent, UIManager, View, type ViewProps } from 'react-native';

const nativeView = (name: string): ComponentType<ViewProps> =>
  UIManager.hasViewManagerConfig(name) ? requireNativeComponent<ViewProps>(name) : View;

/** The AR camera feed with the scenes rendered over it. */
export const OXLARView = nativeView('OXLARView');

/** A 3D map of what the current recording has covered, and of the camera's path. */
export const OXLMinimapView = nativeView('OXLMinimapView');

/** The scenes without the camera feed. */
export const OXLSCNView = nativeView('OXLSCNView');
