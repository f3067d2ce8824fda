import { GraphQLErrorKinds } from './constants/names';

/** How Chromium (and the app on phones), Safari and Firefox report a request that got no response. */
const NO_RESPONSE = /^(Failed to fetch|Load failed|NetworkError)/;

/** Returns a failure's message for the user. Requests that were refused offline have only a code. */
export function describeFailure(message: string): string {
  if (message === GraphQLErrorKinds.OFFLINE_MODE) return "You're offline. Please try again later.";
  return NO_RESPONSE.test(message) ? 'Check your connection and try again.' : message;
}
