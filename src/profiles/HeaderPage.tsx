import { type ReactNode, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import { Colors } from '#/ui/appKit/Colors';

/** Reports a screen to analytics and traces it while mounted. */
export function ScreenAnalytics({ screenName }: { screenName: string }) {
  return <AnalyticsHelper analytics={useContext(AnalyticsContext)} screenName={screenName} trace="true" />;
}

interface Props {
  /** For analytics. */
  screenName?: string;
  header: ReactNode;
  ruleHeight?: number;
  children: ReactNode;
}

/** A white page with a header bar above a rule. */
export function HeaderPage({ screenName, header, ruleHeight = 2, children }: Props) {
  return (
    <View style={styles.page}>
      <StatusBarStyler statusBarStyle="dark-content" />
      {screenName && <ScreenAnalytics screenName={screenName} />}
      {header}
      <View style={[styles.rule, { height: ruleHeight }]} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.White },
  rule: { backgroundColor: Colors.GreyLight2 },
});
