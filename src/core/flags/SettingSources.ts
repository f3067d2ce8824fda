/** Where the value of a flag comes from. */
export const SettingSources = { DEFAULT: 'DEFAULT', REMOTE: 'REMOTE', OVERRIDE: 'OVERRIDE' } as const;

export type SettingSource = keyof typeof SettingSources;

/**
 * The `Record` type makes a source without a description a compile error, so the lookup below
 * covers every `SettingSource`.
 */
const DESCRIPTIONS: Record<SettingSource, string> = {
  DEFAULT: 'Default',
  REMOTE: 'Set by the service',
  OVERRIDE: 'Set on this device',
};

export const getSourceDescription = (source: SettingSource): string => DESCRIPTIONS[source];
