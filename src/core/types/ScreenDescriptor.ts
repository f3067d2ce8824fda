/** Maps each screen name to its props. Every stack adds its screens by declaration merging. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface ScreenParams {}

export type ScreenName = keyof ScreenParams;

/** Names a registered screen. Every other field is a prop of that screen. */
export type ScreenDescriptor<Name extends ScreenName = ScreenName> = {
  [N in Name]: { name: N } & ScreenParams[N];
}[Name];

/** A descriptor from outside the app (a link, a notification), before `validateScreen` has checked it. */
export interface LinkedScreen {
  name: string;
  [prop: string]: unknown;
}

/** The props of a screen that takes none. */
export type NoParams = Record<never, never>;
