import { Animated, type EasingFunction } from 'react-native';
import { NATIVE_DRIVER } from '../appKit/nativeDriver';

/** How the value from 0 to 1 becomes what a style needs. */
export interface Interpolation {
  inputRange?: number[];
  /** Numbers, or texts such as "45deg". */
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

  /** The value for a style, mapped through these ranges or else through those of the animation. */
  getInterpolation(interpolation?: Interpolation) {
    const { inputRange, outputRange, easing } = interpolation ?? this.config;
    if (!inputRange || !outputRange) return this.value;
    return this.value.interpolate({
      inputRange,
      outputRange,
      // The easing of an animation shapes its run already.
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

/** Runs once from 0 to 1, from the beginning at every start. */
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

/** Goes to 1 and back to 0, from wherever it is. */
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
