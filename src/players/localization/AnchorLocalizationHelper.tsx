import { useEffect, useState } from 'react';
import { AnchorSelectionOverlayPresentational } from './AnchorSelectionOverlayPresentational';
import {
  type AnchorPreview,
  LOCALIZING_MS,
  LocalizationStatus,
  type TrackingSession,
} from './localizationTypes';
import { useAnchor } from './useAnchor';

interface Props {
  arSession: TrackingSession | null;
  setIsLocalized(isLocalized: boolean): void;
  /** The anchor to track. */
  mapID: string;
  anchorPreviews: readonly AnchorPreview[];
}

/** Lets the user pick the preview that matches their position, and localizes from there. */
export function AnchorLocalizationHelper({ arSession, setIsLocalized, mapID, anchorPreviews }: Props) {
  const [anchorID, setAnchorID] = useState<string | null>(null);
  const [status, setStatus] = useState<LocalizationStatus>(LocalizationStatus.PRE_LOCALIZING);
  const isLocalized = useAnchor(arSession, mapID, anchorID);

  useEffect(() => {
    setIsLocalized(isLocalized);
  }, [setIsLocalized, isLocalized]);

  useEffect(() => {
    if (status !== LocalizationStatus.LOCALIZING) return;
    const timer = setTimeout(() => setStatus(LocalizationStatus.PRE_LOCALIZING), LOCALIZING_MS);
    return () => clearTimeout(timer);
  }, [status]);

  function selectPreview(preview: AnchorPreview) {
    setAnchorID(preview.anchorID);
    setStatus(LocalizationStatus.LOCALIZING);
  }

  if (isLocalized) return null;
  return (
    <AnchorSelectionOverlayPresentational
      localizationStatus={status}
      anchorPreviews={anchorPreviews}
      selectPreview={selectPreview}
    />
  );
}
