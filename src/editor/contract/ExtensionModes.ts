/** What the editor is used for. People see "Play" as "View". */
export const ExtensionModes = { Edit: 'Edit', Play: 'Play' } as const;
export type ExtensionMode = keyof typeof ExtensionModes;
