import { Animated, StyleSheet } from 'react-native';
import { inertProps } from '#/ui/accessibilityProps';
import type { BidirectionalAnimation } from '#/ui/panelKit/animations';
import { Colors } from '#/ui/panelKit/Colors';
import { KzView } from '#/ui/panelKit/KzView';
import { List } from '#/ui/panelKit/List';
import { MobileFriendlyTextInputTracker } from '#/ui/panelKit/MobileFriendlyTextInputTracker';
import type { Preset } from '#/ui/panelKit/presets';
import { TextButton } from '#/ui/panelKit/TextButton';
import { BAR_HEIGHT } from '../manager/pickerAnimation';

const ENTRY_SPACING = 10;
const ENTRY_HEIGHT = 40;

/** The entries fade in during the last part of the slide. */
const FADE_IN = { inputRange: [0, 0.7, 1], outputRange: [0, 0, 1] };

export interface ExtensionPickerProps {
  /** Names in picker order. */
  extensions: readonly string[];
  focus: string;
  bottomInset: number;
  onSelect(name: string): void;
  getUIName(name: string): string;
  animation: BidirectionalAnimation;
  /** While the picker is off screen, keyboards and screen readers skip it. */
  isHidden?: boolean;
}

/** The bar that lists the loaded extensions. Hidden while the on-screen keyboard is open. */
export function ExtensionPickerPresentational(props: ExtensionPickerProps) {
  return (
    <MobileFriendlyTextInputTracker>
      {({ isTextInputOpened }) =>
        isTextInputOpened ? (
          <KzView style={styles.blank} />
        ) : (
          <>
            <ExtensionPickerBackground bottomInset={props.bottomInset} />
            <ExtensionPickerList {...props} />
          </>
        )
      }
    </MobileFriendlyTextInputTracker>
  );
}

export function ExtensionPickerBackground({ bottomInset }: Pick<ExtensionPickerProps, 'bottomInset'>) {
  return (
    <KzView
      stopEventPropagation
      pointerEvents="auto"
      style={[styles.background, { height: BAR_HEIGHT + bottomInset }]}
    />
  );
}

export function ExtensionPickerList({
  extensions,
  focus,
  bottomInset,
  onSelect,
  getUIName,
  animation,
  isHidden,
}: ExtensionPickerProps) {
  const style = {
    opacity: animation.getInterpolation(FADE_IN),
    marginBottom: bottomInset + BAR_HEIGHT - ENTRY_HEIGHT,
  };
  return (
    <Animated.View aria-hidden={isHidden} {...inertProps(!!isHidden)} style={style}>
      <List
        horizontal
        stopEventPropagation
        spacing={ENTRY_SPACING}
        data={extensions}
        keyExtractor={(name) => name}
        renderItem={({ item: name }) => (
          <ExtensionPickerListItem
            extensionName={name}
            uiName={getUIName(name)}
            isSelected={name === focus}
            onSelect={onSelect}
            disabled={isHidden}
          />
        )}
      />
    </Animated.View>
  );
}

interface ItemProps extends Pick<ExtensionPickerProps, 'onSelect'> {
  extensionName: string;
  uiName: string;
  isSelected: boolean;
  disabled?: boolean;
}

export function ExtensionPickerListItem({
  extensionName,
  uiName,
  isSelected,
  onSelect,
  disabled,
}: ItemProps) {
  return (
    <TextButton
      uppercase
      preset={ENTRY}
      selected={isSelected}
      disabled={disabled}
      testID={`picker_${extensionName}`}
      onPress={() => onSelect(extensionName)}
    >
      {uiName}
    </TextButton>
  );
}

const ENTRY: Preset = {
  button: { height: ENTRY_HEIGHT, paddingHorizontal: 10 },
  text: { fontSize: 12, color: Colors.gray },
  textSelected: { color: Colors.white, fontWeight: 'bold' },
};

const styles = StyleSheet.create({
  blank: { height: BAR_HEIGHT },
  background: { position: 'absolute', bottom: 0, width: '100%', backgroundColor: Colors.darkNavyBlue },
});
