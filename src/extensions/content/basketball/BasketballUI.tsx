import { BasketballInGameUI } from './BasketballInGameUI';
import { BasketballPregameUI } from './BasketballPregameUI';
import type { BasketballUIProps } from './viewParts';

/** Shows the view for the game state. While the hoop is being placed, nothing covers the camera. */
export function BasketballUI({ extension }: BasketballUIProps) {
  const { gameState } = extension.state;
  if (gameState === 'placing_hoop') return null;
  const View = gameState === 'playing' ? BasketballInGameUI : BasketballPregameUI;
  return <View extension={extension} />;
}
