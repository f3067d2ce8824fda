import { createContext, type ReactNode, useEffect, useRef, useState } from 'react';
import { bugReports } from '#/platform/vendors/bugReports';
import { InAppBugReport, USER_ATTRIBUTES } from './InAppBugReport';

interface BugReport {
  initialized: boolean;
  /** Absent if the build has no bug reporter. */
  inAppBugReport?: InAppBugReport;
}

const UNAVAILABLE: BugReport = { initialized: false };

export const InAppBugReportContext = createContext(UNAVAILABLE);

interface Props {
  instaBugKey: string;
  deviceInfoStr: string;
  settingsStr: string;
  otaVersion: string;
  shakingThresholdAndroid: number;
  children?: ReactNode;
}

/** Starts the bug reporter once, and keeps its attributes current. */
export function InAppBugReportContextContainer(props: Props) {
  const { deviceInfoStr, settingsStr, otaVersion, children } = props;
  const initialProps = useRef(props);
  const [value, setValue] = useState(UNAVAILABLE);
  const { inAppBugReport } = value;

  useEffect(() => {
    if (!bugReports.isAvailable()) return;
    const { instaBugKey, deviceInfoStr, settingsStr, shakingThresholdAndroid, otaVersion } =
      initialProps.current;
    const inAppBugReport = new InAppBugReport();
    inAppBugReport.init(instaBugKey, deviceInfoStr, settingsStr, shakingThresholdAndroid, otaVersion);
    setValue({ initialized: true, inAppBugReport });
  }, []);

  useAttribute(inAppBugReport, USER_ATTRIBUTES.FLAGS, settingsStr);
  useAttribute(inAppBugReport, USER_ATTRIBUTES.OTA_VERSION, otaVersion);
  useAttribute(inAppBugReport, USER_ATTRIBUTES.DEVICE_INFO, deviceInfoStr);
  return <InAppBugReportContext value={value}>{children}</InAppBugReportContext>;
}

function useAttribute(report: InAppBugReport | undefined, key: string, value: string): void {
  const lastReported = useRef(value);
  useEffect(() => {
    if (!report || lastReported.current === value) return;
    lastReported.current = value;
    report.setUserAttribute(key, value);
  }, [report, key, value]);
}
