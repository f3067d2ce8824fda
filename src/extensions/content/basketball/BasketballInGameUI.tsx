import { StyleSheet } from 'react-native';
import { KzTouchableOpacity } from '#/ui/panelKit/KzTouchableOpacity';
import { KzView } from '#/ui/panelKit/KzView';
import { MAX_PLAYERS } from './constants';
import { getNumPlayersPlaying, getPlayerName, getPlayerScore } from './scores';
import { Backdrop, type BasketballUIProps, GameText, OVERHANG, Panel } from './viewParts';

/** The score board and the ball button. */
export function BasketballInGameUI({ extension }: BasketballUIProps) {
  const { players } = extension.state;
  const slots = [...Array(Math.min(getNumPlayersPlaying(players), MAX_PLAYERS)).keys()];
  return (
    <Panel height={0.4}>
      {slots.map((slot) => (
        <ScorePanel
          key={slot}
          slot={slot}
          name={getPlayerName(players, slot)}
          score={getPlayerScore(players, slot)}
        />
      ))}
      <KzView stopEventPropagation style={styles.ball}>
        <KzTouchableOpacity
          aria-label="Shoot"
          activeOpacity={0.6}
          style={styles.fill}
          onPress={() => extension.shootBall()}
        >
          <Backdrop name="inGameBall" />
        </KzTouchableOpacity>
      </KzView>
    </Panel>
  );
}

function ScorePanel({ slot, name, score }: { slot: number; name: string; score: number }) {
  const isLeft = slot % 2 === 0;
  return (
    <KzView
      role="status"
      aria-label={`${name}: ${score}`}
      pointerEvents="none"
      style={[styles.score, isLeft ? styles.left : styles.right, slot < 2 ? styles.upper : styles.lower]}
    >
      <Backdrop name={isLeft ? 'inGameLeftScoreOrange' : 'inGameRightScoreGreen'} resizeMode="stretch" />
      <GameText isOutlined fontSize={20}>
        {name}
      </GameText>
      <GameText isOutlined fontSize={35}>
        {String(score)}
      </GameText>
    </KzView>
  );
}

const styles = StyleSheet.create({
  score: { position: 'absolute', width: '27.5%', height: '22.5%', justifyContent: 'center', paddingTop: 6 },
  left: { left: 0 },
  right: { right: 0 },
  upper: { top: '5%' },
  lower: { top: '30%' },
  // Translucent, since the rim is behind it on an upward shot.
  ball: { position: 'absolute', opacity: 0.7, bottom: -OVERHANG, width: '45%', height: '45%' },
  fill: { flex: 1 },
});
