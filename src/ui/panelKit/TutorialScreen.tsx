import { Image, StyleSheet } from 'react-native';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { initialCanvas } from './initialCanvas';
import { KzText } from './KzText';
import { KzView } from './KzView';
import { TextButton } from './TextButton';

/** What stays uncovered above the sheet. */
const VERTICAL_OFFSET_TOP = 110;
const HEIGHT = initialCanvas.height - VERTICAL_OFFSET_TOP;

export interface TutorialData {
  tutorialHeader: string;
  /** The address of the picture. */
  tutorialImageSource: string;
}

export interface TutorialScreenProps {
  tutorialData: TutorialData;
  closeCB?: () => void;
}

/** A sheet over all panels that explains an extension with a picture. */
export function TutorialScreen({ tutorialData, closeCB }: TutorialScreenProps) {
  const { tutorialHeader, tutorialImageSource } = tutorialData;
  return (
    <KzView stopEventPropagation style={styles.sheet}>
      <KzText bold style={styles.header}>
        {tutorialHeader}
      </KzText>
      <Image
        source={{ uri: tutorialImageSource }}
        accessibilityLabel={tutorialHeader}
        resizeMode="contain"
        style={styles.image}
      />
      <TextButton aria-label="Close" styleOverrides={close} onPress={() => closeCB?.()}>
        ×
      </TextButton>
    </KzView>
  );
}

const CLOSE_SIDE = Constants.smallerButtonWidth;

const styles = StyleSheet.create({
  sheet: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    width: initialCanvas.width,
    height: HEIGHT,
    zIndex: 1000,
    backgroundColor: Colors.transparentBackground,
    borderTopLeftRadius: Constants.buttonWidth,
    borderTopRightRadius: Constants.buttonWidth,
  },
  header: {
    position: 'absolute',
    top: 40,
    width: '100%',
    textAlign: 'center',
    fontSize: 20,
    fontFamily: 'Lato',
  },
  image: { height: HEIGHT },
});

const close = {
  // It stands against the bottom of the picture, which is as high as the sheet.
  button: {
    position: 'absolute',
    right: 70 - CLOSE_SIDE,
    bottom: HEIGHT - 70,
    width: CLOSE_SIDE,
    height: Constants.smallerButtonHeight,
    borderRadius: CLOSE_SIDE / 2,
    paddingVertical: 0,
    paddingHorizontal: 0,
    justifyContent: 'center',
  },
  text: { fontSize: 20, fontWeight: 'bold', textAlign: 'center', fontFamily: 'Lato', padding: 0 },
} as const;
