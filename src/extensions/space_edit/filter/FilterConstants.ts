export const FilterConstants = {
  ANALYTICS_INITIAL_MOOD: 'filter_initial_mood',
  ANALYTICS_SET_MOOD: 'filter_set_mood',
} as const;
