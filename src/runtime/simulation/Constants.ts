/** The runtime's constants. */
// biome-ignore lint/complexity/noStaticOnlyClass: an instance is handed to every action handler
export class Constants {
  /** The minimum time between two checkpoints. */
  static readonly checkpointThrottle_ms = 30_000;
  static readonly joinRequestPollingTimeout_s = 1;
  static readonly joinRequestPollingAttempts = 10;
  static readonly joinRequestRetryTimeoutMin_s = 1;
  static readonly joinRequestRetryTimeoutMax_s = 2.5;
  static readonly joinRequestRetryAttempts = 5;
  static readonly joinRequestRetryExponent = 2;
  static readonly frameRate = 60;
  /**
   * About 16.67 ms. The rate of 60 is written out in each of these three constants, so a change of
   * one has to be repeated in the others.
   */
  static readonly frameRateMs = 1000 / 60;
  static readonly frameRateS = 1 / 60;
  static readonly streamBufferBytes = 16_384;
  static readonly streamBlockWidth = -1;
  static readonly streamBlockHeight = 64;
  static readonly skyBlendInFactor = 1 / 60;
  static readonly screenGamma = 2.2;
  static readonly screenClearColor = {
    red: 0.129411764705882,
    green: 0.137254901960784,
    blue: 0.211764705882353,
  };
  static readonly nexusMaxCacheSizeMobile = 200 * 1024 * 1024;
  /**
   * This is 2 ** 31, one more than a signed 32-bit integer holds, so bitwise operators would make
   * it negative.
   */
  static readonly nexusMaxCacheSizeDesktop = 2 * 1024 * 1024 * 1024;
}
