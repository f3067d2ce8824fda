import { useContext } from 'react';
import { StyleSheet } from 'react-native';
import { GenericWebView } from '#/app/webview/GenericWebView';
import { URL_LEGAL } from '#/core/constants/links';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { CloseButton, SlidingSheet } from '../sheetParts';

const TOP_GAP = 54;

export function CommunityGuidelinesDrawer({ expanded, close }: { expanded: boolean; close: () => void }) {
  const { height } = useContext(DimensionsContext);
  return (
    <SlidingSheet
      label="Community Guidelines"
      isOpen={expanded}
      onDismiss={close}
      height={height - TOP_GAP}
      style={styles.drawer}
      panelStyle={styles.panel}
    >
      <GenericWebView uri={URL_LEGAL.COMMUNITY} testID="communityGuidelines_webview" />
      <CloseButton onPress={close} testID="close_button" color={Colors.White} style={styles.close} />
    </SlidingSheet>
  );
}

const styles = StyleSheet.create({
  drawer: { maxHeight: '100%' },
  panel: { backgroundColor: Colors.Black },
  close: { borderRadius: 24, backgroundColor: 'rgba(9, 16, 43, 0.7)' },
});
