import { device } from '#/platform/device';
import { bugReports } from '#/platform/vendors/bugReports';

export const USER_ATTRIBUTES = {
  FLAGS: 'FlagsAttribute',
  DEVICE_INFO: 'DeviceInfo',
  OTA_VERSION: 'otaVersion',
} as const;

/** The in-app bug report form, with the app's version attributes. */
export class InAppBugReport {
  private isStarted = false;

  init(
    token: string,
    deviceInfoStr: string,
    settingsStr: string,
    shakingThresholdAndroid: number,
    otaVersion: string,
  ): void {
    if (!bugReports.isAvailable()) {
      throw new Error('Instabug not available on native side, cannot create InAppBugReport');
    }
    bugReports.start(token, ['none']);
    this.isStarted = true;
    bugReports.setWelcomeMessageMode('disabled');
    bugReports.setReportTypes(['bug']);
    if (device.os === 'android') bugReports.setShakingThresholdForAndroid(shakingThresholdAndroid);
    bugReports.setOptions(['commentFieldRequired']);
    this.setInvocationEvents(false);
    bugReports.setRepliesEnabled(false);
    this.setUserAttribute(USER_ATTRIBUTES.DEVICE_INFO, deviceInfoStr);
    this.setUserAttribute(USER_ATTRIBUTES.FLAGS, settingsStr);
    this.setUserAttribute(USER_ATTRIBUTES.OTA_VERSION, otaVersion);
  }

  /** Sets whether the form opens only on request, or also on a shake. */
  setInvocationEvents(manualOnly: boolean): void {
    bugReports.setInvocationEvents([manualOnly ? 'none' : 'shake']);
  }

  setUserAttribute(key: string, value: string): void {
    this.assertStarted('setUserAttribute');
    bugReports.setUserAttribute(key, value);
  }

  invokeBugReportUI(): void {
    this.assertStarted('invokeBugReportUI');
    bugReports.show();
  }

  private assertStarted(operation: string): void {
    if (!this.isStarted) throw new Error(`cannot call ${operation}, _instaBug not initialized yet`);
  }
}
