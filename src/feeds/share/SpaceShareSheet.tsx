import { useEffect, useRef, useState } from 'react';
import { alerts } from '#/platform/alerts';
import { loadLater } from '#/ui/loadLater';
import { useStableCallback } from '#/ui/useStableCallback';
import type { SpaceShareSheetProps } from './SpaceShareController';

/** Late enough not to compete with the first trailer. */
const PRELOAD_DELAY_MS = 3000;

/** Reports a failed download of the sheet, and retries when it is opened again. */
function DownloadFailed({ isOpen, close, retry }: SpaceShareSheetProps & { retry: () => void }) {
  const isReported = useRef(false);
  const onOpen = useStableCallback(() => {
    if (isReported.current) return retry();
    isReported.current = true;
    alerts.show('No Internet Connection', 'Check your connection and try again.', [
      { text: 'OK', style: 'cancel', onPress: close },
    ]);
  });
  useEffect(() => {
    if (isOpen) onOpen();
  }, [isOpen, onOpen]);
  return null;
}

const Sheet = loadLater(async () => (await import('./ConnectedShareSheet')).ConnectedShareSheet, {
  loading: () => null,
  offline: (retry, props) => <DownloadFailed {...props} retry={retry} />,
});

/** The share sheet of a space. It covers its parent while open, and costs nothing until it is first opened. */
export function SpaceShareSheet(props: SpaceShareSheetProps) {
  const id = props.space?.id;
  const [opened, setOpened] = useState<{ id: typeof id }>();
  const wasOpened = opened !== undefined && opened.id === id;
  if (props.isOpen && !wasOpened) setOpened({ id });
  useEffect(() => {
    const timer = setTimeout(Sheet.preload, PRELOAD_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  // Keyed, so that one space's mesh links are never offered for another.
  return wasOpened ? <Sheet key={id} {...props} /> : null;
}
