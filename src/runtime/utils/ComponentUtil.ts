/** A material texture: a URL, or an object containing one. */
export type TextureReference = string | { uri?: string } | null | undefined;

export const ComponentUtil = {
  mapPropToString: (value: TextureReference): string | null | undefined =>
    typeof value === 'object' && value !== null ? value.uri : value,
};
