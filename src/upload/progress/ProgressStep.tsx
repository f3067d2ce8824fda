import { memo, useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import type { IconName } from '#/ui/appKit/icons/Icons';
import { NATIVE_DRIVER } from '#/ui/appKit/nativeDriver';
import { Text } from '#/ui/appKit/Text';

const SIZE = 72;
const STROKE = 8;
const RADIUS = (SIZE - STROKE) / 2;
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;
const CIRCLE = { cx: SIZE / 2, cy: SIZE / 2, r: RADIUS, strokeWidth: STROKE, fill: 'none' };

interface Props {
  name: string;
  /** From 0 to 100. */
  progress?: number;
  active?: boolean;
  useSpinner?: boolean;
  icon?: IconName;
  subName?: string;
  showSubName?: boolean;
}

function Ring({ fill }: { fill: number }) {
  return (
    <Svg width={SIZE} height={SIZE} style={styles.ring}>
      <Circle {...CIRCLE} stroke={Colors.OpaquePurple} />
      {fill > 0 && (
        <Circle
          {...CIRCLE}
          stroke={Colors.Purple}
          strokeLinecap="round"
          strokeDasharray={`${(fill / 100) * CIRCUMFERENCE} ${CIRCUMFERENCE}`}
        />
      )}
    </Svg>
  );
}

function AnimatedRing({ progress }: { progress: number }) {
  const [value] = useState(() => new Animated.Value(progress));
  const [fill, setFill] = useState(progress);
  useEffect(() => {
    const listener = value.addListener((current) => setFill(current.value));
    Animated.timing(value, { toValue: progress, duration: 50, useNativeDriver: false }).start();
    return () => {
      value.removeListener(listener);
      value.stopAnimation();
    };
  }, [value, progress]);
  return <Ring fill={fill} />;
}

function Spinner() {
  const [turn] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const config = { toValue: 1, duration: 1600, easing: Easing.linear, useNativeDriver: NATIVE_DRIVER };
    const loop = Animated.loop(Animated.timing(turn, config));
    loop.start();
    return () => loop.stop();
  }, [turn]);
  const rotate = turn.interpolate({ inputRange: [0, 1], outputRange: ['0deg', '360deg'] });
  return (
    <Animated.View style={[StyleSheet.absoluteFill, { transform: [{ rotate }] }]}>
      <Ring fill={25} />
    </Animated.View>
  );
}

function Indicator({ name, progress = 0, active, useSpinner, icon }: Props) {
  const isWaiting = useSpinner && active;
  if (!isWaiting && progress >= 100) {
    return (
      <View testID="progress_complete" style={[styles.indicator, styles.complete]}>
        <Icon name="check-14" size={24} color={Colors.Purple} />
      </View>
    );
  }
  const percentage = Math.ceil(progress);
  return (
    <View
      role="progressbar"
      aria-label={name}
      aria-valuenow={isWaiting ? undefined : percentage}
      style={styles.indicator}
    >
      {isWaiting ? <Spinner /> : <AnimatedRing progress={progress} />}
      {active && icon && <Icon name={icon} size={24} color={Colors.Purple} />}
      {active && !icon && (
        <Text testID="progress_text" compact bold size={16} color={Colors.Purple}>
          {`${percentage}%`}
        </Text>
      )}
    </View>
  );
}

/** One step of the progress screen: a ring beside its name. */
export const ProgressStep = memo(function ProgressStep(props: Props) {
  const { name, progress = 0, active, subName, showSubName } = props;
  const color = progress >= 100 ? Colors.Purple : active ? Colors.Black : Colors.Grey;
  return (
    <View style={styles.step}>
      <Indicator {...props} />
      <View>
        <Text compact bold size={24} lineHeight={30} color={color}>
          {name}
        </Text>
        {showSubName && !!subName && (
          <Text size={14} lineHeight={20} color={Colors.Grey}>
            {subName}
          </Text>
        )}
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  step: { flexDirection: 'row', alignItems: 'center', gap: 24 },
  indicator: { width: SIZE, height: SIZE, alignItems: 'center', justifyContent: 'center' },
  // An SVG circle starts at three o'clock.
  ring: { position: 'absolute', transform: [{ rotate: '-90deg' }] },
  complete: { borderRadius: SIZE / 2, borderWidth: STROKE, borderColor: Colors.Purple },
});
