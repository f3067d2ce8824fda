import { LEAST_TARGET } from '#/ui/appKit/leastTarget';
import type { Preset } from '#/ui/panelKit/presets';

export const DISABLED_OPACITY = 0.25;

/** The look of an `ImageButton` that is only an icon. */
export const iconPreset = (size: number, isDimmed = false): Preset => ({
  button: { width: LEAST_TARGET, height: LEAST_TARGET, margin: 0, borderRadius: 0 },
  image: { width: size, height: size, opacity: isDimmed ? DISABLED_OPACITY : 1 },
});
