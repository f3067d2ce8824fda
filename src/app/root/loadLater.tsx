import { type ComponentType, useEffect, useState } from 'react';
import { ChannelLogger } from '#/runtime/logging/log';
import { AfterAWhile } from '../screens/AfterAWhile';
import { ErrorScreen } from '../screens/ErrorScreen';
import { LoadingScreen } from '../screens/LoadingScreen';

const log = new ChannelLogger('LoadLater');

/**
 * A part of the app that comes when it is first shown, or with `preload` before that. Where the network fails on the
 * way, people can try again.
 */
export function loadLater<Props extends object>(fetchPart: () => Promise<ComponentType<Props>>) {
  let Part: ComponentType<Props> | undefined;
  const load = async () => {
    Part ??= await fetchPart();
  };

  // biome-ignore lint/correctness/noComponentHookFactories: called once for a part, when the module around it loads
  function Later(props: Props) {
    const [state, setState] = useState(Part ? 'there' : 'loading');
    useEffect(() => {
      if (state !== 'loading') return;
      load().then(
        () => setState('there'),
        (error) => {
          log.warn('A part of the app did not load', error);
          setState('failed');
        },
      );
    }, [state]);

    if (Part) return <Part {...props} />;
    if (state === 'failed') {
      const retry = { id: 'retry_button', text: 'RETRY', onPress: () => setState('loading') };
      return <ErrorScreen title="No Internet Connection" subTitle="Retry connection" buttons={[retry]} />;
    }
    return (
      <AfterAWhile>
        <LoadingScreen />
      </AfterAWhile>
    );
  }

  return Object.assign(Later, {
    preload(): void {
      // Whoever shows it tries again, and tells when that fails too.
      load().catch(() => {});
    },
  });
}
