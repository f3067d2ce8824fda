import { createContext, type ReactNode, useEffect, useRef, useState } from 'react';
import { bugReports } from '#/platform/vendors/bugReports';
import { InAppBugReport, USER_ATTRIBUTES } from './InAppBugReport';

interface BugReport {
  initialized: boolean;
  /** Absent if the build has no bug reporter. */
  inAppBugReport?: InAppBugReport;
}

const ABSENT: BugReport = { initialized: false };

export const InAppBugReportContext = createContext(ABSENT);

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
  const first = useRef(props);
  const [value, setValue] = useState(ABSENT);
  const { inAppBugReport } = value;

  useEffect(() => {
    if (!bugReports.isAvailable()) return;
    const { instaBugKey, deviceInfoStr, settingsStr, shakingThresholdAndroid, otaVersion } = first.current;
    const inAppBugReport = new InAppBugReport();
    inAppBugReport.init(instaBugKey, deviceInfoStr, settingsStr, shakingThresholdAndroid, otaVersion);
    setValue({ initialized: true, inAppBugReport });
  }, []);

  useAttribute(inAppBugReport, USER_ATTRIBUTES.FLAGS, settingsStr);
  useAttribute(inAppBugReport, USER_ATTRIBUTES.OTA_VERSION, otaVersion);
  useAttribute(inAppBugReport, USER_ATTRIBUTES.DEVICE_INFO, deviceInfoStr);
  return <InAppBugReportContext value={value}>{children}</InAppBugReportContext>;
}

function useAttribute(report: InAppBugReport | undefined, key: string, text: string): void {
  const told = useRef(text);
  useEffect(() => {
    if (!report || told.current === text) return;
    told.current = text;
    report.setUserAttribute(key, text);
  }, [report, key, text]);
}
