import { useContext } from 'react';
import { FlatList, Pressable, StyleSheet, Switch, View } from 'react-native';
import type { FlagSetting } from '#/core/flags/FlagsManager';
import type { FlagValue } from '#/core/flags/makeFlag';
import { getSourceDescription, SettingSources } from '#/core/flags/SettingSources';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { Text } from '#/ui/appKit/Text';
import { FlagTextField } from './FlagTextField';

interface Overrides {
  set(value: FlagValue): void;
  clear(): void;
}

interface Props {
  updateAvailable: boolean;
  reload: () => void;
  checkForUpdate: () => void;
  flagsSettings: Readonly<Record<string, FlagSetting>>;
  overrides: Readonly<Record<string, Overrides>>;
  goBack: () => void;
}

interface RowProps {
  name: string;
  setting: FlagSetting;
  overrides: Overrides;
}

/** In a browser, the thumb of an active switch has a separate colour prop. */
const THUMB = { thumbColor: Colors.White, activeThumbColor: Colors.White };

function Row({ name, setting: { value, source }, overrides }: RowProps) {
  return (
    <View style={styles.row}>
      <View style={styles.line}>
        {/* The switch alone is hard to hit. */}
        <Pressable
          accessible={false}
          tabIndex={-1}
          disabled={typeof value !== 'boolean'}
          onPress={() => overrides.set(!value)}
          style={styles.name}
        >
          <Text size={15} lineHeight={20} color={Colors.Black}>
            {name}
          </Text>
          <Text size={12} lineHeight={16} color={Colors.Grey}>
            {getSourceDescription(source)}
          </Text>
        </Pressable>
        {source === SettingSources.OVERRIDE && (
          <OutlineButton
            testID={`reset_${name}`}
            onPress={overrides.clear}
            fontSize={11}
            lineHeight={14}
            paddingHorizontal={12}
            paddingVertical={6}
          >
            RESET
          </OutlineButton>
        )}
        {typeof value === 'boolean' && (
          <Switch
            testID={`flag_${name}`}
            accessibilityLabel={name}
            value={value}
            onValueChange={overrides.set}
            trackColor={{ false: Colors.GreyMediumLight, true: Colors.Purple }}
            {...THUMB}
          />
        )}
      </View>
      {typeof value === 'string' && <FlagTextField name={name} value={value} onChange={overrides.set} />}
    </View>
  );
}

/** Lists all flags, and the over-the-air update controls. */
export function FlagsPresentational(props: Props) {
  const { updateAvailable, flagsSettings, overrides } = props;
  const { availableHeight, safeAreaBottomInset } = useContext(DimensionsContext);
  const names = Object.keys(flagsSettings)
    .filter((name) => typeof flagsSettings[name]?.value !== 'number')
    .sort();
  return (
    <View style={[styles.screen, { maxHeight: availableHeight }]}>
      <HeaderBar title="Advanced" closeCallback={props.goBack} />
      <View style={[styles.line, styles.update]}>
        <Text size={15} lineHeight={20} color={Colors.Black}>
          {updateAvailable ? 'OTA Update Available' : 'No OTA Updates'}
        </Text>
        <OutlineButton
          testID="update_button"
          onPress={updateAvailable ? props.reload : props.checkForUpdate}
          fontSize={13}
          lineHeight={18}
          paddingHorizontal={16}
          paddingVertical={8}
        >
          {updateAvailable ? 'Reload' : 'Check for Updates'}
        </OutlineButton>
      </View>
      <FlatList
        data={names}
        keyExtractor={(name) => name}
        extraData={flagsSettings}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ paddingBottom: 24 + safeAreaBottomInset }}
        renderItem={({ item: name }) => (
          <Row
            name={name}
            setting={flagsSettings[name] as FlagSetting}
            overrides={overrides[name] as Overrides}
          />
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.White },
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  update: {
    justifyContent: 'space-between',
    paddingHorizontal: 20,
    paddingVertical: 12,
    backgroundColor: Colors.GreyLight,
  },
  row: {
    gap: 8,
    paddingHorizontal: 20,
    paddingVertical: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Colors.GreyMediumLight,
  },
  name: { flex: 1 },
});
