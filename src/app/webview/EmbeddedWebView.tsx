/*
 * Shows a web page in a drawer that slides over the current screen. The parent decides through the
 * props whether it is open; a dismissal here only calls close, and the drawer goes down once the
 * parent has changed those props. A separate copy of the URL keeps the page loaded during the
 * slide, and the end of the collapse brings that copy back in line with the prop. The loading,
 * failure and blank-page notices are small components handed to the web view.
 */
import { useState } from 'react';
import { ActivityIndicator, Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { AnalyticsTracker } from '#/app/services/AnalyticsTracker';
import { device } from '#/platform/device';
import { links } from '#/platform/links';
import { WebView } from '#/platform/webView';
import { isHttpUrl } from '#/platform/webView/isHttpUrl';
import { ChannelLogger } from '#/runtime/logging/log';
import { inertProps } from '#/ui/accessibilityProps';
import { AnimatedContainer } from '#/ui/appKit/AnimatedContainer';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { useWindowSize } from '#/ui/appKit/useWindowSize';
import { DialogView } from '#/ui/DialogView';
import { DraggableDrawer } from '#/ui/mobile/DraggableDrawer';
import { KeyboardSpacer } from '#/ui/panelKit/KeyboardSpacer';
import { useBackButton } from '../navigation/useBackButton';
import { RetryButton } from './RetryButton';

const log = new ChannelLogger('webview');

/**
 * Height left free above the drawer, where the dimmed screen stays visible. A window 800 high
 * gives a drawer area of 728.
 */
const TOP_GAP = 72;
const HANDLE_HEIGHT = 100;

interface Props {
  /** Empty when there is no page to show. */
  url: string;
  /** Called when the user dismisses the page. The parent then clears the URL. */
  close: () => void;
  /**
   * Adds a close button inside the drawer, above the page. Pressing the area outside the drawer
   * closes it either way.
   */
  defaultCloseButton?: boolean;
  /**
   * When set, it alone decides whether the drawer is open. True with an empty URL opens the drawer
   * without a page.
   */
  isOpenOverride?: boolean;
  /**
   * Applied to the web page after its default style, so it can override that.
   */
  style?: StyleProp<ViewStyle>;
}

/** A web page in a drawer over the screen. */
export function EmbeddedWebView({ url, close, defaultCloseButton = false, isOpenOverride, style }: Props) {
  const { height } = useWindowSize();
  // An explicit false must keep the drawer closed even when there is a URL, which is why this
  // tests for a missing value and not a falsy one.
  const isOpen = isOpenOverride ?? url !== '';
  // The page stays while the drawer slides down. Then it is unloaded, so that its media stops playing.
  const [shownUrl, setShownUrl] = useState(url);
  // Setting state during render makes React render again before it shows the result, so a new URL
  // does not first appear with the old page. The comparison ends the repetition. Going from page A
  // to page B switches at once, while going from B to an empty URL keeps B until onCollapsed.
  if (url && url !== shownUrl) setShownUrl(url);
  // The component stays mounted while closed, so the hook is told whether the drawer is open.
  useBackButton(close, isOpen);
  // The tree also stays mounted while closed, so that the backdrop and drawer can animate; until
  // it opens again it is inert and hidden from assistive technology. The full-size Pressable
  // exists only while open, or it would cover the screen beneath. It comes before the drawer area,
  // so the drawer lies on top and keeps its own presses. onCollapsed copies the url prop, which is
  // empty once the parent has cleared it, and that removes the web view.
  return (
    <DialogView
      label="Web page"
      isOpen={isOpen}
      onDismiss={close}
      aria-hidden={!isOpen}
      {...inertProps(!isOpen)}
      style={styles.screen}
    >
      <AnimatedContainer
        property="opacity"
        expanded={isOpen}
        valueExpanded={0.4}
        valueCollapsed={0}
        duration={200}
        pointerEvents="none"
        style={styles.backdrop}
      />
      {isOpen && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Close"
          onPress={close}
          style={StyleSheet.absoluteFill}
        />
      )}
      <View style={[styles.drawerArea, { height: height - TOP_GAP }]}>
        <DraggableDrawer
          expanded={isOpen}
          topExpanded={0}
          topCollapsed={height}
          disableDrag
          draggableHeaderHeight={HANDLE_HEIGHT}
          // The drawer also reports moves that its parent requested.
          onWillCollapse={() => isOpen && close()}
          onCollapsed={() => setShownUrl(url)}
        >
          <View style={styles.panel}>
            <AnalyticsTracker screenName="embedded_web_view" trace="true" />
            {defaultCloseButton && (
              <Touchable testID="close_web_view" onPress={close} style={styles.close}>
                <Text bold size={14} lineHeight={20} color={Colors.Purple}>
                  close (x)
                </Text>
              </Touchable>
            )}
            {!!shownUrl && (
              <WebView
                uri={shownUrl}
                loading={<Loading />}
                renderError={(_, retry) => <LoadError retry={retry} />}
                blankPageHint={isHttpUrl(shownUrl) && <OpenInBrowser url={shownUrl} />}
                style={[styles.page, style]}
              />
            )}
            {/* The iPhone app's web view makes room itself. */}
            {!!shownUrl && device.os !== 'ios' && <KeyboardSpacer />}
          </View>
        </DraggableDrawer>
      </View>
    </DialogView>
  );
}

/**
 * The notice style pins this to the edges of its container, so it does not take space from the
 * page in the layout.
 */
function Loading() {
  return (
    <View style={styles.notice}>
      <ActivityIndicator aria-label="Loading" size="large" color={Colors.Purple} />
    </View>
  );
}

/**
 * The web view supplies retry through renderError. The error itself is dropped there, so the text
 * is the same for any failure.
 */
function LoadError({ retry }: { retry(): void }) {
  return (
    <View style={styles.notice}>
      <Text size={16} lineHeight={24} color={Colors.GreyDark} textAlign="center">
        {"We couldn't load this page.\nPlease check your network connection."}
      </Text>
      <RetryButton onPress={retry} />
    </View>
  );
}

/**
 * Offered as the blank-page hint only for URLs that isHttpUrl accepts.
 */
function OpenInBrowser({ url }: { url: string }) {
  // The catch turns a failed open into a logged warning. Nothing here waits for the promise, so
  // without it the rejection would go unhandled.
  const open = () =>
    links.open(url).catch((error) => log.warn('Failed to open a page in the browser', error));
  return (
    <View style={styles.hint}>
      <Text size={14} lineHeight={20} color={Colors.GreyDark}>
        Page not showing?
      </Text>
      <Touchable testID="open_in_browser" onPress={open} style={styles.close}>
        <Text bold size={14} lineHeight={20} color={Colors.Purple}>
          OPEN IN BROWSER
        </Text>
      </Touchable>
    </View>
  );
}

/**
 * With box-none, the screen and drawerArea boxes take no presses themselves, so presses beside
 * their children reach what lies beneath. The panel clips its content to the rounded top corners.
 * The page takes the height left by its siblings, so it shrinks as the keyboard spacer grows.
 */
const styles = StyleSheet.create({
  screen: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'box-none' },
  backdrop: { backgroundColor: Colors.BlackTrue },
  drawerArea: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    pointerEvents: 'box-none',
  },
  panel: {
    flex: 1,
    overflow: 'hidden',
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    backgroundColor: Colors.GreyLight,
  },
  close: { height: 48, alignItems: 'center', justifyContent: 'center' },
  page: { flex: 1, backgroundColor: Colors.White },
  hint: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 20,
    backgroundColor: Colors.GreyLight,
  },
  notice: {
    ...StyleSheet.absoluteFill,
    padding: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.GreyLight,
  },
});
