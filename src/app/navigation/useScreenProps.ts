import type { Navigator } from '#/core/types/Navigator';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';

const log = new ChannelLogger('Navigator');

/** Returns a stable `setScreenProps` that drops a write that arrives after the screen was popped. */
export function useScreenProps<Params>(navigator: Pick<Navigator<Params>, 'setScreenProps'>) {
  return useStableCallback((props: Partial<Params>) => {
    try {
      navigator.setScreenProps(props);
    } catch (error) {
      log.info('Dropped a write to a popped screen', error);
    }
  });
}
