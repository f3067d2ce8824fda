import { useContext, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  Image,
  StyleSheet,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native';
import type { Photo } from '#/platform/imagePicker/types';
import { keyProps } from '#/ui/accessibilityProps';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { DialogView } from '#/ui/DialogView';
import { useBackButton } from '../navigation/useBackButton';
import { type CropRegion, centeredRegion, moveRegion, type PinchState, zoomRegion } from './cropRegion';

/** The bars above and below the photo, without the safe areas. */
const TITLE_BAR = 64;
const BUTTON_BAR = 96;
const WHEEL_PIXELS_PER_DOUBLING = 400;
/** How far an arrow key moves the image, as a fraction of the crop frame. */
const KEY_STEP = 0.05;
const KEY_ZOOM = 1.2;

interface Props {
  image: Photo;
  isCircular?: boolean;
  onAccept(region: CropRegion): void;
  onCancel(): void;
}

/**
 * Covers the screen with an editor that picks a square of an image: drag to move it, pinch or scroll to zoom. It is no
 * `Modal`, which an iPhone does not show while the photo picker is still closing.
 */
export function ImageCropper({ image, isCircular, onAccept, onCancel }: Props) {
  const {
    width,
    availableHeight: height,
    safeAreaTopInset,
    safeAreaBottomInset,
  } = useContext(DimensionsContext);
  const [region, setRegion] = useState(() => centeredRegion(image));
  const gesture = useRef<{ region: CropRegion; pinch: PinchState; fingers: number }>(undefined);

  useBackButton(onCancel);

  const titleHeight = safeAreaTopInset + TITLE_BAR;
  const buttonsHeight = safeAreaBottomInset + BUTTON_BAR;
  const free = height - titleHeight - buttonsHeight;
  const size = Math.min(width - 48, free - 24);
  const left = (width - size) / 2;
  const top = titleHeight + (free - size) / 2;

  function handleTouches({ nativeEvent: { touches } }: GestureResponderEvent) {
    const [first, second = first] = Array.from(touches);
    if (!first || !second) return;
    const pinch = {
      x: ((first.pageX + second.pageX) / 2 - left) / size,
      y: ((first.pageY + second.pageY) / 2 - top) / size,
      spread: Math.hypot(first.pageX - second.pageX, first.pageY - second.pageY),
    };
    const start = gesture.current;
    if (start?.fingers === touches.length) setRegion(moveRegion(image, start.region, start.pinch, pinch));
    else gesture.current = { region, pinch, fingers: touches.length };
  }
  const release = () => {
    gesture.current = undefined;
  };
  const wheel = {
    onWheel: ({ deltaY }: { deltaY: number }) =>
      setRegion((current) => zoomRegion(image, current, 2 ** (-deltaY / WHEEL_PIXELS_PER_DOUBLING))),
  } as ViewProps;

  const pan = (x: number, y: number) => () =>
    setRegion(
      moveRegion(image, region, { x: 0, y: 0, spread: 0 }, { x: x * KEY_STEP, y: y * KEY_STEP, spread: 0 }),
    );
  const zoom = (direction: number) => () => setRegion(zoomRegion(image, region, KEY_ZOOM ** direction));
  const keys = keyProps({
    ArrowLeft: pan(-1, 0),
    ArrowRight: pan(1, 0),
    ArrowUp: pan(0, -1),
    ArrowDown: pan(0, 1),
    '+': zoom(1),
    '=': zoom(1),
    '-': zoom(-1),
  });

  const scale = size / region.side;
  const imageBox = {
    left: left - region.x * scale,
    top: top - region.y * scale,
    width: image.width * scale,
    height: image.height * scale,
  };
  // The mask is a border wide enough to cover the window.
  const maskWidth = Math.max(width, height);
  const mask = {
    left: left - maskWidth,
    top: top - maskWidth,
    width: size + 2 * maskWidth,
    height: size + 2 * maskWidth,
    borderWidth: maskWidth,
    borderRadius: isCircular ? size / 2 + maskWidth : 0,
  };

  return (
    <DialogView label="Move and Scale" onDismiss={onCancel} style={[styles.screen, { height }]} {...keys}>
      <Image source={{ uri: image.uri }} resizeMode="stretch" style={[styles.image, imageBox]} />
      <View style={[styles.mask, mask]} />
      <View
        testID="image_cropper"
        style={[StyleSheet.absoluteFill, WEB_GESTURE_STYLE]}
        onStartShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        onResponderStart={handleTouches}
        onResponderMove={handleTouches}
        onResponderEnd={release}
        onResponderTerminate={release}
        {...wheel}
        role="application"
        aria-label="Photo. Move with the arrow keys, zoom with plus and minus."
        tabIndex={0}
      />
      <View style={[styles.title, { height: titleHeight, paddingTop: safeAreaTopInset }]}>
        <Text compact bold size={18} color={Colors.White}>
          Move and Scale
        </Text>
      </View>
      <View style={[styles.buttons, { height: buttonsHeight, paddingBottom: safeAreaBottomInset }]}>
        <OutlineButton
          testID="crop_cancel_button"
          onPress={() => onCancel()}
          color={Colors.White}
          fontSize={11}
          letterSpacing={2.2}
          lineHeight={18}
          paddingVertical={15}
          style={{ button: styles.button }}
        >
          CANCEL
        </OutlineButton>
        <PrimaryButton
          small
          text="CHOOSE"
          testID="crop_accept_button"
          onPress={() => onAccept(region)}
          style={{ button: styles.button }}
        />
      </View>
    </DialogView>
  );
}

/** A browser would otherwise zoom the page and select the title. */
const WEB_GESTURE_STYLE = { touchAction: 'none', userSelect: 'none' } as ViewStyle;

const styles = StyleSheet.create({
  screen: {
    position: 'absolute',
    top: 0,
    width: '100%',
    overflow: 'hidden',
    backgroundColor: Colors.BlackTrue,
  },
  image: { position: 'absolute' },
  // Only with a hidden overflow does an iPhone draw such a border without a bitmap of its size.
  mask: { position: 'absolute', overflow: 'hidden', borderColor: 'rgba(0, 0, 0, 0.65)' },
  title: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.BlackTrue,
    pointerEvents: 'none',
  },
  buttons: {
    position: 'absolute',
    bottom: 0,
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    paddingHorizontal: 24,
    backgroundColor: Colors.BlackTrue,
  },
  button: { flex: 1 },
});
