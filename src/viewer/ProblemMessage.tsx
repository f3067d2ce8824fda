import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { Text } from '#/ui/appKit/Text';
import { FullLogo } from '#/ui/screens/Logo';
import { getProblemText, type Problem } from './problems';

interface Props {
  problem: Problem;
  isInApp: boolean;
  onRetry(): void;
  onDismiss(): void;
}

/** Shows an error: full-page, or as a banner while the place can still be explored. */
export function ProblemMessage({ problem, isInApp, onRetry, onDismiss }: Props) {
  const { title, detail, retry, isBanner } = getProblemText(problem);
  const canDismiss = isBanner && problem !== 'noLayer';
  // Somebody who follows a dead link may not know the product. The app has its own way out.
  const isDeadEnd = !retry && !isInApp;
  return (
    <View style={isBanner ? styles.banner : styles.page} role="alert" testID={`problem_${problem}`}>
      {isDeadEnd && (
        <View style={styles.logo}>
          <FullLogo size={32} />
        </View>
      )}
      <Text bold size={isBanner ? 16 : 22} lineHeight={28} color={Colors.White} textAlign="center">
        {title}
      </Text>
      <Text size={14} lineHeight={22} color={Colors.White} textAlign="center">
        {detail}
      </Text>
      <View style={styles.buttons}>
        {canDismiss && <Button testID="dismiss_button" label="NOT NOW" onPress={onDismiss} />}
        {isDeadEnd && (
          <Button testID="start_button" label="GO TO PLENORO" onPress={() => window.location.assign('/')} />
        )}
        {!!retry && <Button testID="retry_button" label={retry} onPress={onRetry} />}
      </View>
    </View>
  );
}

function Button({ label, ...props }: { testID: string; label: string; onPress(): void }) {
  return (
    <View style={styles.button}>
      <OutlineButton {...props} color={Colors.White} fontSize={14} lineHeight={24} paddingVertical={9}>
        {label}
      </OutlineButton>
    </View>
  );
}

const styles = StyleSheet.create({
  page: {
    ...StyleSheet.absoluteFill,
    justifyContent: 'center',
    gap: 6,
    padding: 32,
    backgroundColor: '#212336',
  },
  banner: {
    position: 'absolute',
    top: 108,
    alignSelf: 'center',
    width: 330,
    maxWidth: '92%',
    padding: 14,
    borderRadius: 16,
    backgroundColor: 'rgba(20, 21, 34, 0.88)',
  },
  logo: { alignSelf: 'center', marginBottom: 32 },
  buttons: { flexDirection: 'row', justifyContent: 'center', gap: 12, marginTop: 12 },
  button: { minWidth: 140, flexShrink: 1 },
});
