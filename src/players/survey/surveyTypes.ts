type ValueOf<Table> = Table[keyof Table];

export const SurveyStep = { intro: 0, write: 1, thanks: 2 } as const;
export type SurveyStep = ValueOf<typeof SurveyStep>;

/** The positions of the survey's drawer. */
export const SurveyExpand = { closed: 0, preview: 1, max: 2 } as const;
export type SurveyExpand = ValueOf<typeof SurveyExpand>;

export const SurveyRadio = { none: -1, great: 0, missing: 1, distorted: 2 } as const;
export type SurveyRadio = ValueOf<typeof SurveyRadio>;
