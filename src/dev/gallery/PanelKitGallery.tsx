/*
 * Lays out the panel kit in titled rows, most of them wired to a little state so that they respond
 * to presses. All of that state lives in PanelKitGallery, apart from the label of the drag button;
 * the two animations are objects at module level and keep their progress outside React. Dialogs
 * and the tutorial are drawn after the scroll view, one at a time, and closing one writes its
 * answer into the title of the last row. The icons are built in code, so the image samples need no
 * network.
 */
import { type ReactNode, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { fonts } from '#/platform/fonts';
import { KzKit } from '#/ui/panelKit/KzKit';

const {
  ButtonWrapper,
  Colors,
  Coachmark,
  ConfirmDialog,
  Grid,
  GridStyles,
  ImageButton,
  ImageFilePicker,
  ImageBackground,
  Input,
  KeyboardSpacer,
  LinearGradient,
  List,
  ListStyles,
  MobileFriendlyTextInputTracker,
  NoSelect,
  OkayDialog,
  SimpleVirtualizedList,
  Spacer,
  Spinner,
  Switch,
  Text,
  TextButton,
  TextStyles,
  TouchableOpacity,
  TutorialScreen,
} = KzKit;

fonts.load();

/**
 * Builds an image address that carries the whole drawing. The text has to be encoded because it
 * contains characters such as < and quotes that do not belong in an address. Paths are drawn on a
 * 24 by 24 field; the view box starts at -12 and is 48 wide, which leaves a margin of 12 on each
 * side. The path goes into a quoted attribute as it is, so it must not contain double quotes.
 */
const svgIcon = (path: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="48" height="48" viewBox="-12 -12 48 48" fill="none" stroke="white" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"><path d="${path}"/></svg>`,
  )}`;
const CUBE = svgIcon('M12 2l9 5v10l-9 5-9-5V7zM3 7l9 5 9-5M12 12v10');
const IMAGE = svgIcon('M3 5h18v14H3zM3 16l5-5 5 5 3-3 5 5M16 9h.01');

/**
 * The border is 2 wide whether or not a button is selected, so selecting it changes the colour and
 * leaves the size alone.
 */
const PRESET = {
  button: { backgroundColor: Colors.darkOverlay, borderWidth: 2 },
  buttonSelected: { borderColor: Colors.pink },
  textSelected: { color: Colors.pink },
} as const;
/**
 * Data for both the grid and the list. They use String as keyExtractor, which turns the number
 * itself into the key and ignores the index passed after it, so the numbers have to be unique.
 */
const NUMBERS = [1, 2, 3, 4, 5, 6];

/**
 * Created once for the module, since a new object on each render would lose the running animation.
 * A rounded square looks the same at 0 and 180 degrees, so half a turn ends in the picture it
 * began with.
 */
const spin = new KzKit.UnidirectionalAnimation({
  duration: 700,
  easing: KzKit.Easing.inOut(KzKit.Easing.quad),
  inputRange: [0, 1],
  outputRange: ['0deg', '180deg'],
});
/**
 * Turns a progress from 0 to 1 into a sideways shift from 0 to 120 points, so 0.5 gives 60. Back
 * and Forth each start one of its two directions, which take 250 ms each.
 */
const slide = new KzKit.BidirectionalAnimation({
  inDuration: 250,
  outDuration: 250,
  inputRange: [0, 1],
  outputRange: [0, 120],
});

/**
 * Stacks its children under the title with a gap of 10. Children that should stand side by side
 * need a View with the `line` style around them.
 */
function Row({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.row}>
      <Text style={[TextStyles.caption, styles.title]}>{title}</Text>
      {children}
    </View>
  );
}

/** Shows the position of a finger that is dragged off the button. */
function DragButton() {
  // Doubles as the instruction and the readout: moving replaces the text with two numbers, and
  // releasing puts the instruction back.
  const [label, setLabel] = useState('Drag me off');
  // Positions are normalized with the size of the canvas and not of the button, so they stay
  // meaningful once the finger has left it. Two decimals are kept, and 0.5 is shown as 0.50.
  const { width, height } = KzKit.initialCanvas;
  return (
    <ButtonWrapper
      style={styles.drag}
      onPressMove={(event) =>
        setLabel(`${event.getNormalizedX(width).toFixed(2)}  ${event.getNormalizedY(height).toFixed(2)}`)
      }
      onPressRelease={() => setLabel('Drag me off')}
    >
      <Text style={styles.dragText}>{label}</Text>
    </ButtonWrapper>
  );
}

/** Gallery of the panel kit, on a background as busy as a 3D view. */
export default function PanelKitGallery() {
  // Shared by the text buttons and the image buttons. At 1 both "Two" and "Picture" are selected;
  // at 2 "Three" is selected and neither picture is.
  const [selected, setSelected] = useState(1);
  // Undefined means that nothing covers the page. One value for all three kinds makes it
  // impossible for two of them to be open together.
  const [overlay, setOverlay] = useState<'confirm' | 'okay' | 'tutorial'>();
  // The latest outcome, from a dialog or from the file picker: an answer such as "yes", the length
  // of the picked file data, or the text of an error. It is printed in the title of the last row.
  const [result, setResult] = useState('');
  // The switch sets this value and a press on the picture flips it, so each of the two controls
  // shows what the other did.
  const [isOn, setOn] = useState(true);
  const [text, setText] = useState('');
  // Takes the overlay away and records the answer in one go. The dialogs wrap it to pass a fixed
  // word, while the tutorial gets the function itself; called without a value, it clears the
  // earlier result.
  const close = (value = '') => {
    setOverlay(undefined);
    setResult(value);
  };
  // The long list is given no data at all: it asks for a count of 1000 and makes each item from
  // its index, so index 0 becomes "Item 1" and index 999 "Item 1000". The overlays stand outside
  // the scroll view so that they cover what is visible, wherever the page has been scrolled. The
  // tutorial is drawn directly on the page, while the two dialogs share a layer that centres them
  // from top to bottom.
  return (
    <LinearGradient colors={['#3b5a4a', '#8a6f52', '#2d3650']} angle={160} style={styles.page}>
      <ScrollView contentContainerStyle={styles.content}>
        <Row title="Texts">
          {(['headline', 'subheader', 'default', 'caption', 'small', 'link'] as const).map((name) => (
            <Text
              key={name}
              style={TextStyles[name]}
              shadow={name === 'headline'}
              bold={name === 'subheader'}
            >
              {name}
            </Text>
          ))}
        </Row>
        <Row title="Text buttons">
          <View style={styles.line}>
            {['One', 'Two', 'Three'].map((label, index) => (
              <TextButton
                key={label}
                preset={PRESET}
                selected={selected === index}
                onPress={() => setSelected(index)}
              >
                {label}
              </TextButton>
            ))}
          </View>
        </Row>
        <Row title="Image buttons">
          <View style={styles.line}>
            {[CUBE, IMAGE].map((source, index) => (
              <ImageButton
                key={source}
                preset={PRESET}
                source={source}
                altText={index ? 'Picture' : 'Model'}
                selected={selected === index}
                onPress={() => setSelected(index)}
              />
            ))}
            <ImageButton preset={PRESET} showSpinner altText="Loading" />
            <ImageFilePicker
              onPickedCb={({ fileData }) => setResult(`${fileData.length} characters`)}
              onErrorCb={(error) => setResult(String(error))}
            />
            <Spinner />
          </View>
        </Row>
        <Row title="A press that becomes a drag">
          <DragButton />
        </Row>
        <Row title="Grid">
          <Grid
            data={NUMBERS}
            numColumns={3}
            renderItem={({ item }) => <ImageButton preset={PRESET} source={CUBE} altText={`Model ${item}`} />}
            keyExtractor={String}
          />
        </Row>
        <Row title="Lists">
          <List
            horizontal
            data={NUMBERS}
            keyExtractor={String}
            style={[ListStyles.dark, styles.list]}
            renderItem={({ item }) => <TextButton preset={PRESET}>{`Item ${item}`}</TextButton>}
          />
        </Row>
        <Row title="A list that draws only what is seen">
          <SimpleVirtualizedList<number>
            horizontal
            testID="sideways"
            data={null}
            getItemCount={() => 1000}
            getItem={(_, index) => index + 1}
            contentContainerStyle={styles.rowOfButtons}
            keyExtractor={String}
            renderItem={({ item }) => <TextButton preset={PRESET}>{`Item ${item}`}</TextButton>}
          />
        </Row>
        <Row title="Switch, space, and a picture that can be pressed">
          <View style={styles.line}>
            <Switch accessibilityLabel="Switch" value={isOn} onValueChange={setOn} />
            <Spacer />
            <TouchableOpacity aria-label="Switch it" onPress={() => setOn(!isOn)}>
              <ImageBackground source={{ uri: CUBE }} style={styles.image}>
                <NoSelect>
                  <Text style={TextStyles.caption}>{isOn ? 'On' : 'Off'}</Text>
                </NoSelect>
              </ImageBackground>
            </TouchableOpacity>
          </View>
        </Row>
        <Row title="Input">
          <MobileFriendlyTextInputTracker>
            {({ isTextInputOpened }) => (
              <Text style={TextStyles.caption}>{isTextInputOpened ? 'Keyboard up' : 'Keyboard down'}</Text>
            )}
          </MobileFriendlyTextInputTracker>
          <Input value={text} onChangeText={setText} style={styles.input}>
            Name this place
          </Input>
        </Row>
        <Row title="Animations">
          <View style={styles.line}>
            <Animated.View style={[styles.square, { transform: [{ rotate: spin.getInterpolation() }] }]} />
            <TextButton preset={PRESET} onPress={() => spin.startAnimating()}>
              Turn
            </TextButton>
          </View>
          <View style={styles.line}>
            <Animated.View
              style={[styles.square, { transform: [{ translateX: slide.getInterpolation() }] }]}
            />
          </View>
          <View style={styles.line}>
            <TextButton preset={PRESET} onPress={() => slide.startAnimatingOut()}>
              Back
            </TextButton>
            <TextButton preset={PRESET} onPress={() => slide.startAnimatingIn()}>
              Forth
            </TextButton>
          </View>
        </Row>
        <Row title={`Over everything ${result}`}>
          <View style={styles.line}>
            <TextButton preset={PRESET} onPress={() => setOverlay('confirm')}>
              Confirm
            </TextButton>
            <TextButton preset={PRESET} onPress={() => setOverlay('okay')}>
              Okay
            </TextButton>
            <TextButton preset={PRESET} onPress={() => setOverlay('tutorial')}>
              Tutorial
            </TextButton>
          </View>
        </Row>
        <View style={[styles.coachmark, GridStyles.clear]}>
          <Coachmark header="DRAG TO PLACE" />
        </View>
        <KeyboardSpacer />
      </ScrollView>
      {overlay === 'tutorial' ? (
        <TutorialScreen
          tutorialData={{ tutorialHeader: 'Edit Object', tutorialImageSource: CUBE }}
          closeCB={close}
        />
      ) : (
        overlay && (
          <View style={styles.overlay}>
            {overlay === 'confirm' ? (
              <ConfirmDialog onConfirmCb={() => close('yes')} onCancelCb={() => close('no')} />
            ) : (
              <OkayDialog promptText="The space is full." onConfirmCb={() => close('okay')} />
            )}
          </View>
        )
      )}
    </LinearGradient>
  );
}

/**
 * The line height of dragText equals the height of the drag button, 48, which centres the single
 * line of text vertically. The overlay style spreads absoluteFill to cover the page and then adds
 * its own centring.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { padding: 16, paddingTop: 32, gap: 24 },
  row: { gap: 10 },
  title: { opacity: 0.75 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  drag: { width: 160, height: 48, backgroundColor: Colors.darkOverlay, borderRadius: 24 },
  dragText: { textAlign: 'center', lineHeight: 48 },
  list: { padding: 8 },
  input: { width: 300 },
  rowOfButtons: { paddingVertical: 7 },
  image: { width: 72, height: 72, alignItems: 'center', justifyContent: 'flex-end' },
  square: { width: 40, height: 40, borderRadius: 8, backgroundColor: Colors.peach },
  coachmark: { height: 60 },
  overlay: { ...StyleSheet.absoluteFill, justifyContent: 'center', overflow: 'hidden' },
});
