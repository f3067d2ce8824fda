import type { Layout } from '#/ui/appKit/DimensionsContext';

export const NAVIGATION_CELL = 48;

/** The height of the strip above the lists in which the map shows. */
export const MAP_BAND = 132;

interface Options {
  Dimensions: Pick<Layout, 'deviceSize' | 'safeAreaBottomInset'>;
  enableHideFeedMap?: boolean;
}

/** The paddings of the feed's navigation bar, and its height including them. */
export function getFeedNavigationStyleValues({ Dimensions, enableHideFeedMap }: Options) {
  const paddingTop = enableHideFeedMap ? 8 : 0;
  const withoutInset = Dimensions.deviceSize === 'LARGE' ? 0 : enableHideFeedMap ? 8 : 34;
  const paddingBottom = Dimensions.safeAreaBottomInset || withoutInset;
  return { style: { paddingTop, paddingBottom }, fullHeight: NAVIGATION_CELL + paddingTop + paddingBottom };
}

/** What a feed leaves free: a list ends above the navigation bar, or starts below the map and runs under the bar. */
export function getFeedInsets({
  Dimensions,
  enableHideFeedMap,
}: Options & { Dimensions: Pick<Layout, 'safeAreaTopInset'> }): { top: number; bottom: number } {
  return enableHideFeedMap
    ? { top: 0, bottom: getFeedNavigationStyleValues({ Dimensions, enableHideFeedMap }).fullHeight }
    : { top: Dimensions.safeAreaTopInset + MAP_BAND, bottom: 0 };
}
