/** The editor's modes. The UI calls "Play" "View". */
export const ExtensionModes = { Edit: 'Edit', Play: 'Play' } as const;
export type ExtensionMode = keyof typeof ExtensionModes;
