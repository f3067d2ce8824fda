/*
 * Lays out the title, instruction and game over screens from texts in the game config and the
 * score context. They share a frame that dims the view, measures its content and scales it to fit
 * the window. The buttons act on the play API, whose state then decides which screen shows, so the
 * screens do not navigate themselves.
 */
import { type PropsWithChildren, useContext, useState } from 'react';
import { Image, StyleSheet } from 'react-native';
import { assetUrl } from '#/core/config/assetUrl';
import { ExploreModeCtx } from '#/editor/shell/exploreMode';
import { Colors } from '#/ui/panelKit/Colors';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { Spacer } from '#/ui/panelKit/Spacer';
import {
  BeginGameButton,
  HideHowToPlayButton,
  PlayAgainButton,
  ShareButton,
  ShowHowToPlayButton,
} from './buttons';
import { GameConfigCtx } from './gameContexts';
import { SCREEN_COLUMN_SCALE, screenContainerStyle, useScreenLayout } from './layout';
import { ScoreCtx } from './playContexts';

const TROPHY = { uri: assetUrl('prototyping/brisko/icon_trophy.png') };
const HOW_TO_PLAY_WIDTH = 480;
const MIN_SIDE_MARGIN = 20;

export function TitleScreenUI() {
  // The title has one or two lines. The second heading is left out unless there are exactly two
  // entries, so no empty line takes up space.
  const { title, author } = useContext(GameConfigCtx).config.playerFeedback.titleScreen;
  return (
    <PlayScreenWithOverlay>
      <ScorePresentational />
      <Spacer size={40} />
      <Heading size={72} text={title[0]} />
      {title.length === 2 && <Heading size={72} text={title[1]} />}
      <Spacer size={16} />
      <Heading size={24} text={author} />
      <Spacer size={16} />
      <BeginGameButton />
      <Spacer size={16} />
      <ShowHowToPlayButton />
    </PlayScreenWithOverlay>
  );
}

export function HowToPlayScreenUI() {
  const { ballMsg, coinsMsg, pointsMsg, extraTutorialWidth } =
    useContext(GameConfigCtx).config.playerFeedback.howToPlayScreen;
  const hasMouse = useContext(ExploreModeCtx).exploreMode === 'DesktopWeb';
  // The column is drawn at 0.65 of its size or less, so the limit is divided by that scale. A
  // window 390 wide gives (390 - 40) / 0.65, about 538, which appears as 350 and leaves 20 on
  // either side.
  const maxWidth = (useScreenLayout().xScreen(1) - 2 * MIN_SIDE_MARGIN) / SCREEN_COLUMN_SCALE;
  // The texts also serve as React keys below, so no two lines may be equal.
  const lines = [
    `• Drag ${hasMouse ? 'mouse' : 'finger'} downward and release to launch ${ballMsg}`,
    `• ${hasMouse ? 'Click' : 'Tap'} on screen to stick to a platform. Don't fall!`,
    '• Visit each platform to complete the level',
    `• Collect ${coinsMsg} to earn more ${pointsMsg}`,
  ];
  return (
    <PlayScreenWithOverlay>
      <Heading size={48} text="How to Play" />
      <Spacer size={36} />
      <KzView style={{ width: HOW_TO_PLAY_WIDTH + extraTutorialWidth, maxWidth }}>
        {lines.map((line) => (
          <KzText key={line} style={styles.line}>
            {line}
          </KzText>
        ))}
      </KzView>
      <Spacer size={200} />
      <HideHowToPlayButton />
    </PlayScreenWithOverlay>
  );
}

export function GameOverScreenUI() {
  return (
    <PlayScreenWithOverlay>
      <ScorePresentational />
      <Spacer size={40} />
      <ShareButton />
      <Spacer size={16} />
      <ShowHowToPlayButton />
      <Spacer size={80} />
      <PlayAgainButton />
    </PlayScreenWithOverlay>
  );
}

/**
 * Shared by the title and game over screens, so both take the caption and suffix from the title
 * screen's config.
 */
function ScorePresentational() {
  const { pointsMsg, pointsSuffix } = useContext(GameConfigCtx).config.playerFeedback.titleScreen;
  const { gameScore } = useContext(ScoreCtx);
  return (
    <>
      <Image source={TROPHY} aria-hidden style={styles.trophy} />
      <Spacer size={16} />
      <KzText bold style={styles.caption}>
        {pointsMsg}
      </KzText>
      <Heading size={48} text={`${gameScore} ${pointsSuffix}`} />
    </>
  );
}

/**
 * Font scaling is off, so the system's text size setting does not enlarge these already large
 * texts. A missing text renders an empty heading.
 */
function Heading({ size, text }: { size: number; text?: string }) {
  return (
    <KzText allowFontScaling={false} bold style={{ fontSize: size, textAlign: 'center', userSelect: 'none' }}>
      {text}
    </KzText>
  );
}

/**
 * The outer view has a fixed height and the inner one takes the height of its content, which is
 * what must be measured. The overlay comes first so that the buttons lie above it and still
 * receive touches. The spacer after the column takes 0.6 of the height that the column leaves:
 * 277.2 in a window 800 high.
 */
function PlayScreenWithOverlay({ children }: PropsWithChildren) {
  const { getScreenPushUpAmount, getScreenFit } = useScreenLayout();
  // Zero until the first layout, when getScreenFit counts it as 1. Layout heights ignore
  // transforms, so the scale set from this value does not change the next measurement. In a window
  // 400 high, content of 700 gets the scale (400 - 112) / 700, about 0.41.
  const [contentHeight, setContentHeight] = useState(0);
  return (
    <>
      <FullScreenOverlay />
      <KzView style={[screenContainerStyle, getScreenFit(contentHeight)]}>
        <KzView
          style={styles.content}
          onLayout={(event) => setContentHeight(event.nativeEvent.layout.height)}
        >
          {children}
        </KzView>
      </KzView>
      <Spacer size={getScreenPushUpAmount()} />
    </>
  );
}

/** Dims the view and takes its touches, so that a drag beside the buttons does not launch the ball. */
function FullScreenOverlay() {
  return <KzView pointerEvents="auto" stopEventPropagation style={styles.overlay} />;
}

/**
 * The overlay reaches far past its parent, from 1000 below its bottom edge to 9000 above it, so it
 * does not depend on the window's size.
 */
const styles = StyleSheet.create({
  overlay: {
    position: 'absolute',
    left: 0,
    bottom: -1000,
    width: 10000,
    height: 10000,
    backgroundColor: Colors.transparentBackground,
  },
  content: { alignItems: 'center' },
  trophy: { width: 60, height: 60 },
  caption: { fontSize: 14, letterSpacing: 3, marginBottom: 6 },
  line: { fontSize: 20, paddingVertical: 10, textAlign: 'left' },
});
