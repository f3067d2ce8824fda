import type { Layout } from '#/ui/appKit/DimensionsContext';

export const NAVIGATION_CELL = 48;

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
