import { useContext } from 'react';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { keyboard } from '#/platform/keyboard';
import { useMapSurveyController } from './MapSurveyController';
import { MapSurveyDrawer } from './MapSurveyDrawer';
import type { SurveyExpand } from './surveyTypes';

interface Props {
  mapId: string | null;
  expandedState: SurveyExpand;
  setExpandedState(state: SurveyExpand): void;
  isCovered?: boolean;
  /** Shows or hides the screen's information overlay. */
  setInfo(isShown: boolean): void;
}

/** Asks the creator of a space how the capture turned out. */
export function MapSurvey({ setInfo, ...props }: Props) {
  const user = useContext(LoggedInContext);
  const analytics = useContext(AnalyticsContext);
  const survey = useMapSurveyController({
    ...props,
    analytics,
    userId: user.id,
    closeKeyboard: keyboard.dismiss,
  });
  return <MapSurveyDrawer survey={survey} firstName={user.firstName ?? ''} setInfo={setInfo} />;
}
