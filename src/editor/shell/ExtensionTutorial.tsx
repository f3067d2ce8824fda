import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { assetUrl } from '#/core/config/assetUrl';
import { WebViewAppEvents } from '#/host/appEvents';
import { type TutorialData, TutorialScreen } from '#/ui/panelKit/TutorialScreen';
import { composerLog } from '../composerLog';
import { ExtensionModes } from '../contract/ExtensionModes';
import type { ExtensionManager } from '../manager/ExtensionManager';
import { BarButton, type BarSlotProps } from './BarButton';
import { useExtensionFocus, useExtensionMode } from './managerHooks';

const EXPLORE_TUTORIAL: TutorialData = {
  tutorialHeader: 'Explore',
  tutorialImageSource: assetUrl('/tutorials/tutorial_explore.png'),
};

interface TutorialValue {
  visible: boolean;
  hasTutorial: boolean;
  tutorialData: TutorialData | null;
  isMobile: boolean;
  toggleVisible(): void;
  hide(): void;
}

const stub = (name: string) => () => composerLog.warn(`no ExtensionTutorialCtx found, using ${name} stub`);

/** @public */
export const ExtensionTutorialCtx = createContext<TutorialValue>({
  visible: false,
  hasTutorial: false,
  tutorialData: null,
  isMobile: false,
  toggleVisible: stub('toggleVisible'),
  hide: stub('hide'),
});

interface ProviderProps {
  extensionManager: ExtensionManager;
  children?: ReactNode;
}

/** Provides the tutorial that applies: the explore tutorial in View, the focused extension's in Edit. */
export function ExtensionTutorialCtxProvider({ extensionManager: manager, children }: ProviderProps) {
  const { extensionMode } = useExtensionMode(manager);
  const { extensionFocus } = useExtensionFocus(manager);
  const [visible, setVisible] = useState(false);
  const tutorialData =
    extensionMode === ExtensionModes.Play
      ? EXPLORE_TUTORIAL
      : manager.getExtensionTutorialData(extensionFocus);
  // Close when there is no tutorial, so that the next one does not open by itself.
  if (visible && !tutorialData) setVisible(false);
  useEffect(() => {
    const { inputEmitter } = manager.uapi();
    // The tutorial would show through the app's information panel.
    const onInfoPanel = (isOpen: boolean) => isOpen && setVisible(false);
    inputEmitter.on(WebViewAppEvents.INFO_PANEL, onInfoPanel);
    return () => inputEmitter.remove(WebViewAppEvents.INFO_PANEL, onInfoPanel);
  }, [manager]);
  const value: TutorialValue = {
    visible,
    hasTutorial: tutorialData !== null,
    tutorialData,
    isMobile: manager.uapi().layout() === 'Mobile',
    toggleVisible: () => setVisible((current) => !current),
    hide: () => setVisible(false),
  };
  return <ExtensionTutorialCtx value={value}>{children}</ExtensionTutorialCtx>;
}

export function ExtensionTutorialButton(slot: BarSlotProps) {
  const { hasTutorial, isMobile, toggleVisible } = useContext(ExtensionTutorialCtx);
  return (
    <BarButton
      {...slot}
      visible={hasTutorial && isMobile}
      label="Help"
      iconPath="/general/help_icon.png"
      onPress={toggleVisible}
    />
  );
}

export function ExtensionTutorialScreen() {
  const { visible, tutorialData, isMobile, hide } = useContext(ExtensionTutorialCtx);
  return visible && tutorialData && isMobile ? (
    <TutorialScreen tutorialData={tutorialData} closeCB={hide} />
  ) : null;
}
