import { formatTime } from './formatTime';
import { NetworkStateTracker } from './NetworkStateTracker';
import { TextPage } from './TextPage';
import { useTracker } from './useTracker';

const perActor = (values: ReadonlyMap<number, unknown>) =>
  [...values].map(([actor, value]) => `Actor ${actor}: ${value}`);

export function NetworkPage() {
  const state = useTracker(NetworkStateTracker);
  const lines = [
    'Buffered message count:',
    ...perActor(state.bufferedSyncs),
    '',
    'Last sent sync:',
    state.lastSentSync,
    formatTime(state.lastSentSyncTime),
    '',
    'Last applied syncs:',
    ...perActor(state.lastAppliedSync),
    formatTime(state.lastAppliedSyncTime),
  ];
  return <TextPage text={lines.join('\n')} />;
}
