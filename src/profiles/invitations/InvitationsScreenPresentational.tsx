import { ActivityIndicator, ScrollView, StyleSheet, View } from 'react-native';
import type { MoreCodesRequestStatus } from '#/data/schema';
import type { RegistrationCode } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { ErrorRow } from '#/ui/listRows';
import { HeaderPage } from '../HeaderPage';
import { RowButton } from './RowButton';

interface CodeActions {
  shareCode(code: string): void;
  goToUserProfile(id: string): void;
}

function CodeControl({ code, shareCode, goToUserProfile }: CodeActions & { code: RegistrationCode }) {
  const { id, shareStatus, usedBy } = code;
  if (!shareStatus || shareStatus === 'NOT_SHARED') {
    return <RowButton text="SHARE" testID="share_code_button" onPress={() => shareCode(id)} />;
  }
  if (shareStatus !== 'SHARED') return null;
  if (!usedBy?.username) {
    return (
      <Text testID="shared_code_text" bold size={14} color={Colors.Pink}>
        Shared
      </Text>
    );
  }
  return (
    <View testID="claimed_code_text" style={styles.claimed}>
      <Text compact bold size={14} lineHeight={20} color={Colors.Grey}>
        {'Claimed by\u00a0'}
      </Text>
      <Touchable hitSlop={12} onPress={() => goToUserProfile(usedBy.id)} style={styles.shrink}>
        <Text compact bold size={14} lineHeight={20} color={Colors.Pink} numberOfLines={1}>
          {`@${usedBy.username}`}
        </Text>
      </Touchable>
    </View>
  );
}

function CodeRow(props: CodeActions & { code: RegistrationCode }) {
  const { id, shareStatus, usedBy } = props.code;
  const isShared = shareStatus === 'SHARED';
  return (
    <View style={[styles.row, styles.codeRow]}>
      <Text
        compact
        selectable
        size={16}
        color={isShared ? Colors.Grey : Colors.Black}
        style={isShared && usedBy && styles.used}
      >
        {id}
      </Text>
      <CodeControl {...props} />
    </View>
  );
}

function MoreCodesRow({ status, onPress }: { status?: MoreCodesRequestStatus | null; onPress(): void }) {
  const isRequested = status === 'REQUESTED';
  const color = status === 'NOT_REQUESTABLE' ? Colors.Grey : Colors.BrightPurple;
  return (
    <Touchable
      testID="request_more_codes_btn"
      disabled={status !== 'REQUESTABLE'}
      onPress={onPress}
      style={styles.row}
    >
      <Icon name={isRequested ? 'check-14' : 'add-new'} size={14} color={color} />
      <Text bold size={14} color={color}>
        {isRequested ? 'More Codes Requested' : 'Request More Codes'}
      </Text>
    </Touchable>
  );
}

interface Props extends CodeActions {
  codes: RegistrationCode[];
  moreCodesStatus?: MoreCodesRequestStatus | null;
  loading: boolean;
  error?: Error;
  refetch(): void;
  requestMoreCodes(): void;
  goBack(): void;
}

/** The signed-in user's access codes. */
export function InvitationsScreenPresentational({ codes, shareCode, goToUserProfile, ...props }: Props) {
  return (
    <HeaderPage
      screenName="invite_screen_v1"
      header={<HeaderBar title="Invite Friends" closeCallback={props.goBack} />}
    >
      <ScrollView contentContainerStyle={styles.content}>
        <Text testID="access_codes_title" bold size={18} lineHeight={24} color={Colors.Black}>
          Access Codes for Friends
        </Text>
        <Text testID="access_codes_subtitle" size={14} lineHeight={20} color={Colors.Grey}>
          Give to a friend so you can share experiences together in Plenoro
        </Text>
        {props.loading ? (
          <ActivityIndicator aria-label="Loading" size="large" color={Colors.Purple} style={styles.content} />
        ) : (
          <View testID="codes_list">
            {props.error && codes.length === 0 && <ErrorRow onRetry={props.refetch} />}
            {codes.map((code) => (
              <CodeRow key={code.id} code={code} shareCode={shareCode} goToUserProfile={goToUserProfile} />
            ))}
            <MoreCodesRow status={props.moreCodesStatus} onPress={props.requestMoreCodes} />
          </View>
        )}
      </ScrollView>
    </HeaderPage>
  );
}

const styles = StyleSheet.create({
  content: { padding: 24, gap: 8 },
  row: { height: 64, flexDirection: 'row', alignItems: 'center', gap: 10 },
  codeRow: { justifyContent: 'space-between', borderBottomWidth: 1, borderBottomColor: Colors.GreyLight2 },
  used: { textDecorationLine: 'line-through' },
  claimed: { flexDirection: 'row', flexShrink: 1 },
  shrink: { flexShrink: 1 },
});
