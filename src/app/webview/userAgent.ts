/** Ends the user agent of every web view of the app: so a page knows where it is shown. */
export const USER_AGENT_UNIQUE_STRING = 'Plenoro Mobile App';

/** The user agent of a web view on this device. */
export const userAgentOf = (device: string | null): string =>
  device ? `${device} - ${USER_AGENT_UNIQUE_STRING}` : USER_AGENT_UNIQUE_STRING;
