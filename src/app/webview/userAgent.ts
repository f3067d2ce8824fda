/** The suffix of every web view's user agent, by which a page recognizes the app. */
export const USER_AGENT_UNIQUE_STRING = 'Plenoro Mobile App';

/** Builds the web view user agent from the device's. */
export const buildUserAgent = (device: string | null): string =>
  device ? `${device} - ${USER_AGENT_UNIQUE_STRING}` : USER_AGENT_UNIQUE_STRING;
