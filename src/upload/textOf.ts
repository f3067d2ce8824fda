/**
 * Gives an error's message, or the string form of anything else.
 */
export const textOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));
