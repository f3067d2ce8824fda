import { useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { device } from '#/platform/device';
import { otherApps } from '#/platform/otherApps';
import { InAppRatingController } from './InAppRatingController';
import { InAppRatingPresentational } from './InAppRatingPresentational';
import { PublishedSpacesContainer } from './PublishedSpacesContainer';

/** The sheet that asks for a store review. It covers its parent while open. */
export function InAppRatingPrompt({ userID }: { userID: string }) {
  const { enableInAppRatingPrompt } = useContext(FlagsContext).settings;
  const analytics = useContext(AnalyticsContext);
  // Spares the feed two queries where the prompt can never show.
  if (!enableInAppRatingPrompt || device.os !== 'android') return null;
  return (
    <PublishedSpacesContainer userID={userID}>
      {({ totalCount }) => (
        <InAppRatingController
          numSpaces={totalCount}
          enableInAppRatingPrompt
          rateLib={otherApps.openStorePage}
          analytics={analytics}
        >
          {(rating) => <InAppRatingPresentational {...rating} />}
        </InAppRatingController>
      )}
    </PublishedSpacesContainer>
  );
}
