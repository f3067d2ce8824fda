/*
 * Style data for the editor's buttons, with no logic of its own. A filled preset pairs its
 * background with a contrasting border colour for the selected state, while `category` signals
 * selection by opacity, from 0.5 to 1. `satisfies` checks the entries against `Preset` but keeps
 * the literal keys, so a misspelt preset name at a place of use fails to compile.
 */
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import type { Preset } from '#/ui/panelKit/presets';
import { TextStyles } from '#/ui/panelKit/TextStyles';

const { white, blackish, purple, darkOverlay } = Colors;
/**
 * Used for fill and border alike, so the border of an unselected button blends into it. In
 * `realBlack` the selected style then replaces just the border colour, which makes the outline
 * appear without a change of size.
 */
const BLACK = 'black';

/** Presets for the kit's `TextButton`. */
export const TextButtonPresets = {
  primary: {
    button: { backgroundColor: white },
    buttonSelected: { borderColor: blackish },
    text: [TextStyles.button, { color: blackish }],
  },
  secondary: {
    button: { backgroundColor: blackish },
    buttonSelected: { borderColor: white },
    text: TextStyles.button,
  },
  action: {
    button: { backgroundColor: purple },
    buttonSelected: { borderColor: white },
    text: TextStyles.button,
  },
  bordered: { button: { borderColor: white }, buttonSelected: { borderColor: purple } },
} satisfies Record<string, Preset>;

/** Presets for the kit's `ImageButton`. */
export const ImageButtonPresets = {
  white: { button: { backgroundColor: white }, buttonSelected: { borderColor: blackish } },
  black: { button: { backgroundColor: blackish }, buttonSelected: { borderColor: white } },
  realBlack: {
    button: { backgroundColor: BLACK, borderColor: BLACK },
    buttonSelected: { borderColor: white },
  },
  darkOverlay: {
    button: { backgroundColor: darkOverlay, borderColor: darkOverlay },
    buttonSelected: { borderColor: white },
  },
  category: {
    button: {
      backgroundColor: BLACK,
      borderColor: BLACK,
      borderRadius: 15,
      width: 56,
      height: Constants.smallerButtonHeight,
      opacity: 0.5,
    },
    buttonSelected: { opacity: 1 },
    image: { width: 40, height: 40 },
  },
  bordered: { button: { borderWidth: Constants.borderWidth, borderColor: white } },
  clear: { button: { borderRadius: 0, margin: 0, borderWidth: 0 } },
} satisfies Record<string, Preset>;
