/*
 * Shows a looping, muted video card until the user closes it. On mount the stored flag is read; if
 * it is not set, the card is mounted invisibly so that the video can load. When the video is
 * ready, the card appears and the flag is stored. Closing only hides the card and stores nothing.
 */
import { useContext, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Onboarding } from '#/app/contexts/Onboarding';
import { assetUrl } from '#/core/config/assetUrl';
import { ChannelLogger } from '#/runtime/logging/log';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Touchable } from '#/ui/appKit/Touchable';
import { Video } from '#/ui/mobile/Video';

const log = new ChannelLogger('Capture');

/**
 * The flag is stored under this key, so changing it shows the tip again to everyone.
 */
const KEY = 'spacelog.videoTip.v1';
const SOURCE = { uri: assetUrl('tutorials/capture.mp4') };

/** A short video, shown once, of how to walk through a place. */
export function VideoTip() {
  const { width } = useContext(DimensionsContext);
  // 'loading' keeps the video mounted but transparent and untouchable, so no empty card is seen. A
  // failed read leaves the state at 'hidden'.
  const [state, setState] = useState<'hidden' | 'loading' | 'shown'>('hidden');

  useEffect(() => {
    Onboarding.getSingleton()
      .check(KEY)
      .then(
        (wasSeen) => setState(wasSeen ? 'hidden' : 'loading'),
        (error) => log.warn('Failed to read the video tip', error),
      );
  }, []);

  // The tip counts as seen only once it can be displayed, so a video that never loads is offered
  // again next time. A failed write is logged, and the card stays.
  const show = () => {
    setState('shown');
    Onboarding.getSingleton()
      .checkAndSet(KEY)
      .catch((error) => log.warn('Failed to save the video tip', error));
  };

  if (state === 'hidden') return null;
  // Leaves at least 80 of the screen's width free, up to a limit: 360 gives 280, and 400 gives
  // 300.
  const size = { width: Math.min(300, width - 80) };
  return (
    <View testID="video_tip" style={[styles.card, size, state === 'loading' && styles.loading]}>
      <View role="img" aria-label="Walk around once, and point the camera at everything">
        <Video
          source={SOURCE}
          mountVideo
          loop
          muted
          disableFocus
          onReadyForDisplay={show}
          style={styles.video}
        />
      </View>
      <Touchable
        testID="skip_video_tip_button"
        label="Close the tip"
        onPress={() => setState('hidden')}
        style={styles.close}
      >
        <Icon name="close" size={14} color={Colors.White} />
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { marginBottom: 28, borderRadius: 24, overflow: 'hidden', backgroundColor: '#131a35' },
  loading: { opacity: 0, pointerEvents: 'none' },
  video: { width: '100%', aspectRatio: 4 / 3 },
  close: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
