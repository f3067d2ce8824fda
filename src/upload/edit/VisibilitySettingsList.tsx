import { StyleSheet, View } from 'react-native';
import { useBackButton } from '#/app/navigation/useBackButton';
import type { Privacy } from '#/data/schema';
import { privacySettings } from '#/data/spaces/privacySettings';
import { Colors } from '#/ui/appKit/Colors';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { Icon } from '#/ui/appKit/icons/Icon';
import type { IconName } from '#/ui/appKit/icons/Icons';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';

interface Props {
  privacy: Privacy | undefined;
  onChange(privacy: Privacy): void;
  onBack(): void;
}

export function VisibilitySettingsList({ privacy, onChange, onBack }: Props) {
  useBackButton(onBack);
  return (
    <View style={styles.screen}>
      <HeaderBar title="Visibility Setting" backCallback={() => onBack()} />
      {privacySettings.map(({ id, icon, title, description }) => {
        const selected = id === privacy;
        return (
          <Touchable
            key={id}
            testID={`visibility_${id}`}
            state={{ selected }}
            onPress={() => onChange(id)}
            style={styles.row}
          >
            <Icon name={icon as IconName} size={20} color={Colors.Black} />
            <View style={styles.texts}>
              <Text bold size={16} lineHeight={20} color={Colors.Black}>
                {title}
              </Text>
              <Text size={12} lineHeight={17} color={Colors.Grey}>
                {description}
              </Text>
            </View>
            <View style={styles.state}>
              {selected && <Icon name="check-14" size={12} color={Colors.Purple} />}
              <Text bold size={14} lineHeight={20} color={selected ? Colors.Purple : Colors.Grey}>
                {selected ? '\u00a0 Selected' : 'Select'}
              </Text>
            </View>
          </Touchable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.White },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    marginHorizontal: 24,
    paddingVertical: 20,
    borderBottomWidth: 1,
    borderBottomColor: Colors.GreyLight,
  },
  texts: { flex: 1, gap: 2 },
  state: { width: 84, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
});
