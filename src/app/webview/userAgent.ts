/** The suffix of every web view's user agent, by which a page recognizes the app. */
export const USER_AGENT_UNIQUE_STRING = 'Plenoro Mobile App';

/** The user agent of a web view on this device. */
export const userAgentOf = (device: string | null): string =>
  device ? `${device} - ${USER_AGENT_UNIQUE_STRING}` : USER_AGENT_UNIQUE_STRING;
