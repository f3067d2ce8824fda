import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import type { IconName } from '#/ui/appKit/icons/Icons';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';

/** Apps are white pictograms on a coloured disc; the sheet's own actions are dark on grey. */
const IMAGES = {
  'icon-text': ['comment', '#2fbf5b'],
  'icon-instagram': ['photo', '#e1487f'],
  'icon-twitter': ['hashtag', Colors.Blue2],
  'icon-messenger': ['send', Colors.BluePurple],
  'icon-whatsapp': ['phone', '#1fa873'],
  'icon-more': ['dots', Colors.Purple],
  'icon-copy-link': ['copy-link'],
  'icon-download': ['download'],
  'icon-download-3d': ['layer'],
  'icon-report': ['report'],
  'icon-report-user': ['flag'],
} as const satisfies Record<string, [IconName, string?]>;

export interface IconPresentationalProps {
  onPress: () => void;
  imageSource: keyof typeof IMAGES;
  iconTitle: string;
  loading?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** One share target or action, with a spinner in its place while it runs. */
export function IconPresentational({
  onPress,
  imageSource,
  iconTitle,
  loading,
  style,
  testID,
}: IconPresentationalProps) {
  const [name, color] = IMAGES[imageSource];
  return (
    <Touchable
      onPress={() => onPress()}
      disabled={loading}
      state={{ busy: loading }}
      style={[styles.column, style]}
      testID={testID}
    >
      {loading ? (
        <ActivityIndicator aria-label="Loading" size="large" color={Colors.BlueLight} style={styles.disc} />
      ) : (
        <View style={[styles.disc, { backgroundColor: color ?? Colors.GreyLight2 }]}>
          <Icon name={name} size={22} color={color ? Colors.White : Colors.Black} />
        </View>
      )}
      <Text compact size={12} lineHeight={15} color={Colors.Black} textAlign="center">
        {iconTitle}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  column: { width: 68, alignItems: 'center', gap: 8 },
  disc: { width: 48, height: 48, borderRadius: 24, alignItems: 'center', justifyContent: 'center' },
});
