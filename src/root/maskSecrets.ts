const MASK = '***';

/** Returns the configuration for logging, with keys and client and pool ids masked. */
export const maskSecrets = (config: object): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(config).map(([key, value]) => [key, /_(KEY|ID)$/.test(key) && value ? MASK : value]),
  );
