import { type ComponentType, type ReactNode, useEffect, useState } from 'react';
import { page } from '#/platform/page';
import { ChannelLogger } from '#/runtime/logging/log';
import { Delayed } from './screens/Delayed';
import { LoadingScreen } from './screens/LoadingScreen';
import { RetryScreen } from './screens/RetryScreen';

const TIMEOUT_MS = 15_000;

const log = new ChannelLogger('LoadLater');

interface Fallbacks<Props> {
  /** Shown while the chunk downloads. Defaults to the loading screen, after a short delay. */
  loading?(props: Props): ReactNode;
  /** Shown when the download failed. Defaults to a full-screen message with a retry button. */
  offline?(retry: () => void, props: Props): ReactNode;
}

type Status = 'loading' | 'loaded' | 'offline' | 'unavailable' | { error: unknown };

/** What `importChunk` throws after a failed download, as opposed to an error thrown by the module. */
interface DownloadError extends Error {
  /** Only a new page can download the chunk. */
  needsReload?: boolean;
}

const isDownloadError = (error: unknown): error is DownloadError =>
  error instanceof Error && error.name === 'ChunkLoadError';

const loadingScreen = () => (
  <Delayed>
    <LoadingScreen />
  </Delayed>
);

const offlineScreen = (retry: () => void) => (
  <RetryScreen title="No Internet Connection" subTitle="Retry connection" onRetry={retry} />
);

/**
 * Wraps a component that is loaded on first render, or earlier with `preload`. Unlike `React.lazy`, a failed
 * download can be retried. An error thrown by the module itself goes to the nearest error boundary.
 */
export function loadLater<Props extends object>(
  importComponent: () => Promise<ComponentType<Props>>,
  { loading = loadingScreen, offline = offlineScreen }: Fallbacks<Props> = {},
) {
  let Loaded: ComponentType<Props> | undefined;
  const load = async () => {
    Loaded ??= await importComponent();
  };

  // biome-ignore lint/correctness/noComponentHookFactories: called once per component, at module level
  function LazyComponent(props: Props) {
    const [status, setStatus] = useState<Status>(Loaded ? 'loaded' : 'loading');
    useEffect(() => {
      if (status !== 'loading') return;
      // A download that takes longer counts as failed. If it completes, the component is shown after all.
      const timer = setTimeout(() => setStatus('offline'), TIMEOUT_MS);
      load()
        .then(
          () => setStatus('loaded'),
          (error) => {
            if (!isDownloadError(error)) return setStatus({ error });
            log.warn('Failed to download a chunk', error);
            setStatus(error.needsReload ? 'unavailable' : 'offline');
          },
        )
        .finally(() => clearTimeout(timer));
      return () => clearTimeout(timer);
    }, [status]);

    if (Loaded) return <Loaded {...props} />;
    if (typeof status === 'object') throw status.error;
    if (status === 'unavailable') return offline(page.reload, props);
    return status === 'offline' ? offline(() => setStatus('loading'), props) : loading(props);
  }

  return Object.assign(LazyComponent, {
    preload(): void {
      // The first render tries again and shows the failure.
      load().catch(() => {});
    },
  });
}
