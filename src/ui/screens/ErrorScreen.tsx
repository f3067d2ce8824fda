import { useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { getEarlyPlayer } from '#/platform/video/getEarlyPlayer';
import { BrandBackground } from '#/ui/appKit/BrandBackground';
import { Colors } from '#/ui/appKit/Colors';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { Text } from '#/ui/appKit/Text';
import { Logo } from './Logo';

interface Button {
  id: string;
  text: string;
  onPress: () => void;
}

interface Props {
  title?: string | null;
  subTitle?: string | null;
  buttons?: readonly Button[];
}

/** Shows a blocking error and the actions the user can take. */
export function ErrorScreen({ title, subTitle, buttons = [] }: Props) {
  useLayoutEffect(() => getEarlyPlayer()?.close(), []);
  return (
    <BrandBackground>
      {!!title && (
        <Text bold size={24} lineHeight={30} color={Colors.White} textAlign="center" style={styles.title}>
          {title}
        </Text>
      )}
      {!!subTitle && (
        <Text size={14} lineHeight={24} color={Colors.White} textAlign="center" style={styles.subTitle}>
          {subTitle}
        </Text>
      )}
      <View style={styles.buttons}>
        {buttons.map(({ id, text, onPress }) => (
          <OutlineButton
            key={id}
            testID={id}
            onPress={onPress}
            color={Colors.White}
            fontSize={14}
            lineHeight={24}
            paddingVertical={11}
          >
            {text}
          </OutlineButton>
        ))}
      </View>
      <View style={styles.logo}>
        <Logo size={36} />
      </View>
    </BrandBackground>
  );
}

const styles = StyleSheet.create({
  title: { marginHorizontal: 36 },
  subTitle: { width: 222, marginTop: 12 },
  buttons: { alignSelf: 'stretch', marginHorizontal: 72, marginTop: 32, gap: 14 },
  logo: { position: 'absolute', bottom: 58 },
});
