import { Animations } from '#/ui/appKit/Animations';

const { Configs } = Animations;

// Each holds both forms of the transition, so it works in either kind of navigator.
export const FORWARD = { ...Configs.ScreenSlideRight, ...Configs.OldScreenSlideRight };
export const BACK = { ...Configs.ScreenSlideLeft, ...Configs.OldScreenSlideLeft };
