import { GraphQLErrorKinds } from './constants/names';

/** Returns a failure's message for the user. Requests that were refused offline have only a code. */
export const describeFailure = (message: string): string =>
  message === GraphQLErrorKinds.OFFLINE_MODE ? "You're offline. Please try again later." : message;
