import { Colors } from '#/ui/panelKit/Colors';

/** Props for the editor's switches. A browser takes the colour of an active thumb from `activeThumbColor`. */
export const SWITCH_COLORS = {
  trackColor: { false: Colors.gray, true: Colors.purple },
  thumbColor: Colors.white,
  activeThumbColor: Colors.white,
};
