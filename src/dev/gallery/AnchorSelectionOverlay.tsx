/*
 * Shows the anchor picker with three sample previews and imitates localization with a timer.
 * Choosing a preview sets the status to LOCALIZING, and the effect turns that into LOCALIZED after
 * LOCALIZING_MS.
 */
import { useEffect, useState } from 'react';
import { settings } from '#/core/config/settings';
import { AnchorSelectionOverlayPresentational } from '#/players/localization/AnchorSelectionOverlayPresentational';
import { LOCALIZING_MS, LocalizationStatus } from '#/players/localization/localizationTypes';

/**
 * The picture number is the index and not the ID: anchor 100 gets anchor-0.jpg and 102 gets
 * anchor-2.jpg.
 */
const PREVIEWS = ['100', '101', '102'].map((anchorID, index) => ({
  mapID: '1',
  anchorID,
  url: `${settings.service}/places/courtyard/anchor-${index}.jpg`,
}));

/** The anchor preview overlay with sample data and no AR session. */
export default function AnchorSelectionOverlay() {
  const [status, setStatus] = useState<LocalizationStatus>(LocalizationStatus.PRE_LOCALIZING);
  useEffect(() => {
    if (status !== LocalizationStatus.LOCALIZING) return;
    const timer = setTimeout(() => setStatus(LocalizationStatus.LOCALIZED), LOCALIZING_MS);
    // Runs when the status changes or the screen unmounts, so a pending timeout cannot set the
    // status afterwards.
    return () => clearTimeout(timer);
  }, [status]);
  return (
    <AnchorSelectionOverlayPresentational
      localizationStatus={status}
      anchorPreviews={PREVIEWS}
      selectPreview={() => setStatus(LocalizationStatus.LOCALIZING)}
    />
  );
}
