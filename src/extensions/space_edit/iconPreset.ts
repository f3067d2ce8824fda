import { MIN_TOUCH_TARGET } from '#/ui/appKit/minTouchTarget';
import type { Preset } from '#/ui/panelKit/presets';

export const DISABLED_OPACITY = 0.25;

/** The style of an `ImageButton` that is only an icon. */
export const iconPreset = (size: number, isDimmed = false): Preset => ({
  button: { width: MIN_TOUCH_TARGET, height: MIN_TOUCH_TARGET, margin: 0, borderRadius: 0 },
  image: { width: size, height: size, opacity: isDimmed ? DISABLED_OPACITY : 1 },
});
