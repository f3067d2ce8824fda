/** A texture of a material: its address, or a record that holds it. */
export type TextureReference = string | { uri?: string } | null | undefined;

export const ComponentUtil = {
  mapPropToString: (value: TextureReference): string | null | undefined =>
    typeof value === 'object' && value !== null ? value.uri : value,
};
