import { Animated, type EasingFunction } from 'react-native';
import { NATIVE_DRIVER } from '../appKit/nativeDriver';

/** Maps the animated value (0 to 1) to a style value. */
interface Interpolation {
  inputRange?: number[];
  /** Numbers, or strings such as "45deg". */
  outputRange?: number[] | string[];
  easing?: EasingFunction;
}

interface AnimationConfig extends Interpolation {
  initialValue?: number;
  useNativeDriver?: boolean;
}

class KzAnimation<Config extends AnimationConfig> {
  protected readonly value: Animated.Value;

  constructor(protected readonly config: Config) {
    this.value = new Animated.Value(config.initialValue ?? 0);
  }

  stopAnimating(): void {
    this.value.stopAnimation();
  }

  /** Returns the value interpolated with the given ranges, defaulting to those of the animation. */
  getInterpolation(interpolation?: Interpolation) {
    const { inputRange, outputRange, easing } = interpolation ?? this.config;
    if (!inputRange || !outputRange) return this.value;
    return this.value.interpolate({
      inputRange,
      outputRange,
      // The animation's own easing is already applied to its timing.
      easing: interpolation && easing,
    });
  }

  protected run(toValue: number, duration?: number, easing?: EasingFunction): void {
    const useNativeDriver = (this.config.useNativeDriver ?? false) && NATIVE_DRIVER;
    Animated.timing(this.value, { toValue, duration, easing, useNativeDriver }).start();
  }
}

export interface UnidirectionalConfig extends Interpolation {
  /** In milliseconds. */
  duration?: number;
  useNativeDriver?: boolean;
}

/** Animates from 0 to 1, restarting from 0 on every start. */
export class UnidirectionalAnimation extends KzAnimation<UnidirectionalConfig> {
  startAnimating(): void {
    this.value.setValue(0);
    this.run(1, this.config.duration, this.config.easing);
  }

  /** Stops and returns to the start. */
  reset(): void {
    this.value.setValue(0);
  }
}

export interface BidirectionalConfig extends Omit<Interpolation, 'easing'> {
  initialValue?: number;
  /** In milliseconds. */
  inDuration?: number;
  outDuration?: number;
  inEasing?: EasingFunction;
  outEasing?: EasingFunction;
  useNativeDriver?: boolean;
}

/** Animates to 1 or back to 0 from the current value. */
export class BidirectionalAnimation extends KzAnimation<BidirectionalConfig> {
  startAnimatingIn(): void {
    this.run(1, this.config.inDuration, this.config.inEasing);
  }

  startAnimatingOut(): void {
    this.run(0, this.config.outDuration, this.config.outEasing);
  }

  startAnimatingTo({ toValue, duration }: { toValue: number; duration?: number }): void {
    this.run(toValue, duration);
  }
}
