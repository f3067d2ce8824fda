import { useContext } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useBackButton } from '#/app/navigation/useBackButton';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import { MovingFrame } from '#/platform/motion';
import { inertProps } from '#/ui/accessibilityProps';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Squircle } from '#/ui/appKit/Squircle';
import { DialogView } from '#/ui/DialogView';
import { ErrorRow } from '#/ui/listRows';
import { loadLater } from '#/ui/loadLater';
import { DraggableDrawer } from '#/ui/mobile/DraggableDrawer';
import { useBackdropPress } from '#/ui/useBackdropPress';
import { LargeSpinner, SheetShade, sheetStyles, useSheetContent } from '../sheetParts';
import { type CommentsActions, CommentsController } from './CommentsController';
import { CommentsHeader } from './CommentsHeader';

/** How much of the window stays uncovered, below the safe area, unless the drawer needs it. */
const TOP_GAP = 132;
const MIN_TOP_GAP = 16;
const MIN_DRAWER_HEIGHT = 400;

const Content = loadLater(async () => (await import('./CommentsContent')).CommentsContent, {
  loading: ({ close }) => (
    <>
      <CommentsHeader close={close} />
      <LargeSpinner style={styles.fill} />
    </>
  ),
  offline: (retry, { close }) => (
    <>
      <CommentsHeader close={close} />
      <View style={styles.fill}>
        <ErrorRow onRetry={retry} />
      </View>
    </>
  ),
});

export interface CommentsProps {
  /** The id of the space. */
  id: string;
  target: 'SPACE';
  /** May be called several times for one closing. */
  close: () => void;
  isOpen?: boolean;
}

const Backdrop = ({ close }: { close: () => void }) => (
  <Pressable
    role="button"
    aria-label="Close comments"
    tabIndex={-1}
    onPress={useBackdropPress(close)}
    style={StyleSheet.absoluteFill}
  />
);

function Drawer({ id, target, isOpen = false, ...actions }: CommentsProps & CommentsActions) {
  const analytics = useContext(AnalyticsContext);
  const { height, safeAreaTopInset } = useContext(DimensionsContext);
  const gap = Math.max(MIN_TOP_GAP, Math.min(TOP_GAP, height - safeAreaTopInset - MIN_DRAWER_HEIGHT));
  const top = gap + safeAreaTopInset;
  const { close } = actions;
  useBackButton(close, isOpen);
  const { content, onClosed } = useSheetContent(
    isOpen,
    <Content key={id} id={id} target={target} {...actions} keyboardVerticalOffset={top} />,
  );
  return (
    <MovingFrame style={sheetStyles.overlay}>
      <SheetShade isOpen={isOpen} />
      {isOpen && <Backdrop close={close} />}
      <DialogView
        label="Comments"
        isOpen={isOpen}
        onDismiss={close}
        {...inertProps(!isOpen)}
        style={[sheetStyles.overlay, { top, justifyContent: 'flex-end' }]}
      >
        <DraggableDrawer
          expanded={isOpen}
          topExpanded={0}
          topCollapsed={height - top}
          disableDrag
          toggleOnTap={false}
          onWillCollapse={close}
          onCollapsed={() => {
            close();
            onClosed();
          }}
        >
          <Squircle topLarge style={styles.drawer}>
            <AnalyticsHelper analytics={analytics} screenName="comments_screen" trace="true" />
            {content}
          </Squircle>
        </DraggableDrawer>
      </DialogView>
    </MovingFrame>
  );
}

/** The comments drawer of a space. It covers its parent while open. */
export function Comments(props: CommentsProps) {
  return (
    <CommentsController close={props.close}>
      {(actions) => <Drawer {...props} {...actions} />}
    </CommentsController>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1, justifyContent: 'center' },
  drawer: { flex: 1, justifyContent: 'flex-end', backgroundColor: '#FAFAFA' },
});
