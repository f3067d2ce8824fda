export const LoggingLevel = { DEBUG: 0, INFO: 1, WARNING: 2, ERROR: 3, NONE: 4 } as const;

const NAMES = ['debug', 'info', 'warn', 'error'] as const;

/** Returns undefined for NONE. */
export function levelName(level: number): (typeof NAMES)[number] | undefined {
  return NAMES[level];
}
