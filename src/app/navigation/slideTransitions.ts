import { Animations } from '#/ui/appKit/Animations';

const { Configs } = Animations;

/** The sideways screen transitions, in the form that the flag selects. */
export const slideTransitions = (enableAnimatedScreens: boolean) =>
  enableAnimatedScreens
    ? { left: Configs.ScreenSlideLeft, right: Configs.ScreenSlideRight }
    : { left: Configs.OldScreenSlideLeft, right: Configs.OldScreenSlideRight };
