/** Returns the name of the live room for a layer of a space. */
export const getRoomName = (spaceID: string, name: string): string =>
  `space_${spaceID}_${name.replaceAll(' ', '_').toLowerCase()}`;
