import { useContext } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import { MovingFrame, MovingView } from '#/platform/motion';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Squircle } from '#/ui/appKit/Squircle';
import { DialogView } from '#/ui/DialogView';
import { ErrorRow } from '#/ui/listRows';
import { loadLater } from '#/ui/loadLater';
import { DraggableDrawer } from '#/ui/mobile/DraggableDrawer';
import { LargeSpinner, SHEET_EASING, sheetStyles } from '../sheetParts';
import { type CommentsActions, CommentsController } from './CommentsController';

/** How much of the window stays uncovered, below the safe area. */
const TOP_GAP = 132;

const Content = loadLater(async () => (await import('./CommentsContent')).CommentsContent, {
  loading: () => <LargeSpinner style={styles.fill} />,
  offline: (retry) => (
    <View style={styles.fill}>
      <ErrorRow onRetry={retry} />
    </View>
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

function Drawer({ id, target, isOpen = false, ...actions }: CommentsProps & CommentsActions) {
  const analytics = useContext(AnalyticsContext);
  const { height, safeAreaTopInset } = useContext(DimensionsContext);
  const top = TOP_GAP + safeAreaTopInset;
  const { close } = actions;
  return (
    <MovingFrame style={sheetStyles.overlay}>
      <MovingView
        property="opacity"
        expanded={isOpen}
        valueExpanded={0.4}
        valueCollapsed={0}
        duration={200}
        easing={SHEET_EASING}
        style={styles.dim}
      />
      {isOpen && (
        <Pressable
          role="button"
          aria-label="Close comments"
          tabIndex={-1}
          onPress={close}
          style={StyleSheet.absoluteFill}
        />
      )}
      <DialogView
        label="Comments"
        isOpen={isOpen}
        onDismiss={close}
        style={[sheetStyles.overlay, { top, justifyContent: 'flex-end' }]}
      >
        <DraggableDrawer
          expanded={isOpen}
          topExpanded={0}
          topCollapsed={height - top}
          disableDrag
          toggleOnTap={false}
          onWillCollapse={close}
          onCollapsed={close}
        >
          <Squircle topLarge style={styles.drawer}>
            <AnalyticsHelper analytics={analytics} screenName="comments_screen" trace="true" />
            {isOpen && <Content key={id} id={id} target={target} {...actions} keyboardVerticalOffset={top} />}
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
  dim: { position: 'absolute', inset: 0, backgroundColor: Colors.BlackTrue, pointerEvents: 'none' },
  drawer: { flex: 1, justifyContent: 'flex-end', backgroundColor: '#FAFAFA' },
});
