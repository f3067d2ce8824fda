import { useContext, useMemo, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { SheetHeader } from '#/feeds/sheetParts';
import { RefreshControl } from '#/platform/refreshControl';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { ExitButton } from '#/ui/appKit/ExitButton';
import { SafeAreaView } from '#/ui/appKit/SafeAreaView';
import { Squircle } from '#/ui/appKit/Squircle';
import { Text } from '#/ui/appKit/Text';
import { EmptyRow, ErrorRow } from '#/ui/listRows';
import { ResumedList } from '#/ui/ResumedList';
import { GradientBackground } from '../GradientBackground';
import { ScreenAnalytics } from '../HeaderPage';
import { groupByDay } from './groupByDay';
import { type NotificationActions, NotificationRow } from './NotificationRow';
import type { ShownNotification } from './NotificationsController';

type Row = { key: string } & ({ title: string; hasDivider: boolean } | ShownNotification);

function useRows(notifications: readonly ShownNotification[]): Row[] {
  const today = new Date().toDateString();
  return useMemo(
    () =>
      Object.entries(groupByDay(notifications, today))
        .filter(([, group]) => group.length > 0)
        .flatMap(([title, group], index): Row[] => [
          { key: title, title, hasDivider: index > 0 },
          ...group.map((shown) => ({ key: String(shown.notification.id), ...shown })),
        ]),
    [notifications, today],
  );
}

interface Props {
  notifications: readonly ShownNotification[];
  loading: boolean;
  fetchingMore: boolean;
  error: string | null;
  pageError: Error | undefined;
  refetch(): void;
  fetchMore(): void;
  actions: NotificationActions;
  exit(): void;
}

function NotificationList({ notifications, loading, fetchMore, actions, ...props }: Props) {
  const { safeAreaBottomInset } = useContext(DimensionsContext);
  const rows = useRows(notifications);
  const { fetchingMore, pageError } = props;
  const [isScrolled, setScrolled] = useState(false);
  const canPage = isScrolled && !loading && !fetchingMore && !pageError;
  return (
    <ResumedList
      testID="notification_list"
      data={rows}
      renderItem={({ item }) =>
        'title' in item ? (
          <View style={[styles.section, item.hasDivider && styles.divider]}>
            <Text bold size={18} lineHeight={24} color={Colors.Purple}>
              {item.title}
            </Text>
          </View>
        ) : (
          <NotificationRow notification={item.notification} isUnread={item.isUnread} actions={actions} />
        )
      }
      onScroll={() => setScrolled(true)}
      fetchMore={canPage ? fetchMore : undefined}
      onEndReachedThreshold={0.1}
      initialNumToRender={12}
      refreshControl={
        <RefreshControl refreshing={loading} onRefresh={props.refetch} tintColor={Colors.Purple} />
      }
      contentContainerStyle={{ paddingBottom: (safeAreaBottomInset || 24) + 72 }}
      ListEmptyComponent={loading ? undefined : <EmptyRow text="No notifications yet." />}
      ListFooterComponent={
        <View>
          {fetchingMore && <ActivityIndicator aria-label="Loading" size="large" color={Colors.Purple} />}
          {pageError && <ErrorRow onRetry={fetchMore} />}
        </View>
      }
    />
  );
}

export function NotificationsPresentational(props: Props) {
  return (
    <View style={styles.card}>
      <ScreenAnalytics screenName="notifications_screen" />
      <StatusBarStyler statusBarStyle="light-content" />
      <GradientBackground style={styles.band} />
      <SafeAreaView forceInset={{ top: 'always' }} style={styles.fill}>
        <Squircle topLarge style={styles.card}>
          <SheetHeader title="Notifications" />
          {props.error ? (
            <View style={styles.section}>
              <Text bold size={18} lineHeight={24} color={Colors.Red} textAlign="center">
                {props.error}
              </Text>
              <ErrorRow text="" onRetry={props.refetch} />
            </View>
          ) : (
            <NotificationList {...props} />
          )}
        </Squircle>
      </SafeAreaView>
      <ExitButton onPress={props.exit} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  band: { height: 220 },
  card: { flex: 1, backgroundColor: Colors.White },
  section: { marginHorizontal: 24, paddingTop: 20, paddingBottom: 4 },
  divider: { marginTop: 12, borderTopWidth: 1, borderTopColor: Colors.GreyLight2 },
});
