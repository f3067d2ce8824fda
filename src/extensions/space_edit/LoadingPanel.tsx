import { StyleSheet } from 'react-native';
import { ViewStyles } from '#/editor/presets/ViewStyles';
import { KzView } from '#/ui/panelKit/KzView';
import { Spinner } from '#/ui/panelKit/Spinner';
import { PanelShade } from './PanelShade';

/** Takes a tool's place while its part of the space's record is being read. */
export const LoadingPanel = () => (
  <KzView style={[ViewStyles.extension, styles.panel]}>
    <PanelShade height={160} />
    <Spinner />
  </KzView>
);

const styles = StyleSheet.create({
  panel: { alignItems: 'center', paddingBottom: 28 },
});
