export const FEED_VARIABLES = {
  FOLLOWING: { filters: { type: 'FOLLOWING', first: 10 } },
  POPULAR: { filters: { type: 'BEST', first: 10 } },
  NEWEST: { filters: { type: 'LATEST', first: 10 } },
} as const;

/** What the main feed has requested in this run of the app. */
export const feedRun = {
  /** Only the first mount asks the server. Later ones show the cache, so that the user keeps their place. */
  isFirstRender: true,
  /** The popular feed was requested at start-up, so the first mount does not repeat that. */
  isPopularPreloaded: false,
};
