/*
 * Builds the buttons of the game's screens from a face, a label and an action on the play API. A
 * button reads the API from its context when it renders, so screens can place it without passing
 * props.
 */
import { useContext } from 'react';
import { StyleSheet } from 'react-native';
import { LinearGradient } from '#/platform/gradient';
import { Colors } from '#/ui/panelKit/Colors';
import { KzText } from '#/ui/panelKit/KzText';
import { KzTouchableOpacity } from '#/ui/panelKit/KzTouchableOpacity';
import { KzView } from '#/ui/panelKit/KzView';
import type { PlayAPI } from '../play/PlayAPI';
import { PlayAPICtx } from './playContexts';

function Label({ label }: { label: string }) {
  return (
    <KzText bold uppercase style={styles.label}>
      {label}
    </KzText>
  );
}

/**
 * The fixed size comes from the shared button style; the gradient is only its background.
 */
function PinkPurpleButton({ label }: { label: string }) {
  return (
    <LinearGradient colors={[Colors.pink, Colors.purple]} angle={90} style={styles.button}>
      <Label label={label} />
    </LinearGradient>
  );
}

function WhiteOutlineButton({ label }: { label: string }) {
  return (
    <KzView style={[styles.button, styles.outline]}>
      <Label label={label} />
    </KzView>
  );
}

/**
 * Call it at module level. A component made during a render would be a new type each time, and
 * React would remount it. The face is any component that takes just a label, and the same label
 * names the button for accessibility.
 */
function makeButton(Face: typeof Label, label: string, press: (playAPI: PlayAPI) => void) {
  return function GameButton() {
    // Without a provider this is the idle API, whose actions do nothing.
    const { playAPI } = useContext(PlayAPICtx);
    return (
      <KzView stopEventPropagation>
        <KzTouchableOpacity aria-label={label} onPress={() => press(playAPI)}>
          <Face label={label} />
        </KzTouchableOpacity>
      </KzView>
    );
  };
}

export const BeginGameButton = makeButton(PinkPurpleButton, 'Play', (api) => api.beginGame());
export const ShareButton = makeButton(PinkPurpleButton, 'Share', (api) => api.shareToDiscord());
export const PlayAgainButton = makeButton(WhiteOutlineButton, 'Play Again', (api) => api.resetGame());
export const ShowHowToPlayButton = makeButton(WhiteOutlineButton, 'How to Play', (api) =>
  api.setHowToPlayShowing(true),
);
/**
 * Clears the flag that "How to Play" sets, after which the screen that the other flags select
 * shows again.
 */
export const HideHowToPlayButton = makeButton(WhiteOutlineButton, 'OK', (api) =>
  api.setHowToPlayShowing(false),
);

/**
 * A radius of half the height gives round ends, and the hidden overflow clips the gradient to
 * them.
 */
const styles = StyleSheet.create({
  button: { width: 216, height: 60, borderRadius: 30, overflow: 'hidden', justifyContent: 'center' },
  outline: { borderWidth: 2, borderColor: Colors.white },
  label: { fontSize: 14, letterSpacing: 1.75, textAlign: 'center' },
});
