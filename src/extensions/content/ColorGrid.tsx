/*
 * Shows items of any type as coloured buttons, and hands the pressed item itself back to the
 * caller. Keys are positions in the list, so equal items may occur more than once.
 */
import { Grid } from '#/ui/panelKit/Grid';
import { ImageButton } from '#/ui/panelKit/ImageButton';

interface ColorGridProps<Item> {
  items: readonly Item[];
  /** `name` is the swatch's accessibility label. */
  describe: (item: Item) => { name: string; color: string };
  onSelect: (item: Item) => void;
}

/** Colour swatches in three columns. */
export function ColorGrid<Item>({ items, describe, onSelect }: ColorGridProps<Item>) {
  return (
    <Grid
      stopEventPropagation
      data={items}
      keyExtractor={(_, index) => String(index)}
      renderItem={({ item }) => {
        // Runs for a swatch whenever it renders, so describe should be quick and free of side
        // effects.
        const { name, color } = describe(item);
        return (
          <ImageButton
            altText={name}
            styleOverrides={{ button: { backgroundColor: color } }}
            onPress={() => onSelect(item)}
          />
        );
      }}
    />
  );
}
