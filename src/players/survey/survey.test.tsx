import { act, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { MapSurvey } from './MapSurvey';
import { POPOUT_TIMEOUT, useMapSurveyController } from './MapSurveyController';
import { SurveyExpand, SurveyRadio, SurveyStep } from './surveyTypes';

afterEach(() => void vi.useRealTimers());

function start() {
  vi.useFakeTimers();
  const analytics = { logEvent: vi.fn(), logPinpointEvent: vi.fn() };
  const { result } = renderHook(() => {
    const [expandedState, setExpandedState] = useState<SurveyExpand>(SurveyExpand.closed);
    const options = { mapId: 'map', userId: 'me', analytics, closeKeyboard() {} };
    return useMapSurveyController({ ...options, expandedState, setExpandedState });
  });
  return { result, analytics };
}

function SurveyScreen({ isCovered = false }) {
  const [expandedState, setExpandedState] = useState<SurveyExpand>(SurveyExpand.closed);
  return <MapSurvey mapId="map" setInfo={() => {}} {...{ expandedState, setExpandedState, isCovered }} />;
}

test('an untouched survey pops out, and opening it fully is logged once', () => {
  const { result, analytics } = start();
  act(() => void vi.advanceTimersByTime(POPOUT_TIMEOUT));
  expect(result.current).toMatchObject({ expandedState: SurveyExpand.preview, didPopout: true });
  act(() => result.current.setExpandedState(SurveyExpand.max));
  act(() => result.current.onSettled(SurveyExpand.max));
  expect(analytics.logEvent.mock.calls.filter(([name]) => name === 'map_survey_open_timed')).toHaveLength(1);
});

test('the answers are submitted, and the closed survey starts over without popping out', () => {
  const { result, analytics } = start();
  act(() => result.current.onChangeRadio(SurveyRadio.missing));
  act(() => result.current.onChangeText('No ceiling'));
  for (let step = 0; step < 3; step++) act(() => result.current.toNextStep());
  act(() => result.current.onSettled(SurveyExpand.closed));
  act(() => void vi.advanceTimersByTime(POPOUT_TIMEOUT));
  expect(analytics.logPinpointEvent).toHaveBeenCalledExactlyOnceWith('map_survey_response', {
    user_id: 'me',
    map_id: 'map',
    result: 'missing',
    additional_comments: 'No ceiling',
  });
  expect(result.current).toMatchObject({
    step: SurveyStep.intro,
    text: '',
    radioChoice: SurveyRadio.none,
    expandedState: SurveyExpand.closed,
  });
});

test('the survey pops out once the comments are closed, and a tap beside it closes it', () => {
  vi.useFakeTimers();
  const { rerender } = render(<SurveyScreen isCovered />);
  act(() => void vi.advanceTimersByTime(POPOUT_TIMEOUT + 1000));
  expect(screen.getByTestId('map_survey').ariaHidden).toBe('true');
  rerender(<SurveyScreen />);
  act(() => void vi.advanceTimersByTime(POPOUT_TIMEOUT));
  fireEvent.click(screen.getByRole('button', { name: /the survey$/ }));
  act(() => void vi.advanceTimersByTime(1000));
  expect(screen.queryByRole('button', { name: /the survey$/ })).toBeNull();
  expect(screen.getByTestId('map_survey').ariaHidden).toBe('true');
});
