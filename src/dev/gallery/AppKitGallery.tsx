/*
 * Puts the parts of the app UI kit on one scrolling page, grouped into titled sections, so that
 * their variants can be seen and tried side by side. Each section is a component that keeps its
 * own small state, and a press there redraws that section alone. Page puts the sections together
 * and adds what lies over the screen: a toast, a loading overlay and the exit button. The open
 * flag of the modal comes from ModalController, which wraps the page. Sizes that depend on the
 * window are worked out once, when the module loads.
 */
import { type ReactNode, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { MovingFrame } from '#/platform/motion';
import { AppUIKit } from '#/ui/appKit/AppUIKit';
import { CameraToggle } from '#/ui/appKit/CameraToggle';
import type { IconName } from '#/ui/appKit/icons/Icons';
import { Icons } from '#/ui/appKit/icons/Icons';
import { KzButton } from '#/ui/appKit/KzButton';
import { UserAvatar } from '#/ui/appKit/UserAvatar';

const {
  AnimatedToast,
  BrandBackground,
  Colors,
  createSwiperPositions,
  DarkBadge,
  DateInput,
  Dimensions,
  ExitButton,
  GradientBar,
  GradientPill,
  HeaderBar,
  HeaderBarFlipped,
  HorizontalSwiper,
  Icon,
  LoadingOverlay,
  ModalController,
  OutlineButton,
  PhoneInput,
  PrimaryButton,
  PrimaryButtonText,
  Squircle,
  SwitchButton,
  Text,
  TextInput,
  Toast,
  ToggleButton,
} = AppUIKit;

/**
 * Read once at load, so the swiper, its pages and the gradient bar share one width for as long as
 * the module lives. The style sheet at the end uses it too, which is why it has to be set before
 * that runs.
 */
const WIDTH = Dimensions.get('window').width;
/**
 * Holds one position for each page, and the Page buttons are made from it. The count 3 comes back
 * in Pages as the list of names, the swiper width of WIDTH * 3 and the title, so adding a page
 * means changing them together.
 */
const PAGES = createSwiperPositions(3, WIDTH);
/**
 * For controls that are here to be looked at and pressed, with no result to show.
 */
const noop = () => {};

/**
 * Puts a caption over a group of samples. With `wide` the children lose the side padding of 20 and
 * reach the screen edges, as headers and swipers do in an app; the caption has its own margin of
 * 20 and stays in line with the other sections.
 */
function Section({ title, wide = false, children }: { title: string; wide?: boolean; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <Text
        bold
        uppercase
        size={12}
        lineHeight={16}
        letterSpacing={1.5}
        color={Colors.Grey}
        style={styles.title}
      >
        {title}
      </Text>
      <View style={wide ? styles.wide : styles.content}>{children}</View>
    </View>
  );
}

/**
 * The text fields and the date field are controlled: they show the value held here, and their
 * clear buttons only report a press, so each handler has to empty the value itself. PhoneInput is
 * given no value; `phone` is merely what it reports, and the line below prints it to show the form
 * in which a number is handed over.
 */
function Fields() {
  const [name, setName] = useState('');
  // Starts with text so that a filled field can be compared with the empty ones at once.
  const [place, setPlace] = useState('The old harbour');
  const [phone, setPhone] = useState('');
  const [date, setDate] = useState('');
  return (
    <Section title="Fields">
      <TextInput
        required
        placeholder="username"
        value={name}
        onChangeText={setName}
        onClearButtonPress={() => setName('')}
      />
      <TextInput
        placeholder="name"
        value={place}
        onChangeText={setPlace}
        onClearButtonPress={() => setPlace('')}
      />
      <PhoneInput onChangeText={setPhone} />
      <Text size={12} lineHeight={16} color={Colors.Grey}>{`Handed over as "${phone}"`}</Text>
      <DateInput noFutureDates value={date} onChangeText={setDate} onClearButtonPress={() => setDate('')} />
    </Section>
  );
}

/**
 * Most buttons here show one fixed variant each. The toggle, the phone and email switch and the
 * last pair are live: they hold no state that this component can see, so each press has to flip a
 * value here and pass it back as a prop.
 */
function Buttons() {
  const [follows, setFollows] = useState(false);
  const [onPhone, setOnPhone] = useState(true);
  // The right button of the last pair flips this to disable or enable the left one. Its label
  // names what the next press does, so it reads "Disable" while this is true.
  const [enabled, setEnabled] = useState(true);
  return (
    <Section title="Buttons">
      <PrimaryButton text="NEXT" step={1} totalSteps={2} onPress={noop} />
      <PrimaryButton text="ENTER AR" largeText onPress={noop} />
      <PrimaryButton text="NEXT" disabled onPress={noop} />
      <PrimaryButton text="LOG IN" secondary onPress={noop} />
      <View style={styles.row}>
        <PrimaryButton small onPress={noop} style={{ button: styles.half }}>
          <PrimaryButtonText text="EXPLORE" />
          <GradientPill height={24} style={{ pill: styles.badge }}>
            <Icon name="notes-star" size={12} color={Colors.White} />
          </GradientPill>
        </PrimaryButton>
        <PrimaryButton small secondary text="CANCEL" onPress={noop} style={{ button: styles.half }} />
      </View>
      <View style={styles.row}>
        <ToggleButton
          isActive={follows}
          activeLabel="Following"
          inActiveLabel="Follow"
          onToggle={() => setFollows(!follows)}
        />
        <OutlineButton
          fontSize={12}
          lineHeight={12}
          paddingVertical={12}
          paddingHorizontal={24}
          onPress={noop}
        >
          Edit profile
        </OutlineButton>
        <GradientPill text={12} />
        <GradientPill height={24} text="NEW" />
      </View>
      <SwitchButton
        leftText="Phone"
        rightText="Email"
        onLeftLabel={onPhone}
        onToggle={() => setOnPhone(!onPhone)}
      />
      <View style={styles.row}>
        <KzButton value="Gradient" width={150} disabled={!enabled} />
        <KzButton
          value={enabled ? 'Disable' : 'Enable'}
          width={150}
          backgroundColor="primary"
          onPress={() => setEnabled(!enabled)}
        />
      </View>
    </Section>
  );
}

/**
 * The second header and the gradient bar at the bottom share one progress value, so they can be
 * compared at the same fill. Back, confirm and close of that header all call `advance`; the other
 * headers do nothing when pressed.
 */
function Headers() {
  const [filled, setFilled] = useState(0.25);
  // Steps through 0.25, 0.5, 0.75 and 1, then starts again at 0.25. Quarters have an exact
  // floating-point form, so the sum reaches 1 without a rounding error and the comparison holds at
  // the full bar.
  const advance = () => setFilled(filled >= 1 ? 0.25 : filled + 0.25);
  return (
    <Section title="Headers" wide>
      <HeaderBar title="PROFILE" backCallback={noop} closeCallback={noop} />
      <HeaderBar
        title="NAME"
        showProgress
        percentFilled={filled}
        backCallback={advance}
        confirmText="save"
        confirmCallback={advance}
        closeCallback={advance}
        closeText="CANCEL"
      />
      <HeaderBarFlipped title="EDIT SPACE" closeCallback={noop} backCallback={noop} />
      <HeaderBarFlipped
        title="EDIT"
        closeCallback={noop}
        closeText="Cancel"
        confirmText="done"
        confirmCallback={noop}
      />
      <GradientBar entireWidth={WIDTH} height={6} percentFilled={filled} />
    </Section>
  );
}

/**
 * Shows three pages in a window that is one page wide. `page` is changed from two sides: the
 * swiper reports a new index through onIndexChanged, and the buttons below set it directly. Both
 * paths end in positionIndex, which keeps the title, the swiper and the buttons in agreement.
 */
function Pages() {
  const [page, setPage] = useState(0);
  return (
    <Section title={`Pages to swipe: ${page + 1} of 3`} wide>
      <MovingFrame style={styles.window}>
        <HorizontalSwiper
          positions={PAGES}
          positionIndex={page}
          width={WIDTH * 3}
          height={160}
          duration={300}
          animationThreshold={80}
          onIndexChanged={setPage}
        >
          {({ expandedPct }) => (
            <View style={styles.pages}>
              {['FOLLOWING', 'POPULAR', 'NEWEST'].map((name, index) => {
                // The value of expandedPct at which this page is brightest. It falls as the index
                // rises: 100 for FOLLOWING, 50 for POPULAR and 0 for NEWEST.
                const center = 100 - index * 50;
                // The name fades from 1 at its own centre to 0.2 at the centre of a neighbour, 50
                // away. For POPULAR the range is 0, 50, 100, so a value of 75 gives 0.6. Clamping
                // matters for the outer pages: FOLLOWING has the range 50 to 150, and at 0 its
                // opacity would otherwise run on to -0.6.
                const opacity = expandedPct.interpolate({
                  inputRange: [center - 50, center, center + 50],
                  outputRange: [0.2, 1, 0.2],
                  extrapolate: 'clamp',
                });
                // Each page is exactly WIDTH wide, so the three of them fill the WIDTH * 3 given
                // to the swiper. Only the name fades; the background stays opaque.
                return (
                  <BrandBackground key={name} style={{ width: WIDTH, height: 160 }}>
                    <Animated.View style={{ opacity }}>
                      <Text bold shadow size={24} color={Colors.White}>
                        {name}
                      </Text>
                    </Animated.View>
                  </BrandBackground>
                );
              })}
            </View>
          )}
        </HorizontalSwiper>
      </MovingFrame>
      <View style={[styles.row, styles.content]}>
        {PAGES.map((offset, index) => (
          <OutlineButton
            key={offset}
            fontSize={12}
            lineHeight={12}
            paddingVertical={12}
            paddingHorizontal={20}
            onPress={() => setPage(index)}
          >
            {`Page ${index + 1}`}
          </OutlineButton>
        ))}
      </View>
    </Section>
  );
}

/**
 * The three avatars differ in their props: one has no picture, one has an address and one is
 * marked as loading. The camera button appears at its normal size and, smaller, with an upload
 * under way. The badge and the rounded square sit on the brand background because they are light
 * or translucent pieces meant to be judged against a colour.
 */
function Avatars() {
  return (
    <Section title="People and badges">
      <View style={styles.row}>
        <UserAvatar onPress={noop} />
        <UserAvatar profileUrl="http:nowhere.invalid/picture.png" />
        <UserAvatar loading />
        <CameraToggle open={noop} />
        <CameraToggle small uploadingImage />
      </View>
      <BrandBackground style={styles.brand}>
        <DarkBadge>
          <Icon name="pin" size={14} color={Colors.White} style={styles.badgeIcon} />
          <Text size={14} lineHeight={18} color={Colors.White}>
            Harbour gate
          </Text>
        </DarkBadge>
        <Squircle allSmall style={styles.squircle}>
          <Icon name="back" size={12} color={Colors.Black} />
        </Squircle>
      </BrandBackground>
    </Section>
  );
}

/**
 * Some samples fix a line height and others leave it to Text, so the two can be compared. The
 * words "jumping quickly by" have many letters that reach below the line, and Å reaches high above
 * it, which makes clipped glyphs easy to spot. The last sample nests one Text in another to show a
 * single word that can be pressed inside running text.
 */
function Typography() {
  return (
    <Section title="Text">
      <Text bold size={24} color={Colors.Black}>
        Places you can walk through
      </Text>
      <Text size={18} lineHeight={24} color={Colors.Black}>
        Regular, 18 on 24: a page of 20 spaces, jumping quickly by.
      </Text>
      <Text light size={18} lineHeight={24} color={Colors.Black}>
        Light, 18 on 24: a page of 20 spaces, jumping quickly by.
      </Text>
      <Text size={14} color={Colors.Grey} numberOfLines={1}>
        One tight line that is too long for every phone: jumping quickly by, Ångström
      </Text>
      <Text bold uppercase letterSpacing={2.2} color={Colors.Purple}>
        capitals with air
      </Text>
      <Text size={14} lineHeight={20} color={Colors.Black}>
        A text with a word to press:{' '}
        <Text bold size={14} lineHeight={20} color={Colors.Purple} onPress={noop}>
          @gardener
        </Text>
      </Text>
    </Section>
  );
}

/**
 * The swatches are made from the Colors object itself, so a colour added there appears here
 * without a change. Each entry has to be a value that backgroundColor accepts, and its key serves
 * as both label and React key.
 */
function ColorSwatches() {
  return (
    <Section title="Colours">
      <View style={styles.grid}>
        {Object.entries(Colors).map(([name, value]) => (
          <View key={name} style={styles.cell}>
            <View style={[styles.swatch, { backgroundColor: value }]} />
            <Text size={10} lineHeight={14} color={Colors.GreyDark} numberOfLines={1}>
              {name}
            </Text>
          </View>
        ))}
      </View>
    </Section>
  );
}

/**
 * Object.keys is typed as string[], so the cast is needed to hand the names to Icon. The sheet
 * follows the Icons object, and a new icon turns up here by itself.
 */
function IconSheet() {
  return (
    <Section title="Icons">
      <View style={styles.grid}>
        {(Object.keys(Icons) as IconName[]).map((name) => (
          <View key={name} style={styles.cell}>
            <Icon name={name} size={24} color={Colors.Black} style={styles.icon} />
            <Text size={9} lineHeight={12} color={Colors.GreyDark} numberOfLines={1}>
              {name}
            </Text>
          </View>
        ))}
      </View>
    </Section>
  );
}

/** Gallery of the app UI kit. */
export default function AppKitGallery() {
  // The controller passes its state to a render function, and Page takes from it the open flag and
  // the function that flips it. Page therefore has no modal state of its own.
  return <ModalController modalName="gallery">{(modal) => <Page {...modal} />}</ModalController>;
}

/**
 * Everything that must stay put while the page scrolls is placed after the ScrollView, which also
 * paints it above the sections. The modal is represented by its exit button alone: the same toggle
 * opens it from the outline button and closes it from either one.
 */
function Page({ isOpen, toggleIsOpen }: { isOpen: boolean; toggleIsOpen(): void }) {
  // Flipped by the TOAST button and passed on as `expanded`, so a second press takes the toast
  // away again.
  const [toast, setToast] = useState(false);
  const [waiting, setWaiting] = useState(false);
  return (
    <View style={styles.root}>
      <ScrollView keyboardShouldPersistTaps="handled">
        <Buttons />
        <Fields />
        <Headers />
        <Pages />
        <Avatars />
        <Section title="Over the screen">
          <View style={styles.row}>
            <PrimaryButton
              small
              text="TOAST"
              style={{ button: styles.half }}
              onPress={() => setToast(!toast)}
            />
            <PrimaryButton
              small
              secondary
              text="WAIT"
              style={{ button: styles.half }}
              onPress={() => {
                setWaiting(true);
                // Nothing else on the page sets `waiting` back to false, so this timer is what
                // ends the overlay, 1.5 seconds after the press.
                setTimeout(() => setWaiting(false), 1500);
              }}
            />
          </View>
          <OutlineButton fontSize={12} lineHeight={12} paddingVertical={16} onPress={toggleIsOpen}>
            {isOpen ? 'Close the modal' : 'Open the modal'}
          </OutlineButton>
          <Toast message="No internet connection" />
        </Section>
        <Typography />
        <ColorSwatches />
        <IconSheet />
      </ScrollView>
      <AnimatedToast
        expanded={toast}
        collapseAfter={3000}
        message="The space could not be saved. Please check your connection."
      />
      {isOpen && <ExitButton onPress={toggleIsOpen} />}
      {waiting && <LoadingOverlay expanded />}
    </View>
  );
}

/**
 * Cells are 25% wide, which puts four in a row. The grid sets a rowGap only, because a column gap
 * would leave too little room and push the fourth cell to the next line. The window style has the
 * height of the pages, 160, and must change with them.
 */
const styles = StyleSheet.create({
  root: { flex: 1, backgroundColor: Colors.White },
  section: { paddingTop: 24, paddingBottom: 8 },
  title: { marginHorizontal: 20, marginBottom: 12 },
  content: { paddingHorizontal: 20, gap: 12 },
  wide: { gap: 12 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
  half: { flex: 1 },
  badge: { marginLeft: 8 },
  window: { width: WIDTH, height: 160 },
  pages: { flexDirection: 'row' },
  brand: {
    height: 140,
    borderRadius: 16,
    gap: 12,
    padding: 16,
    alignItems: 'flex-start',
    overflow: 'hidden',
  },
  badgeIcon: { marginRight: 6 },
  squircle: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.White,
  },
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 14 },
  cell: { width: '25%', alignItems: 'center', gap: 4, paddingHorizontal: 2 },
  swatch: { width: 44, height: 44, borderRadius: 12, borderWidth: 1, borderColor: Colors.GreyLight2 },
  icon: { padding: 6 },
});
