import { useContext } from 'react';
import { View } from 'react-native';
import { AuthContext } from '#/app/contexts/AuthContext';
import type { ScreenProps } from '#/core/types/Navigator';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { PlaceholderScreen } from './PlaceholderScreen';

/** Stands for the settings: people can leave from here. */
export function SessionPlaceholder(props: ScreenProps & { name: string }) {
  const { logout, deleteAccount } = useContext(AuthContext);
  const button = { fontSize: 14, lineHeight: 20, paddingVertical: 10 };
  return (
    <View style={{ flex: 1 }}>
      <PlaceholderScreen {...props} />
      <OutlineButton {...button} testID="logout_button" onPress={logout}>
        LOGOUT
      </OutlineButton>
      <OutlineButton
        {...button}
        testID="delete_account_button"
        onPress={() => deleteAccount({ feedback: '' })}
      >
        DELETE ACCOUNT
      </OutlineButton>
    </View>
  );
}
