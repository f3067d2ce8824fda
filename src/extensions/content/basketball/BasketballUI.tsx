import { StyleSheet } from 'react-native';
import { ViewStyles } from '#/editor/presets/ExtensionUIKitIndex';
import { Coachmark } from '#/ui/panelKit/Coachmark';
import { KzView } from '#/ui/panelKit/KzView';
import { BasketballInGameUI } from './BasketballInGameUI';
import { BasketballPregameUI } from './BasketballPregameUI';
import type { BasketballUIProps } from './viewParts';

/** Shows the view for the game state. While the hoop is being placed, only a hint covers the camera. */
export function BasketballUI({ extension }: BasketballUIProps) {
  const { gameState } = extension.state;
  if (gameState === 'placing_hoop') {
    return (
      <KzView style={[ViewStyles.extension, styles.hint]}>
        <Coachmark header="AIM AT THE FLOOR" />
      </KzView>
    );
  }
  const View = gameState === 'playing' ? BasketballInGameUI : BasketballPregameUI;
  return <View extension={extension} />;
}

const styles = StyleSheet.create({
  hint: { flexDirection: 'row', paddingBottom: 20 },
});
