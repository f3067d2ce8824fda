/*
 * Maps the steps of the upload and publish flows to screen transitions. Two tables share the same
 * keys and the `enableAnimatedScreens` flag picks one, so callers name a step such as `forward`
 * without knowing which family is in use.
 */
import { useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { Animations } from '#/ui/appKit/Animations';

const { Configs } = Animations;

const ANIMATED = {
  forward: Configs.ScreenSlideRight,
  backward: Configs.ScreenSlideLeft,
  step: Configs.None,
  toProgress: Configs.CardSlideUpTransition,
  forwardToProfile: Configs.ProfileTransition,
  backToProfile: Configs.ProfileTransition,
};

/**
 * `satisfies` turns a missing key into a type error, so a step added above must be added here too.
 */
const DIRECTIONAL = {
  forward: Configs.OldScreenSlideRight,
  backward: Configs.OldScreenSlideLeft,
  step: Configs.OldScreenSlideRight,
  toProgress: Configs.OldScreenSlideRight,
  forwardToProfile: Configs.OldScreenSlideRight,
  backToProfile: Configs.OldScreenSlideLeft,
} satisfies Record<keyof typeof ANIMATED, unknown>;

/** Returns the transitions of the upload and publish flows, from the family that the flags select. */
export const useTransitions = () =>
  useContext(FlagsContext).settings.enableAnimatedScreens ? ANIMATED : DIRECTIONAL;
