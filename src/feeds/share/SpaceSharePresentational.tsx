import { useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { MovingFrame, MovingView } from '#/platform/motion';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { SHEET_EASING, SheetShade, SheetToast, SlidingSheet, sheetStyles, TouchBlocker } from '../sheetParts';
import { CommunityGuidelinesDrawer } from './CommunityGuidelinesDrawer';
import type { SpaceShareState } from './SpaceShareController';
import { MeshPage, ReportPage, SharePage } from './sharePages';

const HEIGHT = 378;
const MESH_HEIGHT = 504;
const MOTION = { duration: 300, easing: SHEET_EASING };

const NOTIFICATIONS = {
  SUCCESS: { color: 'rgba(9, 16, 43, 0.5)', timeout: 1000 },
  WARNING: { color: Colors.Purple, timeout: 2000 },
  ERROR: { color: Colors.Pink, timeout: 1000 },
};

/** Two pages side by side. Mounted anew at each opening, so the sheet always opens on the first. */
function Pages({ sheet }: { sheet: SpaceShareState }) {
  const { width, safeAreaBottomInset } = useContext(DimensionsContext);
  const [isReporting, setReporting] = useState(false);
  const [hasLeftSharePage, setLeftSharePage] = useState(false);
  const { isSharingMesh } = sheet;
  const page = { width, paddingBottom: Math.max(12, safeAreaBottomInset) };
  return (
    <MovingFrame style={styles.fill}>
      <MovingView
        {...MOTION}
        property="translateX"
        expanded={isReporting || isSharingMesh}
        valueExpanded={-width}
        valueCollapsed={0}
        onAnimationComplete={() => setLeftSharePage(isReporting)}
        style={[styles.pages, { width: 2 * width }]}
      >
        <View style={page}>
          {/* Out of sight it must not take the keyboard focus. */}
          {!isSharingMesh && !hasLeftSharePage && (
            <SharePage
              sheet={sheet}
              onReport={(kind) => {
                sheet.onShowReportContainer(kind);
                setReporting(true);
              }}
            />
          )}
        </View>
        <View style={page}>
          {isSharingMesh ? <MeshPage sheet={sheet} /> : isReporting && <ReportPage sheet={sheet} />}
        </View>
      </MovingView>
    </MovingFrame>
  );
}

export function SpaceSharePresentational(sheet: SpaceShareState) {
  const { inShare, notification } = sheet;
  const height = sheet.isSharingMesh ? MESH_HEIGHT : HEIGHT;
  return (
    <MovingFrame style={sheetStyles.overlay}>
      <SheetShade isOpen={inShare} color={Colors.Black} />
      {inShare && <TouchBlocker />}
      <SlidingSheet
        label="Share"
        isOpen={inShare}
        onDismiss={sheet.close}
        height={height}
        testID="custom_share_sheet"
      >
        <Pages sheet={sheet} />
      </SlidingSheet>
      {notification && (
        <SheetToast
          key={notification.key}
          {...NOTIFICATIONS[notification.type]}
          message={notification.message}
          bottom={height - 30}
          onHidden={() => sheet.resetNotificationState(true)}
        />
      )}
      <CommunityGuidelinesDrawer
        expanded={sheet.isCommunityStandardsDrawerOpened}
        close={sheet.closeCommunityStandardsDrawer}
      />
    </MovingFrame>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  pages: { flex: 1, flexDirection: 'row' },
});
