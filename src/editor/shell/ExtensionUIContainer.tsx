import { useCallback, useLayoutEffect, useReducer, useSyncExternalStore } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { WebViewAppEvents } from '#/host/appEvents';
import { MovingFrame } from '#/platform/motion';
import { ExtensionBase } from '../contract/ExtensionBase';
import { ExtensionModes } from '../contract/ExtensionModes';
import type { ExtensionManager, LoadedExtension } from '../manager/ExtensionManager';
import { BAR_HEIGHT } from '../manager/pickerAnimation';
import { ExtensionPickerPresentational } from './ExtensionPicker';
import { useExtensionFocus, useExtensionMode } from './managerHooks';

/** The focused extension's panel, and below it the picker. */
export function ExtensionUIContainer({ extensionManager: manager }: { extensionManager: ExtensionManager }) {
  const { extensionFocus } = useExtensionFocus(manager);
  const { extensionMode } = useExtensionMode(manager);
  const isCovered = useIsCovered(manager);
  const bottomInset = manager.uapi().layerSettings.bottomSafeAreaInset;
  const { extensionYTranslation, pickerYTranslation } = manager.interpolations();
  return (
    <MovingFrame style={styles.fill}>
      <Animated.View
        style={[
          styles.fill,
          { bottom: BAR_HEIGHT + bottomInset, transform: [{ translateY: extensionYTranslation }] },
          isCovered && styles.hidden,
        ]}
      >
        {[...manager.loadedExtensions()].map(([name, { extension, manifest }]) => (
          <ExtensionContainer key={name} extension={extension} manifest={manifest} focus={extensionFocus} />
        ))}
      </Animated.View>
      <Animated.View style={[styles.picker, { transform: [{ translateY: pickerYTranslation }] }]}>
        <ExtensionPickerPresentational
          extensions={manager.getUISortedActiveExtensions()}
          focus={extensionFocus}
          bottomInset={bottomInset}
          onSelect={manager.onExtensionSelected}
          getUIName={manager.getUIName}
          animation={manager.extensionPickerAnimation()}
          isHidden={extensionMode !== ExtensionModes.Edit}
        />
      </Animated.View>
    </MovingFrame>
  );
}

/** Whether the app's information panel lies over the panels, which would show through. */
function useIsCovered(manager: ExtensionManager): boolean {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const { inputEmitter } = manager.uapi();
      inputEmitter.on(WebViewAppEvents.INFO_PANEL, onChange);
      return () => inputEmitter.remove(WebViewAppEvents.INFO_PANEL, onChange);
    },
    [manager],
  );
  return useSyncExternalStore(subscribe, () => manager.isCovered());
}

type ExtensionContainerProps = Pick<LoadedExtension, 'extension' | 'manifest'> & { focus: string };

/** Shows one extension's panel while it has the focus, and re-renders it on the extension's `setState`. */
export function ExtensionContainer({ extension, manifest, focus }: ExtensionContainerProps) {
  const [, rerender] = useReducer((count: number) => count + 1, 0);
  useLayoutEffect(() => {
    if (!(extension instanceof ExtensionBase)) return;
    extension.__setUIUpdateCb(rerender);
    return () => extension.__setUIUpdateCb(null);
  }, [extension]);
  const Panel = manifest.uiComponent;
  return Panel && focus === manifest.extensionName ? <Panel extension={extension} /> : null;
}

const styles = StyleSheet.create({
  fill: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, pointerEvents: 'box-none' },
  hidden: { display: 'none' },
  picker: { position: 'absolute', right: 0, bottom: 0, left: 0, pointerEvents: 'box-none' },
});
