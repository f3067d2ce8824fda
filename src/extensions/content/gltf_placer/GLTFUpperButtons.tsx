import { StyleSheet } from 'react-native';
import { assetUrl } from '#/core/config/assetUrl';
import { ImageButtonPresets } from '#/editor/presets/ExtensionUIKitIndex';
import { Constants } from '#/ui/panelKit/Constants';
import { ImageButton } from '#/ui/panelKit/ImageButton';
import { KzView } from '#/ui/panelKit/KzView';
import { CircularProgressBar } from './CircularProgressBar';

interface GLTFUpperButtonsProps {
  showDeleteButton: boolean;
  showProgressBar: boolean;
  onRequestDeleteSelected: () => void;
  percentFull: number;
}

/** The budget gauge and the delete button. */
export function GLTFUpperButtons(props: GLTFUpperButtonsProps) {
  return (
    <KzView style={styles.row}>
      {props.showProgressBar && (
        <CircularProgressBar percent={props.percentFull} size={Constants.buttonHeight} />
      )}
      {props.showDeleteButton && (
        <ImageButton
          altText="Delete"
          preset={ImageButtonPresets.bordered}
          styleOverrides={DELETE_BUTTON}
          source={assetUrl('spatial-notes/icons/delete.png')}
          onPress={props.onRequestDeleteSelected}
        />
      )}
    </KzView>
  );
}

const DELETE_BUTTON = StyleSheet.create({
  button: { margin: 0 },
  image: { width: Constants.smallIconSize, height: Constants.smallIconSize },
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', height: Constants.buttonHeight, gap: 24 },
});
