/*
 * Shows a sheet pinned to the left, right and bottom edges of its parent, with a heading, an image
 * that fills the remaining height and a round-cornered close button. Both the button and the
 * dialog's own dismissal lead to the same optional closeCB. The sheet keeps no state, so it stays
 * visible until the parent stops rendering it.
 */
import { StyleSheet } from 'react-native';
import { DialogView } from '../DialogView';
import { RemoteImage } from '../RemoteImage';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { KzText } from './KzText';
import { KzView } from './KzView';
import { STOP_PROPAGATION } from './stopPropagation';
import { TextButton } from './TextButton';

/** Space left uncovered above the sheet. */
const VERTICAL_OFFSET_TOP = 110;

export interface TutorialData {
  /**
   * Used three times: as the visible heading, the dialog's label and the image's accessibility
   * label.
   */
  tutorialHeader: string;
  /** URL of the image. */
  tutorialImageSource: string;
}

export interface TutorialScreenProps {
  tutorialData: TutorialData;
  /**
   * May be omitted; the close button then does nothing when pressed.
   */
  closeCB?: () => void;
}

/** A sheet above all panels that explains an extension with an image. */
export function TutorialScreen({ tutorialData, closeCB }: TutorialScreenProps) {
  const { tutorialHeader, tutorialImageSource } = tutorialData;
  return (
    <DialogView label={tutorialHeader} onDismiss={closeCB} {...STOP_PROPAGATION} style={styles.sheet}>
      <KzText bold style={styles.header}>
        {tutorialHeader}
      </KzText>
      <RemoteImage
        uri={tutorialImageSource}
        accessibilityLabel={tutorialHeader}
        resizeMode="contain"
        style={styles.image}
      />
      <KzView style={styles.corner}>
        <TextButton aria-label="Close" styleOverrides={close} onPress={() => closeCB?.()}>
          ×
        </TextButton>
      </KzView>
    </DialogView>
  );
}

/**
 * Serves as the width and, halved, as the corner radius, so the button's ends stay fully round if
 * the constant changes.
 */
const CLOSE_SIDE = Constants.smallerButtonWidth;

const styles = StyleSheet.create({
  sheet: {
    pointerEvents: 'auto',
    position: 'absolute',
    left: 0,
    bottom: 0,
    right: 0,
    top: VERTICAL_OFFSET_TOP,
    zIndex: 1000,
    backgroundColor: Colors.transparentBackground,
    // On web, keeps the text of an open note from showing through the sheet.
    ...({ backdropFilter: 'blur(12px)' } as object),
    borderTopLeftRadius: Constants.buttonWidth,
    borderTopRightRadius: Constants.buttonWidth,
  },
  header: {
    marginTop: 40,
    textAlign: 'center',
    fontSize: 20,
    fontFamily: 'Lato',
  },
  image: { flex: 1, marginVertical: 12 },
  corner: { position: 'absolute', top: 30, right: 30 },
});

/**
 * Passed as styleOverrides rather than `style`, so TextButton's base box style survives. The zero
 * paddings cancel its default ones, which would otherwise take room from the × inside the fixed
 * width and height.
 */
const close = {
  button: {
    width: CLOSE_SIDE,
    height: Constants.smallerButtonHeight,
    borderRadius: CLOSE_SIDE / 2,
    paddingVertical: 0,
    paddingHorizontal: 0,
    justifyContent: 'center',
  },
  text: { fontSize: 20, fontWeight: 'bold', textAlign: 'center', fontFamily: 'Lato', padding: 0 },
} as const;
