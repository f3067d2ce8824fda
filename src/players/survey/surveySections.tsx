import { Pressable, StyleSheet, TextInput, View } from 'react-native';
import { SheetTextButton } from '#/feeds/sheetParts';
import { PRESS_ON_SPACE } from '#/ui/accessibilityProps';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import type { MapSurveyState } from './MapSurveyController';
import { SurveyRadio, SurveyStep } from './surveyTypes';

const VERDICTS = [
  [SurveyRadio.great, 'It looks great.'],
  [SurveyRadio.missing, "It's missing things."],
  [SurveyRadio.distorted, "It's distorted."],
] as const;

export function MapSurveyHeader({ step, firstName }: { step: SurveyStep; firstName: string }) {
  const isThanks = step === SurveyStep.thanks;
  const title = {
    [SurveyStep.intro]: '👋  How did your capture turn out?',
    [SurveyStep.write]: "❤️  We'd love to hear from you.",
    [SurveyStep.thanks]: firstName ? `Thank you, ${firstName}!` : 'Thank you!',
  }[step];
  return (
    <View style={isThanks && styles.thanks}>
      {isThanks && <Icon name="check-14" size={24} color={Colors.Pink} style={styles.check} />}
      <Text bold size={18} lineHeight={24} color={Colors.Black}>
        {title}
      </Text>
    </View>
  );
}

export function MapSurveyContent({ step, text, radioChoice, onChangeText, onChangeRadio }: MapSurveyState) {
  if (step === SurveyStep.thanks) {
    return (
      <Text size={16} lineHeight={24} color={Colors.GreyDark} textAlign="center" style={styles.note}>
        Your feedback helps improve the Plenoro experience.
      </Text>
    );
  }
  if (step === SurveyStep.write) {
    return (
      <TextInput
        aria-label="Your feedback"
        testID="survey_input"
        multiline
        numberOfLines={8}
        value={text}
        onChangeText={onChangeText}
        placeholder="Tap here to write your feedback."
        placeholderTextColor={Colors.Grey}
        style={styles.input}
      />
    );
  }
  return (
    <View role="radiogroup" aria-label="How did your capture turn out?">
      {VERDICTS.map(([value, label]) => (
        <Pressable
          key={value}
          role="radio"
          {...PRESS_ON_SPACE}
          aria-checked={value === radioChoice}
          onPress={() => onChangeRadio(value)}
          style={styles.option}
        >
          <View style={[styles.radio, value === radioChoice && styles.selected]} />
          <Text size={16} lineHeight={24} color={Colors.Black}>
            {label}
          </Text>
        </Pressable>
      ))}
    </View>
  );
}

export function MapSurveyFooter({ step, text, radioChoice, toNextStep, toPrevStep }: MapSurveyState) {
  if (step === SurveyStep.thanks) return <PrimaryButton largeText text="AWESOME" onPress={toNextStep} />;
  const isWriting = step === SurveyStep.write;
  return (
    <View style={styles.footer}>
      {isWriting && (
        <Touchable label="Back" onPress={toPrevStep} style={styles.back}>
          <Icon name="back" size={18} color={Colors.Grey} />
        </Touchable>
      )}
      <SheetTextButton text="SKIP" onPress={toNextStep} />
      <PrimaryButton
        small
        text="NEXT"
        step={isWriting ? 2 : 1}
        totalSteps={2}
        disabled={isWriting ? !text.trim() : radioChoice === SurveyRadio.none}
        onPress={toNextStep}
        style={{ button: styles.next }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  thanks: { alignItems: 'center', gap: 16 },
  check: { padding: 20, borderRadius: 32, backgroundColor: Colors.GreyLight },
  note: { marginTop: 8 },
  input: {
    height: 148,
    padding: 16,
    borderRadius: 16,
    fontFamily: 'DIN2014-Regular',
    fontSize: 16,
    textAlign: 'left',
    textAlignVertical: 'top',
    color: Colors.Black,
    backgroundColor: Colors.GreyLight,
  },
  option: { height: 48, flexDirection: 'row', alignItems: 'center', gap: 16 },
  radio: { width: 24, height: 24, borderRadius: 12, borderWidth: 2, borderColor: Colors.Grey },
  selected: { borderWidth: 7, borderColor: Colors.Purple },
  footer: { flexDirection: 'row', justifyContent: 'flex-end' },
  back: { width: 48, height: 48, marginRight: 'auto', justifyContent: 'center' },
  next: { width: 160 },
});
