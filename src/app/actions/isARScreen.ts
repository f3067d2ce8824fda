/** Screens that hold the AR camera. Only one of them may be open. */
const AR_SCREENS: readonly unknown[] = ['AR_PLAY', 'SPACE_LOG'];

export const isARScreen = (name: string | undefined): boolean => AR_SCREENS.includes(name);
