import { Onboarding } from '#/app/contexts/Onboarding';

const SCANS = ['spacelog.firstScan.v1', 'spacelog.secondScan.v1', 'spacelog.thirdScan.v1'];
const START = 'spacelog.minScanning.v1';
const EXTRA = 'spacelog.extraScanning.v1';

/** What the user has already learned about capturing. */
export interface CaptureKnowledge {
  isGuided: boolean;
  knowsExtra: boolean;
}

export const captureHints = {
  async read(): Promise<CaptureKnowledge> {
    const seen = Onboarding.getSingleton();
    const [start, extra, ...scans] = await Promise.all(
      [START, EXTRA, ...SCANS].map((key) => seen.check(key)),
    );
    return { isGuided: !start || scans.includes(false), knowsExtra: extra === true };
  },
  async began(): Promise<void> {
    await Onboarding.getSingleton().checkAndSet(START);
  },
  /** The user continued past the minimum and stopped the capture themselves. */
  async wentOn(): Promise<void> {
    await Onboarding.getSingleton().checkAndSet(EXTRA);
  },
  /** Counts a guided capture by setting the first unset flag. */
  async completed(): Promise<void> {
    for (const scan of SCANS) if (!(await Onboarding.getSingleton().checkAndSet(scan))) return;
  },
};
