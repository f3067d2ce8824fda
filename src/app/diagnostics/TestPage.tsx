import { StyleSheet, View } from 'react-native';
import { OXLBridge } from '#/platform/ar';
import { OxlError } from '#/runtime/errors/OxlError';
import { KzButton } from '#/ui/appKit/KzButton';

const MESSAGE = 'This is a test error';

/** Deliberately uncaught failures, for testing crash and error reporting. */
const FAILURES: Record<string, () => void> = {
  'throw new Error()'() {
    throw new Error(MESSAGE);
  },
  'throw new OxlError()'() {
    throw new OxlError(MESSAGE);
  },
  async 'reject promise'() {
    throw new Error('This is a rejected promise');
  },
  'use undefined'() {
    (undefined as unknown as { call(): void }).call();
  },
  'Reject native promise'() {
    OXLBridge.rejectNativePromise().catch((error) => {
      setTimeout(() => {
        throw error;
      }, 10);
    });
  },
  'Throw native exception': () => OXLBridge.throwNativeException(),
};

export function TestPage() {
  return (
    <View style={styles.page}>
      {Object.entries(FAILURES).map(([title, fail]) => (
        <KzButton key={title} value={title} width="100%" onPress={fail} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ page: { padding: 16 } });
