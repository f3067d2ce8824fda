import { useContext } from 'react';
import { Easing, Pressable, StyleSheet, View } from 'react-native';
import { MovingView } from '#/platform/motion';
import { inertProps } from '#/ui/accessibilityProps';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { DialogView } from '#/ui/DialogView';
import { DraggableDrawer } from '#/ui/mobile/DraggableDrawer';
import type { MapSurveyState } from './MapSurveyController';
import { MapSurveyContent, MapSurveyFooter, MapSurveyHeader } from './surveySections';
import { SurveyExpand, SurveyStep } from './surveyTypes';

const VISIBLE_HEIGHT = 330;
/** Extends below the window, so that pulling the drawer past its top position shows no gap. */
const OVERHANG = 30;
const POSITIONS = [VISIBLE_HEIGHT, 228, 0];
const THANKS_POSITIONS = [VISIBLE_HEIGHT, 0];
const RAISED_GAP = 32;
const LOWERED_GAP = 66;

interface Props {
  survey: MapSurveyState;
  firstName: string;
  setInfo(isShown: boolean): void;
}

export function MapSurveyDrawer({ survey, firstName, setInfo }: Props) {
  const { step, expandedState } = survey;
  const { availableHeight } = useContext(DimensionsContext);
  const isThanks = step === SurveyStep.thanks;
  const isOpen = expandedState !== SurveyExpand.closed;
  const isModal = expandedState === SurveyExpand.max || survey.didPopout;
  // The last step has no preview position, and a survey that has popped out is already there.
  const lowerState =
    isThanks || expandedState === SurveyExpand.preview ? SurveyExpand.closed : SurveyExpand.preview;
  const lower = () => survey.setExpandedState(lowerState);

  function onStepWillChange(position: number) {
    const isMax = position === SurveyExpand.max;
    survey.shiftSurveyUp(isMax);
    if (isMax) setInfo(false);
  }

  return (
    <>
      {isModal && (
        <Pressable
          role="button"
          aria-label={lowerState === SurveyExpand.closed ? 'Close the survey' : 'Minimize the survey'}
          tabIndex={-1}
          onPress={lower}
          style={styles.backdrop}
        />
      )}
      <DialogView
        testID="map_survey"
        label="Survey"
        isOpen={isOpen && isModal}
        onDismiss={lower}
        aria-hidden={!isOpen}
        {...inertProps(!isOpen)}
        style={styles.container}
      >
        <DraggableDrawer
          expanded={isOpen}
          expandedState={expandedState}
          topPositions={isThanks ? THANKS_POSITIONS : POSITIONS}
          draggableHeight={availableHeight - VISIBLE_HEIGHT}
          draggableHeaderHeight={60}
          onStepWillChange={onStepWillChange}
          onStepChanged={(position) => survey.onSettled(position as SurveyExpand)}
        >
          <View style={styles.panel}>
            <View style={styles.tab} />
            <MapSurveyHeader step={step} firstName={firstName} />
            <MovingView
              property="translateY"
              expanded={survey.surveyShift || isThanks}
              valueExpanded={0}
              valueCollapsed={LOWERED_GAP - RAISED_GAP}
              duration={200}
              easing={Easing.ease}
              style={[styles.body, !isThanks && styles.questions]}
            >
              <MapSurveyContent {...survey} />
              <MapSurveyFooter {...survey} />
            </MovingView>
          </View>
        </DraggableDrawer>
      </DialogView>
    </>
  );
}

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: '#00000066' },
  container: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: -OVERHANG,
    height: VISIBLE_HEIGHT + OVERHANG,
    pointerEvents: 'box-none',
  },
  panel: {
    flex: 1,
    paddingHorizontal: 24,
    paddingBottom: OVERHANG + 24,
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
    backgroundColor: Colors.White,
  },
  tab: {
    alignSelf: 'center',
    width: 36,
    height: 4,
    marginTop: 10,
    marginBottom: 18,
    borderRadius: 2,
    backgroundColor: Colors.GreyMediumLight,
  },
  body: { flex: 1, justifyContent: 'space-between' },
  questions: { marginTop: RAISED_GAP },
});
