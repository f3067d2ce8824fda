import { Onboarding } from '#/app/contexts/Onboarding';

const SCAN_KEYS = ['spacelog.firstScan.v1', 'spacelog.secondScan.v1', 'spacelog.thirdScan.v1'];
const START_KEY = 'spacelog.minScanning.v1';
const EXTRA_KEY = 'spacelog.extraScanning.v1';

/** What the user has already learned about capturing. */
export interface CaptureExperience {
  isGuided: boolean;
  knowsExtraScanning: boolean;
}

export const captureHints = {
  async read(): Promise<CaptureExperience> {
    const onboarding = Onboarding.getSingleton();
    const [start, extra, ...scans] = await Promise.all(
      [START_KEY, EXTRA_KEY, ...SCAN_KEYS].map((key) => onboarding.check(key)),
    );
    return { isGuided: !start || scans.includes(false), knowsExtraScanning: extra === true };
  },
  async markStarted(): Promise<void> {
    await Onboarding.getSingleton().checkAndSet(START_KEY);
  },
  /** The user continued past the minimum and stopped the capture themselves. */
  async markExtraScanning(): Promise<void> {
    await Onboarding.getSingleton().checkAndSet(EXTRA_KEY);
  },
  /** Counts a guided capture by setting the first unset flag. */
  async markCompleted(): Promise<void> {
    for (const scan of SCAN_KEYS) if (!(await Onboarding.getSingleton().checkAndSet(scan))) return;
  },
};
