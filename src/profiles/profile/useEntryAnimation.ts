import { useContext, useMemo } from 'react';
import { ScreenContext } from '#/app/navigation/ScreenContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';

/** The animated styles of a profile, or undefined without animated screens. It enters in two stages and leaves in one. */
export function useEntryAnimation() {
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  const { animatedValue, transitionState } = useContext(ScreenContext);
  const { height } = useContext(DimensionsContext);
  const isEntering = transitionState === 'TRANSITION_IN';
  return useMemo(() => {
    if (!enableAnimatedScreens || !animatedValue) return undefined;
    const during = (stage: number[], outputRange: number[]) =>
      animatedValue.interpolate({
        inputRange: isEntering ? stage : [0, 1],
        outputRange,
        extrapolate: 'clamp',
      });
    const secondHalf = during([0.5, 1], [0, 1]);
    return {
      list: { transform: [{ translateY: during([0, 0.5], [height, 0]) }] },
      background: { opacity: during([0, 0.5], [0, 1]) },
      avatar: { opacity: secondHalf, transform: [{ scale: secondHalf }] },
      counts: { opacity: secondHalf },
    };
  }, [enableAnimatedScreens, animatedValue, isEntering, height]);
}
