import { useContext } from 'react';
import { StyleSheet } from 'react-native';
import { GenericWebView } from '#/app/webview/GenericWebView';
import { URL_LEGAL } from '#/core/constants/links';
import { MovingView } from '#/platform/motion';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Squircle } from '#/ui/appKit/Squircle';
import { DialogView } from '#/ui/DialogView';
import { CloseButton, SHEET_EASING } from '../sheetParts';

const TOP_GAP = 54;

export function CommunityGuidelinesDrawer({ expanded, close }: { expanded: boolean; close: () => void }) {
  const { height } = useContext(DimensionsContext);
  return (
    <MovingView
      property="translateY"
      expanded={expanded}
      valueExpanded={0}
      valueCollapsed={height}
      duration={300}
      easing={SHEET_EASING}
      style={[styles.drawer, { height: height - TOP_GAP }]}
    >
      <Squircle topLarge style={styles.panel}>
        {expanded && (
          <DialogView label="Community Guidelines" onDismiss={close} style={StyleSheet.absoluteFill}>
            <GenericWebView uri={URL_LEGAL.COMMUNITY} testID="communityGuidelines_webview" />
            <CloseButton onPress={close} testID="close_button" color={Colors.White} style={styles.close} />
          </DialogView>
        )}
      </Squircle>
    </MovingView>
  );
}

const styles = StyleSheet.create({
  drawer: { position: 'absolute', bottom: 0, left: 0, right: 0, maxHeight: '100%' },
  panel: { flex: 1, backgroundColor: Colors.Black },
  close: { borderRadius: 24, backgroundColor: 'rgba(9, 16, 43, 0.7)' },
});
