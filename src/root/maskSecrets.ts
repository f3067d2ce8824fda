const MASK = '***';

/** A configuration as it may stand in a log: without keys, and without the ids of clients and pools. */
export const maskSecrets = (config: object): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(config).map(([key, value]) => [key, /_(KEY|ID)$/.test(key) && value ? MASK : value]),
  );
